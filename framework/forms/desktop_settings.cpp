#include "framework/forms/desktop_settings.h"

#include "framework/data/blob_transfer.h"
#include "framework/data/connection_helpers.h"
#include "framework/data/statement_text.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/thread_session.h"
#include "platform/runtime/string_list.h"

namespace {

constexpr int SevenBitValueCount = 128;

bool BelongsToUser(int kind) {
    switch (kind % SevenBitValueCount) {
        case DesktopLayout:
        case DesktopWidget:
        case DesktopMenu:
        case DesktopUserInfo:
        case DesktopHash: return true;
        default: return false;
    }
}

// The table is in the database that all companies share.
QString SettingsTable() { return GetCrossDBTableName(u"ZELVAR"_s, u"ZELVARREGISTRY"_s); }

QString BuildProductKey(int kind, int module) {
    return GetDesktopStorageKey(kind) + u"%1_%2"_s.arg(Session().ZelvarPrg() % SevenBitValueCount).arg(module);
}

}  // namespace

QString GetDesktopStorageKey(int kind, DesktopStyle style) {
    const bool web = style == SessionStyle ? IsWebDesktopStyle() : style == WebStyle;
    switch (kind % SevenBitValueCount) {
        case DesktopLayout: return IsWebDesktopStyle() ? u"DESKTOP_LAYOUT_WEB"_s : u"DESKTOP_LAYOUT"_s;
        case DesktopWidget: return u"DESKTOP_WIDGET"_s;
        case DesktopComPlugin: return u"DESKTOP_COMPLUGIN"_s;
        case DesktopMenu: return u"DESKTOP_MENU_"_s;
        case DesktopInfo: return web ? u"DESKTOP_INFO_WEB"_s : u"DESKTOP_INFO"_s;
        case DesktopUserInfo: return u"DESKTOP_USERINFO"_s;
        case DesktopHash: return u"DESKTOP_HASH_"_s;
        case DesktopMain: return web ? u"DESKTOP_MAIN_WEB_"_s : u"DESKTOP_MAIN_"_s;
        default: return {};
    }
}

QString BuildDesktopMenuKey(int module) { return BuildProductKey(DesktopMenu, module); }
QString BuildDesktopHashKey(int module) { return BuildProductKey(DesktopHash, module); }

TDesktopSettingItem::TDesktopSettingItem()
    : connection_(CreateDBXConnection(true, ConnParamFromSession())), query_(CreateADOQuery(connection_.get())) {}

TDesktopSettingItem::~TDesktopSettingItem() = default;

QString TDesktopSettingItem::GetFullKeyString(const QString& name, bool forUser, bool internalUsing) {
    QString owner = u"Machine"_s;
    if (forUser) {
        const TBasisClass& session = Session();
        const QString database = session.DataBaseType() == dtOracle ? session.DB_UserName() : session.DataBaseName();
        owner = u"%1_%2_%3_%4"_s.arg(session.LoginName(), database, session.GetValue()).arg(session.Zelvar_User());
    }
    const auto digit = [](bool on) { return on ? u"1\\"_s : u"0\\"_s; };
    return UpperAscii(digit(internalUsing) + digit(forUser) + owner + u'\\' + name);
}

std::unique_ptr<TDesktopSettingItem> TDesktopSettingItem::GetSettingItem(const QString& name, bool forUser) {
    auto item = std::make_unique<TDesktopSettingItem>();
    item->RegName = name;
    item->Foruser = forUser;
    TADOQuery& query = *item->query_;
    query.SQL().SetText(u"SELECT REGKEY,REGNAME,REGBLOBVAL  FROM "_s + SettingsTable() + GetNoLockHint() +
                        u"  WHERE REGNAME =:P1  and REGKEY =:P2 "_s);
    query.Parameters.ParseSQL(query.SQL().Text());
    query.Parameters.ParamByName(u"P1").Value = UpperAscii(name);  // names are stored in capitals
    query.Parameters.ParamByName(u"P2").Value = item->RegKey();
    OpenADOQueryLogged(query);
    item->newRecord_ = query.IsEmpty();
    if (!item->newRecord_) {
        item->RegName = query.FieldByName(u"REGNAME")->AsString();
        item->RegData = BlobToText(query.FieldByName(u"REGBLOBVAL")->Value());
    }
    query.Close();
    return item;
}

bool TDesktopSettingItem::SaveSettingItem() {
    TADOQuery& query = *query_;
    const QString statement = newRecord_ ? u"INSERT INTO %1 (REGKEY, REGNAME, REGNUMBERVAL, REGBLOBVAL) "
                                           "VALUES (:P1, :P2, :P3, :P4)"_s
                                         : u"UPDATE %1 SET REGNUMBERVAL=:P3, REGBLOBVAL=:P4 "
                                           "WHERE REGKEY=:P1 AND REGNAME=:P2"_s;
    query.SQL().SetText(statement.arg(SettingsTable()));
    query.Parameters.ParseSQL(query.SQL().Text());
    query.Parameters.ParamByName(u"P1").Value = RegKey();
    query.Parameters.ParamByName(u"P2").Value = UpperAscii(RegName);
    query.Parameters.ParamByName(u"P3").Value = Variant::Null();
    query.Parameters.ParamByName(u"P4").Value = TextToBlob(RegData);
    try {
        ExecADOQueryLogged(query);
    } catch (const Exception& error) {
        if (!newRecord_ || !IsDBErrorKind(DuplicateKeyError, error.Message())) throw;
        newRecord_ = false;  // another desktop has stored it meanwhile
        return SaveSettingItem();
    }
    newRecord_ = false;
    return true;
}

std::unique_ptr<TDesktopSettingItem> GetDesktopSettingItem(int kind, const QString& key) {
    return TDesktopSettingItem::GetSettingItem(key.isEmpty() ? GetDesktopStorageKey(kind) : key, BelongsToUser(kind));
}

bool SaveDesktopSetting(const QString& key, const QString& data, int kind) {
    if (data.trimmed().isEmpty()) return false;
    const auto item = GetDesktopSettingItem(kind, key);
    item->RegData = data;
    return item->SaveSettingItem();
}
