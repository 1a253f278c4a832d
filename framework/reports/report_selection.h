#pragma once

#include "framework/reports/zel_array.h"

// How a restriction compares its field with its value.
enum TKisitTuru : quint8 {
    IsEqual,
    IsLess,
    IsAtMost,
    IsGreater,
    IsAtLeast,
    IsBetween,  // the value consists of two, joined by AND
    IsLike,
    IsEqualOrEmpty,
    IsNotEqual,
    IsOneOf,        // the value is a list, see MarkParenLines
    IsTagged = 99,  // the value is the tag
};

// Tells whether a line of the restrictions is a bracket, and which one.
enum TParantez : quint8 {
    NoBracket = 249,
    ClosingBracket = 250,
    NotBracket = 251,
    OrBracket = 252,
    AndBracket = 253,
    PlainBracket = 254,
};
inline bool IsOpeningBracket(int code) { return code >= NotBracket && code <= PlainBracket; }

enum TFieldSourceType { fstStQuery, fstFieldTableMatch, fstTag };

// A property with an index: GetNAME reads it and SetNAME writes it.
#define SELECTION_PROPERTY(Type, Name, Reader)                                               \
    Type Get##Name(int index) const { return Type(Data.GetVal1(Name##Id, index).Reader()); } \
    void Set##Name(int index, const Type& value) { Data.SetVal1(Name##Id, index, value); }

// The user's restrictions and sorting. The selection form is a ReportSelection itself, and passes a copy to each report
// form. The number of a field is its column in the form's query of fields.
class ReportSelection {
public:
    static constexpr int RestrictionCount = 500;
    static constexpr int SortLevelCount = 3;
    static constexpr int NoField = 255;

    // The numbers of the arrays. Saved queries contain them, so don't change them.
    enum ArrayId {
        BreakInfoId = 1,
        ColumnNames_LogId = 2,
        BreakOrderInfoId = 3,
        OrderSumId = 4,
        SelectInfoId = 5,
        SelectTypeInfoId = 6,
        SelectInfoDetailId = 7,
        SelectInfoAndOrId = 8,
        SelectInfoNotId = 9,
        ColumnNamesId = 10,
        ColumnDataTypesId = 11,
        ParantezlerId = 22,
        StQueryViewNameId = 25,
        TagFieldIndexId = 26,
        ColumnFieldSourceTypeId = 27,
        FieldTableMatchTableKeyFieldsId = 28,
        FieldTableMatchTableNameId = 29,
        AddedByUserId = 100,  // this and the next two are never saved
        ChosenOnPageId = 102,
        PermittedConditionId = 103,
    };

    ReportSelection();

    // Restrictions, by their line
    SELECTION_PROPERTY(int, SelectInfo, ToInt)             // the field; NoField: not used
    SELECTION_PROPERTY(int, SelectTypeInfo, ToInt)         // a TKisitTuru
    SELECTION_PROPERTY(QString, SelectInfoDetail, ToText)  // the value as SQL
    SELECTION_PROPERTY(bool, SelectInfoAndOr, ToBool)      // false: joined with or
    SELECTION_PROPERTY(bool, SelectInfoNot, ToBool)        // false: negated
    SELECTION_PROPERTY(int, Parantezler, ToInt)            // a TParantez
    SELECTION_PROPERTY(bool, AddedByUser, ToBool)          // false: a page of the form added it
    SELECTION_PROPERTY(bool, ChosenOnPage, ToBool)  // a page made it from what the user typed there, such as a code

    // Sorting, by its level from 0
    SELECTION_PROPERTY(int, BreakInfo, ToInt)         // the field
    SELECTION_PROPERTY(bool, BreakOrderInfo, ToBool)  // false: descending
    SELECTION_PROPERTY(bool, OrderSum, ToBool)        // each group gets a heading and a subtotal

    // Fields, by their number
    SELECTION_PROPERTY(QString, ColumnNames, ToText)      // "TABLE.COLUMN"
    SELECTION_PROPERTY(QString, ColumnNames_Log, ToText)  // the caption
    SELECTION_PROPERTY(int, ColumnDataTypes, ToInt)
    SELECTION_PROPERTY(int, ColumnFieldSourceType, ToInt)
    SELECTION_PROPERTY(QString, FieldTableMatchTableKeyFields, ToText)
    QString ColumnOf(int field) const;  // without its table

    QString StQueryViewName() const { return Data.GetVal1(StQueryViewNameId, 0).ToText(); }
    QString FieldTableMatchTableName() const { return Data.GetVal1(FieldTableMatchTableNameId, 0).ToText(); }
    // A condition that limits the records the user may choose, whatever restrictions he adds. Empty if he may choose
    // all.
    QString PermittedCondition() const { return Data.GetVal1(PermittedConditionId, 0).ToText(); }
    int TagFieldIndex() const { return int(Data.GetVal1(TagFieldIndexId, 0).ToInt()); }  // -1 for none

    TZelArray Data;
};

#undef SELECTION_PROPERTY
