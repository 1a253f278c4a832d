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

// One published property of a class. The names of an enumeration or a set are known if it is declared with Q_ENUM or
// Q_FLAG. A set needs READ and WRITE, because moc supports no MEMBER for it.
class PropertyInfo {
public:
    explicit PropertyInfo(const QMetaProperty& property);

    const QString& Name() const { return name_; }
    PropertyKind Kind() const { return kind_; }
    // The type as the class declares it, for an object without the pointer's star: "TNotifyEvent", "TDateTime",
    // "TFont".
    const QString& TypeName() const { return typeName_; }
    bool CanWrite() const { return property_.isWritable(); }
    bool IsStored() const { return property_.isStored(); }  // whether resources store it

    // Value returns a character or an enumeration as a number, a set as a mask and an event as the name of its type.
    // SetValue converts; it also accepts the name of an enumeration's value, and a set as "[a, b]". A value that
    // doesn't fit raises an error and leaves the property unchanged.
    Variant Value(const TObject* object) const;
    void SetValue(TObject* object, const Variant& value) const;

    // For the kind Class: the object that the property holds, or null.
    TObject* Object(const TObject* object) const;
    void SetObject(TObject* object, TObject* value) const;
    const QMetaObject* Class() const { return property_.metaType().metaObject(); }

    // For the kind Event: the handler as an Event<...>, so that it can be stored and set again.
    QVariant Handler(const TObject* object) const;
    // The handler's name alone, which an event may have without the handler itself: see EventBase::SetHandlerName.
    QString HandlerName(const TObject* object) const;
    void SetHandlerName(TObject* object, const QString& name) const;

    // The name of an enumeration's value, or its number if it has no name; and the names of a set's members.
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

// The published properties of a class, inherited ones first. Names are found regardless of ASCII case.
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

// These functions find a property by name. A dotted name goes through the objects that properties hold: "Font.Size".
bool IsPublished(const TObject* object, QStringView name);
Variant PropertyValue(const TObject* object, QStringView name);
void SetPropertyValue(TObject* object, QStringView name, const Variant& value);

// Calls the event's handler with `object` as sender. Returns false when the event has no handler.
bool FireEvent(TObject* object, QStringView name);
