#include "host/host_library.h"

#include "framework/controls/rehber_btn.h"
#include "framework/foundation/library_slots.h"
#include "platform/controls/form.h"
#include "platform/controls/string_grid.h"
#include "platform/grids/cx_grid.h"

namespace {

// Ctrl+G leads from grid to grid.
void SelectGridComponent(DataGlobal, TObject* window) {
    const auto& form = dynamic_cast<TForm&>(*window);
    std::vector<TWinControl*> controls = form.TabControls();
    if (const auto here = std::ranges::find(controls, form.ActiveControl()); here != controls.end())
        std::ranges::rotate(controls, here + 1);
    const auto grid = std::ranges::find_if(controls, [](TWinControl* control) {
        return control->CanFocus() && (dynamic_cast<TStringGrid*>(control) || dynamic_cast<TcxGrid*>(control));
    });
    if (grid != controls.end()) (*grid)->SetFocus();
}

// Ctrl+F2 presses the look-up button of the field: the one that says so, or the one right behind it.
void TriggerSpeedButton(DataGlobal, TObject* window) {
    const TWinControl* const field = dynamic_cast<TForm&>(*window).ActiveControl();
    const TControl* before = nullptr;
    for (TControl* control : field->Parent()->Controls()) {
        auto* const button = dynamic_cast<TRehberBtn*>(control);
        const TControl* const served = button && button->LUCustomEdit() ? button->LUCustomEdit() : before;
        if (button && served == field && button->Visible() && button->Enabled()) return button->Click();
        before = control;
    }
}

}  // namespace

HostLibrary::HostLibrary() {
    Export<void(DataGlobal, TObject*)>("SelectGridComponent", SelectGridComponent);
    Export<void(DataGlobal, TObject*)>("TriggerSpeedButton", TriggerSpeedButton);
}
