/*
 * Reads and writes the published properties of objects by name, on top of Qt's meta-objects.
 * TypeInfo::Of builds a table for a class on first use and keeps it; building it sorts each
 * property into a kind, and reading and writing later switch on that kind. Values travel as
 * Variant and are converted and checked before Write hands them to Qt. The functions at the end
 * first follow a dotted name to the last object, then use the table of that object's class.
 */
#include "platform/components/type_info.h"

#include <algorithm>
#include <cstring>
#include <memory>
#include <mutex>
#include <shared_mutex>
#include <unordered_map>

#include "platform/runtime/exceptions.h"

namespace {

// Returns the type as the class declares it: "TDateTime", where Qt's meta type only knows that it is a double. Every
// compiled class contains the data that is read here, so its layout is the same in all of Qt 6.
QString DeclaredType(const QMetaProperty& property) {
    constexpr int firstProperty = 7, propertySize = 5, typeField = 1;
    constexpr uint isName = 0x80000000;
    const auto& data = property.enclosingMetaObject()->d;
    // Property records start at the index stored in data[7] and take five numbers each, the type
    // being the second. If they start at 40, the type of property 2 is at 40 + 2 * 5 + 1 = 51.
    const uint type =
        data.data[data.data[firstProperty] + uint(property.relativePropertyIndex()) * propertySize + typeField];
    if (!(type & isName)) return QString::fromLatin1(property.typeName());
    // With the top bit set, the other bits are the index of a string, described by an offset and a
    // length. Index 3 reads the numbers 6 and 7 of stringdata; the offset counts bytes from its
    // start. Without that bit the type is a built-in one, and Qt's own name for it will do.
    const uint* name = data.stringdata + 2 * (type & ~isName);
    return QString::fromLatin1(reinterpret_cast<const char*>(data.stringdata) + name[0], qsizetype(name[1]));
}

struct Range {
    qint64 lowest;
    qint64 highest;
};

template <class T>
constexpr Range RangeOf() {
    return {std::numeric_limits<T>::min(), std::numeric_limits<T>::max()};
}

Range RangeOfType(int type) {
    switch (type) {
        case QMetaType::Char: return RangeOf<char>();
        case QMetaType::SChar: return RangeOf<signed char>();
        case QMetaType::UChar: return RangeOf<uchar>();
        case QMetaType::QChar:
        case QMetaType::Char16:
        case QMetaType::UShort: return RangeOf<ushort>();
        case QMetaType::Short: return RangeOf<short>();
        case QMetaType::UInt: return RangeOf<uint>();
        // SetValue asks only for the kinds Integer and Character, and of their types just Int is
        // left here.
        default: return RangeOf<int>();
    }
}

PropertyKind KindOf(const QMetaProperty& property, const QString& typeName, bool isSet) {
    const QMetaType type = property.metaType();
    switch (type.id()) {
        case QMetaType::Bool: return PropertyKind::Boolean;
        case QMetaType::SChar:
        case QMetaType::UChar:
        case QMetaType::Short:
        case QMetaType::UShort:
        case QMetaType::Int:
        case QMetaType::UInt: return PropertyKind::Integer;
        case QMetaType::Char:
        case QMetaType::QChar:
        case QMetaType::Char16: return PropertyKind::Character;
        case QMetaType::Long:
        case QMetaType::ULong:
        case QMetaType::LongLong:
        case QMetaType::ULongLong: return PropertyKind::Int64;
        case QMetaType::Float: return PropertyKind::Float;
        // Qt sees a double in both cases, so only the declared name tells a date from a number.
        case QMetaType::Double: return typeName == u"TDateTime" ? PropertyKind::Date : PropertyKind::Float;
        case QMetaType::QString: return PropertyKind::Text;
        default: break;
    }
    if (type == QMetaType::fromType<Variant>()) return PropertyKind::Variant;
    if (type.flags() & QMetaType::IsEnumeration) return isSet ? PropertyKind::Set : PropertyKind::Enumeration;
    const QMetaObject* base = type.metaObject();
    // A pointer to a QObject class that doesn't descend from TObject ends as Other. Object relies
    // on this when it casts to TObject without a check.
    if (base && type.flags() & QMetaType::PointerToQObject && base->inherits(&TObject::staticMetaObject))
        return PropertyKind::Class;
    if (base && base->inherits(&EventBase::staticMetaObject)) return PropertyKind::Event;
    return PropertyKind::Other;
}

// The names of an enumeration that another class or a namespace declares are found by its type, not by the property.
QMetaEnum NamesOf(const QMetaProperty& property) {
    if (property.enumerator().isValid()) return property.enumerator();
    const QMetaType type = property.metaType();
    if (!type.metaObject() || !(type.flags() & QMetaType::IsEnumeration)) return {};
    const QByteArray name = type.name();
    // The type's name can be qualified, but the enumerator is listed under its last part: "A::B"
    // is looked up as "B". Without a colon lastIndexOf gives -1, and mid(0) keeps the whole name.
    return type.metaObject()->enumerator(type.metaObject()->indexOfEnumerator(name.mid(name.lastIndexOf(':') + 1)));
}

// Every event begins with its EventBase, whatever its parameters are, so `event` can be read as one.
EventBase& EventOf(QVariant& event) { return *static_cast<EventBase*>(event.data()); }

// The result of a dotted name: the object that has the last property, and that property.
struct FoundProperty {
    TObject* object;
    const PropertyInfo* property;
};
FoundProperty Find(const TObject* object, QStringView name) {
    auto* holder = const_cast<TObject*>(object);
    // For "Font.Size" the first pass finds Font, moves holder to the object it holds and leaves
    // "Size" for the lookup below. An unknown name or a property of another kind ends the walk. A
    // property that holds null makes holder null, which also gives no property.
    for (qsizetype dot; (dot = name.indexOf(u'.')) >= 0; name = name.sliced(dot + 1)) {
        const PropertyInfo* property = holder ? TypeInfo::Of(holder).Find(name.first(dot)) : nullptr;
        if (!property || property->Kind() != PropertyKind::Class) return {nullptr, nullptr};
        holder = property->Object(holder);
    }
    return {holder, holder ? TypeInfo::Of(holder).Find(name) : nullptr};
}

[[noreturn]] void RaiseUnknownProperty(QStringView name) {
    throw EPropertyError(u"Property %1 does not exist"_s.arg(name));
}

FoundProperty Get(const TObject* object, QStringView name) {
    const FoundProperty place = Find(object, name);
    // Find shortens its own copy of the name, so the message shows the dotted name in full.
    if (!place.property) RaiseUnknownProperty(name);
    return place;
}

}  // namespace

// The fields are initialised in the order in which the class declares them. kind_ is computed from
// typeName_ and names_, so it has to stay behind both.
PropertyInfo::PropertyInfo(const QMetaProperty& property)
    : property_(property),
      names_(NamesOf(property)),
      name_(QString::fromLatin1(property.name())),
      typeName_(DeclaredType(property)),
      kind_(KindOf(property, typeName_, names_.isFlag())) {
    if (kind_ == PropertyKind::Class) typeName_.remove(u'*');
}

void PropertyInfo::RaiseInvalidType() const { throw EPropertyError(u"Invalid property type: %1"_s.arg(typeName_)); }

Variant PropertyInfo::Value(const TObject* object) const {
    const auto read = [&] { return property_.read(object); };
    switch (kind_) {
        case PropertyKind::Integer: return int(read().toLongLong());
        case PropertyKind::Character: return int(read().toChar().unicode());
        case PropertyKind::Int64: return qint64(read().toLongLong());
        case PropertyKind::Boolean: return read().toBool();
        case PropertyKind::Float: return read().toDouble();
        case PropertyKind::Date: return Variant::Date(read().toDouble());
        case PropertyKind::Text: return read().toString();
        case PropertyKind::Variant: return read().value<Variant>();
        case PropertyKind::Event: return typeName_;
        case PropertyKind::Enumeration:
        case PropertyKind::Set: {
            const QVariant value = read();
            // The copy below fills only as many bytes as the type has, so the others must be zero
            // already.
            qint64 ordinal = 0;
            std::memcpy(&ordinal, value.constData(), size_t(value.metaType().sizeOf()));
            return int(ordinal);
        }
        default: RaiseInvalidType();
    }
}

void PropertyInfo::SetValue(TObject* object, const Variant& value) const {
    switch (kind_) {
        case PropertyKind::Integer:
        case PropertyKind::Character: {
            const qint64 number = value.ToInt();
            // The check comes before the narrowing and the write. A uchar property has the range 0
            // to 255, so 300 raises an error and the property keeps its value.
            const Range range = RangeOfType(property_.typeId());
            if (number < range.lowest || number > range.highest) throw ERangeError(u"Range check error"_s);
            if (kind_ == PropertyKind::Integer) return Write(object, number);
            return Write(object, QChar(char16_t(number)));
        }
        case PropertyKind::Int64: return Write(object, value.ToInt());
        case PropertyKind::Boolean:
        case PropertyKind::Enumeration: return WriteOrdinal(object, ToOrdinal(value));
        case PropertyKind::Set: return WriteOrdinal(object, ToMask(value));
        case PropertyKind::Float: return Write(object, value.ToDouble());
        case PropertyKind::Date: return Write(object, value.ToDate());
        case PropertyKind::Text: return Write(object, value.ToText());
        case PropertyKind::Variant: return Write(object, QVariant::fromValue(value));
        default: RaiseInvalidType();
    }
}

void PropertyInfo::Write(TObject* object, const QVariant& value) const {
    // The setters end here, so this one test covers them. It runs after the conversion: an
    // unsuitable value for a read-only property raises the conversion's error instead.
    if (!CanWrite()) throw EPropertyError(u"Property %1 is read-only"_s.arg(name_));
    property_.write(object, value);
}

void PropertyInfo::WriteOrdinal(TObject* object, qint64 ordinal) const {
    // The variant gets the property's own type, whose bytes are then filled from the number, so Qt
    // needs no conversion from a number to that type.
    QVariant value(property_.metaType());
    std::memcpy(value.data(), &ordinal, size_t(value.metaType().sizeOf()));
    Write(object, value);
}

qint64 PropertyInfo::ToOrdinal(const Variant& value) const {
    if (value.IsText()) {
        const QString name = value.ToText();
        // A boolean has no enumerator to search, so its two names are handled here. Text is
        // compared with names only: "2" is an error even where the number 2 would be accepted.
        if (kind_ == PropertyKind::Boolean && SameName(name, u"True")) return 1;
        if (kind_ == PropertyKind::Boolean && SameName(name, u"False")) return 0;
        for (int i = 0; i < names_.keyCount(); ++i)
            if (SameName(name, QString::fromLatin1(names_.key(i)))) return names_.value(i);
        throw EPropertyError(u"Invalid property element: %1"_s.arg(name));
    }
    const qint64 number = value.VarType() == Variant::Type::Boolean ? value.ToBool() : value.ToInt();
    // An enumeration whose names are unknown takes any int, as there is nothing to compare with.
    // Otherwise the number must belong to a name.
    const bool fits = kind_ == PropertyKind::Boolean ? number == 0 || number == 1
                                                     : !names_.isValid() || names_.valueToKey(int(number));
    // The lookup above sees only the lower 32 bits: 4294967297 becomes 1 there and could match a
    // name. Comparing the number with its int form rejects it.
    if (!fits || number != int(number)) throw ERangeError(u"Range check error"_s);
    return number;
}

qint64 PropertyInfo::ToMask(const Variant& value) const {
    if (!value.IsText()) return value.ToInt();
    QString text = value.ToText().trimmed();
    // "[a, b]" becomes "a, b"; if a is 1 and b is 4, the mask is 1 | 4 = 5. "[]" leaves no parts
    // and gives 0. Naming a member twice changes nothing, and an unknown name raises an error
    // before anything is written.
    if (text.startsWith(u'[') && text.endsWith(u']')) text = text.sliced(1, text.size() - 2);
    qint64 mask = 0;
    for (const QString& part : text.split(u',', Qt::SkipEmptyParts)) {
        const QString name = part.trimmed();
        int i = 0;
        while (i < names_.keyCount() && !SameName(name, QString::fromLatin1(names_.key(i)))) ++i;
        if (i == names_.keyCount()) throw EPropertyError(u"Invalid property element: %1"_s.arg(name));
        mask |= names_.value(i);
    }
    return mask;
}

QString PropertyInfo::ValueName(qint64 value) const {
    const char* name = names_.valueToKey(int(value));
    return name ? QString::fromLatin1(name) : QString::number(value);
}

QStringList PropertyInfo::MemberNames(qint64 mask) const {
    const QByteArray names = names_.valueToKeys(int(mask));
    // Splitting an empty text would give a list with one empty name, so the empty set is handled
    // apart.
    return names.isEmpty() ? QStringList() : QString::fromLatin1(names).split(u'|');
}

TObject* PropertyInfo::Object(const TObject* object) const {
    if (kind_ != PropertyKind::Class) RaiseInvalidType();
    return static_cast<TObject*>(property_.read(object).value<QObject*>());
}

void PropertyInfo::SetObject(TObject* object, TObject* value) const {
    if (kind_ != PropertyKind::Class) RaiseInvalidType();
    // Null passes and empties the property. An object of a derived class is accepted too.
    if (value && !value->metaObject()->inherits(Class()))
        throw EPropertyError(u"Property %1 takes a %2, not a %3"_s.arg(name_, typeName_, value->ClassName()));
    // The variant must have the exact pointer type of the property, which is known only at run
    // time, so the address is stored through a QObject pointer. This relies on QObject being the
    // first base, as moc demands.
    QVariant pointer(property_.metaType());
    *static_cast<QObject**>(pointer.data()) = value;
    Write(object, pointer);
}

QVariant PropertyInfo::Handler(const TObject* object) const {
    if (kind_ != PropertyKind::Event) RaiseInvalidType();
    return property_.read(object);
}

QString PropertyInfo::HandlerName(const TObject* object) const {
    QVariant event = Handler(object);
    return EventOf(event).HandlerName();
}

void PropertyInfo::SetHandlerName(TObject* object, const QString& name) const {
    // The variant holds a copy of the event. The new name reaches the object only when Write puts
    // the copy back.
    QVariant event = Handler(object);
    EventOf(event).SetHandlerName(name);
    Write(object, event);
}

const TypeInfo& TypeInfo::Of(const QMetaObject* type) {
    struct Known {
        std::shared_mutex mutex;
        std::unordered_map<const QMetaObject*, std::unique_ptr<const TypeInfo>> types;
    };
    // Never deleted, so that destructors of static objects can still look up properties while the
    // process ends.
    static Known& known = *new Known;
    {
        const std::shared_lock lock(known.mutex);
        if (const auto found = known.types.find(type); found != known.types.end()) return *found->second;
    }
    // Built without the lock, so two threads may build the same class at once. try_emplace keeps
    // the entry that came first, and both callers get that one. Entries are never removed, which
    // keeps the returned references valid.
    std::unique_ptr<const TypeInfo> info(new TypeInfo(type));
    const std::unique_lock lock(known.mutex);
    return *known.types.try_emplace(type, std::move(info)).first->second;
}

TypeInfo::TypeInfo(const QMetaObject* type) {
    // Starts behind the properties that QObject itself declares, so objectName isn't published.
    const int first = TObject::staticMetaObject.propertyOffset();
    properties_.reserve(size_t(type->propertyCount() - first));
    for (int i = first; i < type->propertyCount(); ++i) properties_.emplace_back(type->property(i));
    // These pointers lead into properties_, so they are taken only when it is complete. Adding to
    // it later, or copying the TypeInfo, would leave them pointing to the wrong place.
    for (const PropertyInfo& property : properties_) byName_.push_back(&property);
    const auto before = [](const PropertyInfo* a, const PropertyInfo* b) {
        return a->Name().compare(b->Name(), Qt::CaseInsensitive) < 0;
    };
    // A class may declare an inherited property again. Reversing puts its own one first among equal names.
    std::reverse(byName_.begin(), byName_.end());
    // The sort has to be stable, or it could undo the order of equal names. Find returns the first
    // of them.
    std::stable_sort(byName_.begin(), byName_.end(), before);
}

const PropertyInfo* TypeInfo::Find(QStringView name) const {
    // This comparison must order names exactly as the constructor's sort does, or the binary
    // search misses entries.
    const auto found = std::lower_bound(byName_.begin(), byName_.end(), name, [](const PropertyInfo* p, QStringView n) {
        return QStringView(p->Name()).compare(n, Qt::CaseInsensitive) < 0;
    });
    // lower_bound gives the first name that isn't smaller, which may be a different one, hence the
    // second comparison.
    return found != byName_.end() && SameName((*found)->Name(), name) ? *found : nullptr;
}

const PropertyInfo& TypeInfo::Get(QStringView name) const {
    const PropertyInfo* property = Find(name);
    if (!property) RaiseUnknownProperty(name);
    return *property;
}

// Depends on the objects held at the moment: "Font.Size" isn't found while Font holds null.
bool IsPublished(const TObject* object, QStringView name) { return Find(object, name).property; }

Variant PropertyValue(const TObject* object, QStringView name) {
    const FoundProperty place = Get(object, name);
    return place.property->Value(place.object);
}

void SetPropertyValue(TObject* object, QStringView name, const Variant& value) {
    const FoundProperty place = Get(object, name);
    place.property->SetValue(place.object, value);
}

bool FireEvent(TObject* object, QStringView name) {
    const FoundProperty place = Get(object, name);
    // This copy owns the event that is called below, so it must live until Notify returns.
    QVariant handler = place.property->Handler(place.object);
    const EventBase& event = EventOf(handler);
    if (!event) return false;
    // With a dotted name the sender is the object that has the event, not the one passed in. A
    // refusal by Notify raises an error, because false already means that there is no handler.
    if (!event.Notify(place.object))
        throw EPropertyError(u"Invalid property type: %1"_s.arg(place.property->TypeName()));
    return true;
}
