#pragma once

#include <QString>
#include <optional>

// A select that has been split at its keywords. The parts are unchanged, except that neither the columns nor the tables
// end in a comment, which could hide text that is added after them.
struct SelectParts {
    QString columns;  // with DISTINCT and TOP
    QString tables;
    QString rest;              // everything after the tables
    bool isListOfRows = true;  // has no groups, no order and no second select, at most a condition
    bool isGrouped = false;
};
// Returns nothing for other statements and for a select without tables. Raises ESqlError when the text is no SQL.
std::optional<SelectParts> SplitSelect(const QString& statement);

// Whether the text can safely be put into brackets as one value. It must be an expression or a sub-select that can't
// end the brackets, however a server reads quotes and comments, and must contain no word that writes. A whole select
// that passes is also a single statement without the brackets. Every query written by a user is checked by this.
bool IsClosedExpression(QStringView text);
