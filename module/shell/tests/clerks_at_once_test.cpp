// On a server several clerks write at the same time, which the tests' database file doesn't allow. So these tests check
// that each run and each save begins by writing the rows of its companies, where the next one must wait.

#include <gmock/gmock.h>

#include <QRegularExpression>
#include <QTemporaryDir>

#include "framework/controls/db_number.h"
#include "framework/controls/key_edit.h"
#include "framework/data/sql.h"
#include "module/entry/zuvu_ucret_frm.h"
#include "module/inputs/files/missing_days_file.h"
#include "module/records/bankisim_form.h"
#include "module/shell/batch_window.h"
#include "module/shell/moved_period.h"
#include "module/shell/pchild_form.h"
#include "platform/services/whole_file.h"
#include "tests/support/payroll_desktop.h"

using testing::Each;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Judges locking by the recorded SQL text, so the order of statements is checked without a second
// connection.
class ClerksAtOnce : public testing::Test, protected PayrollDesktop {
protected:
    ClerksAtOnce() : PayrollDesktop(CreateSampleCompany, Recorded) { Company->SetZelvar_Program(125); }

    // For each transaction, returns the companies whose rows it writes before any other statement.
    QStringList CompaniesLockedBy(const std::function<void()>& work) {
        // The statement sets a column to its own value. It changes nothing, but it writes the row,
        // and that is what makes another writer wait.
        static const QRegularExpression holds(uR"(UPDATE TBLSIRKET SET KACAYICI = KACAYICI WHERE ISYERI = '(\w+)')"_s);
        static const QRegularExpression writes(uR"(\b(INSERT INTO|UPDATE|DELETE FROM) )"_s);
        Recorder().Clear();
        work();
        QStringList transactions;
        int depth = 0;
        // True from the outermost BEGIN until the first statement that isn't such a lock. Locks
        // that come later are not counted.
        bool isFirst = false;
        for (const QString& text : Recorder().Texts()) {
            if (text == u"BEGIN TRANSACTION") {
                // A nested BEGIN raises depth to 2, so it neither starts an entry nor counts later
                // locks as the first statements.
                isFirst = ++depth == 1;
                if (isFirst) transactions.append(QString());
            } else if (text == u"COMMIT" || text == u"ROLLBACK") {
                --depth;
            } else if (const auto held = holds.match(text); held.hasMatch()) {
                // Two locks in one transaction give "01 02 ", with a space after each code, and a
                // transaction without locks gives an empty text.
                if (isFirst) transactions.last() += held.captured(1) + u' ';
            } else {
                isFirst = false;
                // A write outside every transaction fails the test at once, because no lock could
                // come before it.
                EXPECT_TRUE(depth > 0 || !text.contains(writes)) << text.toStdString();
            }
        }
        return transactions;
    }
    // Names no company, so the locks that the tests expect must come from the run and not from
    // this statement.
    static void RaiseWages() { ExecuteSql(u"UPDATE TBLSICILAY SET UCRETI = UCRETI + 1"_s); }
};

}  // namespace

TEST_F(ClerksAtOnce, RunLocksItsCompaniesFirst) {
    auto& form = Open<TPFormChild>();
    const auto held = [&](const std::function<void(BatchRun&)>& steps) {
        // Each run ends with a message, which needs its own answer.
        User.Box(mrOk);
        return CompaniesLockedBy([&] { EXPECT_EQ(RunBatch(form, {.name = u"Zam"_s}, steps), BatchEnd::Done); });
    };
    EXPECT_THAT(held([](BatchRun& run) { run.Together(RaiseWages); }), ElementsAre(u"01 "));
    EXPECT_THAT(held([](BatchRun& run) {
                    // Demanding the right names the companies before the transaction begins, so
                    // Together can lock both at its start.
                    run.DemandRightInCompaniesOf(u"SELECT ISYERI FROM TBLSIRKET"_s);
                    run.Together(RaiseWages);
                }),
                ElementsAre(u"01 02 "))
        << "in their order, or two could wait for each other";
    EXPECT_THAT(held([](BatchRun& run) {
                    // Each company gets its own transaction here and holds a single lock, so the
                    // given order, 02 before 01, can stay.
                    run.ForEachCompany({u"02"_s, u"01"_s}, [](const QString&) { RaiseWages(); });
                }),
                ElementsAre(u"02 ", u"01 "));
    EXPECT_THAT(held([](BatchRun& run) {
                    // One transaction for each employee, and each must lock the company again,
                    // since the lock ends with the transaction before.
                    run.ForEachEmployeeSeparately(u"SELECT ISYERI, SICILNO FROM TBLSICIL WHERE ISYERI = '02'"_s,
                                                  [](TXQuery&) { RaiseWages(); });
                }),
                Each(QString(u"02 "_s)));
}

TEST_F(ClerksAtOnce, ImportLocksCompaniesOfItsFile) {
    const QTemporaryDir folder;
    // The lines are out of order and name 03, which the sample company's table lacks. So 01 and 02
    // are locked, sorted, and nothing for 03.
    WriteWholeFile(folder.filePath(u"veri.txt"_s), "02 2001\r\n01 1001\r\n03 3001\r\n");
    TextImport file(folder.filePath(u"veri.txt"_s));
    EXPECT_THAT(CompaniesLockedBy([&] {
                    BatchRun run({.name = u"Aktarım"_s});
                    ImportMissingDays(run, file, u' ', {});
                }),
                ElementsAre(u"01 02 "))
        << "in the order of their codes, not of its lines";
}

TEST_F(ClerksAtOnce, RunIsRefusedWhenOtherCompanyHasMovedItsMonth) {
    BatchRun run({.name = u"Zam"_s});
    run.DemandRightInCompany(u"02"_s);
    // The month moves on after the run has demanded its right but before it begins to write.
    // Together must notice that, or wages of the wrong month would be changed.
    ExecuteSql(u"UPDATE TBLSIRKET SET SIMDIKIAY = SIMDIKIAY + 1 WHERE ISYERI = '02'"_s);
    EXPECT_THROW(run.Together(RaiseWages), EZelvarWarning);
}

TEST_F(ClerksAtOnce, SaveLocksItsCompanyFirst) {
    // One entry means one transaction: a save that stored its parts in two would give a longer
    // list and fail.
    const QStringList own{u"01 "_s};
    EXPECT_EQ(CompaniesLockedBy([] { StoreInUnmovedPeriod(EditOperation, RaiseWages); }), own);

    auto& wages = Open<TZuvuUcretFrm>(206);
    // Tab is part of entering, because a key is searched for, or a new row begun, when its edit is
    // left.
    const auto enter = [](TCustomEdit& edit, const QString& text) {
        edit.SetFocus();
        edit.SelectAll();
        Type(text);
        Press("Tab");
    };
    enter(*wages.sicil_no, u"1001"_s);
    enter(*wages.UCRETI, u"50000"_s);
    EXPECT_EQ(CompaniesLockedBy([] { Press("F5"); }), own) << "with the month and its lines";

    // This window stores nothing but its own row.
    auto& banks = Open<TBankisimForm>(9);
    enter(*banks.BankaKodu, u"0777"_s);
    Type(u"YENİ BANKA"_s);
    EXPECT_EQ(CompaniesLockedBy([] { Press("F5"); }), own);
    enter(*banks.BankaKodu, u"0777"_s);
    // F7 asks before it deletes, and the box answers yes. The empty result at the end proves that
    // the row was really deleted and not just its company locked.
    User.Box(mrYes);
    EXPECT_EQ(CompaniesLockedBy([] { Press("F7"); }), own);
    EXPECT_THAT(Rows(u"SELECT BANKAKODU FROM BANKA_ISIM WHERE BANKAKODU = '0777'"_s), IsEmpty());
}
