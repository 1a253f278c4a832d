#pragma once

#include <optional>

#include "module/common/identity_service.h"
#include "platform/web/soap_client.h"

// Who a person is, by the population registry and by the suite's own service. The operations raise EWebError, and may
// be called in any thread.

struct RegistryPort {
    bool CheckingServer() const;  // whether it answers at all, be it with an error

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
