// Dışbank's component accepts our own packets, but with shortened texts and its own formats of dates and amounts.

#include "module/banks/online/packet_mapper.h"
#include "module/banks/online/zel_bank_process.h"
#include "platform/runtime/number_text.h"

namespace {

using Logic = BankOnlineBusinessLogic;

// The names of an order's elements, from the sender to the totals, with the PacketMapper tables that fill them.
struct OrderLayout {
    QString operation, content;
    QString sender, senderTable;
    QString list, entry, entryTable;
    QString trailer;
};

const std::map<TZelBankFunctions, OrderLayout> Orders = {
    {zbfTahsilatCekleri,
     {u"runTahsilCek"_s, u"TAHCEK"_s, u"GONDEREN"_s, u"UNVAN BANKA SUBE TAHHESAP:26 TARIH:dateOut BORDRO:20"_s,
      u"TAHCEKLIST"_s, u"CEK"_s,
      u"CEKNO:8 CEKBANKA:4 CEKSUBE:5 CEKHESAP:15 CEKVADE:dateOut CEKTUTAR:pointOut:20 CEKBORCLU:30 CEKREFNO:20 "
      "CEKKESYER:30 CEKVKN:10"_s,
      u"CEKTRAIL"_s}},
    {zbfMaasOdemeleri,
     {u"runPersonelMaas"_s, u"PERMAAS"_s, u"GONDEREN"_s,
      u"UNVAN:25 BANKA:4 SUBE:5 MUSTERINO HESAPNO:26 ODEMETARIH:dateOut ODEMESAAT:dateOut SIFRE"_s, u"MAASLIST"_s,
      u"MAAS"_s,
      u"PERSONELNO HEDEFBANKA:4 HEDEFSUBE:5 HEDEFHESAP:26 PARAKODU:3 TUTAR:pointOut:20 ACIKLAMA:25 FIRMREF:20"_s,
      u"MAASTRAIL"_s}},
    {zbfOdemeDetaylari,
     {u"runOdeme"_s, u"ODEMEDETAY"_s, u"MUSTERI"_s,
      u"UNVAN:25 BILGI BANKA:4 SUBE:5 MUSTERINO:8 HESAPNO ODEMETAR:dateOut ODEMESAAT:dateOut KURUSHESABI:8"_s,
      u"ODEMELIST"_s, u"ODEME"_s,
      u"HEDEFBANKA:4 HEDEFSUBE:5 HEDEFHESAP:26 PARAKODU='TRL TUTAR:pointOut:20 ACIKLAMA:50 FIRMREF:20 ALICIUNVAN:50 "
      "ALICIADRES:50 ALICITELNO:10 ALICIVERGINO:10 ALICIVERGID:30"_s,
      u"ODEMETRAIL"_s}},
};

QString ConvertCekAkibetAnswer(const XmlElement& root) {
    const PacketMapper in(root);
    const AnswerPacket answer(u"CA", u"CEKAKIBET", false);
    in.Fill(answer.content.Add(u"ALAN"), in.ElementAt(u"CEKAKIBET/ALAN"),
            u"UNVAN BANKA SUBE HESAP BASLANGICTARIH:dateIn BITISTARIH:dateIn"_s);
    for (const QChar letter : u"KTM"_s) {
        const QString name = WithNamePrefix(letter, u"CEK"_s);
        in.CopyEach(
            answer.content, name, in.AllElements(name),
            WithNamePrefix(letter,
                           u"CEKNO CEKBANKA CEKSUBE CEKHESAP CEKTUTAR:pointIn CEKVADE:dateIn CEKSONUCTAR:dateIn "
                           "CEKMUSBRD CEKMUSREF CEKKESIDECI"_s));
    }
    for (const QStringView trailer : {u"KCEKTRAIL"_s, u"TCEKTRAIL"_s, u"MCEKTRAIL"_s, u"CEKAKTRAIL"_s})
        in.CopyEach(answer.content, trailer, in.AllElements(trailer), u"ADET TOPLAM=TUTAR:pointIn"_s);
    return answer.document.ToText();
}

QString ConvertOdemeAkibetAnswer(const XmlElement& root) {
    const PacketMapper in(root);
    const AnswerPacket answer(u"OA", u"ODEMEAKIBET", true);
    in.Fill(answer.content.Add(u"MUSTERI"), in.ElementAt(u"ODEMEAKIBET/MUSTERI"),
            u"UNVAN BANKA SUBE HESAPNO OLUSTAR=ISLEMTAR:dateIn"_s);
    in.CopyEach(
        answer.content, u"ODEME", in.AllElements(u"ODEME"),
        u"HEDEFBANKA HEDEFSUBE HEDEFHESAP PARAKODU TUTAR:pointIn ACIKLAMA FIRMREF ODEMEDUR ISLEMTAR=ISLEMTARIHI:dateIn"_s);
    in.Copy(answer.content.Add(u"ODETRAIL"), in.ElementAt(u"ODEMEAKIBET/ODETRAIL"), u"ADET TOPLAM=TUTAR:pointIn"_s);
    return answer.document.ToText();
}

QString ConvertBanks(const XmlElement& root) {
    return ConvertEFTAnswer(root.Child(u"EFTBANKA").Descendants(u"BANKA"),
                            [](const XmlElement& bank) { return bank.Find(u"SUBELER").Descendants(u"SUBE"); });
}

class TDisBankProcess : public TZelBankProcess {
public:
    using TZelBankProcess::TZelBankProcess;

private:
    QString SendOrder(const OrderLayout& layout) {
        const PacketMapper in(Input().Root());
        const XmlElement from = in.ElementAt(layout.content);
        const XmlDocument request = XmlDocument::Parse(
            uR"(<?xml version="1.0" encoding="windows-1254"?><ZELBANKPACKET%1/>)"_s.arg(Logic::GetIbanAttribute()));
        request.Root().Add(u"PACKETTYPE", PacketTypes[ZelFunctionId()]);
        const XmlElement content = request.Root().Add(layout.content);
        in.Fill(content.Add(layout.sender), from.Child(layout.sender), layout.senderTable);
        in.FillEach(content.Add(layout.list), layout.entry, in.AllElements(layout.entry), layout.entryTable);
        in.Fill(content.Add(layout.trailer), from.Child(layout.trailer), u"ADET TOPLAM:pointOut:20"_s);
        return CallEngine(layout.operation, {request.ToText()});
    }

    // Builds the query as text to keep its exact blanks, since the component has never received others.
    QString SendQuery(const QString& operation, const QString& head) {
        const auto queryValue = [this](QStringView name) { return Input().Root().Child(u"SORGU").Child(name).Text(); };
        return CallEngine(
            operation,
            {QString(head + u"<TARIH1>%1</TARIH1>    <TARIH2>%2</TARIH2>    <SUBE>%3</SUBE>    "
                            "<HESAPNO>%4</HESAPNO>  </SORGU></ZELBANKPACKET>"_s.arg(
                                Logic::sentDateFormat(queryValue(u"TARIH1")),
                                Logic::sentDateFormat(queryValue(u"TARIH2")),
                                QString::number(TextToIntStrict(queryValue(u"SUBE"))).rightJustified(3, u'0'),
                                queryValue(u"HESAPNO").toHtmlEscaped()))});
    }

    QString Exchange() override {
        if (IsOrder(ZelFunctionId())) return SendOrder(Orders.at(ZelFunctionId()));
        if (ZelFunctionId() == zbfEFT) return ConvertAnswer(CallEngine(u"runSubeSorgu"_s, {InputXML()}), ConvertBanks);
        if (ZelFunctionId() == zbfCekAkibet)
            return ConvertAnswer(SendQuery(u"runCekAkibet"_s,
                                           u"<ZELBANKPACKET%1>  <PACKETTYPE>CekAkibet</PACKETTYPE>  <SORGU>     "_s.arg(
                                               Logic::GetIbanAttribute())),
                                 ConvertCekAkibetAnswer);
        return ConvertAnswer(
            SendQuery(u"runOdemeAkibet"_s,
                      uR"(<ZELBANKPACKET IBAN="1">   <PACKETTYPE>OdemeAkibet</PACKETTYPE>  <SORGU>     )"_s),
            ConvertOdemeAkibetAnswer);
    }
};

[[maybe_unused]] const bool isRegistered = TZelBankProcess::Register<TDisBankProcess>(sbDisBank);

}  // namespace
