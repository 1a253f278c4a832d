/*
 * Checks the pages through which the module hands files and form data to SGK's web sites. The
 * module opens a local page, whose target is recorded in Opened, and RelayBrowser then requests
 * that page as a browser would. The tests look in its text for credentials, file contents and form
 * fields, or check that nothing was opened and that the user was told why.
 */
#include <gmock/gmock.h>

#include "framework/controls/zel_edit.h"
#include "module/sgk_online/portal/sgk_online.h"
#include "module/sgk_online/premium/kanun5510_madde80_aylik_prim_bil_frm.h"
#include "module/sgk_online/tests/declaring_company.h"
#include "platform/controls/standard.h"
#include "platform/runtime/code_page.h"
#include "tests/support/opened_documents.h"
#include "tests/support/relay_browser.h"

using testing::AllOf;
using testing::Each;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

class Portal : public DeclaringCompany {
protected:
    Portal() {
        SetInstallationSetting(u"SgkEBildirgeSunucusu"_s, u"bildirge.example"_s);
        SetInstallationSetting(u"SgkTescilSunucusu"_s, u"tescil.example"_s);
        // Covers the splitting and escaping of the words. Two blanks separate like one, quotes
        // hold a word with a blank together, and a doubled quote inside them stands for one, so
        // the third word is ş, a blank, a quote and a backslash. The last word would end the
        // page's script if it were written unescaped.
        GiveCredentials(u"01"_s, uR"(ali  1 "ş ""\" </script>)"_s);
    }

    // Returns the page that was opened as number `index`, and checks that all its scripts can be loaded.
    std::string Page(int index = 0) {
        const RelayBrowser browser(Opened.targets.at(index));
        // The page is served in the Turkish code page, so reading it as UTF-8 would garble its
        // Turkish letters.
        const QString page = Decode(browser.Ask(u"/_relay/page"_s).Body, CodePage::Iso8859_9);
        for (const auto& script : QRegularExpression(uR"-(<script src="(.*?)")-"_s).globalMatch(page))
            EXPECT_EQ(browser.Ask(u"/_relay/"_s + script.captured(1)).Status, 200);
        return page.toStdString();
    }

    OpenedDocuments Opened;
};

TEST_F(Portal, EachCompanyUploadsWithItsOwnCredentials) {
    AddCompany();
    GiveCredentials(u"02"_s, u"veli 2 s2 g2"_s);
    auto& form = Open<TKanun5510Madde80AylikPrimBilFrm>(222);
    form.sirket2->SetText(u"02"_s);
    form.Ebildirge->SetText(Path(u"a.xml"_s));
    ASSERT_TRUE(form.CBSgkGonder->Visible());
    form.CBSgkGonder->SetChecked(true);
    // The first click shows two messages, the second of which says that the file was not sent.
    User.Box(mrOk).Box(mrOk);
    form.RaporBtn1Click(nullptr);
    EXPECT_THAT(Opened.targets, IsEmpty()) << "a cumulated file has everybody under the first company's number";
    EXPECT_THAT(User.Shown.last().toStdString(), HasSubstr("SGK'ya gönderilmedi"));

    // Now each company gets its own file and therefore its own page.
    form.sirkum->SetChecked(false);
    form.RaporBtn1Click(nullptr);
    ASSERT_EQ(Opened.targets.size(), 2);
    EXPECT_THAT(Page(0), AllOf(HasSubstr("<title>EBİLDİRGE (01)</title>"), HasSubstr("1234567"),
                               HasSubstr(R"(username = "ali", isyeri_kod = "1", password = "\u015f \u0022\u005c", )"
                                         R"(isyeri_sifre = "\u003c/script>")"),
                               HasSubstr(R"(AD=\u0022\u015e\u00dcKR\u00dc\u0022)")));
    // The longer number joins SSK_DOSYANO and SSK_IL of company 01. The digits 1234567 alone also
    // occur in the SSK_NO that Fill gives the employees.
    EXPECT_THAT(Page(1), AllOf(HasSubstr(R"(username = "veli")"), HasSubstr("7654321"), Not(HasSubstr("1234567034"))));
}

TEST_F(Portal, PreventedUploadShowsItsReason) {
    const QString file = Path(u"a.xml"_s);
    // One answer for each of the four refused uploads below.
    User.Box(mrOk).Box(mrOk).Box(mrOk).Box(mrOk);
    SgkOnline::EBildirgeGonder(file, u"01"_s);
    WriteWholeFile(file, "<A/>");
    // Only the upload of entries and exits needs this server. The later calls use the other one
    // and so get as far as the check of the credentials.
    SetInstallationSetting(u"SgkTescilSunucusu"_s, {});
    SgkOnline::TopluGirCikXmlGonder(file, u"01"_s, true);
    // Three words are too few and five too many, and both give the same message.
    for (const QString& words : {u"a b c"_s, u"a b c d e"_s}) {
        GiveCredentials(u"01"_s, words);
        SgkOnline::EBildirgeGonder(file, u"01"_s);
    }
    EXPECT_EQ(User.Shown.at(0), u"XML Dosyası bulunamadı.");
    EXPECT_THAT(User.Shown.at(1).toStdString(), AllOf(HasSubstr("SgkTescilSunucusu"), HasSubstr(file.toStdString())));
    EXPECT_THAT(User.Shown.mid(2), Each(u"SGK Kullanıcı bilgileri tam olarak girilmelidir."_s));
    EXPECT_THAT(Opened.targets, IsEmpty());
}

TEST_F(Portal, ClosingTheModuleEndsThePage) {
    SgkOnline::BildirgeHtmlOlustur(u"1001"_s);
    const RelayBrowser browser(Opened.targets.at(0));
    // Calls the function that the module library exports for its closing. The browser was made
    // beforehand, so the failing request shows that the page was served until then and has ended.
    FindExport<void()>(LoadOutsideLibrary(u"libmodule.so"_s), "ModulKapat")();
    EXPECT_THROW(browser.Ask(u"/_relay/page"_s), EServerNotReached);
}

TEST_F(Portal, EntryFormIsFilledFromTheCard) {
    SetEmployment(u"1001"_s, u"2023-03-05"_s);
    // The area code is split off and the punctuation dropped: 0216 555-01 02 becomes 0216 and
    // 5550102. The mobile number has no area code and gives 5550103.
    Change(
        u"UPDATE TBLSICIL SET TEL = '0216 555-01 02', SSK_DURUM = 'C'; UPDATE TBLSICILEK SET CEPTEL = '555 01 03'"_s);
    SgkOnline::BildirgeHtmlOlustur(u"1001"_s);
    EXPECT_THAT(
        Page(),
        AllOf(
            HasSubstr(
                R"(["tx_TekIsGirTarGG", "05"], ["tx_TekIsGirTarAA", "03"], ["tx_TekIsGirTarYY", "2023"], ["#sigtur", "7"])"),
            HasSubstr(
                R"(["tx_Tel1alan", "0216"], ["tx_Tel1", "5550102"], ["tx_Tel2", "5550103"], ["cbMeslek", "2411.02  "])")));
}

TEST_F(Portal, ExitFormIsFilledWithLastTwoMonths) {
    SetEmployment(u"1001"_s, u"2023-03-10"_s);
    // Must come before Pay. The update has no WHERE and would overwrite the bonus with 22,000. The
    // 22 days are those from 10 to 31 March.
    Change(u"UPDATE TBLPUANTAJ SET DEGER = 22, TUTAR = 22000; UPDATE TBLSICILAY SET SSKBELGE = '01'"_s);
    Pay(u"1001"_s, Bonus, 0, 100.5);
    CloseMonth();
    // The employee has no exit date yet, so no page may open.
    SgkOnline::CikisBildirgeHazirla(u"1001"_s);
    EXPECT_THAT(Opened.targets, IsEmpty());

    // The exit on 20 April less two days of leave gives the 18 paid days. The new document type
    // applies to April only, so the two periods must differ.
    Change(
        u"DELETE FROM TBLPUANTAJ WHERE AY = 4 AND SIRA_NO > 1; UPDATE TBLPUANTAJ SET DEGER = 18, TUTAR = 18000 WHERE AY = 4; UPDATE TBLSICILAY SET SSKBELGE = '04' WHERE AY = 4"_s);
    SetEmployment(u"1001"_s, u"2023-03-10"_s, u"2023-04-20"_s, u"03"_s);
    AddUnpaidLeave(u"1001"_s, u"2023-04-03"_s, u"2023-04-05"_s, 2, u"01"_s);
    SgkOnline::CikisBildirgeHazirla(u"1001"_s);
    // Turns the script's list of pairs into name=value text. The separator between pairs is
    // replaced first because it contains the comma and blank that separate a name from its value.
    // The decimal comma in 100,5 has no blank after it and stays.
    EXPECT_THAT(
        QString::fromStdString(Page()).remove(u'"').replace(u"], ["_s, u";"_s).replace(u", "_s, u"="_s).toStdString(),
        HasSubstr("yil1=2023;ay1=MART;belgetur1=01;gun1=22;heu1=22000;prim_ikrm1=100,5;isegirisgun1=10;isegirisay1=3;"
                  "istencikgun1=;istencikay1=;eksikgunsayisi=;eksikgunnedeni=;yil2=2023;ay2=NISAN;belgetur2=04;gun2=18;"
                  "heu2=18000;prim_ikrm2=;isegirisgun2=;isegirisay2=;istencikgun2=20;istencikay2=4;eksikgunsayisi2=2;"
                  "eksikgunnedeni2=01;tx_csgb_S=2;tx_csgb_Meslek=4711;tx_csgb_DosyaNo=1234567;tx_csgb_Il=34;"
                  "txtnedenKodu=03"));
}

}  // namespace
