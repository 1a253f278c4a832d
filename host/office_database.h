#pragma once

#include <functional>
#include <vector>

#include "framework/database/new_company.h"
#include "platform/runtime/text.h"

class TBasisClass;

// The database that the desktop works on: the one that the command line or the settings name, else the one that was
// made here last, else the sample. All of this is for the thread's session.

void ChooseDatabase(TBasisClass& session);
// Makes the sample when that is the one. Any other must be there and hold a company: otherwise it raises a warning, and
// a file is left as it is. A sample that has just been made is completed before another desktop sees it.
void OpenDatabase(const std::function<void()>& completeSample = {});

// A user has a row in each company that he works for, under one number and name.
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
std::vector<Account> ReadAccounts();  // by user and company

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
// Before the first company is set up in that database: gives the installation a key of its own for passwords. False
// when it has one, or when passwords are stored already, which the new key wouldn't open.
bool MakePasswordKey(const QString& database);
// Makes the database when there is none of that name; one that has companies takes another only from one of their
// administrators. From then on it is the session's database. Raises a warning, and leaves no file that it made.
Account SetUpCompany(const CompanyWish& wish);
bool HasLegalParametersOf(const QString& company);  // for its current year

// With whom and where the desktop was last, on this database.
void RememberLogin(const Account& account);
// That one; else the first clerk, who is likelier than the administrator. A name that is asked for comes before both.
const Account& ProposeLogin(const std::vector<Account>& accounts, const QString& wantedName);
