#pragma once

#include "platform/controls/edit.h"
#include "platform/runtime/string_list.h"

class ControlStrings;
class StringsModel;

// A field with a list of values that drops down.
class TCustomComboBox : public TWinControl {
    Q_OBJECT

public:
    enum TComboBoxStyle { csDropDown, csSimple, csDropDownList };
    Q_ENUM(TComboBoxStyle)

    ~TCustomComboBox() override;

    TStrings* Items() const;
    void SetItems(TStrings* items) { Items()->Assign(items); }
    int ItemIndex() const;  // -1 for none
    // Fires no event when code sets it, and neither does SetText.
    void SetItemIndex(int index);
    QString Text() const;
    void SetText(const QString& text);
    // With csDropDownList only what is in the list can be chosen.
    TComboBoxStyle Style() const { return style_; }
    void SetStyle(TComboBoxStyle style);
    bool Sorted() const { return Items()->Sorted(); }
    void SetSorted(bool sorted) { Items()->SetSorted(sorted); }
    bool DroppedDown() const;
    void SetDroppedDown(bool down);
    int DropDownCount() const;  // number of lines that are visible at once
    void SetDropDownCount(int count);
    int MaxLength() const { return maxLength_; }
    void SetMaxLength(int length);
    TCustomEdit::TEditCharCase CharCase = TCustomEdit::ecNormal;
    bool AutoComplete() const { return completes_; }  // only where text can be typed
    void SetAutoComplete(bool complete);
    bool AutoCloseUp = false;  // has no effect; stored only for code that reads it back
    void SetTextHint(const QString& hint);
    void SelectAll();
    void Clear() { Items()->Clear(); }

    TNotifyEvent OnChange;    // when the user changes the text or the choice
    TNotifyEvent OnSelect;    // when the user chooses a line
    TNotifyEvent OnDropDown;  // before the list opens, so that a handler can fill it
    TNotifyEvent OnCloseUp;

protected:
    explicit TCustomComboBox(TComponent* owner);
    virtual void Change() { OnChange(this); }
    virtual void Select();
    virtual void DropDown() { OnDropDown(this); }
    virtual void CloseUp() { OnCloseUp(this); }
    bool ReportsClicksItself() const override { return true; }
    void Enter() override;
    void KeyPress(QChar& key) override;
    QSize PreferredSize() const override;
    StringsModel& Model() const { return *model_; }
    // Prevents typing, cutting and pasting in the field. The user can still choose a line of the list.
    void LockText(bool locked);

private:
    friend class ComboWidget;
    void ItemsChanged();

    std::unique_ptr<ControlStrings> items_;
    std::unique_ptr<StringsModel> model_;
    TComboBoxStyle style_ = csDropDown;
    int count_ = 0;  // number of lines in the list
    int maxLength_ = 0;
    bool textLocked_ = false;
    bool completes_ = true;
    bool changedByCode_ = false;
};

class TComboBox : public TCustomComboBox {
    Q_OBJECT
    Q_PROPERTY(TComboBoxStyle Style READ Style WRITE SetStyle)
    Q_PROPERTY(TStrings* Items READ Items WRITE SetItems)
    Q_PROPERTY(int ItemIndex READ ItemIndex WRITE SetItemIndex)
    Q_PROPERTY(QString Text READ Text WRITE SetText)
    Q_PROPERTY(int MaxLength READ MaxLength WRITE SetMaxLength)
    Q_PROPERTY(int DropDownCount READ DropDownCount WRITE SetDropDownCount)
    Q_PROPERTY(bool Sorted READ Sorted WRITE SetSorted)
    Q_PROPERTY(bool AutoComplete READ AutoComplete WRITE SetAutoComplete)
    Q_PROPERTY(TCustomEdit::TEditCharCase CharCase MEMBER CharCase)
    Q_PROPERTY(TNotifyEvent OnChange MEMBER OnChange)
    Q_PROPERTY(TNotifyEvent OnSelect MEMBER OnSelect)
    Q_PROPERTY(TNotifyEvent OnDropDown MEMBER OnDropDown)
    Q_PROPERTY(TNotifyEvent OnCloseUp MEMBER OnCloseUp)

public:
    explicit TComboBox(TComponent* owner = nullptr) : TCustomComboBox(owner) {}
};
