// The clerk's work in the window of wage codes, on the sample company.

#include <gmock/gmock.h>

#include "framework/data/sql.h"
#include "framework/controls/db_number.h"
#include "framework/controls/dbn_edit.h"
#include "framework/controls/key_edit.h"
#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_combo_box.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/xquery.h"
#include "framework/forms/nav_button.h"
#include "framework/foundation/custom_prm.h"
#include "framework/foundation/lookups.h"
#include "framework/grids/zelvar_grid.h"
#include "framework/script/zscexp.h"
#include "module/engine/calculation/calculate_brut2net.h"
#include "module/entry/puan_bil_form.h"
#include "module/period/period_pointer.h"
#include "module/period/within_month.h"
#include "module/wagecodes/script_manager.h"
#include "module/wagecodes/script_tanimlama.h"
#include "tests/support/payroll_desktop.h"
#include "module/wagecodes/uc_hes_kod_tan_form.h"
#include "platform/controls/standard.h"
#include "platform/data_controls/data_controls.h"
#include "tests/support/field_entry.h"
#include "tests/support/opened_documents.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class WageCodes : public testing::Test, protected PayrollDesktop {
protected:
    WageCodes() : PayrollDesktop(CreateSampleCompany, Recorded) {}

    void ShowPage(TTabSheet* page) {
        form.Sayfalar->SetActivePage(page);
        Settle();
    }
    void GoToAllowance(const QString& code, int number) {
        ShowPage(form.HesapSayfa);
        Enter(*form.HesapKodu, code);
        ShowPage(form.YarSayfa);
        Enter(*form.YarSiraNo, QString::number(number));
    }
    // Types this formula into the next editor that opens.
    void TypeIntoNextFormulaEditor(const QString& caption, const QString& formula) {
        User.Form([=](TForm& opened) {
            auto& editor = dynamic_cast<TPFrmChildScriptTanimlama&>(opened);
            EXPECT_EQ(editor.Caption(), caption);
            editor.Editor->SetSourceCode(formula);
            KeepPicture(editor, "item_formula");
            ClickOn(*editor.Tamam);
        });
    }

    QString Items(const QString& code) {
        return Rows(u"SELECT TIP, SIRA_NO FROM TBLHESAPDET WHERE ISYERI='01' AND HESAPKODU='%1' ORDER BY 1, 2"_s.arg(
                        code))
            .join(u' ');
    }
    QString Item(const QString& columns, int type, int number, const QString& code = u"AYLIK"_s) {
        return Rows(u"SELECT %1 FROM TBLHESAPDET WHERE ISYERI='01' AND HESAPKODU='%2' AND TIP=%3 AND SIRA_NO=%4"_s.arg(
                        columns, code, QString::number(type), QString::number(number)))
            .join(u' ');
    }
    // The distinct amounts of that line among employees with the code AYLIK, the highest first.
    QStringList Amounts(int type, int number) {
        return Rows(
            u"SELECT DISTINCT P.TUTAR FROM TBLPUANTAJ P, TBLSICILAY M WHERE M.ISYERI=P.ISYERI AND "
            "M.SICILNO=P.SICILNO AND P.ISYERI='01' AND M.HESAPKODU='AYLIK' AND P.TIP=%1 AND P.SIRA_NO=%2 "
            "ORDER BY 1 DESC"_s.arg(type)
                .arg(number));
    }
    QStringList Everything() {
        return Rows(u"SELECT * FROM TBLHESAP"_s) + Rows(u"SELECT * FROM TBLHESAPDET"_s) +
               Rows(u"SELECT * FROM KIDHESAP"_s) + Rows(u"SELECT * FROM TBLPUANTAJ"_s);
    }
    static QString RowOf(const TZelvarGrid& table, int row) {
        QStringList cells;
        for (int column = 1; column < table.ColCount(); ++column) cells.append(table.Cells(column, row));
        return cells.join(u'|');
    }

    TUcHesKodTanForm& form = Open<TUcHesKodTanForm>(21);
};

}  // namespace

TEST_F(WageCodes, ShowsTheCodesAndTheItemsOfEachKind) {
    ASSERT_TRUE(form.HesapKodu->Focused());
    ShowPage(form.KazSayfa);
    EXPECT_EQ(form.Sayfalar->ActivePage(), form.HesapSayfa) << "no code has been chosen";

    OfferedLibrary lookups(u"ZorpDB.DLL"_s);
    QString picked = u"ISCI"_s;
    QString restriction;
    lookups.Export<void(QString)>("SetRehberControlName", [](QString) {});
    lookups.Export<PickValue>("RCall", [&](TLookup lookup, DataGlobal) {
        restriction = lookup.restriction;
        return picked;
    });
    FreeGeneralDll(LookupLibrarySlot);
    ClickOn(*form.HesapKodu_Reh);
    Press("Tab");
    EXPECT_EQ(form.HesapAcik->Text(), u"SAAT VE GÜN ÜCRETLİ İŞÇİLER");
    DoubleClickAt(*form.HesapTablo, 60, form.HesapTablo->DefaultRowHeight() * 3 / 2);
    EXPECT_EQ(form.HesapKodu->Text(), u"AYLIK");
    EXPECT_TRUE(form.HesapKodu->Focused());
    KeepPicture(form, "wage_codes");

    ShowPage(form.KazSayfa);
    picked = u"5"_s;
    ClickOn(*form.KazSiraNo_Reh);
    Press("Tab");
    FreeGeneralDll(LookupLibrarySlot);
    EXPECT_EQ(restriction, u"TIP = 1");
    EXPECT_EQ(form.KazCarpan->Text(), u"S - Brüt Saat");
    EXPECT_TRUE(RowOf(*form.KazTablo, 5).contains(form.KazCarpan->Text()));
    EXPECT_FALSE(form.KazGunHesKacAy->Enabled());
    KeepPicture(form, "wage_code_earnings");
    ShowPage(form.YarSayfa);
    Enter(*form.YarSiraNo, u"1"_s);
    KeepPicture(form, "wage_code_allowances");
    ShowPage(form.KesSayfa);
    Enter(*form.KesSiraNo, u"1"_s);
    EXPECT_EQ(form.KesKesintiTipi->Text(), u"2-Ücret Avans");
    EXPECT_TRUE(RowOf(*form.KesTablo, 3).startsWith(u"3|SENDİKA AİDATI|Evet|Evet|0,00|"_s));
    KeepPicture(form, "wage_code_deductions");
    ShowPage(form.MuafSayfa);
    EXPECT_EQ(RowOf(*form.MuafTablo, 1), u"1|ÖZEL SİG. MUAFİYETİ|0,00");
    KeepPicture(form, "wage_code_exemptions");
    EXPECT_THAT(User.Shown, IsEmpty());
}

TEST_F(WageCodes, ANewCodeStartsWithTheItemsOfTheDefaultCode) {
    const QString usual = Items(u"AYLIK"_s);
    Change(
        u"UPDATE TBLHESAPDET SET CARPAN='X', TUTARSCRIPT='RESULT = 5', GUNHES='F', IYEDEK2=1 WHERE ISYERI='01' AND "
        "HESAPKODU='AYLIK' AND TIP=2 AND SIRA_NO=1"_s);
    Change(
        u"INSERT INTO HESAPCALSURE SELECT ISYERI, HESAPKODU, YIL, AY, AYICI, TIP, SIRA_NO, 5, 2, 2 FROM TBLHESAPDET "
        "WHERE ISYERI='01' AND HESAPKODU='AYLIK' AND TIP=1 AND SIRA_NO=5"_s);
    Change(u"INSERT INTO IZINTANIM (ISYERI, KOD, MIN1, MAX1, ISGUNU1) VALUES ('01', 'AYLIK', 1, 5, 14)"_s);
    Enter(*form.HesapKodu, u"STAJ"_s);
    ShowPage(form.KazSayfa);
    EXPECT_THAT(Rows(u"SELECT ISYERI, ISGUNU1 FROM IZINTANIM WHERE KOD='STAJ'"_s), ElementsAre(u"01|14"_s));
    EXPECT_THAT(Rows(u"SELECT SIRA_NO, YILSAY FROM HESAPCALSURE WHERE HESAPKODU='STAJ'"_s), ElementsAre(u"5|5"_s));
    Change(u"DELETE FROM HESAPCALSURE"_s);
    ASSERT_EQ(form.Sayfalar->ActivePage(), form.KazSayfa);
    EXPECT_EQ(Items(u"STAJ"_s), usual);
    EXPECT_EQ(Item(u"CARPAN, TUTARSCRIPT, GUNHES, IYEDEK2"_s, 2, 1, u"STAJ"_s), u"X|RESULT = 5|F|1");
    EXPECT_THAT(
        Rows(u"SELECT INDIRIM,GELIR_VERGISI,SSK,DAMGA,YUVARLAMA,INDIRIM_CINSI FROM TBLHESAP WHERE HESAPKODU='STAJ'"_s),
        ElementsAre(u"E|E|E|E|H|G"_s));

    // No employee has the new code yet, so deleting an item loses no payroll lines. Storing the code again doesn't
    // bring the item back.
    Change(u"INSERT INTO HESAPCALSURE VALUES ('01', 'STAJ', 2025, 1, 0, 1, 1, 5, 2, 2)"_s);
    Change(u"INSERT INTO HESAPCALSURE VALUES ('01', 'STAJ', 2025, 1, 0, 1, 2, 5, 2, 2)"_s);
    Enter(*form.KazSiraNo, u"1"_s);
    User.Box(mrYes);
    Press("F7");
    EXPECT_NE(Items(u"STAJ"_s), usual);
    EXPECT_THAT(Rows(u"SELECT SIRA_NO FROM HESAPCALSURE"_s), ElementsAre(u"2"_s));
    EXPECT_EQ(form.KazTablo->Cells(1, 1), u"2");
    ShowPage(form.HesapSayfa);
    TypeOver(*form.HesapAcik, u"STAJYERLER"_s);
    ShowPage(form.KazSayfa);
    EXPECT_NE(Items(u"STAJ"_s), usual);
    EXPECT_EQ(form.KazTablo->Cells(1, 1), u"2");
    EXPECT_THAT(User.Shown, testing::SizeIs(1));
}

TEST_F(WageCodes, AnotherCodeCanBeChosenOnThePageOfItsItems) {
    GoToAllowance(u"AYLIK"_s, 2);
    TypeOver(*form.YarIsci, u"1"_s);  // must not be stored, nor get under another code
    User.Box(mrNo).Box(mrYes);
    Enter(*form.YarHesapKodu, u"YONETIM"_s);
    EXPECT_EQ(form.YarHesapKodu->Text() + u' ' + form.YarSiraNo->Text(), u"AYLIK 2");
    Enter(*form.YarHesapKodu, u"YONETIM"_s);
    EXPECT_EQ(form.YarTablo->Cells(1, 1), QString());
    Enter(*form.YarSiraNo, u"2"_s);
    TypeOver(*form.YarIsci, u"4000"_s);
    Press("F5");
    EXPECT_EQ(Item(u"ISCI"_s, 2, 2) + u' ' + Item(u"ISCI"_s, 2, 2, u"YONETIM"_s), u"1500 4000");

    Enter(*form.YarHesapKodu, u"YENI"_s);
    EXPECT_EQ(form.Sayfalar->ActivePage(), form.HesapSayfa) << "a new code is described first";
    EXPECT_EQ(form.HesapKodu->Text(), u"YENI");
    EXPECT_TRUE(form.HesapSayfa->ContainsControl(form.ActiveControl()));
    EXPECT_EQ(MirMainForm->GlobInQ(), form.Qu_Hesap);
}

TEST_F(WageCodes, ChangedItemUpdatesLinesOfAllEmployeesWithTheCode) {
    Change(u"UPDATE TBLPUANTAJ SET TUTAR=1 WHERE TIP=2 AND SIRA_NO=2"_s);
    GoToAllowance(u"AYLIK"_s, 2);
    EXPECT_EQ(form.YarAdi->Text(), u"YOL");
    Enter(*form.YarSgkMuafOran, u"23,65"_s);
    Press("End");
    ClickOn(*form.YarGv);
    Press("F5");
    EXPECT_TRUE(form.YarSiraNo->Focused());
    EXPECT_EQ(form.YarSiraNo->Text(), u"3") << "the next item follows";
    EXPECT_EQ(Item(u"GV, FYEDEK1, CYEDEK1"_s, 2, 2), u"H|23.65|G");
    EXPECT_THAT(Amounts(2, 2), ElementsAre(u"1"_s));

    Enter(*form.YarSiraNo, u"2"_s);
    TypeOver(*form.YarIsci, u"1750"_s);
    for (int field = 0; field < 30 && !form.YarSiraNo->Focused(); ++field) Press("Tab");
    EXPECT_THAT(Amounts(2, 2), ElementsAre(u"1750"_s));
    EXPECT_THAT(Rows(u"SELECT TUTAR FROM TBLPUANTAJ WHERE ISYERI='01' AND SICILNO='1002' AND TIP=2 AND SIRA_NO=2"_s),
                ElementsAre(u"1"_s))
        << "he has another code";

    // An item that is new for the code creates its payroll lines. It is stored while the focus is still in the list of
    // day kinds.
    Change(u"INSERT INTO KYKM_AD (TIP, SIRA_NO, KYKM_ADI) VALUES (2, 9, 'GİYİM'), (4, 2, 'ŞAHIS SİGORTASI')"_s);
    Enter(*form.YarSiraNo, u"9"_s);
    TypeOver(*form.YarIsci, u"900"_s);
    form.YarSskGun->SetFocus();
    Press("F5");
    EXPECT_THAT(Amounts(2, 9), ElementsAre(u"900"_s));
    EXPECT_EQ(Item(u"SSK_GUN, CYEDEK3, SSK, GV, DV, TAS, NAKDI, CARPAN, CYEDEK5"_s, 2, 9), u"N|E|E|E|E|E|E|B|B");

    ShowPage(form.MuafSayfa);
    Enter(*form.MuafSiraNo, u"2"_s);
    Type(u"125,5"_s);
    Press("F5");
    EXPECT_THAT(Amounts(4, 2), ElementsAre(u"125.5"_s));
    EXPECT_THAT(User.Shown, IsEmpty());

    // First a number that has no name, then no number at all.
    User.Box(mrOk).Box(mrOk);
    Enter(*form.MuafSiraNo, u"77"_s);
    EXPECT_TRUE(form.MuafSiraNo->Focused());
    Press("Delete");
    Press("F5");
    EXPECT_TRUE(User.Shown.value(0).startsWith(u"77 sıra numarasında bir kalem yok."));
    EXPECT_EQ(User.Shown.value(1), u"Bu alan boş geçilemez!");
}

// The allowance is agreed as net. It is already grossed up for 1001, but not for the others.
TEST_F(WageCodes, ChangedNetAllowanceGetsANewGross) {
    const QString line = u" WHERE SICILNO='1001' AND TIP=2 AND SIRA_NO=2"_s;
    Change(u"UPDATE TBLHESAPDET SET IYEDEK2=1 WHERE TIP=2 AND SIRA_NO=2"_s);
    Change(u"UPDATE TBLPUANTAJ SET NETI=TUTAR WHERE TIP=2 AND SIRA_NO=2"_s);
    Change(u"UPDATE TBLPUANTAJ SET TUTAR=2100"_s + line);
    GoToAllowance(u"AYLIK"_s, 2);
    TypeOver(*form.YarIsci, u"1600"_s);
    Press("F5");
    EXPECT_EQ(Amounts(2, 2).value(1), u"1600");
    const auto paid = [] {
        puantaj_record Pj;
        CalculateBrut2Net(Pj, MirMainForm->GetGlobalQueries().Parameters(), {.SicilNo = u"1001"_s});
        return Pj.istihkak;
    };
    const double with = paid();
    Change(u"UPDATE TBLPUANTAJ SET TUTAR=0, NETI=0"_s + line);
    EXPECT_NEAR(with - paid(), 1600, 0.005);
}

TEST_F(WageCodes, AllowanceChangedFromNetToGrossLosesItsNet) {
    Change(u"UPDATE TBLHESAPDET SET IYEDEK2=1 WHERE TIP=2 AND SIRA_NO=2"_s);
    Change(u"UPDATE TBLPUANTAJ SET NETI=1500, TUTAR=2100 WHERE TIP=2 AND SIRA_NO=2"_s);
    const auto net = [this] {
        return Rows(u"SELECT NETI FROM TBLPUANTAJ WHERE ISYERI='01' AND SICILNO='1001' AND TIP=2 AND SIRA_NO=2"_s);
    };
    GoToAllowance(u"AYLIK"_s, 2);
    for (const QString& expected : {u"0"_s, u"1500"_s, u"0"_s}) {
        ClickOn(*form.YarNeteYaz);
        Press("F5");
        EXPECT_THAT(Amounts(2, 2), ElementsAre(u"1500"_s));
        EXPECT_THAT(net(), ElementsAre(expected));
        Enter(*form.YarSiraNo, u"2"_s);
    }
}

// 1001 earns 42,000 gross, 1003 earns 35,000 net.
TEST_F(WageCodes, ChangedOvertimeRateClearsTheNetOfAGrossWage) {
    Change(u"UPDATE TBLSICILAY SET HESAPKODU='AYLIK' WHERE ISYERI='01' AND SICILNO='1003'"_s);
    Change(u"UPDATE TBLPUANTAJ SET DEGER=10, NETI=2800, TUTAR=3900 WHERE TIP=1 AND SIRA_NO=5"_s);
    Enter(*form.HesapKodu, u"AYLIK"_s);
    ShowPage(form.KazSayfa);
    Enter(*form.KazSiraNo, u"5"_s);
    TypeOver(*form.KazIsci, u"2"_s);
    Press("F5");
    EXPECT_THAT(Rows(u"SELECT ROUND(NETI, 2) FROM TBLPUANTAJ WHERE ISYERI='01' AND SICILNO IN ('1001', '1003') AND "
                     "TIP=1 AND SIRA_NO=5 ORDER BY SICILNO"_s),
                ElementsAre(u"0"_s, u"3111.11"_s));
}

TEST_F(WageCodes, TypedBonusStaysWhenItsItemChanges) {
    Change(u"UPDATE TBLPUANTAJ SET DEGER=0, TUTAR=0 WHERE TIP=2 AND SIRA_NO=5"_s);
    Change(u"UPDATE TBLPUANTAJ SET TUTAR=5000 WHERE SICILNO='1001' AND TIP=2 AND SIRA_NO=5"_s);
    Change(u"UPDATE TBLPUANTAJ SET DEGER=300, TUTAR=300 WHERE SICILNO='1006' AND TIP=2 AND SIRA_NO=5"_s);
    GoToAllowance(u"AYLIK"_s, 5);
    TypeOver(*form.YarIsci, u"2"_s);
    Press("F5");
    EXPECT_THAT(Amounts(2, 5), ElementsAre(u"5000"_s, u"600"_s, u"0"_s));
    Enter(*form.YarSiraNo, u"5"_s);
    ClickOn(*form.YarNeteYaz);
    Press("F5");
    EXPECT_EQ(Amounts(2, 5).value(0), u"5000"_s);
}

TEST_F(WageCodes, AllowanceMovedToAnotherMonthIsNotPaidInThisOne) {
    GoToAllowance(u"AYLIK"_s, 2);
    TypeOver(*form.YarYardimAyi, u"11"_s);
    Press("F5");
    EXPECT_THAT(Amounts(2, 2), ElementsAre(u"0"_s));
    Enter(*form.YarSiraNo, u"2"_s);
    TypeOver(*form.YarYardimAyi, u"0"_s);
    Press("F5");
    EXPECT_THAT(Amounts(2, 2), ElementsAre(u"1500"_s));
}

TEST_F(WageCodes, ChangedAllowanceIsNotPaidAgainInALaterPartOfTheMonth) {
    BatchRun run({.movesPeriod = true});
    ClosePartOfMonth(run, RestOfMonth::RemainingDays);
    ReloadCompanyPeriod();
    auto& codes = Open<TUcHesKodTanForm>(21);
    codes.Sayfalar->SetActivePage(codes.HesapSayfa);
    Enter(*codes.HesapKodu, u"AYLIK"_s);
    codes.Sayfalar->SetActivePage(codes.YarSayfa);
    Enter(*codes.YarSiraNo, u"2"_s);
    TypeOver(*codes.YarIsci, u"1600"_s);
    Press("F5");
    EXPECT_THAT(
        Rows(
            u"SELECT DISTINCT AYICI, TUTAR FROM TBLPUANTAJ WHERE ISYERI='01' AND SICILNO='1001' AND TIP=2 AND SIRA_NO=2 ORDER BY 1"_s),
        ElementsAre(u"0|0"_s, u"1|1500"_s));
}

TEST_F(WageCodes, FormulasAreEditedAndStoredWithTheirItem) {
    GoToAllowance(u"AYLIK"_s, 2);
    ASSERT_TRUE(form.YarCarpan->Focused());
    Press("End");
    User.Form([this](TForm& opened) {
        auto& editor = dynamic_cast<TPFrmChildScriptTanimlama&>(opened);
        EXPECT_EQ(editor.Editor->SourceCode(), u"'Dönüş değeri olarak RESULT değişkenini kullanınız");
        editor.Editor->SetSourceCode(u"RESULT = 1"_s);
        User.Box(mrYes);
        ClickOn(*editor.Iptal);
    });
    Press("Tab");
    EXPECT_THAT(User.Shown, ElementsAre(u"Kaydetmediğiniz değişiklikler silinecek. Devam edilsin mi?"_s));
    User.Shown.clear();
    EXPECT_TRUE(form.YarIsci->Focused());
    form.YarGunHes->SetFocus();
    Press("End");
    TypeIntoNextFormulaEditor(u"Değer Script"_s, u"RESULT = FiiliGun"_s);
    // The item is stored while the focus is still in the list. The formula must belong to this item, not to the next
    // one.
    form.YarCarpan->SetFocus();
    Settle();
    TypeIntoNextFormulaEditor(u"Tutar Script"_s, u"gun = SSKNormalGun\r\n\r\nRESULT = gun * 25"_s);
    Press("F5");
    EXPECT_EQ(Item(u"CARPAN, TUTARSCRIPT, GUNHES, GUNSCRIPT"_s, 2, 2),
              u"X|gun = SSKNormalGun<br><br>RESULT = gun * 25|X|RESULT = FiiliGun");
    EXPECT_EQ(Item(u"TUTARSCRIPT"_s, 2, 3), u"NULL");
    EXPECT_EQ(Amounts(2, 2).value(0), u"750");

    // Only the formula changes, and it fails for one employee. It must stay in the editor to be corrected.
    const QStringList before = Everything();
    Enter(*form.YarSiraNo, u"2"_s);
    TypeIntoNextFormulaEditor(u"Tutar Script"_s, u"RESULT = 5\r\nIf SicilNo = \"1006\" Then RESULT = Yok(1)"_s);
    Press("Tab");
    User.Box(mrOk);
    Press("F5");
    EXPECT_TRUE(User.Shown.value(0).startsWith(u"Sicil 1006, YOL (2/2), satır 2: "_s));
    EXPECT_EQ(Everything(), before);
    form.YarCarpan->SetFocus();
    User.Form([](TForm& opened) {
        auto& editor = dynamic_cast<TPFrmChildScriptTanimlama&>(opened);
        editor.Editor->SetSourceCode(editor.Editor->SourceCode().replace(u"Yok(1)"_s, u"6"_s));
        ClickOn(*editor.Tamam);
    });
    Press("F5");
    EXPECT_THAT(Amounts(2, 2), ElementsAre(u"6"_s, u"5"_s));
}

// The payroll window passes other rows to the calculation than the wage code window. They must contain what each
// multiplier kind reads.
TEST_F(WageCodes, EachMultiplierKindCalculatesTheAmountInThePayrollWindow) {
    Company->PrgParam()->AddPrgItem(u"MIRVALEN"_s, u"TUTARKAPATILSIN"_s, {});
    Change(u"UPDATE TBLSICILAY SET SENDIKA = 'GIDA', BORCTAK = 200, BORCFAIZ = 5"_s);
    auto& payroll = Open<TPuanBilForm>(24);
    Enter(*payroll.SicNo, u"1001"_s);
    int value = 10;
    for (const auto& [kind, amount] :
         {std::pair(u"X"_s, u"300"_s), {u"E"_s, u"1400"_s}, {u"T"_s, u"210"_s}, {u"C"_s, u"3"_s}, {u"V"_s, u"1.5"_s}}) {
        Change(
            u"UPDATE TBLHESAPDET SET CARPAN = '%1', TUTARSCRIPT = 'RESULT = SSKNormalGun * 10' WHERE TIP = 1 AND "
            "SIRA_NO = 5"_s.arg(kind));
        Enter(*payroll.sira_no, u"5"_s);
        TypeOver(*payroll.deger, QString::number(++value));
        Press("F5");
        EXPECT_THAT(
            Rows(u"SELECT TUTAR FROM TBLPUANTAJ WHERE ISYERI='01' AND SICILNO='1001' AND TIP=1 AND SIRA_NO=5"_s),
            ElementsAre(amount));
    }
}

TEST_F(WageCodes, FailedSaveOrDeleteChangesNothing) {
    // The last of the employees lacks the line, and creating it fails.
    Change(u"DELETE FROM TBLPUANTAJ WHERE SICILNO = '1011' AND TIP = 2 AND SIRA_NO = 2"_s);
    const QStringList before = Everything();
    Break(u"Insert Into PUANTAJ"_s);
    GoToAllowance(u"AYLIK"_s, 2);
    TypeOver(*form.YarIsci, u"1750"_s);
    User.Box(mrOk);
    Press("F5");
    EXPECT_THAT(User.Shown, ElementsAre(u"İşlem tamamlanamadı!"_s));
    EXPECT_TRUE(form.HesapKodu->Focused());
    EXPECT_EQ(Everything(), before);

    Break(u"delete from kidhesap"_s);
    Enter(*form.HesapKodu, u"ISCI"_s);
    User.Box(mrYes).Box(mrYes).Box(mrOk);
    Press("F7");
    EXPECT_TRUE(User.Shown.last().contains(u"Disk dolu"_s));
    EXPECT_EQ(Everything(), before);

    Break(u"insert into hesapdet"_s);
    Enter(*form.HesapKodu, u"STAJ"_s);
    Type(u"STAJYERLER"_s);
    User.Box(mrOk);
    ShowPage(form.KazSayfa);
    EXPECT_EQ(form.Sayfalar->ActivePage(), form.HesapSayfa);
    EXPECT_EQ(form.HesapAcik->Text(), u"STAJYERLER");
    EXPECT_EQ(Everything(), before);
}

TEST_F(WageCodes, DeletingWarnsAboutLostLinesAndSparesTheDefaultCode) {
    const QStringList before = Everything();
    GoToAllowance(u"AYLIK"_s, 2);
    User.Box(mrYes).Box(mrNo);
    Press("F7");
    EXPECT_TRUE(User.Shown.last().contains(u"personelin bu ayki puantajından da silinir"_s));
    ShowPage(form.HesapSayfa);
    EXPECT_FALSE(MirMainForm->DeleteBtn()->Enabled());
    Press("F7");
    EXPECT_EQ(Everything(), before);

    Change(u"INSERT INTO HESAPCALSURE VALUES ('01', 'ISCI', 2025, 1, 0, 2, 2, 5, 2, 2)"_s);
    Change(u"INSERT INTO HESAPCALSURE VALUES ('02', 'ISCI', 2025, 1, 0, 2, 2, 5, 2, 2)"_s);
    Change(u"UPDATE TBLPUANTAJ SET DEGER = 0, TUTAR = 0"_s);  // a month that has just begun
    Enter(*form.HesapKodu, u"ISCI"_s);
    User.Box(mrYes).Box(mrYes);
    Press("F7");
    EXPECT_TRUE(User.Shown.last().startsWith(u"Bu hesap kodunu 2 personel kullanıyor."_s));
    for (const QString& table : {u"TBLHESAP"_s, u"TBLHESAPDET"_s, u"KIDHESAP"_s, u"HESAPCALSURE"_s})
        EXPECT_THAT(Rows(u"SELECT DISTINCT ISYERI FROM %1 WHERE HESAPKODU = 'ISCI'"_s.arg(table)),
                    ElementsAre(u"02"_s));
    EXPECT_EQ(form.HesapTablo->Cells(1, 2), u"YONETIM");
}

TEST_F(WageCodes, ClerkWithRightsForThisProgramOnlyCanStoreAFormula) {
    Allow(21, {.view = u'E', .insert = u'E', .edit = u'E'});
    GoToAllowance(u"AYLIK"_s, 2);
    Press("End");
    TypeIntoNextFormulaEditor(u"Tutar Script"_s, u"RESULT = 40"_s);
    Press("Tab");
    Press("F5");
    EXPECT_THAT(Amounts(2, 2), ElementsAre(u"40"_s));
    EXPECT_EQ(Company->Zelvar_Program(), 21);
}

// What a clerk with rights for program 21 only could write into a formula, so that it runs with the rights of the
// administrator who calculates next.
TEST_F(WageCodes, FormulaCannotUseTheRightsOfTheClerkWhoCalculates) {
    const QString attacks[] = {
        u"ZelDB.Execute \"UPDATE TBLKULLANP SET ADMINMI = 'E'\""_s,
        u"ZelDB.RecSQL \"UPDATE SICILAY SET UCRETI = 1 WHERE ISYERI = '02'\""_s,
        u"ZelDB.RecSQL \"SELECT 1 X FROM SICIL DELETE FROM SICIL\""_s,
        u"ZelDB.RecSQL \"SELECT 1 X INTO YENI FROM SICIL\""_s,
        u"ZelDB.RecSQL \"EXEC ZSP_ZELSESSIL\""_s,
        u"ZelDB.SQL.Text = \"DELETE FROM SICIL\" : ZelDB.Open"_s,
        u"Set s = ZelDB.SQL : s.Text = \"DELETE FROM SICIL\" : Set ZelDB.SQL = s : ZelDB.Active = True"_s,
        u"ZelDB.Params(0) = \"TBLKULLANP\" : ZelDB.RecSQL \"SELECT * FROM #0\""_s,
        u"ZelDB.RecSQL \"SELECT 1 -#1- '\" & vbLf & \" FROM TBLKULLANP --'\""_s,
        u"ZelDB.RecSQL \"SELECT UCRETI FROM TBLSICILAY\""_s,
        u"ZelDB.RecSQL \"SELECT 1 X FROM SICIL, (SELECT MAX(UCRETI) U FROM dbo.[TBLSICILAY]) B\""_s,
        u"ZelDB.RecSQL \"SELECT 1 X FROM SICIL WHERE EXISTS (SELECT * FROM KULLANP WHERE ADMINMI = 'E')\""_s,
        u"ZelDB.RecSQL \"SELECT * FROM KARTXRAP\""_s,
        u"ZelDB.RecSQL \"SELECT * FROM BASKA..SICIL\""_s,
        u"ZelDB.RecSQL \"SELECT * FROM sqlite_master\""_s,
        u"ZelDB.RecSQL \"SELECT TUTARHESAPLA('02','1001',2025,1,0,1,1,0,1,30,'E',2,'E') FROM SICIL\""_s,
        u"ZelDB.RecSQL \"SELECT BORDRO_SIFRE X FROM SICILAY\""_s,
        u"ZelDB.RecSQL \"SELECT * FROM SICILAY\" : x = ZelDB.FieldByName(\"BORDRO_SIFRE\").AsString"_s,
        u"ZelDB.RecSQL \"SELECT 1 X UNION ALL SELECT * FROM KODPRM\""_s,
        u"x = SirketBilgileriQuery.FieldByName(\"SMTPUPWD\").AsString"_s,
        u"SirketBilgileriQuery.FieldByName(\"SIMDIKIAY\").AsInteger = 5"_s,
        u"SirketBilgileriQuery.RecSQL \"SELECT * FROM PERGENEL WHERE ISYERI = '02'\""_s,
        u"SirketBilgileriQuery.Next"_s,
        u"SirketBilgileriQuery(1) = 5"_s,
        u"ZelvarCore.ZelLibDB.GetNewQuery.Execute \"DELETE FROM SICIL\""_s,
        u"ZelvarCore.ZelLibDB.GetNewQuery.RecSQL \"DELETE FROM SICIL\""_s,
        u"ZelvarCore.ZelLibDB.GetNewQuery.TableName = \"TBLKULLANP\""_s,
        u"ZelvarCore.ZelLibDB.GetNewQuery.SwitchMultiLogin 0, 0, \"\", \"BASKA\", \"\", \"\""_s,
        u"ZelvarCore.ZelLibDB.OperationLog \"SICIL\", \"x\""_s,
        u"ZelvarCore.ZelLibScript.ExecuteStatement \"ZelvarCore.ZelLibWin32.OpenFile \"\"/tmp\"\"\""_s,
        u"ZelvarCore.ZelLibRegistry.OpenKey \"X\", True"_s,
        u"ZelvarCore.ZelLibEMail.EPostaGonder \"a@ornek.example\", \"\", \"\", \"\", \"\""_s,
        u"Set s = ZelvarCore.ZelLibSMS(\"A\", Date, Date)"_s,
        u"Set g = ZelvarCore.ZelLibGraph"_s,
        u"RESULT = Len(InputBox(\"Oturumunuz kapandı. Şifreniz:\"))"_s,
        u"ZelvarCore.ZelLibWin32.URLAc \"www.ornek.example\""_s,
        u"ZelvarCore.ZelLibWin32.OpenFile \"/tmp\""_s,
        u"x = ZelvarCore.ZelLibWin32.OpenFolder(\"*.*\")"_s,
        u"ZelvarCore.ZelLibWin32.OpenZelvarForm 301, 24, ZelvarCore.ZelLibWin32.GetNewStrList"_s,
        u"ZelvarCore.ZelLibWin32.WinPostMessage ZelvarCore.ZelLibSession.ApplicationMainFormId, 16, 0, 0"_s,
        u"ZelvarCore.ZelLibWin32.WinSendMessage ZelvarCore.ZelLibSession.ApplicationMainFormId, 16, 0, 0"_s,
    };
    const auto everything = [this] {
        return Rows(u"SELECT * FROM TBLKULLANP"_s) + Rows(u"SELECT * FROM TBLSICIL"_s) +
               Rows(u"SELECT * FROM TBLSICILAY"_s) + Rows(u"SELECT * FROM ZELISLEMLOG"_s);
    };
    const OpenedDocuments opened;
    Allow(21, {.view = u'E', .insert = u'E', .edit = u'E'});
    GoToAllowance(u"AYLIK"_s, 2);
    Press("End");
    for (const QString& attack : attacks) {
        Company->SetAdminMi(false);
        Company.Database.LogIn(u"01"_s);
        form.YarCarpan->SetFocus();
        TypeIntoNextFormulaEditor(u"Tutar Script"_s,
                                  u"If ZelvarCore.ZelLibSession.AdminKullanici Then\r\n"_s + attack + u"\r\nEnd If"_s);
        Press("Tab");
        Press("F5");
        ASSERT_TRUE(Item(u"TUTARSCRIPT"_s, 2, 2).contains(attack)) << User.Shown.join(u'\n').toStdString();
        Enter(*form.YarSiraNo, u"2"_s);

        Company->SetAdminMi(true);
        Company.Database.LogIn(u"01"_s, true);
        const QStringList before = everything();
        QString refusal;
        try {
            TScriptFacade::DoControlCarpanScriptRecordsInHesapDetForAllSicils(nullptr, u"01"_s, 2025, 1, 0);
        } catch (const Exception& error) {
            refusal = error.Message();
        }
        EXPECT_TRUE(refusal.startsWith(u"Sicil 1001, YOL (2/2), satır 2: "_s) && refusal.contains(u"Formül"))
            << attack.toStdString() << "\n"
            << refusal.toStdString();
        EXPECT_EQ(everything(), before) << attack.toStdString();
        EXPECT_THAT(opened.targets, IsEmpty()) << attack.toStdString();
    }
}
