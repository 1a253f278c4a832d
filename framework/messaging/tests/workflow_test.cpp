/*
 * Runs the approval workflow end to end: a script saves a record, which opens a step for the first
 * user of its path, and the step is then approved, rejected or left to expire while the tests read
 * the tables back. SQL passes through a recorder that can refuse or answer statements, and a
 * derived fixture adds local mail and approval servers. Path, settings and clock must be set
 * before the save or action they are to affect.
 */
#include "framework/data/connection_helpers.h"
#include "framework/data/xquery.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/messages.h"
#include "framework/messaging/tests/service_company.h"
#include "framework/messaging/workflow/approval_mail.h"
#include "framework/messaging/workflow/wf_obj_process.h"
#include "platform/services/json.h"
#include "tests/support/local_smtp_server.h"
#include "tests/support/sql_recorder.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

// Approval path Y leads from Ayşe (2) to Ali (12) and Can (13), who share an order, and then to Banu (15). Another
// branch has a path with the same code.
struct Workflow : ServiceCompany {
    Workflow() {
        connections.Export<GetZelvarDbxExport>(
            "GetZelvarDBX", [](auto...) { return DbxSettings{.ConnectionString = SqlRecorder::ConnectionString()}; });
        // Lets go of a connection library loaded earlier, so that the next connection asks the one
        // offered above and goes through the recorder.
        FreeGeneralDll(ConnectionLibrarySlot);
        Sql(u"INSERT INTO TBLWORKPATH (PATHKODU, ACIKLAMA) VALUES ('Y', 'Cari <kart>')"_s);
        // Branch 5 uses the same path code, but its user 40 and its order 9 must not turn up among
        // the steps of branch 0.
        Sql(u"INSERT INTO TBLWORKPATHTRA (SUBE_KODU, PATHKODU, KULLANICINO, SIRA) VALUES (0, 'Y', 2, 1), "
            "(0, 'Y', 12, 2), (0, 'Y', 13, 2), (0, 'Y', 15, 3), (5, 'Y', 40, 2), (5, 'Y', 12, 9)"_s);
        company->SetWorkPlaceVarMi(true);
        company->SetAdminMi(true);
        // Answers with whatever path holds at the time of the save, so a test can switch it
        // between saves. A blank path means no approval.
        paths.Export<void(DataGlobal, int, int, int, quint8, QString&, TObject*, QString, bool, bool, bool)>(
            "PathGoster", [this](DataGlobal, int, int, int, quint8, QString& found, auto...) { found = path; });
        // An existing code is edited in place, otherwise a row is inserted. One workflow call
        // comes before Post, while the fields can still change, the other once the record is
        // stored.
        script->ExecuteStatement(
            uR"vb(
            Sub Kaydet(kod, ad)
                Set q = ZelvarCore.ZelLibDB.GetNewQuery
                q.TableName = "TBLCASABIT"
                q.MasterFieldText = "CARI_KOD"
                q.SQLText = "SELECT * FROM TBLCASABIT"
                q.Open
                If Not q.RecSQL("SELECT * FROM TBLCASABIT WHERE CARI_KOD='" & kod & "'") Then
                    q.Insert
                    q.FieldByName("CARI_KOD").AsString = kod
                End If
                q.FieldByName("CARI_ISIM").AsString = ad
                q.DoWorkPlaceBeforePost ad, 4, 1
                q.Post
                q.DoWorkPlaceAfterPost
            End Sub)vb"_s);
    }

    // Runs before the members are destroyed, so the offered library still exists when its slot is
    // emptied, and no later test is left with it.
    ~Workflow() override { FreeGeneralDll(ConnectionLibrarySlot); }

    void Save(const QString& code = u"C1"_s, const QString& name = u"Ad"_s) {
        script->ExecuteStatement(uR"(Kaydet "%1", "%2")"_s.arg(code, name));
    }
    // Throws a plain Exception if the user has no step. A test that expects EZelvarWarning
    // therefore fails, rather than passes, when the step it means to try is not there.
    static WaitingStep WaitingStepOf(int user) {
        for (const WaitingStep& waiting : WFObjProcess::WaitingSteps(wfCallDefault))
            if (waiting.Step.KULLANICINO == user) return waiting;
        throw Exception(u"Nothing waits for user %1"_s.arg(user));
    }
    static bool Act(int user, TWFDurum state = wfDOnaylanmis) {
        return WFObjProcess::ObjProcess(state, WaitingStepOf(user));
    }
    QStringList WaitingUsers() { return Rows(u"SELECT KULLANICINO FROM TBLWORKFLOWTRA WHERE DURUMU='B' ORDER BY 1"_s); }
    QStringList Records() { return Rows(u"SELECT CARI_KOD, ONAYTIPI, ONAYNUM FROM TBLCASABIT ORDER BY 1"_s); }
    static void ChangeSettings(int user, const QString& status,
                               const std::function<void(TOperationalBehavior&)>& change) {
        TOperationalBehavior behavior(u"Y"_s, status, user);
        change(behavior);
        behavior.WriteObjectToDB();
    }

    SqlRecorder recorder{company.Database.ConnectionString()};
    OfferedLibrary connections{u"ZelDBXC.DLL"_s};
    QString path = u"Y"_s;
    OfferedLibrary paths{u"WorkFlow.DLL"_s};
};

TEST_F(Workflow, RecordIsApprovedOnlyAfterLastUserOfPath) {
    Save();
    Save(u"C1"_s, u"Beklerken değişti"_s);
    EXPECT_THAT(Records(), ElementsAre(u"C1|I|1"));
    EXPECT_THAT(WaitingUsers(), ElementsAre(u"2"));
    EXPECT_THROW(Act(2, wfDRed), EZelvarWarning) << "there is nobody before her";
    EXPECT_FALSE(Act(2));
    EXPECT_THAT(WaitingUsers(), ElementsAre(u"12", u"13"));
    Act(12, wfDRed);
    EXPECT_THAT(WaitingUsers(), ElementsAre(u"2"));
    Act(2);
    Act(13);
    Act(15, wfDRed);
    EXPECT_THAT(WaitingUsers(), ElementsAre(u"13")) << "the last one rejects to him who passed it on";
    Act(13);
    EXPECT_THAT(Records(), ElementsAre(u"C1|I|1"));
    EXPECT_TRUE(Act(15, wfDImzaliOnay));
    EXPECT_THAT(Records(), ElementsAre(u"C1|A|1"));
    // Each row gives user, state, who closed the step, the step it came from and the approval
    // number. Steps 2 and 3 both come from step 1 and were both closed by Ali's rejection; step 4
    // comes from step 2.
    EXPECT_THAT(Rows(u"SELECT KULLANICINO, DURUMU, KAPKULLANICINO, ONCEKIINCKEYNO, ONAYNUMARASI FROM TBLWORKFLOWTRA "
                     "WHERE INCKEYNO<=4"_s),
                ElementsAre(u"2|O|2|0|1", u"12|R|12|1|1", u"13|R|12|1|1", u"2|O|2|2|1"));

    // An edit after approval turns A into U and keeps number 1. C2 is saved with a blank path and
    // gets neither type nor number.
    Save(u"C1"_s, u"Sonra değişti"_s);
    path = u"  "_s;
    Save(u"C2"_s);
    EXPECT_THAT(Records(), ElementsAre(u"C1|U|1", u"C2|NULL|NULL"));
    TWorkFlowTra::DeleteCondition(1);
    EXPECT_THAT(Rows(u"SELECT ACIKLAMA FROM TBLWORKFLOWTRA WHERE DURUMU IN ('S','B')"_s),
                ElementsAre(u"Kayıt \"DENEME\" isimli kullanıcı tarafından silindi."));
}

TEST_F(Workflow, NobodyApprovesOutOfTurn) {
    Save();
    WaitingStep forged = WaitingStepOf(2);
    forged.Step.KULLANICINO = 15;
    EXPECT_THROW(WFObjProcess::ObjProcess(wfDOnaylanmis, forged), EZelvarWarning);
    Act(2);
    // Can's step is fetched while it is open. Ali's approval then closes it, so the held copy is
    // out of date. Act would look the step up again and find nothing.
    const WaitingStep slower = WaitingStepOf(13);
    Act(12);
    EXPECT_THROW(WFObjProcess::ObjProcess(wfDOnaylanmis, slower), EZelvarWarning);
    Sql(u"DELETE FROM TBLWORKPATHTRA WHERE KULLANICINO=15"_s);
    EXPECT_THROW(Act(15), EZelvarWarning);
    EXPECT_THAT(WaitingUsers(), ElementsAre(u"15"));
    EXPECT_THAT(Records(), ElementsAre(u"C1|I|1"));
}

TEST_F(Workflow, FailedStepChangesNothing) {
    Save();
    // Approving closes the old step and inserts the next one. When the insert fails, the closing
    // must be undone too, so the row is back in state B without a closer or leaving time.
    recorder.Refuse(u"INSERT INTO TBLWORKFLOWTRA"_s, {.description = u"Disk dolu"_s, .nativeError = 1105});
    EXPECT_THROW(Act(2), Exception);
    EXPECT_THROW(Save(u"C2"_s), Exception);
    EXPECT_THAT(Rows(u"SELECT DURUMU, KAPKULLANICINO, CIKISZAMANI FROM TBLWORKFLOWTRA"_s), ElementsAre(u"B|NULL|NULL"));

    // Banu is last on the path, so her approval would change the tables listed in WFONTABLES. The
    // second entry is more than a table name, so the whole approval is refused and the first table
    // stays unchanged too.
    Sql(u"UPDATE TBLWORKFLOWTRA SET KULLANICINO=15, WFONTABLES='TBLCASABIT,TBLCASABIT SET CARI_KOD=1 --'"_s);
    EXPECT_THROW(Act(15), EZelvarWarning);
    EXPECT_THAT(Records(), ElementsAre(u"C1|I|1"));

    // This table has two pairs of approval number and type. Approval 1 changes just the type
    // beside number 1, in the first pair of one row and the second pair of the other; number 7
    // keeps I.
    Sql(u"INSERT INTO TBLMCEK (ONAYNUM, ONAYTIPI, VONAYNUM, VONAYTIPI) VALUES (1, 'I', 7, 'I'), (7, 'I', 1, 'I')"_s);
    Sql(u"UPDATE TBLWORKFLOWTRA SET WFONTABLES='TBLCASABIT,TblMCek'"_s);
    EXPECT_TRUE(Act(15));
    EXPECT_THAT(Rows(u"SELECT ONAYTIPI, VONAYTIPI FROM TBLMCEK"_s), ElementsAre(u"A|I", u"I|A"));
}

TEST_F(Workflow, DelegationSettingsChooseNextUser) {
    ChangeSettings(2, u"O"_s, [](auto& behavior) { behavior.DelegationType = wfDelegateToLast; });
    ChangeSettings(15, u"R"_s, [](auto& behavior) {
        behavior.DelegationType = wfDelegateToDefine;
        // DelegatedUser holds an order, not a user number: 2 leads to Ali and Can, not to Ayşe.
        behavior.DelegatedUser = 2;
    });
    ChangeSettings(12, u"O"_s, [](auto& behavior) { behavior.DelegationType = wfDelegateToFirst; });
    EXPECT_THAT(Rows(u"SELECT DELEGATIONTYPE, EMAILTYPE FROM TBLWORKPATHOPERATOR ORDER BY MASUSERCODE"_s),
                ElementsAre(u"1|-1", u"0|-1", u"2|-1"));
    Save();
    Act(2);
    Act(15, wfDRed);
    EXPECT_THAT(WaitingUsers(), ElementsAre(u"12", u"13"));
    Act(12);
    EXPECT_THAT(WaitingUsers(), ElementsAre(u"2"));

    ChangeSettings(2, u"O"_s, [](auto& behavior) {
        behavior.DelegationType = wfDelegateToDefine;
        // Order 9 exists only in branch 5, so the step goes to the next order of the path, as it
        // would without this setting.
        behavior.DelegatedUser = 9;
    });
    EXPECT_FALSE(Act(2)) << "nobody has that order, and nobody approved";
    EXPECT_THAT(WaitingUsers(), ElementsAre(u"12", u"13"));
}

TEST_F(Workflow, OverdueStepIsPassedOnButNotOnHolidays) {
    const TDateTime friday = EncodeDate(2023, 6, 2);
    const auto waitingAt = [&](TDateTime moment) {
        const FrozenClock later(moment);
        WFObjProcess::DelegateExpiredWorks();
        return WaitingUsers().join(u',');
    };
    // Starts over with a step opened for Ali and Can on Friday at 10:00, with a limit of 1500
    // minutes. Only the given columns are set, so settings from an earlier call stay in force.
    const auto enter = [&](const QString& settings) {
        Sql(u"DELETE FROM TBLWORKFLOWTRA"_s);
        Sql(u"DELETE FROM TBLCASABIT"_s);
        Sql(u"UPDATE TBLWORKPATHTRA SET SURE=1500, %1 WHERE SIRA=2"_s.arg(settings));
        const FrozenClock then(friday + EncodeTime(10, 0, 0));
        Save();
        Act(2);
    };
    Sql(u"INSERT INTO ZELVAR..TAKVIMTRA (KOD, TARIH) VALUES ('T', '2023-06-03'), ('T', '2023-06-04')"_s);
    Sql(u"INSERT INTO TBLWORKPATHTRA (PATHKODU, KULLANICINO, SIRA, SURE) VALUES ('Y', 1, 255, 1)"_s);

    enter(u"TAKVIMEBAKILSIN='H'"_s);
    // 1500 minutes are 25 hours, so the limit ends on Saturday at 11:00, between these two
    // moments.
    EXPECT_EQ(waitingAt(friday + 1 + EncodeTime(10, 59, 0)), u"12,13");
    EXPECT_EQ(waitingAt(friday + 1 + EncodeTime(11, 1, 0)), u"15");
    EXPECT_EQ(waitingAt(friday + 100), u"15") << "she has no time limit";

    // The limit ends on Saturday, now a holiday, and moves to the start of Monday; at midnight
    // exactly the step still waits. Holidays are not merely left out of the 1500 minutes, which
    // would give Monday 11:00.
    enter(u"TAKVIMEBAKILSIN='E', OVERDUETIPI='Y'"_s);
    EXPECT_EQ(waitingAt(friday + 3), u"12,13");
    EXPECT_EQ(waitingAt(friday + 3 + EncodeTime(0, 1, 0)), u"1");
    EXPECT_EQ(waitingAt(friday + 100), u"1");

    enter(u"C_YEDEK1='E'"_s);
    // The run has to leave the admin flag as it found it, which is checked afterwards.
    company->SetAdminMi(false);
    EXPECT_EQ(waitingAt(friday + 100), u"12,13");
    EXPECT_FALSE(company->AdminMi());
}

TEST_F(Workflow, ChangedPathSendsRecordBackToCreator) {
    Save();
    Act(2);
    int first = 0;
    QString current;
    WFObjProcess::PrepareUserWorkPath(1, first, current);
    EXPECT_EQ(std::pair(first, current), std::pair(2, u"Y"_s));
    EXPECT_TRUE(WFObjProcess::CheckAndUpdatePath(u"Z"_s, 1, 2, {}));
    EXPECT_FALSE(WFObjProcess::CheckAndUpdatePath(u"Z"_s, 1, 2, u"Y"_s));
    // The open steps of Ali and Can end in state M and keep path Y, while Ayşe gets a new one on
    // path Z. The two calls together open one step, not two.
    EXPECT_THAT(Rows(u"SELECT KULLANICINO, DURUMU, PATHKODU FROM TBLWORKFLOWTRA WHERE INCKEYNO>1"_s),
                ElementsAre(u"12|M|Y", u"13|M|Y", u"2|B|Z"));

    Sql(u"DELETE FROM TBLWORKFLOWTRA"_s);
    Save(u"C2"_s);
    Act(2);
    Act(12);
    Sql(u"DELETE FROM TBLWORKPATHTRA WHERE KULLANICINO=2"_s);
    WFObjProcess::DelegateBackToCreators(u"Y"_s);
    EXPECT_THAT(WaitingUsers(), ElementsAre(u"12", u"13"))
        << "a creator who has left doesn't approve it by his absence";
}

TEST_F(Workflow, UpgradeCreatesSettingsOfOldPathsOnce) {
    Sql(u"UPDATE TBLWORKPATH SET C_YEDEK1='E', GONDERIMSEKLI=1"_s);
    Sql(u"INSERT INTO TBLWORKPATH (SUBE_KODU, PATHKODU, C_YEDEK1, GONDERIMSEKLI) VALUES (5,'Y','E',0), (5,'BOS','H',1)"_s);
    for (int run = 0; run < 2; ++run) {
        user.Form([](TForm&) { Settle(); });
        WFObjProcess::DoStartWfBL(wfBLSystemUpgrade);
        // User -1 stands for the path as a whole. With GONDERIMSEKLI 1 only that row and the last
        // user, 15, take over E, with mail type 3, and the others get H and 1. With 0 every row
        // takes E and 1. BOS has no users and gets just the row for the path. The second run must
        // add nothing.
        EXPECT_THAT(Rows(u"SELECT SUBE_KODU, MASPATHCODE, MASUSERCODE, EMAIL, EMAILTYPE FROM TBLWORKPATHOPERATOR "
                         "WHERE STATUS='R' ORDER BY 1, 2, 3"_s),
                    ElementsAre(u"0|Y|-1|E|3", u"0|Y|2|H|1", u"0|Y|12|H|1", u"0|Y|13|H|1", u"0|Y|15|E|3",
                                u"5|BOS|-1|H|3", u"5|Y|-1|E|1", u"5|Y|12|E|1", u"5|Y|40|E|1"));
    }
}

TEST_F(Workflow, ScriptRenewsSecurityPolicyOfTable) {
    // The table appears to have a policy already, so renewing must drop it before adding it. These
    // answers also keep Oracle statements away from the test database.
    recorder.Answer(u"USER_POLICIES"_s, {{{u"POLICY_NAME"_s, ftString}}, {{u"VAR"_s}}});
    recorder.Answer(u"DBMS_RLS"_s, {});
    TWorkFlowTra::PolicyProcess(wfPlcAdd);  // payroll has no policies
    script->ExecuteStatement(uR"(ZelvarCore.ZelLibDB.GetNewQuery.AddWorkplacePolicy "A'B")"_s);
    // Counts everything sent so far, which also shows that PolicyProcess sent nothing. The
    // apostrophe in the table name has to be doubled in both statements.
    const QStringList sent = recorder.Texts().filter(u"DBMS_RLS"_s);
    ASSERT_EQ(sent.size(), 2);
    EXPECT_THAT(sent[0].toStdString(),
                HasSubstr("DROP_POLICY(SYS_CONTEXT('USERENV','SESSION_USER'),'A''B','ZDIWFPLC_A''B')"));
    EXPECT_THAT(sent[1].toStdString(),
                HasSubstr("'A''B','ZDIWFPLC_A''B',SYS_CONTEXT('USERENV','SESSION_USER'),'WFPOLICY'"));
}

// --- Mail ---

struct WorkflowMail : Workflow {
    WorkflowMail() {
        company->SetEPosta_Uygulamasi(u'E');
        company->SetSMTPServerName(mailServer.Host());
        SetProgramParameter(u"WORKFLOW"_s, u"URL"_s, u"https://onay.example"_s);
    }
    void UseService() {
        Sql(u"INSERT INTO TBLONLINEONAYSETTING VALUES (1, '%1')"_s.arg(service.Address({})));
        Sql(u"INSERT INTO TBLPARAM (ONLINE_ONAY_SISTEMI, ISAKIS_ONLINE_ONAY_SISTEMI) VALUES ('E', 'E')"_s);
    }
    // Returns answer as it is if a test has set one. Otherwise the posted approval comes back with
    // links that contain its USERID, so a mail shows for whom its links were made. The quote and
    // tag in RedLink test the escaping.
    HttpResponse Serve(const HeardRequest& request) const {
        if (!answer.isEmpty()) return {200, u"application/json"_s, answer};
        Json approval = Json::parse(request.Body.toStdString());
        const std::string link = "https://onay.example/" + approval["USERID"].dump();
        approval.update({{"ID", 77}, {"ApproveLink", link + "/evet"}, {"RedLink", link + "/hayir\"><b>"}});
        return {200, u"application/json"_s, JsonText({{"IsSuccessful", true}, {"Data", approval}}).toUtf8()};
    }

    // Declared ahead of service, so it outlives the server whose handler reads it.
    QByteArray answer;
    const LocalSmtpServer mailServer;
    const LocalHttpServer service{[this](const HeardRequest& request) { return Serve(request); },
                                  LocalHttpServer::Enciphered};
};

TEST_F(WorkflowMail, SettingsChooseRecipients) {
    Save();
    TWorkFlowTra step = WaitingStepOf(2).Step;
    // Each case gives who closed the step, what happened, whom to tell and the expected names. A
    // closer is not told of his own action, hence the empty last case, and a rejection looks back
    // along the path. The receiver passed below is an order: 3 is Banu.
    const std::tuple<int, TWFProcessType, TWFMailType, QString> cases[] = {
        {12, wfProOnay, wfmailNext, u"b"_s},
        {12, wfProRed, wfmailNext, u"ayse"_s},
        {15, wfProOnay, wfmailPreEveryone, u"a,ayse"_s},
        {12, wfProOnay, wfmailEveryone, u"b,ayse"_s},
        {15, wfProOnay, wfmailFirst, u"ayse"_s},
        {2, wfProDelayed, wfmailDefine, u"b"_s},
        {15, wfProOnay, wfmailRecordOwner, u"ayse"_s},
        {2, wfProOnay, wfmailRecordOwner, {}},
    };
    for (const auto& [closer, process, type, names] : cases) {
        const size_t before = mailServer.Mails().size();
        step.KAPKULLANICINO = closer;
        ApprovalMail(step, {.process = process, .type = type, .receiver = 3});
        // Without the count, a case that sends nothing would be judged by the mail of the case
        // before.
        const QStringList told =
            mailServer.Mails().size() > before ? mailServer.Mails().back().Recipients : QStringList();
        EXPECT_EQ(told.join(u',').remove(u"@ornek.example"_s), names) << closer << ' ' << type;
    }
}

TEST_F(WorkflowMail, OnlyWaitingUsersGetApprovalButtons) {
    UseService();
    ChangeSettings(2, u"O"_s, [](auto& behavior) {
        behavior.Email = true;
        behavior.EmailType = wfmailEveryone;
    });
    Save(u"C1"_s, u"<a href=x>Onay</a>"_s);
    Act(2);

    const std::vector<HeardMail> mails = mailServer.Mails();
    ASSERT_EQ(mails.size(), 2);
    EXPECT_THAT(mails[0].Recipients, ElementsAre(u"b@ornek.example"));
    const std::string general = mails[0].Body.toStdString(), personal = mails[1].Body.toStdString();
    EXPECT_THAT(general, HasSubstr("https://onay.example/WorkList.aspx?sirket="));
    EXPECT_THAT(general, HasSubstr("&lt;a href=x&gt;Onay"));
    EXPECT_THAT(general, HasSubstr("Y/Cari &lt;kart&gt;"));
    EXPECT_THAT(general, HasSubstr("Kayıt AYŞE tarafından onaylandı."));
    EXPECT_THAT(general, Not(testing::ContainsRegex("accept|evet")));
    EXPECT_THAT(mails[1].Recipients, ElementsAre(u"a@ornek.example"));
    EXPECT_THAT(personal, HasSubstr(R"(href="https://onay.example/12/evet")"));
    EXPECT_THAT(personal, HasSubstr("/12/hayir&quot;&gt;&lt;b&gt;"));

    HeardRequest asked = service.Requests().at(0);
    EXPECT_EQ(asked.Path, u"/api/Approval//Generate");
    EXPECT_FALSE(asked.Headers[u"trustedkey"_s].isEmpty());
    EXPECT_THAT(asked.Body.toStdString(),
                HasSubstr(R"("USERID":2,"ISLEM_TIPI":2,"DURUM":0,"KAYITTARIHI":"2023-05-31 09:00:00","ERPFilter":{)"
                          R"("TableName":"TBLWORKFLOWTRA","ColumnName":"ONLINE_ONAY_ID",)"
                          R"("WhereStr":"ONAYNUMARASI=1 AND DURUMU='B'"}})"));
    // The local service writes to no table, so 77 was stored from its reply. Can's step gets it as
    // well, though no mail went to him.
    EXPECT_THAT(Rows(u"SELECT ONLINE_ONAY_ID FROM TBLWORKFLOWTRA"_s), ElementsAre(u"NULL", u"77", u"77"));
}

TEST_F(WorkflowMail, IsSentWithoutButtonsWhenServiceRefuses) {
    UseService();
    answer = R"({"IsSuccessful":false,"ErrorDesc":"kapalı"})";
    ChangeSettings(2, u"O"_s, [](auto& behavior) {
        behavior.Email = true;
        behavior.EmailType = wfmailNext;
    });
    Save();
    Act(2);
    EXPECT_THAT(mailServer.Mails().at(0).Body.toStdString(), Not(HasSubstr("tıklayınız")));

    const TOnlineApproval approval;
    // Failures surface differently: UpdateLink throws with the service's description, GetAll
    // returns an empty optional, and GenerateLink returns false, here for an answer that is no
    // JSON.
    EXPECT_THAT([&] { approval.UpdateLink(); },
                testing::Throws<Exception>(testing::Property(&Exception::Message, u"Error : kapalı"_s)));
    EXPECT_FALSE(approval.OnlineApprovalController.GetAll());
    answer = "<html>";
    EXPECT_FALSE(approval.GenerateLink());
    answer = R"({"IsSuccessful":true,"Data":[{"ID":1},{"ID":2,"CEVAPTARIHI":"2023-05-31T09:00:00.123"}]})";
    // The fraction .123 is dropped, which makes the time equal to the fixture's clock, standing at
    // 09:00:00.
    EXPECT_EQ(approval.OnlineApprovalController.GetAll().value().at(1).CEVAPTARIHI, Now());
}

}  // namespace
