// Sends orders and queries to Akbank's web service.

#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "module/banks/online/ak_bank_answers.h"
#include "module/banks/online/packet_mapper.h"
#include "module/banks/online/zel_bank_process.h"
#include "module/common/payroll_session.h"
#include "platform/runtime/clock.h"
#include "platform/runtime/number_text.h"

namespace {

using Logic = BankOnlineBusinessLogic;

// Raised for a value that Akbank would not accept. The request is then not sent.
EXCEPTION_CLASS(EValueRefused, Exception);

// Creates a check that refuses empty values. An `exactLength` of 0 allows any length.
auto CheckValue(const QString& caption, int exactLength = 0) {
    return [=](const QString& value) {
        if (value.isEmpty()) throw EValueRefused(caption + u" değerinin kullanılması zorunludur, boş geçilemez."_s);
        if (exactLength > 0 && value.size() != exactLength)
            throw EValueRefused(u"%1 değeri %2 haneli olmalıdır."_s.arg(caption).arg(exactLength));
        return value;
    };
}

// Akbank reads the last two digits as kuruş, so a third decimal would make the amount ten times as high.
QString WithImpliedDecimals(const QString& amount) {
    const QStringList parts = amount.trimmed().split(ProcessFormat().decimalSeparator);
    if (parts.size() > 2 || parts.value(1).size() > 2)
        throw EValueRefused(u"Tutarda virgülden sonra en çok iki hane olabilir."_s);
    return amount.trimmed().isEmpty() ? QString() : parts[0] + parts.value(1).leftJustified(2, u'0');
}

QString ToYYMMDD(const QString& date) {
    return date.trimmed().isEmpty() ? QString() : FormatDateTime(u"yymmdd"_s, TextToDate(date.trimmed()));
}

XmlDocument NewRequest(QStringView type) {
    XmlDocument request = XmlDocument::Parse(uR"(<?xml version="1.0"?><XMLPacket IBAN="1"/>)"_s);
    request.Root().Add(u"TYPE", type);
    return request;
}

class TAkBankProcess : public TZelBankProcess {
public:
    using TZelBankProcess::TZelBankProcess;

private:
    void Trace(const QString& step) { Log(u"#AkBankProcess - "_s + step); }

    // Reads the company's code at Akbank for this kind of request.
    QString GetURF(const QString& kind) {
        Trace(u"URF degeri aliniyor..."_s);
        QString URF;
        if (kind == u"MO") {
            URF = ReadText(Sql(u"SELECT S_YEDEK1 FROM TBLBANKA_SUBE WHERE BANKAKODU=%1 AND S_YEDEK1 IS NOT NULL AND "
                               u"(S_YEDEK1<>%2)",
                               u"046", QString()))
                      .value_or(QString());
        } else {
            TBankOnlineParamRW URFParamRW;
            URFParamRW.PrepareParams();
            URF = URFParamRW.ReadParam({PayrollSession().Isletme_Kodu, kind});
        }
        Trace(u"URF degeri okundu: "_s + URF);
        if (URF.isEmpty()) Fail(u"İşlem için gereken URF bilginiz boş geldi; lütfen URF bilginizi kontrol ediniz."_s);
        return URF;
    }

    // --- Orders ---

    QString SendMaasOdemeleri() {
        const PacketMapper in(Input().Root(), {{u"yymmdd"_s, ToYYMMDD}, {u"implied"_s, WithImpliedDecimals}});
        const XmlDocument request = NewRequest(u"MOD");
        request.Root().Add(u"URF", GetURF(u"MO"_s));
        const QString movement =
            u"gecerlilikTarihi=/PERMAAS/GONDEREN/ODEMETARIH:dateIn:yymmdd aciklamaKodu='0 subeKodu=%1:2-4 "
            u"hesapTipi='000 "
            "hesapNo=%2 hesapSiraNo='00 gondermeTarihi='%3 meblag=%4:implied toplamHareketSayisi=%5"_s;
        const QString today = FormatDateTime(u"yymmdd"_s, Today());
        in.Fill(request.Root().Add(u"MODBaslik"), in.ElementAt(u"PERMAAS"),
                u"GUID= "_s +
                    movement.arg(u"GONDEREN/SUBE", u"GONDEREN/HESAPNO", today, u"MAASTRAIL/TOPLAM", u"MAASTRAIL/ADET"));
        in.FillEach(request.Root().Add(u"MODDetaylar"), u"MODDetay",
                    in.ElementAt(u"PERMAAS/MAASLIST").Descendants(u"MAAS"),
                    movement.arg(u"HEDEFSUBE", u"HEDEFHESAP", today, u"TUTAR", u"'00000"));
        return CallWebService(u"MaasOdemeDosyasi"_s, request.ToText());
    }

    QString SendOdemeDetaylari() {
        Trace(u"Online odeme baslatiliyor..."_s);
        // A number of eleven digits is a person's identity number, which must not be cut.
        const auto taxNumber = [](const QString& number) { return number.size() == 11 ? number : number.left(10); };
        const PacketMapper in(Input().Root(), {{u"taxNumber"_s, taxNumber},
                                               {u"name"_s, CheckValue(u"Alıcı Adı"_s)},
                                               {u"amount"_s, CheckValue(u"Tutar"_s)}});
        const XmlDocument request = NewRequest(u"TOD");
        const XmlElement header = request.Root().Add(u"TODBaslik"), details = request.Root().Add(u"TODDetaylar");
        Trace(u"TODBaslik olusturuluyor..."_s);
        header.Add(u"URF", GetURF(u"TO"_s));
        header.Add(u"dosyaTarihi", FormatDateTime(u"ddmmyyyy"_s, Today()));
        header.Add(u"GUID");
        Trace(u"TODDetaylar olusturuluyor..."_s);
        const std::vector<XmlElement> payments = in.AllElements(u"ODEME");
        for (const XmlElement& payment : payments) {
            const XmlElement made = in.Fill(
                details.Add(u"TODDetay"), payment,
                u"bankaKodu=%1:4 subeKodu=%1:5-9 hesapNo=%1:10-16 ozelAlan=%1:17-26 farkSubeKodu='00 farkHesapNo='00 "
                "aliciVergiNo=ALICIVERGINO:taxNumber karsiBankaKodu=HEDEFHESAP:4 karsiSubeKodu=HEDEFHESAP:5-9 "
                "karsiHesapNo=HEDEFHESAP:10-26 saticiMusteriNo= aliciAdi=ALICIUNVAN:40:name aliciAdres=ALICIADRES:40 "
                "aliciTelefon=ALICITELNO:15 aliciVergiDaire=ALICIVERGID:20 aliciBabaAdi= aciklama=ACIKLAMA:40 "
                "referans=FIRMREF:16 parametre= tutar=TUTAR:pointOut:amount paraBirimi='TRL "
                "islemTarihi=/ODEMEDETAY/MUSTERI/ODEMETAR:dateOut islemKodu='00 durumKodu='00 "
                "alacakliIban=HEDEFHESAP:26"_s.arg(u"/ODEMEDETAY/MUSTERI/HESAPNO"));
            if (payment.Find(u"ODEMEACIKLAMA")) in.Fill(made, payment, u"OdemeAciklama=ODEMEACIKLAMA:100"_s);
        }
        Trace(u"toplamAdet olusturuluyor..."_s);
        request.Root().Add(u"TODToplam").Add(u"toplamAdet", QString::number(payments.size()));
        return CallWebService(u"TOSOdemeDosyasi"_s, request.ToText());
    }

    QString SendTahsilCekleri() {
        const PacketMapper in(Input().Root(), {{u"number"_s, CheckValue(u"Çek No"_s, 7)}});
        const XmlDocument request = NewRequest(u"TCD");
        request.Root().Add(u"URF", GetURF(u"TC"_s));
        request.Root().Add(u"GUID");
        const XmlElement details = request.Root().Add(u"TCTDetaylar"), sender = in.ElementAt(u"TAHCEK/GONDEREN");
        const QString key = sender.Child(u"BANKA").Text().rightJustified(4, u'0').mid(1, 3) + u'-' +
                            sender.Child(u"SUBE").Text().rightJustified(5, u'0').mid(1, 4);
        for (int position = 0; const XmlElement& cheque : in.AllElements(u"CEK")) {
            const XmlElement made = details.Add(u"TCTDetay");
            made.Add(u"bankaAnahtari", key);
            in.Fill(
                made, cheque,
                u"bankaHesapNo=/TAHCEK/GONDEREN/TAHHESAP:26 sirketKodu= maliYil= belgeNo= kalemNo= "
                "bordroNo=/TAHCEK/GONDEREN/BORDRO kayitTarihi= vadeTarihi=CEKVADE:dateOut portfoyKodu= "
                "hesapNo=CEKHESAP "
                "musteriKodu= bankaKodu=CEKBANKA:2-4 subeKodu=CEKSUBE:2-5 manyetikHesapNo=CEKHESAP cekNo=CEKNO:number "
                "cekRefNo=CEKREFNO tutar=CEKTUTAR:pointOut paraBirimi= cekSayisi='%1 kesideYeri=CEKKESYER "
                "bankaBordroNo= tahsilatTarihi= durumKodu="_s.arg(position++));
        }
        return CallWebService(u"CekDosyaYukleme"_s, request.ToText());
    }

    // --- Queries, whose XML is written as a text ---

    QString QueryValue(QStringView name, int length = -1) const {
        return Input().Root().Child(u"SORGU").Child(name).Text().left(length).toHtmlEscaped();
    }

    QString SendCekAkibet() {
        const QString request =
            uR"(<?xml version="1.0"?><XMLPacket IBAN="1">  <TYPE>TCA</TYPE> <URF>%1</URF> <portfoyHesabi>%2</portfoyHesabi>)"
            " <baslangicTarih>%3</baslangicTarih> <bitisTarih>%4</bitisTarih> <bankaKodu/> <subeKodu/> <cekNo/> "
            "<cekHesap/>"
            "</XMLPacket>"_s.arg(GetURF(u"TC"_s).toHtmlEscaped(), QueryValue(u"HESAPNO", 26), QueryValue(u"TARIH1"),
                                 QueryValue(u"TARIH2"));
        return CallWebService(u"CekAkibetSorgulama"_s, request, AkBankAnswers::ConvertCekAkibetAnswer);
    }

    QString SendFirmaCekleri() {
        const QString request =
            uR"(<?xml version="1.0" ?><XMLPacket IBAN="1"> <TYPE>TCE</TYPE><URF>%1</URF><tarih>%2</tarih></XMLPacket>)"_s
                .arg(GetURF(u"TC"_s).toHtmlEscaped(), DateToText(Today()));
        return CallWebService(u"CekEnvanterSorgulama"_s, request, AkBankAnswers::ConvertFirmaCekleriAnswer);
    }

    QString SendOdemeAkibet() {
        try {
            TextToIntStrict(QueryValue(u"SUBE"));
        } catch (const EConvertError& error) {
            ShowMessageBox(u"Şube kodu bilgisi hatalı.\r\n"_s + error.Message(),
                           ErrorMessage);  // no reason to stop, since the request doesn't contain the branch
        }
        const QString request =
            uR"(<?xml version="1.0"?> <XMLPacket IBAN="1">  <TYPE>TOA</TYPE> <URF>%1</URF>)"
            " <baslangicTarihi>%2</baslangicTarihi> <bitisTarihi>%3</bitisTarihi></XMLPacket>"_s.arg(
                GetURF(u"TO"_s).toHtmlEscaped(), QueryValue(u"TARIH1"), QueryValue(u"TARIH2"));
        return CallWebService(u"TOSAkibetSorgulama"_s, request, AkBankAnswers::ConvertOdemeAkibetAnswer);
    }

    // --- Calls of the bank's service ---

    // An answer without an errType means that the order was accepted, unless it contains states with descriptions.
    QString CheckErrType(const XmlElement& answer, const QString& text) const {
        if (!answer.Descendants(u"errType").empty()) return text;
        QStringList objections;
        if (!answer.Descendants(u"durumKodu").empty())
            for (const XmlElement& description : answer.Descendants(u"durumAciklama"))
                objections.append(description.Text());
        return objections.isEmpty() ? Logic::CreateErrNoneXML(ZelFunctionId()) : Logic::CreateErrorXML({}, objections);
    }

    QString CallWebService(const QString& operation, const QString& request,
                           QString (*convert)(const XmlElement&) = nullptr) {
        SoapClient service = Service(u"Akbank"_s, u"/Zelvar/AkbankAffliateWS_Zelvar.asmx"_s);
        service.Namespace += u"/IslemBankaciligi/AkbankAffliateWS_Zelvar"_s;
        Trace(u"Web servisine XML geciriliyor..."_s);
        QString answer;
        try {
            const SoapElement response = Send(service, {operation, {}, {{u"inputString"_s, request}}});
            if (!response.Children.empty()) answer = response.Children.front().Text;
        } catch (const EWebError& error) {
            Trace(u"Web servisinde hata!!!"_s);
            Trace(u"Hata mesaji: \r\n"_s + error.Message());
            Fail(u"Akbank Web Servisi çalışırken hata oluştu!\r\nHata Mesajı: \r\n"_s + error.Message());
        }
        const std::optional<XmlDocument> document = Logic::LoadAnswer(answer);
        if (!document) {
            Trace(u"Web servisinden bos XML geldi!!!"_s);
            return ReportMissingAnswer(BankAnswerEmptyText);
        }
        Trace(u"Web servisinden gelen XML kaydedildi, format donusturuluyor..."_s);
        return convert ? ConvertAnswer(answer, convert) : CheckErrType(document->Root(), answer);
    }

    QString Exchange() override {
        Trace(u"Process basladi..."_s);
        try {
            switch (ZelFunctionId()) {
                case zbfCekAkibet: return SendCekAkibet();
                case zbfTahsilatCekleri: return SendTahsilCekleri();
                case zbfOdemeDetaylari: return SendOdemeDetaylari();
                case zbfFirmaCekleri: return SendFirmaCekleri();
                case zbfOdemeAkibet: return SendOdemeAkibet();
                default: return SendMaasOdemeleri();
            }
        } catch (const EValueRefused& refusal) {
            return Logic::CreateErrorXML({}, {refusal.Message()});
        }
    }
};

[[maybe_unused]] const bool isRegistered = TZelBankProcess::Register<TAkBankProcess>(sbAkBank);

}  // namespace
