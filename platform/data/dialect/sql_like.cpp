/*
 * A LIKE pattern is compiled once into pieces and can then be matched against many texts. Pattern
 * and text are both turned into sort weights first, so that letters and the bounds of ranges
 * compare in the database's order. The code relies on one weight per character, because it uses
 * the same index for a text and its weights.
 */
#include "platform/data/dialect/sql_like.h"

#include <algorithm>

namespace {

// Returns each character's weight in the database's sort order. DatabaseKey removes blanks at the end; the "|" prevents
// that.
QString WeightsOf(QStringView text) {
    QString weights = DatabaseKey(text.toString() + u'|');
    weights.chop(1);
    return weights;
}

}  // namespace

SqlPattern::SqlPattern(QStringView pattern, QChar escape) {
    const QString weights = WeightsOf(pattern);
    for (qsizetype i = 0; i < pattern.size(); ++i) {
        // The search starts at i + 2, so a set holds at least one character and `[]a]` contains a
        // closing bracket. Without a closing bracket, `[` is an ordinary letter.
        const qsizetype closing = pattern[i] == u'[' ? pattern.indexOf(u']', i + 2) : -1;
        // Tested before the wildcards, so that an escaped one becomes a plain letter.
        if (!escape.isNull() && pattern[i] == escape && i + 1 < pattern.size()) {
            pieces_.push_back({Piece::Letter, weights[++i]});
        } else if (pattern[i] == u'%') {
            pieces_.push_back({Piece::AnyText});
        } else if (pattern[i] == u'_') {
            pieces_.push_back({Piece::AnyCharacter});
        } else if (closing > 0) {
            Piece set{Piece::Set};
            qsizetype at = i + 1;
            if (pattern[at] == u'^') {
                set.inverted = true;
                ++at;
            }
            while (at < closing) {
                // A hyphen forms a range only with a character on both sides; `[a-]` accepts a or
                // a hyphen.
                const bool range = at + 2 < closing && pattern[at + 1] == u'-';
                set.ranges.emplace_back(weights[at], weights[range ? at + 2 : at]);
                at += range ? 3 : 1;
            }
            pieces_.push_back(std::move(set));
            i = closing;
        } else {
            pieces_.push_back({Piece::Letter, weights[i]});
        }
    }
}

// AnyText never arrives here, because Matches handles it first.
bool SqlPattern::Piece::Accepts(QChar weight) const {
    if (kind == AnyCharacter) return true;
    if (kind == Letter) return letter == weight;
    const bool inside = std::any_of(ranges.begin(), ranges.end(),
                                    [&](const auto& range) { return range.first <= weight && weight <= range.second; });
    return inside != inverted;
}

bool SqlPattern::Matches(QStringView text) const {
    static const QChar blank = WeightsOf(u" ")[0];
    const QString weights = WeightsOf(text);
    const qsizetype length = weights.size();
    qsizetype at = 0;
    size_t piece = 0;
    // The position of the last % in the pattern, and the end of the text that it covers so far.
    std::optional<size_t> lastPercent;
    qsizetype endOfPercent = 0;
    for (;;) {
        if (piece < pieces_.size() && pieces_[piece].kind == Piece::AnyText) {
            lastPercent = piece++;
            endOfPercent = at;
            continue;
        }
        if (piece == pieces_.size()) {
            const auto rest = QStringView(weights).sliced(at);
            if (std::all_of(rest.begin(), rest.end(), [](QChar c) { return c == blank; })) return true;
        } else if (at < length && pieces_[piece].Accepts(weights[at])) {
            ++at;
            ++piece;
            continue;
        }
        // After a mismatch, the last % takes one more character and matching resumes behind it.
        // For `%ab` and `aab`, the first try fails at index 1, then % covers one a and the rest
        // fits. Earlier % signs need no second try.
        if (!lastPercent || endOfPercent == length) return false;
        at = ++endOfPercent;
        piece = *lastPercent + 1;
    }
}
