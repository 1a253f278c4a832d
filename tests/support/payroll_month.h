#pragma once

#include "framework/data/xquery.h"
#include "framework/database/sample_company.h"
#include "module/engine/calculation/brut2net_loader.h"
#include "module/engine/calculation/calculate_brut2net.h"
#include "module/common/months.h"
#include "module/common/payroll_session.h"
#include "tests/support/company_session.h"

// The totals of a calculated month of company 01, as the end of the month stores them.
void StoreTotals(SqlDriver& driver, const QString& sicilNo, int year, int month, const puantaj_record& Pj,
                 int part = 0);

// The small test company, one employee with one wage line, in a month that can be calculated. Months before 2021 take
// the legal parameters of January 2023.
class PayrollMonth {
public:
    explicit PayrollMonth(int year = 2023, int month = 1);

    // Writes a column of every row of a table; of the employee-months only the current one. Plain names are enough.
    void Set(const QString& table, const QString& column, const Variant& value);
    // The employee's line with its item; both are made when they are missing.
    void SetItem(int type, int number, const QString& column, const Variant& value);
    void SetLine(int type, int number, const QString& column, const Variant& value);

    puantaj_record Calculate(Brut2NetRequest request = {});
    // What a wage that has changed since owes the employee for a closed month.
    puantaj_record CalculateDifference(YearMonth past);
    // Pays it: its taxes join those of the year.
    void MergeDifference(YearMonth past);
    // Transfers the company to the next month, where the clerk enters the same lines again.
    void Close();
    // Stores the totals of a part of the month that is paid by itself; the month goes on with its days and bases.
    void ClosePart();

    // The parameter queries are read anew for each calculation, as the programs do after a change.
    PayrollParameters OpenParameters();

    CompanySession<TPG_VClass> Session;

private:
    CompanyMonth Month() const { return {{year_, month_}, u"01"_s}; }
    void MakeLine(int type, int number);
    TDataSet* Open(std::unique_ptr<TXQuery>& query, const QString& select);

    int year_;
    int month_;
    int parts_ = 0;  // closed ones of this month
    std::unique_ptr<TXQuery> Sirket_, KodPrm_, Glob_, Gelir_, Ozgelir_, Vergiiade_, Ayortasi_;
};
