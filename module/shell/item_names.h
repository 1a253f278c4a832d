#pragma once

#include <functional>

#include "module/common/payroll_items.h"

class TRadioGroup;
class TZelEdit;

// Of a choice between the kinds, and the number beside it.
ItemKey ItemIn(const TRadioGroup& kinds, const TZelEdit& number);

// The name follows the number, and the kind where that is chosen: by the place of its button.
void NameItem(TZelEdit& name, TZelEdit& number, const std::function<int()>& kind, TRadioGroup* kinds = nullptr);
void NameItem(TZelEdit& name, TZelEdit& number, int kind);
void NameItem(TZelEdit& name, TZelEdit& number, TRadioGroup& kinds);
