#pragma once

#include <deque>
#include <mutex>
#include <optional>

#include "framework/data/query_provider.h"
#include "platform/components/thread.h"

class IStackGlobal;
class TXQuery;

// Returns the rows of a select one by one as they arrive, and keeps only the first packet in memory.
class RowReader : public TZelvarADOQuery {
public:
    RowReader() : TZelvarADOQuery(nullptr, Fetch::Packets) {}

    bool Read(std::vector<Variant>& record);  // false after the last row

private:
    int read_ = 0;
};

// Reads the rows of a select in a thread and on a connection of its own, so that the user needn't wait for a slow
// statement or for many rows. It reads on without waiting for calls of Take, because the server holds its locks until
// all rows are read. Call Stop before deleting it; otherwise the destructor waits for the first row.
class RowFetcher : public TThread {
public:
    struct Packet {
        TFieldDefs fields;
        RecordStore rows;
        bool isLast = false;
    };
    struct Request {
        QString statement;    // as it goes to the database
        int maxRowCount = 0;  // 0 for all rows
        int firstPacketSize = 0;
    };

    // Uses the calling thread's session and the login of the query `login`. The worker thread calls `onArrival` once
    // for each packet and once for a failure.
    RowFetcher(const TXQuery& login, Request request, std::function<void()> onArrival);
    ~RowFetcher() override;

    std::optional<Packet> Take();  // returns the next packet; after the last one, raises the error that ended reading
    int FetchedCount() const { return fetched_; }
    void Stop();  // ends the thread and waits for its end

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
    TADOConnection* connection_ = nullptr;  // set while the statement runs
};
