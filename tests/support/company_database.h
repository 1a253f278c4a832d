#pragma once

#include <QTemporaryDir>
#include <functional>

#include "platform/data/driver.h"

// A new database of the suite in a folder of its own, filled by what is given: CreateSampleCompany, CreateTestCompany
// or nothing.
class CompanyDatabase {
public:
    explicit CompanyDatabase(const std::function<void(SqlDriver&)>& fill = {});

    QString ConnectionString() const;
    QString FileName() const { return folder_.filePath(u"company.db"_s); }
    SqlDriver& Driver() { return *driver_; }

    // From then on plain names show this company, or all when it is the head office.
    void LogIn(const QString& company, bool isHeadOffice = false);

    // The first column of the first row; nothing without one.
    Variant Value(const QString& text, std::span<const Variant> parameters = {});
    // Each row as a text, its columns parted by |, no value as NULL.
    QStringList Rows(const QString& text, std::span<const Variant> parameters = {});

private:
    QTemporaryDir folder_;
    std::unique_ptr<SqlDriver> driver_;
};
