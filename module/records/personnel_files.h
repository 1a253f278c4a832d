#pragma once

#include <QString>
#include <vector>

class TDataSet;

// Whether the personnel department keeps files of its own, from which employees are hired.
bool HiresFromPersonnelFiles();

struct PersonnelFileUser {
    QString company, employee;
    bool hasLeft = false;
};
std::vector<PersonnelFileUser> UsersOfPersonnelFile(int file);

// Copies person, identity card, addresses and bank account from the personnel file to the card that is being entered.
void FillFromPersonnelFile(TDataSet& Sicil, int file);
