#include "framework/foundation/bridge_command.h"

#include "framework/foundation/bridge_records.h"
#include "framework/foundation/session_data.h"
#include "framework/foundation/thread_session.h"
#include "framework/foundation/type_library.h"

namespace {

constexpr QStringView BridgeCommandId = u"{77147CEE-48B5-46C3-9579-2080CE5BFB26}";
const TypeLibraryEntry entry(BridgeLibraryId, BridgeCommandId);

}  // namespace

TBridgeCommand::TBridgeCommand() : TBasisAutoIntfObject(BridgeTypeLibrary, BridgeCommandId, BridgeLibraryId) {}

std::shared_ptr<IBridgeCommand> TBridgeCommand::GetNewBridgeCommand() {
    return IsBridgeActive() ? ThreadBridgeGlobal->NewBridgeCommand() : std::make_shared<TBridgeCommand>();
}

void TBridgeCommand::Execute() { ExecuteStatement(text_); }

const AutomationMembers& TBridgeCommand::Members() const {
    static const AutomationMembers members =
        MembersOf<TBridgeCommand>(u"IBridgeCommand"_s)
            .Method(u"Execute"_s, &TBridgeCommand::Execute)
            .Property(u"CommandText"_s, &TBridgeCommand::Get_CommandText, &TBridgeCommand::Set_CommandText);
    return members;
}
