#include "framework/foundation/error_text.h"

#include <gtest/gtest.h>

#include "tests/support/printers.h"

TEST(ErrorText, ClerkReadsReasonWithoutTechnicalDetails) {
    const QString statement = u"DBQuery : Qu_Sicil\r\nSQL : Update SICIL Set ADI='X'\r\nWhere SICILNO='1001'"_s;
    MarkAsErrorDetail(statement);
    const QString origin = u"\r\n\r\nFile Path=/opt/bordro/libmodule.so\r\nFile Ver=9.0.1.0"_s;
    const std::pair<QString, QString> cases[] = {
        {u"Hesap kodu bulunamadı."_s + origin, u"Hesap kodu bulunamadı."_s},
        {u"Kayıt yok.\r\nDLLName=/opt/bordro/ZorpDB.DLL"_s + origin, u"Kayıt yok."_s},
        {statement + u"\r\nDüzeltme hakkınız yok."_s, u"Düzeltme hakkınız yok."_s},
        {u"1001 AYŞE: "_s + statement + u"\r\n'SICIL.ADI' boş bırakılamaz.(ZelvarMS-23000,515)\r\n"_s + origin,
         u"1001 AYŞE: \r\nKayıt yapılmadı, çünkü zorunlu bir alan boş. Boş alanları doldurup yeniden deneyiniz."_s},
        {statement + u"\r\nŞu anda başka bir kullanıcı kayıt yapıyor: IŞIK. Biraz sonra yeniden deneyiniz."
                     "(ZelvarMS-HYT00,1222)\r\n"_s,
         u"Şu anda başka bir kullanıcı kayıt yapıyor: IŞIK. Biraz sonra yeniden deneyiniz."_s},
        {statement + u"\r\nTCP Provider: Error code 0x68(ZelvarMS-08S01,104)\r\n"_s,
         u"Veritabanı sunucusuna ulaşılamıyor. Biraz sonra yeniden deneyiniz."_s},
        {u"Veritabanı programın daha yeni bir sürümüyle oluşturulmuş. Önce programı güncelleyiniz: "
         "/srv/A.db(ZelvarMS-42000,948)\r\n"_s,
         u"Veritabanı programın daha yeni bir sürümüyle oluşturulmuş. Önce programı güncelleyiniz."_s},
        {u"Query timeout expired(ZelvarMS-HYT00,0)\r\n"_s,
         u"Veritabanı zamanında yanıt vermedi. Biraz sonra yeniden deneyiniz."_s},
        {u"Transaction (Process ID 52) was deadlocked.(ZelvarMS-40001,1205)\r\n"_s,
         u"Aynı anda başka bir kullanıcı da kayıt yaptığı için işleminiz kaydedilmedi. Yeniden deneyiniz."_s},
        {u"1001 AYŞE: Dosya yazılamadı: /srv/bordro/nisan.pdf\r\nDiskte yer kalmadı."_s,
         u"1001 AYŞE: Dosya yazılamadı: nisan.pdf\r\nDiskte yer kalmadı."_s},
        {u"SIRA_NO: 99999 sayısı buraya girilemez: -32768 ile 32767 arasında bir sayı giriniz"_s,
         u"99999 sayısı buraya girilemez: -32768 ile 32767 arasında bir sayı giriniz"_s},
        {u"Kayıt zaten var.\r\n\r\nDBQuery : Other\r\nSQL : Insert Into X\r\nValues (1)"_s, u"Kayıt zaten var."_s},
    };
    for (const auto& [text, plain] : cases) {
        const ErrorText split = SplitErrorText(text);
        EXPECT_EQ(split.plain, plain);
        EXPECT_EQ(split.details, text);
        EXPECT_EQ(split.detailsAddOnlyOrigin, text == cases[0].first || text == cases[1].first);
    }
    EXPECT_EQ(SplitErrorText(u"İşlem tamamlandı."_s).details, QString());
}
