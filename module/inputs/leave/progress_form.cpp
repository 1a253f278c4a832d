#include "module/inputs/leave/progress_form.h"

#include <QPointer>
#include "platform/controls/application.h"
#include "platform/controls/range_controls.h"
#include "platform/controls/standard.h"
#include "platform/runtime/rounding.h"

#include "module/inputs/leave/progress_form.form.inc"

namespace {

QPointer<TFRM_Progress> shown;

}  // namespace

void TFRM_Progress::InitForm(TComponent* Owner, int Max, int Value) {
    if (shown) return shown->BringToFront();
    shown = CreateComponent<TFRM_Progress>(Owner);
    shown->PB->SetMax(std::max(Max, 1));
    shown->Show();
    UpdateVal(Value);
}

bool TFRM_Progress::UpdateVal(int Value) {
    if (shown) {
        shown->PB->SetPosition(Value);
        shown->LBL_Perc->SetCaption(u"% "_s + QString::number(RoundHalfEven(100.0 * Value / shown->PB->Max())));
    }
    Application().ProcessMessages();
    return shown && shown->Cancelled;
}

void TFRM_Progress::FreeForm() { delete shown; }

void TFRM_Progress::FormKeyDown(TObject*, quint16& Key, TShiftState) { Cancelled |= Key == Key::Escape; }
void TFRM_Progress::FormCloseQuery(TObject*, bool& CanClose) { CanClose = false; }

#include "moc_progress_form.cpp"
