#pragma once

#include <algorithm>
#include <array>

#include "module/common/months.h"

// The legal amounts and rates for wages. They are written down here once more, so that the tests don't rely on those of
// the program.
struct Law {
    double minimumWage, ceiling;
    std::array<double, 3> disabilityReductions;  // tax reduction by degree
    std::array<double, 4> brackets;
    double employerRate = 0.205;  // without the premium for accidents

    static constexpr double StampRate = 0.00759;

    static Law Of(YearMonth month) {
        const bool isFirstHalf = month.month < 7;
        switch (month.year) {
            case 2022:
                return {isFirstHalf ? 5004 : 6471.,
                        isFirstHalf ? 37530 : 48532.5,
                        {2000, 1170, 500},
                        {32000, 70000, 250000, 880000}};
            case 2023:
                return {isFirstHalf ? 10008 : 13414.5,
                        isFirstHalf ? 75060 : 100608.9,
                        {4400, 2600, 1100},
                        {70000, 150000, 550000, 1900000}};
            case 2024: return {20002.5, 150018.9, {6900, 4000, 1700}, {110000, 230000, 870000, 3000000}};
            case 2025: return {26005.5, 195041.4, {9900, 5700, 2400}, {158000, 330000, 1200000, 4300000}};
            default: return {33030, 297270, {12000, 7000, 3000}, {190000, 400000, 1500000, 5300000}, 0.215};
        }
    }

    // The income tax on a tax base that counts from the beginning of the year.
    double Tax(double base) const {
        double tax = base * 0.15;
        for (size_t i = 0; const double more : {0.05, 0.07, 0.08, 0.05})
            tax += more * std::max(0.0, base - brackets[i++]);
        return tax;
    }
};
