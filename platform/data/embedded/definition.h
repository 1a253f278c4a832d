#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <span>

#include "platform/data/driver.h"

// What an embedded database consists of. The floor that knows the tables hands this over once, at start;
// the driver knows none of them by name.
//
// Opened by a connection string such as
//   Provider=Embedded;Definition=company;Data Source=/home/ayse/ornek.db;User ID=AYSE
// The attached file lies beside it (ZELVAR.db) unless "Attached Source" names another. "User ID" is what others
// are told while this connection holds the write lock.
//
// Columns are declared with the server's type words, from which fields get their types: char(n), varchar(n), text,
// smallint, int, float, date, datetime, blob; text columns with COLLATE TRSQL. A key that the database gives is
// INTEGER PRIMARY KEY. Dates are kept as yyyy-mm-dd, followed by hh:nn:ss when they have a time.

// A name that statements read and write although a base table stands behind it.
struct WritableView {
    QString name;       // SICIL
    QString baseTable;  // TBLSICIL
    QString filter;     // over the view's name as alias; empty for every row
};

class EmbeddedReader;

// A function callable in statements. It may read through `reader`, never write.
struct SqlFunction {
    using Body = std::function<Variant(std::span<const Variant> arguments, EmbeddedReader& reader)>;
    QString name;
    int argumentCount = -1;  // -1 for any number
    Body body;
    bool deterministic = true;  // the same answer within one statement
    // What it gives: ftString, ftInteger, ftFloat or ftDateTime. Decides what "+" means and how fields read.
    TFieldType resultType = ftUnknown;
    // Types of the leading arguments. A text given for ftDateTime arrives as yyyy-mm-dd whatever format it had.
    std::vector<TFieldType> argumentTypes;
    // Stands behind FROM: its answer is a VariantArray, one row an item, in the column VALUE.
    bool isTable = false;
};

// `EXEC name a, b, …`. May write through the driver; rows are given back only by those that have a result.
struct SqlProcedure {
    using Body = std::function<std::unique_ptr<SqlRows>(std::span<const Variant> arguments, SqlDriver& driver,
                                                        EmbeddedReader& reader)>;
    QString name;
    int argumentCount;  // -1 for any number
    Body body;
};

struct DatabaseDefinition {
    QString name;  // "company", "family": the word that a connection string's Definition names
    int version = 1;
    // Statements in the engine's own dialect that make the tables of an empty database. An older file follows them by
    // itself as long as it loses nothing; where values must move or go, each version has statements that lead to the
    // next. These find the new tables and columns there already.
    QString tables;
    std::vector<QString> upgrades;
    // Views, triggers and indexes. They hold no data, so a file whose differ from these gets them anew.
    QString derived;
    std::vector<WritableView> views;
    std::vector<SqlFunction> functions;
    std::vector<SqlProcedure> procedures;
    // Another definition whose file is attached under this word: ZELVAR..TABLE, and its tables by plain name.
    QString attachedAs;
    QString attachedDefinition;
};

// Reads through the connection that runs the statement; texts are in the engine's own dialect and stay prepared.
class EmbeddedReader {
public:
    virtual ~EmbeddedReader() = default;
    virtual std::optional<std::vector<Variant>> Row(const char* text, std::span<const Variant> parameters) = 0;
    virtual void Rows(const char* text, std::span<const Variant> parameters,
                      const std::function<void(std::span<const Variant>)>& each) = 0;
    // Held in memory for all connections of a thread to the same database: the session's company, say. Empty until
    // set. Another thread starts with what was set last and keeps that, so a report that is running does not follow
    // the user into the next company.
    virtual Variant SharedValue(QStringView name) const = 0;
    virtual void SetSharedValue(QStringView name, const Variant& value) = 0;
};

void RegisterDatabaseDefinition(DatabaseDefinition definition);
const DatabaseDefinition* FindDatabaseDefinition(QStringView name);
