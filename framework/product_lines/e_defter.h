#pragma once

#include <set>

#include "platform/runtime/date_time.h"

// The electronic ledger of the general product line; the other lines have none. Once it has been produced for a month,
// nothing may be booked into that month.

class TBFormMasPrm {
public:
    TBFormMasPrm();  // reads the company's settings

    // Whether documents of that program are checked against the electronic ledger.
    bool CheckModProg(int module, int program) const { return DictModProgs.contains({module, program}); }

    bool EDefterBelgelerKontrolEdilsin = false;
    TDateTime BasTarih = 0;  // the accounting period
    TDateTime BitTarih = 0;
    std::set<std::pair<int, int>> DictModProgs;
};

// Returns the company's settings. They are kept until the session has another company.
const TBFormMasPrm& GetBFormMasPrm();
void FreeEDefterObjects();

bool IsEDefterDateOpen(TDateTime date);
// Raises a warning that names the month if the month of `date` is closed.
void RequireEDefterDateOpen(TDateTime date);
