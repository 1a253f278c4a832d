#pragma once

#include <optional>

#include "module/common/identity_service.h"
#include "platform/web/soap_client.h"

// Look up a person's identity in the population registry and in the suite's own service. They throw EWebError and may
// be called in any thread.

struct RegistryPort {
    bool CheckingServer() const;  // whether the server answers at all, even with an error

    SoapClient Client;
};

struct KPSPublicSoap : RegistryPort {
    bool TCKimlikNoDogrula(qint64 TCKimlikNo, const QString& Ad, const QString& Soyad, int DogumYili) const;
};
KPSPublicSoap GetKPSPublicSoap();

struct KPSPublicYabanciDogrulaSoap : RegistryPort {
    bool YabanciKimlikNoDogrula(qint64 KimlikNo, const QString& Ad, const QString& Soyad, int DogumGun, int DogumAy,
                                int DogumYil) const;
};
KPSPublicYabanciDogrulaSoap GetKPSPublicYabanciDogrulaSoap();

using TKimlikData = IdentityRecord;

struct ZWS_TCKimlikSoap {
    std::optional<TKimlikData> KimlikBilgisiOku(const QString& MusteriNumarasi, qint64 TCKimlikNo) const;

    SoapClient Client;
};
ZWS_TCKimlikSoap GetZWS_TCKimlikSoap();
