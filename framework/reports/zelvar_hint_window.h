#pragma once

#include <memory>

#include "platform/runtime/text.h"

class QLabel;

// The hint beside the mouse that tells where the link in a report's cell leads. Only one can exist.
class TZelvarHintWindow {
public:
    ~TZelvarHintWindow();
    static TZelvarHintWindow& Instance();
    static void FreeAndNil();

    // `Awitdh` and `Aheight` are the smallest size; the window grows with its text.
    void ShowHintWindow(const QString& AhintMessage, int Awitdh, int Aheight);

private:
    TZelvarHintWindow();

    std::unique_ptr<QLabel> label_;
};
