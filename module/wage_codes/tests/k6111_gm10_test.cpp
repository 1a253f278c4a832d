/*
 * Checks which of the newly hired employees the window for law 6111 shows as benefiting. The
 * constructor multiplies the single employee of the test company with SQL, and Shown() opens the
 * window and turns its grid into texts that can be compared. Each call of Shown() opens a new
 * window, so changes made to the tables in between are seen.
 */
#include <gmock/gmock.h>

#include "module/wage_codes/k6111_gm10_bilgi_form.h"
#include "module/wage_codes/tests/wage_code_window.h"
#include "platform/controls/standard.h"
#include "tests/support/printers.h"

using testing::ElementsAre;

namespace {

// Three people, of whom two were hired this month; the month before there was one.
class Law6111 : public testing::Test, protected PayrollModuleAtWork {
protected:
    Law6111() : PayrollModuleAtWork([](SqlDriver& driver) { CreateTestCompany(driver, 2023, 2); }) {
        // Copies the rows that match the condition, with new values for some columns. The names in
        // replaced and the expressions in values must be in the same order; the remaining columns
        // are taken over as they are, except auto-increment ones.
        const auto copy = [this](const QString& table, const QString& replaced, const QString& values,
                                 const QString& where) {
            QStringList columns;
            const auto rows = Company.Database.Driver().Execute(u"SELECT * FROM "_s + table);
            for (const SqlColumn& column : rows->Columns())
                if (!column.autoIncrement && !replaced.split(u',').contains(column.name)) columns.append(column.name);
            Change(u"INSERT INTO %1 (%2, %3) SELECT %4, %3 FROM %1 WHERE %5"_s.arg(table, replaced, columns.join(u','),
                                                                                   values, where));
        };
        Change(u"UPDATE TBLSICIL SET GIRISTAR = '2020-01-01'"_s);
        for (const QString& number : {u"'1002'"_s, u"'1003'"_s}) {
            copy(u"TBLSICIL"_s, u"SICILNO,OZLUKID"_s, number + u",NULL"_s, u"SICILNO = '1001'"_s);
            copy(u"TBLSICILAY"_s, u"SICILNO"_s, number, u"SICILNO = '1001'"_s);
        }
        // Only 1001 gets a row in January, which makes the month before a month of one person.
        copy(u"TBLSICILAY"_s, u"AY"_s, u"1"_s, u"SICILNO = '1001'"_s);
        copy(u"TBLHESAP"_s, u"AY"_s, u"1"_s, u"AY = 2"_s);
        // The fourth digit of the number becomes the day: 1002 is hired on 2 February, 1003 on 3
        // February.
        Change(
            u"UPDATE TBLSICIL SET GIRISTAR = '2023-02-0' + SUBSTRING(SICILNO, 4, 1), K6111_GM10_TERKIN = 'E' WHERE SICILNO > '1001'"_s);
        Change(u"DELETE FROM TBLGIRCIK"_s);
        // This copies the hiring dates, so it has to come after they are final.
        Change(u"INSERT INTO TBLGIRCIK (ISYERI, SICILNO, GIRISTAR) SELECT ISYERI, SICILNO, GIRISTAR FROM TBLSICIL"_s);
    }

    QStringList Shown() {
        auto& form = Open<TK6111Gm10BilgiForm>();
        KeepPicture(form, "law_6111");
        QStringList rows;
        // Row 0 holds the headings.
        for (int row = 1; row < form.StrGrid1->RowCount(); ++row) {
            QStringList cells;
            for (const int column : {1, 4, 5, 6, 7, 8}) cells.append(form.StrGrid1->Cells(column, row));
            rows.append(cells.join(u'|'));
        }
        return rows;
    }
};

}  // namespace

TEST_F(Law6111, BenefitsAsManyAsAreAboveTheAverage) {
    // One person before and three now leave 3 - 1 = 2 places, enough for both.
    EXPECT_THAT(Shown(), ElementsAre(u"1002|1|3|2|Evet|Evet"_s, u"1003|1|3|2|Evet|Evet"_s));
    // With one more before, only the first has a place.
    Change(
        u"INSERT INTO TBLSICILAY (ISYERI, SICILNO, YIL, AY, AYICI, HESAPKODU) SELECT ISYERI, '1004', 2023, 1, 0, "
        u"HESAPKODU "
        "FROM TBLSICILAY WHERE SICILNO = '1002'"_s);
    Change(u"INSERT INTO TBLSICIL (ISYERI, SICILNO, GIRISTAR) VALUES ('01', '1004', '2022-01-01')"_s);
    // 1004 left on 31 January, so the count before rises to 2 while February stays at 3. That
    // leaves one place.
    Change(
        u"INSERT INTO TBLGIRCIK (ISYERI, SICILNO, GIRISTAR, CIKISTAR) VALUES ('01', '1004', '2022-01-01', '2023-01-31')"_s);
    EXPECT_THAT(Shown(), ElementsAre(u"1002|2|3|2|Evet|Evet"_s, u"1003|2|3|2|Evet|Hayır"_s));
    // Two months that are over.
    Change(
        u"UPDATE TBLSICILAY SET K6111_GM10_TERKIN_TARIH = '2022-12-15', K6111_GM10_TERKIN_SURE = 2 WHERE SICILNO = '1002'"_s);
    // The place of 1002, whose two months from 15 December have passed, goes to 1003.
    EXPECT_THAT(Shown(), ElementsAre(u"1002|2|3|2|Evet|Hayır"_s, u"1003|2|3|2|Evet|Evet"_s));
}
