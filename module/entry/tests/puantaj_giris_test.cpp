// Payroll lines that are entered without a window, and private insurance.

#include <gmock/gmock.h>

#include "framework/controls/zel_edit.h"
#include "framework/foundation/messages.h"
#include "module/entry/puantaj_giris.h"
#include "module/entry/sigorta_brut_frm.h"
#include "module/shell/mir_main_form.h"
#include "platform/controls/standard.h"
#include "tests/support/payroll_desktop.h"
#include "tests/support/payroll_month.h"
#include "tests/support/printers.h"

using testing::DoubleNear;
using testing::ElementsAre;

TEST(PuantajGiris, CalculatesStoresAndGrossesUpOneLine) {
    PayrollMonth month;
    month.Set(u"TBLSIRKET"_s, u"HESAPLANACAK"_s, 1);
    month.SetItem(2, 5, u"CARPAN"_s, u"M"_s);
    month.SetItem(2, 5, u"ISCI"_s, 150);
    month.SetItem(2, 5, u"SSK_GUN"_s, u"H"_s);
    const TBordroGlobalQueries queries(2023, 1);
    const auto message = [](const auto& call) {
        try {
            call();
        } catch (const EZelvarWarning& warning) {
            return warning.Message();
        }
        return QString();
    };

    TPuantajGiris line;
    line.SicilNo = u"  "_s;
    EXPECT_EQ(message([&] { line.TutarHesaplat(queries); }), u"TPuantajGiris.SicilNo değeri geçersiz");
    line.SicilNo = u"1001"_s;
    EXPECT_EQ(message([&] { line.PuantajSakla(queries.xqPerGenel()); }), u"TPuantajGiris.SiraNo değeri geçersiz");
    line.SicilNo = u"7"_s;
    line.SiraNo = 5;
    EXPECT_EQ(message([&] { line.TutarHesaplat(queries); }), u"Sicil bilgilerine ulaşılamadı. İş yeri: 01 Sicil: 7");
    line.SicilNo = u"1001"_s;
    line.Tip = pgtKesinti;
    EXPECT_EQ(message([&] { line.TutarHesaplat(queries); }),
              u"Ücret Hesaplama detay bilgilerine ulaşılamadı.HesapKodu:AYLIK Sıra No:5");
    EXPECT_EQ(line.TekBrutlestir(queries, true), 0);

    month.Session.Database.Driver().Execute(u"DELETE FROM TBLPUANTAJ WHERE TIP=2"_s);
    const auto stored = [&] { return month.Session.Database.Rows(u"SELECT ISYERI,AYICI,DEGER,TUTAR FROM TBLPUANTAJ WHERE TIP=2"_s); };
    line.Tip = pgtYardim;
    line.Deger = 4;
    line.TutarHesaplat(queries);
    EXPECT_EQ(line.Tutar, 600);
    EXPECT_THAT(stored(), ElementsAre());
    line.PuantajSakla(queries.xqPerGenel());
    EXPECT_THAT(stored(), ElementsAre(u"01|0|4|600"_s));

    line.NetTutar = 1000;
    const double gross = line.TekBrutlestir(queries, false);
    EXPECT_GT(gross, 1000);
    EXPECT_THAT(stored(), ElementsAre(u"01|0|4|600"_s));
    EXPECT_EQ(line.TekBrutlestir(queries, true), gross);
    EXPECT_EQ(month.Session.Database.Value(u"SELECT TUTAR FROM TBLPUANTAJ WHERE TIP=2"_s).ToDouble(), gross);
}
