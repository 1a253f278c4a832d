#pragma once

#include <QStringList>

class ReportSelection;
class TRaporForm;
class IRaporBook;
class TOnSorguForm;
class TXQuery;
class TZelEdit;

// What the lists and fixed forms of the ledger cards share.

// Refuses what is no year of ours.
int EnteredYear(TZelEdit& edit);

// A report window with what the user has chosen, which says that it is being filled.
TRaporForm& CreateReportWindow(TOnSorguForm& selection);
// With the user's restrictions and order. Companies that have lists of their own don't alternate, whatever he sorts by.
void OpenSelection(TXQuery& query, const QString& select, const ReportSelection& selection, bool separatesCompanies);
// A fixed form fills its sheet of paper.
void RemovePrintHeader(TRaporForm& report);
// For one that is drawn by texts, also when it is scheduled: only the classic book knows frames.
TRaporForm& CreateTextFormReport(TOnSorguForm& selection);

// The lines of a picture, whose runs of # take the values in their order, each cut or padded to its run.
QStringList FillTextForm(QStringView picture, const QStringList& values = {});
// Right-aligned with the decimals of amounts; blank for 0.
QString PaddedAmount(int width, double amount);

constexpr int ColumnUnitsPerLetter = 256;  // of a column's width
// Many columns on one page would be too small to read. Pages beside each other repeat the `naming` columns from
// `firstNaming` on, which say whose row it is.
void SpreadOverPages(IRaporBook& book, int namingColumnCount, int firstNamingColumn = 1);
// The figures of the current sheet decide its widths: column titles take several lines.
void FitColumnsToFigures(TRaporForm& report, const std::vector<int>& titleRows);
// In place of RapFormat. What stands above that row runs on over the columns and widens none.
void FinishWideList(TRaporForm& report, int firstRow, int namingColumnCount, int firstNamingColumn = 1);
// For texts that stand above or among figures.
void AlignRight(TRaporForm& report, int row, int firstCol, int lastCol);
