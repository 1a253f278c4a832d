#pragma once

#include "platform/data/embedded/definition.h"

struct SqlTable {
    QString database;  // the engine's name for it, such as main or ZELVAR
    QString name;
    std::vector<SqlColumn> columns;
};

// Describes the open database to the translator. Names ignore case.
class SqlCatalogue {
public:
    virtual ~SqlCatalogue() = default;
    // Finds a table or view. An empty `database` means any. Returns null when there is none.
    virtual const SqlTable* FindTable(const QString& database, const QString& name) = 0;
    virtual const WritableView* FindView(const QString& name) const = 0;
    virtual const SqlFunction* FindFunction(const QString& name) const = 0;
};
