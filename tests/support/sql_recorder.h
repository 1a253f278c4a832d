#pragma once

#include <QStringList>
#include <atomic>
#include <mutex>

#include "platform/data/driver.h"

struct SentStatement {
    QString text;
    std::vector<Variant> parameters;
};

struct PreparedRows {
    std::vector<SqlColumn> columns;
    std::vector<std::vector<Variant>> rows;
};

// While this object exists, it records all statements of connections that use its connection string. A statement
// without a prepared answer is passed on to the wrapped database. If there is none, it has no result.
class SqlRecorder {
public:
    explicit SqlRecorder(const QString& wrappedConnection = {});
    ~SqlRecorder();
    SqlRecorder(const SqlRecorder&) = delete;
    SqlRecorder& operator=(const SqlRecorder&) = delete;

    static QString ConnectionString() { return u"Provider=Recorder"_s; }

    // The answer or error for all statements that contain `part`, ignoring case. If several fit, the last one that was
    // given is used.
    void Answer(const QString& part, PreparedRows rows);
    void Refuse(const QString& part, const SqlError& error);
    void AnswerNoMore();  // passes all statements on to the wrapped database again

    std::vector<SentStatement> Sent() const;  // includes BEGIN TRANSACTION, COMMIT and ROLLBACK
    QStringList Texts() const;
    int Connections() const { return *connections_; }  // the number of open ones
    void Clear();

private:
    friend class RecordingDriver;

    struct Answered {
        QString part;
        PreparedRows rows;
        std::optional<SqlError> error;
    };
    std::optional<Answered> Record(const QString& text, std::span<const Variant> parameters);

    ConnectionSettings wrapped_;
    // Shared with the connections, since the last one may close after this object is gone: a thread stays logged in to
    // the shared tables until it ends.
    const std::shared_ptr<std::atomic<int>> connections_ = std::make_shared<std::atomic<int>>(0);
    mutable std::mutex mutex_;
    std::vector<SentStatement> sent_;
    std::vector<Answered> answers_;
};
