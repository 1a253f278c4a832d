#pragma once

#include <QHash>
#include <QSet>

#include "platform/data/dialect/sql_catalogue.h"

class Engine;

// The tables, views and routines of an open connection, read when they are first asked for.
class EmbeddedCatalogue : public SqlCatalogue {
public:
    EmbeddedCatalogue(Engine& engine, const DatabaseDefinition& definition);

    const SqlTable* FindTable(const QString& database, const QString& name) override;
    const WritableView* FindView(const QString& name) const override;
    const SqlFunction* FindFunction(const QString& name) const override;
    const SqlProcedure* FindProcedure(const QString& name) const;
    void ForgetTables() { tables_.clear(); }  // after a table was made

private:
    std::optional<SqlTable> ReadTable(const QString& database, const QString& name);
    void SetTypesOfComputedColumns(SqlTable& view, const QString& definition);

    Engine& engine_;
    const DatabaseDefinition& definition_;
    QString ownName_;  // by which statements may call the file itself: OWN..TABLE
    QHash<QString, SqlTable> tables_;
    QHash<QString, const WritableView*> views_;
    QHash<QString, const SqlFunction*> functions_;
    QHash<QString, const SqlProcedure*> procedures_;
};
