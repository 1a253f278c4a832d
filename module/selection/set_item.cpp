#include "module/selection/set_item.h"

#include <cmath>

#include "framework/foundation/amounts.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/sql_text.h"
#include "framework/foundation/thread_session.h"
#include "platform/data/field.h"

namespace {

struct RoundingBase {
    QStringView caption;
    int decimals;
    QStringView step;  // with a decimal point, so that the database doesn't divide integers
};

constexpr RoundingBase Bases[] = {
    {u"A-0", 0, u"1.0"},      {u"B-0.01", 2, u"0.01"},    {u"C-0.1", 1, u"0.1"},        {u"D-10", -1, u"10.0"},
    {u"E-100", -2, u"100.0"}, {u"F-1000", -3, u"1000.0"}, {u"G-10000", -4, u"10000.0"}, {u"H-100000", -5, u"100000.0"}};

QString UnroundedExpression(const NumberChange& change) {
    const Raw source(change.source);
    switch (change.calculation) {
        case Calculation::Percentage: return Sql(u"(%1*(1+(%2/100.0)))", source, change.value);
        case Calculation::Amount: return Sql(u"(%1 + %2)", source, change.value);
        case Calculation::Product: return Sql(u"(%1 * %2)", source, change.value);
        case Calculation::Fixed: break;
    }
    return Sql(u"%1", change.value);
}

// The inner rounding keeps 30000 * 1.1, which is slightly above 33000, from being rounded up by a whole step. Rounding
// up is written as the floor of the negative, since the databases name their ceiling function differently.
QString RoundToStep(const QString& expression, const QString& step, RoundingDirection direction) {
    const Raw sign(direction == RoundingDirection::Up ? u"-1*"_s : QString());
    return Sql(u"ROUND(%1FLOOR(ROUND(%1(%2)/%3,6))*%3,2)", sign, Raw(expression), Raw(step));
}

QString RoundToTypedBase(const QString& expression, const NumberChange& change) {
    constexpr double largest = 1e15;
    const double typed = std::trunc(TextToFloat(change.rounding));
    // Without rounding, 42000 * 1.1 would be stored and shown as slightly more than 46200.
    if (typed <= 0 || typed > largest) return Sql(u"ROUND(%1,8)", Raw(expression));
    auto digits = qint64(typed);
    if (change.direction != RoundingDirection::Nearest)
        return RoundToStep(expression, QString::number(digits) + u".0"_s, change.direction);
    int zeros = 0;
    for (; digits % 10 == 0; digits /= 10) ++zeros;
    return Sql(u"ROUND((%1)/%2.0,-%3)*%2.0 ", Raw(expression), digits, zeros);
}

}  // namespace

QStringList RoundingBases() {
    QStringList captions;
    for (const RoundingBase& base : Bases)
        if (base.decimals <= 0 || Session().Ver302()) captions.append(base.caption.toString());
    return captions;
}

bool IsCalculated(TFieldType type) { return IsNumberType(type); }

QString ExpressionOf(const NumberChange& change) {
    const QString expression = UnroundedExpression(change);
    for (const RoundingBase& base : Bases) {
        if (base.caption != change.rounding) continue;
        if (change.direction == RoundingDirection::Nearest) return Sql(u"ROUND(%1,%2)", Raw(expression), base.decimals);
        return RoundToStep(expression, base.step.toString(), change.direction);
    }
    return RoundToTypedBase(expression, change);
}
