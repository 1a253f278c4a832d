#pragma once

#include "module/selection/graphic_form.h"

class TDataSet;

enum VisitPaper { InsuredPaper = 172, DependantPaper = 173, HealthPaper = 174 };

struct PremiumMonthOptions {
    VisitPaper paper = InsuredPaper;
    bool withCurrentMonth = false;
    bool includesAllCompanies = false;  // includes other companies where the employee has worked
    bool showsAllMonths = true;         // otherwise only the latest, up to 120 days (health paper: 90)
    bool showsAmounts = false;
    bool showsExtraSeparately = false;
};

// Prints the employee's premium months of the last year on the page. Returns how many premium days it shows.
int AddPremiumMonths(FormPage page, const TDataSet& card, const PremiumMonthOptions& options);
