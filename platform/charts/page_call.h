#pragma once

#include <vector>

#include "platform/runtime/text.h"

// The calls that control a dashboard page: Name('text',1.5,true,[…]). They are read as data and never run as a script.

// Returns a text as a literal in single quotes. Quotes inside the text are escaped, so they can't end the literal.
QString ToScriptLiteral(QStringView text);

struct PageValue {
    QString text;  // of a literal, a number or a word
    std::vector<PageValue> items;

    double Number() const { return text.toDouble(); }
    const PageValue& operator[](size_t index) const;  // an empty one beyond the end
};

// Returns the name of the call as `text` and its arguments as `items`. Raises EConvertError if the call can't be read.
PageValue ParsePageCall(QStringView call);
