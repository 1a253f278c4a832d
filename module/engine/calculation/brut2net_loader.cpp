#include "module/engine/calculation/brut2net_loader.h"

#include "framework/data/sql.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/sql_text.h"
#include "module/engine/calculation/employees_ahead.h"
#include "module/engine/incentives/k5510m80.h"
#include "module/common/months.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"
#include "module/engine/calculation/puantaj_hesap.h"
#include "module/common/unchanged_payroll.h"
#include "module/common/payroll_numbers.h"
#include "module/engine/results/merged_difference.h"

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

// The month that is read, which need not be the company's current one.
EmployeeMonth MonthOf(const TDataSet& Sirket, const Brut2NetPeriod& period) {
    CompanyMonth month = CompanyMonth::Current(Sirket);
    if (period.Fark)
        month = {{period.FarkYil, period.FarkAy}, month.company};
    else if (period.Yil > 0 && period.Ay > 0)
        month = {{period.Yil, period.Ay}, month.company};
    return month.Employee(period.SicilNo);
}

// " and a.isyeri = b.isyeri and …" over the given columns.
QString Joined(const QString& a, const QString& b, std::initializer_list<const char*> columns) {
    QString text;
    for (const char* column : columns)
        text += Sql(u" and %1.%3 = %2.%3", Raw(a), Raw(b), Raw(QLatin1StringView(column)));
    return text;
}

QString OfMonth(const QString& table, const EmployeeMonth& m) { return u' ' + m.Condition(table).text; }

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
    return Sql(
        u" LEFT OUTER JOIN AYCALGUN ON (AYCALGUN.ISYERI = %1.ISYERI AND AYCALGUN.YIL = %1.YIL AND AYCALGUN.AY = %1.AY)",
        Raw(line));
}

// Exemption items with a ratio come summed, from a statement of their own.
QString WithoutSummedExemptions() {
    return u" and (("_s + GetIsNullFunc() + u"(hesapdet.fyedek2,0) = 0 and hesapdet.tip=4)or hesapdet.tip<>4)"_s;
}

enum class Form { Normal, Difference, LatestEntry };

QStringList ColumnList(Form form, InputColumns needed) {
    QStringList names;
    for (const int position : PositionsOf(needed)) {
        const Column& column = Columns[position];
        names.append(SpellForDatabase(QLatin1StringView(form == Form::Normal       ? column.normal
                                                        : form == Form::Difference ? column.difference
                                                                                   : column.latestEntry)));
    }
    return names;
}

const QString& ColumnText(Form form, InputColumns needed = InputColumns::All) {
    thread_local std::map<std::tuple<Form, InputColumns, bool>, QString> texts;
    QString& text = texts[{form, needed, IsSqlServer()}];
    if (text.isEmpty()) text = ColumnList(form, needed).join(u',');
    return text;
}

// An item of a wage code, as a line that has no amounts yet.
struct WageItem {
    Brut2NetTraR line;
    double carpanMemur = 0;  // the line has the multiplier of workers
    bool isSummed = false;   // an exemption with a ratio comes summed, from a statement of its own
};
using WageItems = std::map<std::pair<int, int>, WageItem>;  // by kind and number

QString WageItemsSql(const CompanyMonth& m, const QString& code) {
    static const std::map<int, const char*> ofTheLine = {{At_TIP, "hesapdet.tip"}, {At_SIRA_NO, "hesapdet.sira_no"},
                                                         {At_DEGER, "0"},          {At_TUTAR, "0"},
                                                         {At_ISCI_MEMUR, "'I'"},   {At_NETI, "0"}};
    QStringList columns = ColumnList(Form::Normal, InputColumns::OfLine);
    for (qsizetype i = 0; const int position : PositionsOf(InputColumns::OfLine)) {
        if (const auto found = ofTheLine.find(position); found != ofTheLine.end())
            columns[i] = QLatin1StringView(found->second);
        ++i;
    }
    return Sql(
        u"select %1, memur CARPANMEMUR, hesapdet.fyedek2 MUAFORAN from hesapdet, kykm_ad where %2 and "
        "hesapdet.hesapkodu = %3%4",
        Raw(columns.join(u',')), m.Condition(u"hesapdet"), code,
        Raw(Joined(u"kykm_ad"_s, u"hesapdet"_s, {"tip", "sira_no"})));
}

// A run over many employees reads each code once.
std::shared_ptr<const WageItems> ItemsOf(const CompanyMonth& month, const QString& code) {
    const QString sql = WageItemsSql(month, code);
    return UnchangedPayroll::Once(sql, [&] {
        const auto items = std::make_shared<WageItems>();
        for (const TXQuery& row : Rows(sql)) {
            WageItem item;
            FillBrut2NetTraR(row, InputColumns::OfLine, item.line);
            item.carpanMemur = Amount(row, u"CARPANMEMUR");
            item.isSummed = item.line.tip == 4 && Amount(row, u"MUAFORAN") != 0;
            items->emplace(std::pair{item.line.tip, item.line.sira_no}, std::move(item));
        }
        return std::shared_ptr<const WageItems>(items);
    });
}

// The employee's number comes last.
QString EmployeeMonthsSql(const CompanyMonth& m, const QStringList& numbers) {
    return Sql(
        u"select %1, sicilay.sicilno from sicilay %2 , hesap, sicil, sicilek where %3 and sicilay.sicilno in "
        "(%4)%5%6",
        Raw(ColumnText(Form::Normal, InputColumns::OfMonth)), Raw(WorkingDaysJoin(u"SICILAY"_s)),
        m.Condition(u"sicilay"), numbers, Raw(HeaderJoin(u"sicilay"_s)),
        Raw(Joined(u"sicil"_s, u"sicilay"_s, {"isyeri", "sicilno"}) +
            Joined(u"sicilek"_s, u"sicilay"_s, {"isyeri", "sicilno"})));
}

// What the month has paid on each item, also as a difference that is settled.
QString PaidItems(const EmployeeMonth& m) {
    const auto of = [&m](const char* value, const char* table) {
        return Sql(u"SELECT TIP, SIRA_NO, TUTAR, %1 DEGER FROM %2 WHERE %3", Raw(QLatin1StringView(value)),
                   Raw(QLatin1StringView(table)), m.ConditionOfAllParts());
    };
    const QString settled =
        SettledDifferences(m) > 0 ? u" UNION ALL "_s + of("0", "FPUANTAJ") + u" AND AYICI > 0"_s : QString();
    return u"(SELECT TIP, SIRA_NO, SUM(TUTAR) ETUTAR, SUM(DEGER) EDEGER FROM ("_s + of("DEGER", "PUANTAJ") + settled +
           u") P GROUP BY TIP, SIRA_NO)"_s;
}

QString DifferenceLinesSql(const EmployeeMonth& m, YearMonth current) {
    const bool latestEntry = GetSetting_FARKISLEMISICILNOKONTROL();
    const QString currentMonth = Sql(u" fpuantaj.SICILNO = B.SICILNO AND  b.YIL =%1  AND  b.AY =%2  AND b.AYICI = 0",
                                     current.year, current.month);
    QString columns = ColumnText(latestEntry ? Form::LatestEntry : Form::Difference);
    columns.replace(u"{FARKYIL}"_s, QString::number(m.year)).replace(u"{FARKAY}"_s, QString::number(m.month));

    QString sql =
        Sql(u"select %1 from fpuantaj LEFT JOIN %2 PNT  ON PNT.TIP=FPUANTAJ.TIP AND PNT.SIRA_NO = "
            "FPUANTAJ.SIRA_NO%3 LEFT OUTER JOIN ",
            Raw(columns), Raw(PaidItems(m)), Raw(WorkingDaysJoin(u"FPUANTAJ"_s)));
    if (latestEntry)
        sql += LatestEntryJoin() + u" AND "_s + currentMonth + u", hesapdet, sicilay a, hesap, tblsicil sicil "_s +
               (IsSqlServer() ? u" LEFT OUTER JOIN OZLUK OZ ON OZ.OZLUKID = SICIL.OZLUKID "_s : QString()) +
               u" , sicilek, kykm_ad, "_s + DeclaredTotals(m).text;
    else
        sql += u" SICILAY B ON  fpuantaj.ISYERI = B.ISYERI AND "_s + currentMonth +
               u", hesapdet, sicilay a, hesap, sicil, sicilek, kykm_ad, "_s + DeclaredTotals(m).text;

    return sql + u" where "_s + OfMonth(u"fpuantaj"_s, m) + ItemJoins(u"a"_s, u"fpuantaj"_s) + HeaderJoin(u"a"_s) +
           Joined(u"sicil"_s, latestEntry ? u"TESTT"_s : u"fpuantaj"_s, {"isyeri", "sicilno"}) +
           Joined(u"sicilek"_s, u"fpuantaj"_s, {"isyeri", "sicilno"}) +
           Joined(u"kykm_ad"_s, u"fpuantaj"_s, {"tip", "sira_no"}) +
           Joined(u"puan"_s, u"fpuantaj"_s, {"isyeri", "sicilno", "yil", "ay", "ayici"}) + WithoutSummedExemptions();
}

std::unique_ptr<TPuantajHesap> CalculatorOf(const YearMonth& m, bool fark) {
    if (fark) return std::make_unique<TFarkPuantajHesap>(m.year, m.month);
    return std::make_unique<TNormalPuantajHesap>(m.year, m.month);
}

bool HasExemption(const Brut2NetTraR& line) { return line.gv_muaf > 0 || line.MuafOran > 0; }

// A monthly exemption has been used by what the month's closed parts paid on its item.
void ReadEarlierParts(const TDataSet& Sirket, const CompanyMonth& month, ByEmployee<Brut2NetInputs>& employees) {
    const int parts = ClosedParts(month, Sirket);
    if (month.part > 0 || parts == 0) return;
    QStringList numbers;
    for (const auto& [number, inputs] : employees)
        if (std::ranges::any_of(inputs.lines, HasExemption)) numbers.append(number);
    if (numbers.isEmpty()) return;
    for (const TXQuery& paid : Rows(Sql(u"SELECT SICILNO, TIP, SIRA_NO, SUM(TUTAR) TUTAR FROM PUANTAJ WHERE %1 AND "
                                        "AYICI BETWEEN 1 AND %2 AND SICILNO IN (%3) GROUP BY SICILNO, TIP, SIRA_NO",
                                        month.ConditionOfAllParts(), parts, numbers)))
        for (Brut2NetTraR& line : employees[Text(paid, u"SICILNO")].lines)
            if (line.tip == Count(paid, u"TIP") && line.sira_no == Count(paid, u"SIRA_NO"))
                line.ofEarlierParts = Amount(paid, u"TUTAR");
}

// Most companies have none; a run over their employees asks once.
bool HasSummedExemptions(const EmployeeMonth& m) {
    const QString sql =
        Sql(u"select tip from hesapdet where isyeri = %1 and yil = %2 and ay = %3 and ayici = 0 and tip = 4 and "
            "fyedek2 > 0",
            m.company, m.year, m.month);
    return UnchangedPayroll::Once(sql, [&] { return TXQuery(nullptr).RecSQL(sql); });
}

void LeaveOut(const MergedTax& merged, Brut2NetMasR& Mas) {
    for (const auto& [carried, amount] : {std::pair{&Mas.gv_mat, merged.base},
                                          {&Mas.gv_kum, merged.tax},
                                          {&Mas.kalanind, merged.allowance},
                                          {&Mas.yuvarlamafarki, merged.rounding}})
        if (amount != 0) *carried = ZeroIfNegative(*carried - amount);
}

TK5510M80 CarriedInto(const CompanyMonth& m, const TDataSet& Sirket) {
    TK5510M80 carried;
    carried.Isyeri = Text(Sirket, u"ISYERI");
    carried.Yil = m.year;
    carried.Ay = m.month;
    carried.SimdikiYil = Count(Sirket, u"SIMDIKIYIL");
    carried.SimdikiAy = Count(Sirket, u"SIMDIKIAY");
    return carried;
}

bool ReadDifference(Brut2NetInputs& inputs, const TDataSet& Sirket, const Brut2NetPeriod& period, bool netToGross) {
    TXQuery query(nullptr);
    if (!query.RecSQL(BuildBrut2NetLinesSQL(Sirket, period))) return false;
    FillBrut2NetMasR(query, InputColumns::All, inputs.mas, netToGross, Amount(Sirket, u"GUNLUK_SAAT"));
    for (; !query.Eof(); query.Next()) FillBrut2NetTraR(query, InputColumns::All, inputs.lines.emplace_back());
    const EmployeeMonth m = MonthOf(Sirket, period);
    LeaveOut(MergedTaxOf(m, CompanyMonth::Current(Sirket)), inputs.mas);
    inputs.mas.YilinIlkAsgariUcreti = CalculatorOf(m, true)->YilinIlkAsgariUcretDegeri(Text(Sirket, u"ISYERI"));
    LoadSarkanAmounts(inputs.mas, Sirket, period);
    return true;
}

bool ReadNormal(Brut2NetInputs& inputs, const TDataSet& Sirket, const Brut2NetPeriod& period, bool netToGross) {
    const EmployeeMonth m = MonthOf(Sirket, period);
    if (const EmployeesAhead::Employee* ahead = netToGross ? nullptr : EmployeesAhead::Find(m)) {
        inputs = ahead->inputs;
        return true;
    }
    ByEmployee<Brut2NetInputs> read = ReadEmployees(Sirket, m, {m.employee}, netToGross);
    if (read.empty()) return false;
    inputs = std::move(read.begin()->second);
    return true;
}

}  // namespace

int ClosedParts(const CompanyMonth& month, const TDataSet& Sirket) {
    if (YearMonth(month) == YearMonth(CompanyMonth::Current(Sirket))) return Count(Sirket, u"KACAYICI");
    const QString sql = Sql(u"SELECT MAX(AYICI) FROM HESAP WHERE %1", month.ConditionOfAllParts());
    return UnchangedPayroll::Once(sql, [&] { return int(ReadNumber(sql)); });
}

Raw DeclaredTotals(const EmployeeMonth& m) {
    if (SettledDifferences(m) == 0) return {u"puan"_s};
    static const QStringList columns = {
#define SUM(field, column, value) QStringLiteral(column),
#define SET(field, column, value)
#include "module/engine/results/puan_r_fields.inc"
#undef SUM
#undef SET
    };
    QStringList sums;
    for (const QString& column : columns) sums.append(Sql(u"SUM(%1) %1", Raw(column)));
    return {
        Sql(u"(SELECT ISYERI, SICILNO, YIL, AY, 0 AYICI, %1 FROM (SELECT ISYERI, SICILNO, YIL, AY, %2 FROM PUAN WHERE "
            "%3 UNION ALL SELECT ISYERI, SICILNO, YIL, AY, %2 FROM FPUAN WHERE %4 AND AYICI > 0) T GROUP BY ISYERI, "
            "SICILNO, YIL, AY) puan",
            Raw(sums.join(u',')), Raw(columns.join(u',')), m.Condition(), m.ConditionOfAllParts())};
}

QString BuildBrut2NetLinesSQL(const TDataSet& Sirket, const Brut2NetPeriod& Period) {
    return DifferenceLinesSql(MonthOf(Sirket, Period), CompanyMonth::Current(Sirket));
}

ByEmployee<Brut2NetInputs> ReadEmployees(const TDataSet& Sirket, const CompanyMonth& month, const QStringList& numbers,
                                         bool netToGross) {
    ByEmployee<Brut2NetInputs> employees;
    const double dailyHours = Amount(Sirket, u"GUNLUK_SAAT");
    TXQuery months(nullptr);
    if (!months.RecSQL(EmployeeMonthsSql(month, numbers))) return employees;
    for (const int number = months.GetFieldCount() - 1; !months.Eof(); months.Next())
        FillBrut2NetMasR(months, InputColumns::OfMonth, employees[months.Field(number)->AsString()].mas, netToGross,
                         dailyHours);

    std::map<QString, std::shared_ptr<const WageItems>> itemsOf;
    for (const TXQuery& row : Rows(Sql(u"SELECT SICILNO, TIP, SIRA_NO, DEGER, TUTAR, NETI FROM PUANTAJ WHERE %1 AND "
                                       "SICILNO IN (%2)",
                                       month.Condition(), numbers))) {
        const auto employee = employees.find(row.Field(0)->AsString());
        if (employee == employees.end()) continue;
        auto& [mas, lines] = employee->second;
        std::shared_ptr<const WageItems>& items = itemsOf[mas.hesapkodu];
        if (!items) items = ItemsOf(month, mas.hesapkodu);
        const auto found = items->find({int(row.Field(1)->AsInteger()), int(row.Field(2)->AsInteger())});
        // Lines that another wage code has left behind are not paid.
        if (found == items->end() || found->second.isSummed) continue;
        const WageItem& item = found->second;
        Brut2NetTraR& line = lines.emplace_back(item.line);
        line.tutar = row.Field(4)->AsFloat();
        if (line.tip == 4) continue;
        line.deger = row.Field(3)->AsFloat();
        line.PNeti = row.Field(5)->AsFloat();
        if (mas.Isci_Memur != 'I') line.carpan1 = item.carpanMemur;
    }
    std::erase_if(employees, [](const auto& employee) { return employee.second.lines.empty(); });
    if (employees.empty()) return employees;
    ReadEarlierParts(Sirket, month, employees);

    const double firstMinimumWage = CalculatorOf(month, false)->YilinIlkAsgariUcretDegeri(Text(Sirket, u"ISYERI"));
    ByEmployee<Brut2NetMasR*> masters;
    for (auto& [number, inputs] : employees) {
        inputs.mas.YilinIlkAsgariUcreti = firstMinimumWage;
        masters.emplace(number, &inputs.mas);
    }
    CarriedInto(month, Sirket).ReadCarriedAmounts(masters, false);
    return employees;
}

QString BuildFarkExemptionSumSQL(const TDataSet& Sirket, const Brut2NetPeriod& Period) {
    const EmployeeMonth m = MonthOf(Sirket, Period);
    const QString line = Period.Fark ? u"fpuantaj"_s : u"puantaj"_s;
    return Sql(
        u"select 4 tip, Min(%1.sira_no) sira_no, 0 deger, sum(tutar) tutar,hesapdet.fyedek2 from %1, hesapdet, sicilay "
        "where %2%3 and hesapdet.fyedek2 > 0 and hesapdet.tip=4 Group by hesapdet.fyedek2 order by hesapdet.fyedek2",
        Raw(line), Raw(OfMonth(u"sicilay"_s, m)), Raw(ItemJoins(u"sicilay"_s, line)));
}

bool LoadBrut2NetInputs(Brut2NetInputs& Inputs, const TDataSet& Sirket, const Brut2NetPeriod& Period, bool NetToGross) {
    Inputs = {};
    if (!(Period.Fark ? ReadDifference : ReadNormal)(Inputs, Sirket, Period, NetToGross)) return false;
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
    return ReadNormal(Inputs, Sirket, {.SicilNo = SicilNo, .Yil = Yil, .Ay = Ay}, false);
}

bool RestoreStartOfMonth(Brut2NetMasR& Mas, const TDataSet& Sirket, const QString& SicilNo) {
    if (Count(Sirket, u"KACAYICI") == 0) return false;
    TXQuery first(nullptr);
    if (!first.RecSQL(EmployeeMonthsSql(CompanyMonth::Current(Sirket).Part(1), {SicilNo}))) return false;
    Brut2NetMasR start;
    FillBrut2NetMasR(first, InputColumns::OfMonth, start, false, Amount(Sirket, u"GUNLUK_SAAT"));
#define AMOUNT(name, column)
#define CARRIED(name, column) Mas.name = start.name;
#define FLAG(name, column)
#define LETTER(name, column, empty)
#define COUNT(name, column)
#define DATE(name, column)
#define TEXT(name, column, length)
#define PLAIN(type, name)
#include "module/engine/calculation/brut2net_mas_fields.inc"
#undef AMOUNT
#undef CARRIED
#undef FLAG
#undef LETTER
#undef COUNT
#undef DATE
#undef TEXT
#undef PLAIN
    return true;
}

void LoadSarkanAmounts(Brut2NetMasR& Mas, const TDataSet& Sirket, const Brut2NetPeriod& Period) {
    TK5510M80 carried = CarriedInto(MonthOf(Sirket, Period), Sirket);
    carried.SicilNo = Period.SicilNo;
    carried.DoUpdatePuantajMasterWithPrevious2MonthsSarkanAmounts(Mas, Period.Fark);
}
