#include "framework/foundation/messages.h"

#include "framework/foundation/basis_class.h"
#include "framework/foundation/host_library.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/thread_session.h"
#include "platform/components/messages.h"
#include "platform/controls/application.h"

namespace {

constexpr int RunningModule = -1;
constexpr int CommonTextModule = 255;
constexpr int LongestText = 256;

int TextModule(int moduleNo) {
    // Module 48 has no texts of its own and uses those of module 1.
    const int module = moduleNo == RunningModule ? Session().Zelvar_Modul() : moduleNo;
    return module == 48 ? 1 : module;
}

}  // namespace

void RaiseWarning(const QString& text) { throw EZelvarWarning(text); }

QString GetTextById(int textNo, int moduleNo) {
    const int module = textNo < 0 ? CommonTextModule : TextModule(moduleNo);
    const int number = std::abs(textNo);
    QString text;
    if (IsBridgeActive())
        text = ThreadBridgeGlobal->Get_Text(number, module);
    else
        GetMessageFromDll(module, ThreadSession ? ThreadSession->Zelvar_Dil() : 0, number, text);
    return text.size() > LongestText ? text.left(LongestText) : text;
}

int ShowMessageBox(const QString& text, int messageType, const QString& helpFile) {
    return CallShowZelMesaj(messageType == OwnHelpMessage ? helpFile : Application().HelpFile, text, messageType);
}

qint64 NotifyHostWaitState(bool busy) {
    constexpr int waitStateMessage = 3022;
    return SendTo(Session().MainFormHandle(), waitStateMessage, busy ? 0 : 1);
}
