#pragma once

#include "platform/components/component.h"
#include "platform/data/field_type.h"

class TDataSet;

enum class TFieldKind {
    Data,
    InternalCalc,  // kept only by the data set, never stored in the database
};

struct TFieldDef {
    QString Name;
    TFieldType DataType = ftUnknown;
    int Size = 0;  // characters of a text, bytes of a block, decimals of a BCD number
    bool Required = false;
    int Precision = 0;  // digits of a BCD number
    bool InternalCalcField = false;

    bool operator==(const TFieldDef&) const = default;
};
using TFieldDefs = std::vector<TFieldDef>;

bool IsTextType(TFieldType type);  // also true for memos
bool IsNumberType(TFieldType type);
bool IsBlobType(TFieldType type);

// Converts a value for a column of that type: numbers are rounded for a whole-number column, texts are cut to `size`,
// and an empty text becomes null in a number or date column. Raises EConvertError.
Variant ConvertToType(const Variant& value, TFieldType type, int size = 0);

// A column of a data set. It also reads and writes the column's value in the current record.
class TField : public TComponent {
    Q_OBJECT
    Q_PROPERTY(QString FieldName MEMBER FieldName)
    Q_PROPERTY(QString DisplayLabel READ DisplayLabel WRITE SetDisplayLabel)
    Q_PROPERTY(int DisplayWidth READ DisplayWidth WRITE SetDisplayWidth)
    Q_PROPERTY(QString EditMask MEMBER EditMask)
    Q_PROPERTY(bool ReadOnly MEMBER ReadOnly)
    Q_PROPERTY(int Size MEMBER Size)

public:
    using TComponent::TComponent;
    TField(TComponent* owner, const TFieldDef& definition);

    QString FieldName;
    TFieldType DataType = ftUnknown;
    TFieldKind FieldKind = TFieldKind::Data;
    int Size = 0;
    int Precision = 0;
    bool ReadOnly = false;
    QString EditMask;

    TDataSet* DataSet() const { return dataSet_; }
    int Index() const { return index_; }
    int DataSize() const;  // bytes that a value takes in a record of fixed width; 0 for blobs
    QString DisplayLabel() const { return displayLabel_.isEmpty() ? FieldName : displayLabel_; }
    void SetDisplayLabel(const QString& label) { displayLabel_ = label; }
    int DisplayWidth() const;  // in characters
    void SetDisplayWidth(int width) { displayWidth_ = width; }
    bool IsBlob() const { return IsBlobType(DataType); }
    bool IsText() const { return IsTextType(DataType); }
    bool IsNumber() const { return IsNumberType(DataType); }
    bool CanModify() const;

    // Null and an empty text are read as "", 0, no date or false. Reading and writing convert the value. When that is
    // impossible, they raise EDatabaseError with the field's label and the value.
    Variant Value() const;
    void SetValue(const Variant& value);
    bool IsNull() const { return Value().IsNothing(); }
    void Clear() { SetValue(Variant::Null()); }
    QString AsString() const;
    qint64 AsInteger() const;
    double AsFloat() const;
    TDateTime AsDateTime() const;
    bool AsBoolean() const;
    void SetAsString(const QString& value) { SetValue(value); }
    void SetAsInteger(qint64 value) { SetValue(value); }
    void SetAsFloat(double value) { SetValue(value); }
    void SetAsDateTime(TDateTime value) { SetValue(Variant::Date(value)); }
    void SetAsBoolean(bool value) { SetValue(value); }

    QString DisplayText() const;  // the value as people read it; empty for bytes and the empty date
    // Whether this character may be typed into the field: number and date fields accept no letters and no blanks.
    bool IsValidChar(QChar c) const;

    // Call this when a guarded pointer refers to the field. Otherwise a closing data set without owner and source
    // doesn't destroy its fields, but keeps them for another data set.
    void ExcludeFromReuse() { isExcludedFromReuse_ = true; }

private:
    friend class FieldSet;
    void Reset(const TFieldDef& definition);

    TDataSet* dataSet_ = nullptr;
    int index_ = -1;
    QString displayLabel_;
    int displayWidth_ = 0;
    bool isExcludedFromReuse_ = false;
};
