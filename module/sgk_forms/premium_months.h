#pragma once

#include "module/selection/graphic_form.h"

class TDataSet;

enum VisitPaper { InsuredPaper = 172, DependantPaper = 173, HealthPaper = 174 };

struct PremiumMonthOptions {
    VisitPaper paper = InsuredPaper;
    bool withCurrentMonth = false;
    bool includesAllCompanies = false;  // in which the person has worked
    bool showsAllMonths = true;         // or the newest, up to 120 days; 90 on the health paper
    bool showsAmounts = false;
    bool showsExtraSeparately = false;
};

// Puts the last year's premium months of an employee's card on his paper, and gives the days that it shows.
int AddPremiumMonths(FormPage page, const TDataSet& card, const PremiumMonthOptions& options);
