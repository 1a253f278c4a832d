/*
 * Opens the windows that maintain the payroll's definition tables, types into them as a user
 * would, and compares what reaches the database and the window's grid. The fixture starts a
 * desktop with a sample company. Tests prepare data with Change, open a window by program number,
 * send keys with Enter and Press, then read back with Rows and Listed. Answers to message boxes
 * and dialogs are queued in User before the key or click that raises them, and the texts shown
 * collect in User.Shown. Some tests go further and check that queries already open in the main
 * form, and the wage calculation, see the new values.
 */
#include <gmock/gmock.h>

#include "framework/controls/zel_bit_button.h"
#include "framework/forms/form_status_line.h"
#include "framework/foundation/error_text.h"
#include "module/engine/calculation/calculate_brut2net.h"
#include "module/records/ay_or_form.h"
#include "module/records/bank_sube_form.h"
#include "module/records/bankisim_form.h"
#include "module/records/frm_excel_dosya_oku.h"
#include "module/records/frm_meslek_kod_giris.h"
#include "module/records/gelir_form.h"
#include "module/records/gircik_izle_frm.h"
#include "module/records/grup_giris.h"
#include "module/records/kykm_form.h"
#include "module/records/sirket_makbuz.h"
#include "module/shell/table_editor_parts.h"
#include "platform/controls/field_note.h"
#include "platform/controls/menu.h"
#include "platform/services/command_line.h"
#include "platform/services/whole_file.h"
#include "platform/workbook/workbook_files.h"
#include "tests/support/payroll_desktop.h"

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

namespace {

// Protected inheritance lets the tests use Company, User, Open, Change and Rows without a prefix.
// GoogleTest builds a new fixture for each test, so each one starts its own desktop.
class Definitions : public testing::Test, protected PayrollDesktop {
protected:
    Definitions() : PayrollDesktop(CreateSampleCompany, Recorded) {
        Company->Isletme_Kodu = 1;
        Company->DefaultDBValues().SetText(u"ISYERI=01\r\nISLETME_KODU=1"_s);  // as in a session that knows its company
    }

    // "A|B|" types A, Tab, B, Tab.
    static void Enter(const QString& texts) {
        // Empty parts are kept, so the number of Tabs equals the number of bars. "C|AKŞAM||" gives
        // four parts and three Tabs, which passes the third field without typing. A text without a
        // final bar leaves the cursor in the last field.
        const QStringList fields = texts.split(u'|');
        for (qsizetype i = 0; i < fields.size(); ++i) {
            if (i > 0) Press("Tab");
            // A part that is a single space presses the Space key, which is how a check box is
            // ticked: in program 3 "C|ORTAK| |" is stored as C|ORTAK|-1.
            fields[i] == u" " ? Press("Space") : Type(fields[i]);
        }
    }
    // Returns the grid rows as texts joined by bars, headings first, because row 0 is included.
    // Column 0 is left out. The cast to a reference throws if the component named Liste is not a
    // grid.
    static QStringList Listed(const TForm& form) {
        const auto& list = dynamic_cast<TZelvarGrid&>(*form.FindComponent(u"Liste"));
        QStringList rows;
        // The first row with an empty column 1 ends the list, so rows below such a row would not
        // be returned.
        for (int row = 0; row < list.RowCount() && !list.Cells(1, row).isEmpty(); ++row) {
            QStringList cells;
            for (int column = 1; column < list.ColCount(); ++column) cells.append(list.Cells(column, row));
            rows.append(cells.join(u'|'));
        }
        return rows;
    }
};

}  // namespace

TEST_F(Definitions, EachTableCanBeFilledByKeyboard) {
    // typed goes to Enter and select completes "SELECT * FROM ". stored is the single row expected
    // from it, with its fields joined by bars and NULL written out. An empty listed skips the
    // check of the grid.
    struct Case {
        int program;
        QString typed, select, stored, listed;
    };
    // The key "%1'Ş" holds a placeholder and an apostrophe, which would spoil a statement put
    // together by replacing text. Other rows show conversions: "0,02" is stored as 0.02, 15032025
    // as 2025-03-15, and "T" as 1 but listed as TÜRKİYE. For program 253 the key is not typed; the
    // new row gets 4. KUPUR is searched by a range, so the test doesn't depend on an exact match
    // of a fraction.
    const Case cases[] = {
        {9, u"%1'Ş|YENİ|"_s, u"BANKA_ISIM WHERE BANKAKODU <> '0999'"_s, u"%1'Ş|YENİ"_s, u"%1'Ş|YENİ"_s},
        {10, u"0999|7|TUZLA|34|"_s, u"BANKA_SUBE WHERE SUBEKODU = '7'"_s, u"0999|7|TUZLA|34|NULL"_s,
         u"0999|ÖRNEK BANKASI|7|TUZLA|34|"_s},
        {18, u"S|YENİ|1|30|10|900||5|"_s, u"SENDIKA WHERE SENDIKA_KOD = 'S'"_s, u"S|1|30|5|A|900|10|YENİ"_s, {}},
        {17, u"0,02|"_s, u"KUPUR WHERE DEGER > 0.01 AND DEGER < 0.05"_s, u"0.02"_s, u"0,02"_s},
        {60, u"2025|3|M1|KARTAL|15032025|"_s, u"KART3X"_s, u"01|2025|3|M1|KARTAL|2025-03-15"_s,
         u"2025|3|KARTAL|15.03.2025|M1"_s},
        {11, u"ALİ|77|ADRES|555|"_s, u"MALIMUSAVIR WHERE MALIMUSAVIR_TEL = '555'"_s, u"01|ALİ|77|ADRES|555"_s, {}},
        {253, u"FRANSA|33|"_s, u"ULKELER WHERE ULKEID > 3"_s, u"4|FRANSA|33"_s, u"FRANSA|33"_s},
        {254, u"01|ADANA|322|T|"_s, u"IL WHERE IL_KOD = '01'"_s, u"01|ADANA|322|1"_s, u"01|ADANA|322|TÜRKİYE"_s},
        {255, u"NİLÜFER|B|"_s, u"ILCE WHERE ILCEID > 6"_s, u"7|NİLÜFER|16"_s, u"NİLÜFER|BURSA"_s},
        {256, u"MODA|K|G|"_s, u"SEMT"_s, u"1|MODA|41|5"_s, u"MODA|GEBZE|KOCAELİ"_s},
        {5, u"C|AKŞAM||"_s, u"PERKOD2 WHERE GRUP_KOD = 'C'"_s, u"C|AKŞAM|1"_s, u"C|AKŞAM|Hayır"_s},
        {3, u"C|ORTAK| |"_s, u"PERGRUP WHERE GRUP_KOD = 'C'"_s, u"C|ORTAK|-1"_s, u"C|ORTAK|Evet"_s},
        {231, u"7|NAKİL|"_s, u"CALCIKNEDEN WHERE GRUP_KOD = '7'"_s, u"7|NAKİL"_s, u"7|NAKİL"_s},
        {80, u"1.1|AŞÇI|"_s, u"MESLEK WHERE KOD = '1.1'"_s, u"1.1|AŞÇI"_s, u"1.1|AŞÇI"_s},
    };
    Change(u"DELETE FROM MALIMUSAVIR"_s);
    for (const Case& c : cases) {
        SCOPED_TRACE(c.program);
        auto& form = Open<TTableEditorForm>(c.program);
        const TWinControl* first = form.ActiveControl();
        Enter(c.typed);
        EXPECT_THAT(Rows(u"SELECT * FROM "_s + c.select), ElementsAre(c.stored));
        if (!c.listed.isEmpty()) EXPECT_THAT(Listed(form), Contains(c.listed));
        // Leaving the last field stores the row and brings the cursor back to the first, so that
        // the next row can be typed at once.
        EXPECT_EQ(form.ActiveControl(), first);
        KeepPicture(form, "definitions_" + QByteArray::number(c.program));
        form.Close();
        Settle();
    }
}

// The code field serves both to search and to store. The test follows one bank through a search, a
// new name, two attempts to save and a deletion.
TEST_F(Definitions, TypedKeyFindsRowWithoutRenaming) {
    auto& form = Open<TBankisimForm>(9);
    Press("Tab");
    EXPECT_TRUE(form.BankaKodu->Focused());
    Enter(u"YOK|"_s);
    form.BankaKodu->SetFocus();
    Enter(u"0999|"_s);
    EXPECT_EQ(form.BankaIsim->Text(), u"ÖRNEK BANKASI");

    // The Tab after 0999 has moved the cursor to the name, so this changes the name of the bank
    // found and leaves it unsaved.
    Type(u"BAŞKA"_s);
    form.BankaKodu->SetFocus();
    // Typing another code would lose the unsaved name, so the window asks. After No it shows 0999
    // again together with the new name; the next check compares both fields as one text.
    User.Box(mrNo);
    Enter(u"0010|"_s);
    EXPECT_EQ(form.BankaKodu->Text() + form.BankaIsim->Text(), u"0999BAŞKA");
    // F5 stores nothing while the field shows another code than the row has.
    form.BankaKodu->SelectAll();
    Type(u"0010"_s);
    Press("F5");
    EXPECT_THAT(Rows(u"SELECT * FROM BANKA_ISIM"_s), ElementsAre(u"0999|ÖRNEK BANKASI"_s));
    form.BankaKodu->SelectAll();
    Type(u"0999"_s);
    Press("F5");
    EXPECT_THAT(Rows(u"SELECT * FROM BANKA_ISIM"_s), ElementsAre(u"0999|BAŞKA"_s));

    Enter(u"0999|"_s);
    User.Box(mrYes);
    Press("F7");
    EXPECT_THAT(Rows(u"SELECT * FROM BANKA_ISIM"_s), IsEmpty());
}

TEST_F(Definitions, UnionWithMembersCannotBeDeleted) {
    // A CASE without ELSE yields NULL, so number 1002 is the only member left, once in each of two
    // companies. The refusal therefore lists it twice and adds the company to the one from 02.
    Change(u"UPDATE TBLSICILAY SET SENDIKA = CASE SICILNO WHEN '1002' THEN 'GIDA' END"_s);
    Open<TTableEditorForm>(18);
    // In the first pass F7 raises two boxes, the question and the refusal, and the union stays.
    // The update at the end of the pass removes the members, so the second pass raises only the
    // question and the row goes.
    for (const bool hasMembers : {true, false}) {
        Enter(u"GIDA|"_s);
        User.Box(mrYes);
        if (hasMembers) User.Box(mrOk);
        Press("F7");
        EXPECT_EQ(Rows(u"SELECT SENDIKA_KOD FROM SENDIKA"_s).size(), hasMembers ? 1 : 0);
        if (hasMembers)
            EXPECT_EQ(User.Shown.last(), u"Bu sendikanın üyeleri var; silinemez (sicil no: 1002, 1002 (işyeri 02))."_s);
        Change(u"UPDATE TBLSICILAY SET SENDIKA = NULL"_s);
    }
}

TEST_F(Definitions, ABranchNeedsAKnownBank) {
    Change(u"INSERT INTO BANKA_ISIM VALUES ('046', 'URFLU')"_s);
    auto& form = Open<TBankSubeForm>(10);
    // No bank has the code 5, so Tab doesn't leave the field, and the next text is typed into the
    // same field.
    Enter(u"5|"_s);
    EXPECT_TRUE(form.BankaKodu->Focused());
    EXPECT_EQ(Listed(form)[0], u"Banka Kodu|Banka Adı|Şube Kodu|Şube Adı|İl Kodu|URF");
    Enter(u"0999|0002|"_s);
    EXPECT_EQ(form.BankaAdi->Text() + form.SubeIsim->Text(), u"ÖRNEK BANKASIGEBZE");
    EXPECT_FALSE(form.Urf->Enabled());
    form.BankaKodu->SetFocus();
    // The branch code 0002 already exists under bank 0999. Bank and branch together form the key,
    // so a second row is added and GEBZE stays. The empty part passes İl Kodu, and U1 goes into
    // the URF field, which was disabled for bank 0999.
    Enter(u"046|0002|YENİ||U1|"_s);
    EXPECT_THAT(Rows(u"SELECT BANKAKODU, SUBEISIM, S_YEDEK1 FROM BANKA_SUBE WHERE SUBEKODU = '0002' ORDER BY 1"_s),
                ElementsAre(u"046|YENİ|U1"_s, u"0999|GEBZE|NULL"_s));
}

TEST_F(Definitions, EachKindOfItemHasItsOwnNumbers) {
    // Number 55 is given to kind 1 first, so that the same number typed under kind 3 shows whether
    // the two are kept apart.
    Change(u"INSERT INTO KYKM_AD (TIP, SIRA_NO, KYKM_ADI) VALUES (1, 55, 'PRİM')"_s);
    auto& form = Open<TKYKMForm>(2);
    // The leading bar is a Tab that leaves the choice of kind as it is and goes on to the number.
    Enter(u"|55|"_s);
    EXPECT_EQ(form.Adi->Text(), u"PRİM");
    ClickOn(*form.Tip->Button(2));
    EXPECT_THAT(Listed(form)[1].toStdString(), StartsWith("3|Kesinti|1|"));
    KeepPicture(form, "definitions_2");
    Enter(u"|55|CEZA||"_s);
    EXPECT_THAT(Rows(u"SELECT TIP, KYKM_ADI FROM KYKM_AD WHERE SIRA_NO = 55 ORDER BY 1"_s),
                ElementsAre(u"1|PRİM"_s, u"3|CEZA"_s));
    // The kind chosen by the click is still set after a row has been stored, so 56 also goes to
    // kind 3.
    Enter(u"|56|HASAR||"_s);
    EXPECT_THAT(Rows(u"SELECT TIP, KYKM_ADI FROM KYKM_AD WHERE SIRA_NO = 56"_s), ElementsAre(u"3|HASAR"_s));
    Enter(u"|1|"_s);
    const QStringList names = Rows(u"SELECT * FROM KYKM_AD"_s);
    // Yes confirms the deletion; OK closes the message that the item is in use. The table is
    // compared as a whole, before and after.
    User.Box(mrYes).Box(mrOk);
    Press("F7");
    EXPECT_TRUE(User.Shown.last().contains(u"kullanılıyor"));
    EXPECT_EQ(Rows(u"SELECT * FROM KYKM_AD"_s), names);
    User.Shown.clear();
    User.Box(mrOk);
    // The number 0 counts as an empty field, so it gets the same message as a blank one.
    Enter(u"0|SIFIR||"_s);
    EXPECT_THAT(User.Shown, ElementsAre(u"Bu alan boş geçilemez!"_s));
    EXPECT_TRUE(form.SiraNo->Focused());
}

TEST_F(Definitions, WrongKeysAreRefused) {
    auto& receipts = Open<TsirketMakbuz>(60);
    User.Box(mrOk).Box(mrOk);
    // The first Tab leaves an empty year and raises the first message. The year 2025 is then
    // accepted, and month 13 raises the second.
    Enter(u"|2025|13|"_s);
    EXPECT_THAT(User.Shown, ElementsAre(u"Bu alan boş geçilemez!"_s, u"Ay 1 ile 12 arasında olmalıdır!"_s));
    // Month 0 is accepted in spite of the message's wording. The text completes a receipt A for
    // month 0, and the last Tab of that row returns to the year. Typing 2025 and 0 then finds the
    // receipt again.
    Enter(u"0|A|||2025|0|"_s);
    EXPECT_EQ(receipts.Makbuz->Text(), u"A");
    receipts.Close();

    Open<TForm>(17);
    User.Box(mrOk);
    Enter(u"0|"_s);
    // Shown still holds the two messages of the receipt window, so the refused coin of 0 is the
    // third.
    EXPECT_EQ(User.Shown.size(), 3);
    EXPECT_THAT(Rows(u"SELECT * FROM KUPUR WHERE DEGER = 0"_s), IsEmpty());
}

TEST_F(Definitions, NextCalculationUsesNewTaxBrackets) {
    // Calculates the month anew at each call from the parameter queries of the main form. A
    // different result after F5 thus shows that saving has also refreshed those queries.
    const auto tax = [] {
        puantaj_record month;
        CalculateBrut2Net(month, MirMainForm->GetGlobalQueries().Parameters(), {.SicilNo = u"1001"_s});
        return month.gv_tut;
    };
    const double before = tax();
    auto& brackets = Open<TGelirForm>(15);
    // Without a final bar the cursor is still in the rate when F5 is pressed, so saving must take
    // over a field that has not been left. The second bracket starts one above the limit of the
    // first: 110000 gives 110001.
    Enter(u"110000|20"_s);
    EXPECT_EQ(brackets.Aralik2->AsFloat(), 110001);
    KeepPicture(brackets, "definitions_15");
    Press("F5");
    EXPECT_GT(tax(), before);
    EXPECT_THAT(Rows(u"SELECT ISYERI, YIL FROM TBLGELIR WHERE DEGER1 = 110000 AND ORAN1 = 20"_s),
                ElementsAre(u"01|2025"_s));
    brackets.Close();

    MirMainForm->RunProgram(*FindProgram(225));  // the menu shows it only for years with a tax refund
    Settle();
    EXPECT_EQ(Screen().ActiveForm()->Caption(), u"Vergi İade Tablosu");
    Enter(u"3000|8"_s);
    Press("F5");
    // Reads the query that the main form keeps open, not the table, so it fails if saving doesn't
    // refresh that query.
    EXPECT_EQ(Amount(*MirMainForm->VergiIade, u"DEGER1"), 3000);
    Screen().ActiveForm()->Close();

    Change(u"DELETE FROM TBLAYORTASI"_s);
    auto& change = Open<TAyOrForm>(20);
    // Both fields stay disabled until their own choice is switched on. The click on SskTav makes
    // the field for 150000 available, and TASORAN is stored as H because it was not touched.
    EXPECT_FALSE(change.ETasIsci->Enabled() || change.ESskTav->Enabled());
    ClickOn(*change.SskTav->Button(0));
    Enter(u"|150000|14|"_s);
    KeepPicture(change, "definitions_20");
    EXPECT_THAT(Rows(u"SELECT ISYERI, TASORAN, SSKTAV, ESSKTAV, SSKKACGUN FROM TBLAYORTASI"_s),
                ElementsAre(u"01|H|E|150000|14"_s));
    EXPECT_EQ(Amount(*MirMainForm->xqPerGenel, u"ESSKTAV"), 150000);
}

// The date given to Allow limits what may be changed: a right from 1 January 2025 covers the
// brackets of 2025, one from 1 January 2026 does not.
TEST_F(Definitions, ClerkChangesBracketsOnlyWithinHisDates) {
    const auto rate = [this] { return Rows(u"SELECT ORAN1 FROM TBLGELIR WHERE ISYERI = '01' AND YIL = 2025"_s); };
    const TUserRightRecord right{.view = u'E', .edit = u'E'};
    Allow(15, right, EncodeDate(2025, 1, 1));
    Open<TGelirForm>(15);
    Enter(u"110000|20"_s);
    Press("F5");
    EXPECT_THAT(rate(), ElementsAre(u"20"_s));

    // The right changes while the window is open. F5 must therefore check it when saving, not only
    // when the window was opened.
    Allow(15, right, EncodeDate(2026, 1, 1));
    User.Box(mrOk);
    Enter(u"110000|25"_s);
    Press("F5");
    EXPECT_THAT(rate(), ElementsAre(u"20"_s));
    // Drops the refused change, which the window still holds.
    Press("F6");
}

TEST_F(Definitions, StatusLineShowsKeysForFindingRows) {
    auto& form = Open<TGrupGiris>(3);
    // Read anew at each call, because the text follows the control that has the focus.
    const auto keys = [&] { return TFormStatusLine::Of(form)->Text(TFormStatusLine::Keys); };
    const auto code = [&] { return dynamic_cast<TCustomEdit&>(*form.ActiveControl()).Text(); };
    EXPECT_EQ(keys(), u"Ctrl+G: liste");
    Press("Tab");
    EXPECT_NE(NoteAt(*form.ActiveControl()), u"") << "an empty code is refused";
    form.Liste->SetFocus();
    EXPECT_EQ(keys(), u"Boşluk: satırı seç");
    Press("Down");
    // Space takes the marked row into the fields and moves the focus to the code. If the focus
    // stayed in the list, the cast in code() would throw.
    Press("Space");
    EXPECT_EQ(keys(), u"PgUp, PgDn: önceki, sonraki kayıt");
    EXPECT_EQ(code(), u"SEVK");
    Press("PgDown");
    EXPECT_EQ(code(), u"URETIM");
}

TEST_F(Definitions, SgkCodeListIsLoadedWholeOrNotAtAll) {
    Change(u"DELETE FROM EKSIKKOD WHERE GRUP_KOD > '03'; UPDATE EKSIKKOD SET GRUP_ISIM = 'ESKİ'"_s);
    auto& form = Open<TGrupGiris>(219);
    // Codes 01 and 03 exist already, so each is asked about: No keeps ESKİ for 01, Yes takes the
    // file's text for 03. New codes such as 04 are added without a question, and OK closes the
    // last message.
    User.Box(mrNo).Box(mrYes).Box(mrOk);
    form.mnXMLYukle->Click();
    EXPECT_EQ(
        User.Shown[0],
        u"01 eksik gün kodu EKSIKKOD listesinde zaten var. Listedeki açıklama silinip dosyadaki açıklama yazılsın mı?");
    EXPECT_THAT(Listed(form).mid(0, 4), ElementsAre(u"Eksik Gün Kodu|Eksik Gün Açıklama"_s, u"01|ESKİ"_s,
                                                    u"03|Disiplin cezası"_s, u"04|Gözaltına alınma"_s));
    form.Close();

    Change(u"DELETE FROM CIKNEDEN"_s);
    auto& exits = Open<TGrupGiris>(220);
    // Makes the statement that contains '38' fail, so the import breaks off part of the way
    // through. The table must then be empty, without the codes that came before.
    Break(u"'38'"_s);
    try {
        exits.mnXMLYukle->Click();
        ADD_FAILURE();
    } catch (const Exception& error) {
        EXPECT_TRUE(error.Message().startsWith(u"Kod listesi yüklenemedi. Nedeni:\r\n"));
    }
    EXPECT_THAT(Rows(u"SELECT * FROM CIKNEDEN"_s), IsEmpty());
}

TEST_F(Definitions, NewCompanyHasSgkExitReasons) {
    // Sorted, so that the comparison doesn't depend on the order in which rows were inserted.
    const auto reasons = [this] { return Rows(u"SELECT * FROM CIKNEDEN ORDER BY GRUP_KOD"_s); };
    const auto atStart = reasons();
    Change(u"DELETE FROM CIKNEDEN"_s);
    User.Box(mrOk);
    Open<TGrupGiris>(220).mnXMLYukle->Click();
    EXPECT_EQ(reasons(), atStart);
}

// Uses no fixture, because the command line must be set before the desktop is created.
TEST(CodeLists, AMissingFileIsNamed) {
    const GivenCommandLine line({u"/ProgramDizini=/yok"_s});
    PayrollDesktop desktop;
    auto& exits = desktop.Open<TGrupGiris>(220);
    desktop.User.Box(mrOk);
    EXPECT_THROW(exits.mnXMLYukle->Click(), EAbort);
    EXPECT_THAT(desktop.User.Shown, ElementsAre(u"/yok/EK_DOSYALAR/CIKISNEDEN.XML dosyası bulunamadı!"_s));
}

TEST_F(Definitions, OccupationsAreImportedFromSpreadsheet) {
    const QTemporaryDir folder;
    const QString path = folder.filePath(u"meslek.xlsx"_s);
    Workbook book;
    Worksheet& sheet = book.AddSheet(u"Sayfa"_s);
    // The number 1120.1 must become the code 1120.10, since a cell holding a number loses its
    // final zero. The row without a code and the row without a name are both passed over.
    const std::pair<CellValue, QString> rows[] = {
        {u"KOD"_s, u"AD"_s}, {u"1120.01"_s, u"MÜDÜR"_s}, {1120.1, u"D'İ"_s}, {QString(), u"SON"_s}, {u"1120.03"_s, {}}};
    for (int row = 0; const auto& [code, name] : rows) {
        sheet.SetValue({row, 0}, code);
        sheet.SetValue({row++, 1}, name);
    }
    WriteXlsx(book, path);

    auto& form = Open<TfrmMeslekKodGiris>(80);
    // The dialog stays open after the unknown file name, so the same handler can give the real
    // path and press Return again. The first OK answers the missing file, the second the finished
    // import.
    User.Box(mrOk).Box(mrOk).Form([&](TForm& dialog) {
        Type(u"yok.xls"_s);
        Press("Return");
        KeepPicture(dialog, "definitions_spreadsheet");
        dynamic_cast<TfrmExcelDosyaOku&>(dialog).ExcelDosya->SetText(path);
        Press("Return");
    });
    form.Excel1->Click();
    EXPECT_THAT(User.Shown, ElementsAre(u"yok.xls Dosya bulunamadı!"_s, u"İşlem tamamlandı."_s));
    // The list is sorted by code, so 1120.03 would stand between the first two rows if it had been
    // imported.
    EXPECT_THAT(Listed(form).mid(1, 3),
                ElementsAre(u"1120.01|MÜDÜR"_s, u"1120.10|D'İ"_s, u"2411.01|MUHASEBE UZMANI"_s));
}

TEST_F(Definitions, UnreadableSpreadsheetShowsError) {
    const QTemporaryDir folder;
    const QString damaged = folder.filePath(u"bozuk.xls"_s), tooLong = folder.filePath(u"uzun.xlsx"_s);
    QByteArray bytes = ReadWholeFile(u"platform/workbook/tests/wages.xls"_s);
    bytes[3850] = 0;  // damages the sheet's size, which is stored again after its cells
    WriteWholeFile(damaged, bytes);
    Workbook book;
    Worksheet& sheet = book.AddSheet(u"Sayfa"_s);
    // The third row holds two codes in one cell, which is longer than the column allows. The
    // heading counts as row 1, so the message names row 3.
    for (int row = 0; const QString& code : {u"KOD"_s, u"1120.01"_s, u"1120.01, 1120.02"_s})
        sheet.SetValue({row++, 0}, code);
    WriteXlsx(book, tooLong);

    auto& form = Open<TfrmMeslekKodGiris>(80);
    const std::pair<QString, QString> cases[] = {
        {damaged, u"Dosya okunamadı: bozuk.xls\r\nDosya bozuk."_s},
        {tooLong,
         u"3. satır: \r\nKayıt yapılmadı, çünkü alanlardan birindeki metin çok uzun. Metni kısaltıp "
         "yeniden deneyiniz."_s}};
    for (const auto& [path, says] : cases) {
        User.Form([&](TForm&) {
            Type(path);
            Press("Return");
        });
        try {
            form.Excel1->Click();
            ADD_FAILURE() << "imported";
        } catch (const Exception& error) {
            // Only the plain part of the message is compared, without the rest that SplitErrorText
            // separates from it.
            EXPECT_EQ(SplitErrorText(error.Message()).plain, says);
        }
    }
}

TEST_F(Definitions, EmploymentWindowListsOneEmployee) {
    Change(
        u"DELETE FROM TBLGIRCIK; INSERT INTO TBLGIRCIK (ISYERI, SICILNO, GIRISTAR, CIKISTAR, AYRILIS_KODU) VALUES "
        "('01', '1001', '2020-01-02', '2021-03-04', '03'), ('01', '1002', '2022-01-01', NULL, NULL)"_s);
    // Employee 1002 has a row too, which must appear in neither window. Number 1003 has none and
    // gives a grid with headings only.
    for (const auto& [number, rows] : {std::pair{u"1001"_s, 1}, {u"1003"_s, 0}}) {
        const std::unique_ptr<TGircikIzleFrm> watch(TGircikIzleFrm::GCFormOlustur(MirMainForm, number));
        // The handler is queued first because ShowModal doesn't return until the window is closed.
        // The click on Tamam closes it with mrOk.
        User.Form([&, rows = rows](TForm& form) {
            EXPECT_EQ(Listed(form).sliced(1), QStringList(rows, u"02.01.2020|04.03.2021|03||||Evet"_s));
            if (rows > 0) KeepPicture(form, "definitions_watch");
            ClickOn(*watch->Tamam);
        });
        EXPECT_EQ(watch->ShowModal(), mrOk);
    }
}
