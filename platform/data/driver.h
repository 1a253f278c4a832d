#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <span>

#include "platform/data/field_type.h"
#include "platform/runtime/exceptions.h"
#include "platform/runtime/variant.h"

// What a database says when it refuses. The native numbers are SQL Server's whatever the engine:
// 2627 double key, 547 reference, 208 unknown table, 207 unknown column, 102 syntax, 1222 lock time-out.
struct SqlError {
    QString source;
    QString description;
    QString sqlState;
    int nativeError = 0;
};

class ESqlError : public EDatabaseError {
public:
    explicit ESqlError(std::vector<SqlError> errors)
        : EDatabaseError(errors.empty() ? QString() : errors.front().description), errors_(std::move(errors)) {}
    QString ClassName() const override { return u"ESqlError"_s; }
    const std::vector<SqlError>& Errors() const { return errors_; }

private:
    std::vector<SqlError> errors_;
};

struct SqlColumn {
    QString name;
    TFieldType type = ftUnknown;
    int size = 0;  // characters of a text, bytes of a block, decimals of a BCD number
    bool autoIncrement = false;
    bool nullable = true;
    int precision = 0;  // digits of a BCD number
};

// Rows as they come, forwards only.
class SqlRows {
public:
    virtual ~SqlRows() = default;
    virtual const std::vector<SqlColumn>& Columns() const = 0;
    virtual bool Next() = 0;
    // Of the current row: text, number, date, bytes or null, as the column's type says.
    virtual Variant Value(int column) = 0;
};

// When the statements of this thread must be over; the clock's last moment without a limit. The drivers end what still
// runs then, or still sends rows.
std::chrono::steady_clock::time_point& StatementDeadline();

// One open road to a database, used by the thread that opened it. Statements are written for SQL Server;
// how they reach another engine is the driver's own business.
class SqlDriver {
public:
    virtual ~SqlDriver() = default;

    // Runs a text, which may be a whole batch, with its `?` bound by position. The rows are those of the
    // batch's first result; null when it has none. A server takes no text for a blob, nor a text's null: bytes that
    // are null (a QByteArray that was never filled) are the null of a blob. Raises ESqlError.
    virtual std::unique_ptr<SqlRows> Execute(const QString& text, std::span<const Variant> parameters = {}) = 0;
    // Of the last statement that writes.
    virtual qint64 RowsAffected() const = 0;

    virtual void Begin() = 0;
    virtual void Commit() = 0;
    virtual void RollBack() = 0;
    virtual bool InTransaction() const = 0;

    // Seconds a statement may wait; 0 for ever.
    virtual void SetCommandTimeout(int seconds) = 0;
    // From another thread: ends the running statement with an error.
    virtual void Cancel() = 0;
};

// Drivers are known by the first word of a connection string's Provider: "Embedded", "Odbc", …
// The settings are the connection string's own, names without case.
struct ConnectionSettings {
    std::vector<std::pair<QString, QString>> values;
    QString Value(QStringView name) const;  // empty when absent

    static ConnectionSettings Parse(QStringView connectionString);
    QString ToText() const;  // values with ; or = are quoted
};

class SqlDrivers {
public:
    using Factory = std::function<std::unique_ptr<SqlDriver>(const ConnectionSettings& settings)>;
    static void Register(const QString& provider, Factory factory);
    static std::unique_ptr<SqlDriver> Open(const ConnectionSettings& settings);  // raises ESqlError
};
