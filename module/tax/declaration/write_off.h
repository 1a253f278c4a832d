#pragma once

// The part of a month's income tax that the state waives for a workplace in a priority region. Nothing is rounded.
struct WriteOff {
    WriteOff(int region, int workers, double minimumWage, double withheld, double allowance);

    double withheld, allowance;
    double minimumWageTax;
    int rate;  // per cent
    double highestAmount;
    double amount;
};
