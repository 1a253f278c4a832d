#pragma once

#include <QPointer>
#include <concepts>

#include "framework/foundation/basis_auto_intf_object.h"
#include "platform/runtime/object.h"

EXCEPTION_CLASS(EInvalidCast, Exception);
EXCEPTION_CLASS(EIntfCastError, Exception);

constexpr QStringView ComponentTypeLibrary = u"ZelvarCOMLibrary50.tlb";
constexpr QStringView ComponentLibraryId = u"{B4DEC8C7-F03D-4595-86CF-68106B9F6462}";

// The wrapper that a script gets for an object of the framework. It doesn't own the object, and raises an error once
// the object is deleted. Each access creates a new wrapper.
class ZelRootObject : public TBasisAutoIntfObject {
public:
    template <class T>
    T& Root() const {
        T* const root = dynamic_cast<T*>(FRoot.data());
        if (!root) RaiseNoRoot();
        return *root;
    }

protected:
    ZelRootObject(TObject* root, QStringView interfaceId, QStringView typeLibrary = ComponentTypeLibrary,
                  QStringView libraryId = ComponentLibraryId)
        : TBasisAutoIntfObject(typeLibrary, interfaceId, libraryId), FRoot(root) {}

private:
    [[noreturn]] void RaiseNoRoot() const;

    QPointer<TObject> FRoot;
};

// The members in the wrappers' tables are functions of the wrapped objects.
template <std::derived_from<TObject> T>
struct AutomationSelf<T> {
    static T& Of(AutomationObject& object) { return static_cast<ZelRootObject&>(object).Root<T>(); }
};

// Creates the wrappers for one class of the framework. It is found by its name: "ZelP" and the name of that class.
class ZelPRootObject : public TPersistent {
    Q_OBJECT

public:
    virtual std::shared_ptr<AutomationObject> GetZelvarCOMInterface(TObject* object) const = 0;
};

// Returns the wrapper of an object. If the object's class has none, it is the wrapper of the nearest base class that
// has one.
std::shared_ptr<AutomationObject> CreateScriptWrapper(TObject* object);

// Like CreateScriptWrapper, but raises an error unless the wrapper has the type `Wrapper`.
template <class Wrapper>
std::shared_ptr<Wrapper> CreateScriptWrapperAs(TObject* object) {
    const auto wrapper = std::dynamic_pointer_cast<Wrapper>(CreateScriptWrapper(object));
    if (!wrapper) throw EIntfCastError(u"Interface not supported"_s);
    return wrapper;
}
