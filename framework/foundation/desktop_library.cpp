#include "framework/foundation/desktop_library.h"

#include "framework/foundation/library_slots.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/versions.h"
#include "platform/components/messages.h"
#include "platform/controls/application.h"

namespace {

int ShowZelMesaj(QString /*helpFile*/, QString text, int messageType, DataGlobal) {
    TApplication::TMessageKind kind = TApplication::Information;
    if (messageType == QuestionMessage) kind = TApplication::Question;
    if (messageType == ConfirmationMessage) kind = TApplication::Warning;
    if (messageType == ErrorMessage) kind = TApplication::Error;
    const bool isQuestion = messageType == QuestionMessage || messageType == ConfirmationMessage;
    TModalResult answer = mrNone;
    Synchronize([&] {
        answer = Application().MessageBox(text, {}, kind, isQuestion ? TApplication::YesNo : TApplication::Ok);
    });
    return answer;
}

}  // namespace

DesktopLibrary::DesktopLibrary() : OfferedLibrary(u"PlumoDLL.DLL"_s) {
    Export<int(QString, QString, int, DataGlobal)>("ShowZelMesaj", ShowZelMesaj);
    Export<void(DataGlobal, TObject*, TObject*, const Exception*)>(
        "ShowZelvarException", [](DataGlobal, TObject*, TObject*, const Exception* error) {
            Synchronize([&] { Application().ShowException(*error); });
        });
    Export<QString(DataGlobal)>("ZelMainAppVersion", [](DataGlobal) { return GetFileVersionText(); });
}
