/*
 * Lets the functions of a database definition run inside SQLite and read through the same
 * connection. SQLite calls CallFunction, which passes the converted arguments and a reader to the
 * function's body. The body reads with Row and Rows, whose statements are kept by their text, or
 * uses values that are shared per file and thread. The engine, the definition and the reader must
 * outlive the registered functions, which hold references to them.
 */
#include "platform/data/embedded/definition_functions.h"

#include <sqlite3.h>

#include <QFileInfo>
#include <QVarLengthArray>
#include <map>
#include <mutex>

#include "platform/data/embedded/engine_values.h"

// ---- Values that all connections of a thread to one file share

struct ConnectionReader::SharedValues {
    using Values = std::map<QString, Variant, std::less<>>;

    std::mutex mutex;
    Values latest;  // values of the thread that was the last to set one

    static std::shared_ptr<SharedValues> Of(const QString& path) {
        static std::mutex mutex;
        static std::map<QString, std::shared_ptr<SharedValues>> files;
        const std::lock_guard lock(mutex);
        // The canonical path lets different spellings of a path share one entry. The file must
        // exist by now, because the canonical path of a missing file is empty.
        std::shared_ptr<SharedValues>& values = files[QFileInfo(path).canonicalFilePath()];
        if (!values) values = std::make_shared<SharedValues>();
        return values;
    }

    // The values stay in the thread even when all its connections are closed.
    Values& ValuesOfThisThread() {
        static thread_local std::map<const SharedValues*, Values> files;
        // The address can serve as the key because `Of` never removes an entry, so no other object
        // gets the same one.
        Values& own = files[this];
        if (own.empty()) {
            const std::lock_guard lock(mutex);
            own = latest;
        }
        return own;
    }
};

ConnectionReader::ConnectionReader(Engine& engine) : engine_(engine), shared_(SharedValues::Of(engine.Path())) {
    // Takes over the latest values when the connection opens; at the first read, another thread
    // might already have changed them.
    shared_->ValuesOfThisThread();
}

Variant ConnectionReader::SharedValue(QStringView name) const {
    const SharedValues::Values& values = shared_->ValuesOfThisThread();
    const auto found = values.find(name);
    return found == values.end() ? Variant() : found->second;
}

void ConnectionReader::SetSharedValue(QStringView name, const Variant& value) {
    SharedValues::Values& values = shared_->ValuesOfThisThread();
    values[name.toString()] = value;
    const std::lock_guard lock(shared_->mutex);
    // Replaces the whole set. If this thread has company 1 and another has since set company 2,
    // setting a year here makes company 1 the latest again.
    shared_->latest = values;
}

// ---- Reading

StatementPool::BorrowedStatement ConnectionReader::Prepare(const char* text, std::span<const Variant> parameters) {
    // The lookup uses the caller's characters without copying them. The insertion below does copy
    // them, so the key doesn't depend on how long `text` lives.
    std::shared_ptr<StatementPool> pool = prepared_.value(QByteArray::fromRawData(text, qsizetype(strlen(text))));
    if (!pool) {
        pool = std::make_shared<StatementPool>(engine_, QString::fromUtf8(text));
        prepared_.insert(text, pool);
    }
    StatementPool::BorrowedStatement statement = pool->Borrow();
    for (size_t i = 0; i < parameters.size(); ++i) BindValue(statement.Handle(), int(i) + 1, parameters[i]);
    return statement;
}

std::optional<std::vector<Variant>> ConnectionReader::Row(const char* text, std::span<const Variant> parameters) {
    const StatementPool::BorrowedStatement statement = Prepare(text, parameters);
    if (!statement->Step()) return std::nullopt;
    std::vector<Variant> row;
    for (int i = 0; i < sqlite3_column_count(statement.Handle()); ++i)
        row.push_back(ColumnValue(statement.Handle(), i));
    return row;
}

void ConnectionReader::Rows(const char* text, std::span<const Variant> parameters,
                            const std::function<void(std::span<const Variant>)>& each) {
    const StatementPool::BorrowedStatement statement = Prepare(text, parameters);
    // The same vector serves all rows, so `each` must copy what it wants to keep.
    std::vector<Variant> row(size_t(sqlite3_column_count(statement.Handle())));
    while (statement->Step()) {
        for (size_t i = 0; i < row.size(); ++i) row[i] = ColumnValue(statement.Handle(), int(i));
        each(row);
    }
}

// ---- Functions

namespace {

struct BoundFunction {
    Engine& engine;
    EmbeddedReader& reader;
    const SqlFunction& function;
};

void CallFunction(sqlite3_context* context, int count, sqlite3_value** values) {
    const auto& bound = *static_cast<BoundFunction*>(sqlite3_user_data(context));
    try {
        QVarLengthArray<Variant, 16> arguments;
        for (int i = 0; i < count; ++i) arguments.append(ArgumentValue(values[i]));
        SetResult(context, bound.function.body({arguments.data(), size_t(count)}, bound.reader));
    } catch (...) {
        // An exception must not pass through SQLite's C code. The engine keeps it, and the error
        // without a text only makes the statement fail.
        bound.engine.callbackError = std::current_exception();
        sqlite3_result_error(context, "", 0);
    }
}

}  // namespace

void RegisterDefinitionFunctions(Engine& engine, const DatabaseDefinition& definition, EmbeddedReader& reader) {
    for (const SqlFunction& function : definition.functions) {
        const int flags = SQLITE_UTF8 | (function.deterministic ? SQLITE_DETERMINISTIC : 0);
        // SQLite calls the last argument to delete the BoundFunction when the connection closes or
        // the function is replaced, and also when this call fails.
        sqlite3_create_function_v2(engine.Handle(), function.name.toUtf8().constData(), function.argumentCount, flags,
                                   new BoundFunction{engine, reader, function}, CallFunction, nullptr, nullptr,
                                   [](void* bound) { delete static_cast<BoundFunction*>(bound); });
    }
}
