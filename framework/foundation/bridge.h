#pragma once

#include <memory>

#include "platform/runtime/variant.h"

// The interfaces through which a host and its modules share one session. A truth value is a 16-bit number, with -1 for
// true. An operation that fails raises an exception.

// The approved version of the database.
class IApprovedVersion {
public:
    virtual ~IApprovedVersion() = default;
    virtual quint16 Get_Major() const = 0;
    virtual void Set_Major(quint16 value) = 0;
    virtual quint16 Get_Minor() const = 0;
    virtual void Set_Minor(quint16 value) = 0;
    virtual quint16 Get_Release() const = 0;
    virtual void Set_Release(quint16 value) = 0;
};

// How the account codes of the company are built.
class IAccountRecord {
public:
    virtual ~IAccountRecord() = default;
    virtual qint16 Get_FixAccCodeLevel() const = 0;
    virtual void Set_FixAccCodeLevel(qint16 value) = 0;
    virtual qint8 Get_AccCodeLevelCount() const = 0;
    virtual void Set_AccCodeLevelCount(qint8 value) = 0;
    virtual qint8 Get_Levels(int level) const = 0;  // `level` counts from 1
    virtual void Set_Levels(int level, qint8 length) = 0;
};

// Special program parameters: each value has a group and a key.
class ICustomPrm {
public:
    virtual ~ICustomPrm() = default;
    virtual qint16 FindGrpVal(const QString& group, const QString& key) const = 0;
    virtual int Get_Count() const = 0;
    virtual QString Get_Groups(int position) const = 0;
    virtual QString Get_Keys(int position) const = 0;
    virtual QString Get_Values(int position) const = 0;
    virtual QString Get_GrpStrValue(const QString& group, const QString& key) const = 0;
    virtual int Get_GrpIntVal(const QString& group, const QString& key) const = 0;
    virtual double Get_GrpDblVal(const QString& group, const QString& key) const = 0;
    virtual TDateTime Get_GrpDateVal(const QString& group, const QString& key) const = 0;
    virtual void LoadPrgItems() = 0;
    virtual void AddPrgItem(const QString& group, const QString& key, const QString& value) = 0;
    virtual QString Get_Value(const QString& fullKey) const = 0;
    virtual void Set_Value(const QString& fullKey, const QString& value) = 0;
};

// An SQL statement that runs on the session's database.
class IBridgeCommand {
public:
    virtual ~IBridgeCommand() = default;
    virtual void Execute() = 0;
    virtual QString Get_CommandText() const = 0;
    virtual void Set_CommandText(const QString& text) = 0;
};

// The switches of the accounting integration. Not every session interface has them.
class IIntegration5_0_2 {
public:
    virtual ~IIntegration5_0_2() = default;
    virtual qint16 Get_AccountIntegration() const = 0;
    virtual void Set_AccountIntegration(qint16 value) = 0;
    virtual qint16 Get_AccountOnline() const = 0;
    virtual void Set_AccountOnline(qint16 value) = 0;
    virtual qint16 Get_AccountReverseRecord() const = 0;
    virtual void Set_AccountReverseRecord(qint16 value) = 0;
};

// The session as host and modules share it. Each property in qv_basis_properties.inc has a reader Get_NAME and a writer
// Set_NAME.
class IQvBasisClass {
public:
    virtual ~IQvBasisClass() = default;

#define QV_PROPERTY(Name, Type)          \
    virtual Type Get_##Name() const = 0; \
    virtual void Set_##Name(Type value) = 0;
#define QV_FLAG(Name) QV_PROPERTY(Name, qint16)
#include "framework/foundation/qv_basis_properties.inc"

    virtual std::shared_ptr<IAccountRecord> Get_AccountRecord() const = 0;
    virtual std::shared_ptr<IApprovedVersion> Get_ApprovedVersion() const = 0;
    virtual std::shared_ptr<ICustomPrm> Get_CustomParams() const = 0;
    virtual QString Get_TblWhrFN() const = 0;
    virtual QString Get_QvAppName() const = 0;
    virtual void Set_QvAppName(const QString& value) = 0;
    virtual Variant Get_Unsupported() const = 0;
};

// How many decimals a kind of number has (0 to 8).
class IQvDecimals {
public:
    virtual ~IQvDecimals() = default;
    virtual qint8 Get_Decimals(int kind) const = 0;
};
class IQvNumberFormats {
public:
    virtual ~IQvNumberFormats() = default;
    virtual std::shared_ptr<IQvDecimals> Find(int user, int module, int program) const = 0;
};

// What the user may do in one program.
class IQvRight {
public:
    virtual ~IQvRight() = default;
    virtual qint16 Get_View() const = 0;
    virtual qint16 Get_Insert() const = 0;
    virtual qint16 Get_Delete() const = 0;
    virtual qint16 Get_Edit() const = 0;
};
class IQvRights {
public:
    virtual ~IQvRights() = default;
    virtual std::shared_ptr<IQvRight> Find(int module, int program) const = 0;  // null when there is none
};

// The services that a host offers its modules. Only a host implements this interface.
class IQvGlobal {
public:
    virtual ~IQvGlobal() = default;
    virtual std::shared_ptr<IQvNumberFormats> Get_NumberFormats() const = 0;
    virtual std::shared_ptr<IQvRights> Get_Rights() const = 0;
    virtual std::shared_ptr<IQvBasisClass> Get_BasisClass() const = 0;
    virtual QString Get_Text(int textNo, int moduleNo) const = 0;
    virtual std::shared_ptr<IBridgeCommand> NewBridgeCommand() const = 0;
};
