#pragma once

#include <optional>

#include "framework/data/xquery.h"
#include "framework/foundation/sql_text.h"

// Short forms for the usual queries. Use Sql() to build a statement that contains values.

// Return the first column of the first row. Without a row they return nothing, or `withoutRow`.
std::optional<QString> ReadText(const QString& select);
double ReadNumber(const QString& select, double withoutRow = 0);
double ReadNumber(TXQuery& query, const QString& select, double withoutRow = 0);

bool HasRow(const QString& select);
void ExecuteSql(const QString& statement);

// The rows of a select, one after the other:
//
//     for (const TXQuery& row : Rows(Sql(u"SELECT * FROM SICIL WHERE GRUP = %1", group))) …
class Rows {
public:
    explicit Rows(const QString& select);
    explicit Rows(TXQuery& open) : query_(open) {}  // begins at the query's current row

    struct End {};
    struct Position {
        TXQuery& query;
        TXQuery& operator*() const { return query; }
        void operator++() { query.Next(); }
        bool operator!=(End) const { return query.Found() && !query.Eof(); }
    };
    Position begin() { return {query_}; }
    End end() { return {}; }

private:
    std::unique_ptr<TXQuery> own_;
    TXQuery& query_;
};
