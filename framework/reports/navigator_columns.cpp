/*
 * Describes the columns of a report sheet as JSON, in one form for templates and another for data.
 * A column is tied to a field of the selection form through its key, which is compared with the
 * field captions; the field then supplies the type and the database name.
 */
#include "framework/reports/navigator_columns.h"

namespace {

constexpr int SearchedFieldCount = 500;

// Compares each caption first as it is, then with the listed Turkish letters replaced: "Şube" is
// found as "Şube" or "Sube". `wanted` itself isn't changed. The first match wins.
std::optional<int> FindFieldByCaption(const ReportSelection& form, const QString& wanted) {
    // Letters at the same position belong together, so both texts must have equal length.
    constexpr QStringView turkish = u"İıŞşĞğÖö", plain = u"IiSsGgOo";
    for (int field = 0; field < SearchedFieldCount; ++field) {
        QString caption = form.GetColumnNames_Log(field);
        if (caption == wanted) return field;
        for (qsizetype i = 0; i < turkish.size(); ++i) caption.replace(turkish[i], plain[i]);
        if (caption == wanted) return field;
    }
    return std::nullopt;
}

struct TypeNames {
    const char* inTemplate;
    const char* inData;
};

TypeNames TypeNamesOf(TFieldType type) {
    constexpr int shortInteger = 43, byte = 44;
    switch (int(type)) {
        case ftSmallint:
        case ftInteger:
        case ftWord:
        case shortInteger:
        case byte: return {"System.Int32", "Integer"};
        case ftFloat:
        case ftCurrency: return {"System.Double", "Double"};
        case ftDateTime: return {"System.DateTime", "DateTime"};
        // A column whose field wasn't found has ftUnknown and is therefore described as text.
        default: return {"System.String", "Text"};
    }
}

}  // namespace

// The default is converted to upper case as well.
QString FindReportColumnName(const ReportSelection& form, const QString& ACaption, const QString& ADefault) {
    const auto field = FindFieldByCaption(form, ACaption);
    return UpperAscii(field ? form.GetColumnNames(*field) : ADefault);
}

TFieldType FindReportColumnType(const ReportSelection& form, const QString& ACaption) {
    const auto field = FindFieldByCaption(form, ACaption);
    return field ? TFieldType(form.GetColumnDataTypes(*field)) : ftUnknown;
}

Json GetSheetNavigatorColumns(const ReportSelection& form, const std::vector<SheetColumn>& columns, bool isTemplate) {
    Json result = Json::array();
    for (const SheetColumn& column : columns) {
        const QString caption = column.caption.isEmpty() ? column.key : column.caption;
        const TypeNames type = TypeNamesOf(FindReportColumnType(form, column.key));
        // `Index` is the number of columns already in the result, so the first column gets 0.
        result.push_back(isTemplate ? Json{{"Caption", caption},
                                           {"Index", result.size()},
                                           {"FieldType", type.inTemplate},
                                           {"FieldName", FindReportColumnName(form, column.key, column.defaultName)}}
                                    : Json{{"name", caption}, {"type", type.inData}});
    }
    return result;
}
