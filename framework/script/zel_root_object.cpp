#include "framework/script/zel_root_object.h"

#include "framework/forms/basis_zel_form.h"
#include "moc_zel_root_object.cpp"

void ZelRootObject::RaiseNoRoot() const {
    if (!FRoot) RaiseFault(ScriptFault::ObjectNotSet);
    throw EInvalidCast(u"Invalid class typecast"_s);
}

namespace {

// Returns the name of the class that creates the wrappers. For the framework's grids and spreadsheet it doesn't follow
// from the class name.
QString FactoryNameOf(const QString& className) {
    static const std::pair<QString, QString> others[] = {
        {u"TZelvarGrid"_s, u"ZelPTXGrid"_s},          {u"TZelvarGrid2"_s, u"ZelPTcxXGrid"_s},
        {u"TStrGrid2"_s, u"ZelPTcxStrGrid"_s},        {u"TZelvarSpreadSheet"_s, u"ZelPRaporBook"_s},
        {u"TZelvarCxGrid"_s, u"ZelPTcxZelvarGrid"_s}, {u"TZelvarCxGridBase"_s, u"ZelPTcxBaseGrid"_s},
    };
    for (const auto& [name, factory] : others)
        if (name == className) return factory;
    return u"ZelP"_s + className;
}

}  // namespace

[[maybe_unused]] static const auto offeredToForms =
    TBasisZelForm::WrapForScripts = [](TComponent* component) -> Variant { return CreateScriptWrapper(component); };

std::shared_ptr<AutomationObject> CreateScriptWrapper(TObject* object) {
    if (!object) RaiseFault(ScriptFault::ObjectRequired);
    for (const QString& className : object->ClassChain()) {
        const QString factoryName = FactoryNameOf(className);
        if (!ClassRegistry::Find(factoryName)) continue;
        const std::unique_ptr<TObject> factory(ClassRegistry::Create(factoryName, nullptr));
        if (auto wrapper = dynamic_cast<ZelPRootObject&>(*factory).GetZelvarCOMInterface(object)) return wrapper;
    }
    RaiseFault(ScriptFault::CannotCreateObject, object->ClassName());
}
