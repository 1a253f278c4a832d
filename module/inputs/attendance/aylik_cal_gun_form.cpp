#include "module/inputs/attendance/aylik_cal_gun_form.h"

#include "module/shell/table_editor_parts.h"

#include "module/inputs/attendance/aylik_cal_gun_form.form.inc"

namespace {

const ProgramForm<TfrmAylikCalGun> registration;

}  // namespace

void TfrmAylikCalGun::FormCreate(TObject*) {
    const CompanyMonth month = CompanyMonth::Current();
    nedtAy->SetText(month.Caption());
    EditTable({.source = dsAyCalgun,
               .select = Sql(u"SELECT * FROM AYCALGUN WHERE %1", month.ConditionOfAllParts()),
               .newRow = {{u"ISYERI"_s, month.company}, {u"YIL"_s, month.year}, {u"AY"_s, month.month}}});
}

// A month has only one row, so a second one is refused.
void TfrmAylikCalGun::xqAycalGunBeforeInsert(TObject*) {
    if (HasRow(Sql(u"SELECT AY FROM AYCALGUN WHERE %1", CompanyMonth::Current().ConditionOfAllParts())))
        RefuseQuietly(*dbnumCalGun,
                      u"Bu ayın çalışma günü zaten girilmiş. Yeni satır açmayınız, girilmiş sayıyı düzeltiniz."_s);
}

// Wages are divided by the number of working days, so it cannot be 0.
void TfrmAylikCalGun::xqAycalGunBeforePost(TObject*) {
    if (Amount(*xqAycalGun, u"CALISMAGUNU") <= 0) Refuse(*dbnumCalGun, u"Çalışma günü sıfırdan büyük olmalı."_s);
}

#include "moc_aylik_cal_gun_form.cpp"
