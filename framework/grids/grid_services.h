#pragma once

#include "platform/runtime/text.h"

class TcxGridColumn;
class TcxGridTableView;

// What users do with any grid that has a view. Each user has a layout of his own, under the name of the grid.

void SaveGridLayout(const TcxGridTableView& view, const QString& name);
// One that does not fit the columns is ignored; false then, and when there is none.
bool LoadGridLayout(TcxGridTableView& view, const QString& name);
void DeleteGridLayout(const QString& name);

// Opens the rows in the desktop's spreadsheet. Tells the user when he may not do that.
bool MaySendGridToExcel();
void SendGridToExcel(const TcxGridTableView& view);
void SendGridToHtml(const TcxGridTableView& view);
QString CreateGridWorkbook(const TcxGridTableView& view);  // the name of a new temporary file

// Holds yes or no, and says so in the session's language.
void MakeCheckBoxColumn(TcxGridColumn& column);
