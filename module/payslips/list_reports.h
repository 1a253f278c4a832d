#pragma once

#include <QStringList>

class ReportSelection;
class TRaporForm;
class IRaporBook;
class TOnSorguForm;
class TXQuery;
class TZelEdit;

// Functions that lists and fixed forms share.

// Returns the typed year, and refuses one outside 1900 to 2079.
int EnteredYear(TZelEdit& edit);

// Creates a report window with the user's choices. Its status line says that the report is being prepared.
TRaporForm& CreateReportWindow(TOnSorguForm& selection);
// Opens the SELECT with the user's restrictions and sorting. With `separatesCompanies`, the rows of each company stay
// together, whatever the user sorts by.
void OpenSelection(TXQuery& query, const QString& select, const ReportSelection& selection, bool separatesCompanies);
// Removes the header and the repeated titles, since a fixed form fills the whole page.
void RemovePrintHeader(TRaporForm& report);
// Creates the window of a report whose forms are drawn with text characters. Even a scheduled report uses the classic
// book then, since only that one supports frames.
TRaporForm& CreateTextFormReport(TOnSorguForm& selection);

// Returns the lines of a text form. Each run of # in `picture` is replaced by the next value, cut or padded to its
// length.
QStringList FillTextForm(QStringView picture, const QStringList& values = {});
// The amount as right-aligned text with the usual decimals, or blanks for 0.
QString PaddedAmount(int width, double amount);

constexpr int ColumnUnitsPerLetter = 256;
// Spreads many columns over several pages side by side, since they would be too small to read on one. Each page repeats
// the `namingColumnCount` columns from `firstNamingColumn` on, which tell whose row it is.
void SpreadOverPages(IRaporBook& book, int namingColumnCount, int firstNamingColumn = 1);
// Sets the column widths of the current sheet by its figures, and wraps column titles into several lines.
void FitColumnsToFigures(TRaporForm& report, const std::vector<int>& titleRows);
// Formats a wide list, instead of RapFormat. Texts above `firstRow` continue over the next columns and don't widen
// their own.
void FinishWideList(TRaporForm& report, int firstRow, int namingColumnCount, int firstNamingColumn = 1);
// Aligns cells to the right, for texts above or between figures.
void AlignRight(TRaporForm& report, int row, int firstCol, int lastCol);
