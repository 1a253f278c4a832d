/*
 * Offers two functions to callers, one that runs a print request in XML and one that fills a
 * template. A request becomes a GraphicReportPages, which pairs the sent pages with layouts of the
 * design at once but renders a page only in PageAt. UnprintedNames renders the same requests to
 * find values that are never used.
 */
#include "framework/reports/graphic_report_library.h"

#include "framework/reports/excel_writer.h"
#include "platform/printing/print_output.h"

namespace {

QString InformationOf(const XmlElement& request, QStringView name) {
    return request.Child(u"ReportInformation").Child(name).Text();
}

FormDesign DesignOf(const XmlElement& request) {
    const QString internalName = InformationOf(request, u"InternalResName");
    return FormDesign::LoadByName(internalName.isEmpty() ? InformationOf(request, u"ResourceName") : internalName);
}

// Joins the pages of all reports into one list, in the order of the request.
std::vector<XmlElement> PagesOf(const XmlElement& request) {
    std::vector<XmlElement> pages;
    for (const XmlElement& report : request.Child(u"Reports").Children())
        std::ranges::copy(report.Children(), std::back_inserter(pages));
    return pages;
}

FormValues ValuesOf(const XmlElement& page) {
    FormValues values;
    for (const XmlElement& param : page.Children(u"Param"))
        values.Set(param.Child(u"Name").Text(), param.Child(u"Value").Text());
    return values;
}

void RaporCalistir(DataGlobal, QString request, double deltaX, double deltaY) {
    enum { ToPreview, ToPrinter };
    const GraphicReportPages document(request, deltaX, deltaY);
    // A missing or unreadable option converts to 0 and therefore opens the preview. Any number
    // other than 0 and 1 saves a PDF.
    switch (document.Information(u"PrintOption").toInt()) {
        case ToPreview: Preview(document); break;
        case ToPrinter:
            Print(document, {.asksUser = document.Information(u"PrinterSetup") == u"E",
                             .copies = document.Information(u"NumberOfCopy").toInt()});
            break;
        default: SaveAsPdf(document);
    }
}

const struct GraphicReportLibrary : OfferedLibrary {
    GraphicReportLibrary() : OfferedLibrary(GraphicReportLibraryName.toString()) {
        Export<RunGraphicReport>("RaporCalistir", RaporCalistir);
    }
} reports;

const struct TemplateLibrary : OfferedLibrary {
    TemplateLibrary() : OfferedLibrary(u"MirExcelGr.dll"_s) {
        Export<TemplateExport>(TemplateExportName, FormDesign::FillTemplate);
    }
} templates;

}  // namespace

// The design is found through the request, so `request_` must stay declared before `design_`.
GraphicReportPages::GraphicReportPages(const QString& request, double deltaX, double deltaY)
    : request_(XmlDocument::Parse(request).Root()),
      design_(DesignOf(request_)),
      shift_(QPointF(deltaX, deltaY) * PointsPerMillimetre) {
    Title = Information(u"Title");
    // A sent page is repeated for each of its layouts: three pages with two layouts each give six.
    for (const XmlElement& page : PagesOf(request_))
        for (const FormObject* layout : design_.LayoutsOf(page.Child(u"Name").Text(), page.Child(u"CloneRef").Text()))
            pages_.emplace_back(page, layout);
}

Page GraphicReportPages::PageAt(int index) const {
    const auto& [sent, layout] = pages_.at(size_t(index));
    // The values are built afresh for each call, so a page can be rendered repeatedly and in any
    // order. An index out of range throws at `at` above.
    FormValues values = ValuesOf(sent);
    Page page = design_.Render(*layout, values);
    page.MoveBy(shift_);
    return page;
}

QString GraphicReportPages::Information(QStringView name) const { return InformationOf(request_, name); }

QStringList UnprintedNames(const QString& text) {
    const XmlElement request = XmlDocument::Parse(text).Root();
    const FormDesign design = DesignOf(request);
    QStringList names;
    for (const XmlElement& page : PagesOf(request)) {
        // One set of values serves all layouts of a page, so a name is reported only if none of
        // them reads it. Being read on another page doesn't help.
        FormValues values = ValuesOf(page);
        design.Render(page.Child(u"Name").Text(), page.Child(u"CloneRef").Text(), values);
        names += values.UnreadNames();
    }
    names.removeDuplicates();
    return names;
}
