/*
 * Loads what the gross-to-net calculation needs of one employee-month. ReadInputs does the main
 * work: it chooses the month, fills the month record from one wide SELECT, and turns each payroll
 * row into a copy of its item from the wage code plus the amounts of the row. A normal payroll
 * then gets what closed parts have paid, while a difference payroll gets what the past month paid
 * and has already merged tax sums taken out. The column list is included several times under
 * different macros, so the SELECT and the code that reads its row by position keep one common
 * order. Texts and item lists that are the same for many employees are kept and shared, and only
 * the amounts are read for each employee.
 */
#include "module/engine/calculation/brut2net_loader.h"

#include "framework/data/sql.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/sql_text.h"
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

enum class Payroll { Normal, Difference, DifferenceOfLatestEntry };

// The SQL expressions of one column for the three kinds of payroll. Each default takes the value
// of the member before it, so an entry with one expression uses it for all three, and an entry
// with two uses the second for both kinds of difference payroll.
struct MonthColumn {
    const char* normal;
    const char* difference = normal;
    const char* latestEntry = difference;  // in a difference payroll that follows the employee into his latest company
};
// FillBrut2NetMasR reads the columns in the order of this array, because both expand the same
// list. ItemColumns and ItemOf are tied together in the same way.
constexpr MonthColumn MonthColumns[] = {
#define MONTH(field, ...) {__VA_ARGS__},
#include "module/engine/calculation/brut2net_columns.inc"
};
constexpr const char* ItemColumns[] = {
#define LINE(field, sql) sql,
#include "module/engine/calculation/brut2net_columns.inc"
};

// Writes the functions ISNULL(…) and SIFRECOZ(…) in `columns` as the current database spells them. SIFRECOZ reads a
// protected amount.
QString SpellForDatabase(QString columns) {
    // OZ is the alias that DifferenceSql gives to the table OZLUK on SQL Server. For other
    // databases the prefix is dropped and the column name stands alone.
    columns.replace(u"{OZ}"_s, IsSqlServer() ? u"OZ."_s : QString());
    QString text;
    const QString call = u"SIFRECOZ("_s;
    // In "a,SIFRECOZ(b.x),c" the call is found at 2, its argument starts at 2 + 9 = 11 and the
    // closing parenthesis is at 14. The loop copies "a,", writes the wrapped call around "b.x" and
    // goes on from 15, where no further call is found and ",c" is copied.
    for (qsizetype from = 0;;) {
        const qsizetype at = columns.indexOf(call, from);
        if (at < 0) {
            text += columns.sliced(from);
            break;
        }
        const qsizetype argument = at + call.size();
        // The first closing parenthesis ends the argument, so an argument must not contain
        // parentheses of its own.
        const qsizetype end = columns.indexOf(u')', argument);
        text += columns.sliced(from, at - from);
        text += (IsSqlServer() ? u"CAST(DBO.SIFRECOZ( %1 ) AS DECIMAL(28,8))"_s : u"TO_NUMBER(SIFRECOZ( %1 ))"_s)
                    .arg(columns.sliced(argument, end - argument));
        from = end + 1;
    }
    // The search is case-sensitive, so the column list has to write ISNULL in capitals.
    if (!IsSqlServer()) text.replace(u"ISNULL("_s, u"NVL("_s);
    return text;
}

// The employee-month to read: that of `period`, or else the company's current month.
EmployeeMonth MonthOf(const TDataSet& Sirket, const Brut2NetPeriod& period) {
    CompanyMonth month = CompanyMonth::Current(Sirket);
    // A difference payroll goes first, and its year and month are taken as they are, so they must
    // be filled in. Otherwise `Yil` and `Ay` count only together: with 2020 and 0 the company's
    // current month stays.
    if (period.Fark)
        month = {{period.FarkYil, period.FarkAy}, month.company};
    else if (period.Yil > 0 && period.Ay > 0)
        month = {{period.Yil, period.Ay}, month.company};
    return month.Employee(period.SicilNo);
}

// Returns " and a.isyeri = b.isyeri and …" for the given columns.
QString JoinCondition(const QString& a, const QString& b, std::initializer_list<const char*> columns) {
    // Each condition starts with " and ", so the result can only stand behind another condition.
    QString text;
    for (const char* column : columns)
        text += Sql(u" and %1.%3 = %2.%3", Raw(a), Raw(b), Raw(QLatin1StringView(column)));
    return text;
}

// Joins a payroll line to its employee-month and to its item in HESAPDET.
QString ItemJoinCondition(const QString& month, const QString& line) {
    // The wage code comes from the employee-month, and the line adds only its type and number.
    return JoinCondition(month, line, {"isyeri", "sicilno", "yil", "ay", "ayici"}) +
           JoinCondition(u"hesapdet"_s, month, {"isyeri", "yil", "ay", "ayici", "hesapkodu"}) +
           JoinCondition(u"hesapdet"_s, line, {"tip", "sira_no"});
}

QString WageCodeJoinCondition(const QString& month) {
    return JoinCondition(u"hesap"_s, month, {"isyeri", "yil", "ay", "ayici", "hesapkodu"});
}

// The outer join keeps an employee-month whose year and month have no row in AYCALGUN.
QString WorkingDaysJoinSql(const QString& month) {
    return Sql(
        u" LEFT OUTER JOIN AYCALGUN ON (AYCALGUN.ISYERI = %1.ISYERI AND AYCALGUN.YIL = %1.YIL AND AYCALGUN.AY = %1.AY)",
        Raw(month));
}

// Leaves out exemption items with a ratio, since BuildFarkExemptionSumSQL sums them.
QString WithoutSummedExemptionsCondition() {
    // A ratio that is null counts as 0, so such an exemption stays a line of its own. An exemption
    // with ratio 15 gets no item here, and ReadLines then skips its payroll rows because it finds
    // no item for them. Without this the amount would be counted twice, once as a line and once in
    // the sum.
    return u" and (("_s + GetIsNullFunc() + u"(hesapdet.fyedek2,0) = 0 and hesapdet.tip=4)or hesapdet.tip<>4)"_s;
}

const QString& ColumnsOf(Payroll payroll) {
    // The database is part of the key because the spelling differs. The returned reference stays
    // valid when another text is added, since a std::map doesn't move its elements, but it belongs
    // to this thread.
    thread_local std::map<std::pair<Payroll, bool>, QString> texts;
    QString& text = texts[{payroll, IsSqlServer()}];
    if (!text.isEmpty()) return text;
    QStringList columns;
    for (const MonthColumn& column : MonthColumns)
        columns.append(QLatin1StringView(payroll == Payroll::Normal       ? column.normal
                                         : payroll == Payroll::Difference ? column.difference
                                                                          : column.latestEntry));
    return text = SpellForDatabase(columns.join(u','));
}

bool IsYes(const TField& column) { return column.AsString() == u"E"; }

// The macros call Read with the field itself, so the field's type selects the overload. Text needs
// its greatest length as an extra argument, and a letter needs the value to use for an empty
// column.
void Read(const TField& column, bool& flag) { flag = IsYes(column); }
void Read(const TField& column, int& count) { count = int(column.AsInteger()); }
void Read(const TField& column, double& amount) { amount = column.AsFloat(); }
void Read(const TField& column, QString& text, int length) { text = column.AsString().left(length); }
void Read(const TField& column, char& letter, char empty) {
    const QString text = column.AsString();
    letter = text.isEmpty() ? empty : text.front().toLatin1();
}

// With `netToGross`, a wage that isn't monthly always counts 30 working days.
Brut2NetMasR FillBrut2NetMasR(const TDataSet& row, const YearMonth& m, bool netToGross, double companyDailyHours) {
    // Each FIELD and each RULE uses up one column, in the order of the list. A RULE column isn't
    // stored in the record but gets a local name, for the decisions below.
    Brut2NetMasR mas;
    int place = 0;
#define MONTH(field, ...) field
#define FIELD(type, name, ...) Read(*row.Field(place++), mas.name __VA_OPT__(, ) __VA_ARGS__);
#define RULE(name) const TField& name = *row.Field(place++);
#include "module/engine/calculation/brut2net_columns.inc"

    // Before 2004 the flag is set for everyone, whatever the column says.
    mas.ind_dilek = mas.ind_dilek || m.year < 2004;
    mas.GS = GetDailyHours(mas.GS, companyDailyHours);
    mas.YabanciOzel = KUL_NUMERIC_4.AsFloat() == -1 && mas.ssk_durum == 'Y' && m == YearMonth{2003, 8};
    // If the setting is on and the calendar gives 26 days, a wage of type A keeps 26 in both
    // directions, while another type keeps 26 from gross to net but gets 30 from net to gross. A
    // day count of 0 also becomes 30.
    if (!GetSetting_AYCALGUN() || mas.CalismaGunu == 0 || (netToGross && mas.ucret_nevi != 'A')) mas.CalismaGunu = 30;
    // An employee may be excluded from a remission (premium or tax that the state waives).
    if (IsYes(C_YEDEK1)) mas.K6111GM10_TERKIN = false;
    // This exclusion has a column of its own, and the next one follows from another flag of the
    // record. They have to come after the columns are read, since they overrule what was read.
    if (IsYes(K4447_GM19_TERKIN_HARIC)) mas.K4447GM19_TERKIN = false;
    if (mas.K4447M30_DAHIL) mas.K4447M30_TERKIN = false;
    mas.YERINDE_ARGE = KES_KUM_AY.AsInteger() == 1;
    mas.TERORLE_MUCADELE = I_YEDEK1.AsInteger() == 1;
    return mas;
}

// The items of a wage code, as lines that have no amounts yet.
using WageItems = std::map<ItemKey, Brut2NetTraR>;

Brut2NetTraR ItemOf(const TDataSet& row, char scale) {
    Brut2NetTraR line;
    int place = 0;
#define LINE(field, sql) field
#define FIELD(type, name, ...) Read(*row.Field(place++), line.name __VA_OPT__(, ) __VA_ARGS__);
#define RULE(name) const TField& name = *row.Field(place++);
#include "module/engine/calculation/brut2net_columns.inc"

    // An exemption line keeps only its identity and name, and ReadLines adds just the amount. Its
    // ratio is dropped here, because exemptions with a ratio come in as sums from
    // LoadBrut2NetInputs.
    if (line.tip == Exemption) return {.tip = line.tip, .sira_no = line.sira_no, .kykm_adi = line.kykm_adi};
    line.carpan1 = (scale == 'I' ? isci : memur).AsFloat();
    // The column fyedek2 is used as an exemption ratio only for deductions.
    if (line.tip == Deduction) line.MuafOran = fyedek2.AsFloat();
    if (line.tip == Earning) line.Sbrut = false;
    line.NetSarkanBrutu = IYEDEK1.AsInteger() == 1;
    return line;
}

// Returns the items of one wage code, shared by the employees who have that code and scale. The
// map is const because changing it would change the lines of the others.
std::shared_ptr<const WageItems> ItemsOf(const CompanyMonth& month, const QString& code, char scale) {
    const QString ofCode = Sql(u"%1 and hesapdet.hesapkodu = %2", month.Condition(u"hesapdet"), code);
    // The scale is added to the key because it decides `carpan1` but doesn't appear in the query.
    // Without it, workers and civil servants with the same code would share one factor.
    return UnchangedPayroll::Once(ofCode + QLatin1Char(scale), [&] {
        QStringList columns;
        for (const char* column : ItemColumns) columns.append(QLatin1StringView(column));
        const auto items = std::make_shared<WageItems>();
        // The inner join with kykm_ad leaves out an item that has no name row there.
        for (const TXQuery& row :
             Rows(Sql(u"select %1 from hesapdet, kykm_ad where %2%3%4", Raw(columns.join(u',')), Raw(ofCode),
                      Raw(JoinCondition(u"kykm_ad"_s, u"hesapdet"_s, {"tip", "sira_no"})),
                      Raw(WithoutSummedExemptionsCondition())))) {
            Brut2NetTraR item = ItemOf(row, scale);
            items->emplace(ItemKey{item.tip, item.sira_no}, std::move(item));
        }
        return std::shared_ptr<const WageItems>(items);
    });
}

// The employee number stands behind the listed columns so that it doesn't shift the positions.
// HESAP, SICIL and SICILEK are inner joins: if one of them has no matching row, the month isn't
// found and ReadInputs returns false.
QString MonthSql(const EmployeeMonth& m) {
    return Sql(u"select %1, sicilay.sicilno from sicilay%2, hesap, sicil, sicilek where %3%4%5%6",
               Raw(ColumnsOf(Payroll::Normal)), Raw(WorkingDaysJoinSql(u"sicilay"_s)), m.Condition(u"sicilay"),
               Raw(WageCodeJoinCondition(u"sicilay"_s)),
               Raw(JoinCondition(u"sicil"_s, u"sicilay"_s, {"isyeri", "sicilno"})),
               Raw(JoinCondition(u"sicilek"_s, u"sicilay"_s, {"isyeri", "sicilno"})));
}

// Selects the past month as `a`, together with the totals that it paid, and the employee's current month as `b`, which
// has the year's sums so far.
QString DifferenceSql(const EmployeeMonth& m, YearMonth current) {
    const bool latestEntry = GetSetting_FARKISLEMISICILNOKONTROL();
    // Part 0 is the row of the open month, not of a closed part.
    const QString now =
        Sql(u"b.SICILNO = a.SICILNO AND b.YIL = %1 AND b.AY = %2 AND b.AYICI = 0", current.year, current.month);
    // Finds the company of the employee's latest entry date and reads his current month there. If
    // he entered company 1 in 2019 and company 2 in 2022, `b` comes from company 2, while `a`
    // stays in the company of the past month.
    const QString entries =
        u" LEFT OUTER JOIN (SELECT ISYERI, TBLGIRCIK.SICILNO FROM TBLGIRCIK JOIN (SELECT SICILNO, MAX(GIRISTAR) AS "
        "MAXGIRISTAR FROM TBLGIRCIK GROUP BY SICILNO) MAXGIRCIK ON (TBLGIRCIK.SICILNO = MAXGIRCIK.SICILNO AND "
        "TBLGIRCIK.GIRISTAR = MAXGIRCIK.MAXGIRISTAR)) TESTT ON TESTT.SICILNO = a.SICILNO LEFT OUTER JOIN TBLSICILAY b "
        "ON b.ISYERI = TESTT.ISYERI AND "_s;
    const QString files = IsSqlServer() ? u" LEFT OUTER JOIN OZLUK OZ ON OZ.OZLUKID = SICIL.OZLUKID"_s : QString();
    // A missing current month only leaves the columns of `b` null, because of the outer joins. An
    // employee without a matching `sicil` row is dropped, though, and with the setting on that row
    // is looked up in the company of his latest entry.
    return Sql(u"select %1, a.sicilno from sicilay a%2%3%4, hesap, %5, sicilek, %6 where %7%8%9%10%11",
               Raw(ColumnsOf(latestEntry ? Payroll::DifferenceOfLatestEntry : Payroll::Difference)),
               Raw(WorkingDaysJoinSql(u"a"_s)),
               Raw(latestEntry ? entries : u" LEFT OUTER JOIN SICILAY b ON b.ISYERI = a.ISYERI AND "_s), Raw(now),
               Raw(latestEntry ? u"tblsicil sicil"_s + files : u"sicil"_s), DeclaredTotalsSql(m), m.Condition(u"a"),
               Raw(WageCodeJoinCondition(u"a"_s)),
               Raw(JoinCondition(u"sicil"_s, latestEntry ? u"TESTT"_s : u"a"_s, {"isyeri", "sicilno"})),
               Raw(JoinCondition(u"sicilek"_s, u"a"_s, {"isyeri", "sicilno"})),
               Raw(JoinCondition(u"puan"_s, u"a"_s, {"isyeri", "sicilno", "yil", "ay", "ayici"})));
}

// Sums what the month has paid for each item, including what settled difference payrolls have paid for it.
QString PaidAmountsSql(const EmployeeMonth& m) {
    // UNION ALL is needed below, since a plain UNION would drop one of two equal rows and lose its
    // amount.
    const auto of = [&m](const char* value, const char* table) {
        return Sql(u"SELECT SICILNO, TIP, SIRA_NO, TUTAR, %1 DEGER FROM %2 WHERE %3", Raw(QLatin1StringView(value)),
                   Raw(QLatin1StringView(table)), m.ConditionOfAllParts());
    };
    // Settled differences add their amounts but no days or hours. If the month paid 1000 for 30
    // days and a settled difference paid 200, the item has TUTAR 1200 and DEGER 30.
    const QString settled =
        SettledDifferenceCount(m) > 0 ? u" UNION ALL "_s + of("0", "FPUANTAJ") + u" AND AYICI > 0"_s : QString();
    return u"SELECT SICILNO, TIP, SIRA_NO, SUM(TUTAR) TUTAR, SUM(DEGER) DEGER FROM ("_s + of("DEGER", "PUANTAJ") +
           settled + u") P GROUP BY SICILNO, TIP, SIRA_NO"_s;
}

void ReadLines(Brut2NetInputs& inputs, const EmployeeMonth& m, bool fark) {
    const std::shared_ptr<const WageItems> items = ItemsOf(m, inputs.mas.hesapkodu, inputs.mas.Isci_Memur);
    // An index has the order TIP, SIRA_NO. Sorting by these two alone would make SQLite follow that index and read the
    // whole month for each group of employees.
    for (const TXQuery& row :
         RowsOf(m.employee, Sql(u"SELECT SICILNO, TIP, SIRA_NO, DEGER, TUTAR, NETI FROM %1 WHERE %2 ORDER BY SICILNO, "
                                "TIP, SIRA_NO",
                                Raw(fark ? u"FPUANTAJ"_s : u"PUANTAJ"_s), m.Condition()))) {
        const auto found = items->find(ItemKey::OfRow(row));
        // Lines left over from another wage code are not paid.
        if (found == items->end()) continue;
        // This has to be a copy, because the found item belongs to the shared map.
        Brut2NetTraR& line = inputs.lines.emplace_back(found->second);
        line.tutar = Amount(row, u"TUTAR");
        if (line.tip == Exemption) continue;
        line.deger = Amount(row, u"DEGER");
        line.PNeti = Amount(row, u"NETI");
    }
}

// Calls `apply` for each payroll line with the row that has the same item.
template <class Apply>
void ForEachLineWithRow(Brut2NetInputs& inputs, const RowsOf& rows, Apply apply) {
    // A row whose item isn't among the lines is passed over, and a line without a row keeps its
    // zeros.
    for (const TXQuery& row : rows)
        for (Brut2NetTraR& line : inputs.lines)
            if (ItemKey{line.tip, line.sira_no} == ItemKey::OfRow(row)) apply(line, row);
}

std::unique_ptr<TPuantajHesap> CreateCalculator(const YearMonth& m, bool fark) {
    if (fark) return std::make_unique<TFarkPuantajHesap>(m.year, m.month);
    return std::make_unique<TNormalPuantajHesap>(m.year, m.month);
}

// An exemption may be a fixed amount or a ratio.
bool HasExemption(const Brut2NetTraR& line) { return line.gv_muaf > 0 || line.MuafOran > 0; }

// Reads what the month's closed parts paid for each item, since they have used up that much of its monthly exemption.
void ReadPaidByEarlierParts(const TDataSet& Sirket, const EmployeeMonth& m, Brut2NetInputs& inputs) {
    const int parts = CountClosedParts(m, Sirket);
    // A closed part that is itself being calculated gets nothing here. The check of the lines
    // saves a query for employees whose items have no exemption.
    if (m.part > 0 || parts == 0 || std::ranges::none_of(inputs.lines, HasExemption)) return;
    // With 2 closed parts this sums parts 1 and 2 and leaves out part 0, which is the one being
    // calculated.
    const QString paid =
        Sql(u"SELECT SICILNO, TIP, SIRA_NO, SUM(TUTAR) TUTAR FROM PUANTAJ WHERE %1 AND AYICI BETWEEN 1 AND %2 GROUP BY "
            "SICILNO, TIP, SIRA_NO",
            m.ConditionOfAllParts(), parts);
    ForEachLineWithRow(inputs, RowsOf(m.employee, paid), [](Brut2NetTraR& line, const TDataSet& row) {
        line.paidByEarlierParts = Amount(row, u"TUTAR");
    });
}

// Whether any item has a summed exemption. Few companies have one, so a run over many employees reads this only once.
bool HasSummedExemptions(const EmployeeMonth& m) {
    // The query names neither employee nor wage code, so one answer serves the whole company for
    // the month.
    const QString sql =
        Sql(u"select tip from hesapdet where isyeri = %1 and yil = %2 and ay = %3 and ayici = 0 and tip = 4 and "
            "fyedek2 > 0",
            m.company, m.year, m.month);
    return UnchangedPayroll::Once(sql, [&] { return TXQuery(nullptr).RecSQL(sql); });
}

// A carried base of 5000 with 1200 merged becomes 3800, and with 6000 merged it becomes 0. When
// nothing was merged the field isn't touched, so a negative value then stays as it is.
void SubtractMergedTax(const MergedTax& merged, Brut2NetMasR& Mas) {
    for (const auto& [carried, amount] : {std::pair{&Mas.gv_mat, merged.base},
                                          {&Mas.gv_kum, merged.tax},
                                          {&Mas.kalanind, merged.allowance},
                                          {&Mas.yuvarlamafarki, merged.rounding}})
        if (amount != 0) *carried = ZeroIfNegative(*carried - amount);
}

// Returns false if the month has no row or none of its lines belongs to the wage code. The order
// matters: the lines need the wage code and scale from the month record, and the paid amounts need
// the lines.
bool ReadInputs(Brut2NetInputs& inputs, const TDataSet& Sirket, const Brut2NetPeriod& period, bool netToGross) {
    // Clears what an earlier load left behind, since lines are appended.
    inputs = {};
    const EmployeeMonth m = MonthOf(Sirket, period);
    const CompanyMonth current = CompanyMonth::Current(Sirket);
    for (const TXQuery& month : RowsOf(m.employee, period.Fark ? DifferenceSql(m, current) : MonthSql(m))) {
        inputs.mas = FillBrut2NetMasR(month, m, netToGross, Amount(Sirket, u"GUNLUK_SAAT"));
        ReadLines(inputs, m, period.Fark);
        // One row describes the month, so any further row is ignored.
        break;
    }
    if (inputs.lines.empty()) return false;
    if (period.Fark) {
        // For an item that the past month didn't pay, `Etutar` and `Edeger` stay 0, so the whole
        // new amount is a difference.
        ForEachLineWithRow(inputs, RowsOf(m.employee, PaidAmountsSql(m)), [](Brut2NetTraR& line, const TDataSet& paid) {
            line.Etutar = Amount(paid, u"TUTAR");
            if (line.tip != Exemption) line.Edeger = Amount(paid, u"DEGER");
        });
        SubtractMergedTax(MergedTaxOf(m, current), inputs.mas);
    } else {
        ReadPaidByEarlierParts(Sirket, m, inputs);
    }
    inputs.mas.YilinIlkAsgariUcreti = CreateCalculator(m, period.Fark)->YilinIlkAsgariUcretDegeri(current.company);
    // Writes into the month record, so it has to follow the assignment to `inputs.mas` above.
    LoadSarkanAmounts(inputs.mas, Sirket, period);
    return true;
}

}  // namespace

int CountClosedParts(const CompanyMonth& month, const TDataSet& Sirket) {
    // Only year and month are compared, so `Sirket` must be the row of the same company as
    // `month`.
    if (YearMonth(month) == YearMonth(CompanyMonth::Current(Sirket))) return Count(Sirket, u"KACAYICI");
    const QString sql = Sql(u"SELECT MAX(AYICI) FROM HESAP WHERE %1", month.ConditionOfAllParts());
    return UnchangedPayroll::Once(sql, [&] { return int(ReadNumber(sql)); });
}

Raw DeclaredTotalsSql(const EmployeeMonth& m) {
    // Both results are called puan and have the same key columns, so a caller can join either of
    // them in the same way.
    if (SettledDifferenceCount(m) == 0) return {u"puan"_s};
    // Only the columns marked SUM can be added up. Those marked SET expand to nothing and are
    // missing from the summed table.
    static const QStringList columns = {
#define SUM(field, column, value) QStringLiteral(column),
#define SET(field, column, value)
#include "module/engine/results/puan_r_fields.inc"
#undef SUM
#undef SET
    };
    QStringList sums;
    for (const QString& column : columns) sums.append(Sql(u"SUM(%1) %1", Raw(column)));
    // The constant part 0 lets the join on AYICI match the month's own row. A total of 1000 in
    // PUAN and a settled difference of 200 in FPUAN come out as one row with 1200.
    return {
        Sql(u"(SELECT ISYERI, SICILNO, YIL, AY, 0 AYICI, %1 FROM (SELECT ISYERI, SICILNO, YIL, AY, %2 FROM PUAN WHERE "
            "%3 UNION ALL SELECT ISYERI, SICILNO, YIL, AY, %2 FROM FPUAN WHERE %4 AND AYICI > 0) T GROUP BY ISYERI, "
            "SICILNO, YIL, AY) puan",
            Raw(sums.join(u',')), Raw(columns.join(u',')), m.Condition(), m.ConditionOfAllParts())};
}

// Exemptions of 100 and 50 with ratio 15 become one row of 150 that carries the lower of their two
// numbers, while one with ratio 10 gets a row of its own.
QString BuildFarkExemptionSumSQL(const TDataSet& Sirket, const Brut2NetPeriod& Period) {
    const EmployeeMonth m = MonthOf(Sirket, Period);
    const QString line = Period.Fark ? u"fpuantaj"_s : u"puantaj"_s;
    return Sql(
        u"select Min(%1.sira_no) sira_no, sum(tutar) tutar, hesapdet.fyedek2, sicilay.sicilno from %1, hesapdet, "
        "sicilay where %2%3 and hesapdet.fyedek2 > 0 and hesapdet.tip=4 Group by sicilay.sicilno, hesapdet.fyedek2 "
        "order by hesapdet.fyedek2",
        Raw(line), m.Condition(u"sicilay"), Raw(ItemJoinCondition(u"sicilay"_s, line)));
}

bool LoadBrut2NetInputs(Brut2NetInputs& Inputs, const TDataSet& Sirket, const Brut2NetPeriod& Period, bool NetToGross) {
    // An employee whose only lines are exemptions with a ratio also ends here, because ReadLines
    // has left those out.
    if (!ReadInputs(Inputs, Sirket, Period, NetToGross)) return false;
    if (!HasSummedExemptions(MonthOf(Sirket, Period))) return true;
    for (const TXQuery& sum : RowsOf(Period.SicilNo, BuildFarkExemptionSumSQL(Sirket, Period)))
        Inputs.lines.push_back({.tip = Exemption,
                                .sira_no = Count(sum, u"SIRA_NO"),
                                .kykm_adi = u"Özel Sigorta"_s,
                                .MuafOran = Amount(sum, u"FYEDEK2"),
                                .tutar = Amount(sum, u"TUTAR")});
    return true;
}

// `Fark` stays false although the caller works on a difference, so the lines come from PUANTAJ,
// which holds what the month itself paid, and not from FPUANTAJ.
bool LoadFarkBrut2NetInputs(Brut2NetInputs& Inputs, const TDataSet& Sirket, const QString& SicilNo, int Yil, int Ay) {
    return ReadInputs(Inputs, Sirket, {.SicilNo = SicilNo, .Yil = Yil, .Ay = Ay}, false);
}

bool RestoreStartOfMonth(Brut2NetMasR& Mas, const TDataSet& Sirket, const QString& SicilNo) {
    if (Count(Sirket, u"KACAYICI") == 0) return false;
    const CompanyMonth month = CompanyMonth::Current(Sirket);
    // The row of part 1 still has the sums from before that part was closed.
    for (const TXQuery& first : RowsOf(SicilNo, MonthSql(month.Employee(SicilNo).Part(1)))) {
        // The whole record is filled, but only the fields marked CARRIED are copied, so the rest
        // of `Mas` keeps its current values.
        const Brut2NetMasR start = FillBrut2NetMasR(first, month, false, Amount(Sirket, u"GUNLUK_SAAT"));
#define MONTH(field, ...) field
#define CARRIED(name) Mas.name = start.name;
#include "module/engine/calculation/brut2net_columns.inc"
        return true;
    }
    return false;
}

// Needs the month that is calculated as well as the company's current month, which may be later.
// The result goes straight into `Mas`.
void LoadSarkanAmounts(Brut2NetMasR& Mas, const TDataSet& Sirket, const Brut2NetPeriod& Period) {
    const EmployeeMonth m = MonthOf(Sirket, Period);
    TK5510M80 carried;
    carried.Isyeri = m.company;
    carried.SicilNo = m.employee;
    carried.Yil = m.year;
    carried.Ay = m.month;
    carried.SimdikiYil = Count(Sirket, u"SIMDIKIYIL");
    carried.SimdikiAy = Count(Sirket, u"SIMDIKIAY");
    carried.DoUpdatePuantajMasterWithPrevious2MonthsSarkanAmounts(Mas, Period.Fark);
}
