#include "framework/grids/str_column2.h"

#include "framework/grids/str_grid2.h"

TStrGrid2* TStrColumn2::Grid() const {
    return Collection() ? static_cast<TStrColumns2*>(Collection())->XstrGrid() : nullptr;
}

void TStrColumn2::Placed() { title_ = u"Column%1"_s.arg(Index()); }
int TStrColumn2::UsualWidth() const { return Grid() ? Grid()->DefaultColWidth : 0; }

void TStrColumn2::TitleChanged() {
    if (Grid() && Grid()->IsGridLoaded() && OrderIndex < Grid()->ColCount())
        Grid()->View()->Column(OrderIndex)->SetCaption(title_);
}

void TStrColumn2::WidthChanged() {
    if (const int column = Grid() ? Index() + Grid()->FixedCols() : 0; Grid() && column < Grid()->ColCount())
        Grid()->SetColWidths(column, width_);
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
