#include "module/common/unchanged_payroll.h"

#include <gmock/gmock.h>

#include "framework/data/sql.h"
#include "module/common/batch_run.h"
#include "module/common/months.h"
#include "module/common/parameter_row.h"
#include "tests/support/large_company.h"
#include "tests/support/payroll_desktop.h"

using testing::ElementsAre;

namespace {

// Each of 600 employees earns as much as his employee number.
class Run : public testing::Test, protected PayrollDesktop {
protected:
    Run() : PayrollDesktop(CreateSampleCompany, Recorded) {
        Grow(600);
        Change(u"UPDATE TBLSICILAY SET UCRETI = CAST(SICILNO AS INT)"_s);
        employees_.RecSQL(Sql(u"SELECT ISYERI, SICILNO FROM SICILAY WHERE %1 AND SICILNO >= %2 ORDER BY SICILNO",
                              month_.Condition(), Number(0)));
    }

    static QString Number(int employee) { return QString::number(FirstCopy + employee); }
    double WageOf(const QString& number) const {
        return RowsOf(number, Sql(u"SELECT UCRETI, SICILNO FROM SICILAY WHERE %1", month_.Employee(number).Condition()))
            .Number();
    }
    // Runs over the employees, writes for each, and returns the error that ends the run.
    QString ErrorInTransaction() {
        try {
            BatchRun run({});
            run.Together([&] {
                const UnchangedPayroll unchanged(employees_);
                run.ForEachEmployee(employees_, [&](TXQuery& row) {
                    ExecuteSql(u"UPDATE TBLSICIL SET GOREVI = 'X'"_s);
                    WageOf(Text(row, u"SICILNO"));
                });
            });
        } catch (const Exception& error) {
            return error.Message();
        }
        return {};
    }

    const CompanyMonth month_ = CompanyMonth::Current();
    TXQuery employees_{nullptr};
};

}  // namespace

TEST_F(Run, ReadsItsOwnEmployeesInBlocksAndOthersAlone) {
    Recorder().Clear();
    const UnchangedPayroll unchanged(employees_);
    int count = 0;
    for (const TXQuery& row : ::Rows(employees_)) {
        const QString number = Text(row, u"SICILNO");
        EXPECT_EQ(WageOf(number), number.toInt());
        EXPECT_EQ(WageOf(u"1001"_s), 1001);  // 1001 isn't among the run's employees
        ++count;
    }
    EXPECT_EQ(count, 600);
    EXPECT_EQ(Recorder().Texts().filter(u"SICILNO IN ("_s).size(), 3);
}

TEST_F(Run, ErrorNamesTheEmployeeWhoCannotBeRead) {
    Break(u'\'' + Number(7) + u'\'');
    QStringList failed;
    {
        const UnchangedPayroll unchanged(employees_);
        for (const TXQuery& row : ::Rows(employees_)) try {
                WageOf(Text(row, u"SICILNO"));
            } catch (const Exception&) {
                failed.append(Text(row, u"SICILNO"));
            }
    }
    EXPECT_THAT(failed, ElementsAre(Number(7)));

    // In a transaction nothing may be written after the error, so the run ends before it reaches that employee.
    const QString error = ErrorInTransaction();
    EXPECT_TRUE(error.startsWith(u"Personel: %1\r\n"_s.arg(Number(7))) && error.contains(u"Disk dolu"))
        << error.toStdString();
    EXPECT_THAT(Rows(u"SELECT SICILNO FROM TBLSICIL WHERE GOREVI = 'X'"_s), testing::IsEmpty());
}

TEST_F(Run, LostConnectionNamesNoEmployee) {
    Recorder().Refuse(u"SICILNO IN ("_s, {.description = u"Bağlantı koptu"_s, .sqlState = u"08S01"_s});
    EXPECT_THAT(ErrorInTransaction(), testing::Truly([](const QString& error) {
                    return error.contains(u"Bağlantı koptu") && !error.contains(u"geri alındı");
                }));
    EXPECT_THAT(Rows(u"SELECT SICILNO FROM TBLSICIL WHERE GOREVI = 'X'"_s), testing::IsEmpty());
}
