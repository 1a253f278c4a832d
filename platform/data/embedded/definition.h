#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <span>

#include "platform/data/driver.h"

// Describes an embedded database. The code that knows the tables registers its definition once, at start; the driver
// itself knows no table by name.
// A connection string opens it:
//   Provider=Embedded;Definition=company;Data Source=/home/ayse/ornek.db;User ID=AYSE
// The attached file is in the same folder (ZELVAR.db) unless "Attached Source" names another one. While this connection
// holds the write lock, other users who wait for it are told its "User ID".
// Columns are declared with SQL Server's type names, which decide the types of the fields: char(n), varchar(n), text,
// smallint, int, float, date, datetime, blob. Text columns have COLLATE TRSQL. A key that the database assigns is an
// INTEGER PRIMARY KEY. Dates are stored as yyyy-mm-dd, followed by hh:nn:ss when they have a time.

// A view that statements can also write to; the changes go to its base table.
struct WritableView {
    QString name;       // SICIL
    QString baseTable;  // TBLSICIL
    QString filter;     // condition that uses the view's name as alias; empty for all rows
};

class EmbeddedReader;

// A function callable in statements. It may read through `reader`, never write.
struct SqlFunction {
    using Body = std::function<Variant(std::span<const Variant> arguments, EmbeddedReader& reader)>;
    QString name;
    int argumentCount = -1;  // -1 for any number
    Body body;
    bool deterministic = true;  // returns the same value for the same arguments within one statement
    // The type of the result: ftString, ftInteger, ftFloat or ftDateTime. It decides whether "+" adds or joins, and
    // which type a field has.
    TFieldType resultType = ftUnknown;
    // Types of the first arguments. A text given for an ftDateTime is passed as yyyy-mm-dd, whatever its format was.
    std::vector<TFieldType> argumentTypes;
    // The function is called after FROM. It returns a VariantArray, whose items become rows with one column, VALUE.
    bool isTable = false;
};

// A procedure for `EXEC name a, b, …`. It may write through the driver, and returns null when it has no result.
struct SqlProcedure {
    using Body = std::function<std::unique_ptr<SqlRows>(std::span<const Variant> arguments, SqlDriver& driver,
                                                        EmbeddedReader& reader)>;
    QString name;
    int argumentCount;  // -1 for any number
    Body body;
};

struct DatabaseDefinition {
    QString name;  // the name in a connection string's Definition, such as "company" or "family"
    int version = 1;
    // `tables` creates the tables of an empty database, in the engine's dialect. Older files get new tables, new
    // columns and changed declarations by themselves. When values must be moved or removed, increase `version` and add
    // an element to `upgrades`: the first leads to version 2, and so on. Upgrades find the new tables and columns
    // already there.
    QString tables;
    std::vector<QString> upgrades;
    // Views, triggers and indexes. They hold no data, so they are simply created again when a file has other ones.
    QString derived;
    std::vector<WritableView> views;
    std::vector<SqlFunction> functions;
    std::vector<SqlProcedure> procedures;
    // Another definition, whose file is attached under this name. Statements find its tables as ZELVAR..TABLE or by
    // their plain name.
    QString attachedAs;
    QString attachedDefinition;
};

// Reads through the connection that runs the current statement. The statements are in the engine's own dialect and stay
// prepared.
class EmbeddedReader {
public:
    virtual ~EmbeddedReader() = default;
    virtual std::optional<std::vector<Variant>> Row(const char* text, std::span<const Variant> parameters) = 0;
    virtual void Rows(const char* text, std::span<const Variant> parameters,
                      const std::function<void(std::span<const Variant>)>& each) = 0;
    // A value in memory that all connections of a thread to the same database share, for example the session's company.
    // Empty until it is set. Another thread starts with the values that were set last and then keeps its own. So a
    // running report stays in its company when the user changes to another one.
    virtual Variant SharedValue(QStringView name) const = 0;
    virtual void SetSharedValue(QStringView name, const Variant& value) = 0;
};

void RegisterDatabaseDefinition(DatabaseDefinition definition);
const DatabaseDefinition* FindDatabaseDefinition(QStringView name);
