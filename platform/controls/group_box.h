#pragma once

#include "platform/controls/check_box.h"
#include "platform/runtime/string_list.h"

class ControlStrings;

class TCustomGroupBox : public TWinControl {
    Q_OBJECT

public:
    QString Caption() const;
    void SetCaption(const QString& caption);

protected:
    explicit TCustomGroupBox(TComponent* owner);
    bool NeedsCaptionWidth() const override { return true; }
};

class TGroupBox : public TCustomGroupBox {
    Q_OBJECT
    Q_PROPERTY(QString Caption READ Caption WRITE SetCaption)

public:
    explicit TGroupBox(TComponent* owner = nullptr) : TCustomGroupBox(owner) {}

protected:
    void EnabledChanged() override { PassEnabledToChildren(); }
};

// A button of a radio group. The group creates it.
class TGroupButton : public TRadioButton {
    Q_OBJECT

public:
    explicit TGroupButton(TComponent* owner) : TRadioButton(owner) {}
};

// A choice among few items.
class TCustomRadioGroup : public TCustomGroupBox {
    Q_OBJECT

public:
    ~TCustomRadioGroup() override;

    TStrings* Items() const;
    void SetItems(TStrings* items) { Items()->Assign(items); }
    int ItemIndex() const { return itemIndex_; }  // -1 for none
    void SetItemIndex(int index);                 // fires OnClick, as a choice by the user does
    int Columns() const { return columns_; }
    void SetColumns(int columns);
    TGroupButton* Button(int index) const;  // for enabling or hiding a single button; raises EListError
    void SetFocus() override;               // focuses a button, since the group takes no keys

protected:
    explicit TCustomRadioGroup(TComponent* owner);
    bool ReportsClicksItself() const override { return true; }
    void Loaded() override;

private:
    void ItemsChanged();
    void Arrange();
    void FocusChoice();

    std::unique_ptr<ControlStrings> items_;
    std::vector<TGroupButton*> buttons_;
    int itemIndex_ = -1;
    int columns_ = 1;
};

class TRadioGroup : public TCustomRadioGroup {
    Q_OBJECT
    Q_PROPERTY(QString Caption READ Caption WRITE SetCaption)
    Q_PROPERTY(TStrings* Items READ Items WRITE SetItems)
    Q_PROPERTY(int ItemIndex READ ItemIndex WRITE SetItemIndex)
    Q_PROPERTY(int Columns READ Columns WRITE SetColumns)

public:
    explicit TRadioGroup(TComponent* owner = nullptr) : TCustomRadioGroup(owner) {}
};
