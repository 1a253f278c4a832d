#pragma once

#include <memory>

#include "platform/runtime/text.h"

// Settings of the general product line that a host and its modules share. Each interface is a list of macros.
// VALUE(name, type) has a reader Get_NAME and a writer Set_NAME, and LIST(name, type, count) has the same with an index
// from 1. Flags are 16 bits.

// clang-format off
#define BRIDGE_INTEGRATION(VALUE, LIST) VALUE(Integrated, qint16) VALUE(AccCode, QString)

#define CA_INTEGRATION(VALUE, LIST)                                                                                   \
    VALUE(SalesDetail, qint16) VALUE(CustomerDetail, qint16) VALUE(CustomerAccCode, QString) VALUE(SalesAccCode, QString)

#define INVENTORY_INTEGRATION(VALUE, LIST)                                                                            \
    VALUE(BuyingAccDetailed, qint16) VALUE(BuyingAccCode, QString) VALUE(RetBuyingAccCode, QString)                   \
    VALUE(SalesAccDetailed, qint16) VALUE(SalesAccCode, QString) VALUE(RetSalesAccCode, QString)                      \
    VALUE(SalesAccCode1, QString) VALUE(SalesAccCode2, QString) VALUE(SalesAccCode3, QString)

#define INVOICE_INTEGRATION(VALUE, LIST)                                                                              \
    VALUE(SalesInvIntegrated, qint16) VALUE(PurchaseInvIntegrated, qint16) VALUE(WHTransferIntegrated, qint16)        \
    VALUE(SalesAccCodePerCode1, qint16) VALUE(SalesCodeCount, qint8) LIST(CodeValue, qint8, 4)                        \
    LIST(SalesCode, qint8, 4) VALUE(SalesDiscountIntegrated, qint16) VALUE(PurchaseDiscountIntegrated, qint16)        \
    VALUE(ChangeByCode2, qint16) VALUE(Code2Value, qint8) LIST(PurchaseAccCode, QString, 7)                           \
    LIST(SalesDiscountAccCode, QString, 7) LIST(PurchaseCostCode, QString, 2) LIST(SalesCostCode, QString, 2)         \
    VALUE(SaveQuantityInfoOnAcc, qint16) VALUE(ChangeSalesDiscOnPurch, qint16) VALUE(MultipleVAT, qint16)             \
    VALUE(VATCount, qint8) LIST(VATRatio, double, 7) LIST(DiscountedVATAccCode, QString, 7)                           \
    LIST(PromiseVATAccCode, QString, 7) LIST(RetDiscountedVAT, QString, 7) LIST(RetPaymentVAT, QString, 7)            \
    VALUE(DiscountPerItem, qint16) VALUE(DiscountID, qint8) VALUE(PurchaseDiscountPerItem, qint16)                    \
    VALUE(SalesDiscountPerItem, qint16) VALUE(PurchaseDiscountSalesCode, qint8) VALUE(SalesDiscountSalesCode, qint8)  \
    VALUE(QuantityID, qint8) VALUE(RoundationAccCode, QString) VALUE(VATPerItem, qint16)                              \
    VALUE(RoundationCreditAccCode, QString) VALUE(Code2VAT, qint16)

#define GV_PARAMETERS(VALUE, LIST)                                                                                    \
    VALUE(LocalWarehouse, qint16) VALUE(Promotion, qint16) VALUE(PriceSystem, qint16) VALUE(MultipleCash, qint16)     \
    VALUE(FirmFXType, qint8) VALUE(SalesmanSystem, qint16) VALUE(FXSystem, qint16) VALUE(FXRatio, qint8)              \
    VALUE(CustomerReportCode, qint16) VALUE(IntegratedAccountSystem, qint16) VALUE(FXIntegrationDebitCode, QString)   \
    VALUE(FXIntegrationCreditCode, QString) VALUE(AskUserIdOnIntegration, qint16) VALUE(SerialIDSystem, qint16)       \
    VALUE(MixPackSystem, qint16) VALUE(PrivateAccClosingByProject, qint16) VALUE(PrivateAccFormNotShow, qint16)       \
    VALUE(BranchIncludedCostingSystem, qint16) VALUE(BranchSupportAccounting, qint16) VALUE(CAUsageType, int)         \
    VALUE(PurchaseOTVCode, QString) VALUE(SalesOTVCode, QString) VALUE(RefCodeSupport, qint16)                        \
    LIST(ReferenceCode, QString, 5) VALUE(BankIntegrated, qint16) VALUE(EntityCode, int) VALUE(HeadQuarterCode, int)  \
    VALUE(EntityTitle, QString) VALUE(IsHeadQuarter, qint16) VALUE(BranchIDs, QString) VALUE(MultipleCompany, qint16) \
    VALUE(RoundScale, int) VALUE(PurchaseRetDiscountPerItem, qint16) VALUE(SalesRetDiscountPerItem, qint16)           \
    VALUE(PurchaseRetDiscountSalesCodeId, qint8) VALUE(SalesRetDiscountSalesCodeId, qint8)                            \
    VALUE(VariantConfiguratorSystem, qint16) VALUE(PurchOTVSalesCodeId, qint8) VALUE(SalesOTVSalesCodeId, qint8)      \
    VALUE(PurchRetOTVCode, QString) VALUE(SalesRetOTVCode, QString) VALUE(InventoryCASystemType, int)                 \
    VALUE(VariantConfDescType, int) VALUE(InventoryCASystemType_CBck6, QString)                                       \
    VALUE(InventoryCASystemType_CBck7, QString) VALUE(DetailedPriceList, qint16) VALUE(PrintAccountingVoucher, QString)
// clang-format on

#define OFFER_VALUE(Name, Type)          \
    virtual Type Get_##Name() const = 0; \
    virtual void Set_##Name(Type value) = 0;
#define OFFER_LIST(Name, Type, Count)             \
    virtual Type Get_##Name(int index) const = 0; \
    virtual void Set_##Name(int index, Type value) = 0;

// Accounting settings for one kind of cheque or promissory note. (IIntegration is another interface, which forms use.)
class IBridgeIntegration {
public:
    virtual ~IBridgeIntegration() = default;
    BRIDGE_INTEGRATION(OFFER_VALUE, OFFER_LIST)
};

// Accounting settings for current accounts.
class ICAIntegration {
public:
    virtual ~ICAIntegration() = default;
    CA_INTEGRATION(OFFER_VALUE, OFFER_LIST)
};

class IInventoryIntegration {
public:
    virtual ~IInventoryIntegration() = default;
    INVENTORY_INTEGRATION(OFFER_VALUE, OFFER_LIST)
};

class IInvoiceIntegration {
public:
    virtual ~IInvoiceIntegration() = default;
    INVOICE_INTEGRATION(OFFER_VALUE, OFFER_LIST)
};

// The object that implements IQvBasisClass also implements this interface. Its functions return the same records to
// every caller.
class IGV {
public:
    virtual ~IGV() = default;
    GV_PARAMETERS(OFFER_VALUE, OFFER_LIST)

    virtual std::shared_ptr<IBridgeIntegration> Get_Customer_PNIntegration() = 0;
    virtual std::shared_ptr<IBridgeIntegration> Get_Customer_CheckIntegration() = 0;
    virtual std::shared_ptr<IBridgeIntegration> Get_Company_PNIntegration() = 0;
    virtual std::shared_ptr<IBridgeIntegration> Get_Company_CheckIntegration() = 0;
    virtual std::shared_ptr<ICAIntegration> Get_CAIntegration() = 0;
    virtual std::shared_ptr<IInventoryIntegration> Get_InventoryIntegration() = 0;
    virtual std::shared_ptr<IInvoiceIntegration> Get_InvoiceIntegration() = 0;
};

#undef OFFER_VALUE
#undef OFFER_LIST
