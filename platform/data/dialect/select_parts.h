#pragma once

#include <QString>
#include <optional>

// A select taken apart at its keywords. The parts stand as they do in the statement.
struct SelectParts {
    QString columns;  // with DISTINCT and TOP
    QString tables;
    QString rest;              // what follows the tables
    bool isListOfRows = true;  // at most a condition follows: no groups, no order, no second select
};
// Nothing for other statements, and for a select without tables. Raises ESqlError for what is no SQL.
std::optional<SelectParts> TakeSelectApart(const QString& statement);

// Whether the text, put into brackets, stays inside them: one expression or sub-select without comments.
bool IsClosedExpression(QStringView text);
