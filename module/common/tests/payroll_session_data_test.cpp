#include <gtest/gtest.h>

#include "framework/data/connection_helpers.h"
#include "framework/data/xquery.h"
#include "framework/database/sample_company.h"
#include "framework/foundation/debug_output.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/scramblers.h"
#include "framework/foundation/zdi_programs.h"
#include "module/common/payroll_session.h"
#include "platform/runtime/string_list.h"
#include "platform/services/command_line.h"
#include "tests/support/company_session.h"
#include "tests/support/printers.h"
#include "tests/support/sql_recorder.h"

namespace {

class PayrollSessionData : public testing::Test {
protected:
    PayrollSessionData() {
        company_->Isletme_Kodu = 1;
        company_->OnayliVer().SetMajor(9);
        company_->SetIsYeri(u"02"_s);
    }
    void Run(const QString& statement) { company_.Database.Driver().Execute(statement); }

    CompanySession<TPG_VClass> company_{CreateSampleCompany};
    TXQuery query_{nullptr};
};

}  // namespace

TEST_F(PayrollSessionData, ParamDoldurReadsTheCompanysSettings) {
    Run(u"UPDATE TBLKODPRM SET HIZLIREHBERKULLAN='E', MUHENTEG=1, SMTPUPWD='eski', FORMBAZIGUVENLIK=NULL WHERE ISYERI='02'"_s);
    company_->ParamDoldur(query_);
    EXPECT_TRUE(company_->ParamLoaded());
    EXPECT_EQ(company_->Sirk_Adi(), u"ÖRNEK LOJİSTİK LTD. ŞTİ.");
    EXPECT_FALSE(company_->MerkezMi);
    EXPECT_EQ(company_->SirketYili(), 2025);
    EXPECT_EQ(company_->LookUpType(), lutNoSort);
    EXPECT_TRUE(company_->MuhEnteg());
    EXPECT_FALSE(company_->MuhCevrimIci());
    EXPECT_FALSE(company_->ZFDVarMi());
    EXPECT_TRUE(company_->ScriptSystemEnabled());
    EXPECT_EQ(company_->SMTPUserPassword(), u"eski");
    EXPECT_EQ(company_->TamSayiParaBr(), u"TL");
    EXPECT_EQ(company_->Log_Tutulacak(), u'E');
    EXPECT_EQ(company_->DefaultDBValues().Value(u"ISYERI"), u"02");

    Run(u"UPDATE TBLKODPRM SET HIZLIREHBERKULLAN='X', TAMSAYIPARABR='', SMTPUPWD='"_s +
        ScrambleTextDir(u"yeni"_s, true) + u"' WHERE ISYERI='02'"_s);
    company_->ParamDoldur(query_);
    EXPECT_EQ(company_->LookUpType(), lutNoSort);
    EXPECT_EQ(company_->SMTPUserPassword(), u"yeni");
    EXPECT_EQ(company_->TamSayiParaBr(), u"YTL");

    Run(u"DELETE FROM TBLKODPRM"_s);
    company_->ParamDoldur(query_);
    EXPECT_EQ(company_->SMTPUserPassword(), u"yeni");
    EXPECT_TRUE(company_->ParamLoaded());
    company_->SetDataBaseName(u"/yok/yok.db"_s);
    EXPECT_ANY_THROW(company_->ParamDoldur(query_));
    EXPECT_FALSE(company_->ParamLoaded());
}

TEST_F(PayrollSessionData, RegisteringACompanyShowsOnlyItsRows) {
    const QString employees = u"SELECT DISTINCT ISYERI FROM SICIL"_s;
    company_->ZelSessionAyarla(true);
    EXPECT_EQ(company_.Database.Rows(employees), QStringList{u"02"_s});
    EXPECT_EQ(company_.Database.Rows(u"SELECT KULLANICI_ISIM, ISYERI, ISLETME_KODU, MERKEZMI FROM ZELSESSION"_s),
              QStringList{ScrambledUserName(u"DENEME"_s) + u"|02|1|H"_s});

    company_->ZelSessionAyarla(false);
    company_->SetIsYeri(u"01"_s);
    company_->ZelSessionAyarla(true, true);
    EXPECT_EQ(company_.Database.Rows(employees), QStringList{u"01"_s});
    company_->ZelSessionAyarla(false);
    EXPECT_TRUE(company_.Database.Rows(employees).isEmpty());

    company_->personelLoginInsert(true, query_);
    EXPECT_EQ(company_.Database.Rows(u"SELECT ISYERI, USERID FROM ##PERLOGIN"_s), QStringList{u"01|1"_s});
    company_->personelLoginInsert(false, query_);
    EXPECT_TRUE(company_.Database.Rows(u"SELECT ISYERI FROM ##PERLOGIN"_s).isEmpty());

    // When a company can't be registered, the program must not go on with it.
    company_->SetDataBaseName(u"/yok/yok.db"_s);
    EXPECT_THROW(company_->ZelSessionAyarla(true), EZelvarWarning);
}

TEST_F(PayrollSessionData, ProfilerTraceHidesTheSessionsMark) {
    const GivenCommandLine line({u"/PROFILER"_s});
    QStringList traced;
    SendToProfiler = [&](const DebugRecord& record) { traced.append(record.text); };
    company_->ZelSessionAyarla(true);
    SendToProfiler = nullptr;
    const QString call = traced.filter(u"ZSP_FRZELSESGUNCELLE"_s).value(0);
    EXPECT_TRUE(call.contains(u"'***'"_s)) << call.toStdString();
    EXPECT_NE(company_.Database.Value(u"SELECT ISARET FROM ZELSESSION"_s), Variant(u"***"_s));
}

TEST_F(PayrollSessionData, ReadsTheCompanysOwnPrograms) {
    company_->FillZDIPrograms();
    EXPECT_EQ(company_->ZDIProgramObj()->Count(), 0);
    Run(u"INSERT INTO ZDIBAGLANTI (ISLETME_KODU,ISYERI,ZDISIRKETADI,ORTAKBAG,ZDIKULADI,ZDIKULSIFRE) VALUES "
        "(1,'02','ORNEK',1,ZELKULISIMSAKLA('AYŞE'),'#ZDI#"_s +
        ScrambleTextDir(u"sır"_s, true) + u"')"_s);
    Run(u"INSERT INTO ZELVAR..ZDINESNELERI (PAKETNO,ZDISIRKET,PROGNO,NESNETIPI,NESNEKOD,BASLIK,KULLANILACAKMODNO) "
        u"VALUES "
        "(5002,'ORNEK',2,'R','REH1','Rehber',301),(5002,'ORNEK',1,'e','EKR1','Ekran',301),(5000,'ORNEK',3,'E','X','X',1)"_s);
    company_->FillZDIPrograms();
    const TZDIPrgObj& programs = *company_->ZDIProgramObj();
    ASSERT_EQ(programs.Count(), 2);
    EXPECT_EQ(programs.Items(0).Baslik, u"Ekran");
    EXPECT_EQ(programs.Items(0).NesneTipi, zntEkran);
    EXPECT_EQ(programs.Items(1).NesneTipi, zntRehber);
    EXPECT_EQ(programs.OrtakKulAdi, u"AYŞE");
    EXPECT_EQ(programs.OrtakKulSifre, u"sır");
}

TEST_F(PayrollSessionData, ReportHeaderShowsTheCompany) {
    company_->ZelSessionAyarla(true);
    ASSERT_TRUE(query_.RecSQL(u"SELECT * FROM PERGENEL"_s));
    BuildCompanyHeaderText(query_);
    EXPECT_EQ(CompanyHeaderText,
              u"&LÜnvanı: ÖRNEK LOJİSTİK LTD. ŞTİ. (www.orneklojistik.example)\r\n"
              "Adres: LİMAN YOLU  3 GEBZE KOCAELİ\r\n"
              "SGK No: 24941010176543210410911\r\n"
              "Vergi D./No/Mersis No: GEBZE 6340000027 0634000002700014\r\n"
              "Dönemi: 1/2025\r\n");

    // The company's name is printed as it is, even if it contains a character that starts a code in headers.
    Run(u"UPDATE TBLSIRKET SET UNVAN = 'AK&CAN LTD.' WHERE ISYERI = '02'"_s);
    ASSERT_TRUE(query_.RecSQL(u"SELECT * FROM PERGENEL"_s));
    BuildCompanyHeaderText(query_);
    EXPECT_TRUE(CompanyHeaderText.startsWith(u"&LÜnvanı: AK&&CAN LTD. ("_s)) << CompanyHeaderText.toStdString();
}

TEST(PayrollSessionOnAServer, LocksTheCompanyWhileAClerkWorksInIt) {
    SqlRecorder server;
    OfferedLibrary library(u"ZelDBXC.DLL"_s);
    library.Export<GetZelvarDbxExport>("GetZelvarDBX", [](auto...) {
        DbxSettings settings;
        settings.ConnectionString = SqlRecorder::ConnectionString();
        return settings;
    });
    FreeGeneralDll(ConnectionLibrarySlot);
    const auto session = CreateSession<TPG_VClass>(npMirvalen);
    session->SetDB_HostName(u"SUNUCU"_s);
    session->SetDataBaseName(u"FIRMA"_s);
    session->SetIsYeri(u"01"_s);
    {
        TXQuery query(nullptr);
        session->personelLoginInsert(true, query);
    }
    const QString held = u"EXEC sp_getapplock 'PERLOGIN01','Shared','Session'"_s;
    EXPECT_EQ(server.Texts().last(), held);
    EXPECT_EQ(server.Connections(), 1);  // the lock would end with this connection

    server.Refuse(u"sp_releaseapplock"_s, {.description = u"Communication link failure"_s});
    const PreparedRows none{{{.name = u"YALNIZ"_s, .type = ftInteger}}, {}};
    const PreparedRows one{none.columns, {{1}}};
    for (const PreparedRows& free : {none, one}) {
        server.Answer(u"APPLOCK_TEST('public','PERLOGIN01','Exclusive','Session')=1"_s, free);
        EXPECT_EQ(session->WorksAlone(), !free.rows.empty());
        EXPECT_EQ(server.Texts().last(), held);
    }
    server.Refuse(u"APPLOCK_TEST"_s, {.description = u"Communication link failure"_s});
    EXPECT_THROW(session->WorksAlone(), Exception);

    TXQuery query(nullptr);
    session->personelLoginInsert(false, query);
    EXPECT_TRUE(server.Texts().last().endsWith(u"EXEC sp_releaseapplock 'PERLOGIN01','Session'"_s));
}
