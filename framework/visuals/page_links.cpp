/*
 * Handles the links of a dashboard page by turning the number in a link into a picture to save or
 * an export grid to show.
 */
#include "framework/visuals/page_links.h"

#include "framework/foundation/messages.h"
#include "platform/charts/dashboard_page.h"
#include "platform/charts/page_call.h"
#include "platform/controls/bitmap.h"
#include "platform/controls/dialogs.h"
#include "platform/services/whole_file.h"

namespace {

enum Text { DoneText = -1644, NoDataText = -6586, SaveChartText = -6605 };

TBitmap GetChartImage(TDashboardPage& page, int visual) {
    // The script must run first, because ImageExport is read right after it.
    page.ExecScript(u"ExportChartImage("_s + ToScriptLiteral(QString::number(visual)) + u')');
    return PngFromBase64(QString(page.ImageExport()).remove(u"data:image/png;base64,"_s));
}

}  // namespace

// The underscore keeps tab 1 with visual 23 ("1_23") apart from tab 12 with visual 3 ("12_3").
QString ExportKey(int tab, int visual) { return QString::number(tab) + u'_' + QString::number(visual); }

void SaveChartImage(const TBitmap& image) {
    TSaveDialog dialog;
    dialog.Title = GetTextById(SaveChartText);
    dialog.Filter = u"PNG Files (*.png)|*.png"_s;
    dialog.DefaultExt = u"png"_s;
    dialog.SetOptions(TOpenDialog::ofOverwritePrompt);
    if (!dialog.Execute()) return;
    WriteWholeFile(dialog.FileName, image.ToBytes());
    ShowMessageBox(GetTextById(DoneText), InformationMessage);
}

void FollowPageLink(TDashboardPage& page, const QString& link, const ExportEntries& entries) {
    // "Export_12" gives 12; a part that isn't a number gives 0.
    const int visual = link.section(u'_', 1).toInt();
    if (link.startsWith(u"ImageExport_")) return SaveChartImage(GetChartImage(page, visual));
    if (!link.startsWith(u"Export_")) return;
    const auto entry = entries.find(ExportKey(page.Hint.toInt(), visual));
    // A visual without stored rows, such as a gauge, opens an empty grid.
    ShowExportGrid(entry == entries.end() ? TGridData_Rec() : entry->second);
}

void NavigateToPage(TDashboardPage& page) {
    page.NoDataText = GetTextById(NoDataText);
    page.Open();
}
