#include <gmock/gmock.h>

#include "framework/foundation/messages.h"
#include "module/common/identity_service.h"
#include "module/sgk_online/services/sgk_services.h"
#include "module/sgk_online/tests/declaring_company.h"
#include "platform/web/trusted_certificate.h"
#include "tests/support/local_http_server.h"

using testing::HasSubstr;

namespace {

class Services : public DeclaringCompany {
protected:
    Services() {
        for (const QString& host : {u"NufusSunucusu"_s, u"KimlikSunucusu"_s, u"SgkSunucusu"_s})
            SetInstallationSetting(host, Server.Host());
        for (const QString& name :
             {u"NufusAdAlani"_s, u"KimlikAdAlani"_s, u"SgkIseGirisAdAlani"_s, u"SgkIstenCikisAdAlani"_s})
            SetInstallationSetting(name, u"http://servis.example/WS"_s);
    }
    void Answer(const QString& result) {
        const std::lock_guard lock(mutex_);
        result_ = result;
    }
    std::string LastRequestBody() const { return Server.Requests().back().Body.toStdString(); }

    std::mutex mutex_;
    QString result_;
    const TrustedCertificate trusted_{LocalServer::Certificate()};
    LocalHttpServer Server{[this](const HeardRequest& request) {
                               const std::lock_guard lock(mutex_);
                               return request.Method == u"GET" ? HttpResponse{404}
                                                               : SoapAnswer(u"<Response>%1</Response>"_s.arg(result_));
                           },
                           LocalHttpServer::Enciphered};
};

TEST_F(Services, IdentityQuestionIsAnsweredByTheRegistry) {
    IdentityQuestion person{.number = 10000000146, .name = u"ŞÜKRÜ"_s, .surname = u"IŞIK"_s, .birth = {1990, 5, 17}};
    Answer(u"<TCKimlikNoDogrulaResult>true</TCKimlikNoDogrulaResult>"_s);
    EXPECT_EQ(IdentityService(person), IdentityAnswer::Matches);
    EXPECT_THAT(LastRequestBody(),
                HasSubstr("<TCKimlikNoDogrula xmlns=\"http://servis.example/WS\"><TCKimlikNo>10000000146</TCKimlikNo>"
                          "<Ad>ŞÜKRÜ</Ad><Soyad>IŞIK</Soyad><DogumYili>1990</DogumYili>"));
    EXPECT_EQ(Server.Requests().back().Headers.at(u"soapaction"_s), u"\"http://servis.example/WS/TCKimlikNoDogrula\"");

    person.isForeigner = true;
    EXPECT_THROW(IdentityService(person), EWebError);  // the answer has no verdict for a foreigner
    Answer(u"<YabanciKimlikNoDogrulaResult>false</YabanciKimlikNoDogrulaResult>"_s);
    EXPECT_EQ(IdentityService(person), IdentityAnswer::Differs);
    EXPECT_THAT(LastRequestBody(), HasSubstr("<DogumGun>17</DogumGun><DogumAy>5</DogumAy><DogumYil>1990</DogumYil>"));
    EXPECT_EQ(Server.Requests().back().Path, u"/Service/KPSPublicYabanciDogrula.asmx");

    SetInstallationSetting(u"NufusSunucusu"_s, u"127.0.0.1:1"_s);
    EXPECT_EQ(IdentityService(person), IdentityAnswer::Unreachable);
    SetInstallationSetting(u"NufusSunucusu"_s, {});
    EXPECT_THAT([&] { IdentityService(person); }, testing::ThrowsMessage<EZelvarWarning>(HasSubstr("NufusSunucusu")));
}

TEST_F(Services, IdentityRecordHasTheOwnersName) {
    EXPECT_FALSE(IdentityRecordService(u"M1"_s, 10000000146));
    Answer(u"<KimlikBilgisiOkuResult><Adi>ALİ</Adi><SoyAdi>VELİ</SoyAdi></KimlikBilgisiOkuResult>"_s);
    const auto owner = IdentityRecordService(u"M1"_s, 10000000146);
    EXPECT_EQ(owner.value().SoyAdi, u"VELİ");
    EXPECT_EQ(owner->DogumYili, 0);
    EXPECT_THAT(LastRequestBody(),
                HasSubstr("<MusteriNumarasi>M1</MusteriNumarasi><TCKimlikNo>10000000146</TCKimlikNo>"));
}

TEST_F(Services, EntriesAndExitsAreReadFromSgk) {
    const kullaniciBilgileri user{u"ali"_s};
    Answer(
        u"<tckimlikNoTarihileiseGirisSorgulaReturn><hatakodu>0</hatakodu><iseGirisKayitlari><girisTarihi>02.03.2023"
        "</girisTarihi><idariParaCezasi>12.5</idariParaCezasi></iseGirisKayitlari></"
        "tckimlikNoTarihileiseGirisSorgulaReturn>"
        "<istenCikisPdfDokumReturn><hatakodu>0</hatakodu><pdfByteArray>JVBERg==</pdfByteArray></"
        "istenCikisPdfDokumReturn>"
        "<istenCikisDonemVeGunSayisiBulReturn><islemSonucu>0</islemSonucu><oncekiDonemGunSayisi>28</"
        "oncekiDonemGunSayisi>"
        "</istenCikisDonemVeGunSayisiBulReturn>"_s);
    const auto entries = GetWS_SgkIseGiris().tckimlikNoTarihileiseGirisSorgula(user, 146, u"02.03.2023"_s);
    EXPECT_EQ(entries.value().kayitlar.at(0).idariParaCezasi, 12.5);
    EXPECT_THAT(LastRequestBody(),
                HasSubstr("</kullaniciBilgileri><tcKimlikNo>146</tcKimlikNo><iseGirisTarihi>02.03.2023"
                          "</iseGirisTarihi></tcKimlikTarihtenIseGirisSorParametre>"));
    const WS_SgkIstenCikis exits = GetWS_SgkIstenCikis();
    EXPECT_EQ(exits.istenCikisPdfDokum(user, 77).value().pdfByteArray, "%PDF");
    EXPECT_THAT(LastRequestBody(), HasSubstr("</kullanici><referansKodu>77</referansKodu>"));
    EXPECT_EQ(exits.istenCikisDonemVeGunSayisiBul(user, 146, u"15.03.2023"_s).value().oncekiDonem.GunSayisi, 28);
    EXPECT_FALSE(exits.tckimlikNoileistenCikisSorgula(user, 146));
}

}  // namespace
