#pragma once

#include <cmath>

#include "framework/foundation/basis_class.h"
#include "framework/product_lines/gv_bridge.h"

// The accounting settings of the general line, under the names of their columns. The classes store nothing: NAME reads
// the shared record and SetNAME writes it.

// A QChar is "E" (yes) or "H" (no).
#define PROXY(Type, Name, Source)                                           \
    Type Name() const { return FromBridge<Type>(record_->Get_##Source()); } \
    void Set##Name(Type value) { record_->Set_##Source(ToBridge(std::move(value))); }
// The same for a setting that can be any letter, stored in one byte.
#define PROXY_LETTER(Name, Source)                                          \
    QChar Name() const { return QChar(char16_t(record_->Get_##Source())); } \
    void Set##Name(QChar value) { record_->Set_##Source(qint8(value.unicode())); }
#define PROXY_LETTERS(Name)                                                                   \
    QChar Get_##Name(int index) const { return QChar(char16_t(record_->Get_##Name(index))); } \
    void Set_##Name(int index, QChar value) { record_->Set_##Name(index, qint8(value.unicode())); }
#define PROXY_TEXTS(Name)                                                      \
    QString Get_##Name(int index) const { return record_->Get_##Name(index); } \
    void Set_##Name(int index, const QString& value) { record_->Set_##Name(index, value); }
#define PROXY_ONE_OF(Name, Source, Index)                                   \
    QString Name##_##Index() const { return record_->Get_##Source(Index); } \
    void Set##Name##_##Index(const QString& value) { record_->Set_##Source(Index, value); }
// clang-format off
#define PROXY_SEVEN(Name, Source)                                                                                  \
    PROXY_ONE_OF(Name, Source, 1) PROXY_ONE_OF(Name, Source, 2) PROXY_ONE_OF(Name, Source, 3)                      \
    PROXY_ONE_OF(Name, Source, 4) PROXY_ONE_OF(Name, Source, 5) PROXY_ONE_OF(Name, Source, 6)                      \
    PROXY_ONE_OF(Name, Source, 7)
// clang-format on

template <class Record>
class IntegrationWrapper {
public:
    explicit IntegrationWrapper(std::shared_ptr<Record> record) : record_(std::move(record)) {}

protected:
    std::shared_ptr<Record> record_;
};

using TEnt = IntegrationWrapper<IBridgeIntegration>;

// Promissory notes and cheques of customers, then those of the company itself.
#define PAPER(Class, Prefix)                      \
    class Class : public TEnt {                   \
    public:                                       \
        using TEnt::TEnt;                         \
        PROXY(QChar, Prefix##_ent, Integrated)    \
        PROXY(QString, Prefix##_hes_kod, AccCode) \
    }
PAPER(TMSenEnt, msen);
PAPER(TMCekEnt, mcek);
PAPER(TBSenEnt, bsen);
PAPER(TBCekEnt, bcek);

class TCari_entegre : public IntegrationWrapper<ICAIntegration> {
public:
    using IntegrationWrapper::IntegrationWrapper;
    PROXY(QString, must_hes_kod, CustomerAccCode)
    PROXY(QChar, muh_mustd, CustomerDetail)
    PROXY(QString, sat_hes_kod, SalesAccCode)
    PROXY(QChar, muh_satd, SalesDetail)
};

class TStok_entegre : public IntegrationWrapper<IInventoryIntegration> {
public:
    using IntegrationWrapper::IntegrationWrapper;
    PROXY(QChar, alis_hes_det, BuyingAccDetailed)
    PROXY(QString, alis_hes_kod, BuyingAccCode)
    PROXY(QString, iadeal_hes_kod, RetBuyingAccCode)
    PROXY(QChar, satis_hes_det, SalesAccDetailed)
    PROXY(QString, satis_hes_kod, SalesAccCode)
    PROXY(QString, iadesat_hes_kod, RetSalesAccCode)
    PROXY(QString, sat_hes_kod1, SalesAccCode1)
    PROXY(QString, sat_hes_kod2, SalesAccCode2)
    PROXY(QString, sat_hes_kod3, SalesAccCode3)
};

class TFatura_entegre : public IntegrationWrapper<IInvoiceIntegration> {
public:
    using IntegrationWrapper::IntegrationWrapper;
    PROXY(QChar, satis_fatura_ent, SalesInvIntegrated)
    PROXY(QChar, alis_fatura_ent, PurchaseInvIntegrated)
    PROXY(QChar, depo_trans_ent, WHTransferIntegrated)
    PROXY(QChar, okod1_satmuhkodd, SalesAccCodePerCode1)
    PROXY(qint8, satis_kod_adeti, SalesCodeCount)
    PROXY(QChar, sat_isk_ent, SalesDiscountIntegrated)
    PROXY(QChar, alis_isk_ent, PurchaseDiscountIntegrated)
    PROXY(QChar, ozelkod2degisim, ChangeByCode2)
    PROXY_LETTER(ozelkod2degeri, Code2Value)
    PROXY(QChar, mik_muha_gecsin, SaveQuantityInfoOnAcc)
    PROXY(QChar, sat_isk_al_degis, ChangeSalesDiscOnPurch)
    PROXY(QChar, birden_fazla_kdv, MultipleVAT)
    PROXY(qint8, kac_kdv, VATCount)
    PROXY_SEVEN(iadekdvind, RetDiscountedVAT)
    PROXY_SEVEN(iadekdvode, RetPaymentVAT)
    PROXY(QChar, malbazinda_iskonto, DiscountPerItem)
    PROXY_LETTER(hangi_iskonto, DiscountID)
    PROXY(QChar, alisk_mbaz, PurchaseDiscountPerItem)
    PROXY(QChar, satisk_mbaz, SalesDiscountPerItem)
    PROXY_LETTER(alisk_hangi_satkod, PurchaseDiscountSalesCode)
    PROXY_LETTER(satisk_hangi_satkod, SalesDiscountSalesCode)
    PROXY_LETTER(hangi_miktar, QuantityID)
    PROXY(QChar, malBazKdv, VATPerItem)
    PROXY(QString, yuvarlamakodu, RoundationAccCode)
    PROXY(QString, alacakyuvarlamakodu, RoundationCreditAccCode)
    PROXY(QChar, kod2_kdv, Code2VAT)

    PROXY_LETTERS(CodeValue)
    PROXY_LETTERS(SalesCode)
    PROXY_TEXTS(PurchaseAccCode)
    PROXY_TEXTS(SalesDiscountAccCode)
    PROXY_TEXTS(PurchaseCostCode)
    PROXY_TEXTS(SalesCostCode)
    PROXY_TEXTS(DiscountedVATAccCode)
    PROXY_TEXTS(PromiseVATAccCode)
    int Get_VATRatio(int index) const { return int(std::lrint(record_->Get_VATRatio(index))); }  // rounds half to even
    void Set_VATRatio(int index, int value) { record_->Set_VATRatio(index, value); }
};

#undef PROXY
#undef PROXY_LETTER
#undef PROXY_LETTERS
#undef PROXY_TEXTS
#undef PROXY_ONE_OF
#undef PROXY_SEVEN
#undef PAPER
