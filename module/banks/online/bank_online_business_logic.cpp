#include "module/banks/online/bank_online_business_logic.h"

#include <QDir>
#include <QStandardPaths>

#include "framework/data/connection_helpers.h"
#include "framework/data/session_branch.h"
#include "framework/data/sql.h"
#include "framework/data/statement_text.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/versions.h"
#include "module/banks/online/frm_wait_window.h"
#include "module/common/payroll_session.h"
#include "platform/controls/dialogs.h"
#include "platform/controls/memo.h"
#include "platform/runtime/clock.h"
#include "platform/runtime/string_list.h"
#include "platform/services/text_file.h"

using Logic = BankOnlineBusinessLogic;

namespace {

const QString PendingErrType = u"errPending"_s;

QString ConnectionMessage(const QString& code) {
    static const std::map<QString, QString> messages = {{u"URLERR"_s, u"Sorgulanan Adres Bulunamadı"_s},
                                                        {u"WWWSERV"_s, u"Server Adı Hatalı"_s},
                                                        {u"CODELINE"_s, u"ASP kodunda hata mevcut"_s},
                                                        {u"NOPAGE"_s, u"Sayfa bulunamadı"_s},
                                                        {u"TCWTSWR"_s, u"Hata kodu alınamadı"_s}};
    const auto found = messages.find(UpperAscii(code));
    return found != messages.end() ? found->second : u"Banka ile Bağlantı Hatası. Hata Kodu : "_s + code;
}

QStringList RejectedValues(const XmlElement& answer, TSupportedBank bank) {
    QStringList lines = {u"Gönderilen bilgilerde bazı hatalar mevcut."_s,
                         u"Lütfen bildirilen hatalara göre kayıtlarınızı tekrar düzenleyiniz."_s};
    for (const XmlElement& err : answer.Descendants(u"err")) {
        const auto text = [&err](QStringView name) { return err.Find(name).Text(); };
        if (bank == sbHSBC)
            lines << u"Hata : '%1'"_s.arg(text(u"keyinfo"));
        else
            lines << u"Hata Kaynağı : '%1'"_s.arg(text(u"keyinfo"))
                  << u"'%1' değerine sahip '%2' bilgisi hatalı"_s.arg(text(u"value"), text(u"source"));
    }
    return lines;
}

TDateTime DateOfDigits(const QString& year, const QString& month, const QString& day) {
    return EncodeDate(year.size() == 4 ? year.toInt() : 0, month.toInt(), day.toInt());
}

// Uses a connection of its own, so the row remains even if a running transaction is rolled back.
void WriteLog(const QString& statement, const QString& document) {
    const std::unique_ptr<TADOConnection> connection = TXQuery(nullptr).CreateNewBlobConnection(false);
    const std::unique_ptr<TADOQuery> command = CreateADOQuery(connection.get());
    command->SQL().SetText(PrepareSQLText(false, Session().DataBaseType(), UpperCaseSQLOutsideQuotes(statement)));
    command->Parameters[0].DataType = ftBlob;
    command->Parameters[0].Value = QByteArray(reinterpret_cast<const char*>(document.utf16()), 2 * document.size());
    ExecADOQueryLogged(*command);
}

}  // namespace

// --- Packets ---

QString Logic::CreateErrNoneXML(TZelBankFunctions function) {
    const QString code = function == zbfTahsilatCekleri  ? u"TC"_s
                         : function == zbfMaasOdemeleri  ? u"MO"_s
                         : function == zbfOdemeDetaylari ? u"OD"_s
                                                         : QString();
    return uR"(<?xml version="1.0" standalone="yes" ?> <RESULT>   <errType>errNone</errType>   <sourceExp>)"_s + code +
           u"</sourceExp> </RESULT>"_s;
}

QString Logic::CreateErrorXML(const QString& message, const QStringList& lines) {
    const QString text = message.trimmed().isEmpty() ? lines.join(u"\r\n") + u"\r\n"_s : message;
    return uR"(<?xml version="1.0" encoding="windows-1254"?>  <ZELBANKPACKET>   <errType>errValue</errType>   <errMsg>)"_s +
           text.toHtmlEscaped() + u"</errMsg> </ZELBANKPACKET>"_s;
}

std::optional<XmlDocument> Logic::LoadAnswer(const QString& text) {
    if (text.contains(u"<!DOCTYPE", Qt::CaseInsensitive)) return std::nullopt;
    try {
        return XmlDocument::Parse(text);
    } catch (const EXmlError&) {
        return std::nullopt;
    }
}

bool Logic::IsGoodAnswer(const XmlDocument& answer) {
    return answer.Root().Descendants(u"errType").empty() || answer.Root().Find(u"errType").Text() == u"errNone";
}

XmlDocument Logic::WithMaskedPassword(const XmlDocument& packet) {
    XmlDocument copy = XmlDocument::Parse(packet.ToText());
    for (const XmlElement& password : copy.Root().Descendants(u"SIFRE")) password.SetText(u"********");
    return copy;
}

// --- Showing answers to the clerk ---

bool Logic::ParseResultXML(TCustomMemo& memo, const XmlDocument& answer, TSupportedBank bank) {
    const XmlElement root = answer.Root();
    const QString errType = root.Find(u"errType").Text(), sourceExp = root.Find(u"sourceExp").Text();
    const auto showAndCloseWaitWindow = [&memo](const QStringList& lines) {
        memo.SetText(lines.join(u"\r\n"));
        TFrmWaitWindow::CloseCurrent();
    };
    const auto showInBothWindows = [&memo](const QString& text, const QString& waitWindowText) {
        memo.SetText(text);
        TFrmWaitWindow::ShowOutcome(waitWindowText);
    };
    if (errType == u"errNone")
        showAndCloseWaitWindow(
            {bank == sbHSBC ? u"İşlem başarı ile tamamlandı."_s : sourceExp + u" işlemi başarı ile tamamlandı"_s});
    else if (errType == u"errSecurity")
        showInBothWindows(u"Güvenlik ile ilgili bir hata oluştu"_s,
                          u"Güvenlik ile ilgili bir hata oluştu.Lütfen tekrar deneyiniz."_s);
    else if (errType == u"errQuery")
        showAndCloseWaitWindow(
            {u"Sorgulama sonucunda kayıt dönmedi"_s, u"Lütfen sorgu kriterlerinizi tekrar gözden geçirin."_s});
    else if (errType == u"errLoad")
        showAndCloseWaitWindow({u"Yolladığınız xml dosyası yüklenemedi"_s});
    else if (errType == u"errResponse")
        showInBothWindows(u"Bankadan cevap alınamadı"_s, u"Bankadan cevap alınamadı.Lütfen tekrar deneyiniz."_s);
    else if (errType == u"errConn")
        showInBothWindows(ConnectionMessage(sourceExp),
                          u"Bankadan cevap ile ilgili bir hata oluştu.Lütfen tekrar deneyiniz."_s);
    else if (errType == u"errRecInsert")
        showAndCloseWaitWindow(RejectedValues(root, bank));
    else if (errType == u"errFormat")
        showInBothWindows({}, u"Banka XML formatıyla ilgili bir sorun var."_s);
    else if (errType == u"errValue")
        showInBothWindows(root.Find(u"errMsg").Text(), u"XML'deki  hata nedeniyle işlem sonlandırıldı!"_s);
    else
        memo.SetText({});
    return errType != u"errNone";
}

void Logic::DisplayXMLContent(TCustomMemo& view, const XmlDocument& document) {
    const XmlDocument shown = XmlDocument::Parse(GetXMLHeaderString() + document.Root().ToText());
    view.SetText(WithMaskedPassword(shown).ToText(XmlDocument::Indented));
}

QString Logic::GetXMLHeaderString() {
    // indexed by TZelvarCulture
    constexpr QStringView encodings[] = {u"windows-1254", u"windows-1252", u"UTF-8",       u"windows-1251",
                                         u"windows-1251", u"windows-1251", u"windows-1256"};
    return uR"(<?xml version="1.0" encoding="%1"?>)"_s.arg(encodings[Session().ZelvarCulture()]);
}

// --- Dates and numbers ---

QString Logic::sentDateFormat(const QString& date) {
    return date.trimmed().isEmpty() ? QString() : FormatDateTime(u"ddmmyyyy"_s, TextToDate(date.trimmed()));
}

QString Logic::getDateFormat(const QString& digits) {
    const QString text = digits.trimmed();
    return text.isEmpty() ? QString() : DateToText(DateOfDigits(text.mid(4, 4), text.mid(2, 2), text.left(2)));
}

QString Logic::FormOnlineBankStandartDateStr(const QString& date, TSupportedBank bank) {
    return bank > sbTekstilBank ? sentDateFormat(date) : date;
}

QString Logic::ZelvarTarihFormati(const QString& date, TSupportedBank bank, TBankXMLMasterDetail place) {
    const QString text = date.trimmed();
    if (text.isEmpty()) return {};
    if (bank <= sbAkBank) return date;
    if (bank != sbFinansBank || place != bnkxmlMas) return getDateFormat(text);
    return DateToText(DateOfDigits(text.left(4), text.mid(4, 2), text.mid(6, 2)));
}

QString Logic::GetDotDoubleFormat(const QString& number) {
    return number.trimmed().replace(ProcessFormat().decimalSeparator, u'.');
}

// --- Banks ---

QString Logic::FormOnlineBankBilgi(const QString& text, TSupportedBank bank) {
    return bank == sbZiraatBank ? GetKurumKodForBank() : text;
}

QString Logic::GetKurumKodForBank() {
    return ReadText(Sql(u"SELECT S_YEDEK1 FROM BNKONLINEPRM WHERE ISLETME_KODU = %1 AND S_YEDEK1 <> %2",
                        PayrollSession().Isletme_Kodu, QString()))
        .value_or(QString());
}

bool Logic::CanUseOnlineBank() { return IsApprovedVersionAtLeast(5, 0, 0); }

bool Logic::IsValidVerNoBank(TSupportedBank bank, QString& message) {
    constexpr int notInThisVersion = -4399;
    if (bank == sbFinansBank) message = GetIdText(notInThisVersion);
    return IsValidVerNoForNewBanks(bank + 1);
}

bool Logic::IsValidVerNoForNewBanks(int position) { return position != sbFinansBank + 1 || CanUseOnlineBank(); }

bool Logic::CheckVerValidityForNewBanks(const QString& bankCode) {
    const auto found = std::ranges::find(OnlineBankCodes, QStringView(bankCode));
    return found != std::end(OnlineBankCodes) && IsValidVerNoForNewBanks(int(found - OnlineBankCodes) + 1);
}

QString Logic::GetRelatedFuncSupportedBankIDs(TZelBankFunctions function) {
    QStringList codes;
    for (int bank = 0; bank < SupportedBankCount; ++bank)
        if (BankFunctionSupport(TSupportedBank(bank), function)) codes.append(OnlineBankCodes[bank].toString());
    return codes.join(u',');
}

bool Logic::OnlineProcessActive(const QString& bankCode) {
    return HasRow(Sql(u"SELECT ONLINEDESTEK FROM TCMBAnaSabit WHERE BANKAKODU = %1", bankCode));
}

// --- Files ---

void Logic::SaveFile(const QString& text, const QString& name, const QString& extension) {
    const QDir documents(QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation));
    try {
        WriteTextFile(documents.filePath(name + u'.' + extension), text);
    } catch (const EStreamError&) {
        TSaveDialog dialog;
        dialog.Title = extension + u" Dosyasını Kaydet"_s;
        dialog.Filter = u"Text file|*."_s + extension;
        dialog.DefaultExt = extension;
        if (dialog.Execute()) WriteTextFile(dialog.FileName, text);
    }
}

QString Logic::GetXMLAsStrFromFile(QString fileName) {
    if (fileName.trimmed().isEmpty()) {
        TOpenDialog dialog;
        dialog.Title = u"XML Dosyasını Aç"_s;
        dialog.Filter = u"Text file|*.xml"_s;
        dialog.DefaultExt = u"xml"_s;
        if (!dialog.Execute()) return {};
        fileName = dialog.FileName;
    }
    return ReadTextFile(fileName);
}

// --- The log ---

OnlineBankLogRow::OnlineBankLogRow(const XmlDocument& packet) {
    const TPG_VClass& session = PayrollSession();
    const SqlDate now{Now(), true};
    // The table has no key and stores times only to the minute. To find the row again, its state therefore contains the
    // exact time.
    const QString state = PendingErrType + FormatDateTime(u"hhnnsszzz"_s, now.date);
    WriteLog(
        Sql(u"INSERT INTO ONLINEBANKLOG(ISLETME_KODU, SUBE_KODU, SEND_XML,HATATIPKOD,KAYITYAPANKUL,KAYITTARIHI)\r\n"
            "VALUES(%1,%2,:SEND_XML,%3,%4,%5)",
            session.Isletme_Kodu, SessionBranch::Read().Code, state, session.Zelvar_User_Name(), now),
        Logic::WithMaskedPassword(packet).ToText());
    condition_ =
        Sql(u"HATATIPKOD = %1 AND KAYITYAPANKUL = %2 AND KAYITTARIHI = %3", state, session.Zelvar_User_Name(), now);
}

void OnlineBankLogRow::SaveXMLLog(const QString& answer, const QString& errType) const {
    constexpr int longestType = 20;
    WriteLog(Sql(u"UPDATE ONLINEBANKLOG SET RESPONSE_XML = :RESPONSE_XML, HATATIPKOD = %1 WHERE %2",
                 errType.left(longestType), Raw(condition_)),
             answer);
}

// Only two weeks count, since the same salary is due again next month. Single payments are compared, since a run that
// was created again may have another date or other employees. The orders of all companies are read, since another one
// of the group may have sent the payment.
OnlineBankLogRow::Sent OnlineBankLogRow::CountSentLately(const XmlDocument& packet, const QStringList& unpaidTypes) {
    constexpr int days = 14;
    using Payee = std::pair<QString, QString>;  // employee number and account
    using Payments = QSet<std::pair<Payee, QString>>;
    const auto paymentsOf = [](const XmlDocument& document) {
        Payments payments;
        for (const XmlElement& payment : document.Root().Descendants(u"MAAS"))
            payments.insert({{payment.Child(u"FIRMREF").Text(), payment.Child(u"HEDEFHESAP").Text()},
                             payment.Child(u"TUTAR").Text().replace(u',', u'.')});
        return payments;
    };
    Payments sent;
    for (const TXQuery& row :
         Rows(Sql(u"SELECT SEND_XML FROM ONLINEBANKLOG WHERE KAYITTARIHI >= %1 AND HATATIPKOD NOT IN (%2)",
                  SqlDate(Today() - days), unpaidTypes))) {
        const QByteArray bytes = row.Field(0)->Value().ToBytes();
        if (const auto document = Logic::LoadAnswer(
                QString::fromUtf16(reinterpret_cast<const char16_t*>(bytes.constData()), bytes.size() / 2)))
            sent.unite(paymentsOf(*document));
    }
    QSet<Payee> payees;
    for (const auto& [payee, amount] : sent) payees.insert(payee);
    Sent found;
    for (const auto& payment : paymentsOf(packet)) {
        if (sent.contains(payment))
            ++found.sameAmountCount;
        else if (payees.contains(payment.first))
            ++found.otherAmountCount;
    }
    return found;
}

// --- Parameters ---

void TBankOnlineParamRW::PrepareParams() {
    SrcName = u"BNKONLINEPRM"_s;
    MasterFields = {u"ISLETME_KODU"_s, u"ANAHTAR"_s};
    ValueField = u"DEGER"_s;
    Initialize();
}

void TBankOnlineParamRW::Initialize() {
    XQ.TableName = SrcName;
    XQ.MasterFields()->Clear();
    XQ.MasterFields()->Append(MasterFields);
    XQ.AfterOpenOpr = aoFirst;
    XQ.SQL()->SetText(u"Select * from "_s + SrcName);
    XQ.Open();
}

QString TBankOnlineParamRW::ReadParam(const std::vector<Variant>& key) {
    return XQ.FindKey(key) ? XQ.FieldByName(ValueField)->AsString() : QString();
}

void TBankOnlineParamRW::WriteParam(const std::vector<Variant>& key, const QString& value) {
    if (XQ.FindKey(key)) {
        XQ.Edit();
    } else {
        XQ.Insert();
        for (size_t i = 0; i < key.size(); ++i) XQ.FieldByName(MasterFields[qsizetype(i)])->SetValue(key[i]);
    }
    XQ.FieldByName(ValueField)->SetAsString(value);
    XQ.Post();
}

QString TBankOnlineParamRW::IfEmpty(const QString& value, const QString& replacement) {
    return value.trimmed().isEmpty() ? replacement : value;
}

void TBankOnlineParamRW::SeperateSizes(const QString& text, QString& X, QString& Y) {
    if (!text.contains(u'x')) return;
    X = text.section(u'x', 0, 0);
    Y = text.section(u'x', 1);
}
