/*
 * Drives the salary payment form, program 79, by typed input and clicks, then checks what a run
 * leaves behind: the payment file, the parameters stored per bank in BANKA_TEXT, and the messages.
 * A typical test goes from Begin, which opens the form and fills it for bank 046, to Finish, which
 * runs it and returns the last message. Expected lines and sums rest on the desktop's cards and
 * payments plus what the test changes, so those changes must come before the run that reads them.
 */
#include <QScopeGuard>

#include "framework/data/sql.h"
#include "framework/controls/key_edit.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/controls/db_date_time.h"
#include "framework/forms/host_messages.h"
#include "framework/foundation/folders.h"
#include "module/banks/runs/banka_text_olustur.h"
#include "module/banks/tests/bank_desktop.h"
#include "platform/controls/dialogs.h"
#include "platform/controls/standard.h"
#include "platform/services/text_file.h"
#include "tests/support/field_entry.h"
#include "tests/support/selection_user.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Keeps the text of the list sent with RecordForPlugins. LParam carries only a handle, so the text
// is copied while the message is being handled. The base class goes first and records as usual.
class HostWithPlugins : public RecordingHost {
public:
    void WndProc(TMessage& message) override {
        RecordingHost::WndProc(message);
        if (message.Msg == HostMessage::RecordForPlugins) record = ObjectOf<TStrings>(qint32(message.LParam))->Text();
    }
    QString record;
};

class SalaryFileWindow : public BankDesktop {
protected:
    // Leaving the list with Tab is what applies the layout; selecting an item alone changes
    // neither file name nor captions. `form` must be set before.
    void Choose(const QString& layout) {
        form->BankList->SetFocus();
        form->BankList->SetItemIndex(form->BankList->Items()->IndexOf(layout));
        Press("Tab");
    }
    void Begin(const QString& layout) {
        form = &Open<TBankaTextOlustur>(79);
        form->OnSorguPCont->SetActivePage(form->genel_kisit);
        Enter(*form->banka_kodu, u"046"_s);
        Enter(*form->firma_kodu, u"56789"_s);
        Enter(*form->firma_sube_kodu, u"1234"_s);
        Enter(*form->firma_hesap_kodu, u"9876543"_s);
        Enter(*form->baciklama, u"HAZİRAN MAAŞI"_s);
        Enter(*form->text_ismi, path);
        // Comes last because a layout may rework the inputs above: it can change the ending of the
        // typed file name or build a new name from the company code.
        Choose(layout);
    }
    // The answers are queued before the click because the boxes open during it. Made for runs that
    // show two boxes; a test that expects one queues it itself.
    QString Finish() {
        User.Box(mrOk).Box(mrOk);
        ClickOn(*form->RaporBtn1);
        return User.Shown.last();
    }

    const QString path = folder.filePath(u"maas.txt"_s);
    TBankaTextOlustur* form = nullptr;
};

TEST_F(SalaryFileWindow, WritesFileAndStoresParameters) {
    Change(u"UPDATE TBLSIRKET SET UNVAN='ÖRNEK GIDA A.Ş.'"_s);
    for (const int number : {1001, 1002, 1003}) UpdateCard(number, u"BANKA_1='046', SUBE_1='1044'"_s);
    // 1003 left last month, but is still paid a difference.
    UpdateCard(1003, u"CIKISTAR='2024-12-20', HESAP_1='1111111'"_s);
    // Without his row for the month, the 75 from Pay is all that 1003 has to receive.
    Change(u"DELETE FROM TBLSICILAY WHERE SICILNO='1003'"_s);
    Pay(1003, u"75, 0, 0, 0"_s);
    Allow(79, {.view = u'E', .insert = u'E', .edit = u'E'});
    Begin(u"TL - İş Bankası"_s);
    KeepPicture(*form, "salary_file");
    const QString message = Finish();

    // Branch 1234 and the company code, padded to twelve digits, open the first line. The last
    // line has the number of payees, 3, and the sum 17002.12 + 20500.50 + 75.00 = 37577.62.
    EXPECT_EQ(Content(path), Records({u"1061234000000056789ÖRNEK GIDA A.Ş.          TRYF"_s,
                                      u"2H10440123456 000000017002.12ALİ DEMİR                HAZİRAN MAAŞI<125>"_s,
                                      u"2H10447654321 000000020500.50AYŞE YILMAZ              HAZİRAN MAAŞI<125>"_s,
                                      u"2H10441111111 000000000075.00ÇİĞDEM GÜNEŞ             HAZİRAN MAAŞI<125>"_s,
                                      u"3000000000000000003000000037577.62"_s}));
    EXPECT_THAT(message.toStdString(), testing::HasSubstr("Aktarılan Tutar : 37.577,62"));
    EXPECT_THAT(Rows(u"SELECT ISYERI, BANKA_ISMI, FIRMA_KODU FROM BANKA_TEXT WHERE BANKA_KODU='046'"_s),
                ElementsAre(u"01|DENEME BANKASI|56789"_s));

    // The second file must contain only the new selection and its totals.
    Enter(*form->sicilno1, u"1002"_s);
    form->AdGizle->SetChecked(true);
    Finish();
    // Skips the first line, which doesn't depend on the selection: 19 digits, 25 characters of
    // company name, 4 of TRYF and the line break make 50.
    EXPECT_EQ(Content(path).mid(50),
              Records({u"2H10447654321 000000020500.50XXXXXXXXXX XXXXXXXXXX    HAZİRAN MAAŞI<125>"_s,
                       u"3000000000000000001000000020500.50"_s}));
}

// In the stored parameters of bank 0999, the payment date is 31 January 2025, 09:00.
TEST_F(SalaryFileWindow, EnteringStoredBankLoadsItsParameters) {
    Pay(1003, u"75, 0, 0, 0"_s);
    form = &Open<TBankaTextOlustur>(79);
    form->OnSorguPCont->SetActivePage(form->genel_kisit);
    Enter(*form->banka_kodu, u"0999"_s);
    Enter(*form->text_ismi, path);
    Choose(u"IBAN - İş Bankası 2"_s);
    Finish();
    EXPECT_FALSE(form->HasUnsavedInput());
    EXPECT_THAT(Content(path).toStdString(), testing::MatchesRegex("B00001TRY3101202500090010900M\r\nD.*75.00\r\n"));
    // The typed path replaces the stored one in the bank's row; no second row is added.
    EXPECT_THAT(Rows(u"SELECT TEXT_ISMI FROM BANKA_TEXT"_s), ElementsAre(path));
}

TEST_F(SalaryFileWindow, EachCompanyAndEachBankHasAFileOfItsOwn) {
    for (const QString& first : {u"MAAS.TXT"_s, u"/home/ayse/MAAS.TXT"_s}) {
        Change(Sql(u"UPDATE BANKA_TEXT SET TEXT_ISMI=%1", first));
        form = &Open<TBankaTextOlustur>(79);
        form->OnSorguPCont->SetActivePage(form->genel_kisit);
        // Bank 0999 shows its stored name. Bank 046 has no row yet, and MAAS.TXT is taken by 0999,
        // with or without a folder, so it gets a name with its own code.
        for (const auto& [bank, name] : {std::pair{u"0999"_s, first}, {u"046"_s, u"MAAS-046.TXT"_s}}) {
            Enter(*form->banka_kodu, bank);
            EXPECT_EQ(form->text_ismi->Text(), name);
        }
    }
    Change(u"INSERT INTO BANKA_TEXT (ISYERI, BANKA_KODU, TEXT_ISMI) VALUES ('02', '046', 'MAAS.txt')"_s);
    // No bank is entered here: the name proposed on opening already carries company number 01, now
    // that company 02 has a row.
    EXPECT_EQ(Open<TBankaTextOlustur>(79).text_ismi->Text(), u"MAAS-01.TXT");
}

TEST_F(SalaryFileWindow, RunWithoutPayeesKeepsLastFile) {
    Begin(u"TL - İş Bankası"_s);
    Finish();
    const QString last = Content(path);
    // Clears both the account number and the IBAN, so that nobody can be paid by either. A run
    // that emptied the file before looking for payees would fail the last check.
    Change(u"UPDATE TBLSICIL SET HESAP_1=NULL, IBAN_1=NULL"_s);
    EXPECT_THAT(
        Finish().toStdString(),
        testing::AllOf(testing::StartsWith("Dosya yazılmadı: seçiminizde bu bankadan ödenebilecek personel yok."),
                       testing::HasSubstr("banka hesap numarası girilmemiş (75 numaralı program)")));
    EXPECT_EQ(Content(path), last);
}

TEST_F(SalaryFileWindow, TypedPaymentDayAndHourAreWrittenToFile) {
    Begin(u"IBAN - İş Bankası 2"_s);
    // The order counts: the second case needs the April date that the first one leaves in the
    // field.
    const std::tuple<QString, QString, QString> cases[] = {
        {u"30.04.2025"_s, u"14:30"_s, u"30042025|1430"_s},
        {u"31052025"_s, u"0905"_s, u"31052025|0905"_s},  // the date shown before is in April, which has no day 31
        {u"1.2.26"_s, u"8:0"_s, u"01022026|0800"_s},
    };
    for (const auto& [day, hour, written] : cases) {
        form->OnSorguPCont->SetActivePage(form->genel_kisit);
        Enter(*form->odeme_tar, day);
        Enter(*form->odeme_saat, hour);
        Finish();
        // In this layout's first line the day starts at position 9, after B00001TRY, and the hour
        // at position 24.
        EXPECT_EQ(QString(Content(path).mid(9, 8) + u'|' + Content(path).mid(24, 4)), written);
    }
}

// The right to view is enough to open and fill the form. The run then ends with one box, and the
// parameters typed for 046 aren't stored either.
TEST_F(SalaryFileWindow, ClerkWhoMayOnlyViewWritesNoFile) {
    Allow(79, {.view = u'E'});
    Begin(u"TL - İş Bankası"_s);
    User.Box(mrOk);
    ClickOn(*form->RaporBtn1);
    EXPECT_THAT(Files(), IsEmpty());
    EXPECT_THAT(Rows(u"SELECT BANKA_KODU FROM BANKA_TEXT"_s), ElementsAre(u"0999"_s));
}

TEST_F(SalaryFileWindow, RefusedInputKeepsRestrictions) {
    Begin(u"IBAN - Fortis"_s);
    Restrict(*form, {.field = u"Soyadı"_s, .values = {u"YILMAZ"_s}});
    // Refused, as this layout needs a password. The restriction to YILMAZ has to survive that, or
    // the next run would count more than one person.
    ClickOn(*form->RaporBtn1);
    Enter(*form->banka_sifresi, u"gizli123"_s);
    EXPECT_TRUE(Finish().contains(u"Aktarılan Kişi Sayısı : 1\r\n"_s));
}

TEST_F(SalaryFileWindow, PasswordIsRequiredAndStoredEncrypted) {
    HostWithPlugins host;
    Begin(u"IBAN - Fortis"_s);
    ClickOn(*form->RaporBtn1);
    EXPECT_EQ(form->ActiveControl(), form->banka_sifresi);
    Enter(*form->banka_sifresi, u"gizli123"_s);
    // Only this run reports to the local host. The usual handle must be back before `host` goes
    // out of scope.
    Company->SetMainFormHandle(HandleOf(&host));
    Finish();
    Company->SetMainFormHandle(HandleOf(&Host()));
    EXPECT_TRUE(host.record.contains(u"56789"_s));
    EXPECT_FALSE(host.record.contains(u"SIFRE"_s, Qt::CaseInsensitive));
    // The password is right-aligned in ten characters, so the eight typed ones follow two spaces.
    EXPECT_EQ(Content(path).mid(8, 10), u"  gizli123"_s);
    // NOT LIKE passes over null passwords, so a row counts only if it has one and the typed text
    // isn't in it.
    EXPECT_THAT(Rows(u"SELECT COUNT(*) FROM BANKA_TEXT WHERE BANKA_SIFRESI NOT LIKE '%gizli%'"_s), ElementsAre(u"1"_s));

    // A password that was stored as plain text must load unchanged, next to the encrypted one of
    // bank 046.
    Change(u"UPDATE BANKA_TEXT SET BANKA_SIFRESI='eski' WHERE BANKA_KODU='0999'"_s);
    form->OnSorguPCont->SetActivePage(form->genel_kisit);
    Enter(*form->banka_kodu, u"0999"_s);
    EXPECT_EQ(form->banka_sifresi->Text(), u"eski"_s);
    Enter(*form->banka_kodu, u"046"_s);
    EXPECT_EQ(form->banka_sifresi->Text(), u"gizli123"_s);

    User.Box(mrOk);
    Enter(*form->banka_kodu, u"YOK"_s);
    EXPECT_EQ(form->ActiveControl(), form->banka_kodu);
}

TEST_F(SalaryFileWindow, LayoutSetsFileNameAndInputCaptions) {
    Begin(u"TL - İş Bankası"_s);
    // The clerk passes layouts with other file endings, and one that sets its own file name. None of them may change
    // the name.
    form->BankList->SetFocus();
    while (form->BankList->Text() != u"Vakıfbank (Excel)"_s) Press("Down");
    EXPECT_EQ(form->text_ismi->Text(), path);
    Press("Tab");
    // Only the ending changes; the folder and the name typed by the clerk stay.
    EXPECT_EQ(form->text_ismi->Text(), folder.filePath(u"maas.xls"_s));
    EXPECT_EQ(form->firma_kodu_L->Caption(), u"Kurum Kodu"_s);
    Choose(u"TL - Şekerbank"_s);
    EXPECT_EQ(form->text_ismi->Text(), u"56789.DAT"_s);
    Choose(u"TL - Ziraat Bankası"_s);
    // Company code padded to twelve digits, then the payroll number in three: 001 before one is
    // typed, 012 after 12.
    EXPECT_EQ(form->text_ismi->Text(), u"000000056789001.TXT"_s);
    Enter(*form->bordro_no, u"12"_s);
    EXPECT_EQ(form->text_ismi->Text(), u"000000056789012.TXT"_s);

    Choose(u"IBAN - TEB (Serbest Bölge)"_s);
    // Must be queued before the click that opens the dialog. The cast to a reference throws if
    // that is another kind of dialog.
    User.Dialog([&](TCommonDialog& dialog) {
        dynamic_cast<TFolderDialog&>(dialog).Folder = folder.path();
        return true;
    });
    ClickOn(*form->Button1);
    Enter(*form->DovTip, u"2"_s);
    // The rate is per single unit: 36.461 for 100 units gives 0.36461. The date is set again in
    // each round because the rate is read anew when the focus leaves it.
    for (const auto& [unit, rate] : {std::pair{100, 0.36461}, {1, 36.461}}) {
        Change(Sql(u"UPDATE KUR SET BIRIM = %1 WHERE SIRA = 2", unit));
        form->Kurtarih->SetFocus();
        form->Kurtarih->SetDate(EncodeDate(2025, 1, 30));
        form->odeme_saat->SetFocus();
        EXPECT_EQ(form->Kur->AsFloat(), rate);
    }
    Finish();
    ASSERT_EQ(Files().size(), 1);
    // 17002.12 at the last rate, 36.461, is 466.31.
    EXPECT_THAT(Content(folder.filePath(Files()[0])).toStdString(), testing::HasSubstr("EUR00000000000000466.31"));
    // The bank's file names are the same for an hour.
    const bool isReplaced = Finish().contains(u"onun yerine yazıldı");
    // Holds on both sides of a full hour: either the same name was replaced and one file remains,
    // or a new name made a second file.
    EXPECT_EQ(isReplaced, Files().size() == 1);

    form->DovTip->SetText(u"1"_s);
    EXPECT_EQ(form->Kur->AsFloat(), 0);
}

TEST_F(SalaryFileWindow, AScriptWritesItsOwnLayout) {
    const QString script = GetProgramFolder() + u"Bizim.maasodemevbs"_s;
    // The script lies in the program folder, not the test's own, so it has to go even when a check
    // ends the test early.
    const auto removed = qScopeGuard([&] { QFile::remove(script); });
    const QString lines =
        uR"(Function BaslikBas()
  BaslikBas = FIRMCODE.AsString & ";" & TOTALQUANTITY.AsInteger
End Function
Function DetayBas()
  DetayBas = Alan(DETAILQ, "ADI") & ";" & Alan(EMPLOYEQ, FIELDACCOUNT.AsString) & ";" & Alan(BANKQ, FIELDAMOUNT.AsString)
  %1
End Function
Function ToplamBas()
  ToplamBas = TOTALQUANTITY.AsInteger & ";" & TOTAL.AsFloat
End Function
Function Alan(Q, Ad)
  Alan = Q.FieldByName(Ad).AsString
End Function
)"_s;
    UpdateCard(1001, u"BANKA_3='046', HESAP_3='33'"_s);
    // The third amount belongs to the third account, so 1001 gets two payment lines: 1000 and
    // 250.5.
    Pay(1001, u"1000, 0, 250.5, 0"_s);
    WriteTextFile(script, lines.arg(u"If TOTALQUANTITY.AsInteger = 2 Then DetayBas = 1 / 0"_s));
    Begin(u"Bizim(VBS)"_s);
    const QString error = Finish();
    EXPECT_THAT(error.toStdString(), testing::AllOf(testing::HasSubstr("1002 AYŞE"), testing::HasSubstr(" : 6 ")));
    EXPECT_THAT(Files(), IsEmpty());

    // The script moves the query itself, yet no payee may be skipped. The total is 1000 + 250.5 +
    // 20500.5 = 21751.
    WriteTextFile(script, lines.arg(u"DETAILQ.Next"_s));
    Finish();
    EXPECT_EQ(Content(path), Records({u"56789;0"_s, u"ALİ;123456;1000"_s, u"ALİ;33;250,5"_s, u"AYŞE;7654321;20500,5"_s,
                                      u"3;21751"_s}));
}

}  // namespace
