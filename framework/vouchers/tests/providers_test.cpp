/*
 * Tests the voucher providers against a sample company database, from posting a batch to reading
 * the stored rows back with SQL. A fixture opens the company under a frozen clock. Its helpers
 * pass a batch through a provider in a fixed order: the old key first, then the new lines, then
 * the call that writes them. Much of the code compares direct vouchers in TBLMUHFIS with staged
 * rows in TBLMUHAGEC, and follows what happens when a key is posted again. The rest covers closed
 * ledger months, rounding, account replacement, the automation server and printing. Session
 * settings and parameter tables are changed within a test to switch between these behaviours.
 */
#include <gmock/gmock.h>

#include <QScopeGuard>

#include "framework/data/connection_helpers.h"
#include "framework/data/sql.h"
#include "framework/database/sample_books.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/lookups.h"
#include "framework/foundation/messages.h"
#include "framework/product_lines/e_defter.h"
#include "framework/product_lines/fixed_assets_session.h"
#include "framework/product_lines/general_session.h"
#include "framework/product_lines/zel_open_x.h"
#include "framework/vouchers/online_provider.h"
#include "framework/vouchers/staging_providers.h"
#include "platform/runtime/clock.h"
#include "platform/runtime/handles.h"
#include "platform/services/settings_registry.h"
#include "tests/support/company_session.h"
#include "tests/support/recording_host.h"
#include "tests/support/spooled_jobs.h"
#include "tests/support/sql_recorder.h"
#include "tests/support/user.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// The last day of a month, so that EndOfMay + 1 moves a voucher to June and thereby into another
// accounting month.
const TDateTime EndOfMay = EncodeDate(2023, 5, 31);
const QString Key = u"ZPPFARK20230500001"_s;

// The session class and product line are parameters, so the same posting helpers serve every kind
// of session. Googletest builds a new fixture for each test, so settings made on the session don't
// carry over.
template <class Session, TZelvarProgram Line>
class Books : public testing::Test {
protected:
    Books() : company_(CreateSampleBooks, Line) {
        company_->OnayliVer().SetMajor(10);
        company_->SetZelvar_User(7);
        company_->SetZelvar_User_Name(u"AYSE"_s);
        setup_.AccData.yuvheskod = u"679"_s;
    }

    // The sign of the amount also picks the account: 1000 becomes a line on 770, while -990 or 0
    // becomes one on 335. The amount keeps its sign here, and direct vouchers later show it as
    // side BA 1 or 2 with a positive TUTAR.
    static Enteg_rec MakeLine(double amount, const QString& key = Key, TDateTime date = EndOfMay) {
        return {.MGecDK = u"DD"_s,
                .Ks_Kod = u"00"_s,
                .Tarih = date,
                .Kod = amount > 0 ? u"770"_s : u"335"_s,
                .Tutar = amount,
                .EvrakTarihi = date,
                .EntegrefKey = key,
                .KayitTipi = StagedNew};
    }
    // Posts the lines and returns the provider's error text.
    template <class Provider>
    QString Post(const std::vector<Enteg_rec>& lines, const QString& key = {}) {
        Provider provider(setup_);
        // An empty batch has no first line to take the key from, so a caller that passes no lines
        // must pass the key.
        provider.ProcessOldRecord(key.isEmpty() ? lines.front().EntegrefKey : key);
        for (const Enteg_rec& line : lines) provider.AddToAccList(line);
        provider.ProcessNewRecord(u"1"_s);
        // Holds the error only while setup_.InTransaction is false. Within a caller's transaction
        // the provider throws instead, and this line isn't reached.
        return provider.LastError();
    }
    // Both lines carry the same amount on opposite sides, so the provider has no difference to
    // book on the rounding account.
    QString PostBalancedLines(double amount, const QString& key = Key, TDateTime date = EndOfMay) {
        return Post<TOnlineARProvider>({MakeLine(amount, key, date), MakeLine(-amount, key, date)});
    }
    void Do(const char* statements) { company_.Database.Driver().Execute(QString::fromUtf8(statements)); }
    std::vector<std::string> Read(const char* select) {
        std::vector<std::string> rows;
        for (const QString& row : company_.Database.Rows(QString::fromUtf8(select))) rows.push_back(row.toStdString());
        return rows;
    }
    auto Lines() {
        // The last digit of the voucher number is enough to tell a test's few vouchers apart, and
        // sorting by it and then by line number gives the rows a fixed order.
        return Read("SELECT RIGHT(FISNO, 1), SIRA, HES_KOD, BA, TUTAR, KAYITSEKLI FROM TBLMUHFIS ORDER BY 1, 2");
    }
    auto ReadMasters() { return Read("SELECT MAS_FISNO FROM TBLMUHMAS ORDER BY 1"); }
    void Set(const QString& group, const QString& key, const QString& value = {}) {
        company_->PrgParam()->AddPrgItem(group, key, value);
    }

    // Must stay the first member: members are built in order of declaration, so time already
    // stands still when the company is opened. Stored times can then be compared exactly, as
    // 2023-06-02 10:15:00.
    const FrozenClock clock_{EncodeDate(2023, 6, 2) + EncodeTime(10, 15, 0)};
    CompanySession<Session> company_;
    ProviderSetup setup_;
};

class SessionOfCompanies : public TBasisClass {
    QString GetClassTblWhrFN() const override { return u"ISYERI"_s; }
    void DoAfterInit() override { SetTblWhrFNValue(u"01"_s); }
};
using Providers = Books<SessionOfCompanies, npMirvalen>;

// The legacy provider is recognised by its type, because it writes to the same table as the
// offline one. The first case shows that the online setting has no effect while integration is
// off.
TEST_F(Providers, SettingsAndUserRightChooseProvider) {
    company_->SetAdminMi(false);
    company_->SetZelvar_Modul(301);
    company_->SetZelvar_Program(234);
    const auto chosen = [&](bool integrated, bool online) {
        company_->SetMuhEnteg(integrated);
        company_->SetMuhCevrimIci(online);
        const auto provider = TARProviderFactory::createARProvider({});
        return dynamic_cast<TLegacyProvider*>(provider.get()) ? 'L' : provider->TableName() == u"MUHFIS" ? 'D' : 'I';
    };
    EXPECT_EQ((std::string{chosen(false, true), chosen(true, true), chosen(true, false)}), "LDI");
}

TEST_F(Providers, StagingRowIsCompleteAndCancelledByNextBatch) {
    Enteg_rec line = MakeLine(1250.5);
    line.Aciklama = u"MAYIS/2023 FARKI "_s;
    line.Kull_Id = 7;
    line.MuhRefKod = u"D1"_s;
    line.modulchoice = u"MIRVALEN MUHASEBE ENTEGRASYON"_s;
    line.yontem = u'E';
    line.proje_kodu = u"99999999"_s;
    line.yedek = QChar();
    // The second line has the amount 0 and leaves no row, which is why a single row is expected
    // below.
    EXPECT_EQ(Post<TLegacyProvider>({line, MakeLine(0)}), u"");
    EXPECT_THAT(
        Read("SELECT * FROM TBLMUHAGEC"),
        ElementsAre(testing::StartsWith(
            "1|DD|00|2023-05-31|770|MAYIS/2023 FARKI |0|1250.5|7|2023-05-31|D1||ZPPFARK20230500001|1|0|0| |"
            "MIRVALEN MUHASEBE ENTEGRASYON|E|NULL|||0|0| | |0|0|0|NULL|99999999|AYSE|2023-06-02 10:15:00||A|0| ||0|"
            "Ücret Bordrosu İcmali||NULL||")));
    // The underscore in this key must not match the 0 of the first key, as it would in LIKE.
    Post<TLegacyProvider>({MakeLine(5, u"ZPPFARK202305000_1"_s)});
    // Reuses the first key, so the row of 1250.5 is cancelled. It isn't deleted: its KAYITTIPI
    // becomes 3, and the user and the frozen time are entered. The row of 5 has another key and
    // keeps state 1.
    Post<TLegacyProvider>({MakeLine(9)});
    EXPECT_THAT(Read("SELECT TUTAR, KAYITTIPI, DUZELTMEYAPANKUL, DUZELTMETARIHI FROM TBLMUHAGEC ORDER BY 1"),
                ElementsAre("5|1||NULL", "9|1||NULL", "1250.5|3|AYSE|2023-06-02 10:15:00"));
}

// Doesn't use the fixture, because the registry settings must be in place before the session is
// opened.
TEST(StagingCall, WritesDecimalPointInSessionWithComma) {
    // This short-lived session only supplies the registry path under which the company session
    // will look for its settings.
    RegistryKey settings = RegistryKey::Create(RegistryRoot::Machine, CreateSession(npMirvalen)->ZelvarKey());
    settings.WriteText(u"VeriTabaniSayiFormati"_s, u","_s);
    settings.WriteText(u"VeriTabaniTarihFormati"_s, u"dd.mm.yyyy"_s);
    const FrozenClock clock(EndOfMay + EncodeTime(10, 15, 0));
    CompanySession<SessionOfCompanies> company;
    // The open session has taken over the formats by now, as the date 31.05.2023 in the recorded
    // statement shows. Emptying the values here keeps them from affecting sessions opened later.
    for (const QString& name : {u"VeriTabaniSayiFormati"_s, u"VeriTabaniTarihFormati"_s}) settings.WriteText(name, {});
    company->SetZelvar_User_Name(u"AYSE"_s);
    SqlRecorder recorder;
    OfferedLibrary connections(u"ZelDBXC.DLL"_s);
    // Stands in for the connection library and returns the recorder's connection string, so that
    // the statement text can be examined exactly as it was sent.
    connections.Export<GetZelvarDbxExport>("GetZelvarDBX", [](auto...) {
        DbxSettings recorded;
        recorded.ConnectionString = SqlRecorder::ConnectionString();
        return recorded;
    });
    FreeGeneralDll(ConnectionLibrarySlot);
    // Declared after the offered library and before the provider. Destruction runs in reverse, so
    // the provider goes first, then the slot is released, and only then does the library
    // disappear.
    const auto released = qScopeGuard([] { FreeGeneralDll(ConnectionLibrarySlot); });

    TLegacyProvider provider({.InTransaction = true});
    provider.AddToAccList({.MGecDK = u"DD"_s,
                           .Ks_Kod = u"00"_s,
                           .Tarih = EndOfMay,
                           .Kod = u"770-01-001"_s,
                           .Aciklama = u"MAYIS/2023 FARKI "_s,
                           .Tutar = 1250.5,
                           .Kull_Id = 7,
                           .EvrakTarihi = EndOfMay,
                           .MuhRefKod = u"D1"_s,
                           .EntegrefKey = Key,
                           .KayitTipi = StagedNew,
                           .modulchoice = u"MIRVALEN MUHASEBE ENTEGRASYON"_s,
                           .yontem = u'E',
                           .proje_kodu = u"99999999"_s});
    provider.ProcessNewRecord(u"1"_s);
    const std::string sent = recorder.Texts().join(u'\n').toStdString();
    // The date follows the configured dd.mm.yyyy, but 1250.5 keeps its point: a comma would split
    // the amount into two arguments of the call. The time stamp is checked in two pieces, up to
    // the day and from the year on.
    EXPECT_THAT(
        sent,
        HasSubstr("EXEC ZSP_MUHAGEC_DBOP 1,'DD','00','31.05.2023','770-01-001','MAYIS/2023 FARKI ',0.0,1250.5,7,"
                  "'31.05.2023','D1','','ZPPFARK20230500001',1,0,0.0,' ','MIRVALEN MUHASEBE ENTEGRASYON','E',0,'','',"
                  "0.0,0.0,' ',' ',0,0,0,'','99999999','AYSE','31"));
    // Turkish letters are sent as a server with the Western code page stores them.
    EXPECT_THAT(sent, HasSubstr("2023 10:15','',NULL,'A',0,' ','',0,'I','Ücret Bordrosu Ýcmali','',NULL,'',''"));
}

TEST_F(Providers, AVoucherIsBalancedNumberedReplacedAndReversed) {
    Do("UPDATE TBLMUHAPRM SET GUNBAZFISNO = 'E', YEDEK3 = 'E'");
    // Debit 1000 against credit 990 leaves 10, which is booked as a third line on the credit side
    // of 679, the account set in the fixture's constructor.
    Post<TOnlineARProvider>({MakeLine(1000), MakeLine(-990)});
    EXPECT_THAT(Lines(), ElementsAre("1|1|770|1|1000|D", "1|2|335|2|990|D", "1|3|679|2|10|D"));
    PostBalancedLines(5, u"ZPPX"_s);
    // The key already has voucher 1, so the new lines go there although voucher 2 has been created
    // since. The three old lines are removed, and no voucher 3 appears.
    PostBalancedLines(700);
    EXPECT_THAT(ReadMasters(), ElementsAre("000010531000001", "000010531000002"));
    EXPECT_THAT(Lines(), ElementsAre("1|1|770|1|700|D", "1|2|335|2|700|D", "2|1|770|1|5|D", "2|2|335|2|5|D"));

    company_->SetMuhTersKayit(true);
    PostBalancedLines(800);
    EXPECT_THAT(
        Read("SELECT SIRA, BA, TUTAR, KAYITSEKLI, ISLEMSIRANO FROM TBLMUHFIS WHERE FISNO LIKE '%1' AND SIRA > 2"),
        ElementsAre("3|2|700|T|2", "4|1|700|T|2", "5|1|800|D|2", "6|2|800|D|2"));
    // Only the last revision is reversed, whatever days the revisions have.
    PostBalancedLines(900, Key, EndOfMay + 1);
    // The reversal now gets a voucher of its own. Its number contains 0602, the day of the frozen
    // clock, and not 0601, the day of the lines.
    Set(u"MUH"_s, u"TERSKAYITAYRIFIS"_s);
    PostBalancedLines(950, Key, EndOfMay + 1);
    // On account 770 the 700, 800 and 900 each cancel out against their reversals. What remains is
    // 5 from the other key and the latest 950, together 955. A revision reversed twice or not at
    // all would change this sum.
    EXPECT_THAT(Read("SELECT SUM(CASE BA WHEN '1' THEN TUTAR ELSE -TUTAR END) FROM TBLMUHFIS WHERE HES_KOD = '770'"),
                ElementsAre("955"));
    EXPECT_THAT(Read("SELECT SIRA, TUTAR, KAYITSEKLI FROM TBLMUHFIS WHERE FISNO = '000010602000001'"),
                ElementsAre("1|900|T", "2|900|T"));
    // MUHFISEK must keep one row for each voucher line, also after replacements and reversals.
    EXPECT_EQ(Read("SELECT COUNT(*) FROM MUHFISEK"), Read("SELECT COUNT(*) FROM TBLMUHFIS"));
}

TEST_F(Providers, ErrorWhileWritingStoresNothing) {
    Do("INSERT INTO MUHFISEK (MUHYIL_KODU, MUHAY_KODU, MUHFISNO, MUHSIRA) VALUES (2023, 5, '000000000000001', 2)");
    EXPECT_NE(Post<TOnlineARProvider>({MakeLine(2), MakeLine(-1), MakeLine(-1)}), u"");
    EXPECT_THAT(Lines(), IsEmpty());
    EXPECT_THAT(ReadMasters(), IsEmpty());
    // The caller now owns the transaction and must learn of the failure to roll back, so the error
    // is thrown instead of returned as text.
    setup_.InTransaction = true;
    EXPECT_THROW(PostBalancedLines(1), EZelvarWarning);
}

TEST_F(Providers, EmptyVoucherMastersAreDeleted) {
    PostBalancedLines(1);
    // Moving the only voucher of May to June leaves its master there without lines, and that
    // master must go. The empty batch below does the same to the one in June.
    PostBalancedLines(1, Key, EndOfMay + 1);
    EXPECT_THAT(Read("SELECT AY_KODU FROM TBLMUHMAS"), ElementsAre("6"));
    Post<TOnlineARProvider>({}, Key);
    EXPECT_THAT(ReadMasters(), IsEmpty());
}

TEST_F(Providers, DailyVoucherIsContinuedOnlyIfOpenAndOfPayroll) {
    Do("UPDATE TBLMUHAPRM SET GUNBAZAKTARIM = 'E'");
    Set(u"MUHASEBE"_s, u"DOGRUDANAKTARIMDENETLE"_s);
    PostBalancedLines(1, u"FATURA"_s);
    PostBalancedLines(2);
    PostBalancedLines(3, u"ZPPX"_s);
    PostBalancedLines(4);
    // Closes the vouchers, so the next key of the same day has to open voucher 3.
    Do("UPDATE TBLMUHMAS SET YEDEK7 = 'E'");
    PostBalancedLines(5, u"ZPPY"_s);
    EXPECT_THAT(Read("SELECT RIGHT(FISNO, 1), SIRA, TUTAR FROM TBLMUHFIS WHERE BA = '1' ORDER BY 1, 2"),
                ElementsAre("1|1|1", "2|3|3", "2|5|4", "3|1|5"));
}

TEST_F(Providers, StateOfStagedRowsTellsHowToReplaceVoucher) {
    const auto waiting = [&] {
        return Read("SELECT KAYITTIPI, KAYITSEKLI, TUTAR FROM TBLMUHAGEC WHERE KAYITTIPI <> 3 ORDER BY 3");
    };
    Post<TOfflineARProvider>({MakeLine(1)});
    EXPECT_THAT(waiting(), ElementsAre("1|D|1"));
    // The first row was still waiting, so it is cancelled and its successor gets state 2 instead
    // of 1.
    Post<TOfflineARProvider>({MakeLine(2)});
    EXPECT_THAT(waiting(), ElementsAre("2|D|2"));

    // Plays the part of the accounting module: turns the waiting row into a voucher with the same
    // GUID and empties the staging table.
    Do("INSERT INTO TBLMUHFIS (YIL_KODU, AY_KODU, FISNO, SIRA, TARIH, ENTEGREFKEY, GUID, ISLEMSIRANO, KAYITSEKLI, "
       "MGECDK, "
       "BA, TUTAR) SELECT 2023, 5, '7', 1, TARIH, ENTEGREFKEY, GUID, 1, 'D', 'DD', '1', TUTAR FROM TBLMUHAGEC WHERE "
       "TUTAR = 2; DELETE FROM TBLMUHAGEC");
    // The voucher now exists in the books, so the new line gets state 4, and a row of state 5
    // without an amount goes with it. Posting again replaces the line but doesn't add a second row
    // of state 5.
    Post<TOfflineARProvider>({MakeLine(3)});
    EXPECT_THAT(waiting(), ElementsAre("5| |0", "4|D|3"));
    Post<TOfflineARProvider>({MakeLine(4)});
    EXPECT_THAT(waiting(), ElementsAre("5| |0", "4|D|4"));
    Post<TOfflineARProvider>({}, Key);
    EXPECT_THAT(waiting(), ElementsAre("5| |0")) << "the voucher is withdrawn";
    Post<TOfflineARProvider>({MakeLine(4)});
    company_->SetMuhTersKayit(true);
    // With reversal switched on, the voucher of 2 in the books is taken back by a staged row of -2
    // marked T, next to the new 5. Both must carry one GUID, so that they are tied to the same
    // voucher.
    Post<TOfflineARProvider>({MakeLine(5)});
    EXPECT_THAT(waiting(), ElementsAre("2|T|-2", "2|D|5"));
    EXPECT_THAT(Read("SELECT COUNT(DISTINCT GUID) FROM TBLMUHAGEC WHERE TUTAR <> 0"), ElementsAre("1"));
}

TEST_F(Providers, DirectVoucherCancelsStagedRowsOfItsKey) {
    // Runs once with replacement and once with reversal of old records, since both ways have to
    // cancel the staged rows. The rows of ZPPX must survive in either case.
    for (const bool reverses : {false, true}) {
        company_->SetMuhTersKayit(reverses);
        Post<TOfflineARProvider>({MakeLine(1), MakeLine(-1)});
        Post<TOfflineARProvider>({MakeLine(1, u"ZPPX"_s), MakeLine(-1, u"ZPPX"_s)});
        PostBalancedLines(2);
        EXPECT_THAT(Read("SELECT DISTINCT ENTEGREFKEY FROM TBLMUHAGEC WHERE KAYITTIPI <> 3"), ElementsAre("ZPPX"));
    }
}

TEST_F(Providers, VoucherWithSeveralKeysIsReversedOnce) {
    PostBalancedLines(1);
    Do("UPDATE TBLMUHFIS SET ENTEGREFKEY = 'ZPPX' WHERE BA = '2'");
    company_->SetMuhTersKayit(true);
    TOnlineARProvider provider(setup_);
    // Both keys lead to the same voucher. Its two lines must be reversed once each, giving sides 1
    // and 2; reversing per key would give four rows.
    for (const QString& key : {u"ZPPX"_s, Key}) provider.ProcessOldRecord(key);
    provider.ProcessNewRecord(u"1"_s);
    EXPECT_THAT(Read("SELECT BA FROM TBLMUHFIS WHERE KAYITSEKLI = 'T' ORDER BY BA"), ElementsAre("1", "2"));
}

TEST_F(Providers, StagedRowsReplaceDirectlyWrittenVoucher) {
    Post<TOfflineARProvider>({MakeLine(1)});
    PostBalancedLines(2);
    // The first pass stages 3 against the directly written voucher, and the second cancels that
    // row and stages 4. State 4 and the voucher's own GUID must survive this second replacement.
    for (const double amount : {3.0, 4.0}) Post<TOfflineARProvider>({MakeLine(amount)});
    EXPECT_THAT(Read("SELECT KAYITTIPI, TUTAR FROM TBLMUHAGEC WHERE KAYITTIPI <> 3 AND GUID IN (SELECT GUID FROM "
                     "TBLMUHFIS)"),
                ElementsAre("4|4"));
}

TEST_F(Providers, LogRowIsStagedBesideNextLines) {
    TOfflineARProvider provider(setup_);
    // No old key is processed here, so the line keeps state 1: a log row in the same batch doesn't
    // make it a replacement.
    provider.ProcessLogRecord(u"1"_s, u"Fatura silindi"_s);
    provider.AddToAccList(MakeLine(1));
    provider.ProcessNewRecord(u"1"_s);
    EXPECT_THAT(Read("SELECT KAYITTIPI, ACIKLAMA FROM TBLMUHAGEC"), ElementsAre("5|Fatura silindi", "1|"));
}

TEST_F(Providers, RoundingDifferenceIsAddedAsLineOrToExistingLine) {
    Do("UPDATE TBLMUHAPRM SET MAXYUVTUT = 0.05, AYUVHESAPKODU = '679-01-001', YUVHESMASKE1 = '36%', YUVHESMASKE2 = "
       "'336';"
       "INSERT INTO TBLMUHFIS (YIL_KODU, AY_KODU, FISNO, SIRA, HES_KOD, BA, TUTAR) VALUES (2023, 5, '1', 1, '770', "
       "'1', "
       "10.1), (2023, 5, '1', 2, '335', '2', 5), (2023, 5, '1', 3, '336', '2', 5)");
    TMuhFisYuvRec done;
    const VoucherToRound voucher{.number = u"1"_s, .year = 2023, .month = 5, .replacesBalancingLines = true};
    EXPECT_EQ(RoundVoucher({}, voucher, done), DifferenceTooLarge);
    Do("UPDATE TBLMUHFIS SET TUTAR = 10.01 WHERE SIRA = 1");
    EXPECT_EQ(RoundVoucher({}, voucher, done), VoucherBalanced);
    EXPECT_THAT(Read("SELECT SIRA, HES_KOD, BA, TUTAR, ACIKLAMA FROM TBLMUHFIS WHERE YEDEK6 = 1"),
                ElementsAre("4|679-01-001|2|0.01|YUVARLAMA FARKLARI"));
    // Method 1 adds the difference to an existing line whose account fits a mask. The earlier
    // balancing line is dropped first, then 336 grows from 5 to 5.01, while 335 fits neither mask.
    // The voucher then balances at 10.01, so the last call finds nothing to do.
    Do("UPDATE TBLMUHAPRM SET YUVYONTEM = 1");
    EXPECT_EQ(RoundVoucher({}, voucher, done), VoucherBalanced);
    EXPECT_THAT(Read("SELECT TUTAR FROM TBLMUHFIS ORDER BY SIRA"), ElementsAre("10.01", "5", "5.01"));
    EXPECT_EQ(RoundVoucher({}, voucher, done), NothingToBalance);
}

TEST_F(Providers, ServerClientsShareOnlyCompanyOfSameDatabase) {
    const CompanyDatabase other;
    auto first = std::make_unique<TDemZelOpObj>(company_.Database.FileName(), u"U"_s, u""_s, false);
    const TDemZelOpObj second(company_.Database.FileName(), u"U"_s, u""_s, true);
    const TDemZelOpObj third(other.FileName(), u"U"_s, u""_s, true);
    EXPECT_EQ(&first->Sirket(), &second.Sirket());
    // The second client must still work after the first is gone, so the shared company can't
    // belong to whichever client opened it.
    first.reset();
    EXPECT_TRUE(second.MuPlan_q->Open(u"SELECT * FROM MUPLAN"_s));
    EXPECT_FALSE(third.MuPlan_q->Open(u"SELECT * FROM MUPLAN"_s));

    const auto integration = second.Kernel().NewAccountIntegration(second.Sirket());
    second.AddAccountRecordToList(*integration, MakeLine(1));
    integration->ProcessNewRecord(u"1"_s);
    EXPECT_THAT(Read("SELECT SUBE_KODU, KAYITTIPI FROM TBLMUHAGEC"), ElementsAre("0|1"));
    second.EntegrasyonEskiKayitlar(Key, u"E"_s);
    EXPECT_THAT(Read("SELECT KAYITTIPI FROM TBLMUHAGEC"), ElementsAre("3"));
}

using FixedAssets = Books<TDG_VClass, npDemirbas>;

TEST_F(FixedAssets, ReadsOperationAccountsOfBranchDirectlyAndThroughServer) {
    Do("INSERT INTO TBLSUBELER (SUBE_KODU, ISLETME_KODU, MERKEZMI) VALUES (3, 2, 'H'), (9, 0, 'H'); INSERT INTO "
       "TBLHESKODESLES VALUES (-1, -1, 'A', '1', '2'), (2, 3, 'B', '1', '2'), (2, 4, 'C', '1', '2'), (1, 3, 'D', '1', "
       "'2')");
    // The first pass reads directly; the loop's step then switches on the server setting for the
    // second. Branch 3 belongs to unit 2 and gets rows A and B, branch 9 with unit 0 gets all
    // four, and the unknown branch 77 gets only the general row A.
    for (int road = 0; road < 2; ++road, Set(u"ENTEGRASYON"_s, u"ZELOPENX"_s))
        for (const auto& [branch, count] : {std::pair{3, 2}, {9, 4}, {77, 1}}) {
            company_->FillIslemHesKodlari(dtMsSQL, company_.Database.FileName(), {}, {}, branch);
            EXPECT_EQ(company_->IslemHesapKodlari()->Count(), count) << branch;
        }
    company_->SetSirket_Kodu(u"D1"_s);
    EXPECT_EQ(company_->WhereXValue().simplified(), u"(Sirket_Kodu = 'D1')");
    EXPECT_EQ(ThreadDGVSession, &*company_);
}

// Works in unit 1 and branch 5, while the ledger rows below are entered for branch 3. The ledger
// objects outlive a session, so they are freed after each test.
class GeneralLine : public Books<TG_VClass, npProf> {
protected:
    GeneralLine() {
        company_->SetIsletme_Kodu(1);
        company_->SetZelvar_Sube(5);
    }
    ~GeneralLine() override { FreeEDefterObjects(); }

    void CloseLedgerUpToJune2024() {
        Do("INSERT INTO BFORMMAS (EDEFTERBELGEKONTROL) VALUES ('E')");
        // Must follow the insert, so that the next check builds the ledger objects with the
        // parameter in place.
        FreeEDefterObjects();
        for (int month = 1; month <= 6; ++month)
            ExecuteSql(
                Sql(u"INSERT INTO ZELVAR..TBLEDEFTER VALUES (%1, 1, 3, 2024, %2, 0)", company_->DataBaseName(), month));
    }
};

TEST_F(GeneralLine, ClosedLedgerMonthAcceptsNoVoucherChanges) {
    const TDateTime may = EncodeDate(2024, 5, 15), july = EncodeDate(2024, 7, 1);
    EXPECT_EQ(PostBalancedLines(1, u"K1"_s, may), u"");
    CloseLedgerUpToJune2024();
    EXPECT_EQ(PostBalancedLines(2, u"K2"_s, may), u"5. aya ait e-defter dönemi kapalı. İşlem yapılamaz!");
    // July is open, but moving K1 there would remove its lines from the closed May. K2 may go to
    // July, because its May posting was refused and left nothing behind.
    EXPECT_THAT(PostBalancedLines(3, u"K1"_s, july).toStdString(), HasSubstr("5. aya"));
    EXPECT_EQ(PostBalancedLines(4, u"K2"_s, july), u"");
    EXPECT_THAT(Read("SELECT TUTAR FROM TBLMUHFIS WHERE BA = '1' ORDER BY 1"), ElementsAre("1", "4"));
}

TEST_F(GeneralLine, LedgerOfAnotherBranchClosesMonthUnlessItExcludesBranches) {
    const TDateTime may = EncodeDate(2024, 5, 15);
    CloseLedgerUpToJune2024();
    company_->SetSubeliMuhasebe(true);
    EXPECT_TRUE(IsEDefterDateOpen(may));
    // Only the row of June changes, yet a day in May is now closed: a closed month also closes the
    // ones before it.
    Do("UPDATE ZELVAR..TBLEDEFTER SET SUBELERDAHIL = NULL WHERE AY_KODU = 6");
    EXPECT_FALSE(IsEDefterDateOpen(may));
    Do("UPDATE ZELVAR..TBLEDEFTER SET SUBELERDAHIL = 0, SUBE_KODU = 5 WHERE AY_KODU = 6");
    EXPECT_FALSE(IsEDefterDateOpen(may));
}

TEST_F(GeneralLine, ReplacementAccountMustBeInChart) {
    // Each question mark keeps the digit at its place, so 770 becomes 720 and 771 becomes 721.
    // Only 720 is in the chart. Key Y has no rule and keeps 770.
    Do("INSERT INTO TBLHESKODESLES VALUES (-1, -1, 'X', '77?', '72?'); INSERT INTO TBLMUPLAN (HESAP_KODU, AGM) VALUES "
       "('720', 'M')");
    company_->SetIslTipBazHesKodDegisim(true);
    company_->FillIslemHesKodlari();
    // The nearest binary value to 1.005 lies slightly below it, so plain rounding could give 1.00.
    // The staged amount must be 1.01.
    Enteg_rec ofX = MakeLine(1.005), ofY = MakeLine(2);
    ofX.RefKod = u"X"_s;
    ofY.RefKod = u"Y"_s;
    Post<TLegacyProvider>({ofX, ofY});
    EXPECT_THAT(Read("SELECT KOD, TUTAR FROM TBLMUHAGEC"), ElementsAre("720|1.01", "770|2"));
    ofX.Kod = u"771"_s;
    // The valid line comes first, and the row count afterwards shows that it isn't stored when a
    // later line is refused.
    EXPECT_EQ(Post<TLegacyProvider>({ofY, ofX}, u"K"_s), u"721 hesap kodu muhasebe hesap planında tanımlı değil!");
    EXPECT_THAT(Read("SELECT COUNT(*) FROM TBLMUHAGEC"), ElementsAre("2"));
}

TEST_F(GeneralLine, CashIsBalancedByCashAccountAndInvoicesShareVouchers) {
    Do("INSERT INTO TBLKASAMAS VALUES ('00', 1, '100', 0)");
    Enteg_rec receipt = MakeLine(50, u"06F1"_s);
    receipt.MGecDK = u"KB"_s;
    Post<TOnlineARProvider>({receipt});
    EXPECT_THAT(Lines(), ElementsAre("1|1|770|2|50|D", "1|2|100|1|50|D"));
    EXPECT_THAT(Read("SELECT FISTIP, MASACIK1 FROM TBLMUHMAS"), ElementsAre("T|Kasa Tahsil Fişi"));

    Set(u"MUHASEBE"_s, u"EDEFTERFATURAAYNIFIS"_s, u"10;2"_s);
    setup_.AccData.cariheskod = u"120"_s;
    // Each amount equals its day, so the result shows which days share a voucher. Days 1 and 10
    // share voucher 2, day 2 would be its third invoice and opens 3, and day 11 lies beyond the
    // first ten days and opens 4, although 3 still has room.
    for (const int day : {1, 10, 2, 11}) {
        Enteg_rec invoice = MakeLine(day, u"011"_s + QString::number(day), EncodeDate(2023, 5, day));
        invoice.MGecDK = u"CB"_s;
        invoice.Belge_Tipi = u"Fatura"_s;
        Post<TOnlineARProvider>({invoice});
    }
    EXPECT_THAT(Read("SELECT RIGHT(FISNO, 1), TUTAR FROM TBLMUHFIS WHERE HES_KOD = '120' ORDER BY 1, 2"),
                ElementsAre("2|1", "2|10", "3|2", "4|11"));
}

TEST_F(GeneralLine, ADeletedVoucherIsKeptForRestoring) {
    Do("INSERT INTO SILINENKAYITLARPARAM VALUES ('E'); INSERT INTO SILINENKAYITLAR_BELGETIPI VALUES (12, 4, 'E')");
    PostBalancedLines(12.5);
    EXPECT_EQ(Post<TOnlineARProvider>({}, Key), u"");
    EXPECT_THAT(Read("SELECT ISLETME_KODU, SUBE_KODU, KEY1, KEY2, KEY3, INFOCOLUMN2, INFOCOLUMN4 FROM SILINENKAYITLAR"),
                ElementsAre("1|5|5|000000000000001|2023|M|12.5"));
    const QByteArray json = company_.Database.Value(u"SELECT SILINEN_KAYIT FROM SILINENKAYITLAR"_s).ToBytes();
    // The record is stored as UTF-16, two bytes to a character, hence half the size. The name
    // occurs once for each of the two deleted lines.
    EXPECT_EQ(QString::fromUtf16(reinterpret_cast<const char16_t*>(json.data()), json.size() / 2).count(u"INCKEYNOEK"),
              2);
}

TEST_F(GeneralLine, VoucherIsPrintedOnlyIfCompanyWantsIt) {
    Answers user;
    RecordingHost host;
    SpooledJobs spooled;
    company_->SetMainFormHandle(HandleOf(&host));
    for (const QChar setting : {u'H', u'E'}) {
        company_->SetMuhFisBas(setting);
        TOnlineARProvider provider(setup_);
        provider.OnPrintAfterSuccessSave = [&](const QString&, int year, int month, const QString& number) {
            user.Box(mrYes);
            PrintVoucherByKey(number, year, month);
        };
        // Adds 39 lines, more than fit on one printed page, so the single job expected below also
        // shows that a voucher of several pages isn't split into several jobs.
        for (int i = 1; i < 40; ++i) provider.AddToAccList(MakeLine(1000.5 * i));
        provider.ProcessNewRecord(u"1"_s);
    }
    EXPECT_THAT(user.Shown, ElementsAre(u"Muhasebe fişi basılsın mı?"_s));
    EXPECT_EQ(spooled.Jobs.size(), 1u);
}

}  // namespace
