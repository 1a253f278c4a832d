#pragma once

#include <deque>

#include "platform/components/form_parser.h"
#include "platform/components/form_resource.h"

class PropertyInfo;

// Makes the components that a form resource describes; one reader for each reading. Forms, data modules and
// frames do it so, once they are whole:
//
//   FormReader reader;
//   ReadState(reader);
class FormReader {
public:
    // Asked first for every new component: may make one of a class derived from the one that the resource
    // names. Null leaves it to the registered class. Whoever sets it calls the one that was there before.
    using ComponentMaker = std::function<TComponent*(const QString& className, TComponent* owner)>;
    ComponentMaker OnCreateComponent;

    // Told of each class, property or value that does not fit: true leaves it out and goes on. Otherwise
    // reading ends with an EFormError.
    using ErrorHandler = std::function<bool(const QString& message)>;
    ErrorHandler OnError;

    // Reads what the resources of the form's class say, those of its ancestors first. References may point to
    // components that come later, and to those of other forms: MirMainForm.ZorpMenu.
    void Read(TComponent& form);

    // Makes the component that a text describes, with all that it holds; that belongs to the new component.
    // Events keep the names of their handlers, but these are methods of a form that is not here.
    TComponent* ReadText(QStringView text, TComponent* owner = nullptr);

private:
    struct Part {
        const FormObject* text;
        const QString* file;
        TComponent* component;
        TComponent* owner;  // of the components below it
    };
    struct Reference {
        const Part* part;
        const FormProperty* text;
        TObject* holder;
        const PropertyInfo* property;
    };

    void AddParts(const FormObject& text, const QString& file, TComponent& component, TComponent& owner);
    void AddNullParts(const FormObject& text);
    TComponent* Make(const FormObject& text, TComponent* owner);
    TComponent* FindOrMake(const FormObject& text, const Part& parent);
    void SetProperties();
    void SetProperty(const Part& part, TObject& object, const FormProperty& text);
    void SetItems(const Part& part, TObject* object, const FormProperty& text);
    void SetList(TObject& object, QStringView name, const FormProperty& text);
    void Resolve(const Reference& reference);
    TComponent* Find(const Part& part, QStringView path) const;
    void FinishLoading();
    template <class Step>
    void Try(const QString& file, int line, Step step);

    std::deque<Part> parts_;
    std::vector<TComponent*> components_;
    std::vector<TComponent*> finished_;  // each after what it holds
    std::vector<Reference> references_;
    bool keepsHandlerNames_ = false;
};

// Numbers of a type that have names in resources, as clBtnFace is a TColor. The type is the one that the
// property is declared with.
struct NumberNames {
    std::function<std::optional<qint64>(QStringView name)> find;
    std::function<QString(qint64 number)> nameOf;
};
void SetNumberNames(const QString& typeName, NumberNames names);
const NumberNames* FindNumberNames(const QString& typeName);  // null when the type has none
