#pragma once

class TObject;
class TStrGrid;

// The door to the suite's chart library, which shows what it is given and is unloaded again. True when it says so.
class ChartDLLCaller {
public:
    static bool LoadChartFunction();                    // what the clipboard holds
    static bool LoadChartFunction(TObject* RaporBook);  // a report book
    static bool LoadChartFunction(TStrGrid* Grid);
};
