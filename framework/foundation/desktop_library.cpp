/*
 * Registers message and version functions under the library name PlumoDLL.DLL, so that modules can
 * call them as exports, and opens the boxes behind them. Plain messages and errors are split by
 * SplitErrorText into what is read first and the details; questions are shown whole. These boxes
 * are opened inside Synchronize, because widgets may only be used on the GUI thread.
 */
#include "framework/foundation/desktop_library.h"

#include "framework/foundation/error_text.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/versions.h"
#include "platform/components/messages.h"
#include "platform/controls/application.h"
#include "platform/controls/details_box.h"
#include "platform/runtime/machine.h"

namespace {

void ShowMessage(const QString& text, TApplication::TMessageKind kind) {
    const ErrorText parts = SplitErrorText(text);
    Synchronize([&] { ShowDetailsBox(parts.plain, parts.details, kind); });
}

int ShowZelMesaj(QString /*helpFile*/, QString text, int messageType, DataGlobal) {
    TApplication::TMessageKind kind = TApplication::Information;
    if (messageType == QuestionMessage) kind = TApplication::Question;
    if (messageType == ConfirmationMessage) kind = TApplication::Warning;
    if (messageType == ErrorMessage) kind = TApplication::Error;
    const bool isQuestion = messageType == QuestionMessage || messageType == ConfirmationMessage;
    // Only questions and confirmations wait for a choice. The other types return mrOk, however the
    // box was closed.
    if (!isQuestion) {
        ShowMessage(text, kind);
        return mrOk;
    }
    // The lambda fills this in by reference, so it has to finish before Synchronize returns.
    TModalResult answer = mrNone;
    Synchronize([&] { answer = Application().MessageBox(text, {}, kind, TApplication::YesNo); });
    return answer;
}

// Shows who created and who changed a record, and when. `text` has one line "column=value" for each fact.
void KayitDetayGoster(DataGlobal, QString text) {
    constexpr std::pair<QStringView, QStringView> titles[] = {{u"KAYITYAPANKUL=", u"Kaydeden: "},
                                                              {u"KAYITTARIHI=", u"Kayıt tarihi: "},
                                                              {u"DUZELTMEYAPANKUL=", u"Düzelten: "},
                                                              {u"DUZELTMETARIHI=", u"Düzeltme tarihi: "}};
    // A line "KAYITYAPANKUL=ALI" becomes "Kaydeden: ALI". Lines with other columns stay as they
    // are.
    for (const auto& [column, title] : titles) text.replace(column.toString(), title.toString());
    ShowMessageBox(text.trimmed(), InformationMessage);
}

}  // namespace

DesktopLibrary::DesktopLibrary() : OfferedLibrary(u"PlumoDLL.DLL"_s) {
    // QApplication can switch the C library to the user's locale, so this has to come after it.
    ResetLocaleOfCLibrary();
    // The signature must match the one that CallShowZelMesaj looks up. Here the session comes
    // last; in the other exports it comes first.
    Export<int(QString, QString, int, DataGlobal)>("ShowZelMesaj", ShowZelMesaj);
    // The error is dereferenced, so callers must not pass null. The other arguments are ignored.
    Export<void(DataGlobal, TObject*, TObject*, const Exception*)>(
        "ShowZelvarException", [](DataGlobal, TObject*, TObject*, const Exception* error) { ShowErrorBox(*error); });
    Export<void(DataGlobal, QString)>("KayitDetayGoster", KayitDetayGoster);
    Export<QString(DataGlobal)>("ZelMainAppVersion", [](DataGlobal) { return GetFileVersionText(); });
}

void ShowErrorBox(const Exception& error) {
    const bool isWarning = error.ClassName() == u"EZelvarWarning";
    const ErrorText text = SplitErrorText(error.Message());
    // A warning whose text merely adds a "DLLName=" line gets no details; an error with the same
    // text keeps them.
    const QString details = isWarning && text.detailsAddOnlyOrigin ? QString() : text.details;
    Synchronize([&] { ShowDetailsBox(text.plain, details, isWarning ? TApplication::Warning : TApplication::Error); });
}
