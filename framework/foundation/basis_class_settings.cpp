// Reads a session's settings from this machine's registry, the command line and the key file of the databases.

#include <QCoreApplication>
#include <QFile>

#include "framework/foundation/basis_class.h"
#include "framework/foundation/command_switches.h"
#include "framework/foundation/folders.h"
#include "framework/foundation/hash_library.h"
#include "framework/foundation/scramblers.h"
#include "framework/foundation/text_routines.h"
#include "framework/foundation/thread_session.h"
#include "platform/runtime/code_page.h"
#include "platform/runtime/machine.h"
#include "platform/runtime/number_text.h"
#include "platform/runtime/string_list.h"
#include "platform/services/command_line.h"
#include "platform/services/folders.h"
#include "platform/services/settings_registry.h"

namespace {

const QString SuiteKey = SuiteRegistryKey.toString();
// The user of the shared database, for all companies.
const QString SharedDatabaseUser = u"ZELVAR"_s;

QString Folder(const QString& path) { return IncludeBackslash(NativePath(path)); }

std::optional<TDataBaseType> DataBaseTypeOf(const QString& name) {
    if (SameName(name, u"MSSQL")) return dtMsSQL;
    if (SameName(name, u"Oracle")) return dtOracle;
    if (SameName(name, u"AS400")) return dtAS400;
    return std::nullopt;
}

}  // namespace

void TBasisClass::ReadRegistrySettings() {
    FZelvarDebug = HasCommandSwitch(u"DEBUG"_s);
    if (const auto suite = RegistryKey::Open(RegistryRoot::Machine, SuiteKey)) {
        FRootProgDir = Folder(suite->ReadText(u"KokDizin"));
        FRightToLeft = HasCommandSwitch(u"RIGHTTOLEFT"_s) || suite->ReadBool(u"RightToLeft");
        // On a terminal server each user may have his own settings, and so his own database.
        const bool byUser = line_ == npProf && suite->ReadBool(u"KullaniciDetayliTS");
        if (const auto product = RegistryKey::Open(byUser ? RegistryRoot::User : RegistryRoot::Machine, ZelvarKey()))
            ReadProductKeySettings(*product);
    }
    ReadCommandLineParams();
}

void TBasisClass::ReadProductKeySettings(const RegistryKey& key) {
    if (!hostInterface_) {
        SetDataBaseType(DataBaseTypeOf(key.ReadText(u"VeriTabaniTipi")).value_or(dtMsSQL));
        interface_->Set_DataBaseName(key.ReadText(u"VeriTabaniAdi"));
        SetDB_HostName(key.ReadText(u"VeriTabaniSunucusu"));
        SetDB_UserName(key.ReadText(u"VeriTabaniKullanicisi"));
        SetDB_PassWord(UnscrambleText(key.ReadText(u"VeriTabaniSifresi")));
        SetAutoTranslateChar(key.ReadBool(u"VeriTabaniKarakterCevir"));
        SetZelvar_Dil(RightToLeft() ? 2 : key.ReadInteger(u"DilNumarasi"));
        if (key.Has(u"CalismaKulturNumarasi"))
            SetZelvarCulture(TZelvarCulture(key.ReadInteger(u"CalismaKulturNumarasi")));
    }
    FFormatDate = key.ReadText(u"VeriTabaniTarihFormati");
    FFormatFloat = FirstCharOr(key.ReadText(u"VeriTabaniSayiFormati"), u'.');
    const QString programs = key.ReadText(u"ProgramDizini");
    FProg_Dir = Folder(programs.isEmpty() ? QCoreApplication::applicationDirPath() : programs);
}

void TBasisClass::ReadCommandLineParams() {
    TStringList parameters;
    for (const QString& parameter : CommandLineParameters())
        parameters.Add((parameter.startsWith(u'/') ? parameter.mid(1) : parameter).trimmed());
    const auto read = [&](QStringView name, auto&& use) {
        const QString value = parameters.Value(name);
        if (!value.isEmpty()) use(value);
    };
    read(u"KokDizin", [&](const QString& value) { FRootProgDir = Folder(value); });
    read(u"ProgramDizini", [&](const QString& value) { FProg_Dir = Folder(value); });

    // Database settings that are meant for another product line are ignored.
    const QString line = parameters.Value(u"Paket");
    if (!line.isEmpty() && TextToIntStrict(line) != line_) return;
    read(u"VeriTabaniAdi", [&](const QString& value) { SetDataBaseName(value); });
    read(u"VeriTabaniKullanicisi", [&](const QString& value) { SetDB_UserName(value); });
    read(u"VeriTabaniSifresi", [&](const QString& value) { SetDB_PassWord(value); });
    read(u"VeriTabaniSunucusu", [&](const QString& value) { SetDB_HostName(value); });
    read(u"VeriTabaniTipi", [&](const QString& value) {
        if (const auto kind = DataBaseTypeOf(value)) SetDataBaseType(*kind);
    });
}

void TBasisClass::ReadMachineNames() {
    constexpr int longest = 51;
    FIsTerminalServer = IsRemoteSession();
    FLoginName = ::LoginName().left(longest).trimmed().toUpper();
    FClientName = ComputerName().left(longest).trimmed().toUpper();
}

void TBasisClass::ReadDBKeyFile() {
    constexpr qsizetype keyWidth = 39;  // one byte for the length, then 38 characters
    QFile file(DBGuvenlikDir() + u"DBSecur.Key"_s);
    if (!file.open(QIODevice::ReadOnly)) return;
    const qsizetype size = qsizetype(FZelDBKeys.size()) * keyWidth;
    const QByteArray content = file.read(size).leftJustified(size, '\0');
    TZelDBKeys keys;
    for (size_t i = 0; i < keys.size(); ++i) {
        const QByteArray slot = content.mid(qsizetype(i) * keyWidth, keyWidth);
        keys[i] = Decode(slot.mid(1, std::min<qsizetype>(uchar(slot[0]), keyWidth - 1)));
    }
    if (keys[npZelvar].isEmpty()) return;
    FZelDBKeys = keys;
    if (IsBridgeActive()) return;
    SetDBSecurityKey(keys[line_].trimmed());
    SetDBZelSecurityKey(keys[npZelvar].trimmed());
    SetDB_PassWord(CalcDBPassword(DataBaseType(), DB_UserName(), DB_PassWord()));
}

QString TBasisClass::CalcNPDBPassWord(TDataBaseType kind, TZelvarProgram line, const QString& password,
                                      const QString& userName) const {
    if (line == npYedek4) return password;
    if (SameName(userName, SharedDatabaseUser)) {
        const QString key = DBZelSecurityKey();
        if (!key.isEmpty()) return ZelvarHash().DBPassWord(Ortak64ProgDir(), SharedDatabaseUser, key);
        const auto suite = RegistryKey::Open(RegistryRoot::Machine, SuiteKey);
        return suite ? UnscrambleText(suite->ReadText(u"OrtakVeriTabaniSifresi")) : QString();
    }
    const QString& key = FZelDBKeys[line];
    if (!key.trimmed().isEmpty()) return ZelvarHash().DBPassWord(Ortak64ProgDir(), userName, key);
    // On Oracle, a user who has no password yet logs in with his name as password.
    return password.isEmpty() && kind == dtOracle ? userName : password;
}

bool TBasisClass::CheckZDI(bool) const {
    return RegistryKey::Open(RegistryRoot::Machine, GetZelFileRegistryKey()).has_value();
}
