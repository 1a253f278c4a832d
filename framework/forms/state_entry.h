#pragma once

#include <QPointer>
#include <set>

#include "platform/controls/page_control.h"

class TBasisZelForm;

// How far a wizard has come with one of the items that it checks and transfers.
enum class StateKind { NotChecked, Faulty, Done, BeingChecked, Warning, Skipped, Transferred };
int GetStateKindTextId(int defaultId, StateKind kind);

// The wizard. Its page of checks is not left while too many items are faulty.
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
    int TextId = 0;  // of the caption, for a kind that has none
    StateKind Kind = StateKind::NotChecked;
    bool IsFinal = false;
    QString Caption;
    QString ControlName;  // where the item is entered
    QPointer<TWinControl> Control;
};

void SetStateKind(TStateEntry& entry, StateKind kind);
void ResetStateEntry(TStateEntry& entry);
// Finds the entry's control, and gives the entry its caption or that of its label.
void ResolveLinkControlCaption(const TBasisZelForm& form, TStateEntry& entry);
