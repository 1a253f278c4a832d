/*
 * Runs a select on a worker thread and passes its rows on in packets. Execute opens the cloned
 * login, ReadRows fills packets and queues them, and the receiver removes them with Take. The
 * queue, the failure and the connection pointer are shared by both threads and are used only under
 * the mutex.
 */
#include "framework/data/row_fetcher.h"

#include "framework/data/xquery.h"
#include "framework/foundation/thread_session.h"
#include "platform/components/messages.h"
#include "platform/runtime/string_list.h"

namespace {

constexpr int PacketRowCount = 2000;  // the receiver handles them in a few milliseconds

// Returns a new query with the login of `query`, but without its tables.
std::unique_ptr<TXQuery> CloneLogin(const TXQuery& query) {
    std::unique_ptr<TXQuery> login = query.Clone();
    if (query.DataBase()) login->DefaultDataBase = false;
    login->TableName.clear();
    login->SuppTableName.clear();
    login->MasterFields()->Clear();
    return login;
}

}  // namespace

bool RowReader::Read(std::vector<Variant>& record) {
    if (MaxRecords > 0 && read_ >= MaxRecords) return false;
    const int index = read_++;
    if (index >= RecordCount()) return FetchRecord(record);
    // RecNo counts from 1 but index from 0: for index 3 with the cursor on record 3, it moves by 3
    // - 2 = 1. Rows beyond RecordCount() are fetched above instead.
    MoveBy(index - (RecNo() - 1));
    record.resize(size_t(FieldCount()));
    for (size_t i = 0; i < record.size(); ++i) record[i] = Field(int(i))->Value();
    return true;
}

RowFetcher::RowFetcher(const TXQuery& login, Request request, std::function<void()> onArrival)
    : session_(GetThreadStackGlobal()),
      login_(CloneLogin(login)),
      request_(std::move(request)),
      onArrival_(std::move(onArrival)) {}

RowFetcher::~RowFetcher() = default;

std::optional<RowFetcher::Packet> RowFetcher::Take() {
    const std::lock_guard lock(mutex_);
    if (packets_.empty()) {
        // Packets queued before the failure are handed out first. The failure is kept, so each
        // later call raises it again.
        if (failure_) std::rethrow_exception(failure_);
        return std::nullopt;
    }
    Packet packet = std::move(packets_.front());
    packets_.pop_front();
    return packet;
}

// Cancels repeatedly until the thread ends, because the statement may not have started at the first attempt.
void RowFetcher::Stop() {
    Terminate();
    WaitUntil([this] {
        const std::lock_guard lock(mutex_);
        // Called under the lock, so that the worker can't clear the pointer and destroy the
        // connection during the call.
        if (connection_) connection_->Cancel();
        return Finished() || Suspended();
    });
}

void RowFetcher::Execute() {
    const StackGlobalBlock block(*session_);
    const std::unique_ptr<TXQuery> login = std::move(login_);  // destroyed here, so this thread closes its connection
    try {
        login->OpenForTestConnection();
        SetConnection(login->DataBase());
        ReadRows(*login->DataBase());
    } catch (...) {
        const std::lock_guard lock(mutex_);
        failure_ = std::current_exception();
        onArrival_();
    }
    // Must come before `login` is destroyed at the end of this method; otherwise Stop could cancel
    // a connection that no longer exists.
    SetConnection(nullptr);
}

void RowFetcher::SetConnection(TADOConnection* connection) {
    const std::lock_guard lock(mutex_);
    connection_ = connection;
}

void RowFetcher::ReadRows(TADOConnection& connection) {
    RowReader reader;
    reader.Set_xqADOConnection(&connection);
    reader.MaxRecords = request_.maxRowCount;
    reader.SQL().SetText(request_.statement);
    reader.ZelvarOpen();
    std::vector<Variant> record;
    bool hasMore = true;
    // With a first size of 100, 4500 rows arrive as 100, 2000, 2000 and 400. If the rows end
    // exactly with a full packet, an empty one follows as the last.
    for (int size = request_.firstPacketSize; hasMore && !Terminated(); size = PacketRowCount) {
        Packet packet{.fields = reader.FieldDefs};
        packet.rows.Reset(reader.FieldCount());
        while (packet.rows.Count() < size && (hasMore = reader.Read(record))) packet.rows.Append(record);
        packet.isLast = !hasMore;
        fetched_ += packet.rows.Count();
        // The lock is still held during onArrival_, so the callback may only give a signal:
        // calling Take inside it would lock the mutex twice.
        const std::lock_guard lock(mutex_);
        packets_.push_back(std::move(packet));
        onArrival_();
    }
}
