/*
 * Saves workbooks to a temporary folder and checks what ReadWorkbook, or the raw bytes of the
 * file, give back. `book` is filled through `sheet` and mostly read back into `read`, so that the
 * two can be compared. WriteForeignFile builds small archives by hand, for content that is chosen
 * element by element, and a stored XLS file covers the old format. Other tests limit the disk or
 * damage the bytes, and expect a certain exception instead of a result.
 */
#include "platform/workbook/workbook_files.h"

#include <gmock/gmock.h>
#include <minizip/zip.h>

#include <QTemporaryDir>
#include <random>

#include "platform/runtime/date_time.h"
#include "platform/runtime/number_text.h"
#include "platform/services/whole_file.h"
#include "platform/workbook/zip_archive.h"
#include "tests/support/full_disk.h"
#include "tests/support/printers.h"

using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

namespace {

const QString OldWorkbook = u"platform/workbook/tests/wages.xls"_s;

struct WorkbookFile : testing::Test {
    // Writes a file as another program would, with these cells in its sheet.
    void WriteForeignFile(const QByteArray& cells, const QByteArray& prolog = {}) {
        const zipFile zip = zipOpen64(QFile::encodeName(path).constData(), APPEND_STATUS_CREATE);
        const auto add = [&](const char* name, const QByteArray& content) {
            zipOpenNewFileInZip(zip, name, nullptr, nullptr, 0, nullptr, 0, nullptr, Z_DEFLATED, 1);
            zipWriteInFileInZip(zip, content.constData(), unsigned(content.size()));
            zipCloseFileInZip(zip);
        };
        // The parts have unusual names, so a reader can find them only through the relationships:
        // this one leads to xl/b.xml, whose own relationships lead by the ids "s" and "t" to the
        // sheet and the shared texts. There is no part for styles.
        add("_rels/.rels",
            R"(<Relationships><Relationship Id="a" Type="x/officeDocument" Target="/xl/b.xml"/></Relationships>)");
        add("xl/_rels/b.xml.rels", R"(<Relationships><Relationship Id="s" Type="x/worksheet" Target="s.xml"/>
            <Relationship Id="t" Type="x/sharedStrings" Target="t.xml"/></Relationships>)");
        add("xl/b.xml", R"(<x:workbook><x:sheets><x:sheet name="a/b" r:id="s"/></x:sheets></x:workbook>)");
        // Shared text 0 consists of two runs, which must be joined to "Ayşe". The text in rPh is a
        // phonetic hint and doesn't belong to the value.
        add("xl/t.xml", "<sst><si><r><t>Ay</t></r><r><t>şe</t></r><rPh><t>no</t></rPh></si></sst>");
        // The prolog stands before the root element, the only place where XML allows a DOCTYPE.
        add("xl/s.xml", prolog + "<worksheet><sheetData>" + cells + "</sheetData></worksheet>");
        zipClose(zip, nullptr);
    }

    QTemporaryDir folder;
    QString path = folder.filePath(u"Ücretler.xlsx"_s);
    Workbook book, read;
    // Must be declared after `book`, which creates the sheet. The reference is valid only while
    // `book` keeps its sheets, so a test that reads a file successfully has to read it into
    // `read`.
    Worksheet& sheet = book.AddSheet(u"Sayfa"_s);
};

}  // namespace

TEST_F(WorkbookFile, SavedValuesAreReadUnchanged) {
    // Each value could be changed by careless writing: markup characters, a text that looks like a
    // formula, leading zeros, outer spaces, a control character, and "_x0041_", which XLSX readers
    // would take for an escaped "A" if it weren't escaped itself.
    const std::vector<CellValue> values = {u"Ayşe O'Ğuz <&>"_s,     u"=1+1"_s,    u"00123"_s, u" iki\r\nsatır\x01 "_s,
                                           u"<r>x</r>"_s,           u"_x0041_"_s, 1234567.89, -0.01,
                                           CellValue::Boolean(true)};
    // The values lie on the diagonal, from {0, 0} to {8, 8}, so the formula in {0, 1} and the
    // merged area from row 20 on overwrite none of them.
    for (int i = 0; i < int(values.size()); ++i) sheet.SetValue({i, i}, values[size_t(i)]);
    // AddSheet appends the number 2, so the sheet is called "İkinci 2", as the formula below
    // expects. The space in the name makes the quotes necessary there.
    book.AddSheet(u"İkinci "_s).SetValue({0, 0}, 5.0);
    sheet.SetFormula({0, 1}, CellFormula::Parse(u"='İkinci 2'!A1*2", Notation::Standard, book));
    for (const bool hasMerged : {false, true}) {  // a file with merged cells is written in another way
        if (hasMerged) sheet.Merge({{20, 0}, {21, 1}});
        WriteXlsx(book, path);
        ReadWorkbook(path, read);
        for (int i = 0; i < int(values.size()); ++i)
            EXPECT_TRUE(read.Sheet(0).Value({i, i}) == values[size_t(i)])
                << i << read.Sheet(0).Value({i, i}).AsText().toStdString();
        // This cell holds the text "=1+1", which must not have become a formula.
        EXPECT_FALSE(read.Sheet(0).Find({1, 1})->Formula());
        // The saved result was 5 * 2 = 10. Getting 12 after this change shows that the formula
        // itself was read, that it refers to the sheet in `read`, and that it is calculated again.
        read.Sheet(1).SetValue({0, 0}, 6.0);
        EXPECT_EQ(read.Sheet(0).Value({0, 1}).AsNumber(), 12);
    }
}

// Other programs may read a number's text in the file, so it must not contain rounding errors of the binary number.
TEST_F(WorkbookFile, AmountIsSavedWithItsOwnDigits) {
    // With 17 digits, this number would be written as 75.959999999999994.
    sheet.SetValue({0, 0}, 75.96);
    sheet.SetValue({0, 1}, 1.0 / 3);
    sheet.SetFormula({0, 2}, CellFormula::Parse(uR"(="Ayşe Çağlayan"&" Öztürk")"_s, Notation::Standard, book));
    // The result is a text of 22 digits. As a number it would lose its leading zeros and its last
    // digits.
    sheet.SetFormula({0, 3}, CellFormula::Parse(uR"(="0006100519"&"786457841326")"_s, Notation::Standard, book));
    WriteXlsx(book, path);
    QByteArray cells;
    ZipArchive(path, 1 << 20).Read(u"xl/worksheets/sheet1.xml"_s, [&](const QByteArray& piece) { cells += piece; });
    EXPECT_THAT(cells.toStdString(),
                AllOf(HasSubstr("<v>75.96</v>"), HasSubstr("<v>0.3333333333333333</v>"),
                      HasSubstr("<v>Ayşe Çağlayan Öztürk</v>"), HasSubstr("<v>0006100519786457841326</v>")));
}

TEST_F(WorkbookFile, NoFileIsLeftWhenDiskIsTooFull) {
    for (int row = 0; row < 5000; ++row) sheet.SetValue({row, 0}, double(row));
    for (const bool hasMerged : {false, true}) {  // a file with merged cells is written in another way
        if (hasMerged) sheet.Merge({{0, 1}, {1, 2}});
        WriteXlsx(book, path);
        // This first write shows that the workbook can be saved when the disk has room. Its file
        // must then be removed, or the last check would find it instead of a remainder of the
        // failed write.
        ASSERT_LT(ReadWholeFile(path).size(), 100'000);
        QFile::remove(path);
        // Belongs to a single pass of the loop, since the first write of the next pass has to
        // succeed.
        const FullDisk disk(100'000);
        EXPECT_THROW(WriteXlsx(book, path), EStreamError);
        EXPECT_FALSE(QFile::exists(path));
    }
}

TEST_F(WorkbookFile, SavedStylesAndPageSetupAreReadUnchanged) {
    CellStyle style{.font = {u"Courier New"_s, 12, true, true, true, true, clNavy},
                    .numberFormat = u"#,##0.00"_s,
                    .horizontal = HorizontalAlignment::Center,
                    .vertical = VerticalAlignment::Top,
                    .wordWrap = true,
                    .pattern = 1,
                    .patternColor = clYellow,
                    .formulaHidden = true,
                    .locked = false};
    style.borders[TopSide] = {LineStyle::Double, clRed};
    sheet.SetValue({1, 1}, 1.0);
    sheet.SetStyle({1, 1}, style);
    sheet.SetValue({6, 1}, u"Uzun"_s);
    sheet.SetStyle({6, 1}, {.shrinksToFit = true});
    sheet.Merge({{1, 1}, {2, 3}});
    sheet.SetSize(Axis::Columns, 1, 140);
    sheet.SetSize(Axis::Rows, 1, 40);
    // Row 4 has no cells, so this shows that a row is saved for its own properties too.
    sheet.SetHidden(Axis::Rows, 4, true);
    sheet.RowBreaks = {3};
    sheet.FrozenAt = {1, 0};
    sheet.Setup = {.header = u"&LŞirket"_s,
                   .footer = u"&R&P"_s,
                   .topMargin = 1.37,
                   .landscape = true,
                   .gridLines = true,
                   .fitsToPages = true,
                   .titles = u"$1:$2"_s};
    WriteXlsx(book, path);
    ReadWorkbook(path, read);
    const Worksheet& back = read.Sheet(0);
    EXPECT_TRUE(back.Style({1, 1}) == style);
    EXPECT_TRUE(back.Style({6, 1}).shrinksToFit);
    // Compares the whole setup, so fields that weren't set above must come back with their
    // defaults.
    EXPECT_TRUE(back.Setup == sheet.Setup);
    EXPECT_TRUE(back.MergedAreas() == sheet.MergedAreas() && back.FrozenAt == sheet.FrozenAt);
    EXPECT_EQ(back.RowBreaks, sheet.RowBreaks);
    EXPECT_EQ(back.SizeOf(Axis::Columns, 1), 140);
    EXPECT_EQ(back.SizeOf(Axis::Rows, 1), 40);
    EXPECT_TRUE(back.Line(Axis::Rows, 4).hidden);
}

TEST_F(WorkbookFile, TextAndHtmlFilesHoldShownValues) {
    sheet.SetValue({0, 0}, u"Şu <b>"_s);
    sheet.SetNumber({0, 2}, 1234.5, u"#,##0.00"_s);
    sheet.SetValue({1, 0}, u"a\tb"_s);
    sheet.SetValue({1, 1}, 0.0);
    // A font name ends up in the style sheet of the HTML file, where this one would close the
    // style element if it were written as it is.
    sheet.Format(WholeSheet, [](CellStyle& style) { style.font.name = u"</style><script>"_s; });
    WriteSeparatedText(sheet, path, u'\t', {.showsZeros = false});
    // Both lines have two separators, as the sheet has three columns. The zero in the second line
    // is left out, but its place is kept, and the text with a tab is quoted. The byte DE is "Ş" in
    // code page 1254.
    EXPECT_EQ(ReadWholeFile(path),
              "\xDEu <b>\t\t" + FormatFloat(u"#,##0.00"_s, 1234.5).toLatin1() + "\r\n\"a\tb\"\t\t\r\n");
    WriteHtml(book, path, u"<script>"_s);
    EXPECT_THAT(ReadWholeFile(path).toStdString(),
                testing::AllOf(HasSubstr(">Şu &lt;b&gt;</td>"), Not(HasSubstr("<script"))));
    // The folder "yok" doesn't exist, so the file can't be created.
    EXPECT_THROW(WriteXlsx(book, folder.filePath(u"yok/a.xlsx"_s)), EStreamError);
}

TEST_F(WorkbookFile, ForeignFileIsRecognizedByItsContent) {
    // The rows and cells have no positions, so they count from A1 on. Style 99 doesn't exist and
    // must not prevent reading. For the formula, the stored result 7 is expected.
    WriteForeignFile(
        R"x(<row><c t="s" s="99"><v>0</v></c><c><f>XIRR(A1)</f><v>7</v></c></row><row><c t="inlineStr"><is><t>b</t></is></c></row>)x");
    ReadWorkbook(path, read);
    EXPECT_EQ(read.Sheet(0).Value({0, 0}).AsText(), u"Ayşe");
    EXPECT_EQ(read.Sheet(0).Value({0, 1}).AsNumber(), 7);
    EXPECT_EQ(read.Sheet(0).Value({1, 0}).AsText(), u"b");

    // The XLS content is stored under a name that ends in .xlsx, so only its first bytes can tell
    // the format.
    WriteWholeFile(path, ReadWholeFile(OldWorkbook));
    ReadWorkbook(path, read);
    EXPECT_EQ(read.Sheet(0).Value({1, 0}).AsText(), u"Ayşe Çağlayan");
    EXPECT_TRUE(read.Sheet(0).Value({1, 1}) == CellValue(10008.5));
    EXPECT_TRUE(read.Sheet(0).Value({1, 2}) == CellValue(EncodeDate(2023, 1, 31)));
}

TEST_F(WorkbookFile, HostileFileIsRefusedAndBookKept) {
    sheet.SetValue({0, 0}, 1.0);
    // Positions outside a sheet, shared texts 1 and -1 where only 0 exists, a number that isn't
    // one, and XML that ends too early must be refused. So must sheer size: deep nesting, a text
    // of 3 MiB, and 1000 column ranges that together describe over 16 million columns. The last
    // case declares an entity that refers to a local file.
    const std::pair<QByteArray, QByteArray> cases[] = {
        {R"(<row r="2000000"/>)", {}},
        {R"(<row r="-5"><c><v>1</v></c></row>)", {}},
        {R"(<row><c r="ZZZZZZZZZZ1"><v>1</v></c></row>)", {}},
        {R"(<row><c t="s"><v>1</v></c></row>)", {}},
        {R"(<row><c t="s"><v>-1</v></c></row>)", {}},
        {"<row><c><v>on</v></c></row>", {}},
        {"<row><c>", {}},
        {QByteArray("<a>").repeated(100'000), {}},
        {"<row><c t=\"str\"><v>" + QByteArray(3 << 20, 'x') + "</v></c></row>", {}},
        {QByteArray(R"(<col min="1" max="16384"/>)").repeated(1000), {}},
        {"<row><c t=\"str\"><v>&a;</v></c></row>", R"(<!DOCTYPE w [<!ENTITY a SYSTEM "file:///etc/passwd">]>)"},
    };
    for (const auto& [cells, prolog] : cases) {
        WriteForeignFile(cells, prolog);
        // Reads into `book` itself, so that the check at the end can show that its sheet survived.
        // The message is cut, since some cases are very long.
        EXPECT_THROW(ReadWorkbook(path, book), EInvalidWorkbook) << cells.left(60).toStdString();
    }
    // An empty file and a plain text match neither format. The other two have only the first four
    // bytes of an XLSX or XLS file, so they are passed to a reader, which must refuse them.
    for (const QByteArray bytes : {"", "PK\x03\x04", "\xD0\xCF\x11\xE0", "Sicil;Ad"}) {
        WriteWholeFile(path, bytes);
        EXPECT_THROW(ReadWorkbook(path, book), EInvalidWorkbook);
    }
    EXPECT_EQ(sheet.Value({0, 0}).AsNumber(), 1);
}

TEST_F(WorkbookFile, DamagedFileNeverCrashesProgram) {
    sheet.SetValue({0, 0}, u"Ayşe"_s);
    WriteXlsx(book, path);
    // The fixed seed gives the same damage in each run, so a failure can be repeated.
    std::mt19937 random(1);
    for (const QByteArray& sound : {ReadWholeFile(path), ReadWholeFile(OldWorkbook)}) {
        int refused = 0;
        // DAMAGE_ROUNDS allows a longer search than the usual 100 rounds. Each round changes 1 to
        // 20 bytes.
        for (int round = 0; round < qEnvironmentVariable("DAMAGE_ROUNDS", u"100"_s).toInt(); ++round) {
            QByteArray bytes = sound;
            for (int hits = 1 + round % 20; hits > 0; --hits)
                bytes[qsizetype(random() % size_t(bytes.size()))] = char(random());
            QFile file(path);
            // The file is still open while it is read below, so its bytes must be flushed first.
            ASSERT_TRUE(file.open(QIODevice::WriteOnly) && file.write(bytes) > 0 && file.flush());
            try {
                ReadWorkbook(path, read);
            } catch (const EInvalidWorkbook&) {
                // Damage may also go unnoticed, so a successful read is accepted. Any exception of
                // another type leaves the test and fails it.
                ++refused;
            }
        }
        // Without a single refusal, the damage probably never reached anything that the readers
        // check.
        EXPECT_GT(refused, 0);
    }
}

TEST_F(WorkbookFile, SavedNotesAndProtectionAreReadUnchanged) {
    sheet.SetValue({0, 0}, 1500.25);
    sheet.SetValue({2, 1}, u"Ayşe"_s);
    sheet.SetNote({0, 0}, {u"<r>İki\nsatır</r>"_s, u"https://ornek.test/a?b=1#c"_s});
    // This cell has a note but no value, so it must be saved for the note alone.
    sheet.SetNote({1, 1}, {.comment = u"Boş hücre"_s});
    sheet.SetNote({2, 1}, {.link = u"mailto:ayse@ornek.test"_s});
    sheet.ProtectionPassword = u"giz"_s;
    WriteXlsx(book, path);
    ReadWorkbook(path, read);
    EXPECT_EQ(read.Sheet(0).Notes(), sheet.Notes());
    EXPECT_EQ(read.Sheet(0).Value({0, 0}), CellValue(1500.25));
    // Checks only that a password is set, not that it is the same one.
    EXPECT_TRUE(read.Sheet(0).ProtectionPassword);
}
