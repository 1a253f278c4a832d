#pragma once

#include <functional>
#include <vector>

#include "framework/database/new_company.h"
#include "platform/runtime/text.h"

class TBasisClass;

// The database that the desktop works on: the one that the command line or the settings name, otherwise the one that
// was created here last, otherwise the sample. All functions work on the session of the current thread.

void ChooseDatabase(TBasisClass& session);
// Opens the database. The sample is created if it doesn't exist, and `completeSample` completes it before another
// desktop can see it. Any other database must exist and have a company; otherwise a warning is raised and the file
// stays unchanged.
void OpenDatabase(const std::function<void()>& completeSample = {});

// A user's account in one company. He has one in each company that he works for, always with the same number and name.
struct Account {
    int user = 0;
    QString name;
    QString company;
    QString companyTitle;
    bool isAdministrator = false;
    QString storedPassword;

    bool HasPassword() const { return !storedPassword.trimmed().isEmpty(); }
    bool Accepts(const QString& password) const;
    bool IsOfSameUser(const Account& other) const;
};
std::vector<Account> ReadAccounts();  // sorted by user and company

struct CompanyWish {
    QString database;
    QString code;
    QString title;
    int year = 0;
    int month = 0;
    QString administrator;
    QString password;
    bool isHeadOffice = false;
    CompanyAddress address;
};
// Gives the installation its own key for passwords, before the first company is set up in that database. Returns false
// if it has a key, or if passwords are already stored, which the new key couldn't decrypt.
bool MakePasswordKey(const QString& database);
// Sets up a company and makes its database the session's. The database is created if it doesn't exist. If it already
// has companies, only one of their administrators can add another. On failure a warning is raised, and a file that was
// created is removed.
Account SetUpCompany(const CompanyWish& wish);
bool HasLegalParametersOf(const QString& company);  // for its current year

// Remembers the user and company of the last login to this database.
void RememberLogin(const Account& account);
// Returns the account of the last login, otherwise the first clerk's, who is likelier than the administrator. An
// account with the name `wantedName` comes before both.
const Account& ProposeLogin(const std::vector<Account>& accounts, const QString& wantedName);
