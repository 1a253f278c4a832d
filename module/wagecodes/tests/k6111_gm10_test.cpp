/*
 * Checks which new employees the Law 6111 window reports as entitled, by opening it from the
 * employee card and reading its grid. The constructor builds two months: January with one employee
 * and February with three. Shown clicks through the card to the window and returns the grid rows
 * as texts. The test calls it again after each change to the data, and the card stays open in
 * between.
 */
#include <gmock/gmock.h>

#include "framework/controls/zel_bit_button.h"
#include "framework/grids/str_grid.h"
#include "module/records/mir_sabit_form.h"
#include "module/wagecodes/k6111_gm10_bilgi_form.h"
#include "tests/support/payroll_desktop.h"
#include "platform/controls/standard.h"
#include "tests/support/printers.h"

using testing::ElementsAre;

namespace {

// Of three employees, 1002 and 1003 were hired this month. The month before there was only 1001.
class Law6111 : public testing::Test, protected PayrollDesktop {
protected:
    // The order of the steps matters. Entry dates are set before TBLGIRCIK is refilled from them,
    // so both tables agree. The copies get no OZLUKID, as they would otherwise share that of 1001.
    Law6111() : PayrollDesktop([](SqlDriver& driver) { CreateTestCompany(driver, 2023, 2); }) {
        const auto copy = [this](const QString& table, const QString& replaced, const QString& values,
                                 const QString& where) { CopyRows(Driver(), table, replaced, values, where); };
        Change(u"UPDATE TBLSICIL SET GIRISTAR = '2020-01-01'"_s);
        for (const QString& number : {u"'1002'"_s, u"'1003'"_s}) {
            copy(u"TBLSICIL"_s, u"SICILNO,OZLUKID"_s, number + u",NULL"_s, u"SICILNO = '1001'"_s);
            copy(u"TBLSICILAY"_s, u"SICILNO"_s, number, u"SICILNO = '1001'"_s);
        }
        // This must follow the loop. The loop copies all months of 1001, so with a January row
        // already there 1002 and 1003 would get one as well, and the month before would have three
        // employees.
        copy(u"TBLSICILAY"_s, u"AY"_s, u"1"_s, u"SICILNO = '1001'"_s);
        copy(u"TBLHESAP"_s, u"AY"_s, u"1"_s, u"AY = 2"_s);
        // The last digit of the number becomes the day, so 1002 starts on 2 February and 1003 on 3
        // February.
        Change(
            u"UPDATE TBLSICIL SET GIRISTAR = '2023-02-0' + SUBSTRING(SICILNO, 4, 1), K6111_GM10_TERKIN = 'E' WHERE SICILNO > '1001'"_s);
        Change(u"UPDATE TBLSICILAY SET K6111_GM10_TERKIN = 'E' WHERE SICILNO > '1001'"_s);
        Change(u"DELETE FROM TBLGIRCIK"_s);
        Change(u"INSERT INTO TBLGIRCIK (ISYERI, SICILNO, GIRISTAR) SELECT ISYERI, SICILNO, GIRISTAR FROM TBLSICIL"_s);
    }

    // The handler is registered first, because the window opens during the click at the end. It
    // reads rows until the first column it takes is empty, then closes the window.
    QStringList Shown() {
        QStringList rows;
        User.Form([&](TForm& opened) {
            auto& form = dynamic_cast<TK6111Gm10BilgiForm&>(opened);
            KeepPicture(form, "law_6111");
            for (int row = 1; !form.StrGrid1->Cells(1, row).isEmpty(); ++row) {
                QStringList cells;
                for (const int column : {1, 4, 5, 6, 7, 8}) cells.append(form.StrGrid1->Cells(column, row));
                rows.append(cells.join(u'|'));
            }
            ClickOn(*form.BitBtn1);
        });
        if (!card_) {
            card_ = &Open<TMirSabitForm>(22);
            Type(u"1002"_s);
            Press("Tab");
        }
        card_->sayfalama->SetActivePage(card_->TSTerkinBilgileri);
        Settle();
        KeepPicture(*card_, "law_6111_button");
        ClickOn(*card_->btnK6111Bilgi);
        return rows;
    }

    // Null until the first call of Shown, which opens the card for 1002. Later calls use the same
    // card.
    TMirSabitForm* card_ = nullptr;
};

}  // namespace

// Columns are the employee, the number before, the number now, the new employees, and two yes or
// no answers, of which the last tells who can benefit. At first 3 - 1 = 2 places cover both. With
// 1004 in January 3 - 2 = 1 place is left, and 1002 takes it. The fourth column stays 2, so it is
// not this difference.
TEST_F(Law6111, OnlyEmployeesAboveTheAverageNumberCanBenefit) {
    EXPECT_THAT(Shown(), ElementsAre(u"1002|1|3|2|Evet|Evet"_s, u"1003|1|3|2|Evet|Evet"_s));
    // With two employees in the month before, only one of the new ones is above the average.
    Change(
        u"INSERT INTO TBLSICILAY (ISYERI, SICILNO, YIL, AY, AYICI, HESAPKODU) SELECT ISYERI, '1004', 2023, 1, 0, "
        u"HESAPKODU "
        "FROM TBLSICILAY WHERE SICILNO = '1002'"_s);
    Change(u"INSERT INTO TBLSICIL (ISYERI, SICILNO, GIRISTAR) VALUES ('01', '1004', '2022-01-01')"_s);
    // The exit on 31 January keeps 1004 out of February, where the number stays 3.
    Change(
        u"INSERT INTO TBLGIRCIK (ISYERI, SICILNO, GIRISTAR, CIKISTAR) VALUES ('01', '1004', '2022-01-01', '2023-01-31')"_s);
    EXPECT_THAT(Shown(), ElementsAre(u"1002|2|3|2|Evet|Evet"_s, u"1003|2|3|2|Evet|Hayır"_s));
    // The remission for 1002 was granted for two months, which are over.
    Change(
        u"UPDATE TBLSICILAY SET K6111_GM10_TERKIN_TARIH = '2022-12-15', K6111_GM10_TERKIN_SURE = 2 WHERE SICILNO = '1002'"_s);
    // The one place is not lost when 1002 drops out; it passes to 1003.
    EXPECT_THAT(Shown(), ElementsAre(u"1002|2|3|2|Evet|Hayır"_s, u"1003|2|3|2|Evet|Evet"_s));
}
