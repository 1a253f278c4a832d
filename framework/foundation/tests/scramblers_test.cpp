#include "framework/foundation/scramblers.h"

#include <gtest/gtest.h>

#include <QRegularExpression>

#include "framework/foundation/folders.h"
#include "framework/foundation/messages.h"
#include "platform/services/settings_registry.h"
#include "tests/support/printers.h"
#include "tests/support/temporary_home.h"

namespace {

void SetSecret(const QString& name, const QString& value) {
    RegistryKey::Create(RegistryRoot::Machine, SuiteRegistryKey.toString()).WriteText(name, value);
}

}  // namespace

TEST(Scramblers, ScrambledTextIsRestoredByItsKey) {
    const TemporaryHome home;
    for (const QString& text : {u""_s, u"a"_s, u"Şifre'1 ğüİı"_s, QString(300, u'x')}) {
        for (const int key : {0, 7}) {
            const QString scrambled = ScrambleTextDir(text, true, key);
            EXPECT_NE(scrambled, text);
            EXPECT_EQ(UnscrambleText(scrambled, key), text);
            EXPECT_EQ(UnscrambleText(scrambled, key + 1), scrambled);
        }
    }
    // An encrypted password of usual length still fits its columns.
    EXPECT_LE(ScrambleTextDir(QString(30, u'x'), true).size(), 50);
    // An old value that was never encrypted is returned unchanged.
    EXPECT_EQ(UnscrambleText(u"parola1234"_s), u"parola1234");

    const QString usual = ScrambleTextDir(u"gizli"_s, true);
    SetSecret(u"MetinAnahtari"_s, u"yalnız bu kurulum"_s);
    EXPECT_NE(ScrambleTextDir(u"gizli"_s, true), usual);
}

TEST(Scramblers, ScrambledUserNameKeepsItsLength) {
    for (const QString& name : {u"AYŞE IŞIK"_s, u"İsmail.Öğüt_07"_s}) {
        for (const int selector : {0, 1}) {
            QString text = name;
            ShiftScrambleText(text, true, selector);
            EXPECT_NE(text, name);
            EXPECT_EQ(text.size(), name.size());
            ShiftScrambleText(text, false, selector);
            EXPECT_EQ(text, name);
        }
    }
    EXPECT_EQ(CompareAsDatabase(ScrambledUserName(u"ışık"_s), ScrambledUserName(u"IŞIK"_s)), 0);
    QString text = u"A"_s;
    EXPECT_THROW(ShiftScrambleText(text, true, 2), EZelvarWarning);
}

TEST(Scramblers, AuthTokenNeedsServiceKey) {
    const TemporaryHome home;
    EXPECT_TRUE(BuildAuthToken(u"AYŞE"_s, {}).isEmpty());
    EXPECT_EQ(ApplyOwnCipher(u"Onay bekliyor"_s), u"Onay bekliyor");

    SetSecret(u"ServisAnahtari"_s, u"siteninki"_s);
    const QString token = BuildAuthToken(u"AYŞE"_s, u"5"_s);
    EXPECT_NE(BuildAuthToken(u"AYŞE"_s, u"5"_s), token);
    EXPECT_TRUE(ApplyOwnCipher(token).startsWith(u"AYŞE\n5\n"_s));
    EXPECT_EQ(ApplyOwnCipher(token, u"başka"_s), token);
    EXPECT_TRUE(QRegularExpression(u"^[A-Z0-9]{16}$"_s).match(RandomCode(16)).hasMatch());
}
