#pragma once

#include "platform/runtime/variant.h"

class TComponent;
class TWinControl;

// The texts of controls, whatever kind of control it is.

// A control that takes a value from outside in its own way.
class ILookUpSetValue {
public:
    virtual ~ILookUpSetValue() = default;
    virtual void SetValue(const QString& text) = 0;
};

QString GetActiveControlText();
// As if the user had entered it. False when there is no text, or the control cannot be used now or is read only.
bool SetControlText(TWinControl* control, const QString& text);

// "#1234" is text 1234 of the running module; every other caption is itself.
QString ResolveTextIdCaption(const QString& caption, bool removeAmpersand);

// What the user left in a control, to be brought back. Blanks count only where the program is set so.
void AssignLastValue(Variant& lastValue, const QString& text);

// Asks whether a year before 1900 was meant as one of two digits, and makes it one: year 23 becomes 2023.
bool ConfirmCenturyOfDate(TDateTime& date);

// By the name of a class, which may be from another module.
bool ComponentInheritsFromClassName(const TComponent* component, QStringView className);
