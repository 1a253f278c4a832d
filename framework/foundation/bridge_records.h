#pragma once

#include <array>

#include "framework/foundation/basis_auto_intf_object.h"
#include "framework/foundation/bridge.h"

constexpr QStringView BridgeTypeLibrary = u"QvTvBridge.tlb";
constexpr QStringView BridgeLibraryId = u"{4809672E-C265-4046-9F5B-140B0E7CD6E9}";

// The approved version of the database, which host and modules share.
class TApprovedVersion : public TBasisAutoIntfObject, public IApprovedVersion {
public:
    TApprovedVersion();

    quint16 Get_Major() const override { return major_; }
    void Set_Major(quint16 value) override { major_ = value; }
    quint16 Get_Minor() const override { return minor_; }
    void Set_Minor(quint16 value) override { minor_ = value; }
    quint16 Get_Release() const override { return release_; }
    void Set_Release(quint16 value) override { release_ = value; }

protected:
    const AutomationMembers& Members() const override;

private:
    quint16 major_ = 0;
    quint16 minor_ = 0;
    quint16 release_ = 0;
};

// The number and the lengths of the levels in the company's account codes.
class TAccountRecord : public TBasisAutoIntfObject, public IAccountRecord {
public:
    TAccountRecord();

    qint16 Get_FixAccCodeLevel() const override { return fixed_ ? -1 : 0; }
    void Set_FixAccCodeLevel(qint16 value) override { fixed_ = value != 0; }
    qint8 Get_AccCodeLevelCount() const override { return levelCount_; }
    void Set_AccCodeLevelCount(qint8 value) override { levelCount_ = value; }
    qint8 Get_Levels(int level) const override;
    void Set_Levels(int level, qint8 length) override;

protected:
    const AutomationMembers& Members() const override;

private:
    static constexpr int MaxLevels = 8;

    bool fixed_ = false;
    qint8 levelCount_ = 0;
    std::array<qint8, MaxLevels> lengths_{};
};
