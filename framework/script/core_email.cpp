/*
 * Gives scripts a mail object that sends single mails and can keep a bulk session open between
 * them. A script opens the bulk session, sends its mails and closes it, which shows the results;
 * the destructor closes it if the script didn't. The work runs in the program session that the
 * object was created with.
 */
#include "framework/script/core_email.h"

#include "framework/foundation/messages.h"
#include "framework/foundation/type_library.h"
#include "framework/messaging/eposta.h"
#include "framework/script/zel_root_object.h"
#include "platform/components/guarded.h"
#include "platform/script/script_limits.h"

namespace {

constexpr QStringView EMailId = u"{09930EC3-B2C7-4593-9EE4-0D037DE8F89D}";
const TypeLibraryEntry entry(ComponentLibraryId, EMailId);

}  // namespace

ZelvarCoreEMail::ZelvarCoreEMail(std::shared_ptr<IStackGlobal> BSG) : CoreObject(std::move(BSG), EMailId) {}

ZelvarCoreEMail::~ZelvarCoreEMail() {
    Guarded([this] { TopluEpostaIcinOturumKapat(); });
}

void ZelvarCoreEMail::TopluEpostaIcinOturumAc() {
    if (!std::exchange(FSessionOpened, true)) RunInStackGlobal(*StackGlobal(), LoadMervostDLL);
}

void ZelvarCoreEMail::TopluEpostaIcinOturumKapat() {
    // The flag is cleared before the work, so a second close, the destructor's included, does
    // nothing, even after an error in the first.
    if (!std::exchange(FSessionOpened, false)) return;
    const ScriptWatch::Waiting whileResultsAreRead;
    RunInStackGlobal(*StackGlobal(), ShowMervostResultsAndUnload);
}

bool ZelvarCoreEMail::EPostaGonder(const QString& to, const QString& cc, const QString& subject, const QString& body,
                                   const QString& attachments) {
    CheckScriptLimits();  // a slow server takes minutes for each mail
    // Stays in force for the try block and its handler, so the warning too is raised in the
    // object's session.
    const StackGlobalBlock block(*StackGlobal());
    try {
        return SendEPostaMail(to, cc, subject, attachments, body, /*WriteToLog*/ true, /*HtmlSupport*/ true);
    } catch (const Exception& error) {
        RaiseWarning(u"Zelvar Eposta\r\n"_s + error.Message());
    }
}

const AutomationMembers& ZelvarCoreEMail::Members() const {
    using Self = ZelvarCoreEMail;
    static const AutomationMembers members =
        MembersOf<Self>(u"ICoreEMail"_s)
            .Method(u"TopluEpostaIcinOturumAc"_s, &Self::TopluEpostaIcinOturumAc)
            .Method(u"TopluEpostaIcinOturumKapat"_s, &Self::TopluEpostaIcinOturumKapat)
            .Method(u"EPostaGonder"_s, &Self::EPostaGonder);
    return members;
}
