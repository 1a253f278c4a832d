#pragma once

#include <functional>

#include "module/common/payroll_items.h"

class TRadioGroup;
class TZelEdit;

// Of a choice between the kinds, and the number beside it.
ItemKey EnteredItem(const TRadioGroup& kinds, const TZelEdit& number);

// The name follows the number, and the kind where that is chosen: by the place of its button.
void BindItemName(TZelEdit& name, TZelEdit& number, const std::function<int()>& kind, TRadioGroup* kinds = nullptr);
void BindItemName(TZelEdit& name, TZelEdit& number, int kind);
void BindItemName(TZelEdit& name, TZelEdit& number, TRadioGroup& kinds);
