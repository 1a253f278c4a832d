#pragma once

#include <chrono>
#include <functional>

#include "module/banks/online/bank_engine.h"
#include "module/banks/online/bank_online_business_logic.h"
#include "platform/web/soap_client.h"

// What the clerk typed for one run. Never logged or shown.
struct BankLogin {
    QString KulId, Pwd;
    QString MusteriNo, YeniSifre;  // HSBC alone asks for these
};

// One packet for one bank, and how far it got.
struct BankOrder {
    TSupportedBank BankId = sbTEB;
    QString InputXML;
    bool LogProcess = false;
    // Called just before the packet leaves; what it raises keeps it here. From then on the bank may have it.
    std::function<void()> OnSending;
    bool IsAnswerMissing = false;    // the packet that came back is our own, in the place of the bank's
    bool HasNotReachedBank = false;  // it was on its way, and has certainly not reached the bank's service
};

// How long a bank's service may take.
extern std::chrono::milliseconds BankTimeLimit;

// Takes a packet to one bank in that bank's words, and brings its answer back as an answer packet.
class TZelBankProcess {
public:
    TZelBankProcess(BankOrder& order, BankLogin login);
    virtual ~TZelBankProcess();

    // Each bank's source enters its process: `const bool entered = TZelBankProcess::Enter<TMyProcess>(sbMyBank);`
    using Maker = std::unique_ptr<TZelBankProcess> (*)(BankOrder&, BankLogin);
    template <class Process>
    static bool Register(TSupportedBank bank) {
        MakerOf(bank) = [](BankOrder& order, BankLogin login) -> std::unique_ptr<TZelBankProcess> {
            return std::make_unique<Process>(order, std::move(login));
        };
        return true;
    }
    static Maker& MakerOf(TSupportedBank bank);

    void Connect();
    QString Process();
    void DisConnect();

protected:
    // The bank offers the function, and the wait window is shown.
    virtual QString Exchange() = 0;

    TSupportedBank BankId() const { return order_.BankId; }
    const QString& InputXML() const { return order_.InputXML; }
    const XmlDocument& Input() const { return input_; }
    TZelBankFunctions ZelFunctionId() const { return function_; }
    const BankLogin& Login() const { return login_; }
    void Log(const QString& line);

    // Through the bank's component.
    static std::shared_ptr<BankEngine> CreateEngine(QStringView name);
    QString CallEngine(const QString& operation, const std::vector<Variant>& arguments);
    std::shared_ptr<BankEngine> EngineAdr;

    // Through its web service. The settings NAMESunucusu and NAMEAdAlani have host and namespace; a missing one is a
    // warning that names it. The client logs in as the clerk did.
    SoapClient Service(const QString& name, const QString& path) const;
    static QString NeededSetting(const QString& name);
    static QString NeededPassword(const QString& name);
    SoapElement Send(const SoapClient& service, const SoapElement& request);
    // Tells that the call failed, and ends the run.
    [[noreturn]] static void Fail(const QString& message);

    // The bank's text as it came where it is a document, and otherwise an error packet with that message.
    QString AnswerOrErrorPacket(const QString& answer, const QString& errorMessage);
    QString ReportMissingAnswer(const QString& message);
    // A good answer goes through the conversion; any other comes back as it is.
    static QString ConvertAnswer(const QString& answer, const std::function<QString(const XmlElement&)>& convert);

private:
    BankOrder& order_;
    const BankLogin login_;
    const XmlDocument input_;
    TZelBankFunctions function_ = zbfMaasOdemeleri;
    QStringList FLog;
};

inline const QString BankSentEmptyText = u"Bankadan gelen XML dökümanı boş gönderildi."_s;
inline const QString BankAnswerEmptyText = u"Bankadan gelen XML dökümanı boş."_s;

// Asks for the login, where the bank wants one, and runs the bank's process. Cancelling aborts.
QString RunBankProcess(BankOrder& order);
