#pragma once

#include <map>

#include "framework/reports/list_report_thread.h"

// A list below the heading of its company, as the tax office wants them. The figures decide the widths: what stands
// above a list runs on over the columns, and a long column title takes several lines.
class TTaxReportThread : public TListReportThread {
public:
    using TListReportThread::TListReportThread;

protected:
    // Like OpenSelected, with each company's employees together whatever the user sorts by.
    void OpenByCompany(TXQuery& query, const QString& select) const;

    // For the constructor of a report whose rows are not the records that the user sorts.
    void DisableSubtotals();

    // Above a list: so many of its first cells look like a heading. Its last cell widens no column.
    void WriteCaption(Values values, int headingCellCount = AllCells);
    void WriteUpperTitles(Values values);  // a further row of the column titles, before them
    void WriteTitles(std::vector<ReportColumn> columns);
    void AddRow(Values values);
    // The sums of the rows since the titles.
    void AddTotals(int labelColumn, const QString& label);
    const std::vector<double>& Totals() const { return totals_; }  // by column from 0
    void Skip(int rows);
    // The first company's name then heads no further page: only its column titles do.
    void PrepareNextCompany(int emptyRows);
    void RepeatOnEachPage(int firstRow, int lastRow);
    void StopRepeatingRows();
    void BeginNextSheet();

    void FinishReport() override;

    static constexpr int AllCells = -1;
    int namingColumns_ = 0;  // where pages stand beside each other, these are on each

private:
    std::vector<ReportColumn> listColumns_;
    std::vector<double> totals_;
    std::map<int, std::vector<int>> titleRows_;  // by sheet, for the window thread
};
