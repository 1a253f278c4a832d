#pragma once

#include "platform/controls/bitmap.h"

// What was cut or copied last, in whatever program.
class TClipboard {
public:
    bool HasText() const;
    QString AsText() const;
    void SetAsText(const QString& text);
    void Clear();
};

TClipboard& Clipboard();
