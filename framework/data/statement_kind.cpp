#include "framework/data/statement_kind.h"

#include <algorithm>

#include "platform/data/sql_quotes.h"

namespace {

// Splits a statement into words and skips the quotes and comments of every supported database. It raises no errors,
// because the database reports faulty statements itself.
class Words {
public:
    explicit Words(QStringView text) : text_(text) {}

    // Returns the next word, including dots, or the next semicolon. At the end it returns an empty text.
    QStringView Next() {
        while (place_ < text_.size()) {
            const QStringView rest = text_.sliced(place_);
            const qsizetype length = std::find_if_not(rest.begin(), rest.end(), IsNameCharacter) - rest.begin();
            place_ += std::max<qsizetype>(length, 1);
            if (length > 0) return rest.first(length);
            if (rest[0] == u';') return rest.first(1);
            if (rest[0] == u'(') ++depth_;
            if (rest[0] == u')') --depth_;
            place_ += std::max<qsizetype>(SkipQuotedOrComment(rest, 0) - 1, 0);
        }
        return {};
    }
    bool IsInBrackets() const { return depth_ > 0; }

private:
    static bool IsNameCharacter(QChar c) { return c.isLetterOrNumber() || QStringView(u"_#@:.").contains(c); }

    QStringView text_;
    qsizetype place_ = 0;
    int depth_ = 0;
};

bool IsAnyOf(QStringView word, std::initializer_list<QStringView> words) {
    return std::ranges::any_of(words, [word](QStringView each) { return SameName(word, each); });
}

bool OnlyIdentifiesUser(QStringView procedure) {
    return procedure.contains(u"ZELSES", Qt::CaseInsensitive) ||
           IsAnyOf(procedure, {u"ZSP_SETQUERYINFO", u"SP_SET_SESSION_CONTEXT"});
}

}  // namespace

bool ReturnsRows(QStringView text) {
    Words words(text);
    QStringView word = words.Next();
    if (IsAnyOf(word, {u"SELECT", u"WITH"})) return true;
    for (bool inserts = false; !word.isEmpty(); word = words.Next()) {
        if (words.IsInBrackets()) continue;
        if (IsAnyOf(word, {u"CREATE", u"ALTER"})) return false;
        if (SameName(word, u"SELECT") && !inserts) return true;
        if (IsAnyOf(word, {u"INSERT", u"VALUES", u";"})) inserts = SameName(word, u"INSERT");
    }
    // A procedure call that returns rows says so by the comment "-- SELECT". Inside a quoted value these letters don't
    // count.
    const qsizetype mark = text.indexOf(u"-- SELECT", 0, Qt::CaseInsensitive);
    return mark >= 0 && MaskTextsAndComments(text.toString())[mark] == u' ';
}

bool ChangesData(QStringView text) {
    Words words(text);
    for (QStringView word = words.Next(); !word.isEmpty(); word = words.Next()) {
        if (IsAnyOf(word, {u"EXEC", u"EXECUTE", u"CALL"})) {
            if (!OnlyIdentifiesUser(words.Next())) return true;
        } else if (word.startsWith(u"ZSP_", Qt::CaseInsensitive)) {  // an Oracle block calls it without EXEC
            if (!OnlyIdentifiesUser(word)) return true;
        } else if (IsAnyOf(word, {u"INSERT", u"INTO", u"UPDATE", u"DELETE", u"MERGE", u"TRUNCATE", u"CREATE", u"ALTER",
                                  u"DROP"})) {
            do word = words.Next();
            while (IsAnyOf(word, {u"INTO", u"FROM", u"TABLE"}));
            if (!word.startsWith(u'#')) return true;  // temporary tables don't count
        }
    }
    return false;
}
