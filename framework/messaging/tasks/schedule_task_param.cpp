/*
 * Converts task parameters and look-ups to JSON, reads parameters back, and lets a user pick a
 * value from a look-up. A date parameter holds local text in memory but a fixed year-first format
 * in JSON, so ToJson and Deserialize convert it on the way. The look-up and filter of a parameter
 * are not part of its JSON and have to be set again after reading.
 */
#include "framework/messaging/tasks/schedule_task_param.h"

#include "framework/foundation/lookups.h"
#include "framework/foundation/variant_routines.h"
#include "platform/services/json.h"

namespace {

bool IsDateType(TScheduleTaskParamValueType type) { return type == valdatetime || type == valDate; }

}  // namespace

void WriteTaskDate(Json& object, const char* key, TDateTime date) {
    // Without a real date the key is left out altogether, so readers must cope with its absence.
    if (date > NoTaskDate) object[key] = FormatDateTime(u"yyyy-mm-dd hh:nn:ss"_s, date, FormatSettings::Invariant());
}

TDateTime ReadTaskDate(const QString& text) {
    // Nineteen characters cover yyyy-mm-dd hh:nn:ss, so fractions and a zone suffix are cut off.
    // If this fails, the uncut text gets a second try, with NoTaskDate as the last resort.
    const auto date = IsoToDate(text.left(19).replace(u'T', u' '));
    return VariantToDateDef(date ? Variant::Date(*date) : Variant(text), NoTaskDate);
}

QString LocalDateTimeText(TDateTime moment) {
    const QString day = DateToText(moment);
    // The fraction is the time of day: 45000.0 gives the day alone, 45000.5 adds noon.
    return moment == std::floor(moment) ? day : day + u' ' + FormatDateTime(ProcessFormat().longTimeFormat, moment);
}

Json TLookUpColumn::ToJson() const {
    return {{"FFieldname", FFieldname}, {"FFieldnameAlias", FFieldnameAlias}, {"FCaption", FCaption}};
}

Json TLookUpParam::ToJson() const {
    Json columns = Json::array();
    for (const TLookUpColumn& column : ColumnList) columns.push_back(column.ToJson());
    return {{"FTableName", FTableName}, {"FColumnList", columns}, {"FRestriction", FRestriction}};
}

void TLookUpParam::AddLookUpColumn(const QString& field, const QString& caption, const QString& alias) {
    ColumnList.push_back({field, caption, alias});
}

QString TLookUpParam::InvokeAsRehber(const QString& restriction) const {
    constexpr size_t mostColumns = 5;
    QStringList conditions = {FRestriction, restriction};
    // Either condition may be empty; removing those avoids a dangling AND.
    conditions.removeAll(QString());
    TLookup lookup{.table = FTableName, .restriction = conditions.join(u" AND "_s)};
    for (const TLookUpColumn& column : ColumnList)
        if (lookup.columns.size() < mostColumns)
            lookup.columns.push_back({column.FieldnameAlias(), column.FCaption, ftString});
    // Cleared first, so an earlier pick is not returned when this look-up sets nothing.
    ThreadLastValue.clear();
    ShowLookup(lookup);
    return ThreadLastValue;
}

Json TScheduleTaskParam::ToJson() const {
    Json json = {{"KEY", FKEY},
                 {"VCLCONTROLNAME", fVCLControlName},
                 {"VALUETYPE", fValueType},
                 {"DESCRIPTION", FDescription},
                 {"VCLCONTROLPROPNAME", fVCLCONTROLPROPNAME},
                 {"ENABLED", fENABLED}};
    // A text that is no date becomes NoTaskDate, and VALUE is then omitted.
    if (IsDateType(fValueType))
        WriteTaskDate(json, "VALUE", ParseDate(FVALUE).value_or(NoTaskDate));
    else
        json["VALUE"] = FVALUE;
    if (!fDEFFAULTVALUELIST) return json;
    Json& choices = json["DEFFAULTVALUELIST"] = Json::array();
    for (const auto& [value, description] : *fDEFFAULTVALUELIST)
        choices.push_back({{"VALUE", value.ToText()}, {"DESCRIPTION", description}});
    return json;
}

QString TScheduleTaskParam::Serialize() const { return JsonText(ToJson()); }

std::shared_ptr<TScheduleTaskParam> TScheduleTaskParam::Deserialize(const QString& text) {
    const Json json = ParseJson(text);
    // Callers must expect null: such an entry yields no parameter.
    if (JsonMember<bool>(json, "IsDefaultParam")) return nullptr;
    auto param = std::make_shared<TScheduleTaskParam>();
    param->FKEY = JsonMemberText(json, "KEY");
    param->fVCLControlName = JsonMemberText(json, "VCLCONTROLNAME");
    param->fValueType = JsonMember<TScheduleTaskParamValueType>(json, "VALUETYPE");
    param->FDescription = JsonMemberText(json, "DESCRIPTION");
    param->FVALUE = JsonMemberText(json, "VALUE");
    // Needs the type read above. An unreadable date becomes empty text.
    if (IsDateType(param->fValueType)) {
        const auto date = IsoToDate(param->FVALUE);
        param->FVALUE = date ? LocalDateTimeText(*date) : QString();
    }
    param->fVCLCONTROLPROPNAME = JsonMemberText(json, "VCLCONTROLPROPNAME");
    param->fENABLED = JsonMember<bool>(json, "ENABLED");
    // An empty array still sets the optional, matching ToJson. The values come back as text, even
    // where Choice stored numbers.
    if (const Json choices = JsonMember<Json>(json, "DEFFAULTVALUELIST"); choices.is_array()) {
        param->fDEFFAULTVALUELIST.emplace();
        for (const Json& choice : choices)
            param->fDEFFAULTVALUELIST->emplace_back(JsonMemberText(choice, "VALUE"),
                                                    JsonMemberText(choice, "DESCRIPTION"));
    }
    return param;
}
