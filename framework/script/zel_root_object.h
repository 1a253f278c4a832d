#pragma once

#include <QPointer>
#include <concepts>

#include "framework/foundation/basis_auto_intf_object.h"
#include "platform/runtime/object.h"

EXCEPTION_CLASS(EInvalidCast, Exception);
EXCEPTION_CLASS(EIntfCastError, Exception);

constexpr QStringView ComponentTypeLibrary = u"ZelvarCOMLibrary50.tlb";
constexpr QStringView ComponentLibraryId = u"{B4DEC8C7-F03D-4595-86CF-68106B9F6462}";

// What a script gets for an object of the framework. It neither owns nor frees the object, and fails once that is
// gone. Each access makes a new one.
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

// The tables of the wrappers speak of the wrapped objects.
template <std::derived_from<TObject> T>
struct AutomationSelf<T> {
    static T& Of(AutomationObject& object) { return static_cast<ZelRootObject&>(object).Root<T>(); }
};

// Makes the wrappers for one class of the framework. It is found by name, "ZelP" and the name of that class.
class ZelPRootObject : public TPersistent {
    Q_OBJECT

public:
    virtual std::shared_ptr<AutomationObject> GetZelvarCOMInterface(TObject* object) const = 0;
};

// The wrapper of an object: that of its class or of the nearest one above it that has one.
std::shared_ptr<AutomationObject> CreateScriptWrapper(TObject* object);

// The same where a member promises a certain one.
template <class Wrapper>
std::shared_ptr<Wrapper> CreateScriptWrapperAs(TObject* object) {
    const auto wrapper = std::dynamic_pointer_cast<Wrapper>(CreateScriptWrapper(object));
    if (!wrapper) throw EIntfCastError(u"Interface not supported"_s);
    return wrapper;
}
