#pragma once

#include "platform/runtime/text.h"

// A list of values travels through edits and filters between two marks that nobody can type: CR "(" and ")" CR.

QString MarkParenLines(const QString& values);
QString StripParenLines(const QString& text);
// As it stands behind IN. A text without both marks stays as it is.
QString WrapParenLines(const QString& text);
// A list stays; anything else becomes one literal.
QString QuoteFilterValue(const QString& text);
