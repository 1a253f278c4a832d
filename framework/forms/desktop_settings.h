#pragma once

#include <memory>

#include "platform/runtime/text.h"

class TADOConnection;
class TADOQuery;

// The kinds of settings that the suite's desktops store in the shared database, for one user or for all.
enum DesktopStorageKind {
    DesktopLayout = 0,
    DesktopWidget = 1,
    DesktopComPlugin = 2,
    DesktopMenu = 3,
    DesktopInfo = 4,
    DesktopUserInfo = 5,
    DesktopHash = 6,
    DesktopMain = 7,
};
enum DesktopStyle { SessionStyle = 0, PlainStyle = 1, WebStyle = 2 };
QString GetDesktopStorageKey(int kind, DesktopStyle style = SessionStyle);
// The keys under which a module stores its program menu and its version.
QString BuildDesktopMenuKey(int module);
QString BuildDesktopHashKey(int module);

// One named setting in the table ZELVARREGISTRY.
class TDesktopSettingItem {
public:
    TDesktopSettingItem();
    ~TDesktopSettingItem();

    static QString GetFullKeyString(const QString& name, bool forUser, bool internalUsing);
    // Returns the stored setting, or a new one.
    static std::unique_ptr<TDesktopSettingItem> GetSettingItem(const QString& name, bool forUser);
    bool SaveSettingItem();

    QString RegName;
    QString RegData;
    bool Foruser = false;
    bool InternalUsing = true;
    int RegNum = 0;
    bool NewRecord() const { return newRecord_; }
    QString RegKey() const { return GetFullKeyString(RegName, Foruser, InternalUsing); }

private:
    std::unique_ptr<TADOConnection> connection_;
    std::unique_ptr<TADOQuery> query_;
    bool newRecord_ = true;
};

// If `key` is empty, the usual key of this kind is used.
std::unique_ptr<TDesktopSettingItem> GetDesktopSettingItem(int kind, const QString& key = {});
// Returns false if there is nothing to save.
bool SaveDesktopSetting(const QString& key, const QString& data, int kind);
