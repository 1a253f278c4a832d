#pragma once

#include <QByteArray>
#include <vector>

#include "platform/runtime/text.h"

class TOnSorguForm;
class TTabSheet;
class TWinControl;

// Write and read the state of a selection form that a template stores, as JSON with a version: restrictions, sorting,
// scales, the open page, and the value of every control that holds an option, in any report. Passwords and fields of
// records are not stored. Reading doesn't change controls that are hidden or disabled for the user. If a month or
// company still had its initial value when the template was saved, reading sets the current initial value. Restrictions
// that a page adds by itself are renewed in the same way, but dates in fields stay as stored.

QByteArray WriteOptions(TOnSorguForm& form);
QByteArray WriteFormState(TOnSorguForm& form);
void ReadFormState(TOnSorguForm& form, const QByteArray& state);  // raises a warning for an invalid state

struct OptionControl {
    QString name;  // preceded by the name of its frame, if it is in one
    TWinControl* control;
};
std::vector<OptionControl> OptionControlsOf(TOnSorguForm& form);  // in their order on the form
bool IsDateControl(const TWinControl& control);
void TurnToPage(TOnSorguForm& form, TTabSheet& page);
