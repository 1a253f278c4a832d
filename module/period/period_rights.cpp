#include "module/period/period_rights.h"

#include "framework/foundation/messages.h"
#include "module/common/running_rights.h"

UserOperation ChangeOrInsertRight() { return UserMay(InsertOperation) ? InsertOperation : EditOperation; }

void DemandRight(ChangeKind kind, const YearMonth& month) {
    if (RunningProgramMay(kind, month.year, month.month)) return;
    const QString what = kind == ChangeKind::Insert   ? u"ekleme"_s
                         : kind == ChangeKind::Change ? u"değiştirme"_s
                                                      : u"silme"_s;
    RaiseWarning(u"Bu işlem için %1 ayında kayıt %2 yetkiniz olmalıdır."_s.arg(month.Caption(), what));
}
