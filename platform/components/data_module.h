#pragma once

#include "platform/components/component.h"

// Holds the invisible components that its resource lists. Create it with CreateComponent.
class TDataModule : public TComponent {
    Q_OBJECT
    Q_PROPERTY(TNotifyEvent OnCreate MEMBER OnCreate)
    Q_PROPERTY(TNotifyEvent OnDestroy MEMBER OnDestroy)

public:
    using TComponent::TComponent;

    TNotifyEvent OnCreate, OnDestroy;

    void AfterConstruction() override;
    void BeforeDestruction() override { OnDestroy(this); }
};
