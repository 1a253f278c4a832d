// Tells the host when a module opens and closes a dialog, such as the one for files. Meanwhile the host shows nothing
// of its own.

#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/thread_session.h"
#include "platform/controls/dialogs.h"
#include "platform/runtime/handles.h"

namespace {

[[maybe_unused]] const bool registered = [] {
    TCommonDialog::OnModalState = [](bool open) {
        if (ThreadSession && ObjectOf(ThreadSession->MainFormHandle())) NotifyHostWaitState(open);
    };
    return true;
}();

}  // namespace
