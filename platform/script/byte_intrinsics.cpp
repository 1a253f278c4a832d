// LenB, MidB and the other functions on the bytes of a text. Each letter has two bytes, the low one first.

#include <algorithm>

#include "platform/script/intrinsics.h"
#include "platform/script/text_search.h"

namespace {

// Reads single bytes without copying the rest, for scripts that walk through a long text.
class Bytes {
public:
    // What is not Bytes is measured as its script text: the number 12 becomes "12" and has 4
    // bytes.
    explicit Bytes(const Variant& value) : isText_(value.VarType() != Variant::Type::Bytes) {
        if (isText_)
            text_ = ToScriptText(value);
        else
            binary_ = value.ToBytes();
    }

    qsizetype Size() const { return isText_ ? text_.size() * 2 : binary_.size(); }
    // An even position gives the low byte of a letter and an odd one the high byte: İ (U+0130)
    // gives 0x30, then 0x01.
    quint8 operator[](qsizetype at) const {
        return isText_ ? quint8(text_[at / 2].unicode() >> (at % 2 * 8)) : quint8(binary_[at]);
    }

    // A letter has two bytes, so an odd last byte is completed with a zero.
    QString Text(qsizetype from, qsizetype count) const {
        // The end is cut to the size, and a `from` beyond it gives an empty text. The sum is a
        // qsizetype, so on 64-bit systems a count of INT_MAX does not overflow it.
        const qsizetype end = std::min(Size(), from + count);
        QString text;
        // Pairs are formed from `from` on, so an odd start joins the high byte of one letter with
        // the low byte of the next.
        for (qsizetype at = from; at < end; at += 2) text += QChar((*this)[at], at + 1 < end ? (*this)[at + 1] : 0);
        return text;
    }

    // Gives each byte a letter of its own, so that a text search also finds matches at odd
    // positions, and the position of a letter is that of its byte.
    QString ToLetterPerByte() const {
        QString letters;
        for (qsizetype at = 0; at < Size(); ++at) letters += QChar(char16_t((*this)[at]));
        return letters;
    }

private:
    const bool isText_;
    QString text_;
    QByteArray binary_;
};

int RequireAtLeast(int least, int number) {
    if (number < least) RaiseFault(ScriptFault::InvalidCall);
    return number;
}

Variant LenB(ScriptServices&, ScriptArguments arguments) {
    const Variant value = PlainValue(arguments[0]);
    // Null stays Null instead of having a length; "abc" gives 6.
    return value.IsNull() ? value : int(Bytes(value).Size());
}

Variant LeftB(ScriptServices&, ScriptArguments arguments) {
    // The count is checked before the text is read, so a negative one raises a fault even when the
    // text is Null.
    const int count = RequireAtLeast(0, arguments.Long(1));
    const Variant value = PlainValue(arguments[0]);
    return value.IsNull() ? value : Bytes(value).Text(0, count);
}

Variant RightB(ScriptServices&, ScriptArguments arguments) {
    const int count = RequireAtLeast(0, arguments.Long(1));
    const Variant value = PlainValue(arguments[0]);
    if (value.IsNull()) return value;
    const Bytes bytes(value);
    // "abc" has 6 bytes, so a count of 2 starts at byte 4 and gives "c". A count above the size
    // starts at 0 and gives the whole text.
    return bytes.Text(std::max<qsizetype>(bytes.Size() - count, 0), count);
}

Variant MidB(ScriptServices&, ScriptArguments arguments) {
    const int start = RequireAtLeast(1, arguments.Long(1));
    // Without a count, INT_MAX stands for the rest of the text. MidB("abc", 3, 2) reads from byte
    // 2, counted from 0, and gives "b".
    const int count = RequireAtLeast(0, arguments.Long(2, INT_MAX));
    const Variant value = PlainValue(arguments[0]);
    return value.IsNull() ? value : Bytes(value).Text(start - 1, count);
}

// InStrB([start,] text, wanted [, comparison])
Variant InStrB(ScriptServices&, ScriptArguments arguments) {
    // A start can only be given along with two texts, so from three arguments on the texts move up
    // by one place.
    const int first = arguments.Count() > 2 ? 1 : 0;
    const int start = first ? RequireAtLeast(1, arguments.Long(0, 1)) : 1;
    const Variant text = PlainValue(arguments[first]);
    const Variant wanted = PlainValue(arguments[first + 1]);
    if (text.IsNull() || wanted.IsNull()) return Variant::Null();
    const QString in = Bytes(text).ToLetterPerByte();
    // This also answers a search in an empty text with 0, since start is at least 1.
    if (start > in.size()) return 0;
    // Turns a position from 0 into one from 1. It relies on FindText returning -1 for no match,
    // which becomes 0.
    return int(FindText(in, Bytes(wanted).ToLetterPerByte(), start - 1, false)) + 1;
}

Variant AscB(ScriptServices&, ScriptArguments arguments) {
    const Variant value = PlainValue(arguments[0]);
    if (value.IsNull()) RaiseFault(ScriptFault::InvalidUseOfNull);
    const Bytes bytes(value);
    if (bytes.Size() == 0) RaiseFault(ScriptFault::InvalidCall);
    return Variant::Byte(bytes[0]);
}

Variant ChrB(ScriptServices&, ScriptArguments arguments) {
    // Texts consist of whole letters, so the byte becomes a letter with a high byte of zero.
    return QString(QChar(char16_t(ToByte(arguments.Long(0)).Whole())));
}

}  // namespace

IntrinsicList ByteIntrinsics() {
    static const Intrinsic functions[] = {
        {u"AscB"_s, 1, 1, AscB}, {u"ChrB"_s, 1, 1, ChrB}, {u"InStrB"_s, 2, 4, InStrB}, {u"LeftB"_s, 2, 2, LeftB},
        {u"LenB"_s, 1, 1, LenB}, {u"MidB"_s, 2, 3, MidB}, {u"RightB"_s, 2, 2, RightB},
    };
    return functions;
}
