#include "module/banks/online/ak_bank_answers.h"

#include "module/banks/online/packet_mapper.h"
#include "platform/runtime/number_text.h"

namespace {

struct Trailer {
    int count = 0;
    double sum = 0;

    void Add(const XmlElement& record) {
        ++count;
        sum +=
            TextToFloatStrict(record.Child(u"tutar").Text().trimmed().replace(u',', u'.'), FormatSettings::Invariant());
    }
};

QString WithComma(const QString& amount) { return amount.trimmed().replace(u'.', u','); }

// Joins a bank code, a branch code of five digits and an account number.
QString CombinedAccount(const XmlElement& record, QStringView bank, QStringView branch, QStringView account) {
    return record.Child(bank).Text() + record.Child(branch).Text().rightJustified(5, u'0') +
           record.Child(account).Text();
}

}  // namespace

// The amounts in this packet have a decimal comma, whatever separator the session uses.
QString AkBankAnswers::ConvertCekAkibetAnswer(const XmlElement& root) {
    static const std::map<QString, QChar> classes = {{u"02"_s, u'T'}, {u"03"_s, u'M'}, {u"04"_s, u'K'}};
    const PacketMapper in(root, {{u"comma"_s, WithComma}});
    const AnswerPacket answer(u"CA", u"CEKAKIBET", true);
    in.Fill(
        answer.content.Add(u"ALAN"), root,
        u"UNVAN= BANKA=portfoyHesabi:4 SUBE=portfoyHesabi:5-9 HESAPNO=portfoyHesabi:10-16 OZELALAN=portfoyHesabi:17-26 "
        "BASLANGICTARIH=baslangicTarih:dateOut BITISTARIH=bitisTarih:dateOut"_s);
    std::map<QChar, Trailer> classTotals;
    Trailer grandTotal;
    for (const XmlElement& cheque : in.ElementAt(u"TCTDetaylar").Descendants(u"TCTDetay")) {
        const auto found = classes.find(cheque.Child(u"durumKodu").Text());
        if (found == classes.end()) continue;
        const QChar letter = found->second;
        in.Fill(answer.content.Add(WithNamePrefix(letter, u"CEK"_s)), cheque,
                WithNamePrefix(letter,
                               u"CEKNO=cekNo CEKBANKA=bankaKodu CEKSUBE=subeKodu CEKHESAP= CEKTUTAR=tutar:comma "
                               "CEKVADE=vadeTarihi:dateIn CEKSONUCTAR=tahsilatTarihi:dateIn CEKMUSBRD=bankaBordroNo "
                               "CEKMUSREF=cekRefNo CEKKESIDECI=kesideYeri"_s));
        classTotals[letter].Add(cheque);
        grandTotal.Add(cheque);
    }
    const auto write = [&answer](const QString& name, Trailer totals) {
        const XmlElement trailer = answer.content.Add(name);
        trailer.Add(u"ADET", QString::number(totals.count));
        trailer.Add(u"TOPLAM", WithComma(FloatToText(totals.sum, FormatSettings::Invariant())));
    };
    for (const QChar letter : u"KTM"_s) write(WithNamePrefix(letter, u"CEKTRAIL"_s), classTotals[letter]);
    write(u"CEKAKTRAIL"_s, grandTotal);
    return answer.document.ToText();
}

QString AkBankAnswers::ConvertFirmaCekleriAnswer(const XmlElement& root) {
    const PacketMapper in(root);
    const AnswerPacket answer(u"FC", u"FIRCEKROOT", true);
    const std::vector<XmlElement> cheques = in.ElementAt(u"TCEToplam/kayitSayisi").Text() == u"0"
                                                ? std::vector<XmlElement>()
                                                : in.ElementAt(u"TCDEDetaylar").Children();
    const XmlElement firm = answer.content.Add(u"FIRCEK");
    const XmlElement sender = firm.Add(u"GONDEREN");
    if (!cheques.empty())
        in.Fill(sender, cheques.front(),
                u"UNVAN= CARIKOD= BANKA=hesapNo:4 SUBE=hesapNo:5-9 TAHHESAP=hesapNo:10-16 OZELALAN=hesapNo:17-26 "
                "TARIH=kesideTarihi:dateIn TAHSILNO="_s);
    in.FillEach(
        firm.Add(u"FIRCEKLIST"), u"CEK", cheques,
        u"CEKNO=cekNo CEKBANKA=cekHesapNo:4 CEKBANKAADI= CEKSUBE=cekHesapNo:5-9 CEKHESAP=cekHesapNo:10-26 CEKMICR= "
        "CEKVADE=vadeTakasTarihi:dateIn CEKTUTAR=tutar:pointIn CEKBORCLU= CEKPLASIYERKODU= PROJEKODU= AC= "
        "ALACAKLIIBAN=cekHesapNo:26"_s);
    in.Fill(firm.Add(u"CEKTRAIL"), in.ElementAt(u"TCEToplam"), u"ADET=kayitSayisi TOPLAM=tutarToplami"_s);
    return answer.document.ToText();
}

QString AkBankAnswers::ConvertOdemeAkibetAnswer(const XmlElement& root) {
    const PacketMapper in(root, {{u"four"_s, [](const QString& code) { return code.rightJustified(4, u'0'); }},
                                 {u"paid"_s, [](const QString& state) { return state == u"01" ? u"1"_s : u"0"_s; }}});
    const AnswerPacket answer(u"OA", u"ODEMEAKIBET", true);
    const std::vector<XmlElement> payments = in.AllElements(u"TOADetay");
    if (!payments.empty()) {
        const XmlElement& first = payments.front();
        const XmlElement customer =
            in.Fill(answer.content.Add(u"MUSTERI"), first, u"UNVAN= BANKA=subeKodu:four SUBE=hesapNo:5"_s);
        const QString account = CombinedAccount(first, u"bankaKodu", u"subeKodu", u"hesapNo").mid(9, 17);
        customer.Add(u"HESAPNO", account);
        customer.Add(u"OZELALAN", account.mid(16, 10));
        in.Fill(customer, root, u"OLUSTAR=TOABaslik/dosyaTarihi:dateIn"_s);
    }
    Trailer totals;
    for (const XmlElement& payment : payments) {
        const QString account = CombinedAccount(payment, u"karsiBankaKodu", u"karsiSubeKodu", u"karsiHesapNo");
        const XmlElement made =
            in.Fill(answer.content.Add(u"ODEME"), payment, u"HEDEFBANKA=karsiSubeKodu:four HEDEFSUBE=karsiHesapNo:5"_s);
        made.Add(u"HEDEFHESAP", account.mid(9, 17));
        in.Fill(made, payment,
                u"PARAKODU=paraBirimi TUTAR=tutar:pointIn ACIKLAMA=aciklama FIRMREF=referans ODEMEDUR=durumKodu:paid "
                "ISLEMTAR=islemTarihi:dateIn"_s)
            .Add(u"ALACAKLIIBAN", account);
        totals.Add(payment);
    }
    in.Fill(answer.content.Add(u"ODETRAIL"), root, u"ADET=TOAToplam/toplamAdet"_s)
        .Add(u"TOPLAM", FloatToText(totals.sum));
    return answer.document.ToText();
}
