#include "framework/foundation/sso_ctrl.h"

#include <mutex>

#include "framework/foundation/basis_class.h"
#include "framework/foundation/installation_settings.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/secrets.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/thread_session.h"
#include "framework/foundation/versions.h"
#include "platform/services/process_account.h"

namespace {

constexpr quint8 ServiceFailed = 2;

bool IsServiceRecent() { return IsSsoServiceVersionAtLeast(0, 262) || IsSsoServiceVersionAtLeast(1, 30); }

// Returns the status as a byte. A status such as 256 would become 0, which means success, so it is returned as a
// failure.
quint8 StatusOf(const SsoLoginResult& result) {
    return result.Status != 0 && quint8(result.Status) == 0 ? ServiceFailed : quint8(result.Status);
}

bool IsSignedOn(const SsoLoginResult& result) { return result.Status == 0 && result.UserId > 0; }

// Callers of the automation server only expect the class Exception, so other errors are converted to it.
template <class Call>
SsoLoginResult RethrowAsPlainException(Call call) {
    try {
        return call();
    } catch (const Exception& error) {
        throw Exception(error.Message());
    }
}

LibraryHandle LoadZelClnt() {
    static std::mutex mutex;
    static LibraryHandle library = 0;
    const std::lock_guard lock(mutex);
    if (library) return library;
    const QString root = InstallationSetting(u"KokDizin");
    library = LoadDll((root.isEmpty() ? QString() : root + u"\\Ortak\\"_s) + ZelClnt::Library.toString());
    if (!library) throw Exception(u"ZelClnt.dll could not loaded"_s);
    return library;
}

[[maybe_unused]] const bool registered = [] {
    SsoRestAddress = [] { return TSsoCtrl(Session().ZelvarPrgId()).GetRestAddress(); };
    return true;
}();

}  // namespace

std::shared_ptr<IUserService> CoUserService::Create() {
    const LibraryHandle library = LoadDll(Session().OrtakProgDir() + u"..\\SSO\\"_s + Library.toString());
    const auto create = library ? FindExport<CreateExport>(library, "CreateUserService") : nullptr;
    if (library) UnloadOutsideLibrary(library);  // its code stays in memory
    std::shared_ptr<IUserService> service = create ? create() : nullptr;
    if (!service)
        throw Exception(
            u"Kullanıcı bilgileri servisi kurulu değil; işlem yapılamadı. Sistem yöneticinize başvurunuz."_s);
    return service;
}

bool ZelClnt::SsoCheckUserSession(const QString& server, const QString& sessionKey, int user, int product) {
    const auto check = FindExport<CheckExport>(LoadZelClnt(), "CheckUserSession");
    if (!check) throw Exception(u"ZelClnt.dll could not loaded"_s);
    return check(server, sessionKey, user, product);
}

QString GetProcessAccount() { return ProcessDomainName() + u'\\' + ProcessUserName(); }

TSsoCtrl::TSsoCtrl(int Prog) : FUserService(CoUserService::Create()), FApplicationId(Prog) {
    FUserService->SetApplicationId(Prog);
    if (CheckOpenSession(fLogedUserId, FLoggedUserName) == 0 && fLogedUserId > 0) GetUserType(FLoggedUserName, {});
}

void TSsoCtrl::SetApplicationId(int applicationId) {
    FUserService->SetApplicationId(applicationId);
    FApplicationId = applicationId;
}

// --- Logging on ---

void TSsoCtrl::ForgetLogin() {
    FLoggedUserName.clear();
    FSSOToken.clear();
}

quint8 TSsoCtrl::StoreSession(const SsoLoginResult& result, QString& message) {
    HideInTraces(result.Token);
    FLoggedUserName = result.UserName;
    FSSOToken = result.Token;
    message = result.Message;
    return StatusOf(result);
}

quint8 TSsoCtrl::StoreLogin(const SsoLoginResult& result, int& userId, QString& message, bool returnsReason) {
    constexpr int refusalOfKnownUser = 17;
    if (result.Status == 0 || result.Status == 1) {
        StoreSession(result, message);
        userId = result.UserId;
        return 0;
    }
    userId = result.Status == refusalOfKnownUser ? result.UserId : -1;
    if (returnsReason && (result.Status == 20 || result.Status == 22)) message = result.Message;
    return StatusOf(result);
}

quint8 TSsoCtrl::Login(Text userName, Text password, int& userId, QString& message, Details details) {
    ForgetLogin();
    return StoreLogin(FSSOUserType == SsoUserforApp ? FUserService->AppLogin(userName, password, {})
                      : IsServiceRecent()           ? FUserService->Login(userName, password, details)
                                                    : FUserService->OldLogin(userName, password),
                      userId, message);
}

quint8 TSsoCtrl::IDMNewLogin(Text userName, Text password, int& userId, QString& message, Details details) {
    ForgetLogin();
    return StoreLogin(FSSOUserType == SsoUserforApp ? FUserService->IdmAppLogin(userName, password, {})
                                                    : FUserService->IdmLogin(userName, password, details),
                      userId, message);
}

quint8 TSsoCtrl::LoginWithDomainName(int& userId, QString& message) {
    return Login(GetProcessAccount(), {}, userId, message);
}

quint8 TSsoCtrl::LoginWithCurrentSession(Text userName, int number, QString& message, Details details) {
    return StoreSession(FSSOUserType == SsoUserforApp ? FUserService->AppSessionLogin(userName, number, 0)
                        : IsServiceRecent()           ? FUserService->SessionLogin(userName, number, details)
                                                      : FUserService->OldSessionLogin(userName, number),
                        message);
}

quint8 TSsoCtrl::IDMLoginCurrentSession(Text userName, Text text, QString& message, Details details) {
    return StoreSession(FUserService->IdmSessionLogin(userName, text, details), message);
}

quint8 TSsoCtrl::AddYuzoAppLogin(Text userName, Text first, Text second, int& userId, QString& message) {
    ForgetLogin();
    GetUserType(userName, {});
    return StoreLogin(FUserService->AppLogin(userName, first, second), userId, message, false);
}

SsoLoginResult TSsoCtrl::AddZelOpenxLogin(Text token, Text userName, Text password, bool byToken, Details details) {
    return RethrowAsPlainException([&] {
        if (!byToken) return FUserService->ServerLogin(token, userName, password, details);
        const TRegInfo user = token.isEmpty() ? TRegInfo{userName, password} : FUserService->TokenDetails(token);
        return FUserService->ServerTokenLogin(token, user.UName, user.PWord, details.flag, -1, 0);
    });
}

SsoLoginResult TSsoCtrl::IDMAddZelOpenXLogin(Text token, Text userName, Text password, bool byToken, Details details) {
    return RethrowAsPlainException([&] {
        if (!byToken) return FUserService->IdmServerLogin(userName, password, token, details);
        if (!token.isEmpty()) FUserService->TokenDetails(token);  // raises an error for an unknown token
        return FUserService->IdmServerTokenLogin(userName, password, token, details.flag, -1, 0);
    });
}

// --- Sessions ---

// Applications 23 and 9 have no sessions at the single-sign-on service.
bool TSsoCtrl::UsesSessionCheck() const { return FApplicationId != 23 && FApplicationId != 9; }

quint8 TSsoCtrl::CheckOpenSession(int& userId, QString& userName) {
    if (!UsesSessionCheck()) return 0;
    userName.clear();
    userId = -1;
    try {
        const SsoLoginResult session = FUserService->OpenSession();
        if (IsSignedOn(session)) std::tie(userId, userName) = std::tie(session.UserId, session.UserName);
        return StatusOf(session);
    } catch (const Exception&) {
        return ServiceFailed;
    }
}

bool TSsoCtrl::CheckLoginToProgram() { return !UsesSessionCheck() || IsSignedOn(FUserService->ProgramLogin()); }

bool TSsoCtrl::CheckDomainUser(QString& userName) {
    userName = GetProcessAccount();
    return FUserService->CountUsersNamed(userName) > 0;
}

void TSsoCtrl::Logoff() {
    FSSOUserType == SsoUserforApp ? void(FUserService->RemoveAppLogin({})) : FUserService->Logoff();
}

void TSsoCtrl::Logoff(Text guid, int appId) {
    FSSOUserType == SsoUserforApp ? void(FUserService->RemoveAppLogin({})) : FUserService->LogoffFrom(guid, appId);
}

// --- Users and settings ---

// The service expects the two numbers in the opposite order.
quint8 TSsoCtrl::SaveUser(Text first, Text second, Text third, int fourth, int fifth) {
    return StatusOf(FUserService->SaveUser(first, second, third, fifth, fourth));
}

QString TSsoCtrl::ChangePassWord(int UserId, Text newPassword) {
    return FUserService->ChangePassword(UserId, newPassword);
}

TSsoUserType TSsoCtrl::GetUserType(Text userName, Text uId) {
    return FSSOUserType = FUserService->UserType(userName, uId);
}

bool TSsoCtrl::GetRegInfo(TRegInfo& pRegInfo) {
    pRegInfo = {};
    if (const auto found = FUserService->RegInfo(); found.status == 0) pRegInfo = found.value;
    return true;
}

void TSsoCtrl::GetIDMSettings(SsoIdentitySettings& settings) {
    if (const auto found = FUserService->IdentitySettings(); found.status == 0) settings = found.value;
}
