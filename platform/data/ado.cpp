#include "platform/data/ado.h"

#include <QSet>
#include <algorithm>
#include <array>

#include "platform/data/dialect/sql_errors.h"
#include "platform/data/dialect/sql_parser.h"
#include "platform/runtime/string_list.h"

namespace {

const ClassRegistration<TADOConnection> connectionRegistration;
const ClassRegistration<TADOCommand> commandRegistration;
const ClassRegistration<TADOQuery> queryRegistration;

[[noreturn]] void RaiseProviderError(const QString& description, const QString& state) {
    throw ESqlError({{u"Provider"_s, description, state, 0}});
}

[[noreturn]] void RaiseRolledBack() {
    RaiseProviderError(u"Veritabanı işlemi geri alındı; yapılan değişiklikler saklanmadı"_s, u"40000"_s);
}

TADOConnection& RequireConnection(TADOConnection* connection) {
    if (!connection) throw EDatabaseError(u"Missing Connection or ConnectionString"_s);
    return *connection;
}

}  // namespace

template <class Work>
auto TADOConnection::Run(Work work) {
    errors_.clear();
    try {
        if (isRolledBack_) RaiseRolledBack();
        Open();
        return work(*driver_);
    } catch (const ESqlError& error) {
        errors_ = error.Errors();
        // The connection to the server is lost. The next call connects again, but what a transaction had written is
        // lost.
        if (driver_ && !errors_.empty() && errors_.front().sqlState.startsWith(u"08")) {
            const int level = level_;
            Close();
            level_ = level;
            isRolledBack_ = level > 0;
        }
        throw;
    }
}

TADOConnection::~TADOConnection() { Close(); }

void TADOConnection::Open() {
    if (driver_) return;
    ConnectionSettings settings = ConnectionSettings::Parse(ConnectionString);
    const auto addIfMissing = [&settings](const QString& name, const QString& value) {
        if (settings.Value(name).isEmpty() && !value.isEmpty()) settings.values.emplace_back(name, value);
    };
    addIfMissing(u"Provider"_s, Provider);
    addIfMissing(u"Initial Catalog"_s, DefaultDatabase);
    addIfMissing(u"Connect Timeout"_s, QString::number(ConnectionTimeout));
    try {
        std::unique_ptr<SqlDriver> opened = SqlDrivers::Open(settings);
        {
            const std::lock_guard lock(driverMutex_);
            driver_ = std::move(opened);
        }
        AfterConnect(this);
    } catch (const ESqlError& error) {
        errors_ = error.Errors();
        Close();
        throw;
    } catch (...) {
        Close();
        throw;
    }
}

void TADOConnection::Close() {
    for (TADOQuery* reader : std::exchange(readers_, {})) {
        reader->rows_.reset();
        reader->Close();
    }
    level_ = 0;
    isRolledBack_ = false;
    const std::lock_guard lock(driverMutex_);
    driver_.reset();
}

void TADOConnection::Cancel() {
    const std::lock_guard lock(driverMutex_);
    if (driver_) driver_->Cancel();
}

SqlDriver& TADOConnection::Driver() {
    Open();
    return *driver_;
}

void TADOConnection::FetchAllPendingRows() {
    while (!readers_.empty()) readers_.back()->FetchAll();
}

int TADOConnection::BeginTrans() {
    FetchAllPendingRows();
    Run([this](SqlDriver& driver) {
        if (level_ == 0) driver.Begin();
    });
    return ++level_;
}

void TADOConnection::CommitTrans() {
    if (level_ == 0) RaiseProviderError(u"No transaction is active"_s, u"25000"_s);
    if (level_ == 1 && !isRolledBack_) {
        Run([this](SqlDriver& driver) {
            isRolledBack_ = !driver.InTransaction();
            if (!isRolledBack_) driver.Commit();
        });
    }
    --level_;
    if (level_ == 0 && std::exchange(isRolledBack_, false)) RaiseRolledBack();
}

void TADOConnection::RollbackTrans() {
    if (level_ == 0) RaiseProviderError(u"No transaction is active"_s, u"25000"_s);
    --level_;
    if (!isRolledBack_) {
        Run([](SqlDriver& driver) {
            if (driver.InTransaction()) driver.RollBack();
        });
    }
    isRolledBack_ = level_ > 0;
}

namespace {

// Whether the text is a single select, perhaps between statements that limit its row count. A text that can't be parsed
// might write, so it counts as no select.
bool IsPlainSelect(const QString& text) {
    try {
        const std::vector<SqlStatementPtr> statements = SqlParser(text).ParseBatch();
        return statements.size() == 1 && statements.front()->kind == SqlStatementKind::Select;
    } catch (const ESqlError&) {
        return false;
    }
}

}  // namespace

std::unique_ptr<SqlRows> TADOConnection::OpenRows(const QString& text, std::span<const Variant> parameters,
                                                  int timeout) {
    FetchAllPendingRows();
    const bool wasConnected = Connected();
    try {
        return Send(text, parameters, timeout);
    } catch (const ESqlError& error) {
        // If the server has restarted, a select is sent once more, on a new connection. Otherwise each window, which
        // has its own connections, would report the lost one long afterwards, as if the clerk's last save had failed.
        const bool isTimeOut = error.Errors().front().nativeError == SqlLockTimeOut;
        if (!wasConnected || Connected() || isTimeOut || InTransaction() || !IsPlainSelect(text)) throw;
    }
    return Send(text, parameters, timeout);
}

std::unique_ptr<SqlRows> TADOConnection::Send(const QString& text, std::span<const Variant> parameters, int timeout) {
    return Run([&](SqlDriver& driver) {
        // A database may end a transaction by itself, for example after a deadlock. The transaction's later statements
        // must not be stored without the earlier ones.
        isRolledBack_ = level_ > 0 && !driver.InTransaction();
        if (isRolledBack_) RaiseRolledBack();
        driver.SetCommandTimeout(timeout);
        return driver.Execute(text, parameters);
    });
}

qint64 TADOConnection::Execute(const QString& text, std::span<const Variant> parameters, int timeout) {
    const auto rows = OpenRows(text, parameters, timeout < 0 ? CommandTimeout : timeout);
    // In a batch, the statements after a select run only when its rows have been read.
    while (rows && Run([&](SqlDriver&) { return rows->Next(); })) {
    }
    return driver_->RowsAffected();
}

namespace {

struct Statement {
    QString text;
    std::vector<Variant> values;
};

// Replaces the :NAMES in a text by `?` and returns it with their values. Without `paramCheck` the text stays unchanged,
// and the parameters belong to its `?` in order.
Statement BindParameters(const QString& text, bool paramCheck, TParameters& parameters) {
    if (!paramCheck) return {text, parameters.Values()};
    BoundStatement bound = BindNames(text);
    return {std::move(bound.text), parameters.ValuesFor(bound.names)};
}

}  // namespace

void TADOCommand::SetConnection(TADOConnection* connection) {
    RemoveFreeNotification(connection_);
    connection_ = connection;
    FreeNotification(connection_);
}

void TADOCommand::SetCommandText(const QString& text) {
    text_ = text;
    if (ParamCheck) Parameters.ParseSQL(text);
}

void TADOCommand::Notification(TComponent* component, Operation operation) {
    TComponent::Notification(component, operation);
    if (operation == Operation::Remove && component == connection_) connection_ = nullptr;
}

qint64 TADOCommand::Execute() {
    const Statement statement = BindParameters(text_, ParamCheck, Parameters);
    return RequireConnection(connection_).Execute(statement.text, statement.values, CommandTimeout);
}

TADOQuery::TADOQuery(TComponent* owner) : TClientDataSet(owner), sql_(std::make_unique<TStringList>()) {
    sql_->OnChange = [this](TObject*) {
        Close();
        if (ParamCheck) Parameters.ParseSQL(sql_->Text());
    };
}

TADOQuery::~TADOQuery() { StopReading(); }

void TADOQuery::SetConnection(TADOConnection* connection) {
    if (connection == connection_) return;
    Close();
    RemoveFreeNotification(connection_);
    connection_ = connection;
    FreeNotification(connection_);
}

void TADOQuery::Notification(TComponent* component, Operation operation) {
    TClientDataSet::Notification(component, operation);
    if (operation != Operation::Remove || component != connection_) return;
    rows_.reset();
    connection_ = nullptr;
}

qint64 TADOQuery::ExecSQL() {
    Close();
    const Statement statement = BindParameters(sql_->Text(), ParamCheck, Parameters);
    return RequireConnection(connection_).Execute(statement.text, statement.values, CommandTimeout);
}

namespace {

// Returns a name that no earlier column has. Columns without a name, or with a repeated one, get a new name.
// `takenNames` contains the names of the earlier columns in capitals.
QString MakeUniqueName(const QString& name, QSet<QString>& takenNames) {
    QString unique = name;
    for (int i = 1; unique.isEmpty() || takenNames.contains(UpperAscii(unique)); ++i)
        unique = name.isEmpty() ? u"COLUMN%1"_s.arg(i) : u"%1_%2"_s.arg(name).arg(i);
    takenNames.insert(UpperAscii(unique));
    return unique;
}

// A driver that keeps a statement's columns returns the very same name texts each time. Then the unique names made from
// them are reused.
const std::vector<QString>& MakeUniqueNames(const std::vector<SqlColumn>& columns) {
    struct Names {
        std::vector<QString> original, unique;
    };
    static thread_local std::array<Names, 16> recent;
    Names& names = recent[columns.size() % recent.size()];
    const auto isSame = [](const QString& a, const SqlColumn& b) { return a.constData() == b.name.constData(); };
    if (std::ranges::equal(names.original, columns, isSame)) return names.unique;
    names = {};
    QSet<QString> takenNames;
    for (const SqlColumn& column : columns) {
        names.original.push_back(column.name);
        names.unique.push_back(MakeUniqueName(column.name, takenNames));
    }
    return names.unique;
}

}  // namespace

void TADOQuery::InternalOpen() {
    TADOConnection& connection = RequireConnection(connection_);
    const Statement statement = BindParameters(sql_->Text(), ParamCheck, Parameters);
    rows_ = connection.OpenRows(statement.text, statement.values, CommandTimeout);
    if (!rows_) throw EDatabaseError(u"CommandText does not return a result set"_s);
    connection.readers_.push_back(this);

    FieldDefs.clear();
    const std::vector<QString>& names = MakeUniqueNames(rows_->Columns());
    FieldDefs.reserve(names.size());
    for (const SqlColumn& column : rows_->Columns()) {
        const bool isFloat = column.type == ftBCD && !EnableBCD;
        const TFieldType type = column.autoIncrement ? ftAutoInc : isFloat ? ftFloat : column.type;
        FieldDefs.push_back({names[FieldDefs.size()], type, isFloat ? 0 : column.size, !column.nullable,
                             isFloat ? 0 : column.precision});
    }
    PacketRecords = CursorLocation == TCursorLocation::Client ? -1 : std::max(CacheSize, 1);
    TClientDataSet::InternalOpen();
}

bool TADOQuery::FetchRecord(std::vector<Variant>& record) {
    bool found = rows_ && (MaxRecords == 0 || RecordCount() < MaxRecords);
    // A function in the select may send statements of its own. They must not fetch more rows of this query while it is
    // reading one.
    if (connection_) std::erase(connection_->readers_, this);
    try {
        found = found && connection_->Run([this](SqlDriver&) { return rows_->Next(); });
    } catch (...) {
        StopReading();
        throw;
    }
    if (!found) {
        StopReading();
        return false;
    }
    connection_->readers_.push_back(this);
    const int columns = FieldCount();
    record.clear();
    record.reserve(size_t(columns));
    for (int column = 0; column < columns; ++column) record.push_back(rows_->Value(column));
    return true;
}

void TADOQuery::StopReading() {
    rows_.reset();
    if (connection_) std::erase(connection_->readers_, this);
}

void TADOQuery::InternalClose() {
    StopReading();
    TClientDataSet::InternalClose();
}

#include "moc_ado.cpp"
