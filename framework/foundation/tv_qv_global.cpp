#include "framework/foundation/tv_qv_global.h"

#include "framework/foundation/bridge_records.h"
#include "framework/foundation/custom_prm.h"
#include "framework/foundation/type_library.h"
#include "platform/runtime/exceptions.h"

namespace {

constexpr QStringView BasisClassId = u"{8BB15F6F-040D-4031-8967-89449C9A6092}";
const TypeLibraryEntry basisClass(BridgeLibraryId, BasisClassId);

Variant ToVariant(const QString& value) { return value; }
Variant ToVariant(const Variant& value) { return value; }
Variant ToVariant(double value) { return Variant::Date(value); }
template <std::integral T>
Variant ToVariant(T value) {
    return int(value);
}

template <class T>
T FromVariant(const Variant& value) {
    if constexpr (std::is_same_v<T, QString>)
        return value.ToText();
    else if constexpr (std::is_same_v<T, Variant>)
        return value;
    else if constexpr (std::is_floating_point_v<T>)
        return value.ToDate();
    else
        return T(value.ToInt());
}

}  // namespace

TTvQvGlobal::TTvQvGlobal()
    : TBasisAutoIntfObject(BridgeTypeLibrary, BasisClassId, BridgeLibraryId),
      accountRecord_(std::make_shared<TAccountRecord>()),
      approvedVersion_(std::make_shared<TApprovedVersion>()),
      customParams_(std::make_shared<TCustomPrm>()) {}

TTvQvGlobal::~TTvQvGlobal() = default;

Variant TTvQvGlobal::Get_Unsupported() const { throw Exception(u"Invalid property for Trevaloner - Quorvan bridge"_s); }

const AutomationMembers& TTvQvGlobal::Members() const {
    static const AutomationMembers members = [] {
        MembersOf<TTvQvGlobal> all(u"IQvBasisClass"_s);
#define QV_PROPERTY(Name, Type)                                                     \
    all.Property(                                                                   \
        u## #Name##_s, [](auto& global) { return ToVariant(global.Get_##Name()); }, \
        [](auto& global, const Variant& value) { global.Set_##Name(FromVariant<Type>(value)); });
#define QV_FLAG(Name) QV_PROPERTY(Name, qint16)
#include "framework/foundation/qv_basis_properties.inc"
        return all;
    }();
    return members;
}
