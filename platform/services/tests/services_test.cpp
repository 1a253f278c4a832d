#include <gtest/gtest.h>

#include <QDir>
#include <QFile>
#include <QFileInfo>

#include "platform/runtime/exceptions.h"
#include "platform/services/command_line.h"
#include "platform/services/desktop.h"
#include "platform/services/folders.h"
#include "tests/support/opened_documents.h"
#include "tests/support/printers.h"
#include "tests/support/temporary_home.h"

TEST(CommandLine, TestCanReplaceItsParameters) {
    {
        const GivenCommandLine given({u"/DEBUG"_s, u"Paket=2"_s});
        EXPECT_EQ(CommandLineParameters(), (QStringList{u"/DEBUG"_s, u"Paket=2"_s}));
    }
    EXPECT_FALSE(CommandLineParameters().contains(u"/DEBUG"_s));
}

TEST(Folders, OnlyTheUserCanReadThem) {
    const TemporaryHome home;
    const auto ofOthers = QFile::ReadGroup | QFile::ExeGroup | QFile::ReadOther | QFile::ExeOther;
    const QString temporary = TemporaryFolder();
    EXPECT_TRUE(QFileInfo(temporary).isDir());
    EXPECT_FALSE(QFile::permissions(temporary) & ofOthers);

    const QString web = SpecialFolder(28) + u"\\Temp\\YuzoWeb\\17"_s;
    MakePrivateFolder(web);
    EXPECT_TRUE(QFileInfo(NativePath(web)).isDir());
    EXPECT_FALSE(QFile::permissions(NativePath(web)) & ofOthers);
    EXPECT_NE(SpecialFolder(35), u"");
    EXPECT_EQ(SpecialFolder(1000), u"");

    QFile file(home.FilePath(u"dosya"_s));
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    EXPECT_THROW(MakePrivateFolder(file.fileName() + u"/alt"_s), EOSError);
}

TEST(Desktop, OpensFilesAndAddresses) {
    const TemporaryHome home;
    const OpenedDocuments opened;
    QFile file(home.FilePath(u"Ücret #1.xlsx"_s));
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    OpenWithDesktop(QString(file.fileName()).replace(u'/', u'\\'));
    OpenWithDesktop(u"https://ornek.com.tr/?a=1"_s);
    EXPECT_EQ(opened.targets, (QStringList{file.fileName(), u"https://ornek.com.tr/?a=1"_s}));
    EXPECT_THROW(OpenWithDesktop(home.FilePath(u"yok.pdf"_s)), EOSError);
    const OpenedDocuments withoutPrograms("");
    EXPECT_THROW(OpenWithDesktop(file.fileName()), EOSError);
}
