#include "platform/controls/group_box.h"

#include <QAbstractButton>
#include <QGridLayout>
#include <QGroupBox>
#include <algorithm>

#include "platform/controls/look.h"
#include "platform/controls/strings_model.h"
#include "platform/runtime/exceptions.h"

namespace {

const ClassRegistration<TGroupBox> groupBox;
const ClassRegistration<TRadioGroup> radioGroup;

QGroupBox& Box(const TControl& control) { return static_cast<QGroupBox&>(*control.Widget()); }

}  // namespace

TCustomGroupBox::TCustomGroupBox(TComponent* owner) : TWinControl(owner, new QGroupBox) {}

QString TCustomGroupBox::Caption() const { return Box(*this).title(); }
void TCustomGroupBox::SetCaption(const QString& caption) { Box(*this).setTitle(caption); }

TCustomRadioGroup::TCustomRadioGroup(TComponent* owner)
    : TCustomGroupBox(owner), items_(std::make_unique<ControlStrings>([this] { ItemsChanged(); })) {
    auto* grid = new QGridLayout(Widget());
    grid->setContentsMargins(Look::Margin, Look::RowGap, Look::Margin, Look::RowGap);
    grid->setHorizontalSpacing(Look::PairGap);
    grid->setVerticalSpacing(Look::NeighbourGap);
}

TCustomRadioGroup::~TCustomRadioGroup() = default;

TStrings* TCustomRadioGroup::Items() const { return items_.get(); }

TGroupButton* TCustomRadioGroup::Button(int index) const {
    if (index < 0 || size_t(index) >= buttons_.size()) throw EListError(u"List index out of bounds (%1)"_s.arg(index));
    return buttons_[size_t(index)];
}

void TCustomRadioGroup::ItemsChanged() {
    const auto count = size_t(items_->Count());
    for (; buttons_.size() > count; buttons_.pop_back()) delete buttons_.back();
    while (buttons_.size() < count) {
        auto* button = new TGroupButton(this);
        const int index = int(buttons_.size());
        button->OnClick = [this, index](TObject*) {
            itemIndex_ = index;
            Click();
        };
        button->SetParent(this);
        buttons_.push_back(button);
    }
    for (size_t i = 0; i < count; ++i) buttons_[i]->SetCaption((*items_)[int(i)]);
    if (itemIndex_ >= int(count)) itemIndex_ = -1;
    Arrange();
}

// Fills the columns one after the other, each from top to bottom.
void TCustomRadioGroup::Arrange() {
    auto& grid = static_cast<QGridLayout&>(*Widget()->layout());
    const int rows = (int(buttons_.size()) + columns_ - 1) / columns_;
    for (int i = 0; i < grid.columnCount(); ++i) grid.setColumnStretch(i, 0);
    grid.setColumnStretch(columns_, 1);  // an empty column at the end gets the remaining width
    for (int i = 0; i < int(buttons_.size()); ++i) grid.addWidget(buttons_[size_t(i)]->Widget(), i % rows, i / rows);
}

void TCustomRadioGroup::SetColumns(int columns) {
    columns_ = std::max(columns, 1);
    Arrange();
}

void TCustomRadioGroup::SetItemIndex(int index) {
    if (index == itemIndex_) return;
    // While a resource is read, the button may not exist yet, since ItemIndex may come before Items.
    if (index >= 0 && size_t(index) < buttons_.size()) {
        buttons_[size_t(index)]->SetChecked(true);
        if (std::ranges::any_of(buttons_, &TGroupButton::Focused))
            QMetaObject::invokeMethod(
                Widget(), [this] { FocusChoice(); }, Qt::QueuedConnection);
        return;
    }
    if (itemIndex_ >= 0 && size_t(itemIndex_) < buttons_.size()) buttons_[size_t(itemIndex_)]->SetChecked(false);
    itemIndex_ = IsLoading() ? index : -1;
    if (!IsLoading()) Click();
}

// Moves the focus to the chosen button. From any other button, Tab would lead to the chosen one and not to the next
// field. A button that the mouse holds down keeps the focus, since it is about to be chosen.
void TCustomRadioGroup::FocusChoice() {
    const auto focused = std::ranges::find_if(buttons_, &TGroupButton::Focused);
    if (focused == buttons_.end() || static_cast<QAbstractButton*>((*focused)->Widget())->isDown()) return;
    if (itemIndex_ >= 0 && buttons_[size_t(itemIndex_)]->CanFocus()) buttons_[size_t(itemIndex_)]->SetFocus();
}

void TCustomRadioGroup::SetFocus() {
    if (!buttons_.empty()) Button(std::max(itemIndex_, 0))->SetFocus();
}

void TCustomRadioGroup::Loaded() {
    TCustomGroupBox::Loaded();
    if (itemIndex_ < 0 || (size_t(itemIndex_) < buttons_.size() && buttons_[size_t(itemIndex_)]->Checked())) return;
    SetItemIndex(std::exchange(itemIndex_, -1));
}

#include "moc_group_box.cpp"
