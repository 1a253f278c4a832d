#pragma once

class QPoint;
class QWidget;
class TcxGridColumn;
class TcxGridTableView;

// Lists to tick in, which drop down from the titles of a grid and close by themselves.

// All values of the column. Those that are ticked become its filter at the list's button, not before.
void ShowValueList(TcxGridColumn& column, QWidget& grid, QPoint screenPoint);
// The columns that the user may show and hide; each tick counts at once.
void ShowColumnList(TcxGridTableView& view, QWidget& grid, QPoint screenPoint);
