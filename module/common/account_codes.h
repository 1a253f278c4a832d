#pragma once

#include <optional>

#include "framework/foundation/lookups.h"

class TDataSet;

// Codes that live in the accounting database which the company names.

std::optional<TLookupLogin> AccountingLogin(const TDataSet& Sirket);  // nothing for a company without one
bool HasAccountingRow(const TLookupLogin& login, const QString& select);

// Whether the code fits the levels of the chart of accounts. One without dashes comes back with them.
bool CheckMuhHesapKodu(QString& HesapKodu);
// Whether that is an account on which can be booked; the code comes back as the chart has it.
bool GetMuhHesapAdi(QString& HesapKodu, QString& HesapAdi, const TLookupLogin& login, bool ofAllBranches = false);
// Picks an account or a current account; the choice is the thread's last value.
bool CallCariMuhasebeRehber(const TLookupLogin& login);
// Empty when the company names no database, or the user gave up.
QString PickProject(const TDataSet& Sirket);
