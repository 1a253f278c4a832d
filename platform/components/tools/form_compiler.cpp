// Translates a form resource into C++ for the build:
//   form_compiler FILE NAME OUTPUT
// reads FILE, which error messages call NAME, and writes two files. OUTPUT.h has the typed pointers that the form's
// class inherits. OUTPUT.inc, which the source file of that class includes, has the resource itself, code that binds
// its handlers, and lines that let the compiler check every name and value.

#include <QFile>
#include <QSet>
#include <QStringList>
#include <cstdio>

#include "platform/components/form_parser.h"

namespace {

bool IsWord(const QString& name, QStringView word) { return name.compare(word, Qt::CaseInsensitive) == 0; }

class FormCompiler {
public:
    FormCompiler(const QString& text, const QString& file) : text_(text), file_(file), root_(ParseForm(text, file)) {
        AddObject(root_, false);
    }

    QString BuildHeader() const {
        QStringList classes = classes_.values();
        classes.sort();
        QString declarations;
        for (const QString& name : classes) declarations += u"class %1;\n"_s.arg(name);
        return u"// Made by the build from %1.\n#pragma once\n\n%2\nstruct %3Components {\n%4};\n"_s.arg(
            file_, declarations, root_.className, members_);
    }

    QString BuildSource() const {
        const QString function =
            u"void %1(TComponent& component, [[maybe_unused]] FormResource::Components components) {\n"
            "    [[maybe_unused]] auto& form = static_cast<%2&>(component);\n%3}\n\n"_s;
        const QString& form = root_.className;
        return u"// Made by the build from %1.\n#include \"platform/components/form_binding.h\"\n\nnamespace {\n\n"_s
                   .arg(file_) +
               function.arg(u"SetFieldsOf"_s + form, form, fields_) +
               function.arg(u"BindHandlersOf"_s + form, form, bindings_) +
               u"const FormResource resourceOf%1(&%1::staticMetaObject, \"%2\", R\"~form~(%3)~form~\",\n"
               "                                SetFieldsOf%1, BindHandlersOf%1);\n\n}  // namespace\n"_s.arg(
                   form, file_, text_);
    }

private:
    // Puts a #line before the code, so that compiler errors show the line of the resource.
    QString WithLineNumber(int line, const QString& code) const {
        return u"#line %1 \"%2\"\n%3\n"_s.arg(line).arg(file_, code);
    }

    void AddObject(const FormObject& object, bool isInFrame) {
        const int place = places_++;
        const bool isRoot = &object == &root_;
        if (!isRoot && object.kind != FormObject::Kind::Inherited) {
            if (isInFrame) Raise(object.line, u"a frame gets no new components"_s);
            if (!object.name.isEmpty()) AddField(object, place);
        }
        const QString& type = object.className;
        bindings_ += WithLineNumber(
            object.line, u"static_assert(KnownClass<%1>, \"%1 is unknown here: include its header\");"_s.arg(type));
        bindings_ += WithLineNumber(
            object.line, u"if ([[maybe_unused]] auto* part = FormPart<%1>(components[%2])) {"_s.arg(type).arg(place));
        for (const FormProperty& property : object.properties) AddProperty(property, type, u"part"_s);
        bindings_ += u"}\n"_s;
        const bool isFrame = object.kind == FormObject::Kind::Frame;
        for (const FormObject& child : object.children) AddObject(child, isInFrame || isFrame);
    }

    void AddField(const FormObject& object, int place) {
        const qsizetype known = fieldNames_.size();
        if (fieldNames_.insert(object.name.toLower()); fieldNames_.size() == known)
            Raise(object.line, u"a component named %1 already exists"_s.arg(object.name));
        classes_.insert(object.className);
        members_ += u"    %1* %2 = nullptr;\n"_s.arg(object.className, object.name);
        fields_ += WithLineNumber(object.line, u"SetFormField(form.%1, components[%2]);"_s.arg(object.name).arg(place));
    }

    // `owner` is the C++ class that has the property. `object` is the C++ expression for the object, or empty.
    void AddProperty(const FormProperty& property, QString owner, const QString& object) {
        const QStringList path = property.name.split(u'.');
        for (const QString& part : path.first(path.size() - 1))
            owner = u"HeldClass<decltype(&%1::%2)>"_s.arg(owner, part);
        const QString member = u"&%1::%2"_s.arg(owner, path.back());
        const FormValue& value = property.value;
        switch (value.kind) {
            case FormValue::Kind::Text: return AddCheck(u"TakesText"_s, member, property);
            case FormValue::Kind::WholeNumber:
            case FormValue::Kind::Float: return AddCheck(u"TakesNumber"_s, member, property);
            case FormValue::Kind::Name: return AddName(property, member, path.size() == 1 ? object : QString());
            case FormValue::Kind::Set:
                AddCheck(u"TakesSet"_s, member, property);
                for (const QString& name : value.text.split(u',', Qt::SkipEmptyParts))
                    AddCode(property, u"(void)PublishedTypeOf<decltype(%1)>::enum_type::%2;"_s.arg(member, name));
                return;
            case FormValue::Kind::List:
                if (path.size() > 1 && IsWord(path.back(), u"Strings"))
                    AddCode(property, u"static_assert(std::is_base_of_v<TStrings, %1>, \"%2 holds no lines\");"_s.arg(
                                          owner, path[path.size() - 2]));
                else
                    AddCode(property, u"(void)(%1);"_s.arg(member));
                return;
            case FormValue::Kind::Items:
                AddCheck(u"TakesItems"_s, member, property);
                for (const auto& item : value.items)
                    for (const FormProperty& ofItem : item)
                        AddProperty(ofItem, u"ItemClass<decltype(%1)>"_s.arg(member), {});
                return;
        }
    }

    // The meaning of the value's name depends on the property's type: the handler of an event, a component of the form,
    // or a value of an enumeration. The compiler chooses by the type and checks only the branch that applies.
    void AddName(const FormProperty& property, const QString& member, const QString& object) {
        const QString& name = property.value.text;
        if (IsWord(name, u"True") || IsWord(name, u"False")) return AddCheck(u"TakesBoolean"_s, member, property);
        if (IsWord(name, u"nil") || IsWord(name, root_.name) || name.contains(u'.'))
            return AddCheck(u"TakesComponent"_s, member, property);
        // A colour is a number, and its name is a constant outside the property's type.
        if (property.name.endsWith(u"Color") && !property.name.startsWith(u"On"))
            return AddCode(property, u"(void)%1, (void)(%2);"_s.arg(name, member));
        const QString event =
            u"if constexpr (IsFormEvent<Type>) part->*(%2) = Type(&form, "
            "&std::remove_reference_t<decltype(form)>::%1, u\"%1\"_s); else "_s;
        const QString code =
            u"[](auto& form, [[maybe_unused]] auto* part, auto type) { using Type = typename decltype(type)::type; "_s +
            (object.isEmpty() ? QString() : event) +
            u"if constexpr (std::is_pointer_v<Type>) [[maybe_unused]] const Type value = form.%1; "
            "else if constexpr (std::is_enum_v<Type>) [[maybe_unused]] constexpr Type value = Type::%1; "
            "else static_assert(std::is_void_v<Type>, \"%3 does not take a name\"); "
            "}(form, %4, std::type_identity<PublishedTypeOf<decltype(%2)>>());"_s;
        AddCode(property, code.arg(name, member, property.name, object.isEmpty() ? u"&form"_s : object));
    }

    void AddCheck(const QString& what, const QString& member, const FormProperty& property) {
        AddCode(property, u"static_assert(%1<decltype(%2)>, \"%3 does not take this value\");"_s.arg(what, member,
                                                                                                     property.name));
    }

    void AddCode(const FormProperty& property, const QString& code) {
        bindings_ += WithLineNumber(property.line, code);
    }

    [[noreturn]] void Raise(int line, const QString& what) const {
        throw EFormError(u"%1:%2: %3"_s.arg(file_).arg(line).arg(what));
    }

    const QString& text_;
    const QString& file_;
    const FormObject root_;
    int places_ = 0;
    QSet<QString> classes_, fieldNames_;
    QString members_;   // declarations of the typed pointers
    QString fields_;    // code that sets the typed pointers
    QString bindings_;  // code that binds handlers and checks all names
};

QString Read(const QString& name) {
    QFile file(name);
    if (!file.open(QIODevice::ReadOnly)) throw EStreamError(u"%1 cannot be read"_s.arg(name));
    return QString::fromUtf8(file.readAll());
}

// Leaves a file with the same text untouched, so that sources that include it aren't compiled again.
void Write(const QString& name, const QString& text) {
    if (QFile::exists(name) && Read(name) == text) return;
    QFile file(name);
    if (!file.open(QIODevice::WriteOnly) || file.write(text.toUtf8()) < 0)
        throw EStreamError(u"%1 cannot be written"_s.arg(name));
}

}  // namespace

int main(int count, char** arguments) {
    try {
        if (count != 4) throw Exception(u"form_compiler FILE NAME OUTPUT"_s);
        const QString text = Read(QString::fromLocal8Bit(arguments[1]));
        const QString file = QString::fromUtf8(arguments[2]);
        const QString output = QString::fromLocal8Bit(arguments[3]);
        const FormCompiler form(text, file);
        Write(output + u".h"_s, form.BuildHeader());
        Write(output + u".inc"_s, form.BuildSource());
        return 0;
    } catch (const Exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
