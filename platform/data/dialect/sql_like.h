#pragma once

#include <optional>
#include <vector>

#include "platform/runtime/text.h"

// The pattern of a LIKE: % stands for any text, _ for any character, [a-f] and [^0-9] for one character of a set.
// Letters are compared as everywhere in the database. Blanks at the end of the text are ignored.
class SqlPattern {
public:
    explicit SqlPattern(QStringView pattern, QChar escape = {});
    bool Matches(QStringView text) const;

private:
    struct Piece {
        enum Kind { AnyCharacter, AnyText, Letter, Set } kind;
        QChar letter;  // its weight in the database's sort order
        std::vector<std::pair<QChar, QChar>> ranges;
        bool inverted = false;

        bool Accepts(QChar weight) const;
    };
    std::vector<Piece> pieces_;
};
