/*
 * Shows a single visual in a modal window with a browser page. FormCreate loads the page, and its
 * completion makes the engine create the widget first and then fill it from the data set. Links of
 * the page are followed with the export entries collected while filling.
 */
#include "framework/visuals/custom_grafik.h"

#include "platform/charts/dashboard_page.h"
#include "framework/visuals/custom_grafik.form.inc"

void ShowCustomGrafik(TComponent* owner, const TYerlesim& item, const VisualRestrictions* filters) {
    const std::unique_ptr<TForm> window(CreateComponent<TFrmCustomGrafik>(owner, item, filters));
    window->ShowModal();
}

// With filters, the engine loads the visuals that they name, and the item supplies only the id to
// show.
TFrmCustomGrafik::TFrmCustomGrafik(TComponent* owner, const TYerlesim& item, const VisualRestrictions* filters)
    : TZelForm(owner), Engine(filters ? TDWEngine(*filters) : TDWEngine(item)), FGorselId(item.Gorsel->INCKEYNO) {}

void TFrmCustomGrafik::FormCreate(TObject*) { NavigateToPage(*CustomBrowser); }

void TFrmCustomGrafik::CustomBrowserDocumentComplete(TObject*) {
    CustomBrowser->ExecScript(Engine.InitWidgetStr(FGorselId));
    CustomBrowser->Repaint();
    // Ends the loading sign before the query, because the page isn't painted again until the query has ended, and that
    // may fail.
    CustomBrowser->ExecScript(u"ToggleLoading(%1,false)"_s.arg(FGorselId));
    CustomBrowser->ExecScript(Engine.AddWidgetStr(0, FGorselId, false, ExportDataList));
}

void TFrmCustomGrafik::CustomBrowserLink(TObject*, const QString& link) {
    FollowPageLink(*CustomBrowser, link, ExportDataList);
}

#include "moc_custom_grafik.cpp"
