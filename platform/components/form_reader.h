#pragma once

#include <deque>

#include "platform/components/form_parser.h"
#include "platform/components/form_resource.h"

class PropertyInfo;

// Creates the components that a form resource describes. Use a new reader each time. Forms, data modules and frames do
// this when they are completely constructed:
//   FormReader reader;
//   ReadState(reader);
class FormReader {
public:
    // Called first for every new component. It may create one of a class derived from the one that the resource names,
    // or return null to let the reader create the registered class. A function that replaces it calls the previous one.
    using ComponentMaker = std::function<TComponent*(const QString& className, TComponent* owner)>;
    ComponentMaker OnCreateComponent;

    // Called for each class, property or value that isn't valid. If it returns true, reading goes on without that part.
    // Otherwise reading ends with an EFormError.
    using ErrorHandler = std::function<bool(const QString& message)>;
    ErrorHandler OnError;

    // Reads the resources of the form's class, those of its base classes first. A property may refer to a component
    // that comes later, or to one of another form: MirMainForm.ZorpMenu.
    void Read(TComponent& form);

    // Creates the component that `text` describes, with all components in it; the new component owns them. Events get
    // only the names of their handlers, since the form that has these methods doesn't exist here.
    TComponent* ReadText(QStringView text, TComponent* owner = nullptr);

private:
    struct Part {
        const FormObject* text;
        const QString* file;
        TComponent* component;
        TComponent* owner;  // owns the components below it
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
    std::vector<TComponent*> finished_;  // each component after those that it contains
    std::vector<Reference> references_;
    bool keepsHandlerNames_ = false;
};

// Converts between the numbers of a type and their names in resources, such as clBtnFace of the type TColor. `typeName`
// is the type in the declaration of the property.
struct NumberNames {
    std::function<std::optional<qint64>(QStringView name)> find;
    std::function<QString(qint64 number)> nameOf;
};
void SetNumberNames(const QString& typeName, NumberNames names);
const NumberNames* FindNumberNames(const QString& typeName);  // null when the type has none
