/*
 * Checks Turkish identity numbers and reads an employee's two mail addresses.
 */
#pragma once

#include <QString>

class TDataSet;

bool IsValidTCKimlikNo(QStringView number);

QString GetEmployeeEMail(const TDataSet& Sicil);

QString GetEmployeePersonalEMail(const TDataSet& Sicil);
