#include "framework/foundation/text_routines.h"

#include <QDir>
#include <QUuid>

#include "platform/runtime/exceptions.h"
#include "platform/runtime/number_text.h"
#include "platform/runtime/string_list.h"

namespace {

const QString LinkSeparator = u"#$$#"_s;

quint32 Crc32(QByteArrayView bytes) {
    constexpr quint32 polynomial = 0xEDB88320;
    quint32 crc = 0xFFFFFFFF;
    for (const char byte : bytes) {
        crc ^= uchar(byte);
        for (int bit = 0; bit < 8; ++bit) crc = (crc >> 1) ^ (crc & 1 ? polynomial : 0);
    }
    return ~crc;
}

}  // namespace

QString PadLeft(const QString& text, int width, QChar fill) { return text.rightJustified(width, fill); }

QChar FirstCharOr(QStringView text, QChar defaultChar) {
    return text.isEmpty() || text[0] < u' ' ? defaultChar : text[0];
}

QChar UpperFirstCharOr(bool read, QStringView text, QChar defaultChar) {
    if (!read) return defaultChar;
    const QChar first = FirstCharOr(text, defaultChar);
    return first >= u'a' && first <= u'z' ? QChar(first.unicode() - u'a' + u'A') : first;
}

QString RemoveText(const QString& pattern, const QString& text) {
    return pattern.isEmpty() ? text : QString(text).remove(pattern, Qt::CaseInsensitive);
}

QString ReplaceCharInText(QChar from, QChar to, const QString& text) { return QString(text).replace(from, to); }

bool StartsWithText(const QString& prefix, const QString& text, bool ignoreCase) {
    return text.startsWith(prefix, ignoreCase ? Qt::CaseInsensitive : Qt::CaseSensitive);
}

void SplitText(QChar delimiter, const QString& text, TStrings& list) {
    list.Clear();
    list.Delimiter = delimiter;
    list.SetDelimitedText(text);
}

QString IncludeBackslash(const QString& folder) {
    const bool isComplete = folder.isEmpty() || folder.endsWith(u'/') || folder.endsWith(QDir::separator());
    return isComplete ? folder : folder + QDir::separator();
}

QString MakeValidFileName(const QString& name, const QString& replacement) {
    QString valid = name;
    for (const QChar c : u":/*\\?><|&\""_s) valid.replace(c, replacement);
    return valid;
}

QString TextCrc32(const QString& text) {
    QByteArray bytes;
    for (const QChar c : UpperAscii(text)) bytes.append(c < QChar(0x80) ? char(c.unicode()) : '?');
    return QString::number(Crc32(bytes));
}

bool CheckCardNumber(QStringView text) {
    constexpr qsizetype length = 16;
    if (text.size() != length) return false;
    int total = 0;
    for (qsizetype i = 0; i < length; ++i) {
        if (text[i] < u'0' || text[i] > u'9') return false;
        const int digit = text[i].unicode() - u'0';
        const int counted = i % 2 == 0 ? 2 * digit : digit;
        total += counted > 9 ? counted - 9 : counted;
    }
    return total % 10 == 0;
}

QString NewGuidText() { return QUuid::createUuid().toString(QUuid::WithoutBraces).toUpper(); }

QString ColorToHtml(int color) {
    const int redFirst = (color & 0xFF) << 16 | (color & 0xFF00) | (color >> 16 & 0xFF);
    return QString::number(redFirst, 16).toUpper().rightJustified(6, u'0');
}

int HtmlToColor(const QString& text) {
    constexpr qsizetype length = 6;
    const int redFirst = int(TextToIntStrict(u'$' + text.left(length)));
    return (redFirst & 0xFF) << 16 | (redFirst & 0xFF00) | (redFirst >> 16 & 0xFF);
}

QString JoinLinkData(const QStringList& texts) {
    QString joined;
    for (const QString& text : texts) {
        if (!joined.isEmpty()) joined += LinkSeparator;
        joined += text;
    }
    return joined;
}

QStringList SplitLinkData(const QString& text) {
    TStringList parts;
    parts.Delimiter = u';';
    parts.StrictDelimiter = true;
    parts.SetDelimitedText(QString(text).replace(LinkSeparator, u";"_s));
    return parts.ToList();
}
