#pragma once

#include <memory>

#include "platform/runtime/text.h"

class QLabel;

// Says beside the mouse where the link of a report's cell leads. There is one at a time.
class TZelvarHintWindow {
public:
    ~TZelvarHintWindow();
    static TZelvarHintWindow& Instance();
    static void FreeAndNil();

    // At least so large; the text is never cut.
    void ShowHintWindow(const QString& AhintMessage, int Awitdh, int Aheight);

private:
    TZelvarHintWindow();

    std::unique_ptr<QLabel> label_;
};
