#include "framework/data/data_change.h"

namespace {

const QString LineBreak = u"\r\n"_s;
constexpr QChar BreakInsideValue = QChar::LineSeparator;

}  // namespace

QString JoinChangeLines(const QStringList& lines) {
    return QStringList(lines).replaceInStrings(LineBreak, QString(BreakInsideValue)).join(LineBreak);
}

QStringList SplitChangeLines(const QString& text) {
    return text.split(LineBreak).replaceInStrings(QString(BreakInsideValue), LineBreak);
}

QHash<QString, QString> ReadNewValues(const QString& newValues) {
    QHash<QString, QString> values;
    for (const QString& line : SplitChangeLines(newValues))
        if (!line.isEmpty()) values.insert(line.section(u':', 0, 0), line.section(u':', 1));
    return values;
}
