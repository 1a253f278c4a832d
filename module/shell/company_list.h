#pragma once

#include "module/common/months.h"

class TCheckListBox;

// A company's line in a list: its code, its month, and its name or another text in place of it.
QString CompanyLine(const CompanyMonth& month, const QString& name);

// Lists the companies that a head office may process together with its own, which is always checked. Companies in
// another month and hidden companies are listed, but can't be chosen.
void ListCompanies(TCheckListBox& list, const CompanyMonth& own);
QStringList CheckedCompanies(const TCheckListBox& list);
