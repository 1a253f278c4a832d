#include <gtest/gtest.h>

#include <QCoreApplication>
#include <QDir>

#include "framework/foundation/basis_class.h"
#include "framework/foundation/command_switches.h"
#include "framework/foundation/debug_output.h"
#include "framework/foundation/folders.h"
#include "framework/foundation/secrets.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/text_routines.h"
#include "framework/foundation/versions.h"
#include "platform/libraries/outside_libraries.h"
#include "platform/runtime/exceptions.h"
#include "platform/services/command_line.h"
#include "platform/services/settings_registry.h"
#include "tests/support/printers.h"
#include "tests/support/temporary_home.h"

namespace {

const QString SuiteKey = SuiteRegistryKey.toString();
const QString PayrollKey = SuiteKey + u"\\Mirvalen"_s;

class SessionSettings : public testing::Test {
protected:
    static void WriteSetting(const QString& key, const QString& name, const QString& value) {
        RegistryKey::Create(RegistryRoot::Machine, key).WriteText(name, value);
    }

    const TemporaryHome home_;
};

}  // namespace

TEST_F(SessionSettings, SessionStartsWithoutSettings) {
    const GivenCommandLine line({u"/RIGHTTOLEFT"_s});
    const auto session = CreateSession(npMirvalen);
    EXPECT_EQ(session->RootProgDir() + session->Prog_Dir() + session->DB_PassWord(), QString());
    EXPECT_FALSE(session->RightToLeft());
    EXPECT_EQ(session->DataBaseType(), dtMsSQL);
    EXPECT_EQ(session->ClientName(), session->ClientName().toUpper());
    EXPECT_FALSE(session->LoginName().isEmpty());
}

TEST_F(SessionSettings, SessionReadsSettingsFromRegistry) {
    WriteSetting(SuiteKey, u"KokDizin"_s, u"/opt/suite"_s);
    WriteSetting(PayrollKey, u"VeriTabaniTipi"_s, u"oracle"_s);
    WriteSetting(PayrollKey, u"VeriTabaniAdi"_s, u"BORDRO"_s);
    WriteSetting(PayrollKey, u"VeriTabaniKullanicisi"_s, u"AYŞE"_s);
    WriteSetting(PayrollKey, u"VeriTabaniSayiFormati"_s, u","_s);
    const auto session = CreateSession(npMirvalen);
    EXPECT_EQ(session->OrtakProgDir(), u"/opt/suite/Ortak/");
    EXPECT_EQ(session->DataBaseType(), dtOracle);
    EXPECT_EQ(session->DataBaseName(), u"BORDRO");
    EXPECT_EQ(session->DB_UserName(), u"AYŞE");
    EXPECT_EQ(session->FormatFloat(), u',');
    EXPECT_EQ(session->FormatDate(), u"dd/mm/yyyy");
    EXPECT_EQ(session->Prog_Dir(), IncludeBackslash(QCoreApplication::applicationDirPath()));

    WriteSetting(PayrollKey, u"VeriTabaniTipi"_s, {});
    EXPECT_EQ(CreateSession(npMirvalen)->FormatDate(), u"yyyy-mm-dd");  // the embedded database has no server
    WriteSetting(PayrollKey, u"VeriTabaniSunucusu"_s, u"SUNUCU"_s);
    const auto withServer = CreateSession(npMirvalen);
    EXPECT_EQ(DateToSQL(false, EncodeDate(2023, 5, 4)), u"'20230504'");
    EXPECT_EQ(DateToSQL(true, EncodeDate(2023, 5, 4) + 0.5), u"'20230504 12:00'");
    EXPECT_EQ(DBDateStrToDisplay(u"20230504"_s), u"04.05.2023");
}

TEST_F(SessionSettings, CommandLineLoginIsIgnoredByOtherProductLines) {
    const QStringList login = {u"/KokDizin=/opt/suite"_s, u"/VeriTabaniAdi=/home/ayşe/örnek.db"_s,
                               u"VeriTabaniSifresi=a/b"_s, u"/VeriTabaniTipi=bilinmeyen"_s};
    {
        const GivenCommandLine line(login + QStringList{u"/Paket=3"_s});
        const auto session = CreateSession(npMirvalen);
        EXPECT_EQ(session->RootProgDir(), u"/opt/suite/");
        EXPECT_EQ(session->DataBaseName(), QString());
    }
    {
        const GivenCommandLine line(login + QStringList{u"/Paket=2"_s});
        const auto session = CreateSession(npMirvalen);
        EXPECT_EQ(session->DataBaseName(), u"/home/ayşe/örnek.db");
        EXPECT_EQ(session->DB_PassWord(), u"a/b");
        EXPECT_EQ(session->DataBaseType(), dtMsSQL);
    }
    const GivenCommandLine line({u"/Paket=iki"_s});
    EXPECT_THROW(CreateSession(npMirvalen), EConvertError);
}

TEST_F(SessionSettings, DatabasePasswordIsDerivedFromInstallationKeys) {
    WriteSetting(SuiteKey, u"KokDizin"_s, home_.FilePath({}));
    WriteSetting(PayrollKey, u"VeriTabaniKullanicisi"_s, u"PERSONEL"_s);
    WriteSetting(PayrollKey, u"VeriTabaniSifresi"_s, u"kayıtlı"_s);
    EXPECT_EQ(CreateSession(npMirvalen)->DB_PassWord(), u"kayıtlı");

    QByteArray keys(390, '\0');
    keys.replace(2 * 39, 7, "\6BORDRO");
    keys.replace(9 * 39, 6, "\5ORTAK");
    QDir(home_.FilePath({})).mkpath(u"VTGuvenlik"_s);
    QFile file(home_.FilePath(u"VTGuvenlik/DBSecur.Key"_s));
    ASSERT_TRUE(file.open(QIODevice::WriteOnly) && file.write(keys) == keys.size());
    file.close();

    OfferedLibrary library(u"ZelHash.DLL"_s);
    library.Export<bool(quint8, const char16_t*, char16_t*)>(
        "DoZelvarHash", [](quint8, const char16_t* input, char16_t* output) {
            std::char_traits<char16_t>::copy(output, input, std::char_traits<char16_t>::length(input) + 1);
            return true;
        });
    const auto session = CreateSession(npMirvalen);
    EXPECT_EQ(session->DB_PassWord(), u"PERSONELBORDRO");
    EXPECT_EQ(session->CalcDBPassword(dtMsSQL, u"zelvar"_s, {}), u"ZELVARORTAK");
    EXPECT_EQ(session->CalcNPDBPassWord(dtMsSQL, npProf, u"açık"_s, u"SA"_s), u"açık");
    EXPECT_EQ(session->CalcNPDBPassWord(dtOracle, npProf, {}, u"SA"_s), u"SA");
}

TEST_F(SessionSettings, ProfilerRecordsHidePasswords) {
    const GivenCommandLine line({u"PROFILER"_s});
    const auto session = CreateSession(npMirvalen);
    session->SetDB_PassWord(u"g'izli"_s);
    HideInTraces(u"oturum-anahtarı"_s);
    QString sent;
    SendToProfiler = [&](const DebugRecord& record) {
        EXPECT_EQ(record.type, DebugRecord::Sql);
        sent += record.text + record.parameters;
    };
    WriteDebugInfo(u"GenelDLL 3"_s, u"Kapandi 1"_s);
    WriteDebugInfo(u"NSQL"_s, u"EXEC ZSP_GIRIS 'g''izli','oturum-anahtarı';"_s, u"g'izli\r\n"_s);
    SendToProfiler = nullptr;
    EXPECT_EQ(sent, u"EXEC ZSP_GIRIS '***','***';***\r\n");
}

TEST_F(SessionSettings, AuditTextNamesUserAndProgram) {
    const auto session = CreateSession(npMirvalen);
    session->SetZelvar_Modul(301);
    session->SetZelvar_User(7);
    session->SetZelvar_Menu_Baslik(u"Ücret ]]> Girişi"_s);
    const QString info = session->GetExecutedSQLInfo(true);
    EXPECT_TRUE(
        info.startsWith(u"<?xml version=\"1.0\" encoding=\"iso-8859-9\"?><ZelQInfo><MNo><![CDATA[301]]></MNo>"_s));
    EXPECT_TRUE(info.contains(u"<NKul><![CDATA[7]]></NKul>"_s));
    EXPECT_TRUE(info.contains(u"<Log><![CDATA[E]]></Log><OldLogRec><![CDATA[H]]></OldLogRec>"_s));
    EXPECT_TRUE(info.endsWith(u"<FrmCap><![CDATA[Ücret ]]]]><![CDATA[> Girişi]]></FrmCap></ZelQInfo>\r\n"_s));
    session->SetZelvar_Menu_Baslik({});
    EXPECT_TRUE(session->GetExecutedSQLInfo(true).contains(u"<FrmCap><![CDATA[ ]]></FrmCap>"_s));
}

TEST(CommandSwitches, SwitchIsFoundWithAndWithoutSlashOrDash) {
    const std::pair<QString, bool> cases[] = {
        {u"/debug"_s, true}, {u"-DEBUG"_s, true}, {u" Debug "_s, true}, {u"DEBUGGER"_s, false}, {u"/ DEBUG"_s, false}};
    for (const auto& [parameter, found] : cases) {
        const GivenCommandLine line({parameter});
        EXPECT_EQ(HasCommandSwitch(u"Debug"_s), found) << qPrintable(parameter);
    }
    const QString own = QFileInfo(GetLibraryFileName()).fileName();
    EXPECT_TRUE((GivenCommandLine({u"/PROFILER"_s}), IsProfilerSwitch()));
    const GivenCommandLine ownLibrary({u"PROFILER"_s, own.toUpper()});
    EXPECT_TRUE(IsProfilerSwitch());
    const GivenCommandLine otherLibrary({u"PROFILER"_s, u"BASKA.DLL"_s});
    EXPECT_FALSE(IsProfilerSwitch());
}

TEST(Versions, MajorVersionCountsBeforeRelease) {
    const auto session = CreateSession(npMirvalen);
    session->OnayliVer().SetMajor(9);
    session->OnayliVer().SetRelease(34);
    const struct {
        int major, minor, release;
        bool isAtLeast;
    } cases[] = {{9, 0, 34, true}, {9, 0, 35, false}, {8, 9, 99, true}, {10, 0, 0, false}};
    for (const auto& row : cases) EXPECT_EQ(IsApprovedVersionAtLeast(row.major, row.minor, row.release), row.isAtLeast);
    EXPECT_EQ(FormatVersionText(9, 0, 34, 5), u"00009.00000.00034");
}

TEST(Folders, TemporaryFolderIsReadableOnlyByOwner) {
    const auto session = CreateSession(npMirvalen);
    const QString folder = GetWebTempFolder(u"Rapor"_s);
    EXPECT_TRUE(folder.endsWith(u"/Rapor/"_s));
    EXPECT_FALSE(QFileInfo(folder).permissions() & (QFile::ReadGroup | QFile::ReadOther));
    EXPECT_TRUE(QDir(GetTempFolder()).exists());
}

TEST(Folders, TemporaryFilesAreRemovedAfterAWeek) {
    const TemporaryHome home;
    const auto session = CreateSession(npMirvalen);
    for (const QString& folder : {GetTempFolder(), GetAppTempFolder(u"BordroPdf"_s)}) {
        for (const int days : {6, 8}) {
            QFile file(folder + QString::number(days));
            ASSERT_TRUE(file.open(QIODevice::WriteOnly));
            ASSERT_TRUE(file.setFileTime(QDateTime::currentDateTime().addDays(-days), QFile::FileModificationTime));
        }
        RemoveOldTemporaryFiles();
        EXPECT_EQ(QDir(folder).entryList(QDir::Files), QStringList(u"6"_s));
    }
}

TEST(SpecialSettings, NotificationPortAndHostHaveDefaults) {
    const auto session = CreateSession(npMirvalen);
    EXPECT_FALSE(IsWebDesktopStyle());
    EXPECT_EQ(GetNotificationPort(), 2024);
    session->SetServerName(u"SUNUCU"_s);
    EXPECT_EQ(GetNotificationHost(), u"SUNUCU");

    session->PrgParam()->AddPrgItem(u"NOTIFICATON"_s, u"PORT"_s, u"9000"_s);
    session->PrgParam()->AddPrgItem(u"INTERNAL_DESKTOP"_s, u"DESKTOP_WEB_STYLE"_s, {});
    EXPECT_EQ(GetNotificationPort(), 9000);
    EXPECT_TRUE(IsWebDesktopStyle());
}
