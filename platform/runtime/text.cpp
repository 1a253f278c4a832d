/*
 * Compares and changes text by three sets of rules: ASCII names, the Turkish alphabet and the
 * database's sort order. Turkish and database comparisons share one table of weights, built on
 * first use, in which both cases of a letter weigh the same. The database forms drop trailing
 * blanks first and exist for UTF-16 and, decoded on the fly, for UTF-8. DatabaseKey() writes the
 * same weights into a string, so equal keys mean equal texts. Case changes work unit by unit and
 * keep the length of a text.
 */
#include "platform/runtime/text.h"

#include <array>
#include <utility>

namespace {

char16_t LowerTurkishCharacter(char16_t c) {
    if (c == u'I') return u'ı';
    if (c == u'İ') return u'i';
    if (c < 0x80) return c >= u'A' && c <= u'Z' ? char16_t(c + 32) : c;
    // A small letter that doesn't fit one UTF-16 unit is not used, so the length stays the same.
    return QChar::toLower(c) < 0x10000 ? char16_t(QChar::toLower(c)) : c;
}

char16_t UpperTurkishCharacter(char16_t c) {
    if (c == u'i') return u'İ';
    if (c == u'ı') return u'I';
    if (c < 0x80) return c >= u'a' && c <= u'z' ? char16_t(c - 32) : c;
    const char32_t upper = QChar::toUpper(c);
    return QChar::toLower(upper) == c ? char16_t(upper) : c;  // keeps "µ", whose capital has another small letter
}

// The letters in the order of the Turkish alphabet, each followed by its accented forms. Signs and digits come before
// them.
constexpr char16_t SortedLetters[] =
    u"aáàâäãåăąæbcćčçdďđeéèêëęěfgğhıiíìîïjklĺľłmnńňñoóòôõőøöpqrŕřsśšşßtťţuúùûůűüvwxyýÿzźżž";

// The database's sort order as a number for each character. Both cases of a letter have the same number.
struct Weights {
    static constexpr int Count = 0x180;
    std::array<char16_t, Count> byCharacter{};

    Weights() {
        // Numbering starts at 1 because 0 marks a character without a weight in the last loop.
        char16_t next = 1;
        for (int c = 0; c < Count; ++c) {
            const bool digit = c >= '0' && c <= '9';
            const bool known = std::u16string_view(SortedLetters).find(LowerTurkishCharacter(char16_t(c))) !=
                               std::u16string_view::npos;
            const bool lower = LowerTurkishCharacter(char16_t(c)) == c;
            // Signs and letters outside the alphabet string are numbered here in code order.
            // Capitals are left out and get their weight at the end.
            if (!digit && !known && lower) byCharacter[size_t(c)] = next++;
        }
        for (int c = '0'; c <= '9'; ++c) byCharacter[size_t(c)] = next++;
        // The letter itself is the index, so every letter in the string must lie below Count.
        for (const char16_t c : std::u16string_view(SortedLetters)) byCharacter[c] = next++;
        for (int c = 0; c < Count; ++c)
            if (!byCharacter[size_t(c)]) byCharacter[size_t(c)] = byCharacter[LowerTurkishCharacter(char16_t(c))];
    }
    char16_t operator()(char16_t c) const {
        // Beyond the table the small letter's code serves as the weight. It is raised to at least
        // Count, because a few such characters have a small letter inside the table and would
        // otherwise mix with its weights.
        return c < Count ? byCharacter[c] : std::max<char16_t>(LowerTurkishCharacter(c), Count);
    }
};

const Weights& DatabaseWeights() {
    static const Weights weights;
    return weights;
}

int CompareWeights(QStringView a, QStringView b) {
    const Weights& weight = DatabaseWeights();
    const qsizetype common = std::min(a.size(), b.size());
    for (qsizetype i = 0; i < common; ++i) {
        const char16_t left = a[i].unicode();
        const char16_t right = b[i].unicode();
        if (left == right) continue;
        if (const int order = int(weight(left)) - int(weight(right))) return order;
    }
    // With equal weights up to the shorter end, the longer text comes later. Zero therefore
    // implies equal lengths.
    return a.size() == b.size() ? 0 : a.size() < b.size() ? -1 : 1;
}

QStringView WithoutBlanksAtEnd(QStringView text) {
    while (!text.isEmpty() && text.back() == u' ') text.chop(1);
    return text;
}

// Reads a UTF-8 text as UTF-16 units, because the weights are defined for those.
class Utf8Units {
public:
    // Cutting blanks on bytes is enough, since the byte of a blank doesn't occur inside a longer
    // UTF-8 sequence.
    explicit Utf8Units(QUtf8StringView text) : at_(text.data()), end_(at_ + text.size()) {
        while (end_ > at_ && end_[-1] == ' ') --end_;
    }
    bool AtEnd() const { return at_ == end_ && !pendingLowSurrogate_; }
    char16_t Next() {
        // Zero can mean that nothing is pending, because a low surrogate is never zero.
        if (pendingLowSurrogate_) return std::exchange(pendingLowSurrogate_, char16_t(0));
        const auto lead = static_cast<unsigned char>(*at_++);
        // ASCII passes through as it is, and so does a continuation byte without a lead.
        if (lead < 0xC0) return lead;
        const int more = lead >= 0xF0 ? 3 : lead >= 0xE0 ? 2 : 1;
        // Keeps the payload bits of the lead byte: five, four or three for one, two or three
        // further bytes. The bytes E2 82 AC give 2, then 0x82, then 0x20AC, the euro sign.
        char32_t c = lead & (0x3F >> more);
        // The check against the end keeps a sequence that was cut off from reading past the text.
        for (int i = 0; i < more && at_ != end_; ++i) c = c << 6 | (static_cast<unsigned char>(*at_++) & 0x3F);
        if (c < 0x10000) return char16_t(c);
        pendingLowSurrogate_ = QChar::lowSurrogate(c);
        return QChar::highSurrogate(c);
    }

private:
    const char* at_;
    const char* end_;
    char16_t pendingLowSurrogate_ = 0;
};

char16_t LowerAsciiCharacter(char16_t c) { return c >= u'A' && c <= u'Z' ? char16_t(c + 32) : c; }

}  // namespace

bool SameName(QStringView a, QStringView b) {
    // Folding ASCII case doesn't change the length, so texts of different length can't match.
    if (a.size() != b.size()) return false;
    for (qsizetype i = 0; i < a.size(); ++i)
        if (a[i] != b[i] && LowerAsciiCharacter(a[i].unicode()) != LowerAsciiCharacter(b[i].unicode())) return false;
    return true;
}

QString UpperAscii(QString text) {
    const auto isSmall = [](QChar c) { return c >= u'a' && c <= u'z'; };
    // The const iterators matter: begin() on a shared QString would detach it and make the copy.
    if (std::none_of(text.cbegin(), text.cend(), isSmall)) return text;  // without copying it
    for (QChar& c : text)
        if (isSmall(c)) c = QChar(char16_t(c.unicode() - 32));
    return text;
}

QString LowerAscii(QString text) {
    for (QChar& c : text) c = QChar(LowerAsciiCharacter(c.unicode()));
    return text;
}

// Fills %s and %d alike with the next value, in order, and turns %% into a percent sign. A
// placeholder stays as written once the values run out: "%d%% %s" with the single value 5 gives
// "5% %s". Inserted values aren't searched for placeholders.
QString FormatText(const QString& pattern, const QStringList& values) {
    QString text;
    qsizetype next = 0;
    for (qsizetype at = 0; at < pattern.size(); ++at) {
        const QChar kind = pattern[at] == u'%' && at + 1 < pattern.size() ? pattern[at + 1] : QChar();
        if ((kind == u's' || kind == u'd') && next < values.size())
            text += values[next++];
        else if (kind == u'%')
            text += u'%';
        else {
            text += pattern[at];
            continue;
        }
        // Skips the character after the percent sign, which has been used up.
        ++at;
    }
    return text;
}

QString UpperTurkish(QStringView text) {
    QString result = text.toString();
    for (QChar& c : result) c = QChar(UpperTurkishCharacter(c.unicode()));
    return result;
}

QString LowerTurkish(QStringView text) {
    QString result = text.toString();
    for (QChar& c : result) c = QChar(LowerTurkishCharacter(c.unicode()));
    return result;
}

int CompareTurkish(QStringView a, QStringView b) {
    if (const int order = CompareWeights(a, b)) return order;
    // Equal weights guarantee equal lengths, so indexing b is within bounds. The first differing
    // character breaks the tie, a small letter going first.
    for (qsizetype i = 0; i < a.size(); ++i)
        if (a[i] != b[i]) return a[i].isLower() ? -1 : 1;
    return 0;
}

int CompareTurkishIgnoringCase(QStringView a, QStringView b) { return CompareWeights(a, b); }

int CompareAsDatabase(QStringView a, QStringView b) {
    return CompareWeights(WithoutBlanksAtEnd(a), WithoutBlanksAtEnd(b));
}

// Gives the same order as the UTF-16 form without building a QString, because the weights are
// looked up for the same units.
int CompareAsDatabase(QUtf8StringView a, QUtf8StringView b) {
    const Weights& weight = DatabaseWeights();
    Utf8Units left(a);
    Utf8Units right(b);
    while (!left.AtEnd() && !right.AtEnd()) {
        const char16_t l = left.Next();
        const char16_t r = right.Next();
        if (l == r) continue;
        if (const int order = int(weight(l)) - int(weight(r))) return order;
    }
    // Gives -1 if only the left text has ended, 1 if only the right one has, and 0 if both have.
    return int(right.AtEnd()) - int(left.AtEnd());
}

// Replaces each character by its weight after dropping trailing blanks, so "ALİ " and "ali" give
// the same three units. The result is meant for comparing keys with each other and isn't readable
// text.
QString DatabaseKey(QStringView text) {
    const Weights& weight = DatabaseWeights();
    QString key = WithoutBlanksAtEnd(text).toString();
    for (QChar& c : key) c = QChar(weight(c.unicode()));
    return key;
}
