#pragma once

#include "platform/runtime/text.h"

// These functions find the parts of a statement that are not code: texts, quoted names and comments. Use them to search
// or change a statement, because a mistake about where a text ends turns the next value into SQL. They raise no errors:
// an unclosed part extends to the end of the statement, and the database refuses it.

// Returns the end of the text, quoted name or comment that begins at `place`, or `place` itself when none begins there.
qsizetype SkipQuotedOrComment(QStringView statement, qsizetype place);

// Returns the statement with blanks in place of comments, and "_" in place of everything between quotes or brackets.
// All positions stay the same.
QString MaskTextsAndComments(QString statement);
