#include "platform/data/western_letters.h"

#include <string_view>

namespace {

constexpr std::u16string_view Western = u"ÐðÝýÞþ";
constexpr std::u16string_view Turkish = u"ĞğİıŞş";

QString ExchangeLetters(const QString& text, std::u16string_view from, std::u16string_view to) {
    // Most statements are plain ASCII. This loop has no branches, so it can check many letters in one step.
    char16_t bits = 0;
    for (const QChar c : text) bits |= c.unicode();
    if (bits < 0x80) return text;

    QString result = text;
    for (QChar& c : result)
        if (const size_t place = c.unicode() < 0x80 ? from.npos : from.find(c.unicode()); place != from.npos)
            c = to[place];
    return result;
}

}  // namespace

QString WithWesternLetters(const QString& text) { return ExchangeLetters(text, Turkish, Western); }
QString WithTurkishLetters(const QString& text) { return ExchangeLetters(text, Western, Turkish); }
