#pragma once

#include <span>

#include "platform/data/dialect/sql_like.h"
#include "platform/runtime/variant.h"

class TDataSet;
class TField;

// A number as edits and grids show it: "1.234,5". Thousand separators must stand where they belong.
std::optional<double> ParseShownNumber(QString text);

struct FilterOperator {
    QStringView code;
    QStringView sql;
    int caption;  // among the texts of module 41
    bool negated = false;

    QString Caption() const;
};
std::span<const FilterOperator> FilterOperators();
const FilterOperator* FindFilterOperator(QStringView code);  // null for none

// Which rows of a data set a visual shows. Each filter string is one condition: "field|operator|0|control|value", or
// "field|operator|1|query" whose rows give the values; without any it is no condition. Letter case doesn't count.
class RowFilter {
public:
    // Raises EZelvarWarning for a condition that doesn't fit the rows.
    RowFilter(const TDataSet& rows, const QStringList& filters);

    bool Accepts() const;  // the current row
    QString Text() const;  // KOD LIKE '%AB%' AND TUTAR > 100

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
