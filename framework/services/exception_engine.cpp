#include "framework/services/exception_engine.h"

#include <QFileInfo>

#include "framework/data/zsp_call.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/command_switches.h"
#include "framework/foundation/debug_output.h"
#include "framework/foundation/host_library.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/module_numbers.h"
#include "framework/foundation/right_requests.h"
#include "framework/foundation/secrets.h"
#include "framework/foundation/thread_session.h"
#include "framework/foundation/versions.h"
#include "platform/controls/application.h"
#include "platform/controls/form.h"
#include "platform/controls/screen.h"

namespace {

const QString LineBreak = u"\r\n"_s;

struct Origin {
    QString library;  // file name of the library
    QString version;
};

Origin OriginOf(const QString& path) {
    const QString version = GetFileVersionText(path);
    return {QFileInfo(QString(path).replace(u'\\', u'/')).fileName().toUpper(),
            version == u"0.0.0.0" ? QString() : version};
}

// Removes the line "DLLName=…", in which an outside library names itself, and returns the name.
QString RemoveLibraryLine(QString& text) {
    const QString mark = u"DLLName="_s;
    QString library;
    QStringList lines;
    for (const QString& line : text.remove(u'\r').split(u'\n')) {
        if (library.isEmpty() && line.startsWith(mark, Qt::CaseInsensitive))
            library = line.sliced(mark.size()).trimmed();
        else
            lines.append(line);
    }
    text = lines.join(LineBreak);
    return library;
}

void WriteExceptionLog(const Origin& origin, const QString& message) {
    if (!ThreadSession || ThreadSession->ZelvarPrg() != npProf) return;
    const TBasisClass& session = *ThreadSession;
    try {
        TZSPCall call(nullptr);
        call.XQuery().SetLog(false);
        // Uses its own connection, so that a rollback of the failed work doesn't remove the log entry.
        call.XQuery().SetIPSSessionId(u"ExceptionLogQ"_s);
        call.StoredProcName = u"ZSP_EXCEPTIONLOG "_s;
        int index = 0;
        for (const QString& argument :
             {u'$' + session.GetValue(), u'#' + QString::number(GetModulNo(GetModulIndex(session.Zelvar_Modul()))),
              u'#' + QString::number(session.Zelvar_Program()), u'#' + QString::number(session.Zelvar_User()),
              u'$' + session.LoginName(), u'$' + session.ClientName(), u'$' + origin.library, u'$' + origin.version,
              u'$' + WithoutSecrets(message)})
            call.SetParams(index++, argument);
        call.Run();
    } catch (const Exception&) {
        // The user must see the original error, not this one.
    }
}

// Asks the user whether he wants to request the missing right. Returns whether the error must still be shown.
bool OfferToRequestRight(const QString& message) {
    if (!CanRequestRight()) return true;
    const int module = ThreadSession->Zelvar_Modul();
    const int program = ThreadSession->Zelvar_Program();
    if (module == -1 || program == -1) return true;
    if (ShowMessageBox(message + LineBreak + LineBreak + GetTextById(-6726), QuestionMessage) == mrYes)
        OfferRightRequest(module, program, false, true, true);
    return false;
}

// A copy of an error with the text that the user sees.
class ExceptionWithText : public Exception {
public:
    ExceptionWithText(const Exception& error, const QString& text)
        : Exception(text, error.HelpContext()), className_(error.ClassName()) {}
    QString ClassName() const override { return className_; }

private:
    QString className_;
};

bool IsConnectionError(const Exception& error) {
    return error.ClassName() == u"EIdHostRequired" || error.ClassName() == u"EIdSocketError";
}

}  // namespace

TZelExpEngine::TZelExpEngine() : modulePath_(GetLibraryFileName().trimmed()) {
    const Origin own = OriginOf(modulePath_);
    moduleName_ = own.library;
    moduleVersion_ = own.version;
}

void TZelExpEngine::CatchException(TObject* sender, const Exception& error) {
    // Prevents a loop: an error that occurs in this function must not call it again.
    struct Silence {
        TExceptionEvent event = std::exchange(Application().OnException, {});
        ~Silence() { Application().OnException = event; }
    } silence;

    const QString message = IsConnectionError(error) ? GetTextById(-6834) : error.Message();
    QString text = message;
    const QString library = error.HelpContext() != 0 ? RemoveLibraryLine(text) : QString();
    const Origin origin = library.isEmpty() ? Origin{moduleName_, moduleVersion_} : OriginOf(library);
    if (error.ClassName() != u"EZelvarWarning") WriteExceptionLog(origin, message);
    if (message == EAbort().Message() && !HasCommandSwitch(u"PROFILER"_s)) return;

    text = text.trimmed();
    // Only at the end of the text: elsewhere these characters separate the values of a record's key.
    const bool isMissingRight = text.endsWith(RightRequestMark);
    if (isMissingRight) text.chop(RightRequestMark.size());
    QString shown = text + LineBreak + LineBreak;
    // An outside library is shown with its file name, the module's own library with its whole path.
    shown +=
        !library.isEmpty() || modulePath_.isEmpty() ? u"File Name="_s + origin.library : u"File Path="_s + modulePath_;
    if (!origin.version.isEmpty()) shown += LineBreak + u"File Ver="_s + origin.version;

    if (HasCommandSwitch(u"PROFILER"_s) && SendToProfiler)
        SendToProfiler({u"Exception"_s, DebugRecord::Exception, WithoutSecrets(shown), {}});
    if (isMissingRight && !OfferToRequestRight(shown)) return;
    CallShowZelvarException(Screen().ActiveForm(), sender, ExceptionWithText(error, shown));
}

TZelExpEngine& ExceptionEngine() {
    static TZelExpEngine engine;
    return engine;
}
