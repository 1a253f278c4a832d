#pragma once

#include <set>
#include <vector>

#include "platform/runtime/date_time.h"

// Leave that an employee has asked for in the portal.
struct LeaveRequest {
    int key = 0;
    QString employee;
    TDateTime first = 0, last = 0;

    bool HasValidDates() const;
};

// Those of the current company that are no leave entry yet, of employees whose leave code has a definition.
// `employeesSql` is a select of SICILNO; the dates bound the first day, unless they are 0.
std::vector<LeaveRequest> ReadOpenRequests(const QString& employeesSql, TDateTime from, TDateTime to);

// The current company's week and holidays.
class WorkCalendar {
public:
    WorkCalendar();

    int CountRequestDays(TDateTime first, TDateTime last) const;  // both included

private:
    bool Hafta5Gun = false;
    std::set<TDateTime> holidays_;
};

void StoreRequest(const LeaveRequest& request, const WorkCalendar& calendar);
