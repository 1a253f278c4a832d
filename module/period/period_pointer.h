#pragma once

#include "module/common/months.h"

// A company works in exactly one month, which its row names. What all programs that move it have in common.

// Nobody else is logged in to the session's company; also when the database can't tell.
bool BaskaKullaniciYok();

// The month's row in SIRKETAY takes the rates, the registration and the support that the company has now; and back.
void SirketAyGuncelle(const CompanyMonth& month);
void RestoreCompanyCard(const CompanyMonth& month);
// The closed month keeps them, and the company goes on with those of the next: its own, if it has been worked in.
void SirketAyDevret(const CompanyMonth& closed, int Hesaplandi, int Hesaplanacak);

// After the session's company has been moved: the session, the module's open parameters and the host follow its row.
void ReloadCompanyPeriod();

// ISYERI = '01' and that month or a later one, in a form that the period indexes serve.
Raw FromMonthOn(const CompanyMonth& month);
