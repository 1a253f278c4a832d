/*
 * Passes the report window's menu commands on to the workbook and to dialogs, and takes the window
 * from being shown to being destroyed while a thread may still be writing. Closing and destruction
 * both set Kapaniyor, which makes the finishing methods return early, and both look up the thread
 * by the window's handle. Bitti holds back searching and the print action until the report is
 * complete.
 */
#include "framework/reports/rapor_form.h"

#include "framework/controls/zel_speed_button.h"
#include "framework/foundation/settings.h"
#include "framework/reports/hw_dlg.h"
#include "framework/reports/rap_save_form.h"
#include "framework/reports/rapor_thread.h"
#include "framework/reports/page_setup_form.h"
#include "framework/reports/zoom_form.h"
#include "platform/controls/standard.h"
#include "platform/runtime/handles.h"

#include "framework/reports/rapor_form.form.inc"

void TRaporForm::FormShow(TObject* Sender) {
    TBasisRaporForm::FormShow(Sender);
    const bool edits = DuzeltmeHakki(), hasPrinters = !IsWebDesktopStyle();
    for (TMenuItem* item : {mnHucreBic, mnDegistir}) item->SetVisible(edits);
    for (TMenuItem* item : {mnOnIzle, mnPrinterSettings}) item->SetVisible(hasPrinters);
    mnSayfaDuzeni->SetVisible(edits && hasPrinters && RaporBook->IsClassic());
    // The buttons copy the state of their menu items, so the items must be set first.
    tbOnIzle->SetVisible(mnOnIzle->Visible());
    tbSayfaDuzeni->SetVisible(mnSayfaDuzeni->Visible());
    tbEPosta->SetVisible(mnEPosta->Visible());
    RaporBook->Control()->SetFocus();
}

// The report's thread may still be running a long query. So the window is only hidden, and freed when the thread has
// ended.
void TRaporForm::FormClose(TObject*, TCloseAction& Action) {
    Kapaniyor = true;
    TRaporThread* thread = FindRaporThread(HandleOf(this));
    if (thread) thread->Terminate();
    Action = thread ? caHide : caFree;
}

// Here the thread is stopped and freed, not merely asked to end as in FormClose, because the
// window it writes to is about to go.
void TRaporForm::BeforeDestruction() {
    Kapaniyor = true;
    if (TRaporThread* thread = FindRaporThread(HandleOf(this))) thread->StopAndFree();
    TBasisRaporForm::BeforeDestruction();
}

void TRaporForm::PrintAction() {
    if (Bitti) mnYaz->Click();
}

void TRaporForm::mnPrinterSettingsClick(TObject*) { RaporBook->FilePrintSetupDlg(); }
void TRaporForm::mnSayfaDuzeniClick(TObject*) { SayfaDuzeniGoster(*RaporBook, Caption(), ReportUnqId); }
void TRaporForm::mnYakinClick(TObject*) { TZelFormZoom::Ask(*RaporBook); }
void TRaporForm::mnHucreBicClick(TObject*) { RaporBook->FormatCellsDlg(HandleOf(this)); }
void TRaporForm::mnDegistirClick(TObject*) { RaporBook->ReplaceDlg(); }
void TRaporForm::mnGenislikClick(TObject* Sender) { ShowHWDlg(*RaporBook, Sender == mnYukseklik); }
void TRaporForm::mnDizinlerClick(TObject*) { CreateComponent<TRapSaveForm>(nullptr, -1, TRapSaveForm::Program); }

void TRaporForm::mnBulClick(TObject*) {
    if (Bitti) RaporBook->FindDlg();
}

void TRaporForm::mnDondurClick(TObject*) {
    const bool freeze = !mnDondur->Checked();
    mnDondur->SetChecked(freeze);
    if (!RaporBook->IsClassic()) return RaporBook->FreezePanel(freeze);
    // Fixes what lies above and to the left of the current cell: in row 5, column 3 these are 4
    // rows and 2 columns. Without freezing both are 0, which releases them.
    const int rows = freeze ? RaporBook->Row() - 1 : 0, columns = freeze ? RaporBook->Col() - 1 : 0;
    RaporBook->SetFixedRow(1);
    RaporBook->SetFixedCol(1);
    RaporBook->SetFixedRows(rows);
    RaporBook->SetFixedCols(columns);
}

#include "moc_rapor_form.cpp"
