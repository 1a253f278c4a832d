#include "module/engine/calculation/brut2net_loader.h"

#include "framework/data/xquery.h"
#include "framework/foundation/sql_dialect.h"
#include "module/engine/incentives/k5510m80.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"
#include "module/engine/calculation/puantaj_hesap.h"
#include "module/common/unchanged_payroll.h"

namespace {

struct Column {
    const char* normal;
    const char* difference;
    const char* latestEntry;  // when the employee is followed by his latest entry
};

constexpr Column Columns[] = {
#define COLUMN(normal, difference) {normal, difference, difference},
#define LATEST(normal, difference, latest) {normal, difference, latest},
#include "module/engine/calculation/lines_query_columns.inc"
#undef COLUMN
#undef LATEST
};

// Columns are written with ISNULL(…) and SIFRECOZ(…); the database spells them its own way. SIFRECOZ reads a
// protected amount.
QString SpellForDatabase(QString columns) {
    columns.replace(u"{OZ}"_s, IsSqlServer() ? u"OZ."_s : QString());
    QString text;
    const QString call = u"SIFRECOZ("_s;
    for (qsizetype from = 0;;) {
        const qsizetype at = columns.indexOf(call, from);
        if (at < 0) {
            text += columns.sliced(from);
            break;
        }
        const qsizetype argument = at + call.size();
        const qsizetype end = columns.indexOf(u')', argument);
        text += columns.sliced(from, at - from);
        text += (IsSqlServer() ? u"CAST(DBO.SIFRECOZ( %1 ) AS DECIMAL(28,8))"_s : u"TO_NUMBER(SIFRECOZ( %1 ))"_s)
                    .arg(columns.sliced(argument, end - argument));
        from = end + 1;
    }
    if (!IsSqlServer()) text.replace(u"ISNULL("_s, u"NVL("_s);
    return text;
}

// A statement for one employee-month: the company, the month that is read and the company's current one.
struct Month {
    QString company;
    QString employee;
    int year;
    int month;
    int currentYear;
    int currentMonth;
};

Month MonthOf(const TDataSet& Sirket, const Brut2NetPeriod& period) {
    Month m;
    m.company = QuotedSQLStr(Text(Sirket, u"ISYERI"));
    m.employee = QuotedSQLStr(period.SicilNo);
    m.currentYear = Count(Sirket, u"SIMDIKIYIL");
    m.currentMonth = Count(Sirket, u"SIMDIKIAY");
    const bool replaced = period.Yil > 0 && period.Ay > 0;
    m.year = period.Fark ? period.FarkYil : replaced ? period.Yil : m.currentYear;
    m.month = period.Fark ? period.FarkAy : replaced ? period.Ay : m.currentMonth;
    return m;
}

// " and a.isyeri = b.isyeri and …" over the given columns.
QString Joined(const QString& a, const QString& b, std::initializer_list<const char*> columns) {
    QString text;
    for (const char* column : columns) text += u" and %1.%3 = %2.%3"_s.arg(a, b, QLatin1StringView(column));
    return text;
}

QString OfMonth(const QString& table, const Month& m) {
    return u" %1.isyeri = %2 and %1.sicilno = %3 and %1.yil = %4 and %1.ay = %5 and %1.ayici = 0"_s
        .arg(table, m.company, m.employee)
        .arg(m.year)
        .arg(m.month);
}

// The employee-month's line with its item and the wage code's header.
QString ItemJoins(const QString& month, const QString& line) {
    return Joined(month, line, {"isyeri", "sicilno", "yil", "ay", "ayici"}) +
           Joined(u"hesapdet"_s, month, {"isyeri", "yil", "ay", "ayici", "hesapkodu"}) +
           Joined(u"hesapdet"_s, line, {"tip", "sira_no"});
}

QString HeaderJoin(const QString& month) {
    return Joined(u"hesap"_s, month, {"isyeri", "yil", "ay", "ayici", "hesapkodu"});
}

const QString& LatestEntryJoin() {
    static const QString text =
        u"  (SELECT ISYERI, TBLGIRCIK.SICILNO FROM TBLGIRCIK JOIN (SELECT SICILNO, MAX(GIRISTAR) AS MAXGIRISTAR FROM "
        "TBLGIRCIK GROUP BY SICILNO) MAXGIRCIK ON (TBLGIRCIK.SICILNO = MAXGIRCIK.SICILNO AND TBLGIRCIK.GIRISTAR = "
        "MAXGIRCIK.MAXGIRISTAR)) TESTT ON TESTT.SICILNO=FPUANTAJ.SICILNO LEFT OUTER JOIN  TBLSICILAY B ON B.ISYERI = "
        "TESTT.ISYERI "_s;
    return text;
}

QString WorkingDaysJoin(const QString& line) {
    return u" LEFT OUTER JOIN AYCALGUN ON (AYCALGUN.ISYERI = %1.ISYERI AND AYCALGUN.YIL = %1.YIL AND AYCALGUN.AY = %1.AY)"_s
        .arg(line);
}

// Exemption items with a ratio come summed, from a statement of their own.
QString WithoutSummedExemptions() {
    return u" and (("_s + GetIsNullFunc() + u"(hesapdet.fyedek2,0) = 0 and hesapdet.tip=4)or hesapdet.tip<>4)"_s;
}

enum class Form { Normal, Difference, LatestEntry };

const QString& ColumnList(Form form) {
    static const auto build = [](Form kind) {
        QStringList names;
        for (const Column& column : Columns)
            names.append(QLatin1StringView(kind == Form::Normal       ? column.normal
                                           : kind == Form::Difference ? column.difference
                                                                      : column.latestEntry));
        return SpellForDatabase(names.join(u','));
    };
    thread_local std::map<std::pair<Form, bool>, QString> lists;
    QString& list = lists[{form, IsSqlServer()}];
    if (list.isEmpty()) list = build(form);
    return list;
}

QString NormalLinesSql(const Month& m) {
    return u"select "_s + ColumnList(Form::Normal) + u" from puantaj "_s + WorkingDaysJoin(u"PUANTAJ"_s) +
           u" , hesapdet, sicilay, hesap, sicil, sicilek, kykm_ad  where "_s + OfMonth(u"sicilay"_s, m) +
           ItemJoins(u"sicilay"_s, u"puantaj"_s) + HeaderJoin(u"sicilay"_s) +
           Joined(u"sicil"_s, u"sicilay"_s, {"isyeri", "sicilno"}) +
           Joined(u"sicilek"_s, u"sicilay"_s, {"isyeri", "sicilno"}) +
           Joined(u"kykm_ad"_s, u"puantaj"_s, {"tip", "sira_no"}) + WithoutSummedExemptions();
}

QString DifferenceLinesSql(const Month& m) {
    const bool latestEntry = GetSetting_FARKISLEMISICILNOKONTROL();
    const QString currentMonth =
        u" fpuantaj.SICILNO = B.SICILNO AND  b.YIL =%1  AND  b.AY =%2  AND b.AYICI = 0"_s.arg(m.currentYear)
            .arg(m.currentMonth);
    QString columns = ColumnList(latestEntry ? Form::LatestEntry : Form::Difference);
    columns.replace(u"{FARKYIL}"_s, QString::number(m.year)).replace(u"{FARKAY}"_s, QString::number(m.month));

    QString sql = u"select "_s + columns +
                  u" from fpuantaj LEFT JOIN (select TIP, SIRA_NO, SUM(tutar) ETUTAR from PUANTAJ where ISYERI=%1 and "
                  "SICILNO=%2 and YIL=%3 and AY=%4 GROUP BY TIP, SIRA_NO) PNT  ON PNT.TIP=FPUANTAJ.TIP AND PNT.SIRA_NO "
                  "= FPUANTAJ.SIRA_NO"_s.arg(m.company, m.employee)
                      .arg(m.year)
                      .arg(m.month) +
                  WorkingDaysJoin(u"FPUANTAJ"_s) + u" LEFT OUTER JOIN "_s;
    if (latestEntry)
        sql += LatestEntryJoin() + u" AND "_s + currentMonth + u", hesapdet, sicilay a, hesap, tblsicil sicil "_s +
               (IsSqlServer() ? u" LEFT OUTER JOIN OZLUK OZ ON OZ.OZLUKID = SICIL.OZLUKID "_s : QString()) +
               u" , sicilek, kykm_ad, puan "_s;
    else
        sql += u" SICILAY B ON  fpuantaj.ISYERI = B.ISYERI AND "_s + currentMonth +
               u", hesapdet, sicilay a, hesap, sicil, sicilek, kykm_ad, puan "_s;

    return sql + u" where "_s + OfMonth(u"fpuantaj"_s, m) + ItemJoins(u"a"_s, u"fpuantaj"_s) + HeaderJoin(u"a"_s) +
           Joined(u"sicil"_s, latestEntry ? u"TESTT"_s : u"fpuantaj"_s, {"isyeri", "sicilno"}) +
           Joined(u"sicilek"_s, u"fpuantaj"_s, {"isyeri", "sicilno"}) +
           Joined(u"kykm_ad"_s, u"fpuantaj"_s, {"tip", "sira_no"}) +
           Joined(u"puan"_s, u"fpuantaj"_s, {"isyeri", "sicilno", "yil", "ay", "ayici"}) + WithoutSummedExemptions();
}

std::unique_ptr<TPuantajHesap> CalculatorOf(const Month& m, bool fark) {
    if (fark) return std::make_unique<TFarkPuantajHesap>(m.year, m.month);
    return std::make_unique<TNormalPuantajHesap>(m.year, m.month);
}

// Most companies have none; a run over their employees asks once.
bool HasSummedExemptions(const Month& m) {
    const QString sql =
        u"select tip from hesapdet where isyeri = "_s + m.company +
        u" and yil = %1 and ay = %2 and ayici = 0 and tip = 4 and fyedek2 > 0"_s.arg(m.year).arg(m.month);
    return UnchangedPayroll::Once(sql, [&] { return TXQuery(nullptr).RecSQL(sql); });
}

bool ReadLines(Brut2NetInputs& inputs, const TDataSet& Sirket, const Brut2NetPeriod& period, bool netToGross) {
    TXQuery query(nullptr);
    if (!query.RecSQL(BuildBrut2NetLinesSQL(Sirket, period))) return false;
    FillBrut2NetMasR(query, inputs.mas, netToGross, Amount(Sirket, u"GUNLUK_SAAT"));
    for (; !query.Eof(); query.Next()) FillBrut2NetTraR(query, inputs.lines.emplace_back());
    const Month m = MonthOf(Sirket, period);
    inputs.mas.YilinIlkAsgariUcreti = CalculatorOf(m, period.Fark)->YilinIlkAsgariUcretDegeri(Text(Sirket, u"ISYERI"));
    LoadSarkanAmounts(inputs.mas, Sirket, period);
    return true;
}

}  // namespace

QString BuildBrut2NetLinesSQL(const TDataSet& Sirket, const Brut2NetPeriod& Period) {
    const Month m = MonthOf(Sirket, Period);
    return Period.Fark ? DifferenceLinesSql(m) : NormalLinesSql(m);
}

QString BuildFarkExemptionSumSQL(const TDataSet& Sirket, const Brut2NetPeriod& Period) {
    const Month m = MonthOf(Sirket, Period);
    const QString line = Period.Fark ? u"fpuantaj"_s : u"puantaj"_s;
    return u"select 4 tip, Min(%1.sira_no) sira_no, 0 deger, sum(tutar) tutar,hesapdet.fyedek2 from %1, hesapdet, sicilay where "_s
               .arg(line) +
           OfMonth(u"sicilay"_s, m) + ItemJoins(u"sicilay"_s, line) +
           u" and hesapdet.fyedek2 > 0 and hesapdet.tip=4 Group by hesapdet.fyedek2 order by hesapdet.fyedek2"_s;
}

bool LoadBrut2NetInputs(Brut2NetInputs& Inputs, const TDataSet& Sirket, const Brut2NetPeriod& Period, bool NetToGross) {
    Inputs = {};
    if (!ReadLines(Inputs, Sirket, Period, NetToGross)) return false;
    if (!HasSummedExemptions(MonthOf(Sirket, Period))) return true;
    TXQuery sums(nullptr);
    if (sums.RecSQL(BuildFarkExemptionSumSQL(Sirket, Period))) {
        for (; !sums.Eof(); sums.Next()) {
            Brut2NetTraR& line = Inputs.lines.emplace_back();
            line.tip = 4;
            line.sira_no = int(sums.Field(1)->AsInteger());
            line.tutar = sums.Field(3)->AsFloat();
            line.MuafOran = sums.Field(4)->AsFloat();
            line.kykm_adi = u"Özel Sigorta"_s;
        }
    }
    return true;
}

bool LoadFarkBrut2NetInputs(Brut2NetInputs& Inputs, const TDataSet& Sirket, const QString& SicilNo, int Yil, int Ay) {
    Inputs = {};
    return ReadLines(Inputs, Sirket, {.SicilNo = SicilNo, .Yil = Yil, .Ay = Ay}, false);
}

void LoadSarkanAmounts(Brut2NetMasR& Mas, const TDataSet& Sirket, const Brut2NetPeriod& Period) {
    TK5510M80 carried;
    carried.Isyeri = Text(Sirket, u"ISYERI");
    carried.SicilNo = Period.SicilNo;
    const Month m = MonthOf(Sirket, Period);
    carried.Yil = m.year;
    carried.Ay = m.month;
    carried.SimdikiYil = m.currentYear;
    carried.SimdikiAy = m.currentMonth;
    carried.DoUpdatePuantajMasterWithPrevious2MonthsSarkanAmounts(Mas, Period.Fark);
}
