#include "framework/script/core_sms.h"

#include "framework/foundation/basis_class.h"
#include "framework/foundation/type_library.h"
#include "framework/messaging/sms_kopru.h"
#include "framework/script/zel_root_object.h"
#include "platform/script/script_limits.h"

namespace {

constexpr QStringView SMSId = u"{30914B6E-0F5A-4014-9578-1DB374461AE1}";
const TypeLibraryEntry entry(ComponentLibraryId, SMSId);

QString FailureText(const QString& cause) { return u"Mesaj gönderimi başarısız.\r\n"_s + cause; }

QString DescribeRefusals(std::span<const TSMSResponseData> answers) {
    QStringList lines;
    for (const TSMSResponseData& answer : answers) {
        if (answer.IsAccepted()) continue;
        const QString cause = answer.ResponseText.isEmpty() ? u"SMS servisi yanıt vermedi."_s
                                                            : u"%1 (%2)"_s.arg(answer.ResponseMsg, answer.ErrorCode);
        lines.append(answer.PhoneNumber + u": "_s + cause.trimmed());
    }
    return lines.isEmpty() ? QString() : FailureText(lines.join(u"\r\n"_s));
}

}  // namespace

ZelvarCoreSMS::ZelvarCoreSMS(std::shared_ptr<IStackGlobal> BSG, const QString& Reference, TDateTime BeginDate,
                             bool InTransaction)
    : CoreObject(std::move(BSG), SMSId), fInTransaction(InTransaction) {
    const StackGlobalBlock block(*StackGlobal());
    FSMSBridge = std::make_unique<SMSKopru>(Session().Zelvar_Modul(), Session().Zelvar_Program(), Reference);
    FSMSBridge->yeniMesajOturumu(BeginDate);
}

ZelvarCoreSMS::~ZelvarCoreSMS() = default;

void ZelvarCoreSMS::MesajEkle(const QString& content, const QString& number, const QString& code,
                              const QString& related) {
    FSMSBridge->MesajEkle(content, number, FCounter++, code, related);
}

// The time limit is only checked before sending begins. Stopping later would leave some employees without their
// message.
void ZelvarCoreSMS::MesajlariYolla() {
    CheckScriptLimits();
    const StackGlobalBlock block(*StackGlobal());
    try {
        FSMSBridge->MesajlariGonder(fInTransaction, /*VTKaydet*/ true, /*ShowFrm*/ false);
    } catch (const Exception& error) {
        throw Exception(FailureText(error.Message()));
    }
    FCounter = 1;
}

QString ZelvarCoreSMS::MesajlariYollaHataMetni() {
    const size_t earlierAnswerCount = FSMSBridge->Answers().size();
    try {
        MesajlariYolla();
    } catch (const Exception& error) {
        return error.Message();
    }
    return DescribeRefusals(std::span(FSMSBridge->Answers()).subspan(earlierAnswerCount));
}

void ZelvarCoreSMS::TekMesajYolla(const QString& reference, const Variant& begin, const Variant& /*end*/,
                                  const QString& content, const QString& number, const QString& code,
                                  const QString& related) {
    ZelvarCoreSMS single(StackGlobal(), reference, ToScriptDate(begin), fInTransaction);
    single.MesajEkle(content, number, code, related);
    single.MesajlariYolla();
}

QString ZelvarCoreSMS::TekMesajYollaHataMetni(const QString& reference, const Variant& begin, const Variant& /*end*/,
                                              const QString& content, const QString& number, const QString& code,
                                              const QString& related) {
    try {
        ZelvarCoreSMS single(StackGlobal(), reference, ToScriptDate(begin), fInTransaction);
        single.MesajEkle(content, number, code, related);
        return single.MesajlariYollaHataMetni();
    } catch (const Exception& error) {
        return error.Message();
    }
}

const AutomationMembers& ZelvarCoreSMS::Members() const {
    using Self = ZelvarCoreSMS;
    static const AutomationMembers members = MembersOf<Self>(u"ICoreSMS"_s)
                                                 .Method(u"MesajEkle"_s, &Self::MesajEkle)
                                                 .Method(u"TekMesajYolla"_s, &Self::TekMesajYolla)
                                                 .Method(u"MesajlariYolla"_s, &Self::MesajlariYolla)
                                                 .Method(u"MesajlariYollaHataMetni"_s, &Self::MesajlariYollaHataMetni)
                                                 .Method(u"TekMesajYollaHataMetni"_s, &Self::TekMesajYollaHataMetni);
    return members;
}
