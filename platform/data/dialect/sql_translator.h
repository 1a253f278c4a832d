#pragma once

#include <QHash>

#include "platform/data/dialect/sql_catalogue.h"
#include "platform/data/dialect/sql_token.h"
#include "platform/data/dialect/sql_writer.h"

// One statement of a batch. It is translated when it is first reached, since a batch may read what it has created.
struct SqlStep {
    SqlStatementKind kind;
    SqlStatementPtr statement;  // until it is translated; that of a Call stays
    bool translated = false;
    SqlText text;
    std::vector<SqlColumn> columns;  // of a Select
    std::vector<SqlStep> then, otherwise;
    std::shared_ptr<void> prepared;  // the engine's own
};

struct SqlBatch {
    QString text;
    std::vector<std::pair<int, QString>> fixedLiterals;  // that shaped the translation, with what they say
    std::vector<SqlStep> steps;
    bool isHalfTranslated = false;  // by a translation that failed half-way
};

// Turns batches written for SQL Server into the engine's dialect: each once, whatever its literals say.
class SqlTranslator {
public:
    explicit SqlTranslator(SqlCatalogue& catalogue) : catalogue_(catalogue) {}

    // `shape` is that of the text.
    std::shared_ptr<SqlBatch> Find(const QString& text, const SqlShape& shape);
    void Translate(SqlStep& step, SqlBatch& batch);
    void ForgetBatches() { batches_.clear(); }  // after the tables changed

private:
    void TranslateStatement(SqlStep& step, const SqlBatch& batch);

    SqlCatalogue& catalogue_;
    QHash<QString, std::vector<std::shared_ptr<SqlBatch>>> batches_;
};
