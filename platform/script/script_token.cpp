/*
 * Cuts the text of a script into tokens in one pass from front to back. For each token, Tokenizer
 * skips blanks, comments and continued lines, notes the position, and lets the first character
 * choose the method that reads the rest. Text that cannot be read becomes a Fault token and the
 * pass goes on behind it, so the caller always gets a list that closes with End. Reserved words
 * are found by their folded name, and FoldName and SameScriptName apply the same rule for case to
 * names elsewhere.
 */
#include "platform/script/script_token.h"

#include <cmath>
#include <unordered_map>

#include "platform/script/script_text.h"

namespace {

constexpr int MaxNameLength = 255;

bool IsDigit(QChar c) { return c >= u'0' && c <= u'9'; }
// Letters beyond ASCII may start a name, so Turkish names work. Digits and the underscore may only
// follow.
bool IsNameStart(QChar c) {
    return (c >= u'a' && c <= u'z') || (c >= u'A' && c <= u'Z') || (c.unicode() > 127 && c.isLetter());
}
bool IsNamePart(QChar c) { return IsNameStart(c) || IsDigit(c) || c == u'_'; }
// Counts the byte order mark as a blank, so a script may begin with one.
bool IsBlank(QChar c) { return c == u' ' || c == u'\t' || c == u'\v' || c == u'\f' || c == QChar(0xFEFF); }
bool IsLineEnd(QChar c) { return c == u'\n' || c == u'\r'; }

// Expects a name that went through FoldName; "If" as written would not be found.
ScriptToken::Word FindReservedWord(const QString& folded) {
    using W = ScriptToken::Word;
    static const std::unordered_map<QString, W> words = {
        {u"and"_s, W::And},           {u"byref"_s, W::ByRef}, {u"byval"_s, W::ByVal},
        {u"call"_s, W::Call},         {u"case"_s, W::Case},   {u"class"_s, W::Class},
        {u"const"_s, W::Const},       {u"dim"_s, W::Dim},     {u"do"_s, W::Do},
        {u"each"_s, W::Each},         {u"else"_s, W::Else},   {u"elseif"_s, W::ElseIf},
        {u"empty"_s, W::Empty},       {u"end"_s, W::End},     {u"eqv"_s, W::Eqv},
        {u"exit"_s, W::Exit},         {u"false"_s, W::False}, {u"for"_s, W::For},
        {u"function"_s, W::Function}, {u"goto"_s, W::GoTo},   {u"if"_s, W::If},
        {u"imp"_s, W::Imp},           {u"in"_s, W::In},       {u"is"_s, W::Is},
        {u"loop"_s, W::Loop},         {u"me"_s, W::Me},       {u"mod"_s, W::Mod},
        {u"new"_s, W::New},           {u"next"_s, W::Next},   {u"not"_s, W::Not},
        {u"nothing"_s, W::Nothing},   {u"null"_s, W::Null},   {u"on"_s, W::On},
        {u"option"_s, W::Option},     {u"or"_s, W::Or},       {u"private"_s, W::Private},
        {u"public"_s, W::Public},     {u"redim"_s, W::ReDim}, {u"resume"_s, W::Resume},
        {u"select"_s, W::Select},     {u"set"_s, W::Set},     {u"sub"_s, W::Sub},
        {u"then"_s, W::Then},         {u"to"_s, W::To},       {u"true"_s, W::True},
        {u"until"_s, W::Until},       {u"wend"_s, W::Wend},   {u"while"_s, W::While},
        {u"with"_s, W::With},         {u"xor"_s, W::Xor},
    };
    const auto found = words.find(folded);
    return found == words.end() ? W::None : found->second;
}

class Tokenizer {
public:
    explicit Tokenizer(QStringView source) : source_(source) {}

    // Can run only once, since it moves the tokens out. The loop ends because each token except
    // End takes at least one character.
    std::vector<ScriptToken> Run() {
        do {
            const bool blank = SkipBlanks();
            tokenStart_ = at_;
            // The token is added before it is read, so ReadName finds its predecessor at size() -
            // 2. Nothing else is added while it is read, which keeps the reference to back()
            // valid.
            tokens_.push_back({.blankBefore = blank, .place = {line_, int(at_ - lineStart_) + 1}});
            ReadToken(tokens_.back());
        } while (tokens_.back().kind != ScriptToken::Kind::End);
        return std::move(tokens_);
    }

private:
    // Gives a null character beyond the end, which belongs to no class of characters, so callers
    // may look ahead without a check. A null character can also stand in the source, so the end
    // itself is tested with AtEnd.
    QChar Peek(qsizetype ahead = 0) const { return at_ + ahead < source_.size() ? source_[at_ + ahead] : QChar(); }
    bool AtEnd() const { return at_ >= source_.size(); }

    // Skips blanks, comments and the ends of continued lines. Returns whether there were any.
    bool SkipBlanks() {
        const qsizetype from = at_;
        // A comment stops before its line end, which then still becomes a NewLine token. A
        // continuation takes its line end along, so the statement goes on.
        while (!AtEnd()) {
            if (IsBlank(Peek()))
                ++at_;
            else if (Peek() == u'\'')
                SkipLine();
            else if (Peek() != u'_' || !SkipContinuation())
                break;
        }
        return at_ != from;
    }

    void SkipLine() {
        while (!AtEnd() && !IsLineEnd(Peek())) ++at_;
    }

    // Accepts an underscore followed by nothing but blanks up to the line end or the end of the
    // script. Otherwise at_ stays put, and the underscore is later read as an invalid character.
    bool SkipContinuation() {
        qsizetype end = at_ + 1;
        while (end < source_.size() && IsBlank(source_[end])) ++end;
        if (end < source_.size() && !IsLineEnd(source_[end])) return false;
        at_ = end;
        if (!AtEnd()) SkipLineEnd();
        return true;
    }

    void SkipLineEnd() {
        // A carriage return with a line feed is one line end; counting both would make later line
        // numbers too high.
        at_ += Peek() == u'\r' && Peek(1) == u'\n' ? 2 : 1;
        ++line_;
        lineStart_ = at_;
    }

    void ReadToken(ScriptToken& token) {
        const QChar c = Peek();
        // The kind of a new token is already End.
        if (AtEnd()) return;
        if (IsLineEnd(c)) {
            token.kind = ScriptToken::Kind::NewLine;
            SkipLineEnd();
        } else if (IsNameStart(c)) {
            ReadName(token);
        } else if (IsDigit(c) || (c == u'.' && IsDigit(Peek(1)))) {
            ReadNumber(token);
        } else if (c == u'"') {
            ReadText(token);
        } else if (c == u'#') {
            ReadDate(token);
        } else if (c == u'[') {
            ReadBracketedName(token);
        } else if (c != u'&' || !ReadBasedNumber(token)) {
            ReadSign(token);
        }
    }

    void ReadName(ScriptToken& token) {
        while (IsNamePart(Peek())) ++at_;
        token.text = source_.sliced(tokenStart_, at_ - tokenStart_).toString();
        const QString folded = FoldName(token.text);
        // After a dot each word is a plain name, so members may be called Next or Rem.
        const bool isMember = tokens_.size() > 1 && tokens_[tokens_.size() - 2].kind == ScriptToken::Kind::Dot;
        // Rem turns the rest of the line into a comment. The same token is then read again at the
        // line end and becomes NewLine or End, but keeps the place where Rem stood.
        if (folded == u"rem" && !isMember) {
            SkipLine();
            SkipBlanks();
            tokenStart_ = at_;
            token.text.clear();
            return ReadToken(token);
        }
        token.kind = ScriptToken::Kind::Name;
        if (token.text.size() > MaxNameLength) return Fail(token, ScriptFault::NameTooLong);
        token.word = isMember ? ScriptToken::Word::None : FindReservedWord(folded);
        if (token.word != ScriptToken::Word::None) token.kind = ScriptToken::Kind::Word;
    }

    // Takes everything between the brackets as it is, so a name may hold blanks or be a reserved
    // word. The closing bracket must stand on the same line; if not, the rest of the line goes
    // into this one fault.
    void ReadBracketedName(ScriptToken& token) {
        const qsizetype end = source_.indexOf(u']', at_);
        const QStringView name = end < 0 ? QStringView() : source_.sliced(at_ + 1, end - at_ - 1);
        if (end < 0 || name.contains(u'\n') || name.contains(u'\r')) {
            SkipLine();
            return Fail(token, ScriptFault::ExpectedBracket);
        }
        at_ = end + 1;
        token.kind = ScriptToken::Kind::Name;
        token.text = name.toString();
    }

    void ReadNumber(ScriptToken& token) {
        const auto skipDigits = [&] {
            while (IsDigit(Peek())) ++at_;
        };
        skipDigits();
        const bool hasPoint = Peek() == u'.';
        if (hasPoint) {
            ++at_;
            skipDigits();
        }
        // Serves as a count: 1 if a sign follows the possible exponent letter, otherwise 0.
        const qsizetype sign = Peek(1) == u'+' || Peek(1) == u'-';
        // Without a digit behind it the e belongs to the next token: "1else" is the number 1 and
        // the word else.
        const bool hasExponent = (Peek() == u'e' || Peek() == u'E') && IsDigit(Peek(1 + sign));
        if (hasExponent) {
            at_ += 1 + sign;
            skipDigits();
        }
        token.kind = ScriptToken::Kind::Literal;
        const double value = source_.sliced(tokenStart_, at_ - tokenStart_).toDouble();
        if (!std::isfinite(value)) return Fail(token, ScriptFault::Overflow);
        // The smallest fitting type is chosen: 32767 is a SmallInt, 32768 an int, and 2147483648 a
        // double, as is 1.0. A minus sign is a token of its own, so the value is never negative
        // here.
        if (hasPoint || hasExponent || value > INT_MAX)
            token.value = value;
        else
            token.value = value > SHRT_MAX ? Variant(int(value)) : Variant::SmallInt(qint16(value));
    }

    // Reads a number like &HFF or &O17. If more letters follow its digits, it is no number but & with a name, as in
    // "a"&header. Only a reserved word may follow directly: &h01or.
    bool ReadBasedNumber(ScriptToken& token) {
        const QChar letter = Peek(1).toLower();
        if (letter != u'h' && letter != u'o') return false;
        const int base = letter == u'h' ? 16 : 8;
        const QStringView validDigits = QStringView(u"0123456789abcdef").first(base);
        qsizetype end = at_ + 2;
        while (end < source_.size() && validDigits.contains(source_[end].toLower())) ++end;
        qsizetype afterName = end;
        while (afterName < source_.size() && IsNamePart(source_[afterName])) ++afterName;
        // In &header the scan takes "ead" as hexadecimal digits and "er" is left over. That is no
        // reserved word, so the & is an operator.
        if (afterName > end &&
            FindReservedWord(FoldName(source_.sliced(end, afterName - end))) == ScriptToken::Word::None)
            return false;
        const QStringView digits = source_.sliced(at_ + 2, end - at_ - 2);
        bool ok = false;
        const quint64 value = digits.toULongLong(&ok, base);
        // Fails if no digit follows the letter, or if the digits need more than 64 bits.
        if (!ok) return false;
        at_ = end;
        token.kind = ScriptToken::Kind::Literal;
        // Returns true despite the fault, because the digits are used up and ReadToken must not go
        // on to read a sign.
        if (value > UINT_MAX) return Fail(token, ScriptFault::InvalidNumber), true;
        const bool isLong = Peek() == u'&';
        if (isLong) ++at_;
        // Up to 16 bits are read as a signed SmallInt, unless a closing & asks for the longer
        // type: &HFFFF is -1, &HFFFF& is 65535. Larger values are signed 32-bit numbers, so
        // &HFFFFFFFF is -1 as well.
        token.value = !isLong && value <= USHRT_MAX ? Variant::SmallInt(qint16(value)) : Variant(int(quint32(value)));
        return true;
    }

    void ReadText(ScriptToken& token) {
        QString text;
        for (++at_; !AtEnd() && !IsLineEnd(Peek()); ++at_) {
            if (Peek() == u'"') {
                if (Peek(1) != u'"') {
                    ++at_;
                    token.kind = ScriptToken::Kind::Literal;
                    token.value = text;
                    return;
                }
                // Two quotes stand for one: the first is skipped here and the second is added
                // below, so "a""b" holds a"b.
                ++at_;
            }
            text += Peek();
        }
        // at_ now stands on the line end or at the end of the script, so the next line is read
        // normally.
        Fail(token, ScriptFault::UnterminatedText);
    }

    // Dates in code are written in the American way, whatever the country.
    void ReadDate(ScriptToken& token) {
        qsizetype end = at_ + 1;
        while (end < source_.size() && source_[end] != u'#' && !IsLineEnd(source_[end])) ++end;
        const QStringView text = source_.sliced(at_ + 1, end - at_ - 1);
        const bool closed = end < source_.size() && source_[end] == u'#';
        // Without a closing # the rest of the line belongs to the fault.
        at_ = closed ? end + 1 : end;
        const auto date = closed ? ParseScriptDate(text, ScriptLocale::American()) : std::nullopt;
        if (!date) return Fail(token, ScriptFault::Syntax);
        token.kind = ScriptToken::Kind::Literal;
        token.value = Variant::Date(*date);
    }

    void ReadSign(ScriptToken& token) {
        using K = ScriptToken::Kind;
        const QChar c = Peek();
        const QChar next = Peek(1);
        // Moves on before the choice, so even an invalid character is used up and Run cannot stand
        // still.
        ++at_;
        const auto pair = [&](K kind) {
            ++at_;
            token.kind = kind;
        };
        switch (c.unicode()) {
            case u':': token.kind = K::Colon; return;
            case u'(': token.kind = K::Open; return;
            case u')': token.kind = K::Close; return;
            case u',': token.kind = K::Comma; return;
            case u'.': token.kind = K::Dot; return;
            case u'+': token.kind = K::Plus; return;
            case u'-': token.kind = K::Minus; return;
            case u'*': token.kind = K::Times; return;
            case u'/': token.kind = K::Slash; return;
            case u'\\': token.kind = K::Backslash; return;
            case u'^': token.kind = K::Power; return;
            case u'&': token.kind = K::Ampersand; return;
            case u'=':
                // Two-character signs may be written in either order: =< is <= and >< is <>. With
                // a blank between them they are two tokens.
                return next == u'<'   ? pair(K::LessEqual)
                       : next == u'>' ? pair(K::GreaterEqual)
                                      : void(token.kind = K::Equal);
            case u'<':
                return next == u'='   ? pair(K::LessEqual)
                       : next == u'>' ? pair(K::NotEqual)
                                      : void(token.kind = K::Less);
            case u'>':
                return next == u'='   ? pair(K::GreaterEqual)
                       : next == u'<' ? pair(K::NotEqual)
                                      : void(token.kind = K::Greater);
            default: return Fail(token, ScriptFault::InvalidCharacter);
        }
    }

    // Only marks the token. The caller must already have moved at_ past the bad text.
    static void Fail(ScriptToken& token, ScriptFault fault) {
        token.kind = ScriptToken::Kind::Fault;
        token.fault = fault;
    }

    QStringView source_;
    qsizetype at_ = 0;
    qsizetype tokenStart_ = 0;
    // Where the current line begins; columns are counted from here.
    qsizetype lineStart_ = 0;
    int line_ = 1;
    std::vector<ScriptToken> tokens_;
};

}  // namespace

std::vector<ScriptToken> TokenizeScript(QStringView source) { return Tokenizer(source).Run(); }

QString FoldName(QStringView name) {
    QString folded = name.toString();
    // Folds character by character and without regard to the country, so the length stays the same
    // and "IF" becomes "if" under Turkish settings too.
    for (QChar& c : folded) c = c.toCaseFolded();
    return folded;
}

// Must agree with comparing two FoldName results, but builds no new strings. Different lengths can
// be ruled out at once because folding keeps the length.
bool SameScriptName(QStringView a, QStringView b) {
    return a.size() == b.size() && std::equal(a.begin(), a.end(), b.begin(), [](QChar x, QChar y) {
               return x == y || x.toCaseFolded() == y.toCaseFolded();
           });
}
