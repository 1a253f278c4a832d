#include "framework/grids/grid_query.h"

#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/grids/str_column.h"
#include "platform/runtime/number_text.h"
#include "platform/runtime/string_list.h"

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

QString KeyTextOf(const TXQuery& query) {
    QStringList lines;
    for (const Variant& value : KeyOf(query, KeyFieldsOf(query))) lines.append(value.ToText());
    return lines.join(u"\r\n"_s);
}

void TakeConnection(TXQuery& query, const TXQuery& from) {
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

QString GridText(const TField& field, const TCustomStrColumn* column) {
    switch (field.DataType) {
        case ftSmallint:
        case ftInteger:
        case ftFloat:
            if (column) return column->NumberText(field.AsFloat());
            return field.DisplayText();
        case ftDateTime:
            if (field.AsDateTime() <= 0) return u" "_s;
            return field.DisplayText();
        case ftBlob: return field.AsString();
        default: return field.DisplayText();
    }
}

QString TitleSearch::Condition(const QString& text) const {
    const auto from = [this](const QString& value) { return u" Where "_s + column + u">="_s + value; };
    switch (type) {
        case ftString: return u" Where "_s + column + u" LIKE "_s + QuotedSQLStr(u'%' + text + u'%');
        case ftSmallint:
        case ftInteger:
        case ftWord:
            if (const auto number = ParseInt(text.trimmed())) return from(QString::number(*number));
            return {};
        case ftFloat:
            if (const auto number = ParseFloat(text.trimmed()))
                return from(FloatToText(*number, FormatSettings::Invariant()));
            return {};
        case ftDate:
        case ftDateTime:
            if (const auto date = ParseDate(text.trimmed())) return from(QuotedSQLStr(DateToDBStr(*date)));
            return {};
        default: return {};
    }
}

void TitleSearch::Find(const QString& text) const {
    const QString condition = text.trimmed().isEmpty() ? QString() : Condition(text);
    if (condition.isEmpty()) return;
    TXQuery found(nullptr);
    TakeConnection(found, query);
    TStrings& sql = *found.SQL();
    sql.Add(u"Select "_s);
    if (query.DataBaseType() == dtMsSQL) sql.Add(u"Top 1"_s);
    const QStringList keys = KeyFieldsOf(query);
    for (const QString& key : keys) {
        if (key != keys.first()) sql.Add(u","_s);
        sql.Add(key);
    }
    sql.Add(u" From "_s + table);
    sql.Add(condition);
    if (!filter.trimmed().isEmpty()) sql.Add(u"And ("_s + filter + u')');
    found.Open();
    if (!found.Found()) return;
    if (!query.FindKey(KeyOf(found, keys))) ShowMessageBox(GetTextById(1429, 255), ErrorMessage);
}
