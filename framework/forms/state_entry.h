#pragma once

#include <QPointer>
#include <set>

#include "platform/controls/page_control.h"

class TBasisZelForm;

// The state of an item that a wizard checks and transfers.
enum class StateKind { NotChecked, Faulty, Done, BeingChecked, Warning, Skipped, Transferred };
int GetStateKindTextId(int defaultId, StateKind kind);

// The wizard that has the items. The user cannot leave its page of checks while too many items are faulty.
struct TStateEntryOwner {
    enum Mode { NeedsOneValidItem, NeedsAllItemsValid };

    QPointer<TTabSheet> Page;
    QPointer<TControl> NextButton;
    Mode CheckMode = NeedsOneValidItem;
    int RowCount = 0;
    std::set<int> FaultyIds;

    bool HasFaultyItems() const { return !FaultyIds.empty(); }
};

struct TStateEntry {
    TStateEntryOwner* Owner = nullptr;
    int ItemId = 0;
    int TextId = 0;  // number of the caption for a kind without a text of its own
    StateKind Kind = StateKind::NotChecked;
    bool IsFinal = false;
    QString Caption;
    QString ControlName;  // the control in which the item is entered
    QPointer<TWinControl> Control;
};

void SetStateKind(TStateEntry& entry, StateKind kind);
void ResetStateEntry(TStateEntry& entry);
// Finds the entry's control. The entry gets the caption of that control, or of its label.
void ResolveLinkControlCaption(const TBasisZelForm& form, TStateEntry& entry);
