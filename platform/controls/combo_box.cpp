#include "platform/controls/combo_box.h"

#include <QAbstractItemView>
#include <QApplication>
#include <QComboBox>
#include <QCompleter>
#include <QElapsedTimer>
#include <QKeyEvent>
#include <QLineEdit>
#include <QWheelEvent>

#include "platform/components/guarded.h"
#include "platform/controls/key_numbers.h"
#include "platform/controls/look.h"
#include "platform/controls/one_line.h"
#include "platform/controls/strings_model.h"

namespace {

const ClassRegistration<TComboBox> registration;

QComboBox& Box(const TControl& combo) { return static_cast<QComboBox&>(*combo.Widget()); }

bool IsTab(const QKeyEvent& key) { return key.key() == Qt::Key_Tab || key.key() == Qt::Key_Backtab; }

}  // namespace

class ComboWidget : public QComboBox {
public:
    explicit ComboWidget(TCustomComboBox& control) : control_(control) {}

    void showPopup() override {
        Guarded([this] { control_.DropDown(); });
        view()->installEventFilter(this);
        QComboBox::showPopup();
    }
    // Fits the open list to the lines that it has now, or closes it if it has none.
    void ResizeOpenList() { count() > 0 ? QComboBox::showPopup() : hidePopup(); }
    void hidePopup() override {
        const bool wasOpen = view()->isVisible();
        QComboBox::hidePopup();
        if (wasOpen) Guarded([this] { control_.CloseUp(); });
    }

protected:
    // A blank opens the list. But while the user types to search for a line, the blank belongs to the searched text.
    void keyPressEvent(QKeyEvent* event) override {
        const QString text = event->text();
        const bool searches =
            sinceLastLetter_.isValid() && !sinceLastLetter_.hasExpired(QApplication::keyboardInputInterval());
        const bool isLetter = !text.isEmpty() && text[0].isPrint() && (searches || text != u" ");
        if (isEditable() || !isLetter) return QComboBox::keyPressEvent(event);
        sinceLastLetter_.start();
        QKeyEvent letter(QEvent::KeyPress, Qt::Key_unknown, event->modifiers(), text);
        QComboBox::keyPressEvent(&letter);
    }
    // Ignores the mouse wheel, so that scrolling past the field doesn't change the choice.
    void wheelEvent(QWheelEvent* event) override { event->ignore(); }
    // Lets the user go on typing while the list is open, since the list would otherwise get all keys.
    bool eventFilter(QObject* watched, QEvent* event) override {
        const bool isPress = event->type() == QEvent::KeyPress;
        if (watched == view() && isPress && IsTab(static_cast<QKeyEvent&>(*event))) {
            const QModelIndexList marked = view()->selectionModel()->selectedIndexes();
            !marked.isEmpty() && marked.first().row() != currentIndex() ? ChooseMarkedLine() : hidePopup();
            QCoreApplication::sendEvent(this, event);  // moves the focus to the next field
            return true;
        }
        if (watched != view() || !isEditable() || (!isPress && event->type() != QEvent::ShortcutOverride)) return false;
        auto& key = static_cast<QKeyEvent&>(*event);
        const quint16 number = KeyNumberOf(key);
        const bool edits = number == Key::Back || number == Key::Delete || number == Key::Left ||
                           number == Key::Right || (!key.text().isEmpty() && key.text().at(0).isPrint());
        const bool enters = number == Key::Return && control_.WantsKey(number);
        if (!edits && !enters) return false;
        if (!isPress) return true;
        if (enters) ChooseMarkedLine();
        Guarded([&] {
            if (!control_.HandleWidgetEvent(key)) QCoreApplication::sendEvent(this, &key);
        });
        return true;
    }

private:
    void ChooseMarkedLine() {
        const QModelIndexList marked = view()->selectionModel()->selectedIndexes();
        hidePopup();
        if (marked.isEmpty()) return;
        setCurrentIndex(marked.first().row());
        Q_EMIT activated(currentIndex());
    }

    TCustomComboBox& control_;
    QElapsedTimer sinceLastLetter_;  // since the last letter of a search
};

TCustomComboBox::TCustomComboBox(TComponent* owner)
    : TWinControl(owner, new ComboWidget(*this), true),
      items_(std::make_unique<ControlStrings>([this] { ItemsChanged(); })),
      model_(std::make_unique<StringsModel>(*items_)) {
    Box(*this).setModel(model_.get());
    Box(*this).setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    Box(*this).setInsertPolicy(QComboBox::NoInsert);
    Box(*this).setEditable(true);
    QObject::connect(&Box(*this), &QComboBox::activated, this, [this] { Guarded([this] { Select(); }); });
    QObject::connect(&Box(*this), &QComboBox::editTextChanged, this, [this] {
        if (!changedByCode_ && !ReplaceLineBreaksIn(*Box(*this).lineEdit())) Guarded([this] { Change(); });
    });
}

TCustomComboBox::~TCustomComboBox() = default;

TStrings* TCustomComboBox::Items() const { return items_.get(); }

// The field keeps its text while the list is filled again. If the number of lines stays the same, the chosen line stays
// chosen even if its text changes.
void TCustomComboBox::ItemsChanged() {
    const QString text = Text();
    const int index = Box(*this).currentIndex();
    const bool wasChosen = index >= 0 && !(Box(*this).lineEdit() && Box(*this).lineEdit()->isModified());
    const bool isRenamed = std::exchange(count_, items_->Count()) == items_->Count() && wasChosen;
    QLineEdit* const typedIn = Focused() ? Box(*this).lineEdit() : nullptr;
    const int caret = typedIn ? typedIn->cursorPosition() : 0;
    changedByCode_ = true;
    model_->Refresh();
    changedByCode_ = false;
    if (!text.isEmpty() || index < 0) SetText(text);
    if (typedIn) typedIn->setCursorPosition(caret);
    if (DroppedDown()) static_cast<ComboWidget&>(Box(*this)).ResizeOpenList();
    if (isRenamed && ItemIndex() < 0) SetItemIndex(index);
    ReportSizeChange();
}

int TCustomComboBox::ItemIndex() const {
    const int index = Box(*this).currentIndex();
    // A typed text is a choice only if the list has a line with that text.
    if (!Box(*this).isEditable() || (index >= 0 && (*items_)[index] == Box(*this).currentText())) return index;
    return Box(*this).findText(Box(*this).currentText(), Qt::MatchFixedString);
}

void TCustomComboBox::SetItemIndex(int index) {
    changedByCode_ = true;
    Box(*this).setCurrentIndex(index);
    if (index < 0 && Box(*this).isEditable()) Box(*this).clearEditText();
    changedByCode_ = false;
}

QString TCustomComboBox::Text() const { return Box(*this).currentText(); }

void TCustomComboBox::SetText(const QString& text) {
    SetItemIndex(Box(*this).findText(text, Qt::MatchExactly | Qt::MatchCaseSensitive));
    if (!Box(*this).isEditable() || Box(*this).currentText() == text) return;
    changedByCode_ = true;
    Box(*this).setEditText(text);
    changedByCode_ = false;
    if (!Focused()) Box(*this).lineEdit()->setCursorPosition(0);  // a long text shows its beginning
}

void TCustomComboBox::SetStyle(TComboBoxStyle style) {
    if (style == style_) return;
    const QString text = Text();
    style_ = style;
    changedByCode_ = true;
    Box(*this).setEditable(style != csDropDownList);
    changedByCode_ = false;
    SetMaxLength(maxLength_);
    LockText(textLocked_);
    SetAutoComplete(completes_);
    SetText(text);
}

void TCustomComboBox::LockText(bool locked) {
    textLocked_ = locked;
    if (QLineEdit* line = Box(*this).lineEdit()) line->setReadOnly(locked);
}

bool TCustomComboBox::DroppedDown() const { return Box(*this).view()->isVisible(); }
void TCustomComboBox::SetDroppedDown(bool down) { down ? Box(*this).showPopup() : Box(*this).hidePopup(); }
int TCustomComboBox::DropDownCount() const { return Box(*this).maxVisibleItems(); }
void TCustomComboBox::SetDropDownCount(int count) { Box(*this).setMaxVisibleItems(count); }

void TCustomComboBox::SetMaxLength(int length) {
    maxLength_ = length;
    if (QLineEdit* line = Box(*this).lineEdit()) line->setMaxLength(length > 0 ? length : 32767);
    ReportSizeChange();
}

void TCustomComboBox::SetAutoComplete(bool complete) {
    completes_ = complete;
    if (!Box(*this).isEditable() || complete == (Box(*this).completer() != nullptr)) return;
    Box(*this).setCompleter(complete ? new QCompleter(model_.get(), &Box(*this)) : nullptr);
}

void TCustomComboBox::SetTextHint(const QString& hint) {
    if (QLineEdit* line = Box(*this).lineEdit()) line->setPlaceholderText(hint);
}

void TCustomComboBox::SelectAll() {
    if (QLineEdit* line = Box(*this).lineEdit()) line->selectAll();
}

void TCustomComboBox::Select() {
    if (Box(*this).isEditable())
        OnSelect(this);
    else
        Change(), OnSelect(this);
    Click();
}

void TCustomComboBox::Enter() {
    SelectAll();
    TWinControl::Enter();
}

void TCustomComboBox::KeyPress(QChar& key) {
    TWinControl::KeyPress(key);
    if (key.isNull() || CharCase == TCustomEdit::ecNormal) return;
    key = (CharCase == TCustomEdit::ecUpperCase ? UpperTurkish(QString(key)) : LowerTurkish(QString(key))).at(0);
}

QSize TCustomComboBox::PreferredSize() const {
    const QFontMetrics metrics = Widget()->fontMetrics();
    const int letter = metrics.horizontalAdvance(u'0');
    const int letters = std::max(maxLength_, WidthOfLines(*items_, metrics) / letter + 1);
    return QSize(Look::FieldWidth(letters) * letter + Look::FieldPadding + Look::ArrowWidth,
                 Look::LineHeight(*Widget()));
}

#include "moc_combo_box.cpp"
