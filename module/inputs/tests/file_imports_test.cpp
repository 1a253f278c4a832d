/*
 * Tests the import of attendance figures, payroll values, wages and missing days from text files
 * by driving the real windows. A test puts bytes into a temporary file, sets the options of the
 * form, queues the answers to the coming messages and presses the transfer button. It then
 * compares the database rows, the last message and the list of rejected lines with exact texts.
 * Answers have to be queued before the click, because the run asks for them while it is working.
 * The rejected lines come back through the record of opened documents, except for wages, whose log
 * is read from the documents folder. Reading a list deletes its file, so that a later import in
 * the same test starts without it.
 */
#include <QFile>
#include <QStringEncoder>
#include <QTemporaryDir>

#include "framework/data/sql.h"
#include "framework/controls/db_number.h"
#include "framework/controls/key_edit.h"
#include "module/engine/days/leave_days.h"
#include "module/inputs/files/pdks_cevir_form.h"
#include "module/inputs/files/pdks_param_form.h"
#include "module/inputs/files/text_eksik_gun_ata_form.h"
#include "module/inputs/files/text_puantaj_ata_form.h"
#include "module/inputs/files/text_ucret_ata_form.h"
#include "module/inputs/tests/inputs_desktop.h"
#include "module/utilities/tum_ky_brut_frm.h"
#include "platform/controls/dialogs.h"
#include "platform/services/folders.h"
#include "platform/services/text_file.h"
#include "platform/services/whole_file.h"
#include "tests/support/opened_documents.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;

namespace {

class FileImport : public InputsDesktop {
protected:
    // Writes to the same path on each call, so a second import in a test replaces the first file.
    // The name matters too: the wage log is looked up as "veri.txt_UcretAktarimLog.txt".
    QString File(const QByteArray& bytes) {
        WriteWholeFile(folder_.filePath(u"veri.txt"_s), bytes);
        return folder_.filePath(u"veri.txt"_s);
    }
    // The list must end with a line break, since the last two characters are cut off before
    // splitting. "a\r\n\r\nb\r\n" gives "a", "" and "b": blank lines inside the list are kept, and
    // no empty entry follows the last one.
    static std::vector<std::string> ReadAndDeleteList(const QString& path) {
        std::vector<std::string> lines;
        for (const QString& line : ReadTextFile(path).chopped(2).split(u"\r\n"_s)) lines.push_back(line.toStdString());
        QFile::remove(path);
        return lines;
    }
    // Takes the newest opened document off the record. An empty result means that no list was
    // opened, which is how a test checks that no line was reported.
    std::vector<std::string> OpenedList() {
        return opened_.targets.isEmpty() ? std::vector<std::string>() : ReadAndDeleteList(opened_.targets.takeLast());
    }
    // Queues the answer to a save dialog, so it has to be called before the import that will show
    // one. The name has no extension; SavingListAsksBeforeReplacingFile expects it to meet an
    // existing liste.txt.
    void AcceptSaveDialog() {
        User.Dialog([this](TCommonDialog& dialog) {
            dynamic_cast<TSaveDialog&>(dialog).FileName = folder_.filePath(u"liste"_s);
            return true;
        });
    }

    QTemporaryDir folder_;
    // Has the paths of the documents that the program opened, the newest at the end.
    OpenedDocuments opened_;
};

// The layout has the employee's number from the 1st letter (five letters), and overtime from the 10th (seven letters,
// two of them decimals).
class AttendanceFile : public FileImport {
protected:
    // The row with TIP 4 places the employee's number, and TIP 1 with SIRA_NO 5 is the key of the
    // overtime line. SON is a length and not the last column: ILK 10 and SON 7 cover the columns
    // 10 to 16, which is where 0012,50 stands in "1001     0012,50".
    AttendanceFile() {
        Write(u"INSERT INTO PDKSDEVIR VALUES ('01',4,0,'P','D',1,5,0,'F',NULL), ('01',1,5,'P','D',10,7,2,'F',NULL)");
    }
    // Runs one import with the layout P. The function choose is called after the defaults are set,
    // so it can also replace them, for instance the file name. The number of messages has to be 2
    // where a list of rejected days is announced as well.
    void Import(const QByteArray& bytes, const std::function<void(Tpdkscev&)>& choose = {}, int messages = 1) {
        auto& form = Open<Tpdkscev>(54);
        form.pd->SetText(u"P"_s);
        form.fname->SetText(File(bytes));
        if (choose) choose(form);
        Confirm(*form.tamam, messages);
        form.Close();
        Settle();
    }
};

// An hour of overtime is 280, so 12.5 hours give 3,500. A colon separates hours from minutes:
// -002:15 is -2.25 hours and gives -630. With SON = 6 the field is "  7 25", where a blank stands
// in for the decimal comma.
TEST_F(AttendanceFile, LayoutSaysHowFiguresAreRead) {
    const struct {
        const char16_t* layout;
        const char* line;
        const char* expected;
    } cases[] = {
        {u"SON = 7", "1001     0012,50", "12.5|3500|0"},
        {u"SON = 7", "1001     -012,50", "-12.5|-3500|0"},
        {u"SON = 7", "1001     -000,50", "-0.5|-140|0"},
        {u"SON = 7", "1001", "0|0|0"},
        {u"SON = 6", "1001       7 25", "7.25|2030|0"},
        {u"SON = 7", "1001     0012:30", "12.5|3500|0"},
        {u"SON = 7", "1001     -002:15", "-2.25|-630|0"},
        {u"SON = 7, EKSIDEGER = 'E'", "1001     0012,50", "-12.5|-3500|0"},
        {u"ONDALIK = 0, EKSIDEGER = NULL", "1001     12,5", "12.5|3500|0"},
        {u"DT = 'T'", "1001     1.234,5", "0|1234.5|0"},
    };
    for (const auto& [layout, line, expected] : cases) {
        // The changes to the layout add up from case to case, so the order of the cases matters.
        // The 7 after SON = 6 restores the length, EKSIDEGER is set back to NULL after its case,
        // and the last case still has ONDALIK = 0. The line keeps its former figure as well, so
        // the file line "1001" also shows that missing hours clear an imported figure.
        Write(u"UPDATE PDKSDEVIR SET %1 WHERE TIP = 1"_s.arg(layout));
        Import(line);
        EXPECT_EQ(Line(u"1001", Overtime), expected) << line;
    }
}

TEST_F(AttendanceFile, MisplacedFigureIsRejected) {
    // The layout wants two decimals at the end of the field. These fields have one decimal, are
    // shifted by blanks, lack the comma, have a point that doesn't separate thousands, or have 75
    // minutes.
    Import(
        "1001        12,5\n1001      012,5 \n1001     12,5   \n1001     0001250\n1001     0001050\n1001     "
        "12.5,00\n1001     0012:75\n");
    EXPECT_THAT(LastMessage(), HasSubstr("0 aktarıldı, 7 aktarılamadı"));
    EXPECT_EQ(Line(u"1001", Overtime), "0|0|0");
}

TEST_F(AttendanceFile, ImportedHoursArePaidAndCanBeAddedTo) {
    const double before = CalculatePay(u"1001").top_kazanc;
    Import("1001     0012,50\r\n");
    EXPECT_NEAR(CalculatePay(u"1001").top_kazanc, before + 3500, 0.001);
    // The second run replaces the figure of the first, so the hours stay 12.5 and don't become 25.
    Import("1001     0012,50\r\n");
    EXPECT_EQ(Line(u"1001", Overtime), "12.5|3500|0");
    // Item 0 of k adds to the line. The 12.5 hours already there, 12.5 and 1 make 26 hours, and 26
    // x 280 = 7,280.
    Import("1001     0012,50\r\n1001     0001,00\r\n", [](Tpdkscev& form) { form.k->SetItemIndex(0); });
    EXPECT_EQ(Line(u"1001", Overtime), "26|7280|0");
    // Company 02 has an employee 1001 too. Without a company in the layout, the hours go to the
    // current company alone.
    EXPECT_EQ(Line(u"1001", Overtime, u"02"_s), "0|0|0");
}

TEST_F(AttendanceFile, TypedAmountStaysWhenFileHasNoHours) {
    // An amount without hours, as if typed by hand. Hours of 0 or a missing field must not wipe it
    // out, unlike a figure that came with hours.
    Write(u"UPDATE TBLPUANTAJ SET TUTAR = 500 WHERE TIP = 1 AND SIRA_NO = 5");
    // These are item numbers of k: 0 adds to the line and 1 replaces it.
    for (const int adds : {0, 1})
        for (const char* line : {"1001     0000,00", "1001"}) {
            Import(line, [=](Tpdkscev& form) { form.k->SetItemIndex(adds); });
            EXPECT_EQ(Line(u"1001", Overtime), "0|500|0");
        }
}

// The line starts with a net of 2,800 from its former figure. If that stayed beside the new
// figure, the line would contradict itself, so NETI must become 0 whether the file has hours (50 x
// 280 = 14,000) or an amount.
TEST_F(AttendanceFile, NewFigureDropsNetOfFormerFigure) {
    for (const auto& [column, expected] : {std::pair(u"D"_s, "50|14000|0"), {u"T"_s, "0|50|0"}}) {
        Write(Sql(u"UPDATE PDKSDEVIR SET DT = %1 WHERE TIP = 1", column));
        // Set again in each round, because the import before has overwritten the line.
        Write(u"UPDATE TBLPUANTAJ SET DEGER = 10, TUTAR = 3900, NETI = 2800 WHERE TIP = 1 AND SIRA_NO = 5");
        Import("1001     0050,00");
        EXPECT_EQ(Line(u"1001", Overtime), expected);
    }
}

// Overtime is agreed as a net amount here, and the line already has its gross.
TEST_F(AttendanceFile, AgreedNetAmountStaysNetAndCanBeAddedTo) {
    // An hour of overtime now pays 150 net, so 10 hours are 1,500 net.
    Write(u"UPDATE TBLHESAPDET SET CARPAN = 'M', ISCI = 150, IYEDEK2 = 1 WHERE TIP = 1 AND SIRA_NO = 5");
    // Taken while the line is still empty, so the difference at the end is what overtime alone
    // pays.
    const double without = CalculatePay(u"1001").istihkak;
    const auto import = [&](const char* lines, bool adds) {
        Import(lines, [=](Tpdkscev& form) { form.k->SetItemIndex(adds ? 0 : 1); });
        return Line(u"1001", Overtime);
    };
    // The gross 2,098.17 belongs to the net 1,500. Importing the same 10 hours must give the same
    // pair again.
    Write(u"UPDATE TBLPUANTAJ SET DEGER = 10, TUTAR = 2098.17, NETI = 1500 WHERE TIP = 1 AND SIRA_NO = 5");
    EXPECT_EQ(import("1001     0010,00", false), "10|2098.17|1500");
    // From here on the file has amounts instead of hours, and 1500,00 is taken as the net.
    Write(u"UPDATE PDKSDEVIR SET DT = 'T' WHERE TIP = 1");
    EXPECT_EQ(import("1001     1500,00", false), "10|2098.17|1500");
    // Adding works on the net: 1,500 + 400 + 100 = 2,000. The gross has to follow from that sum,
    // so its value isn't compared here; the pay below must rise by exactly 2,000.
    EXPECT_THAT(import("1001     0400,00\n1001     0100,00", true), testing::EndsWith("|2000"));
    EXPECT_NEAR(CalculatePay(u"1001").istihkak, without + 2000, 0.005);
}

// Employee 1003 has an agreed net wage of 35,000 for 225 hours. An hour of overtime pays half as much again.
TEST_F(AttendanceFile, OvertimeIsPaidByAgreedNetWage) {
    Import("1003     0030,00");
    // Window 223 is run while the line has 30 hours, so the loop then imports over figures made
    // for 30 hours, first with the same number and then with fewer.
    Confirm(*Open<TTumKyBrutFrm>(223).RaporBtn1);
    for (const auto& [file, hours] : {std::pair("1003     0030,00", 30), {"1003     0020,00", 20}}) {
        Import(file);
        // 30 hours add 30 x 1.5 x 35,000 / 225 = 7,000 to the net wage, and 20 hours add 4,666.67.
        // The tolerance leaves room for a cent of rounding.
        EXPECT_NEAR(CalculatePay(u"1003").net_ucret, 35000 + hours * 1.5 * 35000 / 225, 0.011) << hours;
    }
}

TEST_F(AttendanceFile, ColumnsStayAlignedWithTurkishLettersInEveryEncoding) {
    Write(u"UPDATE TBLSICIL SET KOD2 = 'ŞİĞ' WHERE ISYERI = '01' AND SICILNO = '1001'");
    // The first five letters are now compared with KOD2 instead of the employee's number.
    Write(u"UPDATE PDKSDEVIR SET KOD = '2' WHERE TIP = 4");
    // The six Turkish letters take two bytes each in UTF-8. Columns counted in bytes would be six
    // too far to the right, so the text has to be decoded before it is cut into fields.
    const QString text = u"ŞİĞ  ÇÖÜ 000%1,00"_s;
    // The same line in the encoding of Encode, in UTF-8 with and without a byte order mark, and in
    // UTF-16. The line ends differ as well, and one file ends with the old end-of-file character
    // 0x1A.
    const QByteArray files[] = {Encode(text.arg(1) + u"\r\n\r\n"_s), "\xEF\xBB\xBF" + text.arg(2).toUtf8() + "\n",
                                text.arg(3).toUtf8() + "\r\x1A",
                                "\xFF\xFE" + QByteArray(QStringEncoder(QStringConverter::Utf16LE)(text.arg(4)))};
    // Each file has its own number of hours, so a figure left by the import before can't pass for
    // a new one.
    for (int hours = 0; const QByteArray& file : files) {
        Import(file);
        EXPECT_THAT(Line(u"1001", Overtime), StartsWith(std::to_string(++hours) + "|"));
        // Neither the blank line nor the end-of-file character may be reported as a rejected line.
        EXPECT_THAT(OpenedList(), IsEmpty());
    }
}

TEST_F(AttendanceFile, EveryLineIsImportedOrReported) {
    // Adds the company in the columns 7 and 8, and meals in the columns 18 and 19.
    Write(u"INSERT INTO PDKSDEVIR VALUES ('01',5,0,'P','D',7,2,0,'F',NULL), ('01',2,1,'P','D',18,2,0,'F',NULL)");
    // Employee 1006 loses his meals line, so the file can only be imported in part for him: his
    // overtime goes in and his meals are reported.
    Write(u"DELETE FROM TBLPUANTAJ WHERE ISYERI = '01' AND SICILNO = '1006' AND TIP = 2");
    Import(
        "1001  01 0002,00 20\n\n9999  01 0002,00 20\n1014  01 0002,00 20\n1001  02 0009,00 20\n"
        "1006  01 0002,00 20\n1004  01 00x2,00 ??\n1005  01 0002,5\n10\n");
    // The counts must add up to the lines read: 1 + 2 + 5 + 1 = 9. The list has eight entries for
    // seven lines, because both figures of employee 1004 are unreadable and each is reported.
    EXPECT_THAT(LastMessage(), HasSubstr("9 satır okundu: 1 aktarıldı, 2 kısmen aktarıldı, 5 aktarılamadı, 1 boş."));
    EXPECT_THAT(
        OpenedList(),
        ElementsAre("Satır No : 3\tSicil No : 9999\t\tPersonel bulunamadı. Bu satır aktarılmadı.",
                    "Satır No : 4\tSicil No : 1014\t\tPersonel işten ayrılmış. Bu satır aktarılmadı.",
                    HasSubstr("5\tSicil No : 1001\t\tSatır başka bir işyerine (02) ait"),
                    "Satır No : 6\tSicil No : 1006\t\tYardım Sıra No : 1 kalemi personelin puantajında yok; yazılmadı.",
                    HasSubstr("okunamadı: 00x2,00"), HasSubstr("okunamadı: ??"), HasSubstr("okunamadı: 0002,5"),
                    HasSubstr("9\tSicil No : 10\t\tSatırda işyeri kodu yok")));
    EXPECT_EQ(Line(u"1001", Overtime), "2|560|0");
    EXPECT_EQ(Line(u"1001", Meals), "20|3000|0");
    // An unreadable figure leaves the line as it was, with 25 days of meals.
    EXPECT_EQ(Line(u"1004", Meals), "25|3750|0");
    EXPECT_EQ(Line(u"1001", Overtime, u"02"_s), "0|0|0");
}

// A head office may write to other companies. The second line of the file has blanks in the
// company columns and goes to the current company 01.
TEST_F(AttendanceFile, HeadOfficeImportsOnlyIntoCompaniesInSameMonth) {
    SetHeadOffice();
    Write(u"INSERT INTO PDKSDEVIR VALUES ('01',5,0,'P','D',7,2,0,'F',NULL)");
    Import("1001  02 0009,00\n1001     0001,00");
    EXPECT_EQ(Line(u"1001", Overtime, u"02"_s), "9|2700|0");
    EXPECT_EQ(Line(u"1001", Overtime), "1|280|0");

    // Company 02 is now in February while the current company is still in January. Its line must
    // be refused, or January's hours would end up in February's payroll.
    Write(u"UPDATE TBLSIRKET SET SIMDIKIAY = 2 WHERE ISYERI = '02'");
    const std::string before = AllLines();
    Import("1001  02 0003,00");
    EXPECT_THAT(OpenedList(), ElementsAre(HasSubstr("FARKLI TARİHTE BULUNAN 02")));
    EXPECT_EQ(AllLines(), before);
}

TEST_F(AttendanceFile, AmbiguousCodeIsRejectedAndLeaversCanBeExcluded) {
    // The first field is now compared with KOD1, which several employees can share.
    Write(u"UPDATE PDKSDEVIR SET KOD = '1' WHERE TIP = 4");
    Write(u"UPDATE TBLSICIL SET KOD1 = '777' WHERE SICILNO = '1007'");
    // Employee 1014 had the code 300 as well, but has left.
    Import("110      0002,00\n300      0000,00\n777      0001,00",
           [](Tpdkscev& form) { form.cbCikisTarihi->SetChecked(false); });
    EXPECT_THAT(OpenedList(),
                ElementsAre(HasSubstr("birden çok personel"), HasSubstr("1007\t\tPersonelin çıkış tarihi var")));
    // With the check box as the window opens it, the same employee gets his hour, which pays 200.
    Import("777      0001,00");
    EXPECT_EQ(Line(u"1007", Overtime), "1|200|0");
}

TEST_F(AttendanceFile, EmployeesWithTooManyDaysAreListed) {
    // Turns the overtime field into normal days, as SIRA_NO 1 is their line.
    Write(u"UPDATE PDKSDEVIR SET SIRA_NO = 1 WHERE TIP = 1");
    AcceptSaveDialog();
    // Employee 1001 gets 27 days beside 4 of rest and a holiday, 32 in all against 30. The 187.50
    // of employee 1002 are hours, 25 days of 7.5, so he isn't listed. Employee 1007 has 16 days
    // but left on 15 January.
    Import(
        "1001     0027,00\n1002     0187,50\n1007     0013,00",
        [](Tpdkscev& form) { form.cbCalGunKontrol->SetChecked(true); }, 2);
    EXPECT_THAT(OpenedList(), ElementsAre("İş yeri: 01 Sicil: 1001 Toplam Puantaj Günü: 32 Personel Çalışma Günü: 30",
                                          "İş yeri: 01 Sicil: 1007 Toplam Puantaj Günü: 16 Personel Çalışma Günü: 15"));
    // The card now has the entry in February and no exit, so the limit of 15 days for January must
    // come from the former employment. His 12 days and the other 3 just fit, and no list is
    // announced.
    SetReentryInFebruary(u"1007");
    Import("1007     0012,00", [](Tpdkscev& form) { form.cbCalGunKontrol->SetChecked(true); });
    EXPECT_EQ(Line(u"1007", NormalDays), "12|12000|0");
    // The days of both parts count together: 32 from the closed part and the one imported now make
    // 33.
    ClosePart();
    AcceptSaveDialog();
    Import(
        "1001     0001,00", [](Tpdkscev& form) { form.cbCalGunKontrol->SetChecked(true); }, 2);
    EXPECT_THAT(OpenedList(), ElementsAre(HasSubstr("Toplam Puantaj Günü: 33")));
}

TEST_F(AttendanceFile, BinaryFileOrFailureChangesNothing) {
    const std::string before = AllLines();
    // The length is given because the bytes contain zeros, at which a plain string would end. The
    // last line would be a valid one, so the file has to be refused as a whole.
    Import(QByteArray("\x89PNG\r\n\x1A\n\0\0\0\rIHDR\n1001     0012,50", 33));
    EXPECT_THAT(LastMessage(), HasSubstr("metin dosyası değil"));
    Import({}, [](Tpdkscev& form) { form.fname->SetText(u"/yok/veri.txt"_s); });
    EXPECT_THAT(LastMessage(), HasSubstr("Dosya bulunamadı!"));
    // Makes the run fail at employee 1004, after the line of employee 1001 was read. The
    // comparison below shows that his hours aren't left behind.
    Break(u"SICILNO = '1004'"_s);
    Import("1001     0012,50\n1004     0001,00");
    EXPECT_THAT(LastMessage(), StartsWith("İşlem tamamlanamadı!"));
    EXPECT_EQ(AllLines(), before);
}

TEST_F(AttendanceFile, ClerkWithoutEditRightImportsNothing) {
    // With the right to view, the window opens, but the button ends in a message and writes
    // nothing.
    Allow(54, {.view = u'E'});
    auto& form = Open<Tpdkscev>(54);
    form.pd->SetText(u"P"_s);
    form.fname->SetText(File("1001     0012,50"));
    Confirm(*form.tamam);
    EXPECT_EQ(Line(u"1001", Overtime), "0|0|0");
}

// Types the layout in the order a clerk would, by keyboard and by mouse. The buttons of tip count
// from 0, so button 3 stores TIP 4 and button 1 stores TIP 2.
TEST_F(AttendanceFile, TypedLayoutIsStoredAndFoundAgain) {
    auto& form = Open<Tpdksdevirparam>(12);
    const auto key = [&](int kind, QStringView number) {
        form.pdkod->SetFocus();
        Fill({u"YENI"});
        ClickOn(*form.tip->Button(kind));
        form.sirano->SetFocus();
        Fill({number});
    };
    // The employee's number has no line number, so sirano is skipped. The code is typed without
    // leaving the field by Tab; the click on the kind has to be enough to take it over.
    const auto employeeRowByMouse = [&] {
        form.pdkod->SetFocus();
        Type(u"YENI"_s);
        ClickOn(*form.tip->Button(3));
        form.baslangic->SetFocus();
    };
    employeeRowByMouse();
    Fill({u"1", u"5", u"0"});
    Press("F5");
    key(1, u"5");
    Press("F5");  // refused, since its place in the line isn't typed yet
    // The refused row must still be there to be completed, since its key isn't typed again.
    form.baslangic->SetFocus();
    Fill({u"10", u"7", u"2"});
    Press("F5");
    EXPECT_EQ(Read(u"SELECT ISYERI, TIP, DT, SIRA_NO, ILK, SON, ONDALIK, KOD FROM PDKSDEVIR WHERE PDKSKOD = 'YENI' "
                   u"ORDER BY TIP"),
              "01|2|D|5|10|7|2|F 01|4|D|0|1|5|0|F");
    // Typing the key of a stored row has to find that row instead of starting a new one: the query
    // is only browsing, and SON is the 5 stored above.
    employeeRowByMouse();
    EXPECT_EQ(form.pdksdevir_qu->State(), TDataSetState::Browse);
    EXPECT_EQ(Count(*form.pdksdevir_qu, u"SON"), 5);
    KeepPicture(form, "12");
}

// Imports one number for each employee into a single payroll line, which is chosen on the form and
// not in the file.
class ValuesFile : public FileImport {
protected:
    using Form = TTextDosyadanPuantajAtaForm;
    void Import(ItemKey item, const QByteArray& bytes, const std::function<void(Form&)>& choose = {},
                int messages = 1) {
        InDialog<Form>(135, [&](Form& form) {
            // Kinds count from 1 and the items of the list from 0.
            form.kyks->SetItemIndex(item.kind - 1);
            form.kykno->SetText(QString::number(item.number));
            form.neAyrac->SetText(u";"_s);
            form.textdosya->SetText(File(bytes));
            // Called last, so a test can replace the separator and other defaults set above.
            if (choose) choose(form);
            Confirm(*form.Transfer, messages);
        });
    }
};

TEST_F(ValuesFile, NumberIsImportedAsValueOrAmount) {
    // Without a separator the fields are divided by blanks. Item 0 of dts takes the number as
    // hours, 5 x 280 = 1,400; otherwise it is taken as an amount.
    Import(Overtime, "01 1001   5\n", [](Form& form) {
        form.neAyrac->SetText({});
        form.dts->SetItemIndex(0);
    });
    EXPECT_EQ(Line(u"1001", Overtime), "5|1400|0");
    Import(Meals,
           "\xEF\xBB\xBF"
           "01; 1001;1.250,50\r\n01;1004;-10\r\n");
    EXPECT_EQ(Line(u"1001", Meals), "0|1250.5|0");
    EXPECT_EQ(Line(u"1004", Meals), "0|-10|0");
    // The line keeps its 25 days, which are declared whatever is paid for them.
    Import(NormalDays, "01;1001;20000");
    EXPECT_EQ(Line(u"1001", NormalDays), "25|20000|0");
}

TEST_F(ValuesFile, NumberWithMisplacedPointIsRejected) {
    const std::string before = AllLines();
    AcceptSaveDialog();
    // The comma marks decimals, and a point may only separate thousands, as in 1.250,50. Guessing
    // would be dangerous: 12.5 could turn into 125. 0.125 and 1234.567 have three digits after the
    // point, but the digits before it don't form a proper group.
    Import(Bonus, "01;1001;12.5\n01;1001;1500.50\n01;1001;0.125\n01;1001;1234.567\n01;1001;1,250.50\n01;1001;.500", {},
           2);
    EXPECT_THAT(OpenedList(), testing::AllOf(testing::SizeIs(6), testing::Each(HasSubstr("Sayı okunamadı"))));
    EXPECT_EQ(AllLines(), before);
}

TEST_F(ValuesFile, NetAmountRaisesNetPayExactly) {
    const double before = CalculatePay(u"1001").net_ucret;
    // The second run meets a line that already has the gross of the first. It must replace it, so
    // net pay is again 5,000 above the start and not 10,000.
    for (int run = 0; run < 2; ++run) {
        Import(Bonus, "01;1001;5000", [](Form& form) { form.bn->SetItemIndex(1); });
        EXPECT_NEAR(CalculatePay(u"1001").net_ucret, before + 5000, 0.001);
    }
}

TEST_F(ValuesFile, FileLinesWithoutPayrollLineAreReported) {
    // Even a head office gets the line of company 02 rejected as long as cbCokluIsyeri isn't
    // checked.
    SetHeadOffice();
    Write(u"DELETE FROM TBLPUANTAJ WHERE ISYERI = '01' AND SICILNO = '1006' AND TIP = 2");
    SetEntryNextMonth(u"1005");
    SetExitInDecember(u"1004");
    // Takes away the employee's row for the month, while his card stays.
    Write(u"DELETE FROM TBLSICILAY WHERE SICILNO = '1002'");
    const std::string before = AllLines();
    AcceptSaveDialog();
    Import(Bonus, "02;1001;5\n01;9999;5\n01;1006;5\n01;1001;beş\n01;1001\nbaşlık\n01;1002;5\n01;1005;5\n01;1004;5\n",
           {}, 2);
    // The result is the first of the two messages, so it is read from the front and not with
    // LastMessage.
    EXPECT_THAT(User.Shown.value(0).toStdString(), HasSubstr("Hiçbir satır aktarılmadı."));
    EXPECT_THAT(OpenedList(), ElementsAre(HasSubstr("başka bir işyerine"), HasSubstr("Personel bulunamadı"),
                                          HasSubstr("personelin puantajında yok"), HasSubstr("Sayı okunamadı: beş"),
                                          HasSubstr("Personel bulunamadı"), HasSubstr("işyeri kodu yok"),
                                          HasSubstr("bu ay puantajı yok"), HasSubstr("henüz işe girmemiş"),
                                          HasSubstr("işten ayrılmış")));
    EXPECT_EQ(AllLines(), before);
}

TEST_F(ValuesFile, SavingListAsksBeforeReplacingFile) {
    // The imported file lies exactly where the list would be saved, so replacing it would destroy
    // the clerk's own data.
    WriteWholeFile(folder_.filePath(u"liste.txt"_s), "01;9999;5\r\n");
    InDialog<Form>(135, [&](Form& form) {
        form.textdosya->SetText(folder_.filePath(u"liste.txt"_s));
        // The No declines to replace the file. The save dialog then comes again, and its second
        // answer cancels it.
        User.Box(mrOk).Box(mrOk).Box(mrNo);
        AcceptSaveDialog();
        User.Dialog([](TCommonDialog&) { return false; });
        ClickOn(*form.Transfer);
    });
    EXPECT_THAT(ReadAndDeleteList(folder_.filePath(u"liste.txt"_s)), ElementsAre("01;9999;5"));
}

TEST_F(ValuesFile, OtherCompaniesNeedOptionAndSameMonth) {
    SetHeadOffice();
    const auto ofAll = [](Form& form) { form.cbCokluIsyeri->SetChecked(true); };
    Import(Bonus, "02;1001;5\n01;1001;7", ofAll);
    EXPECT_EQ(Line(u"1001", Bonus, u"02"_s), "0|5|0");
    EXPECT_EQ(Line(u"1001", Bonus), "0|7|0");
    Write(u"UPDATE TBLSIRKET SET SIMDIKIAY = 2 WHERE ISYERI = '02'");
    // One line for a company in another month stops the whole run. The valid first line isn't
    // written either, so the bonus stays 7 and doesn't become 9.
    Import(Bonus, "01;1001;9\n02;1001;6", ofAll);
    EXPECT_THAT(LastMessage(), HasSubstr("Satır No : 2\r\nFARKLI TARİHTE BULUNAN 02"));
    EXPECT_EQ(Line(u"1001", Bonus), "0|7|0");
}

TEST_F(ValuesFile, HoursAreNotPaidByNetWageThatIsNoLongerAgreed) {
    // Turns off just the flag; whatever net amount the row has stays there. Hours to be paid net
    // need an agreed net wage, so the line must be rejected instead of using that amount.
    Write(u"UPDATE TBLSICILAY SET NETTENGIT = 'H' WHERE ISYERI = '01' AND SICILNO = '1003'");
    const std::string before = AllLines();
    AcceptSaveDialog();
    Import(
        Overtime, "01;1003;10",
        [](Form& form) {
            form.dts->SetItemIndex(0);
            form.bn->SetItemIndex(1);
        },
        2);
    EXPECT_THAT(OpenedList(), ElementsAre(HasSubstr("1003\tPersonelin net ücreti girilmemiş")));
    EXPECT_EQ(AllLines(), before);
}

class WageFile : public FileImport {
protected:
    // Answers one message with OK. Questions that come up during the run have to be queued by the
    // test before this call.
    void Import(const QByteArray& bytes, const std::function<void(TFrmTxtUctAta&)>& choose = {}) {
        InDialog<TFrmTxtUctAta>(249, [&](TFrmTxtUctAta& form) {
            form.neDosya->SetText(File(bytes));
            if (choose) choose(form);
            Confirm(*form.BtnTransfer);
        });
    }
    // Reads the log from the documents folder and deletes it. The permissions are checked first,
    // as they can't be looked at once the file is gone.
    static std::vector<std::string> Log() {
        const QString path = DocumentsFolder() + u"/veri.txt_UcretAktarimLog.txt"_s;
        EXPECT_FALSE(QFile::permissions(path) & (QFile::ReadGroup | QFile::ReadOther)) << "it has wages";
        return ReadAndDeleteList(path);
    }
    // Gives one group for each company, ordered by company. A test that uses StartsWith therefore
    // checks company 01 when the employee exists in both.
    std::string WageOf(QStringView employee) {
        return Read(
            Sql(u"SELECT UCRET_NEVI, UCRETI, NETTENGIT FROM TBLSICILAY WHERE SICILNO = %1 ORDER BY ISYERI", employee));
    }
};

TEST_F(WageFile, LogHasOneLineForEachFileLine) {
    // The two answers belong to the changes of wage type in the order of the file: No for employee
    // 1005, from A to G, and Yes for 1006, from A to S.
    User.Box(mrNo).Box(mrYes);
    Import(
        "1001  A 45.000\r\n\r\n1004 X 100\r\n1004 A çok\r\n9999 A 100\r\n1005 G 900\r\n1006 S 200\r\n1014 A "
        "30000\r\n1004 A 0\r\n");
    // The ninth line has a wage of 0. Its log line stays empty, and the message names it instead.
    EXPECT_THAT(LastMessage(), HasSubstr("9 satır okundu: 3 aktarıldı, 5 aktarılamadı, 1 boş.\r\n9. satır"));
    // A changed wage is logged with the former one, 42,000 for employee 1001, and a rejected line
    // with the figure from the file.
    EXPECT_THAT(Log(), ElementsAre("1001 A 42000.0,olan ücreti değiştirildi.", "",
                                   "1004 X 100.0 ücret nevi A, G ya da S olmalı. Bu satır aktarılmadı.",
                                   "1004 ücret tutarı okunamadı. Bu satır aktarılmadı.",
                                   StartsWith("9999 A 100.0 bu sicil numaralı personel yok"),
                                   StartsWith("1005 G 900.0 ücret nevi değişikliği onaylanmadı"),
                                   StartsWith("1006 A 38000.0,"), StartsWith("1014 A 27000.0,"), ""));
    EXPECT_EQ(WageOf(u"1001"), "A|45000|H A|45000|H");
    // The payroll lines follow the new wage: 45,000 / 30 x 25 = 37,500. Employee 1006 is now paid
    // by the hour, so his 25 days become 187.5 hours, at 200 each.
    EXPECT_EQ(Line(u"1001", NormalDays), "25|37500|0");
    EXPECT_EQ(Line(u"1006", NormalDays), "187.5|37500|0");
    EXPECT_EQ(WageOf(u"1005"), "A|26005.5|H");
    // Employee 1001 has a row for the month, so his card keeps 42,000. Employee 1014 has left and
    // gets the new wage on his card.
    EXPECT_EQ(
        Read(u"SELECT SICUCRETI FROM TBLSICIL WHERE ISYERI = '01' AND SICILNO IN ('1001','1014') ORDER BY SICILNO"),
        "42000 30000");
}

// Otherwise the next exchange rates would replace the file's wage.
TEST_F(WageFile, WageInLirasReplacesWageInForeignCurrency) {
    // Gives everybody a wage in foreign currency, so the queries below find just the rows that the
    // import has cleared.
    Write(u"UPDATE TBLSICILAY SET DOVIZ_CINSI = 1, DOVIZ_MAAS = 1000");
    Write(u"UPDATE TBLSICIL SET SICDOVIZ_CINSI = 1, SICDOVIZ_MAAS = 1000");
    Import("1001 A 45000\n1014 A 30000");
    EXPECT_EQ(Read(u"SELECT SICILNO, UCRETI FROM TBLSICILAY WHERE ISYERI = '01' AND DOVIZ_CINSI + DOVIZ_MAAS = 0"),
              "1001|45000");
    EXPECT_EQ(Read(u"SELECT SICILNO, SICUCRETI FROM TBLSICIL WHERE SICDOVIZ_CINSI + SICDOVIZ_MAAS = 0"), "1014|30000");
}

TEST_F(WageFile, NetWageGetsItsGrossInNamedCompany) {
    SetHeadOffice();
    // With cbCokluIsyeri checked, a line begins with the company. Item 1 of RGBrtNet takes the
    // wages as net.
    Import("02 1002 A 22104,67\n03 1001 A 1", [](TFrmTxtUctAta& form) {
        form.RGBrtNet->SetItemIndex(1);
        form.cbCokluIsyeri->SetChecked(true);
    });
    EXPECT_THAT(Log(),
                ElementsAre(StartsWith("02 1002 A "), "03 1001 kodlu işyeri tanımlı değil. Aktarım yapılamadı."));
    // In 2025 the minimum wage is 26,005.50 gross and 22,104.67 net.
    EXPECT_NEAR(
        Rows(
            u"SELECT UCRETI FROM TBLSICILAY WHERE ISYERI = '02' AND SICILNO = '1002' AND NETTENGIT = 'E' AND NETI = 22104.67"_s)
            .value(0)
            .toDouble(),
        26005.5, 0.011);
    // Company 01 has an employee 1002 as well, whose wage by the hour must not change.
    EXPECT_THAT(WageOf(u"1002"), StartsWith("S|165|H "));
    // The run wrote to company 02, but the clerk must still be in his own company afterwards.
    EXPECT_EQ(CurrentCompany(), u"01");
}

TEST_F(WageFile, NetWageOnCardClearsOldGrossWage) {
    // The net wage is stored on the card and the gross set to 0, since the old gross of 27,000
    // wouldn't belong to it.
    Import("1014 A 30000", [](TFrmTxtUctAta& form) { form.RGBrtNet->SetItemIndex(1); });
    EXPECT_EQ(Read(u"SELECT SICNETTENGIT, SICNETI, SICUCRETI FROM TBLSICIL WHERE ISYERI = '01' AND SICILNO = '1014'"),
              "E|30000|0");
}

TEST_F(WageFile, GrossOfNetWageIsSameInMonthPaidInParts) {
    // Gives all employees the same number of normal days and sets their other lines of TIP 1 to 0,
    // in the rows with AYICI 0.
    const auto work = [this](int days) {
        Change(Sql(u"UPDATE TBLPUANTAJ SET DEGER = CASE SIRA_NO WHEN 1 THEN %1 ELSE 0 END WHERE TIP = 1 AND AYICI = 0",
                   days));
    };
    // Imports the same net wages each time. The gross is that of a whole month, so it may not
    // depend on how many days the open part has.
    const auto expectGross = [&](const char* when) {
        Import("1001 A 35000\n1008 A 150000", [](TFrmTxtUctAta& form) { form.RGBrtNet->SetItemIndex(1); });
        const auto gross = [](QStringView employee) {
            return ReadNumber(Sql(u"SELECT UCRETI FROM SICILAY WHERE AYICI = 0 AND SICILNO = %1", employee));
        };
        EXPECT_NEAR(gross(u"1001"), 44043.18, 0.02) << when;
        EXPECT_NEAR(gross(u"1008"), 204429.37, 0.02) << when << ": it passes the first tax bracket and the ceiling";
    };
    work(30);
    expectGross("whole");
    // Half of the month is closed as the first part, and the second gets the remaining days.
    work(15);
    ClosePart();
    expectGross("in its second part");
}

TEST_F(WageFile, WageBelowScaleStopsWholeImport) {
    Write(u"UPDATE TBLKODPRM SET UCRETSCALEKOD = 'G'");
    Write(u"INSERT INTO UCRETSKALA VALUES ('01','SEVK',2025,1,0,30000,'A','H',0,'B')");
    // Employee 1001 is above the scale of 30,000 and 1005 below it. The valid line comes first, so
    // his unchanged 42,000 shows that nothing is written before all lines are checked.
    Import("1001 A 50000\n1005 A 29000");
    EXPECT_THAT(
        LastMessage(),
        HasSubstr(
            "Personel 1005: Aktardığınız dosyadaki ücret, skala ücretinden küçük olamaz. Ücreti dosyada düzeltiniz."));
    EXPECT_THAT(WageOf(u"1001"), StartsWith("A|42000|H"));

    // A scale of 1,000 dollars is compared at the month's rate, which is 40.
    Write(u"UPDATE UCRETSKALA SET KOD = 'SEVK', UCRET = 1000, DOVIZTIPI = 1");
    // His present wage is also in dollars, 1,100 x 40 = 44,000. The 39,000 liras of the file are
    // below the scale of 1,000 x 40 = 40,000.
    Write(u"UPDATE TBLSICILAY SET DOVIZ_CINSI = 1, DOVIZ_MAAS = 1100, UCRETI = 44000 WHERE SICILNO = '1005'");
    Import("1005 A 39000");
    EXPECT_THAT(LastMessage(), HasSubstr("skala ücretinden küçük olamaz"));
    // With KORU = 'K' the same wage below the scale is accepted.
    Write(u"UPDATE UCRETSKALA SET KORU = 'K'");
    Import("1005 A 39000");
    EXPECT_THAT(WageOf(u"1005"), StartsWith("A|39000|H"));
}

// An employee's second line would replace what his first one has paid.
TEST_F(ValuesFile, SecondLineOfEmployeeIsRejected) {
    AcceptSaveDialog();
    // The unreadable first line doesn't count as the employee's line, so his 5,000 goes in. The
    // blank before the last 1001 must not hide that it is the same employee.
    Import(Bonus, "01;1001;beş\n01;1001;5000\n01;1004;7\n01; 1001;3000", {}, 2);
    EXPECT_THAT(OpenedList(), ElementsAre(HasSubstr("okunamadı"), HasSubstr("1001\tDosyada bu personelin")));
    EXPECT_EQ(Line(u"1001", Bonus) + ' ' + Line(u"1004", Bonus), "0|5000|0 0|7|0");
}

// When figures are replaced, the second line is rejected and 2 hours remain. When they are added,
// both lines count: 2 + 2 + 3 = 7 hours, or 1,960.
TEST_F(AttendanceFile, SecondLineOfEmployeeIsOnlyAdded) {
    const QByteArray file = "1001     0002,00\n1001     0003,00";
    Import(file);
    EXPECT_THAT(OpenedList(), ElementsAre(HasSubstr("1001\t\tDosyada bu personelin")));
    EXPECT_EQ(Line(u"1001", Overtime), "2|560|0");
    Import(file, [](Tpdkscev& form) { form.k->SetItemIndex(0); });
    EXPECT_EQ(Line(u"1001", Overtime), "7|1960|0");
}

TEST_F(WageFile, SecondLineOfEmployeeIsRejected) {
    // The first wage stays, so the result doesn't depend on which of two contradictory lines comes
    // last.
    Import("1001 A 45000\n1001 A 40000");
    EXPECT_THAT(Log(), ElementsAre(HasSubstr("değiştirildi"), HasSubstr("1001 A 40000.0 Dosyada bu personelin")));
    EXPECT_THAT(WageOf(u"1001"), StartsWith("A|45000|H"));
}

TEST_F(FileImport, MissingDaysAreStoredOnceAndRejectedLinesListed) {
    // Runs the same file each time, so the second call meets the days stored by the first.
    const auto import = [&] {
        AcceptSaveDialog();
        InDialog<TTextDosyadanEksikGunAtaForm>(252, [&](TTextDosyadanEksikGunAtaForm& form) {
            // Used for lines without a reason of their own: the first line is stored with 15, and
            // the one of employee 1007 with his 01.
            form.nedenKodu->SetText(u"15"_s);
            form.neAyrac->SetText(u";"_s);
            form.textdosya->SetText(
                File("01;1001;06.01.2025;08.01.2025;2\n01;1001;07.01.2025;08.01.2025;1;01\n 01; "
                     "1007;06.01.2025;07.01.2025;1;01\n\n"
                     "01;1001;32.01.2025;08.01.2025;2\n01;1001;06.01.2025;08.01.2025\n03;1001;06.01.2025;08.01.2025;2\n"
                     "01;1014;06.01.2025;08.01.2025;2\n01;1004;06.01.2025;08.01.2025;2;99\n"
                     "02;1001;06.01.2025;08.01.2025;2\n01;1004;06.01.2025;08.01.2025;iki\n"
                     "01;1004;06.01.2025;08.01.2025;25\n"));
            Confirm(*form.Transfer, 2);
        });
    };
    import();
    // The second line overlaps the first. Their 2 + 1 = 3 days don't fit into 6 and 7 January, as
    // the 8th is the day of return. The blank fourth line is counted, so the next entry is number
    // 5.
    EXPECT_THAT(OpenedList(),
                ElementsAre("Satır No : 2\tİsyeri:01 sicilNo:1001 olan kayıt için 06.01.2025 - 07.01.2025 tarihleri "
                            "yetmiyor: kayıtlı olanlarla birlikte 3 eksik gün var. Kayıtlı günleri 194 numaralı "
                            "programda kontrol ediniz. Aktarım yapılamadı.",
                            "Satır No : 5\tİsyeri:01 sicilNo:1001 olan kayıt için 32.01.2025 başlangıç tarihi "
                            "geçersiz! Aktarım yapılamadı.",
                            HasSubstr("bitiş tarihi geçersiz"), HasSubstr("03 kodlu işyeri tanımlı değil"),
                            HasSubstr("1014 olan çalışan tanımlı değil"), HasSubstr("99 nolu neden kodu"),
                            HasSubstr("01 kodlu işyeri merkez değil"), HasSubstr("iki gün sayısı geçersiz"),
                            HasSubstr("25 gün sayısı geçersiz")));
    import();
    EXPECT_THAT(OpenedList().front(), HasSubstr("zaten var"));
    // Two rows after two runs: nothing was stored twice, and no rejected line left a row.
    EXPECT_EQ(Read(u"SELECT ISYERI, SICILNO, DAY(BASTAR), DAY(BITTAR), ISGUNU, IZINNEDKOD FROM TBLSICIZIN WHERE "
                   u"NEDENKODU = 'E' ORDER BY SICILNO, ISGUNU"),
              "01|1001|6|8|2|15 01|1007|6|7|1|01");
}

// Employee 1001 misses days for two reasons from the same date on.
TEST_F(FileImport, MissingDaysOfSeveralReasonsMustFitIntoTheirDates) {
    AcceptSaveDialog();
    InDialog<TTextDosyadanEksikGunAtaForm>(252, [&](TTextDosyadanEksikGunAtaForm& form) {
        form.textdosya->SetText(
            File("01 1001 06.01.2025 20.01.2025 6 01\n01 1001 06.01.2025 20.01.2025 4 13\n"
                 "01 1001 06.01.2025 13.01.2025 1 13\n01 1001 10.01.2025 20.01.2025 5 15\n"
                 "01 1001 10.01.2025 20.01.2025 4 15\n"));
        Confirm(*form.Transfer, 2);
    });
    // The third line has the start and reason of the second, so it already exists. From 6 to 19
    // January there are 14 days: 6 + 4 + 5 = 15 is too many, while the last line with 4 just fits.
    EXPECT_THAT(OpenedList(), ElementsAre(HasSubstr("zaten var"), HasSubstr("15 eksik gün var")));
    EXPECT_EQ(Read(u"SELECT ISGUNU, IZINNEDKOD FROM TBLSICIZIN WHERE NEDENKODU = 'E' ORDER BY IZINNEDKOD"),
              "6|01 4|13 4|15");
}

TEST_F(FileImport, MissingDaysMayEndWithLastDayOrDayOfReturn) {
    AcceptSaveDialog();
    InDialog<TTextDosyadanEksikGunAtaForm>(252, [&](TTextDosyadanEksikGunAtaForm& form) {
        form.nedenKodu->SetText(u"15"_s);
        // Both ways of writing the end are accepted for 6 days from 29 January: 3 February is the
        // last missing day, and 4 February the day of return. The number of days tells which one
        // is meant.
        form.textdosya->SetText(
            File("01 1001 29.01.2025 03.02.2025 6\n01 1004 29.01.2025 04.02.2025 6\n"
                 "01 1005 01.02.2025 01.02.2025 1\n01 1006 06.01.2025 08.01.2025 -3\n"));
        Confirm(*form.Transfer, 2);
    });
    EXPECT_THAT(OpenedList(), ElementsAre(HasSubstr("-3 gün sayısı geçersiz")));
    const auto declared = [](QStringView employee, int month) {
        return GetMissingDayReason(u"01"_s, employee.toString(), 2025, month).days;
    };
    // The 6 days are divided at the end of the month: 29 to 31 January and 1 to 3 February.
    for (const QStringView employee : {u"1001", u"1004"})
        EXPECT_THAT((std::array{declared(employee, 1), declared(employee, 2)}), ElementsAre(3, 3));
    EXPECT_EQ(declared(u"1005", 2), 1);
}

}  // namespace
