/*
 * Reads the text of a call into a tree of PageValue, and writes texts as literals in the same
 * notation. The reader consumes its input from the front: Call takes the name, then ReadItems
 * takes the arguments and calls itself for each nested list. Input that breaks the grammar ends in
 * Require, which raises EConvertError.
 */
#include "platform/charts/page_call.h"

#include "platform/runtime/exceptions.h"

namespace {

class CallReader {
public:
    explicit CallReader(QStringView text) : rest_(text) {}

    PageValue Call() {
        PageValue call{ReadWord(), {}};
        Require(Accept(u'('));
        call.items = ReadItems(u')', 0);
        Require(rest_.trimmed().isEmpty());
        return call;
    }

private:
    // Limits the recursion. The arguments themselves are depth 0, so lists can be nested seven
    // deep.
    static constexpr int MaxDepth = 8;

    static void Require(bool holds) {
        if (!holds) throw EConvertError(u"Görselin verileri okunamadı."_s);
    }

    // Spaces are consumed even if the sign doesn't follow, so a ReadWord after a failed Accept
    // starts at the word.
    bool Accept(QChar sign) {
        while (rest_.startsWith(u' ')) rest_ = rest_.sliced(1);
        if (!rest_.startsWith(sign)) return false;
        rest_ = rest_.sliced(1);
        return true;
    }

    QStringView ReadLetters(qsizetype count) {
        Require(count <= rest_.size());
        return std::exchange(rest_, rest_.sliced(count)).first(count);
    }

    // Also reads numbers: -1.5e+3 is one word. No letters at all is an error, which is how the
    // comma in [1,] gets rejected.
    QString ReadWord() {
        qsizetype size = 0;
        while (size < rest_.size() && (rest_[size].isLetterOrNumber() || QStringView(u"+-.").contains(rest_[size])))
            ++size;
        Require(size > 0);
        return ReadLetters(size).toString();
    }

    QString ReadLiteral() {
        QString text;
        for (QChar c = ReadLetters(1)[0]; c != u'\''; c = ReadLetters(1)[0]) {
            // The character after a backslash is added without being compared with the closing
            // quote, so \' is a quote within the text. After \x come two hexadecimal digits: \x0a
            // is a line feed.
            if (c == u'\\' && (c = ReadLetters(1)[0]) == u'x') c = QChar(ReadLetters(2).toUShort(nullptr, 16));
            text += c;
        }
        return text;
    }

    std::vector<PageValue> ReadItems(QChar end, int depth) {
        Require(depth < MaxDepth);
        std::vector<PageValue> items;
        if (Accept(end)) return items;
        do {
            if (Accept(u'['))
                items.push_back({{}, ReadItems(u']', depth + 1)});
            else
                items.push_back({Accept(u'\'') ? ReadLiteral() : ReadWord(), {}});
        } while (Accept(u','));
        Require(Accept(end));
        return items;
    }

    // What is still unread. It is a view, so the caller's text must outlive the reader; the values
    // returned are copies.
    QStringView rest_;
};

}  // namespace

// ReadLiteral reverses this. It's becomes 'It\'s', and a line feed becomes \x0a.
QString ToScriptLiteral(QStringView text) {
    QString literal = u"'"_s;
    for (const QChar c : text) {
        if (c == u'\'' || c == u'\\') literal += u'\\';
        if (c < u' ')
            literal += u"\\x"_s + QString::number(c.unicode(), 16).rightJustified(2, u'0');
        else
            literal += c;
    }
    return literal + u'\'';
}

// Since a missing item is an empty value that can be indexed again, call[6][0].text is just empty
// if the call has fewer arguments.
const PageValue& PageValue::operator[](size_t index) const {
    static const PageValue none;
    return index < items.size() ? items[index] : none;
}

PageValue ParsePageCall(QStringView call) { return CallReader(call).Call(); }
