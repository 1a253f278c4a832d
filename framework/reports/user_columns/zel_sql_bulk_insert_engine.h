#pragma once

#include <QFile>

#include "platform/runtime/text.h"

// Loads many rows into one table at once: they gather in a text file, and go in by one prepared statement in one
// transaction of the thread's own connection.
class TZelSqlBulkInsertEngine {
public:
    explicit TZelSqlBulkInsertEngine(const QString& destinationTableName);
    ~TZelSqlBulkInsertEngine();  // the file stays while the profiler's setting is on

    static inline const QString NoValue = QString(QChar(0));

    QString DestinationTableName;
    QString DestinationColumnMappings;  // in the order of the file, parted by ";"; empty for all columns
    QString FieldTerminator = u"\t"_s;
    int FieldCount = 0;
    bool RebuildIndex = true;  // on SQL Server
    // On Oracle the trigger that gives the keys is switched off, and its sequence moved past the rows.
    bool KeepIdentity = false;
    QString TriggerName, SequenceName;

    QString FilePath() const { return file_.fileName(); }
    int RowCount() const { return rowCount_; }  // of AddRow, over all loads

    // Terminators and line breaks inside a value become blanks.
    void AddRow(const QStringList& fields);
    void AddRowField(const QString& field) { pending_ += field; }
    void SaveRow() { WriteDataLine(std::exchange(pending_, {})); }

    bool BulkInsertFromFile();   // raises an error; then no row is loaded
    bool HasOracleDataAccess();  // drops the rows that were added

    QString BuildDisableTriggerSql() const;
    QString BuildEnableTriggerSql() const;
    QString BuildReindexSql() const;

private:
    void OpenDataFile();
    void WriteDataLine(QStringList fields);
    void Load();
    void Reindex() const;

    QFile file_;
    QStringList pending_;
    int rowCount_ = 0;
};
