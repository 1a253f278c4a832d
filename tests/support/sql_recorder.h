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

// While one exists, connections with its connection string write down exactly what they are sent. What is not
// answered here goes on to the wrapped database; without one it has no result.
class SqlRecorder {
public:
    explicit SqlRecorder(const QString& wrappedConnection = {});
    ~SqlRecorder();
    SqlRecorder(const SqlRecorder&) = delete;
    SqlRecorder& operator=(const SqlRecorder&) = delete;

    static QString ConnectionString() { return u"Provider=Recorder"_s; }

    // For every statement that contains the part, case apart; of several the last one that was given.
    void Answer(const QString& part, PreparedRows rows);
    void Refuse(const QString& part, const SqlError& error);
    void AnswerNoMore();  // all goes on to the wrapped database again

    std::vector<SentStatement> Sent() const;  // transactions as BEGIN TRANSACTION, COMMIT and ROLLBACK
    QStringList Texts() const;
    int Connections() const { return *connections_; }  // that are open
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
    // The last connection may close later: a thread stays logged in at the shared tables until it ends.
    const std::shared_ptr<std::atomic<int>> connections_ = std::make_shared<std::atomic<int>>(0);
    mutable std::mutex mutex_;
    std::vector<SentStatement> sent_;
    std::vector<Answered> answers_;
};
