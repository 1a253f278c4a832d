#pragma once

class TObject;
class TStrGrid;

// Calls the suite's chart library with the data to draw, and unloads it again. Returns what the library returns.
class ChartDLLCaller {
public:
    static bool LoadChartFunction();                    // draws the content of the clipboard
    static bool LoadChartFunction(TObject* RaporBook);  // draws a report book
    static bool LoadChartFunction(TStrGrid* Grid);
};
