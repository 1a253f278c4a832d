#pragma once

#include <optional>

#include "framework/foundation/lookups.h"

class TDataSet;

// Codes in the accounting database that is named in the company's settings.

std::optional<TLookupLogin> AccountingLogin(const TDataSet& Sirket);  // empty without an accounting database
bool HasAccountingRow(const TLookupLogin& login, const QString& select);

// Whether the code fits the levels of the chart of accounts. A code without dashes gets them between its levels.
bool CheckMuhHesapKodu(QString& HesapKodu);
// Whether entries can be booked on the account. Sets `HesapAdi` to its name, and adds missing dashes to the code.
bool GetMuhHesapAdi(QString& HesapKodu, QString& HesapAdi, const TLookupLogin& login, bool ofAllBranches = false);
// Lets the user pick an account or a current account. The chosen code is in ThreadLastValue.
bool CallCariMuhasebeRehber(const TLookupLogin& login);
// Lets the user pick a project. Empty when the company has no accounting database, or the user cancelled.
QString PickProject(const TDataSet& Sirket);
