#pragma once

#include <vector>

#include "platform/runtime/date_time.h"

// A report as the report server knows it. The enumerations travel as their names; an unknown one reads as the first.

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

// The server's times are local ones, whatever zone they name. Nothing for an empty text.
std::optional<TDateTime> ReadNavigatorTime(const QString& text);
