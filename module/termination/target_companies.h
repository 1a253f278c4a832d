#pragma once

#include <vector>

#include "module/common/batch_run.h"
#include "module/common/months.h"

class TBasisZelForm;
class TCheckListBox;
class TZelEdit;

// The list in which a copy's companies are ticked, each with the month that it works in.
class TargetCompanies {
public:
    enum OfferedCompanies {
        AnyMonth,        // all that the session sees; who is no head office has his own company ticked
        SameMonth,       // the same, but those of another month cannot be ticked
        OtherCompanies,  // all but the current one; likewise
    };
    void Fill(TCheckListBox& list, OfferedCompanies offer);
    // Refuses when there is none.
    std::vector<CompanyMonth> ChosenCompanies() const;

private:
    TCheckListBox* list_ = nullptr;
    std::vector<CompanyMonth> months_;
};

// The wage code that stands there; refuses one that the current month doesn't have.
QString ReadSourceWageCode(TZelEdit& edit);

// What the button of a copy does; true when it is done, which it says with that text and the run's notes.
bool RunCopy(TBasisZelForm& form, const QString& doneText, const std::function<void(BatchRun&)>& steps);
