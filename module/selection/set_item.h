#pragma once

#include <QStringList>

#include "platform/data/field_type.h"

// What a quick change assigns to one column, as it stands behind SET.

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

// Texts and dates are assigned as they are.
bool IsCalculated(TFieldType type);

// ROUND((UCRETI*(1+(10.0/100.0))),0)
QString ExpressionOf(const NumberChange& change);
