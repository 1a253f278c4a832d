#include "module/common/stored_password.h"

#include <gtest/gtest.h>

#include "platform/runtime/text.h"
#include "tests/support/printers.h"

TEST(StoredPassword, EncryptedTextFitsItsColumnAndCanBeDecrypted) {
    for (const QString& password : {QString(), u"!?."_s, u"Şifre'1"_s, QString(90, u'ğ')}) {
        QString text = password;
        ConvertStoredPassword(text, true);
        EXPECT_EQ(text.contains(password), password.isEmpty());
        EXPECT_EQ(text.isEmpty(), password.isEmpty());
        EXPECT_LE(text.size(), 255);
        ConvertStoredPassword(text, false);
        EXPECT_EQ(text, password);
    }
}
