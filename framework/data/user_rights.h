#pragma once

#include <optional>

#include "platform/runtime/date_time.h"

// What the current user may do. The host provides the rights to modules and programs in the thread's rights tree or
// through the bridge. Date ranges, delegations and locked documents are in the database.

enum UserRight : quint8 { ViewRight = 1, InsertRight = 2, EditRight = 4, DeleteRight = 8, AllRights = 15 };

// The operations that callers pass. Any number from 3 on means viewing.
enum UserOperation : quint8 { InsertOperation = 0, EditOperation = 1, DeleteOperation = 2, ViewOperation = 3 };

// One entry of the rights tree, as the host fills it.
struct TUserRightRecord {
    qint32 reserved1 = 0;
    char16_t view = u'H';  // "E" when allowed
    char16_t insert = u'H';
    char16_t edit = u'H';
    char16_t remove = u'H';
    qint32 reserved2 = 0;
    TDateTime from = 0;  // the dates that the user may work on in this program
    TDateTime to = 0;
};
static_assert(sizeof(TUserRightRecord) == 32);
// The entry of a whole module has program -1.
QString MakeRightKey(int module, int program);

// A range of dates that includes its first and its last day.
struct UserDateRange {
    TDateTime from = 0;
    TDateTime to = 0;
    bool Contains(TDateTime date) const { return date >= from && date <= to; }
    bool IsSet() const;
};

quint8 GetProgramRightFlags(int module, int program);

// Whether the user may do `operation` on a record of that date and a document with that key. Module -1 stands for the
// session's current program. A `date` of 2.0 or less means that there is none to check.
bool CheckUserRight(int module, int program, quint8 operation, TDateTime date, bool showMessage, bool appendInfo,
                    const QString& key);
bool CheckUserRightEx(int module, int program, quint8 operation, TDateTime date, bool showMessage, QString& refusal,
                      bool appendInfo, const QString& key);

// Whether the user may do `operation` in another branch, too; `branch` is the condition that selects its rows. The
// user's account and rights in that branch count, but no right that is missing in the current one. An administrator of
// the current branch may do everything. If the other branch has no accounts, the rights of the current one count.
bool CheckUserRightInBranch(const QString& branch, int module, int program, quint8 operation, TDateTime date,
                            QString& refusal);

// The dates of the user's right; nothing when there is no such right.
std::optional<UserDateRange> GetUserDateLock(int module, int program);
// Returns the dates for which the user may write in a program: those of the right or, if it has none, those of the
// user's account.
UserDateRange AllowedDates(int module, int program);

// Rights that another user has delegated to this one. They count only if the company allows delegation.
bool IsRightDelegationOn();
bool HasDelegatedRight(int module, int program, quint8 operation, TDateTime date);
std::optional<UserDateRange> GetDelegatedDateLock(int module, int program);

bool CheckVoucherProgramRight(quint8 operation, bool showMessage, TDateTime date);
bool CanPrintVoucher(int module, int program);
bool CanExportToExcel(int module, int program);
QString GetUserRightYedek3(int module, int program);  // online accounting: "E" or "H"
QString GetUserRightYedek4(int module, int program);  // reverse entries: "E", "H", or "V" for the company's setting
bool CanUseReverseEntry(int module, int program);
