/*
 * Drives the window that declares employment entries and exits to SGK, with a local enciphered
 * server answering in place of the real service. A test prepares employees with Enter or Hire,
 * runs the window through Declare, and then compares what came out: the XML file, the worksheet,
 * the log tables, the requests the server heard and the messages shown. The first name given to an
 * employee travels in the entry request and selects the server's answer, so a list of names
 * describes a whole batch with its successes and failures. Files ending in .xml are only written,
 * while sending is tested with .xlsx files.
 */
#include <gmock/gmock.h>

#include <thread>

#include "framework/data/sql.h"
#include "framework/controls/key_edit.h"
#include "framework/controls/zel_edit.h"
#include "framework/foundation/messages.h"
#include "module/period/within_month.h"
#include "module/records/mir_sabit_form.h"
#include "module/sgk_online/employment/toplu_bildirge_form.h"
#include "module/sgk_online/tests/declaring_company.h"
#include "platform/controls/standard.h"
#include "platform/services/text_file.h"
#include "platform/services/xml.h"
#include "platform/web/trusted_certificate.h"
#include "platform/workbook/workbook_files.h"
#include "tests/support/local_http_server.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;

namespace {

// Both numbers open the same form class. The number decides whether it handles entries or exits.
constexpr int EntriesProgram = 260, ExitsProgram = 261;

// Answers like SGK's service. The employee's first name decides which answer or failure he gets.
HttpResponse AnswerLikeSgk(const HeardRequest& request) {
    const QString name = request.Value(u"ad"), operation = request.Operation();
    const bool enters = operation == u"iseGirisKaydet";
    // The names of the wrapping elements are built from the operation, so one function answers
    // both services.
    const auto answer = [&](const QString& result) {
        return SoapAnswer(u"<%1Response><%1Return>%2</%1Return></%1Response>"_s.arg(operation, result));
    };
    // A hataKodu of 0 says that the call itself worked. The verdict on the employee is in
    // islemSonucu inside this inner element, so RET is a successful call with a refused
    // declaration, while ŞİFRE fails at the outer level.
    const auto outcome = [&](const QString& fields) {
        return answer(u"<hataKodu>0</hataKodu><%1>%2</%1>"_s.arg(
            enters ? u"sigortaliIseGirisSonuc"_s : u"sigortaliIstenCikisSonuc"_s, fields));
    };
    if (name == u"RET") return outcome(u"<islemSonucu>5</islemSonucu><islemAciklamasi>Mükerrer</islemAciklamasi>"_s);
    if (name == u"ŞİFRE") return answer(u"<hataKodu>7</hataKodu><hataAciklamasi>Şifre hatalı</hataAciklamasi>"_s);
    if (name == u"ARIZA") return {500};
    if (name == u"ANLAMSIZ") return {200, u"text/html"_s, "<html>Bakım</html>"};
    if (name == u"BOŞ") return answer(u"<hataKodu>0</hataKodu>"_s);
    // Waits 2.5 seconds, longer than the limit of 2 that InterruptedBatch sets, and then goes on
    // to the normal success answer, which comes too late for the client.
    if (name == u"YAVAŞ") std::this_thread::sleep_for(std::chrono::milliseconds(2500));
    // The same fields answer entries and exits. 31.02.2023 is not a date, so the exit tests can
    // check that an unreadable date from the service is stored as NULL and does not spoil the rest
    // of the answer.
    return outcome(
        u"<islemSonucu>0</islemSonucu><tcKimlikNo>10000000146</tcKimlikNo><sicilno>42</sicilno>"
        "<referansKodu>77</referansKodu><iseGirisTarihi>02.03.2023</iseGirisTarihi>"
        "<istenCikisTarihi>31.02.2023</istenCikisTarihi><isyeriSicil>247</isyeriSicil>"_s);
}

// Points the installation settings at the local server and gives company 01 complete credentials.
// The members are initialised before the constructor's body, which therefore can already ask the
// server for its host.
class EmploymentDeclarations : public DeclaringCompany {
protected:
    explicit EmploymentDeclarations(int year = 2023, int month = 3) : DeclaringCompany(year, month) {
        SetInstallationSetting(u"SgkSunucusu"_s, Server.Host());
        SetInstallationSetting(u"SgkIseGirisAdAlani"_s, u"http://giris.example"_s);
        SetInstallationSetting(u"SgkIstenCikisAdAlani"_s, u"http://cikis.example"_s);
        SetInstallationSetting(u"ServisBeklemeSuresi"_s, {});
        GiveCredentials(u"01"_s, u"ali 1 sistem&1 gizli"_s);
        // The exit tests use reason 03. The condition avoids a second row if the test database
        // already has it.
        Change(
            u"INSERT INTO CIKNEDEN SELECT '03', 'İSTİFA' WHERE NOT EXISTS (SELECT 1 FROM CIKNEDEN WHERE GRUP_KOD = '03')"_s);
    }

    // Hires one employee for each name, all with an entry on 2 March 2023, which lies in the
    // fixture's default month.
    void Enter(const QStringList& names) {
        for (const QString& name : names) {
            const QString number = QString::number(++hired_);
            Hire(number);
            // Has to follow Hire, which copies the employment dates of 1001 and would overwrite
            // these.
            SetEmployment(number, u"2023-03-02"_s);
            Change(Sql(u"UPDATE TBLSICIL SET ADI = %1 WHERE SICILNO = %2", name, number));
        }
    }
    // Runs the window once from opening to closing. The company range ends at 02, so a second
    // company is included as soon as a test has added one.
    void Declare(int program, const QString& name, bool sends = false) {
        auto& form = Open<TTopluBildirgeForm>(program);
        form.sirket2->SetText(u"02"_s);
        form.XMLDosya->SetText(Path(name));
        form.CBSgkGonder->SetChecked(sends);
        // The answer has to be queued before the click, because the message box appears during it.
        // A test that expects an earlier box as well queues one more before calling Declare.
        User.Box(mrOk);
        form.RaporBtn1Click(nullptr);
        form.Close();
        Settle();
    }
    // Takes the first element of that name only. The blank before a closing slash is removed, so
    // the expected texts do not depend on how the writer formats empty elements.
    QString Xml(const QString& name, QStringView element) {
        return XmlDocument::Load(Path(name)).Root().Descendants(element).at(0).ToText().replace(u" />"_s, u"/>"_s);
    }
    // Returns these columns (counted from 1) of each row below the headings.
    QStringList Sheet(const QString& name, std::initializer_list<int> columns) {
        Workbook book;
        ReadWorkbook(Path(name), book);
        QStringList rows;
        // Row 0 holds the headings. Reading stops at the first row whose first cell is empty, so
        // that column must be filled in each record.
        for (int row = 1; !book.Sheet(0).Value({row, 0}).AsText().isEmpty(); ++row) {
            QStringList cells;
            for (const int column : columns) cells += book.Sheet(0).Value({row, column - 1}).AsText();
            rows += cells.join(u'|');
        }
        return rows;
    }
    std::string LastMessage() { return User.Shown.last().toStdString(); }

    // Declared before the server, so the certificate is trusted before the server starts and until
    // after it has stopped.
    const TrustedCertificate trusted_{LocalServer::Certificate()};
    LocalHttpServer Server{AnswerLikeSgk, LocalHttpServer::Enciphered};
    // Enter increments this before use, so the first employee is 11. He stands in sheet row 2,
    // below the headings, which is why messages pair SIRA NO 2 with number 11 and 5 with 14.
    int hired_ = 10;
};

TEST_F(EmploymentDeclarations, XmlDeclaresEntriesOfTheMonth) {
    // Nobody has entered in March yet, as 1001 was hired long before, so no file may be made.
    Declare(EntriesProgram, u"a.xml"_s);
    EXPECT_THAT(LastMessage(), HasSubstr("Dosya oluşturulmadı"));
    Enter({u"AYŞE"_s});
    Declare(EntriesProgram, u"a.xml"_s);
    // The number joins the columns set in Fill: 2, 4711, 0102, 1234567, 034 and 16. The SSK_NO 89
    // is left out here, while the web service gets it, followed by 000.
    EXPECT_EQ(Xml(u"a.xml"_s, u"ISYERI"),
              uR"(<ISYERI ISYERISICIL="247110102123456703416" ISYERIARACINO="000" )"
              uR"(ISYERIUNVAN="DENEME A.Ş." ISYERIADRES="ANA CADDE ARA SOKAK 5 KARTAL"/>)"_s);
    EXPECT_EQ(Xml(u"a.xml"_s, u"SIGORTALILAR"),
              uR"(<SIGORTALILAR><SIGORTALI TCKNO="10000000146" AD="AYŞE" SOYAD="D'IŞIK" ISEGIRISTARIHI="2023-03-02" )"
              uR"(SIGORTAKOLU="0" OZURLUKODU="H" ESKIHUKUMLU="H" OGRENIMKODU="0" MEZUNIYETYILI="0" MEZUNIYETBOLUMU="" )"
              uR"(CSGBISKOLU="04" MESLEKKODU="2411.02" GOREVKODU="2"/></SIGORTALILAR>)"_s);
}

TEST_F(EmploymentDeclarations, EntryOfNextMonthIsDeclaredBeforeMonthIsClosed) {
    Enter({u"AYŞE"_s});
    // Moves the entry into April while March stays the open month.
    SetEmployment(u"11"_s, u"2023-04-03"_s);
    Declare(EntriesProgram, u"a.xml"_s);
    EXPECT_THAT(Xml(u"a.xml"_s, u"SIGORTALILAR").toStdString(), HasSubstr("ISEGIRISTARIHI=\"2023-04-03\""));
}

TEST_F(EmploymentDeclarations, CompanyInAnotherMonthDeclaresItsEntriesButNoExits) {
    AddCompany();
    // Puts company 02 a month behind, with both an entry and an exit in February. The same
    // employee thus qualifies for either list, and only the exits are refused because of the
    // differing months.
    Change(
        u"UPDATE TBLSIRKET SET SIMDIKIAY = 2 WHERE ISYERI = '02'; UPDATE TBLSICILAY SET AY = 2 WHERE ISYERI = '02'; "
        "UPDATE TBLSICIL SET GIRISTAR = '2023-02-06', CIKISTAR = '2023-02-20' WHERE ISYERI = '02'"_s);
    Declare(EntriesProgram, u"a.xml"_s);
    EXPECT_THAT(Xml(u"a.xml"_s, u"SIGORTALILAR").toStdString(), HasSubstr("ISEGIRISTARIHI=\"2023-02-06\""));
    Declare(ExitsProgram, u"b.xml"_s);
    EXPECT_THAT(
        LastMessage(),
        HasSubstr("İşyeri 02 için işlem yapılmadı, çünkü o işyeri ile bulunduğunuz işyerinin açık ayları farklı."));
}

TEST_F(EmploymentDeclarations, ForeignerIsDeclaredByForeignIdentityNumber) {
    Enter({u"JOHN"_s});
    // An empty MERNISNO makes the foreign number take its place in the same attribute, for entries
    // here and for exits below.
    Change(u"UPDATE TBLSICIL SET MERNISNO = '', YABANCIKIMLIKNO = '99000000110'"_s);
    Declare(EntriesProgram, u"a.xml"_s);
    EXPECT_THAT(Xml(u"a.xml"_s, u"SIGORTALILAR").toStdString(), HasSubstr("TCKNO=\"99000000110\""));
    // The same employee now leaves within March, which puts him on the list of exits.
    SetEmployment(u"11"_s, u"2023-03-02"_s, u"2023-03-20"_s, u"03"_s);
    Declare(ExitsProgram, u"b.xml"_s);
    EXPECT_THAT(Xml(u"b.xml"_s, u"SIGORTALILAR").toStdString(), HasSubstr("TCKNO=\"99000000110\""));
}

TEST_F(EmploymentDeclarations, SentEntryIsLoggedWithTheAnswerOfSgk) {
    Enter({u"AYŞE"_s});
    // These values have to arrive both in the request and in the sheet: TAHSILI L is sent as 4 and
    // shown as 4-Lise, and KISMIGUN 12 is sent as the number of part-time days.
    Change(
        u"UPDATE TBLSICIL SET TAHSILI = 'L'; UPDATE TBLSICILEK SET C_YEDEK1 = 'K', KISMIGUN = 12; "
        "UPDATE TBLSICILAY SET SSK_DURUM = 'E'"_s);
    Declare(EntriesProgram, u"a.xlsx"_s, true);
    const HeardRequest request = Server.Requests().at(0);
    EXPECT_EQ(request.Path, u"/WS_SgkTescil4a/WS_SgkIseGirisService");
    EXPECT_EQ(request.Headers.at(u"soapaction"_s), u"\"iseGirisKaydet\"");
    // One long substring also fixes the order of the elements. The ampersand in the password
    // sistem&1 has to be escaped, or the request would not be well-formed XML.
    EXPECT_THAT(
        request.Body.toStdString(),
        HasSubstr("<ns:iseGirisKaydet xmlns:ns=\"http://giris.example\"><sgk4aIseGirisParametre><kullaniciBilgileri>"
                  "<kullaniciAdi>ali</kullaniciAdi><isyeriKodu>1</isyeriKodu><sistemSifre>sistem&amp;1</sistemSifre>"
                  "<isyeriSifre>gizli</isyeriSifre><isyeriSicil>24711010212345670341689000</isyeriSicil>"
                  "</kullaniciBilgileri><sigortaliIseGirisListesi><tckimlikNo>10000000146</tckimlikNo><ad>AYŞE</ad>"
                  "<soyad>D'IŞIK</soyad><giristarihi>02.03.2023</giristarihi><sigortaliTuru>8</sigortaliTuru>"
                  "<gorevkodu>02</gorevkodu><meslekkodu>2411.02</meslekkodu><csgbiskolu>04</csgbiskolu>"
                  "<eskihukumlu>H</eskihukumlu><ozurlu>H</ozurlu><ogrenimkodu>4</ogrenimkodu><mezuniyetbolumu/>"
                  "<mezuniyetyili>0</mezuniyetyili><kismiSureliCalisiyormu>E</kismiSureliCalisiyormu>"
                  "<kismiSureliCalismaGunSayisi>12</kismiSureliCalismaGunSayisi></sigortaliIseGirisListesi>"
                  "<ayniIsverenFarkliIsyeriNakil>H</ayniIsverenFarkliIsyeriNakil></sgk4aIseGirisParametre>"));
    // The first five columns repeat what was declared. The last four come from the answer:
    // hataKodu 0, islemSonucu 0, reference 77 and sicilno 42.
    EXPECT_THAT(Sheet(u"a.xlsx"_s, {2, 9, 20, 23, 24, 25, 27, 29, 32}),
                ElementsAre(u"ali|11|4-Lise|Evet|12|0|0|77|42"));
    // The condition also proves that the answer's 02.03.2023 was read as day, month, year, since
    // it must equal the declared 2 March.
    EXPECT_THAT(Rows(u"SELECT SICILNO, YIL, AY, REFKOD, SRVTCNO FROM TBLISEGIRISLOG WHERE SRVGIRISTARIH = GIRISTAR"_s),
                ElementsAre(u"11|2023|3|77|10000000146"));
    EXPECT_EQ(LastMessage(), "İşlem tamamlandı.\r\nDosya : " + Path(u"a.xlsx"_s).toStdString());
}

TEST_F(EmploymentDeclarations, UserWithoutInsertRightCannotSend) {
    Enter({u"AYŞE"_s});
    // Grants viewing but not inserting, so the window opens and the refusal comes only when
    // sending is asked for.
    Allow(EntriesProgram, {.view = u'E'});
    Declare(EntriesProgram, u"a.xlsx"_s, true);
    EXPECT_THAT(LastMessage(), HasSubstr("ekleme yetkiniz yok"));
    EXPECT_TRUE(Server.Requests().empty());
}

TEST_F(EmploymentDeclarations, CompanyWithoutAccountOfTheUserIsNotSent) {
    Enter({u"ALİ"_s});
    AddCompany();
    GiveCredentials(u"02"_s, u"veli 2 s2 g2"_s);
    // Leaves company 02 with an entry for user 77 only, so the current user has no access to it
    // although its credentials are complete.
    Change(
        u"DELETE FROM TBLKULLANP WHERE ISYERI = '02'; INSERT INTO TBLKULLANP (ISYERI, KULLANICI_NO) VALUES ('02', 77)"_s);
    Allow(EntriesProgram, {.view = u'E', .insert = u'E'});
    // Answers the message about the skipped company. Declare queues the answer to the final one.
    User.Box(mrOk);
    Declare(EntriesProgram, u"a.xlsx"_s, true);
    EXPECT_EQ(User.Shown.first(), u"Yetkiniz olmadığı için şu işyerleri işleme alınmadı: 02");
    EXPECT_THAT(Sheet(u"a.xlsx"_s, {2}), ElementsAre(u"ali"));
    EXPECT_EQ(Server.Requests().size(), 1);
}

TEST_F(EmploymentDeclarations, CardButtonOpensWindowWithItsEmployeeSelected) {
    auto& card = Open<TMirSabitForm>(22);
    card.sicil_no->SetFocus();
    Type(u"1001"_s);
    Press("Tab");
    card.OnlineSgkBildirgeClick(nullptr);
    Settle();
    // The cast to a reference throws if another window is active, so the test also fails when the
    // button opened nothing.
    const auto& form = dynamic_cast<TTopluBildirgeForm&>(*Screen().ActiveForm());
    EXPECT_EQ(form.sicilno2->Text(), u"1001");
    EXPECT_TRUE(form.CBSgkGonder->Checked());
}

// Each parameter is a first name for which the server gives no usable result: an HTTP error, a
// page that is not SOAP, an answer without an outcome, or one that is too late.
class InterruptedBatch : public EmploymentDeclarations, public testing::WithParamInterface<const char*> {};
INSTANTIATE_TEST_SUITE_P(By, InterruptedBatch, testing::Values("ARIZA", "ANLAMSIZ", "BOŞ", "YAVAŞ"));

TEST_P(InterruptedBatch, LogAndSheetHaveResultOfEachRecord) {
    const QString failing = QString::fromUtf8(GetParam());
    if (failing == u"YAVAŞ") SetInstallationSetting(u"ServisBeklemeSuresi"_s, u"2"_s);
    // The employees become 11 to 16. ALİ is accepted, RET and ŞİFRE are refused and the batch goes
    // on. The fourth has an unknown result, which stops it, so VELİ and CAN are not sent and the
    // server hears four requests.
    Enter({u"ALİ"_s, u"RET"_s, u"ŞİFRE"_s, failing, u"VELİ"_s, u"CAN"_s});
    Declare(EntriesProgram, u"a.xlsx"_s, true);
    EXPECT_EQ(Server.Requests().size(), 4u);
    // The first 16 characters are exactly "Sonuç bilinmiyor". The cut drops the detail after it,
    // which differs between the parameters. Only records that were sent have a log row, so 15 and
    // 16 are absent.
    EXPECT_THAT(
        Rows(
            u"SELECT HATAKODU, LEFT(HATAACK, 16), ISLEMSONUCU, ISLEMACK, REFKOD FROM TBLISEGIRISLOG ORDER BY SICILNO"_s),
        ElementsAre(u"0||0||77", u"0||5|Mükerrer|", u"7|Şifre hatalı|NULL||", u"NULL|Sonuç bilinmiyor|NULL||"));
    // Column 26, the error text, is read last so that cutting each row at its first colon removes
    // only the detail of that text and no other column.
    QStringList rows = Sheet(u"a.xlsx"_s, {25, 27, 28, 29, 26});
    for (QString& row : rows) row = row.section(u':', 0, 0);
    EXPECT_THAT(rows, ElementsAre(u"0|0||77|", u"0|5|Mükerrer||", u"7||||Şifre hatalı", u"||||Sonuç bilinmiyor",
                                  u"||||Gönderilmedi.", u"||||Gönderilmedi."));
    // The unknown result counts neither as accepted nor as refused and is reported separately,
    // because SGK may have registered the entry.
    EXPECT_THAT(LastMessage(), StartsWith("SGK 1 bildirimi kabul etti, 2 bildirimi reddetti."));
    EXPECT_THAT(LastMessage(), HasSubstr("SIRA NO: 5, SİCİL NO: 14\r\nSonuç bilinmiyor"));
}

TEST_F(EmploymentDeclarations, UnreachableServiceReportsEntryAsNotSent) {
    Enter({u"ALİ"_s});
    // Nothing is expected to listen on this port, so the connection fails before a request goes
    // out. The entry is therefore certainly not sent, rather than unknown, and gets no log row.
    SetInstallationSetting(u"SgkSunucusu"_s, u"127.0.0.1:1"_s);
    Declare(EntriesProgram, u"a.xlsx"_s, true);
    EXPECT_THAT(LastMessage(), HasSubstr("SIRA NO: 2, SİCİL NO: 11\r\nGönderilmedi."));
    EXPECT_THAT(Rows(u"SELECT SICILNO FROM TBLISEGIRISLOG"_s), IsEmpty());
}

TEST_F(EmploymentDeclarations, OneWrongRecordStopsTheWholeBatch) {
    Enter({u"ALİ"_s, u"VELİ"_s});
    // Employee 12 gets two errors at once, a letter in the identity number and an occupation code
    // of two characters. Both have to be reported, and the correct record of 11 must not be sent
    // either.
    Change(u"UPDATE TBLSICIL SET MERNISNO = '1000000014X', MESLEGI = '24' WHERE SICILNO = '12'"_s);
    Declare(EntriesProgram, u"Giris.Mart.xlsx"_s, true);
    EXPECT_THAT(Server.Requests(), IsEmpty());
    // The name of the error file is the part before the first dot, Giris, followed by month and
    // year, 03 and 2023.
    EXPECT_EQ(ReadTextFile(Path(u"Giris_032023_HATA.TXT"_s)),
              u"SIRA NO: 3, SİCİL NO: 12\r\nTC kimlik no yalnız rakamlardan oluşmalı\r\n"
              "SIRA NO: 3, SİCİL NO: 12\r\nMeslek kodu 7 veya 8 karakter olmalı\r\n");
    // The sheet is still written, with a row for each of the two employees.
    EXPECT_EQ(Sheet(u"Giris.Mart.xlsx"_s, {9}).size(), 2);
    EXPECT_THAT(LastMessage(),
                testing::AllOf(StartsWith("Hatalı kayıtlar"),
                               testing::EndsWith("\r\n" + Path(u"Giris_032023_HATA.TXT"_s).toStdString())));
}

TEST_F(EmploymentDeclarations, NothingIsSentWithoutWritableSheetOrCredentials) {
    Enter({u"ALİ"_s});
    auto& form = Open<TTopluBildirgeForm>(EntriesProgram);
    form.CBSgkGonder->SetChecked(true);
    // Sending needs a worksheet to record the answers. The first name is not a worksheet, and the
    // second lies in a folder that does not exist, so both attempts show a message and abort
    // before a request.
    for (const QString& name : {u"a.xml"_s, u"yok/a.xlsx"_s}) {
        form.XMLDosya->SetText(Path(name));
        User.Box(mrOk);
        EXPECT_THROW(form.RaporBtn1Click(nullptr), EAbort);
    }
    form.XMLDosya->SetText(Path(u"a.xlsx"_s));
    // Only three of the four words are given, so the workplace password is missing. This refusal
    // arrives as a warning exception, without a queued box.
    GiveCredentials(u"01"_s, u"ali 1 sistem"_s);
    EXPECT_THROW(form.RaporBtn1Click(nullptr), EZelvarWarning);
    EXPECT_THAT(Server.Requests(), IsEmpty());
}

TEST_F(EmploymentDeclarations, EachCompanySendsWithItsOwnNumberAndCredentials) {
    Enter({u"ALİ"_s});
    // ALİ is copied to company 02 as well, which gives each company one entry to send.
    AddCompany();
    GiveCredentials(u"02"_s, u"veli 2 s2 g2"_s);
    // Company 02's employee was transferred from company 01.
    Change(
        u"INSERT INTO TBLGIRCIK (ISYERI, SICILNO, GIRISTAR, CIKISTAR, AYRILIS_KODU) VALUES ('01', '77', '2020-01-01', "
        "'2023-03-01', '16'); UPDATE TBLGIRCIK SET ESKI_ISYERI = '01', ESKI_SICILNO = '77' WHERE ISYERI = '02'"_s);
    Declare(EntriesProgram, u"a.xlsx"_s, true);
    QStringList sent;
    for (const HeardRequest& request : Server.Requests())
        sent += QStringList{request.Value(u"kullaniciAdi"), request.Value(u"isyeriSicil"),
                            request.Value(u"nakilGeldigiIsyeriSicil")}
                    .join(u' ');
    // The second number is company 01's, found through ESKI_ISYERI and ESKI_SICILNO. An employee
    // who was not transferred has no such element, which the helper reports as (none).
    EXPECT_THAT(sent, ElementsAre(u"ali 24711010212345670341689000 (none)",
                                  u"veli 24711010276543210341689000 24711010212345670341689000"));
    // With two companies the XML goes into one file for each, with the company code put before the
    // name.
    Declare(EntriesProgram, u"a.xml"_s);
    EXPECT_THAT(Xml(u"01a.xml"_s, u"ISYERI").toStdString(), HasSubstr("1234567"));
    EXPECT_THAT(Xml(u"02a.xml"_s, u"ISYERI").toStdString(), HasSubstr("7654321"));
}

TEST_F(EmploymentDeclarations, ExitDeclaresEarningsOfLastTwoMonths) {
    // Employee 11 has no exit date and must not appear in the result.
    Hire(u"11"_s);
    // The bonus is paid before the month is closed, so that it belongs to March, the previous
    // period of the declaration.
    Pay(u"1001"_s, Bonus, 0, 2500);
    CloseMonth();
    // Leaves 12 paid days in April. With the exit on the 15th, 15 - 12 gives the 3 missing days
    // expected below, although the leave itself covers 5.
    Change(
        u"DELETE FROM TBLPUANTAJ WHERE AY = 4 AND SIRA_NO > 1; UPDATE TBLPUANTAJ SET DEGER = 12, TUTAR = 12000 WHERE AY = 4"_s);
    SetEmployment(u"1001"_s, u"2015-09-01"_s, u"2023-04-15"_s, u"03"_s);
    AddUnpaidLeave(u"1001"_s, u"2023-04-03"_s, u"2023-04-08"_s, 5, u"01"_s);  // two of the five days were paid
    Declare(ExitsProgram, u"a.xml"_s);
    EXPECT_EQ(
        Xml(u"a.xml"_s, u"SIGORTALILAR"),
        uR"(<SIGORTALILAR><SIGORTALI TCKNO="10000000146" AD="ŞÜKRÜ" SOYAD="D'IŞIK" ISTENCIKISTARIHI="2023-04-15" )"
        uR"(MESLEKKODU="2411.02" ISTENAYRILISNEDENI="03" CSGBISKOLU="04" UCRETYUZDEUSULU="H"><ONCEKIDONEM BELGETURU="01" )"
        uR"(HAKEDILENUCRET="30000.00" PRIMIKRAMIYE="2500.00" EKSIKGUNSAYISI="0" EKSIKGUNNEDENI="0"/><BULUNDUGUMUZDONEM )"
        uR"(BELGETURU="01" HAKEDILENUCRET="12000.00" PRIMIKRAMIYE="0" EKSIKGUNSAYISI="3" EKSIKGUNNEDENI="01"/>)"
        uR"(</SIGORTALI></SIGORTALILAR>)"_s);

    // The service receives the same figures in another form: the current period comes first, and
    // codes lose their leading zero, so 01 becomes 1.
    Declare(ExitsProgram, u"a.xlsx"_s, true);
    EXPECT_THAT(
        Server.Requests().at(0).Body.toStdString(),
        HasSubstr("<istenCikisTarihi>15.04.2023</istenCikisTarihi><istenCikisNedeni>03</istenCikisNedeni>"
                  "<meslekkodu>2411.02</meslekkodu><csgbiskolu>04</csgbiskolu><bulundugumuzDonem><belgeturu>1"
                  "</belgeturu><hakedilenucret>12000</hakedilenucret><primikramiye>0</primikramiye><eksikgunsayisi>3"
                  "</eksikgunsayisi><eksikgunnedeni>1</eksikgunnedeni></bulundugumuzDonem><oncekiDonem><belgeturu>1"
                  "</belgeturu><hakedilenucret>30000</hakedilenucret><primikramiye>2500</primikramiye>"));
    // The empty column is the exit date returned by the server, which could not be read. The
    // reference 77 beside it is still kept.
    EXPECT_THAT(Sheet(u"a.xlsx"_s, {14, 17, 19, 23, 25, 31, 33, 36}), ElementsAre(u"03|1|2500.00|12000.00|3|77||247"));
    EXPECT_THAT(Rows(u"SELECT REFKOD, SRVCIKISTARIH, ISYERISICIL FROM TBLISTENCIKISLOG"_s),
                ElementsAre(u"77|NULL|247"));

    // Removes the reason for leaving and the cards from which the previous month's earnings are
    // taken.
    Change(u"UPDATE TBLGIRCIK SET AYRILIS_KODU = NULL; DELETE FROM TBLKARTX"_s);
    Declare(ExitsProgram, u"a.xlsx"_s, true);
    // Still the one request from the earlier run, so the second attempt sent nothing.
    EXPECT_EQ(Server.Requests().size(), 1u);
    EXPECT_THAT(ReadTextFile(Path(u"a_042023_HATA.TXT"_s)).toStdString(),
                testing::AllOf(HasSubstr("İşten ayrılış nedeni geçersiz"),
                               HasSubstr("Önceki ayın kartoteksi yok; 25 numaralı programda giriniz")));
    // Writing XML is more lenient than sending: the missing earnings go into the file as zero, and
    // the message names the month and the employee.
    Declare(ExitsProgram, u"a.xml"_s);
    EXPECT_THAT(LastMessage(),
                HasSubstr("Şu personelin Mart 2023 kartoteksi yok, o ayki kazancı dosyaya 0,00 yazıldı: 1001."));
}

TEST_F(EmploymentDeclarations, ExitDeclaresAllPartsOfItsMonth) {
    Hire(u"11"_s, {}, 15);
    Pay(u"11"_s, Bonus, 0, 1000);
    SetEmployment(u"11"_s, u"2020-01-01"_s, u"2023-03-20"_s, u"03"_s);
    Hire(u"12"_s, {}, 12);
    SetEmployment(u"12"_s, u"2020-01-01"_s, u"2023-03-12"_s, u"03"_s);
    Hire(u"13"_s, {}, 14);
    SetEmployment(u"13"_s, u"2020-01-01"_s, u"2023-03-14"_s, u"03"_s);
    BatchRun run({});
    // Closes the part of March worked so far. The rows with AYICI 0 belong to the part that is
    // open afterwards.
    ClosePartOfMonth(run, RestOfMonth::Nothing);
    // Employee 11 now has wages in both parts, 15,000 + 5,000, which gives the expected 20,000.
    // Employee 12 has the closed part only, so his 12,000 must be found without any open row.
    Change(
        u"UPDATE TBLPUANTAJ SET DEGER = 5, TUTAR = 5000 WHERE AYICI = 0 AND SIRA_NO = 1 AND SICILNO = '11'; "
        "DELETE FROM TBLPUANTAJ WHERE AYICI = 0 AND SICILNO = '12'"_s);
    // The reverse case: the wage of 14,000 is in the closed part and the bonus is paid in the open
    // one.
    Pay(u"13"_s, Bonus, 0, 2000);
    Declare(ExitsProgram, u"a.xml"_s);
    const std::string exits = Xml(u"a.xml"_s, u"SIGORTALILAR").toStdString();
    EXPECT_THAT(exits,
                HasSubstr("<BULUNDUGUMUZDONEM BELGETURU=\"01\" HAKEDILENUCRET=\"20000.00\" PRIMIKRAMIYE=\"1000"));
    EXPECT_THAT(exits, HasSubstr("<BULUNDUGUMUZDONEM BELGETURU=\"01\" HAKEDILENUCRET=\"12000.00\" PRIMIKRAMIYE=\"0\""));
    EXPECT_THAT(exits,
                HasSubstr("<BULUNDUGUMUZDONEM BELGETURU=\"01\" HAKEDILENUCRET=\"14000.00\" PRIMIKRAMIYE=\"2000.00\""));
}

class EmploymentDeclarationsOfJanuary : public EmploymentDeclarations {
protected:
    // Starting in January makes February the open month after CloseMonth.
    EmploymentDeclarationsOfJanuary() : EmploymentDeclarations(2023, 1) {}
};

TEST_F(EmploymentDeclarationsOfJanuary, ExitOfApprenticeDeclaresWageBelowTheMinimum) {
    Change(u"UPDATE TBLSICILAY SET SSK_DURUM = 'C', SSKBELGE = '07'; UPDATE TBLPUANTAJ SET TUTAR = 4000"_s);
    Pay(u"1001"_s, Bonus, 0, 500);
    CloseMonth();
    // February gets a different document type, 42 after 07, so the test shows that each period is
    // declared with the type of its own month.
    Change(
        u"DELETE FROM TBLPUANTAJ WHERE AY = 2 AND SIRA_NO > 1; UPDATE TBLPUANTAJ SET DEGER = 30, TUTAR = 4000 WHERE AY "
        u"= "
        "2; UPDATE TBLSICILAY SET SSKBELGE = '42' WHERE AY = 2"_s);
    SetEmployment(u"1001"_s, u"2015-09-01"_s, u"2023-02-28"_s, u"03"_s);
    Declare(ExitsProgram, u"a.xml"_s);
    const std::string periods = Xml(u"a.xml"_s, u"SIGORTALI").toStdString();
    // Both months must show the 4,000 that was paid. An amount raised to the minimum wage would
    // fail here.
    EXPECT_THAT(periods, HasSubstr("<ONCEKIDONEM BELGETURU=\"07\" HAKEDILENUCRET=\"4000.00\" PRIMIKRAMIYE=\"500.00\""));
    EXPECT_THAT(periods,
                HasSubstr("<BULUNDUGUMUZDONEM BELGETURU=\"42\" HAKEDILENUCRET=\"4000.00\" PRIMIKRAMIYE=\"0\""));
}

}  // namespace
