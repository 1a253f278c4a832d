/*
 * Keeps named values and puts them into patterns, noting which were used. Names are converted to
 * upper case both when stored and when looked up, while the original spelling is kept for
 * UnreadNames.
 */
#include "framework/reports/form_values.h"

#include "framework/foundation/amounts.h"

#include <QRegularExpression>

namespace {

// Formats a number as clerks write it, with as many decimals as `value` has. Returns any other text unchanged.
QString FormatNumberForClerk(const QString& value) {
    bool isNumber = false;
    const double number = value.toDouble(&isNumber);
    // The decimals are counted after the point: "1234.50" keeps two, "12" has none.
    return isNumber ? FormatFloatText(number, int(value.trimmed().section(u'.', 1).size())) : value;
}

}  // namespace

// Replacing a value also makes it unread again.
void FormValues::Set(const QString& name, const QString& value) { entries_[UpperAscii(name)] = {name, value}; }

QString FormValues::Fill(QStringView pattern, int number) {
    QString text;
    for (;;) {
        const qsizetype start = pattern.indexOf(u'{');
        const qsizetype end = start < 0 ? -1 : pattern.indexOf(u'}', start);
        // A brace that is never closed is copied as it stands.
        if (end < 0) return text.append(pattern);
        text += pattern.first(start);
        QString name = pattern.sliced(start + 1, end - start - 1).toString().replace(u'%', QString::number(number));
        // A leading "#" asks for number formatting and isn't part of the name.
        const bool isNumber = name.startsWith(u'#');
        if (isNumber) name.remove(0, 1);
        if (const auto found = entries_.find(UpperAscii(name)); found != entries_.end()) {
            text += isNumber ? FormatNumberForClerk(found->second.value) : found->second.value;
            found->second.isRead = true;
        }
        // Continues behind the placeholder, so braces inside a value aren't replaced in turn.
        pattern = pattern.sliced(end + 1);
    }
}

void FormValues::MarkRead(const QString& name) {
    // Escaping turns "%" into "\%", which then becomes "one or more digits". "Row%" thus matches
    // ROW12, but neither ROW nor ROW12A.
    const QRegularExpression like(
        QRegularExpression::anchoredPattern(QRegularExpression::escape(UpperAscii(name)).replace(u"\\%"_s, u"\\d+"_s)));
    for (auto& [key, entry] : entries_) entry.isRead = entry.isRead || like.match(key).hasMatch();
}

QStringList FormValues::UnreadNames() const {
    QStringList names;
    for (const auto& [key, entry] : entries_)
        if (!entry.isRead) names += entry.name;
    return names;
}
