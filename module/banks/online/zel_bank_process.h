#pragma once

#include <chrono>
#include <functional>

#include "module/banks/online/bank_engine.h"
#include "module/banks/online/bank_online_business_logic.h"
#include "platform/web/soap_client.h"

// The login that the clerk typed for one order. It is never logged or shown.
struct BankLogin {
    QString KulId, Pwd;
    QString MusteriNo, YeniSifre;  // HSBC alone asks for these
};

// A packet for one bank, and what happened when it was sent.
struct BankOrder {
    TSupportedBank BankId = sbTEB;
    QString InputXML;
    bool LogProcess = false;
    // Called just before the packet is sent. If it raises an exception, the packet is not sent. Otherwise the bank may
    // have the packet from then on.
    std::function<void()> OnSending;
    bool IsAnswerMissing = false;    // the returned packet is our own error packet, since the bank's answer is missing
    bool HasNotReachedBank = false;  // sending had begun, but the packet certainly didn't reach the bank's service
};

// How long a bank's web service may take to answer.
extern std::chrono::milliseconds BankTimeLimit;

// Sends a packet to one bank in the format of that bank, and returns the bank's answer as an answer packet.
class TZelBankProcess {
public:
    TZelBankProcess(BankOrder& order, BankLogin login);
    virtual ~TZelBankProcess();

    // The source file of each bank registers its process: `const bool isRegistered =
    // TZelBankProcess::Register<TMyProcess>(sbMyBank);`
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
    // Sends the packet and returns the answer. Process calls it after checking that the bank supports the function, and
    // shows the wait window meanwhile.
    virtual QString Exchange() = 0;

    TSupportedBank BankId() const { return order_.BankId; }
    const QString& InputXML() const { return order_.InputXML; }
    const XmlDocument& Input() const { return input_; }
    TZelBankFunctions ZelFunctionId() const { return function_; }
    const BankLogin& Login() const { return login_; }
    void Log(const QString& line);

    // For banks that have a component of their own.
    static std::shared_ptr<BankEngine> CreateEngine(QStringView name);
    QString CallEngine(const QString& operation, const std::vector<Variant>& arguments);
    std::shared_ptr<BankEngine> EngineAdr;

    // For banks that have a web service. The settings NAMESunucusu and NAMEAdAlani contain its host and namespace, and
    // a missing setting raises a warning. The client uses the login that the clerk typed.
    SoapClient Service(const QString& name, const QString& path) const;
    static QString NeededSetting(const QString& name);
    static QString NeededPassword(const QString& name);
    SoapElement Send(const SoapClient& service, const SoapElement& request);
    // Shows the message to the clerk and aborts.
    [[noreturn]] static void Fail(const QString& message);

    // Returns the bank's answer unchanged if it is a valid document, and otherwise an error packet with `errorMessage`.
    QString AnswerOrErrorPacket(const QString& answer, const QString& errorMessage);
    QString ReportMissingAnswer(const QString& message);
    // Converts the answer if it reports no error, and otherwise returns it unchanged. Raises an exception if the answer
    // can't be read.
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

// Sends the order to its bank and returns the answer. Unless the bank is TEB, it first asks the clerk for his login,
// and aborts if he cancels.
QString RunBankProcess(BankOrder& order);
