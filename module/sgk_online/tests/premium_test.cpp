/*
 * Drives one payroll form as a clerk would and checks what it leaves behind: an XML, text or
 * workbook file, withholding rows in the database, printed pages and the messages shown. A test
 * first changes the prepared company with SQL or with helpers for hiring, pay, leave and
 * employment. It then calls Declare, DeclareAndReadRows or Print, which open the form, fill it in
 * and press its report button. Results are mostly turned into strings joined with bars, so that
 * rows from different outputs can be compared directly. The database and the queue of answers to
 * message boxes are shared state, so payroll must be prepared before the form is started and an
 * answer queued before the box appears.
 */
#include <gmock/gmock.h>

#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "framework/foundation/amounts.h"
#include "module/common/bordro_global_queries.h"
#include "module/engine/calculation/calculate_brut2net.h"
#include "module/period/within_month.h"
#include "module/sgk_online/premium/kanun5510_madde80_aylik_prim_bil_frm.h"
#include "module/sgk_online/tests/declaring_company.h"
#include "module/utilities/difference_merge.h"
#include "platform/controls/standard.h"
#include "platform/services/text_file.h"
#include "platform/services/whole_file.h"
#include "platform/workbook/workbook_files.h"
#include "tests/support/printed_forms.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::UnorderedElementsAreArray;

namespace {

using Form = TKanun5510Madde80AylikPrimBilFrm;

// Common fixture. It inherits the constructors of DeclaringCompany, so a derived fixture can
// choose its year and month, as in Premium(2024, 5). Without arguments the company is in March
// 2023, the month that the expected XML below carries.
class Premium : public DeclaringCompany {
protected:
    using DeclaringCompany::DeclaringCompany;

    // Calls the button's handler directly, so an exception thrown by the form reaches the test.
    // That is what the EXPECT_THROW(Start(form), ...) checks build on. In that case Settle() isn't
    // reached.
    void Start(Form& form) {
        form.RaporBtn1Click(nullptr);
        Settle();
    }
    // Writes one declaration file. A test that expects an exception opens the form itself instead
    // of calling this, because an exception from Start would skip Close. The default program, 222,
    // works on the company's current month; the tests that declare a past month pass 248 and enter
    // the year and month in `choose`.
    void Declare(const QString& name, const std::function<void(Form&)>& choose = {}, int program = 222) {
        auto& form = Open<Form>(program);
        form.Ebildirge->SetText(Path(name));
        // Only a name ending in lower-case ".xml" selects format 0. Text files, workbooks and
        // names without an extension share format 1, where the form goes by the name itself.
        form.rgEBildirgeFormat->SetItemIndex(name.endsWith(u".xml") ? 0 : 1);
        // Runs after the defaults are set, so a test can override the name or the format as well
        // as set other fields.
        if (choose) choose(form);
        // The OK for the message that ends the run. It must be queued before Start. A test that
        // expects an earlier box as well queues another OK before it calls Declare.
        User.Box(mrOk);
        Start(form);
        form.Close();
    }
    // Prints the document of one law; what else selects it, such as its kind or the kind of work,
    // is set in `choose`. Unlike Declare, it queues no answer, so a test that expects a message
    // must call User.Box before it.
    void Print(const QString& law, const std::function<void(Form&)>& choose = {}, int program = 221) {
        auto& form = Open<Form>(program);
        form.KanunNo->SetText(law);
        if (choose) choose(form);
        Start(form);
        form.Close();
    }
    // Writes the month's XML. Returns "document kind/law" and these attributes for each row in it.
    QStringList DeclareAndReadRows(std::initializer_list<QStringView> attributes,
                                   const std::function<void(Form&)>& choose = {}, int program = 222) {
        // The name is fixed, so a second call in the same test replaces the first file, and a test
        // can declare, change the payroll and declare again.
        Declare(u"a.xml"_s, choose, program);
        QStringList rows;
        for (const XmlElement& document : XmlDocument::Load(Path(u"a.xml"_s)).Root().Children(u"BILDIRGELER")) {
            for (const XmlElement& row : document.Descendants(u"SIGORTALI")) {
                // The kind and law stand on the enclosing document, not on the row, so they are
                // put in front of each row, as in "01/05510|30". An empty value still gets its
                // place between the bars, and with no attributes asked for the row is just
                // "01/05510".
                QStringList values = {document.Attribute(u"BELGETURU") + u'/' + document.Attribute(u"KANUN")};
                for (const QStringView name : attributes) values.append(row.Attribute(name));
                rows.append(values.join(u'|'));
            }
        }
        return rows;
    }
    // Adds an employment that ended on `exit`, before the one on the employee's card.
    void AddEarlierEmployment(const QString& exit, const QString& number) {
        // The entry date is fixed far before the tested months and the exit code is 22, which
        // comes back as ISTENCIKISNEDENI in the expected rows. Only TBLGIRCIK gets a row, for
        // company 01; the dates on the card stay as they are.
        Change(
            Sql(u"INSERT INTO TBLGIRCIK (ISYERI, SICILNO, GIRISTAR, CIKISTAR, AYRILIS_KODU) VALUES ('01', %1, "
                "'2015-09-01', %2, '22')",
                number, exit));
    }
    // Each line of the file becomes one string, with bars for the tabs. Skipping empty parts drops
    // the piece after the last line break, while empty fields within a line keep their place, so
    // field numbers stay valid.
    QStringList TextLines(const QString& name) {
        return ReadTextFile(Path(name)).replace(u'\t', u'|').split(u"\r\n"_s, Qt::SkipEmptyParts);
    }
    // Builds the same string that DeclareAndReadRows gives for AD, GUN, PEK and EKSIKGUNSAYISI,
    // for example "01/05510|03|26|26000.00|5". The base needs a decimal point and two places to
    // match the XML.
    static QString Row(const QString& document, const QString& name, const QString& days, double base,
                       const QString& missing) {
        return QStringList{document, name, days, QString::number(base, 'f', 2), missing}.join(u'|');
    }
    // Returns the rows of the last printed document, and checks that their bases add up to its total. It only reads
    // wages, so no employee on the document may have a bonus.
    QStringList PrintedRows(const QString& law) {
        // The law may have been typed without its leading zero. Padding turns "5510" into "05510",
        // as the files write it.
        const QString key = Printed.Pages[0]["SBT_BelgeTuru"] + u'/' + law.rightJustified(5, u'0');
        QStringList rows;
        double bases = 0;
        for (const auto& page : Printed.Pages) {
            // Lines beyond the last employee, or beyond what a page has room for, give an empty
            // name and are skipped below. So the same 25 passes serve the first page too, which
            // has room for only seven.
            for (int line = 1; line <= 25; ++line) {
                const auto value = [&](const QString& first, const QString& other) {
                    return page.values.value(page.name == u"Page1" ? u"%1[%2]"_s.arg(first).arg(line)
                                                                   : other + QString::number(line));
                };
                if (value(u"ADI"_s, u"AD"_s).isEmpty()) continue;
                const double base = TextToFloat(value(u"PRIMEKAZ_UCRET"_s, u"PRKAZ_UCRET"_s).trimmed());
                rows += Row(key, value(u"ADI"_s, u"AD"_s), value(u"GUNSAY"_s, u"GUN"_s), base,
                            value(u"EKSIKGUNSAY"_s, u"EKGUNSAY"_s));
                bases += base;
            }
        }
        // The first page carries the total of the whole document, so it is compared with the bases
        // of all pages together. The comparison is exact, which holds because the tests that call
        // this pay whole lira.
        EXPECT_EQ(TextToFloat(Printed.Pages[0]["KisaVadSigMat"].trimmed()), bases) << key.toStdString();
        return rows;
    }

    // Collects what the form prints. Pages holds the pages of the last run only, so when two
    // companies are printed one after the other, Pages[0] belongs to the second. Runs counts both.
    PrintedForms Printed;
};

// A month in which the employee earns exactly the minimum wage. The wage is changed on the monthly
// card and in the payroll line, so that both agree. Its tax base is 85 per cent of 20,002.50, that
// is 17,002.12, and the tax on it, 2,550.32, is exempt in full.
class PremiumOfMay2024 : public Premium {
protected:
    PremiumOfMay2024() : Premium(2024, 5) {
        Change(u"UPDATE TBLSICILAY SET UCRETI = 20002.5; UPDATE TBLPUANTAJ SET TUTAR = 20002.5"_s);
    }
};

// A workbook alone must leave the withholding table empty; the text file is what fills it. The
// header row moves the employee to row 1 of the sheet, where the tests without cbBasliklar find
// him in row 0.
TEST_F(PremiumOfMay2024, MinimumWageGivesOneTextLineAndOneWithholdingRow) {
    Declare(u"aphb.xlsx"_s, [](Form& form) { form.cbBasliklar->SetChecked(true); });
    EXPECT_THAT(Rows(u"SELECT GUN FROM TBLMUHTASAR"_s), IsEmpty());
    Workbook book;
    ReadWorkbook(Path(u"aphb.xlsx"_s), book);
    EXPECT_EQ(book.Sheet(0).Name(), u"EBildirge");
    EXPECT_EQ(book.Sheet(0).Value({0, 29}).AsText(), u"Gelir Vergisi Matrahı");
    EXPECT_EQ(book.Sheet(0).Value({1, 6}).AsText(), u"034");
    EXPECT_EQ(book.Sheet(0).Value({1, 29}).AsNumber(), 17002.12);

    // Declared twice, because the second run must replace the withholding rows of the first.
    // Doubled rows would show up in the query below, which expects one.
    for (int run = 0; run < 2; ++run) Declare(u"aphb.TXT"_s);
    // Compared byte by byte, since the file uses the single-byte Turkish encoding and not UTF-8:
    // FD is the "ı" of "Asıl". The last fields are tax base, 0, calculated tax, exempt tax,
    // withheld tax, exempt stamp duty and withheld stamp duty.
    EXPECT_EQ(
        ReadWholeFile(Path(u"aphb.TXT"_s)).replace('\t', '|'),
        "As\xFDl|01|05510|01|02|1234567|034|000|3401234567890|10000000146|\xDE\xDCKR\xDC|D'I\xDEIK|30|0|20002,50||||||"
        "|||2411.02|0|A|05|2024|2|17002,12|0|2550,32|2550,32|0,00|151,82|0,00\r\n");
    EXPECT_THAT(Rows(u"SELECT BELGEMAHIYET, SSKKANUN, SOYADI, GUN, GIRISGUN FROM TBLMUHTASAR WHERE HAKEDILENUCRET = "
                     "20002.5 AND GVMATRAHI = 17002.12 AND ASGARIUCRETISTISNADVTUT = 151.82"_s),
                ElementsAre(u"Asıl|05510|D'IŞIK|30|"));
    // A supplementary declaration of the same month is kept beside the original one. Replacing
    // rows therefore has to look at the nature of the declaration and not just at the month.
    Declare(u"ek.txt"_s, [](Form& form) { form.cmbMahiyet->SetItemIndex(1); });
    EXPECT_THAT(Rows(u"SELECT BELGEMAHIYET FROM TBLMUHTASAR ORDER BY 1"_s), ElementsAre(u"Asıl", u"Ek"));
    EXPECT_EQ(User.Shown.last(), u"İşlem tamamlandı.\r\nDosya : "_s + Path(u"ek.txt"_s));
}

// A name without an extension and one with the old ".xls" both end up as ".xlsx". The message must
// name the file as written, not as entered, and reading the workbook back shows that it really is
// there.
TEST_F(PremiumOfMay2024, MessageNamesTheFileThatWasWritten) {
    for (const auto& [entered, written] : {std::pair{u"nisan"_s, u"nisan.xlsx"_s}, {u"mart.xls"_s, u"mart.xlsx"_s}}) {
        User.Box(mrOk);  // the file's new name
        Declare(entered);
        EXPECT_EQ(User.Shown.last(), u"İşlem tamamlandı.\r\nDosya : "_s + Path(written));
        Workbook book;
        ReadWorkbook(Path(written), book);
    }
}

TEST_F(PremiumOfMay2024, UnwritableFileKeepsEarlierWithholdingRows) {
    Declare(u"a.txt"_s);
    Change(u"UPDATE TBLPUANTAJ SET TUTAR = 25000"_s);
    auto& form = Open<Form>(222);
    form.rgEBildirgeFormat->SetItemIndex(1);
    for (const QString& name : {u"yok/a.txt"_s, u"yok/a.xlsx"_s}) {
        form.Ebildirge->SetText(Path(name));
        EXPECT_THROW(Start(form), EStreamError);
    }
    EXPECT_THAT(Rows(u"SELECT GUN FROM TBLMUHTASAR WHERE HAKEDILENUCRET = 20002.5"_s), ElementsAre(u"30"));
}

TEST_F(Premium, XmlHasTheFormatOfSgk) {
    Change(u"UPDATE TBLSICIL SET ADI = 'Ş & \"A\"', ILKSOYADI = 'ÖZ'"_s);
    Pay(u"1001"_s, Bonus, 0, 1500);
    Declare(u"a.xml"_s, [](Form& form) { form.cmbMahiyet->SetItemIndex(2); });
    // The raw bytes are checked here because parsing would undo the escaping and hide the
    // encoding, which is UTF-8 in this format.
    EXPECT_THAT(ReadWholeFile(Path(u"a.xml"_s)).toStdString(), HasSubstr("AD=\"\xC5\x9E &amp; &quot;A&quot;\""));
    // Slashes are removed from the whole text, so the expected string has no closing marks and
    // each element that ends shows up as its bare name. PEK holds the bonus too: 30,000 + 1,500 =
    // 31,500, with the 1,500 repeated in PRIM_IKRAMIYE.
    EXPECT_EQ(
        XmlDocument::Load(Path(u"a.xml"_s)).Root().ToText().remove(u" /"_s).remove(u'/'),
        uR"(<AYLIKBILDIRGELER><ISYERI ISYERISICIL="247110102123456703416" KONTROLNO="89" ISYERIARACINO="000" )"
        uR"(ISYERIUNVAN="DENEME A.Ş." ISYERIADRES="ANA CADDE ARA SOKAK 5 KARTAL" ISYERIVERGINO="6340000019">)"
        uR"(<BORDRO DONEMAY="03" DONEMYIL="2023" BELGEMAHIYET="İ"><BILDIRGELER BELGETURU="01" KANUN="05510">)"
        uR"(<SIGORTALILAR><SIGORTALI SIRA="1" SIGORTALISICIL="3401234567890" TCKNO="10000000146" )"
        uR"(AD="Ş &amp; &quot;A&quot;" SOYAD="D'IŞIK" ILKSOYAD="ÖZ" PEK="31500.00" PRIM_IKRAMIYE="1500.00" GUN="30" )"
        uR"(MESLEKKOD="2411.02" RAPCALISTI="0"><SIGORTALILAR><BILDIRGELER><AYLIKBILDIRGELER>)"_s);
}

TEST_F(Premium, MissingOccupationIsDeclaredAsEmptyCode) {
    Change(u"UPDATE TBLSICIL SET MESLEGI = NULL"_s);
    Declare(u"a.xml"_s);
    // Looks at the raw text, where an attribute with an empty value can be told from one that was
    // left out.
    EXPECT_THAT(ReadWholeFile(Path(u"a.xml"_s)).toStdString(), HasSubstr("MESLEKKOD=\"\""));
}

// The employees come in pairs. 1002 has law 00000 on the card but is still marked for the five
// points, so the law is reported; 1003 lacks the mark and agrees. 1004 has status C with document
// kind 01 and is reported; 1005 has kind 07 and agrees. Each list must end with the one number
// expected in it, so a wrongly reported partner makes the test fail.
TEST_F(Premium, CardWhoseLawOrDocumentDisagreesWithPayrollIsReported) {
    Hire(u"1002"_s, u"SSKKANUN = '00000'"_s);
    Hire(u"1003"_s, u"SSKKANUN = '00000', K5763_M24_TERKIN = 'H'"_s);
    Hire(u"1004"_s, u"SSK_DURUM = 'C', K5763_M24_TERKIN = 'H'"_s);
    Hire(u"1005"_s, u"SSK_DURUM = 'C', K5763_M24_TERKIN = 'H', SSKBELGE = '07'"_s);
    Declare(u"a.xml"_s);
    EXPECT_THAT(User.Shown.last().toStdString(),
                HasSubstr("Kanun No 00000 yazıyor (kartını 22 numaralı programda denetleyiniz): 1002\r\n"));
    EXPECT_TRUE(
        User.Shown.last().endsWith(u"Belge Türü 01 yazıyor (kartını 22 numaralı programda denetleyiniz): 1004"));
}

// Runs in February, March and April 2023, which have 28, 31 and 30 days, so that the 30 days of a
// full month are more than, fewer than and as many as the calendar days.
class DaysOfMonth : public Premium, public testing::WithParamInterface<int> {
protected:
    DaysOfMonth() : Premium(2023, GetParam()) {}

    // Counts from the first of the month and may run past its end. Day(29) in February gives
    // 2023-03-01, which a leave that lasts the whole month needs as its end date.
    static QString Day(int day) { return QDate(2023, GetParam(), 1).addDays(day - 1).toString(Qt::ISODate); }
};
INSTANTIATE_TEST_SUITE_P(Of28And31And30, DaysOfMonth, testing::Values(2, 3, 4));

// A whole month is declared as 30 days, but missing days are counted from the calendar days of the month.
TEST_P(DaysOfMonth, EmployeeWithMoreDeclaredThanEmployedDaysIsReported) {
    const int all = QDate(2023, GetParam(), 1).daysInMonth();
    // A zero means that the case has no leave, entry or exit. Paid and missing days together may
    // not exceed the days employed: 18 + 6 with an exit on the 24th fits, 24 + 6 doesn't. Fewer
    // days, as in the case with just 12 paid, aren't reported by this message.
    const struct {
        int paid, missing = 0, entry = 0, exit = 0;
        bool isTooMany = false;
    } cases[] = {
        {.paid = all - 6, .missing = 6},
        {.paid = 30, .missing = 6, .isTooMany = true},
        {.paid = 12, .missing = all - 12},  // part-time
        {.paid = 12},
        {.paid = 0, .missing = all},
        {.paid = all - 1, .entry = 2},
        {.paid = 24, .exit = 24},
        {.paid = 25, .exit = 24, .isTooMany = true},
        {.paid = 18, .missing = 6, .exit = 24},
        {.paid = 24, .missing = 6, .exit = 24, .isTooMany = true},
        {.paid = all - 9, .entry = 20, .exit = 10},  // left, and came back in the same month
        {.paid = all - 12, .missing = 3, .entry = 20, .exit = 10},
        {.paid = 30, .entry = 20, .exit = 10, .isTooMany = true},
    };
    QStringList named;
    for (const auto& each : cases) {
        // The number follows from the position in the array, starting at 2001. The reported ones
        // are 2002, 2008, 2010 and 2013, so a new case put in the middle renumbers those after it.
        const QString number = QString::number(2001 + (&each - cases));
        Hire(number, {}, each.paid);
        // An exit before the entry means two employments in one month. The card then gets the new
        // entry and no exit, and the old exit goes into the list of earlier employments. With exit
        // 10 and entry 20 in March, 10 + 12 = 22 days are employed.
        const bool isBack = each.exit > 0 && each.exit < each.entry;
        SetEmployment(number, each.entry > 0 ? Day(each.entry) : u"2015-09-01"_s,
                      each.exit > 0 && !isBack ? Day(each.exit) : QString(), u"04"_s);
        if (isBack) AddEarlierEmployment(Day(each.exit), number);
        // Leave is always taken from the first of the month. The end date is the first day after
        // it, so six days run from day 1 to day 7.
        if (each.missing > 0) AddUnpaidLeave(number, Day(1), Day(1 + each.missing), each.missing, u"01"_s);
        if (each.isTooMany) named += number;
    }
    Declare(u"a.xml"_s);
    // Comparing the end of the message from the colon on also shows that nobody else is listed.
    // Employee 1001, paid 30 days in a February of 28, must not appear, since a whole month counts
    // as 30.
    EXPECT_TRUE(User.Shown.last().endsWith(u"süreden fazla (puantajını denetleyiniz): "_s + named.join(u", ")))
        << User.Shown.last().toStdString();
}

TEST_F(Premium, ForeignerIsDeclaredByForeignIdentityNumber) {
    Change(u"UPDATE TBLSICIL SET MERNISNO = NULL, YABANCIKIMLIKNO = '99000000110'"_s);
    EXPECT_THAT(DeclareAndReadRows({u"TCKNO"}), ElementsAre(u"01/05510|99000000110"));
}

// The file already there is XML, but the form is set to the other format. After the box is
// answered the run aborts with the cursor in the name field. Parsing the file again shows that its
// content is still the first declaration.
TEST_F(Premium, FileOfTheOtherFormatIsNotOverwritten) {
    Declare(u"a.xml"_s);
    auto& form = Open<Form>(222);
    form.Ebildirge->SetText(Path(u"a.xml"_s));
    form.rgEBildirgeFormat->SetItemIndex(1);
    User.Box(mrOk);
    EXPECT_THROW(Start(form), EAbort);
    EXPECT_EQ(form.ActiveControl(), form.Ebildirge);
    EXPECT_EQ(XmlDocument::Load(Path(u"a.xml"_s)).Root().Name(), u"AYLIKBILDIRGELER");
}

// Program 248 doesn't fill in the month by itself, so name, year and month are missing at first.
// Each abort puts the cursor in the field to be filled. The list of messages at the end has one
// entry, which shows that the two aborts came without a box.
TEST_F(Premium, NoFileIsWrittenWithoutNameMonthOrEmployees) {
    auto& form = Open<Form>(248);
    EXPECT_THROW(Start(form), EAbort);
    EXPECT_EQ(form.ActiveControl(), form.Ebildirge);
    form.Ebildirge->SetText(Path(u"a.xml"_s));
    form.fyil->SetText(u"2023"_s);
    EXPECT_THROW(Start(form), EAbort);
    EXPECT_EQ(form.ActiveControl(), form.fay);

    // With this account no longer subject to premium, nobody is left to declare. The run ends with
    // a message rather than an exception, and no empty file is left behind.
    Change(u"UPDATE TBLHESAP SET SSK = 'H'"_s);
    Declare(u"a.xml"_s);
    EXPECT_FALSE(QFile::exists(Path(u"a.xml"_s)));
    EXPECT_THAT(
        User.Shown,
        ElementsAre(u"Dosya oluşturulmadı: seçiminizde bildirilecek sigortalı yok. Seçiminizi kontrol ediniz."));
}

// Employees of all kinds in March 2023, each with 1,000 lira a day. Their first names are their employee numbers.
class EveryKindOfEmployee : public Premium {
protected:
    // Hires employees 02 to 23 beside 1001, who is already there, so 23 are declared. The days
    // given to Hire are the ordinary ones; Pay adds the days and wage of another item. Leave is
    // recorded separately and must fit the days paid, or the expected missing days change.
    EveryKindOfEmployee() {
        // An unfinished SQL assignment: each use appends the start date in quotes. The remission
        // lasts 12 months, so a start on 2022-03-11 ends on 10 March 2023 and splits the month
        // into 10 and 20 days.
        const QString under6111 =
            u"SSKKANUN = '6111', K6111_GM10_TERKIN = 'E', K6111_GM10_TERKIN_SURE = 12, K6111_GM10_TERKIN_TARIH = "_s;
        Hire(u"02"_s, u"SSK_DURUM = 'E', SSKBELGE = '02', SSKKANUN = '00000', K5763_M24_TERKIN = 'H'"_s);
        Hire(u"03"_s, {}, 26);
        AddUnpaidLeave(u"03"_s, u"2023-03-06"_s, u"2023-03-11"_s, 5, u"01"_s);
        Hire(u"04"_s, {}, 25);
        SetEmployment(u"04"_s, u"2023-03-07"_s);
        Hire(u"05"_s, {}, 10);
        SetEmployment(u"05"_s, u"2015-09-01"_s, u"2023-03-10"_s, u"03"_s);
        Change(u"DELETE FROM TBLGIRCIK WHERE SICILNO = '05'"_s);  // imported employees have no row in it
        Hire(u"06"_s, {}, 22);
        SetEmployment(u"06"_s, u"2023-03-20"_s);
        AddEarlierEmployment(u"2023-03-10"_s, u"06"_s);
        Hire(u"07"_s, {}, 18);
        Pay(u"07"_s, Underground, 12, 12000);
        Hire(u"08"_s, u"SSKKANUN = '05746', YEDEK2_TERKIN = 50, ARGE_MUAF_ORAN = 95, KES_KUM_AY = 1"_s, 10);
        Pay(u"08"_s, Research, 20, 20000);
        Hire(u"09"_s, under6111 + u"'2022-12-01'"_s, 25);
        Pay(u"09"_s, PaidLeave, 5, 5000);
        Hire(u"10"_s, under6111 + u"'2022-03-11'"_s);
        Hire(u"11"_s, under6111 + u"'2021-01-01'"_s);
        Hire(u"12"_s, u"SSKKANUN = '14447', K5763_M20_TERKIN = 'E', K5763_M24_TERKIN = 'H'"_s);
        // The first year of service ends on 14 March, so the month falls into 14 days under law
        // 14447 and 16 under 84447, counted in a month of 30 days.
        SetEmployment(u"12"_s, u"2022-03-15"_s);
        Hire(u"13"_s, {}, 0);
        AddUnpaidLeave(u"13"_s, u"2023-02-20"_s, u"2023-04-10"_s, 49, u"21"_s);
        Hire(u"14"_s, u"SSKKANUN = '17103', K4447_GM19_TERKIN = 'E'"_s);
        Hire(u"15"_s, {}, 12);
        AddUnpaidLeave(u"15"_s, u"2023-03-13"_s, u"2023-04-01"_s, 19, u"06"_s);
        Hire(u"16"_s, under6111 + u"'2022-12-01', K5763_M24_TERKIN = 'H'"_s, 27);
        Pay(u"16"_s, PaidLeave, 3, 3000);
        Hire(u"17"_s, u"SSKKANUN = '05921', K5921_GM9_TERKIN = 'E'"_s);
        Hire(u"18"_s, {}, 0);
        Pay(u"18"_s, Notional, 30, 30000);
        Hire(u"19"_s, u"SSKBELGE = '32'"_s, 20);
        Pay(u"19"_s, Notional, 10, 10000);
        Hire(u"20"_s, u"SSKBELGE = '32'"_s);
        // All paid days of employee 21 are notional service, and all but seven of employee 22.
        for (const auto& [number, days] : {std::pair{u"21"_s, 0}, {u"22"_s, 7}}) {
            Hire(number, {}, days);
            Pay(number, Notional, 22 - days, (22 - days) * 1000);
            SetEmployment(number, u"2023-03-20"_s);
            AddEarlierEmployment(u"2023-03-10"_s, number);
        }
        Hire(u"23"_s, under6111 + u"'2022-03-11'"_s, 0);
        Pay(u"23"_s, Underground, 30, 30000);
        // Comes last, because it has to reach each employee hired above. The first update gives
        // 18, 21 and 22 document kind 29 for their notional service; 19 is left out and so falls
        // back on the kind on the card, 32.
        Change(
            u"UPDATE TBLSICIL SET TAS_HESNO = '29' WHERE SICILNO IN ('18', '21', '22'); UPDATE TBLSICIL SET ADI = SICILNO"_s);
    }
};

// Missing days are counted per document from the 31 days of March, so an employee on two documents
// has the days of the other one missing on each: the miner 07 has 18 + 13 and 12 + 19. With two
// employments they are counted within each one. Employee 22 has 7 ordinary days in the ten up to
// his exit, so 3 are missing there, and 0 in the twelve after his return, so 12 are missing.
TEST_F(EveryKindOfEmployee, IsDeclaredOnTheRightDocuments) {
    EXPECT_THAT(DeclareAndReadRows({u"AD", u"GUN", u"PEK", u"EKSIKGUNSAYISI", u"EKSIKGUNNEDENI", u"GIRISGUN",
                                    u"CIKISGUN", u"ISTENCIKISNEDENI"}),
                UnorderedElementsAreArray<QString>({
                    u"01/05510|1001|30|30000.00|||||"_s,
                    u"02/00000|02|30|30000.00|||||"_s,        // a pensioner
                    u"01/05510|03|26|26000.00|5|1|||"_s,      // on sick leave
                    u"01/05510|04|25|25000.00|||0703||"_s,    // hired in this month
                    u"01/05510|05|10|10000.00||||1003|3"_s,   // left in this month
                    u"01/05510|06|10|10000.00||||1003|22"_s,  // left in this month
                    u"01/05510|06|12|12000.00|||2003||"_s,    // and came back
                    u"01/05510|07|18|18000.00|13|25|||"_s,    // a miner's days above ground
                    u"05/05510|07|12|12000.00|19|25|||"_s,    // and his days underground
                    u"01/05510|08|10|10000.00|21|25|||"_s,    // a researcher's days without research
                    u"01/05746|08|20|20000.00|11|25|||"_s,    //
                    u"01/06111|09|25|25000.00|6|12|||"_s,     // days under a remission
                    u"01/05510|09|5|5000.00|26|25|||"_s,      // his paid leave, which it doesn't cover
                    u"01/06111|10|10|10000.00|21|25|||"_s,    // a remission that ends on the tenth
                    u"01/05510|10|20|20000.00|11|25|||"_s,    //
                    u"01/05510|11|30|30000.00|||||"_s,        // a remission that has ended before
                    u"01/14447|12|14|14000.00|17|25|||"_s,    // days in the first year of service
                    u"01/84447|12|16|16000.00|15|25|||"_s,    // days in the second year of service
                    u"01/05510|13|0|0.00|31|21|||"_s,         // absent for the whole month
                    u"01/17103|14|30|30000.00|||||"_s,        //
                    u"01/05510|15|12|12000.00|19|6|||"_s,     // part-time
                    u"01/06111|16|27|27000.00|4|12|||"_s,     // a remission without the five points
                    u"01/00000|16|3|3000.00|28|25|||"_s,      //
                    u"01/05510|17|30|30000.00|||||"_s,        // still marked for a remission of 2009
                    u"29/05510|18|30|30000.00|||||"_s,        // notional service only
                    u"32/05510|19|10|10000.00|21|25|||"_s,    // notional service, by the card's kind
                    u"01/05510|19|20|20000.00|11|25|||"_s,    // his ordinary days are kind 01
                    u"32/05510|20|30|30000.00|||||"_s,        // kind 32, but no item for notional service
                    u"29/05510|21|10|10000.00||||1003|22"_s,  // notional service in two employments
                    u"29/05510|21|12|12000.00|||2003||"_s,    //
                    u"01/05510|22|7|7000.00|3|25||1003|22"_s, u"01/05510|22|0|0.00|12|25|2003||"_s,
                    u"29/05510|22|3|3000.00|7|25||1003|22"_s, u"29/05510|22|12|12000.00|||2003||"_s,
                    u"05/06111|23|10|10000.00|21|25|||"_s,  // only underground, and the remission ends on the tenth
                    u"05/05510|23|20|20000.00|11|25|||"_s,  //
                }));
}

// Splitting an employee among documents must neither lose nor add money. The rows are summed per
// employee and compared with a fresh calculation of the whole month.
TEST_F(EveryKindOfEmployee, HasRowsThatAddUpToTheCalculatedMonth) {
    Declare(u"a.txt"_s);
    const TBordroGlobalQueries queries(CompanyMonth::Current());
    int employees = 0;
    // The global function is used instead of the fixture's Rows, because it gives access to the
    // fields as numbers and not as joined text.
    for (const TXQuery& sums :
         ::Rows(u"SELECT SICILNO, SUM(GUN), SUM(HAKEDILENUCRET + PRIMIKRAMIYE), SUM(GVMATRAHI), SUM(GVKESINTI), "
                "SUM(HESAPLANANGV), SUM(DVKESINTI), SUM(ASGARIUCRETISTISNADVTUT) FROM MUHTASAR GROUP BY SICILNO"_s)) {
        puantaj_record Pj;
        CalculateBrut2Net(Pj, queries.Parameters(), {.SicilNo = Text(sums, u"SICILNO")});
        // The order must follow the sums in the query, since field i + 1 is compared with entry i;
        // field 0 is the employee. The calculated tax is the withheld tax plus the minimum wage
        // exemption. The tolerance allows half a kurus of rounding and a little binary error.
        const double expected[] = {double(Pj.ssk_norm_gun + Pj.ssk_izin_gun),
                                   Pj.ssk_isvr_mat_hes,
                                   Pj.gv_mat_hes,
                                   Pj.gv_tut,
                                   Pj.gv_tut + Pj.ASGUCRGV_IND,
                                   Pj.dv_tut,
                                   Pj.ASGUCRDV_IND};
        for (int i = 0; i < std::ssize(expected); ++i)
            EXPECT_NEAR(sums.Field(i + 1)->AsFloat(), expected[i], 0.0051)
                << sums.Field(0)->AsString().toStdString() << ' ' << i;
        ++employees;
    }
    // Makes sure that the loop above really compared something: 1001 and the 22 employees hired by
    // the fixture.
    EXPECT_EQ(employees, 23);
    // Employee 08, a researcher, has a tax base of 25,500. Two thirds of it are research.
    EXPECT_THAT(
        Rows(
            u"SELECT SSKKANUN, CAST(GVMATRAHI AS INT), CASE WHEN DVKESINTI > 0 THEN 1 ELSE 0 END FROM TBLMUHTASAR WHERE SICILNO = '08' ORDER BY 1"_s),
        ElementsAre(u"05510|8500|1", u"05746|17000|0"));
}

// The XML rows serve as the reference. Text and workbook must match them in order as well; the
// printed rows only as a set, because the documents are printed in an order chosen here.
TEST_F(EveryKindOfEmployee, AllFormatsAndThePrintedDocumentsAgree) {
    const QStringList xml = DeclareAndReadRows({u"AD", u"GUN", u"PEK", u"EKSIKGUNSAYISI"});
    Declare(u"a.txt"_s);
    Declare(u"a.xlsx"_s);
    Workbook book;
    ReadWorkbook(Path(u"a.xlsx"_s), book);
    QStringList text, sheet, printed;
    for (const QString& line : TextLines(u"a.txt"_s)) {
        // Not const, because the decimal comma in field 14 is replaced in place before the
        // conversion to a number.
        QStringList f = line.split(u'|');
        text += Row(f[1] + u'/' + f[2], f[10], f[12], f[14].replace(u',', u'.').toDouble(), f[21]);
        // The number of rows collected so far is also the row to read next, since the sheet is
        // written without a header. The columns are the same as the fields of the text file.
        const auto cell = [&](int column) { return book.Sheet(0).Value({int(sheet.size()), column}).AsText(); };
        sheet += Row(cell(1) + u'/' + cell(2), cell(10), cell(12), cell(14).toDouble(), cell(21));
    }
    EXPECT_EQ(text, xml);
    EXPECT_EQ(sheet, xml);

    // `kind` and `work` are positions in the form's lists, not codes. Work 0 is underground, 1
    // notional service, 2 research and 3 anything else. Kind positions 0, 1, 27 and 30 stand for
    // documents 01, 02, 29 and 32.
    struct Document {
        QString law;
        int kind = 0, work = 3;
    };
    // Together these must cover the documents in the XML, or rows stay unmatched. Kind 32 is
    // printed twice, for employee 19 with notional service and for employee 20 without it. The
    // first law is typed without its zero, which the form has to accept.
    for (const Document& document : std::vector<Document>{{u"5510"_s},
                                                          {u"00000"_s},
                                                          {u"00000"_s, 1},
                                                          {u"05510"_s, 0, 0},
                                                          {u"06111"_s, 0, 0},
                                                          {u"05746"_s, 0, 2},
                                                          {u"06111"_s},
                                                          {u"14447"_s},
                                                          {u"84447"_s},
                                                          {u"17103"_s},
                                                          {u"05510"_s, 27, 1},
                                                          {u"05510"_s, 30, 1},
                                                          {u"05510"_s, 30}}) {
        Print(document.law, [&](Form& form) {
            form.BelgeTur->SetItemIndex(document.kind);
            form.CBMaden->SetItemIndex(document.work);
        });
        printed += PrintedRows(document.law);
        if (document.law == u"5510") Printed.Keep("aylikbil_turler");
    }
    EXPECT_THAT(printed, UnorderedElementsAreArray(xml));
}

// Each kind of remission has four employees: with and without the five points, and with and without five days of paid
// leave. Each employee has 30 days of 1,000 lira.
class Remissions : public Premium, public testing::WithParamInterface<std::tuple<bool, bool>> {
protected:
    // The two parameters: whether TBLKODPRM holds the date that turns on counting actual leave,
    // and whether the month is paid in two parts. They are initialised before the constructor's
    // body runs, which depends on both.
    const bool countsActualLeave = std::get<0>(GetParam()), isPaidInParts = std::get<1>(GetParam());

    // `name` is the beginning of the employee numbers, and `month` is a piece of SQL with the
    // settings of the monthly card, to which the five points are added. The entry date only
    // matters to the laws that go by years of service; the others keep the old default.
    struct Kind {
        const char* name;
        QString month;
        QString entry = u"2005-09-01"_s;
        std::optional<Item> special;  // the kind of work on ten of his days
    };

    Remissions() {
        if (countsActualLeave) Change(u"UPDATE TBLKODPRM SET YEDEK11 = '2020-01-01'"_s);
        const QString under5763 = u"K5763_M20_TERKIN = 'E', SSKKANUN = "_s;
        const QString under6111 =
            u"SSKKANUN = '06111', K6111_GM10_TERKIN = 'E', K6111_GM10_TERKIN_SURE = 12, K6111_GM10_TERKIN_TARIH = "_s;
        const QString research = u"SSKKANUN = '05746', YEDEK2_TERKIN = 50, ARGE_MUAF_ORAN = 95, KES_KUM_AY = 1"_s;
        // The dates place the change of law differently within the month. An entry on 2022-03-15
        // splits it at 14 days, one on 2022-03-05 leaves only 4 days before the anniversary, fewer
        // than the ten underground days to be placed. Remissions starting on 2023-03-16 and
        // 2023-03-26 cover only the end of the month. The 25 kinds with four employees each make
        // 100.
        for (const Kind& kind : std::vector<Kind>{
                 {"YEAR1", under5763 + u"'14447'"_s, u"2022-09-01"_s},
                 {"TO2", under5763 + u"'14447'"_s, u"2022-03-15"_s},
                 {"TO6", under5763 + u"'24447'"_s, u"2018-03-15"_s},
                 {"YEAR7", under5763 + u"'24447'"_s, u"2016-09-01"_s},
                 {"RUNS", under6111 + u"'2022-12-01'"_s},
                 {"ENDS", under6111 + u"'2022-03-11'"_s},
                 {"ENDED", under6111 + u"'2021-01-01'"_s},
                 {"OF2009", u"SSKKANUN = '05921', K5921_GM9_TERKIN = 'E'"_s},
                 {"UNMARKED", u"SSKKANUN = '06111'"_s},
                 {"UNCODED", u"SSKKANUN = '05510', K5921_GM9_TERKIN = 'E'"_s},
                 {"IDLE", research},
                 {.name = "RESEARCH", .month = research, .special = Research},
                 {.name = "DISABLED", .month = research + u", YEDEK1_TERKIN = 100"_s, .special = Research},
                 {.name = "MINER", .month = u"SSKKANUN = '05510'"_s, .special = Underground},
                 {.name = "MINERUNS", .month = under6111 + u"'2022-12-01'"_s, .special = Underground},
                 {"MINEYEAR1", under5763 + u"'14447'"_s, u"2022-09-01"_s, Underground},
                 {"MINETO2", under5763 + u"'14447'"_s, u"2022-03-15"_s, Underground},
                 {"MINETO6", under5763 + u"'24447'"_s, u"2018-03-15"_s, Underground},
                 {"MINESOON", under5763 + u"'14447'"_s, u"2022-03-05"_s, Underground},
                 {.name = "MINEDED", .month = under6111 + u"'2021-01-01'"_s, .special = Underground},
                 {.name = "MINEENDS", .month = under6111 + u"'2022-03-11'"_s, .special = Underground},
                 {.name = "MINEFEW", .month = under6111 + u"'2022-03-05'"_s, .special = Underground},
                 {.name = "MINEBEGINS", .month = under6111 + u"'2023-03-16'"_s, .special = Underground},
                 {.name = "MINE2009", .month = u"SSKKANUN = '05921', K5921_GM9_TERKIN = 'E'"_s, .special = Underground},
                 {.name = "MINELATE", .month = under6111 + u"'2023-03-26'"_s, .special = Underground},
             })
            for (const char fivePoints : {'E', 'H'})
                for (const int leave : {0, 5}) HireEmployeeOfKind(kind, fivePoints, leave);
        Change(u"UPDATE TBLSICIL SET ADI = SICILNO"_s);
        // The months paid in one go are complete here; what follows only rearranges the pay.
        if (!isPaidInParts) return;
        // The month is paid in two parts; leave and special work are in the first one.
        Change(u"UPDATE TBLPUANTAJ SET DEGER = DEGER - 12, TUTAR = TUTAR - 12000 WHERE SIRA_NO = 1"_s);
        BatchRun run({});
        ClosePartOfMonth(run, RestOfMonth::Nothing);
        Change(
            u"DELETE FROM TBLPUANTAJ WHERE AYICI = 0 AND SIRA_NO > 1; "
            "UPDATE TBLPUANTAJ SET DEGER = 12, TUTAR = 12000 WHERE AYICI = 0"_s);
    }

    // The number tells the case: "TO6E5" is kind TO6 with the five points and five days of leave.
    // Ordinary days are what remains of 30, for example 30 - 10 - 5 = 15 for a miner with leave,
    // so the days and lira add up to the same total for each employee.
    void HireEmployeeOfKind(const Kind& kind, char fivePoints, int leave) {
        const QString number = QString::asprintf("%s%c%d", kind.name, fivePoints, leave);
        Hire(number, kind.month + Sql(u", K5763_M24_TERKIN = %1", fivePoints), (kind.special ? 20 : 30) - leave);
        if (kind.special) Pay(number, *kind.special, 10, 10000);
        if (leave > 0) Pay(number, PaidLeave, leave, leave * 1000);
        SetEmployment(number, kind.entry);
    }
};
INSTANTIATE_TEST_SUITE_P(ActualLeaveAndParts, Remissions, testing::Combine(testing::Bool(), testing::Bool()));

TEST_P(Remissions, EachDayIsDeclaredOnceAndPrintedRowsAgree) {
    Declare(u"a.txt"_s);
    // The query looks for offenders, so an empty result is the good one. It finds employees whose
    // days or wages don't add up to 30 and 30,000, or whose wage was partly turned into a bonus.
    EXPECT_THAT(Rows(u"SELECT SICILNO, SUM(GUN), SUM(HAKEDILENUCRET), SUM(PRIMIKRAMIYE) FROM MUHTASAR GROUP BY SICILNO "
                     "HAVING SUM(GUN) <> 30 OR SUM(HAKEDILENUCRET) <> 30000 OR SUM(PRIMIKRAMIYE) <> 0"_s),
                IsEmpty());
    // Nobody may have two rows on the same document, which is what a month paid in two parts would
    // give if the parts weren't joined.
    EXPECT_THAT(Rows(u"SELECT SICILNO FROM MUHTASAR GROUP BY SICILNO, BELGETURU, SSKKANUN HAVING COUNT(*) > 1"_s),
                IsEmpty());
    // TO6E5 completes five years on 14 March: 14 days fall under 24447 and the other 16 under
    // 05510, because the five points remain. YEAR7H5 is past that time and has no five points, so
    // the whole month is 00000.
    EXPECT_THAT(Rows(u"SELECT SSKKANUN, GUN FROM MUHTASAR WHERE SICILNO IN ('TO6E5', 'YEAR7H5') ORDER BY 1"_s),
                ElementsAre(u"00000|30", u"05510|16", u"24447|14"));

    // Starts with the declared rows and strikes out one for each printed row. Whatever is left was
    // never printed, and `undeclared` collects printed rows that have no partner. Since one row is
    // removed at a time, a row printed twice is noticed too.
    QStringList unprinted = DeclareAndReadRows({u"AD", u"GUN", u"PEK", u"EKSIKGUNSAYISI"}), undeclared;
    constexpr int underground = 0, research = 2, other = 3;
    for (const auto& [law, work] : std::vector<std::pair<QString, int>>{{u"00000"_s, other},
                                                                        {u"05510"_s, other},
                                                                        {u"06111"_s, other},
                                                                        {u"14447"_s, other},
                                                                        {u"84447"_s, other},
                                                                        {u"24447"_s, other},
                                                                        {u"14857"_s, other},
                                                                        {u"05746"_s, research},
                                                                        {u"00000"_s, underground},
                                                                        {u"05510"_s, underground},
                                                                        {u"14447"_s, underground},
                                                                        {u"24447"_s, underground},
                                                                        {u"06111"_s, underground}}) {
        Print(law, [&](Form& form) { form.CBMaden->SetItemIndex(work); });
        for (const QString& row : PrintedRows(law))
            if (!unprinted.removeOne(row)) undeclared += row;
    }
    EXPECT_THAT(unprinted, IsEmpty());
    EXPECT_THAT(undeclared, IsEmpty());
    // No document exists for the law of 2009, although some cards still name it; their days were
    // declared under other laws. The form then shows a message, for which Print has queued no
    // answer.
    User.Box(mrOk);
    Print(u"05921"_s);
    EXPECT_THAT(User.Shown.last().toStdString(), HasSubstr("Basılacak sigortalı bulunamadı"));
}

// Because of binary rounding, the sum of both research items isn't exactly the month's wage. This must not turn the
// bonus into wage.
TEST_F(Premium, BaseBesideResearchIsBonusWhenNoOrdinaryDayWasPaid) {
    // Makes the Underground item count as research as well, so that each employee has two research
    // items whose wages have to be added.
    Change(u"UPDATE TBLHESAPDET SET MADEN = 'A' WHERE SIRA_NO = 4"_s);
    for (const auto& [number, otherDays] : {std::pair{u"1002"_s, 0}, {u"1003"_s, 5}}) {
        Hire(number, u"SSKKANUN = '05746', YEDEK2_TERKIN = 50, ARGE_MUAF_ORAN = 95, KES_KUM_AY = 1"_s, otherDays);
        Pay(number, Research, 20 - otherDays, 20548.62);
        Pay(number, Underground, 10, 10365.44);
        Pay(number, Bonus, 0, 1512.35);
    }
    Declare(u"a.txt"_s);
    // The fields are days, 0, wage and bonus. Employee 1002 has no ordinary day, so his other
    // document shows a wage of 0,00 and the full bonus of 1512,35. Employee 1003 has five ordinary
    // days with 5000,00, and the bonus stays apart from them.
    EXPECT_THAT(TextLines(u"a.txt"_s).join(u' ').toStdString(),
                testing::AllOf(HasSubstr("|0|0|0,00|1512,35|"), HasSubstr("|5|0|5000,00|1512,35|")));
}

// The month of 20,000, of which 2,000 are bonus, is split 14 to 16 at the anniversary: 20,000 x 14
// / 30 = 9,333.33 and 2,000 x 14 / 30 = 933.33. The parts still add up to the whole. Row numbers
// start again at 1 on each document.
TEST_F(Premium, ServiceAnniversaryAlsoSplitsTheBonus) {
    Change(
        u"UPDATE TBLSICILAY SET SSKKANUN = '14447', K5763_M20_TERKIN = 'E', K5763_M24_TERKIN = 'H'; "
        "UPDATE TBLPUANTAJ SET TUTAR = 18000"_s);
    Pay(u"1001"_s, Bonus, 0, 2000);
    SetEmployment(u"1001"_s, u"2022-03-15"_s);
    EXPECT_THAT(DeclareAndReadRows({u"SIRA", u"PEK", u"PRIM_IKRAMIYE", u"GUN"}),
                ElementsAre(u"01/14447|1|9333.33|933.33|14", u"01/84447|1|10666.67|1066.67|16"));
}

// From 12 to 31 March are 20 days, of which 15 were paid, so 5 are declared missing although only
// 3 days of leave are recorded. As the leave doesn't explain them all, the reason is 12 and not
// the 1 of sick leave.
TEST_F(Premium, PaidAndMissingDaysAddUpToTheEmployment) {
    Change(u"UPDATE TBLPUANTAJ SET DEGER = 15, TUTAR = 15000"_s);
    SetEmployment(u"1001"_s, u"2023-03-12"_s);
    AddUnpaidLeave(u"1001"_s, u"2023-03-20"_s, u"2023-03-23"_s, 3, u"01"_s);
    EXPECT_THAT(DeclareAndReadRows({u"GUN", u"EKSIKGUNSAYISI", u"EKSIKGUNNEDENI"}), ElementsAre(u"01/05510|15|5|12"));
}

// Four employees with an exit on the 10th and a return on the 20th, so 10 + 12 = 22 days. Leave
// from the 6th to the 8th must lower only the first employment: employee 02 has 7 remitted days
// there, 3 of leave on the other document, and the full 12 after his return.
TEST_F(Premium, LeaveIsDeclaredInTheEmploymentInWhichItWasTaken) {
    Hire(u"02"_s,
         u"SSKKANUN = '06111', K6111_GM10_TERKIN = 'E', K6111_GM10_TERKIN_SURE = 12, K6111_GM10_TERKIN_TARIH "
         "= '2022-12-01'"_s,
         19);
    Hire(u"03"_s, {}, 16);
    Hire(u"04"_s, u"SSKKANUN = '14447', K5763_M20_TERKIN = 'E'"_s, 22);
    Change(
        u"UPDATE TBLPUANTAJ SET DEGER = 19, TUTAR = 19000 WHERE SICILNO = '1001'; UPDATE TBLSICIL SET ADI = SICILNO"_s);
    for (const QString& number : {u"1001"_s, u"02"_s, u"03"_s, u"04"_s}) {
        SetEmployment(number, u"2023-03-20"_s);
        AddEarlierEmployment(u"2023-03-10"_s, number);
        if (number == u"03" || number == u"04") continue;
        Pay(number, PaidLeave, 3, 3000);
        AddUnpaidLeave(number, u"2023-03-06"_s, u"2023-03-09"_s, 3, {});
    }
    // Changes the reason of the leaves recorded so far, those of 1001 and 02. The sick leave of 03
    // is added afterwards on purpose of order: put before this line, it would lose its own reason
    // 01.
    Change(u"UPDATE TBLSICIZIN SET NEDENKODU = 'I'"_s);
    AddUnpaidLeave(u"03"_s, u"2023-03-05"_s, u"2023-03-28"_s, 23, u"01"_s);
    EXPECT_THAT(
        DeclareAndReadRows(
            {u"AD", u"GUN", u"PEK", u"EKSIKGUNSAYISI", u"EKSIKGUNNEDENI", u"CIKISGUN", u"ISTENCIKISNEDENI"}),
        UnorderedElementsAreArray<QString>({
            u"01/05510|1001|10|10000.00|||1003|22"_s,
            u"01/05510|1001|12|12000.00||||"_s,
            u"01/06111|02|7|7000.00|3|25|1003|22"_s,  // paid leave isn't remitted, so it is on the other document
            u"01/06111|02|12|12000.00||||"_s,
            u"01/05510|02|3|3000.00|9|25||"_s,
            u"01/05510|03|4|4000.00|6|1|1003|22"_s,  // days after the exit aren't missing days
            u"01/05510|03|12|12000.00||||"_s,
            u"01/14447|04|10|10000.00|||1003|22"_s,
            u"01/14447|04|12|12000.00||||"_s,
        }));
}

// Both cards show an entry in April, after the declared month. Employee 1001 has an earlier
// employment that ended on 20 March and is declared with it; 02 has none and must be left out. The
// single row in the result shows both.
TEST_F(Premium, ReopenedMonthDeclaresEmployeeRehiredSince) {
    Hire(u"02"_s);
    for (const QString& number : {u"1001"_s, u"02"_s}) SetEmployment(number, u"2023-04-03"_s);
    Change(
        u"UPDATE TBLPUANTAJ SET DEGER = 20, TUTAR = 20000; INSERT INTO TBLGIRCIK (ISYERI, SICILNO, GIRISTAR, CIKISTAR, "
        "AYRILIS_KODU) VALUES ('01', '1001', '2015-09-01', '2023-03-20', '22')"_s);
    EXPECT_THAT(DeclareAndReadRows({u"SIRA", u"GUN", u"CIKISGUN", u"GIRISGUN"}), ElementsAre(u"01/05510|1|20|2003|"));
}

TEST_F(Premium, SickLeaveBeforeExitStaysMarkedAfterReentry) {
    Change(
        u"INSERT INTO ZELVAR..PRGOZELPRM (PAKETNO, SIRKET_KODU, ISLETME_KODU, SUBE_KODU, GRUPKOD, ANAHTAR, DEGER) "
        u"VALUES "
        "(0, 0, 0, 0, 'MIRVALEN', 'ISTIRAHATTE_CALISMADI_OTOMATIK', 'HEPSİ')"_s);
    SetEmployment(u"1001"_s, u"2015-09-01"_s, u"2023-03-20"_s, u"22"_s);
    AddUnpaidLeave(u"1001"_s, u"2023-03-06"_s, u"2023-03-09"_s, 3, u"01"_s);
    EXPECT_THAT(DeclareAndReadRows({u"RAPCALISTI"}), ElementsAre(u"01/05510|2"_s));
    // Only the card is changed, as a return in April would do. The exit of 20 March can no longer
    // be read from it, yet the declaration of March must mark the sick leave as before.
    Change(u"UPDATE TBLSICIL SET GIRISTAR = '2023-04-03', CIKISTAR = NULL"_s);
    EXPECT_THAT(DeclareAndReadRows({u"RAPCALISTI"}), ElementsAre(u"01/05510|2"_s));
}

// Ten days are in the closed part and twenty in the open one. The row must show 30 days and
// 30,000, and the tax must be that of the whole month, with the exemption applied once.
TEST_F(Premium, MonthPaidInPartsIsDeclaredInOneRow) {
    Change(u"UPDATE TBLPUANTAJ SET DEGER = 10, TUTAR = 10000"_s);
    BatchRun run({});
    ClosePartOfMonth(run, RestOfMonth::Nothing);
    Change(u"UPDATE TBLPUANTAJ SET DEGER = 20, TUTAR = 20000 WHERE AYICI = 0"_s);
    Declare(u"a.txt"_s);
    // Position 12 holds the days, 14 the wage, 15 the bonus, 29 the tax base, and 31 to 33 the
    // calculated, exempt and withheld tax.
    const QStringList fields = TextLines(u"a.txt"_s).join(u'|').split(u'|');
    // The tax is 15 per cent of 25,500, less 15 per cent of the minimum wage's tax base of 8,506.80.
    EXPECT_THAT(fields.mid(12, 4) + fields.mid(29, 1) + fields.mid(31, 3),
                ElementsAre(u"30", u"0", u"30000,00", u"", u"25500,00", u"3825,00", u"1276,02", u"2548,98"));

    EXPECT_THAT(User.Shown.last().toStdString(), Not(HasSubstr("puantajını denetleyiniz")));
    SetEmployment(u"1001"_s, u"2015-09-01"_s, u"2023-03-29"_s, u"04"_s);  // 29 days employed, but 30 paid
    Declare(u"a.txt"_s);
    EXPECT_TRUE(User.Shown.last().endsWith(u"süreden fazla (puantajını denetleyiniz): 1001"));
}

// The notional days lie in the closed part, the open part has ordinary days only. They must still
// go to document 29, with 10 days, while the ordinary days of both parts are added: 5 + 15 = 20.
TEST_F(Premium, NotionalServiceOfAnEarlierPartKeepsItsDocument) {
    Hire(u"02"_s, {}, 5);
    Pay(u"02"_s, Notional, 10, 10000);
    Change(u"UPDATE TBLSICIL SET ADI = SICILNO; UPDATE TBLSICIL SET TAS_HESNO = '29'"_s);
    BatchRun run({});
    ClosePartOfMonth(run, RestOfMonth::Nothing);
    Change(u"UPDATE TBLPUANTAJ SET DEGER = 15, TUTAR = 15000 WHERE SICILNO = '02' AND AYICI = 0 AND SIRA_NO = 1"_s);
    EXPECT_THAT(DeclareAndReadRows({u"AD", u"GUN", u"PEK"}).filter(u"|02|"_s),
                testing::UnorderedElementsAre(u"01/05510|02|20|20000.00", u"29/05510|02|10|10000.00"));
}

// The chosen range runs from December 2022 to February 2023, across the turn of the year, so year
// and month have to be compared together. The row of November lies outside it; its sevens would
// show up as 3,007 instead of 3,000.
TEST_F(Premium, TaxesOfChosenDifferenceMonthsAreAdded) {
    const QString columns = u" (ISYERI, SICILNO, YIL, AY, AYICI, TGV_MAT_HES, TGV_TUT, TDV_TUT) VALUES "_s;
    Declare(u"a.txt"_s);
    const QString figures = u"SELECT GVMATRAHI, GVKESINTI, HESAPLANANGV, DVKESINTI FROM MUHTASAR"_s;
    TXQuery alone(nullptr), with(nullptr);
    // Read before the second run, which replaces the rows. The comparison at the end needs these
    // first figures.
    alone.RecSQL(figures);
    Change(u"INSERT INTO TBLFPUAN"_s + columns +
           u"('01','1001',2022,11,0,7,7,7), ('01','1001',2022,12,0,1000,150,8), ('01','1001',2023,1,0,2000,300,16)"_s);
    Declare(u"a.txt"_s, [](Form& form) {
        form.cbFarkGVDahil->SetChecked(true);
        form.farkBasAy->SetText(u"12"_s);
        form.farkBasYil->SetText(u"2022"_s);
        form.farkBitAy->SetText(u"2"_s);
        form.farkBitYil->SetText(u"2023"_s);
    });
    with.RecSQL(figures);
    const double added[] = {3000, 450, 450, 24};
    for (int i = 0; i < 4; ++i) EXPECT_NEAR(with.Field(i)->AsFloat() - alone.Field(i)->AsFloat(), added[i], 0.001) << i;
}

// The differences are entered with 30 days each, but must be declared with 0, since the days were
// declared with the month itself. The exit of 03 on 31 March is still shown, without a reason.
TEST_F(Premium, DifferenceIsDeclaredWithoutDaysEvenAfterAnExit) {
    Hire(u"02"_s, u"SSKKANUN = '06111'"_s);
    Hire(u"03"_s);
    SetEmployment(u"03"_s, u"2015-09-01"_s, u"2023-03-31"_s, u"03"_s);
    CloseMonth();
    Change(
        u"INSERT INTO TBLFPUANTAJ (ISYERI, SICILNO, YIL, AY, AYICI, TIP, SIRA_NO, DEGER, TUTAR) VALUES "
        "('01', '1001', 2023, 3, 0, 1, 1, 30, 3000), ('01', '03', 2023, 3, 0, 1, 1, 30, 2000), "
        "('01', '02', 2023, 3, 0, 1, 1, 30, 700)"_s);
    // In April, after the difference month, 1001 has retired and the law no longer applies to 02.
    Change(
        u"UPDATE TBLSICILAY SET SSKBELGE = '02', SSK_DURUM = 'E', SSKKANUN = '00000' WHERE SICILNO = '1001' AND AY = "
        u"4; "
        "UPDATE TBLSICILAY SET SSKKANUN = '05510' WHERE SICILNO = '02' AND AY = 4"_s);
    // Shared by declaring and printing. Programs 248 and 227 work on a difference month that the
    // clerk enters, not on the current one.
    const auto march = [](Form& form) {
        form.fyil->SetText(u"2023"_s);
        form.fay->SetText(u"3"_s);
    };
    EXPECT_THAT(DeclareAndReadRows({u"PEK", u"GUN", u"CIKISGUN", u"ISTENCIKISNEDENI", u"EKSIKGUNNEDENI"}, march, 248),
                ElementsAre(u"01/05510|2000.00|0|3103||", u"01/05510|3000.00|0|||", u"01/06111|700.00|0|||"));
    EXPECT_EQ(XmlDocument::Load(Path(u"a.xml"_s)).Root().Child(u"BORDRO").Attribute(u"BELGEMAHIYET"), u"T");
    Print(u"05510"_s, march, 227);
    // The differences of 1001 and 03, 3,000 + 2,000. The 700 of employee 02 belong to law 06111
    // and so to another document, which is why two employees are counted.
    EXPECT_EQ(Printed.Pages[0]["IlkPekTop"].trimmed(), u"5.000,00");
    EXPECT_EQ(Printed.Pages[0]["SigortaliSayi"].trimmed(), u"2");
    EXPECT_FALSE(Printed.Pages[0].Has("GUNSAY[1]") || Printed.Pages[0].Has("PrimOdeSayi"));
}

// YEDEK16 holds the month of the merge as year * 12 + month, here April, while two closings have
// brought the company to May. The stored tax of 382.51 is one kurus more than 15 per cent of
// 2,550, so the row can only match if the stored figures are taken and not calculated again.
TEST_F(Premium, MergedDifferenceIsDeclaredWithItsWithheldTax) {
    CloseMonth();
    CloseMonth();
    Change(
        u"INSERT INTO TBLFPUANTAJ (ISYERI, SICILNO, YIL, AY, AYICI, TIP, SIRA_NO, DEGER, TUTAR) VALUES "
        "('01', '1001', 2023, 3, 0, 1, 1, 0, 3000); INSERT INTO TBLFPUAN (ISYERI, SICILNO, YIL, AY, AYICI, TAYNAKBRUT, "
        "TBRUT, TTOP_KAZANC, TSSK_ISCI_MAT_HES, TSSK_ISVR_MAT_HES, TSSK_ISVR_UCRET, TGV_MAT_HES, TGV_TUT, TDV_TUT, "
        "YEDEK16) VALUES ('01', '1001', 2023, 3, 0, 3000, 3000, 3000, 3000, 3000, 3000, 2550, 382.51, 22.78, "
        "2023 * 12 + 4); INSERT INTO FARKDEVIR (ISYERI, YIL, AY, FARKVERGI) VALUES ('01', 2023, 3, 1)"_s);
    Declare(
        u"a.txt"_s,
        [](Form& form) {
            form.fyil->SetText(u"2023"_s);
            form.fay->SetText(u"3"_s);
        },
        248);
    EXPECT_THAT(Rows(u"SELECT HAKEDILENUCRET, GVMATRAHI, GVKESINTI, DVKESINTI FROM TBLMUHTASAR"_s),
                ElementsAre(u"3000|2550|382.51|22.78"));

    // Now the merge is marked for May, the open month, and the amount of 4,000 no longer agrees
    // with the 3,000 stored beside it. Adding this difference's tax to the May declaration has to
    // fail.
    Change(u"UPDATE TBLFPUAN SET YEDEK16 = 2023 * 12 + 5; UPDATE TBLFPUANTAJ SET TUTAR = 4000"_s);
    auto& form = Open<Form>(222);
    form.Ebildirge->SetText(Path(u"a.xml"_s));
    form.cbFarkGVDahil->SetChecked(true);
    for (TZelEdit* year : {form.farkBasYil, form.farkBitYil}) year->SetText(u"2023"_s);
    for (TZelEdit* month : {form.farkBasAy, form.farkBitAy}) month->SetText(u"3"_s);
    // Written out instead of EXPECT_THROW, because the text of the exception is examined as well.
    // Reaching the line after Start is itself a failure.
    try {
        Start(form);
        ADD_FAILURE() << "declared";
    } catch (const Exception& error) {
        // The message must not begin with the employee who happens to be declared first.
        EXPECT_TRUE(error.Message().startsWith(u"Ücret farkı")) << qPrintable(error.Message());
    }
}

// The wage in March was 9,000, below the minimum base of 10,008. So 1,008 of the difference of 2,100 are declared as
// wage, though most of that is a bonus.
TEST_F(Premium, MergingADifferenceDoesNotChangeItsDeclaration) {
    Change(u"UPDATE TBLSICILAY SET UCRETI = 9000; UPDATE TBLPUANTAJ SET TUTAR = 9000"_s);
    Pay(u"1001"_s, Bonus, 0, 4000);
    CloseMonth();
    Change(
        u"INSERT INTO TBLFPUANTAJ (ISYERI, SICILNO, YIL, AY, AYICI, TIP, SIRA_NO, DEGER, TUTAR) VALUES "
        "('01', '1001', 2023, 3, 0, 1, 1, 0, 100), ('01', '1001', 2023, 3, 0, 1, 2, 0, 2000)"_s);
    // Declares the difference month anew on each call, so the same expectation can be checked
    // before and after the merge. The bonus is 2,100 - 1,008 = 1,092.
    const auto declared = [this] {
        return DeclareAndReadRows(
            {u"PEK", u"PRIM_IKRAMIYE"},
            [](Form& form) {
                form.fyil->SetText(u"2023"_s);
                form.fay->SetText(u"3"_s);
            },
            248);
    };
    EXPECT_THAT(declared(), ElementsAre(u"01/05510|2100.00|1092.00"));
    BatchRun run({});
    MergeDifference(run, {{2023, 3}, u"01"_s});
    EXPECT_THAT(declared(), ElementsAre(u"01/05510|2100.00|1092.00"));
}

// --- Several companies ---

TEST_F(Premium, EachCompanyHasItsOwnFileAndItsOwnPages) {
    AddCompany();
    // With sirkum unchecked each company is handled on its own: the company code is put before the
    // file name, as in "01a.xml", and row numbers start again at 1.
    const auto apart = [](Form& form) {
        form.sirket2->SetText(u"02"_s);
        form.sirkum->SetChecked(false);
    };
    Declare(u"a.xml"_s, apart);
    EXPECT_TRUE(
        User.Shown.last().endsWith(u"Dosya : "_s + Path(u"01a.xml"_s) + u"\r\nDosya : "_s + Path(u"02a.xml"_s)));
    for (const auto& [file, number, base] : {std::tuple{u"01a.xml"_s, u"247110102123456703416"_s, u"30000.00"_s},
                                             {u"02a.xml"_s, u"247110102765432103416"_s, u"40000.00"_s}}) {
        const XmlElement root = XmlDocument::Load(Path(file)).Root();
        EXPECT_EQ(root.Child(u"ISYERI").Attribute(u"ISYERISICIL"), number);
        ASSERT_EQ(root.Descendants(u"SIGORTALI").size(), 1u);
        EXPECT_EQ(root.Descendants(u"SIGORTALI")[0].Attribute(u"SIRA"), u"1");
        EXPECT_EQ(root.Descendants(u"SIGORTALI")[0].Attribute(u"PEK"), base);
    }
    Print(u"05510"_s, apart);
    EXPECT_EQ(Printed.Runs, 2);
    EXPECT_EQ(Printed.Pages[0]["MalulMat"].trimmed(), u"40.000,00");

    // Leaves sirkum as the form sets it, so both companies go into one file. The withholding rows
    // still carry each company's own number, while the XML has room for one workplace only; hence
    // the message that names company 01.
    const auto together = [](Form& form) { form.sirket2->SetText(u"02"_s); };
    Declare(u"a.txt"_s, together);
    EXPECT_THAT(Rows(u"SELECT ISYERI, ISYERISIRANO FROM TBLMUHTASAR ORDER BY 1"_s),
                ElementsAre(u"01|1234567", u"02|7654321"));
    EXPECT_EQ(DeclareAndReadRows({}, together).size(), 2);
    EXPECT_THAT(User.Shown.last().toStdString(), HasSubstr("01 işyerinin SGK sicil numarasıyla yazıldı"));

    // Moves company 02 on to April, with a copy of its monthly cards. A company in another month
    // is skipped and named in the message, and the remaining one is declared as usual.
    Change(u"UPDATE TBLSIRKET SET SIMDIKIAY = 4 WHERE ISYERI = '02'"_s);
    CopyRows(Driver(), u"TBLSICILAY"_s, u"AY"_s, u"4"_s, u"ISYERI = '02'"_s);
    EXPECT_THAT(DeclareAndReadRows({u"PEK"}, together), ElementsAre(u"01/05510|30000.00"));
    EXPECT_THAT(User.Shown.last().toStdString(), HasSubstr("İşyeri 02 için işlem yapılmadı"));
}

// The rows are sorted by law, so the first one belongs to the company with the highest code.
TEST_F(Premium, JoinedDeclarationIsHeadedByTheClerksCompanyOrElseTheFirst) {
    // Company 03 is made as a copy of 02 and given its own number and law 00000, which sorts
    // before 05510. If the head were taken from the first row, it would be 03 in both passes. The
    // first range includes the clerk's company, 01; the second doesn't, so its first company, 02,
    // heads the file.
    AddCompany();
    for (const QString& table : {u"TBLSIRKET"_s, u"TBLKODPRM"_s, u"TBLGLOB"_s, u"TBLGELIR"_s, u"TBLHESAP"_s,
                                 u"TBLHESAPDET"_s, u"TBLSICIL"_s, u"TBLSICILEK"_s, u"TBLSICILAY"_s, u"TBLPUANTAJ"_s})
        CopyRows(Driver(), table, u"ISYERI"_s, u"'03'"_s, u"ISYERI = '02'"_s);
    Change(
        u"UPDATE TBLSIRKET SET SSK_DOSYANO = '3333333' WHERE ISYERI = '03'; "
        "UPDATE TBLSICILAY SET SSKKANUN = CASE ISYERI WHEN '03' THEN '00000' ELSE '05510' END"_s);
    for (const auto& [first, headedBy, number] :
         {std::tuple{u"01"_s, u"01"_s, u"1234567"_s}, {u"02"_s, u"02"_s, u"7654321"_s}}) {
        Declare(u"a.xml"_s, [&](Form& form) {
            form.sirket1->SetText(first);
            form.sirket2->SetText(u"03"_s);
        });
        EXPECT_THAT(User.Shown.last().toStdString(),
                    HasSubstr(headedBy.toStdString() + " işyerinin SGK sicil numarasıyla yazıldı"));
        const XmlElement workplace = XmlDocument::Load(Path(u"a.xml"_s)).Root().Child(u"ISYERI");
        // The seven digits from position 9 on are the company's own part of the long workplace
        // number: "247110102", then "1234567".
        EXPECT_EQ(workplace.Attribute(u"ISYERISICIL").mid(9, 7), number);
    }
}

// --- The printed form ---

TEST_F(Premium, PrintedDocumentHasThePremiumOfEachBranch) {
    Print(u"05510"_s);
    Printed.Keep("aylikbil_1");
    ASSERT_EQ(Printed.Pages.size(), 1u);
    const auto& page = Printed.Pages[0];
    EXPECT_EQ(Printed.Design, u"aylikbilK5510M80_072010");
    QStringList premiums;
    for (const char* name : {"KisaVadSig", "Malul", "GenSagSig", "Sgdp", "Issizlik", "GenTop"})
        premiums += page[name].trimmed();
    // premium rates of 2, 20, 12.5 and 3 per cent
    EXPECT_THAT(premiums, ElementsAre(u"600,00", u"6.000,00", u"3.750,00", u"", u"900,00", u"11.250,00"));
    EXPECT_EQ(page["SigNo[1]"], u"10000000146");
    // The workplace number is printed one digit to a box. Its 21 digits and the two of the control
    // number, 89, fill 23 boxes, so the last one holds the 9.
    EXPECT_EQ(page["SBT_ISSICILNO[23]"], u"9");
}

// The first page has room for 7 employees and later pages for 25. Employee 1001 and seven copies
// make 8, one too many for a single page; 33 fill 7 + 25 and leave one on the third.
TEST_F(Premium, EachPageAddsTheTotalsOfEarlierPages) {
    Change(u"UPDATE TBLSIRKET SET UNVAN = 'ÇOK UZUN UNVANLI GIDA SANAYİ VE TİCARET ANONİM ŞİRKETİ'"_s);
    AddEmployees(Driver(), 32);
    Print(u"05510"_s, [](Form& form) { form.sicilno2->SetText(QString::number(FirstCopy + 6)); });
    Printed.Keep("aylikbil_8");
    ASSERT_EQ(Printed.Pages.size(), 2u);
    EXPECT_EQ(Printed.Pages[1]["TopSSayi"], u"    8");

    Print(u"05510"_s, [&](Form& form) { form.ExcelDosya->SetText(Path(u"a.xlsx"_s)); });
    Printed.Keep("aylikbil_33");
    ASSERT_EQ(Printed.Pages.size(), 3u);
    const auto& last = Printed.Pages[2];
    // The third page is a clone of the design's second page. Its totals include the pages before
    // it: 32 + 1 = 33 employees and 33 x 30 = 990 days.
    EXPECT_THAT((QStringList{last.name, last.cloneRef, last["CurSSayi"], last["PrevSSayi"], last["TopSSayi"],
                             last["TGun"], last["TopPek"].trimmed(), last["SayfaNo3"], last["SBT_TSayfaSay"]}),
                ElementsAre(u"PAGE3", u"PAGE2", u"  1", u"   32", u"   33", u"  990", u"990.000,00", u"3", u"3"));
    Workbook book;
    ReadWorkbook(Path(u"a.xlsx"_s), book);
    EXPECT_EQ(book.Sheet(1).Value({63, 41}).AsText(), u"ŞÜKRÜ");
    EXPECT_EQ(book.Sheet(1).Value({252 + 202, 77}).AsText().trimmed(), u"33");
    // Keeps the workbook for a look by eye, only when the environment variable names a folder.
    if (const QString folder = qEnvironmentVariable("FORM_PICTURES"); !folder.isEmpty())
        QFile::copy(Path(u"a.xlsx"_s), folder + u"/aylikbil.xlsx"_s);
}

// Checks that wide figures aren't cut off. 3,334 employees make 100,020 days and a base of
// 100,020,000, of which 37.5 per cent is 37,507,500. After the 7 on the first page, 3,327 need 134
// more pages, 135 in all; the page number has a box for each digit.
TEST_F(Premium, FiguresOfALargeCompanyArePrintedInFull) {
    AddEmployees(Driver(), 3'333);
    Print(u"05510"_s);
    ASSERT_EQ(Printed.Pages.size(), 135u);
    const auto &first = Printed.Pages.front(), &last = Printed.Pages.back();
    EXPECT_THAT((QStringList{first["SigortaliSayi"], first["PrimOdeSayi"], first["GenTop"].trimmed(), last["TGun"],
                             last["SayfaNo1"] + last["SayfaNo2"] + last["SayfaNo3"]}),
                ElementsAre(u"3334", u"100020", u"37.507.500,00", u"100020", u"135"));
}

class PremiumOfJune2010 : public Premium {
protected:
    PremiumOfJune2010() : Premium(2010, 6) {}
};

// This month uses the older design, in which wage and bonus share one column: 30,000 + 1,500 =
// 31,500. The XML likewise gives only the joint base and leaves bonus, occupation and sick leave
// mark empty.
TEST_F(PremiumOfJune2010, PrintedDocumentHasOneColumnForTheBase) {
    Pay(u"1001"_s, Bonus, 0, 1500);
    Print(u"05510"_s, [&](Form& form) { form.ExcelDosya->SetText(Path(u"a.xlsx"_s)); });
    EXPECT_EQ(Printed.Design, u"aylikbilK5510M80");
    EXPECT_EQ(Printed.Pages[0]["PrimEKaz[1]"], u"    31.500,00");
    EXPECT_THAT(DeclareAndReadRows({u"PEK", u"PRIM_IKRAMIYE", u"MESLEKKOD", u"RAPCALISTI"}),
                ElementsAre(u"01/05510|31500.00|||"));
}

}  // namespace
