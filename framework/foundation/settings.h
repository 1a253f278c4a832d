#pragma once

#include <functional>

#include "platform/runtime/text.h"

// Settings that change how the module behaves. Nothing is cached: each call reads the setting again.

// Return whether a special program parameter is set, and its value when it is.
bool ReadPrgParamFlag(const QString& group, const QString& key);
QString ReadPrgParamText(const QString& group, const QString& key);
// Returns the WHERE clause for those rows of PRGOZELPRM that apply to the session. An empty group or key restricts
// nothing.
QString BuildPrgOzelParamWhere(const QString& group, const QString& key);

bool IsWebDesktopStyle();
bool UseAppWindowStyle();
constexpr bool IsNewUI() { return true; }
// Whether an administrator is holding the Ctrl key.
bool IsAdminShiftDown();

// Whether the customer is the one who develops the suite and gets extra tools. His number is the setting
// "GelistirmeMusteriNo".
bool IsDevelopmentCustomer();

int GetNotificationPort();
QString GetNotificationHost();
// Returns the address of the single-sign-on service. The client of that service sets this function.
extern std::function<QString()> SsoRestAddress;

// The accounting integration: whether it is on, whether it posts at once, and whether it uses reverse entries.
bool IsMuhEnteg();
bool IsMuhCevrimIci();
bool IsMuhTersKayit();

bool IsProductId(int id);
inline bool IsProductId0() { return IsProductId(0); }
inline bool IsProductId1() { return IsProductId(1); }
inline bool IsProductId2() { return IsProductId(2); }
inline bool IsProductId3() { return IsProductId(3); }
inline bool IsProductId2or3() { return IsProductId2() || IsProductId3(); }

// Whether deleted records of the module can be restored. Program -1 stands for any program.
bool CanRestoreDeleted(int moduleNo, int programNo);
// Returns the code of the branch's first cash box, or "00" when there is none.
QString GetDefaultKasaCode();
// The user's number at the single-sign-on service, or -1.
int GetUserSsoId();
