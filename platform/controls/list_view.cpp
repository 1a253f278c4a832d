/*
 * Shows lines with columns in a QTreeWidget used without nesting. Each TListItem owns one row of
 * the tree, and the row holds a pointer back to it, so a row found by index or by focus leads to
 * its TListItem. Texts, ticks and selection are kept in the tree alone. Changed columns reach
 * ShowColumns through the collection's Update, while selection and tick signals end in OnChange.
 */
#include "platform/controls/list_view.h"

#include <QHeaderView>
#include <QTreeWidget>

#include "platform/components/guarded.h"
#include "platform/controls/image_list.h"
#include "platform/runtime/exceptions.h"

namespace {

const ClassRegistration<TListView> registration;

constexpr int ItemRole = Qt::UserRole;

QTreeWidget& Tree(const TControl& view) { return static_cast<QTreeWidget&>(*view.Widget()); }

TListItem* ItemOf(const QTreeWidgetItem* item) {
    // The TListItem constructor fills this role with its own object, so the downcast holds. No row
    // gives null.
    return item ? static_cast<TListItem*>(item->data(0, ItemRole).value<QObject*>()) : nullptr;
}

}  // namespace

void TListColumn::SetCaption(const QString& caption) {
    caption_ = caption;
    Changed();
}
void TListColumn::SetWidth(int width) {
    width_ = width;
    Changed();
}
void TListColumn::SetAlignment(TControl::TAlignment alignment) {
    alignment_ = alignment;
    Changed();
}

void TListColumns::Update(TCollectionItem*) {
    // The collection may have no owner, and a list under destruction must not be touched.
    // Otherwise all columns are shown anew, whichever one changed.
    if (auto* list = dynamic_cast<TListView*>(Owner()); list && !list->IsDestroying()) list->ShowColumns();
}

TListItem::TListItem(TListView& list, QTreeWidgetItem* item) : list_(list), item_(item) {
    item->setData(0, ItemRole, QVariant::fromValue<QObject*>(this));
}
// Deleting the row also takes it out of the tree, so deleting a TListItem removes its line.
TListItem::~TListItem() { delete item_; }

QString TListItem::Caption() const { return item_->text(0); }
// Column 0 holds the caption, so SubItem(0) reads column 1, and SetCaption writes column 0 by
// passing -1.
QString TListItem::SubItem(int index) const { return item_->text(index + 1); }
void TListItem::SetSubItem(int index, const QString& text) { item_->setText(index + 1, text); }
bool TListItem::Checked() const { return item_->checkState(0) == Qt::Checked; }
void TListItem::SetChecked(bool checked) { item_->setCheckState(0, checked ? Qt::Checked : Qt::Unchecked); }
bool TListItem::Selected() const { return item_->isSelected(); }
void TListItem::SetSelected(bool selected) {
    // Only the selection goes; a current row stays current, and TListView::Selected still returns
    // it.
    if (!selected) return item_->setSelected(false);
    const auto change = list_.MultiSelect() ? QItemSelectionModel::Select : QItemSelectionModel::ClearAndSelect;
    Tree(list_).setCurrentItem(item_, 0, change | QItemSelectionModel::Rows);
}
int TListItem::Index() const { return Tree(list_).indexOfTopLevelItem(item_); }
void TListItem::SetImage(int index) {
    const TBitmap* image = list_.SmallImages() ? list_.SmallImages()->Image(index) : nullptr;
    // The icon holds its own copy of the picture, so a later change in the image list needs a new
    // call.
    item_->setIcon(0, image ? QIcon(QPixmap::fromImage(image->Image())) : QIcon());
}

TListView::TListView(TComponent* owner) : TWinControl(owner, new QTreeWidget, true) {
    Tree(*this).setRootIsDecorated(false);
    Tree(*this).setUniformRowHeights(true);
    SetViewStyle(vsReport);
    SetSurface(Tree(*this).viewport());
    const auto changed = [this] {
        if (!IsDestroying()) Guarded([this] { OnChange(this); });
    };
    QObject::connect(&Tree(*this), &QTreeWidget::itemSelectionChanged, this, changed);
    QObject::connect(&Tree(*this), &QTreeWidget::itemChanged, this, [this, changed] {
        // itemChanged also reports texts and icons, so without boxes it is ignored.
        if (checkboxes_) changed();
    });
}

TListView::~TListView() { Clear(); }

void TListView::ShowColumns() {
    // One column must remain for the captions, even if none is defined.
    Tree(*this).setColumnCount(std::max(columns_.Count(), 1));
    for (int i = 0; i < columns_.Count(); ++i) {
        const TListColumn& column = *columns_.Item(i);
        QTreeWidgetItem& header = *Tree(*this).headerItem();
        header.setText(i, column.Caption());
        header.setTextAlignment(i, Qt::AlignVCenter | (column.Alignment() == TControl::taRightJustify ? Qt::AlignRight
                                                       : column.Alignment() == TControl::taCenter     ? Qt::AlignHCenter
                                                                                                      : Qt::AlignLeft));
        Tree(*this).header()->setSectionResizeMode(
            i, column.Width() ? QHeaderView::Interactive : QHeaderView::ResizeToContents);
        // A fixed width needs the Interactive mode set above, since ResizeToContents would
        // override it.
        if (column.Width()) Tree(*this).setColumnWidth(i, column.Width());
    }
}

TListView::TViewStyle TListView::ViewStyle() const { return Tree(*this).isHeaderHidden() ? vsList : vsReport; }
void TListView::SetViewStyle(TViewStyle style) { Tree(*this).setHeaderHidden(style == vsList); }

void TListView::SetCheckboxes(bool boxes) {
    // Switched off during the loop, so that the changes below do not raise OnChange. An empty
    // QVariant removes the box; switching the boxes on leaves all lines unticked.
    checkboxes_ = false;
    for (int i = 0; i < Count(); ++i)
        Item(i)->item_->setData(0, Qt::CheckStateRole, boxes ? QVariant(Qt::Unchecked) : QVariant());
    checkboxes_ = boxes;
}

bool TListView::MultiSelect() const { return Tree(*this).selectionMode() == QTreeWidget::ExtendedSelection; }
void TListView::SetMultiSelect(bool multi) {
    Tree(*this).setSelectionMode(multi ? QTreeWidget::ExtendedSelection : QTreeWidget::SingleSelection);
}

void TListView::SetSmallImages(TImageList* images) {
    images_ = images;
    FreeNotification(images);
}

void TListView::Notification(TComponent* component, Operation operation) {
    TWinControl::Notification(component, operation);
    if (operation == Operation::Remove && component == images_) images_ = nullptr;
}

int TListView::Count() const { return Tree(*this).topLevelItemCount(); }
TListItem* TListView::Item(int index) const {
    if (index < 0 || index >= Count()) throw EListError(u"List index out of bounds (%1)"_s.arg(index));
    return ItemOf(Tree(*this).topLevelItem(index));
}

TListItem* TListView::Add(const QString& caption) {
    auto* item = new TListItem(*this, new QTreeWidgetItem(&Tree(*this)));
    item->SetCaption(caption);
    // A row shows a box only once it has a check state.
    if (checkboxes_) item->SetChecked(false);
    // The alignment is taken over once, here; ShowColumns changes only the titles, not lines that
    // exist already.
    for (int i = 0; i < columns_.Count(); ++i)
        item->item_->setTextAlignment(i, Qt::Alignment(Tree(*this).headerItem()->textAlignment(i)));
    return item;
}

// Each deletion also removes the row, which lowers Count and so ends the loop.
void TListView::Clear() {
    while (Count() > 0) delete Item(Count() - 1);
}

TListItem* TListView::Selected() const { return ItemOf(Tree(*this).currentItem()); }

#include "moc_list_view.cpp"
