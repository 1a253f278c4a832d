#include "platform/services/settings_registry.h"

#include <gtest/gtest.h>

#include <QDirIterator>
#include <QFile>
#include <thread>
#include <vector>

#include "tests/support/printers.h"
#include "tests/support/temporary_home.h"

TEST(SettingsRegistry, KeepsTextsAndNumbersApart) {
    const TemporaryHome home;
    const QString path = u"Software\\Zelvar\\9.0"_s;
    EXPECT_FALSE(RegistryKey::Open(RegistryRoot::User, path));
    {
        RegistryKey key = RegistryKey::Create(RegistryRoot::User, path);
        key.WriteText(u"KokDizin"_s, u"C:\\Şirket"_s);
        key.WriteText(u"Numara"_s, u"5"_s);
        key.WriteInteger(u"ZelvarTheme"_s, -2);
        key.WriteBool(u"RightToLeft"_s, true);
        key.WriteInteger(u"ZELVARTHEME"_s, 3);
    }
    const auto key = RegistryKey::Open(RegistryRoot::User, path.toUpper());
    ASSERT_TRUE(key);
    EXPECT_EQ(key->ReadText(u"kokdizin"), u"C:\\Şirket");
    EXPECT_EQ(key->ReadInteger(u"ZelvarTheme"), 3);
    EXPECT_TRUE(key->ReadBool(u"RightToLeft"));
    EXPECT_TRUE(key->Has(u"Numara"));
    EXPECT_THROW(key->ReadInteger(u"Numara"), ERegistryException);
    EXPECT_THROW(key->ReadText(u"ZelvarTheme"), ERegistryException);

    EXPECT_FALSE(key->Has(u"Yok"));
    EXPECT_EQ(key->ReadText(u"Yok"), u"");
    EXPECT_EQ(key->ReadInteger(u"Yok", -1), -1);
    EXPECT_THROW(RegistryKey(*key).WriteText(u"Yok"_s, {}), ERegistryException);
}

TEST(SettingsRegistry, ParentKeysExistOnlyInTheSameRoot) {
    const TemporaryHome home;
    RegistryKey::Create(RegistryRoot::Machine, u"Software\\Zelvar\\9.0\\ZelFile"_s);
    EXPECT_TRUE(RegistryKey::Open(RegistryRoot::Machine, u"Software\\Zelvar\\9.0\\ZelFile"_s));
    EXPECT_TRUE(RegistryKey::Open(RegistryRoot::Machine, u"software\\zelvar"_s));
    EXPECT_FALSE(RegistryKey::Open(RegistryRoot::Machine, u"Software\\Zel"_s));
    EXPECT_FALSE(RegistryKey::Open(RegistryRoot::User, u"Software\\Zelvar"_s));
}

TEST(SettingsRegistry, ParallelWritersLoseNothing) {
    const TemporaryHome home;
    std::vector<std::thread> writers;
    for (int writer = 0; writer < 4; ++writer)
        writers.emplace_back([writer] {
            RegistryKey key = RegistryKey::Create(RegistryRoot::User, u"Form"_s);
            for (int i = 0; i < 20; ++i) key.WriteInteger(u"%1_%2"_s.arg(writer).arg(i), i);
        });
    for (std::thread& writer : writers) writer.join();
    const auto key = RegistryKey::Open(RegistryRoot::User, u"Form"_s);
    for (int writer = 0; writer < 4; ++writer)
        for (int i = 0; i < 20; ++i) EXPECT_EQ(key->ReadInteger(u"%1_%2"_s.arg(writer).arg(i), -1), i);
}

#ifndef Q_OS_WIN
TEST(SettingsRegistry, OnlyTheUserCanReadTheFile) {
    const TemporaryHome home;
    RegistryKey::Create(RegistryRoot::User, u"Form"_s).WriteText(u"Sifre"_s, u"x"_s);
    QDirIterator files(home.FilePath({}), {u"registry.json"_s}, QDir::Files, QDirIterator::Subdirectories);
    ASSERT_TRUE(files.hasNext());
    const QString path = files.next();
    const auto ofOthers = QFile::ReadGroup | QFile::WriteGroup | QFile::ReadOther | QFile::WriteOther;
    EXPECT_FALSE(QFile::permissions(path) & ofOthers);

    // A damaged file is not overwritten, so that somebody can repair it.
    QFile file(path);
    ASSERT_TRUE(file.open(QIODevice::WriteOnly) && file.write("{") == 1);
    file.close();
    EXPECT_THROW(RegistryKey::Create(RegistryRoot::User, u"Form"_s), ERegistryException);
    EXPECT_EQ(file.size(), 1);
}
#endif
