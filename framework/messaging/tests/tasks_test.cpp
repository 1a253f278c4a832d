/*
 * Checks scheduled tasks in three ways: written to JSON and read back, cloned, and given the
 * default parameters of the predefined jobs. The first two work on objects in memory. The
 * parameter tests need a session on a sample company, because what its tables hold decides whether
 * some parameters are enabled. A test that changes those tables does so through the fixture, which
 * also drops cached query results, and then asks for the parameters again.
 */
#include <gmock/gmock.h>

#include "framework/database/sample_company.h"
#include "framework/messaging/tasks/scheduler_task.h"
#include "framework/services/parameter_cache.h"
#include "platform/services/json.h"
#include "tests/support/company_session.h"
#include "tests/support/printers.h"

using testing::ElementsAre;

namespace {

std::shared_ptr<TScheduleTaskParam> DateParam(const QString& value) {
    return std::make_shared<TScheduleTaskParam>(
        TScheduleTaskParam{.FKEY = u"T"_s, .FVALUE = value, .fValueType = valDate});
}

TEST(ScheduledTask, IsReadBackFromItsJson) {
    TSchedulerTask task;
    task.FID = 7;
    task.FNOTIFICATIONTYPE = {1, 2};
    task.AddRecipient(4, {});
    task.AddRecipient(5, u"a@b.example"_s);
    // The second value is no date. It can still be written, and it is read back as an empty string
    // instead of failing the whole task.
    task.FSETTINGS.FPARAMS = {DateParam(u"31.12.2023"_s), DateParam(u"dün"_s)};
    Json json = task.ToJson();
    // An unset start time and an empty history are left out of the JSON altogether, so reading has
    // to cope without them.
    EXPECT_FALSE(json.contains("STARTTIME") || json.contains("SCHEDULERTASKTRAS"));
    EXPECT_EQ(json["NOTIFICATIONTYPE"], 3);
    // An outside address takes the place of the user: 5 is dropped and SSOUSERID is -1. After
    // reading, the address stands in FOUTERRECIPIENTS and only 4 is left among the users.
    EXPECT_EQ(json["RECIPENTS"][1], (Json{{"SCHEDULETASKID", 7}, {"SSOUSERID", -1}, {"EMAILADD", "a@b.example"}}));
    EXPECT_EQ(json["TASKSETTINGS"]["PARAMS"][0]["VALUE"], "2023-12-31 00:00:00");

    // Reading skips an entry marked IsDefaultParam, so the three entries now in the list give two
    // parameters.
    json["TASKSETTINGS"]["PARAMS"].push_back({{"IsDefaultParam", true}});
    // A history entry belongs to the task it is read into, so it gets 7 and not 99. Its ACTIONDATE
    // is not taken over either and ends up as 1 January 1900, like the missing start time.
    json["SCHEDULERTASKTRAS"].push_back({{"ZELSCHEDULERTASK_ID", 99}, {"ACTIONDATE", "2001-05-05 10:00:00"}});
    json["NEXTTIME"] = "2025-05-01 08:30:00";
    const auto read = TSchedulerTask::Deserialize(JsonText(json));
    EXPECT_EQ(read->FSTARTTIME, EncodeDate(1900, 1, 1));
    EXPECT_DOUBLE_EQ(read->FNEXTTIME, EncodeDate(2025, 5, 1) + EncodeTime(8, 30, 0));
    EXPECT_THAT(read->FNOTIFICATIONTYPE, ElementsAre(1, 2));
    EXPECT_THAT(read->fRECIPENTS, ElementsAre(4));
    EXPECT_THAT(read->FOUTERRECIPIENTS, ElementsAre(u"a@b.example"_s));
    ASSERT_EQ(read->FSETTINGS.FPARAMS.size(), 2u);
    EXPECT_EQ(read->FSETTINGS.FPARAMS[0]->FVALUE, u"31.12.2023"_s);
    EXPECT_EQ(read->FSETTINGS.FPARAMS[1]->FVALUE, QString());
    EXPECT_EQ(read->FHISTORY.at(0).FTASKID, 7);
    EXPECT_EQ(read->FHISTORY[0].FACTIONDATE, EncodeDate(1900, 1, 1));

    // Valid JSON that is no object, text that is no JSON, and an object whose ID is no number all
    // end in the same exception type.
    for (const QString& text : {u"[]"_s, u"görev"_s, uR"({"ID":"yedi"})"_s})
        EXPECT_THROW(TSchedulerTask::Deserialize(text), EConvertError);
}

TEST(ScheduledTask, CopyKeepsCodeAndDropsHistory) {
    TSchedulerTask task;
    task.FID = 7;
    task.FCOMPLETED = true;
    task.FSETTINGS.FCODE = u"SELECT 'Işık'"_s;
    // Type 13 has no default parameters, as the table of jobs below shows, so the copy's list is
    // empty whether parameters are dropped or set anew from the type.
    task.FSETTINGS.FPREDEFINEDTASKTYPE = 13;
    task.FSETTINGS.FPARAMS = {DateParam({})};
    task.AddHistory({});
    const auto copy = task.Clone();
    EXPECT_EQ(copy->FSETTINGS.FCODE, u"SELECT 'Işık'"_s);
    EXPECT_EQ(copy->FID, -1);
    EXPECT_FALSE(copy->FCOMPLETED);
    EXPECT_TRUE(copy->FHISTORY.empty() && copy->FSETTINGS.FPARAMS.empty());
}

class PredefinedTasks : public testing::Test {
protected:
    static TScheduleTaskParams ParamsOf(int type) {
        TScheduleTaskParams params;
        TScheduleTaskSettings::SetDefaultParams(type, params);
        return params;
    }
    // The statement goes straight to the driver, past the cached queries. Without clearing them
    // the next ParamsOf could still see the old rows.
    void Change(const QString& statement) {
        company_.Database.Driver().Execute(statement);
        GetCacheQueryManager().ClearAllQuery();
    }

    CompanySession<> company_{[](SqlDriver& driver) { CreateTestCompany(driver); }};
};

TEST_F(PredefinedTasks, EachJobHasItsParameters) {
    // For each job type, how many parameters it has and the key of the first one. Types absent
    // here, such as 9, 10 and 13, are expected to have none.
    const std::map<int, std::pair<size_t, const char*>> jobs = {{1, {14, "MrpParam.BaslangicTarihi"}},
                                                                {2, {25, "MRP.BASTAR"}},
                                                                {3, {12, "Stokmaliyet.BasTarih"}},
                                                                {4, {9, "MaliyetMuhasebesi.AyKodu"}},
                                                                {5, {2, "Doviz.DovizTarihi"}},
                                                                {6, {2, "StokHareketKontrol.BaslangicStokKodu"}},
                                                                {7, {11, "Iup.IsEmriTeslimTarihiAralikAlt"}},
                                                                {8, {4, "EBelge.BasTarih"}},
                                                                {11, {1, "CariHareketKontrol.CariKod"}},
                                                                {12, {2, "DbIndexMaintance.TableName"}},
                                                                {14, {2, "YevmiyeKontrol.SubeDahil"}},
                                                                {15, {1, "VersionCheck.Download"}},
                                                                {16, {2, "BankaKodGunc.BankaAnaKodu"}},
                                                                {18, {3, "KVKKAnonimlestirme.KayitTipi"}},
                                                                {19, {7, "stkmal.StokKodu"}},
                                                                {20, {20, "SipPrm.FabrikaKodu"}},
                                                                {21, {17, "IsEmPrm.FabrikaKodu"}},
                                                                {22, {5, "MuhasebeDovizCevrim.YilKodu"}},
                                                                {24, {4, "AcikReceteAnalizi.BaslangicMamul"}},
                                                                {25, {2, "EBelge.BasTarih"}},
                                                                {26, {4, "EBelge.BasTarih"}},
                                                                {29, {17, "eArPrm.ApiAratabloMu"}},
                                                                {30, {11, "eArPrm.ApiAratabloMu"}},
                                                                {31, {19, "eInvPrm.ApiAratabloMu"}},
                                                                {32, {13, "eInvPrm.ApiAratabloMu"}},
                                                                {33, {18, "eDisPrm.ApiAratabloMu"}},
                                                                {34, {13, "eDisPrm.ApiAratabloMu"}},
                                                                {35, {13, "eProPrm.BasBelgeNo"}},
                                                                {36, {10, "eProPrm.BasBelgeNo"}},
                                                                {38, {12, "prmMal.BaslangicTarihi"}},
                                                                {39, {13, "prmMuh.Ay"}},
                                                                {40, {9, "prmMuh.Yil"}},
                                                                {41, {1, "prmBnkHarKont.BnkHesKod"}},
                                                                {42, {1, "prmGosterge.GostergeKodu"}}};
    // Goes one type past each end of the table, to 0 and 43, and also covers the gaps in it. A
    // failed expectation prints its type and the loop goes on.
    for (int type = 0; type <= 43; ++type) {
        const TScheduleTaskParams params = ParamsOf(type);
        const auto [count, first] = jobs.contains(type) ? jobs.at(type) : std::pair<size_t, const char*>(0, "");
        EXPECT_EQ(params.size(), count) << type;
        EXPECT_EQ(params.empty() ? QString() : params[0]->FKEY, QString(first)) << type;
    }
    const TScheduleTaskParams banks = ParamsOf(16);
    // Compares pointers: the second parameter must refer to the very object that stands first in
    // the same list, not to an equal one. Both are therefore taken from one call.
    EXPECT_EQ(banks[1]->fFilterParam, banks[0]);
    EXPECT_THAT(*ParamsOf(7)[9]->fDEFFAULTVALUELIST, ElementsAre(testing::Key(Variant(0)), testing::Key(Variant(2))));
}

TEST_F(PredefinedTasks, EnabledParametersDependOnCompany) {
    // Builds both lists anew on each call, because the flags are worked out when the parameters
    // are created.
    const auto enabled = [] { return std::pair(ParamsOf(20)[0]->fENABLED, ParamsOf(38)[2]->fENABLED); };
    EXPECT_EQ(enabled(), std::pair(false, true));
    Change(u"INSERT INTO URMSUBEDEPO VALUES ('00001')"_s);
    Change(u"DELETE FROM TBLSTOKPARAM"_s);
    Change(u"INSERT INTO TBLSTOKPARAM (C_YEDEK3) VALUES ('F')"_s);
    EXPECT_EQ(enabled(), std::pair(true, false));
}

}  // namespace
