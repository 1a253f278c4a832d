#include "framework/controls/zel_bit_button.h"
#include "module/entry/puan_bil_form.h"
#include "module/period/tests/transfer_desktop.h"
#include "module/period/yeni_aya_devir_form.h"
#include "platform/controls/list_view.h"
#include "platform/controls/standard.h"
#include "tests/support/local_smtp_server.h"

namespace {

using Form = TYeniAyaDevir_Form;

class TransferWindow : public testing::Test, protected TransferDesktop {
protected:
    TransferWindow() : TransferDesktop(CreateSampleCompany, Recorded) {}

    void PressDevir(const std::function<void(Form&)>& before = {}) {
        InDialog<Form>(49, [&](Form& form) {
            if (before) before(form);
            ClickOn(*form.Tamambn);
        });
    }
    QString Months() { return Read(u"SELECT SIMDIKIAY FROM TBLSIRKET ORDER BY ISYERI"); }
    void AddCompany(const QString& code) {
        for (const QString& table :
             u"TBLSIRKET TBLKODPRM TBLAYORTASI TBLGLOB TBLGELIR TBLHESAP TBLHESAPDET TBLSICIL "
             "TBLSICILEK TBLSICILAY TBLPUANTAJ"_s.split(u' '))
            CopyRows(Driver(), table, u"ISYERI"_s, Sql(u"%1", code), u"ISYERI = '02'"_s);
    }
};

TEST_F(TransferWindow, AsksTransfersAndTheModuleFollows) {
    Write(u"UPDATE TBLSICILAY SET DOVIZ_CINSI = 2, DOVIZ_MAAS = 2500 WHERE ISYERI = '01' AND SICILNO = '1001'");
    Write(
        u"INSERT INTO TBLSABITKYK (ISYERI, SICILNO, TIP, SIRA_NO, DEGER) VALUES ('01', '1001', 3, 2, 6000); INSERT "
        u"INTO TBLBEMKATILIM (ISYERI, SICILNO, BASTARIH, KATKITIPI, DEGERI) VALUES ('01', '1003', '2024-06-01', 0, 3); "
        u"INSERT INTO TBLBORCTAKIPPH (ISYERI, SICILNO, SIRA_NO, BORCTUT, ALACAKTUT) VALUES ('01', '1003', 2, 60000, "
        u"0)");
    const QPointer<TPuanBilForm> payroll = &Open<TPuanBilForm>(24);
    User.Box(mrNo).Box(mrYes).Box(mrOk);
    PressDevir([&](Form& form) {
        EXPECT_FALSE(form.SirketList->Visible());
        KeepPicture(form, "month_transfer");
        ClickOn(*form.Tamambn);
        EXPECT_EQ(Months(), u"1 1");
        form.DevirSekli->SetItemIndex(1);
    });
    EXPECT_EQ(
        User.Shown,
        QStringList({u"DEVİR : 1/2025 -> 2/2025         PUANTAJLAR 30 GÜN ÜZERİNDEN HESAPLANACAK..."_s,
                     u"DEVİR : 1/2025 -> 2/2025         PUANTAJLAR SIFIRLANACAK..."_s,
                     u"İşlem Tamamlandı.\r\nİşyeri 01: ayın girişleri bitince 124 numaralı programla atayınız: YEMEK, "
                     "sabitlenen kalemler, bireysel emeklilik katkı payları, borç taksitleri.\r\nİşyeri 01: dövizli "
                     "ücretlerin yeni kurunu 130 numaralı programda giriniz."_s}));
    EXPECT_EQ(Months(), u"2 1");
    EXPECT_EQ(CompanyMonth::Current().month, 2);
    EXPECT_EQ(Count(*MirMainForm->glob, u"AY"), 2);
    EXPECT_EQ(Count(*MirMainForm->xqPerGenel, u"HESAPLANACAK"), 0);
    EXPECT_FALSE(payroll);  // it showed January
}

TEST_F(TransferWindow, ClosingAMonthAgainSaysThatTheNextKeepsAnotherLaw) {
    const auto press = [this] {
        User.Box(mrYes).Box(mrOk);
        PressDevir();
    };
    TurnOn(u"DEVIRTEKRARINDAPRMSAKLA"_s);
    press();
    EXPECT_FALSE(User.Shown.last().contains(u"parametre"_s));
    BackTo({2025, 1});
    press();
    EXPECT_FALSE(User.Shown.last().contains(u"parametre"_s));

    BackTo({2025, 1});
    Write(u"UPDATE TBLGLOB SET ASG_UCRET = 27000 WHERE YIL = 2025 AND AY = 1; UPDATE TBLKODPRM SET OZELAY = 'E'");
    press();
    EXPECT_TRUE(User.Shown.last().startsWith(
        u"İşlem Tamamlandı.\r\nİşyeri 01: Şubat 2025 için daha önce girilen yasal parametreler Ocak 2025 "
        "parametrelerinden farklı; 14 numaralı programda kontrol ediniz.\r\nİşyeri 01: \"Ay Ortasında Yasal Parametre Değişti Mi\" açık kaldı."_s));
}

TEST_F(TransferWindow, ClosingAMonthAgainAsksFirstWhetherTheNextMayBeMadeAnew) {
    User.Box(mrYes).Box(mrOk);
    PressDevir();
    Write(u"UPDATE TBLSICILAY SET UCRETI = 77777 WHERE SICILNO = '1001' AND YIL = 2025 AND AY = 2");
    BackTo({2025, 1});
    User.Box(mrNo);
    PressDevir();
    EXPECT_TRUE(User.Shown.last().contains(u"Şubat 2025 daha önce açılmıştı."_s)) << User.Shown.last().toStdString();
    EXPECT_EQ(Read(u"SELECT UCRETI FROM TBLSICILAY WHERE SICILNO = '1001' AND YIL = 2025 AND AY = 2"), u"77777");
}

TEST_F(TransferWindow, WhoseWageIsMissingIsNamedBeforeTheMonthCloses) {
    Write(
        u"UPDATE TBLSICILAY SET UCRETI = 0, NETI = 0, DOVIZ_MAAS = 0 WHERE SICILNO IN ('1003', '1004'); UPDATE "
        u"TBLPUANTAJ SET TUTAR = CASE TIP WHEN 2 THEN 1500 ELSE 0 END WHERE SICILNO = '1003'");
    // An allowance is no wage. The other one has typed amounts.
    User.Box(mrNo);
    PressDevir();
    EXPECT_TRUE(User.Shown.last().contains(u"Ücreti girilmemiş personele ücret ödenmiyor (sicil no: 1003)"));
    BeHeadOffice();
    User.Box(mrNo);
    PressDevir([](const Form& form) { ClickOn(*form.BitBtn1); });
    EXPECT_TRUE(User.Shown.last().contains(u"(sicil no: 1003, 02 işyerinde 1003)"));
}

// Ill from the 20th of January to the 9th of February. 1004 is missing one day of a month that is paid as 30 anyway.
TEST_F(TransferWindow, WhoIsPaidForHisMissingDaysIsNamedBeforeTheMonthClosesAndInTheNext) {
    Write(
        u"DELETE FROM TBLSICIZIN; INSERT INTO TBLSICIZIN (ISYERI, SICILNO, BASTAR, BITTAR, ISGUNU, HAFTATATILI, "
        u"NEDENKODU) VALUES ('01', '1003', '2025-01-20', '2025-02-10', 18, 3, 'E'), ('01', '1004', '2025-01-08', "
        u"'2025-01-09', 1, 0, 'E')");
    const QString named = u"bu günler de ödeniyor (sicil no: 1003)"_s;
    User.Box(mrNo);
    PressDevir();
    EXPECT_TRUE(User.Shown.last().contains(named)) << User.Shown.last().toStdString();

    Write(
        u"UPDATE TBLPUANTAJ SET DEGER = CASE SIRA_NO WHEN 1 THEN 19 ELSE 0 END WHERE SICILNO = '1003' AND TIP = 1 AND "
        u"SIRA_NO <= 4");
    User.Box(mrYes).Box(mrOk);
    PressDevir();
    EXPECT_FALSE(User.Shown.at(User.Shown.size() - 2).contains(u"ödeniyor"_s));
    EXPECT_TRUE(User.Shown.last().contains(named)) << User.Shown.last().toStdString();
}

TEST_F(TransferWindow, WhoseLeaveIsClosedWithoutPayIsNamedBeforeTheMonthCloses) {
    const auto ask = [this] {
        User.Box(mrNo);
        PressDevir();
        return User.Shown.last();
    };
    Write(
        u"UPDATE TBLKODPRM SET OTOKAPAT = 'E'; DELETE FROM TBLSICIZIN; INSERT INTO TBLSICIZIN (ISYERI, SICILNO, "
        u"BASTAR, ISGUNU, NEDENKODU) VALUES ('01', '1003', '2025-01-01', 5, 'D'), ('01', '1007', '2025-01-01', 5, "
        u"'D')");
    EXPECT_TRUE(ask().contains(u"kalan yıllık izni ödenmeden kapatılacak (sicil no: 1007)"));
    Write(
        u"INSERT INTO TBLSICIZIN (ISYERI, SICILNO, BASTAR, ISGUNU, NEDENKODU) VALUES ('01', '1007', '2025-01-15', -5, "
        u"'K')");
    EXPECT_FALSE(ask().contains(u"izni"));
}

TEST_F(TransferWindow, TheThirdOfFourFailsAndIsTriedAgain) {
    for (const QString& code : {u"03"_s, u"04"_s, u"05"_s, u"06"_s}) AddCompany(code);
    Write(
        u"UPDATE TBLSIRKET SET GIZLI = 'E' WHERE ISYERI = '05'; UPDATE TBLSIRKET SET SIMDIKIAY = 7 WHERE ISYERI = "
        u"'06'");
    BeHeadOffice();
    const QStringList third = Everything(u"03"_s), fourth = Everything(u"04"_s);
    Break(u"KIDEMDET D WHERE SICIL.ISYERI = '03'"_s);
    User.Box(mrYes).Box(mrOk).Box(mrYes).Box(mrOk);
    PressDevir([&](Form& form) {
        ClickOn(*form.BitBtn1);
        KeepPicture(form, "month_transfer_of_head_office");
        EXPECT_EQ((*form.SirketList->Items())[4], u"05       01/2025 (Gizli)");
        ClickOn(*form.Tamambn);
        EXPECT_EQ(Months(), u"2 2 1 1 1 7");
        EXPECT_EQ(Count(*MirMainForm->xqPerGenel, u"SIMDIKIAY"), 2);
        EXPECT_EQ(FirstDifference(third + fourth, Everything(u"03"_s) + Everything(u"04"_s)), u"");
        EXPECT_EQ(form.SeciliSirketler(), QStringList({u"03"_s, u"04"_s}));
        form.SirketList->SetChecked(2, false);
    });
    ASSERT_EQ(User.Shown.size(), 4);
    for (const QStringView part : {u"İşlem Tamamlanamadı !...", u"01, 02", u"İşyeri: 03"})
        EXPECT_TRUE(User.Shown[1].contains(part)) << qPrintable(User.Shown[1]);
    EXPECT_EQ(Months(), u"2 2 1 2 1 7");
    // Each of them has an employee 1001 of its own.
    EXPECT_EQ(Read(u"SELECT ISYERI, UCRET FROM TBLKARTX WHERE SICILNO = '1001' ORDER BY ISYERI"),
              u"01|42000 02|45000 04|45000");
}

TEST_F(TransferWindow, AColleagueWhoWasKilledIsNotInTheWay) {
    TXQuery query(nullptr);
    Company->personelLoginInsert(true, query);
    QStringList id = Read(u"SELECT PROCESSID FROM ##PERLOGIN").split(u'_');
    id[id.size() - 2] = u"999999999"_s;
    Change(Sql(u"INSERT INTO ##PERLOGIN VALUES (%1, '01', 2)", id.join(u'_')));
    EXPECT_TRUE(BaskaKullaniciYok());
}

TEST_F(TransferWindow, AColleagueStopsItWhereTheCompanyWantsThat) {
    TXQuery query(nullptr);
    Company->personelLoginInsert(true, query);
    Write(u"INSERT INTO ##PERLOGIN VALUES ('KOMSU_1_1', '02', 2)");
    EXPECT_TRUE(BaskaKullaniciYok());
    Write(u"UPDATE ##PERLOGIN SET ISYERI = '01'");
    TurnOn(u"MULTIUSAGEWORK"_s);
    User.Box(mrOk);
    PressDevir();
    EXPECT_EQ(User.Shown, QStringList{u"Başka bir kullanıcı çalışıyor. İşlem yapılamaz!"_s});
    EXPECT_EQ(Months(), u"1 1");
}

TEST_F(TransferWindow, TheRightToLookIsNotEnough) {
    Allow(49, {.view = u'E', .from = EncodeDate(2000, 1, 1), .to = EncodeDate(2099, 1, 1)});
    User.Box(mrOk);
    PressDevir();
    EXPECT_EQ(Months(), u"1 1");
}

TEST_F(TransferWindow, TheRightToInsertIs) {
    Allow(49, {.view = u'E', .insert = u'E', .from = EncodeDate(2000, 1, 1), .to = EncodeDate(2099, 1, 1)});
    User.Box(mrYes).Box(mrOk);
    PressDevir();
    EXPECT_EQ(Months(), u"2 1");
}

TEST_F(TransferWindow, ACompanyThatIsLeftOutIsNotCalledDone) {
    Write(u"UPDATE TBLSIRKET SET IZINAY = 3");
    User.Box(mrYes).Box(mrNo).Box(mrOk);
    PressDevir();
    EXPECT_TRUE(User.Shown.value(1).contains(u"2025 yılı 3. ay)"));
    EXPECT_EQ(User.Shown.value(2), u"İşyeri 01: devredilmedi.");
    EXPECT_EQ(Months(), u"1 1");
}

TEST_F(TransferWindow, ANewYearIsAskedFirstAndAsksForItsLaw) {
    BackTo({2024, 12});
    User.Box(mrNo);
    PressDevir();
    EXPECT_EQ(User.Shown, QStringList{u"YENİ YILA DEVİR YAPILACAK !... DEVAM ?"_s});
    EXPECT_EQ(Months(), u"12 1");

    BackTo({2025, 12});
    User.Box(mrYes).Box(mrYes).Box(mrOk);
    PressDevir();
    EXPECT_TRUE(User.Shown.last().contains(u"yeni asgari ücreti"_s));
}

TEST(TransferMail, NamesBothMonthsAtTheTurnOfTheYear) {
    const LocalSmtpServer server;
    TransferDesktop d;
    d.Write(u"UPDATE TBLSIRKET SET SIMDIKIAY = 12; DELETE FROM KULEMAIL");
    d.Write(u"INSERT INTO KULEMAIL (ISLEMTIPI, EMAILKULID, CCMAILKULID, SUBE_KODU) VALUES ('A', '2', '3', 0)");
    FollowCompanyPeriod();
    d.Company->SetEPosta_Uygulamasi(u'E');
    d.Company->SetSMTPServerName(server.Host());
    d.User.Box(mrYes).Box(mrYes).Box(mrOk);
    d.InDialog<Form>(49, [](Form& form) { ClickOn(*form.Tamambn); });
    ASSERT_EQ(server.Mails().size(), 1u);
    EXPECT_EQ(server.Mails()[0].Recipients, QStringList({u"ayse@ornekgida.example"_s, u"isik@ornekgida.example"_s}));
    EXPECT_TRUE(server.Mails()[0].Body.contains(u"12. Aydan 1. Aya Devir İşlemi tamamlandı."));
}

TEST_F(TransferWindow, ListsHiresAndLeaversAndKeepsTheirTicks) {
    Write(u"UPDATE TBLSICIL SET GIRISTAR = '2025-01-02' WHERE SICILNO IN ('1007', '1003')");
    TDevirIseGirisCikisForm::Selection leavers, hires = {{u"01"_s, u"1011"_s}};
    const auto list = TDevirIseGirisCikisForm::FormOlustur(MirMainForm, leavers, hires, {}, {2025, 1});
    User.Form([&](TForm&) {
        KeepPicture(*list, "hires_and_leavers");
        EXPECT_EQ(list->lblIseGirenler->Caption(), u"  OCAK ayında İşe Girenler");
        ASSERT_EQ(list->lvIseGirenler->Count(), 2);
        EXPECT_TRUE(list->lvIseGirenler->Item(1)->Checked());
        ClickOn(*list->tbClearAll1);
        ClickOn(*list->tbCheckAll2);
    });
    list->ShowModal();
    EXPECT_TRUE(hires.empty());
    EXPECT_TRUE((leavers == TDevirIseGirisCikisForm::Selection{{u"01"_s, u"1007"_s}}));
}

}  // namespace
