#include "module/sgk_online/employment/frm_toplu_cikis_ebildirge.h"

#include "module/common/employee_list.h"
#include "module/common/other_months.h"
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
    QStringList notes = NotesOnCompaniesInOtherMonths(selection.month, selection.cardsSql);
    const std::vector<zelSrvEmpOutRec> exits = ReadExits(selection);
    QStringList withoutCard;
    for (const zelSrvEmpOutRec& exit : exits)
        if (exit.previous.lacksLedgerCard) withoutCard.append(exit.sicilNo);
    if (!withoutCard.isEmpty())
        notes.append(
            u"Şu personelin %1 kartoteksi yok, o ayki kazancı dosyaya 0,00 yazıldı: %2. Kartoteksini 25 "
            "numaralı programda giriniz."_s.arg(selection.month.Shifted(-1).Caption(), EmployeeListText(withoutCard)));
    return WriteOrSend(exits, SendEmploymentExits, u"IstenCikis"_s) + notes;
}

#include "moc_frm_toplu_cikis_ebildirge.cpp"
