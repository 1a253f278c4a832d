/*
 * Rewrites a parsed form tree in place, from the root down. Expand first resolves an object's own
 * short forms, then passes Each values and the data source to its children, takes out their labels
 * and descends into them. A child receives the Each values before its label is extracted and
 * before it is expanded itself, so Each.Label or Each.DisplayOnly works as if written in the
 * child.
 */
#include "platform/components/form_shorthand.h"

#include <algorithm>
#include <optional>

namespace {

using Properties = std::vector<FormProperty>;

auto FindProperty(Properties& properties, QStringView name) {
    return std::ranges::find_if(
        properties, [=](const FormProperty& one) { return name.compare(one.name, Qt::CaseInsensitive) == 0; });
}

bool HasProperty(FormObject& object, QStringView name) {
    return FindProperty(object.properties, name) != object.properties.end();
}

void AddUnlessPresent(FormObject& object, const FormProperty& property) {
    // What the object sets itself wins over the shorthand, whatever the case of the name.
    if (!HasProperty(object, property.name)) object.properties.push_back(property);
}

std::optional<FormProperty> ExtractProperty(Properties& properties, QStringView name) {
    const auto found = FindProperty(properties, name);
    if (found == properties.end()) return {};
    FormProperty extracted = std::move(*found);
    properties.erase(found);
    return extracted;
}

// Removes the properties whose names begin with `prefix`, and returns them without the prefix.
Properties ExtractProperties(Properties& properties, QStringView prefix) {
    Properties extracted;
    const auto begins = [=](const FormProperty& one) { return one.name.startsWith(prefix, Qt::CaseInsensitive); };
    for (const FormProperty& one : properties)
        if (begins(one)) extracted.push_back({one.name.sliced(prefix.size()), one.value, one.line});
    std::erase_if(properties, begins);
    return extracted;
}

void ExpandDisplayOnly(FormObject& field) {
    const auto displayOnly = ExtractProperty(field.properties, u"DisplayOnly");
    // DisplayOnly is removed in either case; with False it leaves nothing behind.
    if (!displayOnly || displayOnly->value.text.compare(u"False", Qt::CaseInsensitive) == 0) return;
    AddUnlessPresent(field, {u"ReadOnly"_s, displayOnly->value, displayOnly->line});
    AddUnlessPresent(field, {u"TabStop"_s, {FormValue::Kind::Name, u"False"_s}, displayOnly->line});
    AddUnlessPresent(field, {u"Color"_s, {FormValue::Kind::Name, u"clBtnFace"_s}, displayOnly->line});
}

std::optional<FormObject> ExtractLabel(FormObject& field, const QString& file) {
    // The names must match in full, so this doesn't take Label.Tag. Without a Label, the function
    // returns here and the field keeps its Beside.
    const auto caption = ExtractProperty(field.properties, u"Label");
    if (!caption) return {};
    if (field.kind == FormObject::Kind::Inherited)
        throw EFormError(u"%1:%2: only a new control can get a label"_s.arg(file, QString::number(caption->line)));
    FormObject label{.className = u"TLabel"_s, .line = caption->line};
    label.properties = ExtractProperties(field.properties, u"Label.");
    label.properties.push_back({u"Caption"_s, caption->value, caption->line});
    // Beside moves to the label, because the label comes first in the pair.
    if (const auto beside = ExtractProperty(field.properties, u"Beside")) label.properties.push_back(*beside);
    // Several copies of a control, such as ADI__1 and ADI__2, share one label, ADI_L.
    if (!field.name.isEmpty()) label.name = field.name.section(u"__"_s, 0, 0) + u"_L"_s;
    // Label.Name replaces the derived name. It is taken out of the list because a name belongs in
    // FormObject::name, not among the properties.
    if (const auto name = ExtractProperty(label.properties, u"Name")) label.name = name->value.text;
    return label;
}

// `source` is passed by value, so a DataSource found in one branch doesn't reach the siblings of
// that branch.
void Expand(FormObject& object, std::optional<FormProperty> source, const QString& file) {
    ExpandDisplayOnly(object);
    if (object.children.empty()) {
        // DataSource becomes the first property, as it is usually written in the long form.
        if (source && HasProperty(object, u"DataField") && !HasProperty(object, u"DataSource"))
            object.properties.insert(object.properties.begin(), *source);
        return;
    }
    // An object with children gives up its DataSource: the property is passed down and no longer
    // set on the object itself. It replaces the one from further up.
    if (auto own = ExtractProperty(object.properties, u"DataSource")) source = std::move(own);
    const Properties propertiesOfEach = ExtractProperties(object.properties, u"Each.");
    // The list is emptied first and then refilled, so that a label can be put in before its
    // control without disturbing the loop.
    for (FormObject& child : std::exchange(object.children, {})) {
        for (const FormProperty& property : propertiesOfEach) AddUnlessPresent(child, property);
        if (auto label = ExtractLabel(child, file)) object.children.push_back(std::move(*label));
        Expand(child, source, file);
        object.children.push_back(std::move(child));
    }
}

}  // namespace

void ExpandShorthand(FormObject& root, const QString& file) { Expand(root, {}, file); }
