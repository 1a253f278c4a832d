/*
 * Registers functions by name in three libraries, so that callers find them there. Two act on the
 * window they are given, one passes a grid on to the export, and the rest tell the user that a
 * feature isn't installed. Start-up creates this object before any module opens and keeps it until
 * the program ends.
 */
#include "host/host_library.h"

#include "framework/controls/rehber_btn.h"
#include "framework/foundation/host_library.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/not_installed.h"
#include "framework/grids/str_grid.h"
#include "framework/grids/str_grid_export.h"
#include "platform/controls/form.h"
#include "platform/controls/string_grid.h"
#include "platform/grids/cx_grid.h"

namespace {

// Called by Ctrl+G: moves the focus to the next grid of the window.
void SelectGridComponent(DataGlobal, TObject* window) {
    const auto& form = dynamic_cast<TForm&>(*window);
    std::vector<TWinControl*> controls = form.TabControls();
    // Puts the controls after the active one first and the active one last. With A, B, C, D and B
    // active, the order becomes C, D, A, B, so the search wraps around. If the active control
    // isn't in the list, the search begins at the first control.
    if (const auto here = std::ranges::find(controls, form.ActiveControl()); here != controls.end())
        std::ranges::rotate(controls, here + 1);
    const auto grid = std::ranges::find_if(controls, [](TWinControl* control) {
        return control->CanFocus() && (dynamic_cast<TStringGrid*>(control) || dynamic_cast<TcxGrid*>(control));
    });
    // Without a usable grid the focus stays where it is.
    if (grid != controls.end()) (*grid)->SetFocus();
}

// Called by Alt+Down and Ctrl+F2: opens the look-up of the active field.
void TriggerSpeedButton(DataGlobal, TObject* window) {
    if (TRehberBtn* button = TRehberBtn::FindButtonOf(*dynamic_cast<TForm&>(*window).ActiveControl())) button->Click();
}

}  // namespace

HostLibrary::HostLibrary() {
    Export<void(DataGlobal, TObject*)>("SelectGridComponent", SelectGridComponent);
    Export<void(DataGlobal, TObject*)>("TriggerSpeedButton", TriggerSpeedButton);
    Export<void(DataGlobal, HelpRequest, TObject*, int, int)>("ShowZelvarHelp",
                                                              [](auto...) { ShowNotInstalled(u"Yardım"_s); });
    cards_.Export<void(DataGlobal, TObject*)>("ShowSmartGrid", [](auto...) { ShowNotInstalled(u"Akıllı Grid"_s); });
    // The cast is to a reference, so an object that isn't a TStrGrid raises std::bad_cast instead
    // of reaching SendStringGrid.
    gridExport_.Export<void(DataGlobal, TObject*, int)>(
        "GridAktar", [](DataGlobal, TObject* grid, int kind) { SendStringGrid(dynamic_cast<TStrGrid&>(*grid), kind); });
}
