#pragma once

#include <QString>
#include <QStringList>
#include <QStringView>

using namespace Qt::Literals::StringLiterals;

// Names of things (properties, columns, switches) differ only by ASCII letters: "ISYERI" is "isyeri",
// and "MACHINE" is what "Machine" becomes, whatever the language of the user is.
bool SameName(QStringView a, QStringView b);
QString UpperAscii(QString text);
QString LowerAscii(QString text);

// The values in the places of "%s" and "%d", one after another.
QString FormatText(const QString& pattern, const QStringList& values);

// People's texts follow Turkish: i and İ, ı and I are the pairs.
QString UpperTurkish(QStringView text);
QString LowerTurkish(QStringView text);

// Turkish alphabetical order; below, equal or above 0.
int CompareTurkish(QStringView a, QStringView b);
int CompareTurkishIgnoringCase(QStringView a, QStringView b);

// The order of the suite's database: Turkish, without case and without blanks at the end.
// Equality, sorting, keys and LIKE all follow it.
int CompareAsDatabase(QStringView a, QStringView b);
int CompareAsDatabase(QUtf8StringView a, QUtf8StringView b);
// Two texts are equal to the database exactly when these are equal; for use as a hash key.
QString DatabaseKey(QStringView text);
