#pragma once

#include "framework/data/xquery.h"
#include "framework/database/sample_company.h"
#include "module/engine/calculation/brut2net_loader.h"
#include "module/engine/calculation/calculate_brut2net.h"
#include "module/common/months.h"
#include "module/common/payroll_session.h"
#include "tests/support/company_session.h"

// Stores the totals of a calculated month of company 01, as closing the month does.
void StoreTotals(SqlDriver& driver, const QString& sicilNo, int year, int month, const puantaj_record& Pj,
                 int part = 0);

// The small test company, with one employee and one payroll line, in a month that can be calculated. Months before 2021
// get the legal parameters of January 2023.
class PayrollMonth {
public:
    explicit PayrollMonth(int year = 2023, int month = 1);

    // Writes a column in all rows of a table, but in SICILAY only in those of the current month. The prefix TBL may be
    // left out.
    void Set(const QString& table, const QString& column, const Variant& value);
    // These write a column of a wage item, or of the employee's payroll line for it. If item or line are missing, they
    // are created.
    void SetItem(int type, int number, const QString& column, const Variant& value);
    void SetLine(int type, int number, const QString& column, const Variant& value);

    puantaj_record Calculate(Brut2NetRequest request = {});
    // Calculates what the employee is still owed for a closed month after a later raise.
    puantaj_record CalculateDifference(YearMonth past);
    // Pays this difference, and adds its taxes to those of the year.
    void MergeDifference(YearMonth past);
    // Closes the month and opens the next one with the same payroll lines.
    void Close();
    // Closes a part of the month that is paid by itself. Its days and bases count for the rest of the month.
    void ClosePart();

    // Reads the parameters again for each calculation, as the programs do after a change.
    PayrollParameters OpenParameters();

    CompanySession<TPG_VClass> Session;

private:
    CompanyMonth Month() const { return {{year_, month_}, u"01"_s}; }
    void MakeLine(int type, int number);
    TDataSet* Open(std::unique_ptr<TXQuery>& query, const QString& select);

    int year_;
    int month_;
    int parts_ = 0;  // closed parts of this month
    std::unique_ptr<TXQuery> Sirket_, KodPrm_, Glob_, Gelir_, Ozgelir_, Vergiiade_, Ayortasi_;
};
