#pragma once

#include "framework/reports/memory_index.h"

struct TModuleProgramPair {
    int ModulNo = 0;
    int ProgramNo = 0;
};

// The suite's reports that cannot run as scheduled tasks.
class TReportExectionList {
public:
    static const TReportExectionList& Instance();
    bool IsInExectionList(int module, int program) const { return index_.ContainsKey({module, program}); }

private:
    TReportExectionList();

    TMemoryIndex<TModuleProgramPair> index_{2};
};
