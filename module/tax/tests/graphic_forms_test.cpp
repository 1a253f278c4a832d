/*
 * Prints the allowance list and the family form from their programs and checks the recorded pages
 * and the exported workbook. The fixture starts in January 2021. Its tests shape the payroll with
 * SQL and closed months, click the report button, and read the fields of each page by name. A new
 * click replaces the recorded pages, so they have to be checked before the next report.
 */
#include <QTemporaryDir>

#include "module/selection/print_offsets.h"
#include "module/tax/reports/frm_aile_indirimi.h"
#include "module/tax/reports/frm_asgari_gecim_indirimi.h"
#include "module/tax/tests/tax_desktop.h"
#include "platform/workbook/workbook_files.h"
#include "tests/support/printed_forms.h"

namespace {

// In 2021 the minimum wage is 3,577.50, and an unmarried employee has an allowance of 268.31 a month.
class GraphicForms : public TaxDesktop {
protected:
    GraphicForms() : TaxDesktop({2021, 1}) {}

    // Runs the report once with a file name, which makes it export as well as print. The name is
    // cleared afterwards, so later clicks only print. The workbook must be read in here, because
    // the temporary folder is deleted on return. FORM_PICTURES can name a lasting folder instead.
    void PrintAndExport(TOnSorguForm& form, const char* name, Workbook& book) {
        const QTemporaryDir temporary;
        const QString file =
            qEnvironmentVariable("FORM_PICTURES", temporary.path()) + u'/' + QString::fromUtf8(name) + u".xlsx"_s;
        KeepPicture(form, name);
        form.ExcelDosya->SetText(file);
        ClickOn(*form.RaporBtn1);
        form.ExcelDosya->SetText({});
        printed.Keep(name);
        ReadWorkbook(file, book);
    }

    PrintedForms printed;
};

TEST_F(GraphicForms, AllowanceListShowsTwentyEmployeesPerPageWithTotals) {
    // With employee 1001 there are 41 employees, which fill two pages and put one on a third. The
    // last is 200039, who leaves in January.
    Grow(40);
    Write(u"UPDATE TBLSICIL SET CIKISTAR = '2021-01-31' WHERE SICILNO = '200039'");
    NextMonth();
    NextMonth();
    auto& form = Open<TfrmAsgariGecimIndirimi>(237);
    Workbook book;
    PrintAndExport(form, "237", book);
    ASSERT_THAT(printed.Pages, SizeIs(3));
    const auto &first = printed.Pages[0], &last = printed.Pages[2];
    EXPECT_EQ(first.name + u' ' + last.name + u' ' + last.cloneRef, u"Page1 PAGE3 PAGE1");
    // The yearly minimum wage is 12 × 3,577.50 = 42,930, and half of it is 21,465. Fifteen per
    // cent of that over twelve months is 268.31. Twenty employees have 5,366.20 a month.
    EXPECT_THAT(QStringList({first["YillilkBrut"], first["Oran20"], first["Matrah1"], first["A1_1"], first["A3_1"],
                             first["Tutar1"], first["A3_Toplam"], first["MatrahToplam"]})
                    .join(u' '),
                u"42930.00 50 21465.00 268.31 268.31 268.31 5366.20 429300.00");
    // He has an allowance in January and 0.00 in the open March. For the closed February he has no
    // field at all.
    EXPECT_EQ(QStringList({last["Sira1"], last["A1_1"], last["A3_1"], last["A1_Toplam"]}).join(u' '),
              u"41 268.31 0.00 268.31");
    EXPECT_FALSE(last.Has("A2_1"));
    EXPECT_EQ(book.Sheet(0).Value({25, 6}).AsText() + u' ' + book.Sheet(0).Value({26, 6}).AsText(), u"268.31 5366.20");

    form.cbGenelToplam->SetChecked(true);
    form.cbIstencikmis->SetChecked(false);
    ClickOn(*form.RaporBtn1);
    ASSERT_THAT(printed.Pages, SizeIs(2));
    // Without the employee who left, 40 remain on two pages. The last page now has the grand
    // total: 40 × 268.31 = 10,732.40.
    EXPECT_EQ(printed.Pages[1]["TutarToplam"], u"10732.40");

    // The month has been opened again, and an employee who left in it has come back since.
    Write(
        u"UPDATE TBLSICIL SET GIRISTAR = '2021-04-01' WHERE SICILNO = '200038'; INSERT INTO TBLGIRCIK (ISYERI, "
        "SICILNO, GIRISTAR, CIKISTAR) VALUES ('01', '200038', '2014-09-01', '2021-03-31')");
    ClickOn(*form.RaporBtn1);
    // His new date of hire lies after March, but the earlier employment covers the month, so he
    // must stay in the total.
    EXPECT_EQ(printed.Pages.at(1)["TutarToplam"], u"10732.40");
}

TEST_F(GraphicForms, AllowanceListGivesEachCompanyItsPagesAndTotals) {
    Grow(19);
    // The allowance is used up in the first part. By default the list shows the open part, so
    // company 02 has 0.00 until cbAyici includes all parts.
    ClosePart();
    AddSecondCompany();
    Write(u"UPDATE TBLSICILAY SET GECINDORAN = 0 WHERE ISYERI = '02' AND SICILNO <> '1001'");
    auto& form = Open<TfrmAsgariGecimIndirimi>(237);
    form.sirket2->SetText(u"02"_s);
    ClickOn(*form.RaporBtn1);
    ASSERT_THAT(printed.Pages, SizeIs(2));
    EXPECT_EQ(printed.Pages[1]["TutarToplam"], u"0.00");
    form.cbAyici->SetChecked(true);
    ClickOn(*form.RaporBtn1);
    // Company 01 has 20 × 268.31. In company 02 only employee 1001 has a rate above 0.
    EXPECT_EQ(printed.Pages[0]["TutarToplam"] + u' ' + printed.Pages[1]["TutarToplam"], u"5366.20 268.31");
}

TEST_F(GraphicForms, FamilyFormListsOnlyChildrenWhoCountForTheAllowance) {
    ClosePart();
    // CAN is left out because his ASGDAHIL is 'H'. Of the other three children only ECE and EFE
    // are listed, since B_YEDEK1 allows two. The condition AYICI = 0 leaves the closed part as it
    // was, so the form must read the open one.
    Write(
        u"UPDATE TBLSICILAY SET MEDENIHAL = 'E', C_YEDEK2 = 'E', B_YEDEK1 = 2 WHERE AYICI = 0; "
        "INSERT INTO ES_COCUK (ISYERI, SICILNO, TUR, ADI, SADI, CINSIYET, ASGDAHIL, EVLATDURUMU, DTAR) VALUES "
        "('01','1001',1,'ALİ','ÇAĞ','E','H',NULL,NULL), ('01','1001',4,'CAN','ÇAĞ','E','H','O','2001-01-01'), "
        "('01','1001',5,'ECE','ÇAĞ','K','E','T','2010-03-04'), ('01','1001',6,'EFE','ÇAĞ','E','E','U',NULL), "
        "('01','1001',7,'NUR','ÇAĞ','K','E','O',NULL)");
    auto& form = Open<TfrmAileIndirimi>(236);
    // No employee has the number 999, so Tab must not leave the field.
    Type(u"999"_s);
    Press("Tab");
    EXPECT_EQ(form.ActiveControl(), form.Sicilno);
    form.Sicilno->SetText(u"1001"_s);
    Press("Tab");
    EXPECT_EQ(form.adsoyad->Text(), u"AYŞE ÇAĞ");
    ClickOn(*form.Koordinat->cbKoordinat);
    form.Koordinat->edtSol->SetText(u"-3"_s);
    Workbook book;
    PrintAndExport(form, "236", book);
    ASSERT_THAT(printed.Pages, SizeIs(1));
    const auto& page = printed.Pages[0];
    // Employee 1001 is the mother here, so her husband ALİ is printed as the father. EFE, with
    // EVLATDURUMU 'U', is printed as a stepchild and may lack a date of birth.
    EXPECT_EQ(QStringList({page["MedeniHaliEvli"], page["EsAdSoyad"], page["EsIsGeliriOlmayan"], page["DigerAdSoyad1"],
                           page["DigerDogumTar1"], page["DigerBabaAdi1"], page["DigerAnaAdi2"], page["DigerTipi2"]})
                  .join(u'|'),
              u"X|ALİ ÇAĞ|X|ECE ÇAĞ|04.03.2010|ALİ|AYŞE|Üvey");
    EXPECT_FALSE(page.Has("DigerAdSoyad3"));
    EXPECT_EQ(printed.Offsets, QPointF(-3, 0));
    EXPECT_EQ(book.Sheet(0).Value({17, 0}).AsText(), u"EFE ÇAĞ");

    Write(u"UPDATE TBLSICILAY SET MEDENIHAL = 'B'");
    ClickOn(*form.RaporBtn1);
    // Once the employee is no longer married, the husband must not be printed, though his row is
    // still in ES_COCUK.
    EXPECT_FALSE(printed.Pages[0].Has("EsAdSoyad"));
}

}  // namespace
