#pragma once

#include "platform/data/field.h"

class FieldSet;
class TDataSource;

enum class TDataSetState { Inactive = 0, Browse = 1, Edit = 2, Insert = 3 };

// Events that a data set sends to its data sources, and these to the controls.
enum class DataEvent {
    StateChange,
    FieldChange,    // a field of the current record has changed
    DataSetChange,  // another record is current, or anything in this one may have changed
    UpdateRecord,   // the record is about to be stored
};

using TDataChangeEvent = Event<TObject*, TField*>;  // without a field, any of them may have changed

// A table of records, one of which is current. This base class manages the fields, the state and the connected data
// sources. Derived classes store the records, and may extend or replace any step.
class TDataSet : public TComponent {
    Q_OBJECT
    Q_PROPERTY(bool Active READ Active WRITE SetActive)
    Q_PROPERTY(TNotifyEvent BeforeOpen MEMBER BeforeOpen)
    Q_PROPERTY(TNotifyEvent AfterOpen MEMBER AfterOpen)
    Q_PROPERTY(TNotifyEvent BeforeClose MEMBER BeforeClose)
    Q_PROPERTY(TNotifyEvent AfterClose MEMBER AfterClose)
    Q_PROPERTY(TNotifyEvent BeforeInsert MEMBER BeforeInsert)
    Q_PROPERTY(TNotifyEvent AfterInsert MEMBER AfterInsert)
    Q_PROPERTY(TNotifyEvent BeforePost MEMBER BeforePost)
    Q_PROPERTY(TNotifyEvent AfterPost MEMBER AfterPost)
    Q_PROPERTY(TNotifyEvent BeforeCancel MEMBER BeforeCancel)
    Q_PROPERTY(TNotifyEvent AfterCancel MEMBER AfterCancel)
    Q_PROPERTY(TNotifyEvent BeforeDelete MEMBER BeforeDelete)
    Q_PROPERTY(TNotifyEvent AfterDelete MEMBER AfterDelete)

public:
    explicit TDataSet(TComponent* owner = nullptr);
    ~TDataSet() override;

    virtual bool Active() const { return state_ != TDataSetState::Inactive; }
    virtual void SetActive(bool active);  // while a form is being loaded, opening waits until the end
    void Open() { SetActive(true); }
    void Close() { SetActive(false); }
    TDataSetState State() const { return state_; }

    virtual void First() = 0;
    virtual void Last() = 0;
    virtual void Next() = 0;
    virtual void Prior() = 0;
    virtual int MoveBy(int distance) = 0;  // returns how far it moved
    virtual bool Bof() const = 0;          // for example after a move backwards that found no record
    virtual bool Eof() const = 0;
    virtual bool IsEmpty() const = 0;  // also when closed
    virtual int RecordCount() const = 0;
    virtual int RecNo() const { return -1; }  // number of the current record, from 1

    virtual bool CanModify() const { return true; }
    // Edits the current record, or inserts one when there is none.
    virtual void Edit();
    virtual void Insert() = 0;
    virtual void Append() { Insert(); }
    virtual void Post() = 0;
    virtual void Cancel() = 0;
    virtual void Delete() = 0;
    // Call this before moving to another record. It stores a changed record, and cancels an edit or a new record in
    // which nothing was changed.
    virtual void CheckBrowseMode();
    // Makes the controls write the typed texts into their fields.
    void UpdateRecord();
    bool Modified() const { return modified_; }

    // Opening the data set creates its fields from these definitions.
    TFieldDefs FieldDefs;
    int FieldCount() const { return int(fields_.size()); }
    TField* Field(int index) const;  // raises EListError
    const std::vector<TField*>& Fields() const { return fields_; }
    // Both functions ignore ASCII case and return the first of two columns with the same name. They also find a column
    // TABLE.NAME as NAME. They allocate no memory, so loops may call them.
    TField* FieldByName(QStringView name) const;  // raises EDatabaseError "Field '%s' not found"
    TField* FindField(QStringView name) const;

    TNotifyEvent BeforeOpen, AfterOpen, BeforeClose, AfterClose, BeforeInsert, AfterInsert, BeforePost, AfterPost,
        BeforeCancel, AfterCancel, BeforeDelete, AfterDelete;

protected:
    friend class TField;
    friend class TDataSource;

    void Loaded() override;

    // The steps around opening and closing; each fires its event.
    virtual void DoBeforeOpen() { BeforeOpen(this); }
    virtual void DoAfterOpen() { AfterOpen(this); }
    virtual void DoBeforeClose() { BeforeClose(this); }
    virtual void DoAfterClose() { AfterClose(this); }

    virtual void InternalOpen() = 0;  // must also create the fields
    virtual void InternalClose() = 0;
    virtual Variant GetFieldData(const TField& field) const = 0;
    virtual void SetFieldData(TField& field, const Variant& value) = 0;

    void SetState(TDataSetState state);
    void SetModified(bool modified) { modified_ = modified; }
    void Notify(DataEvent event, TField* field = nullptr);
    void CreateFields();  // one for each definition
    void DestroyFields();

private:
    TDataSetState state_ = TDataSetState::Inactive;
    bool modified_ = false;
    bool openWhenLoaded_ = false;
    std::vector<TField*> fields_;
    std::unique_ptr<FieldSet> fieldSet_;
    std::vector<TDataSource*> sources_;
};
