#include "framework/reports/graphic_report_library.h"

#include "framework/reports/excel_writer.h"
#include "framework/reports/form_design.h"
#include "platform/printing/print_output.h"
#include "platform/services/xml.h"

namespace {

QString Information(const XmlDocument& request, QStringView name) {
    return request.Root().Child(u"ReportInformation").Child(name).Text();
}

template <class Take>
void RenderPages(const XmlDocument& request, Take take) {
    const QString internalName = Information(request, u"InternalResName");
    const FormDesign design =
        FormDesign::Named(internalName.isEmpty() ? Information(request, u"ResourceName") : internalName);
    for (const XmlElement& report : request.Root().Child(u"Reports").Children()) {
        for (const XmlElement& page : report.Children()) {
            FormValues values;
            for (const XmlElement& param : page.Children(u"Param"))
                values.Set(param.Child(u"Name").Text(), param.Child(u"Value").Text());
            take(design.Render(page.Child(u"Name").Text(), page.Child(u"CloneRef").Text(), values), values);
        }
    }
}

PageList PagesOf(const XmlDocument& request, double deltaX, double deltaY) {
    PageList document;
    document.Title = Information(request, u"Title");
    RenderPages(request, [&](std::vector<Page> pages, const FormValues&) {
        std::ranges::move(pages, std::back_inserter(document.Pages));
    });
    for (Page& page : document.Pages) page.MoveBy(QPointF(deltaX, deltaY) * PointsPerMillimetre);
    return document;
}

void RaporCalistir(DataGlobal, QString text, double deltaX, double deltaY) {
    enum { ToPreview, ToPrinter };
    const XmlDocument request = XmlDocument::Parse(text);
    const PageList document = PagesOf(request, deltaX, deltaY);
    switch (Information(request, u"PrintOption").toInt()) {
        case ToPreview: Preview(document); break;
        case ToPrinter:
            Print(document, {.asks = Information(request, u"PrinterSetup") == u"E",
                             .copies = Information(request, u"NumberOfCopy").toInt()});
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

PageList GraphicReportPages(const QString& request, double deltaX, double deltaY) {
    return PagesOf(XmlDocument::Parse(request), deltaX, deltaY);
}

QStringList UnprintedNames(const QString& request) {
    QStringList names;
    RenderPages(XmlDocument::Parse(request),
                [&](const std::vector<Page>&, const FormValues& values) { names += values.Unread(); });
    names.removeDuplicates();
    return names;
}
