#pragma once

#include <optional>
#include <vector>

#include "framework/foundation/sql_text.h"
#include "framework/foundation/workflow.h"

constexpr int WorkflowTexts = 38;
constexpr int AdministrativeOrder = 255;  // the last order of a path, to which overdue work can go
constexpr int PathCreator = -1;           // stands in place of a user in the settings of a path

// The branch to which paths and steps belong. Only the general product line has several; the others store theirs under
// 0.
int WorkflowBranch();
Raw InBranch();  // SQL condition for WorkflowBranch()

QString WFDurumLetter(TWFDurum state);
QString WFDBOpTypeLetter(TWFDBOpType type);

// The users who approve a record, and in which order. Several users may share an order.
class WorkPath {
public:
    explicit WorkPath(const QString& code);

    std::optional<int> OrderOf(int user) const;
    std::vector<int> UsersAtOrder(std::optional<int> order) const;
    std::optional<int> FirstOrder() const;
    std::optional<int> LastOrder() const;
    std::optional<int> OrderAfter(int order) const;

    struct Member {
        int user;
        int order;
    };
    std::vector<Member> Members;  // sorted by order
};

// What follows when a user of a path approves ("O"), rejects ("R") or does something else: who gets the record next,
// and who gets a mail.
struct TOperationalBehavior {
    explicit TOperationalBehavior(QString status) : Status(std::move(status)) {}
    // Reads the stored settings. If there are none, the record goes on to the next order and nobody gets a mail.
    TOperationalBehavior(const QString& path, const QString& status, int user);

    QString MasPathCode = u"1"_s;
    int MasUsercode = 1;
    QString Status;
    TWFDelegationType DelegationType = wfDelegateToNext;
    int DelegatedUser = -1;  // an order of the path, for wfDelegateToDefine
    bool Email = false;
    TWFMailType EmailType = wfmailFirst;
    int EmailReceiver = -1;  // an order of the path, for wfmailDefine
    bool EmailDesign = false;
    QString EmailDesignID;

    static TWFDelegationType GetWFDelegationType(int ordinal);
    static TWFMailType GetWFMailType(int ordinal);

    void WriteObjectToDB() const;
    void DoDeleteObjectFromDB() const;
    void InsertForBranch(int branch) const;

private:
    Raw Condition() const;
};
