/*
 * Reads a date box in two ways, which differ in how they treat text that doesn't parse.
 */
#include "module/termination/entered_date.h"

#include "framework/controls/zel_mask_edit.h"
#include "module/shell/refusal.h"
#include "platform/runtime/clock.h"

TDateTime EnteredDate(TZelMaskEdit& edit) {
    const std::optional<TDateTime> date = ParseDate(edit.Text());
    // This call must not return, since the next line dereferences the optional.
    if (!date) RefuseQuietly(edit, u"Geçerli bir tarih girilmeli."_s);
    return *date;
}

TDateTime DateOrToday(TZelMaskEdit& edit) {
    if (const std::optional<TDateTime> date = ParseDate(edit.Text())) return *date;
    edit.SetText(DateToText(Today()));
    return Today();
}
