#pragma once

#include "module/common/months.h"
#include "module/tax/tax_report_thread.h"

struct AnnexOrder {
    enum Period { Monthly, Quarterly };  // with the values of the column DONEMTIPI

    QString first, last;  // range of workplace codes; an empty code sets no limit
    QString open;         // condition for the workplaces that the user may look at; empty for all
    YearMonth chosenMonth, firstMonth;
    Period period = Monthly;
    bool isCumulated = false;
    YearMonth storedUnder;  // the rows are stored under this month and replace those of an earlier run

    int MonthCount() const { return period == Quarterly ? 3 : 1; }
    // Condition for the rows of `table` that belong to the chosen workplaces and months. It only includes main periods
    // (AYICI is 0).
    Raw Condition(const QString& table) const;
};

struct Workplace {
    QString code, title;
};

// A workplace in one month of the declaration.
struct WorkplaceMonth {
    CompanyMonth month;
    QString title, district, taxOffice, registerNumber, address;
    int region = 0;
};

// What all annexes share: writing the heading, and storing the figures in the table from which the declaration reads
// them.
class TAnnexThread : public TTaxReportThread {
public:
    TAnnexThread(TRaporForm& form, AnnexOrder order) : TTaxReportThread(form), order_(std::move(order)) {}

protected:
    std::vector<WorkplaceMonth> ReadWorkplaceMonths() const;
    static std::vector<Workplace> WorkplacesOf(const std::vector<WorkplaceMonth>& months);

    void WriteHeading(const std::vector<Workplace>& workplaces);
    void WriteTitles(std::initializer_list<int> texts, std::initializer_list<int> amountTexts = {});
    using TTaxReportThread::WriteTitles;
    static QString WithTwoDecimals(double amount);

    // A row to store. `values` has the SQL values for the columns after ISYERI, ISLEMYILI, ISLEMAYI, DONEMTIPI, YIL and
    // AY.
    struct StoredRow {
        CompanyMonth month;
        QString values;
    };
    // Replaces the workplaces' stored rows in one transaction, unless the user has closed the report. Without new rows,
    // only the old rows of the chosen months are deleted, because nothing would replace the others.
    void Store(const QString& table, const QString& columns, const std::vector<Workplace>& workplaces,
               const std::vector<StoredRow>& rows);

    const AnnexOrder order_;
};
