#pragma once

#include <QPointer>

#include "framework/data/xquery.h"
#include "framework/foundation/basis_auto_intf_object.h"
#include "framework/foundation/thread_session.h"

class TZelStrings;

// C++ classes implement this to follow an automation query. Script objects have members with these names instead.
class IZelJastrelEvents {
public:
    virtual ~IZelJastrelEvents() = default;
    virtual void OnRetrieveData(TFetchOperation operation, bool findKeyState) = 0;
    virtual void OnDataChanged(const QString& values, const QString& newValues, TQueryType kind) = 0;
};

// Holds a record, or the value of one field, for a program that reads a query through automation. The program passes
// the buffer by its handle.
class TRecordBuffer : public TObject {
public:
    std::vector<Variant> Values;
};

// The framework's query as an automation object for scripts, grids and other programs. It always works in the session
// in which it was created, whichever thread calls it.
class TZelComQuery : public TBasisAutoIntfObject {
public:
    TZelComQuery(TXQuery* Query, bool FreeQuery, std::shared_ptr<IStackGlobal> StackGlobal);
    // Creates a new query, which is on its first row after opening.
    TZelComQuery(TComponent* AOwner, std::shared_ptr<IStackGlobal> StackGlobal);
    ~TZelComQuery() override;

    // Gives access to the query and makes its session current while this object exists: query.Use()->Next()
    class InSession {
    public:
        TXQuery* operator->() const { return &query_; }
        TXQuery& operator*() const { return query_; }

    private:
        friend class TZelComQuery;
        InSession(TXQuery& query, std::shared_ptr<IStackGlobal> session)
            : query_(query), session_(std::move(session)), block_(*session_) {}

        TXQuery& query_;
        std::shared_ptr<IStackGlobal> session_;
        StackGlobalBlock block_;
    };
    InSession Use() const { return {Query(), FStackGlobal}; }
    TXQuery& Query() const;  // for calls that need no session; raises an error if the query was deleted
    bool HasQuery() const { return !FXQuery.isNull(); }

    const std::shared_ptr<TZelStrings>& SQL() const { return FSQL; }
    const std::shared_ptr<TZelStrings>& MasterFields() const { return FMasterFields; }
    std::shared_ptr<TZelComQuery> Clone() const;  // returns a closed query with the same settings, without an SQL text
    void OpenForTest() const { Query().OpenForTestConnection(); }

    const std::shared_ptr<AutomationObject>& CQEvents() const { return FXQEvents; }
    void SetCQEvents(const std::shared_ptr<AutomationObject>& sink);

    // If CustomMdlNo is 5000 or more, the database's logs name this module, program and caption instead of the running
    // program.
    int CustomMdlNo() const { return FCustomMdlNo; }
    void SetCustomMdlNo(int value);
    int CustomPrgNo() const { return FCustomPrgNo; }
    void SetCustomPrgNo(int value) { FCustomPrgNo = value; }
    const QString& CustomCaption() const { return FCustomCaption; }
    void SetCustomCaption(const QString& value) { FCustomCaption = value; }

    Variant Invoke(int member, Access access, std::span<Variant> arguments) override;

protected:
    const AutomationMembers& Members() const override;

private:
    void RemoveSinkHandlers();
    void ForwardFetch(TFetchOperation operation, bool findKeyState) const;
    void ForwardChange(const QString& values, const QString& newValues, int kind) const;
    QString QueryInfo() const;

    QPointer<TXQuery> FXQuery;
    bool FMustFree;
    std::shared_ptr<IStackGlobal> FStackGlobal;
    std::shared_ptr<TZelStrings> FSQL;
    std::shared_ptr<TZelStrings> FMasterFields;
    std::shared_ptr<AutomationObject> FXQEvents;
    int FCustomMdlNo = -1;
    int FCustomPrgNo = -1;
    QString FCustomCaption;

    // The handlers that this object has set. It later removes only these, because others may have replaced them.
    TXQuery::TRetrieveData fetchHandler_;
    TXQuery::TDataChangedEvent changeHandler_;
    TXQuery::TCustomLogQueryInfo infoHandler_;
};

// The pointer by which callers hold a query. The query object exists as long as one of them.
using IZelJastrel = std::shared_ptr<TZelComQuery>;

template <>
struct AutomationSelf<TXQuery> {
    static TXQuery& Of(AutomationObject& object) { return static_cast<TZelComQuery&>(object).Query(); }
};
