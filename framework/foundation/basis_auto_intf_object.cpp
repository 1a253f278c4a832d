#include "framework/foundation/basis_auto_intf_object.h"

#include <set>

#include "framework/foundation/type_library.h"
#include "platform/runtime/exceptions.h"

namespace {

const QString Version = u"5.0"_s;

TypeLibrary LoadTypeLibrary(const QString& path, QStringView id) {
    try {
        return TypeLibrary::Load(path);
    } catch (const Exception&) {
        return TypeLibrary::FindRegistered(id, Version);
    }
}

}  // namespace

TBasisAutoIntfObject::TBasisAutoIntfObject(QStringView typLibName, QStringView dispIntfGuid, QStringView libGuid) {
    // Scripts create thousands of such objects, so an interface is looked up only once.
    thread_local std::set<std::pair<QString, QString>> found;
    const QString path = GetTypeLibPath(typLibName.toString());
    const std::pair wanted(path, dispIntfGuid.toString());
    if (found.contains(wanted)) return;
    TypeLibrary library;
    try {
        library = LoadTypeLibrary(path, libGuid);
    } catch (const Exception& e) {
        throw Exception(path + u" file could not loaded (Version "_s + Version + u")\r\n"_s + e.Message());
    }
    if (!library.Declares(dispIntfGuid)) throw Exception(u"Interface %1 not found in type library"_s.arg(dispIntfGuid));
    found.insert(wanted);
}
