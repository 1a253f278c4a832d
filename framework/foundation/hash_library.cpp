/*
 * Calls the hash function of an outside library, which is loaded on the first request and then
 * kept with its function. Both public hash methods go through HashText, which passes a kind number
 * (0 or 1) to the library, and a mutex guards loading and closing.
 */
#include "framework/foundation/hash_library.h"

#include "framework/foundation/installation_settings.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/text_routines.h"

namespace {

const QString FileName = u"ZelHash.DLL"_s;

// A text that goes into the hash of every database password. It is a setting of the installation, and the same for all
// programs that share a database.
QString PasswordInfix() { return InstallationSetting(u"SifreEki"); }

}  // namespace

TZelvarHashObj& ZelvarHash() {
    // Without a destructor run at exit, the library stays loaded for code that still hashes while
    // the program ends.
    static auto* hash = new TZelvarHashObj;  // never deleted
    return *hash;
}

QString TZelvarHashObj::HashValue(const QString& hashPath, const QString& input) {
    return HashText(0, hashPath, input);
}

QString TZelvarHashObj::DBPassWord(const QString& hashPath, const QString& userName, const QString& key) {
    // Order and infix are part of the hashed input, so a change to either yields other passwords
    // for existing databases.
    return HashText(1, hashPath, userName + PasswordInfix() + key);
}

std::function<TZelvarHashObj::HashFunction> TZelvarHashObj::Load(const QString& hashPath) {
    const std::lock_guard lock(mutex_);
    // From here on hashPath has no effect; another folder is used only after CloseDLL.
    if (hash_) return hash_;
    QString reason;
    if (!library_) library_ = LoadOutsideLibrary(IncludeBackslash(hashPath) + FileName, &reason);
    if (!library_) throw Exception(FileName + u"\r\n"_s + reason);
    hash_ = FindExport<HashFunction>(library_, "DoZelvarHash");
    if (!hash_) throw Exception(FileName + u"\r\nZelvar hash fonksiyonu bulunamadi"_s);
    return hash_;
}

QString TZelvarHashObj::HashText(quint8 kind, const QString& hashPath, const QString& input) {
    constexpr size_t longest = 255;
    const auto hash = Load(hashPath);
    // Room for 255 characters and the closing zero. The library isn't told this size, so it must
    // not write more.
    char16_t output[longest + 1] = {};
    const bool written = hash(kind, reinterpret_cast<const char16_t*>(input.utf16()), output);
    return written ? QString::fromUtf16(output) : QString();
}

void TZelvarHashObj::CloseDLL() {
    // HashText calls the function without this lock, so close the library only when no hash is
    // being computed.
    const std::lock_guard lock(mutex_);
    if (library_) FreeModuleDll(library_);
    library_ = 0;
    hash_ = nullptr;
}
