/*
 * Keeps session parameters in memory behind the bridge interfaces. Property lists from the
 * includes are expanded with the KEEP_ macros, which turn an entry into a field with its getter
 * and setter. TTSQvGlobal holds the general values and hands out the integration records, which it
 * creates on demand. Values start out zero or empty and last as long as the object.
 */
#include "framework/product_lines/ts_qv_global.h"

#include <array>

#include "framework/foundation/tv_qv_global.h"
#include "framework/product_lines/gv_bridge.h"
#include "platform/runtime/exceptions.h"

namespace {

// Callers count from 1, the arrays from 0. With a count of 3, index 1 gives 0 and index 3 gives 2,
// while 0 and 4 raise the exception before the array is touched.
size_t PositionOf(int index, int count) {
    if (index < 1 || index > count) throw Exception(u"Hatalı sıra numarası."_s);
    return size_t(index - 1);
}

// Ratios are stored as 32-bit numbers, as hosts do it.
template <class T>
using StoredType = std::conditional_t<std::is_same_v<T, double>, float, T>;

#define KEEP_VALUE(Name, Type)                           \
    Type F##Name{};                                      \
    Type Get_##Name() const override { return F##Name; } \
    void Set_##Name(Type value) override { F##Name = std::move(value); }
// The setter narrows a double to float, so 0.1 reads back as about 0.10000000149.
#define KEEP_LIST(Name, Type, Count)                                                        \
    std::array<StoredType<Type>, Count> F##Name{};                                          \
    Type Get_##Name(int index) const override { return F##Name[PositionOf(index, Count)]; } \
    void Set_##Name(int index, Type value) override { F##Name[PositionOf(index, Count)] = StoredType<Type>(value); }
// The record is made at the first request and kept, so later calls return the same object with the
// values set in it.
#define KEEP_RECORD(Name, Interface, Class)                \
    std::shared_ptr<Interface> F##Name;                    \
    std::shared_ptr<Interface> Get_##Name() override {     \
        if (!F##Name) F##Name = std::make_shared<Class>(); \
        return F##Name;                                    \
    }

class TIntegration : public IBridgeIntegration {
    bool FIntegrated = false;
    // True reads as -1, the automation form of a Boolean, so setting 1 reads back as -1.
    qint16 Get_Integrated() const override { return FIntegrated ? -1 : 0; }
    void Set_Integrated(qint16 value) override { FIntegrated = value != 0; }
    KEEP_VALUE(AccCode, QString)
};

class TCAIntegration : public ICAIntegration {
    CA_INTEGRATION(KEEP_VALUE, KEEP_LIST)
};

class TInventoryIntegration : public IInventoryIntegration {
    INVENTORY_INTEGRATION(KEEP_VALUE, KEEP_LIST)
};

class TInvoiceIntegration : public IInvoiceIntegration {
    INVOICE_INTEGRATION(KEEP_VALUE, KEEP_LIST)
};

class TTSQvGlobal : public TTvQvGlobal, public IGV {
    QString Get_TblWhrFN() const override { return u"SUBE_KODU"_s; }

    GV_PARAMETERS(KEEP_VALUE, KEEP_LIST)
    KEEP_RECORD(Customer_PNIntegration, IBridgeIntegration, TIntegration)
    KEEP_RECORD(Customer_CheckIntegration, IBridgeIntegration, TIntegration)
    KEEP_RECORD(Company_PNIntegration, IBridgeIntegration, TIntegration)
    KEEP_RECORD(Company_CheckIntegration, IBridgeIntegration, TIntegration)
    KEEP_RECORD(CAIntegration, ICAIntegration, TCAIntegration)
    KEEP_RECORD(InventoryIntegration, IInventoryIntegration, TInventoryIntegration)
    KEEP_RECORD(InvoiceIntegration, IInvoiceIntegration, TInvoiceIntegration)
};

}  // namespace

std::shared_ptr<IQvBasisClass> CreateTSQvGlobal() { return std::make_shared<TTSQvGlobal>(); }
