#pragma once

#include "platform/components/component.h"

// Holds components that are not to be seen, as its resource names them. Make it with CreateComponent.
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
