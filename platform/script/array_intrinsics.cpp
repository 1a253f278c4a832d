/*
 * Implements the script functions that build, measure, empty, join, split and filter arrays, and
 * lists them by name with the fewest and most arguments each takes. New arrays are collected as a
 * vector of items and handed to MakeArray, and unsuitable arguments end the call through
 * RaiseFault. Join and Filter hold their list by a shared pointer while they turn its items into
 * text.
 */
#include "platform/script/intrinsics.h"
#include "platform/script/script_array.h"
#include "platform/script/text_search.h"

namespace {

Variant ArrayOf(ScriptServices&, ScriptArguments arguments) {
    std::vector<Variant> items;
    for (int i = 0; i < arguments.Count(); ++i) items.push_back(arguments[i]);
    return MakeArray(std::move(items));
}

// Dimensions count from 1, and the first is the default. A Bytes value acts as an array with one
// dimension: 5 bytes give the bounds 0 and 4, and no bytes give an upper bound of -1.
VariantArray::Bound BoundOf(ScriptArguments arguments) {
    const int dimension = arguments.Long(1, 1);
    if (arguments[0].VarType() == Variant::Type::Bytes && dimension == 1)
        return {0, int(arguments[0].ToBytes().size()) - 1};
    if (!arguments[0].IsArray()) RaiseFault(ScriptFault::TypeMismatch);
    const std::vector<VariantArray::Bound>& bounds = arguments[0].Array().bounds;
    // An array without bounds fails here for each dimension, the first included.
    if (dimension < 1 || dimension > int(bounds.size())) RaiseFault(ScriptFault::SubscriptOutOfRange);
    return bounds[size_t(dimension - 1)];
}

Variant LBound(ScriptServices&, ScriptArguments arguments) { return BoundOf(arguments).lower; }
Variant UBound(ScriptServices&, ScriptArguments arguments) { return BoundOf(arguments).upper; }

// Empties each array. One with declared bounds keeps its size, any other loses its elements.
Variant Erase(ScriptServices&, ScriptArguments arguments) {
    for (int i = 0; i < arguments.Count(); ++i) {
        Variant& variable = arguments.Variable(i);
        if (!variable.IsArray()) RaiseFault(ScriptFault::TypeMismatch);
        // Only the upper bounds are handed on: an array with the upper bounds 3 and 2 is made anew
        // from {3, 2}. Without declared bounds the list stays empty.
        std::vector<int> bounds;
        if (variable.Array().isFixed)
            for (const VariantArray::Bound bound : variable.Array().bounds) bounds.push_back(bound.upper);
        // Assigning a new array, instead of clearing the old one, leaves other variants that share
        // the old one unchanged.
        variable = MakeArray(bounds, true);
    }
    return {};
}

// The returned pointer keeps the array alive while it is read: an element may be an object whose value is computed by
// code that changes the variable.
std::shared_ptr<const VariantArray> RequireOneDimension(const Variant& value) {
    if (!value.IsArray()) RaiseFault(ScriptFault::TypeMismatch);
    // An array without dimensions passes and reads as an empty list.
    if (value.Array().bounds.size() > 1) RaiseFault(ScriptFault::TypeMismatch);
    return value.ToArray();
}

Variant Join(ScriptServices&, ScriptArguments arguments) {
    const QString delimiter = arguments.Text(1, u" "_s);
    QString text;
    for (const auto list = RequireOneDimension(arguments[0]); const Variant& item : list->items) {
        // Comparing addresses finds the first item, so delimiters stand only between items. A Null
        // adds no text but keeps its delimiter: 1, Null and 3 joined by "-" give "1--3".
        if (&item != &list->items.front()) AppendText(text, delimiter);
        if (!item.IsNull()) AppendText(text, ToScriptText(item));
    }
    return text;
}

Variant Split(ScriptServices&, ScriptArguments arguments) {
    const QString text = arguments.Text(0);
    const QString delimiter = arguments.Text(1, u" "_s);
    int count = arguments.Long(2, -1);
    const bool ignoresCase = arguments.IgnoresCase(3);
    if (count < -1) RaiseFault(ScriptFault::InvalidCall);
    std::vector<Variant> parts;
    // An empty text gives an array without elements, not one with an empty element.
    if (text.isEmpty() || count == 0) return MakeArray(std::move(parts));
    qsizetype from = 0;
    // `count` is the number of parts still allowed, and the last part takes the rest: "a,b,c" with
    // a count of 2 gives "a" and "b,c". The default of -1 moves away from 1 and so sets no limit.
    // An empty delimiter skips the loop, and the whole text is the only part.
    for (; count != 1 && !delimiter.isEmpty(); --count) {
        const qsizetype at = FindText(text, delimiter, from, ignoresCase);
        if (at < 0) break;
        CheckElementCount(std::ssize(parts) + 1);
        parts.push_back(text.sliced(from, at - from));
        from = at + delimiter.size();
    }
    // The rest is added even when it is empty, so "a," gives "a" and "".
    parts.push_back(text.sliced(from));
    return MakeArray(std::move(parts));
}

Variant Filter(ScriptServices&, ScriptArguments arguments) {
    const QString wanted = arguments.Text(1);
    const bool keeps = arguments.Flag(2, true);
    const bool ignoresCase = arguments.IgnoresCase(3);
    std::vector<Variant> matches;
    for (const auto list = RequireOneDimension(arguments[0]); const Variant& item : list->items) {
        CountScriptStep();
        const QString text = item.IsNull() ? QString() : ToScriptText(item);
        // Comparing with `keeps` turns the test around: when it is false, the items without the
        // wanted text are collected. The result holds texts, even where the list held numbers.
        if ((FindText(text, wanted, 0, ignoresCase) >= 0) == keeps) matches.push_back(text);
    }
    return MakeArray(std::move(matches));
}

}  // namespace

IntrinsicList ArrayIntrinsics() {
    static const Intrinsic functions[] = {
        {u"Array"_s, 0, USHRT_MAX, ArrayOf}, {u"Erase"_s, 1, USHRT_MAX, Erase},
        {u"Filter"_s, 2, 4, Filter},         {u"Join"_s, 1, 2, Join},
        {u"LBound"_s, 1, 2, LBound},         {u"Split"_s, 1, 4, Split},
        {u"UBound"_s, 1, 2, UBound},
    };
    return functions;
}
