#pragma once

#include "framework/foundation/library_slots.h"
#include "framework/reports/form_design.h"
#include "platform/services/xml.h"

// Prints the forms that TZelRaveProducer asks for, and has their spreadsheet templates.

constexpr QStringView GraphicReportLibraryName = u"ZelGrpRp.DLL";
using RunGraphicReport = void(DataGlobal session, QString request, double deltaX, double deltaY);

// The pages of a request, shifted by so many millimetres. One is drawn when it is asked for, so that the first of
// thousands is seen at once.
class GraphicReportPages : public PrintDocument {
public:
    // Raises for a design, or a page of it, that isn't there.
    explicit GraphicReportPages(const QString& request, double deltaX = 0, double deltaY = 0);
    GraphicReportPages(const GraphicReportPages&) = delete;

    int PageCount() const override { return int(pages_.size()); }
    Page PageAt(int index) const override;
    QString Information(QStringView name) const;

private:
    const XmlElement request_;
    const FormDesign design_;
    const QPointF shift_;
    std::vector<std::pair<XmlElement, const FormObject*>> pages_;  // with their layouts in the design
};

// For the test of a program: the values of its request that no page shows and the design doesn't name as ExportOnly.
QStringList UnprintedNames(const QString& request);
