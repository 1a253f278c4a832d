#pragma once

#include <QStringList>

#include "platform/runtime/text.h"

class TStrings;

// Never cut, only filled up.
QString PadLeft(const QString& text, int width, QChar fill);
// The default for an empty text, and for one that begins with a control character.
QChar FirstCharOr(QStringView text, QChar defaultChar);
// The first character as a capital letter; the default when there is none or `read` is off.
QChar UpperFirstCharOr(bool read, QStringView text, QChar defaultChar);
// Without every occurrence of the pattern, whatever its case.
QString RemoveText(const QString& pattern, const QString& text);
QString ReplaceCharInText(QChar from, QChar to, const QString& text);
bool StartsWithText(const QString& prefix, const QString& text, bool ignoreCase);
// Blanks part as well, double quotes group.
void SplitText(QChar delimiter, const QString& text, TStrings& list);

// With a folder separator at its end; an empty text stays empty.
QString IncludeBackslash(const QString& folder);
// Without the characters that file names must not have.
QString MakeValidFileName(const QString& name, const QString& replacement);

// A number that stands for a text in either case; signs outside ASCII count as "?".
QString TextCrc32(const QString& text);
bool CheckCardNumber(QStringView text);
// 36 characters, without braces.
QString NewGuidText();

// Colours are numbers with red in the lowest byte; "7C3532" has red first. HtmlToColor raises EConvertError.
QString ColorToHtml(int color);
int HtmlToColor(const QString& text);
constexpr int GetThemeAccentColor() { return 0x32357C; }

// Several texts in one, as links between forms carry them.
QString JoinLinkData(const QStringList& texts);
QStringList SplitLinkData(const QString& text);
