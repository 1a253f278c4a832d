#pragma once

#include "framework/foundation/library_slots.h"
#include "platform/printing/page.h"

// Prints the forms that TZelRaveProducer asks for, and has their spreadsheet templates.

constexpr QStringView GraphicReportLibraryName = u"ZelGrpRp.DLL";
using RunGraphicReport = void(DataGlobal session, QString request, double deltaX, double deltaY);

// The pages of a request, shifted by so many millimetres. Raises for a design, or a page of it, that isn't there.
PageList GraphicReportPages(const QString& request, double deltaX = 0, double deltaY = 0);

// For the test of a program: the values of its request that no page shows and the design doesn't name as ExportOnly.
QStringList UnprintedNames(const QString& request);
