#pragma once

#include <functional>
#include <map>

#include "platform/runtime/text.h"

class TBasisZelForm;

// Shows the charts and figures that users have attached to a form. Users who have the right can design them instead.
void ShowDV(TBasisZelForm& form);

// The conditions of each visual, by its number, as "field|operator|source|value". If the source is the form, the text
// of its control follows.
using VisualRestrictions = std::map<int, QStringList>;
// The dashboards register their windows here. The designer gets the form's edits as "name|text".
inline std::function<void(TBasisZelForm& form, const VisualRestrictions& visuals)> ShowFormBazindaGorsel;
inline std::function<void(TBasisZelForm& form, const QStringList& edits)> DesignFormVisuals;
