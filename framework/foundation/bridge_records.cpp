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
            .Property(
                u"Major"_s, [](auto& version) { return int(version.Get_Major()); },
                [](auto& version, const Variant& value) { version.Set_Major(quint16(value.ToInt())); })
            .Property(
                u"Minor"_s, [](auto& version) { return int(version.Get_Minor()); },
                [](auto& version, const Variant& value) { version.Set_Minor(quint16(value.ToInt())); })
            .Property(
                u"Release"_s, [](auto& version) { return int(version.Get_Release()); },
                [](auto& version, const Variant& value) { version.Set_Release(quint16(value.ToInt())); });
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
            .Property(
                u"AccCodeLevelCount"_s, [](auto& record) { return int(record.Get_AccCodeLevelCount()); },
                [](auto& record, const Variant& value) { record.Set_AccCodeLevelCount(qint8(value.ToInt())); })
            .Item(
                u"Levels"_s,
                [](auto& record, std::span<Variant> index) { return int(record.Get_Levels(int(index[0].ToInt()))); },
                [](auto& record, std::span<Variant> index, const Variant& value) {
                    record.Set_Levels(int(index[0].ToInt()), qint8(value.ToInt()));
                });
    return members;
}
