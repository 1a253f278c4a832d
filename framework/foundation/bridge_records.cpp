#include "framework/foundation/bridge_records.h"

#include "framework/foundation/type_library.h"
#include "platform/runtime/exceptions.h"

namespace {

constexpr QStringView ApprovedVersionId = u"{EE1E8201-7964-4830-86A4-5BF9CF58F37F}";
constexpr QStringView AccountRecordId = u"{3A8BA879-5869-4BC4-B053-A8D3F9F3243E}";
const TypeLibraryEntry approvedVersion(BridgeLibraryId, ApprovedVersionId);
const TypeLibraryEntry accountRecord(BridgeLibraryId, AccountRecordId);

}  // namespace

TApprovedVersion::TApprovedVersion() : TBasisAutoIntfObject(BridgeTypeLibrary, ApprovedVersionId, BridgeLibraryId) {}

const AutomationMembers& TApprovedVersion::Members() const {
    static const AutomationMembers members =
        MembersOf<TApprovedVersion>(u"IApprovedVersion"_s)
            .Property(u"Major"_s, &TApprovedVersion::Get_Major, &TApprovedVersion::Set_Major)
            .Property(u"Minor"_s, &TApprovedVersion::Get_Minor, &TApprovedVersion::Set_Minor)
            .Property(u"Release"_s, &TApprovedVersion::Get_Release, &TApprovedVersion::Set_Release);
    return members;
}

TAccountRecord::TAccountRecord() : TBasisAutoIntfObject(BridgeTypeLibrary, AccountRecordId, BridgeLibraryId) {}

qint8 TAccountRecord::Get_Levels(int level) const {
    return level >= 1 && level <= MaxLevels ? lengths_[size_t(level - 1)] : qint8(0);
}

void TAccountRecord::Set_Levels(int level, qint8 length) {
    if (level < 1 || level > MaxLevels) throw EListError(u"Hatalı sıra numarası."_s);
    lengths_[size_t(level - 1)] = length;
}

const AutomationMembers& TAccountRecord::Members() const {
    static const AutomationMembers members =
        MembersOf<TAccountRecord>(u"IAccountRecord"_s)
            .Property(
                u"FixAccCodeLevel"_s, [](auto& record) { return record.Get_FixAccCodeLevel() != 0; },
                [](auto& record, const Variant& value) { record.Set_FixAccCodeLevel(value.ToBool() ? -1 : 0); })
            .Property(u"AccCodeLevelCount"_s, &TAccountRecord::Get_AccCodeLevelCount,
                      &TAccountRecord::Set_AccCodeLevelCount)
            .Item(u"Levels"_s, &TAccountRecord::Get_Levels, &TAccountRecord::Set_Levels);
    return members;
}
