#pragma once

// The suite's modules have numbers with gaps; libraries count them without.
constexpr int ModuleCount = 95;

// The place of a module in the suite's own order, 0 to 94; raises an error for a number that no module has.
int GetModulIndex(int moduleNo);
// The module at a place.
int GetModulNo(int index);
