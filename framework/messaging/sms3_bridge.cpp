#include "framework/messaging/sms3_bridge.h"

#include "framework/foundation/basis_class.h"
#include "framework/foundation/installation_settings.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/thread_session.h"
#include "framework/foundation/versions.h"
#include "framework/messaging/service_dates.h"

namespace {

bool UsesTestService() {
    const QString customer = InstallationSetting(u"SmsTestMusterisi");
    return ThreadSession && !customer.isEmpty() && ThreadSession->CustomerId() == customer &&
           SameName(qEnvironmentVariable("USERDOMAIN"), InstallationSetting(u"SmsTestEtkiAlani"));
}

SoapClient CreatePostboxServiceClient() {
    const QString host = InstallationSetting(UsesTestService() ? u"SmsTestSunucusu" : u"SmsSunucusu");
    return {.Address = host.isEmpty() ? QString() : u"https://%1/earchive/PostboxService.asmx"_s.arg(host),
            .Namespace = InstallationSetting(u"SmsAdAlani")};
}

QString ProgramVersionText() {
    const FileVersion version = GetFileVersionParts();
    return FormatVersionText(version[0], version[1], version[2], 0);
}

}  // namespace

SMS3Bridge::SMS3Bridge() : FService(CreatePostboxServiceClient()) {}

SoapElement SMS3Bridge::Call(const QString& operation, std::vector<SoapElement> parameters) const {
    if (FService.Address.isEmpty() || FService.Namespace.isEmpty())
        RaiseWarning(u"SMS servisi kullanılamıyor: adresi tanımlı değil. Sistem yöneticinize başvurunuz."_s);
    return FService.Call({operation, {}, std::move(parameters)});
}

// These operations have the same first parameters, and each answers with one element that is named after it.
SoapElement SMS3Bridge::CallForAccount(const QString& operation, const QString& originator,
                                       const std::vector<SoapElement>& parameters) const {
    std::vector<SoapElement> all = {
        {u"sessionID"_s, FSessionID}, {u"originator"_s, originator}, {u"msisdn"_s, BridgeMSISDN}};
    all.insert(all.end(), parameters.begin(), parameters.end());
    return Call(operation, std::move(all)).Child(operation + u"Result"_s);
}

void SMS3Bridge::OpenConnection(const QString& SmsUserName, const QString& SmsPassword) {
    FSessionID.clear();
    const SoapElement login{
        u"login"_s,
        {},
        {{u"userName"_s, SmsUserName}, {u"passWord"_s, SmsPassword}, {u"version"_s, ProgramVersionText()}}};
    const SoapElement answer = Call(u"Login"_s, {login});
    if (!answer.Child(u"LoginResult").ToBool())
        RaiseWarning(
            u"SMS servisi kullanıcı adını ya da şifreyi kabul etmedi; işlem yapılmadı. İkisini de kontrol ediniz."_s);
    FSessionID = answer.Child(u"sessionID").Text;
}

bool SMS3Bridge::CloseConnection() {
    return Call(u"Logout"_s, {{u"sessionID"_s, FSessionID}}).Child(u"LogoutResult").ToBool();
}

void SMS3Bridge::WriteMessage(const TSMSBucket& SMSBucket, const QString& pOriginator, const QString& pSendDate) {
    const QString date = pSendDate.isEmpty()
                             ? QString()
                             : FormatServiceDateTime(ParseDateTimeByMask(u"yyyy-mm-ddThh:nn:ss"_s, pSendDate));
    const int count = int(SMSBucket.Items.size());
    try {
        for (int i = 0; i < count; ++i) {
            if (i % SMSBucket.PackageSize == 0) OnMessageSending(std::min(i + SMSBucket.PackageSize, count), count);
            Send(SMSBucket.Items[size_t(i)], pOriginator, date);
        }
    } catch (const Exception& error) {
        throw Exception(u"Mesajlar Yuzo Servis'e iletilemedi. "_s + error.Message());
    }
}

void SMS3Bridge::Send(const TSMSBucketElement& message, const QString& originator, const QString& date) {
    const SoapElement result =
        CallForAccount(u"sendSMS"_s, originator,
                       {{u"GSMNumber"_s, message.PhoneNumber}, {u"Message"_s, message.Content}, {u"date"_s, date}});
    TSMSResponseData& answer = SMSRespDataList.emplace_back(TSMSResponseDataFactory::GetSMSResponseData(result.Text));
    answer.TraInckeyNo = message.IncKeyNo;
    answer.PhoneNumber = message.PhoneNumber;
    OnSMSResponseReceived(answer);
}

int SMS3Bridge::GetCredit(const QString& pOriginator) const {
    try {
        return int(CallForAccount(u"getSMSCredit"_s, pOriginator, {}).ToInt());
    } catch (const Exception& error) {
        throw Exception(u"Kredi bilgileri sorgulama sırasında hata oluştu. "_s + error.Message());
    }
}

std::optional<TSMSReportDataList> SMS3Bridge::GetDravix(const QString& originator, const QString& receiver,
                                                        const QString& queueId, const QString& pstartDate,
                                                        const QString& pendDate) const {
    const SoapElement result = CallForAccount(
        u"getSMSResult"_s, originator,
        {{u"receiver"_s, receiver}, {u"queueId"_s, queueId}, {u"startDate"_s, pstartDate}, {u"endDate"_s, pendDate}});
    return TSMSResponseDataFactory::GetSMSReportDataList(result.Text);
}

Exception BuildServiceError(const QString& text, const Exception& cause) {
    QStringList lines = {text, cause.Message()};
    if (dynamic_cast<const ESOAPHTTPException*>(&cause))
        lines.insert(1, u"e-Yuzo Web Servisi ile bağlantı kurulamadı."_s);
    return Exception(lines.join(u"\r\n"_s));
}
