#pragma once

#include "framework/reports/zel_array.h"

// How a restriction compares its field with its value.
enum TKisitTuru : quint8 {
    IsEqual,
    IsLess,
    IsAtMost,
    IsGreater,
    IsAtLeast,
    IsBetween,  // the value is two, joined by AND
    IsLike,
    IsEqualOrEmpty,
    IsNotEqual,
    IsOneOf,        // the value is a marked list
    IsTagged = 99,  // the value is the tag's word
};

// What a line among the restrictions is.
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

// Which records the user has chosen, and in which order. The pre-query form is one, and hands a copy to each report
// form. A field is known by its number: that of the column of the form's field query.
class ReportSelection {
public:
    static constexpr int RestrictionCount = 500;
    static constexpr int SortLevelCount = 3;
    static constexpr int NoField = 255;

    // The numbers of the arrays, as saved queries know them.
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
        AddedByUserId = 100,  // is not saved, as the next
        ChosenOnPageId = 102,
        PermittedConditionId = 103,
    };

    ReportSelection();

    // Restrictions, by their line
    SELECTION_PROPERTY(int, SelectInfo, ToInt)             // the field; NoField: not used
    SELECTION_PROPERTY(int, SelectTypeInfo, ToInt)         // a TKisitTuru
    SELECTION_PROPERTY(QString, SelectInfoDetail, ToText)  // the value, as it stands in SQL
    SELECTION_PROPERTY(bool, SelectInfoAndOr, ToBool)      // false: joined with or
    SELECTION_PROPERTY(bool, SelectInfoNot, ToBool)        // false: negated
    SELECTION_PROPERTY(int, Parantezler, ToInt)            // a TParantez
    SELECTION_PROPERTY(bool, AddedByUser, ToBool)          // false: a page of the form made it
    SELECTION_PROPERTY(bool, ChosenOnPage, ToBool)         // of what the user typed there, such as a code

    // Sorting, by its level from 0
    SELECTION_PROPERTY(int, BreakInfo, ToInt)         // the field
    SELECTION_PROPERTY(bool, BreakOrderInfo, ToBool)  // false: descending
    SELECTION_PROPERTY(bool, OrderSum, ToBool)        // each group has a heading and a subtotal

    // Fields, by their number
    SELECTION_PROPERTY(QString, ColumnNames, ToText)      // "TABLE.COLUMN"
    SELECTION_PROPERTY(QString, ColumnNames_Log, ToText)  // the caption
    SELECTION_PROPERTY(int, ColumnDataTypes, ToInt)
    SELECTION_PROPERTY(int, ColumnFieldSourceType, ToInt)
    SELECTION_PROPERTY(QString, FieldTableMatchTableKeyFields, ToText)
    QString ColumnOf(int field) const;  // without its table

    QString StQueryViewName() const { return Data.GetVal1(StQueryViewNameId, 0).ToText(); }
    QString FieldTableMatchTableName() const { return Data.GetVal1(FieldTableMatchTableNameId, 0).ToText(); }
    // A condition on every record that he may choose, which no restriction of his leads around. Empty: all of them.
    QString PermittedCondition() const { return Data.GetVal1(PermittedConditionId, 0).ToText(); }
    int TagFieldIndex() const { return int(Data.GetVal1(TagFieldIndexId, 0).ToInt()); }  // -1 for none

    TZelArray Data;
};

#undef SELECTION_PROPERTY
