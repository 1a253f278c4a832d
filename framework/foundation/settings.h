#pragma once

#include <functional>

#include "platform/runtime/text.h"

// What switches the module's behaviour from outside. Nothing is kept: each call asks again.

// Special program parameters: whether one is set, and its value when it is.
bool ReadPrgParamFlag(const QString& group, const QString& key);
QString ReadPrgParamText(const QString& group, const QString& key);
// The rows of PRGOZELPRM that hold for the session; an empty group or key does not narrow them.
QString BuildPrgOzelParamWhere(const QString& group, const QString& key);

bool IsWebDesktopStyle();
bool UseAppWindowStyle();
constexpr bool IsNewUI() { return true; }
// An administrator who holds Ctrl down.
bool IsAdminShiftDown();

// Tools for those who make the suite are offered to the customer number in the setting "GelistirmeMusteriNo".
bool IsDevelopmentCustomer();

int GetNotificationPort();
QString GetNotificationHost();
// The address of the single-sign-on service; its client enters itself here.
extern std::function<QString()> SsoRestAddress;

// Accounting: integrated, posted at once, with reverse entries.
bool IsMuhEnteg();
bool IsMuhCevrimIci();
bool IsMuhTersKayit();

bool IsProductId(int id);
inline bool IsProductId0() { return IsProductId(0); }
inline bool IsProductId1() { return IsProductId(1); }
inline bool IsProductId2() { return IsProductId(2); }
inline bool IsProductId3() { return IsProductId(3); }
inline bool IsProductId2or3() { return IsProductId2() || IsProductId3(); }

// Whether deleted records of the module can be brought back; program -1 stands for any.
bool CanRestoreDeleted(int moduleNo, int programNo);
// The first cash box of the branch, "00" when there is none.
QString GetDefaultKasaCode();
// The user's number at the single-sign-on service, or -1.
int GetUserSsoId();
