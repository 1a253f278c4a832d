#pragma once

#include "platform/controls/combo_box.h"
#include "platform/data_controls/data_bound.h"

// A combo box over a field. With Values the field keeps the value that stands beside the chosen item: "L" for
// "L-Lise". Without a data source it is a plain one.
class TZelComboBox : public TCustomComboBox, public DataBound {
    Q_OBJECT
    Q_PROPERTY(TDataSource* DataSource READ DataSource WRITE SetDataSource)
    Q_PROPERTY(QString DataField READ DataField WRITE SetDataField)
    Q_PROPERTY(TStrings* Values READ Values WRITE SetValues)
    Q_PROPERTY(bool ReadOnly READ ReadOnly WRITE SetReadOnly)
    Q_PROPERTY(bool WhenDataChangeInvokeSelfChange MEMBER WhenDataChangeInvokeSelfChange)
    Q_PROPERTY(bool Key_UPDOWN_enable MEMBER Key_UPDOWN_enable)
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
    explicit TZelComboBox(TComponent* owner = nullptr);
    ~TZelComboBox() override;

    TStrings* Values() const { return values_.get(); }
    void SetValues(TStrings* values) { values_->Assign(values); }
    bool ReadOnly() const { return link_->ReadOnly(); }
    void SetReadOnly(bool readOnly) { link_->SetReadOnly(readOnly); }
    bool WhenDataChangeInvokeSelfChange = false;  // a record that selects an item fires OnChange
    bool Key_UPDOWN_enable = false;               // Up and Down move also where nothing may be edited

protected:
    void Loaded() override;
    void Change() override;
    void Select() override;
    void DropDown() override;
    void CloseUp() override;
    void Exit() override;
    void KeyDown(quint16& key, TShiftState shift) override;
    void KeyPress(QChar& key) override;
    void EnabledChanged() override;

    void ShowField();
    // Puts the record into editing without losing what the user did here. True for a plain combo box.
    bool StartEditing();

private:
    void WriteField();

    std::unique_ptr<TStrings> values_;
    bool showing_ = false;
};
