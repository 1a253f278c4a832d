#pragma once

#include "platform/runtime/text.h"

// An error's text in two parts: what the clerk is told, and what he passes on to whoever helps him.
struct ErrorText {
    QString plain;
    QString details;                    // the whole text; empty when it says no more
    bool detailsAddOnlyOrigin = false;  // all that the details say beside it is which library raised it
};

// Statements, a database's own words and the library's path are details. Takes texts, not exceptions: on its way up an
// error is often put behind the name of an employee and raised again.
ErrorText SplitErrorText(const QString& text);

// Whoever puts a statement into an error's text says so: nothing in the text tells where it ends.
void MarkAsErrorDetail(const QString& part);
