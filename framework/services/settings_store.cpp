/*
 * Keeps named settings as rows of ZELVARREGISTRY in a shared database and offers them to scripts
 * as an automation object. OpenKey only remembers a key. The read methods then fetch one column
 * through Find, while Write uses Find to choose between update and insert. Both address a row by
 * FullKey and the name in capitals. Code that uses the session first enters a StackGlobalBlock.
 */
#include "framework/services/settings_store.h"

#include "framework/data/blob_transfer.h"
#include "framework/data/connection_table.h"
#include "framework/data/statement_text.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/type_library.h"
#include "platform/runtime/string_list.h"

namespace {

constexpr QStringView LibraryFile = u"ZelvarCOMLibrary50.tlb";
constexpr QStringView LibraryId = u"{B4DEC8C7-F03D-4595-86CF-68106B9F6462}";
constexpr QStringView InterfaceId = u"{3F3DCFA5-3D17-44D0-9903-2014EF3D12B4}";
const TypeLibraryEntry entry(LibraryId, InterfaceId);

// A row has both columns. The numeric, Boolean and date readers use the first, and ReadString uses
// the second.
const QString NumberColumn = u"REGNUMBERVAL"_s;
const QString TextColumn = u"REGBLOBVAL"_s;

// Returns the login for the shared database. The embedded one can be reached from each company's database, so there it
// is the session's own login.
TConnParam SharedDatabaseLogin() {
    TConnParam login = SessionLogin();
    const QString common = u"ZELVAR"_s;
    // On Oracle the shared data is reached through another user, whose password is calculated.
    // Otherwise the login stays the same and only the database name changes.
    if (login.DBType == dtOracle) {
        login.DBUserName = common;
        login.DBPassWord = Session().CalcDBPassword(dtOracle, common, {});
    } else if (!login.DBHostName.isEmpty()) {
        login.DBName = common;
    }
    return login;
}

}  // namespace

ZelvarRegistry::ZelvarRegistry(std::shared_ptr<IStackGlobal> stackGlobal, bool internalUsing)
    : TBasisAutoIntfObject(LibraryFile, InterfaceId, LibraryId),
      internalUsing_(internalUsing),
      stackGlobal_(std::move(stackGlobal)) {
    // Must come before SharedDatabaseLogin, which reads the session. It uses the member because
    // the parameter has already been moved from.
    const StackGlobalBlock block(*stackGlobal_);
    connection_ = CreateDBXConnection(true, SharedDatabaseLogin());
    query_ = CreateADOQuery(connection_.get());
}

void ZelvarRegistry::OpenKey(const QString& key, bool forUser) {
    // Must come first, since it clears key_. A key needs no preparation in the database: its rows
    // appear with the first write.
    CloseKey();
    key_ = key.trimmed();
    forUser_ = forUser;
}

void ZelvarRegistry::CloseKey() {
    query_->Close();
    connection_->Close();
    key_.clear();
}

// Gives, for example, "0\1\USER1_FIRM_0_5\FORMS" for a user's key "Forms" and "0\0\MACHINE\FORMS"
// for the common one. Stored rows are found by this text, so a change to its format would cut them
// off. It enters no StackGlobalBlock, so the caller must have done so.
QString ZelvarRegistry::FullKey() const {
    const TBasisClass& session = Session();
    const QString database = session.DataBaseType() == dtOracle ? session.DB_UserName() : session.DataBaseName();
    const QString user =
        QStringList{session.LoginName(), database, session.GetValue(), QString::number(session.Zelvar_User())}.join(
            u'_');
    const auto flag = [](bool value) { return value ? u"1"_s : u"0"_s; };
    return UpperAscii(
        QStringList{flag(internalUsing_), flag(forUser_), forUser_ ? user : u"Machine"_s, key_}.join(u'\\'));
}

QString ZelvarRegistry::GetCurrentKey() {
    const StackGlobalBlock block(*stackGlobal_);
    return FullKey();
}

void ZelvarRegistry::CheckNames(const QString& name) const {
    // key_ is empty before OpenKey, after CloseKey and after OpenKey with a blank key.
    if (key_.isEmpty() || name.trimmed().isEmpty())
        throw ZelRegistryException(u"Zelvar key/AName value cannot be null"_s);
}

// Returns nullopt if there is no row, but a value, possibly null, if there is one. Write relies on
// this difference. `column` goes into the statement as it is, so pass only the column constants
// above.
std::optional<Variant> ZelvarRegistry::Find(const QString& name, const QString& column) {
    CheckNames(name);
    const StackGlobalBlock block(*stackGlobal_);
    const QString select = u"SELECT "_s + column + u" FROM ZELVARREGISTRY  WHERE REGKEY = "_s +
                           QuotedSQLStr(FullKey()) + u" AND REGNAME = "_s + QuotedSQLStr(UpperAscii(name));
    if (!RecADOSQL(*query_, PrepareSQLText(false, Session().DataBaseType(), select))) return std::nullopt;
    Variant value = query_->Field(0)->Value();
    // The value is taken before closing, and the closed query is free for the next statement.
    query_->Close();
    return value;
}

// Looks only at the lowest byte: 1 and -1 give true, 0 and 256 give false.
bool ZelvarRegistry::ReadBool(const QString& name) { return (ReadInteger(name) & 0xFF) != 0; }

TDateTime ZelvarRegistry::ReadDateTime(const QString& name) {
    // A missing entry is passed on as a null variant, not replaced by 0 as in ReadFloat.
    return Find(name, NumberColumn).value_or(Variant::Null()).ToDouble();
}

double ZelvarRegistry::ReadFloat(const QString& name) {
    const std::optional<Variant> value = Find(name, NumberColumn);
    return value && !value->IsNothing() ? value->ToDouble() : 0;
}

// Drops the fraction, so 2.9 becomes 2. The stored number must fit into an int.
int ZelvarRegistry::ReadInteger(const QString& name) { return int(ReadFloat(name)); }

QString ZelvarRegistry::ReadString(const QString& name) {
    return BlobToText(Find(name, TextColumn).value_or(Variant()));
}

void ZelvarRegistry::Write(const QString& name, const Variant& number, const QString& text) {
    // Also checks the key and name, so Write doesn't repeat that. A row whose number is null still
    // counts as existing and is updated.
    const bool exists = Find(name, NumberColumn).has_value();
    // The block inside Find has ended, and FullKey and Session need one here too.
    const StackGlobalBlock block(*stackGlobal_);
    query_->SQL().SetText(exists ? u"UPDATE ZELVARREGISTRY SET REGNUMBERVAL=:P3, REGBLOBVAL=:P4 WHERE REGKEY=:P1 AND "
                                   "REGNAME=:P2"_s
                                 : u"INSERT INTO ZELVARREGISTRY (REGKEY, REGNAME, REGNUMBERVAL, REGBLOBVAL) VALUES "
                                   "(:P1, :P2, :P3, :P4)"_s);
    // Find and Write share this query, so the parameters are rebuilt from the new text. They are
    // set by name because the two statements use them in a different order. Both columns are
    // always written, so neither keeps an old value.
    query_->Parameters.Clear();
    query_->Parameters.ParseSQL(query_->SQL().Text());
    query_->Parameters.ParamByName(u"P1").Value = FullKey();
    query_->Parameters.ParamByName(u"P2").Value = UpperAscii(name);
    query_->Parameters.ParamByName(u"P3").Value = number;
    query_->Parameters.ParamByName(u"P4").Value = TextToBlob(text);
    ExecADOQueryLogged(*query_);
}

const AutomationMembers& ZelvarRegistry::Members() const {
    using Arguments = std::span<Variant>;
    const auto nameOf = [](Arguments arguments) { return arguments[0].ToText(); };
    // Built once and shared by all registry objects, so the functions get the object as an
    // argument and capture only a copy of nameOf.
    static const AutomationMembers members =
        MembersOf<ZelvarRegistry>(u"IZelRegistry"_s)
            .Method(u"OpenKey"_s,
                    [](auto& registry, Arguments arguments) {
                        // The second argument is optional, and without it the key is the user's.
                        // The size is tested first so that a missing argument isn't read.
                        registry.OpenKey(arguments[0].ToText(), arguments.size() < 2 || arguments[1].ToBool());
                    })
            .Method(u"CloseKey"_s, [](auto& registry, Arguments) { registry.CloseKey(); })
            .Method(u"ReadBool"_s, [=](auto& registry, Arguments a) { return registry.ReadBool(nameOf(a)); })
            .Method(u"ReadDateTime"_s,
                    [=](auto& registry, Arguments a) { return Variant::Date(registry.ReadDateTime(nameOf(a))); })
            .Method(u"ReadFloat"_s, [=](auto& registry, Arguments a) { return registry.ReadFloat(nameOf(a)); })
            .Method(u"ReadInteger"_s, [=](auto& registry, Arguments a) { return registry.ReadInteger(nameOf(a)); })
            .Method(u"ReadString"_s, [=](auto& registry, Arguments a) { return registry.ReadString(nameOf(a)); })
            .Method(u"GetCurrentKey"_s, [](auto& registry, Arguments) { return registry.GetCurrentKey(); })
            .Method(u"WriteBool"_s, [=](auto& registry, Arguments a) { registry.WriteBool(nameOf(a), a[1].ToBool()); })
            .Method(u"WriteDateTime"_s,
                    [=](auto& registry, Arguments a) { registry.WriteDateTime(nameOf(a), a[1].ToDate()); })
            .Method(u"WriteFloat"_s,
                    [=](auto& registry, Arguments a) { registry.WriteFloat(nameOf(a), a[1].ToDouble()); })
            .Method(u"WriteInteger"_s,
                    [=](auto& registry, Arguments a) { registry.WriteInteger(nameOf(a), int(a[1].ToInt())); })
            .Method(u"WriteString"_s,
                    [=](auto& registry, Arguments a) { registry.WriteString(nameOf(a), a[1].ToText()); });
    return members;
}

std::shared_ptr<AutomationObject> CreateZelvarRegistry(std::shared_ptr<IStackGlobal> stackGlobal) {
    // With false, the full key starts with "0", which keeps these entries apart from internal ones
    // with the same key, which start with "1".
    return std::make_shared<ZelvarRegistry>(std::move(stackGlobal), false);
}
