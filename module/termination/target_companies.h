#pragma once

#include <vector>

#include "module/common/batch_run.h"
#include "module/common/months.h"

class TBasisZelForm;
class TCheckListBox;
class TZelEdit;

// The list in which the clerk ticks the companies to copy to. It shows each company with its current month.
class TargetCompanies {
public:
    enum OfferedCompanies {
        AnyMonth,        // all companies of the session; the own one is ticked, except in the head office
        SameMonth,       // the same companies, but those in another month cannot be ticked
        OtherCompanies,  // all companies but the current one; those in another month cannot be ticked
    };
    void Fill(TCheckListBox& list, OfferedCompanies offer);
    // Returns the ticked companies, and refuses when there is none.
    std::vector<CompanyMonth> ChosenCompanies() const;

private:
    TCheckListBox* list_ = nullptr;
    std::vector<CompanyMonth> months_;
};

// Returns the wage code that the clerk has typed, and refuses one that the current month doesn't have.
QString ReadSourceWageCode(TZelEdit& edit);

// Runs a copy after its button was clicked. If it succeeds, it shows `doneText` with the run's notes and returns true.
bool RunCopy(TBasisZelForm& form, const QString& doneText, const std::function<void(BatchRun&)>& steps);
