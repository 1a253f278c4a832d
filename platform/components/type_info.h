#pragma once

#include <QMetaProperty>
#include <vector>

#include "platform/runtime/object.h"

enum class PropertyKind {
    Integer,
    Int64,
    Character,
    Boolean,
    Enumeration,
    Set,
    Float,
    Date,
    Text,
    Variant,
    Class,
    Event,
    Other,
};

// One published property of a class. Enumerations and sets have names when they are declared with Q_ENUM or
// Q_FLAG; a set needs READ and WRITE, since moc has no MEMBER for it.
class PropertyInfo {
public:
    explicit PropertyInfo(const QMetaProperty& property);

    const QString& Name() const { return name_; }
    PropertyKind Kind() const { return kind_; }
    // As the class declares it, without a pointer's star: "TNotifyEvent", "TDateTime", "TFont".
    const QString& TypeName() const { return typeName_; }
    bool CanWrite() const { return property_.isWritable(); }
    bool IsStored() const { return property_.isStored(); }  // whether resources keep it

    // Characters and enumerations read as their numbers, sets as their masks, events as the name of their type.
    // Writing converts, enumerations also from a name and sets from "[a, b]"; it raises an error that leaves
    // the property as it was when the value does not fit.
    Variant Value(const TObject* object) const;
    void SetValue(TObject* object, const Variant& value) const;

    // Of class kind: the object that it holds, or null.
    TObject* Object(const TObject* object) const;
    void SetObject(TObject* object, TObject* value) const;
    const QMetaObject* Class() const { return property_.metaType().metaObject(); }

    // Of event kind: the handler as it is, to keep it and put it back. Holds an Event<...>.
    QVariant Handler(const TObject* object) const;
    // The name alone, also of a handler that is not here: see EventBase::SetHandlerName.
    QString HandlerName(const TObject* object) const;
    void SetHandlerName(TObject* object, const QString& name) const;

    // The names of an enumeration's value and of a set's members; a number where there is no name.
    QString ValueName(qint64 value) const;
    QStringList MemberNames(qint64 mask) const;

private:
    [[noreturn]] void RaiseInvalidType() const;
    qint64 ToOrdinal(const Variant& value) const;
    qint64 ToMask(const Variant& value) const;
    void Write(TObject* object, const QVariant& value) const;
    void WriteOrdinal(TObject* object, qint64 value) const;

    QMetaProperty property_;
    QMetaEnum names_;
    QString name_;
    QString typeName_;
    PropertyKind kind_;
};

// The published properties of a class, inherited ones first. Found by name; ASCII case does not count.
class TypeInfo {
public:
    static const TypeInfo& Of(const QMetaObject* type);  // kept for the life of the process
    static const TypeInfo& Of(const TObject* object) { return Of(object->metaObject()); }

    const std::vector<PropertyInfo>& Properties() const { return properties_; }
    const PropertyInfo* Find(QStringView name) const;  // null when there is none
    const PropertyInfo& Get(QStringView name) const;   // raises "Property %s does not exist"

private:
    explicit TypeInfo(const QMetaObject* type);

    std::vector<PropertyInfo> properties_;
    std::vector<const PropertyInfo*> byName_;
};

// The same by name. A dotted name goes through the objects that properties hold: "Font.Size".
bool IsPublished(const TObject* object, QStringView name);
Variant PropertyValue(const TObject* object, QStringView name);
void SetPropertyValue(TObject* object, QStringView name, const Variant& value);

// Calls the handler with the object as sender; false when there is none.
bool FireEvent(TObject* object, QStringView name);
