#pragma once

#include <optional>
#include <vector>

#include "platform/runtime/text.h"

// The pattern of a LIKE: % for anything, _ for one character, [a-f] and [^0-9] for one of a set. Letters compare as
// everywhere in the database; blanks at the end of the text do not count.
class SqlPattern {
public:
    explicit SqlPattern(QStringView pattern, QChar escape = {});
    bool Matches(QStringView text) const;

private:
    struct Piece {
        enum Kind { AnyCharacter, AnyText, Letter, Set } kind;
        QChar letter;  // its weight
        std::vector<std::pair<QChar, QChar>> ranges;
        bool inverted = false;

        bool Accepts(QChar weight) const;
    };
    std::vector<Piece> pieces_;
};
