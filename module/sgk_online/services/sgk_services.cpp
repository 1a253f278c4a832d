/*
 * Sends entries and exits of employees to SGK and reads the answers. Each service method builds
 * its message from the request helpers and passes it to Ask together with a reader. Ask makes the
 * call, finds the element with the result and lets the reader turn it into a structure. The
 * readers throw if the result code is missing, so a structure that reaches the caller has a code
 * from SGK. Entries and exits share the helpers and differ mostly in the names of elements.
 */
#include "module/sgk_online/services/sgk_services.h"

#include "module/sgk_online/declarations.h"
#include "module/sgk_online/services/service_settings.h"

namespace {

using Elements = std::vector<SoapElement>;

// Both services use the same host but have a namespace setting each. The action and the
// unqualified parameters are set here, because ServiceClient leaves them at their defaults for the
// registry.
SoapClient InstitutionClient(QStringView path, QStringView namespaceSetting) {
    SoapClient client = ServiceClient(u"SgkSunucusu", path, namespaceSetting);
    client.Action = u"{operation}"_s;
    client.QualifiedParameters = false;
    return client;
}

// The result is in an element named after the operation, such as iseGirisKaydetReturn. `read` is
// called only if that element has children; otherwise the caller gets nullopt. The call of `read`
// in the return type is never executed, it only supplies the type.
template <class Read>
auto Ask(const SoapClient& client, const QString& operation, Elements parameters, Read read)
    -> std::optional<decltype(read(SoapElement()))> {
    const SoapElement result = client.Call({operation, {}, std::move(parameters)}).Child(operation + u"Return"_s);
    if (result.Children.empty()) return std::nullopt;
    return read(result);
}

// --- Requests ---

SoapElement Number(const QString& name, qint64 value) { return {name, QString::number(value)}; }

// The content is the same for all operations, but some expect the element under the name
// "kullanici", which the caller then passes.
SoapElement User(const kullaniciBilgileri& user, const QString& name = u"kullaniciBilgileri"_s) {
    return {name,
            {},
            {{u"kullaniciAdi"_s, user.kullaniciAdi},
             {u"isyeriKodu"_s, user.isyeriKodu},
             {u"sistemSifre"_s, user.sistemSifre},
             {u"isyeriSifre"_s, user.isyeriSifre},
             {u"isyeriSicil"_s, user.isyeriSicil}}};
}

// Makes the element of one employee. A list has no element around it in the message: the element
// is simply repeated for each employee. Names follow SGK's spelling, including the lower case of
// giristarihi.
SoapElement Entry(const sigortaliIseGiris& entry) {
    return {u"sigortaliIseGirisListesi"_s,
            {},
            {Number(u"tckimlikNo"_s, entry.tckimlikNo),
             {u"ad"_s, entry.ad},
             {u"soyad"_s, entry.soyad},
             {u"giristarihi"_s, entry.giristarihi},
             Number(u"sigortaliTuru"_s, entry.sigortaliTuru),
             {u"gorevkodu"_s, entry.gorevkodu},
             {u"meslekkodu"_s, entry.meslekkodu},
             {u"csgbiskolu"_s, entry.csgbiskolu},
             {u"eskihukumlu"_s, entry.eskihukumlu},
             {u"ozurlu"_s, entry.ozurlu},
             {u"ogrenimkodu"_s, entry.ogrenimkodu},
             {u"mezuniyetbolumu"_s, entry.mezuniyetbolumu},
             Number(u"mezuniyetyili"_s, entry.mezuniyetyili),
             {u"kismiSureliCalisiyormu"_s, entry.kismiSureliCalisiyormu},
             Number(u"kismiSureliCalismaGunSayisi"_s, entry.kismiSureliCalismaGunSayisi)}};
}

// Serves the current and the previous period of an exit, which differ only in the name of the
// element.
SoapElement Period(const QString& name, const sgkDonem& period) {
    return {name,
            {},
            {Number(u"belgeturu"_s, period.belgeturu),
             {u"hakedilenucret"_s, PlainNumber(period.hakedilenucret)},
             {u"primikramiye"_s, PlainNumber(period.primikramiye)},
             Number(u"eksikgunsayisi"_s, period.eksikgunsayisi),
             Number(u"eksikgunnedeni"_s, period.eksikgunnedeni)}};
}

// Both periods are always written. One that the caller didn't fill goes out with zeros and isn't
// left out.
SoapElement Exit(const sigortaliIstenCikis& exit) {
    return {u"sigortaliIstenCikisListesi"_s,
            {},
            {Number(u"tckimlikNo"_s, exit.tckimlikNo),
             {u"ad"_s, exit.ad},
             {u"soyad"_s, exit.soyad},
             {u"istenCikisTarihi"_s, exit.istenCikisTarihi},
             {u"istenCikisNedeni"_s, exit.istenCikisNedeni},
             {u"meslekkodu"_s, exit.meslekkodu},
             {u"csgbiskolu"_s, exit.csgbiskolu},
             Period(u"bulundugumuzDonem"_s, exit.bulundugumuzDonem),
             Period(u"oncekiDonem"_s, exit.oncekiDonem)}};
}

// Wraps a query in a single element. User and identity number are put before `further`, so a date
// comes last. The number is spelled tcKimlikNo here, but tckimlikNo in the lists of entries and
// exits.
Elements Question(const QString& name, const kullaniciBilgileri& user, qint64 identity, Elements further = {}) {
    further.insert(further.begin(), {User(user), Number(u"tcKimlikNo"_s, identity)});
    return {SoapElement{name, {}, std::move(further)}};
}

// Unlike Question, these are two separate parameters without an element around them.
Elements Reference(const kullaniciBilgileri& user, qint64 reference) {
    return {User(user, u"kullanici"_s), Number(u"referansKodu"_s, reference)};
}

// --- Results ---

// 0 means success, so a code that is missing must not be read as one.
qint64 Code(const SoapElement& result, QStringView name) {
    if (result.Child(name).Text.trimmed().isEmpty()) throw ESOAPHTTPException(u"SGK'nın yanıtı okunamadı."_s);
    return result.Child(name).ToInt();
}

// Returns a reader for the answer to a saved list; `outcome` and `date` are the element names that
// differ between entries and exits. The reader keeps only views of these names, so they must
// outlive it, as literals do.
auto Outcomes(QStringView outcome, QStringView date) {
    return [=](const SoapElement& result) {
        sigortaliIslemSonuclari all{int(Code(result, u"hataKodu")), result.Child(u"hataAciklamasi").Text};
        // The outcomes stand among the other children, so they are picked by name. An empty one is
        // skipped, because Code would throw for it and the other outcomes would be lost. The
        // values below are in the order of the fields of sigortaliSonuc; many are strings, so a
        // swap would still compile.
        for (const SoapElement& one : result.Children)
            if (one.Name == outcome && !one.Children.empty())
                all.sonuclar.push_back({Code(one, u"islemSonucu"), one.Child(u"islemAciklamasi").Text,
                                        one.Child(u"tcKimlikNo").ToInt(), one.Child(u"sicilno").Text,
                                        one.Child(u"adSoyad").Text, one.Child(u"referansKodu").ToInt(),
                                        one.Child(date).Text, one.Child(u"isyeriSicil").Text});
        return all;
    };
}

// Works like Outcomes, but for queries, whose answers spell the fields hatakodu and hataAciklama.
// Only the list has a code here, not the single record. A penalty that is missing or isn't a
// number becomes 0.
auto Records(QStringView record, QStringView date) {
    return [=](const SoapElement& result) {
        sgkKayitListesi list{int(Code(result, u"hatakodu")), result.Child(u"hataAciklama").Text};
        for (const SoapElement& one : result.Children)
            if (one.Name == record)
                list.kayitlar.push_back({one.Child(u"tckimlikNo").ToInt(), one.Child(u"sicilno").ToInt(),
                                         one.Child(date).Text, one.Child(u"sigortaTuru").Text,
                                         one.Child(u"istisnaKodu").Text, one.Child(u"islemTarihi").Text,
                                         one.Child(u"idariParaCezasi").Text.toDouble()});
        return list;
    };
}
// An entry is dated by girisTarihi here, although the answer to a saved entry calls it
// iseGirisTarihi. Exits differ in the same way.
auto EntryRecords() { return Records(u"iseGirisKayitlari", u"girisTarihi"); }
auto ExitRecords() { return Records(u"istenCikisKayitlari", u"cikisTarihi"); }

// The document arrives as Base64 text. Without that text the array is empty, so callers should
// look at the code and the message first.
pdfDokumSonuc ReadPdf(const SoapElement& result) {
    return {result.Child(u"hataAciklama").Text, int(Code(result, u"hatakodu")),
            QByteArray::fromBase64(result.Child(u"pdfByteArray").Text.toLatin1())};
}

// The fields of both periods lie side by side in the answer and differ by prefix:
// bulundugumuzDonem gives bulundugumuzDonemBaslangicTarihi, for example.
istenCikisDonemBilgileri ReadPeriods(const SoapElement& result) {
    const auto period = [&](const QString& name) {
        return istenCikisDonemBilgileri::Donem{result.Child(name + u"BaslangicTarihi"_s).Text,
                                               result.Child(name + u"BitisTarihi"_s).Text,
                                               int(result.Child(name + u"GunSayisi"_s).ToInt())};
    };
    return {result.Child(u"tckimlikNo").ToInt(),
            int(Code(result, u"islemSonucu")),
            result.Child(u"islemSonucAciklamasi").Text,
            result.Child(u"istenCikisTarihi").Text,
            result.Child(u"iseGirisTarihi").Text,
            period(u"bulundugumuzDonem"_s),
            period(u"oncekiDonem"_s)};
}

}  // namespace

// --- Entries ---

WS_SgkIseGiris GetWS_SgkIseGiris() {
    return {InstitutionClient(u"/WS_SgkTescil4a/WS_SgkIseGirisService", u"SgkIseGirisAdAlani")};
}

// One message carries the user, then all employees, then the details of a transfer. The answer has
// a code for the whole request and an outcome for each employee.
std::optional<sigortaliIslemSonuclari> WS_SgkIseGiris::iseGirisKaydet(const sgk4AIseGirisParametre& request) const {
    Elements parts = {User(request.kullanici)};
    std::ranges::transform(request.sigortaliIseGirisListesi, std::back_inserter(parts), Entry);
    parts.push_back({u"ayniIsverenFarkliIsyeriNakil"_s, request.ayniIsverenFarkliIsyeriNakil});
    // Without a value the element is left out altogether. An empty string would still be sent as
    // an empty element.
    if (request.nakilGeldigiIsyeriSicil)
        parts.push_back({u"nakilGeldigiIsyeriSicil"_s, *request.nakilGeldigiIsyeriSicil});
    return Ask(Client, u"iseGirisKaydet"_s, {SoapElement{u"sgk4aIseGirisParametre"_s, {}, parts}},
               Outcomes(u"sigortaliIseGirisSonuc", u"iseGirisTarihi"));
}

// The date is sent as iseGirisTarihi but comes back as girisTarihi, which EntryRecords reads.
std::optional<sgkKayitListesi> WS_SgkIseGiris::tckimlikNoTarihileiseGirisSorgula(const kullaniciBilgileri& kullanici,
                                                                                 qint64 tcKimlikNo,
                                                                                 const QString& date) const {
    return Ask(Client, u"tckimlikNoTarihileiseGirisSorgula"_s,
               Question(u"tcKimlikTarihtenIseGirisSorParametre"_s, kullanici, tcKimlikNo,
                        {SoapElement{u"iseGirisTarihi"_s, date}}),
               EntryRecords());
}

std::optional<sgkKayitListesi> WS_SgkIseGiris::tckimlikNoileiseGirisSorgula(const kullaniciBilgileri& kullanici,
                                                                            qint64 tcKimlikNo) const {
    return Ask(Client, u"tckimlikNoileiseGirisSorgula"_s,
               Question(u"tcKimliktenIseGirisSorParametre"_s, kullanici, tcKimlikNo), EntryRecords());
}

// The reference number is of the kind that iseGirisKaydet returns as referansKodu for each
// employee.
std::optional<pdfDokumSonuc> WS_SgkIseGiris::iseGirisPdfDokum(const kullaniciBilgileri& kullanici,
                                                              qint64 referansKodu) const {
    return Ask(Client, u"iseGirisPdfDokum"_s, Reference(kullanici, referansKodu), ReadPdf);
}

// --- Exits ---

WS_SgkIstenCikis GetWS_SgkIstenCikis() {
    return {InstitutionClient(u"/WS_SgkTescil4a/WS_SgkIstenCikisService", u"SgkIstenCikisAdAlani")};
}

// Built like iseGirisKaydet, but there is no mark for a transfer within the same employer, only
// the optional number of the new workplace.
std::optional<sigortaliIslemSonuclari> WS_SgkIstenCikis::istenCikisKaydet(
    const sgk4AIstenCikisParametre& request) const {
    Elements parts = {User(request.kullanici)};
    std::ranges::transform(request.sigortaliIstenCikisListesi, std::back_inserter(parts), Exit);
    if (request.nakilGidecegiIsyeriSicil)
        parts.push_back({u"nakilGidecegiIsyeriSicil"_s, *request.nakilGidecegiIsyeriSicil});
    return Ask(Client, u"istenCikisKaydet"_s, {SoapElement{u"sgk4aIstenCikisParametre"_s, {}, parts}},
               Outcomes(u"sigortaliIstenCikisSonuc", u"istenCikisTarihi"));
}

// The three parameters stand alone without an element around them, and the identity number is
// written tckimlikno, all in lower case. Therefore Question can't be used here.
std::optional<istenCikisDonemBilgileri> WS_SgkIstenCikis::istenCikisDonemVeGunSayisiBul(
    const kullaniciBilgileri& kullanici, qint64 tckimlikno, const QString& date) const {
    return Ask(Client, u"istenCikisDonemVeGunSayisiBul"_s,
               {User(kullanici, u"kullanici"_s), Number(u"tckimlikno"_s, tckimlikno), {u"istenCikisTarihi"_s, date}},
               ReadPeriods);
}

std::optional<sgkKayitListesi> WS_SgkIstenCikis::tckimlikNoTarihileistenCikisSorgula(
    const kullaniciBilgileri& kullanici, qint64 tcKimlikNo, const QString& date) const {
    return Ask(Client, u"tckimlikNoTarihileistenCikisSorgula"_s,
               Question(u"tcKimlikTarihtenIstenCikisSorParametre"_s, kullanici, tcKimlikNo,
                        {SoapElement{u"istenCikisTarihi"_s, date}}),
               ExitRecords());
}

std::optional<sgkKayitListesi> WS_SgkIstenCikis::tckimlikNoileistenCikisSorgula(const kullaniciBilgileri& kullanici,
                                                                                qint64 tcKimlikNo) const {
    return Ask(Client, u"tckimlikNoileistenCikisSorgula"_s,
               Question(u"tcKimliktenIstenCikisSorParametre"_s, kullanici, tcKimlikNo), ExitRecords());
}

// Sends the same parameters as iseGirisPdfDokum. The client decides which service gets them, so
// the number must come from an exit.
std::optional<pdfDokumSonuc> WS_SgkIstenCikis::istenCikisPdfDokum(const kullaniciBilgileri& kullanici,
                                                                  qint64 referansKodu) const {
    return Ask(Client, u"istenCikisPdfDokum"_s, Reference(kullanici, referansKodu), ReadPdf);
}
