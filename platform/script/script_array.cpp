/*
 * Creates, resizes, indexes and lists the arrays of scripts. Elements lie in one flat vector in
 * which the last index runs fastest; IndexOf turns indices into a position there, and ResizeArray
 * and ItemsInOrder depend on the same layout. The number of items must equal the product of the
 * dimension lengths.
 */
#include "platform/script/script_array.h"

#include <utility>

Variant MakeArray(std::vector<Variant> items) {
    const auto array = std::make_shared<VariantArray>();
    // An empty list gets the upper bound -1, which stands for a length of zero.
    array->bounds = {{0, int(items.size()) - 1}};
    array->items = std::move(items);
    return array;
}

namespace {

// Multiplies the lengths, so the bounds 1 and 2 give 2 * 3 = 6. The count is checked after each
// factor, before the next one can enlarge it further.
size_t CountElements(const std::vector<int>& upperBounds) {
    if (upperBounds.size() > MaxDimensions) RaiseFault(ScriptFault::SubscriptOutOfRange);
    qint64 count = 1;
    for (const int upper : upperBounds) {
        if (upper < -1) RaiseFault(ScriptFault::SubscriptOutOfRange);
        count *= qint64(upper) + 1;
        CheckElementCount(count);
    }
    return size_t(count);
}

}  // namespace

Variant MakeArray(const std::vector<int>& upperBounds, bool isFixed) {
    const auto array = std::make_shared<VariantArray>();
    // Without bounds the array has no elements; CountElements would return 1 for an empty list.
    if (!upperBounds.empty()) array->items.resize(CountElements(upperBounds));
    for (const int upper : upperBounds) array->bounds.push_back({0, upper});
    array->isFixed = isFixed && !upperBounds.empty();
    return array;
}

// Changes the upper bound of the last dimension only and keeps the elements that still fit. The
// old contents that are no longer needed go to the caller, so they are destroyed after bounds and
// items agree again.
std::vector<Variant> ResizeArray(VariantArray& array, const std::vector<int>& upperBounds) {
    bool fits = array.bounds.size() == upperBounds.size();
    for (size_t i = 0; fits && i + 1 < upperBounds.size(); ++i) fits = array.bounds[i].upper == upperBounds[i];
    if (!fits) RaiseFault(ScriptFault::SubscriptOutOfRange);
    // Raises its faults before the array is touched.
    const size_t count = CountElements(upperBounds);
    const size_t before = size_t(qint64(array.bounds.back().upper) + 1);
    const size_t after = size_t(qint64(upperBounds.back()) + 1);
    array.bounds.back().upper = upperBounds.back();
    if (upperBounds.size() == 1) {
        const auto end = array.items.begin() + qsizetype(std::min(count, array.items.size()));
        std::vector<Variant> dropped(std::move_iterator{end}, std::move_iterator{array.items.end()});
        array.items.resize(count);
        return dropped;
    }

    std::vector<Variant> items(count);
    // Each row moves because its length changes: going from bounds (1, 2) to (1, 3), the element
    // (1, 0) moves from 3 to 4. Testing after first avoids a division by zero.
    for (size_t row = 0; after > 0 && row < count / after; ++row)
        for (size_t i = 0; i < std::min(before, after); ++i)
            items[row * after + i] = std::move(array.items[row * before + i]);
    return std::exchange(array.items, std::move(items));
}

size_t IndexOf(const VariantArray& array, std::span<const int> indices) {
    if (indices.size() != array.bounds.size()) RaiseFault(ScriptFault::SubscriptOutOfRange);
    size_t at = 0;
    for (size_t i = 0; i < indices.size(); ++i) {
        const auto [lower, upper] = array.bounds[i];
        if (indices[i] < lower || indices[i] > upper)
            RaiseFault(ScriptFault::SubscriptOutOfRange, DescribeValue(indices[i]));
        // With bounds (1, 2), the indices (1, 2) give 1 and then 1 * 3 + 2 = 5.
        at = at * size_t(qint64(upper) - lower + 1) + size_t(indices[i] - lower);
    }
    return at;
}

Variant ElementOf(const Variant& value, std::span<Variant> arguments) {
    if (arguments.empty()) return value;
    if (value.IsObject() && value.Object())
        return value.ToObject()->Invoke(AutomationObject::DefaultMember, AutomationObject::Access::Get, arguments);
    if (!value.IsArray()) RaiseFault(ScriptFault::WrongArguments);
    std::vector<int> indices;
    for (const Variant& argument : arguments) indices.push_back(ToLong(argument));
    return value.Array().items[IndexOf(value.Array(), indices)];
}

// Lists the elements with the first index running fastest, unlike their storage: bounds (1, 2)
// give the positions 0, 3, 1, 4, 2, 5.
std::vector<Variant> ItemsInOrder(const VariantArray& array) {
    if (array.bounds.size() < 2) return array.items;
    std::vector<Variant> items;
    items.reserve(array.items.size());
    std::vector<int> indices;
    for (const VariantArray::Bound& bound : array.bounds) indices.push_back(bound.lower);
    while (items.size() < array.items.size()) {
        items.push_back(array.items[IndexOf(array, indices)]);
        // Counts up like an odometer: an index past its bound restarts and carries into the next
        // dimension.
        for (size_t i = 0; i < indices.size() && ++indices[i] > array.bounds[i].upper; ++i)
            indices[i] = array.bounds[i].lower;
    }
    return items;
}
