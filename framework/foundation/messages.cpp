#include "framework/foundation/messages.h"

#include "framework/foundation/basis_class.h"
#include "framework/foundation/message_texts.h"
#include "framework/foundation/thread_session.h"

namespace {

constexpr int RunningModule = -1;
constexpr int CommonTexts = 255;
constexpr int LongestText = 256;

int TextModule(int moduleNo) {
    // Module 48 has no texts of its own.
    const int module = moduleNo == RunningModule ? Session().Zelvar_Modul() : moduleNo;
    return module == 48 ? 1 : module;
}

}  // namespace

void RaiseWarning(const QString& text) { throw EZelvarWarning(text); }

QString GetTextById(int textNo, int moduleNo) {
    const int module = textNo < 0 ? CommonTexts : TextModule(moduleNo);
    const int number = std::abs(textNo);
    const QString text = IsBridgeActive() ? ThreadBridgeGlobal->Get_Text(number, module) : MessageText(module, number);
    return text.size() > LongestText ? text.left(LongestText) : text;
}
