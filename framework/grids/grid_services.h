#pragma once

#include "platform/runtime/text.h"

class TcxGridColumn;
class TcxGridTableView;

// What users can do with any grid that has a view. The name of a layout includes the user's, so each user has his own.

void SaveGridLayout(const TcxGridTableView& view, const QString& name);
// Returns false when there is no layout, or when it doesn't fit the columns and is ignored.
bool LoadGridLayout(TcxGridTableView& view, const QString& name);
void DeleteGridLayout(const QString& name);

// Whether the user may open the rows in a spreadsheet. Shows a message when he may not.
bool MaySendGridToExcel();
void SendGridToExcel(const TcxGridTableView& view);
void SendGridToHtml(const TcxGridTableView& view);
QString CreateGridWorkbook(const TcxGridTableView& view);  // returns the name of a new temporary file

// Makes the column a check box that reads yes or no in the session's language.
void MakeCheckBoxColumn(TcxGridColumn& column);
