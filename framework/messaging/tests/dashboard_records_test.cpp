/*
 * Tests how chart data reaches the export grid, how delimited text is split and which image format
 * is read from Base64.
 */
#include "framework/messaging/dashboard/dashboard_records.h"

#include "framework/forms/zel_grid_box.h"
#include "framework/messaging/tests/messaging_company.h"
#include "platform/runtime/string_list.h"

using DashboardRecords = MessagingCompany;

TEST_F(DashboardRecords, ExportGridHidesUnusedConfigurationColumn) {
    user.Form([](TForm& form) {
        const TZelGridBoxParams& box = dynamic_cast<TfrmZelGridBox&>(form).Params();
        EXPECT_EQ(box.Caption, u"Grafik Verileri");
        EXPECT_TRUE(box.Columns.at(0).Visible);
        EXPECT_FALSE(box.Columns.at(1).Visible);
        EXPECT_EQ(box.ListSource, (std::vector<QStringList>{{u"A=1; B"_s, u"K"_s, u"5"_s}, {u"C"_s}}));
    });
    // The handler above runs while this call shows the grid. The empty second row is missing from
    // ListSource, and the short last row isn't padded.
    ShowExportGrid({{u"Bölüm"_s, u"Yapılandırma Kodu"_s, u"Tutar"_s}, {{u"A=1; B"_s, u"K"_s, u"5"_s}, {}, {u"C"_s}}});
}

TEST_F(DashboardRecords, TextSplitsOnlyAtDelimiterAndOnlyPngIsRead) {
    TStringList parts;
    parts.Add(u"eski"_s);
    SplitDelimitedText(u';', u"a b; \"c\";"_s, parts);
    // The old entry is gone, blanks and quotes are kept, and the closing semicolon yields an empty
    // last part.
    EXPECT_THAT(parts.ToList(), testing::ElementsAre(u"a b", u" \"c\"", u""));

    TBitmap image;
    image.SetSize(3, 2);
    EXPECT_EQ(PngFromBase64(QString::fromLatin1(image.ToBytes().toBase64())).Width(), 3);
    EXPECT_THROW(PngFromBase64(QString::fromLatin1(image.ToBytes("BMP").toBase64())), EInvalidGraphic);
}
