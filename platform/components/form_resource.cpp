#include "platform/components/form_resource.h"

#include <shared_mutex>
#include <unordered_map>

#include "platform/components/form_parser.h"

namespace {

struct Resources {
    std::shared_mutex mutex;
    std::unordered_map<const QMetaObject*, const FormResource*> byClass;
};
Resources& Known() {
    static Resources* resources = new Resources;  // unloaded libraries still take their resources out at exit
    return *resources;
}

}  // namespace

FormResource::FormResource(const QMetaObject* type, const char* file, const char* text, Step setFields,
                           Step bindHandlers)
    : SetFields(setFields), BindHandlers(bindHandlers), type_(type), file_(QString::fromUtf8(file)), text_(text) {
    const std::unique_lock lock(Known().mutex);
    Known().byClass.insert_or_assign(type, this);
}

FormResource::~FormResource() {
    const std::unique_lock lock(Known().mutex);
    Known().byClass.erase(type_);
}

const FormResource* FormResource::Find(const QMetaObject* type) {
    const std::shared_lock lock(Known().mutex);
    const auto found = Known().byClass.find(type);
    return found == Known().byClass.end() ? nullptr : found->second;
}

const FormObject& FormResource::Root() const {
    std::call_once(parsed_,
                   [this] { root_ = std::make_unique<const FormObject>(ParseForm(QString::fromUtf8(text_), file_)); });
    return *root_;
}
