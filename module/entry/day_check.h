#pragma once

#include "module/engine/days/line_days.h"

// Compares the days that an employee's payroll lines pay with those for which he should be paid.
class DayCheck {
public:
    // `SicilAy` is on the employee's row of the company's current month.
    DayCheck(const TDataSet& SicilAy, const TDataSet& Sirket);

    enum Result { Missing, Right, Excess };
    Result Check() const;

    bool IsInsured() const { return isInsured_; }
    double DailyHours() const { return rule_.dailyHours; }
    // The paid days to be shown while lines are entered: not rounded, and without the missing days that were entered.
    double ShownPaidDays() const;
    double ShownExpectedDays() const { return entersInMonth_ || leavesInMonth_ ? employedDays_ : calismaGunu_; }
    // The number that the paid and the missing days must add up to.
    double DaysToAccountFor() const;

private:
    double PaidDays() const;
    double ExpectedDays() const;

    EmployeeMonth month_;
    LineDayRule rule_;
    bool isInsured_ = false;
    double calismaGunu_ = 30;
    double employedDays_;
    bool entersInMonth_ = false;  // hired after the month's first day
    bool leavesInMonth_ = false;
    int exitDay_ = 0;
};
