#include "framework/messaging/workflow/work_path.h"

#include "framework/data/conn_transactions.h"
#include "framework/data/sql.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/thread_session.h"

int WorkflowBranch() { return Session().ZelvarPrg() == npProf ? Session().GetValue().toInt() : 0; }

Raw InBranch() { return {Sql(u"SUBE_KODU=%1", WorkflowBranch())}; }

QString WFDurumLetter(TWFDurum state) { return QStringView(u"BORGSNIM")[state]; }
QString WFDBOpTypeLetter(TWFDBOpType type) { return QStringView(u"IUN")[type]; }

// --- The path ---

WorkPath::WorkPath(const QString& code) {
    for (const TXQuery& row :
         Rows(Sql(u"SELECT KULLANICINO,SIRA FROM TBLWORKPATHTRA WHERE %1 AND PATHKODU=%2 ORDER BY SIRA,KULLANICINO",
                  InBranch(), code)))
        Members.push_back({int(row.Field(0)->AsInteger()), int(row.Field(1)->AsInteger())});
}

std::optional<int> WorkPath::OrderOf(int user) const {
    const auto member = std::ranges::find(Members, user, &Member::user);
    return member == Members.end() ? std::nullopt : std::optional(member->order);
}

std::vector<int> WorkPath::UsersAtOrder(std::optional<int> order) const {
    std::vector<int> users;
    for (const Member& member : Members)
        if (member.order == order) users.push_back(member.user);
    return users;
}

std::optional<int> WorkPath::FirstOrder() const {
    return Members.empty() ? std::nullopt : std::optional(Members.front().order);
}

std::optional<int> WorkPath::LastOrder() const {
    return Members.empty() ? std::nullopt : std::optional(Members.back().order);
}

std::optional<int> WorkPath::OrderAfter(int order) const {
    const auto next = std::ranges::upper_bound(Members, order, {}, &Member::order);
    return next == Members.end() ? std::nullopt : std::optional(next->order);
}

// --- Settings of a path. The table stores DelegationType and EmailType less one. ---

TOperationalBehavior::TOperationalBehavior(const QString& path, const QString& status, int user)
    : MasPathCode(path), MasUsercode(user), Status(status) {
    TXQuery row(nullptr);
    if (!row.RecSQL(Sql(u"SELECT * FROM TBLWORKPATHOPERATOR WHERE %1", Condition()))) return;
    const auto number = [&](QStringView column) { return int(row.FieldByName(column)->AsInteger()); };
    const auto text = [&](QStringView column) { return row.FieldByName(column)->AsString(); };
    DelegationType = GetWFDelegationType(number(u"DELEGATIONTYPE") + 1);
    DelegatedUser = number(u"DELEGATEDUSER");
    Email = text(u"EMAIL") == u"E";
    EmailType = GetWFMailType(number(u"EMAILTYPE") + 1);
    EmailReceiver = number(u"EMAILRECEIVER");
    EmailDesign = text(u"EMAILDESIGN") == u"E";
    EmailDesignID = text(u"EMAILDESIGNID");
}

TWFDelegationType TOperationalBehavior::GetWFDelegationType(int ordinal) {
    return ordinal >= 0 && ordinal <= wfDelegateToDefine ? TWFDelegationType(ordinal) : wfDelegateToNext;
}

TWFMailType TOperationalBehavior::GetWFMailType(int ordinal) {
    return ordinal >= 0 && ordinal <= wfmailRecordOwner ? TWFMailType(ordinal) : wfmailNext;
}

Raw TOperationalBehavior::Condition() const {
    return {
        Sql(u"%1 AND MASPATHCODE=%2 AND MASUSERCODE=%3 AND STATUS=%4", InBranch(), MasPathCode, MasUsercode, Status)};
}

void TOperationalBehavior::WriteObjectToDB() const {
    TXQuery connection(nullptr);
    connection.OpenForTestConnection();
    ConnTransaction transaction(connection.DataBase());
    DoDeleteObjectFromDB();
    InsertForBranch(WorkflowBranch());
    transaction.Commit();
}

void TOperationalBehavior::DoDeleteObjectFromDB() const {
    ExecuteSql(Sql(u"DELETE FROM TBLWORKPATHOPERATOR WHERE %1", Condition()));
}

void TOperationalBehavior::InsertForBranch(int branch) const {
    ExecuteSql(
        Sql(u"INSERT INTO TBLWORKPATHOPERATOR (SUBE_KODU,MASPATHCODE,MASUSERCODE,STATUS,DELEGATIONTYPE,"
            "DELEGATEDUSER,EMAIL,EMAILTYPE,EMAILRECEIVER,EMAILDESIGN,EMAILDESIGNID) "
            "VALUES (%1,%2,%3,%4,%5,%6,%7,%8,%9,%10,%11)",
            branch, MasPathCode, MasUsercode, Status, int(DelegationType) - 1, DelegatedUser, Email ? 'E' : 'H',
            int(EmailType) - 1, EmailReceiver, EmailDesign ? 'E' : 'H', EmailDesignID));
}
