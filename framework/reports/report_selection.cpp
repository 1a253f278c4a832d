/*
 * Prepares an empty selection: the constructor registers the arrays in Data with their defaults,
 * and the getters and setters of the class then read and write them by line, level or field
 * number.
 */
#include "framework/reports/report_selection.h"

ReportSelection::ReportSelection() {
    for (const ArrayId id : {BreakInfoId, SelectInfoId, SelectTypeInfoId}) Data.AddArray(id, NoField);
    // A line therefore starts out negated and joined by or, so code that adds a restriction must
    // set both flags.
    for (const ArrayId id : {BreakOrderInfoId, OrderSumId, SelectInfoAndOrId, SelectInfoNotId})
        Data.AddArray(id, false);
    for (const ArrayId id : {ColumnDataTypesId, TagFieldIndexId, ColumnFieldSourceTypeId}) Data.AddArray(id, 0);
    Data.AddArray(ParantezlerId, int(NoBracket));
    for (const ArrayId id : {AddedByUserId, ChosenOnPageId}) Data.AddArray(id, false);

    // Texts that become SQL must not be cut: a list of a thousand values would lose some of them.
    const auto addTexts = [this](ArrayId id, int size) {
        Data.AddArray(id, QString(), size);
        Data.FindArray(id).KeepsLongTexts = true;
    };
    for (const ArrayId id : {SelectInfoDetailId, PermittedConditionId}) addTexts(id, 1000);
    for (const ArrayId id : {ColumnNamesId, ColumnNames_LogId}) addTexts(id, 50);
    for (const ArrayId id : {StQueryViewNameId, FieldTableMatchTableKeyFieldsId, FieldTableMatchTableNameId})
        addTexts(id, 30);
}

QString ReportSelection::ColumnOf(int field) const {
    const QString name = GetColumnNames(field);
    // Without a point indexOf returns -1, so the whole name is kept; "T.NAME" gives "NAME".
    return name.mid(name.indexOf(u'.') + 1);
}
