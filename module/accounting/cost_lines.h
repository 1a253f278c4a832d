#pragma once

#include "module/accounting/staged_journal.h"

// The debit lines of one employee. Each cost is distributed over cost centres and projects by the rule of its item.
class CostLines {
public:
    CostLines(StagedJournal& journal, const TransferredEmployee& employee);

    void BuildEarningLines();
    // Always distributes the whole amount. If the rule finds no cost centre, the employee's own one gets it.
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
    Places costsSoFar_;  // the employee's costs so far, by cost centre and project
};
