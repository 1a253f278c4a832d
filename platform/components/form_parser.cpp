/*
 * Turns the text of a form resource into a tree of FormObject by recursive descent. ParseForm lets
 * a Parser read one root object and then passes the tree to ExpandShorthand. The first character
 * of a value chooses its reader, and the word "end" closes an object or an item. The readers share
 * the position at_ and the line count line_, and skip the blanks behind a finished word or value,
 * so that the current character decides what comes next. The first error ends the parsing with an
 * EFormError.
 */
#include "platform/components/form_parser.h"

#include <QStringList>

#include "platform/components/form_shorthand.h"

namespace {

bool IsLetter(QChar c) { return c == u'_' || (c >= u'A' && c <= u'Z') || (c >= u'a' && c <= u'z'); }
bool IsDigit(QChar c) { return c >= u'0' && c <= u'9'; }
bool IsHexDigit(QChar c) { return IsDigit(c) || (c >= u'A' && c <= u'F') || (c >= u'a' && c <= u'f'); }

bool IsKeyword(QStringView word, QStringView keyword) { return word.compare(keyword, Qt::CaseInsensitive) == 0; }

class Parser {
public:
    Parser(QStringView text, const QString& file) : text_(text), file_(file) {}

    FormObject Parse() {
        SkipBlanks();
        FormObject root = ReadObject(ReadWord());
        if (!AtEnd()) Raise(u"nothing may follow the last end"_s);
        return root;
    }

private:
    [[noreturn]] void Raise(const QString& what) const {
        throw EFormError(u"%1:%2: %3"_s.arg(file_).arg(line_).arg(what));
    }

    bool AtEnd() const { return at_ >= text_.size(); }
    QChar CurrentChar() const { return AtEnd() ? QChar() : text_[at_]; }

    // Line ends are counted only here, so code that moves at_ by itself must not step over one.
    // The comment loop stops on the line end, not behind it, so that it is counted too.
    void SkipBlanks() {
        for (; !AtEnd(); ++at_) {
            if (text_.sliced(at_).startsWith(u"//"))
                while (!AtEnd() && text_[at_] != u'\n') ++at_;
            if (CurrentChar() == u'\n') ++line_;
            if (!CurrentChar().isSpace()) return;
        }
    }

    bool Accept(char16_t sign) {
        if (CurrentChar() != QChar(sign)) return false;
        ++at_;
        SkipBlanks();
        return true;
    }

    void Expect(char16_t sign) {
        if (!Accept(sign)) Raise(u"%1 is missing before %2"_s.arg(QChar(sign)).arg(QuoteNextText()));
    }

    template <class Test>
    QStringView ReadWhile(Test test) {
        const qsizetype start = at_;
        while (!AtEnd() && test(text_[at_])) ++at_;
        return text_.sliced(start, at_ - start);
    }

    // Returns the rest of the line, at most 30 characters, for an error message.
    QString QuoteNextText() const {
        if (AtEnd()) return u"the end of the file"_s;
        QStringView line = text_.sliced(at_).left(30);
        if (const qsizetype end = line.indexOf(u'\n'); end >= 0) line = line.first(end);
        return u"\"%1\""_s.arg(line.trimmed());
    }

    // Catches a missing value: in "DataField = end" the word closes the object and must not become
    // the value. A name such as endDate still counts as one, because a letter follows the first
    // three characters.
    bool IsAtEndOfObject() const {
        const QStringView ahead = text_.sliced(at_);
        return IsKeyword(ahead.left(3), u"end") && (ahead.size() == 3 || !(IsLetter(ahead[3]) || IsDigit(ahead[3])));
    }

    // Reads an identifier, which may contain dots.
    QString ReadWord() {
        if (!IsLetter(CurrentChar())) Raise(u"a name is missing before %1"_s.arg(QuoteNextText()));
        const QString word = ReadWhile([](QChar c) { return IsLetter(c) || IsDigit(c) || c == u'.'; }).toString();
        SkipBlanks();
        return word;
    }

    FormObject ReadObject(const QString& keyword) {
        FormObject object;
        object.line = line_;
        if (IsKeyword(keyword, u"inherited"))
            object.kind = FormObject::Kind::Inherited;
        else if (IsKeyword(keyword, u"inline"))
            object.kind = FormObject::Kind::Frame;
        else if (!IsKeyword(keyword, u"object"))
            Raise(u"\"object\" is missing before \"%1\""_s.arg(keyword));
        // The first word is taken as the class until a colon shows that it was the name: "object
        // TDBNEdit" leaves the name empty.
        object.className = ReadWord();
        if (Accept(u':')) {
            object.name = object.className;
            object.className = ReadWord();
        }
        // A word before = is a property; any other except end must be the keyword of a child, so
        // the two may mix. At the end of the text ReadWord raises an error, which stops the loop.
        for (;;) {
            const int line = line_;
            const QString word = ReadWord();
            if (IsKeyword(word, u"end")) return object;
            if (CurrentChar() == u'=')
                object.properties.push_back(ReadProperty(word, line));
            else
                object.children.push_back(ReadObject(word));
        }
    }

    FormProperty ReadProperty(const QString& name, int line) {
        Expect(u'=');
        return {name, ReadValue(), line};
    }

    FormValue ReadValue() {
        const QChar first = CurrentChar();
        if (first == u'\'' || first == u'#') return ReadText();
        if (IsDigit(first) || first == u'-' || first == u'$') return ReadNumber();
        if (IsLetter(first) && !IsAtEndOfObject()) return ReadName();
        if (first == u'[') return ReadSet();
        if (first == u'(') return ReadList();
        if (first == u'<') return ReadItems();
        Raise(u"a value is missing before %1"_s.arg(QuoteNextText()));
    }

    FormValue ReadName() {
        FormValue value{FormValue::Kind::Name};
        value.text = ReadWord();
        return value;
    }

    FormValue ReadText() {
        FormValue value{FormValue::Kind::Text};
        // Pieces that touch form one text: 'a'#13#10'b' has four characters. A blank ends the text
        // unless + follows, so ('E' 'H') holds two texts, while 'E' + 'H' is EH.
        do {
            while (CurrentChar() == u'\'' || CurrentChar() == u'#')
                value.text += CurrentChar() == u'#' ? ReadCharacter() : ReadQuoted();
            SkipBlanks();
        } while (Accept(u'+'));
        return value;
    }

    QString ReadQuoted() {
        QString text;
        // Two quotes in a row stand for one, so 'It''s' gives It's. A single quote ends the text,
        // with at_ already behind it.
        for (++at_;; ++at_) {
            if (AtEnd() || CurrentChar() == u'\n') Raise(u"a text does not end in its line"_s);
            if (CurrentChar() == u'\'') {
                ++at_;
                if (CurrentChar() != u'\'') return text;
            }
            text += CurrentChar();
        }
    }

    QString ReadCharacter() {
        ++at_;
        // toUInt returns 0 for no digits and for too many, so the test below catches both. #65
        // gives A.
        const uint code = ReadWhile(IsDigit).toUInt();
        if (code == 0 || code > 0xFFFF) Raise(u"# needs the number of a character"_s);
        return QChar(char16_t(code));
    }

    FormValue ReadNumber() {
        FormValue value{FormValue::Kind::WholeNumber};
        bool isValid = true;
        if (CurrentChar() == u'$') {
            ++at_;
            // Read as unsigned, so that 64 bits can be used: $FF is 255, and $FFFFFFFFFFFFFFFF
            // becomes -1.
            value.wholeNumber = qint64(ReadWhile(IsHexDigit).toULongLong(&isValid, 16));
            value.number = double(value.wholeNumber);
        } else {
            // The first character, a digit or a minus, is taken unseen, so text_[at_ - 1] exists
            // below. A later sign counts only right after E: 1E-5 is one number, 1-5 stops at the
            // minus.
            const qsizetype start = at_++;
            ReadWhile([this](QChar c) {
                const QChar before = text_[at_ - 1];
                return IsDigit(c) || c == u'.' || c == u'E' || c == u'e' ||
                       ((c == u'-' || c == u'+') && (before == u'E' || before == u'e'));
            });
            const QStringView digits = text_.sliced(start, at_ - start);
            value.wholeNumber = digits.toLongLong(&isValid);
            value.number = double(value.wholeNumber);
            // What is no 64-bit integer is tried as a Float: 0.5, 1E6, or a whole number that is
            // too large. For 1.2.3 both conversions fail, and the check below raises the error.
            if (!isValid) {
                value.kind = FormValue::Kind::Float;
                value.number = digits.toDouble(&isValid);
            }
        }
        if (!isValid || IsLetter(CurrentChar())) Raise(u"a number is misspelt"_s);
        SkipBlanks();
        return value;
    }

    FormValue ReadSet() {
        FormValue value{FormValue::Kind::Set};
        QStringList members;
        Expect(u'[');
        while (CurrentChar() != u']') {
            members.append(ReadWord());
            if (!Accept(u',')) break;
        }
        Expect(u']');
        value.text = members.join(u',');
        return value;
    }

    FormValue ReadList() {
        FormValue value{FormValue::Kind::List};
        Expect(u'(');
        while (!Accept(u')')) value.list.push_back(ReadValue());
        return value;
    }

    FormValue ReadItems() {
        FormValue value{FormValue::Kind::Items};
        Expect(u'<');
        while (!Accept(u'>')) {
            if (!IsKeyword(ReadWord(), u"item")) Raise(u"\"item\" is missing"_s);
            // An item without properties still adds an empty entry. Nested items go into a
            // FormValue of their own, so this reference stays valid.
            auto& properties = value.items.emplace_back();
            for (;;) {
                const int line = line_;
                const QString word = ReadWord();
                if (IsKeyword(word, u"end")) break;
                properties.push_back(ReadProperty(word, line));
            }
        }
        return value;
    }

    QStringView text_;
    const QString& file_;
    qsizetype at_ = 0;
    int line_ = 1;
};

}  // namespace

FormObject ParseForm(QStringView text, const QString& file) {
    FormObject root = Parser(text, file).Parse();
    ExpandShorthand(root, file);
    return root;
}
