#pragma once

#include "framework/foundation/session_types.h"
#include "framework/reports/rapor_thread.h"
#include "platform/runtime/variant.h"

class TXQuery;

struct ReportColumn {
    QString caption;
    TZDSType kind = zdstNone;  // decides the decimals and the scale of numbers; zdstNone: whole numbers
    bool summed = false;       // included in subtotals and totals
};
inline ReportColumn AmountColumn(QString caption) { return {std::move(caption), zdstTutar, true}; }

// A report of columns and rows, which its BuildReport defines. CONTRIBUTING.md has an example under "A report".
//
// Groups, subtotals, counts, new sheets, widths, files and printing follow from what the user chose. Call the functions
// below from BuildReport, which runs in the report's own thread.
class TListReportThread : public TRaporThread {
public:
    // A value for each column from the first on: a text, a number, a date, or nothing.
    using Values = std::vector<Variant>;

    explicit TListReportThread(TRaporForm& form);

protected:
    // Opens `select` with the user's restrictions and sorting. The statement must select all fields by which the user
    // can sort.
    void OpenSelected(TXQuery& query, const QString& select) const;
    // Calls `write` for each record until the report is stopped. The rows that it adds belong to the groups of this
    // record; in a nested call, to those of the outer record.
    void ForEachRow(TXQuery& query, const std::function<void()>& write);
    static Values ValuesOf(const TXQuery& query, std::initializer_list<QStringView> fields);

    void WriteTitle(Values values);                       // a row above the header; without values a blank row
    void WriteOverflowingTitle(Values values);            // its last text may run over into the next columns
    void WriteHeader(std::vector<ReportColumn> columns);  // the first header and titles above it repeat on each page
    void WriteRow(Values values);
    void WriteSummary(Values values);  // a row with the report's own figures, which no total includes
    // End each list with one of these, before any summary and before the rows of the next company. The next totals
    // start at 0 again.
    void WriteTotals(const QString& label);  // writes the last subtotals and the totals
    void EndGroups();                        // the same, but writes totals only if the user asked for subtotals
    void BreakPage();
    void ShowStatus(const QString& text);

    bool HasFoundNothing() const override;

    int SatirNo = 1;  // the next row to write; use it only in the window thread

private:
    void PutLine(const Values& values, int part, bool scaled);
    void PutHeader(int& row);
    void Style(int row, int columns, int part);

    const TXQuery* rows_ = nullptr;
    bool hasRows_ = false;
    std::vector<ReportColumn> columns_;  // used only in the window thread
};
