#pragma once

#include <QString>
#include <vector>

class TDataSet;

// Where the personnel department keeps its own files, an employee is hired from one.
bool HiresFromPersonnelFiles();

struct PersonnelFileUser {
    QString company, employee;
    bool hasLeft = false;
};
std::vector<PersonnelFileUser> UsersOfPersonnelFile(int file);

// Person, identity card, addresses and bank account, into the card that is being entered.
void FillFromPersonnelFile(TDataSet& Sicil, int file);
