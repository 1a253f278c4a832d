/*
 * Keeps one progress window for a long run and tells the run whether the user wants to stop it.
 */
#include "module/inputs/leave/progress_form.h"

#include <QPointer>
#include "platform/controls/application.h"
#include "platform/controls/range_controls.h"
#include "platform/controls/standard.h"
#include "platform/runtime/rounding.h"

#include "module/inputs/leave/progress_form.form.inc"

namespace {

QPointer<TFRM_Progress> shownForm;

}  // namespace

void TFRM_Progress::InitForm(TComponent* Owner, int Max, int Value) {
    // A second call only brings the window to the front and leaves its maximum and position as
    // they are.
    if (shownForm) return shownForm->BringToFront();
    shownForm = CreateComponent<TFRM_Progress>(Owner);
    // The percentage is divided by the maximum, so this can't be 0.
    shownForm->PB->SetMax(std::max(Max, 1));
    shownForm->Show();
    UpdateVal(Value);
}

bool TFRM_Progress::UpdateVal(int Value) {
    if (shownForm) {
        shownForm->PB->SetPosition(Value);
        shownForm->LBL_Perc->SetCaption(u"% "_s + QString::number(RoundHalfEven(100.0 * Value / shownForm->PB->Max())));
    }
    // The run keeps the thread busy, so without this call the window would not repaint and Escape
    // would not arrive.
    Application().ProcessMessages();
    return shownForm && shownForm->Cancelled;
}

// Deleting the form resets the QPointer, so a second call does nothing.
void TFRM_Progress::FreeForm() { delete shownForm; }

void TFRM_Progress::FormKeyDown(TObject*, quint16& Key, TShiftState) { Cancelled |= Key == Key::Escape; }
// Closing is refused here, so the window stays until FreeForm deletes it.
void TFRM_Progress::FormCloseQuery(TObject*, bool& CanClose) { CanClose = false; }

#include "moc_progress_form.cpp"
