#include <gtest/gtest.h>

#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/thread_session.h"
#include "tests/support/printers.h"

TEST(Texts, TextIsFoundByNumberAndModule) {
    const auto session = CreateSession(npMirvalen);
    session->SetZelvar_Modul(48);
    EXPECT_EQ(GetTextById(1047, 1), u"Belge No");
    EXPECT_EQ(GetIdText(1047), u"Belge No");  // module 48 uses the texts of module 1
    EXPECT_EQ(GetTextById(-158, 301), GetTextById(158, 255));
    EXPECT_FALSE(GetTextById(158, 255).isEmpty());
    EXPECT_EQ(GetTextById(99999, 1), u"Metin 1/99999");
    EXPECT_THROW(GetTextById(1, 19), Exception);
}
