#pragma once

#include <vector>

#include "platform/runtime/date_time.h"

// A report as the report server stores it. Enumerations are sent by their names; an unknown name is read as the first
// value.

enum class TNavigatorReportType { Table, QueryTable, PivotTable, PivotChart, Chart };
enum class TAuthorityType { Group, User };
enum class TUpdateFrequency { Daily, Weekly, Monthly, Repetitive };
enum class TRecurringIntervalType { Minutely, Hourly };

struct TAuthority {
    int Id = 0;
    TAuthorityType AuthType = TAuthorityType::User;
};

struct TWebNavigatorScheduledTask {
    TUpdateFrequency UpdateFrequency = TUpdateFrequency::Daily;
    TDateTime StartTime = 0;
    std::vector<int> SelectedDays, SelectedMonths;
    int DayOfMonth = 0;
    int RecurringInterval = 0;
    TRecurringIntervalType RecurringIntervalType = TRecurringIntervalType::Minutely;
};

struct TWebNavigatorReportObject {
    QString Name;
    int FolderId = -1;
    TNavigatorReportType WebNavigatorReportObjectType = TNavigatorReportType::Table;
    QString Template;
    QString AdditionalInfo;
    std::vector<TWebNavigatorScheduledTask> ScheduledTasks;
    std::vector<TAuthority> Authorities;

    QString Serialize() const;
    static TWebNavigatorReportObject Deserialize(const QString& text);
};

// Reads a time from the server. It is local time, whatever time zone the text names. Nothing for an empty text.
std::optional<TDateTime> ReadNavigatorTime(const QString& text);
