#pragma once

#include "module/common/months.h"

// A company works in exactly one month, which is stored in its row of SIRKET. All programs that change this month share
// these functions.

// Whether nobody else is logged in to the session's company. Also true when the database can't tell.
bool BaskaKullaniciYok();

// The first stores the company's current rates, registration and support in the month's row of SIRKETAY. The second
// restores them from there.
void SirketAyGuncelle(const CompanyMonth& month);
void RestoreCompanyCard(const CompanyMonth& month);
// Stores the company's rates, registration and support for the closed month, and gives it those of the next month if
// that already has some.
void SirketAyDevret(const CompanyMonth& closed, int Hesaplandi, int Hesaplanacak);

// Call this after the month of the session's company has changed: the session, the module's open parameters and the
// host then show the new one.
void ReloadCompanyPeriod();

// The condition for the company's rows of this month and later ones, written so that the database can use its indexes.
Raw FromMonthOn(const CompanyMonth& month);
