#pragma once

#include <functional>

#include "module/common/payroll_items.h"

class TRadioGroup;
class TZelEdit;

// The item whose kind is chosen in `kinds` and whose number is in the edit.
ItemKey EnteredItem(const TRadioGroup& kinds, const TZelEdit& number);

// Makes `name` always show the name of the item whose number is in `number`. Where the clerk chooses the kind, it
// follows from the index of the chosen button in `kinds`.
void BindItemName(TZelEdit& name, TZelEdit& number, const std::function<int()>& kind, TRadioGroup* kinds = nullptr);
void BindItemName(TZelEdit& name, TZelEdit& number, int kind);
void BindItemName(TZelEdit& name, TZelEdit& number, TRadioGroup& kinds);
