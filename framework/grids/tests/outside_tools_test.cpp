/*
 * Tests calls into outside libraries for charts and master cards, and what happens when a library,
 * an export or a usable code is missing. OfferedLibrary supplies the libraries, and exports are
 * added during a test, so the same call is tried before and after. The fixture frees the card
 * library's slot before and after its tests, so that none starts with a library already loaded.
 */
#include <gtest/gtest.h>

#include "framework/foundation/host_library.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/messages.h"
#include "framework/grids/chart_dll_caller.h"
#include "framework/grids/host_tools.h"
#include "platform/controls/edit.h"
#include "platform/controls/form.h"
#include "platform/controls/screen.h"
#include "tests/support/company_session.h"
#include "tests/support/user.h"

namespace {

class HostTools : public testing::Test {
protected:
    HostTools() { FreeGeneralDll(CardLibrarySlot); }
    ~HostTools() override { FreeGeneralDll(CardLibrarySlot); }

    // Gives the message of the exception thrown, or an empty text if the call succeeds.
    static QString MessageOf(const std::function<void()>& call) {
        try {
            call();
        } catch (const Exception& error) {
            return error.Message();
        }
        return {};
    }

    CompanySession<> company_;
};

}  // namespace

TEST_F(HostTools, FailedChartCallNamesCauseAndRestoresCursor) {
    const auto draw = [] { return ChartDLLCaller::LoadChartFunction(); };
    OfferedLibrary charts(u"ZelChart.DLL"_s);
    // The library is there but has no export yet; the message names both the library and the
    // function.
    EXPECT_EQ(MessageOf(draw), u"ZelChart.DLL:  PrepChartByClipboard "_s + GetIdText(-2493));
    bool fails = false;
    charts.Export<bool(DataGlobal)>("PrepChartByClipboard", [&](DataGlobal) {
        // The flag is captured by reference, so setting it later makes the same export fail.
        if (fails) throw Exception(u"Pano boş"_s);
        return true;
    });
    EXPECT_TRUE(draw());
    fails = true;
    EXPECT_TRUE(MessageOf(draw).contains(u"ZelChart", Qt::CaseInsensitive));
    EXPECT_EQ(Screen().Cursor(), TControl::crDefault);
}

TEST_F(HostTools, HostLibraryGetsNoBlankOrTooLongCode) {
    EXPECT_FALSE(OpenMasterCardByText(u"  "_s)) << "without loading it";
    // No library is offered yet, which raises a warning; a library without the export, as below,
    // just gives false.
    EXPECT_THROW(OpenMasterCardByText(u"1001"_s), EZelvarWarning);
    OfferedLibrary host(u"Sorvik.DLL"_s);
    EXPECT_FALSE(OpenMasterCardByText(u"1001"_s)) << "it has no such export";

    QStringList asked;
    host.Export<bool(DataGlobal, QString)>("SabitKartAc", [&](DataGlobal, QString code) {
        asked.append(code);
        return true;
    });
    host.Export<void(DataGlobal, qint16, const char16_t*)>(
        "ShowCAltkodRehber", [&](DataGlobal, qint16, const char16_t* code) { asked.append(QString::fromUtf16(code)); });
    host.Export<void(char16_t*, DataGlobal)>("ShowF2_Rehber",
                                             [](char16_t* buffer, DataGlobal) { std::copy_n(u"Şube", 5, buffer); });
    TForm form;
    TEdit edit(&form);
    edit.SetParent(&form);
    edit.SetText(u" 1002 "_s);
    form.Show();
    Settle();
    // A blank code is replaced by the text of the edit on the open form, so " 1002 " arrives as
    // "1002".
    EXPECT_TRUE(OpenMasterCardByText(u" "_s));
    ShowSubCodeLookup(u"1234567890123456"_s);
    // Sixteen characters are passed on; this code has seventeen and must not reach the library.
    ShowSubCodeLookup(u"12345678901234567"_s);
    EXPECT_EQ(asked, (QStringList{u"1002"_s, u"1234567890123456"_s}));
    EXPECT_EQ(ShowF2Lookup(), u"Şube");
}
