#pragma once

#include "platform/data/embedded/definition.h"

struct SqlTable {
    QString database;  // the engine's word: main, ZELVAR
    QString name;
    std::vector<SqlColumn> columns;
};

// What the translator must know of the open database. Names ignore case.
class SqlCatalogue {
public:
    virtual ~SqlCatalogue() = default;
    // A table or view; an empty database means any. Null when there is none.
    virtual const SqlTable* FindTable(const QString& database, const QString& name) = 0;
    virtual const WritableView* FindView(const QString& name) const = 0;
    virtual const SqlFunction* FindFunction(const QString& name) const = 0;
};
