#include "platform/controls/form.h"

#include <QApplication>
#include <QCloseEvent>
#include <QEventLoop>
#include <QFontMetrics>
#include <QLayout>
#include <QMenuBar>
#include <QPainterPath>
#include <QPixmap>
#include <QWindow>

#include "platform/components/form_reader.h"
#include "platform/components/guarded.h"
#include "platform/components/messages.h"
#include "platform/controls/application.h"
#include "platform/controls/bitmap.h"
#include "platform/controls/container_layout.h"
#include "platform/controls/dialog_answers.h"
#include "platform/controls/form_widget.h"
#include "platform/controls/look.h"
#include "platform/controls/menu.h"
#include "platform/controls/menu_widgets.h"
#include "platform/controls/screen.h"
#include "platform/controls/work_area.h"
#include "platform/runtime/exceptions.h"
#include "platform/runtime/handles.h"

namespace {
const ClassRegistration<TForm> registration;
}

TForm::TForm(TComponent* owner) : TWinControl(owner, new FormWidget(*this)) {
    visible_ = false;
    // The form gets the focus only when nothing on it can have it, and never by a click. Otherwise a click on a tool
    // button or beside the fields would take the focus from the field and its page.
    Widget()->setFocusPolicy(Qt::TabFocus);
    new ContainerLayout(*this, Widget());
    Screen().AddForm(*this);
}

TForm::~TForm() {
    Screen().RemoveForm(*this);
    SetMenu(nullptr);
}

void TForm::AfterConstruction() {
    FormReader reader;
    ReadState(reader);
    CreateWnd();
    DoCreate();
    if (showsWhenCreated_) Show();
}

void TForm::BeforeDestruction() {
    if (Visible()) SetVisible(false);
    DoDestroy();
}

void TForm::CreateWnd() {
    CreateParams();
    CreateWindowHandle();
    ApplyWindowFlags();
}

void TForm::ApplyWindowFlags() {
    if (IsLoading()) return;  // CreateWnd does it when the whole resource is read
    Qt::WindowFlags flags = Qt::Window | Qt::CustomizeWindowHint;
    const bool isDialog = borderStyle_ == bsDialog || modal_;
    if (isDialog) flags |= Qt::Dialog;
    const TBorderIcons icons = borderStyle_ == bsNone ? TBorderIcons() : borderIcons_;  // they need a title bar
    flags |= borderStyle_ == bsNone ? Qt::FramelessWindowHint : Qt::WindowTitleHint;
    if (icons & biSystemMenu) flags |= Qt::WindowSystemMenuHint | Qt::WindowCloseButtonHint;
    if (icons & biMinimize && !isDialog) flags |= Qt::WindowMinimizeButtonHint;
    if (icons & biMaximize && borderStyle_ != bsDialog) flags |= Qt::WindowMaximizeButtonHint;
    if (formStyle_ == fsStayOnTop) flags |= Qt::WindowStaysOnTopHint;
    if (flags == Widget()->windowFlags()) return;
    Widget()->setWindowFlags(flags);
    if (Visible()) Widget()->show();
}

QString TForm::Caption() const { return Widget()->windowTitle(); }
void TForm::SetCaption(const QString& caption) { Widget()->setWindowTitle(caption); }

void TForm::SetBorderStyle(TBorderStyle style) {
    borderStyle_ = style;
    ApplyWindowFlags();
}
void TForm::SetBorderIcons(TBorderIcons icons) {
    borderIcons_ = icons;
    ApplyWindowFlags();
}
void TForm::SetFormStyle(TFormStyle style) {
    formStyle_ = style;
    ApplyWindowFlags();
}

TForm::TWindowState TForm::WindowState() const {
    if (Widget()->isMinimized()) return wsMinimized;
    return Widget()->isMaximized() || Widget()->geometry() == maximizedBounds_ ? wsMaximized : wsNormal;
}
void TForm::SetWindowState(TWindowState state) {
    if (state == WindowState()) return;
    if (state == wsNormal && Widget()->geometry() == maximizedBounds_) Widget()->setGeometry(restoredBounds_);
    Widget()->setWindowState(state == wsMinimized   ? Qt::WindowMinimized
                             : state == wsMaximized ? Qt::WindowMaximized
                                                    : Qt::WindowNoState);
}

// Window systems can maximise a window only to the whole screen. So this one stays a normal window for them, and its
// maximise button also restores it.
void TForm::MaximizeWithinBounds() {
    const std::optional<QRect> bounds = Visible() && Widget()->isMaximized() ? MaximizedBounds() : std::nullopt;
    if (!bounds) return;
    const QRect before = Widget()->normalGeometry();
    const bool isRestored = before == maximizedBounds_;
    if (!isRestored) restoredBounds_ = before;
    Widget()->hide();  // otherwise the window system moves it back to its old place afterwards
    Widget()->setWindowState(Qt::WindowNoState);
    Widget()->setGeometry(isRestored ? restoredBounds_ : *bounds);
    Widget()->show();
    if (!isRestored) maximizedBounds_ = Widget()->geometry();
}

int TForm::AlphaBlendValue() const { return qRound(Widget()->windowOpacity() * 255); }
void TForm::SetAlphaBlendValue(int value) { Widget()->setWindowOpacity(value / 255.0); }
void TForm::SetIcon(const TBitmap& icon) { Widget()->setWindowIcon(QPixmap::fromImage(icon.Image())); }

void TForm::SetMaximumSize(int width, int height) {
    Widget()->setMaximumSize(width ? width : QWIDGETSIZE_MAX, height ? height : QWIDGETSIZE_MAX);
}

void TForm::SetPopupParent(TForm* window) {
    popupParent_ = window;
    FreeNotification(window);
}

void TForm::SetMenu(TMainMenu* menu) {
    if (menu_) menu_->changed_ = nullptr;
    menu_ = menu;
    FreeNotification(menu);
    delete Widget()->layout()->menuBar();
    if (!menu) return;
    auto* bar = new QMenuBar(Widget());
    Widget()->layout()->setMenuBar(bar);
    FillMenuBar(*bar, *menu);
    menu->changed_ = [this] {
        if (std::exchange(menuChanged_, true)) return;
        Queue([handle = HandleOf(this)] {  // queued, since one of the menu's commands may be running
            auto* form = ObjectOf<TForm>(handle);
            if (!form || !form->menu_) return;
            form->menuChanged_ = false;
            FillMenuBar(static_cast<QMenuBar&>(*form->Widget()->layout()->menuBar()), *form->menu_);
        });
    };
}

TPopupMenu& TForm::WindowMenu() {
    if (!windowMenu_) windowMenu_ = std::make_unique<TPopupMenu>();
    return *windowMenu_;
}

void TForm::Notification(TComponent* component, Operation operation) {
    TWinControl::Notification(component, operation);
    if (operation != Operation::Remove) return;
    if (component == popupParent_) popupParent_ = nullptr;
    if (component == menu_) {
        menu_ = nullptr;
        delete Widget()->layout()->menuBar();
    }
}

void TForm::SetVisible(bool visible) {
    if (IsLoading())
        showsWhenCreated_ = visible;
    else if (visible && Visible())
        BringToFront();
    else if (visible)
        ShowWindow();
    else if (Visible()) {
        visible_ = false;
        if (modal_ && ModalResult == mrNone) ModalResult = mrCancel;
        Widget()->hide();
        Screen().FormHidden(*this);
        DoHide();
    }
}

void TForm::ShowWindow() {
    visible_ = true;
    try {
        DoShow();
    } catch (...) {
        visible_ = false;
        throw;
    }
    if (!visible_) return;
    ApplyPosition();
    if (!activeControl_ || !activeControl_->CanFocus()) activeControl_ = FirstControl();
    if (activeControl_) activeControl_->Widget()->setFocus();
    // A dialog also brings its parent window to the front, so the parent must be the window from which it was opened.
    if (const TForm* above = modal_ && Screen().ActiveForm() ? Screen().ActiveForm() : popupParent_) {
        // Calculates the layout first. A window that grows after it was created loses the space for its frame, and its
        // title may leave the screen.
        Widget()->layout()->activate();
        Widget()->winId();  // creates the system's window, which the next line needs
        Widget()->windowHandle()->setTransientParent(above->Widget()->windowHandle());
    }
    Widget()->show();
    MaximizeWithinBounds();
    BringToFront();
}

// The form gets the size that was set, or else the size that its controls need, but it gets no larger than the desktop.
// On the invisible screen of tests and pictures, which is small, a size that was set is kept. A modal form is shown
// over the form that opened it, since the user looks there.
void TForm::ApplyPosition() {
    if (std::exchange(positioned_, true)) return;
    const TForm* over = modal_ ? Screen().ActiveForm() : nullptr;
    if (!over && Position == poOwnerFormCenter) over = dynamic_cast<TForm*>(Owner());
    if (!over && Position == poMainFormCenter) over = Application().MainForm();
    if (over && !over->Visible()) over = nullptr;
    const TForm& there = over ? *over : *this;
    const QRect desktop = Screen().WorkAreaRect(there);
    QRect room(QPoint(), RoomInWorkArea(there));
    room.moveCenter(desktop.center());

    const QSize needed = Widget()->layout()->totalSizeHint().expandedTo(Look::SmallestForm).boundedTo(desktop.size());
    const QSize wanted(HasOwnWidth() ? Width() : needed.width(), HasOwnHeight() ? Height() : needed.height());
    const bool isSeen = QGuiApplication::platformName() != u"offscreen";
    const QSize size = isSeen ? wanted.boundedTo(room.size()) : wanted;
    Widget()->resize(size);

    if (Position == poDefault && !modal_) return;
    const bool keepsPosition = Position == poDesigned && HasOwnPosition() && Screen().WorkAreaRect(*this) == desktop;
    if (keepsPosition && size == wanted) return;
    QRect place(QPoint(), Widget()->size());
    place.moveCenter((over ? over->Widget()->geometry() : desktop).center());
    if (!room.contains(place)) place.moveCenter(desktop.center());
    Widget()->move(place.topLeft());
}

void TForm::BringToFront() {
    // Qt reports no activation of a window that is never shown on the screen, nor of one that is active already. The
    // former must not take the keys from the window in which the user types.
    const bool isUnseen = Widget()->testAttribute(Qt::WA_DontShowOnScreen);
    if (isUnseen || Widget()->isActiveWindow()) Screen().FormActivated(*this);
    if (isUnseen) return;
    Widget()->raise();
    Widget()->activateWindow();
}

TModalResult TForm::ShowModal() {
    if (Visible()) throw EComponentError(u"%1 is visible already and cannot be shown modally"_s.arg(ClassName()));
    struct Modal {
        TForm& form;
        const qint32 before = HandleOf(Screen().ActiveForm());
        const TCursor cursor = Screen().Cursor();
        explicit Modal(TForm& shown) : form(shown) {
            form.modal_ = true;
            form.ModalResult = mrNone;
            form.Widget()->setWindowModality(Qt::ApplicationModal);
            form.ApplyWindowFlags();
            Screen().SetCursor(crDefault);
        }
        ~Modal() {
            form.modal_ = false;
            form.Widget()->setWindowModality(Qt::NonModal);
            Screen().SetCursor(cursor);
            auto* const last = ObjectOf<TForm>(before);
            if (!last || !last->Visible()) return;
            last->BringToFront();
            // Done at once, since the caller goes on to put the result into a field. The window system may take longer.
            QApplication::setActiveWindow(last->Widget());
        }
    };
    const Modal modal(*this);
    Show();
    if (DialogAnswers* answers = DialogAnswers::Current()) {
        Application().ProcessMessages();
        answers->ShowModal(*this);
    }
    QEventLoop loop;
    do {
        while (Visible() && ModalResult == mrNone) loop.processEvents(QEventLoop::WaitForMoreEvents);
    } while (Visible() && !EndModal());
    return ModalResult;
}

bool TForm::EndModal() {
    TCloseAction action = caNone;
    Guarded([&] {
        if (!CloseQuery()) return;
        TCloseAction wish = caHide;
        DoClose(wish);
        action = wish;
    });
    if (action == caNone) {
        ModalResult = mrNone;
        return false;
    }
    FinishClosing(action == caFree ? caFree : caHide);
    return true;
}

bool TForm::CloseQuery() {
    bool canClose = true;
    OnCloseQuery(this, canClose);
    return canClose;
}

void TForm::Close() {
    if (modal_) {
        ModalResult = mrCancel;
        return;
    }
    if (!CloseQuery()) return;
    TCloseAction action = caHide;
    DoClose(action);
    FinishClosing(action);
}

void TForm::FinishClosing(TCloseAction action) {
    if (action == caNone) return;
    if (action == caMinimize) return SetWindowState(wsMinimized);
    SetVisible(false);
    if (Application().MainForm() == this)
        Application().Terminate();
    else if (action == caFree)
        Release();
}

void TForm::Release() {
    Queue([handle = HandleOf(this)] { delete ObjectOf<TForm>(handle); });
}

void TForm::Flash() { QApplication::alert(Widget()); }

void TForm::RoundCorners(int radius) {
    QPainterPath shape;
    shape.addRoundedRect(QRectF(Widget()->rect()), radius, radius);
    Widget()->setMask(QRegion(shape.toFillPolygon().toPolygon()));
}

TBitmap TForm::Picture() { return TBitmap(Widget()->grab().toImage()); }
void TForm::SavePicture(const QString& fileName) { Picture().SaveToFile(fileName); }
int TForm::TextWidth(const QString& text) const { return Widget()->fontMetrics().horizontalAdvance(text); }

bool TForm::HandleWidgetEvent(QEvent& event) {
    switch (event.type()) {
        case QEvent::Close:
            event.ignore();  // Close() decides whether the form closes
            Close();
            return true;
        case QEvent::WindowActivate: Screen().FormActivated(*this); return false;
        case QEvent::WindowStateChange:
            Queue([handle = HandleOf(this)] {  // queued, since Qt hasn't finished the change yet
                if (auto* form = ObjectOf<TForm>(handle)) form->MaximizeWithinBounds();
            });
            WindowStateChanged();
            return false;
        case QEvent::ContextMenu:
            if (PopupMenu() || !windowMenu_) break;
            windowMenu_->Popup(static_cast<QContextMenuEvent&>(event).globalPos());
            return true;
        default: break;
    }
    return TWinControl::HandleWidgetEvent(event);
}

void TForm::WndProc(TMessage& message) {
    TWinControl::WndProc(message);
    if (message.Msg != WM_NEXTDLGCTL) return;
    if (!message.LParam)
        SelectNext(activeControl_, message.WParam == 0);
    else if (auto* control = ObjectOf<TWinControl>(qint32(message.WParam)))
        control->SetFocus();
}

DrawingLock::DrawingLock(TForm& form) : form_(form) {
    if (++form_.drawingLocks_ == 1) form_.Widget()->setUpdatesEnabled(false);
}
DrawingLock::~DrawingLock() {
    if (--form_.drawingLocks_ == 0) form_.Widget()->setUpdatesEnabled(true);
}

#include "moc_form.cpp"
