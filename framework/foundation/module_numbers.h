#pragma once

// The numbers of the suite's modules have gaps. Libraries use an index without gaps instead.
constexpr int ModuleCount = 95;

// Returns the index of a module, 0 to 94. Raises an error for a number that no module has.
int GetModulIndex(int moduleNo);
// Returns the number of the module with that index.
int GetModulNo(int index);
