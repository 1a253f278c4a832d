#include "platform/services/process_account.h"

#include <QSysInfo>
#include <array>

#ifdef Q_OS_WIN
#include <windows.h>
#else
#include <pwd.h>
#include <unistd.h>
#endif

namespace {

struct Account {
    QString domain;
    QString user;
};

#ifdef Q_OS_WIN
Account ReadAccount() {
    HANDLE token = nullptr;
    if (!OpenProcessToken(GetCurrentProcess(), TOKEN_QUERY, &token)) return {};
    alignas(TOKEN_USER) std::array<char, TOKEN_USER_MAX_SIZE> owner;
    DWORD size = 0;
    const bool isRead = GetTokenInformation(token, TokenUser, owner.data(), DWORD(owner.size()), &size);
    CloseHandle(token);
    std::array<wchar_t, 257> user{}, domain{};
    DWORD userSize = DWORD(user.size()), domainSize = DWORD(domain.size());
    SID_NAME_USE use;
    if (!isRead || !LookupAccountSidW(nullptr, reinterpret_cast<TOKEN_USER*>(owner.data())->User.Sid, user.data(),
                                      &userSize, domain.data(), &domainSize, &use))
        return {};
    return {QString::fromWCharArray(domain.data()), QString::fromWCharArray(user.data())};
}
#else
Account ReadAccount() {
    passwd entry{};
    passwd* found = nullptr;
    std::array<char, 16384> texts;
    if (getpwuid_r(geteuid(), &entry, texts.data(), texts.size(), &found) != 0 || !found) return {};
    return {QSysInfo::machineHostName(), QString::fromLocal8Bit(entry.pw_name)};
}
#endif

}  // namespace

QString ProcessUserName() { return ReadAccount().user; }
QString ProcessDomainName() { return ReadAccount().domain; }
