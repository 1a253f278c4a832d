// Menu commands that calculate the gross for amounts agreed as net.

#include "framework/controls/db_number.h"
#include "framework/controls/key_edit.h"
#include "framework/controls/zel_edit.h"
#include "framework/foundation/messages.h"
#include "framework/grids/zelvar_grid.h"
#include "module/common/months.h"
#include "module/engine/gross_up/gross_up.h"
#include "module/engine/lines/item_lines.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"
#include "module/common/questions.h"
#include "module/entry/puan_bil_form.h"
#include "module/entry/puantaj_giris.h"
#include "module/entry/sigorta_brut_frm.h"
#include "module/shell/mir_gform_dm.h"
#include "module/shell/moved_period.h"
#include "module/shell/refusal.h"
#include "platform/controls/standard.h"

// The gross-up commands share one order: leave when no employee is open, demand an unmoved period,
// save what was typed, then calculate from the stored values and show the result. MayGrossUp
// guards just the command for the current line and the one for all lines of the employee. With the
// flag set, it demands an employee who is marked NETTENGIT and has a NETI above 0.
bool TPuanBilForm::MayGrossUp() const {
    return !MirvalenFlag("SADECENETLERIBRUTLESTIR") || (IsYes(*Qu_SicilAy, u"NETTENGIT") && AmountOfMonth(u"NETI") > 0);
}

void TPuanBilForm::btnEkIslemClick(TObject*) {
    ekislem->Popup(btnEkIslem->ClientToScreen(QPoint(0, btnEkIslem->Height())));
}

void TPuanBilForm::NettenBruteClick(TObject*) {
    if (!MayGrossUp() || SicilNo().isEmpty()) return;
    DemandUnmovedPeriod();
    SaveChanges();
    // Without lines the query is in Insert, and there is no current line to gross up.
    if (Puantaj_kyk->State() != TDataSetState::Browse) return;
    // ReadItem comes first, so that item_ is examined only after it was read.
    if (ReadItem() && IsPartOfNetWage(*Qu_SicilAy, *item_)) Refuse(*sira_no, GrossUpNetWageAsWholeText);
    const ItemKey item = ItemKey::OfRow(*Puantaj_kyk);
    TPuantajGiris line;
    line.SicilNo = SicilNo();
    // Kinds count from 1 and the enum from 0: kind 2 becomes pgtYardim (1), and TipNo adds the 1
    // again for the SQL.
    line.Tip = TPuantajGirisTipi(item.kind - 1);
    line.SiraNo = quint8(item.number);
    // A pay line with TUTAR 1000 and NETI 0 gets NetTutar 1000 below. FillQuery writes that to
    // NETI, so the next click starts from 1000 and not from the new gross.
    line.Deger = Amount(*Puantaj_kyk, u"DEGER");
    line.Tutar = Amount(*Puantaj_kyk, u"TUTAR");
    line.NetTutar = Amount(*Puantaj_kyk, u"NETI");
    // An amount without a net counts as net. It is stored as NETI, so that the next click doesn't gross up the result
    // again.
    if (IsPay(item.kind) && line.NetTutar == 0) line.NetTutar = line.Tutar;
    StoreInUnmovedPeriod(InsertOperation, [&] { line.TekBrutlestir(Module().GetGlobalQueries(), true); });
    Grid_query_ata(item.kind, TipGrid(item.kind));
    // The key was taken before storing, so the cursor can return to the same line.
    FindLine(*Puantaj_kyk, item);
}

void TPuanBilForm::TmKazanYardmBrtletirme1Click(TObject*) {
    constexpr int succeeded = 713;
    if (!MayGrossUp() || SicilNo().isEmpty()) return;
    DemandUnmovedPeriod();
    SaveChanges();
    StoreInUnmovedPeriod(InsertOperation, [this] {
        GrossUpAllKYKLines(*Qu_SicilAy, Module().GetGlobalQueries().Parameters(),
                           {.StoreWage = true, .WriteWageNets = true});
    });
    ShowMessageBox(GetIdText(succeeded), InformationMessage);
    Qu_SicilAy->FindKey(EmployeeKey());
}

void TPuanBilForm::miNetSarkanTutarBrutClick(TObject*) {
    if (SicilNo().isEmpty()) return;
    DemandUnmovedPeriod();
    SaveChanges();
    StoreInUnmovedPeriod(InsertOperation,
                         [this] { GrossUpNetSarkanLines(*Qu_SicilAy, Module().GetGlobalQueries().Parameters()); });
    // Just the grid of kind 2 is read again.
    Grid_query_ata(2, *YardimGrid);
}

void TPuanBilForm::ozelSigBrtClick(TObject*) {
    if (SicilNo().isEmpty()) return;
    DemandUnmovedPeriod();
    SaveChanges();
    // The dialog also gets this form as its parent, but the pointer owns it and frees it when the
    // command ends.
    const std::unique_ptr<TSigortaBrutFrm> dialog(CreateComponent<TSigortaBrutFrm>(this, -1, ZelPrgNo()));
    dialog->SicilNo = SicilNo();
    dialog->ShowModal();
    Qu_SicilAy->FindKey(EmployeeKey());
}
