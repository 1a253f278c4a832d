/*
 * Registers a driver that reports its statements to a SqlRecorder and takes prepared results from
 * it. Record stores each statement and looks for an answer. Execute turns that answer into rows in
 * memory or an error, and otherwise asks the wrapped driver, if there is one. One mutex guards the
 * statements and the answers, so connections may work in several threads. Drivers refer to the
 * recorder, so no statement may be sent once it is gone.
 */
#include "tests/support/sql_recorder.h"

#include <algorithm>
#include <ranges>

namespace {

// Starts before the first row, so Next must succeed before Value is called. With two rows, Next
// returns true, true and then false.
class RowsInMemory : public SqlRows {
public:
    explicit RowsInMemory(PreparedRows prepared) : prepared_(std::move(prepared)) {}
    const std::vector<SqlColumn>& Columns() const override { return prepared_.columns; }
    bool Next() override { return ++current_ < int(prepared_.rows.size()); }
    Variant Value(int column) override { return prepared_.rows[size_t(current_)][size_t(column)]; }

private:
    PreparedRows prepared_;
    int current_ = -1;
};

}  // namespace

class RecordingDriver : public SqlDriver {
public:
    explicit RecordingDriver(SqlRecorder& recorder) : recorder_(recorder), connections_(recorder.connections_) {
        // Opened before the connection is counted: if this throws, the destructor doesn't run and
        // the count stays right.
        if (!recorder.wrapped_.values.empty()) wrapped_ = SqlDrivers::Open(recorder.wrapped_);
        ++*connections_;
    }
    // Uses the shared counter and not the recorder, which may already be gone by now.
    ~RecordingDriver() override { --*connections_; }

    std::unique_ptr<SqlRows> Execute(const QString& text, std::span<const Variant> parameters) override {
        // Recording comes first, so a refused statement is also found in Sent.
        if (auto answer = recorder_.Record(text, parameters)) {
            if (answer->error) throw ESqlError({*answer->error});
            return std::make_unique<RowsInMemory>(std::move(answer->rows));
        }
        return wrapped_ ? wrapped_->Execute(text, parameters) : nullptr;
    }
    qint64 RowsAffected() const override { return wrapped_ ? wrapped_->RowsAffected() : 0; }

    void Begin() override {
        recorder_.Record(u"BEGIN TRANSACTION"_s, {});
        if (wrapped_) wrapped_->Begin();
        inTransaction_ = true;
    }
    void Commit() override {
        // A refused COMMIT throws before the flag changes and before the wrapped driver commits,
        // so the transaction is still open and can be rolled back.
        if (const auto answer = recorder_.Record(u"COMMIT"_s, {}); answer && answer->error)
            throw ESqlError({*answer->error});
        inTransaction_ = false;
        if (wrapped_) wrapped_->Commit();
    }
    void RollBack() override {
        recorder_.Record(u"ROLLBACK"_s, {});
        inTransaction_ = false;
        if (wrapped_) wrapped_->RollBack();
    }
    bool InTransaction() const override { return wrapped_ ? wrapped_->InTransaction() : inTransaction_; }

    void SetCommandTimeout(int seconds) override {
        if (wrapped_) wrapped_->SetCommandTimeout(seconds);
    }
    void Cancel() override {
        if (wrapped_) wrapped_->Cancel();
    }

private:
    SqlRecorder& recorder_;
    const std::shared_ptr<std::atomic<int>> connections_;
    std::unique_ptr<SqlDriver> wrapped_;
    bool inTransaction_ = false;
};

SqlRecorder::SqlRecorder(const QString& wrappedConnection) : wrapped_(ConnectionSettings::Parse(wrappedConnection)) {
    SqlDrivers::Register(u"Recorder"_s,
                         [this](const ConnectionSettings&) { return std::make_unique<RecordingDriver>(*this); });
}

// The registered function holds a pointer to this object and must not outlast it.
SqlRecorder::~SqlRecorder() { SqlDrivers::Register(u"Recorder"_s, nullptr); }

void SqlRecorder::Answer(const QString& part, PreparedRows rows) {
    const std::lock_guard lock(mutex_);
    answers_.push_back({part, std::move(rows), std::nullopt});
}

void SqlRecorder::Refuse(const QString& part, const SqlError& error) {
    const std::lock_guard lock(mutex_);
    answers_.push_back({part, {}, error});
}

void SqlRecorder::AnswerNoMore() {
    const std::lock_guard lock(mutex_);
    answers_.clear();
}

// The search runs backwards, so the newest fitting answer wins: after answers for "from a" and
// then "select", the text "SELECT * FROM A" gets the second. An empty part fits every statement.
// The result is a copy, which the caller can use after the lock is released.
std::optional<SqlRecorder::Answered> SqlRecorder::Record(const QString& text, std::span<const Variant> parameters) {
    const std::lock_guard lock(mutex_);
    sent_.push_back({text, {parameters.begin(), parameters.end()}});
    for (const Answered& answer : answers_ | std::views::reverse)
        if (text.contains(answer.part, Qt::CaseInsensitive)) return answer;
    return std::nullopt;
}

std::vector<SentStatement> SqlRecorder::Sent() const {
    const std::lock_guard lock(mutex_);
    return sent_;
}

QStringList SqlRecorder::Texts() const {
    QStringList texts;
    // Sent returns a copy made under the lock. Locking here as well would block, since the mutex
    // isn't recursive.
    for (const SentStatement& statement : Sent()) texts.append(statement.text);
    return texts;
}

// Forgets the statements but keeps the prepared answers.
void SqlRecorder::Clear() {
    const std::lock_guard lock(mutex_);
    sent_.clear();
}
