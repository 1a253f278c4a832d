/*
 * Writes text files in a temporary folder and reads them back in two code pages, then checks that
 * missing files and folders raise EStreamError.
 */
#include "platform/services/text_file.h"

#include <gtest/gtest.h>

#include "platform/runtime/exceptions.h"
#include "tests/support/printers.h"
#include "tests/support/temporary_home.h"

TEST(TextFile, WritesAndReadsTextInAnyCodePage) {
    const TemporaryHome home;
    const QString path = home.FilePath(u"Maaş.txt"_s).replace(u'/', u'\\');
    WriteTextFile(path, u"ŞİRİN\r\n");
    EXPECT_EQ(ReadTextFile(path), u"ŞİRİN\r\n");
    // Five letters and two line-end characters are one byte each, so another code page also yields
    // seven characters.
    EXPECT_EQ(ReadTextFile(path, CodePage::Dos857).size(), 7);
    WriteTextFile(path, u"İ", CodePage::Dos857);
    EXPECT_EQ(ReadTextFile(path, CodePage::Dos857), u"İ");
    EXPECT_THROW(ReadTextFile(home.FilePath(u"yok.txt"_s)), EStreamError);
    EXPECT_THROW(WriteTextFile(home.FilePath(u"yok/a.txt"_s), u"a"), EStreamError);
}
