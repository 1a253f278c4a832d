#pragma once

#include "framework/reports/report_selection.h"
#include "platform/data/field_type.h"
#include "platform/services/json.h"

// A column of the general report sheet, described for the web navigator.

struct SheetColumn {
    QString key;  // caption of the column's field, with or without Turkish letters
    QString defaultName;
    QString caption;  // if empty, the key is the caption
};

// To be implemented by the report form of the module that has the general report sheet.
class IGeneralReportSheet {
public:
    virtual std::vector<SheetColumn> SheetColumns() const = 0;

protected:
    ~IGeneralReportSheet() = default;
};

Json GetSheetNavigatorColumns(const ReportSelection& form, const std::vector<SheetColumn>& columns, bool isTemplate);
QString FindReportColumnName(const ReportSelection& form, const QString& ACaption, const QString& ADefault);
TFieldType FindReportColumnType(const ReportSelection& form, const QString& ACaption);
