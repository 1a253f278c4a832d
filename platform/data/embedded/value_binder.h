#pragma once

#include <span>

#include "platform/data/dialect/sql_dates.h"
#include "platform/data/dialect/sql_token.h"
#include "platform/data/dialect/sql_writer.h"

struct sqlite3_stmt;

// Binds the values of one run to a translated statement: the literals of its text and the caller's parameters, each
// converted to the type that is needed at its place.
class ValueBinder {
public:
    ValueBinder(QStringView text, std::span<const SqlToken> literals, std::span<const Variant> parameters,
                const SqlDateOrder& order)
        : text_(text), literals_(literals), parameters_(parameters), order_(order) {}

    void Bind(sqlite3_stmt* statement, const std::vector<SqlBinding>& bindings) const;
    // Returns the value of a procedure's argument.
    Variant ValueOf(const SqlNode& argument) const;

private:
    Variant Literal(int index) const;
    const Variant& Parameter(int index) const;
    Variant ConvertForBinding(const Variant& value, const SqlBinding& binding) const;
    Variant ToDate(const Variant& value, const SqlBinding& binding) const;
    Variant ToNumber(const Variant& value, const SqlBinding& binding) const;
    Variant ToText(const Variant& value, const SqlBinding& binding) const;

    QStringView text_;
    std::span<const SqlToken> literals_;
    std::span<const Variant> parameters_;
    const SqlDateOrder& order_;  // a reference, because a batch may change the order
};
