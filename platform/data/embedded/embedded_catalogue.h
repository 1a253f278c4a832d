#pragma once

#include <QHash>
#include <QSet>

#include "platform/data/dialect/sql_catalogue.h"

class Engine;

// The tables, views, functions and procedures of an open connection. Each table is read when it is first needed.
class EmbeddedCatalogue : public SqlCatalogue {
public:
    EmbeddedCatalogue(Engine& engine, const DatabaseDefinition& definition);

    const SqlTable* FindTable(const QString& database, const QString& name) override;
    const WritableView* FindView(const QString& name) const override;
    const SqlFunction* FindFunction(const QString& name) const override;
    const SqlProcedure* FindProcedure(const QString& name) const;
    void ForgetTables() { tables_.clear(); }  // call this after creating a table

private:
    std::optional<SqlTable> ReadTable(const QString& database, const QString& name);
    void SetTypesOfComputedColumns(SqlTable& view, const QString& definition);

    Engine& engine_;
    const DatabaseDefinition& definition_;
    QString ownName_;  // the file's own name, which statements may put before a table: OWN..TABLE
    QHash<QString, SqlTable> tables_;
    QHash<QString, const WritableView*> views_;
    QHash<QString, const SqlFunction*> functions_;
    QHash<QString, const SqlProcedure*> procedures_;
};
