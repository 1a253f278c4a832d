/*
 * Publishes a report to a web service, deletes it and reads folder and report lists, against an
 * enciphered HTTP server inside the test. The fixture stores the server's address as a program
 * parameter and saves a report template; Answer chooses the reply from method and path. Tests
 * steer the replies through refused_, stalled_ and folders_, which must be set before the call
 * under test. They then check the requests heard, the messages shown and the report number stored
 * with the template.
 */
#include <QScopedValueRollback>
#include <thread>

#include "framework/reports/navigator/frm_navigator_folder.h"
#include "framework/reports/navigator/web_navigator_client.h"
#include "framework/reports/navigator/web_navigtor_schedule_form.h"
#include "framework/reports/templates/rapor_taslak_engine.h"
#include "framework/reports/tests/people_selection.h"
#include "platform/data/client_dataset.h"
#include "platform/runtime/clock.h"
#include "platform/services/json.h"
#include "platform/web/trusted_certificate.h"
#include "tests/support/local_http_server.h"

using testing::ElementsAre;

namespace {

HttpResponse SuccessAnswer(const Json& data) {
    return {200, u"application/json"_s, JsonText({{"succeeded", true}, {"data", data}}).toUtf8()};
}

// Pages count from 1 and hold up to 1000 ids: with 2500 folders, page 3 gives 2001 to 2500 and no
// next page. Folder 3 names folder 4 as its parent, which comes later in the list.
Json FolderPage(int page, int count) {
    Json items = Json::array();
    for (int id = page * 1000 - 999; id <= std::min(page * 1000, count); ++id)
        items.push_back({{"id", id}, {"parentId", id == 3 ? 4 : -1}, {"name", "K" + std::to_string(id)}});
    return {{"items", items}, {"hasNextPage", page * 1000 < count}};
}

class Navigator : public PeopleSelection {
protected:
    Navigator() {
        company_->PrgParam()->AddPrgItem(u"RAPOR"_s, u"WEBNAVIGATORURL"_s, server_.Address());
        taslak_->RapForDataAciklama = u"Liste"_s;
        taslak_->YetkilendirmeTipi = tytGrupBazinda;
        taslak_->YetkiliKullanicilar = {u"-7"_s};
        TRaporTaslakEngine().RaporTaslakBilgiKaydet(taslak_);
    }

    HttpResponse Answer(const HeardRequest& request) const {
        // Both switches are compared with the method, a space and the whole path including its
        // query. The delay comes first, so a call can be both late and refused. A refusal still
        // has status 200; only its body tells of it.
        const QString call = request.Method + u' ' + request.Path;
        if (call == stalled_) std::this_thread::sleep_for(std::chrono::milliseconds(400));
        if (call == refused_) return {200, {}, R"({"succeeded":false,"message":"M","errors":["a","b"]})"};
        if (call == u"POST /api/Auth/Token") return SuccessAnswer({{"accessToken", "jeton"}});
        if (call == u"POST /api/WebReports") return SuccessAnswer(15);
        if (call.contains(u"/Reports?"))
            return SuccessAnswer(
                {{"reports", {{"items", {{{"id", 8}, {"syncDate", "2023-12-31T10:30:00.1234567+03:00"}}}}}}});
        if (call.startsWith(u"GET /api/WebFolders"))
            return SuccessAnswer(FolderPage(call.section(u"page="_s, 1).section(u'&', 0, 0).toInt(), folders_));
        return SuccessAnswer(nullptr);
    }
    // Finds the first request with this path, whatever its method. The "null" body lets BodyOf
    // return a JSON null when nothing was heard, so that a comparison fails instead of the
    // parsing.
    HeardRequest Heard(const QString& path) const {
        for (const HeardRequest& request : server_.Requests())
            if (request.Path == path) return request;
        return {.Body = "null"};
    }
    Json BodyOf(const QString& path) const { return ParseJson(QString::fromUtf8(Heard(path).Body)); }
    int ReadStoredReportId() const {
        return TRaporTaslakEngine::FindRaporTaslakBilgi(taslak_->RapForDataSirano)->WebNavigatorRaportId;
    }

    // The answers are queued first, because the schedule form and the message box come up during
    // PublisAsNavigatorReport. The work passed in runs just before the save button is clicked, so
    // it must leave a valid schedule behind.
    void Publish(const std::function<void(TWebNavigtorScheduleForm&)>& work = [](auto&) {}) {
        user_.Box(mrOk).Form([&](TForm& shown) {
            auto& form = dynamic_cast<TWebNavigtorScheduleForm&>(shown);
            work(form);
            ClickOn(*form.Kaydet);
        });
        taslak_->PublisAsNavigatorReport({{"Version", 1}}, ParseJson(uR"({
            "columns": [{"name": "G", "type": "DateTime"}, {"name": "N", "type": "Text"}],
            "data": [{"G": "", "N": "toplam"}, {"G": "31.12.2023", "N": "31.12.2023"}]})"));
    }

    QString refused_, stalled_;
    int folders_ = 2;
    const TrustedCertificate trusted_{LocalServer::Certificate()};
    // The handler reads refused_, stalled_ and folders_, so these are declared above the server:
    // they exist before it starts and are destroyed after it.
    LocalHttpServer server_{[this](const HeardRequest& request) { return Answer(request); },
                            LocalHttpServer::Enciphered};
    const RaporTaslak taslak_ = std::make_shared<TRaporTaslakBilgi>(rttModulRaporlari);
};

TEST_F(Navigator, ReportIsPublishedForEntitledUsersAndDeleted) {
    Change(
        u"INSERT INTO TBLKULLANP (ISYERI, KULLANICI_NO, GRUPKODU, SSOUSERID) VALUES ('01', 71, -7, 171), ('01', 72, -8, 172)"_s);
    // The start time is expected one minute after the present, so the frozen 09:00 becomes 09:01
    // in the published task.
    const FrozenClock clock(EncodeDate(2025, 5, 2) + EncodeTime(9, 0, 0));
    Publish([&](TWebNavigtorScheduleForm& form) {
        form.RaporAdi->SetText(u"Maaşlar"_s);
        user_.Form([](TForm& shown) {
            auto& picker = dynamic_cast<TfrmNavigatorFolder&>(shown);
            picker.Klasorler->SetSelected(picker.Klasorler->Items()->Item(1));
            ClickOn(*picker.Sec);
        });
        ClickOn(*form.KlasorRehber);
        KeepPicture(form, "navigator_schedule");
    });
    EXPECT_THAT(user_.Shown, ElementsAre(u"Rapor Navigator üzerinde yayınlandı"_s));
    EXPECT_EQ(BodyOf(u"/api/Auth/Token"_s)["username"], "DENEME");
    EXPECT_TRUE(Heard(u"/api/Auth/Token"_s).Headers[u"x-zelvar-user"_s].endsWith(u":true"));
    EXPECT_EQ(Heard(u"/api/Auth/Token/Revoke"_s).Headers[u"authorization"_s], u"Bearer jeton"_s);
    const Json report = BodyOf(u"/api/WebReports"_s);
    EXPECT_EQ(report["name"], "Maaşlar");
    EXPECT_EQ(report["folderId"], 2);
    // Only user 71 belongs to group -7, the one entitled in the fixture, and is sent under
    // SSOUSERID 171.
    EXPECT_EQ(report["authorities"], ParseJson(uR"([{"id":171,"type":"User"}])"));
    EXPECT_EQ(report["scheduledTasks"][0]["startTime"], "2025-05-02T09:01:00.000Z");
    EXPECT_EQ(report["scheduledTasks"][0]["selectedDays"].size(), 7u);
    EXPECT_EQ(TWebNavigatorReportObject::Deserialize(JsonText(report)).Serialize(), JsonText(report));
    // Row 1 has the same date text in both columns: the DateTime column is converted, the Text
    // column is not.
    EXPECT_EQ(BodyOf(u"/api/WebReports/15/Data"_s)["data"][1],
              (Json{{"G", "2023-12-31 00:00:00"}, {"N", "31.12.2023"}}));
    EXPECT_EQ(ReadStoredReportId(), 15);

    // A refused deletion must keep the number, otherwise the report on the server could not be
    // deleted later.
    refused_ = u"DELETE /api/WebReports/15"_s;
    taslak_->DeleteNavigatorReport(true);
    EXPECT_EQ(ReadStoredReportId(), 15);
    refused_.clear();
    taslak_->DeleteNavigatorReport(true);
    EXPECT_EQ(ReadStoredReportId(), 0);
}

TEST_F(Navigator, ScheduleWithoutValidDaysIsRefused) {
    Publish([&](TWebNavigtorScheduleForm& form) {
        form.Siklik->SetItemIndex(int(TUpdateFrequency::Weekly));
        EXPECT_THROW(form.BuildScheduleFromForm(nullptr), Exception);
        form.Siklik->SetItemIndex(int(TUpdateFrequency::Monthly));
        form.AyinGunu->SetText(u"45"_s);
        EXPECT_THAT([&] { form.BuildScheduleFromForm(nullptr); },
                    testing::Throws<Exception>(
                        testing::Property(&Exception::Message, u"Ayın günü 1 ile 31 arasında olmalıdır."_s)));
        user_.Form([&](TForm& shown) {
            auto& picker = dynamic_cast<TfrmNavigatorFolder&>(shown);
            // The folder is created at once, so cancelling the picker afterwards does not take the
            // request back.
            picker.OnAddFolder(1, u"Yeni'ş"_s);
            picker.ModalResult = mrCancel;
        });
        ClickOn(*form.KlasorRehber);
        // Publish clicks the save button next, and day 45 of a monthly schedule would not pass.
        form.Siklik->SetItemIndex(0);
    });
    EXPECT_EQ(BodyOf(u"/api/WebFolders"_s), (Json{{"parentId", 1}, {"name", "Yeni'ş"}}));
}

TEST_F(Navigator, RefusedOrUnansweredRequestFails) {
    refused_ = u"POST /api/WebReports"_s;
    Publish();
    EXPECT_TRUE(user_.Shown.last().startsWith(u"Rapor Navigator üzerinde yayınlarıken hata oluştu M"));
    EXPECT_EQ(ReadStoredReportId(), 0);

    refused_ = u"POST /api/WebFolders"_s;
    const auto client = TWebNavigatorClient::GetNewClient();
    EXPECT_FALSE(client->AddWebFolder(-1, u"Yeni"_s));
    EXPECT_EQ(client->LastError(), u"M\r\r1: a\r2: b\r"_s);

    // Even if sending the data fails, the report exists on the server. Its number must be stored, so that it can be
    // deleted.
    stalled_ = u"POST /api/WebReports/15/Data"_s;
    // Shorter than the 400 ms delay in Answer, so the client gives up waiting. The limit is static
    // and would otherwise stay changed for later tests.
    const QScopedValueRollback limit(TWebNavigatorClient::TimeLimit, std::chrono::milliseconds(300));
    // refused_ names another call by now, so creating the report succeeds with 15 and only sending
    // its data fails.
    Publish();
    EXPECT_TRUE(user_.Shown.last().endsWith(u"Bilinmeyen Bir Hata Oluştu"));
    EXPECT_EQ(ReadStoredReportId(), 15);
}

TEST_F(Navigator, ReadsAllPagesOfFolderList) {
    folders_ = 2500;
    const auto client = TWebNavigatorClient::GetNewClient();
    TClientDataSet table;
    EXPECT_TRUE(client->GetWebFolders(table));
    EXPECT_EQ(table.RecordCount(), 2499);  // folder 3 is left out, because it comes before its parent
    EXPECT_EQ(server_.Requests().size(), 3u);

    folders_ = 2;
    EXPECT_TRUE(client->GetWebReports(table));
    ASSERT_EQ(table.RecordCount(), 1);
    // The seven decimals are cut to milliseconds, and the offset does not shift the hour.
    EXPECT_EQ(DateToIso(table.FieldByName(u"syncDate")->AsDateTime()), u"2023-12-31 10:30:00.123"_s);
    EXPECT_TRUE(table.FieldByName(u"lastUpdDate")->IsNull());
    EXPECT_EQ(client->GetLastCreatedReportId(1, u"A&B"_s, u"Liste"_s), 8);
    // Unescaped, the ampersand would end the name and begin another query parameter.
    EXPECT_TRUE(server_.Requests().back().Path.contains(u"A%26B"));
}

}  // namespace
