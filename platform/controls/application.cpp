/*
 * Sets up what holds for the whole program, runs its event loop and asks the user through message
 * boxes. The first call of Application() runs the constructor, which applies the look and the
 * Turkish texts and connects exceptions, focus moves and activation to their handlers. Run then
 * shows the main form and stays in the event loop until that is told to exit. A reported exception
 * goes to OnException or, without a handler, through ShowException to MessageBox.
 */
#include "platform/controls/application.h"

#include <QApplication>
#include <QLibraryInfo>
#include <QLocale>
#include <QMessageBox>
#include <QPushButton>
#include <QTranslator>

#include "platform/components/guarded.h"
#include "platform/controls/dialog_answers.h"
#include "platform/controls/form.h"
#include "platform/controls/key_filter.h"
#include "platform/controls/look.h"
#include "platform/controls/screen.h"
#include "platform/runtime/exceptions.h"

namespace {

// Loads Qt's own texts in Turkish, such as the menus of edits, calendars and file dialogs.
void TranslateToolkit() {
    QLocale::setDefault(QLocale(QLocale::Turkish, QLocale::Turkey));
    // Belongs to qApp, because an installed translator has to stay alive. If the file cannot be
    // loaded, Qt's texts stay as they are.
    auto* texts = new QTranslator(qApp);
    if (texts->load(u"qtbase_tr"_s, QLibraryInfo::path(QLibraryInfo::TranslationsPath)))
        QCoreApplication::installTranslator(texts);
}

}  // namespace

TApplication& Application() {
    static auto* application = new TApplication;  // outlives every component
    return *application;
}

TApplication::TApplication() {
    Q_ASSERT(qApp);
    Look::Apply(*qApp);
    TranslateToolkit();
    IgnoreHeldEnter();
    SetExceptionReporter([this](const Exception& error) {
        if (OnException)
            OnException(this, error);
        else
            ShowException(error);
    });
    QObject::connect(qApp, &QApplication::focusChanged, [](QWidget*, QWidget* now) { TForm::FocusMoved(now); });
    QObject::connect(qApp, &QGuiApplication::applicationStateChanged, [this](Qt::ApplicationState state) {
        // Each state other than active, so also hidden or suspended, counts as a deactivation.
        Guarded([&] { (state == Qt::ApplicationActive ? OnActivate : OnDeactivate)(this); });
    });
}

QString TApplication::Title() const { return QGuiApplication::applicationDisplayName(); }
void TApplication::SetTitle(const QString& title) { QGuiApplication::setApplicationDisplayName(title); }

void TApplication::SetMainForm(TForm* form) {
    mainForm_ = form;
    // Makes the form's removal arrive in Notification, which clears mainForm_ before it can
    // dangle.
    FreeNotification(form);
}

void TApplication::Notification(TComponent* component, Operation operation) {
    TComponent::Notification(component, operation);
    if (operation == Operation::Remove && component == mainForm_) mainForm_ = nullptr;
}

void TApplication::Run() {
    if (mainForm_ && ShowMainForm) mainForm_->Show();
    // An exit() before the loop starts has no effect, so a Terminate during start-up or while the
    // form is shown is remembered in terminated_.
    if (!terminated_) QApplication::exec();
}

void TApplication::Terminate() {
    terminated_ = true;
    QCoreApplication::exit();  // quit() would ask every window once more whether it may close
}

void TApplication::ProcessMessages() { QCoreApplication::processEvents(); }
void TApplication::Beep() { QApplication::beep(); }

void TApplication::ShowException(const Exception& error) { MessageBox(error.Message(), {}, Error); }

TModalResult TApplication::MessageBox(const QString& text, const QString& caption, TMessageKind kind,
                                      TMessageButtons buttons) {
    if (DialogAnswers* answers = DialogAnswers::Current()) return answers->MessageBox(text, buttons);

    // Right after another message box, the window to which both belong may not be active again yet.
    QWidget* owner = QApplication::activeWindow();
    if (!owner && Screen().ActiveForm()) owner = Screen().ActiveForm()->Widget();
    QMessageBox box(owner);
    box.setWindowTitle(caption.isEmpty() ? Title() : caption);
    // Otherwise Qt would take a text that looks like HTML for markup and swallow its tags.
    box.setTextFormat(Qt::PlainText);
    box.setText(text);
    const auto add = [&](const QString& name, QMessageBox::ButtonRole role) { return box.addButton(name, role); };
    const bool asks = buttons == YesNo || buttons == YesNoCancel;
    box.setIcon(kind == Error     ? QMessageBox::Critical
                : kind == Warning ? QMessageBox::Warning
                : asks            ? QMessageBox::Question
                                  : QMessageBox::Information);
    QPushButton* const yes = asks ? add(u"&Evet"_s, QMessageBox::YesRole) : add(u"&Tamam"_s, QMessageBox::AcceptRole);
    QPushButton* const no = asks ? add(u"&Hayır"_s, QMessageBox::NoRole) : nullptr;
    QPushButton* const cancel =
        buttons == OkCancel || buttons == YesNoCancel ? add(u"&Vazgeç"_s, QMessageBox::RejectRole) : nullptr;
    // YesNoCancel gives "Vazgeç", YesNo gives "Hayır", and Ok leaves only "Tamam", so Esc in a
    // plain message returns mrOk.
    QPushButton* const harmless = cancel ? cancel : no ? no : yes;
    // Enter presses the button that changes nothing, so one Enter too many does no harm. In a question of the kind
    // Information, "Evet" is harmless, too.
    box.setDefaultButton(kind == Information ? yes : harmless);
    box.setEscapeButton(harmless);
    // A cursor set for the whole program, such as one for waiting, gives way while the box is open
    // and then comes back.
    const TControl::TCursor cursor = Screen().Cursor();
    Screen().SetCursor(TControl::crDefault);
    box.exec();
    Screen().SetCursor(cursor);
    if (box.clickedButton() == yes) return asks ? mrYes : mrOk;
    // With OkCancel there is no "Hayır", so "Vazgeç" matches neither comparison and gives
    // mrCancel.
    return box.clickedButton() == no ? mrNo : mrCancel;
}

#include "moc_application.cpp"
