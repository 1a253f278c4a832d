#include "module/engine/calculation/brut2net_loader.h"

#include "framework/data/sql.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/sql_text.h"
#include "module/engine/calculation/employees_ahead.h"
#include "module/engine/incentives/k5510m80.h"
#include "module/common/daily_hours.h"
#include "module/common/months.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_items.h"
#include "module/common/payroll_settings.h"
#include "module/engine/calculation/puantaj_hesap.h"
#include "module/common/unchanged_payroll.h"
#include "module/common/payroll_numbers.h"
#include "module/engine/results/merged_difference.h"

namespace {

enum class Statement { Months, Items, Difference, DifferenceOfLatestEntry };

struct Column {
    Statement normal;  // the one of the normal payroll that needs it; those of a difference have all columns
    const char* sql;
    const char* difference = sql;
    const char* latestEntry = difference;  // when the employee is followed by his latest entry
};

constexpr Column Columns[] = {
#define MONTH(field, ...) {Statement::Months, __VA_ARGS__},
#define LINE(field, ...) {Statement::Items, __VA_ARGS__},
#define UNREAD(...) {Statement::Difference, __VA_ARGS__},
#include "module/engine/calculation/brut2net_columns.inc"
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

const QString& ColumnsOf(Statement statement) {
    thread_local std::map<std::pair<Statement, bool>, QString> texts;
    QString& text = texts[{statement, IsSqlServer()}];
    if (!text.isEmpty()) return text;
    QStringList columns;
    for (const Column& column : Columns)
        if (statement == Statement::Difference)
            columns.append(QLatin1StringView(column.difference));
        else if (statement == Statement::DifferenceOfLatestEntry)
            columns.append(QLatin1StringView(column.latestEntry));
        else if (statement == column.normal)
            columns.append(QLatin1StringView(column.sql));
    return text = SpellForDatabase(columns.join(u','));
}

bool IsYes(const TField& column) { return column.AsString() == u"E"; }

void Read(const TField& column, bool& flag) { flag = IsYes(column); }
void Read(const TField& column, int& count) { count = int(column.AsInteger()); }
void Read(const TField& column, double& amount) { amount = column.AsFloat(); }
void Read(const TField& column, QString& text, int length) { text = column.AsString().left(length); }
void Read(const TField& column, char& letter, char empty) {
    const QString text = column.AsString();
    letter = text.isEmpty() ? empty : text.front().toLatin1();
}

// Both read the current row of a statement, which has either all columns or those of the one reader alone.
// `netToGross` keeps 30 working days for wages that are not monthly.
Brut2NetMasR FillBrut2NetMasR(const TDataSet& row, bool all, const YearMonth& m, bool netToGross,
                              double companyDailyHours) {
    Brut2NetMasR mas;
    int place = 0;
#define MONTH(field, ...) field
#define LINE(...) place += all;
#define UNREAD LINE
#define FIELD(type, name, ...) Read(*row.Field(place++), mas.name __VA_OPT__(, ) __VA_ARGS__);
#define RULE(name) const TField& name = *row.Field(place++);
#include "module/engine/calculation/brut2net_columns.inc"

    mas.ind_dilek = mas.ind_dilek || m.year < 2004;
    mas.GS = GetDailyHours(mas.GS, companyDailyHours);
    mas.YabanciOzel = KUL_NUMERIC_4.AsFloat() == -1 && mas.ssk_durum == 'Y' && m == YearMonth{2003, 8};
    if (!GetSetting_AYCALGUN() || (netToGross && mas.ucret_nevi != 'A')) mas.CalismaGunu = 30;
    // A remission from which the employee is excluded doesn't apply to him.
    if (IsYes(C_YEDEK1)) mas.K6111GM10_TERKIN = false;
    if (IsYes(K4447_GM19_TERKIN_HARIC)) mas.K4447GM19_TERKIN = false;
    if (mas.K4447M30_DAHIL) mas.K4447M30_TERKIN = false;
    mas.YERINDE_ARGE = KES_KUM_AY.AsInteger() == 1;
    mas.TERORLE_MUCADELE = I_YEDEK1.AsInteger() == 1;
    return mas;
}

Brut2NetTraR FillBrut2NetTraR(const TDataSet& row, bool all, char scale) {
    Brut2NetTraR line;
    int place = 0;
#define LINE(field, ...) field
#define MONTH(...) place += all;
#define UNREAD MONTH
#define FIELD(type, name, ...) Read(*row.Field(place++), line.name __VA_OPT__(, ) __VA_ARGS__);
#define RULE(name) const TField& name = *row.Field(place++);
#include "module/engine/calculation/brut2net_columns.inc"

    if (line.tip == Exemption)
        return {.tip = line.tip,
                .sira_no = line.sira_no,
                .tutar = line.tutar,
                .kykm_adi = line.kykm_adi,
                .Etutar = line.Etutar};
    line.carpan1 = (scale == 'I' ? isci : memur).AsFloat();
    if (line.tip == Deduction) line.MuafOran = fyedek2.AsFloat();
    if (line.tip == Earning) line.Sbrut = false;
    line.NetSarkanBrutu = IYEDEK1.AsInteger() == 1;
    return line;
}

// The items of a wage code, as lines that have no amounts yet. A run over many employees reads each code once.
using WageItems = std::map<ItemKey, Brut2NetTraR>;

std::shared_ptr<const WageItems> ItemsOf(const CompanyMonth& month, const QString& code, char scale) {
    const QString sql =
        Sql(u"select %1 from hesapdet, (select tip, sira_no, kykm_adi, 0 deger, 0 tutar, 0 neti from kykm_ad) puantaj "
            "where %2 and hesapdet.hesapkodu = %3%4%5",
            Raw(ColumnsOf(Statement::Items)), month.Condition(u"hesapdet"), code,
            Raw(Joined(u"puantaj"_s, u"hesapdet"_s, {"tip", "sira_no"})), Raw(WithoutSummedExemptions()));
    return UnchangedPayroll::Once(sql + QLatin1Char(scale), [&] {
        const auto items = std::make_shared<WageItems>();
        for (const TXQuery& row : Rows(sql)) {
            Brut2NetTraR item = FillBrut2NetTraR(row, false, scale);
            items->emplace(ItemKey{item.tip, item.sira_no}, std::move(item));
        }
        return std::shared_ptr<const WageItems>(items);
    });
}

// The employee's number comes last.
QString EmployeeMonthsSql(const CompanyMonth& m, const QStringList& numbers) {
    return Sql(
        u"select %1, sicilay.sicilno from sicilay %2 , hesap, sicil, sicilek where %3 and sicilay.sicilno in "
        "(%4)%5%6",
        Raw(ColumnsOf(Statement::Months)), Raw(WorkingDaysJoin(u"SICILAY"_s)), m.Condition(u"sicilay"), numbers,
        Raw(HeaderJoin(u"sicilay"_s)),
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
    QString columns = ColumnsOf(latestEntry ? Statement::DifferenceOfLatestEntry : Statement::Difference);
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
    const EmployeeMonth m = MonthOf(Sirket, period);
    inputs.mas = FillBrut2NetMasR(query, true, m, netToGross, Amount(Sirket, u"GUNLUK_SAAT"));
    for (; !query.Eof(); query.Next()) inputs.lines.push_back(FillBrut2NetTraR(query, true, inputs.mas.Isci_Memur));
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
        employees[months.Field(number)->AsString()].mas =
            FillBrut2NetMasR(months, false, month, netToGross, dailyHours);

    std::map<std::pair<QString, char>, std::shared_ptr<const WageItems>> itemsOf;  // by wage code and scale
    for (const TXQuery& row : Rows(Sql(u"SELECT SICILNO, TIP, SIRA_NO, DEGER, TUTAR, NETI FROM PUANTAJ WHERE %1 AND "
                                       "SICILNO IN (%2)",
                                       month.Condition(), numbers))) {
        const auto employee = employees.find(row.Field(0)->AsString());
        if (employee == employees.end()) continue;
        auto& [mas, lines] = employee->second;
        std::shared_ptr<const WageItems>& items = itemsOf[{mas.hesapkodu, mas.Isci_Memur}];
        if (!items) items = ItemsOf(month, mas.hesapkodu, mas.Isci_Memur);
        const auto found = items->find({int(row.Field(1)->AsInteger()), int(row.Field(2)->AsInteger())});
        // Lines that another wage code has left behind are not paid.
        if (found == items->end()) continue;
        Brut2NetTraR& line = lines.emplace_back(found->second);
        line.tutar = row.Field(4)->AsFloat();
        if (line.tip == Exemption) continue;
        line.deger = row.Field(3)->AsFloat();
        line.PNeti = row.Field(5)->AsFloat();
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
            line.tip = Exemption;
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
    const Brut2NetMasR start =
        FillBrut2NetMasR(first, false, CompanyMonth::Current(Sirket), false, Amount(Sirket, u"GUNLUK_SAAT"));
#define MONTH(field, ...) field
#define CARRIED(name) Mas.name = start.name;
#include "module/engine/calculation/brut2net_columns.inc"
    return true;
}

void LoadSarkanAmounts(Brut2NetMasR& Mas, const TDataSet& Sirket, const Brut2NetPeriod& Period) {
    TK5510M80 carried = CarriedInto(MonthOf(Sirket, Period), Sirket);
    carried.SicilNo = Period.SicilNo;
    carried.DoUpdatePuantajMasterWithPrevious2MonthsSarkanAmounts(Mas, Period.Fark);
}
