#pragma once

#include "framework/reports/report_selection.h"
#include "platform/data/field_type.h"
#include "platform/services/json.h"

// The columns of the general report sheet, as the web navigator is told of them.

struct SheetColumn {
    QString key;  // the caption of its field, with or without Turkish letters
    QString defaultName;
    QString caption;  // the key when it is empty
};

// For the report form of the module that has that sheet.
class IGeneralReportSheet {
public:
    virtual std::vector<SheetColumn> SheetColumns() const = 0;

protected:
    ~IGeneralReportSheet() = default;
};

Json GetSheetNavigatorColumns(const ReportSelection& form, const std::vector<SheetColumn>& columns, bool isTemplate);
QString FindReportColumnName(const ReportSelection& form, const QString& ACaption, const QString& ADefault);
TFieldType FindReportColumnType(const ReportSelection& form, const QString& ACaption);
