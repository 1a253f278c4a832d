#pragma once

#include <vector>

#include "platform/runtime/text.h"

// The calls by which a dashboard page is driven: Name('text',1.5,true,[…]). They are read as data; nothing is run.

// In single quotes, so that nothing in the text can end it.
QString ToScriptLiteral(QStringView text);

struct PageValue {
    QString text;  // of a literal, a number or a word
    std::vector<PageValue> items;

    double Number() const { return text.toDouble(); }
    const PageValue& operator[](size_t index) const;  // an empty one beyond the end
};

// The name is its text and the arguments are its items. Raises EConvertError.
PageValue ParsePageCall(QStringView call);
