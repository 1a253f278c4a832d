#pragma once

#include "platform/controls/combo_box.h"
#include "platform/data_controls/data_bound.h"

// A combo box for a database field. With Values, the field stores the value that belongs to the chosen item, such as
// "L" for "L-Lise". Without a data source it is a plain combo box.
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
    bool WhenDataChangeInvokeSelfChange = false;  // calls OnChange also when a record selects an item
    bool Key_UPDOWN_enable = false;               // Up and Down change the shown item even if read-only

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
    // Puts the record into editing and keeps what the user entered here. Returns false if it cannot be edited, and true
    // without a data source.
    bool StartEditing();

private:
    void WriteField();

    std::unique_ptr<TStrings> values_;
    bool showing_ = false;
};
