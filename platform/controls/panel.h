/*
 * Splits a panel in two: TCustomPanel stores and paints the caption, alignment and bevel, and
 * TPanel makes them properties and hands its enabled state on to the controls inside.
 */
#pragma once

#include "platform/controls/win_control.h"

// Holds other controls. See Layout for how it arranges them.
class TCustomPanel : public TWinControl {
    Q_OBJECT

public:
    enum TBevelCut { bvNone, bvLowered, bvRaised, bvSpace };
    Q_ENUM(TBevelCut)

    QString Caption() const { return caption_; }
    void SetCaption(const QString& caption);
    TAlignment Alignment() const { return alignment_; }
    void SetAlignment(TAlignment alignment);
    TBevelCut BevelOuter() const { return bevel_; }
    void SetBevelOuter(TBevelCut bevel);

protected:
    // Protected, so only derived classes such as TPanel can be created.
    explicit TCustomPanel(TComponent* owner);
    void Paint(TCanvas& canvas) override;

private:
    QString caption_;
    TAlignment alignment_ = taCenter;
    TBevelCut bevel_ = bvNone;
};

class TPanel : public TCustomPanel {
    Q_OBJECT
    Q_PROPERTY(QString Caption READ Caption WRITE SetCaption)
    Q_PROPERTY(TAlignment Alignment READ Alignment WRITE SetAlignment)
    Q_PROPERTY(TBevelCut BevelOuter READ BevelOuter WRITE SetBevelOuter)

public:
    explicit TPanel(TComponent* owner = nullptr) : TCustomPanel(owner) {}

protected:
    // Only TPanel does this; another class derived from TCustomPanel has to override
    // EnabledChanged itself.
    void EnabledChanged() override { PassEnabledToChildren(); }
};
