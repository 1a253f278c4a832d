/*
 * Converts a web navigator report to the JSON text exchanged with the report server, and back.
 * Serialize and Deserialize share the member names and the enumeration tables below, so a change
 * to one side has to be made on the other too. Start times keep their clock time on the way: they
 * are written with a literal Z, without conversion, and the zone is ignored on reading.
 */
#include "framework/reports/navigator/web_navigator_report_object.h"

#include "platform/services/json.h"

// The text sent for a value is its C++ identifier, so renaming an enumerator also changes the text
// that is written and recognised.
#define NAMED(Type, Name) \
    { Type::Name, #Name }
// The first pair of each table is also the fallback for unknown names, so the order of the pairs
// matters.
NLOHMANN_JSON_SERIALIZE_ENUM(TNavigatorReportType,
                             {NAMED(TNavigatorReportType, Table), NAMED(TNavigatorReportType, QueryTable),
                              NAMED(TNavigatorReportType, PivotTable), NAMED(TNavigatorReportType, PivotChart),
                              NAMED(TNavigatorReportType, Chart)})
NLOHMANN_JSON_SERIALIZE_ENUM(TAuthorityType, {NAMED(TAuthorityType, Group), NAMED(TAuthorityType, User)})
NLOHMANN_JSON_SERIALIZE_ENUM(TUpdateFrequency, {NAMED(TUpdateFrequency, Daily), NAMED(TUpdateFrequency, Weekly),
                                                NAMED(TUpdateFrequency, Monthly), NAMED(TUpdateFrequency, Repetitive)})
NLOHMANN_JSON_SERIALIZE_ENUM(TRecurringIntervalType,
                             {NAMED(TRecurringIntervalType, Minutely), NAMED(TRecurringIntervalType, Hourly)})
#undef NAMED

std::optional<TDateTime> ReadNavigatorTime(const QString& text) {
    // The first 19 characters are date and time, the next four the milliseconds:
    // "2024-05-01T08:30:00.250Z" becomes "2024-05-01 08:30:00.250". If that can't be read, the
    // second attempt takes whole seconds only.
    const QString moment = text.left(19).replace(u'T', u' ');
    const auto exact = IsoToDate(QString(moment + text.mid(19, 4)));
    return exact ? exact : IsoToDate(moment);
}

QString TWebNavigatorReportObject::Serialize() const {
    // Both start as arrays, so a report without tasks or authorities sends [] instead of null.
    Json tasks = Json::array(), authorities = Json::array();
    for (const TWebNavigatorScheduledTask& task : ScheduledTasks)
        tasks.push_back({{"dayOfMonth", task.DayOfMonth},
                         {"recurringInterval", task.RecurringInterval},
                         {"recurringIntervalType", task.RecurringIntervalType},
                         {"updateFrequency", task.UpdateFrequency},
                         {"startTime", FormatDateTime(u"yyyy-mm-dd'T'hh:nn:ss'.'zzz'Z'"_s, task.StartTime,
                                                      FormatSettings::Invariant())},
                         {"selectedDays", task.SelectedDays},
                         {"selectedMonths", task.SelectedMonths}});
    for (const TAuthority& authority : Authorities)
        authorities.push_back({{"id", authority.Id}, {"type", authority.AuthType}});
    return JsonText({{"additionalInfo", AdditionalInfo},
                     {"template", Template},
                     {"folderId", FolderId},
                     {"name", Name},
                     {"type", WebNavigatorReportObjectType},
                     {"scheduledTasks", tasks},
                     {"authorities", authorities}});
}

TWebNavigatorReportObject TWebNavigatorReportObject::Deserialize(const QString& text) {
    const Json json = ParseJson(text);
    // The values are given by position, here and in the two loops below, so they must follow the
    // order in which the structs declare their members.
    TWebNavigatorReportObject report{JsonMemberText(json, "name"), JsonMember<int>(json, "folderId"),
                                     JsonMember<TNavigatorReportType>(json, "type"), JsonMemberText(json, "template"),
                                     JsonMemberText(json, "additionalInfo")};
    // A start time that can't be read becomes 0 and doesn't stop the rest of the report from being
    // read.
    for (const Json& task : JsonMember<Json>(json, "scheduledTasks"))
        report.ScheduledTasks.push_back(
            {JsonMember<TUpdateFrequency>(task, "updateFrequency"),
             ReadNavigatorTime(JsonMemberText(task, "startTime")).value_or(0),
             JsonMember<std::vector<int>>(task, "selectedDays"), JsonMember<std::vector<int>>(task, "selectedMonths"),
             JsonMember<int>(task, "dayOfMonth"), JsonMember<int>(task, "recurringInterval"),
             JsonMember<TRecurringIntervalType>(task, "recurringIntervalType")});
    for (const Json& authority : JsonMember<Json>(json, "authorities"))
        report.Authorities.push_back({JsonMember<int>(authority, "id"), JsonMember<TAuthorityType>(authority, "type")});
    return report;
}
