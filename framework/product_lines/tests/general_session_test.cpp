#include "framework/product_lines/general_session.h"

#include <gmock/gmock.h>

#include <thread>

#include "framework/data/sql.h"
#include "framework/foundation/scramblers.h"
#include "framework/foundation/tv_qv_global.h"
#include "tests/support/company_session.h"

using testing::ElementsAre;

namespace {

class GeneralSessionTest : public testing::Test {
protected:
    GeneralSessionTest() {
        s_.OnayliVer().SetMajor(10);
        s_.SetIsletme_Kodu(2);
        s_.SetZelvar_Sube(5);
    }
    void Do(const char* statements) { company_.Database.Driver().Execute(QString::fromUtf8(statements)); }
    void Fill() {
        TXQuery query(nullptr);
        s_.ParamDoldur(query);
    }

    CompanySession<TG_VClass> company_{{}, npProf};
    TG_VClass& s_ = *company_;
};

TEST_F(GeneralSessionTest, ParametersComeFromRowsOfUnitAndBranch) {
    Fill();
    EXPECT_FALSE(s_.ParamLoaded());
    EXPECT_EQ(s_.Local_Depo(), u'H');
    EXPECT_EQ(s_.Ent_F().hangi_iskonto(), u' ');

    Do("INSERT INTO TBLPARAM (SUBE_KODU, LOCAL_DEPO, PROMOSYON, SEVIYELER2, MCEK_HES_KOD, IADEKDVODE_7, SATIS_KODU_4, "
       "KDV_ORAN_1, YEDEK21, YEDEK33, YEDEK11, MUHENTEG, FISBAS, YUVARLAMA_KODU_ALACAK, ISLTIPBAZHESKODDEGISIM) VALUES "
       "(5, 'E', 'e', 2, '101', '391', 'Z', 8.125, 12, 0, 'e', 1, 'K', '679', 'E');"
       "INSERT INTO TBLPARAM (SUBE_KODU, PROMOSYON) VALUES (1, 'E');"
       "INSERT INTO TBLSUBELER (SUBE_KODU, ISLETME_KODU, MERKEZMI, AKTIF) VALUES (1, 2, 'E', 'E'), (3, 2, 'H', 'E'), "
       "(4, 2, 'H', 'H'), (5, 2, 'H', 'E'), (6, 1, 'H', 'E');"
       "INSERT INTO TBLHESKODESLES VALUES (-1, -1, 'A', '1', '2'), (2, 5, 'B', '1', '2'), (2, 3, 'C', '1', '2');"
       "INSERT INTO TBLFATUISK (SUBE_KODU, VERISK_HES_KOD_5) VALUES (5, '611');"
       "INSERT INTO TBLCARIPARAM VALUES (2, 0, 2);"
       "INSERT INTO TBLSTOKPARAM (ISLETME_KODU, OZEL_MALIYET, C_YEDEK2, C_YEDEK5, C_YEDEK6, C_YEDEK7, C_YEDEK8) VALUES "
       "(2, 'E', 'H', 'E', 'E', 'E', 'A');"
       "INSERT INTO TBLLOGPARAM (SUBE_KODU, LOGTUTULSUN) VALUES (5, '1')");
    Fill();
    EXPECT_TRUE(s_.ParamLoaded() && s_.MuhEnteg() && !s_.MuhCevrimIci() && s_.EsnekYapVarMi());
    const QChar letters[] = {s_.Local_Depo(),
                             s_.Promosyon(),
                             s_.Ent_F().Get_SalesCode(4),
                             s_.MuhFisBas(),
                             s_.aliadeisk_hangi_satkod(),
                             s_.EsnekAcikTipi(),
                             s_.Proje_Uygulamasi(),
                             s_.Log_Tutulacak()};
    EXPECT_EQ(QString(letters, 8), u"EHZK1AEE");
    EXPECT_THAT(
        (QStringList{s_.Ent_Mc().mcek_hes_kod(), s_.Ent_Ms().msen_hes_kod(), s_.Ent_F().iadekdvode_7(),
                     s_.Ent_F().alacakyuvarlamakodu(), s_.Ent_F().Get_SalesDiscountAccCode(5), s_.TamSayiParaBr()}),
        ElementsAre(u"101"_s, u""_s, u"391"_s, u"679"_s, u"611"_s, u"TL"_s));
    EXPECT_EQ(s_.KdvOranArr(1), 8.13);
    EXPECT_THAT((std::vector<int>{s_.Muh_Ozel().Get_Seviyeler(2), s_.MerkezKodu(), s_.Sube_Sayisi(), s_.Sube_Kodu(1),
                                  s_.CariKulTipi(), s_.CSKulTip(), s_.IslemHesapKodlari()->Count()}),
                ElementsAre(2, 1, 2, 5, CktSubeli, csTarihVar, 2));
    s_.SetZelvarPrgId(2);
    EXPECT_FALSE(s_.EsnekYapVarMi());
}

TEST_F(GeneralSessionTest, CurrencyAccountingKindDependsOnTwoColumns) {
    const std::tuple<int, char, char, char> cases[] = {
        {0, 'B', 'E', 'I'}, {0, 'E', 'E', 'T'}, {0, 'N', 'X', 'F'}, {1, 'F', 'X', 'F'}, {2, 'F', 'X', 'T'}};
    Do("INSERT INTO TBLMUHAPRM (ISLETME_KODU) VALUES (2)");
    for (const auto& [product, stored, totalling, kind] : cases) {
        ExecuteSql(Sql(u"UPDATE TBLMUHAPRM SET DOVIZLI_MUHASEBE = %1, YEDEK8 = %2", stored, totalling));
        s_.SetZelvarPrgId(product);
        Fill();
        EXPECT_EQ(s_.Dovizli_Muhasebe().toLatin1(), kind) << product << stored << totalling;
    }
}

TEST_F(GeneralSessionTest, IndexOutOfRangeIsRefused) {
    const auto refused = testing::ThrowsMessage<Exception>(testing::StrEq("Hatalı sıra numarası."));
    EXPECT_THAT([&] { s_.ResHesKod(0); }, refused);
    EXPECT_THAT([&] { s_.SetResHesKod(6, {}); }, refused);
    EXPECT_THAT([&] { s_.Ent_F().Get_PurchaseCostCode(3); }, refused);
    s_.SetKdvOranArr(7, 2.5);
    EXPECT_EQ(s_.Ent_F().Get_VATRatio(7), 2);
    EXPECT_THROW(CreateSession<TG_VClass>(npProf, std::make_shared<TTvQvGlobal>()), Exception);
}

TEST_F(GeneralSessionTest, SessionIsRegisteredInDatabaseWhileItRuns) {
    const auto registered = [&] { return company_.Database.Rows(u"SELECT ISLETME_KODU, SUBE_KODU FROM ZELSESSION"_s); };
    s_.ZelSessionAyarla(true);
    EXPECT_THAT(registered(), ElementsAre(u"2|5"_s));
    s_.ZelSessionAyarla(false);
    EXPECT_THAT(registered(), ElementsAre());

    std::jthread([&, global = ActivateByClassName(s_)] {
        RunInStackGlobal(*global, [&] { EXPECT_EQ(ThreadGVSession, &s_); });
        EXPECT_EQ(ThreadGVSession, nullptr);
    });
}

TEST_F(GeneralSessionTest, BranchConnectionPrecedesConnectionOfUnit) {
    QString stored = u"şifre"_s;
    ConvertZDIPassword(stored, true);
    ExecuteSql(
        Sql(u"INSERT INTO ZDIBAGLANTI (ISLETME_KODU, SUBE_KODU, ZDISIRKETADI, ORTAKBAG, ZDIKULADI, ZDIKULSIFRE) "
            "VALUES (-1, -1, 'HEPSI', 1, %1, ''), (2, -1, 'BIRIM', 1, %1, 'açık'), (2, 5, 'SUBE', 1, %1, %2)",
            ScrambledUserName(u"ORTAK"_s), stored));
    Do("INSERT INTO ZELVAR..ZDINESNELERI (PAKETNO, ZDISIRKET, PROGNO, NESNETIPI) VALUES (5000, 'SUBE', 1, 'e')");
    const auto filled = [&] {
        s_.FillZDIPrograms();
        const TZDIPrgObj& p = *s_.ZDIProgramObj();
        return QStringList{p.ZDISirketAdi, p.OrtakKulAdi, p.OrtakKulSifre, QString::number(p.Count())}.join(u' ');
    };
    EXPECT_EQ(filled(), u"SUBE ORTAK şifre 1");
    s_.SetZelvar_Sube(7);
    EXPECT_EQ(filled(), u"BIRIM ORTAK açık 0");
}

}  // namespace
