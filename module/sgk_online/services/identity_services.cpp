/*
 * Answers the program's identity questions through web services. At program start a static object
 * puts its functions into IdentityService and IdentityRecordService, and callers reach the
 * services through these two. The first compares a person's data with the population registry, the
 * second reads a name and year of birth by identity number. Clients are built for each question,
 * so a missing setting is reported when someone asks and not at start.
 */
#include "module/sgk_online/services/identity_services.h"

#include "module/sgk_online/services/service_settings.h"
#include "platform/web/http_client.h"

namespace {

SoapElement Number(const QString& name, qint64 value) { return {name, QString::number(value)}; }

// Both registry services share the host and the namespace; only the path differs.
SoapClient RegistryClient(QStringView path) { return ServiceClient(u"NufusSunucusu", path, u"NufusAdAlani"); }

// An answer without a verdict is not a "no".
bool Verdict(const SoapClient& client, const SoapElement& request) {
    // The answer is in an element named after the operation, such as TCKimlikNoDogrulaResult.
    const SoapElement result = client.Call(request).Child(request.Name + u"Result"_s);
    if (result.Text.trimmed().isEmpty()) throw ESOAPHTTPException(u"Nüfus idaresinin yanıtı okunamadı."_s);
    return result.ToBool();
}

// Foreigners are compared by full date of birth, others by year alone. The server is tried first,
// so that an unreachable registry is an answer of its own; an error in the question that follows
// is still thrown.
IdentityAnswer AskRegistry(const IdentityQuestion& person) {
    const auto answer = [](bool matches) { return matches ? IdentityAnswer::Matches : IdentityAnswer::Differs; };
    const auto [year, month, day] = person.birth;
    if (person.isForeigner) {
        const auto registry = GetKPSPublicYabanciDogrulaSoap();
        if (!registry.CheckingServer()) return IdentityAnswer::Unreachable;
        // The date is passed as day, month, year, the reverse of the order above. All three are
        // numbers, so the compiler wouldn't notice a swap.
        return answer(registry.YabanciKimlikNoDogrula(person.number, person.name, person.surname, day, month, year));
    }
    const auto registry = GetKPSPublicSoap();
    if (!registry.CheckingServer()) return IdentityAnswer::Unreachable;
    return answer(registry.TCKimlikNoDogrula(person.number, person.name, person.surname, year));
}

const struct Registration {
    Registration() {
        IdentityService = AskRegistry;
        IdentityRecordService = [](const QString& customer, qint64 number) {
            return GetZWS_TCKimlikSoap().KimlikBilgisiOku(customer, number);
        };
    }
} registration;

}  // namespace

// Sends a plain request without a SOAP message to the service's address and ignores the reply.
// Only EWebError counts as unreachable; other exceptions pass through.
bool RegistryPort::CheckingServer() const {
    try {
        SendHttp({.Address = Client.Address, .TimeLimit = Client.TimeLimit});
        return true;
    } catch (const EWebError&) {
        return false;
    }
}

// The inner braces initialise the base RegistryPort, which holds the client.
KPSPublicSoap GetKPSPublicSoap() { return {{RegistryClient(u"/Service/KPSPublic.asmx")}}; }

bool KPSPublicSoap::TCKimlikNoDogrula(qint64 TCKimlikNo, const QString& Ad, const QString& Soyad, int DogumYili) const {
    return Verdict(Client, {.Name = u"TCKimlikNoDogrula"_s,
                            .Children = {Number(u"TCKimlikNo"_s, TCKimlikNo),
                                         {u"Ad"_s, Ad},
                                         {u"Soyad"_s, Soyad},
                                         Number(u"DogumYili"_s, DogumYili)}});
}

KPSPublicYabanciDogrulaSoap GetKPSPublicYabanciDogrulaSoap() {
    return {{RegistryClient(u"/Service/KPSPublicYabanciDogrula.asmx")}};
}

bool KPSPublicYabanciDogrulaSoap::YabanciKimlikNoDogrula(qint64 KimlikNo, const QString& Ad, const QString& Soyad,
                                                         int DogumGun, int DogumAy, int DogumYil) const {
    return Verdict(Client, {.Name = u"YabanciKimlikNoDogrula"_s,
                            .Children = {Number(u"KimlikNo"_s, KimlikNo),
                                         {u"Ad"_s, Ad},
                                         {u"Soyad"_s, Soyad},
                                         Number(u"DogumGun"_s, DogumGun),
                                         Number(u"DogumAy"_s, DogumAy),
                                         Number(u"DogumYil"_s, DogumYil)}});
}

ZWS_TCKimlikSoap GetZWS_TCKimlikSoap() {
    return {ServiceClient(u"KimlikSunucusu", u"/tckimlik/Webservice1.asmx", u"KimlikAdAlani")};
}

// A result without child elements gives nullopt, so callers can tell "no record" from a failed
// call, which throws.
std::optional<TKimlikData> ZWS_TCKimlikSoap::KimlikBilgisiOku(const QString& MusteriNumarasi, qint64 TCKimlikNo) const {
    const SoapElement result =
        Client
            .Call({.Name = u"KimlikBilgisiOku"_s,
                   .Children = {{u"MusteriNumarasi"_s, MusteriNumarasi}, Number(u"TCKimlikNo"_s, TCKimlikNo)}})
            .Child(u"KimlikBilgisiOkuResult");
    if (result.Children.empty()) return std::nullopt;
    return TKimlikData{result.Child(u"Adi").Text, result.Child(u"SoyAdi").Text,
                       int(result.Child(u"DogumYili").ToInt())};
}
