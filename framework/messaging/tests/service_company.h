/*
 * Adds to the messaging session what the encrypted notification service needs: the shared key in
 * the registry, user names and a trusted certificate for the local server.
 */
#pragma once

#include "framework/foundation/folders.h"
#include "framework/foundation/scramblers.h"
#include "framework/foundation/sql_text.h"
#include "framework/messaging/tests/messaging_company.h"
#include "platform/services/settings_registry.h"
#include "platform/web/trusted_certificate.h"
#include "tests/support/local_http_server.h"

// A company with the key for the suite's services, whose users 2, 12, 13 and 15 have user names.
class ServiceCompany : public MessagingCompany {
protected:
    ServiceCompany() {
        SetInstallationSetting(u"ServisAnahtari"_s, u"ortak anahtar"_s);
        // The names are stored scrambled. The filter on ISYERI leaves user 12 of company 02
        // without one. The leading :: is needed because the member Sql hides the free function
        // that fills in the placeholders.
        for (const auto& [number, name] : {std::pair(2, u"AYŞE"), {12, u"ALİ"}, {13, u"CAN"}, {15, u"BANU"}})
            Sql(::Sql(u"UPDATE TBLKULLANP SET KULLANICI_ISIM=%1 WHERE ISYERI='01' AND KULLANICI_NO=%2",
                      ScrambledUserName(QString::fromUtf16(name)), number));
    }

    static void SetInstallationSetting(const QString& name, const QString& value) {
        RegistryKey::Create(RegistryRoot::Machine, SuiteRegistryKey.toString()).WriteText(name, value);
    }
    void SetProgramParameter(const QString& group, const QString& key, const QString& value) {
        company->PrgParam()->AddPrgItem(group, key, value);
    }

    // As a member it lives through the whole test, including requests sent late.
    const TrustedCertificate trusted{LocalServer::Certificate()};
};
