/*
 * Decides whether the user may do an operation on a record, and words the refusal if not. The
 * general checks collect an AccessInBranch, from the session for the current branch or from the
 * database for another one, and pass it to FindRefusal. That tests the right, then the date, then
 * whether the record is open; a delegation can replace a missing right or admit a date out of
 * range. Program rights come from the thread's tree or, while it is active, from the bridge. The
 * rights to print, export and post in accounting bypass this path and are read from their own
 * database columns.
 */
#include "framework/data/user_rights.h"

#include "framework/data/record_locks.h"
#include "framework/data/sql.h"
#include "framework/data/stored_rights.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/bridge.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/scramblers.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/thread_session.h"
#include "platform/runtime/clock.h"

namespace {

// Ties an operation to the right it needs, the number of its refusal text and the column that
// grants it in a delegation.
struct Operation {
    UserRight right;
    int refusalText;
    QStringView delegatedColumn;
};

const Operation& FindOperation(quint8 kind) {
    // The rows must keep the order of UserOperation, because the operation's number is the index:
    // 1 gives EditRight and text 19.
    static constexpr Operation operations[] = {
        {InsertRight, 18, u"KAYIT"},
        {EditRight, 19, u"DUZELTME"},
        {DeleteRight, 20, u"SILME"},
        {ViewRight, 22, u"SORGU"},
    };
    // Higher numbers are cut to 3, so 7 means viewing and the index stays inside the table.
    return operations[std::min<quint8>(kind, ViewOperation)];
}

QString CommonText(int textNo) { return GetTextById(-textNo); }

// Dates count days, and an empty one is 0; everything up to 2 is taken as no date.
bool IsDate(TDateTime date) { return date > 2; }

bool ReadWithNoLock(TXQuery& query, const QString& select) { return query.RecSQL(TXQuery::SQLWithNoLock(select)); }

bool StartsWithYes(const QString& value) { return value.startsWith(u'E'); }

// The dates of the user's account, for programs whose right has no dates of its own.
UserDateRange AccountDates() { return {Session().ZelUser_tKilit_Bas(), Session().ZelUser_TKilit_Bit()}; }

// Reads a column of the stored rights of the user and the group. The last row counts; without a row it returns nothing.
std::optional<QString> ReadRightColumn(const QString& column, int module, int program) {
    const TBasisClass& session = Session();
    const QString user = QString::number(session.Zelvar_User());
    const QString branch = session.WhereXValue();
    TXQuery query(nullptr);
    ReadWithNoLock(query, u" SELECT "_s + column + u" FROM TBLKULLANPROGP WHERE (KULLANICI_NO = "_s + user +
                              u" OR KULLANICI_NO = (SELECT GRUPKODU FROM TBLKULLANP WHERE KULLANICI_NO="_s + user +
                              u" AND "_s + branch + u" )) AND "_s + branch + u" AND MODUL_NO="_s +
                              QString::number(module) + u" AND PROGRAM_NO="_s + QString::number(program) +
                              u" ORDER BY  "_s + session.TblWhrFN() + u",KULLANICI_NO, MODUL_NO, PROGRAM_NO"_s);
    std::optional<QString> value;
    // User and group may both have a row, and each row overwrites the value before it. Within a
    // branch the higher number therefore wins: with rows for user 7 and group 40, that of 40
    // remains. A row with an empty column still gives a value, unlike no row at all.
    for (; !query.Eof(); query.Next()) value = query.FieldByName(column)->AsString();
    return value;
}

// An administrator has the right if `companySetting` is on. Otherwise the stored right counts, as for any user.
QString ReadAccountingRight(const QString& column, bool companySetting, int module, int program) {
    const bool administrator = Session().AdminMi();
    if (administrator && companySetting) return u"E"_s;
    // Without a stored row an administrator gets "H", but any other user an empty text.
    return ReadRightColumn(column, module, program).value_or(administrator ? u"H"_s : QString());
}

// The rights and dates that a user has for a program in a branch.
struct AccessInBranch {
    QString branch;  // the condition that selects the branch
    // Delegations count only while this is true.
    bool isCurrentBranch = true;
    bool isAdministrator = false;
    // A combination of UserRight bits.
    quint8 rights = 0;
    UserDateRange accountDates = {};
};

AccessInBranch CurrentAccess(int module, int program) {
    const TBasisClass& session = Session();
    return {.branch = session.WhereXValue(),
            .isAdministrator = session.AdminMi(),
            .rights = GetProgramRightFlags(module, program),
            .accountDates = AccountDates()};
}

quint8 Flags(bool view, bool insert, bool edit, bool remove) {
    return quint8((view ? ViewRight : 0) | (insert ? InsertRight : 0) | (edit ? EditRight : 0) |
                  (remove ? DeleteRight : 0));
}

// Only "E" sets a bit. E, H, E, H for view, insert, edit and remove give 1 + 4 = 5.
quint8 FlagsOf(const TUserRightRecord& right) {
    return Flags(right.view == u'E', right.insert == u'E', right.edit == u'E', right.remove == u'E');
}

AccessInBranch ReadAccessInBranch(const QString& branch, int module, int program) {
    const AccessInBranch current = CurrentAccess(module, program);
    if (current.isAdministrator) return current;
    const Raw branchCondition{branch};
    const int user = Session().Zelvar_User();
    TXQuery account(nullptr);
    // The account must exist under the same number and the same name. If it doesn't, a branch that
    // has accounts yields no rights at all, and one without accounts yields the current access.
    const bool hasNumber = account.RecSQL(
        Sql(u"SELECT KULLANICI_ISIM, GRUPKODU, ADMINMI, TRH_KILIT_BAS, TRH_KILIT_BIT FROM TBLKULLANP WHERE %1 AND "
            "KULLANICI_NO=%2",
            branchCondition, user));
    // Each branch numbers its own users, so the same number may belong to somebody else.
    if (!hasNumber ||
        PlainUserName(account.FieldByName(u"KULLANICI_ISIM")->AsString().trimmed()) != Session().Zelvar_User_Name())
        return HasRow(Sql(u"SELECT KULLANICI_NO FROM TBLKULLANP WHERE %1", branchCondition))
                   ? AccessInBranch{branch, false}
                   : current;

    // Begins with the rights of the current branch, from which the stored ones can only take away.
    AccessInBranch access{.branch = branch,
                          .isCurrentBranch = false,
                          .isAdministrator = account.FieldByName(u"ADMINMI")->AsString() == u"E",
                          .rights = current.rights,
                          .accountDates = {account.FieldByName(u"TRH_KILIT_BAS")->AsDateTime(),
                                           account.FieldByName(u"TRH_KILIT_BIT")->AsDateTime()}};
    // An administrator of the other branch keeps the current rights as they are; they are not
    // raised to AllRights.
    if (access.isAdministrator || IsBridgeActive()) return access;  // the bridge's rights are not in the database
    // Every right starts as "H", so without a row for the user or the group nothing stays allowed.
    TUserRightRecord stored;
    for (const TXQuery& row :
         Rows(Sql(u"SELECT %1 FROM TBLKULLANPROGP WHERE %2 AND MODUL_NO=%3 AND PROGRAM_NO=%4 AND KULLANICI_NO IN "
                  "(%5,%6)",
                  Raw(RightColumns.toString()), branchCondition, module, program, user,
                  int(account.FieldByName(u"GRUPKODU")->AsInteger()))))
        AddRightOfRow(stored, row);
    // Current rights 7 (view, insert, edit) and stored rights 9 (view, delete) leave 1, viewing
    // only.
    access.rights &= FlagsOf(stored);
    return access;
}

// Returns why the operation is refused, or nothing if it is allowed. An empty text is a refusal, too.
std::optional<QString> FindRefusal(const AccessInBranch& access, int module, int program, quint8 kind, TDateTime date,
                                   const QString& key) {
    const Operation& operation = FindOperation(kind);
    // Delegations are read with the condition of the session's own branch, so they can't speak for
    // another one.
    const bool isDelegationOn = access.isCurrentBranch && IsRightDelegationOn();
    if (access.rights & operation.right) {
        if (IsDate(date) && !access.isAdministrator) {
            UserDateRange allowed = ReadRightDates(module, program, access.branch);
            // A range that is incomplete or reversed counts as none. If the account has no dates
            // either, its range 0 to 0 contains no real date, and only a delegation can still
            // allow the operation.
            if (!allowed.IsSet()) allowed = access.accountDates;
            // Kept as a function so that the database is asked only when the date is outside the
            // allowed range.
            const auto delegated = [&] {
                if (!isDelegationOn) return false;
                if (HasDelegatedRight(module, program, kind, date)) return true;
                // This second way only widens the dates, whatever operation was delegated; the
                // user's own right has been found above.
                const std::optional<UserDateRange> range = GetDelegatedDateLock(module, program);
                return range && range->Contains(date);
            };
            if (!allowed.Contains(date) && !delegated())
                return CommonText(303) + u" ("_s + DateToText(date) + u")\r\n"_s + DateToText(allowed.from) + u'-' +
                       DateToText(allowed.to);
        }
    } else if (!isDelegationOn || !HasDelegatedRight(module, program, kind, date)) {
        // A delegated right that avoids this refusal also skips the date range above, as
        // HasDelegatedRight has already compared the date with the delegation's own period.
        return CommonText(operation.refusalText);
    }
    // Asked last, and for administrators and delegated rights, too.
    if (!IsRecordOpenToUser(module, program, key, kind)) return CommonText(6198);
    return {};
}

// Module -1 stands for the running program.
void FillInCurrentProgram(int& module, int& program) {
    // Both numbers are replaced together, so a program passed along with module -1 is ignored.
    if (module != -1) return;
    module = Session().Zelvar_Modul();
    program = Session().Zelvar_Program();
}

// Doesn't use the tree's current record, because another thread may be searching for another program.
const TUserRightRecord* FindRightRecord(int module, int program) {
    int index = 0;
    // A missing tree and a missing entry both give null, which the callers treat as having no
    // right.
    if (!ThreadRightsTree || ThreadRightsTree->FindIndex(MakeRightKey(module, program), index) < 0) return nullptr;
    return &ThreadRightsTree->Records(index);
}

}  // namespace

// The separator keeps pairs apart: without it, 1 and 23 would give the same key as 12 and 3.
QString MakeRightKey(int module, int program) { return QString::number(module) + QChar(27) + QString::number(program); }

bool UserDateRange::IsSet() const { return IsDate(from) && IsDate(to) && from <= to; }

// The sources are not mixed: an administrator gets everything, otherwise an active bridge decides
// alone, and the tree is used only without it. A program unknown to the source has no rights.
quint8 GetProgramRightFlags(int module, int program) {
    if (module == -1 || (ThreadSession && ThreadSession->AdminMi())) return AllRights;
    if (IsBridgeActive()) {
        const std::shared_ptr<IQvRight> right = ThreadBridgeGlobal->Get_Rights()->Find(module, program);
        return right ? Flags(right->Get_View(), right->Get_Insert(), right->Get_Edit(), right->Get_Delete()) : 0;
    }
    const TUserRightRecord* right = FindRightRecord(module, program);
    return right ? FlagsOf(*right) : 0;
}

bool CheckUserRight(int module, int program, quint8 operation, TDateTime date, bool showMessage, bool appendInfo,
                    const QString& key) {
    QString refusal;
    return CheckUserRightEx(module, program, operation, date, showMessage, refusal, appendInfo, key);
}

bool CheckUserRightEx(int module, int program, quint8 operation, TDateTime date, bool showMessage, QString& refusal,
                      bool appendInfo, const QString& key) {
    // Must come before the rights are read, because GetProgramRightFlags answers AllRights for
    // module -1.
    FillInCurrentProgram(module, program);
    const std::optional<QString> refused =
        FindRefusal(CurrentAccess(module, program), module, program, operation, date, key);
    // Overwritten on every call and empty when allowed. As a refusal may be empty, too, callers
    // must go by the returned value.
    refusal = refused.value_or(QString());
    if (!refused) return true;
    if (appendInfo)
        refusal += u"\r\n"_s + FormatText(CommonText(6191), {QString::number(module)}) + u"\r\n"_s +
                   FormatText(CommonText(6192), {QString::number(program)});
    if (showMessage) ShowMessageBox(refusal, NoticeMessage);
    return false;
}

bool CheckUserRightInBranch(const QString& branch, int module, int program, quint8 operation, TDateTime date,
                            QString& refusal) {
    // As above, -1 must be resolved first. This check shows no message and passes an empty key to
    // the record check.
    FillInCurrentProgram(module, program);
    const std::optional<QString> refused =
        FindRefusal(ReadAccessInBranch(branch, module, program), module, program, operation, date, {});
    refusal = refused.value_or(QString());
    return !refused;
}

// Nothing means that there is no right, while an unset range means a right without dates.
std::optional<UserDateRange> GetUserDateLock(int module, int program) {
    if (IsBridgeActive()) {  // the bridge has no dates
        if (ThreadBridgeGlobal->Get_Rights()->Find(module, program)) return UserDateRange();
        return {};
    }
    const TUserRightRecord* right = FindRightRecord(module, program);
    if (!right) return {};
    return UserDateRange{right->from, right->to};
}

UserDateRange AllowedDates(int module, int program) {
    const std::optional<UserDateRange> range = GetUserDateLock(module, program);
    // Both a missing right and an unset range lead to the account's dates, so the result doesn't
    // tell whether the user has the right.
    return range && range->IsSet() ? *range : AccountDates();
}

bool IsRightDelegationOn() { return Session().KulHakDevir() == u'E' && Session().ZelvarPrg() == npProf; }

bool HasDelegatedRight(int module, int program, quint8 operation, TDateTime date) {
    TXQuery query(nullptr);
    if (!query.RecSQL(u"SELECT BASLANGIC_TARIH,BITIS_TARIH,SORGU,KAYIT,DUZELTME,SILME FROM KULHAKDEVIRPROGP WHERE"_s +
                      Session().WhereXValue() + u" AND DEVIRYAPILANKUL_NO="_s +
                      QString::number(Session().Zelvar_User()) + u" AND MODUL_NO="_s + QString::number(module) +
                      u" AND PROGRAM_NO="_s + QString::number(program)))
        return false;
    const UserDateRange range{query.FieldByName(u"BASLANGIC_TARIH")->AsDateTime(),
                              query.FieldByName(u"BITIS_TARIH")->AsDateTime()};
    // Forms call this without a date. Then the delegation must be valid today.
    return range.Contains(IsDate(date) ? date : Today()) &&
           query.FieldByName(FindOperation(operation).delegatedColumn)->AsString() == u"E";
}

// Finds the dates of the user who delegates, not the period of the delegation: the joins lead from
// the delegation to that user's own right and account.
std::optional<UserDateRange> GetDelegatedDateLock(int module, int program) {
    TXQuery query(nullptr);
    if (!query.RecSQL(
            u" SELECT KULHAKDEVIR.DEVIRYAPACAKKUL_NO,TBLKULLANPROGP.YEDEK5,TBLKULLANPROGP.YEDEK6,kullanp.TRH_KILIT_BAS,"
            u"kullanp.TRH_KILIT_BIT  from TBLKULLANPROGP  inner join KULHAKDEVIR on "
            u"(KULHAKDEVIR.SUBE_KODU=TBLKULLANPROGP.SUBE_KODU  and "
            u"KULHAKDEVIR.DEVIRYAPACAKKUL_NO=TBLKULLANPROGP.KULLANICI_NO  and "
            u"KULHAKDEVIR.MODUL_NO=TBLKULLANPROGP.MODUL_NO  and KULHAKDEVIR.DURUMU=1)  inner join kullanp "
            u"on(KULHAKDEVIR.SUBE_KODU=kullanp.SUBE_KODU and KULHAKDEVIR.DEVIRYAPACAKKUL_NO=kullanp.KULLANICI_NO)  "
            u"WHERE KULHAKDEVIR.SUBE_KODU="_s +
            Session().GetValue() + u" AND DEVIRYAPILANKUL_NO="_s + QString::number(Session().Zelvar_User()) +
            u" AND KULHAKDEVIR.MODUL_NO="_s + QString::number(module) + u" AND PROGRAM_NO="_s +
            QString::number(program)))
        return {};
    const auto range = [&query](QStringView from, QStringView to) {
        return UserDateRange{query.FieldByName(from)->AsDateTime(), query.FieldByName(to)->AsDateTime()};
    };
    const UserDateRange program_ = range(u"YEDEK5", u"YEDEK6");
    // The program's dates go before the account's, as in AllowedDates. The account's range is
    // returned even if it is unset.
    return program_.IsSet() ? program_ : range(u"TRH_KILIT_BAS", u"TRH_KILIT_BIT");
}

bool CheckVoucherProgramRight(quint8 operation, bool showMessage, TDateTime date) {
    const auto check = [&](int module, int program) {
        return CheckUserRight(module, program, operation, date, showMessage, false, {});
    };
    // The right that counts depends on the running product. Any other product is refused without a
    // message, even if showMessage is set.
    switch (Session().ZelvarPrg()) {
        case npProf: return check(12, 266);
        case npMirvalen: return check(302, 9);
        case npDemirbas: return check(202, 15);
        default: return false;
    }
}

// A missing row compares unequal to "E" and so refuses. Administrators need the stored right here
// as well.
bool CanPrintVoucher(int module, int program) { return ReadRightColumn(u"FIS_BASIM"_s, module, program) == u"E"_s; }

bool CanExportToExcel(int module, int program) {
    // The stored right is consulted only in this one product and only for users who are not
    // administrators.
    if (Session().ZelvarPrg() != npProf || Session().AdminMi()) return true;
    return StartsWithYes(ReadRightColumn(u"EXCEL_AKTARIM"_s, module, program).value_or(QString()));
}

QString GetUserRightYedek3(int module, int program) {
    return ReadAccountingRight(u"YEDEK3"_s, Session().MuhCevrimIci(), module, program);
}

QString GetUserRightYedek4(int module, int program) {
    return ReadAccountingRight(u"YEDEK4"_s, Session().MuhTersKayit(), module, program);
}

bool CanUseReverseEntry(int module, int program) {
    const QString right = GetUserRightYedek4(module, program);
    // "V" leaves the decision to the company's setting: with the setting off it refuses, whereas a
    // stored "E" allows regardless.
    return right == u"E" || (right == u"V" && Session().MuhTersKayit());
}
