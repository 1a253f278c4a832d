/*
 * Turns a missing right to insert, change or delete a month's records into a warning.
 */
#include "module/period/period_rights.h"

#include "framework/foundation/messages.h"

void DemandRight(ChangeKind kind, const CompanyMonth& month) {
    // Stays alive to the end of the function, so the right is checked within the month's company.
    const InCompany visit(month.company);
    if (RunningProgramMay(kind, month.year, month.month)) return;
    const QString what = kind == ChangeKind::Insert   ? u"ekleme"_s
                         : kind == ChangeKind::Change ? u"değiştirme"_s
                                                      : u"silme"_s;
    RaiseWarning(u"Bu işlem için %1 işyerinde %2 ayında kayıt %3 yetkiniz yok. Sistem yöneticinize başvurunuz."_s.arg(
        month.company, month.Caption(), what));
}
