/*
 * Transfers the payroll of a whole sample company and checks that the books agree with the totals
 * that the payroll stores when a month is closed. A typical test calls Transfer, then CloseMonth,
 * and compares afterwards, because the totals don't exist earlier and closing makes the next month
 * the current one. The tests of EachPostingMethod run once for each of the four ways of posting.
 * Others cover failures, parts of a month, differences of earlier months and vouchers for single
 * wage codes. The last ones operate the transfer form, with the answers to its message boxes
 * queued beforehand.
 */
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/controls/zel_mask_edit.h"
#include "framework/foundation/secrets.h"
#include "module/accounting/muh_aktar_form.h"
#include "module/accounting/tests/books_desktop.h"
#include "module/engine/calculation/calculate_brut2net.h"
#include "module/engine/results/merged_difference.h"
#include "module/period/month_transfer.h"
#include "module/period/within_month.h"
#include "module/utilities/difference_merge.h"
#include "platform/controls/page_control.h"
#include "platform/controls/standard.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

class VoucherTransfer : public testing::Test, protected BooksDesktop {
protected:
    // Adds what the sample's employees lack: remissions, a debt, rounded pay, and each rule of cost distribution.
    void AddEverything() {
        // The last statement joins employees and cost centres without a condition, so each
        // employee has attendance in each centre. The length of the centre's code serves as the
        // number of days, which gives centres with codes of different lengths different shares.
        Do("UPDATE TBLSICILAY SET GV_TERKIN = 80, ISVR_TERKIN = 80 WHERE SICILNO IN ('1002', '1003');"
           "UPDATE TBLSICILAY SET K6322_TERKIN_ISVEREN = 'E', K6322_TERKIN_ISCI = 'E', K6322_GV_TERKIN = 'E' "
           "WHERE SICILNO = '1008';"
           "UPDATE TBLSICILAY SET K6486_TERKIN = 'E', TERSBAKIYE = 123.45 WHERE SICILNO = '1010';"
           "UPDATE TBLSICILAY SET K6111_GM10_TERKIN = 'E', K6111_GM10_TERKIN_TARIH = '2024-12-01', "
           "K6111_GM10_TERKIN_SURE = 12 WHERE SICILNO = '1012';"
           "UPDATE TBLSICILAY SET YEDEK1_TERKIN = 50, YEDEK2_TERKIN = 50, ARGE_MUAF_ORAN = 95 WHERE SICILNO = '1001';"
           "UPDATE TBLSIRKET SET YUVARLAMABAZI = 10; UPDATE TBLHESAP SET YUVARLAMA = 'E';"
           "INSERT INTO MASRAF_DAGIT (ISYERI, TIP, SIRA_NO, MASRAFDAGIT, MASRAFMERKEZI) VALUES ('01', 1, 1, 2, NULL), "
           "('01', 1, 2, 3, NULL), ('01', 2, 1, 1, 'GENEL'), ('01', 2, 2, 4, NULL), ('01', 5, 4, 4, NULL), "
           "('01', 5, 9, 3, NULL), ('01', 5, 11, 4, NULL), ('01', 5, 13, 3, NULL);"
           "INSERT INTO TBLGUNDEVAM (ISYERI, SICILNO, YIL, AY, TARIH, DETAYKODU, DEGER, TIP, SIRA_NO, YEDEK5) SELECT "
           "ISYERI, SICILNO, 2025, 1, '2025-01-02', DETAYKOD, LEN(DETAYKOD), 1, 1, 1 FROM TBLSICIL, DETACIK");
    }
    // Closes the month. Its stored totals are the figures that payslips and the register print.
    void CloseMonth() {
        // Afterwards, Transfer takes the following month unless it is given a difference. A test
        // that compares January must transfer it before this call.
        BatchRun run(MonthTransferJob());
        SirketDevret(run, CompanyMonth::Current(u"01"_s), NewLines::ThirtyDays, true);
        MirMainForm->CallWhenFormCreated();
    }
    // Sums the first column minus the others over all employees, with each value rounded to whole cents.
    double StoredTotal(const char* columns) {
        // Turns "TDV_TUT - TARGE_DV_TERKIN" into "ROUND(TDV_TUT, 2) - ROUND(TARGE_DV_TERKIN, 2)".
        // The columns must be separated by exactly " - ". Rounding only the sum could differ from
        // the books by some cents, since these are built from amounts in whole cents.
        const QString amount =
            u"ROUND("_s + QString::fromUtf8(columns).replace(u" - "_s, u", 2) - ROUND("_s) + u", 2)"_s;
        return ReadNumber(Sql(u"SELECT ROUND(SUM(%1), 2) FROM TBLPUAN WHERE ISYERI = '01'", Raw(amount)));
    }
    // What the company owes is a credit, hence the minus before each total. Net pay is on 335,
    // income tax on 360-01-001, stamp tax on 360-01-002 and the premiums on 361. Taxes and
    // premiums are compared after deducting what the state remits. Both sides are rounded to cents
    // by the database, so they can be compared exactly.
    void ExpectBooksEqualPayroll() {
        EXPECT_EQ(Balance(), 0);
        EXPECT_EQ(Balance(u"335"_s), -StoredTotal("TNET_UCRET"));
        EXPECT_EQ(Balance(u"360-01-001"_s),
                  -StoredTotal("TGV_TUT - YEDEK18 - TARGE_GV_TERKIN_TUTAR - TK6322_GV_TERKIN_TUTAR"));
        EXPECT_EQ(Balance(u"360-01-002"_s), -StoredTotal("TDV_TUT - TARGE_DV_TERKIN"));
        EXPECT_EQ(
            Balance(u"361"_s),
            -StoredTotal(
                "TSSK_ISCI + TSSK_ISVR - YEDEK19 - YEDEK21 - YEDEK22 - TARGE_TERKIN_TUTAR - TK6111_GM10_TERKIN_TUTAR - "
                "TK6486_TERKIN_TUTAR - TK6322_TERKIN_ISVEREN_TUTAR - TK6322_TERKIN_ISCI_TUTAR"));
    }
    // Covers staged lines, posted vouchers and current accounts, so that comparing two results
    // reveals a change in any of these tables.
    QStringList AllRowsOfBooks() {
        QStringList rows;
        for (const QString& table : {u"TBLMUHAGEC"_s, u"TBLMUHFIS"_s, u"TBLMUHMAS"_s, u"MUHFISEK"_s, u"CAHAR"_s})
            rows += Books.Rows(u"SELECT * FROM "_s + table);
        return rows;
    }
    // ShowModal returns only when the form has been closed, so the work has to be registered
    // before it.
    void InMonthlyForm(const std::function<void(TMuhAktar_Form&)>& work) {
        const std::unique_ptr<TMuhAktar_Form> form(TMuhAktar_Form::AlterCreate(MirMainForm, -1, 5, false));
        User.Form([&](TForm&) { work(*form); });
        form->ShowModal();
    }
};

class EachPostingMethod : public VoucherTransfer, public testing::WithParamInterface<BooksDesktop::PostingMethod> {
protected:
    // BooksDesktop has already selected Direct, and this replaces it before the test begins.
    EachPostingMethod() { PostBy(GetParam()); }
};

TEST_P(EachPostingMethod, BooksEqualPayrollEvenAfterRepeatedTransfers) {
    AddEverything();
    EXPECT_THAT(Transfer(), IsEmpty());
    // The second transfer has a higher wage and another setting, and the third one reverses the
    // old voucher instead of replacing it. If an earlier transfer still counted in the books, the
    // balances would exceed the stored totals.
    Do("UPDATE TBLPUANTAJ SET TUTAR = TUTAR + 1000 WHERE SICILNO = '1002' AND TIP = 1 AND SIRA_NO = 1; UPDATE "
       "TBLKODPRM "
       "SET YEDEK12 = 'E'");
    EXPECT_THAT(Transfer(), IsEmpty());
    Company->SetMuhTersKayit(true);
    EXPECT_THAT(Transfer(), IsEmpty());
    CloseMonth();
    // A remission that is 0 for everyone would make the comparison below meaningless, so the test
    // first makes sure that each of these amounts occurs.
    for (const char* occurs :
         {"YEDEK18", "YEDEK19", "TK6322_TERKIN_ISVEREN_TUTAR", "TK6111_GM10_TERKIN_TUTAR", "TYUV_MIKTARI"})
        EXPECT_NE(StoredTotal(occurs), 0) << occurs;
    ExpectBooksEqualPayroll();
}

// The month is transferred in three parts, and then as a whole.
TEST_P(EachPostingMethod, MonthInPartsIsBookedOnlyOnce) {
    Company->SetMuhTersKayit(GetParam() == AutomationServer);
    for (const int partsLeft : {3, 2, 1}) {
        // Dividing the open part by the number of parts left gives equal parts. Of 30 days, the
        // first part takes 10, the second takes half of the remaining 20, and the third takes the
        // last 10.
        Change(Sql(u"UPDATE TBLPUANTAJ SET DEGER = ROUND(DEGER / %1, 0), TUTAR = ROUND(TUTAR / %1, 2) WHERE AYICI = 0",
                   partsLeft));
        // Each part gets a voucher date of its own, 28, 29 and 30 January. The last check of this
        // test relies on that.
        EXPECT_THAT(Transfer({.date = EncodeDate(2025, 1, 31 - partsLeft), .currentPartOnly = true}), IsEmpty());
        BatchRun run({});
        ClosePartOfMonth(run, partsLeft == 1 ? RestOfMonth::Nothing : RestOfMonth::RemainingDays);
    }
    const double inParts = Balance(u"335"_s);
    EXPECT_THAT(Transfer(), IsEmpty());
    const double asAWhole = Balance(u"335"_s);
    BatchRun back({});
    // Reopening the last part changes the state of the month but not its pay, so transferring the
    // whole month again must give the same balance.
    ReopenLastPart(back);
    EXPECT_THAT(Transfer(), IsEmpty());
    EXPECT_EQ(Balance(u"335"_s), asAWhole);
    CloseMonth();
    EXPECT_EQ(inParts, -StoredTotal("TNET_UCRET"));
    EXPECT_EQ(asAWhole, inParts);
    // A voucher number with two dates would mean that lines of different transfers ended up in one
    // voucher.
    EXPECT_THAT(Books.Rows(u"SELECT FISNO FROM TBLMUHFIS GROUP BY FISNO HAVING MIN(TARIH) <> MAX(TARIH)"_s), IsEmpty());
}

TEST_P(EachPostingMethod, FailedTransferKeepsPreviousOne) {
    ChangeBooks("INSERT INTO TBLCASABIT (CARI_KOD, M_KOD) VALUES ('P', '196-01-001')");
    Do("UPDATE TBLSICIL SET CARIMUHKOD = 'P'");
    Transfer();
    const QStringList books = AllRowsOfBooks();
    // The payroll's database has a table TBLMUHAGEC of its own, which AllRowsOfBooks doesn't read.
    const auto staged = StagedRows("*");
    // Without this row, the transfer can't process employee 1012 and throws an error that names
    // him.
    Do("DELETE FROM TBLSICILEK WHERE SICILNO = '1012'");
    // During the transfer, another connection must still see the old books, since these would remain if the program
    // were killed.
    const auto meanwhile = [&](const QString&) { EXPECT_EQ(AllRowsOfBooks(), books); };
    EXPECT_THAT([&] { Transfer({}, meanwhile); }, testing::ThrowsMessage<Exception>(HasSubstr("1012")));
    EXPECT_EQ(AllRowsOfBooks(), books);
    EXPECT_EQ(StagedRows("*"), staged);
}

// The staged lines of the payroll and the rows of the books now share the table TBLMUHAGEC.
// Deleting the rows of the previous transfer must not mix them up.
TEST_P(EachPostingMethod, BooksCanBeInPayrollDatabase) {
    UseSampleBooks(Driver(), Company.Database.FileName());
    Transfer();
    Transfer();
    // The net pay is in one of the two tables, depending on the posting method. ABS is needed for
    // the first, where credits are negative. Exactly one row may remain, so a copy left by the
    // first transfer would be noticed.
    const QStringList nets = Rows(
        u"SELECT ABS(TUTAR) FROM TBLMUHAGEC WHERE KOD = '335-01-001' AND KAYITTIPI <> 3 UNION ALL SELECT TUTAR FROM "
        "TBLMUHFIS WHERE HES_KOD = '335-01-001'"_s);
    CloseMonth();
    ASSERT_EQ(nets.size(), 1);
    EXPECT_EQ(nets.front().toDouble(), StoredTotal("TNET_UCRET"));
}

TEST_P(EachPostingMethod, MissingAccountOfManyEmployeesIsOneNote) {
    Do("DELETE FROM PERSDET1 WHERE TIP = 6 AND SIRA_NO = 10");
    const QStringList notes = Transfer();
    ASSERT_EQ(notes.size(), 1);
    // The note lists the first employees and gives the number of the others ("kişi daha"). The
    // pattern ends without a line break, so the whole message must be a single line.
    EXPECT_THAT(notes[0].toStdString(),
                testing::MatchesRegex("Sicil No : 1001, 1002, .* kişi daha Tip : 6 Sıra No : 10 [^\n]*"));
}

INSTANTIATE_TEST_SUITE_P(Books, EachPostingMethod,
                         testing::Values(BooksDesktop::Staging, BooksDesktop::Direct, BooksDesktop::StagingWithIdentity,
                                         BooksDesktop::AutomationServer));

class RefusedLines : public testing::Test, protected BooksDesktop {
protected:
    // The recorded connection has only the payroll's login, so no accounting database is set.
    RefusedLines() : BooksDesktop(CreateSampleCompany, Recorded) { Do("UPDATE TBLKODPRM SET ENTEGRE_DB_NAME = NULL"); }
};

TEST_F(RefusedLines, ErrorNamesEmployeeAndKeepsPreviousTransfer) {
    Transfer();
    const auto staged = StagedRows("*");
    const QStringList details = Rows(u"SELECT * FROM TBLMUHDETAY"_s);
    // Makes the statement that writes the lines of employee 1003 fail. Lines are sent once for
    // each employee, which is why the error can begin with his number. The lines of employees
    // written before him must disappear again, and those of the first transfer must still be
    // there.
    Break(u"MUHAGECKAYIT '01','1003'"_s);
    EXPECT_THAT([&] { Transfer(); }, testing::ThrowsMessage<Exception>(testing::AllOf(
                                         testing::StartsWith("Personel: 1003 "), HasSubstr("Disk dolu"))));
    EXPECT_EQ(StagedRows("*"), staged);
    EXPECT_EQ(Rows(u"SELECT * FROM TBLMUHDETAY"_s), details);
}

// Balances of 335 are negative. If the closed part paid 60 and the current one 40, the first
// transfer gives -40 and the second -100, and the difference is the 60 of the closed part.
TEST_F(VoucherTransfer, TransfersWholeMonthOrOnlyCurrentPart) {
    AddEverything();
    Do("UPDATE TBLPUANTAJ SET DEGER = DEGER / 2, TUTAR = ROUND(TUTAR / 2, 2)");
    BatchRun run({});
    ClosePartOfMonth(run, RestOfMonth::RemainingDays);
    EXPECT_THAT(Transfer({.currentPartOnly = true}), IsEmpty());
    const double currentNet = Balance(u"335"_s);
    EXPECT_THAT(Transfer(), IsEmpty());
    EXPECT_NEAR(currentNet - Balance(u"335"_s), StoredTotal("TNET_UCRET"), 0.001);  // the net of the closed part
    EXPECT_EQ(Balance(), 0);
}

TEST_F(VoucherTransfer, MinimumWageSupportIsSharedByEligibleEmployees) {
    CloseMonth();
    // January 2025 becomes the base month, and YEDEK16 sets the ten lira a day. Employees 1006 and
    // 1002 also get remissions of other laws, so the support has to be shared alongside these.
    Do("UPDATE TBLKODPRM SET ASGARIUCRETBAZYIL = 2025, ASGARIUCRETBAZAY = 1, YEDEK16 = 10; "
       "UPDATE TBLSICILAY SET K4447_M30_TERKIN = 'E', K4447_M30_TERKIN_TARIH = '2024-12-10', K4447_M30_TERKIN_SURE = "
       "12 WHERE AY = 2 AND SICILNO = '1006'; UPDATE TBLSICILAY SET K6322_TERKIN_ISVEREN = 'E', K6322_TERKIN_ISCI = "
       "'E' WHERE AY = 2 AND SICILNO = '1002'");
    Transfer();
    const double premiums = Balance(u"361"_s);
    EXPECT_THAT(Transfer({.includesMinimumWageSupport = true}), IsEmpty());
    // The support is ten lira for each day of January. The days of the pensioner and the apprentice don't count.
    const double days =
        ReadNumber(u"SELECT SUM(TSSK_NORM_GUN + TSSK_IZIN_GUN) FROM PUAN WHERE SICILNO NOT IN ('1005', '1013')"_s);
    // The support reduces the premiums owed. The negative balance of 361 therefore rises by its
    // amount.
    EXPECT_NEAR(Balance(u"361"_s) - premiums, days * 10, 0.05);
    EXPECT_THAT(Rows(u"SELECT SICILNO FROM MUHDETAY WHERE TIP = 5 AND SIRA_NO = 21 AND SICILNO IN ('1001', '1005')"_s),
                ElementsAre(u"1001"_s));

    // The support is booked once a month, with the voucher of the month's first part.
    Do("UPDATE TBLPUANTAJ SET DEGER = DEGER / 2, TUTAR = ROUND(TUTAR / 2, 2) WHERE AY = 2");
    // The support is a negative cost, and the minus turns it into a positive amount.
    const auto booked = [] { return -ReadNumber(u"SELECT SUM(TUTAR) FROM MUHDETAY WHERE TIP = 5 AND SIRA_NO = 21"_s); };
    const TransferOptions part{.currentPartOnly = true, .includesMinimumWageSupport = true};
    EXPECT_THAT(Transfer(part), IsEmpty());
    EXPECT_NEAR(booked(), days * 10, 0.05);
    BatchRun run({});
    ClosePartOfMonth(run, RestOfMonth::RemainingDays);
    EXPECT_THAT(Transfer(part), IsEmpty());
    EXPECT_EQ(Balance(), 0);
    // The whole month replaces the vouchers of both parts, and it must contain the support once,
    // not once for each part.
    Transfer({.includesMinimumWageSupport = true});
    EXPECT_NEAR(booked(), days * 10, 0.05);
}

TEST_F(VoucherTransfer, EachWageCodeHasItsOwnVoucher) {
    // AYLIK is transferred twice. The second time must replace voucher 1 and not create a third
    // one, and it must leave the voucher of ISCI alone.
    for (const QString& code : {u"AYLIK"_s, u"ISCI"_s, u"AYLIK"_s}) Transfer({.wageCode = code});
    EXPECT_THAT(Books.Rows(u"SELECT DISTINCT FISNO, ENTEGREFKEY FROM TBLMUHFIS ORDER BY 1"_s),
                ElementsAre(u"000000000000001|ZPP202501001AYLIK"_s, u"000000000000002|ZPP202501001ISCI"_s));
    CloseMonth();
    EXPECT_EQ(Balance(u"335"_s),
              -ReadNumber(u"SELECT ROUND(SUM(P.TNET_UCRET), 2) FROM PUAN P, SICILAY M WHERE M.SICILNO = "
                          "P.SICILNO AND M.AY = P.AY AND M.HESAPKODU IN ('AYLIK', 'ISCI')"_s));
}

// The wage code follows the company in the key without a separator. Company 01 with the code AYLIK
// and company 01A with the code YLIK would both get ZPP202501001AYLIK. The transfer is refused
// only once company 01A really has that wage code, and a transfer without a code isn't affected.
TEST_F(VoucherTransfer, VoucherOfWageCodeNeverReplacesThatOfAnotherCompany) {
    Do("INSERT INTO TBLSIRKET (ISYERI) VALUES ('01A')");
    EXPECT_NO_THROW(Transfer({.wageCode = u"AYLIK"_s}));
    Do("INSERT INTO TBLHESAP (ISYERI, HESAPKODU, YIL, AY, AYICI) VALUES ('01A', 'YLIK', 2025, 1, 0)");
    EXPECT_THAT([&] { Transfer({.wageCode = u"AYLIK"_s}); }, testing::ThrowsMessage<Exception>(HasSubstr("01A")));
    EXPECT_NO_THROW(Transfer());
    // Here the other company's voucher for all employees would have the same key: 01ISCI without a
    // code reads like 01 with the code ISCI.
    Do("INSERT INTO TBLSIRKET (ISYERI) VALUES ('01ISCI')");
    EXPECT_THAT([&] { Transfer({.wageCode = u"ISCI"_s}); }, testing::ThrowsMessage<Exception>(HasSubstr("01ISCI")));
}

TEST_F(VoucherTransfer, TransferDeletesDetailsOfDeletedEmployee) {
    Transfer();
    const int details = Rows(u"SELECT TIP FROM MUHDETAY WHERE SICILNO = '1002'"_s).size();
    Do("DELETE FROM TBLSICIL WHERE SICILNO = '1001'");
    Transfer();
    EXPECT_THAT(Rows(u"SELECT TIP FROM MUHDETAY WHERE SICILNO = '1001'"_s), IsEmpty());
    // An unchanged count shows that the details of the other employees were neither lost nor
    // written twice.
    EXPECT_EQ(Rows(u"SELECT TIP FROM MUHDETAY WHERE SICILNO = '1002'"_s).size(), details);
}

// The three steps differ in what is missing. If posting is switched off, the lines are staged, the
// books stay as they were, and a note says so. If no accounting database is named, the staged
// lines lack the account's name, which comes from the chart in the books. If the named database
// can't be reached, the transfer fails.
TEST_F(VoucherTransfer, WithoutBooksLinesAreOnlyStagedAndClerkIsTold) {
    Transfer();
    const QStringList books = AllRowsOfBooks();
    Company->Mh_Hes_Ent = u'H';
    EXPECT_THAT(Transfer().join(u' ').toStdString(), HasSubstr("gönderilmedi"));
    EXPECT_EQ(AllRowsOfBooks(), books);

    Do("UPDATE TBLKODPRM SET ENTEGRE_DB_NAME = NULL; UPDATE TBLSICIL SET DETAY_KOD = NULL WHERE SICILNO = '1004'");
    EXPECT_THAT(
        Transfer(),
        ElementsAre(testing::_,
                    u"Detay kodu girilmemiş personel muhasebeye aktarılmadı. Kodunu 22 numaralı programda giriniz. "
                    "Sicil No : 1004"_s));
    EXPECT_THAT(StagedRows("KOD, HESAPISMI", "SIRA_NO = 10"), ElementsAre("335-01-001|"));

    Do("UPDATE TBLKODPRM SET ENTEGRE_DB_NAME = 'YANLIS'");
    EXPECT_THAT([&] { Transfer(); },
                testing::ThrowsMessage<Exception>(HasSubstr("YANLIS veritabanına bağlanılamadı.")));
}

TEST_F(VoucherTransfer, ThePasswordOfTheBooksIsWrittenNowhere) {
    Do("UPDATE TBLKODPRM SET ENTEGRE_DB_USERNAME = 'MUH', ENTEGRE_DB_PASSWORD = 'gizli-7Qx'");
    // The log is switched on so that what it records is searched as well.
    Company->SetLog_Tutulacak(u'E');
    Transfer();
    EXPECT_EQ(WithoutSecrets(u"PWD=gizli-7Qx"_s), u"PWD=***");
    // Searches each table of both databases. TBLKODPRM is excluded because the password is set
    // there.
    for (CompanyDatabase* database : {&Books, &Company.Database})
        for (const QString& table : database->Rows(u"SELECT NAME FROM sys.tables WHERE NAME <> 'TBLKODPRM'"_s))
            EXPECT_THAT(database->Rows(u"SELECT * FROM "_s + table).filter(u"gizli-7Qx"_s), IsEmpty());
}

TEST_F(VoucherTransfer, TheProgramTransfersTheDifferenceOfATypedMonth) {
    // This debt belongs to the normal pay of the month. The net of the difference below must not
    // be reduced by it.
    Do("UPDATE TBLSICILAY SET TERSBAKIYE = 50 WHERE SICILNO = '1001'");
    CloseMonth();
    Do("INSERT INTO TBLFPUANTAJ (ISYERI, SICILNO, YIL, AY, AYICI, TIP, SIRA_NO, DEGER, TUTAR) VALUES ('01', '1001', "
       "2025, "
       "1, 0, 1, 1, 0, 6000)");
    // One answer for each message: the missing month, the invalid date and the completed transfer.
    User.Box(mrOk).Box(mrOk).Box(mrOk);
    InDialog<TMuhAktar_Form>(234, [&](TMuhAktar_Form& form) {
        KeepPicture(form, "muh_aktar_fark");
        EXPECT_FALSE(form.cbAsgariUcret->Visible() || form.GrpSirket->Visible());
        // The form must put the focus on the field that it complains about, because the 1 is typed
        // into whichever control is active.
        form.nedtFarkAy->SetText({});
        ClickOn(*form.TamamBn);
        EXPECT_EQ(form.ActiveControl(), form.nedtFarkAy);
        Type(u"1"_s);
        const QString date = form.muhtar->Text();
        // Turns 28 February into 31 February, which doesn't exist. Nothing may be staged with such
        // a date.
        form.muhtar->SetText(QString(date).replace(u"28"_s, u"31"_s));
        ClickOn(*form.TamamBn);
        EXPECT_THAT(StagedRows("KOD"), IsEmpty());
        form.muhtar->SetText(date);
        ClickOn(*form.TamamBn);
    });
    EXPECT_THAT(User.Shown,
                ElementsAre(u"Fark ayı 1 ile 12 arasında olmalıdır!"_s,
                            u"Muhasebe tarihi boş ya da geçersiz. Fişin tarihini giriniz."_s, u"İşlem tamamlandı."_s));
    EXPECT_THAT(Books.Rows(u"SELECT ENTEGREFKEY, TARIH, ACIKLAMA, TUTAR FROM TBLMUHFIS WHERE SIRA = 1"_s),
                ElementsAre(u"ZPPFARK202501001|2025-02-28|OCAK/2025 FARKI  NORMAL KAZANÇ|6000"_s));
    EXPECT_EQ(Balance(u"335"_s), -4289.46);  // 6,000 minus 900 premiums, 765 income tax and 45.54 stamp tax
    EXPECT_EQ(Balance(u"679"_s), 0);
}

// February's wage takes 1001 into the second tax bracket, but the difference must be booked as it was merged before.
TEST_F(VoucherTransfer, MergedDifferenceIsBookedUnchangedInLaterMonth) {
    CloseMonth();
    Do("INSERT INTO TBLFPUANTAJ (ISYERI, SICILNO, YIL, AY, AYICI, TIP, SIRA_NO, DEGER, TUTAR) VALUES ('01', '1001', "
       "2025, 1, 0, 1, 1, 0, 6000); UPDATE TBLSICILAY SET GV_MAT = 150000, GV_KUM = 20000 WHERE SICILNO = '1001' AND "
       "AY = 2");
    BatchRun run({});
    MergeDifference(run, {{2025, 1}, u"01"_s});
    CloseMonth();
    EXPECT_THAT(Transfer({.difference = YearMonth{2025, 1}}), IsEmpty());
    EXPECT_EQ(Balance(u"335"_s), -4289.46);

    // The stored result no longer fits the lines, so the transfer can't reuse it and must still
    // succeed.
    Do("UPDATE TBLFPUANTAJ SET TUTAR = 7000");
    EXPECT_THAT(Transfer({.difference = YearMonth{2025, 1}}), IsEmpty()) << "changed lines are calculated anew";
}

// The first difference of 4,200 is already settled when the second of 2,310 is entered. A normal
// transfer books both, 6,510 in total, and one of the current part books only the second. Both use
// the same key, so the later voucher replaces the earlier one. The 1 before the company number in
// the key is the part, which is 0 for a first difference.
TEST_F(VoucherTransfer, ASecondDifferenceBooksTheFirstAsWell) {
    const CompanyMonth january{{2025, 1}, u"01"_s};
    const auto owe = [&](int amount) {
        Change(
            Sql(u"INSERT INTO TBLFPUANTAJ (ISYERI, SICILNO, YIL, AY, AYICI, TIP, SIRA_NO, DEGER, TUTAR) VALUES ('01', "
                "'1001', 2025, 1, 0, 1, 1, 0, %1)",
                amount));
    };
    CloseMonth();
    owe(4200);
    BatchRun run({});
    MergeDifference(run, january);
    CloseMonth();
    MoveSettledDifferenceAside(january);
    owe(2310);
    const auto booked = [this] {
        return Books.Rows(
            u"SELECT ENTEGREFKEY, SUM(TUTAR) FROM TBLMUHFIS WHERE HES_KOD LIKE '7%' AND ACIKLAMA LIKE "
            "'%NORMAL KAZANÇ' GROUP BY ENTEGREFKEY ORDER BY 1"_s);
    };
    EXPECT_THAT(Transfer({.difference = january}), IsEmpty());
    EXPECT_THAT(booked(), ElementsAre(u"ZPPFARK202501101|6510"_s));
    EXPECT_EQ(Balance(u"679"_s), 0);
    Transfer({.difference = january, .currentPartOnly = true});
    EXPECT_THAT(booked(), ElementsAre(u"ZPPFARK202501101|2310"_s));
}

TEST_F(VoucherTransfer, DifferenceProgramCanAlsoTransferCurrentMonth) {
    Allow(234, {.view = u'E', .edit = u'E', .to = EncodeDate(2030, 1, 1)});
    User.Box(mrOk).Box(mrOk);
    InDialog<TMuhAktar_Form>(234, [](TMuhAktar_Form& form) {
        // Switches from the difference to the current month, so the fields for the difference
        // disappear and the key has no FARK.
        form.Bordro->SetItemIndex(1);
        EXPECT_FALSE(form.GrpFark->Visible());
        form.Masraf->SetChecked(true);
        form.DagitTutar->SetText(u"500"_s);
        form.gider__2->SetText(u"1"_s);
        // An extra cost needs both an earning and a deduction. The first click is refused and
        // moves the focus to the empty field, which receives the 2.
        ClickOn(*form.TamamBn);
        EXPECT_EQ(form.ActiveControl(), form.Gelir__2);
        Type(u"2"_s);
        ClickOn(*form.TamamBn);
    });
    EXPECT_THAT(User.Shown, ElementsAre(testing::_, u"İşlem tamamlandı."_s));
    EXPECT_THAT(Books.Rows(u"SELECT DISTINCT ENTEGREFKEY FROM TBLMUHFIS"_s), ElementsAre(u"ZPP202501001"_s));
}

// Each company gets a voucher with its own number, branch and key. The transfer switches between
// the companies and must return to the one that was selected before.
TEST_F(VoucherTransfer, AHeadOfficeTransfersTheCompaniesThatAreChecked) {
    Company->MerkezMi = true;
    Company.Database.LogIn(u"01"_s, true);
    Do("UPDATE TBLSIRKET SET SUBE_KODU = 2 WHERE ISYERI = '02'");
    const auto vouchers = [this] {
        return Books.Rows(u"SELECT DISTINCT FISNO, SUBE_KODU, ENTEGREFKEY, ISLEMSIRANO FROM TBLMUHFIS ORDER BY 1, 4"_s);
    };
    User.Box(mrOk);
    InMonthlyForm([](TMuhAktar_Form& form) {
        KeepPicture(form, "muh_aktar_aylik");
        form.Sayfalar->SetActivePage(form.SayfaMasraf);
        KeepPicture(form, "muh_aktar_masraf");
        ClickOn(*form.BitBtn1);
        ClickOn(*form.TamamBn);
    });
    EXPECT_THAT(User.Shown, ElementsAre(u"İşlem tamamlandı."_s));
    const QStringList first = vouchers();
    ASSERT_THAT(first, ElementsAre(u"000000000000001|0|ZPP202501001|2"_s, u"000000000000002|2|ZPP202501002|2"_s));
    EXPECT_EQ(Company->IsYeri(), u"01");

    // If a voucher must be reversed, the clerk is asked first.
    Company->SetMuhTersKayit(true);
    // The first answer declines the reversal, so nothing may change, and the second accepts it. No
    // companies are checked in this form, so only company 01 is transferred again. It gets a
    // further entry under the same voucher number, and the voucher of company 02 stays.
    User.Box(mrNo).Box(mrYes).Box(mrOk);
    InMonthlyForm([&](TMuhAktar_Form& form) {
        ClickOn(*form.TamamBn);
        EXPECT_EQ(vouchers(), first);
        ClickOn(*form.TamamBn);
    });
    EXPECT_THAT(vouchers(), ElementsAre(first[0], u"000000000000001|0|ZPP202501001|3"_s, first[1]));
}

TEST_F(VoucherTransfer, AHeadOfficeIsToldInWhichCompanyAnEmployeeWasLeftOut) {
    Company->MerkezMi = true;
    Company.Database.LogIn(u"01"_s, true);
    // The statement has no condition on the company, so it affects employee 1001 of each company.
    // One message must then tell the two apart.
    Do("UPDATE TBLSICIL SET DETAY_KOD = NULL WHERE SICILNO = '1001'");
    User.Box(mrOk);
    InMonthlyForm([](TMuhAktar_Form& form) {
        ClickOn(*form.BitBtn1);
        ClickOn(*form.TamamBn);
    });
    for (const char* company : {"İşyeri 01: Detay kodu", "İşyeri 02: Detay kodu"})
        EXPECT_THAT(User.Shown.last().toStdString(), HasSubstr(company));
}

TEST_F(VoucherTransfer, ReplacingVoucherNeedsRightToVouchers) {
    // The user may use the difference program but gets no right to vouchers. Without the voucher
    // inserted below, nothing would be replaced and this right wouldn't matter.
    Allow(234, {.view = u'E', .edit = u'E', .to = EncodeDate(2030, 1, 1)});
    // There is already a voucher for this month's difference, which the transfer would replace.
    Do("UPDATE TBLSIRKET SET KACAYICI = 1");
    ChangeBooks(
        "INSERT INTO TBLMUHFIS (YIL_KODU, AY_KODU, FISNO, SIRA, TARIH, ENTEGREFKEY) VALUES (2025, 1, '1', 1, "
        "'2025-01-31', 'ZPPFARK202501001')");
    const QStringList books = AllRowsOfBooks();
    User.Box(mrOk);
    InDialog<TMuhAktar_Form>(234, [](TMuhAktar_Form& form) { ClickOn(*form.TamamBn); });
    EXPECT_THAT(User.Shown, ElementsAre(testing::Ne(u"İşlem tamamlandı."_s)));
    EXPECT_EQ(AllRowsOfBooks(), books);
}

}  // namespace
