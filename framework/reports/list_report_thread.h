#pragma once

#include "framework/foundation/session_types.h"
#include "framework/reports/rapor_thread.h"
#include "platform/runtime/variant.h"

class TXQuery;

struct ReportColumn {
    QString caption;
    TZDSType kind = zdstNone;  // gives its numbers their decimals and their scale; without one they are whole
    bool summed = false;       // in subtotals and totals
};
inline ReportColumn AmountColumn(QString caption) { return {std::move(caption), zdstTutar, true}; }

// A report of columns and rows. Its BuildReport says what they are:
//
//   TXQuery rows(nullptr);
//   OpenSelected(rows, u"SELECT * FROM SICILAYOTR"_s);
//   WriteHeader({{u"Adı"_s}, AmountColumn(u"Ücreti"_s)});
//   ForEachRow(rows, [&] { WriteRow(ValuesOf(rows, {u"ADI", u"UCRETI"})); });
//   WriteTotals(u"TOPLAM"_s);
//
// Groups, subtotals, counts, new sheets, widths, files and printing follow from what the user chose. All of it is for
// the worker.
class TListReportThread : public TRaporThread {
public:
    // A value for each column from the first on: a text, a number, a date, or nothing.
    using Values = std::vector<Variant>;

    explicit TListReportThread(TRaporForm& form);

protected:
    // With the user's restrictions and sorting. The statement selects the fields that can be sorted by.
    void OpenSelected(TXQuery& query, const QString& select) const;
    // Until there is none left, or nobody waits for them. The rows that are written meanwhile belong to its groups.
    void ForEachRow(TXQuery& query, const std::function<void()>& write);
    static Values ValuesOf(const TXQuery& query, std::initializer_list<QStringView> fields);

    void WriteTitle(Values values);                       // above the header; empty for a blank row
    void WriteOverflowingTitle(Values values);            // its last text runs on over the columns, and widens none
    void WriteHeader(std::vector<ReportColumn> columns);  // the first one is repeated on each page, with its titles
    void WriteRow(Values values);
    void WriteSummary(Values values);  // a row of the report's own figures, added to nothing
    // A list ends with one of these, before any summary and before the next company's rows, which count from 0 again.
    void WriteTotals(const QString& label);  // the last groups' subtotals, and the totals
    void EndGroups();                        // the same, but totals only where the user has asked for subtotals
    void BreakPage();
    void ShowStatus(const QString& text);

    bool HasFoundNothing() const override;

    int SatirNo = 1;  // the next row; for steps in the window thread

private:
    void PutLine(const Values& values, int part, bool scaled);
    void PutHeader(int& row);
    void Style(int row, int columns, int part);

    const TXQuery* rows_ = nullptr;
    bool hasRows_ = false;
    std::vector<ReportColumn> columns_;  // as the window thread has come to know them
};
