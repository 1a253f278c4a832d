#pragma once

#include "platform/runtime/variant.h"

class TComponent;

// The functions of a form that the suite's outside libraries can call.
class IZelvarDataBridge {
public:
    virtual ~IZelvarDataBridge() = default;
    virtual Variant GetFormReference() = 0;  // the form's handle
    // Values by number. Which numbers exist depends on the kind of form.
    virtual Variant GetData(int key) const = 0;
    virtual void SetData(int key, const Variant& value) = 0;
    virtual QString GetComponentDisplayName(const TComponent& component) const = 0;
    virtual QString GetControlDisplayText(const TComponent& control) const = 0;
    virtual TComponent* FindFormComponent(const QString& name) = 0;  // the form's class name finds the form itself
    // Returns the object with which scripts work. It is empty for a component that the form does not have.
    virtual Variant GetChildComponentDispatch(const QString& name) = 0;
    virtual Variant GetComponentDispatch(TComponent* component) = 0;
    virtual void BuildCustomMenu(bool DontAttach, const QString& Lines) = 0;
    virtual void RemoveCustomMenu() = 0;
    virtual bool SupportsDataBridge() const { return true; }
    virtual bool InheritsFromClassOf(const TComponent& component, const TComponent& other) const = 0;
};
