#pragma once

#include <QStringList>

#include "platform/runtime/text.h"

class TStrings;

// Fills a short text up on the left. A longer text is never cut.
QString PadLeft(const QString& text, int width, QChar fill);
// Returns the first character, or the default when the text is empty or begins with a control character.
QChar FirstCharOr(QStringView text, QChar defaultChar);
// The same as a capital letter. Also returns the default when `read` is false.
QChar UpperFirstCharOr(bool read, QStringView text, QChar defaultChar);
// Removes every occurrence of the pattern, whatever its case.
QString RemoveText(const QString& pattern, const QString& text);
QString ReplaceCharInText(QChar from, QChar to, const QString& text);
bool StartsWithText(const QString& prefix, const QString& text, bool ignoreCase);
// Splits a text at the delimiter and at blanks. Parts in double quotes stay whole.
void SplitText(QChar delimiter, const QString& text, TStrings& list);

// Adds a folder separator at the end if it is missing. An empty text stays empty.
QString IncludeBackslash(const QString& folder);
// Replaces the characters that file names must not have.
QString MakeValidFileName(const QString& name, const QString& replacement);

// Returns a checksum as text. It is the same for upper and lower case, and each character outside ASCII counts as "?".
QString TextCrc32(const QString& text);
bool CheckCardNumber(QStringView text);
// 36 characters, without braces.
QString NewGuidText();

// Convert between a colour number, which has red in the lowest byte, and a text such as "7C3532", which has red first.
// HtmlToColor raises EConvertError for an invalid text.
QString ColorToHtml(int color);
int HtmlToColor(const QString& text);
constexpr int GetThemeAccentColor() { return 0x32357C; }

// Join several texts into one and split them again. Links between forms pass their values in this way.
QString JoinLinkData(const QStringList& texts);
QStringList SplitLinkData(const QString& text);
