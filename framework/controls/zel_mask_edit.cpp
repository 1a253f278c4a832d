/*
 * Completes and checks a typed date when the user leaves the field, and brings back the last value
 * kept on an earlier exit. The date handling needs IsDateMaskActive; with another mask, pasting
 * and leaving work as in TMaskEdit.
 */
#include "framework/controls/zel_mask_edit.h"

#include "framework/controls/control_text.h"
#include "framework/controls/typed_date.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/calendar.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/thread_session.h"

namespace {
const ClassRegistration<TZelMaskEdit> registration;
}

bool TZelMaskEdit::IsDateMaskActive() const {
    // Without a session the mask alone decides.
    const bool isIran = ThreadSession && ThreadSession->ZelvarCulture() == ncIran;
    return !isIran && EditMask() == BuildDateEditMask();
}

void TZelMaskEdit::CheckDate() {
    constexpr int noDate = -2577;
    AlignDigits();
    SetText(CompletedDate(EditText()));
    std::optional<TDateTime> date = DataCheck::Date(Text());
    // Has to leave by an exception, because the next line reads the date without another test.
    if (!date) RaiseWarning(GetIdText(noDate));
    if (ConfirmCenturyOfDate(*date)) SetText(DateToText(*date));
}

void TZelMaskEdit::PasteFromClipboard() {
    if (ReadOnly()) return;
    IsDateMaskActive() ? PasteDate(*this) : TMaskEdit::PasteFromClipboard();
}

void TZelMaskEdit::Exit() {
    // A blank text skips the check only while AllowNullDate is set.
    if (IsDateMaskActive() && (!IsBlank() || !AllowNullDate)) CheckDate();
    TMaskEdit::Exit();
}

void TZelMaskEdit::DoExit() {
    TMaskEdit::DoExit();
    if (!IsBlank()) lastValue_.Keep(EditText());
}

void TZelMaskEdit::KeyDown(quint16& key, TShiftState shift) {
    TMaskEdit::KeyDown(key, shift);
    if (ReadOnly() || !lastValue_.IsRecalledBy(key, shift)) return;
    SetText(lastValue_.Text());
    GoToNextControl(*this);
    key = Key::None;
}

#include "moc_zel_mask_edit.cpp"
