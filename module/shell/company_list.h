#pragma once

#include "module/common/months.h"

class TCheckListBox;

// A company's line in a list: its code, its month, and its name or what is to be said in its place.
QString CompanyLine(const CompanyMonth& month, const QString& name);

// The companies for which a head office may do a month's work together with its own, which is always checked. Those in
// another month, and hidden ones, are shown but cannot be chosen.
void ListCompanies(TCheckListBox& list, const CompanyMonth& own);
QStringList CheckedCompanies(const TCheckListBox& list);
