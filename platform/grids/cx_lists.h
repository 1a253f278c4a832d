#pragma once

class QPoint;
class QWidget;
class TcxGridColumn;
class TcxGridTableView;

// Drop-down lists with check boxes, opened from the column titles of a grid. They delete themselves when they close.

// Lists all values of a column. The ticked ones become its filter only when the user presses "Apply Filter".
void ShowValueList(TcxGridColumn& column, QWidget& grid, QPoint screenPoint);
// Lists the columns that the user may show and hide. Each tick takes effect at once.
void ShowColumnList(TcxGridTableView& view, QWidget& grid, QPoint screenPoint);
