#pragma once

#include <QString>
#include <optional>

// A select taken apart at its keywords. The parts stand as they do in the statement, but none ends in a comment,
// which would swallow what is written behind it.
struct SelectParts {
    QString columns;  // with DISTINCT and TOP
    QString tables;
    QString rest;              // what follows the tables
    bool isListOfRows = true;  // at most a condition follows: no groups, no order, no second select
    bool isGrouped = false;
};
// Nothing for other statements, and for a select without tables. Raises ESqlError for what is no SQL.
std::optional<SelectParts> SplitSelect(const QString& statement);

// Whether the text, put into brackets, is one value that is read and nothing else: an expression or sub-select that
// stays inside them, however a server reads quotes and comments, and that names nothing that writes. A whole select
// that passes is one statement also without the brackets. Every query that a user wrote is held to this.
bool IsClosedExpression(QStringView text);
