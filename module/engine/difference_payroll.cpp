/*
 * Builds the lines for pay differences of an earlier month and, for employees with an agreed net
 * wage, raises them to gross. RebuildDifferenceLines replaces the month's FPUANTAJ lines with ones
 * derived from PUANTAJ. TFarkBrutlestirme then multiplies their amounts by the ratio of gross to
 * net raise, so it has to run after the rebuild, and only once per rebuild, or the factor would
 * apply twice. The small functions at the top return pieces of SQL conditions which keep these
 * statements to the same month, wage codes and items.
 */
#include "module/engine/difference_payroll.h"

#include "framework/data/xquery.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/sql_dialect.h"
#include "module/engine/net_to_gross.h"
#include "module/engine/payroll_settings.h"
#include "module/engine/sicil_ay_bilgi.h"

namespace {

QString OfMonth(const DifferenceRun& run) {
    return BuildWorkplaceFilter() + u" and yil = %1 and ay = %2 and ayici = 0"_s.arg(run.FarkYil).arg(run.FarkAy);
}

// An empty code leaves its side open. The condition names SICILAY, so it fits only where that
// table is in the FROM clause.
QString CodeBounds(const DifferenceRun& run) {
    QString bounds;
    for (const auto& [sign, code] : {std::pair(u">="_s, run.BaslangicHesapKodu), {u"<="_s, run.BitisHesapKodu}})
        if (!code.trimmed().isEmpty())
            bounds += u" and sicilay.hesapkodu %1 %2"_s.arg(sign, QuotedSQLStr(code.trimmed()));
    return bounds;
}

QString SameEmployeeMonth(const QString& table) {
    return u"sicilay.isyeri = %1.isyeri and sicilay.sicilno = %1.sicilno and sicilay.yil = %1.yil and "
           "sicilay.ay = %1.ay and sicilay.ayici = 0"_s.arg(table);
}

// Lines of employees of those codes who had not left before the month.
QString OfEmployees(const DifferenceRun& run, const QString& table) {
    // `table` must be the table of the outer statement, since the subquery refers back to its row.
    // Someone who left during the month still belongs to it; only an exit date before the first
    // day excludes.
    return u" and sicilno in (select sicilay.sicilno from sicilay, sicil where "_s + SameEmployeeMonth(table) +
           u" and sicil.isyeri = sicilay.isyeri and sicil.sicilno = sicilay.sicilno"_s + CodeBounds(run) +
           u" and (cikistar is null or cikistar >= %1))"_s.arg(
               QuotedSQLStr(DateToDBStr(EncodeDate(run.FarkYil, run.FarkAy, 1))));
}

// Lines whose items are in the employee's wage code; those that follow from the wage, or all.
QString OfItems(bool all) {
    // Refers to the FPUANTAJ row of the outer statement, so it can only be appended to statements
    // on that table.
    return u" and sira_no in (select hesapdet.sira_no from hesapdet, sicilay where "_s +
           SameEmployeeMonth(u"FPUANTAJ"_s) +
           u" and hesapdet.isyeri = sicilay.isyeri and hesapdet.hesapkodu = sicilay.hesapkodu and "
           "hesapdet.yil = sicilay.yil and hesapdet.ay = sicilay.ay and hesapdet.ayici = 0 and "
           "hesapdet.tip = fpuantaj.tip"_s +
           (all ? QString() : u" and hesapdet.carpan in ('U', 'A', 'G', 'S', 'E')"_s) + u')';
}

// Shared by the check and the deletion, so that HasDifferenceLines reports just the lines that a
// rebuild would delete. Without code bounds, these are all lines of the month.
QString OldLines(const DifferenceRun& run) {
    const QString bounds = CodeBounds(run);
    return u" from fpuantaj where "_s + OfMonth(run) +
           (bounds.isEmpty() ? QString()
                             : u" and sicilno in (select sicilay.sicilno from sicilay where "_s +
                                   SameEmployeeMonth(u"fpuantaj"_s) + bounds + u')');
}

}  // namespace

bool HasDifferenceLines(const DifferenceRun& Run) {
    return TXQuery(nullptr).RecSQL(TXQuery::SQLWithNoLock(u"Select sicilno"_s + OldLines(Run)));
}

// The order of the statements matters: old lines go first, then empty lines are inserted, and each
// update builds on the values of the one before. `Progress` must hold a function, because calling
// an empty std::function throws.
void RebuildDifferenceLines(const DifferenceRun& Run, const std::function<void(int textNo)>& Progress) {
    TXQuery query(nullptr);
    query.Execute(u"Delete"_s + OldLines(Run));

    Progress(1692);
    query.Execute(
        u"INSERT INTO FPUANTAJ (ISYERI,SICILNO,YIL,AY,AYICI,TIP,SIRA_NO) "
        "SELECT ISYERI,SICILNO,YIL,AY,0,TIP,SIRA_NO FROM PUANTAJ WHERE "_s +
        OfMonth(Run) + OfEmployees(Run, u"PUANTAJ"_s));

    const QString lines = u" WHERE "_s + OfMonth(Run) + OfEmployees(Run, u"FPUANTAJ"_s) + OfItems(Run.TumKazancYardim);
    Progress(1693);
    // The sum has no condition on AYICI, so the values of all parts of the month come together in
    // the one line with AYICI 0.
    query.Execute(
        u"UPDATE FPUANTAJ SET DEGER=(SELECT SUM(P.DEGER) FROM PUANTAJ P WHERE P.ISYERI=FPUANTAJ.ISYERI AND "
        "P.SICILNO=FPUANTAJ.SICILNO AND P.YIL=FPUANTAJ.YIL AND P.AY=FPUANTAJ.AY AND P.TIP=FPUANTAJ.TIP AND "
        "P.SIRA_NO=FPUANTAJ.SIRA_NO)"_s +
        lines);
    Progress(1694);
    // The amount is calculated from DEGER, which the statement before has just filled.
    query.Execute(
        u"UPDATE FPUANTAJ SET TUTAR=%1TUTARHESAPLA(ISYERI,SICILNO,YIL,AY,0,TIP,SIRA_NO,0,1,DEGER,'E',%2,'%3')"_s
            .arg(GetDboPrefix())
            .arg(AmountDecimals())
            .arg(Run.TumKazancYardim ? u'E' : u'H') +
        lines);
    query.Execute(
        u"UPDATE FPUANTAJ SET NETI=TUTAR"_s + lines +
        u" AND TIP<>4 AND EXISTS (SELECT HESAPDET.TIP FROM SICILAY,HESAPDET WHERE "_s +
        SameEmployeeMonth(u"FPUANTAJ"_s) +
        u" AND HESAPDET.ISYERI=SICILAY.ISYERI AND HESAPDET.HESAPKODU=SICILAY.HESAPKODU AND "
        "HESAPDET.YIL=SICILAY.YIL AND HESAPDET.AY=SICILAY.AY AND HESAPDET.AYICI=0 AND HESAPDET.TIP=FPUANTAJ.TIP AND "
        "HESAPDET.SIRA_NO=FPUANTAJ.SIRA_NO AND HESAPDET.IYEDEK2=1 AND "
        "HESAPDET.CARPAN IN ('B','M','C','O','I','R','L','K','V','H','T'))"_s);
    // Has to come last, as DEGER was only needed to calculate TUTAR.
    query.Execute(u"UPDATE FPUANTAJ SET DEGER=0"_s + lines);
}

void TFarkBrutlestirme::Brutlestir() const {
    const QString company = u" WHERE "_s + BuildWorkplaceFilter();
    const QString year = company + u" AND YIL = %1"_s.arg(run_.SimdikiYil);
    TXQuery sirket(nullptr), kodPrm(nullptr), glob(nullptr), gelir(nullptr), ayOrtasi(nullptr), ozGelir(nullptr),
        vergiIade(nullptr);
    // The company's record as kept for the difference month comes first; the current one is only
    // the fallback.
    if (!sirket.RecSQL(u"select * from TUMSIRKETAYOTR"_s + company +
                       u" AND SYIL=%1 AND SAY=%2 AND SAYICI=0"_s.arg(run_.FarkYil).arg(run_.FarkAy)))
        sirket.RecSQL(u"select * from SIRKET"_s + company);
    kodPrm.RecSQL(u"select * from KodPrm"_s + company);
    glob.RecSQL(u"Select * from glob"_s + company + u" AND YIL = %1 AND AY = %2"_s.arg(run_.FarkYil).arg(run_.FarkAy));
    gelir.RecSQL(u"select * from gelir"_s + year);
    ayOrtasi.RecSQL(u"Select * from Ayortasi"_s + company);
    ozGelir.RecSQL(u"Select * from Ozgelir"_s + year);
    vergiIade.RecSQL(u"Select * from VERGIIADE"_s + year);
    // Holds pointers to the queries above, which must therefore stay open until the last employee
    // is done.
    const PayrollParameters parameters = {.Sirket = &sirket,
                                          .KodPrm = &kodPrm,
                                          .Glob = &glob,
                                          .Gelir = &gelir,
                                          .Ozgelir = &ozGelir,
                                          .Vergiiade = &vergiIade,
                                          .Ayortasi = &ayOrtasi};

    TXQuery sicilAy(nullptr);
    sicilAy.RecSQL(TXQuery::SQLWithNoLock(u"SELECT * FROM SICILAY WHERE "_s + OfMonth(run_) +
                                          u" AND NETTENGIT = 'E' AND NETI > 0"_s + CodeBounds(run_)));
    for (; !sicilAy.Eof(); sicilAy.Next()) {
        const QString sicilNo = Text(sicilAy, u"SICILNO");
        const auto netOf = [&](int yil, int ay) {
            return TSicilAyBilgi::GetNetUcreti(sicilNo, CurrentCompany(), yil, ay);
        };
        // Without a higher net wage there is nothing to gross up, and the test also keeps the
        // division below from a divisor of zero.
        const double raise = netOf(run_.SimdikiYil, run_.SimdikiAy) - netOf(run_.FarkYil, run_.FarkAy);
        if (raise <= 0) continue;
        // The tax brackets are those that the employee has reached by now.
        const Net2BrutResult gross = CalculateNet2Brut(
            sicilAy, parameters, {.Net = raise, .Fark = true, .FarkYil = run_.FarkYil, .FarkAy = run_.FarkAy});
        // A month that was never calculated has no gross; its differences stay as they are.
        if (gross.Brut > 0) ScaleDifferenceLines(sicilNo, gross.Brut / raise);
    }
}

void TFarkBrutlestirme::ScaleDifferenceLines(const QString& sicilNo, double factor) const {
    // OfItems(false) limits this to items that follow from the wage, even if the rebuild took in
    // all items; the others keep their amounts.
    TXQuery(nullptr).Execute(
        u"UPDATE FPUANTAJ SET TUTAR = ROUND(TUTAR * %1, %2) WHERE SICILNO = %3 AND "_s.arg(FloatToDisplayStr(factor))
            .arg(AmountDecimals())
            .arg(QuotedSQLStr(sicilNo)) +
        OfMonth(run_) + OfItems(false));
}
