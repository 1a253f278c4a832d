#include "framework/foundation/number_words.h"

#include <gtest/gtest.h>

#include "tests/support/company_session.h"
#include "tests/support/printers.h"

TEST(NumberWords, NumbersAreWrittenInTurkishAndEnglish) {
    const std::tuple<int, double, QString> turkish[] = {
        {0, 0, u"SIFIR"_s},
        {0, 10, u"ON"_s},
        {0, 100, u"YÜZ"_s},
        {0, 1500, u"BİNBEŞYÜZ"_s},
        {0, 21000, u"YİRMİBİRBİN"_s},
        {0, 1001000, u"BİRMİLYONBİN"_s},
        {0, 12.6, u"ONÜÇ"_s},
        {2, 12.999, u"ONÜÇ"_s},
        {2, 12.05, u"ONİKİ,BEŞ"_s},
        {2, 12.5, u"ONİKİ,ELLİ"_s},
        {2, 12.001, u"ONİKİ,SIFIR"_s},
        {0, -1234, u"EKSİBİNİKİYÜZOTUZDÖRT"_s},
        {0, 999999999999999,
         u"DOKUZYÜZDOKSANDOKUZTRİLYONDOKUZYÜZDOKSANDOKUZMİLYARDOKUZYÜZDOKSANDOKUZMİLYON"
         "DOKUZYÜZDOKSANDOKUZBİNDOKUZYÜZDOKSANDOKUZ"_s},
    };
    for (const auto& [decimals, value, words] : turkish) EXPECT_EQ(NumberToTurkishWords(decimals, value), words);
    EXPECT_ANY_THROW(NumberToTurkishWords(0, 1E15));

    const std::tuple<bool, int, double, QString> english[] = {
        {false, 0, 0, u""_s},
        {false, 0, 105, u"HundredFive"_s},
        {false, 0, 1234, u"OneThousandTwoHundredThirtyFour"_s},
        {true, 0, 12.05, u"Twelve,ZeroFive"_s},
        {true, 2, 12.5, u"Twelve,Fifty"_s},
        {true, 2, 12.999, u"Thirteen"_s},
    };
    for (const auto& [decimalWords, decimals, value, words] : english)
        EXPECT_EQ(NumberToEnglishWords(decimalWords, decimals, value), words);
}

TEST(NumberWords, AmountInWordsNamesItsCurrencyUnits) {
    const CompanySession<> company;
    company->SetTamSayiParaBr(u"TL"_s);
    company->SetOndalikParaBr(u"Kr"_s);
    EXPECT_EQ(AmountToTurkishWords(1250.75), u"BİNİKİYÜZELLİ TL YETMİŞBEŞ Kr"_s);
    EXPECT_EQ(AmountToTurkishWords(1.999), u"İKİ TL "_s);
    EXPECT_EQ(AmountToTurkishWords(-123456789.07),
              u"EKSİYÜZYİRMİÜÇMİLYONDÖRTYÜZELLİALTIBİNYEDİYÜZSEKSENDOKUZ TL EKSİYEDİ Kr"_s);
    EXPECT_EQ(FormatWithDecimals(0, false, false, 0), u""_s);
    EXPECT_EQ(FormatWithDecimals(2, false, true, 1234.5), u"1.234,50"_s);
    EXPECT_EQ(FormatWithDecimals(2, false, false, 1234.5), u"1.234,5"_s);
}
