#include "platform/data/embedded/embedded_catalogue.h"

#include <sqlite3.h>

#include <QFileInfo>

#include "platform/data/dialect/sql_parser.h"
#include "platform/data/dialect/sql_resolver.h"
#include "platform/data/embedded/engine.h"
#include "platform/data/embedded/engine_values.h"

EmbeddedCatalogue::EmbeddedCatalogue(Engine& engine, const DatabaseDefinition& definition)
    : engine_(engine), definition_(definition), ownName_(UpperAscii(QFileInfo(engine.Path()).completeBaseName())) {
    for (const WritableView& view : definition.views) views_.insert(UpperAscii(view.name), &view);
    for (const SqlFunction& function : definition.functions) functions_.insert(UpperAscii(function.name), &function);
    for (const SqlProcedure& procedure : definition.procedures)
        procedures_.insert(UpperAscii(procedure.name.trimmed()), &procedure);
}

const WritableView* EmbeddedCatalogue::FindView(const QString& name) const { return views_.value(UpperAscii(name)); }
const SqlFunction* EmbeddedCatalogue::FindFunction(const QString& name) const {
    return functions_.value(UpperAscii(name));
}
const SqlProcedure* EmbeddedCatalogue::FindProcedure(const QString& name) const {
    return procedures_.value(UpperAscii(name));
}

const SqlTable* EmbeddedCatalogue::FindTable(const QString& database, const QString& name) {
    const QString key = UpperAscii(database + u'.' + name);
    if (const auto known = tables_.constFind(key); known != tables_.constEnd()) return &*known;

    const QString wanted = UpperAscii(database);
    std::optional<SqlTable> table;
    if (wanted == u"SYS") {
        table = ReadTable(u"temp"_s, u"sys."_s + name);
    } else if (!definition_.attachedAs.isEmpty() && wanted == UpperAscii(definition_.attachedAs)) {
        table = ReadTable(definition_.attachedAs, name);
    } else if (wanted.isEmpty() || wanted == ownName_) {
        table = ReadTable(u"main"_s, name);
        if (!table && wanted.isEmpty() && !definition_.attachedAs.isEmpty())
            table = ReadTable(definition_.attachedAs, name);
    }
    if (!table) return nullptr;
    return &*tables_.insert(key, std::move(*table));
}

std::optional<SqlTable> EmbeddedCatalogue::ReadTable(const QString& database, const QString& name) {
    const QString master = database == u"temp" ? u"sqlite_temp_master"_s : u"sqlite_master"_s;
    EngineStatement object(engine_,
                           u"SELECT name, type, sql FROM \"%1\".%2 WHERE name=? COLLATE NOCASE AND "
                           "type IN ('table','view')"_s.arg(database, master));
    BindText(object.Handle(), 1, name);
    if (!object.Step()) return std::nullopt;

    SqlTable table{database, ColumnValue(object.Handle(), 0).ToText(), {}};
    EngineStatement columns(engine_, u"SELECT name, type, \"notnull\", pk FROM pragma_table_info(?, ?)"_s);
    BindText(columns.Handle(), 1, table.name);
    BindText(columns.Handle(), 2, database);
    int keys = 0;
    bool hasUntypedColumn = false;
    while (columns.Step()) {
        SqlColumn column;
        column.name = ColumnValue(columns.Handle(), 0).ToText();
        const QString declared = ColumnValue(columns.Handle(), 1).ToText();
        if (!declared.isEmpty()) {
            const SqlType type = SqlParser(declared).Type();
            column.type = type.field;
            column.size = type.size;
        }
        if (database == u"temp") column.type = ftString;  // these views only list names
        column.nullable = sqlite3_column_int(columns.Handle(), 2) == 0;
        if (sqlite3_column_int(columns.Handle(), 3) > 0) {
            ++keys;
            column.autoIncrement = SameName(declared, u"INTEGER");
        }
        hasUntypedColumn = hasUntypedColumn || column.type == ftUnknown;
        table.columns.push_back(column);
    }
    if (keys > 1)
        for (SqlColumn& column : table.columns) column.autoIncrement = false;
    if (hasUntypedColumn && ColumnValue(object.Handle(), 1).ToText() == u"view")
        SetTypesOfComputedColumns(table, ColumnValue(object.Handle(), 2).ToText());
    return table;
}

// The engine doesn't know the types of a view's computed columns, so this finds them by the view's statement.
void EmbeddedCatalogue::SetTypesOfComputedColumns(SqlTable& view, const QString& definition) {
    SqlToken token;
    while (!SameName(QStringView(definition).sliced(token.from, token.to - token.from), u"AS")) {
        token = NextSqlToken(definition, token.to);
        if (token.kind == SqlTokenKind::End) return;
    }
    const QString text = definition.mid(token.to);
    std::vector<SqlStatementPtr> statements = SqlParser(text).ParseBatch();
    SqlResolver(*this, text).Resolve(*statements.at(0));
    const std::vector<SqlColumn>& columns = statements[0]->select->columns;
    for (size_t i = 0; i < view.columns.size(); ++i) {
        if (view.columns[i].type != ftUnknown) continue;
        view.columns[i].type = columns.at(i).type;
        view.columns[i].size = columns[i].size;
    }
}
