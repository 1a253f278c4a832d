#include "platform/data/sql_quotes.h"

#include <algorithm>

qsizetype SkipQuotedOrComment(QStringView statement, qsizetype place) {
    const QChar c = statement[place];
    const auto isAt = [statement](qsizetype at, char16_t sign) {
        return at < statement.size() && statement[at] == sign;
    };
    const auto findEndAfter = [statement](QChar mark, qsizetype from) {
        const qsizetype found = statement.indexOf(mark, from);
        return found < 0 ? statement.size() : found + 1;
    };
    if (c == u'\'' || c == u'"' || c == u'[') {
        const char16_t closing = c == u'[' ? u']' : c.unicode();
        do place = findEndAfter(closing, place + 1);
        while (isAt(place, closing));  // a doubled closing quote is part of the text
        return place;
    }
    if (c == u'-' && isAt(place + 1, u'-')) return findEndAfter(u'\n', place);
    if (c != u'/' || !isAt(place + 1, u'*')) return place;
    // Comments may be nested.
    int depth = 0;
    do {
        if (statement.sliced(place).startsWith(u"/*"))
            ++depth, place += 2;
        else if (statement.sliced(place).startsWith(u"*/"))
            --depth, place += 2;
        else
            ++place;
    } while (depth > 0 && place < statement.size());
    return place;
}

QString MaskTextsAndComments(QString statement) {
    char16_t* const letters = reinterpret_cast<char16_t*>(statement.data());
    const qsizetype size = statement.size();
    for (qsizetype place = 0; place < size; ++place) {
        const char16_t c = letters[place];
        const bool mayBeComment = c == u'-' || c == u'/';
        if (!mayBeComment && c != u'\'' && c != u'"' && c != u'[') continue;
        const qsizetype end = SkipQuotedOrComment(statement, place);
        if (end == place) continue;
        if (mayBeComment)
            std::fill(letters + place, letters + end, u' ');
        else if (end > place + 1)
            std::fill(letters + place + 1, letters + end - 1, u'_');
        place = end - 1;
    }
    return statement;
}
