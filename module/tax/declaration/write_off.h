#pragma once

// What a workplace in a region of priority may keep of the income tax of one month. Nothing is rounded.
struct WriteOff {
    WriteOff(int region, int workers, double minimumWage, double withheld, double allowance);

    double withheld, allowance;
    double minimumWageTax;
    int rate;  // per cent
    double highestAmount;
    double amount;
};
