#include "framework/controls/db_number.h"
#include "framework/controls/zel_bit_button.h"
#include "module/entry/puan_bil_form.h"
#include "module/period/tests/transfer_desktop.h"
#include "module/period/yeni_aya_devir_form.h"
#include "module/records/ozelpar_form.h"
#include "platform/controls/list_view.h"
#include "platform/controls/standard.h"
#include "tests/support/field_entry.h"
#include "tests/support/local_smtp_server.h"

namespace {

using Form = TYeniAyaDevir_Form;

class TransferWindow : public testing::Test, protected TransferDesktop {
protected:
    TransferWindow() : TransferDesktop(CreateSampleCompany, Recorded) {}

    void TransferByWindow(const std::function<void(Form&)>& before = {}) {
        InDialog<Form>(49, [&](Form& form) {
            if (before) before(form);
            ClickOn(*form.Tamambn);
        });
    }
    QString CurrentMonths() { return Read(u"SELECT SIMDIKIAY FROM TBLSIRKET ORDER BY ISYERI"); }
    void AddCompany(const QString& code) {
        for (const QString& table :
             u"TBLSIRKET TBLKODPRM TBLAYORTASI TBLGLOB TBLGELIR TBLHESAP TBLHESAPDET TBLSICIL "
             "TBLSICILEK TBLSICILAY TBLPUANTAJ"_s.split(u' '))
            CopyRows(Driver(), table, u"ISYERI"_s, Sql(u"%1", code), u"ISYERI = '02'"_s);
    }
};

TEST_F(TransferWindow, ConfirmedTransferOpensNextMonthInModule) {
    const QPointer<TPuanBilForm> payroll = &Open<TPuanBilForm>(24);
    User.Box(mrNo).Box(mrYes).Box(mrOk);
    TransferByWindow([&](Form& form) {
        EXPECT_FALSE(form.SirketList->Visible());
        KeepPicture(form, "month_transfer");
        ClickOn(*form.Tamambn);
        EXPECT_EQ(CurrentMonths(), u"1 1");
        form.DevirSekli->SetItemIndex(1);
    });
    EXPECT_EQ(User.Shown,
              QStringList({u"DEVİR : 1/2025 -> 2/2025         PUANTAJLAR 30 GÜN ÜZERİNDEN HESAPLANACAK..."_s,
                           u"DEVİR : 1/2025 -> 2/2025         PUANTAJLAR SIFIRLANACAK..."_s, u"İşlem Tamamlandı."_s}));
    EXPECT_EQ(CurrentMonths(), u"2 1");
    EXPECT_EQ(CompanyMonth::Current().month, 2);
    EXPECT_EQ(Count(*MirMainForm->glob, u"AY"), 2);
    EXPECT_EQ(Count(*MirMainForm->xqPerGenel, u"HESAPLANACAK"), 0);
    EXPECT_FALSE(payroll);  // the window was closed, since it showed January
}

TEST_F(TransferWindow, StopsWhenClerkWantsToEnterMissingDays) {
    auto& payroll = Open<TPuanBilForm>(24);
    Enter(*payroll.deger, u"21"_s);
    Press("F5");
    User.Box(mrYes).Box(mrYes);
    InDialog<Form>(49, [](Form& form) {
        ClickOn(*form.Tamambn);
        EXPECT_EQ(form.ModalResult, mrCancel) << "it would block their window";
    });
    EXPECT_EQ(User.Shown.value(1), u"Eksik gün tespit edildi.Kayıt yapmak ister misiniz?");
    EXPECT_EQ(CurrentMonths(), u"1 1");
}

// A new company has the legal parameters of all known months, and the ceiling of severance pay changes in July.
TEST_F(TransferWindow, CompanyRatesAreCarriedAndLawChangesInJuly) {
    const auto law = [this](int month) {
        return Read(
            Sql(u"SELECT BEMORAN, KIDEM_TAV FROM TBLGLOB WHERE ISYERI = '01' AND YIL = 2025 AND AY = %1", month));
    };
    TurnOn(u"DEVIRTEKRARINDAPRMSAKLA"_s);
    auto& settings = Open<TOzelparForm>(13);
    settings.Sayfalar->SetActivePage(settings.Sayfa2);
    Enter(*settings.neBEMOran, u"5"_s);
    ClickOn(*settings.BtnTamam);
    User.Box(mrYes).Box(mrOk);
    TransferByWindow();
    EXPECT_EQ(law(2), u"5|46655.43");
    for (int month = 3; month <= 7; ++month) Transfer();
    EXPECT_EQ(law(7), u"5|53919.68");

    // A value that was entered in July stays when June is closed again.
    Write(u"UPDATE TBLGLOB SET BEMORAN = 4 WHERE AY = 7");
    BackTo({2025, 6});
    Transfer();
    EXPECT_EQ(law(7), u"4|53919.68");
}

// Closing months must keep the known legal parameters of the next July and January completely.
TEST_F(TransferWindow, ClosingKeepsKnownLawOfHalfYear) {
    TurnOn(u"DEVIRTEKRARINDAPRMSAKLA"_s);
    const auto laws = [this] {  // July's and the next January's
        return Rows(u"SELECT * FROM TBLGLOB WHERE ISYERI = '01' AND YIL * 12 + AY IN (24307, 24313)"_s);
    };
    const auto known = laws();
    for (int month = 2; month <= 13; ++month) Transfer();
    EXPECT_EQ(laws(), known);
}

TEST_F(TransferWindow, FailedCompanyStopsRunAndCanBeRetried) {
    for (const QString& code : {u"03"_s, u"04"_s, u"05"_s, u"06"_s}) AddCompany(code);
    Write(
        u"UPDATE TBLSIRKET SET GIZLI = 'E' WHERE ISYERI = '05'; UPDATE TBLSIRKET SET SIMDIKIAY = 7 WHERE ISYERI = "
        u"'06'");
    BeHeadOffice();
    const QStringList third = Everything(u"03"_s), fourth = Everything(u"04"_s);
    Break(u"KIDEMDET D WHERE SICIL.ISYERI = '03'"_s);
    User.Box(mrYes).Box(mrOk).Box(mrYes).Box(mrOk);
    TransferByWindow([&](Form& form) {
        ClickOn(*form.BitBtn1);
        KeepPicture(form, "month_transfer_of_head_office");
        EXPECT_EQ((*form.SirketList->Items())[4], u"05       01/2025 (Gizli)");
        ClickOn(*form.Tamambn);
        EXPECT_EQ(CurrentMonths(), u"2 2 1 1 1 7");
        EXPECT_EQ(Count(*MirMainForm->xqPerGenel, u"SIMDIKIAY"), 2);
        EXPECT_EQ(FirstDifference(third + fourth, Everything(u"03"_s) + Everything(u"04"_s)), u"");
        EXPECT_EQ(form.SeciliSirketler(), QStringList({u"03"_s, u"04"_s}));
        form.SirketList->SetChecked(2, false);
    });
    ASSERT_EQ(User.Shown.size(), 4);
    for (const QStringView part : {u"İşlem Tamamlanamadı !...", u"01, 02", u"İşyeri: 03"})
        EXPECT_TRUE(User.Shown[1].contains(part)) << qPrintable(User.Shown[1]);
    EXPECT_EQ(CurrentMonths(), u"2 2 1 2 1 7");
    // Each company has an employee 1001 of its own.
    EXPECT_EQ(Read(u"SELECT ISYERI, UCRET FROM TBLKARTX WHERE SICILNO = '1001' ORDER BY ISYERI"),
              u"01|42000 02|45000 04|45000");
}

TEST_F(TransferWindow, CrashedClientIsNoOtherUser) {
    TXQuery query(nullptr);
    Company->personelLoginInsert(true, query);
    QStringList id = Read(u"SELECT PROCESSID FROM ##PERLOGIN").split(u'_');
    id[id.size() - 2] = u"999999999"_s;
    Change(Sql(u"INSERT INTO ##PERLOGIN VALUES (%1, '01', 2)", id.join(u'_')));
    EXPECT_TRUE(BaskaKullaniciYok());
}

TEST_F(TransferWindow, OtherUserBlocksTransferWithSetting) {
    TXQuery query(nullptr);
    Company->personelLoginInsert(true, query);
    Write(u"INSERT INTO ##PERLOGIN VALUES ('KOMSU_1_1', '02', 2)");
    EXPECT_TRUE(BaskaKullaniciYok());
    Write(u"UPDATE ##PERLOGIN SET ISYERI = '01'");
    TurnOn(u"MULTIUSAGEWORK"_s);
    User.Box(mrOk);
    TransferByWindow();
    EXPECT_EQ(User.Shown, QStringList{u"Bordroda başka bir kullanıcı çalışıyor. O çıkınca yeniden deneyiniz."_s});
    EXPECT_EQ(CurrentMonths(), u"1 1");
}

TEST_F(TransferWindow, ViewRightIsNotEnough) {
    Allow(49, {.view = u'E', .from = EncodeDate(2000, 1, 1), .to = EncodeDate(2099, 1, 1)});
    User.Box(mrOk);
    TransferByWindow();
    EXPECT_EQ(CurrentMonths(), u"1 1");
}

TEST_F(TransferWindow, InsertRightIsEnough) {
    Allow(49, {.view = u'E', .insert = u'E', .from = EncodeDate(2000, 1, 1), .to = EncodeDate(2099, 1, 1)});
    User.Box(mrYes).Box(mrOk);
    TransferByWindow();
    EXPECT_EQ(CurrentMonths(), u"2 1");
}

TEST_F(TransferWindow, SkippedCompanyIsNotReportedDone) {
    Write(u"UPDATE TBLSIRKET SET IZINAY = 3");
    User.Box(mrYes).Box(mrNo).Box(mrOk);
    TransferByWindow();
    EXPECT_TRUE(User.Shown.value(1).contains(u"2025 yılı 3. ay)"));
    EXPECT_EQ(User.Shown.value(2), u"İşyeri 01: devredilmedi.");
    EXPECT_EQ(CurrentMonths(), u"1 1");
}

TEST_F(TransferWindow, QuestionNamesTheCompanyInAHeadOffice) {
    BeHeadOffice();
    Write(u"UPDATE TBLSIRKET SET IZINAY = 3");
    User.Box(mrYes).Box(mrNo).Box(mrYes).Box(mrOk);
    TransferByWindow([](Form& form) { ClickOn(*form.BitBtn1); });
    for (const int company : {1, 2})
        EXPECT_TRUE(User.Shown.value(company).startsWith(u"İşyeri 0%1: Bu ay"_s.arg(company)))
            << User.Shown.value(company).toStdString();
    EXPECT_EQ(CurrentMonths(), u"1 2");
}

TEST_F(TransferWindow, ClosingDecemberAsksFirst) {
    BackTo({2024, 12});
    User.Box(mrNo);
    TransferByWindow();
    EXPECT_EQ(User.Shown, QStringList{u"YENİ YILA DEVİR YAPILACAK !... DEVAM ?"_s});
    EXPECT_EQ(CurrentMonths(), u"12 1");
}

TEST_F(TransferWindow, MissingLawOfNewYearIsNotedOnce) {
    TurnOn(u"DEVIRTEKRARINDAPRMSAKLA"_s);
    BeHeadOffice();
    const auto closeDecember = [this](int year) {
        Change(Sql(u"UPDATE TBLSIRKET SET SIMDIKIYIL = %1, SIMDIKIAY = 12, IZINYIL = %1, IZINAY = 12", year));
        ReloadCompanyPeriod();
        User.Box(mrYes).Box(mrYes).Box(mrOk);
        TransferByWindow([](Form& form) { ClickOn(*form.BitBtn1); });
        EXPECT_EQ(CurrentMonths(), u"1 1");
        return User.Shown.last();
    };
    EXPECT_EQ(closeDecember(2025), u"İşlem Tamamlandı.");
    EXPECT_EQ(closeDecember(2098),
              u"İşlem Tamamlandı.\r\n2099 yılının vergi tablosu ve yasal tanımlamaları 2098 yılından kopyalandı. "
              "Yenilerini 15 ve 14 numaralı programlarda giriniz, sonra net ücretleri 186 numaralı programda brüte "
              "çeviriniz.");
}

TEST(TransferMail, NamesBothMonthsAtTheTurnOfTheYear) {
    const LocalSmtpServer server;
    TransferDesktop d;
    d.Write(u"UPDATE TBLSIRKET SET SIMDIKIAY = 12; DELETE FROM KULEMAIL");
    d.Write(u"INSERT INTO KULEMAIL (ISLEMTIPI, EMAILKULID, CCMAILKULID, SUBE_KODU) VALUES ('A', '2', '3', 0)");
    ReloadCompanyPeriod();
    d.Company->SetEPosta_Uygulamasi(u'E');
    d.Company->SetSMTPServerName(server.Host());
    d.User.Box(mrYes).Box(mrYes).Box(mrOk);
    d.InDialog<Form>(49, [](Form& form) { ClickOn(*form.Tamambn); });
    ASSERT_EQ(server.Mails().size(), 1u);
    EXPECT_EQ(server.Mails()[0].Recipients, QStringList({u"ayse@ornekgida.example"_s, u"isik@ornekgida.example"_s}));
    EXPECT_TRUE(server.Mails()[0].Body.contains(u"12. Aydan 1. Aya Devir İşlemi tamamlandı."));

    d.Company->SetSMTPServerName(u"127.0.0.1:1"_s);
    d.User.Box(mrYes).Box(mrOk);
    d.InDialog<Form>(49, [](Form& form) { ClickOn(*form.Tamambn); });
    EXPECT_TRUE(
        d.User.Shown.last().startsWith(u"İşlem Tamamlandı.\r\nDevir yapıldı, ama bildirim e-postası gönderilemedi: "))
        << d.User.Shown.last().toStdString();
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
