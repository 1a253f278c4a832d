/*
 * Calculates dates that follow the calendar and converts their rules to and from JSON. A date
 * policy picks a base day from a given date, and the day policy may then shift it by a number of
 * days. The setters keep the three values consistent, which makes their order matter: date policy,
 * day policy, number.
 */
#include "framework/reports/templates/dinamik_tarih.h"

#include "framework/foundation/messages.h"
#include "platform/runtime/clock.h"
#include "platform/services/json.h"

QString DatePolicyToString(TDatePolicy policy) {
    // Indexed by the policy, so the order must match TDatePolicy. The 0 only fills the place of
    // dtpDayofWeek, whose text is given below.
    constexpr int texts[] = {-6793, -6794, -6795, -6796, -4377, -6797, -6798, -6799, 0, -6344};
    return policy == dtpDayofWeek ? u"Haftanın Sabit Günü"_s : GetIdText(texts[policy]);
}

QString DayPolicyToString(TDayPolicy policy) {
    // The ids run downwards in the order of TDayPolicy: dpNone has -6789 and dpNegative -6792.
    constexpr int firstText = -6789;
    return GetIdText(firstText - policy);
}

void TRaporTaslakDinamikTarih::SetDatePolicy(TDatePolicy policy) {
    // Setting the same policy again keeps the day policy and the number; a different one clears
    // both.
    if (std::exchange(datePolicy_, policy) != policy) SetDayPolicy(dpNone);
}

void TRaporTaslakDinamikTarih::SetDayPolicy(TDayPolicy policy) {
    dayPolicy_ = policy;
    if (policy == dpNone) constValue_ = 0;
}

// Ignores negative numbers. A fixed day is capped, so 45 becomes 31 in a month and 9 becomes 7 in
// a week, while a shift has no upper limit.
void TRaporTaslakDinamikTarih::SetConstValue(int value) {
    if (value < 0) return;
    const bool isDay = dayPolicy_ == dpConst && UsesDayNumber();
    constValue_ = isDay ? std::min(value, datePolicy_ == dtpDayofMonth ? 31 : 7) : value;
}

TDateTime TRaporTaslakDinamikTarih::Calculate(TDateTime date) const {
    const DateParts parts = DecodeDate(date);
    // DayOfWeek counts from Sunday as 1, so a Wednesday, 4, goes back two days. The time of day is
    // kept.
    const TDateTime monday = date - DayOfWeek(date) + 2;  // on a Sunday the next Monday
    const TDateTime endOfDay = EncodeTime(23, 59, 59, 999);
    switch (datePolicy_) {
        case dtpNone: break;
        case dtpFirstDayofWeek: date = monday; break;
        case dtpLastDayofWeek: date = monday + 6; break;
        case dtpFirstDayofMonth: date = EncodeDate(parts.year, parts.month, 1); break;
        case dtpLastDayofMonth:
            date = EncodeDate(parts.year, parts.month, DaysInMonth(parts.year, parts.month)) + endOfDay;
            break;
        case dtpFirstDayofYear: date = EncodeDate(parts.year, 1, 1); break;
        case dtpLastDayofYear: date = EncodeDate(parts.year, 12, 31) + endOfDay; break;
        case dtpDayofMonth: date = EncodeDate(parts.year, parts.month, constValue_); break;
        // Monday is 1, so 3 gives Wednesday; an unset 0 also gives Monday.
        case dtpDayofWeek: date = monday + std::max(constValue_, 1) - 1; break;
        case dtpToday: date = Today(); break;
    }
    // The shift applies to the chosen base day: on 17 March, the first day of the month with
    // dpPozitif and 4 gives 5 March.
    return date + (dayPolicy_ == dpPozitif ? constValue_ : dayPolicy_ == dpNegative ? -constValue_ : 0);
}

QString TRaporTaslakDinamikTarih::Serialize() const {
    return JsonText({{"ControlName", ControlName},
                     {"ClassName", ControlClassName},
                     {"Description", Description},
                     {"DatePolicy", datePolicy_},
                     {"DayPolicy", dayPolicy_},
                     {"ConstValue", constValue_},
                     {"KisitLbIndx", KisitLbIndx},
                     {"Tag", Tag}});
}

TRaporTaslakDinamikTarih TRaporTaslakDinamikTarih::Deserialize(const QString& text) {
    const Json json = ParseJson(text);
    const auto policy = [&json](const char* key, int last) {
        const int number = JsonMember<int>(json, key);
        // A number outside the enum becomes 0, which is the "none" value of both policies.
        return number >= 0 && number <= last ? number : 0;
    };
    TRaporTaslakDinamikTarih entry;
    entry.ControlName = JsonMemberText(json, "ControlName");
    entry.ControlClassName = JsonMemberText(json, "ClassName");
    entry.Description = JsonMemberText(json, "Description");
    // The number must come last, because a changed date policy resets it and its limit depends on
    // both policies.
    entry.SetDatePolicy(TDatePolicy(policy("DatePolicy", dtpToday)));
    entry.SetDayPolicy(TDayPolicy(policy("DayPolicy", dpNegative)));
    entry.SetConstValue(JsonMember<int>(json, "ConstValue"));
    entry.KisitLbIndx = JsonMember<int>(json, "KisitLbIndx");
    entry.Tag = JsonMember<int>(json, "Tag");
    return entry;
}

QString TRaporTaslakDinamikTarihList::Serialize() const {
    QStringList entries;
    for (const TRaporTaslakDinamikTarih& entry : *this) entries += entry.Serialize();
    return u"{\"DINAMIKTARIH\":["_s + entries.join(u',') + u"]}"_s;
}

// One entry that raises an error discards the whole list, so callers never get a partial one.
std::optional<TRaporTaslakDinamikTarihList> TRaporTaslakDinamikTarihList::Deserialize(const QString& text) try {
    TRaporTaslakDinamikTarihList list;
    const Json json = ParseJson(text);
    for (const Json& entry : json.at("DINAMIKTARIH"))
        list.push_back(TRaporTaslakDinamikTarih::Deserialize(JsonText(entry)));
    return list;
} catch (const std::exception&) {
    return std::nullopt;
}
