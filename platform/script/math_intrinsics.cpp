#include <bit>
#include <cmath>

#include "platform/runtime/clock.h"
#include "platform/script/intrinsics.h"
#include "platform/script/script_operators.h"

namespace {

using Type = Variant::Type;

bool IsWhole(const Variant& value) { return value.VarType() <= Type::Integer || value.VarType() == Type::Byte; }

// Returns the argument as a number of its own type. A text becomes a Double, Empty and a Boolean become an Integer,
// Null stays Null.
Variant ToNumberKeepingType(const Variant& value) {
    const Variant plain = PlainValue(value);
    switch (plain.VarType()) {
        case Type::Empty: return Variant::SmallInt(0);
        case Type::Boolean: return Variant::SmallInt(plain.Whole() ? -1 : 0);
        case Type::Text: return ToNumber(plain);
        default: break;
    }
    if (!plain.IsNull()) ToNumber(plain);
    return plain;
}

Variant MakeNumber(Type type, double number) {
    switch (type) {
        case Type::Single: return Variant::Single(float(number));
        case Type::Currency: return Variant::Currency(number);
        case Type::Date: return Variant::Date(ToScriptDate(number));
        default: return number;
    }
}

template <double (*round)(double)>
Variant RoundToWhole(ScriptServices&, ScriptArguments arguments) {
    const Variant value = ToNumberKeepingType(arguments[0]);
    return value.IsNull() || IsWhole(value) ? value : MakeNumber(value.VarType(), round(value.Number()));
}

Variant Abs(ScriptServices&, ScriptArguments arguments) {
    const Variant value = ToNumberKeepingType(arguments[0]);
    return !value.IsNull() && ToNumber(value) < 0 ? NegateValue(value) : value;
}

Variant Sgn(ScriptServices&, ScriptArguments arguments) {
    const double value = ToNumber(arguments[0]);
    return Variant::SmallInt(value > 0 ? 1 : value < 0 ? -1 : 0);
}

Variant Round(ScriptServices&, ScriptArguments arguments) {
    const Variant value = ToNumberKeepingType(arguments[0]);
    const int decimals = arguments.Long(1);
    if (decimals < 0 || decimals > 22) RaiseFault(ScriptFault::InvalidCall);
    if (value.IsNull()) RaiseFault(ScriptFault::InvalidUseOfNull);
    if (value.VarType() == Type::Currency) return Variant::Currency(RoundCurrency(value.Number(), decimals));
    return IsWhole(value) ? value : MakeNumber(value.VarType(), RoundToEven(value.Number(), decimals));
}

template <double (*calculate)(double)>
Variant Calculate(ScriptServices&, ScriptArguments arguments) {
    const double result = calculate(ToNumber(arguments[0]));
    if (std::isnan(result)) RaiseFault(ScriptFault::InvalidCall);
    if (std::isinf(result)) RaiseFault(ScriptFault::Overflow);
    return result;
}

double Logarithm(double value) { return value > 0 ? std::log(value) : NAN; }

template <int base>
Variant FormatInBase(ScriptServices&, ScriptArguments arguments) {
    const Variant value = ToNumberKeepingType(arguments[0]);
    if (value.IsNull()) return value;
    const int number = ToLong(value);
    const quint32 bits = value.VarType() == Type::SmallInt ? quint16(number) : quint32(number);
    return QString::number(bits, base).toUpper();
}

constexpr quint32 RandomMask = 0xFFFFFF;

// Gives the same sequence on every machine, because scripts that set the seed themselves expect it.
Variant Rnd(ScriptServices& services, ScriptArguments arguments) {
    const float seed = arguments.Has(0) ? float(ToNumber(arguments[0])) : 1;
    if (seed < 0) {
        const quint32 bits = std::bit_cast<quint32>(seed);
        services.RandomState = (bits + (bits >> 24)) & RandomMask;
    }
    if (seed != 0) services.RandomState = (services.RandomState * 0x43FD43FD + 0xC39EC3) & RandomMask;
    return Variant::Single(float(services.RandomState) / float(RandomMask + 1));
}

Variant Randomize(ScriptServices& services, ScriptArguments arguments) {
    const double seed = arguments.Has(0) ? ToNumber(arguments[0]) : Now();
    const quint64 bits = std::bit_cast<quint64>(seed);
    const quint32 high = quint32(arguments.Has(0) ? bits >> 32 : bits ^ (bits >> 32));
    services.RandomState = (services.RandomState & 0xFF0000FF) | (((high >> 16) ^ (high & 0xFFFF)) << 8 & 0xFFFF00);
    return {};
}

Variant RGB(ScriptServices&, ScriptArguments arguments) {
    int colour = 0;
    for (int i = 2; i >= 0; --i) {
        const int part = arguments.Long(i);
        if (part < 0) RaiseFault(ScriptFault::InvalidCall);
        colour = colour << 8 | std::min(part, 255);
    }
    return colour;
}

}  // namespace

IntrinsicList MathIntrinsics() {
    static const Intrinsic functions[] = {
        {u"Abs"_s, 1, 1, Abs},
        {u"Sgn"_s, 1, 1, Sgn},
        {u"Int"_s, 1, 1, RoundToWhole<std::floor>},
        {u"Fix"_s, 1, 1, RoundToWhole<std::trunc>},
        {u"Round"_s, 1, 2, Round},
        {u"Sqr"_s, 1, 1, Calculate<std::sqrt>},
        {u"Exp"_s, 1, 1, Calculate<std::exp>},
        {u"Log"_s, 1, 1, Calculate<Logarithm>},
        {u"Sin"_s, 1, 1, Calculate<std::sin>},
        {u"Cos"_s, 1, 1, Calculate<std::cos>},
        {u"Tan"_s, 1, 1, Calculate<std::tan>},
        {u"Atn"_s, 1, 1, Calculate<std::atan>},
        {u"Hex"_s, 1, 1, FormatInBase<16>},
        {u"Oct"_s, 1, 1, FormatInBase<8>},
        {u"Rnd"_s, 0, 1, Rnd},
        {u"Randomize"_s, 0, 1, Randomize},
        {u"RGB"_s, 3, 3, RGB},
    };
    return functions;
}
