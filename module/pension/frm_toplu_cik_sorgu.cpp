/*
 * Turns the typed end day, last collection month and end reason into an Ending for the caller;
 * mrOk is set last, after the check of the reason.
 */
#include "module/pension/frm_toplu_cik_sorgu.h"

#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_mask_edit.h"
#include "module/pension/bulk_criteria.h"
#include "module/shell/table_editor_parts.h"

#include "module/pension/frm_toplu_cik_sorgu.form.inc"

void TfrmTopluCikSorgu::BitTarExit(TObject*) { CollectionFields{*BitTar, *TAHBITYIL, *TAHBITay}.FillMonthFromDay(); }

void TfrmTopluCikSorgu::TamamBtnClick(TObject*) {
    const CollectionFields end{*BitTar, *TAHBITYIL, *TAHBITay};
    // The list begins with OptedOut (2), so index 0 gives OptedOut and index 1 gives Suspended
    // (3). With nothing chosen, index -1 gives LeftEmployment, which the next line turns down.
    TypedInput = {end.ReadDay(), end.ReadMonth(), EndReason(OptedOut + bitnedeni->ItemIndex())};
    if (bitnedeni->ItemIndex() < 0) Refuse(*bitnedeni, u"Bitiş nedenini seçiniz."_s);
    ModalResult = mrOk;
}

#include "moc_frm_toplu_cik_sorgu.cpp"
