#pragma once

#include "platform/runtime/text.h"

// An error's text in two parts: what the clerk reads, and the details that he passes on to whoever helps him.
struct ErrorText {
    QString plain;
    QString details;                    // the whole text; empty when `plain` already has all of it
    bool detailsAddOnlyOrigin = false;  // the details only add which library raised the error
};

// Separates SQL statements, messages of the database and the library's path from an error's text. The parameter is a
// text and not an exception, because callers often put an employee's name before an error and raise it again.
ErrorText SplitErrorText(const QString& text);

// Marks a part of an error's text as detail. Call it for every SQL statement that you put into such a text, because
// nothing in the text tells where the statement ends.
void MarkAsErrorDetail(const QString& part);
