#include "module/common/payroll_session.h"

#include <gtest/gtest.h>

#include <thread>

#include "framework/foundation/messages.h"
#include "tests/support/printers.h"

TEST(PayrollSession, ThreadGetsThePayrollSessionAndReturnsIt) {
    const auto session = CreateSession<TPG_VClass>(npMirvalen);
    AttachHostSession(*MakeDataGlobal(session.get(), nullptr, 0, nullptr));
    EXPECT_EQ(ThreadSession, session.get());
    EXPECT_EQ(ThreadPGVSession, session.get());

    const auto stackGlobal = ActivateByClassName(*session);
    std::thread([&] {
        EXPECT_THROW(RunInStackGlobal(*stackGlobal,
                                      [&] {
                                          EXPECT_EQ(ThreadSession, session.get());
                                          EXPECT_EQ(ThreadPGVSession, session.get());
                                          RaiseWarning(u"Bordro hesaplanamadı"_s);
                                      }),
                     EZelvarWarning);
        EXPECT_EQ(ThreadSession, nullptr);
        EXPECT_EQ(ThreadPGVSession, nullptr);
    }).join();

    // A session of another product line doesn't replace the payroll session.
    const auto general = CreateSession(npProf);
    AttachHostSession(*MakeDataGlobal(general.get(), nullptr, 0, nullptr));
    EXPECT_EQ(ThreadSession, general.get());
    EXPECT_EQ(ThreadPGVSession, session.get());
}

TEST(PayrollSession, TableFilterContainsTheCompany) {
    const auto session = CreateSession<TPG_VClass>(npMirvalen);
    session->SetIsYeri(u"A'1"_s);
    EXPECT_EQ(session->WhereXValue(), u" (ISYERI = 'A''1') ");
    session->SetIsYeri(u"1234567890"_s);
    EXPECT_EQ(session->IsYeri(), u"12345678");
    EXPECT_EQ(session->GetValueState(), u"'12345678'");
}

TEST(PayrollSession, DecimalsFollowTheCompanysYear) {
    const auto session = CreateSession<TPG_VClass>(npMirvalen);
    const struct {
        int year, flag, amountDecimals, priceDecimals, companyYear;
    } cases[] = {{2004, 5, 0, 0, 2004}, {2004, 100, 2, 5, 2004}, {2023, 7, 2, 5, 2004}, {2023, 100, 2, 5, 2023}};
    for (const auto& row : cases) {
        session->InitZDSVals(row.year, row.flag);
        EXPECT_EQ(session->ZDSVal[zdstTutar], row.amountDecimals);
        EXPECT_EQ(session->ZDSVal[zdstFiyat], row.priceDecimals);
        EXPECT_EQ(session->SirketYili(), row.companyYear);
    }
}

TEST(PayrollSession, SendsTheEncryptionPasswordToOracleOnly) {
    const auto session = CreateSession<TPG_VClass>(npMirvalen);
    session->DBEncSifre = u"gizli"_s;
    EXPECT_EQ(session->GetSessInitPckInstructionSet().text, QString());
    session->SetDataBaseType(dtOracle);
    const SessionInstructions instructions = session->GetSessInitPckInstructionSet();
    EXPECT_FALSE(instructions.text.contains(u"gizli"_s));
    ASSERT_EQ(instructions.parameters.size(), 1u);
    EXPECT_EQ(instructions.parameters[0].value, u"gizli");
}
