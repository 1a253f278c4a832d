/*
 * Runs each statement through RecSQL or Execute of a query, which is a temporary one unless the
 * caller passes its own.
 */
#include "framework/data/sql.h"

std::optional<QString> ReadText(const QString& select) {
    TXQuery query(nullptr);
    if (!query.RecSQL(select)) return std::nullopt;
    return query.Field(0)->AsString();
}

double ReadNumber(const QString& select, double withoutRow) {
    TXQuery query(nullptr);
    return ReadNumber(query, select, withoutRow);
}

double ReadNumber(TXQuery& query, const QString& select, double withoutRow) {
    // The substitute is for a missing row only, not for an empty first column.
    return query.RecSQL(select) ? query.Field(0)->AsFloat() : withoutRow;
}

bool HasRow(const QString& select) { return TXQuery(nullptr).RecSQL(select); }

void ExecuteSql(const QString& statement) { TXQuery(nullptr).Execute(statement); }

Rows::Rows(const QString& select) : own_(std::make_unique<TXQuery>(nullptr)), query_(*own_) { query_.RecSQL(select); }
