#pragma once

#include "framework/data/zel_com_query.h"

// Through which a grid hears what the query that it follows does.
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

// What a grid was given last.
enum TUsageCase { ucLocalXQ, ucLocalCQ, ucSourceXQ, ucSourceCQ };

// Which query a grid shows, and which one it follows. A query that was given to be shown follows nothing; an automation
// query as the source comes before the form's, and the grid then shows a clone of it.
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
    IZelJastrel Source() const;  // null for none, and once its query is gone
    void Choose();
    // Automation queries stay in the session that they were made in; a grid may be older than its user's.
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
