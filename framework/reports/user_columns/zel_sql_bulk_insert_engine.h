#pragma once

#include <QFile>

#include "platform/runtime/text.h"

// Inserts many rows into a table at once. They are collected in a text file, and then inserted by one prepared
// statement in one transaction on the thread's connection.
class TZelSqlBulkInsertEngine {
public:
    explicit TZelSqlBulkInsertEngine(const QString& destinationTableName);
    ~TZelSqlBulkInsertEngine();  // deletes the file, unless the profiler's setting is on

    static inline const QString NoValue = QString(QChar(0));

    QString DestinationTableName;
    QString DestinationColumnMappings;  // in the order of the file, separated by ";"; empty for all columns
    QString FieldTerminator = u"\t"_s;
    int FieldCount = 0;
    bool RebuildIndex = true;  // only on SQL Server
    // On Oracle, disables the trigger that creates the keys while inserting, and moves its sequence past the new rows.
    bool KeepIdentity = false;
    QString TriggerName, SequenceName;

    QString FilePath() const { return file_.fileName(); }
    int RowCount() const { return rowCount_; }  // rows added by AddRow since the engine was created

    // Terminators and line breaks inside a value become blanks.
    void AddRow(const QStringList& fields);
    void AddRowField(const QString& field) { pending_ += field; }
    void SaveRow() { WriteDataLine(std::exchange(pending_, {})); }

    bool BulkInsertFromFile();   // if a row can't be inserted, inserts none and raises an error
    bool HasOracleDataAccess();  // also drops the rows that were added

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
