#pragma once

#include <QByteArray>

#include "platform/runtime/text.h"

// The 8-bit code pages of Turkish files and records. A character that the page lacks becomes "?".
enum class CodePage { Windows1254, Dos857, Iso8859_9 };

QByteArray Encode(QStringView text, CodePage page = CodePage::Windows1254);
QString Decode(QByteArrayView bytes, CodePage page = CodePage::Windows1254);
