#include "module/sgk_online/employment/frm_toplu_giris_ebildirge.h"

#include "framework/data/xquery.h"

#include "module/sgk_online/employment/frm_toplu_giris_ebildirge.form.inc"

namespace {
const ProgramForm<TFrmTopluGirisEBildirge> registration;
}

void TFrmTopluGirisEBildirge::KolayKisitlar() {
    constexpr int entryDateText = 593;
    // An employee must be declared before his first day, so entries of next month are offered while this month is still
    // open.
    includesLaterEntries = true;
    Rapor_bazinda_kisitlar[0] = {quint8(GirisTarIndex), IsAtLeast, FirstDay(stquery->TableName), true, true,
                                 entryDateText};
    TTopluBildirgeForm::KolayKisitlar();
}

QStringList TFrmTopluGirisEBildirge::Declare(const EmploymentSelection& selection) {
    return WriteOrSend(ReadEntries(selection), SendEmploymentEntries, u"IseGiris"_s);
}

#include "moc_frm_toplu_giris_ebildirge.cpp"
