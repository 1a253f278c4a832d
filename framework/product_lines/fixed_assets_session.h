#pragma once

#include "framework/foundation/basis_class.h"
#include "framework/foundation/thread_session.h"

class TDG_VClass;

// The thread's session, if it belongs to the fixed-assets line. TDGVStackGlobal sets it.
extern constinit thread_local TDG_VClass* ThreadDGVSession;

// The session of the suite's fixed-assets line. Its host fills the fields.
class TDG_VClass : public TBasisClass {
public:
    ~TDG_VClass() override;

    const QString& Sirket_Kodu() const { return FSirket_Kodu; }
    void SetSirket_Kodu(const QString& value);
    bool ParamLoaded() const { return Doviz_Cevrim != NotLoaded; }

    using TBasisClass::FillIslemHesKodlari;
    // Reads the codes from the accounting database of the general line, for its branch `ProfSube`.
    void FillIslemHesKodlari(TDataBaseType DBType, const QString& DBName, const QString& DBUserName,
                             const QString& DBPassword, int ProfSube);
    QString GetSGProviderClassName() const override { return u"TDGVSGProvider"_s; }

    static constexpr quint8 NotLoaded = 254;
    quint8 Firma_Dov_Tipi = 0;
    quint8 Doviz_Cevrim = 0;
    quint16 SonDegerYil = 0;  // year of the last valuation
    quint8 SonDegerAy = 0;
    quint8 MaliBasAy = 0;  // first month of the financial year
    quint8 DonemSayisi = 0;
    QChar Entegre;
    QChar AylikAmortisman;
    quint16 cari_yil = 0;
    bool EskiKistalyum = false;
    TDateTime EnfMuhDevTar = 0;  // transfer date of inflation accounting
    quint8 EnfMuhDovTipi = 0;
    bool MikMuhaAktarilsin = false;

protected:
    QString GetClassTblWhrFN() const override { return u"Sirket_Kodu"_s; }

private:
    QString FSirket_Kodu;
};

class TDGVStackGlobal : public TBasisStackGlobal {
public:
    explicit TDGVStackGlobal(const IDataGlobal& dataGlobal);
    void Activate() override;

protected:
    void ActivateFrom(const IDataGlobal& dataGlobal) override;

private:
    TDG_VClass* FDG_V;
};

class TDGVSGProvider : public TBasisSGProvider {
    Q_OBJECT

public:
    std::shared_ptr<IStackGlobal> GetCurrentStackGlobal() const override;
    std::shared_ptr<IStackGlobal> GetStackGlobal(const IDataGlobal& dataGlobal) const override;
};
