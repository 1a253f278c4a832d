#pragma once

#include <optional>
#include <vector>

#include "framework/foundation/sql_text.h"
#include "framework/foundation/workflow.h"

constexpr int WorkflowTexts = 38;
constexpr int AdministrativeOrder = 255;  // the last step of a path, to which overdue work can go
constexpr int PathCreator = -1;           // in place of a user, in the settings of a path

// Paths and steps belong to a branch. Only the general product line has several: the others keep theirs under 0.
int WorkflowBranch();
Raw InBranch();  // as a condition

QString WFDurumLetter(TWFDurum state);
QString WFDBOpTypeLetter(TWFDBOpType type);

// Who approves a record, and in which order. Several users may share an order.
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
    std::vector<Member> Members;  // by order
};

// What shall follow when a user of a path approves ("O"), rejects ("R") or does something else: who gets the work, and
// who a mail.
struct TOperationalBehavior {
    explicit TOperationalBehavior(QString status) : Status(std::move(status)) {}
    // As it is stored; without a row the work goes on and nobody is written to.
    TOperationalBehavior(const QString& path, const QString& status, int user);

    QString MasPathCode = u"1"_s;
    int MasUsercode = 1;
    QString Status;
    TWFDelegationType DelegationType = wfDelegateToNext;
    int DelegatedUser = -1;  // an order, for wfDelegateToDefine
    bool Email = false;
    TWFMailType EmailType = wfmailFirst;
    int EmailReceiver = -1;  // an order, for wfmailDefine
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
