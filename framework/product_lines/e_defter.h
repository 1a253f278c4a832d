#pragma once

#include <set>

#include "platform/runtime/date_time.h"

// Once the electronic ledger of a month has been produced, nothing may be booked into it. Only the general product line
// keeps one.

class TBFormMasPrm {
public:
    TBFormMasPrm();  // reads the company's settings

    // Whether the documents of that program are checked.
    bool CheckModProg(int module, int program) const { return DictModProgs.contains({module, program}); }

    bool EDefterBelgelerKontrolEdilsin = false;
    TDateTime BasTarih = 0;  // the accounting period
    TDateTime BitTarih = 0;
    std::set<std::pair<int, int>> DictModProgs;
};

// Read once for the company.
const TBFormMasPrm& GetBFormMasPrm();
void FreeEDefterObjects();

bool IsEDefterDateOpen(TDateTime date);
// Raises the warning that names the month.
void RequireEDefterDateOpen(TDateTime date);
