#include "framework/messaging/sms_kopru.h"

#include <QRegularExpression>
#include <QScopeGuard>

#include "framework/data/conn_transactions.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/debug_output.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/scramblers.h"
#include "framework/foundation/secrets.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/sql_text.h"
#include "framework/foundation/text_routines.h"
#include "framework/foundation/thread_session.h"
#include "framework/data/record_writer.h"
#include "framework/messaging/service_dates.h"
#include "framework/messaging/sms_sending_form.h"
#include "framework/services/program_parameters.h"
#include "platform/runtime/clock.h"
#include "platform/runtime/code_page.h"

namespace {

constexpr int MaxNameLength = 50;
constexpr int MaxNumberLength = 20;
constexpr int WrittenState = 0;
constexpr int AcceptedState = 1;
constexpr int KnownDeliveryStates[] = {-10, -1, 0, 1};

// Removes the Turkish prefix from a number, however it was typed. A number that is too long for another reason keeps
// its digits, so that the service refuses it: the last ten alone would be a stranger's number.
QString ToNationalNumber(QString text) {
    static const QRegularExpression notDigit(u"[^0-9]"_s);
    static const QRegularExpression prefixed(u"^0*(?:90)?0?([0-9]{10})$"_s);
    text.remove(notDigit);
    const QRegularExpressionMatch number = prefixed.match(text);
    return number.hasMatch() ? number.captured(1) : text.left(MaxNumberLength);
}

QString ToSingleByteName(const QString& text) { return Decode(Encode(text)).left(MaxNameLength); }

void StoreDeliveryState(const TSMSReportData& record) {
    // All refused messages have the queue number 0, so their rows can't be found by it.
    if (record.QueueId == 0 || std::ranges::count(KnownDeliveryStates, record.Status) == 0) return;
    const QString date = record.DeliveryDate.isEmpty() ? GetNullSQL() : QuotedSQLStr(record.DeliveryDate);
    TXQuery(nullptr).Execute(
        Sql(u"UPDATE SMSTRA SET DURUM = %1, ILETILMETARIHI = %2 WHERE INCKEYNO IN (SELECT TRAINCKEYNO FROM SMSLOG "
            "WHERE QUEUEID = %3)",
            record.Status, Raw(date), record.QueueId));
}

}  // namespace

SMSKopru::SMSKopru(int ZelMdlNo, int ZelPrgNo, const QString& Referans) {
    ReferansEkle(u"MODULNO"_s, QString::number(ZelMdlNo));
    ReferansEkle(u"PROGNO"_s, QString::number(ZelPrgNo));
    ReferansEkle(u"REFKOD"_s, Referans);
}

void SMSKopru::ReferansEkle(const QString& ReferansAnahtar, const QString& ReferansDeger) {
    FReferansYapi += u"<%1>%2</%1>"_s.arg(ReferansAnahtar, ReferansDeger);
}

// --- The message session ---

void SMSKopru::yeniMesajOturumu(TDateTime SDate) {
    ZelPrgParams account(piSMS);
    yeniMesajOturumu(std::max(SDate, Today()), account.GetParam(u"SMSUSERNAME"_s),
                     UnscrambleText(account.GetParam(u"PASSWORD"_s)), account.GetParam(u"DEFAULTORIGINATOR"_s),
                     account.GetParam(u"MSISDN"_s));
}

void SMSKopru::yeniMesajOturumu(TDateTime SDate, const QString& SmsUserName, const QString& Password,
                                const QString& Originator, const QString& msisdn) {
    FSMS3Bridge = std::make_unique<SMS3Bridge>();
    FSMS3Bridge->BridgeMSISDN = msisdn;
    FBucket = {};
    FSendDate = SDate == Today() ? std::nullopt : std::optional(SDate);
    MesajOturumuAyarla(NewGuidText(), SmsUserName, Password, Originator);
}

void SMSKopru::MesajOturumuAyarla(const QString& ZelSessionId, const QString& SmsUserName, const QString& Password,
                                  const QString& Originator) {
    HideInTraces(Password);
    FSessionID = ZelSessionId;
    FSmsUserName = SmsUserName;
    FSmsPassword = Password;
    FOriginator = Originator;
}

SMS3Bridge& SMSKopru::Client() const {
    if (!FSMS3Bridge)
        throw Exception(u"SMS işlemi yapılamadı: SMS servisine giriş yapılmamış. Sistem yöneticinize başvurunuz."_s);
    return *FSMS3Bridge;
}

// An error is only logged: the work is done already, and the service ends the session by itself.
void SMSKopru::LogOut() {
    try {
        Client().CloseConnection();
    } catch (const Exception& error) {
        WriteDebugInfo(u"SMS"_s, error.Message());
    }
}

template <class Ask>
auto SMSKopru::WhileLoggedIn(Ask ask) {
    Client().OpenConnection(FSmsUserName, FSmsPassword);
    const QScopeGuard logOut([this] { LogOut(); });
    return ask();
}

// --- Sending ---

void SMSKopru::MesajEkle(const QString& Content, const QString& Dest, int OrderNo, const QString& Kod,
                         const QString& Ilgili, QChar pUserType) {
    if (Content.isEmpty() || Dest.isEmpty()) return;
    FBucket.Items.push_back({.Order = OrderNo,
                             .CustomerCode = ToSingleByteName(Kod),
                             .Receiver = ToSingleByteName(Ilgili),
                             .Content = Content,
                             .CountryCode = u"0090"_s,
                             .PhoneNumber = ToNationalNumber(Dest),
                             .UserType = pUserType});
}

void SMSKopru::MesajlariGonder(bool InTransaction, bool VTKaydet, bool ShowFrm) {
    if (FBucket.Items.empty()) return;
    const auto window = ShowFrm ? TfrmSMSSending::Open(int(FBucket.Items.size())) : nullptr;
    Client().OnMessageSending = [form = window.get()](int underWay, int all) {
        if (form) form->SendMessage(underWay, all);
    };
    Client().OnSMSResponseReceived = [this, VTKaydet](const TSMSResponseData& answer) {
        if (VTKaydet) OnSMSResponseReceived(answer);
    };
    step_.clear();
    WhileLoggedIn([&] {
        if (VTKaydet) Record(InTransaction);
        SendToService();
    });
}

void SMSKopru::Record(bool InTransaction) {
    try {
        TXQuery keepsConnection(nullptr);
        keepsConnection.OpenForTestConnection();
        std::optional<ConnTransaction> own;
        if (!InTransaction) own.emplace(keepsConnection.DataBase());
        WriteMessageRows();
        if (own) own->Commit();
    } catch (const Exception& error) {
        RaiseWarning(u"Hata oluştu "_s + step_ + error.Message());
    }
}

void SMSKopru::WriteMessageRows() {
    const RecordWriter::Values::value_type branch{Session().TblWhrFN(), Session().TblWhrFNValue()};
    const Variant sendDate = FSendDate ? Variant::Date(*FSendDate) : Variant::Null();
    RecordWriter sendings(u"SMSMAS"_s, u"SMSMAS_SEQ"_s);
    step_ = u"SMSMas before post işlemi"_s;
    const int sending = sendings.Insert({{u"ZELSESSIONID"_s, FSessionID},
                                         {u"DURUM"_s, WrittenState},
                                         {u"GONDERILECEKTARIH"_s, sendDate},
                                         {u"SONTARIH"_s, sendDate},
                                         {u"GONDEREN"_s, FOriginator},
                                         {u"PACKAGEUSERNAME"_s, FSmsUserName},
                                         {u"REFERANS"_s, FReferansYapi},
                                         {u"GONDERILDIGITARIH"_s, Variant::Date(Now())},
                                         {u"YEDEK9"_s, Client().SessionID()},
                                         branch});
    step_ = u"SMSMas after post işlemi"_s;

    RecordWriter messages(u"SMSTRA"_s, u"SMSMAS_SEQ"_s);  // both tables take their keys from this sequence
    for (TSMSBucketElement& message : FBucket.Items) {
        step_ = u"SMSTra before post işlemi"_s;
        message.IncKeyNo =
            messages.Insert({{u"MASINCKEYNO"_s, sending},
                             {u"MESAJ"_s, message.Content},
                             {u"KOD"_s, message.CustomerCode},
                             {u"ISIM"_s, message.Receiver},
                             {u"TELNO"_s, QString(message.CountryCode + message.PhoneNumber)},
                             {u"DURUM"_s, WrittenState},
                             {u"SIRANO"_s, message.Order},
                             {u"C_YEDEK1"_s, message.UserType.isNull() ? QString() : QString(message.UserType)},
                             branch});
        step_ = u"SMSTra after post işlemi"_s;
    }
}

void SMSKopru::SendToService() {
    // Removes the messages that the service has answered, so that the next call sends none of them again.
    const QScopeGuard dropAnswered([this, before = std::ssize(Answers())] {
        FBucket.Items.erase(FBucket.Items.begin(), FBucket.Items.begin() + (std::ssize(Answers()) - before));
    });
    try {
        Client().WriteMessage(FBucket, FOriginator, FSendDate ? FormatIsoDateTime(*FSendDate) : QString());
    } catch (const Exception& error) {
        RaiseWarning(u"Mesajlar Yuzo Servise'e iletilemedi. "_s + step_ + error.Message());
    }
}

void SMSKopru::OnSMSResponseReceived(const TSMSResponseData& answer) {
    RecordWriter log(u"SMSLOG"_s, u"SMSLOG_SEQ"_s);
    step_ = u"SMSLOG before post işlemi"_s;
    log.Insert({{u"TRAINCKEYNO"_s, answer.TraInckeyNo},
                {u"ERRORCODE"_s, answer.ErrorCode},
                {u"RESPMESSAGE"_s, answer.ResponseMsg},
                {u"QUEUEID"_s, answer.QueueId},
                {u"CONTACTCOUNT"_s, answer.ContactCount},
                {u"MESSAGECOUNT"_s, answer.MessageCount},
                {u"BLACKLISTCOUNT"_s, answer.BlacklistCount},
                {u"ZOMBIECOUNT"_s, answer.ZombieCount},
                {u"RESPONSE"_s, answer.ResponseText}});
    step_ = u"SMSLOG after post işlemi"_s;
    if (answer.IsAccepted())
        TXQuery(nullptr).Execute(
            Sql(u"UPDATE SMSTRA SET DURUM = %1 WHERE INCKEYNO=%2", AcceptedState, answer.TraInckeyNo));
}

// --- Queries to the service ---

int SMSKopru::KontorSayisiAl() {
    try {
        return WhileLoggedIn([this] { return Client().GetCredit(FOriginator); });
    } catch (const Exception& error) {
        throw BuildServiceError(u"Kredi bilgileri sorgulama sırasında hata oluştu."_s, error);
    }
}

void SMSKopru::MesajDurumSorgulaEx(TDateTime SDate, TDateTime EDate) {
    const int all = CountMessages(SDate, EDate);
    const std::optional<TSMSReportDataList> records = WhileLoggedIn(
        [&] { return Client().GetDravix(FOriginator, {}, {}, FormatServiceDate(SDate), FormatServiceDate(EDate)); });
    if (!records) return;
    for (int updated = 0; const TSMSReportData& record : *records) {
        OnUpdatingMessage(++updated, all);
        StoreDeliveryState(record);
    }
}

int SMSKopru::CountMessages(TDateTime from, TDateTime to) const {
    TXQuery count(nullptr);
    count.RecSQL(
        Sql(u"SELECT COUNT(*) MCOUNT FROM SMSMAS INNER JOIN SMSTRA ON (SMSMAS.INCKEYNO = SMSTRA.MASINCKEYNO) WHERE "
            "SMSMAS.GONDERILDIGITARIH <= %1 AND SMSMAS.GONDERILDIGITARIH >= %2 AND SMSMAS.YEDEK9 IS NOT NULL AND "
            "SMSMAS.PACKAGEUSERNAME=%3",
            SqlDate(to, true), SqlDate(from, true), FSmsUserName));
    return int(count.FieldByName(u"MCOUNT")->AsInteger());
}
