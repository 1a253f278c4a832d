#pragma once

#include <cmath>

#include "framework/foundation/basis_class.h"
#include "framework/product_lines/gv_bridge.h"

// The accounting settings of the general line under the names of their columns. They keep nothing: NAME reads the
// record and SetNAME writes it.

// A QChar is "E" or "H".
#define FRONT(Type, Name, Source)                                           \
    Type Name() const { return FromBridge<Type>(record_->Get_##Source()); } \
    void Set##Name(Type value) { record_->Set_##Source(ToBridge(std::move(value))); }
// Any letter, in one byte.
#define FRONT_LETTER(Name, Source)                                          \
    QChar Name() const { return QChar(char16_t(record_->Get_##Source())); } \
    void Set##Name(QChar value) { record_->Set_##Source(qint8(value.unicode())); }
#define FRONT_LETTERS(Name)                                                                   \
    QChar Get_##Name(int index) const { return QChar(char16_t(record_->Get_##Name(index))); } \
    void Set_##Name(int index, QChar value) { record_->Set_##Name(index, qint8(value.unicode())); }
#define FRONT_TEXTS(Name)                                                      \
    QString Get_##Name(int index) const { return record_->Get_##Name(index); } \
    void Set_##Name(int index, const QString& value) { record_->Set_##Name(index, value); }
#define FRONT_ONE_OF(Name, Source, Index)                                   \
    QString Name##_##Index() const { return record_->Get_##Source(Index); } \
    void Set##Name##_##Index(const QString& value) { record_->Set_##Source(Index, value); }
// clang-format off
#define FRONT_SEVEN(Name, Source)                                                                                  \
    FRONT_ONE_OF(Name, Source, 1) FRONT_ONE_OF(Name, Source, 2) FRONT_ONE_OF(Name, Source, 3)                      \
    FRONT_ONE_OF(Name, Source, 4) FRONT_ONE_OF(Name, Source, 5) FRONT_ONE_OF(Name, Source, 6)                      \
    FRONT_ONE_OF(Name, Source, 7)
// clang-format on

template <class Record>
class IntegrationWrapper {
public:
    explicit IntegrationWrapper(std::shared_ptr<Record> record) : record_(std::move(record)) {}

protected:
    std::shared_ptr<Record> record_;
};

using TEnt = IntegrationWrapper<IBridgeIntegration>;

// The customers' promissory notes and cheques, and the company's own.
#define PAPER(Class, Prefix)                      \
    class Class : public TEnt {                   \
    public:                                       \
        using TEnt::TEnt;                         \
        FRONT(QChar, Prefix##_ent, Integrated)    \
        FRONT(QString, Prefix##_hes_kod, AccCode) \
    }
PAPER(TMSenEnt, msen);
PAPER(TMCekEnt, mcek);
PAPER(TBSenEnt, bsen);
PAPER(TBCekEnt, bcek);

class TCari_entegre : public IntegrationWrapper<ICAIntegration> {
public:
    using IntegrationWrapper::IntegrationWrapper;
    FRONT(QString, must_hes_kod, CustomerAccCode)
    FRONT(QChar, muh_mustd, CustomerDetail)
    FRONT(QString, sat_hes_kod, SalesAccCode)
    FRONT(QChar, muh_satd, SalesDetail)
};

class TStok_entegre : public IntegrationWrapper<IInventoryIntegration> {
public:
    using IntegrationWrapper::IntegrationWrapper;
    FRONT(QChar, alis_hes_det, BuyingAccDetailed)
    FRONT(QString, alis_hes_kod, BuyingAccCode)
    FRONT(QString, iadeal_hes_kod, RetBuyingAccCode)
    FRONT(QChar, satis_hes_det, SalesAccDetailed)
    FRONT(QString, satis_hes_kod, SalesAccCode)
    FRONT(QString, iadesat_hes_kod, RetSalesAccCode)
    FRONT(QString, sat_hes_kod1, SalesAccCode1)
    FRONT(QString, sat_hes_kod2, SalesAccCode2)
    FRONT(QString, sat_hes_kod3, SalesAccCode3)
};

class TFatura_entegre : public IntegrationWrapper<IInvoiceIntegration> {
public:
    using IntegrationWrapper::IntegrationWrapper;
    FRONT(QChar, satis_fatura_ent, SalesInvIntegrated)
    FRONT(QChar, alis_fatura_ent, PurchaseInvIntegrated)
    FRONT(QChar, depo_trans_ent, WHTransferIntegrated)
    FRONT(QChar, okod1_satmuhkodd, SalesAccCodePerCode1)
    FRONT(qint8, satis_kod_adeti, SalesCodeCount)
    FRONT(QChar, sat_isk_ent, SalesDiscountIntegrated)
    FRONT(QChar, alis_isk_ent, PurchaseDiscountIntegrated)
    FRONT(QChar, ozelkod2degisim, ChangeByCode2)
    FRONT_LETTER(ozelkod2degeri, Code2Value)
    FRONT(QChar, mik_muha_gecsin, SaveQuantityInfoOnAcc)
    FRONT(QChar, sat_isk_al_degis, ChangeSalesDiscOnPurch)
    FRONT(QChar, birden_fazla_kdv, MultipleVAT)
    FRONT(qint8, kac_kdv, VATCount)
    FRONT_SEVEN(iadekdvind, RetDiscountedVAT)
    FRONT_SEVEN(iadekdvode, RetPaymentVAT)
    FRONT(QChar, malbazinda_iskonto, DiscountPerItem)
    FRONT_LETTER(hangi_iskonto, DiscountID)
    FRONT(QChar, alisk_mbaz, PurchaseDiscountPerItem)
    FRONT(QChar, satisk_mbaz, SalesDiscountPerItem)
    FRONT_LETTER(alisk_hangi_satkod, PurchaseDiscountSalesCode)
    FRONT_LETTER(satisk_hangi_satkod, SalesDiscountSalesCode)
    FRONT_LETTER(hangi_miktar, QuantityID)
    FRONT(QChar, malBazKdv, VATPerItem)
    FRONT(QString, yuvarlamakodu, RoundationAccCode)
    FRONT(QString, alacakyuvarlamakodu, RoundationCreditAccCode)
    FRONT(QChar, kod2_kdv, Code2VAT)

    FRONT_LETTERS(CodeValue)
    FRONT_LETTERS(SalesCode)
    FRONT_TEXTS(PurchaseAccCode)
    FRONT_TEXTS(SalesDiscountAccCode)
    FRONT_TEXTS(PurchaseCostCode)
    FRONT_TEXTS(SalesCostCode)
    FRONT_TEXTS(DiscountedVATAccCode)
    FRONT_TEXTS(PromiseVATAccCode)
    int Get_VATRatio(int index) const { return int(std::lrint(record_->Get_VATRatio(index))); }  // halves to even
    void Set_VATRatio(int index, int value) { record_->Set_VATRatio(index, value); }
};

#undef FRONT
#undef FRONT_LETTER
#undef FRONT_LETTERS
#undef FRONT_TEXTS
#undef FRONT_ONE_OF
#undef FRONT_SEVEN
#undef PAPER
