#pragma once

#include <deque>
#include <mutex>
#include <optional>

#include "framework/data/query_provider.h"
#include "platform/components/thread.h"

class IStackGlobal;
class TXQuery;

// Hands the rows of a select on as they come, and keeps no more than the first packet itself.
class RowReader : public TZelvarADOQuery {
public:
    RowReader() : TZelvarADOQuery(nullptr, Fetch::Packets) {}

    bool Read(std::vector<Variant>& record);  // false behind the last

private:
    int read_ = 0;
};

// Reads the rows of a select in a thread and on a connection of its own, so that neither a slow statement nor many
// rows keep the user waiting. It never waits for its rows to be taken: a server would hold its locks meanwhile.
// Stop it before deleting it, or that waits for the first row.
class RowFetcher : public TThread {
public:
    struct Packet {
        TFieldDefs fields;
        RecordStore rows;
        bool isLast = false;
    };
    struct Request {
        QString statement;        // as it goes to the database
        int maxRowCount = 0;      // 0 for all rows
        int firstPacketSize = 0;  // of the first packet
    };

    // Works in the calling thread's session, with the login of that query. `onArrival` is called in the worker, once
    // for each packet and for a failure.
    RowFetcher(const TXQuery& login, Request request, std::function<void()> onArrival);
    ~RowFetcher() override;

    std::optional<Packet> Take();  // raises what went wrong, behind the packets that came before it
    int FetchedCount() const { return fetched_; }
    void Stop();  // and waits

protected:
    void Execute() override;

private:
    void ReadRows(TADOConnection& connection);
    void SetConnection(TADOConnection* connection);

    const std::shared_ptr<IStackGlobal> session_;
    std::unique_ptr<TXQuery> login_;
    const Request request_;
    const std::function<void()> onArrival_;
    std::atomic<int> fetched_ = 0;

    std::mutex mutex_;
    std::deque<Packet> packets_;
    std::exception_ptr failure_;
    TADOConnection* connection_ = nullptr;  // while the statement runs
};
