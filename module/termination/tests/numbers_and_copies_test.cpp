/*
 * Changes the numbers and companies of employees, and copies wage codes, their items and
 * parameters from one company to another. The tests queue the clerk's answers, fill in the form,
 * start it and compare tables before and after. The columns that hold an employee's number are
 * read from the database itself, so that a table added later is checked as well. Results such as
 * days of service and net pay are compared too, because they go wrong when related rows lose each
 * other. Refusals and failures are mostly checked against a snapshot taken by Everything.
 */
#include <QDir>

#include "framework/foundation/folders.h"
#include "module/engine/incentives/treasury_points.h"
#include "module/period/bulk_changes.h"
#include "module/termination/frm_kykm_kopyalama.h"
#include "module/termination/frm_top_mir_tran.h"
#include "module/termination/ftumsic.h"
#include "module/termination/hes_kopya_form.h"
#include "module/termination/hmir_gir_form.h"
#include "module/termination/par_kopya_form.h"
#include "module/termination/tests/leaving_desktop.h"
#include "tests/support/locked_cards.h"

namespace {

class NewNumbers : public LeavingDesktop {
protected:
    // Every table and column of the database that holds an employee's number.
    QList<std::pair<QString, QString>> NumberColumns() {
        QList<std::pair<QString, QString>> columns;
        for (const QString& table : Select("SELECT NAME FROM sys.tables")) {
            TXQuery empty(nullptr);
            // The condition is never true, so the query brings the columns of the table without
            // reading rows.
            empty.RecSQL(Sql(u"SELECT * FROM %1 WHERE 1=2", Raw(table)));
            // A number can stand in a row as the employee's own, as his first one or as the one he
            // had before a transfer. Renumbering has to change all three.
            for (const QString& column : {u"SICILNO"_s, u"ILKSICILNO"_s, u"ESKI_SICILNO"_s})
                if (empty.FindField(column)) columns.append({table, column});
        }
        return columns;
    }
    // Columns without the number are left out. An unused number therefore gives an empty list, and
    // the lists of the old and the new number can be compared directly.
    QStringList CountRowsWithNumber(const QString& number) {
        QStringList counts;
        for (const auto& [table, column] : NumberColumns())
            if (const QString count =
                    Rows(Sql(u"SELECT COUNT(*) FROM %1 WHERE %2=%3", Raw(table), Raw(column), number)).front();
                count != u"0")
                counts.append(table + u'.' + column + u' ' + count);
        return counts;
    }
    void Renumber(const char* from, const char* to) {
        InDialog<THMirGirForm>(123, [&](THMirGirForm& form) {
            Enter(*form.ESicNo, from);
            Enter(*form.YSicNo, to);
            // One OK is enough for either outcome, since the form reports success and refusal
            // alike in a single message.
            User.Box(mrOk);
            ClickOn(*form.tamambtn);
        });
    }
    // Transfers the employee to the second company, where his number begins with a T.
    void Transfer(const char* employee, const char* exit = "31.01.2025") {
        BecomeHeadOffice();
        // The dialog is filled in by this handler, so it must be registered before RunProgram
        // opens the form.
        User.Form([&](TForm& dialog) {
            auto& form = dynamic_cast<TfrmTopMirTran&>(dialog);
            Enter(*form.sicilno1, employee);
            form.yeniisyeri->SetText(u"02"_s);
            form.ysicilseri->SetText(u"T"_s);
            form.cikistar->SetText(QString::fromUtf8(exit));
            // Yes confirms the transfer and OK closes the final message. A test that expects a
            // further question queues its answer before it calls Transfer.
            User.Box(mrYes).Box(mrOk);
            ClickOn(*form.RaporBtn1);
        });
        MirMainForm->RunProgram(*FindProgram(250));
    }
    // Days of service until 17 March 2025, as a clerk of the second company sees them: counted from joining the group,
    // and by the single employments.
    QList<int> ServiceInSecondCompany(const QString& employee) {
        // The session stays with the second company afterwards, and KIDHESAP keeps the last basis,
        // 'G'. Call this at the end of a test.
        Company->MerkezMi = false;
        Company->SetIsYeri(u"02"_s);
        Company->ZelSessionAyarla(true);
        TXQuery Kidem(nullptr);
        EXPECT_TRUE(Kidem.RecSQL(Sql(u"SELECT * FROM KIDEM WHERE SICILNO=%1", employee)));
        QList<int> days;
        // 'B' counts from joining the group, 'G' adds up the single employments. The second finds
        // the service in the first company through the rows of TBLGIRCIK, so the two agree only if
        // the transfer has linked them.
        for (const char basis : {'B', 'G'}) {
            Change(Sql(u"UPDATE KIDHESAP SET YEDEK1=%1", basis));
            days.append(CompanySeverance(u"02"_s).Of(Kidem, EncodeDate(2025, 3, 17), CompanySeverance::Stored).KCalg);
        }
        return days;
    }
};

TEST_F(NewNumbers, RenumberingLeavesOldNumberInNoTable) {
    // Gives 1008 a row in each table with a SICILNO that has none for him yet. Otherwise a table
    // that renumbering forgets would go unnoticed for lack of data.
    for (const auto& [table, column] : NumberColumns())
        if (column == u"SICILNO" && Rows(Sql(u"SELECT SICILNO FROM %1 WHERE SICILNO='1008'", Raw(table))).isEmpty())
            Change(Sql(u"INSERT INTO %1 (ISYERI, SICILNO) VALUES ('01', '1008')", Raw(table)));
    // Card 7 of the other company names 1008 of company 01 as its former number. This reference
    // must follow although the row itself belongs to company 02.
    Do("INSERT INTO TBLGIRCIK (ISYERI, SICILNO, GIRISTAR, ESKI_ISYERI, ESKI_SICILNO) VALUES ('02', '7', '2025-02-01', "
       "'01', '1008')");
    Do("INSERT INTO EVRAK (TABLOTIPI, KOD) VALUES (3, '01_1008')");
    // The first row alone must change. The second belongs to company 02 and the fourth to program
    // 23. The third already carries the new number and must disappear, as the expected list of
    // three rows shows.
    Do("INSERT INTO TBLHASHTAGTRA (TAGID, TAGGEDDATA, MODULID, PROGRAMID, PARAMVALUE, TAGTYPE) VALUES "
       "(1, '01#$$#1008', 301, 22, '{\"DisplayText\":\"01 1008\"}', 'D'), (1, '02#$$#1008', 301, 22, '', 'D'), "
       "(2, '01#$$#B0016', 301, 22, '', 'D'), "
       "(1, '01#$$#1008', 301, 23, '', 'D')");
    // Service is now counted by single employments, so it depends on the rows of TBLGIRCIK moving
    // along with the card.
    Do("UPDATE KIDHESAP SET YEDEK1 = 'G'");
    Do("UPDATE TBLSICILAY SET GV_MAT = 160000 WHERE SICILNO = '1008'");
    const QStringList rows = CountRowsWithNumber(u"1008"_s);
    const int service = ServiceDaysOf("1008", EncodeDate(2025, 1, 31));
    const double net = Pay(u"1008"_s).net_ucret;
    const QString leave = One("SELECT BAKIYEIZIN FROM IZINBAKIYE WHERE SICILNO = '1008'");

    // Typed in lower case, stored as B0016.
    Renumber("1008", "b0016");
    EXPECT_EQ(LastMessage(), Done.toStdString());
    EXPECT_THAT(CountRowsWithNumber(u"1008"_s), IsEmpty());
    // The same tables and columns must hold the new number, with as many rows as held the old one.
    EXPECT_EQ(CountRowsWithNumber(u"B0016"_s), rows);
    EXPECT_EQ(One("SELECT KOD FROM EVRAK"), u"01_B0016");
    EXPECT_THAT(Select("SELECT TAGGEDDATA, PARAMVALUE FROM TBLHASHTAGTRA ORDER BY INCKEYNO"),
                ElementsAre(uR"(01#$$#B0016|{"DisplayText":"01 B0016"})"_s, u"02#$$#1008|", u"01#$$#1008|"));
    // Service, net pay and leave are worked out from several tables, so equal results show that
    // the rows still belong together.
    EXPECT_EQ(ServiceDaysOf("B0016", EncodeDate(2025, 1, 31)), service);
    EXPECT_EQ(Pay(u"B0016"_s).net_ucret, net);
    EXPECT_EQ(One("SELECT BAKIYEIZIN FROM IZINBAKIYE WHERE SICILNO = 'B0016'"), leave);
}

TEST_F(NewNumbers, RenumberingSparesOtherCompanyAndIsUndoneOnFailure) {
    // Both companies have an employee 1001, so a statement without the company would show up here.
    const QStringList otherCompany = Everything(u"ISYERI='02'"_s);
    Renumber("1001", "2001");
    EXPECT_EQ(Everything(u"ISYERI='02'"_s), otherCompany);

    const QStringList before = Everything();
    // The failure comes at the documents. What was already renumbered by then must be undone, and
    // the message names the step.
    Break(u"UPDATE EVRAK"_s);
    Renumber("1002", "2002");
    EXPECT_THAT(LastMessage(), HasSubstr("EVRAK UPDATE"));
    EXPECT_EQ(Everything(), before);
}

TEST_F(NewNumbers, RefusesNumberWhoseDeletedCardLeftHistory) {
    // The card of 1003 is deleted below, but a month of November 2024 remains. If 1002 took the
    // number, he would inherit that history.
    Do("INSERT INTO TBLSICILGECMIS (ISYERI, SICILNO, YIL, AY, AYICI) VALUES ('01', '1003', 2024, 11, 0)");
    Do("DELETE FROM TBLSICIL WHERE ISYERI = '01' AND SICILNO = '1003'");
    const QStringList before = Everything();
    Renumber("1002", "1003");
    EXPECT_THAT(LastMessage(), HasSubstr("silinmiş"));
    EXPECT_EQ(Everything(), before);
}

TEST_F(NewNumbers, RefusesFormerNumberOfAnotherEmployee) {
    // Two numbers are no longer in use but still refer to somebody: 5 is the first number of 1003,
    // and 6 is the former number of card 7 in company 02. Neither may go to 1002.
    Do("UPDATE TBLSICIL SET ILKSICILNO = '5' WHERE ISYERI = '01' AND SICILNO = '1003'");
    Do("UPDATE TBLGIRCIK SET ILKSICILNO = '5' WHERE ISYERI = '01' AND SICILNO = '1003'");
    Do("INSERT INTO TBLGIRCIK (ISYERI, SICILNO, GIRISTAR, ESKI_ISYERI, ESKI_SICILNO) VALUES ('02', '7', '2025-02-01', "
       "'01', '6')");
    const QStringList before = Everything();
    for (const char* number : {"5", "6"}) {
        Renumber("1002", number);
        EXPECT_THAT(LastMessage(), HasSubstr("silinmiş"));
        EXPECT_EQ(Everything(), before);
    }
    Renumber("1003", "5");  // her own former number
    EXPECT_EQ(LastMessage(), Done.toStdString());
}

// Each employee gets the other's number. In between, the first one has a third number.
TEST_F(NewNumbers, TwoEmployeesCanSwapNumbers) {
    const int first = ServiceDaysOf("1001", EncodeDate(2025, 1, 31)),
              second = ServiceDaysOf("1002", EncodeDate(2025, 1, 31));
    const double firstNet = Pay(u"1001"_s).net_ucret, secondNet = Pay(u"1002"_s).net_ucret;
    // If the two had equal service or equal pay, the checks below would pass without a swap.
    ASSERT_NE(first, second);
    ASSERT_NE(firstNet, secondNet);
    Renumber("1001", "9");
    Renumber("1002", "1001");
    Renumber("9", "1002");
    EXPECT_EQ(LastMessage(), Done.toStdString());
    EXPECT_THAT(CountRowsWithNumber(u"9"_s), IsEmpty());
    EXPECT_EQ(ServiceDaysOf("1002", EncodeDate(2025, 1, 31)), first);
    EXPECT_EQ(ServiceDaysOf("1001", EncodeDate(2025, 1, 31)), second);
    EXPECT_EQ(Pay(u"1002"_s).net_ucret, firstNet);
    EXPECT_EQ(Pay(u"1001"_s).net_ucret, secondNet);
}

TEST_F(NewNumbers, ShorteningSkipsFormerEmployeesAndRefusesDuplicateNumber) {
    // Employees who left before the date keep their numbers.
    const auto shorten = [&] {
        auto& form = Open<Tftumsic>();
        form.btar->SetText(u"15.01.2025"_s);
        User.Box(mrOk);
        ClickOn(*form.tamambtn);
    };
    Do("UPDATE TBLSICIL SET CIKISTAR='1900-01-01' WHERE SICILNO='1012'");  // on some servers: he hasn't left
    shorten();
    // 1007 and 1014 are skipped as former employees. The others lose the second character, so 1001
    // becomes 101. An exit in 1900 counts as none, so 1012 becomes 112.
    EXPECT_THAT(Select("SELECT SICILNO FROM TBLSICIL WHERE ISYERI='01' AND LEN(SICILNO)=4"),
                ElementsAre(u"1007", u"1014"));
    EXPECT_EQ(One("SELECT ADI FROM TBLSICIL WHERE SICILNO='112'"), u"OĞUZ");

    const QStringList before = Everything();
    // Without their second character both numbers read 11. The whole run must be refused,
    // including the numbers that wouldn't collide.
    shorten();  // 101 and 111 would both be 11
    EXPECT_THAT(LastMessage(), HasSubstr("başka bir personelin"));
    EXPECT_EQ(Everything(), before);
}

TEST_F(NewNumbers, BulkTransferAssignsRunningNumbersAndStopsAtFirstFailure) {
    BecomeHeadOffice();
    // Takes the third running number in advance. 1001 and 1002 get the first two, 1003 fails, and
    // the employees after him are not tried.
    Do("INSERT INTO TBLSICIL (ISYERI, SICILNO, GIRISTAR) VALUES ('02', 'P00000000000003', '2020-01-01')");
    User.Form([&](TForm& dialog) {
        auto& form = dynamic_cast<TfrmTopMirTran&>(dialog);
        form.yeniisyeri->SetText(u"02"_s);
        form.ysicilseri->SetText(u"P"_s);
        form.ysicilbasno->SetText(u"1"_s);
        User.Box(mrNo);  // without a selection, everybody is transferred
        ClickOn(*form.RaporBtn1);
        EXPECT_THAT(LastMessage(), HasSubstr("13 personel şu işyerine transfer edilecek: 02"));
        // After No, nobody in company 01 may have the exit date yet. The same dialog is then
        // started a second time.
        EXPECT_EQ(Number("SELECT COUNT(*) FROM TBLSICIL WHERE ISYERI='01' AND CIKISTAR='2025-01-31'"), 0);
        User.Box(mrYes).Box(mrOk).Box(mrOk);
        ClickOn(*form.RaporBtn1);
    });
    MirMainForm->RunProgram(*FindProgram(250));  // not in the menu, which was built before BecomeHeadOffice
    // Shown counts from 0: the question answered with No, the question answered with Yes, then the
    // failure.
    EXPECT_THAT(User.Shown.value(2).toStdString(), HasSubstr("1003 kodlu sicil transfer edilemedi"));
    EXPECT_THAT(Select("SELECT SICILNO, ESKI_SICILNO FROM TBLGIRCIK WHERE GIRISTAR='2025-02-01'"),
                ElementsAre(u"P00000000000001|1001", u"P00000000000002|1002"));
    QFile log(QDir(GetTempFolder()).filePath(u"TOPMIRTRANSFERI.LOG"_s));
    ASSERT_TRUE(log.open(QIODevice::ReadOnly));
    // One line for each of the two transferred employees.
    EXPECT_EQ(log.readAll().count('\n'), 2);
    EXPECT_EQ(ReadText(u"SELECT ADI FROM SICIL WHERE SICILNO='1003' ORDER BY ISYERI"_s), u"ÇİĞDEM");
}

TEST_F(NewNumbers, BulkTransferNamesEmployeeInQuestion) {
    // Answers the question about the employee himself, which comes in addition to the general one.
    // It is the second message, hence index 1.
    User.Box(mrYes);
    Transfer("1009", "15.01.2025");
    EXPECT_THAT(User.Shown.value(1).toStdString(), testing::StartsWith("1009 "));
}

// Employee 1007 leaves on 3 February, after the others enter company 02, and the clerk doesn't want to transfer him.
TEST_F(NewNumbers, BulkTransferSkipsLeaverWhenClerkDeclines) {
    BecomeHeadOffice();
    // Card and employment must carry the same exit date, as they would after a normal exit.
    for (const QString& table : {u"TBLSICIL"_s, u"TBLGIRCIK"_s})
        Change(u"UPDATE %1 SET CIKISTAR='2025-02-03' WHERE ISYERI='01' AND SICILNO='1007'"_s.arg(table));
    User.Form([&](TForm& dialog) {
        auto& form = dynamic_cast<TfrmTopMirTran&>(dialog);
        form.sicilno1->SetText(u"1007"_s);
        form.sicilno2->SetText(u"1008"_s);
        form.yeniisyeri->SetText(u"02"_s);
        form.ysicilseri->SetText(u"T"_s);
        // Yes starts the transfer, No leaves 1007 out, and OK closes the final message. The No
        // must not stop the run, so 1008 still arrives as T1008.
        User.Box(mrYes).Box(mrNo).Box(mrOk);
        ClickOn(*form.RaporBtn1);
    });
    MirMainForm->RunProgram(*FindProgram(250));
    EXPECT_THAT(User.Shown.value(1).toStdString(), testing::StartsWith("1007 HÜSEYİN ÇELİK işten çıkmış."));
    EXPECT_THAT(Select("SELECT SICILNO FROM TBLSICIL WHERE SICILNO LIKE 'T%'"), ElementsAre(u"T1008"));
}

TEST_F(NewNumbers, BulkTransferLeavesEmployeesOfNewCompanyThere) {
    BecomeHeadOffice();
    User.Form([&](TForm& dialog) {
        auto& form = dynamic_cast<TfrmTopMirTran&>(dialog);
        form.sirket1->SetText(u"01"_s);
        form.sirket2->SetText(u"02"_s);
        // Number 1002 exists in both selected companies: MEHMET in 01 and GÜLŞEN in 02. As 02 is
        // also the target, GÜLŞEN has to stay as she is, without an exit date or a second card.
        for (TZelEdit* number : {form.sicilno1, form.sicilno2}) number->SetText(u"1002"_s);
        form.yeniisyeri->SetText(u"02"_s);
        form.ysicilseri->SetText(u"T"_s);
        User.Box(mrYes).Box(mrOk);
        ClickOn(*form.RaporBtn1);
    });
    MirMainForm->RunProgram(*FindProgram(250));
    EXPECT_THAT(Select("SELECT ISYERI, ADI, CIKISTAR FROM TBLSICIL WHERE SICILNO IN ('1002', 'T1002') ORDER BY 1, 3"),
                ElementsAre(u"01|MEHMET|2025-01-31"_s, u"02|GÜLŞEN|NULL"_s, u"02|MEHMET|NULL"_s));
}

TEST_F(NewNumbers, TransferKeepsServiceAndDocuments) {
    // The document is filed under company and number, so the transfer has to file it under
    // 02_T1009 with the same file and EVRAKGUID.
    Do("INSERT INTO EVRAK (TABLOTIPI, KOD, DOSYAADI, EVRAKGUID) VALUES (3, '01_1009', 'a.pdf', 'G1')");
    Transfer("1009");
    EXPECT_EQ(One("SELECT DOSYAADI, EVRAKGUID FROM EVRAK WHERE KOD = '02_T1009'"), u"a.pdf|G1");

    // The first company deletes its former employees, but not 1009, whose service counts in the second.
    BatchRun run({});
    // The transfer gave 1009 an exit date in January, so his old card would otherwise be deleted
    // with the rest.
    DeleteFormerEmployees(run, {2025, 1});
    EXPECT_THAT(Select("SELECT SICILNO FROM TBLSICIL WHERE ISYERI='01' AND CIKISTAR IS NOT NULL"),
                ElementsAre(u"1009"));
    // 18 March 2024 to 17 March 2025 is 365 days with both ends counted, on either basis.
    EXPECT_THAT(ServiceInSecondCompany(u"T1009"_s), ElementsAre(365, 365)) << "since 18 March 2024";
}

TEST_F(NewNumbers, TransferToFormerCardKeepsService) {
    // Company 02 already has a card T1009, from 2010 to 2012 and with 100 additional days of
    // service. The transfer takes this card over instead of creating one, and none of its old
    // values may flow into the new service.
    Do("INSERT INTO TBLSICIL (ISYERI, SICILNO, GIRISTAR, BUNYE_GIRTAR, TERFITARIH, CIKISTAR, EKKIDEMGUNSAY, ILKISYERI, "
       "ILKSICILNO) VALUES ('02', 'T1009', '2010-01-01', '2010-01-01', '2010-01-01', '2012-12-31', 100, '02', "
       "'T1009')");
    Do("INSERT INTO TBLGIRCIK (ISYERI, SICILNO, GIRISTAR, CIKISTAR, KIDEME_TABI, ILKISYERI, ILKSICILNO) VALUES ('02', "
       "'T1009', '2010-01-01', '2012-12-31', 'E', '02', 'T1009')");
    // For the question that the existing card raises.
    User.Box(mrYes);
    Transfer("1009");
    EXPECT_THAT(ServiceInSecondCompany(u"T1009"_s), ElementsAre(365, 365));
    // One distinct row means that the cards which go back to 1009 of company 01 agree on both
    // dates and the additional days. A leftover 2010 or 100 would give a second row.
    EXPECT_EQ(One("SELECT COUNT(*) FROM (SELECT DISTINCT BUNYE_GIRTAR, TERFITARIH, EKKIDEMGUNSAY FROM TBLSICIL WHERE "
                  "ILKISYERI='01' AND ILKSICILNO='1009') D"),
              u"1");
}

TEST_F(NewNumbers, LockedCardOrFailurePreventsRenumberingAndTransfer) {
    // Gives 1002 a second card, T1002 in company 02, that refers back to him. The snapshot is
    // taken after this, so it includes the transfer.
    Transfer("1002");
    LockCard(u"01"_s, u"1001"_s);
    LockCard(u"02"_s, u"T1002"_s);
    const QStringList before = Everything();
    Renumber("1001", "2001");
    EXPECT_THAT(LastMessage(), HasSubstr(LockedCardText(u"01"_s, u"1001"_s).toStdString()));
    // The locked card is the one in the other company. Renumbering 1002 has to change the
    // reference there, so that lock prevents it as well.
    Renumber("1002", "2002");
    EXPECT_THAT(LastMessage(), HasSubstr(LockedCardText(u"02"_s, u"T1002"_s).toStdString()));
    Transfer("1001");
    EXPECT_THAT(LastMessage(), HasSubstr(LockedCardText(u"01"_s, u"1001"_s).toStdString()));
    // Here the exit date is refused, since 1011 joined the company after 5 January.
    Transfer("1011", "05.01.2025");
    EXPECT_THAT(LastMessage(), HasSubstr("giriş tarihinden önce"));
    // Fails in the middle of a transfer. The comparison at the end covers all five attempts at
    // once.
    Break(u"INSERT INTO TBLSICILGECMIS"_s);
    Transfer("1003");
    EXPECT_THAT(LastMessage(), HasSubstr("1003 kodlu sicil transfer edilemedi"));
    EXPECT_EQ(Everything(), before);
}

class Copies : public LeavingDesktop {
protected:
    // The copies write to the second company, so the clerk has to work as the head office.
    Copies() { BecomeHeadOffice(); }

    void CopyCode(bool overwrites) {
        InDialog<THesKopyaForm>(136, [&](THesKopyaForm& form) {
            Enter(*form.HesKod, "AYLIK");
            // This OK is queued first because it answers the message about overwriting, ahead of
            // the confirmation and the final message.
            if (overwrites) User.Box(mrOk);
            form.cbHedefHesapVarsaDevamEt->SetChecked(overwrites);
            // Index 1 is the second company, 02. The source is the current one, 01.
            form.SirketList->SetChecked(1, true);
            User.Box(mrYes).Box(mrOk);
            ClickOn(*form.Tamam);
        });
    }
    // The kind counts from 0 while TIP counts from 1: kind 1 copies an item of TIP 2, kind 2 one
    // of TIP 3.
    void CopyItem(int kind, const char* from, const char* to) {
        InDialog<TfrmKYKMKopyalama>(258, [&](TfrmKYKMKopyalama& form) {
            Enter(*form.HesKod, "AYLIK");
            form.kyks->SetItemIndex(kind);
            Enter(*form.KYKNo, from);
            Enter(*form.HedefKYKNo, to);
            // Lets an item be inserted that the target company doesn't have yet.
            form.cbKYKMInsert->SetChecked(true);
            form.SirketList->SetChecked(1, true);
            User.Box(mrYes).Box(mrOk);
            ClickOn(*form.Tamam);
        });
    }
    // The company is not among the columns, so the lists of two companies can be compared.
    QStringList Items(const char* company) {
        return Rows(
            Sql(u"SELECT TIP, SIRA_NO, CARPAN, ISCI FROM TBLHESAPDET WHERE ISYERI=%1 AND HESAPKODU='AYLIK' "
                "ORDER BY TIP, SIRA_NO",
                QString::fromUtf8(company)));
    }
};

TEST_F(Copies, CopiedWageCodeUpdatesItemsAndPayrollLines) {
    // The companies now differ both ways: 01 lacks item 2 and 02 lacks item 3. The copy must
    // therefore delete one item and insert another, and do the same to the payroll lines.
    Do("DELETE FROM TBLHESAPDET WHERE ISYERI='01' AND TIP=2 AND SIRA_NO=2");
    Do("DELETE FROM TBLHESAPDET WHERE ISYERI='02' AND TIP=2 AND SIRA_NO=3");
    // Doubles the wage in the source, so that the wage line in company 02 has to come out at twice
    // the former amount.
    Do("UPDATE TBLHESAPDET SET ISCI=2 WHERE ISYERI='01' AND TIP=1 AND SIRA_NO=1");
    Do("UPDATE TBLHESAP SET HESAPACIK=NULL WHERE ISYERI='02'");
    // An imported travel allowance stays, since its item is the same in both companies.
    const char* travel = "SELECT TUTAR FROM TBLPUANTAJ WHERE ISYERI='02' AND SICILNO='1001' AND TIP=2 AND SIRA_NO=5";
    Do("UPDATE TBLPUANTAJ SET DEGER=3, TUTAR=1500 WHERE ISYERI='02' AND SICILNO='1001' AND TIP=2 AND SIRA_NO=5");
    const char* wage = "SELECT TUTAR FROM TBLPUANTAJ WHERE ISYERI='02' AND SICILNO='1001' AND TIP=1 AND SIRA_NO=1";
    const double single = Number(wage);
    const QStringList before = Everything();
    // The code exists in 02, so without permission to overwrite nothing may change.
    CopyCode(false);
    EXPECT_THAT(LastMessage(), HasSubstr("bu işyerinde AYLIK hesap kodu zaten var"));
    EXPECT_EQ(Everything(), before);

    const QStringList source = Everything(u"ISYERI='01'"_s);
    CopyCode(true);
    EXPECT_EQ(LastMessage(), "İşlem tamamlandı!...");
    EXPECT_EQ(Items("02"), Items("01"));
    // One distinct text times 10, plus two rows that have a text, gives 12. The NULL set above in
    // 02 has been filled, and with the text of 01.
    EXPECT_EQ(Number("SELECT COUNT(DISTINCT HESAPACIK) * 10 + COUNT(HESAPACIK) FROM TBLHESAP WHERE HESAPKODU='AYLIK'"),
              12);
    EXPECT_THAT(
        Select("SELECT SIRA_NO FROM TBLPUANTAJ WHERE ISYERI='02' AND SICILNO='1001' AND TIP=2 AND SIRA_NO IN (2,3)"),
        ElementsAre(u"3"));
    EXPECT_EQ(Number(wage), 2 * single);
    EXPECT_EQ(Number(travel), 1500);
    EXPECT_EQ(Everything(u"ISYERI='01'"_s), source);
}

TEST_F(Copies, CopyIncludesAmountsByYearsOfService) {
    // The item itself would pay 100, but the row in HESAPCALSURE gives 250. A payment of 100 would
    // mean that this table was not copied.
    Do("UPDATE TBLHESAPDET SET CARPAN='B', ISCI=100 WHERE TIP=2 AND SIRA_NO=1");
    Do("INSERT INTO HESAPCALSURE SELECT ISYERI, HESAPKODU, YIL, AY, AYICI, TIP, SIRA_NO, 0, 250, 0 FROM TBLHESAPDET "
       "WHERE ISYERI='01' AND HESAPKODU='AYLIK' AND TIP=2 AND SIRA_NO=1");
    const char* paid = "SELECT TUTAR FROM TBLPUANTAJ WHERE ISYERI='02' AND SICILNO='1001' AND TIP=2 AND SIRA_NO=1";
    CopyCode(true);
    EXPECT_EQ(Number(paid), 250);
    // The item stays the same and just its amount by service changes. Copying the single item must
    // bring this along and recalculate the line.
    Do("UPDATE HESAPCALSURE SET ISCICARPAN=300 WHERE ISYERI='01'");
    CopyItem(1, "1", "1");
    EXPECT_EQ(Number(paid), 300);
}

TEST_F(Copies, ChangedHoursAndChildLimitKeepTypedAmounts) {
    Do("UPDATE TBLHESAP SET GUNLUK_SAAT=8, COCUK_LIM=1 WHERE ISYERI='01'");
    // An amount with DEGER 0 was typed and can't be worked out again, so it must stay. The same
    // holds for the line with a net of 3,000 below.
    Do("UPDATE TBLPUANTAJ SET DEGER=0, TUTAR=500 WHERE ISYERI='02' AND SICILNO='1001' AND TIP=3 AND SIRA_NO=1");
    // An amount of 1 is plainly not what ten hours earn, so a line that was not recalculated is
    // noticed.
    Do("UPDATE TBLPUANTAJ SET DEGER=10, TUTAR=1 WHERE ISYERI='02' AND SICILNO='1001' AND TIP=1 AND SIRA_NO=5");
    Do("UPDATE TBLPUANTAJ SET DEGER=0, TUTAR=4196.33, NETI=3000 WHERE ISYERI='02' AND SICILNO='1001' AND TIP=1 AND "
       "SIRA_NO=7");
    CopyCode(true);
    // An hour is worth the wage / 30 / 8. Ten hours at one and a half times that make 15 * wage /
    // 240, and multiplying by 8 * 30 / wage brings back 15.
    EXPECT_THAT(Select("SELECT TIP, ROUND(TUTAR * 8 / (SELECT UCRETI FROM TBLSICILAY WHERE ISYERI='02' AND "
                       "SICILNO='1001') * 30, 1) FROM TBLPUANTAJ WHERE ISYERI='02' AND SICILNO='1001' AND TIP=1 AND "
                       "SIRA_NO=5"),
                ElementsAre(u"1|15"_s));
    EXPECT_EQ(Number("SELECT TUTAR FROM TBLPUANTAJ WHERE ISYERI='02' AND SICILNO='1001' AND TIP=3 AND SIRA_NO=1"), 500);
    EXPECT_EQ(One("SELECT DEGER, TUTAR, NETI FROM TBLPUANTAJ WHERE ISYERI='02' AND SICILNO='1001' AND TIP=1 AND "
                  "SIRA_NO=7"),
              u"0|4196.33|3000");
}

TEST_F(Copies, CopyKeepsGrossOfAgreedNetAndDropsNetNoLongerAgreed) {
    // IYEDEK2=1 marks the amount of an item as net. Item 5 is the same in both companies, so its
    // line keeps the gross of 1398.8 that belongs to a net of 1,000.
    Do("UPDATE TBLHESAPDET SET CARPAN='X', IYEDEK2=1, TUTARSCRIPT='RESULT = 1000' WHERE TIP=2 AND SIRA_NO=5");
    // In the source, item 1 pays 5,000 gross. The copy has to put this in place of the agreed
    // 3,000 and set NETI to 0.
    Do("UPDATE TBLHESAPDET SET CARPAN='B', ISCI=5000, IYEDEK2=0 WHERE ISYERI='01' AND TIP=2 AND SIRA_NO=1");
    Do("UPDATE TBLPUANTAJ SET TUTAR=1398.8, NETI=1000 WHERE ISYERI='02' AND SICILNO='1001' AND TIP=2 AND SIRA_NO=5");
    // In the first run the line with a net of 3,000 has its gross already, in the second not yet.
    for (const char* const gross : {"4196.33", "3000"}) {
        // The copy of the previous run has overwritten this item, so the agreed net must be
        // restored before each run.
        Do("UPDATE TBLHESAPDET SET CARPAN='B', ISCI=3000, IYEDEK2=1 WHERE ISYERI='02' AND TIP=2 AND SIRA_NO=1");
        Change(
            u"UPDATE TBLPUANTAJ SET TUTAR=%1, NETI=3000 WHERE ISYERI='02' AND SICILNO='1001' AND TIP=2 AND SIRA_NO=1"_s
                .arg(gross));
        CopyCode(true);
        EXPECT_THAT(Select("SELECT TUTAR, NETI FROM TBLPUANTAJ WHERE ISYERI='02' AND SICILNO='1001' AND TIP=2 AND "
                           "SIRA_NO IN (1,5) ORDER BY SIRA_NO"),
                    ElementsAre(u"5000|0"_s, u"1398.8|1000"_s));
    }
}

TEST_F(Copies, FailureOrMissingRightCopiesNothing) {
    // Company 02 still has this item, so the copy has to delete there. The last part of the test
    // depends on it, as it withholds that right.
    Do("DELETE FROM TBLHESAPDET WHERE ISYERI='01' AND TIP=2 AND SIRA_NO=2");
    const QStringList before = Everything();
    // Fails when the payroll lines are updated. The items copied by then must be undone, and the
    // message names the company.
    Break(u"SET NETI=TUTAR"_s);
    CopyCode(true);
    EXPECT_THAT(LastMessage(), HasSubstr("İşyeri: 02"));
    EXPECT_EQ(Everything(), before);

    Allow(136, {.view = u'E', .edit = u'E'});
    CopyCode(true);
    EXPECT_THAT(LastMessage(), HasSubstr("ekleme yetkiniz"));
    EXPECT_EQ(Everything(), before);

    Allow(136, {.view = u'E', .insert = u'E', .edit = u'E', .remove = u'E'});
    // The clerk has all rights in general but may not delete in company 02. The rights of the
    // target company decide, and the refusal names it together with the month.
    AllowIn(u"02"_s, 136, {.view = u'E', .insert = u'E', .edit = u'E'});
    // Taken after the rights are set, so that a difference can come from the copy alone.
    const QStringList asClerk = Everything();
    CopyCode(true);
    EXPECT_THAT(LastMessage(), HasSubstr("02 işyerinde Ocak 2025 ayında kayıt silme yetkiniz"));
    EXPECT_EQ(Everything(), asClerk);
}

TEST_F(Copies, ItemCanBeCopiedToAnotherNumber) {
    // Gives the new number a name, but no company has an item 90 yet.
    Do("INSERT INTO KYKM_AD (TIP, SIRA_NO, KYKM_ADI) VALUES (2, 90, 'YENİ')");
    // The first pass inserts item 90, the second overwrites it. Item and payroll line must follow
    // both times, and a single row shows that no second item was added and that 01 got none.
    for (const char* value : {"111", "222"}) {
        Change(u"UPDATE TBLHESAPDET SET CARPAN='B', ISCI=%1 WHERE ISYERI='01' AND TIP=2 AND SIRA_NO=1"_s.arg(value));
        CopyItem(1, "1", "90");
        EXPECT_EQ(One("SELECT ISYERI, TIP, ISCI FROM TBLHESAPDET WHERE SIRA_NO=90"), u"02|2|"_s + value);
        EXPECT_EQ(One("SELECT TUTAR FROM TBLPUANTAJ WHERE SICILNO='1001' AND SIRA_NO=90"), QString::fromUtf8(value));
    }
    // Advances that were typed stay when only the taxation of their item changes.
    Do("UPDATE TBLHESAPDET SET GV='H' WHERE ISYERI='01' AND TIP=3 AND SIRA_NO=1");
    Do("UPDATE TBLPUANTAJ SET DEGER=0, TUTAR=500 WHERE ISYERI='02' AND SICILNO='1001' AND TIP=3 AND SIRA_NO=1");
    CopyItem(2, "1", "1");
    // One distinct value means that both companies now have 'H'.
    EXPECT_EQ(One("SELECT DISTINCT GV FROM TBLHESAPDET WHERE HESAPKODU='AYLIK' AND TIP=3 AND SIRA_NO=1"), u"H");
    EXPECT_EQ(One("SELECT TUTAR FROM TBLPUANTAJ WHERE ISYERI='02' AND SICILNO='1001' AND TIP=3 AND SIRA_NO=1"), u"500");
}

TEST_F(Copies, CopiedParametersOmitCredentialsAndSkipEmptyTables) {
    // Each company's columns hold its own number, so a value shows where it came from. In the
    // result BASLIK1 alone comes from 01; YEDEK2 and the two passwords remain those of 02.
    Do("UPDATE TBLKODPRM SET YEDEK2=ISYERI, SMTPUPWD=ISYERI, ENTEGRE_DB_PASSWORD=ISYERI, BASLIK1=ISYERI");
    Do("UPDATE TBLGLOB SET DAMGA=9 WHERE ISYERI='01'");
    StoreTreasuryPoints(CompanyMonth::Current(), 2);
    // Leaves company 01 with a row for 2025 that has no values. Copying it would wipe out the tax
    // brackets of 02, so the table is skipped and the message names it.
    Do("DELETE FROM TBLGELIR WHERE ISYERI='01' AND YIL=2025");
    Do("INSERT INTO TBLGELIR (ISYERI, YIL) VALUES ('01', 2025)");
    Do("INSERT INTO IZINTANIM (ISYERI, KOD, MIN1, MAX1, ISGUNU1) VALUES ('01', 'USTA', 1, 99, 20)");
    const QStringList brackets = Tables(u"TBLGELIR"_s);
    InDialog<TParKopyaForm>(137, [&](TParKopyaForm& form) {
        form.Parametreler->CheckAll(true);
        ClickOn(*form.BitBtn1);
        User.Box(mrOk);
        ClickOn(*form.Tamam);
    });
    EXPECT_THAT(LastMessage(), HasSubstr("Gelir Vergisi Tablosu kopyalanmadı"));
    EXPECT_EQ(Tables(u"TBLGELIR"_s), brackets);
    EXPECT_EQ(One("SELECT YEDEK2, SMTPUPWD, ENTEGRE_DB_PASSWORD, BASLIK1 FROM TBLKODPRM WHERE ISYERI='02'"),
              u"02|02|02|01");
    EXPECT_EQ(One("SELECT YIL, AY FROM TBLGLOB WHERE ISYERI='02' AND DAMGA=9"), u"2025|1");
    // These points were stored for company 01 above, and must be found under 02 for the same
    // month.
    EXPECT_EQ(TreasuryPoints({CompanyMonth::Current(), u"02"_s}), 2);
    EXPECT_EQ(One("SELECT MAX1, ISGUNU1 FROM IZINTANIM WHERE ISYERI='02' AND KOD='USTA'"), u"99|20");
}

TEST_F(Copies, CopySkipsCompanyInWhichClerkMayNotWork) {
    Do("UPDATE TBLGLOB SET DAMGA=9 WHERE ISYERI='01'");
    // Takes company 02 away from the clerk. The rights for program 137 that follow don't make up
    // for this.
    Do("DELETE FROM TBLKULLANP WHERE ISYERI='02' AND KULLANICI_NO=1");
    Allow(137, {.view = u'E', .insert = u'E', .edit = u'E'});
    InDialog<TParKopyaForm>(137, [&](TParKopyaForm& form) {
        // No answer is queued, in contrast to the test before. DAMGA=9 serves as the mark of a
        // copied row, and company 02 must not have it.
        form.Parametreler->CheckAll(true);
        ClickOn(*form.BitBtn1);
        ClickOn(*form.Tamam);
    });
    EXPECT_EQ(One("SELECT COUNT(*) FROM TBLGLOB WHERE ISYERI='02' AND DAMGA=9"), u"0");
}

}  // namespace
