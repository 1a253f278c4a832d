#pragma once

#include "framework/foundation/sso_service.h"

// Logs users on and off at the single-sign-on service. Use an object only in the thread that created it.
// Login functions return 0 when the login succeeds, otherwise the service's status.
class TSsoCtrl {
public:
    using Text = const QString&;
    using Details = const SsoLoginDetails&;

    explicit TSsoCtrl(int Prog);  // uses the session that is already open on this workstation

    const QString& SSOToken() const { return FSSOToken; }
    const QString& LoggedUserName() const { return FLoggedUserName; }
    int ApplicationId() const { return FApplicationId; }
    void SetApplicationId(int applicationId);

    quint8 Login(Text userName, Text password, int& userId, QString& message, Details details = {});
    quint8 IDMNewLogin(Text userName, Text password, int& userId, QString& message, Details details = {});
    quint8 LoginWithDomainName(int& userId, QString& message);
    // These two return the service's status unchanged. The other logins turn 1 into 0.
    quint8 LoginWithCurrentSession(Text userName, int number, QString& message, Details details = {});
    quint8 IDMLoginCurrentSession(Text userName, Text text, QString& message, Details details = {});
    quint8 AddYuzoAppLogin(Text userName, Text first, Text second, int& userId, QString& message);
    // Logins for the automation server, either by a token or by name and password.
    SsoLoginResult AddZelOpenxLogin(Text token, Text userName, Text password, bool byToken, Details details);
    SsoLoginResult IDMAddZelOpenXLogin(Text token, Text userName, Text password, bool byToken, Details details);

    quint8 CheckOpenSession(int& userId, QString& userName);  // returns 2 when the service fails
    bool CheckLoginToProgram();
    bool CheckDomainUser(QString& userName);
    void Logoff();
    void Logoff(Text guid, int appId);
    bool RemoveYuzoAppLogin(Text AppName) { return FUserService->RemoveAppLogin(AppName) != 0; }
    bool RemoveUserOldLogins(Text ssoUserName) { return FUserService->RemoveOldLogins(ssoUserName) != 0; }

    quint8 SaveUser(Text first, Text second, Text third, int fourth, int fifth);
    QString ChangePassWord(int UserId, Text newPassword);
    TSsoUserType GetUserType(Text userName, Text uId);  // also decides how later logins and log-offs work
    int GetUserCount() { return FUserService->CountUsers(); }
    QString GetUserName(int pSSOUserId) { return FUserService->UserName(pSSOUserId); }
    int GetUserId(Text userName) { return FUserService->UserId(userName); }

    QString GetRestAddress() { return FUserService->RestAddress(); }
    QString GetFileVersion() { return FUserService->FileVersion(); }
    bool GetRegInfo(TRegInfo& pRegInfo);
    void GetIDMSettings(SsoIdentitySettings& settings);  // unchanged when the service has no settings

private:
    bool UsesSessionCheck() const;
    void ForgetLogin();
    quint8 StoreLogin(const SsoLoginResult& result, int& userId, QString& message, bool returnsReason = true);
    quint8 StoreSession(const SsoLoginResult& result, QString& message);

    std::shared_ptr<IUserService> FUserService;
    QString FSSOToken;
    QString FLoggedUserName;
    TSsoUserType FSSOUserType = SsoUserForStandard;
    int fLogedUserId = -1;
    int FApplicationId;
};

// "DOMAIN\name" of the account under which the process runs.
QString GetProcessAccount();

// The client library of the single-sign-on service, which can tell whether a session is still alive.
namespace ZelClnt {
constexpr QStringView Library = u"ZelClnt.DLL";
using CheckExport = bool(QString server, QString sessionKey, int user, int product);  // type of "CheckUserSession"

// Raises an error when the library can't be loaded.
bool SsoCheckUserSession(const QString& server, const QString& sessionKey, int user, int product);
}  // namespace ZelClnt
