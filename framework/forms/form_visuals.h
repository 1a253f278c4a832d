#pragma once

#include <functional>
#include <map>

#include "platform/runtime/text.h"

class TBasisZelForm;

// Shows the charts and figures that users have hung on a form, or lets those who may do that design them.
void ShowDV(TBasisZelForm& form);

// By the number of each visual: "field|operator|source|value", and the text of the control where the form is the
// source.
using VisualRestrictions = std::map<int, QStringList>;
// The dashboards enter their windows here. The designer gets the form's edits as "name|text".
inline std::function<void(TBasisZelForm& form, const VisualRestrictions& visuals)> ShowFormBazindaGorsel;
inline std::function<void(TBasisZelForm& form, const QStringList& edits)> DesignFormVisuals;
