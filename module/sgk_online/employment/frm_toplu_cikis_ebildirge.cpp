#include "module/sgk_online/employment/frm_toplu_cikis_ebildirge.h"

#include "framework/foundation/sql_dialect.h"
#include "module/sgk_online/declarations.h"

#include "module/sgk_online/employment/frm_toplu_cikis_ebildirge.form.inc"

namespace {
const ProgramForm<TFrmTopluCikisEBildirge> registration;
}

void TFrmTopluCikisEBildirge::FormShow(TObject* Sender) {
    constexpr int exitDateText = 594;
    TTopluBildirgeForm::FormShow(Sender);
    Rapor_bazinda_kisitlar[0] = {
        quint8(CikisTarIndex), IsAtMost, DateToSQL(false, LastDayOfPeriod(*sirket)), true, true, exitDateText};
    Rapor_bazinda_kisitlar[1] = {
        quint8(CikisTarIndex), IsAtLeast, DateToSQL(false, FirstDayOfPeriod(*sirket)), true, true, exitDateText};
}

QStringList TFrmTopluCikisEBildirge::Declare(const EmploymentSelection& selection) {
    const QStringList leftOut = NotesOnCompaniesInOtherMonths(selection.month, selection.cards);
    return Deliver(ReadExits(selection), SendEmploymentExits, u"IstenCikis"_s) + leftOut;
}

#include "moc_frm_toplu_cikis_ebildirge.cpp"
