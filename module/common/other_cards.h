#pragma once

#include <vector>

#include "module/common/months.h"

// Another card of the same person with the same employer: in the company, or in one with its tax number, which is
// another of his workplaces.
struct OtherCard {
    QString company, employee, name;
    TDateTime entry = 0;
    TDateTime exit = 0;  // 0 while he works there

    bool IsHere() const;
    bool HasLeftBefore(TDateTime day) const { return exit != 0 && exit < day; }
    // As a clerk finds it: "1001", or "02 işyerinde 1001".
    QString Number() const;
};

// Those with that number in MERNISNO or YABANCIKIMLIKNO; the latest entry comes last.
std::vector<OtherCard> OtherCards(const QString& employee, const QString& column, const QString& identity);
