#pragma once

#include "module/common/months.h"

// A company works in exactly one month, which its row names. What all programs that move it have in common.

// Nobody else is logged in to the session's company; also when the database can't tell.
bool BaskaKullaniciYok();

// The row of the company's current month in SIRKETAY takes the rates and the registration that the company has now.
void SirketAyGuncelle(const QString& Isyeri);
// That, and the row of the month after it in place of all later ones.
void SirketAyDevret(const CompanyMonth& closed, int Hesaplandi, int Hesaplanacak);

// After the session's company has been moved: the session, the module's open parameters and the host follow its row.
void FollowCompanyPeriod();

// ISYERI = '01' and that month or a later one, in a form that the period indexes serve.
Raw FromMonthOn(const CompanyMonth& month);
