#pragma once

#include <QString>
#include <QStringList>
#include <QStringView>

using namespace Qt::Literals::StringLiterals;

// For names of properties, columns and switches. These functions change or ignore the case of ASCII letters only,
// whatever the user's language is: "ISYERI" is the same name as "isyeri".
bool SameName(QStringView a, QStringView b);
QString UpperAscii(QString text);
QString LowerAscii(QString text);

// Replaces each "%s" and "%d" in the pattern by the next of the values.
QString FormatText(const QString& pattern, const QStringList& values);

// For texts that people read. The pairs of capital and small letters are Turkish: İ and i, I and ı.
QString UpperTurkish(QStringView text);
QString LowerTurkish(QStringView text);

// Compare by the Turkish alphabet. The result is below, equal to or above 0.
int CompareTurkish(QStringView a, QStringView b);
int CompareTurkishIgnoringCase(QStringView a, QStringView b);

// Compare texts as the suite's database does: by the Turkish alphabet, ignoring case and blanks at the end. Equality,
// sorting, keys and LIKE all follow this order.
int CompareAsDatabase(QStringView a, QStringView b);
int CompareAsDatabase(QUtf8StringView a, QUtf8StringView b);
// Returns a text for use as a hash key. Two texts have the same key exactly when the database considers them equal.
QString DatabaseKey(QStringView text);
