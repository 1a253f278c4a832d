#include "framework/script/core_objects.h"

#include <cmath>

#include "framework/data/conn_transactions.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/calendar.h"
#include "framework/foundation/date_routines.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/type_library.h"
#include "framework/script/core_call.h"
#include "framework/script/core_email.h"
#include "framework/script/core_script.h"
#include "framework/script/core_sms.h"
#include "framework/script/graphics_objects.h"
#include "framework/data/zel_com_query.h"
#include "framework/services/settings_store.h"
#include "platform/runtime/clock.h"

namespace {

constexpr QStringView CoreId = u"{B54A7C73-32BD-4C63-B839-C4DF88C82513}";
constexpr QStringView DBId = u"{2A75B07E-60AB-46E9-B0D1-512131146D88}";
constexpr QStringView DateId = u"{F43474E5-19E2-49A4-B03F-F23ABD2B0466}";
constexpr QStringView LocalizationId = u"{1E665445-B268-4B63-87F5-BC22C319593C}";
const TypeLibraryEntry entries[] = {
    {ComponentLibraryId, CoreId},
    {ComponentLibraryId, DBId},
    {ComponentLibraryId, DateId},
    {ComponentLibraryId, LocalizationId},
};

template <class Library>
std::shared_ptr<Library> CreateLibrary(ZelvarCore& core) {
    return std::make_shared<Library>(core.StackGlobal());
}

}  // namespace

CoreObject::CoreObject(std::shared_ptr<IStackGlobal> BSG, QStringView interfaceId)
    : TBasisAutoIntfObject(ComponentTypeLibrary, interfaceId, ComponentLibraryId), FBSG(std::move(BSG)) {}

ZelvarCore::ZelvarCore(std::shared_ptr<IStackGlobal> BSG) : CoreObject(std::move(BSG), CoreId) {}

const AutomationMembers& ZelvarCore::Members() const {
    static const AutomationMembers members =
        MembersOf<ZelvarCore>(u"ICore"_s)
            .Property(u"ZelLibWin32"_s, CreateLibrary<ZelvarCoreWin32>)
            .Property(u"ZelLibDB"_s, CreateLibrary<ZelvarCoreDB>)
            .Property(u"ZelLibDate"_s, CreateLibrary<ZelvarCoreDate>)
            .Property(u"ZelLibScript"_s, [](ZelvarCore& core) { return CreateCoreScript(core.StackGlobal()); })
            .Property(u"ZelLibEMail"_s, CreateLibrary<ZelvarCoreEMail>)
            .Property(u"ZelLibSession"_s, CreateLibrary<ZelvarCoreSession>)
            .Property(u"ZelLibRegistry"_s, [](ZelvarCore& core) { return CreateZelvarRegistry(core.StackGlobal()); })
            .Property(u"ZelLibGraph"_s, CallInSession(+[] { return std::make_shared<TZelGraphUtil>(); }))
            .Property(u"ZelLibLocalizationConvert"_s, CreateLibrary<ZelvarCoreLocalizationConvert>)
            .Method(u"ZelLibSMS"_s, [](ZelvarCore& core, const QString& reference, const Variant& begin,
                                       const Variant& /*end*/) {
                return std::make_shared<ZelvarCoreSMS>(core.StackGlobal(), reference, ToScriptDate(begin), false);
            });
    return members;
}

ZelvarCoreDB::ZelvarCoreDB(std::shared_ptr<IStackGlobal> BSG) : CoreObject(std::move(BSG), DBId) {}

const AutomationMembers& ZelvarCoreDB::Members() const {
    static const AutomationMembers members =
        MembersOf<ZelvarCoreDB>(u"ICoreDB"_s)
            .Method(u"DBDateStr"_s, CallInSession(+[](const Variant& date) { return DateToDBStr(ToScriptDate(date)); }))
            .Method(u"DBFloatStr"_s, CallInSession(FloatToDisplayStr))
            .Method(u"Trnk"_s, CallInSession(+[](const QString& text) { return QuotedSQLStr(text); }))
            .Method(u"DBNull"_s, CallInSession(GetIsNullFunc))
            .Method(u"DBNullConstant"_s, CallInSession(GetNullSQL))
            .Method(u"CrossDBTableName"_s, CallInSession(GetCrossDBTableName))
            .Method(u"OperationLog"_s, CallInSession(+[](const QString& table, const QString& text) {
                        return WriteInternalLog(table.trimmed() + u"-NC"_s, text);
                    }))
            .Method(u"GetNewQuery"_s, [](ZelvarCoreDB& library) {
                return std::make_shared<TZelComQuery>(static_cast<TComponent*>(nullptr), library.StackGlobal());
            });
    return members;
}

ZelvarCoreDate::ZelvarCoreDate(std::shared_ptr<IStackGlobal> BSG) : CoreObject(std::move(BSG), DateId) {}

const AutomationMembers& ZelvarCoreDate::Members() const {
    static const AutomationMembers members =
        MembersOf<ZelvarCoreDate>(u"ICoreDate"_s)
            .Method(u"MaliBaslangicTarihi"_s,
                    CallInSession(+[](int month) { return Variant::Date(LocalMonthStartDate(month)); }))
            .Method(u"MaliBitisTarihi"_s,
                    CallInSession(+[](int month) { return Variant::Date(LocalMonthEndDate(month)); }))
            .Method(u"AyinSonGunu"_s,
                    [](ZelvarCoreDate&, const Variant& date) { return DaysInMonthOf(ToScriptDate(date)); })
            .Method(u"DakikaBul"_s,
                    [](ZelvarCoreDate&, const Variant& later, const Variant& earlier) {
                        return MinutesBetween(ToScriptDate(later), ToScriptDate(earlier));
                    })
            .Method(u"SistemTarihi"_s, [](ZelvarCoreDate&) { return Variant::Date(Today()); })
            .Method(u"SistemSaati"_s, [](ZelvarCoreDate&) { return Variant::Date(std::fmod(Now(), 1.0)); })
            .Method(u"Gun"_s, [](ZelvarCoreDate&, const Variant& date) { return GetDayOfDate(ToScriptDate(date)); })
            .Method(u"Ay"_s, [](ZelvarCoreDate&, const Variant& date) { return GetMonthOfDate(ToScriptDate(date)); })
            .Method(u"Yil"_s, [](ZelvarCoreDate&, const Variant& date) { return GetYearOfDate(ToScriptDate(date)); });
    return members;
}

ZelvarCoreLocalizationConvert::ZelvarCoreLocalizationConvert(std::shared_ptr<IStackGlobal> BSG)
    : CoreObject(std::move(BSG), LocalizationId) {}

const AutomationMembers& ZelvarCoreLocalizationConvert::Members() const {
    using Convert = LocalizationConvert;
    static const AutomationMembers members =
        MembersOf<ZelvarCoreLocalizationConvert>(u"ICoreLocalizationConvert"_s)
            .Method(u"StrDateToStrFarsi"_s, CallInSession(Convert::StrDateToStrFarsi))
            .Method(u"StrFarsiToDate"_s,
                    CallInSession(+[](const QString& text) { return Variant::Date(Convert::StrFarsiToDate(text)); }))
            .Method(u"CanBeFarsiDate"_s, CallInSession(Convert::CanBeFarsiDate))
            .Method(u"DateToLocalStr"_s,
                    CallInSession(+[](const Variant& date) { return Convert::DateToLocalStr(ToScriptDate(date)); }))
            .Method(u"DateToDBMonth"_s,
                    CallInSession(+[](const Variant& date) { return Convert::DateToDBMonth(ToScriptDate(date)); }))
            .Method(u"DBMonthToFarsiMonth"_s, CallInSession(Convert::DBMonthToFarsiMonth))
            .Method(u"FarsiMonthToDBMonth"_s, CallInSession(Convert::FarsiMonthToDBMonth))
            .Method(u"FarsiDateToDBMonth"_s, CallInSession(Convert::FarsiDateToDBMonth));
    return members;
}
