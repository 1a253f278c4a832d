/*
 * Holds what the provision windows share: three item numbers with their names, the lookups for two
 * of them, and Items, which turns the boxes into keys for a run.
 */
#include "module/utilities/provision_tool_form.h"

#include "module/utilities/provision_lines.h"
#include "module/utilities/tool_window.h"

#include "module/utilities/provision_tool_form.form.inc"

void TProvisionToolForm::FormCreate(TObject* Sender) {
    TCompanyToolForm::FormCreate(Sender);
    BindItemName(*HesKyAdi, *HesKy, *KzGrup);
    BindItemName(*ProvKyAdi, *ProvKy, *ProKzGrup);
    BindItemName(*KesAdi, *KesSiraNo, Deduction);
}

void TProvisionToolForm::hesKyRehClick(TObject*) { PickInto(*HesKy, ItemLookup(KzGrup->ItemIndex() + 1)); }
void TProvisionToolForm::ProvRehClick(TObject*) { PickInto(*ProvKy, ItemLookup(ProKzGrup->ItemIndex() + 1)); }

// The third item is a deduction by definition, so only its number is read. The other two take
// their kind from a group box.
ProvisionItems TProvisionToolForm::Items() const {
    return {EnteredItem(*KzGrup, *HesKy), EnteredItem(*ProKzGrup, *ProvKy), {Deduction, KesSiraNo->AsInteger()}};
}

#include "moc_provision_tool_form.cpp"
