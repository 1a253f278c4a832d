/*
 * Implements the text functions that scripts can call, and lists them with their names and
 * argument counts. A function reads its arguments through ScriptArguments, raises InvalidCall for
 * numbers out of range and returns a Variant; several return Null when given Null. Script
 * positions count from 1 and QString positions from 0, so the functions convert on the way in and
 * out. Searching and piecewise building go through FindText, FindLastText and AppendText, which
 * count script steps so that long work can be stopped.
 */
#include <algorithm>
#include <cctype>

#include "platform/runtime/code_page.h"
#include "platform/script/intrinsics.h"
#include "platform/script/text_search.h"

namespace {

// Converts case by Unicode, not by Turkish rules: "i" becomes "I".
QString ToUpper(QString text) {
    // Maps unit by unit, so the length never changes: "ß" stays as it is and doesn't become "SS".
    for (QChar& c : text) c = c.toUpper();
    return text;
}
QString ToLower(QString text) {
    for (QChar& c : text) c = c.toLower();
    return text;
}

// Removes only spaces; tabs and line breaks stay.
QString TrimLeft(QString text) {
    qsizetype from = 0;
    while (from < text.size() && text[from] == u' ') ++from;
    return text.sliced(from);
}
QString TrimRight(QString text) {
    while (text.endsWith(u' ')) text.chop(1);
    return text;
}
QString TrimBothSides(QString text) { return TrimLeft(TrimRight(std::move(text))); }

// Makes a script function out of a plain text function. Null is returned as it is, and other
// values are converted to text first.
template <QString (*change)(QString)>
Variant ConvertText(ScriptServices&, ScriptArguments arguments) {
    const Variant text = PlainValue(arguments[0]);
    return text.IsNull() ? text : change(ToScriptText(text));
}

int ReadLength(ScriptArguments arguments, int index) {
    const int length = arguments.Long(index);
    if (length < 0) RaiseFault(ScriptFault::InvalidCall);
    return length;
}

Variant Len(ScriptServices&, ScriptArguments arguments) {
    const Variant text = PlainValue(arguments[0]);
    // Counts UTF-16 units, so a character outside the basic plane counts as two.
    return text.IsNull() ? text : int(ToScriptText(text).size());
}

Variant Left(ScriptServices&, ScriptArguments arguments) {
    // The length is read before the text is tested for Null, so a negative length is an error even
    // with Null.
    const int length = ReadLength(arguments, 1);
    const Variant text = PlainValue(arguments[0]);
    return text.IsNull() ? text : ToScriptText(text).left(length);
}

Variant Right(ScriptServices&, ScriptArguments arguments) {
    const int length = ReadLength(arguments, 1);
    const Variant text = PlainValue(arguments[0]);
    return text.IsNull() ? text : ToScriptText(text).right(length);
}

Variant Mid(ScriptServices&, ScriptArguments arguments) {
    const int start = arguments.Long(1);
    // Without a length, INT_MAX stands for the rest of the text, since mid() stops at the end
    // anyway.
    const int length = arguments.Has(2) ? ReadLength(arguments, 2) : INT_MAX;
    if (start < 1) RaiseFault(ScriptFault::InvalidCall);
    const Variant text = PlainValue(arguments[0]);
    // Mid("abcd", 2, 2) becomes mid(1, 2) and gives "bc". A start beyond the end gives an empty
    // text.
    return text.IsNull() ? text : ToScriptText(text).mid(start - 1, length);
}

// InStr([start,] text, wanted [, comparison])
Variant InStr(ScriptServices&, ScriptArguments arguments) {
    // The start comes first only if there are more than two arguments, so a comparison can be
    // given only together with a start. The value 1 shifts the places of all later arguments.
    const int first = arguments.Count() > 2 ? 1 : 0;
    const int start = first ? arguments.Long(0, 1) : 1;
    const bool ignoresCase = arguments.IgnoresCase(first + 2);
    if (start < 1) RaiseFault(ScriptFault::InvalidCall);
    const Variant text = PlainValue(arguments[first]);
    const Variant wanted = PlainValue(arguments[first + 1]);
    if (text.IsNull() || wanted.IsNull()) return Variant::Null();
    const QString in = ToScriptText(text);
    // This also covers an empty text, where even start 1 is too far and the result is 0.
    if (start > in.size()) return 0;
    // Adding 1 turns a position into a script position and -1 into 0 for "not found". InStr(2,
    // "abab", "a") searches from 1, finds 2 and returns 3.
    return int(FindText(in, ToScriptText(wanted), start - 1, ignoresCase)) + 1;
}

Variant InStrRev(ScriptServices&, ScriptArguments arguments) {
    const int start = arguments.Long(2, -1);
    const bool ignoresCase = arguments.IgnoresCase(3);
    if (start < -1 || start == 0) RaiseFault(ScriptFault::InvalidCall);
    const Variant text = PlainValue(arguments[0]);
    const Variant wanted = PlainValue(arguments[1]);
    if (text.IsNull() || wanted.IsNull()) return Variant::Null();
    const QString in = ToScriptText(text);
    const QString what = ToScriptText(wanted);
    // A start counted from 1 equals the end of the allowed range counted from 0. InStrRev("abab",
    // "ab", 3) may use only "aba", so it returns 1 and not 3.
    const qsizetype end = start < 0 ? in.size() : start;
    if (in.isEmpty() || end > in.size()) return 0;
    if (what.isEmpty()) return int(end);
    return int(FindLastText(in, what, end, ignoresCase)) + 1;
}

Variant Replace(ScriptServices&, ScriptArguments arguments) {
    const QString text = arguments.Text(0);
    const QString wanted = arguments.Text(1);
    const QString other = arguments.Text(2);
    const int start = arguments.Long(3, 1);
    int count = arguments.Long(4, -1);
    const bool ignoresCase = arguments.IgnoresCase(5);
    if (start < 1 || count < -1) RaiseFault(ScriptFault::InvalidCall);
    if (start > text.size()) return QString();
    if (wanted.isEmpty()) return text.mid(start - 1);

    QString result;
    // Text before the start is not part of the result: Replace("abcabc", "b", "x", 3) gives
    // "caxc".
    qsizetype from = start - 1;
    // A count of -1 moves away from 0, so the loop then ends only when no match is left.
    for (qsizetype at = 0; count != 0; --count) {
        at = FindText(text, wanted, from, ignoresCase);
        if (at < 0) break;
        AppendText(result, QStringView(text).sliced(from, at - from));
        AppendText(result, other);
        // The search goes on behind the match in the original text, so inserted text is never
        // replaced again. Replace("aa", "a", "aa") gives "aaaa".
        from = at + wanted.size();
    }
    AppendText(result, QStringView(text).sliced(from));
    return result;
}

Variant StrComp(ScriptServices&, ScriptArguments arguments) {
    const bool ignoresCase = arguments.IgnoresCase(2);
    const Variant a = PlainValue(arguments[0]);
    const Variant b = PlainValue(arguments[1]);
    if (a.IsNull() || b.IsNull()) return Variant::Null();
    const int order =
        ignoresCase ? CompareIgnoringCase(ToScriptText(a), ToScriptText(b)) : ToScriptText(a).compare(ToScriptText(b));
    // The comparisons may return any negative or positive number, but scripts get exactly -1, 0 or
    // 1.
    return Variant::SmallInt(order < 0 ? -1 : order > 0 ? 1 : 0);
}

Variant StrReverse(ScriptServices&, ScriptArguments arguments) {
    QString text = arguments.Text(0);
    std::reverse(text.begin(), text.end());
    return text;
}

QString RepeatLetter(int count, QChar c) {
    // Checked before the text is made, so a huge count raises an error without taking the memory.
    CheckTextLength(count);
    return QString(count, c);
}

Variant Space(ScriptServices&, ScriptArguments arguments) { return RepeatLetter(ReadLength(arguments, 0), u' '); }

// String(3, "*") or String(3, 42)
Variant StringOf(ScriptServices&, ScriptArguments arguments) {
    const int count = ReadLength(arguments, 0);
    const Variant character = PlainValue(arguments[1]);
    if (character.IsNull()) return character;
    // Only the low byte of the number counts: 298 is 256 + 42 and gives "*" just as 42 does.
    if (!character.IsText()) return RepeatLetter(count, Decode(QByteArray(1, char(ToLong(character))))[0]);
    if (character.Text().isEmpty()) RaiseFault(ScriptFault::InvalidCall);
    return RepeatLetter(count, character.Text()[0]);
}

QChar FirstLetter(ScriptArguments arguments) {
    const QString text = arguments.Text(0);
    if (text.isEmpty()) RaiseFault(ScriptFault::InvalidCall);
    return text[0];
}

// Chr and Asc use the Turkish code page, ChrW and AscW use Unicode.
Variant Asc(ScriptServices&, ScriptArguments arguments) {
    // The cast to quint8 keeps bytes above 127 positive: 0xE7 gives 231, not -25.
    return Variant::SmallInt(qint16(quint8(Encode(QString(FirstLetter(arguments)))[0])));
}
Variant AscW(ScriptServices&, ScriptArguments arguments) {
    // Units above 0x7FFF become negative: 0xFFFD gives -3.
    return Variant::SmallInt(qint16(FirstLetter(arguments).unicode()));
}
Variant Chr(ScriptServices&, ScriptArguments arguments) {
    const int code = arguments.Long(0);
    if (code < 0 || code > 255) RaiseFault(ScriptFault::InvalidCall);
    return Decode(QByteArray(1, char(code)));
}
Variant ChrW(ScriptServices&, ScriptArguments arguments) {
    const int code = arguments.Long(0);
    // Accepts the signed and the unsigned form of a unit, so ChrW can take back what AscW
    // returned: -3 and 65533 both give 0xFFFD.
    if (code < SHRT_MIN || code > USHRT_MAX) RaiseFault(ScriptFault::InvalidCall);
    return QString(QChar(char16_t(code)));
}

// "a ş" is "a%20%u015F".
Variant Escape(ScriptServices&, ScriptArguments arguments) {
    QString escaped;
    for (const QChar c : arguments.Text(0)) {
        // The test for ASCII is needed because isLetterOrNumber() also accepts letters like "ş".
        const bool stays = c.unicode() < 0x80 && (c.isLetterOrNumber() || QStringView(u"@*_+-./").contains(c));
        // Units up to 0xFF take two digits, so "é" becomes "%E9"; higher ones take the form with
        // "u" and four digits.
        const char* const format = c.unicode() > 0xFF ? "%%u%04X" : "%%%02X";
        AppendText(escaped, stays ? QString(c) : QString::asprintf(format, c.unicode()));
    }
    return escaped;
}

Variant Unescape(ScriptServices&, ScriptArguments arguments) {
    const QString text = arguments.Text(0);
    // The range is tested first because isxdigit() is defined only for values of an unsigned char.
    const auto isHex = [](QChar c) { return c.unicode() < 0x80 && std::isxdigit(c.unicode()); };
    QString plain;
    for (qsizetype i = 0; i < text.size(); ++i) {
        const bool isWide = QStringView(text).sliced(i).startsWith(u"%u");
        const qsizetype count = isWide ? 4 : 2;
        // Near the end of the text mid() returns fewer digits, so the size test below rejects a
        // cut sequence such as "%4".
        const QStringView digits = QStringView(text).mid(i + 1 + isWide, count);
        const bool isEscaped = text[i] == u'%' && digits.size() == count && std::ranges::all_of(digits, isHex);
        // An incomplete or wrong sequence is no error; its "%" is copied and reading goes on with
        // the next letter.
        plain += isEscaped ? QChar(digits.toUShort(nullptr, 16)) : text[i];
        // Skips all but one unit, which the loop itself adds: for "%u015F" 1 + 4 here and 1 there.
        if (isEscaped) i += isWide + count;
    }
    return plain;
}

}  // namespace

// The numbers behind each name are the fewest and the most arguments. An optional argument must be
// read with a default or after Has() or Count(). The table is built once, on the first call.
IntrinsicList TextIntrinsics() {
    static const Intrinsic functions[] = {
        {u"Asc"_s, 1, 1, Asc},
        {u"AscW"_s, 1, 1, AscW},
        {u"Chr"_s, 1, 1, Chr},
        {u"ChrW"_s, 1, 1, ChrW},
        {u"Escape"_s, 1, 1, Escape},
        {u"InStr"_s, 2, 4, InStr},
        {u"InStrRev"_s, 2, 4, InStrRev},
        {u"LCase"_s, 1, 1, ConvertText<ToLower>},
        {u"Left"_s, 2, 2, Left},
        {u"Len"_s, 1, 1, Len},
        {u"LTrim"_s, 1, 1, ConvertText<TrimLeft>},
        {u"Mid"_s, 2, 3, Mid},
        {u"Replace"_s, 3, 6, Replace},
        {u"Right"_s, 2, 2, Right},
        {u"RTrim"_s, 1, 1, ConvertText<TrimRight>},
        {u"Space"_s, 1, 1, Space},
        {u"StrComp"_s, 2, 3, StrComp},
        {u"String"_s, 2, 2, StringOf},
        {u"StrReverse"_s, 1, 1, StrReverse},
        {u"Trim"_s, 1, 1, ConvertText<TrimBothSides>},
        {u"UCase"_s, 1, 1, ConvertText<ToUpper>},
        {u"Unescape"_s, 1, 1, Unescape},
    };
    return functions;
}
