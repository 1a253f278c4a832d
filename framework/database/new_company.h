#pragma once

#include <functional>

#include "platform/runtime/text.h"

class SqlDriver;

// As declarations and official forms print it.
struct CompanyAddress {
    QString street;
    QString sideStreet;
    QString building;
    QString postalCode;
    QString district;
    QString province;
    QString telephone;
};

struct NewCompany {
    QString code;
    QString title;
    int year = 0;  // of its first month
    int month = 0;
    // Its administrator; name and password as the table of users keeps them.
    int user = 1;
    QString storedUserName;
    QString storedPassword;
    // Its users see the other companies and move employees between them.
    bool isHeadOffice = false;
    CompanyAddress address;
};

// Adds a company with all that it needs before its first employee: settings, the law as far as we know it, a wage code
// and an administrator. The first one of a database brings the code lists. All or nothing, and no row of another
// company changes. The rows are the SQL files in `start/`.
void CreateCompany(SqlDriver& driver, const NewCompany& company);

// Steps of it that the sample takes as well, each within the caller's transaction.
void AddSharedLists(SqlDriver& driver);
void AddSettingsAndLegalParameters(SqlDriver& driver, const QString& company);
// In a transaction of its own, unless another database of the family has brought them; `more` belongs to it.
void AddSharedDatabaseRows(SqlDriver& driver, const std::function<void()>& addMore = {});
