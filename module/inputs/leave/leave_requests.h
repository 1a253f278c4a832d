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

// Reads the current company's requests that are no leave entries yet, of employees whose leave code has a definition.
// `employeesSql` is a SELECT of SICILNO. The first day of leave lies between `from` and `to`, where 0 is no limit.
std::vector<LeaveRequest> ReadOpenRequests(const QString& employeesSql, TDateTime from, TDateTime to);

// The current company's working week and holidays.
class WorkCalendar {
public:
    WorkCalendar();

    int CountRequestDays(TDateTime first, TDateTime last) const;  // both included

private:
    bool Hafta5Gun = false;
    std::set<TDateTime> holidays_;
};

void StoreRequest(const LeaveRequest& request, const WorkCalendar& calendar);
