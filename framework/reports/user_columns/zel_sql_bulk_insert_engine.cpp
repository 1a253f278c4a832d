/*
 * Collects rows as lines of UTF-8 text in a temporary file and then inserts them into a table
 * through one parameterised statement. AddRow and SaveRow both end in WriteDataLine.
 * BulkInsertFromFile flushes and closes the file, and Load reads it back by its name and inserts
 * the lines in one transaction. On Oracle the load can run between two blocks that disable and
 * enable the key trigger, and on SQL Server the indexes can be rebuilt afterwards.
 */
#include "framework/reports/user_columns/zel_sql_bulk_insert_engine.h"

#include <QScopeGuard>
#include <QUuid>

#include "framework/data/conn_transactions.h"
#include "framework/data/connection_helpers.h"
#include "framework/data/sql.h"
#include "framework/foundation/folders.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/sql_dialect.h"
#include "platform/components/guarded.h"
#include "platform/services/whole_file.h"

namespace {

bool KeepsFile() { return ReadPrgParamFlag(u"GENEL"_s, u"ZELPROFILER"_s); }
// A PL/SQL block can't contain ALTER statements directly, so they are passed to EXECUTE IMMEDIATE
// as text.
QString ExecuteImmediateSql(const QString& statement) { return Sql(u"EXECUTE IMMEDIATE %1;", statement); }
[[noreturn]] void RaiseNotWritten() {
    throw EStreamError(u"Geçici dosya yazılamadı, diskte yer kalmamış olabilir. Sistem yöneticinize başvurunuz."_s);
}

}  // namespace

// The new UUID in the file name keeps engines for the same table from writing into each other's
// file.
TZelSqlBulkInsertEngine::TZelSqlBulkInsertEngine(const QString& destinationTableName)
    : DestinationTableName(destinationTableName),
      file_(GetTempFolder() + destinationTableName + QUuid::createUuid().toString().toUpper() + u".txt"_s) {
    OpenDataFile();
}

TZelSqlBulkInsertEngine::~TZelSqlBulkInsertEngine() {
    if (!KeepsFile()) file_.remove();
}

// Starts an empty file. It is closed first because QFile refuses to open a file that is already
// open, and Truncate drops the lines of the previous batch.
void TZelSqlBulkInsertEngine::OpenDataFile() {
    file_.close();
    if (!file_.open(QIODevice::WriteOnly | QIODevice::Truncate)) RaiseNotWritten();
}

void TZelSqlBulkInsertEngine::WriteDataLine(QStringList fields) {
    // Load splits the file at these characters, so one left inside a value would shift the fields
    // or break the row in two. With the default terminator, "a", tab, "b" becomes "a b", and a
    // line break of two characters becomes two blanks.
    for (QString& field : fields) field.replace(FieldTerminator, u" "_s).replace(u'\r', u' ').replace(u'\n', u' ');
    // QFile buffers what it writes, so a full disk may not show here but only at the flush in
    // BulkInsertFromFile.
    if (file_.write(fields.join(FieldTerminator).toUtf8() + "\r\n") < 0) RaiseNotWritten();
}

void TZelSqlBulkInsertEngine::AddRow(const QStringList& fields) {
    FieldCount = int(fields.size());
    WriteDataLine(fields);
    ++rowCount_;
}

void TZelSqlBulkInsertEngine::Load() {
    TXQuery login(nullptr);
    login.OpenForTestConnection();
    ConnTransaction together(login.DataBase());
    // "ID;NAME" becomes "(ID,NAME)". Without a mapping the list is left out, and the fields must
    // then follow the order of the table's columns.
    const QString columns = DestinationColumnMappings.isEmpty()
                                ? QString()
                                : u'(' + QString(DestinationColumnMappings).replace(u';', u',') + u')';
    QString insert;
    std::vector<Variant> values;
    for (const QString& line : QString::fromUtf8(ReadWholeFile(FilePath())).split(u"\r\n"_s, Qt::SkipEmptyParts)) {
        values.clear();
        for (const QString& field : line.split(FieldTerminator))
            values.push_back(field == NoValue ? Variant::Null() : field);
        // The first line decides the number of placeholders: three fields give "VALUES (?,?,?)".
        // The statement is then used again for the other lines, so they need the same number of
        // fields. An empty file builds and executes nothing.
        if (insert.isEmpty()) {
            insert = Sql(u"INSERT INTO %1 %2 VALUES (%3)", Raw(DestinationTableName), Raw(columns),
                         Raw(QStringList(qsizetype(values.size()), u"?"_s).join(u',')));
            RefuseWhenReadOnly(insert);
        }
        login.DataBase()->Execute(insert, values);
    }
    together.Commit();
}

bool TZelSqlBulkInsertEngine::BulkInsertFromFile() try {
    if (!file_.flush()) RaiseNotWritten();
    file_.close();
    const bool keepsKeys = !IsSqlServer() && KeepIdentity && !TriggerName.isEmpty() && !SequenceName.isEmpty();
    // Oracle commits when it executes an ALTER statement, so the trigger is switched before Load
    // begins its transaction and again after that has ended, not in between.
    if (keepsKeys) ExecuteSql(BuildDisableTriggerSql());
    // Enables the trigger again even after an error; without it no new row of the table would get a key.
    auto switchOn = qScopeGuard([&] {
        // This runs while the error from Load is unwinding the stack. A second exception that left
        // the guard's destructor would end the program, hence Guarded.
        if (keepsKeys) Guarded([this] { ExecuteSql(BuildEnableTriggerSql()); });
    });
    Load();
    // After a successful load the trigger is enabled by the next line instead, where an error
    // isn't held back but reaches the caller.
    switchOn.dismiss();
    if (keepsKeys) ExecuteSql(BuildEnableTriggerSql());
    if (IsSqlServer() && RebuildIndex) Reindex();
    if (!KeepsFile()) OpenDataFile();
    return true;
} catch (const Exception& error) {
    throw Exception(u"Dosyadan veritabanına bulk insert işleminde hata: \r\n"_s + error.Message());
}

bool TZelSqlBulkInsertEngine::HasOracleDataAccess() try {
    file_.close();
    if (!KeepsFile()) OpenDataFile();
    return TXQuery(nullptr).OpenForTestConnection();
} catch (const Exception& error) {
    throw Exception(u"Oracle için bulk insert yapılabilir mi kontrolünde hata: \r\n"_s + error.Message());
}

void TZelSqlBulkInsertEngine::Reindex() const try {
    if (ReadNumber(Sql(u"SELECT OBJECT_ID(%1)", DestinationTableName)) != 0) ExecuteSql(BuildReindexSql());
} catch (const Exception&) {  // the rows are inserted even if reindexing fails
}

QString TZelSqlBulkInsertEngine::BuildDisableTriggerSql() const {
    return u"BEGIN\r"_s + ExecuteImmediateSql(u"ALTER TRIGGER "_s + TriggerName + u" DISABLE"_s) + u"\rEND;"_s;
}

// Moves the sequence by raising its step for a single NEXTVAL. If it stands at 100 and 25 rows
// were added, the step becomes 25, NEXTVAL gives 125, and with the step back at 1 the next key is
// 126. Without rows this is left out, because Oracle refuses a step of 0.
QString TZelSqlBulkInsertEngine::BuildEnableTriggerSql() const {
    const auto stepBy = [this](int step) {
        return ExecuteImmediateSql(Sql(u"ALTER SEQUENCE %1 INCREMENT BY %2", Raw(SequenceName), step));
    };
    QStringList lines = {u"BEGIN"_s};
    if (rowCount_ > 0)
        lines = {u"DECLARE NUMBERTEST NUMBER(10);"_s, u"BEGIN"_s, stepBy(rowCount_),
                 Sql(u"SELECT %1.NEXTVAL INTO NUMBERTEST FROM DUAL;", Raw(SequenceName)), stepBy(1)};
    lines += {ExecuteImmediateSql(u"ALTER TRIGGER "_s + TriggerName + u" ENABLE"_s), u"END;\r"_s};
    return lines.join(u'\r');
}

QString TZelSqlBulkInsertEngine::BuildReindexSql() const {
    return Sql(GetSqlServerMajorVersion() > 6 ? u"EXEC  ZSP_INDEXMAINTANCE %1, 40" : u"DBCC DBREINDEX (%1,'', 70)",
               DestinationTableName);
}
