/*
 * Declares a status bar that reports right-to-left layout as flipped, and a text helper.
 */
#pragma once

#include "platform/controls/status_bar.h"

class TZelStatusBar : public TStatusBar {
    Q_OBJECT

public:
    explicit TZelStatusBar(TComponent* owner = nullptr) : TStatusBar(owner) {}

    bool isFlipped() const { return IsRightToLeft(); }
};

void SetStatusText(TStatusBar& bar, const QString& text);
