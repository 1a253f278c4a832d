#pragma once

#include "platform/runtime/text.h"

// What in a statement is no code: texts, quoted names and comments. Whoever searches or rewrites a statement asks
// here, for one who mistakes where a text ends turns the next value into SQL. Nothing raises: what is left open
// reaches to the end, and is for the database to refuse.

// Where the one that begins here ends; `place` itself when none begins.
qsizetype SkipQuotedOrComment(QStringView statement, qsizetype place);

// The statement with its positions kept: blanks for comments, and "_" for what stands between quotes or brackets.
QString MaskTextsAndComments(QString statement);
