#pragma once

#include <QPointer>

#include "framework/data/xquery.h"
#include "framework/foundation/basis_auto_intf_object.h"
#include "framework/foundation/thread_session.h"

class TZelStrings;

// Who wants to hear what an automation query does. Objects of scripts have members of these names instead.
class IZelJastrelEvents {
public:
    virtual ~IZelJastrelEvents() = default;
    virtual void OnRetrieveData(TFetchOperation operation, bool findKeyState) = 0;
    virtual void OnDataChanged(const QString& values, const QString& newValues, TQueryType kind) = 0;
};

// A record, or the value of one field, in the hands of a program that drives a query itself. It travels as its handle.
class TRecordBuffer : public TObject {
public:
    std::vector<Variant> Values;
};

// A query of the framework for scripts, grids and other programs, which browse, write and set it up. It works in the
// session that it was made in, whichever thread calls.
class TZelComQuery : public TBasisAutoIntfObject {
public:
    TZelComQuery(TXQuery* Query, bool FreeQuery, std::shared_ptr<IStackGlobal> StackGlobal);
    // Over a new query that stands on its first row after opening.
    TZelComQuery(TComponent* AOwner, std::shared_ptr<IStackGlobal> StackGlobal);
    ~TZelComQuery() override;

    // The query, with its session current for as long as this lives: query.Use()->Next()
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
    TXQuery& Query() const;  // for what needs no session; an error once a borrowed query is gone
    bool HasQuery() const { return !FXQuery.isNull(); }

    const std::shared_ptr<TZelStrings>& SQL() const { return FSQL; }
    const std::shared_ptr<TZelStrings>& MasterFields() const { return FMasterFields; }
    std::shared_ptr<TZelComQuery> Clone() const;  // set up the same, without text and closed
    void OpenForTest() const { Query().OpenForTestConnection(); }

    const std::shared_ptr<AutomationObject>& CQEvents() const { return FXQEvents; }
    void SetCQEvents(const std::shared_ptr<AutomationObject>& sink);

    // From module 5000 on these tell the database's logs who writes, in place of the running program.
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

    // As they were given to the query, which may have got those of others since.
    TXQuery::TRetrieveData fetchHandler_;
    TXQuery::TDataChangedEvent changeHandler_;
    TXQuery::TCustomLogQueryInfo infoHandler_;
};

// As callers hold it: it lives as long as one of them does.
using IZelJastrel = std::shared_ptr<TZelComQuery>;

template <>
struct AutomationSelf<TXQuery> {
    static TXQuery& Of(AutomationObject& object) { return static_cast<TZelComQuery&>(object).Query(); }
};
