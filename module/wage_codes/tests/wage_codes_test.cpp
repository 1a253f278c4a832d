/*
 * Works through the windows for defining and renaming wage codes as a user would, by typing,
 * tabbing and changing pages, and then compares the tables. Much of what is tested hangs on focus:
 * leaving a field chooses a code or item, and reaching golge_text2 stores the record. That is why
 * the tests move the focus explicitly and call Settle() before they look at the result. Most end
 * with a check that no message box was shown.
 */
#include <gmock/gmock.h>

#include "framework/controls/db_number.h"
#include "framework/controls/dbn_edit.h"
#include "framework/controls/zel_combo_box.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/xquery.h"
#include "framework/script/zscexp.h"
#include "module/wage_codes/tests/wage_code_window.h"
#include "module/wage_codes/script_tanimlama.h"
#include "module/wage_codes/uc_hes_kod_tan_form.h"
#include "module/wage_codes/uc_kod_deg_form.h"
#include "platform/controls/standard.h"
#include "platform/data_controls/data_controls.h"
#include "tests/support/printers.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class WageCodes : public testing::Test, protected PayrollModuleAtWork {
protected:
    // The Tab matters as much as the text, because the windows react when the field is left.
    static void Enter(TZelEdit& edit, const QString& text) {
        edit.SetFocus();
        edit.SetText(text);
        Press("Tab");
    }
    // Gives the items of a code as one text of type and number pairs, so that two codes can be
    // compared with a single check.
    QString Items(const QString& code) {
        return Rows(u"SELECT TIP, SIRA_NO FROM TBLHESAPDET WHERE ISYERI='01' AND HESAPKODU='%1' ORDER BY 1, 2"_s.arg(
                        code))
            .join(u' ');
    }
};

}  // namespace

TEST_F(WageCodes, ANewCodeStartsWithTheItemsOfTheDefaultCode) {
    auto& form = Open<TUcHesKodTanForm>();
    ASSERT_TRUE(form.HesapKodu->Focused());
    // STAJ does not exist yet, so leaving the field starts a new record.
    Enter(*form.HesapKodu, u"STAJ"_s);
    EXPECT_EQ(form.Qu_Hesap->State(), TDataSetState::Insert);
    // The page can change only once the new code is stored. Arriving at the earnings therefore
    // shows that leaving the first page has posted it.
    form.Sayfalar->SetActivePage(form.KazSayfa);
    Settle();
    ASSERT_EQ(form.Sayfalar->ActivePage(), form.KazSayfa);
    const QString usual = Items(u"AYLIK"_s);
    EXPECT_FALSE(usual.isEmpty());
    EXPECT_EQ(Items(u"STAJ"_s), usual);
    // Nobody entered these six values; they are the ones a new record starts with.
    EXPECT_THAT(
        Rows(u"SELECT INDIRIM,GELIR_VERGISI,SSK,DAMGA,YUVARLAMA,INDIRIM_CINSI FROM TBLHESAP WHERE HESAPKODU='STAJ'"_s),
        ElementsAre(u"E|E|E|E|H|G"_s));
    KeepPicture(form, "wage_code_earnings");

    // The allowances are removed behind the window's back. Storing the code once more, after its
    // description was typed, must bring them back.
    Change(u"DELETE FROM TBLHESAPDET WHERE HESAPKODU='STAJ' AND TIP=2"_s);
    form.Sayfalar->SetActivePage(form.HesapSayfa);
    form.HesapAcik->SetFocus();
    Type(u"STAJYERLER"_s);
    KeepPicture(form, "wage_codes");
    form.Sayfalar->SetActivePage(form.YarSayfa);
    Settle();
    EXPECT_EQ(Items(u"STAJ"_s), usual);
    KeepPicture(form, "wage_code_allowances");
    form.Sayfalar->SetActivePage(form.KesSayfa);
    Settle();
    KeepPicture(form, "wage_code_deductions");
    EXPECT_THAT(User.Shown, IsEmpty());
}

TEST_F(WageCodes, WhatAnItemPaysReachesTheLinesOfAllWhoHaveTheCode) {
    auto& form = Open<TUcHesKodTanForm>();
    Enter(*form.HesapKodu, u"AYLIK"_s);
    EXPECT_EQ(form.Qu_Hesap->State(), TDataSetState::Browse);
    form.Sayfalar->SetActivePage(form.YarSayfa);
    Settle();
    const QString lines =
        u"SELECT DISTINCT P.TUTAR FROM TBLPUANTAJ P JOIN TBLSICILAY M ON (M.ISYERI=P.ISYERI AND M.SICILNO=P.SICILNO "
        u"AND "
        "M.YIL=P.YIL AND M.AY=P.AY AND M.AYICI=P.AYICI) WHERE P.ISYERI='01' AND M.HESAPKODU='AYLIK' AND P.TIP=2 AND P.SIRA_NO=2"_s;
    // An amount of 1 marks the lines: as long as it is there, nothing has been carried over from
    // the item.
    Change(u"UPDATE TBLPUANTAJ SET TUTAR=1 WHERE TIP=2 AND SIRA_NO=2"_s);

    Enter(*form.YarSiraNo, u"2"_s);
    EXPECT_EQ(form.YarAdi->Text(), u"YOL");
    // This changes only GV, which is not among the values that are carried into the lines, so the
    // 1 must remain.
    form.YarGv->SetFocus();
    Press("Space");
    form.golge_text2->SetFocus();
    Settle();
    EXPECT_TRUE(form.YarSiraNo->Focused());
    EXPECT_THAT(Rows(lines), ElementsAre(u"1"_s));

    Enter(*form.YarSiraNo, u"2"_s);
    // The amount is such a value, so the same way of storing now replaces the 1 by 1750.
    form.YarIsci->SetFocus();
    Type(u"1750"_s);
    form.golge_text2->SetFocus();
    Settle();
    EXPECT_THAT(Rows(lines), ElementsAre(u"1750"_s));

    // An item that is new for the code makes its lines.
    Change(u"INSERT INTO KYKM_AD (TIP, SIRA_NO, KYKM_ADI) VALUES (2, 9, 'GİYİM')"_s);
    // Item 9 is in the catalogue but not yet in the code, so leaving the number starts a new item,
    // and storing it creates the payroll lines.
    Enter(*form.YarSiraNo, u"9"_s);
    form.YarIsci->SetFocus();
    Type(u"900"_s);
    form.golge_text2->SetFocus();
    Settle();
    EXPECT_THAT(Rows(QString(lines).replace(u"P.SIRA_NO=2"_s, u"P.SIRA_NO=9"_s)), ElementsAre(u"900"_s));
    EXPECT_THAT(User.Shown, IsEmpty());

    // Not in the catalogue.
    Enter(*form.YarSiraNo, u"77"_s);
    // Number 77 is refused and the focus comes back to it.
    EXPECT_TRUE(form.YarSiraNo->Focused());
}

TEST_F(WageCodes, AFormulaIsWrittenWhereItsItemIsDefined) {
    auto& form = Open<TUcHesKodTanForm>();
    Enter(*form.HesapKodu, u"AYLIK"_s);
    form.Sayfalar->SetActivePage(form.YarSayfa);
    Enter(*form.YarSiraNo, u"2"_s);
    form.YarCarpan->SetFocus();
    // The script choice is the last in the list, so End selects it.
    Press("End");
    // The handler has to be waiting before the Tab, since leaving the field is what opens the
    // editor.
    User.Form([](TForm& opened) {
        auto& editor = dynamic_cast<TPFrmChildScriptTanimlama&>(opened);
        // An item without a formula starts with this remark, which tells the user to put the
        // result into RESULT.
        EXPECT_EQ(editor.Editor->SourceCode(), u"'Dönüş değeri olarak RESULT değişkenini kullanınız");
        editor.Editor->SetSourceCode(u"gun = SSKNormalGun\r\n\r\nRESULT = gun * 25"_s);
        KeepPicture(opened, "item_formula");
        ClickOn(*editor.Tamam);
    });
    Press("Tab");
    Settle();
    form.golge_text2->SetFocus();
    Settle();
    EXPECT_THAT(
        Rows(
            u"SELECT CARPAN, TUTARSCRIPT FROM TBLHESAPDET WHERE ISYERI='01' AND HESAPKODU='AYLIK' AND TIP=2 AND SIRA_NO=2"_s),
        ElementsAre(u"X|gun = SSKNormalGun<br><br>RESULT = gun * 25"_s));
    // The highest amount comes first: 30 days * 25 = 750.
    EXPECT_THAT(Rows(u"SELECT DISTINCT P.TUTAR FROM TBLPUANTAJ P, TBLSICILAY M WHERE M.ISYERI=P.ISYERI AND "
                     u"M.SICILNO=P.SICILNO AND "
                     "M.HESAPKODU='AYLIK' AND P.ISYERI='01' AND P.TIP=2 AND P.SIRA_NO=2 ORDER BY 1 DESC"_s)
                    .value(0),
                u"750");
    EXPECT_THAT(User.Shown, IsEmpty());
}

TEST_F(WageCodes, ARenamedCodeTakesAllAlong) {
    auto& form = Open<TUcKodDegForm>();
    KeepPicture(form, "wage_code_rename");
    // What belongs to the old code is noted before the rename, to be looked for under the new one.
    const QString items = Items(u"AYLIK"_s);
    const QString employees = Rows(u"SELECT COUNT(*) FROM TBLSICILAY WHERE ISYERI='01' AND HESAPKODU='AYLIK'"_s)[0];
    const QString severance = Rows(u"SELECT * FROM KIDHESAP WHERE ISYERI='01' AND HESAPKODU='AYLIK'"_s).join(u'\n');
    // This row of December 2024 lies outside the month at work and must keep the old code.
    Change(u"INSERT INTO TBLHESAP (ISYERI, HESAPKODU, YIL, AY, AYICI) VALUES ('01', 'AYLIK', 2024, 12, 0)"_s);
    Enter(*form.EHesKod, u"AYLIK"_s);
    EXPECT_EQ(form.Acik->Text(), u"AYLIKLI PERSONEL");
    Enter(*form.YHesKod, u"ISCI"_s);
    // ISCI is taken, so the focus returns and another name has to be entered.
    EXPECT_TRUE(form.YHesKod->Focused()) << "that code is there already";
    Enter(*form.YHesKod, u"BEYAZ"_s);
    User.Box(mrOk);
    ClickOn(*form.Tamam);
    Settle();

    EXPECT_THAT(User.Shown, ElementsAre(u"İşlem tamamlandı."_s));
    EXPECT_EQ(Items(u"AYLIK"_s), QString());
    EXPECT_EQ(Items(u"BEYAZ"_s), items);
    EXPECT_EQ(Rows(u"SELECT COUNT(*) FROM TBLSICILAY WHERE ISYERI='01' AND HESAPKODU='BEYAZ'"_s)[0], employees);
    EXPECT_THAT(Rows(u"SELECT YIL FROM TBLHESAP WHERE ISYERI='01' AND HESAPKODU='AYLIK'"_s), ElementsAre(u"2024"_s));
    EXPECT_THAT(Rows(u"SELECT DEFHESAP FROM TBLSIRKET WHERE ISYERI='01'"_s), ElementsAre(u"BEYAZ"_s));
    // The severance rows may differ in nothing but the code.
    EXPECT_EQ(Rows(u"SELECT * FROM KIDHESAP WHERE ISYERI='01' AND HESAPKODU='BEYAZ'"_s).join(u'\n'),
              QString(severance).replace(u"AYLIK"_s, u"BEYAZ"_s));
    // The settings row the module has loaded must know the new default code too, not just the
    // table.
    EXPECT_EQ(MirMainForm->xqPerGenel->FieldByName(u"DEFHESAP")->AsString(), u"BEYAZ");
}

TEST_F(WageCodes, ARenameThatFailsChangesNothing) {
    // Left over from a code of that name.
    Change(
        u"INSERT INTO KIDEMDET (ISYERI, HESAPKODU, TIP, SIRA_NO) SELECT ISYERI, 'MAVI', TIP, SIRA_NO FROM KIDEMDET "
        "WHERE ISYERI='01' AND HESAPKODU='ISCI'"_s);
    // Whole tables are compared, so a rename that stopped halfway would show in any of them.
    const auto all = [this] {
        return Rows(u"SELECT * FROM TBLHESAP"_s) + Rows(u"SELECT * FROM TBLHESAPDET"_s) +
               Rows(u"SELECT * FROM KIDHESAP"_s) + Rows(u"SELECT DEFHESAP FROM TBLSIRKET"_s);
    };
    const QStringList before = all();
    auto& form = Open<TUcKodDegForm>();
    Enter(*form.EHesKod, u"ISCI"_s);
    Enter(*form.YHesKod, u"MAVI"_s);
    User.Box(mrOk);
    ClickOn(*form.Tamam);
    Settle();
    EXPECT_THAT(User.Shown, ElementsAre(u"İşlem tamamlanamadı!"_s));
    EXPECT_EQ(all(), before);
}
