#pragma once

#include <QStringList>

#include "platform/data/field_type.h"

// The SQL expression that a quick change assigns to a column.

enum class Calculation { Percentage, Amount, Product, Fixed };
enum class RoundingDirection { Nearest, Down, Up };

struct NumberChange {
    QString source;  // a column of the same row
    Calculation calculation = Calculation::Fixed;
    double value = 0;
    QString rounding;  // one of RoundingBases, or a whole number as it was typed; anything else doesn't round
    RoundingDirection direction = RoundingDirection::Nearest;
};

QStringList RoundingBases();  // "A-0", "B-0.01", …

// Whether columns of this type are calculated. Texts and dates are assigned as they were typed.
bool IsCalculated(TFieldType type);

// Returns SQL such as ROUND((UCRETI*(1+(10.0/100.0))),0)
QString ExpressionOf(const NumberChange& change);
