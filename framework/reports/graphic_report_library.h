#pragma once

#include "framework/foundation/library_slots.h"
#include "framework/reports/form_design.h"
#include "platform/services/xml.h"

// The library that prints the forms of TZelRaveProducer.

constexpr QStringView GraphicReportLibraryName = u"ZelGrpRp.DLL";
using RunGraphicReport = void(DataGlobal session, QString request, double deltaX, double deltaY);

// The pages of a print request, shifted by `deltaX` and `deltaY` millimetres. Each page is laid out only when it is
// needed, so that the first of thousands appears at once.
class GraphicReportPages : public PrintDocument {
public:
    // Raises an error if the design, or one of the requested pages, doesn't exist.
    explicit GraphicReportPages(const QString& request, double deltaX = 0, double deltaY = 0);
    GraphicReportPages(const GraphicReportPages&) = delete;

    int PageCount() const override { return int(pages_.size()); }
    Page PageAt(int index) const override;
    QString Information(QStringView name) const;

private:
    const XmlElement request_;
    const FormDesign design_;
    const QPointF shift_;
    std::vector<std::pair<XmlElement, const FormObject*>> pages_;  // each page with its layout in the design
};

// For tests: returns the names of the values in `request` that no page shows and that the design doesn't list as
// ExportOnly.
QStringList UnprintedNames(const QString& request);
