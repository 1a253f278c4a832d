#include "platform/grids/cx_grid_column.h"

#include "platform/grids/cx_grid_table_view.h"

TcxGridColumn::TcxGridColumn(TcxGridTableView& view) : TComponent(&view), view_(view) {}
TcxGridColumn::~TcxGridColumn() { view_.Forget(*this); }

int TcxGridColumn::Index() const { return view_.IndexOf(this); }
void TcxGridColumn::SetIndex(int index) { view_.MoveColumn(*this, index); }

void TcxGridColumn::SetCaption(const QString& caption) {
    caption_ = caption;
    view_.ColumnChanged(*this);
}
void TcxGridColumn::SetVisible(bool visible) {
    visible_ = visible;
    view_.ColumnChanged(*this);
}
void TcxGridColumn::SetAlignment(TControl::TAlignment alignment) {
    alignment_ = alignment;
    view_.ColumnChanged(*this);
}
void TcxGridColumn::SetEditor(TEditor editor) {
    editor_ = editor;
    view_.ColumnChanged(*this);
}

int TcxGridColumn::Width() const { return view_.WidthOf(*this); }
void TcxGridColumn::SetWidth(int width) { view_.SetWidthOf(*this, width); }

void TcxGridColumn::SetFieldName(const QString& name) {
    fieldName_ = name;
    view_.Bind(*this);
}

void TcxGridColumn::SetSortOrder(TSortOrder order) {
    if (order == sortOrder_) return;
    sortOrder_ = order;
    view_.SortingChanged(*this);
}

int TcxGridColumn::GroupIndex() const { return view_.GroupIndexOf(*this); }
void TcxGridColumn::SetGroupIndex(int index) { view_.SetGroupIndexOf(*this, index); }

void TcxGridColumn::SetFilterText(const QString& text) {
    if (text == filterText_) return;
    filterText_ = text;
    view_.FilterChanged();
}

#include "moc_cx_grid_column.cpp"
