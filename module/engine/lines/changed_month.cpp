/*
 * Compares an employee month from before a change with the same row read afterwards, and
 * recalculates the payroll lines that depend on the columns that differ. The constructor takes the
 * snapshot from before, so it must run ahead of the SQL that makes the change. UpdateLines then
 * reads the row again and decides whether to create, replace or recalculate lines. Wages written
 * on the way go through StoreWage, which reads the row again, so that later steps calculate with
 * the new amount.
 */
#include "module/engine/lines/changed_month.h"

#include <algorithm>

#include "framework/data/sql.h"
#include "module/engine/gross_up/gross_up.h"
#include "module/engine/gross_up/net_to_gross.h"
#include "module/engine/lines/line_amounts.h"
#include "module/engine/lines/line_maintenance.h"

namespace {

// When the column changes, the payroll lines of items with one of these multipliers (CARPAN) must be recalculated.
// Columns without multipliers are handled by UpdateLines or, for NETI, by the program that changes the net wage.
struct Dependence {
    QStringView column;
    QStringView multipliers;
};
// Entries without letters make LinesDependOn return true, but add nothing to the multipliers of a
// change.
const Dependence Dependences[] = {
    {u"UCRETI", WageMultipliers},
    {u"UCRET_NEVI", WageMultipliers},
    {u"NETTENGIT", WageMultipliers},
    {u"GUNLUK_SAAT", WageMultipliers},
    {u"SENDIKA", u"E"},
    {u"MEDENIHAL", u"V"},
    {u"COCUK_ADEDI", ChildrenMultipliers},
    {u"OKUL_ONCESI_COCUK", ChildrenMultipliers},
    {u"ILKOKUL_COCUK", ChildrenMultipliers},
    {u"ORTA_COCUK", ChildrenMultipliers},
    {u"LISE_COCUK", ChildrenMultipliers},
    {u"YUKSEK_COCUK", ChildrenMultipliers},
    {u"COCUK_LIM", ChildrenMultipliers},
    {u"HESAPKODU", {}},
    {u"NETI", {}},
    {u"DOVIZ_MAAS", {}},
    {u"DOGRUDANGIDER", {}},
};

// The field type in `now` decides how to compare. A column that `now` lacks counts as unchanged.
bool Differ(const TDataSet& before, const TDataSet& now, QStringView column) {
    const TField* field = now.FindField(column);
    if (!field) return false;
    return field->IsNumber() ? Amount(before, column) != field->AsFloat()
                             : CompareAsDatabase(Text(before, column), field->AsString()) != 0;
}

}  // namespace

bool LinesDependOn(QStringView column) {
    return std::ranges::find(Dependences, column, &Dependence::column) != std::end(Dependences);
}

QString MultipliersOfChange(const TDataSet& before, const TDataSet& now) {
    QString multipliers;
    // Letters that are already in the result are skipped, so if both UCRETI and UCRET_NEVI change,
    // WageMultipliers is added once.
    for (const auto& [column, letters] : Dependences)
        if (!multipliers.contains(letters) && Differ(before, now, column)) multipliers += letters;
    return multipliers;
}

ChangedMonth::ChangedMonth(const EmployeeMonth& month, const TBordroGlobalQueries& parameters)
    : month_(month), parameters_(parameters) {
    ReadRow();
}

// Destroys the previous row, so a reference obtained from Row() is invalid after this.
void ChangedMonth::ReadRow() { row_ = TBordroSicilAy::YeniSicilAyQuery(parameters_, month_.employee, month_.company); }

bool ChangedMonth::HasWageCode() const {
    return HasRow(Sql(u"SELECT HESAPKODU FROM HESAP WHERE %1 AND HESAPKODU=%2", month_.CompanyMonth::Condition(),
                      Text(*row_, u"HESAPKODU")));
}

// The column name goes into the SQL as it is, so pass only fixed names.
void ChangedMonth::StoreWage(QStringView column, double amount) {
    ExecuteSql(Sql(u"UPDATE SICILAY SET %1=%2 WHERE %3", Raw(column.toString()), amount, month_.Condition()));
    ReadRow();
}

bool ChangedMonth::StoreGrossOfNet() {
    const double net = Amount(*row_, u"NETI");
    if (net <= 0) return false;
    const double gross = CalculateNet2Brut(*row_, parameters_.Parameters(), {.Net = net, .PerWageUnit = true}).Brut;
    if (gross > 0) StoreWage(u"UCRETI", gross);
    return gross > 0;
}

void ChangedMonth::GrossUpLines() const {
    GrossUpAllKYKLines(*row_, parameters_.Parameters(), {.WriteWageNets = true, .SpreadOverAllLines = true});
}

void ChangedMonth::RecalculateLines(QStringView multipliers) {
    UpdateLinesByCarpan(multipliers, *row_, *row_, parameters_.xqPerGenel(), Letter(*row_, u"UCRET_NEVI", 'A'), true);
}

void ChangedMonth::UpdateLines() {
    // The old row must be moved out first, since ReadRow would destroy it.
    const std::unique_ptr<TXQuery> before = std::move(row_);
    ReadRow();
    if (!row_->Found() || !HasWageCode()) return;
    const TDataSet& company = parameters_.xqPerGenel();
    if (!before->Found()) return CreateDayEarningLines(*row_, *row_, *row_, company, false);

    // Comes before the comparison below. A new DOVIZ_MAAS has no multipliers itself, but the
    // UCRETI stored here then differs from the old row and brings in WageMultipliers.
    const bool isConverted = ConvertCurrencyWage(*before), hasOtherCode = Differ(*before, *row_, u"HESAPKODU");
    if (hasOtherCode) {
        DeleteDayEarningLines(*row_, company, *row_, false);
        CreateDayEarningLines(*row_, *row_, *row_, company, false);
    } else if (const QString multipliers = MultipliersOfChange(*before, *row_); !multipliers.isEmpty()) {
        // Passes the wage kind from before the change, whereas RecalculateLines passes the current
        // one.
        UpdateLinesByCarpan(multipliers, *row_, *row_, company, Letter(*before, u"UCRET_NEVI", 'A'), true);
    }
    if (isConverted && IsAgreedAsNet()) GrossUpLines();
    if (hasOtherCode) return;
    // Reached only if the wage code stayed the same, since a new code has just created all lines.
    if (Amount(*before, u"DOGRUDANGIDER") != 0 && Amount(*row_, u"DOGRUDANGIDER") == 0) RecalculateLines(u"Z");
}

// Converts a changed wage in foreign currency to liras, at the rate of the old wage. Converts nothing if the liras were
// changed, too, or if another currency was chosen, whose rate isn't known here.
bool ChangedMonth::ConvertCurrencyWage(const TDataSet& before) {
    const auto differs = [&](QStringView column) { return Differ(before, *row_, column); };
    if (Count(before, u"DOVIZ_CINSI") <= 0 || differs(u"DOVIZ_CINSI") || differs(u"UCRETI") || differs(u"NETI") ||
        !(differs(u"DOVIZ_MAAS") || differs(u"NETTENGIT")))
        return false;
    const double currencyWage = Amount(before, u"DOVIZ_MAAS");
    const double liras = Amount(before, IsYes(before, u"NETTENGIT") ? u"NETI" : u"UCRETI");
    if (currencyWage <= 0 || liras <= 0 || Amount(*row_, u"DOVIZ_MAAS") <= 0) return false;
    // If 1,000 in currency were 30,000 liras and the wage is now 1,100, this stores 30,000 / 1,000
    // * 1,100 = 33,000.
    StoreWage(IsAgreedAsNet() ? u"NETI" : u"UCRETI", liras / currencyWage * Amount(*row_, u"DOVIZ_MAAS"));
    if (IsAgreedAsNet()) StoreGrossOfNet();
    return true;
}

void StoreGrossOfAgreedNet(const EmployeeMonth& month) {
    const TBordroGlobalQueries parameters(month);
    ChangedMonth changed(month, parameters);
    // StoreGrossOfNet changes UCRETI only, so the wage lines must be recalculated after it.
    if (changed.IsAgreedAsNet() && changed.StoreGrossOfNet()) changed.RecalculateLines(WageMultipliers);
}
