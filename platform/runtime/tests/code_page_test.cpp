/*
 * Checks the conversion between Unicode text and three Turkish code pages, first by a round trip
 * of all byte values and then by fixed examples.
 */
#include "platform/runtime/code_page.h"

#include <gtest/gtest.h>

TEST(CodePage, EncodeRestoresEveryDecodedByte) {
    QByteArray all;
    for (int code = 0; code < 256; ++code) all.append(char(code));
    for (const CodePage page : {CodePage::Windows1254, CodePage::Dos857, CodePage::Iso8859_9}) {
        const QString text = Decode(all, page);
        // Each byte must become exactly one QChar, so no undefined byte may be dropped.
        EXPECT_EQ(text.size(), 256);
        EXPECT_EQ(Encode(text, page), all) << int(page);
    }
}

TEST(CodePage, EncodesTurkishLettersAndSigns) {
    const struct {
        const char* text;
        CodePage page;
        QByteArray bytes;
    } cases[] = {
        {"ÇĞİÖŞÜçğıöşü", CodePage::Windows1254, "\xC7\xD0\xDD\xD6\xDE\xDC\xE7\xF0\xFD\xF6\xFE\xFC"},
        {"ÇĞİÖŞÜçğıöşü", CodePage::Iso8859_9, "\xC7\xD0\xDD\xD6\xDE\xDC\xE7\xF0\xFD\xF6\xFE\xFC"},
        {"ÇĞİÖŞÜçğıöşü", CodePage::Dos857, "\x80\xA6\x98\x99\x9E\x9A\x87\xA7\x8D\x94\x9F\x81"},
        {"Õç", CodePage::Dos857, "\xE5\x87"},
        {"€“”", CodePage::Windows1254, "\x80\x93\x94"},
        {"€", CodePage::Iso8859_9, "?"},
        {"Ž", CodePage::Windows1254, "?"},  // code page 1252 has this letter, 1254 has not
        {"日😀.", CodePage::Windows1254, "??."},
    };
    // A character that the page lacks becomes one "?", even the emoji, which takes two QChars in
    // the text.
    for (const auto& [text, page, bytes] : cases) EXPECT_EQ(Encode(QString::fromUtf8(text), page), bytes) << text;
}

TEST(CodePage, UndefinedCodesOf1254AreControlCharacters) {
    // These seven bytes keep their number as the character code, which lets them survive the round
    // trip above.
    for (const int code : {0x81, 0x8D, 0x8E, 0x8F, 0x90, 0x9D, 0x9E})
        EXPECT_EQ(Decode(QByteArray(1, char(code))), QString(QChar(code))) << code;
}
