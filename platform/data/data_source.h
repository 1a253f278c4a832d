#pragma once

#include "platform/data/dataset.h"

class TDataLink;

// Stands between a data set and the controls that show it.
class TDataSource : public TComponent {
    Q_OBJECT
    Q_PROPERTY(TDataSet* DataSet READ DataSet WRITE SetDataSet)
    Q_PROPERTY(bool Enabled READ Enabled WRITE SetEnabled)
    Q_PROPERTY(bool AutoEdit MEMBER AutoEdit)
    Q_PROPERTY(TNotifyEvent OnStateChange MEMBER OnStateChange)
    Q_PROPERTY(TNotifyEvent OnUpdateData MEMBER OnUpdateData)
    Q_PROPERTY(TDataChangeEvent OnDataChange MEMBER OnDataChange)

public:
    using TComponent::TComponent;
    ~TDataSource() override;

    TDataSet* DataSet() const { return dataSet_; }
    void SetDataSet(TDataSet* dataSet);
    // To its controls, a disabled source looks like a closed data set.
    bool Enabled() const { return enabled_; }
    void SetEnabled(bool enabled);
    bool AutoEdit = true;
    TDataSetState State() const { return state_; }
    void Edit();  // only if AutoEdit is on and the data set is not being edited yet

    TNotifyEvent OnStateChange, OnUpdateData;
    TDataChangeEvent OnDataChange;

protected:
    void Notification(TComponent* component, Operation operation) override;

private:
    friend class TDataSet;
    friend class TDataLink;

    void HandleEvent(DataEvent event, TField* field);
    void UpdateState();
    void NotifyLinks(DataEvent event, TField* field);

    TDataSet* dataSet_ = nullptr;
    TDataSetState state_ = TDataSetState::Inactive;
    bool enabled_ = true;
    std::vector<TDataLink*> links_;
};

// Connects a control with a data source, and is notified when the source's data set changes.
class TDataLink {
public:
    TDataLink() = default;
    virtual ~TDataLink();
    TDataLink(const TDataLink&) = delete;
    TDataLink& operator=(const TDataLink&) = delete;

    TDataSource* DataSource() const { return source_; }
    void SetDataSource(TDataSource* source);
    TDataSet* DataSet() const { return source_ ? source_->DataSet() : nullptr; }
    bool ReadOnly() const { return readOnly_; }
    void SetReadOnly(bool readOnly);

    bool Active() const { return active_; }    // the set is open and the source enabled
    bool Editing() const { return editing_; }  // the data set is being edited, and this link is not read-only
    // Starts editing the current record. Returns false when that isn't possible.
    bool Edit();

protected:
    virtual void ActiveChanged() {}
    virtual void EditingChanged() {}
    virtual void DataChanged(TField* /*field*/) {}  // without a field, any of them may have changed
    virtual void UpdateData() {}                    // must write the typed text into the field

private:
    friend class TDataSource;
    void HandleEvent(DataEvent event, TField* field);
    void UpdateState();

    TDataSource* source_ = nullptr;
    bool readOnly_ = false;
    bool active_ = false;
    bool editing_ = false;
};
