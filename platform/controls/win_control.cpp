/*
 * Manages the children of a container, their tab order and the events of its widget. controls_
 * holds every child and tabList_ only those that are TWinControls, and Insert and Remove keep the
 * two in step. HandleWidgetEvent deals with file drops, passes keys to HandleKeyEvent and leaves
 * the rest to TControl. Positions are worked out by the ContainerLayout, which this code merely
 * invalidates. Tab orders read from a resource wait in the children until the container's Loaded
 * applies them.
 */
#include "platform/controls/win_control.h"

#include <QApplication>
#include <QDropEvent>
#include <QKeyEvent>
#include <QMimeData>
#include <QUrl>
#include <QWidget>
#include <algorithm>

#include "platform/controls/container_layout.h"
#include "platform/controls/font.h"
#include "platform/controls/form.h"
#include "platform/controls/key_numbers.h"
#include "platform/runtime/exceptions.h"

TWinControl::TWinControl(TComponent* owner, QWidget* widget, bool tabStop)
    : TControl(owner, widget), TabStop(tabStop) {}

// The container owns its children. Each one leaves controls_ through Remove as it is destroyed,
// which ends the loop.
TWinControl::~TWinControl() {
    while (!controls_.empty()) delete controls_.back();
    // Done here, since the parent's tab order holds this object as a TWinControl, which it no longer is in the base
    // destructor.
    if (Parent()) Parent()->Remove(*this);
}

TControl* TWinControl::Control(int index) const {
    if (index < 0 || index >= ControlCount()) throw EListError(u"List index out of bounds (%1)"_s.arg(index));
    return controls_[size_t(index)];
}

std::vector<TComponent*> TWinControl::ChildComponents() const { return {controls_.begin(), controls_.end()}; }

// Climbs from the control towards the top. It stops at this container or ends with null, which is
// also the answer for a null argument.
bool TWinControl::ContainsControl(const TControl* control) const {
    while (control && control != this) control = control->Parent();
    return control;
}

void TWinControl::Insert(TControl& control) {
    controls_.push_back(&control);
    if (auto* focusable = dynamic_cast<TWinControl*>(&control)) tabList_.push_back(focusable);
    ControlAdded(control);
}

void TWinControl::ControlAdded(TControl& control) {
    QWidget* const client = ClientWidget();
    if (!client->layout()) new ContainerLayout(*this, client);
    control.Widget()->setParent(client);
    // Qt hides a widget that gets a new parent, so in a container already on screen it must be
    // shown again. Before that, a visible child needs no call, as it appears together with its
    // parent, but an invisible one must be hidden explicitly.
    if (!control.Visible() || Showing()) control.Widget()->setVisible(control.Visible());
    control.ReportSizeChange();
}

// parent_ is cleared only after ControlRemoved, so an override can still ask the control for its
// parent.
void TWinControl::Remove(TControl& control) {
    if (TForm* form = ParentForm()) form->ForgetControl(control);
    std::erase(controls_, &control);
    std::erase_if(tabList_, [&](const TWinControl* entry) { return entry == &control; });
    ControlRemoved(control);
    control.parent_ = nullptr;
    if (!IsDestroying()) Realign();
}

void TWinControl::PassEnabledToChildren() {
    for (TControl* control : controls_) control->SetEnabled(Enabled());
}

void TWinControl::SetLayout(TLayout layout) {
    layout_ = layout;
    Realign();
}

// Only the outermost call arranges the controls: after two locks, the first call leaves 1 and the
// second reaches 0. A surplus call changes nothing, so the count can't become negative.
void TWinControl::EnableAlign() {
    if (alignLocks_ > 0 && --alignLocks_ == 0) Realign();
}

// A container that has never had a child has no layout yet, and there is nothing to do.
void TWinControl::Realign() {
    if (QLayout* layout = ClientWidget()->layout()) layout->invalidate();
}

void TWinControl::ScrollBy(int dx, int dy) {
    for (TControl* control : controls_) control->widget_->move(control->Left() + dx, control->Top() + dy);
}

void TWinControl::ScaleBy(int multiplier, int divisor) {
    constexpr double mostScale = 100;
    const double scale = double(multiplier) / divisor;
    // Written as a negation so that NaN fails as well. A divisor of 0 gives infinity or NaN and
    // ends here, like a scale of 0 or below.
    if (!(scale > 0 && scale <= mostScale)) throw ERangeError(u"Range check error"_s);
    // Fractions are cut off: ScaleBy(3, 2) turns 15 into 22. The clamp keeps the result within the
    // range of a short.
    const auto scaled = [=](int length) { return int(std::clamp<double>(length * scale, SHRT_MIN, SHRT_MAX)); };
    Font()->SetHeight(scaled(Font()->Height()));
    for (TControl* control : controls_) {
        // Only positions and sizes of the control's own are scaled. The others follow from the
        // layout.
        if (control->HasOwnPosition()) control->PlaceAt(scaled(control->Left()), scaled(control->Top()));
        if (control->HasOwnWidth()) control->SetWidth(scaled(control->Width()));
        if (control->HasOwnHeight()) control->SetHeight(scaled(control->Height()));
    }
}

int TWinControl::TabOrder() const {
    if (!Parent()) return -1;
    const auto& order = Parent()->tabList_;
    return int(std::find(order.begin(), order.end(), this) - order.begin());
}

void TWinControl::SetTabOrder(int order) {
    if (!Parent()) return;
    // While the resource is read, controls that come earlier in tab order may still be missing.
    if (IsLoading()) {
        requestedTabOrder_ = order;
        return;
    }
    auto& list = Parent()->tabList_;
    // The entry is taken out before the limit is computed. In a list of four, order 9 becomes 3,
    // the last place, and a negative order becomes 0.
    std::erase(list, this);
    list.insert(list.begin() + std::clamp(order, 0, int(list.size())), this);
}

// Applies the children's requested orders from the lowest up, so that a later insertion doesn't
// push back a control already placed at a lower position. If A, B and C ask for 2, 0 and 1, the
// list goes from A B C to B A C and then to B C A. `wishes` is a separate list because the loop
// changes tabList_.
void TWinControl::Loaded() {
    TControl::Loaded();
    std::vector<TWinControl*> wishes;
    for (TWinControl* control : tabList_)
        if (control->requestedTabOrder_ >= 0) wishes.push_back(control);
    std::stable_sort(wishes.begin(), wishes.end(), [](const TWinControl* a, const TWinControl* b) {
        return a->requestedTabOrder_ < b->requestedTabOrder_;
    });
    for (TWinControl* control : wishes) {
        std::erase(tabList_, control);
        // A request can exceed the number of controls that exist, and then means the last place.
        tabList_.insert(tabList_.begin() + std::min(control->requestedTabOrder_, int(tabList_.size())), control);
        control->requestedTabOrder_ = -1;
    }
}

// Each control comes directly before those inside it. Nothing is filtered here: disabled controls
// and those without TabStop are in the result too.
std::vector<TWinControl*> TWinControl::TabControls() const {
    std::vector<TWinControl*> all;
    for (TWinControl* control : tabList_) {
        all.push_back(control);
        const auto below = control->TabControls();
        all.insert(all.end(), below.begin(), below.end());
    }
    return all;
}

// Checks every level below the form, then the form itself, but not whether the form is hidden. A
// control can thus count as usable before its form is shown. Without a form the result is false.
bool TWinControl::IsUsable() const {
    const TForm* const form = ParentForm();
    for (const TControl* control = this; control != form; control = control->Parent())
        if (!control || !control->Enabled() || control->IsDestroying() || control->Widget()->isHidden()) return false;
    return form && form->Enabled() && !form->IsDestroying();
}

bool TWinControl::CanFocus() const { return Widget()->focusPolicy() != Qt::NoFocus && IsUsable(); }
bool TWinControl::Focused() const { return TControl::Of(QApplication::focusWidget()) == this; }

void TWinControl::SetFocus() {
    // CanFocus is true only for a control in a form, so ParentForm() isn't null here.
    if (CanFocus()) ParentForm()->SetActiveControl(this);
}

bool TWinControl::IsInvisibleTabStop() const { return Width() == 0 && HasOwnWidth(); }

void TWinControl::SetAcceptsFiles(bool accepts) {
    acceptsFiles_ = accepts;
    Widget()->setAcceptDrops(accepts);
}

bool TWinControl::HandleWidgetEvent(QEvent& event) {
    if (event.type() == QEvent::DragEnter || event.type() == QEvent::DragMove || event.type() == QEvent::Drop) {
        auto& drop = static_cast<QDropEvent&>(event);
        if (!acceptsFiles_ || !drop.mimeData()->hasUrls()) return false;
        // Answers that the file was copied. If the sender were told that it was moved, it would delete the user's file.
        drop.setDropAction(Qt::CopyAction);
        // Reads the action back, so the event is accepted only if it really stands at copying.
        drop.setAccepted(drop.dropAction() == Qt::CopyAction);
        if (!drop.isAccepted()) return true;
        QStringList files;
        for (const QUrl& url : drop.mimeData()->urls())
            if (url.isLocalFile()) files.append(url.toLocalFile());
        // Entering and moving only answer whether a drop is possible. Links that aren't local
        // files are left out, and if none remain, nothing is reported.
        if (event.type() == QEvent::Drop && !files.isEmpty()) FilesDropped(files);
        return true;
    }
    if (event.type() == QEvent::KeyPress || event.type() == QEvent::KeyRelease)
        return HandleKeyEvent(static_cast<QKeyEvent&>(event));
    // If another control refused to give up the focus, this click doesn't press the control. The next one does, since a
    // dialog may have left the focus here all the same. Tabs get the focus only after the click, so this doesn't
    // concern them.
    const bool isPressed = event.type() == QEvent::MouseButtonPress && Widget()->focusPolicy() & Qt::ClickFocus;
    if (isPressed && ParentForm() && ParentForm()->WasRefused(*this)) {
        ParentForm()->refusedControl_ = nullptr;
        return true;
    }
    return TControl::HandleWidgetEvent(event);
}

// A key press passes the form's dialog keys, KeyDown, KeyPress and finally HandleKeyCommand. With
// KeyPreview, the form sees it before the control at both handler stages. Handlers get the key by
// reference, and setting it to zero uses it up, so the later stages are skipped and the result is
// true.
bool TWinControl::HandleKeyEvent(const QKeyEvent& event) {
    TForm* const form = ParentForm();
    // Null if this control is the form itself, which would otherwise get each key twice.
    TWinControl* const preview = form && form != this && form->KeyPreview ? form : nullptr;
    const TShiftState held = ShiftStateOf(event);
    const quint16 pressed = KeyNumberOf(event);
    quint16 key = pressed;

    if (event.type() == QEvent::KeyRelease) {
        if (preview) preview->KeyUp(key, held);
        if (key) KeyUp(key, held);
        // `pressed` is tested too, since a key without a number starts at 0 and wasn't used up by
        // a handler.
        return pressed && !key;
    }
    if (pressed == Key::Tab && !held.ctrl) return false;  // Tab moves the focus
    if (form && form->HandleDialogKey(event, *this)) return true;
    if (preview) preview->KeyDown(key, held);
    if (key) KeyDown(key, held);
    if (pressed && !key) return true;

    const QString text = event.text();
    // Ctrl+A to Ctrl+Z count as the characters 1 to 26, whatever text the window system sends for them.
    const bool isCommand = held.ctrl && !held.alt;
    const bool isControl = isCommand && pressed >= 'A' && pressed <= 'Z';
    const bool isLetter = text.size() == 1 && pressed != Key::Delete;  // some screens send a character with Delete, too
    // Ctrl+C becomes 'C' - 'A' + 1 = 3. Ctrl together with Alt is left out of this, since many
    // keyboards type characters such as @ that way.
    const QChar typed = isControl ? QChar(pressed - 'A' + 1) : isLetter ? text[0] : QChar();
    // A digit with Ctrl is a command, although the event contains it as text.
    if (typed.isNull() || (isCommand && typed.isPrint())) return HandleKeyCommand(event);
    if (held.alt && !held.ctrl) return true;  // meant for a button that doesn't exist; Qt would write the letter
    QChar letter = typed;
    if (preview) preview->KeyPress(letter);
    if (!letter.isNull()) KeyPress(letter);
    if (letter.isNull()) return true;
    // No handler changed the letter, so the original event can still serve.
    if (letter == typed) return HandleKeyCommand(event);
    // A handler replaced the letter, for example 'a' by 'A'. The original event still has the old
    // text, so a new one carries the replacement to the widget, and the result true ends the
    // original.
    QKeyEvent changed(QEvent::KeyPress, 0, event.modifiers(), QString(letter));
    QCoreApplication::sendEvent(Widget(), &changed);
    return true;
}

#include "moc_win_control.cpp"
