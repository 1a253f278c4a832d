/*
 * Brings the tables of an existing file to the form that a definition describes. The definition's
 * script runs in an empty database in memory, and the same query then reads both databases, so
 * that their tables can be compared by name and statement. Missing tables and columns are added
 * first, then the upgrades run, and only then are tables rebuilt that still differ. This order
 * lets an upgrade fill new columns from old ones, and the rebuild copies the rows as the upgrade
 * left them.
 */
#include "platform/data/embedded/table_upgrade.h"

#include <QStringList>
#include <algorithm>

#include "platform/data/dialect/sql_errors.h"
#include "platform/data/embedded/engine_values.h"
#include "platform/data/embedded/server_functions.h"

namespace {

struct Column {
    QString name;
    QString declaration;  // its type and default
};

struct Table {
    QString name;
    QString statement;  // the statement that created it
    std::vector<Column> columns;

    // Compares only names. A changed type or constraint shows in the statement instead.
    bool Has(const Column& column) const {
        return std::ranges::any_of(columns, [&](const Column& own) { return SameName(own.name, column.name); });
    }
};

using Tables = std::map<QString, Table>;  // the key is the name in capitals

QString QuoteName(const QString& name) { return u'"' + name + u'"'; }

Tables ReadTables(Engine& engine) {
    Tables tables;
    // Gives one row for each column, in the order of the table. The declaration is put together
    // from type and default, such as "int DEFAULT 0", or just "int" when there is no default.
    EngineStatement rows(engine,
                         u"SELECT T.name, T.sql, C.name, C.type || ifnull(' DEFAULT ' || C.dflt_value, '') "
                         "FROM main.sqlite_master T, pragma_table_info(T.name, 'main') C "
                         "WHERE T.type='table' AND T.name NOT GLOB 'sqlite_*' ORDER BY T.rowid, C.cid"_s);
    while (rows.Step()) {
        const auto text = [&](int column) { return ColumnValue(rows.Handle(), column).ToText(); };
        Table& table = tables[UpperAscii(text(0))];
        // The first row of a table also brings its name and statement; later rows only add
        // columns.
        if (table.columns.empty()) table = {text(0), text(1)};
        table.columns.push_back({text(2), text(3)});
    }
    return tables;
}

Tables ReadTables(const DatabaseDefinition& definition) {
    Engine model(u":memory:"_s, {});
    // The script may use the collation and the functions, so they must exist before it runs.
    RegisterServerFunctions(model);
    model.Run(definition.tables);
    return ReadTables(model);
}

void AddMissingTablesAndColumns(Engine& engine, const Tables& wanted) {
    const Tables stored = ReadTables(engine);
    for (const auto& [key, table] : wanted) {
        const auto found = stored.find(key);
        if (found == stored.end()) {
            // The statement creates the table with all its columns, so there is nothing to add.
            engine.Run(table.statement);
            continue;
        }
        for (const Column& column : table.columns)
            if (!found->second.Has(column))
                engine.Run(u"ALTER TABLE %1 ADD %2 %3"_s.arg(QuoteName(table.name), QuoteName(column.name),
                                                             column.declaration));
    }
}

// Creates a table again with its rows. The rows keep their rowid, and AUTOINCREMENT continues where it was.
void RebuildTable(Engine& engine, const Table& stored, const Table& wanted) {
    // The rowid is copied by name, as the new table would otherwise number its rows again.
    QStringList names{u"rowid"_s};
    for (const Column& column : stored.columns) {
        // This is checked before the first change to the table, since a column without a
        // counterpart would lose its contents.
        if (!wanted.Has(column))
            RaiseSqlError(948,
                          u"Veritabanı programın başka bir sürümüyle oluşturulmuş, sistem yöneticinize başvurunuz; "
                          "%1.%2 alanı bu sürümde yok: %3"_s.arg(stored.name, column.name, engine.Path()));
        names.append(QuoteName(column.name));
    }
    const QString table = QuoteName(wanted.name);
    // With the legacy setting and foreign keys off, references in other tables keep the old name
    // and so point to the new table afterwards. Otherwise SQLite would change them to "former".
    engine.Run(
        u"PRAGMA legacy_alter_table=ON; ALTER TABLE %1 RENAME TO former; PRAGMA legacy_alter_table=OFF"_s.arg(table));
    engine.Run(wanted.statement);
    // Renaming has moved the counter to "former", and dropping that table would delete it. Taken
    // over, it prevents numbers from being used twice: if row 10 was the last and has been
    // deleted, the next one is still 11.
    if (wanted.statement.contains(u"AUTOINCREMENT"_s, Qt::CaseInsensitive))
        engine.Run(u"UPDATE sqlite_sequence SET name='%1' WHERE name='former'"_s.arg(wanted.name));
    engine.Run(u"INSERT INTO %1 (%2) SELECT %2 FROM former; DROP TABLE former"_s.arg(table, names.join(u',')));
}

}  // namespace

void UpgradeTables(Engine& engine, const DatabaseDefinition& definition, int version) {
    const Tables wanted = ReadTables(definition);
    AddMissingTablesAndColumns(engine, wanted);
    // The upgrade at index version - 1 leads from that version to the next. A file of version 3
    // and a definition of version 5 run those at index 2 and 3.
    for (; version < definition.version; ++version) engine.Run(definition.upgrades.at(size_t(version) - 1));
    const Tables stored = ReadTables(engine);
    // simplified() makes line breaks and repeated spaces equal, so a different layout alone
    // doesn't cause a rebuild.
    for (const auto& [key, table] : wanted)
        if (stored.at(key).statement.simplified() != table.statement.simplified())
            RebuildTable(engine, stored.at(key), table);
}
