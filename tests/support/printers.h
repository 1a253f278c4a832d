#pragma once

#include <QStringList>
#include <ostream>

// Lets a failed test show texts as people read them.
inline void PrintTo(const QString& text, std::ostream* out) { *out << '"' << text.toStdString() << '"'; }
inline void PrintTo(const QStringList& texts, std::ostream* out) { PrintTo(texts.join(u" | "), out); }
