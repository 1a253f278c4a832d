#pragma once

#include <QByteArray>
#include <vector>

#include "platform/runtime/text.h"

class TOnSorguForm;
class TTabSheet;
class TWinControl;

// What a template keeps of a pre-query form, as JSON with a version: restrictions, sorting, scales, the open page, and
// the value of every control that holds an option, whichever report has added it.
//
// Not kept are passwords and the fields of records. What the reader could not set himself, as it is hidden or disabled
// for him, stays as it is. The month and company that the form proposes, and the restrictions that a page makes by
// itself, are made anew where the user left them alone; dates in fields are kept.

QByteArray WriteOptions(TOnSorguForm& form);
QByteArray WriteFormState(TOnSorguForm& form);
void ReadFormState(TOnSorguForm& form, const QByteArray& state);  // raises a warning for what is no such state

struct OptionControl {
    QString name;  // with that of its frame
    TWinControl* control;
};
std::vector<OptionControl> OptionControlsOf(TOnSorguForm& form);  // in the order in which they stand
bool IsDateControl(const TWinControl& control);
void TurnToPage(TOnSorguForm& form, TTabSheet& page);
