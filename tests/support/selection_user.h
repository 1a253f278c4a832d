#pragma once

#include "framework/reports/on_sorgu_form.h"
#include "tests/support/user.h"

// What the user does on a selection form before a report. Fields are named by their captions.

struct Restriction {
    QString field;
    TKisitTuru kind = IsEqual;
    QStringList values;  // as the user types them
    bool negated = false;
    bool orElse = false;
};
// Adds a line for the restriction, fills in its editor and presses Tamam.
void Restrict(TOnSorguForm& form, const Restriction& restriction);

struct SortField {
    QString field;
    bool sums = false;
    bool descending = false;
};
// Replaces the form's own sorting.
void SortBy(TOnSorguForm& form, const std::vector<SortField>& levels);
