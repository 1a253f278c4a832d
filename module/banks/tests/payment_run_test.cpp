/*
 * Runs the bank payment screens and jobs against a test company and checks what they leave in the
 * database, on the screen and in reports. A test first shapes cards, payroll lines, parameters and
 * rights with SQL or helpers, then makes a payment run through its dialog or directly as a job,
 * and reads the paid amounts back from TBLBANKA or BANKA. The later tests take such payments
 * onwards into a hand-edited transfer, a printed list, a text file and an archive. Several tests
 * lean on payments that exist before any run, 17002.12 for 1001 and 20500.5 for 1002, to show that
 * a refused or failed run leaves them alone.
 */
#include "framework/controls/key_edit.h"
#include "framework/controls/db_number.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "module/banks/runs/banka_dosya_olustur_form.h"
#include "module/banks/runs/banka_liste.h"
#include "module/banks/runs/banka_text_olustur.h"
#include "module/banks/runs/banktransform.h"
#include "module/banks/runs/fark_bank_olus_form.h"
#include "module/banks/runs/frm_bank_arsiv.h"
#include "module/banks/runs/payment_run.h"
#include "module/banks/tests/bank_desktop.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/messages.h"
#include "module/payslips/yatay_bordro.h"
#include "module/period/month_transfer.h"
#include "module/period/period_pointer.h"
#include "platform/controls/standard.h"
#include "tests/support/field_entry.h"
#include "tests/support/report_user.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Offers two ways to make a run: through the dialog, where rights, controls and messages take
// part, or directly as a job, where options are passed in and an exception reaches the test.
class PaymentRun : public BankDesktop {
protected:
    // The callback sets the dialog's controls before the button is pressed. The OK answer must be
    // queued before the click, because the confirmation comes up while the click is still being
    // handled.
    void Create(const std::function<void(TBankaDosyaOlusturForm&)>& choose = {}) {
        InDialog<TBankaDosyaOlusturForm>(78, [&](TBankaDosyaOlusturForm& form) {
            if (choose) choose(form);
            User.Box(mrOk);
            ClickOn(*form.tamambn);
        });
    }
    // Skips the dialog, so a refusal surfaces as an exception that EXPECT_THROW can catch, and no
    // answer has to be queued.
    void Create(PaymentRunOptions options) {
        BatchRun run(PaymentRunJob());
        CreatePaymentRun(run, options);
    }
    // Gives the four account amounts as "a|b|c|d". Rows are joined with a semicolon, so an
    // employee paid twice shows up as a mismatch, and one without a row gives an empty string.
    QString PaidAmounts(int number, const QString& company = u"01"_s) {
        return Rows(u"SELECT TUTAR_1, TUTAR_2, TUTAR_3, TUTAR_4 FROM TBLBANKA WHERE ISYERI='%1' AND SICILNO='%2'"_s
                        .arg(company)
                        .arg(number))
            .join(u';');
    }
    // Gives the month an earlier part numbered 1. Employee 1002 gets a copy of the payroll lines
    // there, 1003 a net wage of 1000 with a refund of 100 - 1 = 99 and a tax difference of 40, and
    // 1004 only a negative tax difference of -40.
    void ClosePartsOfTwoEmployees() {
        Change(u"UPDATE TBLSIRKET SET KACAYICI=1 WHERE ISYERI='01'"_s);
        CopyRows(Driver(), u"TBLPUANTAJ"_s, u"AYICI"_s, u"1"_s, u"ISYERI='01' AND SICILNO='1002'"_s);
        Change(
            u"INSERT INTO TBLPUAN (ISYERI, SICILNO, YIL, AY, AYICI, TNET_UCRET, TVI_MAT, TVIDVTUT, TTAS_ISVR) VALUES "
            "('01', '1003', 2025, 1, 1, 1000, 100, 1, 40), ('01', '1004', 2025, 1, 1, 0, 0, 0, -40)"_s);
    }
};

TEST_F(PaymentRun, PaysIntoTheFirstAccountThatHasANumber) {
    // With accounts 3 and 4 filled and 1 empty, the wage must land in TUTAR_3: the lowest filled
    // account wins, and the wage isn't split.
    UpdateCard(1005, u"HESAP_1=NULL, HESAP_3='3', HESAP_4='4'"_s);
    UpdateCard(1006, u"HESAP_1=NULL, IBAN_1=NULL, IBAN_2='TR110099900000000000001001'"_s);
    Pay(1001, u"99, 0, 0, 0"_s, u"02"_s);
    // Both companies start with a row here. The run for company 01 clears its own row and must
    // leave that of 02, just as it leaves the 99 paid there.
    Change(u"INSERT INTO TBLBANKABCK (BCKNO, ISYERI) VALUES ('1', '01'), ('1', '02')"_s);
    Allow(78, {.view = u'E', .insert = u'E'});
    Create();
    EXPECT_EQ(User.Shown.last(), u"İşlem tamamlandı."_s);
    EXPECT_THAT(Rows(u"SELECT COUNT(*) FROM TBLBANKA WHERE ISYERI='01'"_s),
                ElementsAre(u"13"_s));  // all but 1014, who left last year
    // The wage itself isn't the point here, so the pattern accepts any amount of five to eight
    // characters and fixes only the column it stands in.
    EXPECT_THAT(PaidAmounts(1005).toStdString(), testing::MatchesRegex(R"(0\|0\|[0-9.]{5,8}\|0)"));
    EXPECT_THAT(PaidAmounts(1006).toStdString(), testing::MatchesRegex(R"(0\|[0-9.]{5,8}\|0\|0)"));  // only an IBAN
    EXPECT_EQ(PaidAmounts(1001, u"02"_s), u"99|0|0|0"_s);
    EXPECT_THAT(Rows(u"SELECT ISYERI FROM TBLBANKABCK"_s), ElementsAre(u"02"_s));
}

TEST_F(PaymentRun, PaidAmountsMatchPayrollRegister) {
    // Leaves 1003 with no wage at all in the local currency, only one in foreign currency. The run
    // must name this employee in its closing message instead of paying.
    Change(
        u"UPDATE TBLSICILAY SET UCRETI=0, NETI=0, DOVIZ_CINSI=1, DOVIZ_MAAS=1000 WHERE SICILNO='1003'; UPDATE "
        u"TBLPUANTAJ SET TUTAR=0 "
        "WHERE SICILNO='1003'"_s);
    // 1004 left last month and 1005 starts next month, but both have payroll lines in this month.
    for (const QString& card : {u"TBLSICIL"_s, u"TBLGIRCIK"_s})
        Change(
            Sql(u"UPDATE %1 SET CIKISTAR='2024-12-31' WHERE SICILNO='1004'; UPDATE %1 SET GIRISTAR='2025-02-03' "
                "WHERE SICILNO='1005'",
                Raw(card)));
    Create();
    EXPECT_TRUE(User.Shown.last().contains(u"Ücreti girilmemiş personele ücret ödenmiyor (sicil no: 1003)"));
    auto& payroll = Open<TYatay_bordro>(140);
    payroll.BitBtn2->Click();
    for (const TYatayBrdAlanTip column : {tSicNo, tNetOde}) payroll.cblbAlanlar->SetChecked(column, true);
    QStringList paid;
    // The leading colons pick the function that returns query rows. Without them the fixture's own
    // Rows, which returns joined text, would be found first.
    for (const TXQuery& row : ::Rows(u"SELECT SICILNO, TUTAR_1 FROM BANKA"_s))
        paid.append(Text(row, u"SICILNO") + u'|' + FormatFloatText(Amount(row, u"TUTAR_1"), 2));
    // The register's total line has to agree as well, so an employee whom the register counts but
    // the run leaves out makes the test fail.
    paid.append(u"Toplam|"_s + FormatFloatText(ReadNumber(u"SELECT SUM(TUTAR_1) FROM BANKA"_s), 2));
    // The register may hold further lines, such as headings, so the paid lines only have to be
    // among them.
    EXPECT_THAT(RowsOf(RunReport(payroll)), testing::IsSupersetOf(paid));
}

// 1001 earns 30,000 in January 2023.
class DifferenceRun : public testing::Test, protected PayrollDesktop {
protected:
    DifferenceRun() : PayrollDesktop([](SqlDriver& driver) { CreateTestCompany(driver, 2023, 1); }) {}
};

// From a raise of 6,000, payroll deducts 900 for premiums, 765 for income tax and 45.54 for stamp tax.
TEST_F(DifferenceRun, PaysTheNetOfTheRaise) {
    // The month is closed first and the raise is entered for January afterwards, so it becomes a
    // difference on a finished month. The period must be reloaded after the transfer, or the
    // program would go on working in the old month.
    BatchRun transfer(MonthTransferJob());
    SirketDevret(transfer, CompanyMonth::Current(), NewLines::ThirtyDays, true);
    ReloadCompanyPeriod();
    Change(
        u"INSERT INTO TBLFPUANTAJ (ISYERI, SICILNO, YIL, AY, AYICI, TIP, SIRA_NO, DEGER, TUTAR) VALUES "
        "('01', '1001', 2023, 1, 0, 1, 1, 0, 6000)"_s);
    InDialog<TFarkBankOlusForm>(115, [&](TFarkBankOlusForm& form) {
        form.CBBankaSec->SetChecked(true);
        // Index 1 is the second account, so the money is expected in TUTAR_2 and TUTAR_1 stays 0.
        form.RGBanka->SetItemIndex(1);
        User.Box(mrOk);
        ClickOn(*form.Tamam);
    });
    // 6000 - 900 - 765 - 45.54 = 4289.46. Only the net of the raise is paid, not the January wage
    // again.
    EXPECT_THAT(Rows(u"SELECT SICILNO, TUTAR_1, TUTAR_2 FROM TBLBANKA"_s), ElementsAre(u"1001|0|4289.46"_s));

    // The file of a difference has another name, so it doesn't replace the file of the wages.
    Change(u"INSERT INTO BANKA_ISIM VALUES ('046', 'DENEME BANKASI')"_s);
    // The first pass runs while the FARKODEMESI parameter left by the difference run is still
    // there. Deleting it at the end of that pass makes the second one count as a wage payment, so
    // the order of the names matters.
    for (const QString& name : {u"FARK.TXT"_s, u"MAAS.TXT"_s}) {
        auto& file = Open<TBankaTextOlustur>(79);
        file.OnSorguPCont->SetActivePage(file.genel_kisit);
        Enter(*file.banka_kodu, u"046"_s);
        // In the first pass the bank has no saved settings, so entering its code starts a new
        // record. The Post below stores it, and the second pass merely opens it.
        EXPECT_EQ(file.HasUnsavedInput(), name == u"FARK.TXT") << "a bank that is there was only looked at";
        file.BankList->SetFocus();
        file.BankList->SetItemIndex(0);
        // Leaving the list is what fills in the file name, so the focus has to be in the list
        // before Tab is pressed.
        Press("Tab");
        EXPECT_EQ(file.text_ismi->Text(), name);
        file.BTEXTQ->Post();
        Change(u"DELETE FROM TBLPRGPRM WHERE ANAHTAR = 'FARKODEMESI'"_s);
    }
}

TEST_F(PaymentRun, PaymentKindDecidesAmount) {
    ClosePartsOfTwoEmployees();
    Create({.kind = PaymentKind::Advance});
    EXPECT_EQ(PaidAmounts(1002), u"5000|0|0|0"_s);
    EXPECT_EQ(PaidAmounts(1008), u"0|0|0|0"_s);  // his deduction is a garnishment, not an advance
    Create([](TBankaDosyaOlusturForm& form) {
        // Down moves on to the next payment kind, which brings up the choice of advances. The
        // deduction number stays disabled until cbAvansSecimYapilsin is ticked, as the next dialog
        // does.
        form.ne->SetFocus();
        Press("Down");
        EXPECT_TRUE(form.gbAvansSecim->Visible());
        EXPECT_FALSE(form.neKesinti->Enabled());
        form.ayicitop->SetChecked(true);
        form.CBBankaSec->SetChecked(true);
        form.RGBanka->SetItemIndex(3);
        KeepPicture(form, "payment_run");
    });
    // 5000 from the current part plus 5000 from the copied part 1 makes 10000, and index 3 sends
    // it to the fourth account.
    EXPECT_EQ(PaidAmounts(1002), u"0|0|0|10000"_s);
    Create([](TBankaDosyaOlusturForm& form) {
        form.ne->SetFocus();
        Press("Down");
        ClickOn(*form.cbAvansSecimYapilsin);
        Enter(*form.neKesinti, u"2"_s);
    });
    // Neither employee has an advance under deduction 2, so a run narrowed to that number pays
    // nothing.
    EXPECT_EQ(PaidAmounts(1002), u"0|0|0|0"_s);
    EXPECT_EQ(PaidAmounts(1008), u"0|0|0|0"_s);

    Change(u"INSERT INTO TBLNEMA VALUES ('01', '1001', 0, 10.125), ('01', '1002', 0, -10.125)"_s);
    Create({.kind = PaymentKind::SavingsInterest});
    // Halves are rounded away from zero on both sides: 10.125 becomes 10.13 and -10.125 becomes
    // -10.13. Employees without a TBLNEMA row get no payment row.
    EXPECT_THAT(Rows(u"SELECT TUTAR_1 FROM TBLBANKA ORDER BY SICILNO"_s), ElementsAre(u"10.13"_s, u"-10.13"_s));

    // Makes the same run without and with the earlier parts and returns the difference, so the
    // expected numbers don't depend on the wage of the current part. Rounding removes
    // floating-point noise from the subtraction.
    const auto addedByParts = [&](PaymentRunOptions options, int number) {
        const auto paid = [&] {
            Create(options);
            return ReadNumber(
                Sql(u"SELECT TUTAR_1 FROM BANKA WHERE ISYERI='01' AND SICILNO=%1", QString::number(number)));
        };
        const double without = paid();
        // The inner lambda holds options by reference, so its second call sees this change. The
        // options themselves are a copy, so the next call starts afresh.
        options.addsEarlierParts = true;
        return std::round(paid() - without);
    };
    EXPECT_EQ(addedByParts({}, 1003), 1000);
    // 1000 less the refund of 99 leaves 901. The next check pays that same 99 on its own.
    EXPECT_EQ(addedByParts({.excludesRefund = true}, 1003), 901);
    EXPECT_EQ(addedByParts({.kind = PaymentKind::ExpenseRefund}, 1003), 99);
    EXPECT_EQ(addedByParts({.kind = PaymentKind::TaxDifference}, 1003), 40);
    EXPECT_EQ(addedByParts({.kind = PaymentKind::TaxDifference}, 1004), 0);
    // A negative tax difference in one part of the month must not reduce the payment for another part.
    Change(u"UPDATE TBLSICILAY SET GV_MAT=1000, GV_KUM=5000 WHERE SICILNO='1004'"_s);
    // The current part now has tax figures of its own, so a plain sum would lower its payment by
    // 40. The earlier part must count as 0 instead.
    EXPECT_EQ(addedByParts({.kind = PaymentKind::TaxDifference}, 1004), 0);
}

// 1007 left on 15 January 2025.
TEST_F(PaymentRun, EarlierRefundsAreSubtractedOnlyInExitMonth) {
    Company->PrgParam()->AddPrgItem(u"MIRVALEN"_s, u"VERGIIADE"_s, {});
    // Pays the refund twice, with KALANIND at 0 and then at 120, and returns how much the second
    // payment fell.
    const auto subtractedRefund = [&] {
        const auto paid = [&](int ahead) {
            Change(Sql(u"UPDATE TBLSICILAY SET KALANIND=%1", ahead));
            Create({.kind = PaymentKind::ExpenseRefund});
            return ReadNumber(u"SELECT TUTAR_1 FROM BANKA WHERE SICILNO='1007'"_s);
        };
        const double whole = paid(0);
        return std::round(whole - paid(120));
    };
    EXPECT_EQ(subtractedRefund(), 120);
    // The new exit date is in January too, but a year earlier. Comparing only the month number
    // would still subtract 120, so the year has to count.
    for (const QString& table : {u"TBLSICIL"_s, u"TBLGIRCIK"_s})
        Change(Sql(u"UPDATE %1 SET CIKISTAR='2024-01-15' WHERE SICILNO='1007'", Raw(table)));
    EXPECT_EQ(subtractedRefund(), 0);
}

TEST_F(PaymentRun, AHeadOfficePaysARangeOfCompanies) {
    Company.Database.LogIn(u"01"_s, true);
    Create({.firstCompany = u"02"_s});
    // The range starts at 02, so company 01 keeps the payment it had before.
    EXPECT_EQ(PaidAmounts(1001), u"17002.12|0|0|0"_s);
    EXPECT_EQ(Rows(u"SELECT COUNT(*) FROM TBLBANKA WHERE ISYERI='02' AND TUTAR_1 > 0"_s),
              Rows(u"SELECT COUNT(*) FROM TBLSICILAY WHERE ISYERI='02'"_s));
    EXPECT_THROW(Create({.firstCompany = u"02"_s, .lastCompany = u"01"_s}), EZelvarWarning);

    // A company that can't get a new run for this month keeps its last one.
    Pay(1001, u"99, 0, 0, 0"_s, u"02"_s);
    // Company 02 now stands in December 2024 while the run is for January 2025. A range without a
    // last company reaches 02 as well, so the run must refuse before it clears the 99 there.
    Change(u"UPDATE TBLSIRKET SET SIMDIKIYIL=2024, SIMDIKIAY=12 WHERE ISYERI='02'"_s);
    EXPECT_THROW(Create({.firstCompany = u"01"_s}), EZelvarWarning);
    EXPECT_EQ(PaidAmounts(1001, u"02"_s), u"99|0|0|0"_s);
}

TEST_F(PaymentRun, AFailureHalfWayKeepsTheLastRun) {
    // Makes the insert for 1008 fail, after employees with lower numbers have had their turn. Both
    // the deletion of the old run and the new rows must be undone together.
    Break(u"VALUES ('01','1008'"_s);
    Create();
    EXPECT_TRUE(User.Shown.last().contains(u"1008"_s));
    EXPECT_THAT(Rows(u"SELECT TUTAR_1 FROM TBLBANKA ORDER BY SICILNO"_s), ElementsAre(u"17002.12"_s, u"20500.5"_s));
}

TEST_F(PaymentRun, AMonthWithoutADifferencePayrollKeepsTheLastRun) {
    InDialog<TFarkBankOlusForm>(115, [&](TFarkBankOlusForm& form) {
        // The dialog proposes the month before the current one. January 2025, entered below, has
        // no difference payroll, so the run is refused and the focus goes back to the month.
        EXPECT_EQ(QString(form.Ay->Text() + u'/' + form.Yil->Text()), u"12/2024"_s);
        KeepPicture(form, "difference_run");
        form.Ay->SetText(u"1"_s);
        form.Yil->SetText(u"2025"_s);
        User.Box(mrOk);
        ClickOn(*form.Tamam);
        EXPECT_EQ(form.ActiveControl(), form.Ay);
    });
    EXPECT_EQ(PaidAmounts(1001), u"17002.12|0|0|0"_s);
}

TEST_F(PaymentRun, ClerkSplitsAmountOverAccountsOfOneEmployee) {
    Allow(76, {.view = u'E', .insert = u'E', .edit = u'E'});
    auto& form = Open<TBanktransform>(76);
    const auto enter = [](const QString& text) {
        Type(text);
        Press("Tab");
    };
    form.SicilNo->SetFocus();
    enter(u"1002"_s);
    EXPECT_EQ(form.ActiveControl(), form.Tutar1);
    EXPECT_EQ(form.SubKod1_Adi->Text(), u"MODA"_s);
    enter(u"20000"_s);
    enter(u"500,25"_s);
    EXPECT_EQ(form.Toplam_tutar->AsFloat(), 20500.25);
    KeepPicture(form, "bank_transfer");
    // These two tabs pass the empty third and fourth accounts. Leaving the last one saves the row
    // and returns the focus to the employee number, ready for the next entry.
    Press("Tab");
    Press("Tab");
    EXPECT_EQ(PaidAmounts(1002), u"20000|500.25|0|0"_s);

    // An unknown number keeps the focus in the field and clears the previous employee's name, so
    // an amount can't be typed for the wrong person.
    enter(u"9999"_s);
    EXPECT_EQ(form.ActiveControl(), form.SicilNo);
    EXPECT_EQ(form.ad->Text(), u""_s);
    enter(u"1003"_s);
    EXPECT_EQ(form.ad->Text(), u"ÇİĞDEM GÜNEŞ"_s);
    enter(u"7"_s);
    for (int i = 0; i < 3; ++i) Press("Tab");
    // Employee 1002 still has a single row: the earlier 20500.5 was replaced by the typed amounts,
    // not joined by a second row.
    EXPECT_THAT(Rows(u"SELECT SICILNO, TUTAR_1 FROM TBLBANKA ORDER BY SICILNO"_s),
                ElementsAre(u"1001|17002.12"_s, u"1002|20000"_s, u"1003|7"_s));
}

TEST_F(PaymentRun, BankListHasBlockForEachCompany) {
    Company->MerkezMi = true;
    Company.Database.LogIn(u"01"_s, true);
    // The list shows the first account only. The 5 in the second account must therefore appear as
    // 0,00 and stay out of the total.
    Pay(1001, u"0, 5, 0, 0"_s);
    // The expected list has no line for 1003, and the total doesn't include this 5 either.
    UpdateCard(1003,
               u"BANKA_1='046', SUBE_1='7', HESAP_1='8', IBAN_1=NULL, MERNISNO='3'"_s);  // this branch isn't defined
    Pay(1003, u"5, 0, 0, 0"_s);
    // An IBAN alone is enough to be listed: the branch and account columns stay empty, but the 7
    // counts.
    UpdateCard(1004,
               u"ADI='C', SOYADI='D', MERNISNO='4', BANKA_1='046', SUBE_1=NULL, HESAP_1=NULL, "
               "IBAN_1='TR110099900000000000001001'"_s);
    Pay(1004, u"7, 0, 0, 0"_s);
    UpdateCard(1002, u"CIKISTAR='2024-12-20'"_s);  // left last month, but is still paid
    Change(u"DELETE FROM TBLSICILAY WHERE ISYERI='01' AND SICILNO='1002'"_s);
    Change(
        u"UPDATE TBLSICIL SET BANKA_1='046', SUBE_1='0144', HESAP_1='9', ADI='A', SOYADI='B', MERNISNO='1' "
        "WHERE ISYERI='02'"_s);
    // The cards of company 02 were all given the same data, so it doesn't matter which employee is
    // paid.
    const QString number = Rows(u"SELECT MIN(SICILNO) FROM TBLSICIL WHERE ISYERI='02'"_s)[0];
    Pay(number.toInt(), u"99.5, 0, 0, 0"_s, u"02"_s);

    auto& form = Open<TBanka_Liste>(77);
    form.sirket2->SetText(u"02"_s);
    form.Banka_Kodu->SetText(u"046"_s);
    form.chbSicilBasim->SetChecked(false);
    const QString header =
        u"Sıra No|Adı|Soyadı|TC Kimlik No|1. Banka Kodu|1. Şube Kodu|Şube Adı|1. Hesap No|IBAN|Tutar"_s;
    // Numbering and totals start again for each company: 0 + 20500.50 + 7 = 20507.50, then 99.50.
    // The grand total, 20607.00, stands once after the last block.
    EXPECT_EQ(
        RowsOf(RunReport(form)),
        (QStringList{u"Ünvan|ÖRNEK GIDA SANAYİ A.Ş."_s, u"Tarih|1 / 2025"_s, header,
                     u"1|ALİ|DEMİR|12345678901|046|0144|MODA|123456||0,00"_s,
                     u"2|AYŞE|YILMAZ|10987654321|046|0144|MODA|7654321|TR11 0099 9000 0000 0000 0010 01|20.500,50"_s,
                     u"3|C|D|4|046||||TR11 0099 9000 0000 0000 0010 01|7,00"_s, u"||||||||TOPLAM|20.507,50"_s, u""_s,
                     u"Ünvan|ÖRNEK LOJİSTİK LTD. ŞTİ."_s, u"Tarih|1 / 2025"_s, header,
                     u"1|A|B|1|046|0144|MODA|9||99,50"_s, u"||||||||TOPLAM|99,50"_s, u"||||||||G.TOPLAM|20.607,00"_s}));
}

TEST_F(PaymentRun, ArchivingNeedsUnusedNumberAndRight) {
    // Opens the screen anew for each attempt with the same number 7 and returns the last message
    // shown.
    const auto archive = [&] {
        auto& form = Open<TfrmBankArsiv>(228);
        form.btnArsivle->SetFocus();
        form.edtArsivKod->SetText(u"7"_s);
        User.Box(mrOk);
        ClickOn(*form.btnArsivle);
        return User.Shown.last();
    };
    const QString select = u"SELECT BCKNO, SICILNO, YIL, AY, TUTAR_1, HESAP_1 FROM TBLBANKABCK ORDER BY SICILNO"_s;
    const auto archived = ElementsAre(u"7|1001|2025|1|17002.12|123456"_s, u"7|1002|2025|1|20500.5|7654321"_s);
    EXPECT_EQ(archive(), u"İşlem başarıyla tamamlandı."_s);
    EXPECT_THAT(Rows(select), archived);
    // The second attempt must be refused without touching the archive, so the rows are compared
    // again to catch doubled or replaced ones.
    EXPECT_EQ(archive(), u"Bu arşiv kodu daha önce kullanılmış!"_s);
    EXPECT_THAT(Rows(select), archived);

    // Frees number 7 again, so that the missing insert right is the only reason left to refuse.
    Change(u"DELETE FROM TBLBANKABCK"_s);
    Allow(228, {.view = u'E'});
    EXPECT_NE(archive(), u"İşlem başarıyla tamamlandı."_s);
    EXPECT_THAT(Rows(select), IsEmpty());

    // The right comes back and the number is still free, so this refusal can only come from the
    // lack of payments to archive.
    Allow(228, {.view = u'E', .insert = u'E'});
    Change(u"DELETE FROM TBLBANKA"_s);
    EXPECT_EQ(archive(), u"Arşivleme yapılamadı! Arşivlenecek ödeme yok: önce 78 numaralı programda oluşturunuz."_s);
}

}  // namespace
