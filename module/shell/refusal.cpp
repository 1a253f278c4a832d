#include "module/shell/refusal.h"

#include "framework/forms/basis_zel_form.h"
#include "framework/foundation/messages.h"
#include "module/shell/batch_window.h"
#include "platform/controls/page_control.h"

namespace {

void LeadTo(TWinControl& place) {
    for (TWinControl* around = place.Parent(); around; around = around->Parent())
        if (auto* page = dynamic_cast<TTabSheet*>(around); page && page->PageControl())
            page->PageControl()->SetActivePage(page);
    place.SetFocus();
}

}  // namespace

void Refuse(TWinControl& place, const QString& why) {
    ShowMessageBox(why, InformationMessage);
    LeadTo(place);
    Abort();
}

void Refuse(TWinControl& place, int textNo) { Refuse(place, GetIdText(textNo)); }

void RefuseQuietly(TWinControl& place, const QString& why) {
    LeadTo(place);
    if (const auto* form = dynamic_cast<TBasisZelForm*>(place.ParentForm())) ShowStatus(*form, why, &place);
    Abort();
}
