#pragma once

#include <memory>

#include "platform/runtime/date_time.h"

enum TSsoUserType { SsoUserForStandard, SsoUserForWeb, SsoUserforApp, SsoUserForStandardWeb };

struct SsoLoginResult {
    QString UserName;
    QString Token;
    int UserId = -1;
    int Status = 0;
    QString Message;
};

struct TRegInfo {
    QString UName;
    QString PWord;
};

struct SsoIdentitySettings {
    bool Enabled = false;
    QString Url;
    QString TenantID;
    bool Mandatory = false;
    TDateTime MandatoryDate = 0;
    bool Warning = false;
};

template <class Value>
struct SsoAnswer {
    Value value;
    int status = 0;  // 0 when `value` is valid
};

// Additional login data for the service. Only the service knows what it means.
struct SsoLoginDetails {
    QString first;
    QString second;
    bool flag = false;
    int number = -1;
};

// The methods of the suite's single-sign-on service that we call. The number behind each is its place in the service's
// interface. A failed call raises an exception.
class IUserService {
public:
    using Text = const QString&;
    using Details = const SsoLoginDetails&;
    virtual ~IUserService() = default;

    virtual SsoLoginResult OpenSession() = 0;                                                              // method 1
    virtual void Logoff() = 0;                                                                             // method 3
    virtual SsoLoginResult ProgramLogin() = 0;                                                             // method 4
    virtual void SetApplicationId(int application) = 0;                                                    // method 5
    virtual SsoLoginResult SaveUser(Text, Text, Text, int, int) = 0;                                       // method 6
    virtual SsoLoginResult OldSessionLogin(Text user, int number) = 0;                                     // method 7
    virtual int CountUsersNamed(Text user) = 0;                                                            // method 8
    virtual int CountUsers() = 0;                                                                          // method 9
    virtual SsoLoginResult OldLogin(Text user, Text password) = 0;                                         // method 12
    virtual SsoLoginResult ServerLogin(Text token, Text user, Text password, Details) = 0;                 // method 13
    virtual void LogoffFrom(Text guid, int application) = 0;                                               // method 14
    virtual QString ChangePassword(int user, Text password) = 0;                                           // method 15
    virtual SsoLoginResult ServerTokenLogin(Text token, Text user, Text password, bool, int, int) = 0;     // method 18
    virtual TRegInfo TokenDetails(Text token) = 0;                                                         // method 21
    virtual SsoLoginResult AppLogin(Text user, Text, Text) = 0;                                            // method 22
    virtual SsoLoginResult AppSessionLogin(Text user, int number, int) = 0;                                // method 23
    virtual int RemoveAppLogin(Text application) = 0;                                                      // method 24
    virtual TSsoUserType UserType(Text user, Text id) = 0;                                                 // method 25
    virtual int RemoveOldLogins(Text user) = 0;                                                            // method 28
    virtual SsoLoginResult SessionLogin(Text user, int number, Details) = 0;                               // method 29
    virtual SsoLoginResult Login(Text user, Text password, Details) = 0;                                   // method 30
    virtual QString RestAddress() = 0;                                                                     // method 32
    virtual QString FileVersion() = 0;                                                                     // method 33
    virtual int UserId(Text user) = 0;                                                                     // method 34
    virtual SsoAnswer<TRegInfo> RegInfo() = 0;                                                             // method 35
    virtual SsoLoginResult IdmLogin(Text user, Text password, Details) = 0;                                // method 36
    virtual SsoLoginResult IdmSessionLogin(Text user, Text text, Details) = 0;                             // method 37
    virtual SsoLoginResult IdmServerLogin(Text user, Text password, Text token, Details) = 0;              // method 38
    virtual SsoLoginResult IdmServerTokenLogin(Text user, Text password, Text token, bool, int, int) = 0;  // method 39
    virtual SsoLoginResult IdmAppLogin(Text user, Text password, Text) = 0;                                // method 40
    virtual SsoAnswer<SsoIdentitySettings> IdentitySettings() = 0;                                         // method 41
    virtual QString UserName(int user) = 0;                                                                // method 42
};

struct CoUserService {
    static constexpr QStringView Library = u"Zelvar.Framework.SsoService.SsoCom.dll";
    using CreateExport = std::shared_ptr<IUserService>();  // type of the library's function "CreateUserService"
    // Raises an error where the service isn't installed.
    static std::shared_ptr<IUserService> Create();
};
