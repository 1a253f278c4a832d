/*
 * Keeps one table of replacement texts and falls back to the English text where none is set.
 */
#include "platform/grids/cx_texts.h"

#include <QHash>

namespace {
QHash<QString, QString>& Texts() {
    static QHash<QString, QString> texts;
    return texts;
}
}  // namespace

QString CxText(const QString& english) { return Texts().value(english, english); }
void SetCxText(const QString& english, const QString& text) { Texts().insert(english, text); }
