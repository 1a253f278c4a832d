#include "module/sgk_online/employment/frm_toplu_cikis_ebildirge.h"

#include "module/sgk_online/declarations.h"

#include "module/sgk_online/employment/frm_toplu_cikis_ebildirge.form.inc"

namespace {
const ProgramForm<TFrmTopluCikisEBildirge> registration;
}

void TFrmTopluCikisEBildirge::KolayKisitlar() {
    constexpr int exitDateText = 594;
    const QString& cards = stquery->TableName;
    Rapor_bazinda_kisitlar[0] = {quint8(CikisTarIndex), IsAtMost, LastDay(cards), true, true, exitDateText};
    Rapor_bazinda_kisitlar[1] = {quint8(CikisTarIndex), IsAtLeast, FirstDay(cards), true, true, exitDateText};
    TTopluBildirgeForm::KolayKisitlar();
}

QStringList TFrmTopluCikisEBildirge::Declare(const EmploymentSelection& selection) {
    const QStringList leftOut = NotesOnCompaniesInOtherMonths(selection.month, selection.cards);
    return Deliver(ReadExits(selection), SendEmploymentExits, u"IstenCikis"_s) + leftOut;
}

#include "moc_frm_toplu_cikis_ebildirge.cpp"
