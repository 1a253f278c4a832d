#include "module/sgk_online/employment/frm_toplu_cikis_ebildirge.h"

#include "framework/data/xquery.h"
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
    const std::vector<zelSrvEmpOutRec> exits = ReadExits(selection);
    QStringList lines = Deliver(exits, SendEmploymentExits, u"IstenCikis"_s);
    // Who left before has no payroll any more from which his last two months could be stated.
    if (exits.empty())
        lines.append(
            u"Burada yalnız %1 içinde ayrılanlar bildirilir. Daha önce ayrılanları süresi geçmeden SGK'nın "
            "sayfasından bildiriniz."_s.arg(selection.month.Caption()));
    return lines + leftOut;
}

#include "moc_frm_toplu_cikis_ebildirge.cpp"
