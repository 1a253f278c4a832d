/*
 * Gathers a calculated month into a totals record and turns that record into an INSERT for PUAN or
 * FPUAN. The list in puan_r_fields.inc is expanded three times under different meanings of SUM and
 * SET: for column names, for values and for filling the record, which keeps columns and values in
 * the same order. PuantajBilgileriHazirla has to run before PuanKaydiEkle; repeated calls on one
 * record add up the SUM fields, while SET fields keep the last value.
 */
#include "module/engine/results/puan_r.h"

#include <QtNumeric>

#include "framework/data/sql.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/thread_session.h"
#include "module/common/months.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_settings.h"
#include "module/common/whole_cents.h"
#include "module/common/unchanged_payroll.h"

namespace {

constexpr int MaxCompanyLength = 8;
constexpr int MaxEmployeeNumberLength = 15;

// Each entry starts with its own comma, and the adjacent literals merge into one, such as ", A,
// B". The list can thus follow the fixed columns directly, and PlainValues does the same for the
// values.
#define SUM(field, column, amount) ", " column
#define SET SUM
constexpr QStringView PlainColumns = u""
#include "module/engine/results/puan_r_fields.inc"
    ;
#undef SUM
#undef SET

QString PlainValues(const PuanR& Puan) {
    QString values;
#define SUM(field, column, amount) values.append(u',').append(AmountToStore(Puan.field).Text());
#define SET SUM
#include "module/engine/results/puan_r_fields.inc"
#undef SUM
#undef SET
    return values;
}

}  // namespace

void PuantajBilgileriHazirla(PuanR& Puan, const TDataSet& SicilAy, const puantaj_record& Pj, int AyIci,
                             const BatchRun::Progress& status) {
    // Longer keys are cut, and the query for advances below uses the cut values too.
    Puan.ISYERI = Text(SicilAy, u"ISYERI").left(MaxCompanyLength);
    Puan.SICILNO = Text(SicilAy, u"SICILNO").left(MaxEmployeeNumberLength);
    Puan.YIL = Count(SicilAy, u"YIL");
    Puan.AY = Count(SicilAy, u"AY");
    Puan.AYICI = AyIci;
    if (status)
        status(u"PUANTAJ BİLGİLERİ HAZIRLIĞI....%1....%2....%3/%4"_s.arg(
            Puan.ISYERI, Puan.SICILNO, QString::number(Puan.YIL), QString::number(Puan.AY)));

#define SUM(field, column, amount) Puan.field += amount;
#define SET(field, column, amount) Puan.field = amount;
#include "module/engine/results/puan_r_fields.inc"
#undef SUM
#undef SET
    // These four stay outside the shared list because PuanKaydiEkle stores only one pair of them,
    // in the same two columns.
    Puan.ttas_isci += Pj.tas_isci;
    Puan.ttas_isvr += Pj.tas_isvr;
    Puan.tolmali_gv_kum += Pj.olmali_gv_kum;
    Puan.tgv_fark_tut += Pj.gv_fark_tut;
    // Signed overflow is undefined in C++, so the day count is added with a check and the employee
    // fails instead.
    if (qAddOverflow(Puan.TK4447_GM26_HESAPLANAN_GUN, Pj.TK4447GM_26_HESAPLANAN_GUN, &Puan.TK4447_GM26_HESAPLANAN_GUN))
        throw Exception(
            u"Bordro hesaplanamadı: teşvik günlerinin toplamı çok büyük. Sistem yöneticinize başvurunuz."_s);

    const EmployeeMonth month{{{Puan.YIL, Puan.AY}, Puan.ISYERI}, Puan.SICILNO};
    // Advances are summed from their lines, because their stored totals contain the whole net pay and not just the
    // share that was advanced.
    const double advances =
        RowsOf(month.employee, Sql(u"SELECT SUM(TUTAR), SICILNO FROM AVANSPUANTAJ WHERE %1 AND TIP = 3 AND SIRA_NO = "
                                   "KESINTINO GROUP BY SICILNO",
                                   month.ConditionOfAllParts()))
            .Number();
    // Assigned, not added: the query already covers all parts of the month, so adding would count
    // the advances again with each call.
    Puan.TAVANSTOPNETODENECEK = advances + Pj.net_ucret;
}

QString PuanKaydiEkle(const PuanR& Puan, bool Execute, bool Fark) {
    const bool holdsTax = IsVersionAtLeast502();
    // The extra column exists for PUAN only, so its name and its value are left out together. From
    // version 502 on, TTAS_ISCI and TTAS_ISVR receive the tax figures.
    const QString insert =
        Sql(u"INSERT INTO %1 (ISYERI, SICILNO, YIL, AY, AYICI, TTAS_ISCI, TTAS_ISVR, TK4447_GM26_HESAPLANAN_GUN%2%3) "
            "VALUES (%4,%5,%6,%7,%8,%9,%10,%11%12%13)",
            Raw(Fark ? u"FPUAN"_s : u"PUAN"_s), Raw(PlainColumns.toString()),
            Raw(Fark ? QString() : u", TAVANSTOPNETODENECEK"_s), Puan.ISYERI, Puan.SICILNO, Puan.YIL, Puan.AY,
            Puan.AYICI, holdsTax ? Puan.tolmali_gv_kum : Puan.ttas_isci, holdsTax ? Puan.tgv_fark_tut : Puan.ttas_isvr,
            Puan.TK4447_GM26_HESAPLANAN_GUN, Raw(PlainValues(Puan)),
            Raw(Fark ? QString() : Sql(u",%1", Puan.TAVANSTOPNETODENECEK)));
    // A caller that takes the text must check the rights itself. After execution the result is
    // empty.
    if (!Execute) return insert;
    if (!CheckProgramRight(Session().Zelvar_Modul(), Session().Zelvar_Program(), ChangeKind::Insert, true, Puan.YIL,
                           Puan.AY))
        Abort();
    ExecuteSql(insert);
    return {};
}
