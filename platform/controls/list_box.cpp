/*
 * Shows a string list in a QListView and turns the user's choices into Click calls. A change in
 * items_ runs ItemsChanged, which refreshes the model between list and view and then restores the
 * current line. Selection changes made by code are flagged with changedByCode_, so that they do
 * not count as clicks. The list with boxes keeps its ticks and disabled lines as bits of a state
 * number beside each line.
 */
#include "platform/controls/list_box.h"

#include <QListView>

#include "platform/components/guarded.h"
#include "platform/controls/look.h"
#include "platform/controls/strings_model.h"

namespace {

const ClassRegistration<TListBox> listBox;
const ClassRegistration<TCheckListBox> checkListBox;

constexpr int ShownLines = 6;
constexpr int SmallestWidth = 160;

QListView& View(const TControl& box) { return static_cast<QListView&>(*box.Widget()); }

}  // namespace

TCustomListBox::TCustomListBox(TComponent* owner)
    : TWinControl(owner, new QListView, true),
      items_(std::make_unique<ControlStrings>([this] { ItemsChanged(); })),
      model_(std::make_unique<StringsModel>(*items_)) {
    View(*this).setModel(model_.get());
    View(*this).setUniformItemSizes(true);
    View(*this).setEditTriggers(QAbstractItemView::NoEditTriggers);
    SetSurface(View(*this).viewport());
    // OnClick is fired whenever the user chooses a line, by mouse or by key, also if the line was chosen already.
    QObject::connect(View(*this).selectionModel(), &QItemSelectionModel::selectionChanged, this, [this] {
        if (changedByCode_) return;
        clicked_ = true;
        Guarded([this] { Click(); });
    });
    QObject::connect(&View(*this), &QListView::pressed, this, [this] {
        if (!std::exchange(clicked_, false)) Guarded([this] { Click(); });
    });
}

TCustomListBox::~TCustomListBox() {
    // Detaching the model can change the selection, which must not raise Click in a half destroyed
    // object.
    changedByCode_ = true;
    // The members, and with them the model, are destroyed before the base class part, so the view
    // must let go of the model first.
    View(*this).setModel(nullptr);
}

TStrings* TCustomListBox::Items() const { return items_.get(); }

void TCustomListBox::ItemsChanged() {
    const int index = ItemIndex();
    changedByCode_ = true;
    model_->Refresh();
    changedByCode_ = false;
    SetItemIndex(std::min(index, items_->Count() - 1));
}

int TCustomListBox::ItemIndex() const { return View(*this).currentIndex().row(); }
void TCustomListBox::SetItemIndex(int index) {
    changedByCode_ = true;
    View(*this).setCurrentIndex(model_->index(index, 0));
    changedByCode_ = false;
}

int TCustomListBox::ItemAtPos(int x, int y) const { return View(*this).indexAt(QPoint(x, y)).row(); }

bool TCustomListBox::MultiSelect() const { return View(*this).selectionMode() == QListView::ExtendedSelection; }
void TCustomListBox::SetMultiSelect(bool multi) {
    View(*this).setSelectionMode(multi ? QListView::ExtendedSelection : QListView::SingleSelection);
}

bool TCustomListBox::Selected(int index) const { return View(*this).selectionModel()->isRowSelected(index); }
void TCustomListBox::SetSelected(int index, bool selected) {
    changedByCode_ = true;
    // This leaves the current line alone, so ItemIndex does not follow, and other selected lines
    // stay selected.
    View(*this).selectionModel()->select(model_->index(index, 0),
                                         selected ? QItemSelectionModel::Select : QItemSelectionModel::Deselect);
    changedByCode_ = false;
}
void TCustomListBox::ClearSelection() {
    for (int i = 0; i < items_->Count(); ++i) SetSelected(i, false);
}

void TCustomListBox::DeleteSelected() {
    std::vector<int> chosen;
    for (int i = 0; i < items_->Count(); ++i)
        if (Selected(i)) chosen.push_back(i);
    items_->BeginUpdate();
    for (auto i = chosen.rbegin(); i != chosen.rend(); ++i) items_->Delete(*i);
    items_->EndUpdate();
}

QSize TCustomListBox::PreferredSize() const {
    // For an empty list sizeHintForRow gives -1, so the smallest line height counts.
    const int line = std::max(View(*this).sizeHintForRow(0), Look::FieldHeight - 4);
    const int boxes = model_->HasBoxes ? Look::ArrowWidth : 0;
    const int text = WidthOfLines(*items_, View(*this).fontMetrics());
    return QSize(std::max(text + boxes + Look::ArrowWidth + 2 * Look::FieldPadding, SmallestWidth),
                 ShownLines * line + 2 * View(*this).frameWidth());
}

TCheckListBox::TCheckListBox(TComponent* owner) : TCustomListBox(owner) {
    Model().HasBoxes = true;
    Model().OnTick = [this](int) { Guarded([this] { OnClickCheck(this); }); };
}

void TCheckListBox::SetState(int index, int mask, int state) {
    // Clears the bits under the mask, then sets the new ones, so disabling a ticked line keeps its
    // tick. The state must lie within the mask.
    Items()->SetStateAt(index, (Items()->StateAt(index) & ~mask) | state);
}

bool TCheckListBox::Checked(int index) const {
    return (Items()->StateAt(index) & StringsModel::CheckMask) == StringsModel::Checked;
}
void TCheckListBox::SetChecked(int index, bool checked) {
    SetState(index, StringsModel::CheckMask, checked ? StringsModel::Checked : StringsModel::Unchecked);
}

bool TCheckListBox::ItemEnabled(int index) const { return !(Items()->StateAt(index) & StringsModel::Disabled); }
void TCheckListBox::SetItemEnabled(int index, bool enabled) {
    SetState(index, StringsModel::Disabled, enabled ? 0 : StringsModel::Disabled);
}

void TCheckListBox::CheckAll(bool checked) {
    Items()->BeginUpdate();
    for (int i = 0; i < Items()->Count(); ++i)
        if (ItemEnabled(i)) SetChecked(i, checked);
    Items()->EndUpdate();
}

void TCheckListBox::MoveItem(int from, int to) {
    if (from == to) return;
    // Text, object and state are saved first, because the deletion drops them. The target counts
    // in the list without the moved line: in A B C D, moving 0 to 2 gives B C A D.
    const QString line = (*Items())[from];
    TObject* const object = Items()->ObjectAt(from);
    const int state = Items()->StateAt(from);
    Items()->BeginUpdate();
    Items()->Delete(from);
    Items()->Insert(to, line, object);
    Items()->SetStateAt(to, state);
    Items()->EndUpdate();
    SetItemIndex(to);
}

#include "moc_list_box.cpp"
