#pragma once

#include "platform/runtime/variant.h"

class TComponent;
class TWinControl;

// Functions that read and write the text of any kind of control.

// Implemented by controls that receive a value from SetControlText in their own way.
class ILookUpSetValue {
public:
    virtual ~ILookUpSetValue() = default;
    virtual void SetValue(const QString& text) = 0;
};

QString GetActiveControlText();
// Sets the text as if the user had entered it. Returns false if the text is empty, or if the control is disabled,
// hidden or read-only.
bool SetControlText(TWinControl* control, const QString& text);

// Returns text 1234 of the running module for the caption "#1234", and any other caption unchanged.
QString ResolveTextIdCaption(const QString& caption, bool removeAmpersand);

// Stores the text that the user left in a control, so that he can recall it later. A blank text is stored only if the
// program's settings say so.
void AssignLastValue(Variant& lastValue, const QString& text);

// If the year is before 1900, asks the user whether to correct it. If he agrees, only its last two digits count: year
// 23 becomes 2023.
bool ConfirmCenturyOfDate(TDateTime& date);

// Whether the component's class or one of its base classes has this name. That also works for classes of another
// module.
bool ComponentInheritsFromClassName(const TComponent* component, QStringView className);
