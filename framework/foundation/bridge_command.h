#pragma once

#include "framework/foundation/basis_auto_intf_object.h"
#include "framework/foundation/bridge.h"

// An SQL statement that runs on the database of this session.
class TBridgeCommand : public TBasisAutoIntfObject, public IBridgeCommand {
public:
    TBridgeCommand();

    // Returns a command of the host when this thread uses a host's services, otherwise one of our own.
    static std::shared_ptr<IBridgeCommand> GetNewBridgeCommand();

    void Execute() override;
    QString Get_CommandText() const override { return text_; }
    void Set_CommandText(const QString& text) override { text_ = text; }

protected:
    const AutomationMembers& Members() const override;

private:
    QString text_;
};
