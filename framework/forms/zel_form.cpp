/*
 * Adds the suite's shortcut keys to dialogs, after the base class has handled the key. Alt
 * combinations are left alone.
 */
#include "framework/forms/zel_form.h"

#include "framework/controls/control_text.h"
#include "framework/foundation/host_library.h"
#include "framework/foundation/lookups.h"
#include "framework/foundation/settings.h"
#include "framework/grids/host_tools.h"
#include "platform/controls/screen.h"

namespace {

void LookUpSubCode(TWinControl* control) {
    const QString typed = GetActiveControlText();
    const QString code = typed.trimmed();
    if (code.isEmpty()) return;
    const BusyCursor busy;
    ShowSubCodeLookup(code);
    // The text is written back only if trimming changed it, so an unchanged control is not
    // touched.
    if (code != typed) SetControlText(control, code);
}

}  // namespace

void TZelForm::KeyDown(quint16& key, TShiftState shift) {
    TBasisZelForm::KeyDown(key, shift);
    if (shift.alt) return;
    TWinControl* const control = ActiveControl();
    const auto isGrid = [control](QStringView className) { return control && control->ClassName() == className; };
    // In a TStrGrid the chosen value goes only to ThreadLastValue, while a TDataStrGrid gets no F2
    // lookup here at all.
    if (key == Key::F2 && !shift.ctrl && !isGrid(u"TDataStrGrid")) {
        ThreadLastValue = ShowF2Lookup();
        if (!isGrid(u"TStrGrid")) SetControlText(control, ThreadLastValue);
        // Clearing the key marks it as used up.
        key = Key::None;
    }
    if (!shift.ctrl || IsProductId3()) return;
    switch (key) {
        case 'B':
            LookUpSubCode(control);
            key = Key::None;
            return;
        case 'R': return ShowIntegrationRefDialog();
        case 'T': return CallEntegreTarihi();
        default: return;
    }
}

#include "moc_zel_form.cpp"
