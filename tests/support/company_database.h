#pragma once

#include <QTemporaryDir>
#include <functional>

#include "platform/data/driver.h"

// A new database of the suite in a folder of its own. `fill` writes its content: CreateSampleCompany, CreateTestCompany
// or nothing.
class CompanyDatabase {
public:
    explicit CompanyDatabase(const std::function<void(SqlDriver&)>& fill = {});

    QString ConnectionString() const;
    QString FileName() const { return folder_.filePath(u"company.db"_s); }
    SqlDriver& Driver() { return *driver_; }

    // After this, table names without the prefix TBL show only the rows of this company, or of all companies if it is
    // the head office.
    void LogIn(const QString& company, bool isHeadOffice = false);

    // Returns the first column of the first row, or nothing if there is no row.
    Variant Value(const QString& text, std::span<const Variant> parameters = {});
    // Returns each row as a text. Its columns are separated by |, and a missing value is written as NULL.
    QStringList Rows(const QString& text, std::span<const Variant> parameters = {});

private:
    QTemporaryDir folder_;
    std::unique_ptr<SqlDriver> driver_;
};
