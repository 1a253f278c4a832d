#include "module/engine/calculation/puantaj_record.h"

#include "framework/data/xquery.h"
#include "framework/foundation/sql_text.h"
#include "module/common/payroll_settings.h"
#include "module/engine/incentives/laws.h"

void LoadPuanTotals(puantaj_record& Pj, const QString& SicilNo, const QString& Isyeri, int AyIci, int Ay, int Yil) {
    Pj = {};
    TXQuery totals(nullptr);
    if (!totals.RecSQL(Sql(
            u"SELECT PUAN.* FROM PUAN,SICILAY WHERE  SICILAY.ISYERI=%1 AND SICILAY.SICILNO=%2 AND SICILAY.YIL=%3 AND "
            "SICILAY.AY=%4 AND SICILAY.AYICI=%5 AND PUAN.ISYERI=SICILAY.ISYERI AND PUAN.SICILNO=SICILAY.SICILNO AND "
            "PUAN.YIL=SICILAY.YIL AND PUAN.AY=SICILAY.AY AND PUAN.AYICI=SICILAY.AYICI ",
            Isyeri, SicilNo, Yil, Ay, AyIci)))
        return;
    ReadPuanTotals(Pj, totals);
}

void ReadPuanTotals(puantaj_record& Pj, const TDataSet& totals) {
    const auto amount = [&totals](QStringView column) {
        const TField* field = totals.FindField(column);
        return field ? field->AsFloat() : 0;
    };
#define AMOUNT(name, column) \
    if constexpr (sizeof(column) > 1) Pj.name = amount(u"" column);
#define COUNT(name, column) \
    if constexpr (sizeof(column) > 1) Pj.name = int(amount(u"" column));
#define FLAG(name, column)
#include "module/engine/calculation/puantaj_record_fields.inc"
#undef AMOUNT
#undef COUNT
#undef FLAG
    // The stored totals count the difference up to the premium floor as wage, but the record counts it as bonus.
    Pj.ssk_isvr_ucret_hes -= Pj.ssk_isci_taban_fark;
    Pj.ssk_isvr_ikramiye_hes += Pj.ssk_isci_taban_fark;
    Pj.toplam_gun = Pj.ssk_norm_gun + Pj.ssk_izin_gun;
    Pj.IadeTut = Pj.vi_mat;
    // The savings fund has ended, so the columns of its two shares now hold the income tax due for the year and the
    // difference to it.
    if (IsVersionAtLeast502()) {
        Pj.olmali_gv_kum = std::exchange(Pj.tas_isci, 0);
        Pj.gv_fark_tut = std::exchange(Pj.tas_isvr, 0);
    }
    StoreSumsOfRemissions(Pj);
    // Research earnings aren't stored, so their stamp-tax base is used instead.
    if (!Pj.Arge) Pj.arge_brut = Pj.arge_dv_mat_hes;
}

void AddInWholeCents(puantaj_record& sum, const puantaj_record& month) {
#define AMOUNT(name, column) \
    if (month.name != 0) sum.name += RoundAmount(month.name);
#define COUNT(name, column) sum.name += month.name;
#define FLAG(name, column) sum.name |= month.name;
#include "module/engine/calculation/puantaj_record_fields.inc"
#undef AMOUNT
#undef COUNT
#undef FLAG
    for (const auto rate :
         {&puantaj_record::ssk_isci_oran, &puantaj_record::ssk_isvr_oran, &puantaj_record::iskaz_oran})
        if (month.*rate != 0) sum.*rate = month.*rate;
}

void ForEachPuantajField(const puantaj_record& Pj,
                         const std::function<void(const char* name, const Variant& value)>& visit) {
#define AMOUNT(name, column) visit(#name, Variant(Pj.name));
#define COUNT(name, column) visit(#name, Variant(Pj.name));
#define FLAG(name, column) visit(#name, Variant(Pj.name));
#include "module/engine/calculation/puantaj_record_fields.inc"
#undef AMOUNT
#undef COUNT
#undef FLAG
}
