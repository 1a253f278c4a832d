#include "framework/forms/grid_box_rows.h"

#include "framework/data/xquery.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/thread_session.h"

namespace {

// Corrects the Turkish letters in a field name. Without AutoTranslateChar the database returns names in the Western
// code page.
QString FixTurkishLetters(QString caption) {
    caption = caption.trimmed();
    const TBasisClass& session = Session();
    if (session.AutoTranslateChar() || session.ZelvarCulture() == ncRussian || session.ZelvarCulture() == ncUkrayna)
        return caption;
    constexpr QStringView western = u"ÐÝÞðýþ", turkish = u"ĞİŞğış";
    for (qsizetype i = 0; i < western.size(); ++i) caption.replace(western[i], turkish[i]);
    return caption;
}

// Returns text 1234 of module 255 for a field named "#1234,255", and other names unchanged.
QString CaptionOfField(const QString& name) {
    const qsizetype mark = name.indexOf(u'#');
    if (mark < 0) return name;
    const QString reference = name.sliced(mark + 1);
    bool isNumber = false;
    const int textNo = reference.section(u',', 0, 0).toInt(&isNumber);
    if (!isNumber) return name;
    const int moduleNo = reference.section(u',', 1).left(5).toInt(&isNumber);
    return GetTextById(textNo, isNumber ? moduleNo : -1);
}

std::vector<TGridColumn> ColumnsOf(const TXQuery& query) {
    std::vector<TGridColumn> columns;
    for (int i = 0; i < query.GetFieldCount(); ++i) {
        const TField& field = *query.Field(i);
        columns.push_back({.Caption = CaptionOfField(field.FieldName),
                           .FieldType = field.DataType,
                           .FieldName = field.FieldName,
                           .Alignment = field.IsNumber() ? TControl::taRightJustify : TControl::taLeftJustify});
    }
    return columns;
}

QString FilteredStatement(const TZelGridBoxParams& params) {
    QString conditions;
    for (const TGridFilter& filter : params.Filters)
        if (!filter.FilterValue.isEmpty())
            conditions += u"\n AND "_s + filter.FieldName + u'=' + QuotedSQLStr(filter.FilterValue);
    return conditions.isEmpty() ? params.SQL : u"SELECT * FROM ("_s + params.SQL + u") ZGB WHERE 1=1"_s + conditions;
}

GridBoxRows ReadStatement(const TZelGridBoxParams& params) {
    TXQuery query(nullptr);
    query.RecSQL(FilteredStatement(params));
    GridBoxRows rows{params.AutoCreateColumns ? ColumnsOf(query) : params.Columns, {}};
    std::vector<const TField*> fields;
    for (TGridColumn& column : rows.columns) {
        column.Caption = FixTurkishLetters(column.Caption);
        fields.push_back(query.FieldByName(column.FieldName));
    }
    for (; !query.Eof(); query.Next()) {
        std::vector<Variant>& record = rows.records.emplace_back();
        for (const TField* field : fields) record.push_back(field->Value());
    }
    return rows;
}

GridBoxRows ReadList(const TZelGridBoxParams& params) {
    GridBoxRows rows{params.Columns, {}};
    for (const QStringList& texts : params.ListSource) {
        const auto passes = [&](const TGridFilter& filter) {
            return filter.FilterValue.isEmpty() || CompareValues(texts.value(filter.ColumnIndex), filter.FilterValue);
        };
        if (!std::ranges::all_of(params.Filters, passes)) continue;
        std::vector<Variant>& record = rows.records.emplace_back();
        for (const TGridColumn& column : rows.columns) {
            const QString text = texts.value(qsizetype(record.size()));
            record.push_back(text.isEmpty() ? Variant::Null() : ConvertToType(text, column.FieldType));
        }
    }
    return rows;
}

}  // namespace

bool CompareValues(const QString& a, const QString& b) { return CompareTextDB(a.trimmed(), b.trimmed()) == 0; }

GridBoxRows ReadGridBoxRows(const TZelGridBoxParams& params) {
    if (params.SQL.isEmpty()) return ReadList(params);
    try {
        return ReadStatement(params);
    } catch (const EAbort&) {
        throw;
    } catch (const Exception& error) {
        RaiseWarning(error.Message() + u"\r\n"_s + params.SQL);
    }
}
