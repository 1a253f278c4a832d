#pragma once

#include "platform/controls/bitmap.h"

// The clipboard that all programs of the desktop share.
class TClipboard {
public:
    bool HasText() const;
    QString AsText() const;
    void SetAsText(const QString& text);
    void Clear();
};

TClipboard& Clipboard();
