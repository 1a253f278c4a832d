#pragma once

#include <unordered_map>

#include "platform/components/component.h"
#include "platform/data/field_type.h"

class TDataSet;
class TDataSource;

enum class TDataSetState { Inactive = 0, Browse = 1, Edit = 2, Insert = 3 };
enum class TFieldKind { Data, Calculated, Lookup, InternalCalc };

// A column of a data set and, through it, the value in the current record.
class TField : public TComponent {
    Q_OBJECT
    Q_PROPERTY(QString FieldName MEMBER FieldName)
    Q_PROPERTY(QString DisplayLabel READ DisplayLabel WRITE SetDisplayLabel)
    Q_PROPERTY(int DisplayWidth READ DisplayWidth WRITE SetDisplayWidth)
    Q_PROPERTY(QString EditMask MEMBER EditMask)
    Q_PROPERTY(bool ReadOnly MEMBER ReadOnly)
    Q_PROPERTY(bool Required MEMBER Required)
    Q_PROPERTY(int Size MEMBER Size)

public:
    using TComponent::TComponent;
    ~TField() override;

    QString FieldName;
    TFieldType DataType = ftUnknown;
    TFieldKind FieldKind = TFieldKind::Data;
    int Size = 0;       // characters of a text, bytes of a block
    bool ReadOnly = false;
    bool Required = false;
    QString EditMask;
    QString DisplayFormat;

    TDataSet* DataSet() const { return dataSet_; }
    int Index() const { return index_; }
    int DataSize() const;  // bytes that a value takes in a record of fixed width
    QString DisplayLabel() const { return displayLabel_.isEmpty() ? FieldName : displayLabel_; }
    void SetDisplayLabel(const QString& label) { displayLabel_ = label; }
    int DisplayWidth() const;
    void SetDisplayWidth(int width) { displayWidth_ = width; }
    bool IsBlob() const;
    bool IsText() const;

    // Null reads as "", 0, 0.0, no date and false. Writing converts to the field's type, or raises
    // EDatabaseError with the field's label and the value.
    Variant Value() const;
    void SetValue(const Variant& value);
    bool IsNull() const;
    void Clear() { SetValue(Variant::Null()); }
    QString AsString() const;
    qint64 AsInteger() const;
    double AsFloat() const;
    TDateTime AsDateTime() const;
    bool AsBoolean() const;
    void SetAsString(const QString& value);
    void SetAsInteger(qint64 value) { SetValue(Variant(value)); }
    void SetAsFloat(double value) { SetValue(Variant(value)); }
    void SetAsDateTime(TDateTime value) { SetValue(Variant::Date(value)); }
    void SetAsBoolean(bool value) { SetValue(Variant(value)); }

    // As people read it: by DisplayFormat, or what OnGetText says.
    QString DisplayText() const;
    // Whether a key may be typed into it: digits and signs in numbers.
    bool IsValidChar(QChar c) const;

    Event<TField*> OnChange, OnValidate;
    Event<TField*, QString&, bool /*display*/> OnGetText;
    Event<TField*, const QString&> OnSetText;

private:
    friend class TDataSet;

    TDataSet* dataSet_ = nullptr;
    int index_ = -1;
    QString displayLabel_;
    int displayWidth_ = 0;
};

struct TFieldDef {
    QString Name;
    TFieldType DataType = ftUnknown;
    int Size = 0;
    bool Required = false;
    int Precision = 0;
    bool InternalCalcField = false;
};

// What happened, as told to data sources and through them to controls.
enum class DataEvent { FieldChange, RecordChange, DataSetChange, StateChange, UpdateRecord, FocusControl, FieldListChange };

// A table of records of which one is current. This base knows fields, state and who listens; derived
// classes keep the records and may replace any step.
class TDataSet : public TComponent {
    Q_OBJECT
    Q_PROPERTY(bool Active READ Active WRITE SetActive)
    Q_PROPERTY(TNotifyEvent BeforeOpen MEMBER BeforeOpen)
    Q_PROPERTY(TNotifyEvent AfterOpen MEMBER AfterOpen)
    Q_PROPERTY(TNotifyEvent BeforeClose MEMBER BeforeClose)
    Q_PROPERTY(TNotifyEvent AfterClose MEMBER AfterClose)
    Q_PROPERTY(TNotifyEvent BeforeInsert MEMBER BeforeInsert)
    Q_PROPERTY(TNotifyEvent AfterInsert MEMBER AfterInsert)
    Q_PROPERTY(TNotifyEvent BeforeEdit MEMBER BeforeEdit)
    Q_PROPERTY(TNotifyEvent AfterEdit MEMBER AfterEdit)
    Q_PROPERTY(TNotifyEvent BeforePost MEMBER BeforePost)
    Q_PROPERTY(TNotifyEvent AfterPost MEMBER AfterPost)
    Q_PROPERTY(TNotifyEvent BeforeCancel MEMBER BeforeCancel)
    Q_PROPERTY(TNotifyEvent AfterCancel MEMBER AfterCancel)
    Q_PROPERTY(TNotifyEvent BeforeDelete MEMBER BeforeDelete)
    Q_PROPERTY(TNotifyEvent AfterDelete MEMBER AfterDelete)
    Q_PROPERTY(TNotifyEvent BeforeScroll MEMBER BeforeScroll)
    Q_PROPERTY(TNotifyEvent AfterScroll MEMBER AfterScroll)
    Q_PROPERTY(TNotifyEvent OnNewRecord MEMBER OnNewRecord)
    Q_PROPERTY(TNotifyEvent OnCalcFields MEMBER OnCalcFields)

public:
    explicit TDataSet(TComponent* owner = nullptr);
    ~TDataSet() override;

    virtual bool Active() const { return state_ != TDataSetState::Inactive; }
    virtual void SetActive(bool active);
    void Open() { SetActive(true); }
    void Close() { SetActive(false); }
    TDataSetState State() const { return state_; }

    virtual void First() = 0;
    virtual void Last() = 0;
    virtual void Next() = 0;
    virtual void Prior() = 0;
    virtual int MoveBy(int distance) = 0;  // how far it went
    virtual bool Bof() const = 0;
    virtual bool Eof() const = 0;
    virtual bool IsEmpty() const = 0;  // also when closed
    virtual int RecordCount() const = 0;
    virtual int RecNo() const { return -1; }  // from 1

    virtual bool CanModify() const { return true; }
    virtual void Edit() = 0;
    virtual void Insert() = 0;
    virtual void Append() { Insert(); }
    virtual void Post() = 0;
    virtual void Cancel() = 0;
    virtual void Delete() = 0;
    virtual void Refresh() = 0;
    // What data sources call before a move: posts a changed record, drops an untouched new one.
    virtual void CheckBrowseMode();

    // Fields exist while the set is open; those made by hand stay.
    int FieldCount() const { return int(fields_.size()); }
    TField* Field(int index) const { return fields_[size_t(index)]; }
    const std::vector<TField*>& Fields() const { return fields_; }
    // Case does not count. FieldByName raises EDatabaseError "Field '%s' not found".
    virtual TField* FieldByName(QAnyStringView name) const;
    TField* FindField(QAnyStringView name) const;

    // Controls hear nothing until the last enable, then once that everything changed.
    void DisableControls() { ++disabled_; }
    void EnableControls();
    bool ControlsDisabled() const { return disabled_ > 0; }

    TNotifyEvent BeforeOpen, AfterOpen, BeforeClose, AfterClose, BeforeInsert, AfterInsert, BeforeEdit, AfterEdit,
        BeforePost, AfterPost, BeforeCancel, AfterCancel, BeforeDelete, AfterDelete, BeforeScroll, AfterScroll,
        OnNewRecord, OnCalcFields;

protected:
    friend class TField;
    friend class TDataSource;

    virtual void InternalOpen() = 0;   // ends with the fields made
    virtual void InternalClose() = 0;
    virtual Variant GetFieldData(const TField& field) const = 0;
    virtual void SetFieldData(TField& field, const Variant& value) = 0;

    void SetState(TDataSetState state);
    void Notify(DataEvent event, TField* field = nullptr);
    void CreateFields(const std::vector<TFieldDef>& definitions);
    void DestroyFields();
    void AddField(TField* field);  // owned by the set from here on

private:
    TDataSetState state_ = TDataSetState::Inactive;
    std::vector<TField*> fields_;
    std::unordered_map<QString, TField*> byName_;  // by upper-case name; the first of two wins
    std::vector<TDataSource*> sources_;
    int disabled_ = 0;
};

// A listener behind a data source: one for each data-aware control.
class DataListener {
public:
    virtual ~DataListener() = default;
    virtual void DataChanged(DataEvent event, TField* field) = 0;
};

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
    using TDataChangeEvent = Event<TObject*, TField*>;  // no field: all of them

    using TComponent::TComponent;
    ~TDataSource() override;

    TDataSet* DataSet() const { return dataSet_; }
    void SetDataSet(TDataSet* dataSet);
    bool Enabled() const { return enabled_; }
    void SetEnabled(bool enabled);
    bool AutoEdit = true;
    TDataSetState State() const;
    void Edit();  // when AutoEdit is on and the set only browses

    void AddListener(DataListener* listener) { listeners_.push_back(listener); }
    void RemoveListener(DataListener* listener) { std::erase(listeners_, listener); }

    TNotifyEvent OnStateChange, OnUpdateData;
    TDataChangeEvent OnDataChange;

protected:
    void Notification(TComponent* component, Operation operation) override;

private:
    friend class TDataSet;
    void Tell(DataEvent event, TField* field);

    TDataSet* dataSet_ = nullptr;
    bool enabled_ = true;
    std::vector<DataListener*> listeners_;
};
