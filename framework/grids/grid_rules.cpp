#include "framework/grids/grid_rules.h"

#include <QGuiApplication>

#include "framework/grids/grid_form.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/thread_session.h"
#include "platform/components/guarded.h"
#include "platform/controls/form.h"
#include "platform/controls/screen.h"
#include "platform/runtime/handles.h"

bool AreGridsThemed() { return ThreadSession && !ThreadSession->RightToLeft(); }

bool MayUsersAddColumns() {
    constexpr int payroll = 2;
    return !CurrentShiftState().ctrl && !(ThreadSession && ThreadSession->ZelvarPrgId() == payroll);
}

bool HandleColumnRule(TMessage& message, const std::function<void(int, bool, bool)>& apply) {
    constexpr int ruleMessage = 1101;
    if (message.Msg != ruleMessage) return false;
    message.Result = 1;
    try {
        if (const auto* rule = ObjectOf<TZFDRule>(qint32(message.WParam)))
            apply(rule->Column, rule->Enabled, rule->Visible);
    } catch (const Exception& error) {
        RaiseWarning(u"Form bazı güvenlik hatası\r\n"_s + error.Message());
    }
    return true;
}

void WatchFocus(TControl& grid, std::function<void(const TControl*)> focused) {
    const auto tell = [focused] {
        if (AreGridsThemed()) Guarded([&] { focused(Screen().ActiveControl()); });
    };
    QObject::connect(qGuiApp, &QGuiApplication::focusObjectChanged, &grid, tell, Qt::QueuedConnection);
}
