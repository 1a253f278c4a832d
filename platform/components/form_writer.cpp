/*
 * Turns a live component into resource text by walking its type information. WriteObject writes
 * the header line, the properties, the list properties and then the children, one level deeper
 * each time. WriteProperties compares with a freshly made object and leaves out equal simple
 * values; it calls itself through WriteHeldObject for objects that are part of another. The text
 * and the depth are members shared by these methods, so whoever raises the depth must lower it
 * again.
 */
#include "platform/components/form_writer.h"

#include <QLocale>
#include <algorithm>
#include <unordered_map>

#include "platform/components/collection.h"
#include "platform/components/form_reader.h"
#include "platform/components/type_info.h"
#include "platform/runtime/string_list.h"

namespace {

// Characters below the space can't stand inside quotes, so they close the string and follow as
// #code. A, CR, LF, B gives 'A'#13#10'B'. A quote inside the string is doubled, and an empty text
// gives ''.
QString Quote(const QString& text) {
    QString result;
    bool isOpen = false;
    for (const QChar c : text) {
        if ((c >= u' ') != isOpen) {
            result += u'\'';
            isOpen = !isOpen;
        }
        if (!isOpen)
            result += u'#' + QString::number(c.unicode());
        else
            result += c == u'\'' ? u"''"_s : QString(c);
    }
    if (isOpen) result += u'\'';
    return result.isEmpty() ? u"''"_s : result;
}

QString FormatValue(const Variant& value) {
    switch (value.VarType()) {
        case Variant::Type::Boolean: return value.ToBool() ? u"True"_s : u"False"_s;
        case Variant::Type::Text: return Quote(value.ToText());
        case Variant::Type::Single:
        case Variant::Type::Double:
        case Variant::Type::Currency:
        // The shortest form that still reads back as the same double, so 0.1 stays 0.1 and no
        // digits are lost.
        case Variant::Type::Date: return QString::number(value.ToDouble(), 'g', QLocale::FloatingPointShortest);
        default: return QString::number(value.ToInt());
    }
}

QString FormatPropertyValue(const PropertyInfo& property, const Variant& value) {
    switch (property.Kind()) {
        case PropertyKind::Enumeration: return property.ValueName(value.ToInt());
        case PropertyKind::Set: return u'[' + property.MemberNames(value.ToInt()).join(u", ") + u']';
        case PropertyKind::Integer:
            // A type with registered number names is written by name, such as clBtnFace; other
            // integers are written as digits.
            if (const NumberNames* names = FindNumberNames(property.TypeName())) return names->nameOf(value.ToInt());
            return FormatValue(value);
        default: return FormatValue(value);
    }
}

class Writer {
public:
    explicit Writer(TComponent& root) : root_(root) {}

    QString Write() {
        WriteObject(root_);
        return text_;
    }

private:
    void WriteLine(const QString& line) { text_ += QString(2 * depth_, u' ') + line + u"\r\n"_s; }

    void WriteObject(TComponent& component) {
        const QString name = component.Name();
        WriteLine(u"object "_s + (name.isEmpty() ? QString() : name + u": "_s) + component.ClassName());
        ++depth_;
        WriteProperties(component, MakeDefaultObject(component.metaObject()), {});
        // These lists are written without a comparison with the default object.
        for (const auto& [property, values] : component.ListProperties()) {
            QStringList written;
            for (const Variant& value : values) written.append(FormatValue(value));
            WriteList(property, written);
        }
        for (TComponent* child : ChildrenToWrite(component)) WriteObject(*child);
        --depth_;
        WriteLine(u"end"_s);
    }

    // Below the root, the children are those that the component itself reports. The root also adds
    // the components it owns that have no parent component, which would otherwise appear nowhere;
    // one that has a parent is left to that parent.
    std::vector<TComponent*> ChildrenToWrite(TComponent& component) const {
        // The components in a frame aren't written, since the frame's own resource has them.
        if (&component != &root_ && FormResource::Find(component.metaObject())) return {};
        std::vector<TComponent*> children = component.ChildComponents();
        if (&component != &root_) return children;
        for (int i = 0; i < component.ComponentCount(); ++i)
            if (!component.Component(i)->ParentComponent()) children.push_back(component.Component(i));
        return children;
    }

    // Returns a new component to compare the properties with. A class that has a resource is compared with the nearest
    // base class that has none.
    TObject* MakeDefaultObject(const QMetaObject* type) {
        while (FormResource::Find(type)) type = type->superClass();
        // One object per class is made and kept, so many components of a class share a single
        // comparison object.
        std::unique_ptr<TObject>& made = new_[type];
        if (!made) made.reset(ClassRegistry::Create(QString::fromLatin1(type->className()), nullptr));
        return made.get();
    }

    // `fresh` may be null, and then nothing is left out for being equal. `prefix` is empty for a
    // component or item, and ends with a dot for an object held by a property.
    void WriteProperties(TObject& object, const TObject* fresh, const QString& prefix) {
        for (const PropertyInfo& property : TypeInfo::Of(&object).Properties()) {
            if (!property.IsStored() || property.Name() == u"Name") continue;
            const QString name = prefix + property.Name();
            // Looked up in the type of `fresh`, which may be a base class. A property that this
            // class lacks has no default, so it is written.
            const PropertyInfo* same = fresh ? TypeInfo::Of(fresh).Find(property.Name()) : nullptr;
            if (property.Kind() == PropertyKind::Class) {
                WriteHeldObject(name, property, object, same ? same->Object(fresh) : nullptr);
            } else if (property.Kind() == PropertyKind::Event) {
                if (const QString handler = property.HandlerName(&object); !handler.isEmpty())
                    WriteLine(name + u" = "_s + handler);
            } else if (property.CanWrite() && property.Kind() != PropertyKind::Other) {
                const Variant value = property.Value(&object);
                if (!same || value != same->Value(fresh))
                    WriteLine(name + u" = "_s + FormatPropertyValue(property, value));
            }
        }
    }

    // Writes the object that a property holds: a reference to a component, or an object that is part of `object`.
    void WriteHeldObject(const QString& name, const PropertyInfo& property, const TObject& object, TObject* fresh) {
        // A null reference matches none of the branches below and writes nothing.
        TObject* held = property.Object(&object);
        if (auto* component = dynamic_cast<TComponent*>(held)) {
            // Just the name is written, not the component's properties, so components that refer
            // to each other cause no endless recursion.
            if (property.CanWrite()) WriteLine(name + u" = "_s + FormatReference(*component));
        } else if (auto* strings = dynamic_cast<TStrings*>(held)) {
            auto* before = dynamic_cast<TStrings*>(fresh);
            // Without a counterpart in the default object, the strings are compared with an empty
            // text.
            if (strings->Text() == (before ? before->Text() : QString())) return;
            QStringList lines;
            for (const QString& line : strings->ToList()) lines.append(Quote(line));
            WriteList(name + u".Strings"_s, lines);
        } else if (auto* collection = dynamic_cast<TCollection*>(held)) {
            // Written whole when it has items, even if a new object would have the same ones.
            if (collection->Count() > 0) WriteItems(name, *collection);
        } else if (held) {
            // The parts appear as dotted names on the outer object: a Filter whose Text differs
            // gives a line that begins with Filter.Text.
            WriteProperties(*held, fresh, name + u'.');
        }
    }

    QString FormatReference(const TComponent& component) const {
        const TComponent* owner = component.Owner();
        // The bare name is enough for components without an owner, those of the root, and those
        // beside the root under the same owner. Others get their owner's name in front, such as
        // SampleModule_1.Firma.
        const bool isNear = !owner || owner == &root_ || owner == root_.Owner();
        return isNear ? component.Name() : owner->Name() + u'.' + component.Name();
    }

    void WriteList(const QString& name, const QStringList& values) {
        WriteLine(name + u" = ("_s);
        ++depth_;
        for (const QString& value : values) WriteLine(value);
        --depth_;
        WriteLine(u")"_s);
    }

    void WriteItems(const QString& name, const TCollection& collection) {
        WriteLine(name + u" = <"_s);
        ++depth_;
        // A single new item serves as the comparison for the whole collection.
        const std::unique_ptr<TObject> fresh(collection.NewItem());
        for (int i = 0; i < collection.Count(); ++i) {
            // An item without differences still gets its `item` and `end`, which keeps the number
            // and order of the items.
            WriteLine(u"item"_s);
            ++depth_;
            WriteProperties(*collection.Item(i), fresh.get(), {});
            --depth_;
            WriteLine(u"end"_s);
        }
        --depth_;
        WriteLine(u">"_s);
    }

    TComponent& root_;
    QString text_;
    int depth_ = 0;
    // Owns the comparison objects until the writer is destroyed. The key is the class after those
    // with a resource were skipped.
    std::unordered_map<const QMetaObject*, std::unique_ptr<TObject>> new_;
};

}  // namespace

QString WriteComponent(TComponent& component) { return Writer(component).Write(); }
