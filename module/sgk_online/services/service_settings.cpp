/*
 * Builds SOAP clients from the installation settings, which are read at each call. Host and
 * namespace are required, while the time limit has a default.
 */
#include "module/sgk_online/services/service_settings.h"

#include "framework/foundation/installation_settings.h"
#include "framework/foundation/messages.h"

namespace {

// Spaces alone count as empty. The warning leaves the function, so callers never get an empty
// value.
QString Required(QStringView setting) {
    const QString value = InstallationSetting(setting).trimmed();
    if (value.isEmpty())
        RaiseWarning(
            u"Sunucuya bağlanılamıyor: %1 kurulum ayarı girilmemiş. Sistem yöneticinize başvurunuz."_s.arg(setting));
    return value;
}

}  // namespace

QString ServiceOrigin(QStringView hostSetting) { return u"https://"_s + Required(hostSetting); }

// A missing, non-numeric, zero or negative setting gives 60 seconds.
std::chrono::seconds ServiceTimeLimit() {
    const int seconds = InstallationSetting(u"ServisBeklemeSuresi").toInt();
    return std::chrono::seconds(seconds > 0 ? seconds : 60);
}

SoapClient ServiceClient(QStringView hostSetting, QStringView path, QStringView namespaceSetting) {
    return {.Address = ServiceOrigin(hostSetting) + path.toString(),
            .Namespace = Required(namespaceSetting),
            .TimeLimit = ServiceTimeLimit()};
}
