#include <QApplication>
#include <cstdio>

#include "framework/controls/ui_accessible_control.h"
#include "framework/forms/desktop_theme.h"
#include "framework/foundation/folders.h"
#include "host/desktop_form.h"
#include "host/host_library.h"
#include "host/host_session.h"
#include "host/login_form.h"
#include "host/new_company_form.h"
#include "platform/components/guarded.h"
#include "platform/controls/application.h"
#include "platform/controls/dialog_answers.h"
#include "platform/controls/dialogs.h"
#include "platform/controls/screen.h"
#include "platform/runtime/number_text.h"

namespace {

constexpr int PayrollModule = 301;

#ifdef Q_OS_WIN
const QString PayrollLibrary = u"module.dll"_s;
#else
const QString PayrollLibrary = u"libmodule.so"_s;
#endif

struct Options {
    int program = 0;
    QString picture;
    QString user;
    bool setsUpCompany = false;
};

Options ReadOptions(int argc, char** argv) {
    Options options;
    std::vector<int> numbers;  // module and program; other switches may stand between them
    for (int i = 1; i < argc; ++i) {
        const QString argument = QString::fromLocal8Bit(argv[i]);
        if (argument == u"--picture" && i + 1 < argc)
            options.picture = QString::fromLocal8Bit(argv[++i]);
        else if (argument == u"--kullanici" && i + 1 < argc)
            options.user = QString::fromLocal8Bit(argv[++i]);
        else if (argument == u"--kur")
            options.setsUpCompany = true;
        else if (const auto number = ParseInt(argument))
            numbers.push_back(int(*number));
    }
    if (numbers.size() == 2 && numbers[0] == PayrollModule) options.program = numbers[1];
    return options;
}

// Answers dialogs while a window's picture is made, because nobody is there to do it. Messages are printed, and a
// window that waits for an answer becomes the picture itself.
class Photographer : public DialogAnswers {
public:
    explicit Photographer(QString file) : file_(std::move(file)) {}

    void TakePicture(TForm& form) {
        if (!std::exchange(taken_, true)) form.SavePicture(file_);
    }

private:
    TModalResult MessageBox(const QString& text, TApplication::TMessageButtons) override {
        std::fprintf(stderr, "%s\n", qPrintable(text));
        return mrCancel;
    }
    bool Execute(TCommonDialog&) override { return false; }
    void ShowModal(TForm& form) override {
        TakePicture(form);
        form.ModalResult = mrCancel;
    }

    QString file_;
    bool taken_ = false;
};

// Prints Qt's messages, except the warning that a platform without a screen doesn't support something. Qt repeats that
// for each window.
void PrintRelevantMessage(QtMsgType, const QMessageLogContext&, const QString& text) {
    if (!text.startsWith(u"This plugin does not support")) std::fprintf(stderr, "%s\n", qPrintable(text));
}

bool ChooseScreenPlatform() {
#ifndef Q_OS_WIN
    if (qEnvironmentVariableIsSet("QT_QPA_PLATFORM")) return true;
    if (!qEnvironmentVariableIsSet("DISPLAY")) return false;
    // Under Wayland, program windows would always cover the list of programs.
    qputenv("QT_QPA_PLATFORM", "xcb");
#endif
    return true;
}

// The user isn't asked if there is nothing to choose or the command line has chosen, provided that no password is set.
std::optional<Login> ChooseLogin(const Options& options, HostSession& session) {
    if (options.setsUpCompany) return TNewCompanyForm::Run();
    OpenDatabase([&] { session.CloseSampleMonths(); });
    const std::vector<Account> accounts = ReadAccounts();
    const Account& proposed = ProposeLogin(accounts, options.user);
    const bool isChosen = options.program || !options.picture.isEmpty() || !options.user.isEmpty() ||
                          std::ranges::all_of(accounts, std::bind_front(&Account::IsOfSameUser, &proposed));
    if (isChosen && !proposed.HasPassword()) return Login{proposed};
    return TLoginForm::Ask(accounts, proposed);
}

void Run(const Options& options, Photographer* photographer) {
    HostSession session;
    Guarded(RemoveOldTemporaryFiles);
    const std::optional<Login> login = ChooseLogin(options, session);
    if (!login) Abort();
    session.LogIn(*login);
    const std::unique_ptr<TDesktopForm> desktop(CreateComponent<TDesktopForm>());
    Application().SetMainForm(desktop.get());
    desktop->Show();
    desktop->OpenModule(session, PayrollLibrary, PayrollModule);
    if (options.program) desktop->RunProgram(options.program);
    if (photographer) {
        Application().ProcessMessages();
        photographer->TakePicture(*Screen().ActiveForm());
    } else {
        Application().Run();
    }
    desktop->CloseModule();
}

}  // namespace

int main(int argc, char** argv) {
    const Options options = ReadOptions(argc, argv);
    const bool isPicture = !options.picture.isEmpty();
    if (isPicture) {
        qputenv("QT_QPA_PLATFORM", "offscreen");
        qInstallMessageHandler(PrintRelevantMessage);
    }
    if (!ChooseScreenPlatform()) {
        std::fputs("Ekran bulunamadı. Pencereyi resim olarak kaydetmek için: ./start --picture DOSYA\n", stderr);
        return 1;
    }
    QApplication application(argc, argv);
    ApplyDesktopTheme(application);
    TUIAccessibleControl::OfferToDesktop();
    Application().SetTitle(u"Bordro ve Personel"_s);
    // Shows errors until a module sets its own handler.
    Application().OnException = [](TObject*, const Exception& error) { ShowErrorBox(error); };
    application.setQuitOnLastWindowClosed(false);  // the login window closes before the desktop opens
    const HostLibrary library;
    const std::unique_ptr<Photographer> photographer(isPicture ? new Photographer(options.picture) : nullptr);
    bool succeeded = false;
    Guarded([&] {
        Run(options, photographer.get());
        succeeded = true;
    });
    return succeeded ? 0 : 1;
}
