/*
 * Carries one order through its whole life, from the clerk's login to the bank's answer.
 * RunBankProcess looks up the maker that the bank registered, creates the process, and calls
 * Connect, Process and DisConnect in that order. Process checks the function and hands over to the
 * bank's own Exchange, which sends through CallEngine or Send. The caller's BankOrder is shared by
 * reference, so what happens during sending is recorded in it, and it must outlive the process.
 * Log lines collect in memory and are saved by the destructor.
 */
#include "module/banks/online/zel_bank_process.h"

#include <QScopeGuard>

#include "framework/foundation/scramblers.h"
#include "framework/foundation/installation_settings.h"
#include "framework/foundation/messages.h"
#include "module/banks/online/frm_dis_login.h"
#include "module/banks/online/frm_wait_window.h"
#include "platform/libraries/outside_libraries.h"

using Logic = BankOnlineBusinessLogic;

std::chrono::milliseconds BankTimeLimit = std::chrono::seconds(180);

TZelBankProcess::Maker& TZelBankProcess::MakerOf(TSupportedBank bank) {
    // As a local static, the table exists from its first use, so banks can register while other
    // global objects are still being initialized. Its entries start as null, so RunBankProcess
    // needs a bank that has registered.
    static Maker makers[SupportedBankCount];
    return makers[bank];
}

TZelBankProcess::TZelBankProcess(BankOrder& order, BankLogin login)
    : order_(order), login_(std::move(login)), input_(XmlDocument::Parse(order.InputXML)) {
    Log(u"# BankProcess - ana nesne olusturuldu..."_s);
    const QString type = input_.Root().Find(u"PACKETTYPE").Text();
    // The position in PacketTypes becomes the enumeration value, so both must keep the same order:
    // the third text gives value 2. An unknown type leaves function_ at zbfMaasOdemeleri.
    if (const auto found = std::ranges::find(PacketTypes, QStringView(type)); found != std::end(PacketTypes))
        function_ = TZelBankFunctions(found - PacketTypes);
    if (!order.LogProcess) return;
    FLog << u"# BankProcess - XML dosyasi iceri alindi..."_s << u"# BankProcess - XML iceri alinan XML dosyasi:"_s
         << Logic::Masked(input_).ToText() << u"# BankProcess - islem tipi secildi: "_s + type;
}

TZelBankProcess::~TZelBankProcess() {
    if (!order_.LogProcess) return;
    FLog << u"# BankProcess - ana nesne yokediliyor..."_s << u"# BankProcess - baglanti sonlandiriliyor..."_s
         << u"# BankProcess - ana nesne yokedildi..."_s;
    // An exception that escaped from a destructor would end the program, so a failure to save the
    // log stops here.
    try {
        Logic::SaveFile(FLog.join(u"\r\n") + u"\r\n"_s, u"onlinebankacilik_log"_s, u"txt"_s);
    } catch (const Exception&) {
        // The bank's answer matters more than the trace.
    }
}

void TZelBankProcess::Log(const QString& line) {
    if (order_.LogProcess) FLog.append(line);
}

std::shared_ptr<BankEngine> TZelBankProcess::CreateEngine(QStringView name) {
    // The part before the first dot names the library, so "X.Y" loads X.dll, while the export gets
    // the full name. A missing library, export or engine leads to the same warning.
    const LibraryHandle library = LoadOutsideLibrary(name.toString().section(u'.', 0, 0) + u".dll"_s);
    const auto create = library ? FindExport<CreateBankEngineFunction>(library, BankEngineExport) : nullptr;
    std::shared_ptr<BankEngine> engine = create ? create(name.toString()) : nullptr;
    if (!engine)
        RaiseWarning(
            u"Bankaya hiçbir şey gönderilmedi: bankanın aktarım programı kurulu değil. Sistem yöneticinize "
            "başvurunuz."_s);
    return engine;
}

void TZelBankProcess::Connect() {
    if (EngineNames[BankId()] != WebService) {
        Log(u"# BankProcess - baglaniliyor..."_s);
        EngineAdr = CreateEngine(EngineNames[BankId()]);
    }
    if (BankId() == sbDisBank) {
        EngineAdr->Set(u"UserName"_s, login_.KulId);
        EngineAdr->Set(u"Password"_s, login_.Pwd);
        // The component's copies of the packets hold the password.
        const QString copies = InstallationSetting(u"DisbankIzKlasoru");
        EngineAdr->Set(u"isLogOpen"_s, !copies.isEmpty());
        EngineAdr->Set(u"CopyPath"_s, copies);
    }
    Log(u"# BankProcess - baglandi..."_s);
}

void TZelBankProcess::DisConnect() {
    EngineAdr.reset();
    Log(u"# BankProcess - baglanti sonlandirildi..."_s);
}

// Checks the function before the wait window opens, so an unsupported one sends nothing. On
// success, this method leaves the window open.
QString TZelBankProcess::Process() {
    if (!BankFunctionSupport(BankId(), function_)) {
        Log(u"# BankProcess - fonsksiyon banka tarafindan desteklenmiyor"_s);
        RaiseWarning(u"Bu fonksiyon otomasyon yapılan banka tarafından desteklenmiyor"_s);
    }
    TFrmWaitWindow::ShowNew();
    try {
        return Exchange();
    } catch (...) {
        TFrmWaitWindow::CloseCurrent();  // it would go on saying that the work goes on
        throw;
    }
}

QString TZelBankProcess::CallEngine(const QString& operation, const std::vector<Variant>& arguments) {
    if (order_.OnSending) order_.OnSending();
    return EngineAdr->Call(operation, arguments);
}

QString TZelBankProcess::NeededSetting(const QString& name) {
    const QString value = InstallationSetting(name);
    if (value.isEmpty())
        RaiseWarning(
            u"Bankaya hiçbir şey gönderilmedi: %1 kurulum ayarı girilmemiş. Sistem yöneticinize başvurunuz."_s.arg(
                name));
    return value;
}

QString TZelBankProcess::NeededPassword(const QString& name) { return UnscrambleText(NeededSetting(name)); }

// The setting holds only the host, since the scheme and path are added here. The time limit is
// copied, so a later change of BankTimeLimit affects only clients made afterwards.
SoapClient TZelBankProcess::Service(const QString& name, const QString& path) const {
    return {.Address = u"https://"_s + NeededSetting(name + u"Sunucusu"_s) + path,
            .Namespace = NeededSetting(name + u"AdAlani"_s),
            .AsciiOnly = true,
            .UserName = login_.KulId,
            .Password = login_.Pwd,
            .TimeLimit = BankTimeLimit};
}

SoapElement TZelBankProcess::Send(const SoapClient& service, const SoapElement& request) {
    // This stands outside the try block, so an exception from OnSending stops the order without
    // marking it.
    if (order_.OnSending) order_.OnSending();
    try {
        return service.Call(request);
    } catch (const ESOAPNotSent&) {
        order_.IsTurnedBack = true;
        throw;
    }
}

void TZelBankProcess::Fail(const QString& message) {
    TFrmWaitWindow::CloseCurrent();
    ShowMessageBox(message, InformationMessage);
    Abort();
}

QString TZelBankProcess::WithoutAnswer(const QString& message) {
    // The error packet looks like an answer from the bank, so the caller needs this flag to tell
    // them apart.
    order_.IsAnswerMissing = true;
    return Logic::CreateErrorXML(message);
}

QString TZelBankProcess::Readable(const QString& answer, const QString& otherwise) {
    // LoadAnswer serves only as a test. The bank's text is returned as it came, not written anew
    // from the parsed document.
    return Logic::LoadAnswer(answer) ? answer : WithoutAnswer(otherwise);
}

QString TZelBankProcess::ConvertAnswer(const QString& answer,
                                       const std::function<QString(const XmlElement&)>& convert) {
    const std::optional<XmlDocument> document = Logic::LoadAnswer(answer);
    // Converted, it would say that the bank has nothing to report.
    if (!document) throw Exception(BankSentEmptyText);
    return Logic::IsGoodAnswer(*document) ? convert(document->Root()) : answer;
}

QString RunBankProcess(BankOrder& order) {
    const BankLogin login = order.BankId == sbTEB ? BankLogin() : TfrmDisLogin::Ask(order.BankId);
    const std::unique_ptr<TZelBankProcess> process = TZelBankProcess::MakerOf(order.BankId)(order, login);
    process->Connect();
    // The guard is declared after the process and so runs before its destructor, which lets the
    // disconnection still reach the log. If Connect fails, there is no guard yet, and the
    // destructor releases the engine.
    const auto disconnects = qScopeGuard([&] { process->DisConnect(); });
    return process->Process();
}
