/*
 * Reads a company's payroll options from the numbered reserve columns of KODPRM. The functions
 * that take a row find their field through Column, so the row may come from the table itself or
 * from a view, and they turn the stored text, number or date into the answer.
 */
#include "module/common/company_parameters.h"

#include "framework/data/sql.h"

namespace {

// Views that join several tables have the column with the prefix KODPRM. Without it, they may hold another table's
// column of the same name.
const TField& Column(const TDataSet& row, QStringView nameInViews) {
    // For KODPRMYEDEK7 the column of that full name is tried first; if there is none, the six
    // letters are cut off and YEDEK7 is read.
    const TField* field = row.FindField(nameInViews);
    return field ? *field : *row.FieldByName(nameInViews.sliced(QStringView(u"KODPRM").size()));
}

bool IsYes(const TField& field) { return field.AsString() == u"E"; }

}  // namespace

bool LimitsInsuranceByMonth(const TDataSet& row) { return IsYes(Column(row, u"KODPRMYEDEK")); }
bool HasFiveDayWeek(const TDataSet& row) { return Column(row, u"KODPRMYEDEK7").AsInteger() == 1; }
// Also false when the company has no row.
bool HasFiveDayWeek(const QString& Isyeri) {
    TXQuery row(nullptr);
    return row.RecSQL(Sql(u"SELECT * FROM KODPRM WHERE ISYERI=%1", Isyeri)) && HasFiveDayWeek(row);
}
bool SharesExtraEarningsByDays(const TDataSet& row) { return Column(row, u"KODPRMYEDEK8").AsInteger() != 0; }
bool GrossesUpWithoutCarriedEarnings(const TDataSet& row) { return Column(row, u"KODPRMYEDEK9").AsInteger() != 0; }
TDateTime StartOfLeaveAsWorkedDays(const TDataSet& row) { return Column(row, u"KODPRMYEDEK11").AsDateTime(); }
bool AddsRemittedTaxToNet(const TDataSet& row) { return IsYes(Column(row, u"KODPRMYEDEK12")); }
// Compared as text, so an empty column or another value gives false.
bool RemitsTaxByLaw3218(const TDataSet& row) { return Column(row, u"KODPRMYEDEK13").AsString() == u"3218"; }
double DailyBaseLimitOfSupport(const TDataSet& row) { return Column(row, u"KODPRMYEDEK15").AsFloat(); }
double DailyAmountOfSupport(const TDataSet& row) { return Column(row, u"KODPRMYEDEK16").AsFloat(); }
TDateTime StoredPensionStart(const TDataSet& row) { return Column(row, u"KODPRMYEDEK36").AsDateTime(); }
