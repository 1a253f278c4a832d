#pragma once

#include "module/engine/days/line_days.h"

// The days that an employee's lines pay, beside those for which he should be paid.
class DayCheck {
public:
    // SicilAy stands on his month in the company's current one.
    DayCheck(const TDataSet& SicilAy, const TDataSet& Sirket);

    enum Result { Missing, Right, Excess };
    Result Check() const;

    bool IsInsured() const { return isInsured_; }
    double DailyHours() const { return rule_.dailyHours; }
    // For the eye, while lines are entered: nothing is rounded, and no leave added.
    double ShownPaidDays() const;
    double ShownExpectedDays() const { return entersInMonth_ || leavesInMonth_ ? employedDays_ : calismaGunu_; }
    // Those that the lines and the missing days must come to together.
    double DaysToAccountFor() const;

private:
    double PaidDays() const;
    double ExpectedDays() const;

    EmployeeMonth month_;
    LineDayRule rule_;
    bool isInsured_ = false;
    double calismaGunu_ = 30;
    double employedDays_;
    bool entersInMonth_ = false;  // after its first day
    bool leavesInMonth_ = false;
    int exitDay_ = 0;
};
