// The first month of KILAVUZ.md, worked as the guide says. scripts/pictures.sh copies the pictures into pictures/.

#include <gtest/gtest.h>

#include "module/office/tests/office.h"
#include "platform/controls/screen.h"
#include "tests/support/user.h"

namespace {

// Of program 25, for an employee with his tax base and tax of January and February.
const QString YearSoFar = u"SicilNo=%1; %2; asgkumgv_mat=56151"_s;

// The place in the array, counted from 1, is the employee number.
struct Employee {
    QString card;
    // Empty for whoever is hired in March and so has no earlier months to enter.
    QString yearSoFar;
    QString wage;
    // In hundredths, with the digits grouped to show them: 41'443'69 is 41,443.69.
    Cents net;  // as the guide's table has it
};

class GuideOffice : public Office {
public:
    GuideOffice() : Office({2026, 3}, {2026, 3}) {}

    // Keeps a picture of the window in this size, as it is before `last` is done.
    void Show(const char* picture, QSize size, const Step& step, const QString& last = {}) {
        // The picture is taken inside the callback, while the window is still open with the fields
        // of `step` filled in. `last` is then done in that same window, so the picture and the
        // saved entry come from one visit.
        User().Do(step, [&](TForm& form) {
            Keep(picture, size, form);
            User().DoInWindow(form, last);
        });
    }
    // Static, so that the hook for the preview can call it without holding an office.
    static void Keep(const char* picture, QSize size, TForm& form) {
        form.SetBounds(form.Left(), form.Top(), size.width(), size.height());
        // The new size has to take effect before the picture is taken.
        Settle();
        KeepPicture(form, picture);
    }
    // Program 24 is read afresh at each call, so a change made in between shows up. The result is
    // looked up by employee number and then by field.
    Payroll ShownNow() { return Shown(24, CompanyMonth::Current()); }
};

}  // namespace

TEST(Guide, FirstMonthIsPaidAsItSays) {
    const Employee employees[] = {
        {u"adi=AYŞE; soyadi=YILMAZ; giris_tar=01062023"_s, u"gv_mat=102000; gv_kum=6877,35"_s, u"UCRETI=60000"_s,
         41'443'69},
        {u"adi=MEHMET; soyadi=KAYA; giris_tar=16032026"_s, {}, u"UCRETI=33030; ASGARI_UCRETLI"_s, 16'403'60},
        {u"adi=ELİF; soyadi=DEMİR; giris_tar=01092024"_s, u"gv_mat=84506,54; gv_kum=4253,33"_s,
         u"Netucret; nettenanlas; net=40000; tamambtn"_s, 44'452'98},
        {u"adi=ZEYNEP; soyadi=ŞAHİN; giris_tar=03022025"_s, u"gv_mat=65450; gv_kum=1394,85"_s, u"UCRETI=38500"_s,
         38'268'57},
        {u"adi=HASAN; soyadi=ÇELİK; giris_tar=15012020"_s, u"gv_mat=187000; gv_kum=19627,35"_s, u"UCRETI=110000"_s,
         84'795'89},
    };

    GuideOffice office;
    // The bank comes first, because the accounts entered in program 75 and the payment in program
    // 79 refer to 064.
    office.Do({9, u"BankaKodu=064; BankaIsim=İŞ BANKASI; F5"_s});
    office.SetUpCompany();
    office.Show("001", {1100, 640}, {1, u"iskodu=10"_s}, u"F5"_s);
    office.Show("021", {1180, 560},
                {21, u"HesapKodu=AYLIK; YarSiraNo=1; YarIsci=250; YarGvMuaf=300; YarSgkMuafOran=23,65"_s}, u"F5"_s);
    office.Do({21, u"HesapKodu=AYLIK; YarSiraNo=2; YarIsci=1500; F5"_s});
    for (const Employee& employee : employees) {
        // The number comes from the address of the element, so the loop variable must stay a
        // reference into `employees`.
        const QString number = QString::number(&employee - employees + 1);
        office.Do({22, u"sicil_no=%1; %2; MESLEGI=4311.01; detay_kod=GENEL; Mernisno=%3; F5"_s.arg(
                           number, employee.card, IdentityNumberOf(number))});
        if (!employee.yearSoFar.isEmpty())
            office.Show("025", {800, 480}, {25, YearSoFar.arg(number, employee.yearSoFar)}, u"F5"_s);
        // The answer may be empty, or name the nearest gross, as for the agreed net of the third
        // employee. The difference it names has to be 0,01.
        office.Do({206, u"sicil_no=%1; %2; F5"_s.arg(number, employee.wage), u"^$|en yakın brüt 0,01 TL"_s});
        office.Do({75, u"SicNo=%1; BnkKod1=064; SubKod1=1044; HesKod1=%2; F5"_s.arg(number, AccountOf(number))});
    }
    office.Show("022", {1280, 620}, {22, u"sicil_no=1"_s});
    office.Show("206", {1100, 460}, {206, u"sicil_no=3"_s});

    office.Show("194", {900, 380}, {194, u"SicilNo=1; BasTar=09032026; Bittar=16032026"_s}, u"F5"_s);
    // The third marker takes the kind of payment along with the fields that follow it. Deductions
    // 2 and 4 are the ones collected through program 124 further down.
    const QString debt = u"EDT_Sicil=%1; EDT_Kesinti=%2; EDT_BorcTarih=02.03.2026; CBX_OdemeTipi=%3; F5"_s;
    office.Do({224, debt.arg(1).arg(2).arg(u"O; EDT_TopBorc=80000; EDT_OranTutar=25"_s)});
    office.Do({224, debt.arg(2).arg(4).arg(u"T; EDT_TopBorc=12000; EDT_OranTutar=2000"_s)});
    office.Do({24, u"SicNo=1; KYKM_tur=0; sira_no=5; deger=10; F5"_s});
    office.Do({24, u"SicNo=3; KONUT_AY_SAY; KYKM_tur=0; sira_no=1; deger=22; F5"_s, MissingDays});
    office.Do({194, u"SicilNo=3; neden=E; BasTar=24032026; Bittar=26032026; NedenKod=01; F5"_s});

    // The leave and absence of program 194 have to be entered by now.
    office.Do({195, u"RaporBtn1"_s});
    office.Show("124-yemek", {820, 450}, {124, u"kyks=1; kykno=1; sabit=21"_s}, u"RaporBtn1"_s);
    // The run before gave everybody 21 meals. These three get their own number, so their entries
    // must come after it or the run would have to be corrected again.
    for (const auto& [employee, meals] : {std::pair{1, 16}, {2, 11}, {3, 19}})
        office.Do({24, u"SicNo=%1; KYKM_tur=1; sira_no=1; deger=%2; F5"_s.arg(employee).arg(meals)});
    office.Do({24, u"SicNo=2; KYKM_tur=1; sira_no=2; tutar=800; F5"_s});
    office.Do({223, u"RaporBtn1"_s});
    // The instalments come after the debts and the earnings are entered.
    office.Do({124, u"kyks=2; kykno=2; cbBorcTakip; RaporBtn1"_s});
    office.Show("124-taksit", {820, 450}, {124, u"kyks=2; kykno=4; cbBorcTakip"_s}, u"RaporBtn1"_s);

    office.Show("024", {1320, 520}, {24, u"SicNo=1"_s});
    const Payroll paid = office.ShownNow();
    for (const Employee& employee : employees) {
        const QString number = QString::number(&employee - employees + 1);
        // Compared to the last hundredth, with no tolerance, since the guide prints these amounts.
        EXPECT_EQ(paid[number][u"net"_s], employee.net) << "employee " << number.toStdString();
    }
    // Without his tax base of the year he would be taxed from the first bracket on.
    office.Do({25, YearSoFar.arg(u"5"_s, u"gv_mat=0"_s) + u"; F5"_s});
    // His net would be 84,795.89 + 4,588.75 = 89,384.64.
    EXPECT_EQ(office.ShownNow()[u"5"_s][u"net"_s] - employees[4].net, 4'588'75);
    // Puts his tax base back, so that the pictures and the end of the month below rest on the
    // guide's figures.
    office.Do({25, YearSoFar.arg(u"5"_s, employees[4].yearSoFar) + u"; F5"_s});

    // The last action closes the preview.
    office.User().BeforeLastAction = [] { GuideOffice::Keep("141", {860, 870}, *Screen().ActiveForm()); };
    // Esc is the last action, so the hook finds the preview still open as the active window.
    office.User().Do({141, u"basimtip=4; RaporBtn1; Zoom=0; Esc"_s});
    // Left in place, the hook would also run for later windows and overwrite picture 141.
    office.User().BeforeLastAction = {};
    office.Show("078", {490, 370}, {78, {}});
    office.Show("079", {940, 560},
                {79,
                 u"banka_kodu=064; BankList=IBAN - İş Bankası 2; firma_sube_kodu=1234; firma_hesap_kodu=9876543; "
                 "odeme_tar=31.03.2026"_s});
    office.Show("222", {820, 420}, {222, u"rgEBildirgeFormat=1; Ebildirge=mart2026.txt"_s});
    office.FinishMonth();
}
