/*
 * Fills in a selection form through its own controls. Restrict adds one line on the restriction
 * page, opens its editor and confirms it. SortBy clears the sorting and then does the same for
 * each level on the sorting page. Both select the field with Choose before they click the button
 * that adds the line.
 */
#include "tests/support/selection_user.h"

#include <gtest/gtest.h>

#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/controls/zel_mask_edit.h"
#include "platform/controls/standard.h"

namespace {

void Choose(TListBox& list, const QString& caption) {
    const int index = list.Items()->IndexOf(caption);
    EXPECT_GE(index, 0) << "no field " << caption.toStdString();
    list.SetItemIndex(index);
}

}  // namespace

void Restrict(TOnSorguForm& form, const Restriction& restriction) {
    form.OnSorguPCont->SetActivePage(form.KisitTabSheet);
    Choose(*form.SahaLB, restriction.field);
    ClickOn(*form.IncBtn1);
    ClickOn(*form.btnKisitDuzelt);
    // One key press for each step after IsEqual, so a kind two places further takes two. This
    // counts on the editor opening with IsEqual selected and focused.
    for (int kind = IsEqual; kind < restriction.kind; ++kind) Press("Down");
    const bool isDay = form.Tarih1->Visible();
    // Which pair applies is known only once the editor is open. There are two editors, so a
    // restriction may have two values at most.
    TCustomEdit* const editors[] = {isDay ? static_cast<TCustomEdit*>(form.Tarih1) : form.Value1Edit,
                                    isDay ? static_cast<TCustomEdit*>(form.Tarih2) : form.Value2Edit};
    for (qsizetype i = 0; i < restriction.values.size(); ++i) editors[i]->SetText(restriction.values[i]);
    // The flags serve as indexes: false selects item 0, true item 1.
    form.NotRG->SetItemIndex(restriction.negated);
    form.AndOrRG->SetItemIndex(restriction.orElse);
    ClickOn(*form.ButtonTamam);
}

void SortBy(TOnSorguForm& form, const std::vector<SortField>& levels) {
    form.OnSorguPCont->SetActivePage(form.SiralamaTabSheet);
    form.ClearSorting();
    for (const SortField& level : levels) {
        Choose(*form.OrderSahaLB, level.field);
        ClickOn(*form.IncBtn2);
        ClickOn(*form.btnSiraDuzelt);
        form.SiralamaRG->SetItemIndex(level.descending);
        form.DegisTopCB->SetChecked(level.sums);
        ClickOn(*form.SiraOKBtn);
    }
}
