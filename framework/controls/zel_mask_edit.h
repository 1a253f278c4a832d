#pragma once

#include "framework/controls/entry_control.h"
#include "platform/controls/mask_edit.h"

// An edit with a mask. With the mask of BuildDateEditMask it completes partly typed dates and refuses invalid ones.
class TZelMaskEdit : public TMaskEdit {
    Q_OBJECT
    Q_PROPERTY(bool AllowNullDate MEMBER AllowNullDate)

public:
    explicit TZelMaskEdit(TComponent* owner = nullptr) : TMaskEdit(owner) {}

    bool AllowNullDate = true;  // otherwise an empty date becomes today

    void PasteFromClipboard() override;

protected:
    void Exit() override;
    void DoExit() override;
    void KeyDown(quint16& key, TShiftState shift) override;

private:
    bool IsDateMaskActive() const;
    void CheckDate();

    TLastValue lastValue_;
};
