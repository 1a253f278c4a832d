/*
 * Calculates the functions and operators of formulas. A table binds names, argument limits and
 * form to a function with one common signature, and templates adapt simple calculations on numbers
 * or lists to it. Arguments arrive already calculated. Scalar functions take single values from
 * them, while list functions gather values and whole areas in a Tally and read their answer from
 * it. Errors travel as values and normally become the result, but functions such as IF, IFERROR
 * and COUNT can pass over some of them.
 */
#include "platform/workbook/formula_functions.h"

#include <cmath>

#include "platform/runtime/decimal.h"
#include "platform/runtime/rounding.h"
#include "platform/workbook/calculation.h"
#include "platform/workbook/worksheet.h"

// An operand without a sheet carries its value itself. A reference to one cell gives that cell's
// calculated value, or a blank value if the sheet holds no such cell.
CellValue FormulaOperand::SingleValue() const {
    if (!sheet) return value;
    if (area.first != area.last) return CellError::WrongValue;
    const SheetCell* const cell = sheet->Find(area.first);
    return cell ? CalculatedValue(*sheet, *cell) : CellValue();
}

namespace {

using Arguments = FormulaFunction::Arguments;
using Form = FormulaFunction::Form;
using Kind = CellValue::Kind;

constexpr int MaxArguments = 255;
constexpr qsizetype LongestText = 32'767;

// Returns the value as a number, or an error if that isn't possible.
CellValue NumberOf(const CellValue& value) {
    if (value.IsError()) return value;
    const std::optional<double> number = value.AsNumber();
    return number ? CellValue(*number) : CellValue(CellError::WrongValue);
}

// Rounds to 15 digits, so that 0.1 + 0.2 equals 0.3, and 4.35 * 100 has the whole part 435.
double RoundTo15Digits(double number) {
    // The sign is set aside while Decimal rounds the magnitude, and is put back afterwards. Zero,
    // infinities and NaN are returned unchanged.
    return number == 0 || !std::isfinite(number) ? number
                                                 : std::copysign(Decimal(std::fabs(number)).AsDouble(), number);
}

// If two amounts cancel each other, the sum is exactly 0, without a rounding error in the last bits.
double AddWithoutNoise(double a, double b) {
    constexpr double noise = 1e-15;
    const double sum = a + b;
    // For 0.3 and -0.30000000000000004 the sum is about -5.6e-17, which is below the limit of
    // 3e-16, so the result is 0. The limit is relative to `a`, so small amounts aren't lost by
    // themselves.
    return std::fabs(sum) < std::fabs(a) * noise ? 0 : sum;
}

// Calls `Reckon` with the arguments as numbers. A second argument that is left out is 0.
template <CellValue (*Reckon)(double, double)>
FormulaOperand ApplyToNumbers(Arguments arguments) {
    // There is room for two numbers, so a table entry that uses this template must not allow more
    // than two arguments.
    double numbers[2] = {};
    for (size_t i = 0; i < arguments.size(); ++i) {
        const CellValue number = NumberOf(arguments[i].SingleValue());
        // The first error from the left becomes the result, and `Reckon` isn't called.
        if (number.IsError()) return {number};
        numbers[i] = *number.AsNumber();
    }
    return {Reckon(numbers[0], numbers[1])};
}

CellValue Add(double a, double b) { return AddWithoutNoise(a, b); }
CellValue Subtract(double a, double b) { return AddWithoutNoise(a, -b); }
CellValue Multiply(double a, double b) { return a * b; }
CellValue Quotient(double a, double b) { return b == 0 ? CellValue(CellError::DivisionByZero) : CellValue(a / b); }
CellValue Power(double a, double b) { return std::pow(a, b); }
// Functions of one number ignore the second parameter, which they need only to fit the signature
// of `Reckon`.
CellValue Negate(double a, double) { return -a; }
CellValue Percent(double a, double) { return a / 100; }
CellValue Absolute(double a, double) { return std::fabs(a); }
CellValue RoundDown(double a, double) { return std::floor(RoundTo15Digits(a)); }
CellValue Not(double a, double) { return CellValue::Boolean(a == 0); }

CellValue Remainder(double a, double b) {
    // Rounding the quotient down gives the result the sign of the divisor: for -3 and 2 the
    // quotient -1.5 becomes -2, and -3 + 4 is 1. Rounding to 15 digits first makes 0.3 / 0.1
    // exactly 3, so the remainder is 0 and not almost 0.1.
    return b == 0 ? CellValue(CellError::DivisionByZero)
                  : CellValue(AddWithoutNoise(a, -b * std::floor(RoundTo15Digits(a / b))));
}

CellValue Round(double a, double decimals) {
    constexpr double most = 300;
    // The limits are applied before the conversion, because converting a double beyond the range
    // of int is undefined. Negative decimals round to the left of the decimal point.
    return RoundHalfAway(a, int(std::clamp(decimals, -most, most)));
}

// Numbers come before texts, and texts before Booleans. An empty cell counts as 0, "" or FALSE, depending on the type
// of the other value.
int CompareValues(const CellValue& a, const CellValue& b) {
    // A blank value borrows the kind of the other one, so a blank cell and a text are compared as
    // two texts. Errors must have been sorted out by the caller.
    const Kind kindOfA = (a.IsBlank() ? b : a).GetKind();
    const Kind kindOfB = (b.IsBlank() ? a : b).GetKind();
    if (kindOfA != kindOfB) return int(kindOfA) - int(kindOfB);
    if (kindOfA == Kind::Text) return CompareTurkishIgnoringCase(a.AsText(), b.AsText());
    const double x = RoundTo15Digits(*a.AsNumber());
    const double y = RoundTo15Digits(*b.AsNumber());
    return (x > y) - (x < y);
}

// `Holds` compares the order with 0. For 2 < 3 the order is -1, and std::less finds -1 < 0 true.
// The error of the left operand takes precedence over that of the right one.
template <class Holds>
FormulaOperand Compare(Arguments arguments) {
    const CellValue a = arguments[0].SingleValue();
    const CellValue b = arguments[1].SingleValue();
    return {a.IsError() ? a : b.IsError() ? b : CellValue::Boolean(Holds()(CompareValues(a, b), 0))};
}

FormulaOperand Join(Arguments arguments) {
    QString text;
    for (const FormulaOperand& argument : arguments) {
        const CellValue part = argument.SingleValue();
        if (part.IsError()) return {part};
        text += part.AsText();
    }
    return {text.size() > LongestText ? CellValue(CellError::WrongValue) : CellValue(text)};
}

template <bool FromLeft>
FormulaOperand StartOrEndOfText(Arguments arguments) {
    const CellValue whole = arguments[0].SingleValue();
    const CellValue count = arguments.size() > 1 ? NumberOf(arguments[1].SingleValue()) : CellValue(1.0);
    if (whole.IsError() || count.IsError()) return {whole.IsError() ? whole : count};
    if (*count.AsNumber() < 0) return {CellError::WrongValue};
    const QString text = whole.AsText();
    // Limiting the count as a double keeps a huge number from overflowing the conversion. The
    // conversion drops fractions, so a count of 2.9 takes 2 letters.
    const auto letters = qsizetype(std::min(*count.AsNumber(), double(text.size())));
    return {FromLeft ? text.first(letters) : text.last(letters)};
}

FormulaOperand If(Arguments arguments) {
    const CellValue condition = NumberOf(arguments[0].SingleValue());
    if (condition.IsError()) return {condition};
    // Only the chosen operand is passed on, so an error in the other one has no effect. The
    // operand can be a whole area, which an enclosing function such as SUM can still add up.
    if (*condition.AsNumber() != 0) return arguments[1];
    return arguments.size() > 2 ? arguments[2] : FormulaOperand{CellValue::Boolean(false)};
}

// A cycle is a mistake in the sheet's formulas, not in its data, so no function may hide it.
bool IsCycle(const CellValue& value) { return value.IsError() && value.Error() == CellError::Cycle; }

FormulaOperand IfError(Arguments arguments) {
    const CellValue value = arguments[0].SingleValue();
    return value.IsError() && !IsCycle(value) ? arguments[1] : FormulaOperand{value};
}

// Collects what functions such as SUM, COUNT and AND need to know about their arguments.
struct Tally {
    int filled = 0;
    int count = 0;
    int zeros = 0;
    double lowest = 0;
    double highest = 0;
    CellValue error;

    // Texts in cells don't count as numbers. Booleans in cells count only if `countsBooleans`.
    explicit Tally(Arguments arguments, bool countsBooleans = false) {
        for (const FormulaOperand& argument : arguments) {
            if (!argument.sheet) {
                // Values written in the formula or calculated by it are converted, unlike those in
                // cells. One that can't be converted enters the tally as an error.
                AddValue(NumberOf(argument.value), countsBooleans);
                continue;
            }
            argument.sheet->ForEachCell(argument.area, [&](CellPosition, const SheetCell& cell) {
                AddValue(CalculatedValue(*argument.sheet, cell), countsBooleans);
            });
        }
    }

    // Gains and losses are added separately, so the noise limit relates to all that was gained and
    // not to an intermediate sum. The amounts 0.1, 0.2 and -0.3 give 0.30000000000000004 and -0.3,
    // and so exactly 0.
    double Sum() const { return AddWithoutNoise(gains_.Value(), losses_.Value()); }
    FormulaOperand ErrorOr(const CellValue& result) const { return {error.IsError() ? error : result}; }
    // Counting passes over ordinary errors, but still reports a cycle.
    FormulaOperand CycleErrorOr(int number) const { return {IsCycle(error) ? error : CellValue(number)}; }

private:
    // Corrects the rounding error of each addition, so that 100,000 wages still add up to the cent.
    class Total {
    public:
        void Add(double number) {
            const double term = number - excess_;
            const double sum = sum_ + term;
            // This is what rounding added too much, and the next number is reduced by it. The
            // order of the operations matters: if a compiler option allowed them to be rearranged
            // algebraically, the correction would shrink to 0.
            excess_ = (sum - sum_) - term;
            sum_ = sum;
        }
        double Value() const { return sum_; }

    private:
        double sum_ = 0;
        double excess_ = 0;
    };

    void AddValue(const CellValue& value, bool countsBooleans) {
        filled += !value.IsBlank();
        // The first error is kept, but a cycle replaces an ordinary error found before it.
        if (value.IsError() && (!error.IsError() || IsCycle(value))) error = value;
        if (!value.IsNumber() && !(countsBooleans && value.GetKind() == Kind::Boolean)) return;
        const double number = *value.AsNumber();
        // The first number sets both bounds. Comparing with the initial 0 would make 0 the lowest
        // of 5 and 7.
        lowest = count > 0 ? std::min(lowest, number) : number;
        highest = count > 0 ? std::max(highest, number) : number;
        ++count;
        zeros += number == 0;
        (number < 0 ? losses_ : gains_).Add(number);
    }

    Total gains_;
    Total losses_;
};

template <FormulaOperand (*Answer)(const Tally&)>
FormulaOperand ApplyToList(Arguments arguments) {
    return Answer(Tally(arguments));
}

FormulaOperand Sum(const Tally& tally) { return tally.ErrorOr(tally.Sum()); }
// Without any number the count is 0, and Quotient returns the error for a division by zero. The
// lowest and highest values are 0 in that case.
FormulaOperand Average(const Tally& tally) { return tally.ErrorOr(Quotient(tally.Sum(), tally.count)); }
FormulaOperand Lowest(const Tally& tally) { return tally.ErrorOr(tally.lowest); }
FormulaOperand Highest(const Tally& tally) { return tally.ErrorOr(tally.highest); }
FormulaOperand CountNumbers(const Tally& tally) { return tally.CycleErrorOr(tally.count); }
FormulaOperand CountFilled(const Tally& tally) { return tally.CycleErrorOr(tally.filled); }

template <bool All>
FormulaOperand AreTrue(Arguments arguments) {
    const Tally tally(arguments, true);
    // Without any value to judge, the answer is an error, unless the arguments already hold one.
    if (tally.count == 0) return tally.ErrorOr(CellError::WrongValue);
    return tally.ErrorOr(CellValue::Boolean(All ? tally.zeros == 0 : tally.zeros < tally.count));
}

FormulaOperand ReturnArgument(Arguments arguments) { return arguments[0]; }

// The form tells the two entries for "-" apart, and entries without one are calls. Turkish names
// must be in upper case here, because only the name being looked up is converted. The calculating
// functions index their arguments without checking, so the limits have to fit them.
const FormulaFunction Functions[] = {
    {u"", u"", 1, 1, ReturnArgument},
    {u"-", u"-", 1, 1, ApplyToNumbers<Negate>, Form::Prefix},
    {u"%", u"%", 1, 1, ApplyToNumbers<Percent>, Form::Postfix},
    {u"+", u"+", 2, 2, ApplyToNumbers<Add>, Form::Infix},
    {u"-", u"-", 2, 2, ApplyToNumbers<Subtract>, Form::Infix},
    {u"*", u"*", 2, 2, ApplyToNumbers<Multiply>, Form::Infix},
    {u"/", u"/", 2, 2, ApplyToNumbers<Quotient>, Form::Infix},
    {u"^", u"^", 2, 2, ApplyToNumbers<Power>, Form::Infix},
    {u"&", u"&", 2, 2, Join, Form::Infix},
    {u"=", u"=", 2, 2, Compare<std::equal_to<>>, Form::Infix},
    {u"<>", u"<>", 2, 2, Compare<std::not_equal_to<>>, Form::Infix},
    {u"<", u"<", 2, 2, Compare<std::less<>>, Form::Infix},
    {u"<=", u"<=", 2, 2, Compare<std::less_equal<>>, Form::Infix},
    {u">", u">", 2, 2, Compare<std::greater<>>, Form::Infix},
    {u">=", u">=", 2, 2, Compare<std::greater_equal<>>, Form::Infix},
    {u"SUM", u"TOPLA", 1, MaxArguments, ApplyToList<Sum>},
    {u"AVERAGE", u"ORTALAMA", 1, MaxArguments, ApplyToList<Average>},
    {u"MIN", u"MİN", 1, MaxArguments, ApplyToList<Lowest>},
    {u"MAX", u"MAK", 1, MaxArguments, ApplyToList<Highest>},
    {u"COUNT", u"BAĞ_DEĞ_SAY", 1, MaxArguments, ApplyToList<CountNumbers>},
    {u"COUNTA", u"BAĞ_DEĞ_DOLU_SAY", 1, MaxArguments, ApplyToList<CountFilled>},
    {u"IF", u"EĞER", 2, 3, If},
    {u"IFERROR", u"EĞERHATA", 2, 2, IfError},
    {u"AND", u"VE", 1, MaxArguments, AreTrue<true>},
    {u"OR", u"YADA", 1, MaxArguments, AreTrue<false>},
    {u"NOT", u"DEĞİL", 1, 1, ApplyToNumbers<Not>},
    {u"ROUND", u"YUVARLA", 2, 2, ApplyToNumbers<Round>},
    {u"ABS", u"MUTLAK", 1, 1, ApplyToNumbers<Absolute>},
    {u"INT", u"TAMSAYI", 1, 1, ApplyToNumbers<RoundDown>},
    {u"MOD", u"MOD", 2, 2, ApplyToNumbers<Remainder>},
    {u"CONCATENATE", u"BİRLEŞTİR", 1, MaxArguments, Join},
    {u"LEFT", u"SOLDAN", 1, 2, StartOrEndOfText<true>},
    {u"RIGHT", u"SAĞDAN", 1, 2, StartOrEndOfText<false>},
};

}  // namespace

const FormulaFunction* FindFormulaFunction(QStringView name, Form form) {
    // Operators are found by their first name alone. For them this text stays empty and equals
    // none of their second names.
    const QString turkish = form == Form::Call ? UpperTurkish(name) : QString();
    for (const FormulaFunction& function : Functions)
        if (function.form == form && (SameName(function.name, name) || function.turkishName == turkish))
            return &function;
    return nullptr;
}
