/*
 * Provides the script functions that convert a value to a given type or tell which type it has.
 * Two templates fit simple functions of one value to the signature of an intrinsic: Convert reads
 * the plain value and refuses Null, while Test passes Null and objects on to its check. The table
 * at the end pairs each script name with such an instance or with a function of its own.
 */
#include "platform/script/intrinsics.h"

namespace {

using Type = Variant::Type;

template <auto convert>
Variant Convert(ScriptServices&, ScriptArguments arguments) {
    const Variant value = PlainValue(arguments[0]);
    if (value.IsNull()) RaiseFault(ScriptFault::InvalidUseOfNull);
    return convert(value);
}

// ToScriptDate gives a bare number, which Convert would return as a Double; the wrapper keeps the
// type Date.
Variant ToDateValue(const Variant& value) { return Variant::Date(ToScriptDate(value)); }

// Tests the value that an object stands for, if it has one: IsNull(query.Fields("TUTAR")) tests the value of the field.
template <auto is>
Variant Test(ScriptServices&, ScriptArguments arguments) {
    return is(ValueOrObject(arguments[0]));
}

// Looks at the argument itself, not at the value that an object stands for, unlike the functions
// made by Test.
Variant IsObject(ScriptServices&, ScriptArguments arguments) { return arguments[0].IsObject(); }

Variant VarType(ScriptServices&, ScriptArguments arguments) {
    const Type type = ValueOrObject(arguments[0]).VarType();
    // Scripts see an Int64 as an Integer, so 20 is reported as 3. Other types keep their number.
    return NumberOf(int(type == Type::Int64 ? Type::Integer : type));
}

Variant TypeName(ScriptServices&, ScriptArguments arguments) { return TypeNameOf(arguments[0]); }

}  // namespace

IntrinsicList ConversionIntrinsics() {
    static const Intrinsic functions[] = {
        {u"CBool"_s, 1, 1, Convert<ToBoolean>},
        {u"CByte"_s, 1, 1, Convert<ToByte>},
        {u"CCur"_s, 1, 1, Convert<ToCurrency>},
        {u"CDate"_s, 1, 1, Convert<ToDateValue>},
        {u"CDbl"_s, 1, 1, Convert<ToNumber>},
        {u"CInt"_s, 1, 1, Convert<ToInteger>},
        {u"CLng"_s, 1, 1, Convert<ToLong>},
        {u"CSng"_s, 1, 1, Convert<ToSingle>},
        {u"CStr"_s, 1, 1, Convert<ToScriptText>},
        {u"IsArray"_s, 1, 1,
         Test<[](const Variant& value) { return value.IsArray() || value.VarType() == Type::Bytes; }>},
        {u"IsDate"_s, 1, 1, Test<IsScriptDate>},
        {u"IsEmpty"_s, 1, 1, Test<[](const Variant& value) { return value.IsEmpty(); }>},
        {u"IsNull"_s, 1, 1, Test<[](const Variant& value) { return value.IsNull(); }>},
        {u"IsNumeric"_s, 1, 1, Test<IsScriptNumeric>},
        {u"IsObject"_s, 1, 1, IsObject},
        {u"TypeName"_s, 1, 1, TypeName},
        {u"VarType"_s, 1, 1, VarType},
    };
    return functions;
}
