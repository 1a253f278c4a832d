#include "module/period/period_rights.h"

#include "framework/foundation/messages.h"

UserOperation ChangeOrInsertRight() {
    constexpr int running = -1;
    return CheckUserRight(running, running, InsertOperation, EmptyDate, false, false, {}) ? InsertOperation
                                                                                          : EditOperation;
}

void DemandRight(ChangeKind kind, const YearMonth& month) {
    if (RunningProgramMay(kind, month.year, month.month)) return;
    const QString what = kind == ChangeKind::Insert   ? u"ekleme"_s
                         : kind == ChangeKind::Change ? u"değiştirme"_s
                                                      : u"silme"_s;
    RaiseWarning(u"Bu işlem için %1 ayında kayıt %2 yetkiniz olmalıdır."_s.arg(month.Caption(), what));
}
