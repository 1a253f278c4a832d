#pragma once

#include <QTemporaryDir>

#include "platform/data/embedded/definition.h"

// A small database of persons and their cars. Each company sees only its own persons.
class TestDatabase {
public:
    TestDatabase();

    std::unique_ptr<SqlDriver> Open(const QString& user = u"AYŞE"_s) const;
    QString Path() const { return folder_.filePath(u"test.db"_s); }

private:
    QTemporaryDir folder_;
};

// Returns all rows as text, with "|" between the columns and a line break between the rows.
QString Text(SqlRows* rows);
QString Text(SqlDriver& driver, const QString& statement, std::vector<Variant> parameters = {});
// The number of the error that a statement raises; 0 for none.
int ErrorOf(SqlDriver& driver, const QString& statement, std::vector<Variant> parameters = {});
