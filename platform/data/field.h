#pragma once

#include "platform/components/component.h"
#include "platform/data/field_type.h"

class TDataSet;

enum class TFieldKind {
    Data,
    InternalCalc,  // held by the data set, never by the database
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

bool IsTextType(TFieldType type);  // memos among them
bool IsNumberType(TFieldType type);
bool IsBlobType(TFieldType type);

// The value as a column of that type holds it: numbers rounded to whole ones, texts cut to `size`, an empty
// text in a number or date column as null. Raises EConvertError.
Variant ConvertToType(const Variant& value, TFieldType type, int size = 0);

// A column of a data set and, through it, the value in the current record.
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
    int DisplayWidth() const;  // characters
    void SetDisplayWidth(int width) { displayWidth_ = width; }
    bool IsBlob() const { return IsBlobType(DataType); }
    bool IsText() const { return IsTextType(DataType); }
    bool IsNumber() const { return IsNumberType(DataType); }
    bool CanModify() const;

    // Null reads as "", 0, no date and false; so does an empty text. Reading and writing convert, or raise
    // EDatabaseError with the field's label and the value.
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

    QString DisplayText() const;  // as people read it; nothing for bytes and the empty date
    // Whether a key may be typed into it: numbers and dates take no letters and no blanks.
    bool IsValidChar(QChar c) const;

    // For whoever holds a guarded pointer to a field of a data set without owner and source: the field is then
    // destroyed when the set closes, and does not serve another.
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
