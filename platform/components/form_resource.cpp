/*
 * Keeps one process-wide table that leads from a class's meta-object to its resource. Constructing
 * a FormResource enters it there and destroying it takes it out, both under the exclusive lock,
 * while lookups share the lock. The text is kept as a bare pointer and becomes a tree when Root is
 * first called.
 */
#include "platform/components/form_resource.h"

#include <shared_mutex>
#include <unordered_map>

#include "platform/components/form_parser.h"

namespace {

struct Resources {
    std::shared_mutex mutex;
    std::unordered_map<const QMetaObject*, const FormResource*> byClass;
};
Resources& AllResources() {
    static Resources* resources = new Resources;  // never deleted: libraries still remove their resources at exit
    return *resources;
}

}  // namespace

FormResource::FormResource(const QMetaObject* type, const char* file, const char* text, Step setFields,
                           Step bindHandlers)
    : SetFields(setFields), BindHandlers(bindHandlers), type_(type), file_(QString::fromUtf8(file)), text_(text) {
    const std::unique_lock lock(AllResources().mutex);
    AllResources().byClass.insert_or_assign(type, this);
}

FormResource::~FormResource() {
    const std::unique_lock lock(AllResources().mutex);
    AllResources().byClass.erase(type_);
}

const FormResource* FormResource::Find(const QMetaObject* type) {
    const std::shared_lock lock(AllResources().mutex);
    const auto found = AllResources().byClass.find(type);
    return found == AllResources().byClass.end() ? nullptr : found->second;
}

const FormObject& FormResource::Root() const {
    // Threads that ask at the same time wait while one of them parses. If ParseForm throws, the
    // flag stays unset and the next call parses again.
    std::call_once(parsed_,
                   [this] { root_ = std::make_unique<const FormObject>(ParseForm(QString::fromUtf8(text_), file_)); });
    return *root_;
}
