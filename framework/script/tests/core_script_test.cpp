/*
 * Tests the script host that the program gives its scripts: what they can reach, how their errors
 * are worded, and how time, nesting and user interface are limited. Scripts start from ZelvarCore,
 * whose ZelLib members give the libraries for dates, database, session, windows and further hosts.
 * The fixture opens a company session first and then creates the host on the thread's globals, so
 * that the libraries answer from that session. Dialogs, opened addresses and the library that
 * opens programs are replaced by recorders or prepared answers.
 */
#include "framework/script/core_script.h"

#include <gtest/gtest.h>

#include <thread>

#include "framework/forms/input_box.h"
#include "framework/data/zel_strings.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/library_slots.h"
#include "platform/controls/standard.h"
#include "platform/runtime/clock.h"
#include "platform/runtime/handles.h"
#include "tests/support/company_session.h"
#include "tests/support/opened_documents.h"
#include "tests/support/recording_host.h"
#include "tests/support/user.h"

namespace {

struct CoreScript : testing::Test {
    Variant Eval(const QString& expression) { return host->Eval(expression); }
    QString ErrorOf(const QString& statement) {
        try {
            host->ExecuteStatement(statement);
        } catch (const Exception& error) {
            return error.Message();
        }
        return {};
    }

    // Must stay before the host, whose initialiser reads the thread's globals. It also outlives
    // the host this way.
    CompanySession<> company;
    std::shared_ptr<ZelvarCoreScript> host = CreateCoreScript(GetThreadStackGlobal());
};

}  // namespace

TEST_F(CoreScript, GivesScriptsOnlyZelvarCoreByDefault) {
    EXPECT_EQ(host->Language(), u"VBS"_s);
    EXPECT_EQ(host->TimeOut(), -1);
    EXPECT_EQ(Eval(u"TypeName(ZelvarCore)"_s).ToText(), u"ICore"_s);
    // Without Option Explicit an unknown name is an empty variable, so IsEmpty shows that the host
    // doesn't offer these two.
    EXPECT_EQ(Eval(u"IsEmpty(AppGlobal) And IsEmpty(InternalScriptControlInterface)"_s), Variant(true));
    // Each read of a library gives a new object. A script that sets something on it, such as
    // TimeOut, must keep it in a variable.
    EXPECT_EQ(Eval(u"ZelvarCore.ZelLibWin32 Is ZelvarCore.ZelLibWin32"_s), Variant(false));

    // The third argument offers the script its own engine as InternalScriptControlInterface.
    const auto withControl = std::make_shared<ZelvarCoreScript>(GetThreadStackGlobal(), true, true);
    EXPECT_EQ(withControl->Eval(u"IsObject(InternalScriptControlInterface) And IsEmpty(AppGlobal)"_s), Variant(true));
    EXPECT_EQ(withControl->Eval(u"InternalScriptControlInterface.Timeout"_s).ToInt(), -1) << "mails take their time";
}

TEST_F(CoreScript, DescribesErrorInSixLines) {
    const QStringList lines = ErrorOf(u"a = 1\r\nb = Sqr(-1)"_s).split(u"\r\n"_s);
    ASSERT_EQ(lines.size(), 6);
    EXPECT_EQ(lines[0], u"Programa eklenmiş bir script hata verdi. Sistem yöneticinize başvurunuz."_s);
    EXPECT_EQ(lines[2], u"Hata No : 5"_s);
    EXPECT_EQ(lines[5], u"Açıklama : Bu işlev bu değerle çağrılamaz: 'Sqr'"_s);
    EXPECT_TRUE(lines[3].startsWith(u"Satır Kolon : 2 "_s)) << lines[3].toStdString();
    EXPECT_EQ(host->Error().Line, 2);
    // What ran before the failing line keeps its effect.
    EXPECT_EQ(Eval(u"a"_s).ToText(), u"1"_s);

    const std::pair<QString, QString> others[] = {
        {u"a = (1"_s, u"Burada ')' olmalı"_s},
        {u"a = 12,5"_s, u"Komut burada bitmeliydi"_s},
        {u"Err.Raise 11, \"\", \"Ücret yok\""_s, u"Ücret yok"_s},
    };
    // Takes everything from the sixth line on. In "12,5" the statement should have ended after 12,
    // because VBScript writes decimals with a point.
    for (const auto& [text, words] : others)
        EXPECT_EQ(ErrorOf(text).section(u"\r\n"_s, 5), u"Açıklama : "_s + words) << text.toStdString();
}

TEST_F(CoreScript, StopsEndlessScripts) {
    host->SetTimeOut(50);
    EXPECT_TRUE(ErrorOf(u"Do : Loop"_s).endsWith(u"Script çok uzun sürdü; durduruldu"_s));
    // The time limit is lifted so that only the limit on nesting can end the next script.
    host->SetTimeOut(-1);
    // This script starts itself again and again, each time in a new host.
    const auto text = std::make_shared<TZelStrings>();
    // The list holds the very script that runs it. Each level hands the list on to a new host, so
    // the depth must be counted across hosts to end in error 28.
    text->List().SetText(
        u"Set h = ZelvarCore.ZelLibScript : h.AddObject \"code\", code, False : h.ExecuteStatement code.Text"_s);
    host->AddObject(u"code"_s, text, false);
    const QString error = ErrorOf(text->List().Text());
    EXPECT_TRUE(error.contains(u"Hata No : 28"_s)) << error.toStdString();
}

// Each of these scripts tries to run longer than the time limit. One that succeeded would set `finished`.
TEST_F(CoreScript, LetsNoScriptBypassTimeLimit) {
    // Here h is a nested host and Engine the engine of the running host. The ways are one long
    // wait, many short ones, a nested host with a looser limit, 20000 nested runs that each stay
    // within a limit of their own, code reached through CodeObject, a Class_Terminate that runs
    // when the host is released, and changes to the engine's own Timeout.
    const QString ways[] = {
        u"ZelvarCore.ZelLibWin32.Delay 2000000000"_s,
        u"For i = 1 To 1000 : ZelvarCore.ZelLibWin32.Delay 250 : Next"_s,
        u"h.TimeOut = -1 : h.ExecuteStatement \"Do : Loop\""_s,
        u"h.TimeOut = 2000000000 : h.ExecuteStatement \"ZelvarCore.ZelLibWin32.Delay 200000\""_s,
        u"h.TimeOut = 10 : For i = 1 To 20000 : h.ExecuteStatement \"Do : Loop\" : Next"_s,
        u"h.AddCode \"Sub S : Do : Loop : End Sub\" : h.CodeObject.S"_s,
        u"h.AddCode \"Class C : Sub Class_Terminate : Do : Loop : End Sub : End Class : Set o = New C\" : Set h = Nothing"_s,
        u"Engine.Timeout = -1 : Engine.ExecuteStatement \"Do : Loop\""_s,
        u"Engine.Timeout = 2000000000 : Do : ZelvarCore.ZelLibWin32.ProcessMes : Loop"_s,
    };
    // All scripts run in one host, because a script that changes the engine must not free the next one from the limit.
    host = std::make_shared<ZelvarCoreScript>(GetThreadStackGlobal(), false, true);
    host->SetTimeOut(60);
    for (const QString& way : ways) {
        // The errors of the way itself are skipped by On Error Resume Next. The short loop behind
        // it gives a limit that passed during the last call a chance to strike before finished is
        // set.
        const QString error = ErrorOf(
            u"On Error Resume Next : Set Engine = InternalScriptControlInterface : Set h = ZelvarCore.ZelLibScript\n"_s +
            way + u"\nFor i = 1 To 1000 : Next : finished = True"_s);
        EXPECT_TRUE(error.contains(u"stopped"_s)) << way.toStdString() << error.toStdString();
        // No earlier way may have set it either, since they share the host and its variables.
        EXPECT_TRUE(Eval(u"finished"_s).IsEmpty()) << way.toStdString();
    }
}

TEST_F(CoreScript, TimeLimitExcludesWaitingForUser) {
    constexpr std::chrono::milliseconds limit{1000};
    Answers user;
    // The dialog alone uses up the whole limit and is then cancelled. The Delay after it would be
    // stopped if that time counted.
    user.Dialog([&](TCommonDialog&) {
        std::this_thread::sleep_for(limit);
        return false;
    });
    host->SetTimeOut(int(limit.count()));
    EXPECT_EQ(ErrorOf(u"Set W = ZelvarCore.ZelLibWin32 : file = W.OpenFolder(\"*.txt\") : W.Delay 1"_s), u""_s);
}

TEST_F(CoreScript, OffersTheServicesOfTheFramework) {
    // The clock stands at noon, so the time of day is 0.5 and twice that is the final 1 in "2821",
    // after last day 28 and month 2.
    const FrozenClock clock(EncodeDate(2023, 2, 15) + 0.5);
    company->SetEnt_Kayit_Tar(EncodeDate(2023, 2, 15));
    company->SetDB_PassWord(u"gizli"_s);
    host->ExecuteStatement(
        uR"(
Set W = ZelvarCore.ZelLibWin32 : Set D = ZelvarCore.ZelLibDate : Set B = ZelvarCore.ZelLibDB
Set S = ZelvarCore.ZelLibSession : Set L = ZelvarCore.ZelLibLocalizationConvert)"_s);
    // CStr makes each result a text, so a comparison shows as True. KarekterDoldur fills on the
    // left up to the width but doesn't cut longer text. With the date in February 2023, a
    // financial year from month 4 runs from April 2022 to March 2023, and month 13 is treated as
    // January.
    const std::pair<QString, QString> cases[] = {
        {u"W.KarekterDoldur(\"42\", 5, \"0\") & W.KarekterDoldur(\"123456\", 5, \"0\")"_s, u"00042123456"_s},
        {u"W.TamSayi(2.345, 2) = 2.35"_s, u"True"_s},
        {u"W.ZelStrToInt(\"x\")"_s, u"0"_s},
        {u"W.KrediKartNoDogrula(\"4111111111111111\")"_s, u"True"_s},
        {u"W.OzelParamVarMi(\"YOK\", \"YOK\")"_s, u"False"_s},
        {u"D.DakikaBul(#10:30#, #10:00#) & D.DakikaBul(#10:00#, #10:30#)"_s, u"30-29"_s},
        {u"D.MaliBaslangicTarihi(4) = DateSerial(2022, 4, 1)"_s, u"True"_s},
        {u"D.MaliBitisTarihi(4) = DateSerial(2023, 3, 31)"_s, u"True"_s},
        {u"D.MaliBaslangicTarihi(13) = DateSerial(2023, 1, 1)"_s, u"True"_s},
        {u"D.MaliBitisTarihi(1) = DateSerial(2023, 12, 31)"_s, u"True"_s},
        {u"D.AyinSonGunu(D.SistemTarihi) & D.Ay(D.SistemTarihi) & CDbl(D.SistemSaati) * 2"_s, u"2821"_s},
        {u"B.Trnk(\"O'Neil\") & B.DBNullConstant & B.DBDateStr(0)"_s, u"'O''Neil' NULL "_s},
        {u"S.DBUser & S.OnayliSurum(3) & S.AdminKullanici"_s, u"DENEME0True"_s},
        {u"L.DateToDBMonth(#2023-02-15#) & L.FarsiMonthToDBMonth(5)"_s, u"25"_s},
    };
    for (const auto& [expression, value] : cases)
        EXPECT_EQ(Eval(u"CStr("_s + expression + u')').ToText(), value) << expression.toStdString();

    EXPECT_TRUE(ErrorOf(u"W.RaiseZelvarException \"Olmaz\""_s).contains(u"Zelvar RTMScript\r\n\r\nOlmaz"_s));
    // A script may not read the password, make itself an administrator, reach the basis class,
    // create foreign objects or ask for a text of two billion characters.
    for (const QString& refused :
         {u"x = S.DBPassword"_s, u"S.AdminKullanici = True"_s, u"x = S.GetBasisStackGlobalInterface.GetBasisClass"_s,
          u"Set f = CreateObject(\"Scripting.FileSystemObject\")"_s, u"x = W.KarekterDoldur(1, 2000000000, 0)"_s})
        EXPECT_NE(ErrorOf(refused), u""_s) << refused.toStdString();
    EXPECT_EQ(Eval(u"TypeName(S.GetBasisStackGlobalInterface)"_s).ToText(), u"IDataGlobal"_s);
}

TEST_F(CoreScript, OpensProgramWithValuesOnlyWhileDesktopIsVisible) {
    QStringList opened;
    OfferedLibrary bridge(u"ZelvarFormBridge.dll"_s);
    // Takes the place of the real function in the library and notes each call as module#program
    // followed by the controls in JSON.
    bridge.Export<void(DataGlobal, int, int, QString)>("DoExecuteZelvarForm",
                                                       [&](DataGlobal, int module, int program, QString controls) {
                                                           opened += u"%1#%2 "_s.arg(module).arg(program) + controls;
                                                       });
    RecordingHost desktop;
    company->SetMainFormHandle(HandleOf(&desktop));
    // Program 30, 13 takes two values, and the missing second one is sent as a space. Program 5, 2
    // takes only the first of the two that L holds by then. Nothing is opened for 999, 1.
    const QString open =
        uR"(
        Set W = ZelvarCore.ZelLibWin32 : Set L = W.GetNewStrList
        L.Add "01"
        W.OpenZelvarForm 30, 13, L
        L.Add "1001"
        W.OpenZelvarForm 999, 1, L
        W.OpenZelvarForm 5, 2, L)"_s;
    desktop.Hide();
    host->ExecuteStatement(open);
    EXPECT_TRUE(opened.isEmpty());
    desktop.Show();
    host->ExecuteStatement(open);
    EXPECT_EQ(opened, QStringList({uR"(30#13 {"Controls":[{"Value":"01","Name":"ISYERI","PropName":""},)"
                                   uR"({"Value":" ","Name":"SICILNO","PropName":""}]})"_s,
                                   uR"(5#2 {"Controls":[{"Value":"01","Name":"CARI_KOD","PropName":""}]})"_s}));
    company->SetZelvar_Modul(301);
    // L is still there from the script before. This program opens without any of its values.
    host->ExecuteStatement(u"W.OpenZelvarForm 301, 24, L"_s);
    EXPECT_EQ(opened.last(), uR"(301#24 {"Controls":[]})"_s);
    EXPECT_TRUE(ErrorOf(u"W.OpenZelvarForm 30, 13, Nothing"_s).contains(u"Hata No : 424"_s));
}

TEST_F(CoreScript, OpensAddressesThatHaveNoScheme) {
    const OpenedDocuments documents;
    // An address without a scheme gets http, one with a scheme stays as it is, and an empty one
    // opens nothing.
    host->ExecuteStatement(
        uR"(
        For Each address In Array("www.ornek.example/a", "https://ornek.example", "")
            ZelvarCore.ZelLibWin32.URLAc address
        Next)"_s);
    EXPECT_EQ(documents.targets, QStringList({u"http://www.ornek.example/a"_s, u"https://ornek.example"_s}));
}

TEST_F(CoreScript, AsksUserOnlyIfUIIsAllowed) {
    Answers user;
    user.Form([](TForm& form) {
        KeepPicture(form, "script_input_box");
        auto& box = dynamic_cast<TfrmInputBox&>(form);
        // Moves behind the default "1", so that typing 5 gives "15" instead of replacing it.
        Press("End");
        Type(u"5"_s);
        box.btnTamamClick(nullptr);
    });
    const QString question = uR"vb(InputBox("Kaç günlük ikramiye ödenecek?", "İkramiye", "1"))vb"_s;
    EXPECT_EQ(Eval(question).ToText(), u"15");
    // Without permission for a user interface, InputBox fails with error 70 and no form appears.
    host->SetAllowUI(false);
    EXPECT_TRUE(ErrorOf(u"x = "_s + question).contains(u"Hata No : 70"_s));
}

TEST_F(CoreScript, WorksInItsOwnSession) {
    const auto other = CreateSession(npMirvalen);
    other->SetSirk_Adi(u"BAŞKA"_s);
    company->SetSirk_Adi(u"BİZİM"_s);
    host->ExecuteStatement(u"Set S = ZelvarCore.ZelLibSession : Set B = ZelvarCore.ZelLibDB"_s);
    // Changed after B was created: the library must ask the session at each use to answer with
    // Oracle's NVL.
    company->SetDataBaseType(dtOracle);
    // The thread now belongs to another company, but the host must keep answering for the one it
    // was created in.
    AttachHostSession(*MakeDataGlobal(other.get(), nullptr, 0, nullptr));
    EXPECT_EQ(Eval(u"ZelvarCore.ZelLibSession.SirketAdi"_s).ToText(), u"BİZİM"_s);
    EXPECT_EQ(Eval(u"B.DBNull"_s).ToText(), u" NVL"_s);
    // Running the script may switch the thread's session only for as long as it runs.
    EXPECT_EQ(ThreadSession, other.get());
    // The other session ends with this function, so the thread must not be left pointing to it.
    AttachHostSession(*MakeDataGlobal(&*company, nullptr, 0, nullptr));
}
