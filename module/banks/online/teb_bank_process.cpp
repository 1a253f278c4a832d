// Creates the documents that TEB's component accepts, and converts its answers to packets.

#include "module/banks/online/packet_mapper.h"
#include "module/banks/online/zel_bank_process.h"
#include "platform/runtime/number_text.h"

namespace {

// The text goes between the angle brackets unchanged, so it may carry attributes: TC IBAN="1"
// becomes an element TC with that attribute. It must be well-formed there, since the result is
// parsed.
XmlDocument NewRequest(const QString& root) {
    return XmlDocument::Parse(uR"(<?xml version="1.0" encoding="windows-1254"?><%1/>)"_s.arg(root));
}

// --- Orders ---

XmlDocument TahsilCekleri(const XmlElement& packet) {
    // Drops the first character only if the code has exactly the given length. With 4, 0032
    // becomes 032, while 032 stays as it is.
    const auto withoutFirstOf = [](int length) {
        return [length](const QString& code) { return code.size() == length ? code.mid(1) : code; };
    };
    const PacketMapper in(packet, {{u"bank"_s, withoutFirstOf(4)}, {u"branch"_s, withoutFirstOf(5)}});
    const XmlDocument request = NewRequest(uR"(TC IBAN="1")"_s);
    const XmlElement root = request.Root();
    // The shortened codes apply to the sender only; the cheques below keep up to 4 characters for
    // the bank and 5 for the branch.
    in.Fill(root.Add(u"GONDEREN"), in.ElementAt(u"TAHCEK/GONDEREN"),
            u"UNVAN BANKA:bank SUBE:branch TAHHESAP:26 TARIH BORDRO:20"_s);
    in.FillEach(root.Add(u"DETAY"), u"CEK", in.AllElements(u"CEK"),
                u"CEKNO:7 CEKBANKA:4 CEKSUBE:5 CEKHESAP:8 CEKVADE CEKTUTAR:20 CEKBORCLU:70 CEKREFNO:20"_s);
    // The totals are taken over from the packet and not recomputed, so they must already match the
    // cheques listed above.
    in.Fill(root.Add(u"SONUC"), in.ElementAt(u"TAHCEK/CEKTRAIL"), u"ADET TOPLAM"_s);
    return request;
}

// Unlike the other two orders, this request has no IBAN attribute, and it cuts account numbers to
// 8 characters. The numbers after the colons are upper limits: shorter texts pass unchanged, and
// longer ones lose their end without an error.
XmlDocument MaasOdemeleri(const XmlElement& packet) {
    const PacketMapper in(packet);
    const XmlDocument request = NewRequest(u"MA"_s);
    const XmlElement root = request.Root();
    in.Fill(root.Add(u"GONDEREN"), in.ElementAt(u"PERMAAS/GONDEREN"),
            u"UNVAN BANKA:4 SUBE:5 MUSTERINO HESAPNO:8 ODEMETARIH ODEMESAAT"_s);
    in.FillEach(root.Add(u"DETAY"), u"MAAS", in.AllElements(u"MAAS"),
                u"PERSONELNO HEDEFBANKA:4 HEDEFSUBE:5 HEDEFHESAP:8 PARAKODU:3 TUTAR:20 ACIKLAMA:60 FIRMREF:20"_s);
    in.Fill(root.Add(u"SONUC"), in.ElementAt(u"PERMAAS/MAASTRAIL"), u"ADET TOPLAM"_s);
    return request;
}

// Carries the IBAN attribute and leaves 26 characters for the target account, the length of a
// Turkish IBAN.
XmlDocument OdemeDetaylari(const XmlElement& packet) {
    const PacketMapper in(packet);
    const XmlDocument request = NewRequest(uR"(OD IBAN="1")"_s);
    const XmlElement root = request.Root();
    in.Fill(root.Add(u"MUSTERI"), in.ElementAt(u"ODEMEDETAY/MUSTERI"),
            u"UNVAN BILGI BANKA:4 SUBE:5 MUSTERINO:8 HESAPNO ODEMETAR ODEMESAAT KURUSHESABI:8"_s);
    // Nearly all names stay the same; only ALICIEMAIL is renamed, to EMAIL.
    in.FillEach(root.Add(u"DETAY"), u"ODEME", in.AllElements(u"ODEME"),
                u"HEDEFBANKA:4 HEDEFSUBE:5 HEDEFHESAP:26 PARAKODU:3 TUTAR:20 ACIKLAMA:60 FIRMREF:20 ALICIUNVAN:50 "
                "ALICIADRES:50 ALICITELNO:10 ALICIVERGINO:10 ALICIVERGID:30 EMAIL=ALICIEMAIL:150"_s);
    in.Fill(root.Add(u"SONUC"), in.ElementAt(u"ODEMEDETAY/ODEMETRAIL"), u"ADET TOPLAM"_s);
    return request;
}

// --- Answers ---

QString ConvertCekAkibetAnswer(const XmlElement& root) {
    // Maps the DURUM text of a total to the name of its trailer in the packet. The texts must
    // match exactly, including the Turkish letters.
    static const std::map<QString, QString> trailers = {{u"Karşılıksız"_s, u"KCEKTRAIL"_s},
                                                        {u"Tahsil"_s, u"TCEKTRAIL"_s},
                                                        {u"İade"_s, u"MCEKTRAIL"_s},
                                                        {u"Toplam"_s, u"CEKAKTRAIL"_s}};
    const PacketMapper in(root);
    const AnswerPacket answer(u"CA", u"CEKAKIBET", false);
    in.Fill(answer.content.Add(u"ALAN"), in.ElementAt(u"ALAN"), u"UNVAN BANKA SUBE HESAP BASLANGICTARIH BITISTARIH"_s);
    // Handles KCEK, TCEK and MCEK with one table. For K, the rules read KCEKNO, KCEKBANKA and so
    // on. The packet therefore lists the cheques grouped by letter, whatever their order in the
    // answer.
    for (const QChar letter : u"KTM"_s) {
        const QString name = WithNamePrefix(letter, u"CEK"_s);
        in.CopyEach(
            answer.content, name, in.AllElements(name),
            WithNamePrefix(
                letter,
                u"CEKNO CEKBANKA CEKSUBE CEKHESAP CEKTUTAR CEKVADE CEKSONUCTAR CEKMUSBRD CEKMUSREF CEKKESIDECI"_s));
    }
    // A total whose DURUM is not in the map is skipped without an error.
    for (const XmlElement& total : in.AllElements(u"SONUC"))
        if (const auto trailer = trailers.find(total.Child(u"DURUM").Text()); trailer != trailers.end())
            in.Copy(answer.content.Add(trailer->second), total, u"ADET TOPLAM"_s);
    return answer.document.ToText();
}

QString ConvertFirmaCekleriAnswer(const XmlElement& root) {
    // Used for AC=KC below: the value K becomes A, and every other value passes unchanged.
    const PacketMapper in(root, {{u"own"_s, [](const QString& kind) { return kind == u"K" ? u"A"_s : kind; }}});
    const AnswerPacket answer(u"FC", u"FIRCEKROOT", false);
    // Each FC element becomes a FIRCEK of its own. Its cheques are looked up below the firm and
    // not with AllElements, which would give every firm the cheques of all.
    for (const XmlElement& firm : in.AllElements(u"FC")) {
        const XmlElement made = answer.content.Add(u"FIRCEK");
        in.Fill(made.Add(u"GONDEREN"), firm.Child(u"GONDEREN"), u"UNVAN CARIKOD BANKA SUBE TAHHESAP TARIH TAHSILNO"_s);
        in.FillEach(
            made.Add(u"FIRCEKLIST"), u"CEK", firm.Descendants(u"CEK"),
            u"CEKNO CEKBANKA CEKBANKAADI CEKSUBE CEKHESAP CEKMICR CEKVADE CEKTUTAR CEKBORCLU PLASIYERKODU PROJEKODU AC=KC:own"_s);
        in.Fill(made.Add(u"CEKTRAIL"), firm.Child(u"SONUC"), u"ADET TOPLAM"_s);
    }
    return answer.document.ToText();
}

// Shared by the two answers that list payments; `customer` and `payment` are rule tables. The
// customer is filled with texts only, while payments and totals are copied with their attributes
// and children.
QString ConvertPayments(const XmlElement& root, const AnswerPacket& answer, const QString& customer,
                        const QString& payment) {
    const PacketMapper in(root);
    in.Fill(answer.content.Add(u"MUSTERI"), in.ElementAt(u"MUSTERI"), customer);
    in.CopyEach(answer.content, u"ODEME", in.AllElements(u"ODEME"), payment);
    in.CopyEach(answer.content, u"ODETRAIL", in.AllElements(u"SONUC"), u"ADET TOPLAM"_s);
    return answer.document.ToText();
}

// OA becomes the sourceExp of the packet, and `true` marks it with the IBAN attribute.
QString ConvertOdemeAkibetAnswer(const XmlElement& root) {
    return ConvertPayments(root, {u"OA", u"ODEMEAKIBET", true}, u"UNVAN BANKA SUBE HESAPNO OLUSTAR"_s,
                           u"HEDEFBANKA HEDEFSUBE HEDEFHESAP PARAKODU TUTAR ACIKLAMA FIRMREF ODEMEDUR ISLEMTAR"_s);
}

QString ConvertOtomatikOdemeAnswer(const XmlElement& root) {
    return ConvertPayments(root, {u"OTOD", u"OTOMATIKODEME", true}, u"UNVAN BANKA SUBE MUSTERINO HESAPNO"_s,
                           u"TELNO TARIH FTARIH KURUMNO TUTAR MATRAH KDV OZILET OZISLEM HESAPNO DURUM"_s);
}

QString ConvertKurumSorgulaAnswer(const XmlElement& root) {
    const PacketMapper in(root);
    const AnswerPacket answer(u"KS", u"KURUMSORGULA", false);
    // The institutions get a KURUMLAR element around them, which keeps them together even if there
    // are none.
    in.CopyEach(answer.content.Add(u"KURUMLAR"), u"KURUM", in.AllElements(u"KURUM"), u"KOD AD"_s);
    return answer.document.ToText();
}

// Exchange picks the call by function. The answers to the three orders and to zbfCariUpdate go
// back as the component gave them, while the others are first converted to packets.
class TTEBBankProcess : public TZelBankProcess {
public:
    using TZelBankProcess::TZelBankProcess;

private:
    // The numbers that the component uses for the types of requests.
    enum Type { ChequeOutcome, Cheques, Salaries, AutomaticPayments, Payments, PaymentOutcome, FirmCheques };

    // Fills the document argument of CA_Start for requests that have no document to send. With
    // IBAN, the element is bos with the attribute IBAN="1" and the text 0.
    static QString Placeholder(bool withIban) {
        return uR"(<?xml version="1.0"?><bos%1>0</bos>)"_s.arg(withIban ? uR"( IBAN="1")" : u"");
    }
    QString QueryValue(QStringView name) const { return Input().Root().Child(u"SORGU").Child(name).Text(); }

    // Uses the same engine function as Query, but leaves the date range empty and passes 0 for
    // branch and account, because the details are in the document.
    QString Start(Type type, const QString& document) {
        return CallEngine(u"CA_Start"_s, {QString(), QString(), 0, u"0"_s, document, int(type)});
    }
    // Here the criteria travel as arguments, read from the packet's SORGU element. All queries
    // except ChequeOutcome announce IBAN through the document argument.
    QString Query(Type type) {
        return CallEngine(u"CA_Start"_s,
                          {QueryValue(u"TARIH1"), QueryValue(u"TARIH2"), int(TextToIntStrict(QueryValue(u"SUBE"))),
                           QueryValue(u"HESAPNO"), Placeholder(type != ChequeOutcome), int(type)});
    }

    QString SendEFTSorgu() {
        const QString bank = QueryValue(u"BANKA"), branch = QueryValue(u"SUBE");
        // Asks for all banks only if both fields are empty. With just a bank given, EFTQuery runs
        // with an empty branch.
        const QString answer = bank.isEmpty() && branch.isEmpty() ? CallEngine(u"EFTAll"_s, {})
                                                                  : CallEngine(u"EFTQuery"_s, {bank, branch});
        return ConvertAnswer(answer, [](const XmlElement& root) {
            return ConvertEFTAnswer(root.Descendants(u"BANKA"),
                                    [](const XmlElement& one) { return one.Descendants(u"SUBELER"); });
        });
    }

    QString SendKurumSorgula() {
        QString answer;
        // Only the call is inside the try, so an error during conversion keeps its own message and
        // is not reported as a missing function of the component.
        try {
            answer = CallEngine(u"Kurum_Yukle"_s, {});
        } catch (const Exception& error) {
            throw Exception(
                u"Online kurum bilgileri yükleme fonksiyonu, sistemdeki otomasyon nesnesi tarafından desteklenmiyor."_s +
                error.Message());
        }
        return ConvertAnswer(answer, ConvertKurumSorgulaAnswer);
    }

    // Each case pairs a request type with the matching builder or converter. They must be changed
    // together, since the component learns the kind of request only from the number passed with
    // it.
    QString Exchange() override {
        const XmlElement packet = Input().Root();
        switch (ZelFunctionId()) {
            case zbfTahsilatCekleri: return Start(Cheques, TahsilCekleri(packet).ToText());
            case zbfMaasOdemeleri: return Start(Salaries, MaasOdemeleri(packet).ToText());
            case zbfOdemeDetaylari: return Start(Payments, OdemeDetaylari(packet).ToText());
            case zbfCekAkibet: return ConvertAnswer(Query(ChequeOutcome), ConvertCekAkibetAnswer);
            case zbfOdemeAkibet: return ConvertAnswer(Query(PaymentOutcome), ConvertOdemeAkibetAnswer);
            case zbfOtomatikOdeme: return ConvertAnswer(Query(AutomaticPayments), ConvertOtomatikOdemeAnswer);
            case zbfFirmaCekleri:
                return ConvertAnswer(Start(FirmCheques, Placeholder(false)), ConvertFirmaCekleriAnswer);
            case zbfEFT: return SendEFTSorgu();
            // Sends the packet's original text without building a request from it.
            case zbfCariUpdate: return CallEngine(u"CariUpdates"_s, {InputXML()});
            case zbfKurumSorgula: return SendKurumSorgula();
            case zbfExtre: break;  // the component offers no account statements
        }
        // Reached for zbfExtre and for any value without a case; the caller then gets an empty
        // text.
        return {};
    }
};

// Runs during static initialization and makes this class the process for sbTEB.
[[maybe_unused]] const bool isRegistered = TZelBankProcess::Register<TTEBBankProcess>(sbTEB);

}  // namespace
