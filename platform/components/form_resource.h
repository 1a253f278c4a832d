#pragma once

#include <mutex>
#include <span>

#include "platform/components/component.h"

struct FormObject;

// The resource of a class of forms, data modules or frames: a text beside the class, puan_bil_form.form, of which
// the build makes C++. The class inherits the typed pointers to its components, and has its handlers public:
//
//   #include "module/entry/puan_bil_form.form.h"
//
//   class TPuanBilForm : public TPFormChild, public TPuanBilFormComponents {
//
// Its source includes the rest, after the headers of all classes that the resource names:
//
//   #include "module/entry/puan_bil_form.form.inc"
//
// A resource that begins with `inherited` changes and extends the one of the class above.
class FormResource {
public:
    // The components in the order of the text, the form itself first. One that was left out is null.
    using Components = std::span<TComponent* const>;
    using Step = void (*)(TComponent& form, Components components);

    // `setFields` gives the form its typed pointers, `bindHandlers` gives the components their events.
    FormResource(const QMetaObject* type, const char* file, const char* text, Step setFields, Step bindHandlers);
    ~FormResource();
    FormResource(const FormResource&) = delete;
    FormResource& operator=(const FormResource&) = delete;

    // Of exactly this class; null when it has none.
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
