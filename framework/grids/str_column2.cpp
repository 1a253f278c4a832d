/*
 * Connects column definitions with the columns of a grid view that the user can rearrange. The
 * hooks of the base class look up their column through ViewColumn and do nothing to the view while
 * there is none. TStrColumns2 finds definitions by field or order index, and finds view columns by
 * their titles.
 */
#include "framework/grids/str_column2.h"

#include "framework/grids/str_grid2.h"

TStrGrid2* TStrColumn2::Grid() const {
    return Collection() ? static_cast<TStrColumns2*>(Collection())->XstrGrid() : nullptr;
}

void TStrColumn2::AfterAdded() { title_ = u"Column%1"_s.arg(Index()); }
int TStrColumn2::DefaultWidth() const { return Grid() ? Grid()->DefaultColWidth : 0; }

TcxGridColumn* TStrColumn2::ViewColumn() const {
    if (!Grid()) return nullptr;
    const TcxGridTableView& view = Grid()->ViewOfLevel(Level);
    // The TagObject link holds wherever the column has been moved, so it is tried before the
    // position.
    for (TcxGridColumn* column : view.Columns())
        if (column->TagObject == this) return column;
    // Columns that were created by writing a cell have no definition yet.
    const int place = Index() + Grid()->FixedCols();
    // The position counts just in the main view and for a column that no definition has claimed.
    // With one fixed column, definition 0 would take view column 1.
    const bool isFree = Level == 0 && place < view.ColumnCount() && !view.Column(place)->TagObject;
    return isFree ? view.Column(place) : nullptr;
}

void TStrColumn2::TitleChanged() {
    TcxGridColumn* const column = ViewColumn();
    if (!column) return;
    column->SetCaption(title_);
    if (CustomColType == ctButton) column->ButtonCaption = title_.trimmed();
}

void TStrColumn2::WidthChanged() {
    // Visibility is touched when the width crosses zero and not at every change. Going from 80 to
    // 100 therefore leaves a column hidden if the user has hidden it.
    const bool hid = std::exchange(hidesColumn_, width_ <= 0);
    TcxGridColumn* const column = ViewColumn();
    if (!column) return;
    column->SetWidth(width_);
    if (hid == hidesColumn_) return;
    column->SetVisible(!hidesColumn_);
    // A width of 0 hides the column but still lets the user bring it back, whereas ColVisible
    // false withholds it from customization too.
    column->VisibleForCustomization = ColVisible();
}

void TStrColumn2::AlignmentChanged() {
    if (TcxGridColumn* const column = ViewColumn()) column->SetAlignment(Alignment());
}

TStrGrid2* TStrColumns2::XstrGrid() const { return static_cast<TStrGrid2*>(Owner()); }

int TStrColumns2::IndexOf(QStringView dataField) const {
    for (int i = 0; i < Count(); ++i)
        if (SameName(Item(i)->DataField, dataField)) return i;
    return -1;
}

TStrColumn2* TStrColumns2::GetItemByOrderindex(int index) const {
    for (int i = 0; i < Count(); ++i)
        if (Item(i)->OrderIndex == index) return Item(i);
    return nullptr;
}

int TStrColumns2::OrderIndexOf(QStringView dataField) const {
    // Titles are compared trimmed and in lower case; if several columns share the title, the first
    // in the view counts.
    const QString title = LowerTurkish(Item(IndexOf(dataField))->Title().trimmed());
    const TcxGridTableView& view = *XstrGrid()->View();
    for (int i = 0; i < view.ColumnCount(); ++i)
        if (LowerTurkish(view.Column(i)->Caption().trimmed()) == title) return i;
    return -1;
}

void TStrColumns2::Update(TCollectionItem*) {
    if (XstrGrid()) XstrGrid()->Invalidate();
}

#include "moc_str_column2.cpp"
