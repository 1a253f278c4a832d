/*
 * Builds component trees from parsed form resources. Read fills an existing form from the
 * resources of its class and base classes; ReadText makes a new component from a text. Both let
 * AddParts find or make the components, then SetProperties give them their values, and
 * FinishLoading arrange the calls of Loaded. The lists parts_, components_, references_ and
 * finished_ carry the work from step to step and are not emptied here, so a reader serves one
 * form. Try wraps single steps, so that OnError can let the reading go on after an error.
 */
#include "platform/components/form_reader.h"

#include <QPointer>
#include <QStringList>
#include <algorithm>
#include <unordered_map>

#include "platform/components/collection.h"
#include "platform/components/type_info.h"
#include "platform/runtime/string_list.h"

namespace {

// The forms and data modules that have been read, so that a resource can refer to components of another form. They may
// belong to any thread.
class Forms {
public:
    void Add(TComponent* form) {
        const std::lock_guard lock(mutex_);
        std::erase_if(forms_, [](const auto& known) { return known.isNull(); });
        forms_.push_back(form);
    }
    TComponent* Find(QStringView name) {
        const std::lock_guard lock(mutex_);
        for (const auto& form : forms_)
            if (form && !form->ParentComponent() && SameName(form->Name(), name)) return form;
        return nullptr;
    }

private:
    std::mutex mutex_;
    std::vector<QPointer<TComponent>> forms_;
};
Forms& KnownForms() {
    static Forms* forms = new Forms;
    return *forms;
}

// A form may be open several times: the second PuanBilForm is PuanBilForm_1.
QString FindFreeName(const QString& name, const TComponent& form) {
    // The form itself is not among the known forms yet, because Read adds it later, so the first
    // copy keeps the plain name.
    const auto isTaken = [&](const QString& wanted) {
        return KnownForms().Find(wanted) || (form.Owner() && form.Owner()->FindComponent(wanted));
    };
    QString free = name;
    for (int i = 1; isTaken(free); ++i) free = name + u'_' + QString::number(i);
    return free;
}

std::vector<const FormResource*> ResourcesOf(const QMetaObject* type) {
    std::vector<const FormResource*> resources;
    // The loop climbs to the base classes and puts each resource in front, so the base comes
    // first. An inherited entry needs the component that a base resource made, and later values
    // replace earlier ones.
    for (; type; type = type->superClass())
        if (const FormResource* resource = FormResource::Find(type)) resources.insert(resources.begin(), resource);
    return resources;
}

struct KnownNumberNames {
    std::mutex mutex;
    std::unordered_map<QString, NumberNames> byType;
};
KnownNumberNames& AllNumberNames() {
    static KnownNumberNames* names = new KnownNumberNames;
    return *names;
}

bool IsWord(const FormValue& value, QStringView word) {
    return value.kind == FormValue::Kind::Name && SameName(value.text, word);
}

// The reader that is at work in this thread, or null. For a frame that is created meanwhile, Loaded is called together
// with the form's other components.
thread_local FormReader* currentReader = nullptr;

// Readers nest like a stack: when a frame is read while its form is, the destructor puts the
// form's reader back, after an exception too.
struct ReaderScope {
    FormReader* const outer;
    explicit ReaderScope(FormReader* reader) : outer(std::exchange(currentReader, reader)) {}
    ~ReaderScope() { currentReader = outer; }
};

[[noreturn]] void RaiseWrongValue(const PropertyInfo& property) {
    throw EPropertyError(u"this is no value for a %1"_s.arg(property.TypeName()));
}

Variant ToVariant(const FormValue& value) {
    switch (value.kind) {
        case FormValue::Kind::WholeNumber:
            // A number that survives the trip through int is passed on as int. 12 does; $FFFFFFFF,
            // which is 4294967295, would turn into -1 and so stays 64 bits wide.
            return value.wholeNumber == int(value.wholeNumber) ? Variant(int(value.wholeNumber))
                                                               : Variant(value.wholeNumber);
        case FormValue::Kind::Float: return value.number;
        case FormValue::Kind::Name:
            if (IsWord(value, u"True")) return true;
            if (IsWord(value, u"False")) return false;
            return value.text;
        default: return value.text;
    }
}

Variant ConvertValue(const PropertyInfo& property, const FormValue& value) {
    using Kind = FormValue::Kind;
    const bool isName = value.kind == Kind::Name;
    const bool isText = value.kind == Kind::Text;
    const bool isNumber = value.kind == Kind::WholeNumber || value.kind == Kind::Float;
    const auto convertIf = [&](bool fits) {
        if (!fits) RaiseWrongValue(property);
        return ToVariant(value);
    };
    switch (property.Kind()) {
        case PropertyKind::Boolean: return convertIf(isName);
        case PropertyKind::Enumeration: return convertIf(isName || value.kind == Kind::WholeNumber);
        case PropertyKind::Set: return convertIf(value.kind == Kind::Set);
        case PropertyKind::Text: return convertIf(isText);
        case PropertyKind::Character:
            // A single character becomes its code: 'a' gives 97, #13 gives 13. A text of another
            // length falls through to the error.
            if (isText && value.text.size() == 1) return int(value.text[0].unicode());
            return convertIf(value.kind == Kind::WholeNumber);
        case PropertyKind::Integer:
            // A name fits only if SetNumberNames has registered it for the property's type. An
            // unknown one is refused by the next line, being no whole number.
            if (const NumberNames* names = isName ? FindNumberNames(property.TypeName()) : nullptr)
                if (const auto number = names->find(value.text)) return *number;
            return convertIf(value.kind == Kind::WholeNumber);
        case PropertyKind::Int64: return convertIf(value.kind == Kind::WholeNumber);
        case PropertyKind::Float:
        case PropertyKind::Date: return convertIf(isNumber);
        default: return convertIf(isNumber || isText || IsWord(value, u"True") || IsWord(value, u"False"));
    }
}

}  // namespace

void SetNumberNames(const QString& typeName, NumberNames names) {
    const std::lock_guard lock(AllNumberNames().mutex);
    AllNumberNames().byType.insert_or_assign(typeName, std::move(names));
}

const NumberNames* FindNumberNames(const QString& typeName) {
    const std::lock_guard lock(AllNumberNames().mutex);
    const auto found = AllNumberNames().byType.find(typeName);
    // The pointer outlives the lock. Adding other types leaves it valid, since unordered_map keeps
    // its elements in place; setting the same type again overwrites what it points to.
    return found == AllNumberNames().byType.end() ? nullptr : &found->second;
}

template <class Step>
void FormReader::Try(const QString& file, int line, Step step) {
    QString message;
    try {
        return step();
    } catch (const EFormError&) {
        throw;  // an inner Try has already called OnError
    } catch (const Exception& error) {
        message = u"%1:%2: %3"_s.arg(file).arg(line).arg(error.Message());
    }
    // True from OnError means that the step is left out and the reading goes on, so callers must
    // check what the step should have made. Without OnError the first error ends the reading.
    if (!OnError || !OnError(message)) throw EFormError(message);
}

void FormReader::Read(TComponent& form) {
    const std::vector<const FormResource*> resources = ResourcesOf(form.metaObject());
    if (resources.empty()) return;
    if (const QString& name = resources.back()->Root().name; !name.isEmpty()) form.SetName(FindFreeName(name, form));
    {
        const ReaderScope reading(this);
        std::vector<size_t> starts;
        for (const FormResource* resource : resources) {
            // SetFields and BindHandlers address components by position, counted from the
            // resource's own root. If the base resource has a root and two components below it,
            // its start is 0 and the next resource's is 3.
            starts.push_back(components_.size());
            AddParts(resource->Root(), resource->File(), form, form);
            resource->SetFields(form, FormResource::Components(components_).subspan(starts.back()));
        }
        KnownForms().Add(&form);
        SetProperties();
        // Handlers are bound last, so that none runs while the form is half built.
        for (size_t i = 0; i < resources.size(); ++i)
            resources[i]->BindHandlers(form, FormResource::Components(components_).subspan(starts[i]));
    }
    // Comes after the scope has ended, so that currentReader is the outer reader or null. Inside
    // the scope this reader would find itself, and Loaded would not be called.
    FinishLoading();
}

TComponent* FormReader::ReadText(QStringView text, TComponent* owner) {
    const QString file = u"text"_s;
    const FormObject root = ParseForm(text, file);
    keepsHandlerNames_ = true;
    std::unique_ptr<TComponent> component;
    Try(file, root.line, [&] {
        component.reset(Make(root, owner));
        component->SetName(root.name);
    });
    if (!component) return nullptr;
    {
        const ReaderScope reading(this);
        AddParts(root, file, *component, *component);
        SetProperties();
    }
    FinishLoading();
    return component.release();
}

TComponent* FormReader::Make(const FormObject& text, TComponent* owner) {
    if (OnCreateComponent)
        if (TComponent* made = OnCreateComponent(text.className, owner)) return made;
    std::unique_ptr<TObject> made(ClassRegistry::Create(text.className, owner));
    auto* component = dynamic_cast<TComponent*>(made.get());
    if (!component) throw EComponentError(u"%1 is no component"_s.arg(text.className));
    made.release();
    return component;
}

TComponent* FormReader::FindOrMake(const FormObject& text, const Part& parent) {
    // An "object" entry is made without a search, "inherited" must find its component, and
    // "inline" takes an existing frame or makes one. A component that is found keeps its parent,
    // wherever this resource lists it.
    TComponent* component = text.kind == FormObject::Kind::New ? nullptr : parent.owner->FindComponent(text.name);
    if (component) return component;
    if (text.kind == FormObject::Kind::Inherited)
        throw EComponentError(u"no ancestor has a component named %1"_s.arg(text.name));
    std::unique_ptr<TComponent> made(Make(text, parent.owner));
    made->SetName(text.name);
    made->SetParentComponent(parent.component);
    return made.release();
}

void FormReader::AddParts(const FormObject& text, const QString& file, TComponent& component, TComponent& owner) {
    const bool ownsParts = text.kind == FormObject::Kind::Frame;
    // The part keeps pointers to text and file, which must live until the references are resolved.
    // References point into parts_ as well, so that container must not move its elements when the
    // recursion adds more.
    const Part& part = parts_.emplace_back(Part{&text, &file, &component, ownsParts ? &component : &owner});
    // Parents come before their children here but after them in finished_: a form with a panel
    // that holds an edit gives form, panel, edit here and edit, panel, form there.
    components_.push_back(&component);
    component.loading_ = true;
    for (const FormObject& child : text.children) {
        TComponent* made = nullptr;
        Try(file, child.line, [&] { made = FindOrMake(child, part); });
        if (made)
            AddParts(child, file, *made, *part.owner);
        else
            AddNullParts(child);
    }
    finished_.push_back(&component);
}

// Adds null for a component that was left out and for each one below it, since typed pointers are set by position.
void FormReader::AddNullParts(const FormObject& text) {
    // Follows the same order as AddParts, so the components behind the gap keep their positions.
    // No part is added, so the properties of the missing ones are passed over.
    components_.push_back(nullptr);
    for (const FormObject& child : text.children) AddNullParts(child);
}

void FormReader::SetProperties() {
    for (const Part& part : parts_)
        for (const FormProperty& property : part.text->properties)
            Try(*part.file, property.line, [&] { SetProperty(part, *part.component, property); });
    for (const Reference& reference : references_)
        Try(*reference.part->file, reference.text->line, [&] { Resolve(reference); });
}

void FormReader::SetProperty(const Part& part, TObject& object, const FormProperty& text) {
    TObject* holder = &object;
    QStringView name = text.name;
    // Each turn moves holder to the object named before the dot: for Font.Size it becomes the Font
    // object, and name becomes Size.
    for (qsizetype dot; (dot = name.indexOf(u'.')) >= 0; name = name.sliced(dot + 1)) {
        holder = TypeInfo::Of(holder).Get(name.first(dot)).Object(holder);
        if (!holder) throw EPropertyError(u"Property %1 holds no object"_s.arg(name.first(dot)));
    }
    const PropertyInfo* property = TypeInfo::Of(holder).Find(name);
    if (!property) return SetList(*holder, name, text);

    const FormValue& value = text.value;
    if (property->Kind() == PropertyKind::Event) {
        if (value.kind != FormValue::Kind::Name) RaiseWrongValue(*property);
        if (keepsHandlerNames_) property->SetHandlerName(holder, value.text);
    } else if (property->Kind() != PropertyKind::Class) {
        property->SetValue(holder, ConvertValue(*property, value));
    } else if (IsWord(value, u"nil")) {
        property->SetObject(holder, nullptr);
    } else if (value.kind == FormValue::Kind::Name) {
        references_.push_back({&part, &text, holder, property});
    } else {
        SetItems(part, property->Object(holder), text);
    }
}

void FormReader::SetItems(const Part& part, TObject* object, const FormProperty& text) {
    auto* collection = dynamic_cast<TCollection*>(object);
    if (!collection || text.value.kind != FormValue::Kind::Items)
        throw EPropertyError(u"Property %1 does not take this value"_s.arg(text.name));
    const UpdateBlock block(*collection);
    collection->Clear();
    for (const auto& properties : text.value.items) {
        TCollectionItem* item = collection->Add();
        for (const FormProperty& property : properties)
            Try(*part.file, property.line, [&] { SetProperty(part, *item, property); });
    }
}

void FormReader::SetList(TObject& object, QStringView name, const FormProperty& text) {
    if (text.value.kind == FormValue::Kind::List) {
        std::vector<Variant> values;
        for (const FormValue& value : text.value.list) values.push_back(ToVariant(value));
        auto* strings = dynamic_cast<TStrings*>(&object);
        // For Items.Strings = ('E' 'H') SetProperty has already made Items the holder, so the
        // object here is the string list, whose lines become E and H.
        if (strings && SameName(name, u"Strings")) {
            strings->BeginUpdate();
            strings->Clear();
            for (const Variant& value : values) strings->Add(value.ToText());
            return strings->EndUpdate();
        }
        auto* component = dynamic_cast<TComponent*>(&object);
        if (component && component->SetListProperty(name, values)) return;
    }
    TypeInfo::Of(&object).Get(name);  // raises an error, since there is no such property
}

void FormReader::Resolve(const Reference& reference) {
    const QString& path = reference.text->value.text;
    TComponent* found = Find(*reference.part, path);
    if (!found) throw EComponentError(u"there is no component named %1"_s.arg(path));
    reference.property->SetObject(reference.holder, found);
}

// Finds the component that a path names: "Qu_SicilAy", "Frame1.SicNo", or "MirMainForm.ZorpMenu" of another open form.
TComponent* FormReader::Find(const Part& part, QStringView path) const {
    TComponent* form = parts_.front().component;
    TComponent* found = nullptr;
    for (QStringView rest = path; !rest.isEmpty();) {
        const qsizetype dot = rest.indexOf(u'.');
        const QStringView name = dot < 0 ? rest : rest.first(dot);
        rest = dot < 0 ? QStringView() : rest.sliced(dot + 1);
        if (found) {
            found = found->FindComponent(name);
        } else {
            // The nearest match wins: SicNo inside a frame means the frame's own, and the form's
            // only if the frame has none. Later words of the path are sought only in the component
            // found so far.
            found = part.owner->FindComponent(name);
            if (!found) found = form->FindComponent(name);
            // The form may be open under another name than its resource gives it, such as PuanBilForm_1.
            const auto isForm = [&](const Part& any) {
                return any.component == form && SameName(any.text->name, name);
            };
            // The name in the resource is tried before other forms, so within PuanBilForm_1 the
            // path PuanBilForm.SicNo stays in this copy instead of leading to the first.
            if (!found) found = std::any_of(parts_.begin(), parts_.end(), isForm) ? form : KnownForms().Find(name);
        }
        if (!found) return nullptr;
    }
    return found;
}

void FormReader::FinishLoading() {
    if (currentReader) {
        // The components are passed on with loading_ still true, so Loaded waits until the outer
        // reader has set its own values on them.
        currentReader->finished_.insert(currentReader->finished_.end(), finished_.begin(), finished_.end());
        return;
    }
    // A component that several resources mention is in the list several times. Only its last place counts.
    std::vector<TComponent*> order;
    // Clearing loading_ marks a component as taken, so walking backwards keeps its last place. If
    // the base resource gives A, form and the derived one A, B, form, order becomes form, B, A,
    // and Loaded runs for A, B and then the form.
    for (auto component = finished_.rbegin(); component != finished_.rend(); ++component)
        if (std::exchange((*component)->loading_, false)) order.push_back(*component);
    // The flag served as a mark above and must be true again while Loaded runs.
    for (TComponent* component : order) component->loading_ = true;
    for (auto component = order.rbegin(); component != order.rend(); ++component) {
        (*component)->Loaded();
        (*component)->loading_ = false;
    }
}
