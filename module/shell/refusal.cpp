/*
 * Rejects input at a control by showing the reason and moving the focus there, then calls Abort so
 * that the caller doesn't continue.
 */
#include "module/shell/refusal.h"

#include "framework/foundation/messages.h"
#include "platform/controls/field_note.h"
#include "platform/controls/page_control.h"

namespace {

// Tab sheets may be nested, so all parents are visited. The focus comes last, since a control on a
// hidden page can't take it.
void ShowAndFocus(TWinControl& place) {
    for (TWinControl* around = place.Parent(); around; around = around->Parent())
        if (auto* page = dynamic_cast<TTabSheet*>(around); page && page->PageControl())
            page->PageControl()->SetActivePage(page);
    place.SetFocus();
}

}  // namespace

void Refuse(TWinControl& place, const QString& why) {
    ShowMessageBox(why, InformationMessage);
    ShowAndFocus(place);
    Abort();
}

void Refuse(TWinControl& place, int textNo) { Refuse(place, GetIdText(textNo)); }

void RefuseQuietly(TWinControl& place, const QString& why) {
    ShowAndFocus(place);
    ShowNoteAt(place, why);
    Abort();
}
