#pragma once

#include <span>

#include "platform/data/dialect/sql_like.h"
#include "platform/runtime/variant.h"

class TDataSet;
class TField;

// Reads a number as edits and grids show it, such as "1.234,5". Returns nothing if a thousand separator is in the wrong
// place.
std::optional<double> ParseShownNumber(QString text);

struct FilterOperator {
    QStringView code;
    QStringView sql;
    int caption;  // text number of the caption, in module 41
    bool negated = false;

    QString Caption() const;
};
std::span<const FilterOperator> FilterOperators();
const FilterOperator* FindFilterOperator(QStringView code);  // null for none

// Decides which rows of a data set a visual shows. Each filter is a condition: "field|operator|0|control|value", or
// "field|operator|1|query" with the values that the query returns. If it returns none, the condition is ignored. Upper
// and lower case are the same.
class RowFilter {
public:
    // Raises EZelvarWarning for a condition that doesn't fit the rows.
    RowFilter(const TDataSet& rows, const QStringList& filters);

    bool Accepts() const;  // whether the current row meets all conditions
    QString Text() const;  // such as "KOD LIKE '%AB%' AND TUTAR > 100"

private:
    struct Condition {
        const TField* field = nullptr;
        const FilterOperator* comparison = nullptr;
        std::vector<Variant> values;
        std::optional<SqlPattern> pattern;
        QString text;

        bool IsMet() const;
    };

    void Add(const TDataSet& rows, const QString& filter);

    std::vector<Condition> conditions_;
};
