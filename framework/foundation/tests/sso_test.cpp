#include <gmock/gmock.h>

#include "framework/foundation/basis_class.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/sso_ctrl.h"
#include "framework/foundation/thread_session.h"
#include "platform/libraries/outside_libraries.h"
#include "platform/runtime/exceptions.h"
#include "tests/support/printers.h"
#include "tests/support/temporary_home.h"

using testing::ElementsAre;

namespace {

// Records the method numbers of the calls that log a user on or off.
struct Service : IUserService {
    using Result = SsoLoginResult;
    Result RecordCall(int operation) {
        calledMethods.push_back(operation);
        if (fails) throw EOSError(u"servis yok"_s);
        return result;
    }
    Result OpenSession() override { return RecordCall(1); }
    void Logoff() override { RecordCall(3); }
    Result ProgramLogin() override { return RecordCall(4); }
    void SetApplicationId(int) override {}
    Result SaveUser(Text, Text, Text, int first, int) override { return {.Status = first}; }
    Result OldSessionLogin(Text, int) override { return RecordCall(7); }
    int CountUsersNamed(Text) override { return 1; }
    int CountUsers() override { return 1; }
    Result OldLogin(Text, Text) override { return RecordCall(12); }
    Result ServerLogin(Text, Text, Text, Details) override { return RecordCall(13); }
    void LogoffFrom(Text, int) override { RecordCall(14); }
    QString ChangePassword(int, Text) override { return {}; }
    Result ServerTokenLogin(Text, Text user, Text, bool, int, int) override { return {user}; }
    TRegInfo TokenDetails(Text) override { return {u"JETONUN"_s}; }
    Result AppLogin(Text, Text, Text) override { return RecordCall(22); }
    Result AppSessionLogin(Text, int, int) override { return RecordCall(23); }
    int RemoveAppLogin(Text) override { return RecordCall(24).Status; }
    TSsoUserType UserType(Text, Text) override { return type; }
    int RemoveOldLogins(Text) override { return 0; }
    Result SessionLogin(Text, int, Details) override { return RecordCall(29); }
    Result Login(Text, Text, Details) override { return RecordCall(30); }
    QString RestAddress() override { return u"//sso.firma:8443"_s; }
    QString FileVersion() override { return {}; }
    int UserId(Text) override { return 0; }
    SsoAnswer<TRegInfo> RegInfo() override { return {{u"X"_s}, 1}; }
    Result IdmLogin(Text, Text, Details) override { return RecordCall(36); }
    Result IdmSessionLogin(Text, Text, Details) override { return RecordCall(37); }
    Result IdmServerLogin(Text, Text, Text, Details) override { return RecordCall(38); }
    Result IdmServerTokenLogin(Text user, Text, Text, bool, int, int) override { return {user}; }
    Result IdmAppLogin(Text, Text, Text) override { return RecordCall(40); }
    SsoAnswer<SsoIdentitySettings> IdentitySettings() override { return {{}, 1}; }
    QString UserName(int) override { return {}; }

    Result result{u"AYŞE"_s, u"jeton-123"_s, 7, 0, u"söz"_s};
    TSsoUserType type = SsoUserForStandard;
    bool fails = false;
    std::vector<int> calledMethods;
};

struct SingleSignOn : testing::Test {
    SingleSignOn() {
        library.Export<CoUserService::CreateExport>("CreateUserService", [this] { return service; });
    }

    const TemporaryHome home;
    const std::unique_ptr<TBasisClass> session = CreateSession(npMirvalen);
    std::shared_ptr<Service> service = std::make_shared<Service>();
    OfferedLibrary library{CoUserService::Library.toString()};
    int user = 0;
    QString message;
};

TEST_F(SingleSignOn, LoginStatusDecidesUserAndMessage) {
    TSsoCtrl client(2);
    EXPECT_EQ(client.LoggedUserName(), u"AYŞE");
    const std::tuple<int, int, int, QString> cases[] = {
        {0, 0, 7, u"söz"_s}, {1, 0, 7, u"söz"_s},    {17, 17, 7, {}},  {20, 20, -1, u"söz"_s},
        {3, 3, -1, {}},      {22, 22, -1, u"söz"_s}, {256, 2, -1, {}},
    };
    for (const auto& [status, answer, id, text] : cases) {
        service->result.Status = status;
        message.clear();
        EXPECT_EQ(client.Login({}, {}, user, message), answer);
        EXPECT_EQ(std::pair(user, message), std::pair(id, text)) << status;
        EXPECT_EQ(client.SSOToken().isEmpty(), answer != 0) << status;
    }
    EXPECT_NE(client.LoginWithCurrentSession({}, 0, message), 0);
    EXPECT_NE(client.CheckOpenSession(user, message), 0);
}

TEST_F(SingleSignOn, UserTypeDecidesServiceCalls) {
    for (const TSsoUserType type : {SsoUserForWeb, SsoUserforApp}) {
        service->type = type;
        TSsoCtrl client(2);
        client.Login({}, {}, user, message);
        client.IDMNewLogin({}, {}, user, message);
        client.LoginWithCurrentSession({}, 0, message);
        client.Logoff();
        client.Logoff({}, 2);
    }
    EXPECT_THAT(service->calledMethods, ElementsAre(1, 12, 36, 7, 3, 14, 1, 22, 40, 23, 24, 24));
}

TEST_F(SingleSignOn, TokenLoginUsesUserOfToken) {
    EXPECT_TRUE(TSsoCtrl(23).CheckLoginToProgram());
    EXPECT_TRUE(service->calledMethods.empty());

    TSsoCtrl client(2);
    EXPECT_EQ(client.AddZelOpenxLogin(u"j"_s, u"ALİ"_s, {}, true, {}).UserName, u"JETONUN");
    EXPECT_EQ(client.IDMAddZelOpenXLogin(u"j"_s, u"ALİ"_s, {}, true, {}).UserName, u"ALİ");
    EXPECT_EQ(client.SaveUser({}, {}, {}, 4, 5), 5);
    SsoIdentitySettings settings{.Url = u"eski"_s};
    client.GetIDMSettings(settings);
    EXPECT_EQ(settings.Url, u"eski");
    service->result.UserId = 0;
    EXPECT_FALSE(client.CheckLoginToProgram());
    service->fails = true;
    EXPECT_EQ(client.CheckOpenSession(user, message), 2);
    EXPECT_EQ(user, -1);
}

TEST_F(SingleSignOn, NotificationHostIsServiceHostOrDatabaseServer) {
    session->SetServerName(u"SUNUCU"_s);
    EXPECT_EQ(GetNotificationHost(), u"SSO.FIRMA");
    service = nullptr;
    EXPECT_EQ(GetNotificationHost(), u"SUNUCU");
    EXPECT_THROW(ZelClnt::SsoCheckUserSession({}, {}, 1, 2), Exception) << "without the library no session holds";
}

}  // namespace
