#pragma once

#include "module/pension/participations.h"

class TZelComboBox;
class TZelEdit;
class TZelMaskEdit;

// The fields that the dialogs for bulk changes share. Input that can't be right is refused at its field when it is
// read.

// The fields for a date, and for the year and month of collection that belong to it.
struct CollectionFields {
    TZelMaskEdit& day;
    TZelEdit& year;
    TZelEdit& month;

    void FillMonthFromDay() const;
    TDateTime ReadDay() const;
    YearMonth ReadMonth() const;  // year and month may be 0; then the date decides
};

Contribution ReadContribution(const TZelComboBox& kind, TZelEdit& value);
