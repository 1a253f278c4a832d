/*
 * Reads a new contribution and, if the box is checked, the day and month with which the old one
 * ends. EndOfOldPeriod is filled only while the box is checked, so the caller can tell a change in
 * place from a change with history.
 */
#include "module/pension/frm_toplu_deg_sorgu.h"

#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_mask_edit.h"
#include "module/pension/bulk_criteria.h"
#include "module/shell/table_editor_parts.h"

#include "module/pension/frm_toplu_deg_sorgu.form.inc"

void TfrmTopluDegSorgu::cbTarihceClick(TObject*) {
    for (TCustomMaskEdit* edit : std::initializer_list<TCustomMaskEdit*>{BitTar, TAHBITYIL, TAHBITay}) {
        // Emptied as well as disabled, so that no earlier date comes back when the box is checked
        // again.
        if (!cbTarihce->Checked()) edit->SetText({});
        edit->SetEnabled(cbTarihce->Checked());
    }
}

void TfrmTopluDegSorgu::BitTarExit(TObject*) { CollectionFields{*BitTar, *TAHBITYIL, *TAHBITay}.FillMonthFromDay(); }

void TfrmTopluDegSorgu::TamamBtnClick(TObject*) {
    // A click that was refused may have left a value here, which would otherwise survive after the
    // box is unchecked.
    EndOfOldPeriod.reset();
    if (cbTarihce->Checked()) {
        const CollectionFields end{*BitTar, *TAHBITYIL, *TAHBITay};
        EndOfOldPeriod = {end.ReadDay(), end.ReadMonth(), ContributionChanged};
        // Both parts are needed, because ChangeContributionAfter derives the first collection of
        // the new period from this month.
        if (EndOfOldPeriod->lastCollection.year == 0 || EndOfOldPeriod->lastCollection.month == 0)
            Refuse(*TAHBITYIL,
                   u"Eski katkı payının son tahsil edileceği yılı ve ayı giriniz. Yeni katkı payı ertesi ay başlar."_s);
    }
    TypedInput = ReadContribution(*katkitipi, *degeri);
    ModalResult = mrOk;
}

#include "moc_frm_toplu_deg_sorgu.cpp"
