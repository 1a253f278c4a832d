#pragma once

#include <map>
#include <vector>

#include "platform/runtime/text.h"

// A report that users have made and put into the menu of a module.
struct TModulSerbestRaporu {
    int INCKEYNO = 0;  // key of its template
    int SIRANO = 0;    // key of its stored data
    int MODUL_NO = 0;
    int PROGRAM_NO = 0;
    QString ACIKLAMA;  // 50 characters at most
    int RAPORUNA_EKLENEN_MODULNO = 0;
    int RAPORUNA_EKLENEN_PROGNO = 0;
};

// Returns the reports that the user may run, grouped by the module in whose menu they appear. `module` -1 stands for
// all modules.
std::map<int, std::vector<TModulSerbestRaporu>> GetModulFreeReports(int module);
