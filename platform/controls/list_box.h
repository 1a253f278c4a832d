/*
 * Declares list boxes whose lines are held by a string list and shown through a model. Sorting and
 * clearing go straight to that list, while questions about the current or selected lines go to the
 * widget. The variant with boxes reaches the model to set up its ticks.
 */
#pragma once

#include "platform/controls/win_control.h"
#include "platform/runtime/string_list.h"

class ControlStrings;
class StringsModel;

class TCustomListBox : public TWinControl {
    Q_OBJECT

public:
    // Defined in the source file, because the unique_ptr members need complete types there, and
    // these are only declared above.
    ~TCustomListBox() override;

    TStrings* Items() const;
    // The list object itself stays the same, so the model's reference to it remains valid.
    void SetItems(TStrings* items) { Items()->Assign(items); }
    int ItemIndex() const;  // -1 for none
    void SetItemIndex(int index);
    int ItemAtPos(int x, int y) const;  // -1 if there is no item
    bool Sorted() const { return Items()->Sorted(); }
    void SetSorted(bool sorted) { Items()->SetSorted(sorted); }

    bool MultiSelect() const;
    void SetMultiSelect(bool multi);
    bool Selected(int index) const;
    void SetSelected(int index, bool selected);
    void ClearSelection();
    void DeleteSelected();
    void Clear() { Items()->Clear(); }

protected:
    explicit TCustomListBox(TComponent* owner);
    // Click is raised from the view's own signals, which the constructor connects.
    bool ReportsClicksItself() const override { return true; }
    QSize PreferredSize() const override;
    StringsModel& Model() const { return *model_; }

private:
    void ItemsChanged();

    // Must stand before model_, which is built from a reference to this list and is destroyed
    // before it.
    std::unique_ptr<ControlStrings> items_;
    std::unique_ptr<StringsModel> model_;
    // True while a method changes the view, so that the selection signal does not raise Click.
    bool changedByCode_ = false;
    bool clicked_ = false;
};

class TListBox : public TCustomListBox {
    Q_OBJECT
    Q_PROPERTY(TStrings* Items READ Items WRITE SetItems)
    Q_PROPERTY(int ItemIndex READ ItemIndex WRITE SetItemIndex)
    Q_PROPERTY(bool MultiSelect READ MultiSelect WRITE SetMultiSelect)
    Q_PROPERTY(bool Sorted READ Sorted WRITE SetSorted)

public:
    explicit TListBox(TComponent* owner = nullptr) : TCustomListBox(owner) {}
};

// A list with a box to tick in each line. Single lines can be disabled.
class TCheckListBox : public TCustomListBox {
    Q_OBJECT
    Q_PROPERTY(TStrings* Items READ Items WRITE SetItems)
    Q_PROPERTY(int ItemIndex READ ItemIndex WRITE SetItemIndex)
    Q_PROPERTY(bool Sorted READ Sorted WRITE SetSorted)
    Q_PROPERTY(TNotifyEvent OnClickCheck MEMBER OnClickCheck)

public:
    explicit TCheckListBox(TComponent* owner = nullptr);

    bool Checked(int index) const;
    void SetChecked(int index, bool checked);
    bool ItemEnabled(int index) const;
    void SetItemEnabled(int index, bool enabled);
    void CheckAll(bool checked);  // except disabled lines

    // Moves a line together with its tick, and selects it.
    void MoveItem(int from, int to);

    TNotifyEvent OnClickCheck;

private:
    void SetState(int index, int mask, int state);
};
