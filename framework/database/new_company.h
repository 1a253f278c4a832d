#pragma once

#include <functional>

#include "platform/runtime/text.h"

class SqlDriver;

// The address as declarations and official forms print it.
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
    // The administrator's number, and the name and password in the form in which the table of users stores them.
    int user = 1;
    QString storedUserName;
    QString storedPassword;
    // Users of a head office see the other companies and move employees between them.
    bool isHeadOffice = false;
    CompanyAddress address;
};

// Adds a company with all that it needs before its first employee: settings, the known legal parameters, a wage code
// and an administrator. The first company of a database also adds the code lists. If anything fails, no part of the
// company is stored. Rows of other companies are not changed. The rows come from the SQL files in `start/`.
void CreateCompany(SqlDriver& driver, const NewCompany& company);

// Parts of CreateCompany that the sample company also uses. They run in the caller's transaction.
void AddSharedLists(SqlDriver& driver);
void AddSettingsAndLegalParameters(SqlDriver& driver, const QString& company);
// Adds the rows of the database that all companies share, unless it already has them. `addMore` can add further rows in
// the same transaction.
void AddSharedDatabaseRows(SqlDriver& driver, const std::function<void()>& addMore = {});
