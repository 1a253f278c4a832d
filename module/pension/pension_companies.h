#pragma once

#include <optional>

#include "framework/foundation/lookups.h"

class TDataSet;

// Nothing for an unknown code.
std::optional<QString> PensionCompanyName(const QString& code);
// The one that new participations begin with; empty while there is none.
QString DefaultPensionCompany();
TLookup PensionCompanyLookup();
// The user name, the password or the application key of a row of BEMSIRKET, in the clear.
QString CredentialOf(const TDataSet& BemSirket, QStringView column);

// Hands the outside program that talks to the pension companies all that it needs, after the questions and checks that
// go with it. It isn't waited for.
void LaunchPensionIntegration();
