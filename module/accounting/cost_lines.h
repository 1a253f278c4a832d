#pragma once

#include "module/accounting/staged_journal.h"

// The debit side of one employee: each cost goes to cost centres and projects by the rule of its item.
class CostLines {
public:
    CostLines(StagedJournal& journal, const TransferredEmployee& employee);

    void BuildEarningLines();
    // Whole, whatever the rule finds.
    void DistributeItem(ItemKey item, double days, double amount);

private:
    struct Place {
        QString centre;
        QString project;
        double weight = 0;
        bool isFromAttendance = false;
    };
    using Places = std::vector<Place>;

    static void Add(Places& places, const Place& place);
    Place OwnPlace(double weight) const { return {employee_.centre, employee_.project, weight}; }
    Place PlaceOf(const CentreAttendance& attendance, double weight) const;
    Places ByAttendance(ItemKey item, double days) const;
    Places ByWorkedDays(ItemKey item) const;
    Places LikeCostsSoFar(ItemKey item) const;

    StagedJournal& journal_;
    const TransferredEmployee& employee_;
    const bool tracksProjects_;
    Places costsSoFar_;  // what he has cost where so far
};
