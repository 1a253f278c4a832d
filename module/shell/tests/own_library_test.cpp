/*
 * Checks that, within a payroll session, the file name, version, texts and SQL information come
 * from the module's own library.
 */
#include <gtest/gtest.h>

#include "framework/foundation/messages.h"
#include "framework/foundation/versions.h"
#include "module/common/payroll_session.h"
#include "tests/support/printers.h"

TEST(OwnLibrary, IsTheModule) {
    const auto session = CreateSession<TPG_VClass>(npMirvalen);
    EXPECT_TRUE(GetLibraryFileName().contains(u"libmodule"_s));
    EXPECT_EQ(GetFileVersionText(), u"9.0.47.2");
    EXPECT_EQ(GetTextById(11, 301), u"&Personel Sabit Bilgileri");
    // The same version 9.0.34 passes or fails depending on the last argument alone.
    EXPECT_TRUE(IsApprovedVersionAtLeast(9, 0, 34, true));
    EXPECT_FALSE(IsApprovedVersionAtLeast(9, 0, 34));
    EXPECT_TRUE(session->GetExecutedSQLInfo(false).contains(u"<ExPrgName><![CDATA[libmodule"_s));
}
