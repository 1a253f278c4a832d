/*
 * Checks XML documents and whole-file writes against real files in temporary folders. The first
 * test compares saved bytes exactly and loads them again. The second provokes errors by missing
 * elements, broken markup and undecodable bytes. The third limits the disk space and expects a
 * failed write to leave the old content and no temporary file.
 */
#include "platform/services/xml.h"

#include <gtest/gtest.h>

#include <QDir>
#include <QTemporaryDir>

#include "platform/services/whole_file.h"
#include "tests/support/full_disk.h"

TEST(Xml, SavesFileInItsDeclaredEncoding) {
    // The euro sign is byte 80 in windows-1254 but has none in ISO-8859-9, so only there it
    // becomes &#8364;. The real question mark after it must stay as it is.
    const std::pair<QString, QByteArray> cases[] = {
        {u"utf-8"_s, "\xC5\x9E\xC4\xB1 \xE2\x82\xAC?"},
        {u"windows-1254"_s, "\xDE\xFD \x80?"},
        {u"ISO-8859-9"_s, "\xDE\xFD &#8364;?"},
    };
    const QTemporaryDir folder;
    const QString path = folder.filePath(u"liste.xml"_s);
    for (const auto& [encoding, bytes] : cases) {
        // The two blanks before "encoding" show that the declaration is saved as it was parsed,
        // not built anew.
        const QString declaration = uR"(<?xml version="1.0"  encoding="%1" standalone="yes"?>)"_s.arg(encoding);
        const auto list = XmlDocument::Parse(declaration + u"<LISTE></LISTE>"_s);
        // Setting Z again must change its value from 0 to 1 but leave it before A.
        list.Root().Add(u"KISI").SetAttribute(u"Z", u"0").SetAttribute(u"A", u"\"<&\x01").SetAttribute(u"Z", u"1");
        list.Root().Insert(0, u"AD").SetText(u"Şı €?");
        list.Save(path);
        EXPECT_EQ(ReadWholeFile(path), declaration.toLatin1() + "\r\n<LISTE>\r\n  <AD>" + bytes +
                                           "</AD>\r\n  <KISI Z=\"1\" A=\"&quot;&lt;&amp; \" />\r\n</LISTE>\r\n");
        EXPECT_EQ(XmlDocument::Load(path).Root().Child(u"AD").Text(), u"Şı €?"_s);
    }
}

TEST(Xml, MissingElementsAndBrokenTextsRaiseErrors) {
    const XmlElement root = XmlDocument::Parse(u"<A><B>1<![CDATA[<]]></B><C><B>2</B></C></A>"_s).Root();
    EXPECT_EQ(root.Children(u"B").size(), 1u);
    EXPECT_EQ(root.Descendants(u"B").size(), 2u);
    EXPECT_EQ(root.Child(u"B").Text(), u"1<"_s);
    EXPECT_FALSE(root.Find(u"D"));
    EXPECT_THROW(root.Child(u"D"), EXmlError);
    EXPECT_THROW(root.Find(u"D").Add(u"E"), EXmlError);
    EXPECT_THROW(XmlDocument::Parse(u"<A><B></A>"_s), EXmlError);

    const QTemporaryDir folder;
    // The file declares no encoding, so it is read as UTF-8, where DE can't be followed by FD.
    WriteWholeFile(folder.filePath(u"a.xml"_s), "<A>\xDE\xFD</A>");
    EXPECT_THROW(XmlDocument::Load(folder.filePath(u"a.xml"_s)), EXmlError);
}

TEST(WholeFile, FullDiskLeavesOnlyTheOldFile) {
    const QTemporaryDir folder;
    const QString path = folder.filePath(u"Maas.txt"_s);
    WriteWholeFile(path, "eski");

    // A small content stays in a buffer until the end. A large one is written at once, and the disk accepts the part
    // that fits.
    for (const int size : {1'000, 100'000}) {
        // A new text in each round, so a write that raises nothing leaves it empty and fails the
        // check below.
        QString refusal;
        try {
            const FullDisk disk(100);
            WriteWholeFile(path, QByteArray(size, 'x'));
        } catch (const EStreamError& error) {
            refusal = error.Message();
        }
        EXPECT_TRUE(refusal.endsWith(u"Diskte yer kalmadı."_s)) << size << ": " << refusal.toStdString();
    }
    // Hidden files are listed too, so that a leftover temporary file can't go unnoticed.
    EXPECT_EQ(QDir(folder.path()).entryList(QDir::Files | QDir::Hidden), QStringList{u"Maas.txt"_s});
    EXPECT_EQ(ReadWholeFile(FindFileBelow(folder.path(), u"\\MAAS.TXT"_s)), "eski");
}
