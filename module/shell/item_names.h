#pragma once

#include <functional>
#include <optional>

#include "module/engine/lines/item_lines.h"

class TRadioGroup;
class TZelEdit;

std::optional<QString> ShownName(ItemKey item);  // in the user's language; nothing for an unknown item

// The name follows the number, and the kind where that is chosen: by the place of its button.
void NameItem(TZelEdit& name, TZelEdit& number, const std::function<int()>& kind, TRadioGroup* kinds = nullptr);
void NameItem(TZelEdit& name, TZelEdit& number, int kind);
void NameItem(TZelEdit& name, TZelEdit& number, TRadioGroup& kinds);
