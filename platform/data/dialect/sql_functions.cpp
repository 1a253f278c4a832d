/*
 * A constant table translates SQL Server's function names into those of the engine, together with
 * the permitted number of arguments, the type of the result and the conversion of each argument.
 * FindServerFunction is the way into it. In the conversion letters, "pnd" for DATEADD describes
 * three arguments one by one, while the single "t" of REPLACE holds for all three of its
 * arguments. Rows marked true at the end are aggregates; ROW_NUMBER, RANK and DENSE_RANK are not
 * marked.
 */
#include "platform/data/dialect/sql_functions.h"

namespace {

using F = ServerFunction;

// The driver itself implements the functions that begin with srv_.
constexpr ServerFunction Functions[] = {
    {u"ISNULL", 2, 2, u"ifnull", F::TypeOfFirst, u"="},
    {u"IFNULL", 2, 2, u"ifnull", F::TypeOfFirst, u"="},
    {u"NVL", 2, 2, u"ifnull", F::TypeOfFirst, u"="},
    {u"COALESCE", 2, -1, u"coalesce", F::CommonTypeOfAll, u"="},
    {u"NULLIF", 2, 2, u"nullif", F::TypeOfFirst, u"="},

    {u"GETDATE", 0, 0, u"srv_now", F::Date, u""},
    {u"DATEADD", 3, 3, u"srv_dateadd", F::Date, u"pnd"},
    {u"DATEDIFF", 3, 3, u"srv_datediff", F::Whole, u"pdd"},
    {u"DATEPART", 2, 2, u"srv_datepart", F::Whole, u"pd"},
    {u"YEAR", 1, 1, u"srv_year", F::Whole, u"d"},
    {u"MONTH", 1, 1, u"srv_month", F::Whole, u"d"},
    {u"DAY", 1, 1, u"srv_day", F::Whole, u"d"},

    {u"ROUND", 2, 2, u"srv_round", F::Number, u"n"},
    {u"ABS", 1, 1, u"abs", F::TypeOfFirst, u"="},
    {u"FLOOR", 1, 1, u"srv_floor", F::Number, u"n"},
    {u"CEILING", 1, 1, u"srv_ceiling", F::Number, u"n"},

    {u"LEN", 1, 1, u"srv_len", F::Whole, u"t"},
    {u"SUBSTRING", 3, 3, u"srv_substring", F::Text, u"tnn"},
    {u"LEFT", 2, 2, u"srv_left", F::Text, u"tn"},
    {u"RIGHT", 2, 2, u"srv_right", F::Text, u"tn"},
    {u"UPPER", 1, 1, u"srv_upper", F::Text, u"t"},
    {u"LOWER", 1, 1, u"srv_lower", F::Text, u"t"},
    {u"LTRIM", 1, 1, u"ltrim", F::Text, u"t"},
    {u"RTRIM", 1, 1, u"rtrim", F::Text, u"t"},
    {u"REPLACE", 3, 3, u"srv_replace", F::Text, u"t"},
    {u"CHARINDEX", 2, 2, u"srv_charindex", F::Whole, u"t"},

    {u"SERVERPROPERTY", 1, 1, u"srv_serverproperty", F::Text, u"t"},
    {u"SCOPE_IDENTITY", 0, 0, u"last_insert_rowid", F::Whole, u""},
    {u"OBJECT_ID", 1, 1, u"srv_object_id", F::Whole, u"t"},

    {u"COUNT", 1, 1, u"count", F::Whole, u"*", true},
    {u"SUM", 1, 1, u"sum", F::TypeOfFirst, u"n", true},
    {u"TOTAL", 1, 1, u"total", F::Number, u"n", true},
    {u"AVG", 1, 1, u"avg", F::TypeOfFirst, u"n", true},
    {u"MIN", 1, 1, u"min", F::TypeOfFirst, u"*", true},
    {u"MAX", 1, 1, u"max", F::TypeOfFirst, u"*", true},
    {u"ROW_NUMBER", 0, 0, u"row_number", F::Whole, u""},
    {u"RANK", 0, 0, u"rank", F::Whole, u""},
    {u"DENSE_RANK", 0, 0, u"dense_rank", F::Whole, u""},
};

}  // namespace

// Scans the table from the top, so the first row with a matching name wins. The pointer refers to
// the constant table, so it stays valid and must not be freed.
const ServerFunction* FindServerFunction(QStringView name) {
    for (const ServerFunction& function : Functions)
        if (SameName(name, QStringView(function.name))) return &function;
    // Null tells the caller that the table has no such function.
    return nullptr;
}
