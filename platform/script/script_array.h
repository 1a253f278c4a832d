#pragma once

#include "platform/script/script_value.h"

// A list from 0 on, as Array and Split give it.
Variant MakeArray(std::vector<Variant> items);

// Bounds count from 0. An array that was declared with its bounds keeps them.
Variant MakeArray(const std::vector<int>& upperBounds, bool isFixed = false);
// ReDim Preserve: only the last dimension may change. Gives what no longer fits, which may run code when it dies.
std::vector<Variant> ResizeArray(VariantArray& array, const std::vector<int>& upperBounds);

// The place of an element among the items; raises 9.
size_t IndexOf(const VariantArray& array, std::span<const int> indices);

// What value(arguments) is when a member gave the value and takes no arguments itself: rs.Fields("NAME")
Variant ElementOf(const Variant& value, std::span<Variant> arguments);

// The items in the order of For Each: the first index runs fastest.
std::vector<Variant> ItemsInOrder(const VariantArray& array);
