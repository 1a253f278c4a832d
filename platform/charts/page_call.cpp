#include "platform/charts/page_call.h"

#include "platform/runtime/exceptions.h"

namespace {

class CallReader {
public:
    explicit CallReader(QStringView text) : rest_(text) {}

    PageValue Call() {
        PageValue call{Word(), {}};
        Require(Take(u'('));
        call.items = Items(u')', 0);
        Require(rest_.trimmed().isEmpty());
        return call;
    }

private:
    static constexpr int Deepest = 8;

    static void Require(bool holds) {
        if (!holds) throw EConvertError(u"Görselin verileri okunamadı."_s);
    }

    bool Take(QChar sign) {
        while (rest_.startsWith(u' ')) rest_ = rest_.sliced(1);
        if (!rest_.startsWith(sign)) return false;
        rest_ = rest_.sliced(1);
        return true;
    }

    QStringView Next(qsizetype count) {
        Require(count <= rest_.size());
        return std::exchange(rest_, rest_.sliced(count)).first(count);
    }

    QString Word() {
        qsizetype size = 0;
        while (size < rest_.size() && (rest_[size].isLetterOrNumber() || QStringView(u"+-.").contains(rest_[size])))
            ++size;
        Require(size > 0);
        return Next(size).toString();
    }

    QString Literal() {
        QString text;
        for (QChar c = Next(1)[0]; c != u'\''; c = Next(1)[0]) {
            if (c == u'\\' && (c = Next(1)[0]) == u'x') c = QChar(Next(2).toUShort(nullptr, 16));
            text += c;
        }
        return text;
    }

    std::vector<PageValue> Items(QChar end, int depth) {
        Require(depth < Deepest);
        std::vector<PageValue> items;
        if (Take(end)) return items;
        do {
            if (Take(u'['))
                items.push_back({{}, Items(u']', depth + 1)});
            else
                items.push_back({Take(u'\'') ? Literal() : Word(), {}});
        } while (Take(u','));
        Require(Take(end));
        return items;
    }

    QStringView rest_;
};

}  // namespace

QString ScriptLiteral(QStringView text) {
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

const PageValue& PageValue::operator[](size_t index) const {
    static const PageValue none;
    return index < items.size() ? items[index] : none;
}

PageValue ParsePageCall(QStringView call) { return CallReader(call).Call(); }
