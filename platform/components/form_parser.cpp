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
        FormObject root = Object(Word());
        if (!AtEnd()) Raise(u"nothing may follow the last end"_s);
        return root;
    }

private:
    [[noreturn]] void Raise(const QString& what) const {
        throw EFormError(u"%1:%2: %3"_s.arg(file_).arg(line_).arg(what));
    }

    bool AtEnd() const { return at_ >= text_.size(); }
    QChar Here() const { return AtEnd() ? QChar() : text_[at_]; }

    void SkipBlanks() {
        for (; !AtEnd(); ++at_) {
            if (text_.sliced(at_).startsWith(u"//"))
                while (!AtEnd() && text_[at_] != u'\n') ++at_;
            if (Here() == u'\n') ++line_;
            if (!Here().isSpace()) return;
        }
    }

    bool Take(char16_t sign) {
        if (Here() != QChar(sign)) return false;
        ++at_;
        SkipBlanks();
        return true;
    }

    void Expect(char16_t sign) {
        if (!Take(sign)) Raise(u"%1 is missing before %2"_s.arg(QChar(sign)).arg(Found()));
    }

    template <class Test>
    QStringView While(Test test) {
        const qsizetype start = at_;
        while (!AtEnd() && test(text_[at_])) ++at_;
        return text_.sliced(start, at_ - start);
    }

    // What stands here, for a message.
    QString Found() const {
        if (AtEnd()) return u"the end of the file"_s;
        QStringView line = text_.sliced(at_).left(30);
        if (const qsizetype end = line.indexOf(u'\n'); end >= 0) line = line.first(end);
        return u"\"%1\""_s.arg(line.trimmed());
    }

    bool IsAtEndOfObject() const {
        const QStringView ahead = text_.sliced(at_);
        return IsKeyword(ahead.left(3), u"end") && (ahead.size() == 3 || !(IsLetter(ahead[3]) || IsDigit(ahead[3])));
    }

    // An identifier, dotted or not.
    QString Word() {
        if (!IsLetter(Here())) Raise(u"a name is missing before %1"_s.arg(Found()));
        const QString word = While([](QChar c) { return IsLetter(c) || IsDigit(c) || c == u'.'; }).toString();
        SkipBlanks();
        return word;
    }

    FormObject Object(const QString& keyword) {
        FormObject object;
        object.line = line_;
        if (IsKeyword(keyword, u"inherited"))
            object.kind = FormObject::Kind::Inherited;
        else if (IsKeyword(keyword, u"inline"))
            object.kind = FormObject::Kind::Frame;
        else if (!IsKeyword(keyword, u"object"))
            Raise(u"\"object\" is missing before \"%1\""_s.arg(keyword));
        object.className = Word();
        if (Take(u':')) {
            object.name = object.className;
            object.className = Word();
        }
        for (;;) {
            const int line = line_;
            const QString word = Word();
            if (IsKeyword(word, u"end")) return object;
            if (Here() == u'=')
                object.properties.push_back(Property(word, line));
            else
                object.children.push_back(Object(word));
        }
    }

    FormProperty Property(const QString& name, int line) {
        Expect(u'=');
        return {name, Value(), line};
    }

    FormValue Value() {
        const QChar first = Here();
        if (first == u'\'' || first == u'#') return Text();
        if (IsDigit(first) || first == u'-' || first == u'$') return Number();
        if (IsLetter(first) && !IsAtEndOfObject()) return Name();
        if (first == u'[') return Set();
        if (first == u'(') return List();
        if (first == u'<') return Items();
        Raise(u"a value is missing before %1"_s.arg(Found()));
    }

    FormValue Name() {
        FormValue value{FormValue::Kind::Name};
        value.text = Word();
        return value;
    }

    FormValue Text() {
        FormValue value{FormValue::Kind::Text};
        do {
            while (Here() == u'\'' || Here() == u'#') value.text += Here() == u'#' ? Character() : Quoted();
            SkipBlanks();
        } while (Take(u'+'));
        return value;
    }

    QString Quoted() {
        QString text;
        for (++at_;; ++at_) {
            if (AtEnd() || Here() == u'\n') Raise(u"a text does not end in its line"_s);
            if (Here() == u'\'') {
                ++at_;
                if (Here() != u'\'') return text;
            }
            text += Here();
        }
    }

    QString Character() {
        ++at_;
        const uint code = While(IsDigit).toUInt();
        if (code == 0 || code > 0xFFFF) Raise(u"# needs the number of a character"_s);
        return QChar(char16_t(code));
    }

    FormValue Number() {
        FormValue value{FormValue::Kind::Whole};
        bool isGood = true;
        if (Here() == u'$') {
            ++at_;
            value.whole = qint64(While(IsHexDigit).toULongLong(&isGood, 16));
            value.number = double(value.whole);
        } else {
            const qsizetype start = at_++;
            While([this](QChar c) {
                const QChar before = text_[at_ - 1];
                return IsDigit(c) || c == u'.' || c == u'E' || c == u'e' ||
                       ((c == u'-' || c == u'+') && (before == u'E' || before == u'e'));
            });
            const QStringView digits = text_.sliced(start, at_ - start);
            value.whole = digits.toLongLong(&isGood);
            value.number = double(value.whole);
            if (!isGood) {
                value.kind = FormValue::Kind::Float;
                value.number = digits.toDouble(&isGood);
            }
        }
        if (!isGood || IsLetter(Here())) Raise(u"a number is misspelt"_s);
        SkipBlanks();
        return value;
    }

    FormValue Set() {
        FormValue value{FormValue::Kind::Set};
        QStringList members;
        Expect(u'[');
        while (Here() != u']') {
            members.append(Word());
            if (!Take(u',')) break;
        }
        Expect(u']');
        value.text = members.join(u',');
        return value;
    }

    FormValue List() {
        FormValue value{FormValue::Kind::List};
        Expect(u'(');
        while (!Take(u')')) value.list.push_back(Value());
        return value;
    }

    FormValue Items() {
        FormValue value{FormValue::Kind::Items};
        Expect(u'<');
        while (!Take(u'>')) {
            if (!IsKeyword(Word(), u"item")) Raise(u"\"item\" is missing"_s);
            auto& properties = value.items.emplace_back();
            for (;;) {
                const int line = line_;
                const QString word = Word();
                if (IsKeyword(word, u"end")) break;
                properties.push_back(Property(word, line));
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
