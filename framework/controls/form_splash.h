#pragma once

#include <QPoint>

#include "platform/controls/form.h"

// A small square that says "Yükleniyor..." over what is being loaded.
class TFormSplash : public TForm {
    Q_OBJECT

public:
    explicit TFormSplash(TComponent* owner = nullptr);

    void SetLocation(const TControl& control);  // centres the window over the control
    void HideIt() { Hide(); }

protected:
    void DoClose(TCloseAction& action) override;

private:
    QPoint grip_;
};
