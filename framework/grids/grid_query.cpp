#include "framework/grids/grid_query.h"

#include "framework/foundation/amounts.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/grids/str_column.h"
#include "platform/runtime/grouped_number.h"
#include "platform/runtime/number_text.h"
#include "platform/runtime/string_list.h"

QString StripTablePrefix(const QString& field) {
    return field.contains(u'.') ? field.section(u'.', 1).trimmed() : field;
}

QStringList KeyFieldsOf(const TXQuery& query) {
    QStringList fields;
    for (const QString& line : query.MasterFields()->ToList())
        if (!line.trimmed().isEmpty() && !line.startsWith(u'*')) fields.append(line.trimmed());
    return fields;
}

RecordKey KeyOf(const TXQuery& query, const QStringList& fields) {
    RecordKey key;
    for (const QString& name : fields) {
        const TField* const field = query.FindField(name);
        key.push_back(!field || query.IsNull(field) ? Variant::Null() : field->Value());
    }
    return key;
}

bool IsSameKey(const RecordKey& a, const RecordKey& b) {
    return std::ranges::equal(a, b, [](const Variant& x, const Variant& y) {
        return x.IsNothing() == y.IsNothing() && CompareAsDatabase(x.ToText(), y.ToText()) == 0;
    });
}

void CopyConnectionSettings(TXQuery& query, const TXQuery& from) {
    query.DefaultDataBase = from.DefaultDataBase;
    query.ReportQuery = false;
    if (from.DefaultDataBase) return;
    query.SetDataBaseType(from.DataBaseType());
    query.SetDataBaseName(from.DataBaseName());
    query.SetUserName(from.UserName());
    query.SetPassWord(from.PassWord());
    query.SetDBHostName(from.DBHostName());
    query.SetZelvarProgram(from.ZelvarProgram());
}

void CopySourceSettings(TXQuery& query, const TXQuery& source, const QString& gridName) {
    CopyConnectionSettings(query, source);
    query.SuppFieldCount = source.SuppFieldCount;
    query.SuppTableName = source.SuppTableName;
    query.TableName = gridName.startsWith(u"HRIntGrid_") ? source.TableName : QString();
    if (source.MasterFields()->Count() > 0) query.MasterFields()->Assign(source.MasterFields());
}

void RaiseOpeningFailed(const Exception& error) { RaiseWarning(u"XGrid - Open \r\n"_s + error.Message()); }

QString GridCellText(const TField& field, const TCustomStrColumn* column) {
    switch (field.DataType) {
        case ftSmallint:
        case ftInteger:
        case ftFloat: return column ? column->NumberText(field.AsFloat()) : FormatFloatText(field.AsFloat(), -1);
        case ftDateTime:
            if (field.AsDateTime() <= 0) return u" "_s;
            return field.DisplayText();
        case ftBlob: return field.AsString();
        default: break;
    }
    const QString text = field.DisplayText();
    if (column && column->YesNo && !text.trimmed().isEmpty()) return text.startsWith(u'E') ? u"Evet"_s : u"Hayır"_s;
    return text;
}

QString ColumnSearch::Condition(const QString& text) const {
    const QString number =  // typed as the column shows it, perhaps with thousand separators
        IsGroupedByThousands(text) ? QString(text).remove(ProcessFormat().thousandSeparator) : text;
    const auto from = [this](const QString& value) { return u" Where "_s + Value() + u">="_s + value; };
    switch (type) {
        case ftString:
        case ftFixedChar:
        case ftWideString: return u" Where "_s + column + u" LIKE "_s + QuotedSQLStr(u'%' + text + u'%');
        case ftSmallint:
        case ftInteger:
        case ftWord:
        case ftAutoInc:
            if (const auto value = ParseInt(number.trimmed())) return from(QString::number(*value));
            return {};
        case ftFloat:
        case ftCurrency:
            if (const auto value = ParseFloat(number.trimmed()))
                return from(FloatToText(*value, FormatSettings::Invariant()));
            return {};
        case ftDate:
        case ftDateTime:
            if (const auto date = ParseDate(text.trimmed())) return from(QuotedSQLStr(DateToDBStr(*date)));
            return {};
        default: return {};
    }
}

// The grid shows a missing number as 0, so the search treats it as 0, too.
QString ColumnSearch::Value() const { return IsNumberType(type) ? u"COALESCE(%1,0)"_s.arg(column) : column; }

RecordKey ColumnSearch::FindInTable(const QString& text) const {
    const QString condition = Condition(text);
    if (condition.isEmpty()) return {};
    const QStringList keys = KeyFieldsOf(query);
    TXQuery found(nullptr);
    CopyConnectionSettings(found, query);
    TStrings& sql = *found.SQL();
    sql.Add(u"Select "_s);
    if (query.DataBaseType() == dtMsSQL) sql.Add(u"Top 1"_s);
    for (const QString& key : keys) {
        if (key != keys.first()) sql.Add(u","_s);
        sql.Add(key);
    }
    sql.Add(u" From "_s + table);
    sql.Add(condition);
    if (!filter.trimmed().isEmpty()) sql.Add(u"And ("_s + filter + u')');
    if (IsNumberType(type) || type == ftDate || type == ftDateTime) sql.Add(u" Order By "_s + Value());
    try {
        found.Open();
    } catch (const EZelDataBaseError&) {
        return {};  // the column is joined or calculated, so the table doesn't have it
    }
    return found.Found() ? KeyOf(found, keys) : RecordKey();
}

void ColumnSearch::Find(const QString& text, const std::function<RecordKey()>& findInGrid,
                        const std::function<bool()>& mayLeaveRecord) const {
    if (text.trimmed().isEmpty() || KeyFieldsOf(query).isEmpty() || table.isEmpty()) return;
    RecordKey key = FindInTable(text);
    if (key.empty()) key = findInGrid();
    if (!key.empty() && !mayLeaveRecord()) return;
    if (key.empty() || !query.FindKey(key)) ShowMessageBox(GetTextById(1429, 255), ErrorMessage);
}
