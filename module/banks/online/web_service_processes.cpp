// Four banks whose web services accept our packet almost unchanged.

#include "framework/foundation/messages.h"
#include "framework/foundation/versions.h"
#include "module/banks/online/zel_bank_process.h"
#include "platform/web/http_client.h"

namespace {

using Logic = BankOnlineBusinessLogic;

// Some answers wrap the result in one more element, so this takes the first child, or the response
// itself when it has no children. It returns a reference into its argument, so the response must
// outlive the result.
const SoapElement& ResultOf(const SoapElement& response) {
    return response.Children.empty() ? response : response.Children.front();
}

// Adapts dates, currency and amounts in the packet before sending it. It derives straight from
// TZelBankProcess, so an EWebError leaves its Exchange unchanged instead of becoming the message
// that the other three banks share.
class TTekstilBankProcess : public TZelBankProcess {
public:
    using TZelBankProcess::TZelBankProcess;

private:
    // Changes the elements inside the parsed packet itself. InputXML() keeps the original text,
    // which is why Exchange sends Input().ToText(). Names that don't occur in the packet have no
    // effect.
    void Rewrite(std::initializer_list<QStringView> names,
                 const std::function<QString(const QString&)>& convert) const {
        for (const QStringView name : names)
            for (const XmlElement& element : Input().Root().Descendants(name)) element.SetText(convert(element.Text()));
    }

    QString Exchange() override {
        const auto inLira = [](const QString&) { return u"TRY"_s; };
        switch (ZelFunctionId()) {
            case zbfTahsilatCekleri: Rewrite({u"CEKVADE", u"TARIH"}, Logic::sentDateFormat); break;
            case zbfMaasOdemeleri:
                Rewrite({u"PARAKODU"}, inLira);
                // Gives amounts a decimal point, so " 1234,50" becomes "1234.50". All commas are
                // replaced, so the texts must come without thousands separators.
                Rewrite({u"TUTAR", u"TOPLAM"}, [](const QString& text) { return text.trimmed().replace(u',', u'.'); });
                break;
            case zbfOdemeDetaylari:
                Rewrite({u"ODEMETAR"}, Logic::sentDateFormat);
                Rewrite({u"PARAKODU"}, inLira);
                break;
            default: Rewrite({u"TARIH1", u"TARIH2"}, Logic::sentDateFormat);
        }
        SoapClient service = Service(u"Tekstilbank"_s, u"/nakityonetim"_s);
        service.Action.clear();
        // Service has filled in the clerk's login, but here the web service gets the
        // installation's own account, and the clerk's login travels as parameters of the
        // operation.
        service.UserName = NeededSetting(u"TekstilbankKullanicisi"_s);
        service.Password = NeededPassword(u"TekstilbankSifresi"_s);
        const SoapElement response = Send(
            service,
            {u"islem"_s, {}, {{u"isim"_s, Login().KulId}, {u"sifre"_s, Login().Pwd}, {u"veri"_s, Input().ToText()}}});
        return AnswerOrErrorPacket(ResultOf(response).Text, BankSentEmptyText);
    }
};

// The base of the other three banks, which show the same message when their web service fails.
class GuardedProcess : public TZelBankProcess {
public:
    using TZelBankProcess::TZelBankProcess;

private:
    virtual QString CallBankService() = 0;

    // It is final so that no derived bank can bypass the handler. Exceptions of other types pass
    // through to Process.
    QString Exchange() final {
        constexpr int failed = -4268, details = -4269;
        try {
            return CallBankService();
        } catch (const EWebError& error) {
            // One arg call puts in all four texts, so a "%1" inside the error message isn't taken
            // for a placeholder. Fail doesn't return, so this path needs no return value.
            Fail(u"%1 %2\r\n%3\r\n\r\n%4"_s.arg(OnlineBankNames[BankId()], GetIdText(failed), GetIdText(details),
                                                error.Message()));
        }
    }
};

class TDenizbankProcess : public GuardedProcess {
public:
    using GuardedProcess::GuardedProcess;

private:
    QString CallBankService() override {
        SoapClient service = Service(u"Denizbank"_s, u"/DenizbankCashManagement.asmx"_s);
        service.Action = u"{namespace}{operation}"_s;
        // The login uses Call and not Send, so OnSending hasn't run yet and a failure here can't
        // mean that the bank already has the packet.
        const QString login =
            service.Call({u"Login"_s, {}, {{u"userName"_s, Login().KulId}, {u"password"_s, Login().Pwd}}})
                .Child(u"LoginResult")
                .Text;
        const std::optional<XmlDocument> result = Logic::LoadAnswer(login);
        // Nothing but the login has been sent yet, so the error packet is made directly and the
        // order isn't marked as lacking an answer.
        if (!result) return Logic::CreateErrorXML(BankAnswerEmptyText);
        // Any errType other than errNone ends the exchange: the login's own document becomes the
        // answer and the packet isn't sent.
        if (result->Root().Find(u"errType").Text().trimmed() != u"errNone") return login;
        const SoapElement response = Send(service, {u"SendRequestStr"_s, {}, {{u"str"_s, InputXML()}}});
        return AnswerOrErrorPacket(response.Child(u"SendRequestStrResult").Text, BankAnswerEmptyText);
    }
};

class TFinansbankProcess : public GuardedProcess {
public:
    // The base constructor has finished when this check runs, so if the warning leaves as an
    // exception, the base destructor still runs and saves the log.
    TFinansbankProcess(BankOrder& order, BankLogin login) : GuardedProcess(order, std::move(login)) {
        if (!Logic::CanUseOnlineBank())
            RaiseWarning(
                u"Finansbank online bankacılık işlemlerini kullanabilmeniz için 5.0 versiyonumuza geçmeniz gerekmektedir."_s);
    }

private:
    // The members of each record need the record's own XML namespace, which is stored in a setting.
    static SoapElement Record(const QString& name, const QString& namespaceSetting, std::vector<SoapElement> members) {
        const QString space = NeededSetting(namespaceSetting);
        for (SoapElement& member : members) member.Attributes = {{u"xmlns"_s, space}};
        return {name, {}, std::move(members)};
    }

    QString CallBankService() override {
        SoapClient service = Service(u"Finansbank"_s, u"/FBWS/esbDispatcher/esbDispatcher"_s);
        service.Action.clear();
        service.QualifiedParameters = false;
        // in0 carries the installation's account and the name of the service to run, in1 the
        // clerk's login and the packet. Both are built before Send, so a missing setting stops the
        // order before OnSending is called.
        const SoapElement BasicWebRequest = Record(u"in0"_s, u"FinansbankTemelAdAlani"_s,
                                                   {{u"password"_s, NeededPassword(u"FinansbankSifresi"_s)},
                                                    {u"serviceName"_s, u"ZelvarService.dispatchOnlineService"_s},
                                                    {u"userName"_s, NeededSetting(u"FinansbankKullanicisi"_s)}});
        const SoapElement IslemRequest =
            Record(u"in1"_s, u"FinansbankIslemAdAlani"_s,
                   {{u"data"_s, InputXML()}, {u"firmaKullaniciKodu"_s, Login().KulId}, {u"parola"_s, Login().Pwd}});
        const SoapElement response = Send(service, {u"dispatchOnlineProcess"_s, {}, {BasicWebRequest, IslemRequest}});
        return AnswerOrErrorPacket(ResultOf(response).Child(u"islemSonuc").Text, BankAnswerEmptyText);
    }
};

// Ziraat Bankası exchanges documents as elements of the SOAP envelope, not as text.
class TZiraatBankProcess : public GuardedProcess {
public:
    TZiraatBankProcess(BankOrder& order, BankLogin login) : GuardedProcess(order, std::move(login)) {
        if (!IsApprovedVersionAtLeast(8, 0, 6))
            RaiseWarning(
                u"Ziraat Bankası online bankacılık işlemlerini kullanabilmeniz için 8.0.6 versiyonumuza geçmeniz gerekmektedir."_s);
    }

private:
    // Copies an element with its text and, recursively, its children. IBAN is the only attribute
    // carried over, so a packet that gains another attribute needs a change here.
    static SoapElement ToSoapElement(const XmlElement& element) {
        SoapElement made{element.Name(), element.Text()};
        if (const QString iban = element.Attribute(u"IBAN"); !iban.isEmpty()) made.Attributes = {{u"IBAN"_s, iban}};
        for (const XmlElement& child : element.Children()) made.Children.push_back(ToSoapElement(child));
        return made;
    }

    // Fills in an element that already exists. The outermost element's name and text are not
    // copied, so the caller must create the target under the right name.
    static void CopyFromSoapElement(const SoapElement& element, const XmlElement& target) {
        for (const auto& [name, value] : element.Attributes) target.SetAttribute(name, value);
        for (const SoapElement& child : element.Children)
            CopyFromSoapElement(child, target.Add(child.Name, child.Text));
    }

    QString CallBankService() override {
        // A function without an entry ends in an error packet before anything is sent. That
        // includes zbfMaasOdemeleri, which is also the value that remains when the packet's type
        // isn't recognised.
        static const std::map<TZelBankFunctions, QString> operations = {{zbfCekAkibet, u"CekMutabakatYap"_s},
                                                                        {zbfTahsilatCekleri, u"CekTahsilEt"_s},
                                                                        {zbfOdemeDetaylari, u"HavaleEftYap"_s},
                                                                        {zbfOdemeAkibet, u"MutabakatYap"_s}};
        const QString nothingCame = u"Bankadan gelen XML dökümanı alınamadi."_s;
        const auto operation = operations.find(ZelFunctionId());
        if (operation == operations.end()) return Logic::CreateErrorXML(nothingCame);

        SoapClient service = Service(u"Ziraat"_s, u"/ZelvarHavaleEftWS.asmx"_s);
        service.Action = u"{namespace}{operation}"_s;
        // Before the actual call, the service needs a request that only logs in.
        SendHttp({.Address = service.Address,
                  .UserName = service.UserName,
                  .Password = service.Password,
                  .TimeLimit = service.TimeLimit});
        SoapElement packet = ToSoapElement(Input().Root());
        // The empty xmlns takes the packet and its descendants out of the default namespace of the
        // elements around it.
        packet.Attributes.emplace_back(u"xmlns"_s, QString());
        const SoapElement response = Send(service, {operation->second, {}, {{u"bilgiler"_s, {}, {packet}}}});

        // The element is named after the operation, for example HavaleEftYapResult for
        // zbfOdemeDetaylari. An empty name means that it is absent, and no children means that it
        // came without a document.
        const SoapElement& result = response.Child(QString(operation->second + u"Result"_s));
        if (result.Name.isEmpty()) return ReportMissingAnswer(nothingCame);
        if (result.Children.empty()) return ReportMissingAnswer(BankSentEmptyText);
        const XmlDocument answer = XmlDocument::Parse(u"<%1/>"_s.arg(result.Children.front().Name));
        CopyFromSoapElement(result.Children.front(), answer.Root());
        return answer.ToText();
    }
};

// Register returns true, so the chain reaches all four calls while the program starts. Only these
// calls matter, not the variable's value.
[[maybe_unused]] const bool isRegistered = TZelBankProcess::Register<TTekstilBankProcess>(sbTekstilBank) &&
                                           TZelBankProcess::Register<TDenizbankProcess>(sbDenizBank) &&
                                           TZelBankProcess::Register<TFinansbankProcess>(sbFinansBank) &&
                                           TZelBankProcess::Register<TZiraatBankProcess>(sbZiraatBank);

}  // namespace
