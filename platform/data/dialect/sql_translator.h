#pragma once

#include <QHash>

#include "platform/data/dialect/sql_catalogue.h"
#include "platform/data/dialect/sql_token.h"
#include "platform/data/dialect/sql_writer.h"

// One statement of a batch. It is translated only when it is about to run, since it may use a table that the batch
// creates before it.
struct SqlStep {
    SqlStatementKind kind;
    SqlStatementPtr statement;  // null once it has been translated, except for a Call
    bool translated = false;
    SqlText text;
    std::vector<SqlColumn> columns;  // the columns that a Select returns
    std::vector<SqlStep> then, otherwise;
    std::shared_ptr<void> prepared;  // the engine's prepared statements
};

struct SqlBatch {
    QString text;
    std::vector<std::pair<int, QString>> fixedLiterals;  // the literals that it depends on, with their texts
    std::vector<SqlStep> steps;
    bool isHalfTranslated = false;  // a translation failed halfway, so the batch can't be used again
};

// Translates batches for SQL Server into the engine's dialect. Batches that differ only in the values of their literals
// share one translation.
class SqlTranslator {
public:
    explicit SqlTranslator(SqlCatalogue& catalogue) : catalogue_(catalogue) {}

    // `shape` belongs to `text`.
    std::shared_ptr<SqlBatch> Find(const QString& text, const SqlShape& shape);
    void Translate(SqlStep& step, SqlBatch& batch);
    void ForgetBatches() { batches_.clear(); }  // call this after the tables have changed

private:
    void TranslateStatement(SqlStep& step, const SqlBatch& batch);

    SqlCatalogue& catalogue_;
    QHash<QString, std::vector<std::shared_ptr<SqlBatch>>> batches_;
};
