/*
 * Answers questions about an object's class from Qt's meta-objects, and keeps one process-wide
 * table from lower-case class names to meta-objects and factories. ClassRegistration objects fill
 * the table through Add and empty it through Remove, while Find and Create read it. All four take
 * the same mutex, so they may be called from several threads.
 */
#include "platform/runtime/object.h"

#include <QMetaObject>
#include <mutex>
#include <unordered_map>

#include "platform/runtime/exceptions.h"

void ForgetHandle(TObject* object);

TObject::~TObject() {
    if (hasHandle_) ForgetHandle(this);
}

QString TObject::ClassName() const { return QString::fromLatin1(metaObject()->className()); }

bool TObject::InheritsFrom(QStringView className) const {
    // The walk stops before QObject, so asking for "QObject" gives false. Case matters here,
    // unlike in the registry.
    for (const QMetaObject* type = metaObject(); type && type != &QObject::staticMetaObject; type = type->superClass())
        if (className == QLatin1StringView(type->className())) return true;
    return false;
}

QStringList TObject::ClassChain() const {
    QStringList chain;
    for (const QMetaObject* type = metaObject(); type && type != &QObject::staticMetaObject; type = type->superClass())
        chain.append(QString::fromLatin1(type->className()));
    return chain;
}

void TPersistent::Assign(TPersistent* source) {
    // Overrides pass on the sources they can't copy, as TStrings::Assign does. A null source also
    // ends here and is called "nil" in the message.
    throw EConvertError(u"Cannot assign a %1 to a %2"_s.arg(source ? source->ClassName() : u"nil"_s, ClassName()));
}

namespace {

struct RegisteredClass {
    const QMetaObject* type;
    ClassRegistry::Factory factory;
};
struct Registry {
    std::mutex mutex;
    std::unordered_map<QString, RegisteredClass> classes;
};
Registry& Classes() {
    static Registry* registry = new Registry;  // never deleted, because libraries still remove their classes at exit
    return *registry;
}

}  // namespace

void ClassRegistry::Add(const QMetaObject* type, Factory factory) {
    const std::lock_guard lock(Classes().mutex);
    // A later class with the same name, ignoring case, replaces the earlier one.
    Classes().classes.insert_or_assign(LowerAscii(QString::fromLatin1(type->className())),
                                       RegisteredClass{type, std::move(factory)});
}

void ClassRegistry::Remove(const QMetaObject* type) {
    const std::lock_guard lock(Classes().mutex);
    const auto found = Classes().classes.find(LowerAscii(QString::fromLatin1(type->className())));
    if (found != Classes().classes.end() && found->second.type == type) Classes().classes.erase(found);
}

const QMetaObject* ClassRegistry::Find(QStringView className) {
    const std::lock_guard lock(Classes().mutex);
    const auto found = Classes().classes.find(LowerAscii(className.toString()));
    return found == Classes().classes.end() ? nullptr : found->second.type;
}

TObject* ClassRegistry::Create(QStringView className, TObject* owner) {
    Factory factory;
    {
        // The factory is copied under the lock but called after it is released. A constructor that
        // itself uses the registry would otherwise block on the mutex, which isn't recursive.
        const std::lock_guard lock(Classes().mutex);
        const auto found = Classes().classes.find(LowerAscii(className.toString()));
        if (found != Classes().classes.end()) factory = found->second.factory;
    }
    if (!factory) throw EClassNotFound(u"Class %1 not found"_s.arg(className));
    return factory(owner);
}

#include "moc_object.cpp"
