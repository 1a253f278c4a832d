// The host shows nothing of its own while a module waits for a file dialog.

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
