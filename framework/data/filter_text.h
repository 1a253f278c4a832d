#pragma once

#include "platform/runtime/text.h"

// Edits and filters enclose a list of values in two marks that nobody can type: CR "(" and ")" CR.

QString MarkParenLines(const QString& values);
QString StripParenLines(const QString& text);
// Replaces the marks by parentheses, as IN needs them. Returns any other text unchanged.
QString WrapParenLines(const QString& text);
// Returns a marked list unchanged, and any other text as a quoted SQL literal.
QString QuoteFilterValue(const QString& text);
