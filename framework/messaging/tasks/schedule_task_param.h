#pragma once

#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <vector>

#include "platform/runtime/variant.h"

enum TScheduleTaskParamValueType { valVariant, valstring, valinteger, valBoolean, valdatetime, valDate, valTime };

struct TLookUpColumn {
    QString FFieldname;
    QString FCaption;
    QString FFieldnameAlias;

    QString FieldnameAlias() const { return FFieldnameAlias.isEmpty() ? FFieldname : FFieldnameAlias; }
    nlohmann::ordered_json ToJson() const;
};

// The look-up in which the user picks a parameter's value.
struct TLookUpParam {
    QString FTableName;
    std::vector<TLookUpColumn> ColumnList;
    QString FRestriction;  // a condition in SQL

    void AddLookUpColumn(const QString& field, const QString& caption, const QString& alias = {});
    QString InvokeAsRehber(const QString& restriction) const;  // empty when nothing was picked
    nlohmann::ordered_json ToJson() const;
};

struct TScheduleTaskParam {
    using Choices = std::vector<std::pair<Variant, QString>>;  // values and their captions

    QString FKEY;
    QString FVALUE;  // dates in the user's format
    TScheduleTaskParamValueType fValueType = valVariant;
    QString FDescription;
    bool fENABLED = true;
    QString fVCLControlName;
    QString fVCLCONTROLPROPNAME = u"Text"_s;
    std::optional<Choices> fDEFFAULTVALUELIST;
    std::shared_ptr<TLookUpParam> fLookupParam;
    std::shared_ptr<TScheduleTaskParam> fFilterParam;  // its value filters the look-up on fFilterFieldName
    QString fFilterFieldName;

    nlohmann::ordered_json ToJson() const;
    QString Serialize() const;
    // Returns null for a parameter that the scheduler adds by itself.
    static std::shared_ptr<TScheduleTaskParam> Deserialize(const QString& text);
};
using TScheduleTaskParams = std::vector<std::shared_ptr<TScheduleTaskParam>>;

// In the dates of tasks, 1 January 1900 stands for no date.
constexpr TDateTime NoTaskDate = 2;
void WriteTaskDate(nlohmann::ordered_json& object, const char* key, TDateTime date);
TDateTime ReadTaskDate(const QString& text);
// The moment in the user's format; at midnight only the date.
QString LocalDateTimeText(TDateTime moment);
