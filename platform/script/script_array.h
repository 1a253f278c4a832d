#pragma once

#include "platform/script/script_value.h"

// Makes an array with one dimension and indices from 0, as the script functions Array and Split return it.
Variant MakeArray(std::vector<Variant> items);

// Makes an array whose indices begin at 0. `isFixed` is for an array declared with its bounds, which ReDim can't
// change.
Variant MakeArray(const std::vector<int>& upperBounds, bool isFixed = false);
// Resizes an array for ReDim Preserve: only the last dimension may change. Returns the elements that no longer fit,
// because deleting them may run script code.
std::vector<Variant> ResizeArray(VariantArray& array, const std::vector<int>& upperBounds);

// Returns the position of an element in `array.items`. Raises error 9 if the indices don't fit the array.
size_t IndexOf(const VariantArray& array, std::span<const int> indices);

// For a member that takes no arguments itself, as in rs.Fields("NAME"): applies the arguments to the value that the
// member has returned.
Variant ElementOf(const Variant& value, std::span<Variant> arguments);

// Returns the items in the order of For Each, in which the first index changes fastest.
std::vector<Variant> ItemsInOrder(const VariantArray& array);
