/*
 * These tests build report pages with named parameters and follow them to each output: XML, a
 * preview or print job drawn from a form design, and a workbook copied from a template. The
 * fixture holds one producer with one report, and AddPage appends to that report's pages, so pages
 * must be added before output is asked for. Expected texts such as Bildirge come from the designs
 * and templates, not from the parameters, so a change to those files can break the tests.
 */
#include "framework/reports/rave_producer.h"

#include <gmock/gmock.h>

#include <QTemporaryDir>

#include "framework/reports/form_design.h"
#include "framework/reports/form_values.h"
#include "framework/reports/graphic_report_library.h"
#include "platform/printing/preview_form.h"
#include "platform/workbook/workbook_files.h"
#include "tests/support/company_session.h"
#include "tests/support/spooled_jobs.h"
#include "tests/support/user.h"

using testing::ElementsAre;

namespace {

struct GraphicReport : testing::Test {
    // The folder list is shared by the whole process. The destructor takes off its last entry, so
    // a test must leave the list as long as it found it.
    GraphicReport() {
        FormDesign::Folders() += u"framework/reports/tests"_s;
        producer.InternalResName = u"deneme"_s;
    }
    ~GraphicReport() override { FormDesign::Folders().removeLast(); }

    TReportParams& AddPage(const QString& name, const QString& cloneRef = {}) {
        TRavePage& page = *pages.Add();
        page.Name = name;
        page.CloneRef = cloneRef;
        return *page.Params();
    }
    // Writes the workbook and reads it back, so the checks see what is really in the file. Each
    // call uses the same path and refills the same book, so don't use a sheet from an earlier call
    // after a new export.
    Workbook& ExportToSpreadsheet(const QString& key, int rows, int otherRows) {
        producer.RunReportAndExportXls(key, folder.filePath(u"a.xlsx"_s), u"MirExcelGr.dll"_s, rows, otherRows);
        ReadWorkbook(folder.filePath(u"a.xlsx"_s), book);
        return book;
    }
    // Sheet, row and column count from 1 here, as in a spreadsheet, while the workbook counts from
    // 0: Text(1, 36, 2) reads sheet 0 at {35, 1}.
    QString Text(int sheet, int row, int column) { return book.Sheet(sheet - 1).Value({row - 1, column - 1}).AsText(); }

    CompanySession<> company;
    QTemporaryDir folder;
    SpooledJobs spooler;
    Workbook book;
    TZelRaveProducer producer;
    // Refers into the producer, so it must stay declared below it: members are initialised in the
    // order of declaration.
    TRavePages& pages = *producer.RaveReports()->Add()->ReportPages();
};

}  // namespace

TEST_F(GraphicReport, NumberSentWithPointIsPrintedWithComma) {
    FormValues values;
    values.Set(u"Tutar2"_s, u"21465.50"_s);
    values.Set(u"Oran"_s, u"50"_s);
    // The 2 takes the place of %, so {#Tutar%} looks up Tutar2. With # the value is formatted as a
    // number, without it the text stays as sent. A whole number gets no decimals, and an unknown
    // name gives an empty text.
    EXPECT_EQ(values.Fill(u"{#Tutar%}|{Tutar%}|{#Oran}|{#Yok}", 2), u"21.465,50|21465.50|50|");
}

TEST_F(GraphicReport, RequestKeepsOrderOfItsElements) {
    AddPage(u"On"_s).AddParam(u"Adi"_s, u"ŞĞİ <&>"_s, {.row = 5, .column = 3});
    producer.Title = u"Bildirge"_s;
    // Line ends and the space before "/>" are removed first, so only the order and content of the
    // elements count, not the layout of the XML. The cell position given to Adi does not appear in
    // it.
    EXPECT_EQ(
        producer.GetXMLData().remove(u'\r').remove(u'\n').replace(u" />"_s, u"/>"_s),
        uR"(<?xml version="1.0" encoding="windows-1254"?><ZelvarGraphicReport><ReportInformation>)"
        "<PrintOption>1</PrintOption><ResourceName/><Title>Bildirge</Title><ResourceDLL/><NumberOfCopy>1</NumberOfCopy>"
        "<InternalResName>deneme</InternalResName><PrinterSetup>H</PrinterSetup></ReportInformation><Reports><Report>"
        "<Page><Name>On</Name><IsCloneTemp/><CloneRef/><Param><Name>Adi</Name><Value>ŞĞİ &lt;&amp;&gt;</Value></Param>"
        "</Page></Report></Reports></ZelvarGraphicReport>");
}

TEST_F(GraphicReport, EachPageShowsItsValuesOnItsDesign) {
    TReportParams& first = AddPage(u"ON"_s);
    // Names are matched without regard to case and the later value wins, so ADI replaces Ali with
    // Ayşe. A value is not expanded again: {Yil} sent as Soyadi is printed as it stands. Unutulan
    // has no place on the design and must be reported as unprinted.
    for (const auto& [name, value] : {std::pair(u"Yil", u"2023"),
                                      {u"Adi", u"Ali"},
                                      {u"ADI", u"Ayşe"},
                                      {u"Soyadi", u"{Yil}"},
                                      {u"Kimlik", u"123456789012"},
                                      {u"Posta5", u"7"},
                                      {u"Evli", u"X"},
                                      {u"Kod12", u"k"},
                                      {u"Unutulan", u"u"}})
        first.AddParam(QString::fromUtf16(name), QString::fromUtf16(value));
    first.AddParam(u"Adres"_s, u"Çağlayan Mahallesi Şehit Öğretmen Sokağı "_s.repeated(5));
    AddPage(u"Page2"_s, u"Ek"_s).AddParam(u"Cocuk3"_s, u"Işıl"_s);
    const GraphicReportPages plain(producer.GetXMLData());
    const auto textsOf = [&](int page) {
        QStringList texts;
        for (const PageText& text : plain.PageAt(page).texts) texts += text.text;
        return texts;
    };
    EXPECT_THAT(textsOf(0),
                testing::IsSupersetOf({u"2023 YILI İŞE GİRİŞ BİLDİRGESİ"_s, u"Ayşe {Yil}"_s, u"X"_s, u"7"_s}));
    // The texts are joined first, so the number is also found if the design prints its digits in
    // several pieces.
    EXPECT_TRUE(textsOf(0).join(u"").contains(u"123456789012"));
    EXPECT_THAT(textsOf(1), ElementsAre(u"Çocuğun adı"_s, u"Işıl"_s));
    EXPECT_THAT(UnprintedNames(producer.GetXMLData()), ElementsAre(u"Unutulan"_s));

    producer.PrintOption = TZelRaveProducer::rpoPrintPreview;
    // The shift is given in millimetres and the page is measured in points: 2.54 mm is a tenth of
    // an inch, or 7.2 points.
    producer.UserDeltaX = 2.54;
    Answers answers;
    // The answer must be registered before RunReport, because the preview is shown during that
    // call.
    answers.Form([&](TForm& form) {
        const Page& shown = dynamic_cast<TPreviewForm&>(form).Paper->ShownPage();
        EXPECT_NEAR(shown.texts[0].place.left() - plain.PageAt(0).texts[0].place.left(), 7.2, 0.001);
        KeepPicture(form, "graphic_form");
    });
    producer.RunReport();

    producer.PrintOption = TZelRaveProducer::rpoPrint;
    producer.NumberOfCopy = 3;
    producer.RunReport();
    // Three copies make one job with a copy count of 3, and the preview before it has sent no job.
    ASSERT_EQ(spooler.Jobs.size(), 1u);
    EXPECT_EQ(spooler.Jobs[0].copies, 3);
}

TEST_F(GraphicReport, MissingDesignOrMisspeltPropertyRaisesError) {
    AddPage(u"On"_s);
    EXPECT_THROW(ExportToSpreadsheet(u"Yok"_s, 31, 0), Exception);
    // The template exists this time, but the target folder does not, so the error comes from
    // writing the file.
    EXPECT_THROW(producer.RunReportAndExportXls(u"Tek"_s, folder.filePath(u"yok/a.xlsx"_s), u"MirExcelGr.dll"_s, 31, 0),
                 EStreamError);
    AddPage(u"Arka"_s);
    EXPECT_THROW(producer.RunReport(), Exception);
    producer.InternalResName = u"Yok"_s;
    EXPECT_THROW(producer.RunReport(), Exception);
    // Each text is put into an otherwise valid page: an unknown object, an unknown property, and a
    // Column placed directly in a Page.
    for (const auto* inner : {u"object Feld end", u"object Field Capton = 'a' end", u"object Column end"})
        EXPECT_THROW(FormDesign(u"object Design object Page %1 end end"_s.arg(QStringView(inner)), {}), EFormError);
}

TEST_F(GraphicReport, EachPageIsWrittenToEmptyCopyOfTemplate) {
    AddPage(u"On"_s).AddParam(u"Adi"_s, u"Ali"_s, {.row = 6, .column = 1});
    AddPage(u"On"_s).AddParam(u"Adi"_s, u"Can"_s, {.row = 5, .column = 3}, {.row = 5, .column = 2});
    AddPage(u"On"_s).AddParam(u"Adi"_s, u"Ece"_s, {.row = 5, .column = 3});
    const Worksheet& sheet = ExportToSpreadsheet(u"Tek"_s, 31, 0).Sheet(0);
    // With 31 rows to a copy, the second starts at row 32 and the third at row 63. Row 5 therefore
    // becomes 31 + 5 = 36 for Can and 62 + 5 = 67 for Ece. Can is expected in column 2, the second
    // of its two places. Row 68 is row 6 of the third copy and must be empty, or Ali would have
    // been carried over from the first.
    EXPECT_THAT((QStringList{Text(1, 6, 1), Text(1, 36, 2), Text(1, 63, 1), Text(1, 67, 3), Text(1, 68, 1)}),
                ElementsAre(u"Ali"_s, u"Can"_s, u"Bildirge"_s, u"Ece"_s, u""_s));
    EXPECT_EQ(sheet.RowBreaks, (std::set{31, 62}));
    EXPECT_EQ(sheet.MergedAreas().size(), 3u);
    EXPECT_TRUE(sheet.Style({66, 0}).HasBorder());

    // Now later pages go to the second sheet, 10 rows apart: Can stays at row 5 and Ece comes to
    // 10 + 5 = 15.
    ExportToSpreadsheet(u"Cift"_s, 31, 10);
    EXPECT_THAT((QStringList{Text(1, 6, 1), Text(2, 5, 2), Text(2, 11, 1), Text(2, 15, 3), Text(2, 15, 2)}),
                ElementsAre(u"Ali"_s, u"Can"_s, u"Devam"_s, u"Ece"_s, u""_s));
}
