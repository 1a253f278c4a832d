#pragma once

#include <map>

#include "framework/reports/list_report_thread.h"

// A list below its company's heading, in the layout that the tax office wants. Only figures determine the columns'
// widths: texts above the list extend over several columns, and long column titles are wrapped.
class TTaxReportThread : public TListReportThread {
public:
    using TListReportThread::TListReportThread;

protected:
    // Works like OpenSelected, but keeps each company's employees together, however the user sorts.
    void OpenByCompany(TXQuery& query, const QString& select) const;

    // Call this in the constructor of a report whose rows aren't the records that the user sorts.
    void DisableSubtotals();

    // Writes a line above a list. Its first `headingCellCount` cells look like a heading. The last cell doesn't widen
    // its column.
    void WriteCaption(Values values, int headingCellCount = AllCells);
    void WriteUpperTitles(Values values);  // writes an additional row of column titles above the last one
    void WriteTitles(std::vector<ReportColumn> columns);
    void AddRow(Values values);
    // Writes the sums of all rows since the last column titles.
    void AddTotals(int labelColumn, const QString& label);
    const std::vector<double>& Totals() const { return totals_; }  // by column from 0
    void Skip(int rows);
    // From now on only the column titles are repeated on each page, without the first company's name.
    void PrepareNextCompany(int emptyRows);
    void RepeatOnEachPage(int firstRow, int lastRow);
    void StopRepeatingRows();
    void BeginNextSheet();

    void FinishReport() override;

    static constexpr int AllCells = -1;
    int namingColumns_ = 0;  // first columns that are repeated on each page of a wide list

private:
    std::vector<ReportColumn> listColumns_;
    std::vector<double> totals_;
    std::map<int, std::vector<int>> titleRows_;  // by sheet; only used in the window's thread
};
