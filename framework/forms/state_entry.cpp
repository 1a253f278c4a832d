#include "framework/forms/state_entry.h"

#include "framework/forms/basis_zel_form.h"
#include "framework/foundation/messages.h"
#include "platform/components/type_info.h"

int GetStateKindTextId(int defaultId, StateKind kind) {
    constexpr int texts[] = {-4756, -188, -5289, -6033, -6032, -6040, -6181};
    return size_t(kind) < std::size(texts) ? texts[size_t(kind)] : defaultId;
}

void SetStateKind(TStateEntry& entry, StateKind kind) {
    entry.Kind = kind;
    entry.IsFinal = kind == StateKind::Transferred;
    const bool isFaulty = kind == StateKind::Faulty;
    if (!entry.Owner || !(isFaulty || kind == StateKind::NotChecked || kind == StateKind::Done)) return;
    TStateEntryOwner& owner = *entry.Owner;
    isFaulty ? void(owner.FaultyIds.insert(entry.ItemId)) : void(owner.FaultyIds.erase(entry.ItemId));
    if (!owner.Page || !owner.NextButton || owner.Page->PageControl()->ActivePage() != owner.Page) return;
    const bool isBlocked = owner.CheckMode == TStateEntryOwner::NeedsAllItemsValid
                               ? owner.HasFaultyItems()
                               : int(owner.FaultyIds.size()) >= owner.RowCount;
    // A new faulty item never enables the button, and a corrected item never disables it.
    if (isBlocked == isFaulty) owner.NextButton->SetEnabled(!isBlocked);
}

void ResetStateEntry(TStateEntry& entry) {
    SetStateKind(entry, StateKind::NotChecked);
    entry.Caption = GetTextById(GetStateKindTextId(entry.TextId, entry.Kind));
}

void ResolveLinkControlCaption(const TBasisZelForm& form, TStateEntry& entry) {
    TComponent* component = entry.ControlName.isEmpty() ? nullptr : form.FindComponent(entry.ControlName);
    if (auto* const control = qobject_cast<TWinControl*>(component)) entry.Control = control;
    while (component && !IsPublished(component, u"Caption"))
        component = form.FindComponent(component->Name() + u"_L"_s);
    if (component) entry.Caption = PropertyValue(component, u"Caption").ToText();
}
