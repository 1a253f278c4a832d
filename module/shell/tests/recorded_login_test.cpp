/*
 * Checks that a recorded desktop accepts the session's own login, and throws for an empty one or
 * one whose database, host or user name differs.
 */
#include "framework/data/connection_table.h"
#include "tests/support/payroll_desktop.h"

TEST(RecordedDesktop, RefusesLoginToOtherDatabase) {
    const PayrollDesktop desktop(CreateSampleCompany, PayrollDesktop::Recorded);
    EXPECT_NO_THROW(CreateDBXConnection(true, SessionLogin()));
    EXPECT_THROW(CreateDBXConnection(true, {}), Exception);
    for (const auto part : {&TConnParam::DBName, &TConnParam::DBHostName, &TConnParam::DBUserName}) {
        TConnParam login = SessionLogin();
        login.*part = u"BASKA"_s;
        EXPECT_THROW(CreateDBXConnection(true, login), Exception);
    }
}
