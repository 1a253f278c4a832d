#pragma once

#include <optional>

#include "platform/runtime/date_time.h"

// What the current user may do. The host keeps the rights of each module and program in the thread's rights tree, or
// answers through the bridge; date ranges, delegations and locked documents stand in the database.

enum UserRight : quint8 { ViewRight = 1, InsertRight = 2, EditRight = 4, DeleteRight = 8, AllRights = 15 };

// As callers ask; anything from 3 on is viewing.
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

// Both ends belong to it.
struct UserDateRange {
    TDateTime from = 0;
    TDateTime to = 0;
    bool Contains(TDateTime date) const { return date >= from && date <= to; }
    bool IsSet() const;
};

quint8 GetProgramRightFlags(int module, int program);

// Whether the operation may run, for a record of that date and a document of that key. Module -1 is the session's
// current program. Without a date (2.0 or less) no date is tested.
bool CheckUserRight(int module, int program, quint8 operation, TDateTime date, bool showMessage, bool appendInfo,
                    const QString& key);
bool CheckUserRightEx(int module, int program, quint8 operation, TDateTime date, bool showMessage, QString& refusal,
                      bool appendInfo, const QString& key);

// Whether he may do so in another branch as well, whose rows the condition names. There he has the account and the
// rights with which he would log in, yet none that he lacks here. An administrator comes everywhere, and where nobody
// has an account, what he has here counts.
bool CheckUserRightInBranch(const QString& branch, int module, int program, quint8 operation, TDateTime date,
                            QString& refusal);

// The dates of the user's right; nothing when there is no such right.
std::optional<UserDateRange> GetUserDateLock(int module, int program);
// The dates that the user may write on in a program: those of the right, otherwise the user's own.
UserDateRange AllowedDates(int module, int program);

// Rights that another user has handed over. Only in force where the company allows it.
bool IsRightDelegationOn();
bool HasDelegatedRight(int module, int program, quint8 operation, TDateTime date);
std::optional<UserDateRange> GetDelegatedDateLock(int module, int program);

bool CheckVoucherProgramRight(quint8 operation, bool showMessage, TDateTime date);
bool CanPrintVoucher(int module, int program);
bool CanExportToExcel(int module, int program);
QString GetUserRightYedek3(int module, int program);  // accounting at once: "E" or "H"
QString GetUserRightYedek4(int module, int program);  // reverse entries: "E", "H" or "V", the company's setting
bool CanUseReverseEntry(int module, int program);
