#pragma once

#include "module/common/months.h"
#include "module/tax/tax_report_thread.h"

struct AnnexOrder {
    enum Period { Monthly, Quarterly };  // as DONEMTIPI has them

    QString first, last;  // codes of workplaces; an empty one is no limit
    QString open;         // a condition on those that the user may look at; empty for all
    YearMonth firstMonth;
    Period period = Monthly;
    bool isCumulated = false;
    YearMonth storedUnder;  // under which the rows are stored, in the place of those of an earlier run

    int MonthCount() const { return period == Quarterly ? 3 : 1; }
    // The main periods of the workplaces in that table, for so many months from the chosen one on.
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

// What the annexes share: their heading, and the table in which the declaration finds their figures.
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

    // Each row is the values of the columns after ISYERI, ISLEMYILI, ISLEMAYI, DONEMTIPI, YIL and AY.
    struct StoredRow {
        CompanyMonth month;
        QString values;
    };
    // Whole or not at all, and not when the user has closed the report. Without rows only those of the chosen
    // months go: they have turned out wrong, and nothing takes the place of the others.
    void Store(const QString& table, const QString& columns, const std::vector<Workplace>& workplaces,
               const std::vector<StoredRow>& rows);

    const AnnexOrder order_;
};
