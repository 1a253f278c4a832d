/*
 * Builds the address and the key header for calls to the online service. A missing host or key
 * raises a warning, so the user learns which setting is absent.
 */
#include "framework/messaging/service_access.h"

#include "framework/foundation/installation_settings.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/scramblers.h"
#include "framework/foundation/settings.h"

QString ServiceAddress(const QString& host, int port) {
    if (host.isEmpty())
        RaiseWarning(
            u"Online servisin adresi tanımlı değil. Sistem yöneticinize başvurunuz "
            "(NOTIFICATION / HOST, ONLINEURL)."_s);
    // Anything other than "http", an empty setting included, gives https.
    const bool isPlain = SameName(InstallationSetting(u"ServisProtokolu"), u"http");
    return u"%1://%2:%3"_s.arg(isPlain ? u"http"_s : u"https"_s, host, QString::number(port));
}

// The service listens one port above the notification port: 8000 gives 8001.
int ServicePort() { return GetNotificationPort() + 1; }

QString TrustedKeyHeader() {
    const QString token = BuildAuthToken(u"Zelvar"_s, {});
    if (token.isEmpty())
        RaiseWarning(
            u"Online servisin şifresi bu kurulumda tanımlı değil. "
            "Sistem yöneticinize başvurunuz (ServisAnahtari)."_s);
    return u"Trustedkey:"_s + token;
}

bool IsWebAddress(const QString& address) {
    // The scheme is required, in any letter case; a bare host name doesn't count.
    return address.startsWith(u"http://", Qt::CaseInsensitive) || address.startsWith(u"https://", Qt::CaseInsensitive);
}
