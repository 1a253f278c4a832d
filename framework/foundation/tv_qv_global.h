#pragma once

#include "framework/foundation/basis_auto_intf_object.h"
#include "framework/foundation/bridge.h"

// The session interface of a session without a host. It stores the values itself.
class TTvQvGlobal : public TBasisAutoIntfObject, public IQvBasisClass, public IIntegration5_0_2 {
public:
    TTvQvGlobal();
    ~TTvQvGlobal() override;

#define QV_PROPERTY(Name, Type)                          \
    Type Get_##Name() const override { return F##Name; } \
    void Set_##Name(Type value) override { F##Name = std::move(value); }
#define QV_FLAG(Name)                                               \
    qint16 Get_##Name() const override { return F##Name ? -1 : 0; } \
    void Set_##Name(qint16 value) override { F##Name = value != 0; }
#include "framework/foundation/qv_basis_properties.inc"

#define QV_FLAG(Name)                                               \
    qint16 Get_##Name() const override { return F##Name ? -1 : 0; } \
    void Set_##Name(qint16 value) override { F##Name = value != 0; }
    QV_FLAG(AccountIntegration)
    QV_FLAG(AccountOnline)
    QV_FLAG(AccountReverseRecord)
#undef QV_FLAG

    std::shared_ptr<IAccountRecord> Get_AccountRecord() const override { return accountRecord_; }
    std::shared_ptr<IApprovedVersion> Get_ApprovedVersion() const override { return approvedVersion_; }
    std::shared_ptr<ICustomPrm> Get_CustomParams() const override { return customParams_; }
    QString Get_TblWhrFN() const override { return {}; }
    // Only a host's application has a name.
    QString Get_QvAppName() const override { return {}; }
    void Set_QvAppName(const QString&) override {}
    Variant Get_Unsupported() const override;

protected:
    const AutomationMembers& Members() const override;

private:
#define QV_PROPERTY(Name, Type) Type F##Name{};
#define QV_FLAG(Name) bool F##Name = false;
#include "framework/foundation/qv_basis_properties.inc"
    bool FAccountIntegration = false;
    bool FAccountOnline = false;
    bool FAccountReverseRecord = false;

    std::shared_ptr<IAccountRecord> accountRecord_;
    std::shared_ptr<IApprovedVersion> approvedVersion_;
    std::shared_ptr<ICustomPrm> customParams_;
};
