/*
 * Runs SQL through ODBC and turns results, parameters and errors into the program's own types. A
 * driver object holds one connection; Execute binds the parameters, runs the text and hands the
 * statement to a row reader when there is a result with columns. The reader fetches forward, one
 * row at a time, and shares the connection, so it may outlive the driver object. Failed calls that
 * go through Check end in RaiseDiagnostics, which throws ESqlError. Transactions are made by
 * switching autocommit off and on, and Cancel reaches a running statement through a pointer under
 * a lock.
 */
#include <sql.h>
#include <sqlext.h>
#include <sqlucode.h>

#include <algorithm>
#include <atomic>
#include <mutex>
#include <optional>

#include "platform/data/dialect/sql_errors.h"
#include "platform/data/driver.h"
#include "platform/data/western_letters.h"
#include "platform/data/field.h"

// Connects to any database for which the machine has an ODBC driver. Statements are sent without translation. The
// connection string is that of the ODBC driver, with our own Provider in front:
//   Provider=Odbc;Driver={ODBC Driver 18 for SQL Server};Server=…;Database=…;UID=…;PWD=…

namespace {

using Clock = std::chrono::steady_clock;

// Types that only SQL Server's driver knows.
constexpr SQLSMALLINT ServerTime = -154;
constexpr SQLSMALLINT ServerDateWithZone = -155;
constexpr SQLSMALLINT ServerXml = -152;
// Counted in bytes when parameters are bound, so a wide text counts as long from 4001 characters
// on. FieldType compares it with the column size that the driver reports.
constexpr SQLULEN MaxPlainTextLength = 8000;

// Owns one ODBC handle and frees it at the end of its life. It can't be copied, because two owners
// would free the same handle.
class Handle {
public:
    Handle(SQLSMALLINT type, SQLHANDLE parent) : type_(type) { SQLAllocHandle(type, parent, &handle_); }
    ~Handle() {
        if (handle_) SQLFreeHandle(type_, handle_);
    }
    Handle(const Handle&) = delete;
    Handle& operator=(const Handle&) = delete;
    operator SQLHANDLE() const { return handle_; }
    SQLSMALLINT Type() const { return type_; }

private:
    SQLSMALLINT type_;
    SQLHANDLE handle_ = nullptr;
};

// The result points into `text`, so it is valid only while that string lives unchanged. The cast
// removes const because ODBC declares its input texts without it.
SQLWCHAR* ToWide(const QString& text) { return const_cast<SQLWCHAR*>(reinterpret_cast<const SQLWCHAR*>(text.utf16())); }
QString FromWide(const SQLWCHAR* text, qsizetype length) {
    return QString::fromUtf16(reinterpret_cast<const char16_t*>(text), length);
}

// Removes the names in front of a message such as "[Vendor][Driver][Server]Message".
QString WithoutPrefixes(QString message) {
    while (message.startsWith(u'[') && message.contains(u']')) message.remove(0, message.indexOf(u']') + 1);
    return message;
}

// Raises the errors that ODBC keeps for a handle. Their source is "Provider" for errors of the driver manager, and the
// database's own name for the others.
[[noreturn]] void RaiseDiagnostics(const Handle& handle, const QString& source, const Handle& dbc) {
    std::vector<SqlError> errors;
    SQLWCHAR state[6] = {};
    SQLWCHAR message[SQL_MAX_MESSAGE_LENGTH * 4];
    SQLINTEGER number = 0;
    SQLSMALLINT length = 0;
    // ODBC numbers its diagnostic records from 1, and the loop ends when there is no further one.
    for (SQLSMALLINT i = 1; SQL_SUCCEEDED(SQLGetDiagRecW(handle.Type(), handle, i, state, &number, message,
                                                         SQLSMALLINT(std::size(message)), &length));
         ++i) {
        // The driver reports the full length even when it had to cut the message. A message of
        // 3000 characters is therefore read only up to the 2047 that fit in front of the
        // terminator.
        const QString text = FromWide(message, std::min<qsizetype>(length, std::size(message) - 1));
        // This must be tested before WithoutPrefixes removes the names that it looks for.
        const bool isFromDriverManager = text.startsWith(u"[unixODBC]") && text.contains(u"[Driver Manager]");
        errors.push_back(
            {isFromDriverManager ? u"Provider"_s : source, WithoutPrefixes(text), FromWide(state, 5), int(number)});
    }
    // The list is never left empty, because the code that catches the error reads its first entry
    // without asking.
    if (errors.empty()) errors.push_back({u"Provider"_s, u"Unknown database error"_s, u"HY000"_s, 0});
    // Some drivers report a lost connection only later, or only after another error, so the connection's state is read
    // here.
    SQLUINTEGER isDead = SQL_CD_FALSE;
    SQLGetConnectAttr(dbc, SQL_ATTR_CONNECTION_DEAD, &isDead, 0, nullptr);
    if (isDead == SQL_CD_TRUE) errors.front().sqlState = u"08S01"_s;
    throw ESqlError(std::move(errors));
}

TFieldType FieldType(SQLSMALLINT type, SQLULEN size) {
    // A size of 0 is how a driver reports a column without a fixed limit. So a varchar of 200
    // becomes ftString, while one of size 0 or 9000 becomes ftMemo.
    const bool isLong = size == 0 || size > MaxPlainTextLength;
    switch (type) {
        case SQL_CHAR:
        case SQL_VARCHAR: return isLong ? ftMemo : ftString;
        case SQL_WCHAR:
        case SQL_WVARCHAR: return isLong ? ftWideMemo : ftWideString;
        case SQL_LONGVARCHAR: return ftMemo;
        case SQL_WLONGVARCHAR:
        case ServerXml: return ftWideMemo;
        case SQL_BIT: return ftBoolean;
        case SQL_TINYINT: return ftWord;
        case SQL_SMALLINT: return ftSmallint;
        case SQL_INTEGER: return ftInteger;
        case SQL_BIGINT: return ftLargeint;
        case SQL_REAL:
        case SQL_FLOAT:
        case SQL_DOUBLE: return ftFloat;
        case SQL_DECIMAL:
        case SQL_NUMERIC: return ftBCD;
        case SQL_DATE:
        case SQL_TYPE_DATE: return ftDate;
        case SQL_TIME:
        case SQL_TYPE_TIME:
        case ServerTime: return ftTime;
        case SQL_TIMESTAMP:
        case SQL_TYPE_TIMESTAMP:
        case ServerDateWithZone: return ftDateTime;
        case SQL_GUID: return ftGuid;
        case SQL_BINARY: return ftBytes;
        case SQL_VARBINARY: return isLong ? ftBlob : ftVarBytes;
        case SQL_LONGVARBINARY: return ftBlob;
        // A type that is not listed is read as text, which drivers can produce from nearly any
        // column.
        default: return ftWideString;
    }
}

class Connection {
public:
    explicit Connection(const ConnectionSettings& settings)
        : isWestern_(SameName(settings.Value(u"Letters"), u"Western")) {
        // ODBC requires the version to be set before a connection handle is allocated. That is why
        // dbc_ is optional and is created only afterwards.
        SQLSetEnvAttr(environment_, SQL_ATTR_ODBC_VERSION, SQLPOINTER(SQL_OV_ODBC3), 0);
        dbc_.emplace(SQLSMALLINT(SQL_HANDLE_DBC), environment_);
        QString text;
        for (const auto& [name, value] : settings.values) {
            // These two names are meant for this program, so the driver doesn't get to see them.
            if (SameName(name, u"Provider") || SameName(name, u"Letters")) continue;
            if (SameName(name, u"Connect Timeout")) {
                // The login time limit is an attribute of the handle and must be set before
                // connecting, so it can't be part of the text.
                SQLSetConnectAttr(*dbc_, SQL_ATTR_LOGIN_TIMEOUT, SQLPOINTER(value.toULongLong()), SQL_IS_UINTEGER);
                continue;
            }
            // A semicolon would end the value early, so such a value is put in braces and its
            // closing braces are doubled: a;b}c becomes {a;b}}c}. A value that already starts with
            // a brace is passed on as it is.
            const bool plain = value.startsWith(u'{') || !value.contains(u';');
            // If a name occurs twice, its first value counts.
            text += (SameName(name, u"Initial Catalog") ? u"Database"_s : name) + u'=' +
                    (plain ? value : u'{' + QString(value).replace(u'}', u"}}"_s) + u'}') + u';';
        }
        // NOPROMPT makes an incomplete connection string fail instead of opening a dialog. The
        // database's name isn't known yet, so errors raised here have an empty source unless they
        // come from the driver manager. The destructor doesn't run after such a failure, but the
        // handles are members and are freed.
        if (!SQL_SUCCEEDED(SQLDriverConnectW(*dbc_, nullptr, ToWide(text), SQLSMALLINT(text.size()), nullptr, 0,
                                             nullptr, SQL_DRIVER_NOPROMPT)))
            RaiseDiagnostics(*dbc_, {}, *dbc_);
        SQLWCHAR name[128] = {};
        SQLSMALLINT bytes = 0;
        SQLGetInfoW(*dbc_, SQL_DBMS_NAME, name, sizeof name, &bytes);
        // The length comes in bytes: 40 bytes are the 20 characters of "Microsoft SQL Server". If
        // the call fails, it stays 0 and the source is empty.
        source_ = FromWide(name, bytes / qsizetype(sizeof(SQLWCHAR)));
        // Callers recognise SQL Server's errors by this name.
        if (source_ == u"Microsoft SQL Server") source_ = u"Microsoft SQL Native Client"_s;
    }
    ~Connection() {
        // ODBC refuses to disconnect while a transaction is open, so unfinished work is rolled
        // back first.
        SQLEndTran(SQL_HANDLE_DBC, *dbc_, SQL_ROLLBACK);
        SQLDisconnect(*dbc_);
    }

    const Handle& Dbc() const { return *dbc_; }
    const QString& Source() const { return source_; }
    // With "Letters=Western", the database stores six Turkish letters as other letters, in statements and parameters
    // alike.
    QString ToDatabaseLetters(const QString& text) const { return isWestern_ ? WithWesternLetters(text) : text; }
    QString ToTurkishLetters(const QString& text) const { return isWestern_ ? WithTurkishLetters(text) : text; }
    void Check(SQLRETURN result, const Handle& handle) const {
        // SQL_NO_DATA is no failure: it marks the end of the rows or results, and a driver may
        // also return it for an update that found no row. Callers that need to know compare the
        // result themselves.
        if (!SQL_SUCCEEDED(result) && result != SQL_NO_DATA) RaiseDiagnostics(handle, source_, *dbc_);
    }

    // Fetching rows ends by itself when this is set, because not every driver allows SQLCancel in the middle of a row.
    std::atomic<bool> isCancelled = false;

private:
    // Declared before dbc_ and therefore freed after it, because an environment can't be freed
    // while it still has a connection.
    Handle environment_{SQL_HANDLE_ENV, SQL_NULL_HANDLE};
    std::optional<Handle> dbc_;
    QString source_;
    const bool isWestern_;
};

// The value of a parameter in the form that the driver reads. It must stay at the same address until the statement has
// run.
struct BoundParameter {
    QString text;
    QByteArray bytes;
    qint64 wholeNumber = 0;
    double real = 0;
    SQL_TIMESTAMP_STRUCT date = {};
    // The length in bytes, or SQL_NULL_DATA. The driver gets its address, like that of the value,
    // and reads both when the statement runs. Numbers and dates leave it 0, since their size
    // follows from their type.
    SQLLEN length = 0;

    void Bind(const Handle& statement, SQLUSMALLINT number, const Variant& value) {
        using enum Variant::Type;
        const auto bind = [&](SQLSMALLINT cType, SQLSMALLINT type, SQLULEN size, SQLSMALLINT decimals, void* data) {
            SQLBindParameter(statement, number, SQL_PARAM_INPUT, cType, type, size, decimals, data, 0, &length);
        };
        switch (value.VarType()) {
            case Empty:
            case Null: {
                // Not every database accepts a null of a text type for a blob, so the driver is asked for the type.
                SQLSMALLINT type = SQL_WVARCHAR, decimals = 0, nullable = 0;
                SQLULEN size = 1;
                // This works only on a prepared statement, so Execute prepares the text whenever a
                // parameter is null. A driver that can't describe parameters gets a null text of
                // size 1.
                if (!SQL_SUCCEEDED(SQLDescribeParam(statement, number, &type, &size, &decimals, &nullable)))
                    type = SQL_WVARCHAR, size = 1;
                length = SQL_NULL_DATA;
                return bind(SQL_C_WCHAR, type, size, decimals, nullptr);
            }
            case SmallInt:
            case Integer:
            case Byte:
            case Int64: wholeNumber = value.ToInt(); return bind(SQL_C_SBIGINT, SQL_BIGINT, 0, 0, &wholeNumber);
            case Boolean: wholeNumber = value.ToBool(); return bind(SQL_C_SBIGINT, SQL_BIGINT, 0, 0, &wholeNumber);
            case Single:
            case Double:
            case Currency: real = value.ToDouble(); return bind(SQL_C_DOUBLE, SQL_DOUBLE, 0, 0, &real);
            case Date: {
                const auto [year, month, day] = DecodeDate(value.ToDate());
                const auto [hour, minute, second, millisecond] = DecodeTime(value.ToDate());
                // The last member counts billionths of a second, so 250 milliseconds become
                // 250,000,000.
                date = {SQLSMALLINT(year),
                        SQLUSMALLINT(month),
                        SQLUSMALLINT(day),
                        SQLUSMALLINT(hour),
                        SQLUSMALLINT(minute),
                        SQLUSMALLINT(second),
                        SQLUINTEGER(millisecond) * 1'000'000};
                // 23 is the length of a date written as "yyyy-mm-dd hh:mm:ss.fff", and 3 is the
                // number of its decimals.
                return bind(SQL_C_TYPE_TIMESTAMP, SQL_TYPE_TIMESTAMP, 23, 3, &date);
            }
            case Bytes:
                bytes = value.ToBytes();
                // A null byte array is sent as a database null. An empty one has length 0 but is
                // declared with size 1, because a column size of 0 is not accepted everywhere.
                length = bytes.isNull() ? SQLLEN(SQL_NULL_DATA) : bytes.size();
                return bind(SQL_C_BINARY, length > SQLLEN(MaxPlainTextLength) ? SQL_LONGVARBINARY : SQL_VARBINARY,
                            SQLULEN(std::max<SQLLEN>(length, 1)), 0, bytes.data());
            default:
                text = value.ToText();
                // The length counts bytes and the size below counts characters: "abc" has length 6
                // and size 3.
                length = text.size() * SQLLEN(sizeof(SQLWCHAR));
                return bind(SQL_C_WCHAR,
                            text.size() > qsizetype(MaxPlainTextLength / 2) ? SQL_WLONGVARCHAR : SQL_WVARCHAR,
                            SQLULEN(std::max<qsizetype>(text.size(), 1)), 0, ToWide(text));
        }
    }
};

// Reads the rows of one select, forward only. Next must have returned true before Value is called,
// and each further Next replaces the values.
class OdbcRows : public SqlRows {
public:
    OdbcRows(std::shared_ptr<Connection> connection, std::unique_ptr<Handle> statement, SQLSMALLINT count)
        : connection_(std::move(connection)), statement_(std::move(statement)), values_(size_t(count)) {
        for (SQLSMALLINT i = 1; i <= count; ++i) columns_.push_back(Describe(SQLUSMALLINT(i)));
    }

    const std::vector<SqlColumn>& Columns() const override { return columns_; }

    bool Next() override {
        // Tested before each row, since the statement is no longer registered for SQLCancel once
        // Execute has returned. The flag belongs to the connection, and the next Execute clears
        // it.
        if (connection_->isCancelled || Clock::now() > StatementDeadline())
            throw ESqlError({{connection_->Source(), u"Operation canceled"_s, u"HY008"_s, 0}});
        const SQLRETURN result = SQLFetch(*statement_);
        connection_->Check(result, *statement_);
        if (result == SQL_NO_DATA) {
            // The statements after the select in a batch run only now, and may fail.
            SQLRETURN more;
            while ((more = SQLMoreResults(*statement_)) != SQL_NO_DATA) connection_->Check(more, *statement_);
            return false;
        }
        // All columns are read here, because many drivers return each one only once and in order.
        for (size_t i = 0; i < values_.size(); ++i) values_[i] = Read(SQLUSMALLINT(i + 1), columns_[i].type);
        return true;
    }
    // Columns count from 0 here, but from 1 in ODBC.
    Variant Value(int column) override { return values_[size_t(column)]; }

private:
    SqlColumn Describe(SQLUSMALLINT number) {
        SQLWCHAR name[256] = {};
        SQLSMALLINT length = 0, type = 0, decimals = 0, nullable = 0;
        SQLULEN size = 0;
        connection_->Check(SQLDescribeColW(*statement_, number, name, SQLSMALLINT(std::size(name)), &length, &type,
                                           &size, &decimals, &nullable),
                           *statement_);
        SQLLEN autoIncrement = SQL_FALSE;
        // The result is not checked: a driver that doesn't know this attribute leaves SQL_FALSE,
        // and the column counts as an ordinary one.
        SQLColAttribute(*statement_, number, SQL_DESC_AUTO_UNIQUE_VALUE, nullptr, 0, nullptr, &autoIncrement);
        SqlColumn column{FromWide(name, length), FieldType(type, size)};
        column.autoIncrement = autoIncrement == SQL_TRUE;
        // A driver that can't tell whether nulls are allowed is taken to allow them.
        column.nullable = nullable != SQL_NO_NULLS;
        // For a decimal(10,2), the size becomes 2 and the precision 10.
        if (column.type == ftBCD) column.size = decimals, column.precision = int(size);
        const bool hasSize = column.type == ftBytes || column.type == ftVarBytes || IsTextType(column.type);
        if (hasSize && !IsBlobType(column.type)) column.size = int(size);
        return column;
    }

    template <class T>
    std::optional<T> Read(SQLUSMALLINT number, SQLSMALLINT cType) {
        // Null shows only in `length`; the value itself would just remain zero.
        T value{};
        SQLLEN length = 0;
        connection_->Check(SQLGetData(*statement_, number, cType, &value, sizeof value, &length), *statement_);
        return length == SQL_NULL_DATA ? std::nullopt : std::optional(value);
    }

    // Reads a text or blob in pieces. `terminatorSize` is the number of bytes that end a text.
    std::optional<QByteArray> ReadInPieces(SQLUSMALLINT number, SQLSMALLINT cType, qsizetype terminatorSize) {
        // Each SQLGetData continues where the last one stopped. A text of 5000 characters has
        // 10,000 bytes: the first call fills the buffer with 8190 bytes and a terminator and
        // reports more to come, and the second returns the remaining 1810. Null gives nullopt,
        // which differs from an empty value.
        QByteArray all;
        char piece[8192];
        for (;;) {
            SQLLEN length = 0;
            const SQLRETURN result = SQLGetData(*statement_, number, cType, piece, sizeof piece, &length);
            connection_->Check(result, *statement_);
            // Reached when earlier pieces already held everything, but the driver couldn't say so
            // at the time.
            if (result == SQL_NO_DATA) return all;
            if (length == SQL_NULL_DATA) return std::nullopt;
            const qsizetype most = qsizetype(sizeof piece) - terminatorSize;
            // Plain success means that nothing was cut off. With SQL_NO_TOTAL the driver doesn't
            // know the length, so the loop goes on until it reports no more data.
            const bool isLast = result == SQL_SUCCESS && length != SQL_NO_TOTAL;
            // For a piece that was cut, `length` is what was left before the call and not what was
            // delivered, so the full buffer without its terminator is taken.
            all.append(piece, isLast ? std::min<qsizetype>(length, most) : most);
            if (isLast) return all;
        }
    }

    template <class T, class Convert>
    Variant Read(SQLUSMALLINT number, SQLSMALLINT cType, Convert convert) {
        const std::optional<T> value = Read<T>(number, cType);
        return value ? Variant(convert(*value)) : Variant::Null();
    }

    Variant Read(SQLUSMALLINT number, TFieldType type) {
        switch (type) {
            case ftSmallint:
                // The driver delivers 32 bits, which are then narrowed, so the variant keeps the
                // type of the column.
                return Read<SQLINTEGER>(number, SQL_C_SLONG, [](auto v) { return Variant::SmallInt(qint16(v)); });
            case ftWord:
            case ftInteger: return Read<SQLINTEGER>(number, SQL_C_SLONG, [](auto v) { return int(v); });
            case ftLargeint: return Read<SQLBIGINT>(number, SQL_C_SBIGINT, [](auto v) { return qint64(v); });
            case ftBoolean: return Read<SQLCHAR>(number, SQL_C_BIT, [](auto v) { return v != 0; });
            case ftFloat:
            case ftBCD: return Read<double>(number, SQL_C_DOUBLE, [](auto v) { return v; });
            case ftDate:
            case ftTime:
            case ftDateTime:
                return Read<SQL_TIMESTAMP_STRUCT>(number, SQL_C_TYPE_TIMESTAMP, [type](const auto& v) {
                    const double time = EncodeTime(v.hour, v.minute, v.second, int(v.fraction / 1'000'000));
                    // A driver that converts a time to a timestamp adds the current date, which
                    // must not get into the value.
                    if (type == ftTime) return Variant::Date(time);
                    const double day = EncodeDate(v.year, v.month, v.day);
                    // Before day 0 the time still counts away from zero: six o'clock on day -1 is
                    // -1.25, and on day 1 it is 1.25.
                    return Variant::Date(day < 0 ? day - time : day + time);
                });
            case ftBytes:
            case ftVarBytes:
            case ftBlob: {
                const auto bytes = ReadInPieces(number, SQL_C_BINARY, 0);
                return bytes ? Variant(*bytes) : Variant::Null();
            }
            default: {
                const auto letters = ReadInPieces(number, SQL_C_WCHAR, sizeof(SQLWCHAR));
                if (!letters) return Variant::Null();
                // Undoes the replacement that Execute makes in the statement and its text
                // parameters. Columns of type ftGuid and unlisted types come through here as well.
                return connection_->ToTurkishLetters(
                    QString::fromUtf16(reinterpret_cast<const char16_t*>(letters->constData()), letters->size() / 2));
            }
        }
    }

    // Declared before statement_, so the statement is freed while the connection is still open.
    std::shared_ptr<Connection> connection_;
    std::unique_ptr<Handle> statement_;
    std::vector<SqlColumn> columns_;
    std::vector<Variant> values_;
};

// Whether the server has reported one of these error numbers.
bool HasErrorNumber(const ESqlError& error, std::initializer_list<int> numbers) {
    // One call can report several errors, and the number looked for need not be in the first.
    return std::ranges::any_of(error.Errors(), [&](const SqlError& answer) {
        return std::ranges::find(numbers, answer.nativeError) != numbers.end();
    });
}

// After a time-out, one driver closes the connection and reports that the server is lost. Its clock counts whole
// seconds, so one second is added.
bool IsTimeOut(const ESqlError& error, Clock::duration waited, std::chrono::seconds timeLimit) {
    const QString& state = error.Errors().front().sqlState;
    // With a limit of 30 seconds, a connection lost after 29.2 seconds counts as a time-out,
    // because 30.2 reaches the limit. One lost after 5 seconds is reported as it is.
    return state.startsWith(u"HYT") || (state.startsWith(u"08") && waited + std::chrono::seconds(1) >= timeLimit);
}

// These are numbers of SQL Server, compared with the nativeError of each reported error.
constexpr int Deadlock = 1205;
constexpr int EndedByTrigger = 3609;
constexpr int NothingToCommit = 3902;
constexpr int NothingToRollBack = 3903;

class OdbcDriver : public SqlDriver {
public:
    explicit OdbcDriver(const ConnectionSettings& settings) : connection_(std::make_shared<Connection>(settings)) {}

    std::unique_ptr<SqlRows> Execute(const QString& text, std::span<const Variant> parameters) override {
        auto statement = std::make_unique<Handle>(SQLSMALLINT(SQL_HANDLE_STMT), connection_->Dbc());
        // In whole seconds; 0 means no limit.
        qint64 timeLimit = timeout_;
        if (StatementDeadline() != Clock::time_point::max()) {
            // Rounded up, so 2.3 seconds left become 3. A deadline that has passed gives 0 or
            // less, which is raised to 1, because 0 would switch the limit off. With 90 seconds
            // left and a timeout of 30, the limit is 30.
            const auto left = std::chrono::ceil<std::chrono::seconds>(StatementDeadline() - Clock::now());
            timeLimit = std::clamp<qint64>(left.count(), 1, timeout_ > 0 ? timeout_ : INT_MAX);
        }
        SQLSetStmtAttr(*statement, SQL_ATTR_QUERY_TIMEOUT, SQLPOINTER(timeLimit), SQL_IS_UINTEGER);
        // Cleared before the statement is registered, so a Cancel that finds it running can't lose
        // its flag here.
        connection_->isCancelled = false;
        // Covers only the execution. After that, OdbcRows watches isCancelled while it fetches.
        const RunningStatement running(*this, *statement);
        const Clock::time_point start = Clock::now();
        try {
            return Execute(connection_->ToDatabaseLetters(text), parameters, statement);
        } catch (const ESqlError& error) {
            // The server has ended the transaction, and the driver would begin another one without notice.
            const bool isLost =
                error.Errors().front().sqlState == u"40001" || HasErrorNumber(error, {Deadlock, EndedByTrigger});
            // This also switches autocommit on again, so InTransaction returns false afterwards.
            // If the rollback fails completely, its own error replaces the one being handled.
            if (inTransaction_ && isLost) RollBack();
            // Without a limit there can be no time-out, and IsTimeOut would take any lost
            // connection for one.
            if (timeLimit == 0 || !IsTimeOut(error, Clock::now() - start, std::chrono::seconds(timeLimit))) throw;
            // The state is kept, because a lost connection is recognised and closed by it.
            throw ESqlError({{connection_->Source(),
                              u"Veritabanı zamanında yanıt vermedi. Başka bir kullanıcının işlemi sürüyor olabilir. "
                              "Biraz sonra yeniden deneyiniz."_s,
                              error.Errors().front().sqlState, SqlLockTimeOut}});
        }
    }
    qint64 RowsAffected() const override { return affectedRowCount_; }

    void Begin() override {
        // ODBC has no call that begins a transaction: with autocommit off, the next statement
        // starts one. If switching fails, inTransaction_ stays false.
        SetAutoCommit(false);
        inTransaction_ = true;
    }
    void Commit() override { EndTransaction(SQL_COMMIT); }
    void RollBack() override { EndTransaction(SQL_ROLLBACK); }
    bool InTransaction() const override { return inTransaction_; }

    void SetCommandTimeout(int seconds) override { timeout_ = std::max(seconds, 0); }
    void Cancel() override {
        // The lock is held during SQLCancel, so the running Execute can't withdraw its
        // registration in the meantime. The flag is set even when nothing is running, and then
        // ends the fetching of rows.
        const std::lock_guard lock(mutex_);
        connection_->isCancelled = true;
        if (running_) SQLCancel(running_);
    }

private:
    // While an object of this class exists, Cancel ends its statement.
    class RunningStatement {
    public:
        RunningStatement(OdbcDriver& driver, SQLHANDLE statement) : driver_(driver) { Set(statement); }
        ~RunningStatement() { Set(nullptr); }

    private:
        void Set(SQLHANDLE statement) {
            const std::lock_guard lock(driver_.mutex_);
            driver_.running_ = statement;
        }
        OdbcDriver& driver_;
    };

    std::unique_ptr<SqlRows> Execute(const QString& text, std::span<const Variant> parameters,
                                     std::unique_ptr<Handle>& statement) {
        const auto check = [&](SQLRETURN result) { connection_->Check(result, *statement); };
        const bool hasNull = std::ranges::any_of(parameters, &Variant::IsNothing);
        // Only a null needs the separate preparation, for SQLDescribeParam. Other statements are
        // sent directly, which saves a call.
        if (hasNull) check(SQLPrepareW(*statement, ToWide(text), SQLINTEGER(text.size())));
        // Created at full size before the first Bind, because a growing vector would move values
        // whose addresses the driver already has.
        std::vector<BoundParameter> bound(parameters.size());
        for (size_t i = 0; i < bound.size(); ++i)
            bound[i].Bind(
                *statement, SQLUSMALLINT(i + 1),
                parameters[i].IsText() ? Variant(connection_->ToDatabaseLetters(parameters[i].Text())) : parameters[i]);
        check(hasNull ? SQLExecute(*statement) : SQLExecDirectW(*statement, ToWide(text), SQLINTEGER(text.size())));

        affectedRowCount_ = 0;
        for (;;) {
            SQLSMALLINT columns = 0;
            check(SQLNumResultCols(*statement, &columns));
            // The first result with columns ends the loop, and the rows take over the statement.
            // Whatever follows it in the batch runs when OdbcRows reaches its last row, so its
            // errors appear there.
            if (columns > 0) return std::make_unique<OdbcRows>(connection_, std::move(statement), columns);
            SQLLEN count = 0;
            // A negative count means that the driver doesn't know it. In a batch the last known
            // count stays: 5, -1 and 2 give 2.
            if (SQL_SUCCEEDED(SQLRowCount(*statement, &count)) && count >= 0) affectedRowCount_ = count;
            const SQLRETURN more = SQLMoreResults(*statement);
            check(more);
            if (more == SQL_NO_DATA) return nullptr;
        }
    }

    void SendEndOfTransaction(SQLSMALLINT how) {
        connection_->Check(SQLEndTran(SQL_HANDLE_DBC, connection_->Dbc(), how), connection_->Dbc());
    }
    // If the server has already ended the transaction, there is none left to end. Autocommit must be switched on all
    // the same, or later changes would never be committed. But switching it on also commits an open transaction. So if
    // even the rollback fails, or autocommit stays off, the error gets a state with 08, by which TADOConnection closes
    // the connection.
    void EndTransaction(SQLSMALLINT how) {
        std::optional<ESqlError> failure;
        try {
            SendEndOfTransaction(how);
        } catch (const ESqlError& error) {
            failure = error;
        }
        try {
            // A failed commit may leave the transaction open, and autocommit would then store its
            // changes after all. So it is rolled back first, unless the server has said that there
            // is none.
            if (failure && !HasErrorNumber(*failure, {NothingToCommit, NothingToRollBack}))
                SendEndOfTransaction(SQL_ROLLBACK);
            SetAutoCommit(true);
        } catch (const ESqlError& error) {
            std::vector<SqlError> errors = error.Errors();
            errors.front().sqlState = u"08007"_s;
            throw ESqlError(std::move(errors));
        }
        inTransaction_ = false;
        // A failed rollback isn't reported, because by now no transaction is open and the changes
        // are gone. A failed commit is, even with error 3902, since the caller believes that his
        // changes are stored.
        if (failure && how == SQL_COMMIT) throw *failure;
    }
    void SetAutoCommit(bool on) {
        // ODBC takes a whole-number attribute in the pointer argument itself, not through an
        // address.
        const SQLULEN value = on ? SQL_AUTOCOMMIT_ON : SQL_AUTOCOMMIT_OFF;
        connection_->Check(
            SQLSetConnectAttr(connection_->Dbc(), SQL_ATTR_AUTOCOMMIT, SQLPOINTER(value), SQL_IS_UINTEGER),
            connection_->Dbc());
    }

    // Shared with each OdbcRows, so closing waits until the last reader is gone.
    std::shared_ptr<Connection> connection_;
    qint64 affectedRowCount_ = 0;
    bool inTransaction_ = false;
    int timeout_ = 30;
    std::mutex mutex_;
    // Not owned. It is set only while Execute runs, and is read and written under mutex_.
    SQLHANDLE running_ = nullptr;
};

// Initialising this constant registers the provider when the program or library is loaded. The
// connection is opened only when the registered function is called, and a failure to connect is
// raised from there.
[[maybe_unused]] const bool registered = [] {
    SqlDrivers::Register(u"Odbc"_s,
                         [](const ConnectionSettings& settings) { return std::make_unique<OdbcDriver>(settings); });
    return true;
}();

}  // namespace
