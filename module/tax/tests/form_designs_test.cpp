/*
 * Fills the design of the allowance list with values for twenty employees and checks that each
 * value has a field to be printed in. The same parameters are then shown in the preview and
 * exported to a workbook, from which two cells are read back. The handler for the preview has to
 * be registered before the report runs, because the preview opens during the run.
 */
#include <gmock/gmock.h>

#include <QTemporaryDir>

#include "platform/controls/form.h"
#include "framework/reports/form_design.h"
#include "framework/reports/graphic_report_library.h"
#include "framework/reports/rave_producer.h"
#include "platform/workbook/workbook_files.h"
#include "tests/support/company_session.h"
#include "tests/support/user.h"

TEST(FormDesigns, AllowanceListHasFieldsForAFullPage) {
    const CompanySession<> company;
    const QTemporaryDir folder;
    TZelRaveProducer producer;
    producer.InternalResName = u"AsgariGecimIndirimi"_s;
    producer.PrintOption = TZelRaveProducer::rpoPrintPreview;
    TReportParams& params = *producer.RaveReports()->Add()->ReportPages()->Add()->Params();
    params.AddParam(u"YillilkBrut"_s, u"42930.00"_s, {.row = 3, .column = 4});
    params.AddParam(u"Yili"_s, u"2021"_s, {.row = 3, .column = 17});
    // The employees take up rows 7 to 26, so the totals stand in row 27: 20 × 21,465 = 429,300 and
    // 20 × 268.31 = 5,366.20.
    params.AddParam(u"MatrahToplam"_s, u"429300.00"_s, {.row = 27, .column = 4});
    params.AddParam(u"TutarToplam"_s, u"5366.20"_s, {.row = 27, .column = 6});
    for (int i = 1; i <= 20; ++i) {
        const QString number = QString::number(i);
        params.AddParam(u"Sira"_s + number, number);
        params.AddParam(u"AdiSoyadi"_s + number, u"Ayşe Gülşah Çağlayanoğlu Büyükşekerci"_s,
                        {.row = i + 6, .column = 2});
        params.AddParam(u"Oran"_s + number, u"50"_s, {.row = i + 6, .column = 3});
        params.AddParam(u"Matrah"_s + number, u"21465.00"_s, {.row = i + 6, .column = 4});
        params.AddParam(u"Tutar"_s + number, u"268.31"_s, {.row = i + 6, .column = 6});
        for (int month = 1; month <= 12; ++month) {
            params.AddParam(u"A%1_%2"_s.arg(month).arg(i), u"268.31"_s, {.row = i + 6, .column = month + 6});
            params.AddParam(u"A%1_Toplam"_s.arg(month), u"5366.20"_s, {.row = 27, .column = month + 6});
        }
    }
    EXPECT_THAT(UnprintedNames(producer.GetXMLData()), testing::IsEmpty());

    Answers answers;
    answers.Form([](TForm& preview) { KeepPicture(preview, "AsgariGecimIndirimi"); });
    producer.RunReportAndExportXls(u"AsgariGecimIndirimi"_s, folder.filePath(u"a.xlsx"_s), u"MirExcelGr.dll"_s, 29, 0);
    Workbook book;
    ReadWorkbook(folder.filePath(u"a.xlsx"_s), book);
    // The parameters count rows and columns from 1, the workbook from 0. The cell {6, 17} is
    // therefore row 7, column 18: December of the first employee. The heading above it isn't among
    // the parameters and comes from the design.
    EXPECT_EQ(book.Sheet(0).Value({5, 17}).AsText(), u"Aralık");
    EXPECT_EQ(book.Sheet(0).Value({6, 17}).AsText(), u"268.31");
}
