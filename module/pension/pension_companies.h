#pragma once

#include <optional>

#include "framework/foundation/lookups.h"

class TDataSet;

// Returns nothing for an unknown code.
std::optional<QString> PensionCompanyName(const QString& code);
// The pension company with which new participations begin; empty if none is defined.
QString DefaultPensionCompany();
TLookup PensionCompanyLookup();
// Decrypts the user name, the password or the application key in a row of BEMSIRKET.
QString CredentialOf(const TDataSet& BemSirket, QStringView column);

// Starts the external program that communicates with the pension companies, and gives it all the data that it needs.
// Before that it checks the data and asks the clerk. It doesn't wait for the program to end.
void LaunchPensionIntegration();
