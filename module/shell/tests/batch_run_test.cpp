/*
 * Tests that batch runs undo what fails, demand the right rights and report their end, on the
 * sample company's database. Each test sets the clerk's rights with Allow or AllowIn, starts a
 * BatchRun or RunBatch that marks employees, and then reads back which companies carry the mark.
 * The tests also compare messages and log entries word for word, since these are what the clerk is
 * left with after a failure.
 */
#include <gmock/gmock.h>

#include "framework/data/sql.h"
#include "module/common/parameter_row.h"
#include "module/shell/batch_window.h"
#include "module/shell/pchild_form.h"
#include "tests/support/payroll_desktop.h"

using testing::ElementsAre;

namespace {

// Rights, marks and log entries are kept by the desktop of the test, so a test that changes a
// right several times must expect the marks of its earlier runs as well.
class Batch : public testing::Test, protected PayrollDesktop {
protected:
    Batch() : PayrollDesktop(CreateSampleCompany, Recorded) {
        Company->SetLog_Tutulacak(u'E');
        Company->SetAutoTranslateChar(true);
        // The number must be the one that the tests pass to Allow and AllowIn, or the rights set
        // there would concern another program.
        Company->SetZelvar_Program(125);
    }

    // Marks the company's employees one after the other, and fails at `failingEmployee`.
    static void MarkEmployees(BatchRun& run, const QString& company, const QString& failingEmployee = {}) {
        // The fixed order puts employees before the failing one, so some are already marked when
        // the error comes and there is something to undo.
        run.ForEachEmployee(Sql(u"SELECT * FROM TBLSICIL WHERE ISYERI = %1 ORDER BY SICILNO", company), [&](auto& row) {
            if (Text(row, u"SICILNO") == failingEmployee) throw EDatabaseError(u"Disk dolu"_s);
            ExecuteSql(Sql(u"UPDATE TBLSICIL SET GOREVI = 'X' WHERE ISYERI = %1 AND SICILNO = %2", company,
                           Text(row, u"SICILNO")));
        });
    }
    QStringList MarkedCompanies() { return Rows(u"SELECT DISTINCT ISYERI FROM TBLSICIL WHERE GOREVI = 'X'"_s); }
    QStringList LogEntries() {
        QStringList entries;
        // The text of an entry stands between CDATA[ and the next closing bracket of the recorded
        // call.
        for (const QString& text : Recorder().Texts().filter(u"ZSP_INTERNALLOGISLE"_s))
            entries.append(text.section(u"CDATA["_s, 1, 1).section(u']', 0, 0));
        return entries;
    }

    const BatchJob job_{.name = u"Avans"_s, .logKind = u"PUANTAJ"_s};
};

}  // namespace

TEST_F(Batch, FailureUndoesOnlyItsCompany) {
    BatchRun run(job_);
    try {
        // 02 comes first and succeeds, then 01 fails at 1008. The message must name the finished
        // company, and the mark in 02 must remain.
        run.ForEachCompany({u"02"_s, u"01"_s}, [&](const QString& company) { MarkEmployees(run, company, u"1008"_s); });
        FAIL();
    } catch (const EDatabaseError& error) {
        EXPECT_EQ(error.Message(), u"İşyeri: 01 (tamamlananlar: 02)\r\nPersonel: 1008 (işyeri 01)\r\nDisk dolu"_s);
    }
    EXPECT_THAT(MarkedCompanies(), ElementsAre(u"02"_s));
    EXPECT_THAT(LogEntries(), ElementsAre(u"Avans(02) işlemine başlandı."_s, u"Avans(02) işlemi tamamlandı."_s,
                                          u"Avans(01) işlemine başlandı."_s, u"Avans(01) işlemi tamamlanamadı."_s));

    // View and insert are not enough for a job that names no right, so the constructor already
    // refuses it.
    Allow(125, {.view = u'E', .insert = u'E'});
    EXPECT_THROW(BatchRun{job_}, EBatchNotAllowed);
}

TEST_F(Batch, ClerkChangesOnlyMonthsWithinHisDates) {
    const TUserRightRecord all{.view = u'E', .insert = u'E', .edit = u'E', .remove = u'E'};
    // A range that begins on 2 January refuses the run and one from 1 January allows it: the whole
    // month must lie within the dates, from its first day.
    Allow(125, all, EncodeDate(2025, 1, 2));
    EXPECT_THROW(BatchRun{job_}, EBatchNotAllowed);
    Allow(125, all, EncodeDate(2025, 1, 1));

    // Each call makes a new run, so it meets the rights and dates as the statements before it have
    // left them.
    const auto change = [&](const QString& company) {
        BatchRun run(job_);
        run.Together([&] { MarkEmployees(run, company); });
    };
    change(u"01"_s);
    change(u"02"_s);
    EXPECT_THAT(MarkedCompanies(), ElementsAre(u"01"_s, u"02"_s));
    // In another company the dates of the clerk's account there apply, or those of his right to the program there.
    AllowIn(u"02"_s, 125, all);
    change(u"02"_s);
    ExecuteSql(u"UPDATE TBLKULLANP SET TRH_KILIT_BIT = '2024-12-31' WHERE ISYERI = '02'"_s);
    EXPECT_THROW(change(u"02"_s), EZelvarWarning);
    // The account in 02 still ends in 2024, but the right to the program now has its own range for
    // 2025, and that one decides.
    ExecuteSql(u"UPDATE TBLKULLANPROGP SET YEDEK5 = '2025-01-01', YEDEK6 = '2025-12-31' WHERE ISYERI = '02'"_s);
    change(u"02"_s);
    ExecuteSql(u"DELETE FROM TBLKULLANP WHERE ISYERI = '02' AND KULLANICI_NO = 1"_s);
    EXPECT_THROW(BatchRun(job_).ForEachCompany({u"02"_s}, [](const QString&) { FAIL(); }), EZelvarWarning);
    // While other accounts exist in 02, the lack of the clerk's own is a refusal. Once the company
    // has no account at all, the change goes through.
    ExecuteSql(u"DELETE FROM TBLKULLANP WHERE ISYERI = '02'"_s);
    change(u"02"_s);
}

TEST_F(Batch, OtherCompanyNeedsSameRightThere) {
    const TUserRightRecord all{.view = u'E', .insert = u'E', .edit = u'E', .remove = u'E'};
    // Tries one change in 02 and returns whether it was allowed. A refusal must also name the
    // company, as the clerk is working in another one.
    const auto mayIn02 = [&](NeededRight needed) {
        BatchRun run({.right = needed});
        try {
            run.Together([&] { MarkEmployees(run, u"02"_s); });
            return true;
        } catch (const EZelvarWarning& refusal) {
            EXPECT_THAT(refusal.Message().toStdString(), testing::MatchesRegex("İşyeri 02: .*yetkiniz yok!"));
            return false;
        }
    };
    const auto mayThere = [&] {
        return std::vector{mayIn02(InsertOperation), mayIn02(EditOperation), mayIn02(DeleteOperation),
                           mayIn02(InsertOrEdit)};
    };
    Allow(125, all);
    AllowIn(u"02"_s, 125, {.view = u'E'});
    EXPECT_THAT(mayThere(), ElementsAre(false, false, false, false));
    // The results stand for insert, edit, delete, and insert or edit. With insert alone the last
    // one passes too, since either right is enough for it.
    AllowIn(u"02"_s, 125, {.view = u'E', .insert = u'E'});
    EXPECT_THAT(mayThere(), ElementsAre(true, false, false, true));
    AllowIn(u"02"_s, 125, {.view = u'E', .insert = u'E', .edit = u'E'});
    EXPECT_THAT(mayThere(), ElementsAre(true, true, false, true));
    // The clerk also has the rights of his group. Without any row for the program he has no right to it.
    ExecuteSql(u"UPDATE TBLKULLANP SET GRUPKODU = -2 WHERE ISYERI = '02' AND KULLANICI_NO = 1"_s);
    EXPECT_THAT(mayThere(), ElementsAre(true, true, true, true));
    ExecuteSql(u"DELETE FROM TBLKULLANPROGP WHERE ISYERI = '02'"_s);
    EXPECT_THAT(mayThere(), ElementsAre(false, false, false, false));
}

TEST_F(Batch, WindowReportsDoneOnlyAfterSuccess) {
    auto& form = Open<TPFormChild>();
    // Work that changes nothing ends as NotRun and shows no box, so none is prepared before this
    // line.
    EXPECT_EQ(RunBatch(form, job_, [](BatchRun&) {}), BatchEnd::NotRun);

    // Two answers: one for the message of the failed run, one for that of the successful run.
    User.Box(mrOk).Box(mrOk);
    EXPECT_EQ(
        RunBatch(form, job_, [](BatchRun& run) { run.Together([&] { MarkEmployees(run, u"01"_s, u"1003"_s); }); }),
        BatchEnd::Failed);
    // Employees before 1003 had been marked already, so an empty list shows that the whole step
    // was undone.
    EXPECT_THAT(MarkedCompanies(), ElementsAre());
    const auto steps = [](BatchRun& run) {
        run.Together([&] { MarkEmployees(run, u"01"_s); });
        run.Note(u"1002: satırı yok"_s);
    };
    EXPECT_EQ(RunBatch(form, job_, steps), BatchEnd::Done);
    EXPECT_THAT(MarkedCompanies(), ElementsAre(u"01"_s));
    EXPECT_THAT(User.Shown, ElementsAre(u"İşlem tamamlanamadı!\r\nPersonel: 1003 (işyeri 01)\r\nDisk dolu"_s,
                                        u"İşlem tamamlandı.\r\n1002: satırı yok"_s));
}

TEST_F(Batch, GrowAddsEmployeesAndMonths) {
    Grow(5, 14);
    // Year times 100 plus month makes months comparable across years: November 2023 becomes
    // 202311. From there to January 2025 are 15 months, the 14 added ones and the current one,
    // which the second query counts for one employee.
    EXPECT_THAT(Rows(u"SELECT COUNT(*), MIN(YIL * 100 + AY), MAX(SICILNO) FROM TBLPUAN WHERE TNET_UCRET > 0"_s),
                ElementsAre(u"84|202311|200004"_s));
    EXPECT_THAT(Rows(u"SELECT COUNT(*) FROM TBLSICILAY WHERE ILKSICILNO = '200004'"_s), ElementsAre(u"15"_s));
}
