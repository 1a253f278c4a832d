#pragma once

// From then on the minimum wage is free of income and stamp tax, in place of the living allowance.
constexpr int FirstYearOfExemptMinimumWage = 2022;
