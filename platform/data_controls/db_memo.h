#pragma once

#include "platform/controls/memo.h"
#include "platform/data_controls/data_bound.h"

// An edit with several lines for a text field.
class TDBMemo : public TCustomMemo, public DataBound {
    Q_OBJECT
    Q_PROPERTY(TDataSource* DataSource READ DataSource WRITE SetDataSource)
    Q_PROPERTY(QString DataField READ DataField WRITE SetDataField)
    Q_PROPERTY(bool ReadOnly READ ReadOnly WRITE SetReadOnly)
    Q_PROPERTY(int MaxLength READ MaxLength WRITE SetMaxLength)
    Q_PROPERTY(bool WordWrap READ WordWrap WRITE SetWordWrap)
    Q_PROPERTY(bool WantReturns MEMBER WantReturns)
    Q_PROPERTY(bool WantTabs MEMBER WantTabs)
    Q_PROPERTY(TNotifyEvent OnChange MEMBER OnChange)

public:
    explicit TDBMemo(TComponent* owner = nullptr);

    bool ReadOnly() const override { return link_->ReadOnly(); }
    void SetReadOnly(bool readOnly) override;

protected:
    void Exit() override;
    void Change() override;
    void KeyPress(QChar& key) override;

private:
    void ShowField();

    bool isShowingField_ = false;  // Qt reports any new text as a change by the user
};
