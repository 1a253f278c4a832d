#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <span>

#include "platform/data/field_type.h"
#include "platform/runtime/exceptions.h"
#include "platform/runtime/variant.h"

// An error that a database reports. The embedded database also uses SQL Server's numbers: 2627 duplicate key, 547
// violated reference, 208 unknown table, 207 unknown column, 102 syntax, 1222 lock time-out.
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

// The rows of a result, which can only be read forwards.
class SqlRows {
public:
    virtual ~SqlRows() = default;
    virtual const std::vector<SqlColumn>& Columns() const = 0;
    virtual bool Next() = 0;
    // Returns a value of the current row. The column's type decides whether that is a text, number, date or bytes; it
    // may also be null.
    virtual Variant Value(int column) = 0;
};

// The time by which all statements of this thread must have ended; time_point::max() means no limit. After it, the
// drivers end a statement that is still running or returning rows.
std::chrono::steady_clock::time_point& StatementDeadline();

// An open connection to a database, used by the thread that opened it. Callers write their statements for SQL Server;
// the driver for the embedded database translates them.
class SqlDriver {
public:
    virtual ~SqlDriver() = default;

    // Runs a statement or a whole batch, with the parameters for its `?` in order. Returns the rows of the batch's
    // first result, or null when it has none. A server accepts no text for a blob, not even a null one, so a null
    // QByteArray (one that was never filled) stands for a blob's null. Raises ESqlError.
    virtual std::unique_ptr<SqlRows> Execute(const QString& text, std::span<const Variant> parameters = {}) = 0;
    // The number of rows that the last writing statement has written.
    virtual qint64 RowsAffected() const = 0;

    virtual void Begin() = 0;
    virtual void Commit() = 0;
    virtual void RollBack() = 0;
    virtual bool InTransaction() const = 0;

    // How many seconds a statement may wait; 0 means no limit.
    virtual void SetCommandTimeout(int seconds) = 0;
    // Ends the running statement with an error. Another thread calls this.
    virtual void Cancel() = 0;
};

// The settings in a connection string. Their names ignore case. The first word of the setting Provider selects the
// driver, for example "Embedded" or "Odbc".
struct ConnectionSettings {
    std::vector<std::pair<QString, QString>> values;
    QString Value(QStringView name) const;  // empty when there is no such setting

    static ConnectionSettings Parse(QStringView connectionString);
    QString ToText() const;  // values are quoted where necessary
};

class SqlDrivers {
public:
    using Factory = std::function<std::unique_ptr<SqlDriver>(const ConnectionSettings& settings)>;
    static void Register(const QString& provider, Factory factory);
    static std::unique_ptr<SqlDriver> Open(const ConnectionSettings& settings);  // raises ESqlError
};
