#include <gtest/gtest.h>

#include "framework/foundation/basis_class.h"
#include "framework/foundation/bridge_command.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/number_formats.h"
#include "framework/foundation/thread_session.h"
#include "platform/controls/form.h"
#include "platform/runtime/handles.h"
#include "tests/support/printers.h"

namespace {

// A host that implements all services itself.
struct Host : IQvGlobal, IQvNumberFormats, IQvDecimals {
    std::shared_ptr<IQvNumberFormats> Get_NumberFormats() const override { return Shared<IQvNumberFormats>(); }
    std::shared_ptr<IQvDecimals> Find(int, int, int program) const override {
        return program == 1428 ? Shared<IQvDecimals>() : nullptr;
    }
    qint8 Get_Decimals(int kind) const override { return qint8(kind); }
    std::shared_ptr<IQvRights> Get_Rights() const override { return nullptr; }
    std::shared_ptr<IQvBasisClass> Get_BasisClass() const override { return nullptr; }
    QString Get_Text(int textNo, int moduleNo) const override { return QString(textNo, QChar(moduleNo)); }
    std::shared_ptr<IBridgeCommand> NewBridgeCommand() const override { return command; }

    std::shared_ptr<IBridgeCommand> command = std::make_shared<TBridgeCommand>();

private:
    template <class Interface>
    std::shared_ptr<Interface> Shared() const {
        return {std::shared_ptr<void>(), const_cast<Host*>(this)};
    }
};

class HostServices : public testing::Test {
protected:
    HostServices() { AttachHostSession(*MakeDataGlobal(session_.get(), nullptr, 0, host_)); }
    ~HostServices() override { ActivateDataGlobal(*MakeDataGlobal(nullptr, nullptr, 0, nullptr)); }

    const std::unique_ptr<TBasisClass> session_ = CreateSession(npMirvalen);
    const std::shared_ptr<Host> host_ = std::make_shared<Host>();
};

class MainWindow : public TForm {
public:
    void WndProc(TMessage& message) override {
        if (message.Msg == 3022)
            states.push_back(int(message.WParam));
        else
            TForm::WndProc(message);
    }
    std::vector<int> states;
};

}  // namespace

TEST_F(HostServices, TextsAndDecimalsComeFromHostInsteadOfLibraries) {
    EXPECT_EQ(GetTextById(3, 'x'), u"xxx");
    EXPECT_EQ(GetTextById(-300).size(), 256);
    EXPECT_EQ(GetZDSVal(1, 301, 1428), (TZDSVal{0, 1, 2, 3, 4, 5, 6, 7, 8}));
    EXPECT_EQ(GetZDSVal(1, 301, 1), std::nullopt);
    EXPECT_EQ(TBridgeCommand::GetNewBridgeCommand(), host_->command);
}

TEST_F(HostServices, MainWindowIsNotifiedWhenModuleIsBusy) {
    MainWindow window;
    session_->SetMainFormHandle(HandleOf(&window));
    NotifyHostWaitState(true);
    NotifyHostWaitState(false);
    EXPECT_EQ(window.states, (std::vector{0, 1}));
}
