#pragma once

#include <mutex>
#include <span>

#include "platform/components/component.h"

struct FormObject;

// The resource of a form, data module or frame class. It is a text file beside the class, such as puan_bil_form.form,
// which the build translates into C++. The class inherits the typed pointers to its components, and its handlers are
// public:
//   #include "module/entry/puan_bil_form.form.h"
//   class TPuanBilForm : public TPFormChild, public TPuanBilFormComponents {
// The class's source file includes the rest, after the headers of all classes that the resource names:
//   #include "module/entry/puan_bil_form.form.inc"
// A resource that begins with `inherited` changes and extends the resource of the base class.
class FormResource {
public:
    // The components in the order of the text, beginning with the form itself. A component that was left out is null.
    using Components = std::span<TComponent* const>;
    using Step = void (*)(TComponent& form, Components components);

    // `setFields` sets the form's typed pointers, `bindHandlers` sets the events of its components.
    FormResource(const QMetaObject* type, const char* file, const char* text, Step setFields, Step bindHandlers);
    ~FormResource();
    FormResource(const FormResource&) = delete;
    FormResource& operator=(const FormResource&) = delete;

    // Returns the resource of exactly this class, not that of a base class, or null.
    static const FormResource* Find(const QMetaObject* type);

    const QString& File() const { return file_; }
    const FormObject& Root() const;  // parsed at the first call
    const Step SetFields;
    const Step BindHandlers;

private:
    const QMetaObject* type_;
    QString file_;
    const char* text_;
    mutable std::once_flag parsed_;
    mutable std::unique_ptr<const FormObject> root_;
};
