#include "framework/foundation/basis_class.h"

#include <gtest/gtest.h>

#include <QPointer>
#include <thread>

#include "framework/foundation/custom_prm.h"
#include "framework/foundation/thread_session.h"
#include "framework/foundation/tv_qv_global.h"
#include "platform/runtime/clock.h"
#include "platform/runtime/exceptions.h"
#include "platform/runtime/string_list.h"
#include "tests/support/printers.h"

namespace {

struct HostBridge : IQvGlobal {
    std::shared_ptr<IQvNumberFormats> Get_NumberFormats() const override { return nullptr; }
    std::shared_ptr<IQvRights> Get_Rights() const override { return nullptr; }
    std::shared_ptr<IQvBasisClass> Get_BasisClass() const override { return nullptr; }
    QString Get_Text(int textNo, int moduleNo) const override { return u"%1/%2"_s.arg(moduleNo).arg(textNo); }
    std::shared_ptr<IBridgeCommand> NewBridgeCommand() const override { return nullptr; }
};

// The session, rights and host services of the thread, to compare before and after.
auto ThreadState() { return std::tuple(ThreadSession, ThreadRightsTree, ThreadBridgeGlobal); }

// The session of a host with an unknown product line.
struct StrangeSession : TBasisClass {
    QString GetSGProviderClassName() const override { return u"TUnknownProvider"_s; }
};

class ThreadSessions : public testing::Test {
protected:
    void TearDown() override { ActivateDataGlobal(*MakeDataGlobal(nullptr, nullptr, 0, nullptr)); }
};

}  // namespace

TEST_F(ThreadSessions, EachThreadUsesSessionAttachedToIt) {
    const auto bridge = std::make_shared<HostBridge>();
    const auto first = CreateSession(npMirvalen);
    const auto second = CreateSession(npMirvalen);
    AttachHostSession(*MakeDataGlobal(first.get(), nullptr, 0, bridge));
    EXPECT_TRUE(IsBridgeActive());

    std::thread([&] {
        EXPECT_EQ(ThreadSession, nullptr);
        EXPECT_FALSE(IsBridgeActive());
        EXPECT_EQ(GetDataGlobal()->GetModulHandle(), 0u);
        EXPECT_THROW(Session(), Exception);

        AttachHostSession(*MakeDataGlobal(second.get(), nullptr, 0, nullptr));
        Session().SetZelvar_Program(1428);
        EXPECT_EQ(ThreadSession, second.get());
    }).join();
    EXPECT_EQ(ThreadSession, first.get());
    EXPECT_EQ(first->Zelvar_Program(), 0);
    EXPECT_EQ(second->Zelvar_Program(), 1428);

    // Attaching another session replaces the first one and releases its host services.
    AttachHostSession(*MakeDataGlobal(second.get(), nullptr, 0, nullptr));
    EXPECT_EQ(ThreadSession, second.get());
    EXPECT_EQ(bridge.use_count(), 1);
}

TEST_F(ThreadSessions, AttachingUnknownProductLineKeepsThreadSession) {
    const auto strange = CreateSession<StrangeSession>(npYedek2);
    const auto session = CreateSession(npMirvalen);
    EXPECT_THROW(AttachHostSession(*MakeDataGlobal(strange.get(), nullptr, 0, nullptr)), EClassNotFound);
    EXPECT_EQ(ThreadSession, session.get());
}

TEST_F(ThreadSessions, WorkerGetsItsOwnSessionBackAfterError) {
    const auto session = CreateSession(npMirvalen);
    const auto own = CreateSession(npMirvalen);
    const auto bridge = std::make_shared<HostBridge>();
    AttachHostSession(*MakeDataGlobal(session.get(), nullptr, 0, bridge));
    const auto outer = ActivateByClassName(*session);
    const auto inner = GetThreadStackGlobal();

    std::thread([&] {
        AttachHostSession(*MakeDataGlobal(own.get(), nullptr, 0, nullptr));
        const auto before = ThreadState();
        EXPECT_THROW(RunInStackGlobal(*outer,
                                      [&] {
                                          EXPECT_EQ(ThreadSession, session.get());
                                          EXPECT_EQ(ThreadBridgeGlobal, bridge);
                                          RunInStackGlobal(*inner, [&] { EXPECT_EQ(ThreadSession, session.get()); });
                                          throw Exception(u"İş yarıda kaldı"_s);
                                      }),
                     Exception);
        EXPECT_EQ(ThreadState(), before);
        EXPECT_THROW(outer->LeaveIPSBlock(), EListError);
        EXPECT_EQ(ThreadState(), before);
    }).join();
}

TEST_F(ThreadSessions, DestroyedSessionIsRemovedFromThread) {
    auto first = CreateSession(npMirvalen);
    auto second = CreateSession(npMirvalen);
    first.reset();
    EXPECT_EQ(ThreadSession, second.get());
    second.reset();
    EXPECT_EQ(ThreadSession, nullptr);
}

TEST(Session, HostAndModuleShareProperties) {
    const auto shared = std::make_shared<TTvQvGlobal>();
    const auto host = CreateSession(npMirvalen, shared);
    const auto module = CreateSession(npMirvalen, shared);
    EXPECT_TRUE(module->QvGlobalActive());

    host->SetZelvar_User_Name(u"AYŞE"_s);
    host->SetLog_Tutulacak(u'E');
    host->SetAdminMi(true);
    host->SetDataBaseType(dtOracle);
    host->SetDovizli_Muhasebe(u'T');
    host->OnayliVer().SetMajor(3);
    host->OnayliVer().SetRelease(10);
    host->Muh_Ozel().Set_Seviyeler(3, 4);
    EXPECT_EQ(module->Zelvar_User_Name(), u"AYŞE");
    EXPECT_EQ(module->Log_Tutulacak(), u'E');
    EXPECT_TRUE(module->AdminMi());
    EXPECT_EQ(module->DataBaseType(), dtOracle);
    EXPECT_EQ(module->Dovizli_Muhasebe(), u'T');
    EXPECT_TRUE(module->Ver302());
    EXPECT_EQ(module->Muh_Ozel().Get_Seviyeler(3), 4);

    host->SetLog_Tutulacak(u'e');
    EXPECT_EQ(module->Log_Tutulacak(), u'H');
    host->OnayliVer().SetMajor(2);
    EXPECT_FALSE(module->Ver302());
}

TEST(Session, SecurityLevelEnablesRowAndColumnSecurity) {
    const auto session = CreateSession(npMirvalen);
    const struct {
        QChar written, read;
        bool byRow, byColumn;
    } cases[] = {
        {u'h', u'H', false, false}, {u'1', u'1', true, false}, {u'2', u'2', false, true}, {u'3', u'3', true, true}};
    for (const auto& [written, read, byRow, byColumn] : cases) {
        session->SetIleriGuvenlikSistemi(written);
        EXPECT_EQ(session->IleriGuvenlikSistemi(), read);
        EXPECT_EQ(session->SatBazGuvenlik(), byRow);
        EXPECT_EQ(session->KolBazGuenlik(), byColumn);
    }
    EXPECT_THROW(session->SetIleriGuvenlikSistemi(u'X'), EConvertError);
}

TEST(Session, LockedProgramNumberStaysUnchanged) {
    const auto session = CreateSession(npMirvalen);
    session->SetZelvar_Program(1);
    session->LockModProgNumbers();
    session->SetZelvar_Program(2);
    EXPECT_EQ(session->Zelvar_Program(), 1);
    session->UnLockModProgNumbers();
    session->SetZelvar_Program(2);
    EXPECT_EQ(session->Zelvar_Program(), 2);
}

TEST(Session, EntryDateSetOnEarlierDayIsReported) {
    const auto session = CreateSession(npMirvalen);
    std::vector<int> days;
    session->OnAutoEntTarDegis = [&](int delta) {
        days.push_back(delta);
        session->Ent_Kayit_Tar();  // must not call this handler again
    };
    const TDateTime date = EncodeDate(2023, 5, 31);
    {
        const FrozenClock before(date + 0.99);
        session->SetEnt_Kayit_Tar(date);
        EXPECT_EQ(session->Ent_Kayit_Tar(), date);
        EXPECT_TRUE(days.empty());
    }
    const FrozenClock after(date + 1.01);
    EXPECT_EQ(session->Ent_Kayit_Tar(), date);
    EXPECT_EQ(days, std::vector{-1});
}

TEST(Session, ReplacedInternalObjectIsDeleted) {
    const auto session = CreateSession(npMirvalen);
    EXPECT_EQ(session->GetInternalObject(u"LIST"_s), nullptr);
    const auto addList = [&] {
        auto list = std::make_unique<TStringList>();
        QPointer<TObject> pointer(list.get());
        session->SetInternalObject(u"LIST"_s, std::move(list));
        return pointer;
    };
    const auto first = addList();
    EXPECT_EQ(session->GetInternalObject(u"LIST"_s), first);
    const auto second = addList();
    EXPECT_FALSE(first);
    EXPECT_EQ(session->GetInternalObject(u"LIST"_s), second);
    session->PrgParam()->LoadPrgItems();
    EXPECT_FALSE(second);
    EXPECT_EQ(session->GetInternalObject(u"LIST"_s), nullptr);
}

TEST(SessionInterface, PropertiesReturnWrittenValues) {
    TTvQvGlobal global;
    EXPECT_EQ(global.Get_ZelvarUser(), 0);
    EXPECT_TRUE(global.Get_TblWhrFNValue().IsEmpty());
    global.Set_AdminMi(1);
    global.Set_LogActive(1);
    EXPECT_EQ(global.Get_AdminMi(), -1);
    EXPECT_EQ(global.Get_LogActive(), 1);
    global.Set_QvAppName(u"Masaüstü"_s);
    EXPECT_EQ(global.Get_QvAppName(), QString());
    EXPECT_THROW(global.Get_Unsupported(), Exception);

    Variant name[] = {u"ÇAĞLA LTD."_s};
    global.Invoke(global.FindMember(u"companyname"), AutomationObject::Access::Put, name);
    EXPECT_EQ(global.Get_CompanyName(), u"ÇAĞLA LTD.");
    EXPECT_EQ(global.Invoke(global.FindMember(u"AdminMi"), AutomationObject::Access::Get, {}).ToInt(), -1);
}

TEST(SpecialParameters, ValueIsFoundByGroupAndKey) {
    TCustomPrm params;
    params.AddPrgItem(u"G"_s, u"K"_s, u"12.5"_s);
    params.AddPrgItem(u"G"_s, u"K"_s, u"13"_s);
    EXPECT_EQ(params.FindGrpVal(u"G"_s, u"K"_s), -1);
    EXPECT_EQ(params.Get_GrpStrValue(u"G"_s, u"K"_s), u"12.5");
    EXPECT_EQ(params.Get_GrpDblVal(u"G"_s, u"K"_s), 12.5);
    EXPECT_EQ(params.Get_GrpStrValue(u"G"_s, u"X"_s), QString());
    EXPECT_THROW(params.Get_GrpIntVal(u"G"_s, u"X"_s), EConvertError);

    params.Set_Value(TOzelPrgParam::GroupKey(u"G"_s, u"K"_s), u"7"_s);
    EXPECT_EQ(params.Get_GrpIntVal(u"G"_s, u"K"_s), 7);
    params.Set_Value(u"NAME"_s, u"y"_s);
    EXPECT_EQ(params.Get_Count(), 2);
    EXPECT_EQ(params.Get_Groups(1) + params.Get_Keys(1), QString());
    EXPECT_EQ(params.Get_Value(u"NAME"_s), u"y");
}
