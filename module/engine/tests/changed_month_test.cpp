// Changes an employee's wage, card or wage code in each window that can do so. This month's payroll lines must follow.

#include <gmock/gmock.h>

#include "framework/controls/db_number.h"
#include "framework/controls/key_edit.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_combo_box.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/sql.h"
#include "module/entry/cal_sure_frm.h"
#include "module/entry/ucret_scale_frm.h"
#include "module/entry/zuvu_ucret_frm.h"
#include "module/period/hizli_aylik_degisiklik.h"
#include "module/period/month_transfer.h"
#include "module/records/mir_sabit_form.h"
#include "module/selection/set_item.h"
#include "module/wagecodes/uc_hes_kod_tan_form.h"
#include "platform/controls/standard.h"
#include "platform/data_controls/data_controls.h"
#include "tests/support/field_entry.h"
#include "tests/support/payroll_desktop.h"

namespace {

// The sample company in January 2025. Employee 1001 earns 42,000 a month. Employee 1003 has an agreed net wage of
// 35,000.
struct Office : PayrollDesktop {
    TMirSabitForm& ShowCard(const QString& number) {
        auto& card = Open<TMirSabitForm>(22);
        Enter(*card.sicil_no, number);
        return card;
    }
    TZuvuUcretFrm& ShowWage(const QString& number) {
        auto& wage = Open<TZuvuUcretFrm>(206);
        Enter(*wage.sicil_no, number);
        return wage;
    }
    // Changes a column of the employee's month in program 134, and gives these answers.
    void ChangeQuickly(const QString& number, const QString& column, const QString& value,
                       std::initializer_list<TModalResult> answers = {mrOk}) {
        auto& form = Open<THizliAylikDegisiklik>(134);
        // The same number at both ends of the range limits the change to one employee.
        Enter(*form.sicilno1, number);
        Enter(*form.sicilno2, number);
        ClickOn(*form.NextBtn);
        form.HizDegPageControl->SetActivePage(form.ChangeTabSheet);
        form.SahaLB2->ClearSelection();
        // The list box shows the columns in the order of Degisecek_Fields, so the index found
        // there selects the entry. The other entries are deselected, which keeps the change to a
        // single column.
        for (int i = 0; i < form.Degisecek_Fields.size(); ++i)
            form.SahaLB2->SetSelected(i, form.Degisecek_Fields[i].compare(column, Qt::CaseInsensitive) == 0);
        ClickOn(*form.IncBtn2);
        ClickOn(*form.EditBtn2);
        Type(value);
        // The combo boxes are enabled only for some columns. For these, Fixed makes the typed
        // value the new value itself.
        if (form.AccordingCombo->Enabled()) {
            form.AccordingCombo->SetItemIndex(0);
            form.HesapTipiCombo->SetItemIndex(int(Calculation::Fixed));
        }
        ClickOn(*form.OKBtn2);
        // The answers have to be lined up before the click, because the boxes open while it is
        // being handled.
        for (const TModalResult answer : answers) User.Box(answer);
        ClickOn(*form.ChangeBtn1);
    }

    // Adds a step of the wage scale for the code 120: wage, wage kind, net agreement and currency.
    void SetScale(const QString& step) {
        Change(u"UPDATE TBLKODPRM SET UCRETSCALEKOD = '1'"_s);
        // `step` goes into the statement as raw SQL, so its four values must follow the order of
        // the last four columns. "50000, 'A', 'H', 0" is a monthly wage of 50,000 without a net
        // agreement, in the local currency.
        Change(
            Sql(u"INSERT INTO UCRETSKALA (ISYERI, KOD, YIL, AY, YILSAY, UCRET, UCRETNEVI, NETANLASMA, DOVIZTIPI) "
                "VALUES ('01', '120', 2025, 1, 0, %1)",
                Raw(step)));
        // The tables were changed behind the running program, which would otherwise go on with the
        // parameters it has already read.
        MirMainForm->ReadParametersAgain();
    }
    // Gives employee 1001 the scale's code in program 22.
    void ChooseScale(const QString& step) {
        SetScale(step);
        TypeOver(*ShowCard(u"1001"_s).kod1, u"120"_s);
        User.Box(mrOk);
        Press("F5");
    }
    // Pays employee 1001 by the scale in program 207.
    void ApplyScale(const QString& step) {
        SetScale(step);
        // The code is written straight into the table, not through the card, so that the wage can
        // only change through program 207.
        Change(u"UPDATE TBLSICIL SET KOD1 = '120' WHERE SICILNO = '1001'"_s);
        auto& form = Open<TUcretScaleFrm>(207);
        form.ScaleQ->Last();
        User.Box(mrYes).Box(mrOk);
        ClickOn(*form.Yansit);
    }
    // Employee 1001 earns 1,000 dollars, which were converted at 35.
    void PayInDollars() {
        // Only the month's row changes here. The payroll lines keep the amounts of the old wage,
        // so a test passes only if the window that it uses calculates them again.
        Change(u"UPDATE TBLSICILAY SET DOVIZ_CINSI = 1, DOVIZ_MAAS = 1000, UCRETI = 35000 WHERE SICILNO = '1001'"_s);
    }
    // Returns the days or hours of the lines, and their amount.
    QString Sum(const QString& number, const QString& ofLines) {
        // Amounts are rounded to whole units, since a gross wage that is found from a net one has
        // decimals. The two sums come back as one text, such as "30|44043".
        return Rows(Sql(u"SELECT SUM(DEGER), ROUND(SUM(TUTAR), 0) FROM TBLPUANTAJ WHERE ISYERI = '01' AND SICILNO = %1 "
                        "AND %2",
                        number, Raw(ofLines)))
            .value(0);
    }
};

struct Case {
    const char* what;
    std::function<void(Office&)> change;
    QString number, paid;
};

void Check(const std::vector<Case>& cases, const QString& ofLines) {
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        // Each case gets a fresh office, so that no change reaches the next one.
        Office office;
        c.change(office);
        EXPECT_EQ(office.Sum(c.number, ofLines), c.paid);
    }
}

}  // namespace

// 44,043 pays 35,000 net: (35,000 - 3,315.70 - 197.38) / (0.85 * 0.85 - 0.00759).
TEST(ChangedMonth, NewWageIsPaidThisMonth) {
    // Puts a gross wage of 50,000 beside the agreement while it still holds, and then ends it. The
    // lines must change to 50,000, which shows that they no longer follow the agreed net wage.
    const auto endNetAgreement = [](Office& office, const std::function<void()>& end) {
        office.Change(u"UPDATE TBLSICILAY SET UCRETI = 50000 WHERE SICILNO = '1003'"_s);
        end();
    };
    // The hourly step pays 225 hours, which are 30 days of 7.5 hours: 225 * 200 = 45,000. The net
    // steps must lead to the same gross wage, whether the employee is already there or new.
    Check(
        {
            {"22: step of the scale", [](Office& o) { o.ChooseScale(u"50000, 'A', 'H', 0"_s); }, u"1001"_s,
             u"30|50000"_s},
            {"22: hourly step", [](Office& o) { o.ChooseScale(u"200, 'S', 'H', 0"_s); }, u"1001"_s, u"225|45000"_s},
            {"22: net step", [](Office& o) { o.ChooseScale(u"35000, 'A', 'E', 0"_s); }, u"1001"_s, u"30|44043"_s},
            {"22: net step of a new employee",
             [](Office& o) {
                 o.SetScale(u"35000, 'A', 'E', 0"_s);
                 // No employee 3001 exists yet, so saving creates the card, and the scale must be
                 // applied to the new employee's first month as well.
                 auto& card = o.ShowCard(u"3001"_s);
                 Enter(*card.adi, u"CAN"_s);
                 TypeOver(*card.kod1, u"120"_s);
                 Press("F5");
             },
             u"3001"_s, u"30|44043"_s},
            {"206: end of a net agreement",
             [&](Office& o) {
                 endNetAgreement(o, [&] {
                     ClickOn(*o.ShowWage(u"1003"_s).NETTENGIT);
                     Press("F5");
                 });
             },
             u"1003"_s, u"30|50000"_s},
            {"134: end of a net agreement",
             [&](Office& o) { endNetAgreement(o, [&] { o.ChangeQuickly(u"1003"_s, u"NETTENGIT"_s, u"H"_s); }); },
             u"1003"_s, u"30|50000"_s},
        },
        u"TIP = 1"_s);
}

TEST(ChangedMonth, NewWageInDollarsIsPaidAtTheRateOfTheMonth) {
    const auto inDollars = [](const std::function<void(Office&)>& change) {
        // `change` is captured by value, because the returned function is called after the
        // parameter has gone.
        return [change](Office& office) {
            office.PayInDollars();
            change(office);
        };
    };
    // The expected wages follow from the rate of 35: 1,100 dollars are 38,500, and 7 dollars an
    // hour for 225 hours are 7 * 35 * 225 = 55,125. A net 1,000 dollars are 35,000 net, which
    // takes a gross wage of 44,043.
    Check(
        {
            {"22: step of the scale", inDollars([](Office& o) { o.ChooseScale(u"1100, 'A', 'H', 1"_s); }), u"1001"_s,
             u"30|38500"_s},
            {"22: step of the scale, and another wage code", inDollars([](Office& o) {
                 o.SetScale(u"1100, 'A', 'H', 1"_s);
                 auto& card = o.ShowCard(u"1001"_s);
                 TypeOver(*card.hesap_kodu, u"ISCI"_s);
                 TypeOver(*card.kod1, u"120"_s);
                 // Two changes are saved at once. The Yes answers the question about the wage
                 // code, and the OK belongs to the scale, as in ChooseScale.
                 o.User.Box(mrYes).Box(mrOk);
                 Press("F5");
             }),
             u"1001"_s, u"30|38500"_s},
            {"206: raise", inDollars([](Office& o) {
                 auto& wage = o.ShowWage(u"1001"_s);
                 TypeOver(*wage.DOVIZ_MAAS, u"1100"_s);
                 Press("F5");
                 // Entering the number again loads the employee anew, so that the check below sees
                 // the stored wage and not what was left in the window.
                 Enter(*wage.sicil_no, u"1001"_s);
                 EXPECT_EQ(wage.UCRETI->AsFloat(), 38500);
             }),
             u"1001"_s, u"30|38500"_s},
            {"206: dollars for an hour", inDollars([](Office& o) {
                 auto& wage = o.ShowWage(u"1001"_s);
                 // This button selects the hourly wage, which is why the expected line counts 225
                 // hours and not 30 days.
                 ClickOn(*wage.UCRET_NEVI->Button(2));
                 TypeOver(*wage.DOVIZ_MAAS, u"7"_s);
                 Press("F5");
             }),
             u"1001"_s, u"225|55125"_s},
            {"134: raise", inDollars([](Office& o) { o.ChangeQuickly(u"1001"_s, u"DOVIZ_MAAS"_s, u"1100"_s); }),
             u"1001"_s, u"30|38500"_s},
            {"207: raise", inDollars([](Office& o) { o.ApplyScale(u"1100, 'A', 'H', 1"_s); }), u"1001"_s,
             u"30|38500"_s},
            {"207: the same dollars, but net", inDollars([](Office& o) { o.ApplyScale(u"1000, 'A', 'E', 1"_s); }),
             u"1001"_s, u"30|44043"_s},
        },
        u"TIP = 1"_s);
}

TEST(ChangedMonth, NewUnionDuesAreDeductedThisMonth) {
    // Only the line of the dues is summed. It has no days, and its 1,400 equals a day of the
    // monthly wage: 42,000 / 30.
    Check({{"134: union", [](Office& o) { o.ChangeQuickly(u"1001"_s, u"SENDIKA"_s, u"GIDA"_s); }, u"1001"_s,
            u"0|1400"_s}},
          u"TIP = 3 AND SIRA_NO = 3"_s);
}

// Each case changes what decides an allowance of employee 1001, in a month for which 1,500 was typed. The number of a
// case is that of the allowance.
TEST(ChangedMonth, NewFactorsLeaveTypedAmountAndPayFromNextMonthOn) {
    // `paid` is the amount expected in the following month here, not in the current one as in the
    // tests above.
    const std::vector<Case> cases = {
        {"22: civil servant",
         [](Office& o) {
             // The factor for civil servants is set apart from the one for workers, so 2,000 can
             // only appear if the switch on the card is followed.
             o.Change(u"UPDATE TBLHESAPDET SET MEMUR = 2000 WHERE TIP = 2 AND SIRA_NO = 2"_s);
             ClickOn(*o.ShowCard(u"1001"_s).isci_memur->Button(1));
             Press("F5");
         },
         u"2"_s, u"2000"_s},
        {"22: start of service",
         [](Office& o) {
             // Two steps are entered: 1,500 from the start and 1,800 from ten years of service. A
             // start in 2010 gives more than 14 years in early 2025, so the second step applies.
             o.Change(
                 u"INSERT INTO HESAPCALSURE (ISYERI, HESAPKODU, YIL, AY, AYICI, TIP, SIRA_NO, YILSAY, ISCICARPAN, "
                 "MEMURCARPAN) VALUES ('01', 'AYLIK', 2025, 1, 0, 2, 2, 0, 1500, 0), ('01', 'AYLIK', 2025, 1, 0, 2, 2, "
                 "10, 1800, 0)"_s);
             TypeOver(*o.ShowCard(u"1001"_s).bunye_tar, u"01092010"_s);
             Press("F5");
         },
         u"2"_s, u"1800"_s},
        {"208: step",
         [](Office& o) {
             auto& form = o.Open<TCalSureFrm>(208);
             Press("Down");
             ClickOn(*form.tip->Button(1));
             form.SiraNo->SetFocus();
             Press("Down");
             Press("Down");
             Press("Tab");
             // The new step begins at five years of service and pays workers 1,700. The employee's
             // service has to reach it for the expected amount to come out.
             Enter(*form.YilSay, u"5"_s);
             TypeOver(*form.Isci, u"1700"_s);
             Press("F5");
         },
         u"2"_s, u"1700"_s},
        {"21: allowance for one child",
         [](Office& o) {
             // With two children and 250 for each, the limit of one child that is typed below must
             // bring the allowance to 250 instead of 500.
             o.Change(
                 u"UPDATE TBLSICILAY SET COCUK_ADEDI = 2; UPDATE TBLHESAPDET SET ISCI = 250 WHERE TIP = 2 AND SIRA_NO "
                 "= 3"_s);
             auto& form = o.Open<TUcHesKodTanForm>(21);
             Enter(*form.HesapKodu, u"AYLIK"_s);
             TypeOver(*form.CocukLim, u"1"_s);
             Press("F5");
         },
         u"3"_s, u"250"_s},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        Office office;
        // The condition names no month. Before the transfer it finds the current month's line, and
        // afterwards that of the new month too.
        const QString ofAllowance =
            Sql(u"WHERE ISYERI = '01' AND SICILNO = '1001' AND TIP = 2 AND SIRA_NO = %1", c.number);
        // Stands for an amount typed by a clerk. It has to be there before the change, because the
        // test is whether the change leaves it alone.
        office.Change(u"UPDATE TBLPUANTAJ SET TUTAR = 1500 "_s + ofAllowance);
        c.change(office);
        BatchRun run(MonthTransferJob());
        // Moves the company on to February, whose lines are then calculated with the changed
        // factors.
        SirketDevret(run, CompanyMonth::Current(), NewLines::ThirtyDays, GirisCikisAyri());
        // Exactly two rows must come back: January with the typed 1,500 and February with the new
        // amount. Ordering by AY is enough, because both months are in the same year.
        EXPECT_THAT(office.Rows(u"SELECT TUTAR FROM TBLPUANTAJ "_s + ofAllowance + u" ORDER BY AY"_s),
                    testing::ElementsAre(u"1500"_s, c.paid));
    }
}
