#pragma once

#include "framework/data/zel_com_query.h"

// Passes the events of the query that a grid follows to the grid.
class TZelCQEvent : public TBasisAutoIntfObject, public IZelJastrelEvents {
public:
    TZelCQEvent();

    void OnRetrieveData(TFetchOperation operation, bool findKeyState) override {
        RecordsRetrieved(operation, findKeyState);
    }
    void OnDataChanged(const QString& values, const QString& newValues, TQueryType kind) override {
        RecordChanged(values, newValues, kind);
    }

    TXQuery::TRetrieveData RecordsRetrieved;
    TXQuery::TDataChangedEvent RecordChanged;

protected:
    const AutomationMembers& Members() const override;
};

// Which kind of query the grid was given last.
enum TUsageCase { ucLocalXQ, ucLocalCQ, ucSourceXQ, ucSourceCQ };

// Decides which query a grid shows and which one it follows. A grid that was given a query to show follows none. An
// automation query takes precedence over the form's as the source; the grid then shows a clone of it.
class GridQueries {
public:
    explicit GridQueries(TComponent& grid);
    ~GridQueries();

    TXQuery& OwnQuery() const { return *own_; }
    TZelCQEvent& EventSink() const { return *sink_; }
    TUsageCase UsageCase() const { return usage_; }

    TXQuery* SourceQuery() const { return sourceXQ_; }
    void SetSourceQuery(TXQuery* query);
    const IZelJastrel& SourceCQuery() const { return sourceCQ_; }
    void SetSourceCQuery(IZelJastrel query);
    const IZelJastrel& LocalCQuery() const { return localCQ_; }
    void SetLocalCQuery(IZelJastrel query);

    IZelJastrel Shown() const { return shown_; }
    IZelJastrel Source() const;  // null when the grid follows no query, or when that query is gone
    void Choose();
    // Wraps the queries again when the session has changed, because a wrapper keeps the session that it was made in. A
    // grid may have been created before its user's session.
    void UseCurrentSession();

private:
    void DetachFromSource();

    std::unique_ptr<TXQuery> own_;
    std::shared_ptr<TZelCQEvent> sink_;
    QPointer<TXQuery> sourceXQ_;
    IZelJastrel sourceCQ_;
    IZelJastrel localCQ_;
    IZelJastrel shown_;
    IZelJastrel source_;
    TUsageCase usage_ = ucLocalXQ;
    const TBasisClass* session_ = nullptr;
};
