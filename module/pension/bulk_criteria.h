#pragma once

#include "module/pension/participations.h"

class TZelComboBox;
class TZelEdit;
class TZelMaskEdit;

// The fields that the dialogs of the bulk changes share. What is read is refused at its place when it can't be right.

// A day, and the month of collection that goes with it.
struct CollectionFields {
    TZelMaskEdit& day;
    TZelEdit& year;
    TZelEdit& month;

    void FillMonthFromDay() const;
    TDateTime ReadDay() const;
    YearMonth ReadMonth() const;  // either may be 0: the day decides then
};

Contribution ReadContribution(const TZelComboBox& kind, TZelEdit& value);
