#include "framework/foundation/number_formats.h"

#include <gtest/gtest.h>

#include "framework/foundation/basis_class.h"
#include "framework/foundation/library_slots.h"
#include "platform/controls/edit.h"
#include "platform/controls/form.h"
#include "tests/support/printers.h"

namespace {

// A form that tells the number of its module and program, as forms of the framework do.
class ProgramForm : public TForm {
public:
    void WndProc(TMessage& message) override {
        if (message.Msg != NumberFormatMessage) return TForm::WndProc(message);
        message.Result = message.WParam == AsksForProgram ? 1428 : message.WParam == AsksForModule ? 301 : 1;
    }
};
class FormWithNumbers : public ProgramForm, public INumberFormats {
public:
    const TZDSVal& NumberFormats() const override { return own; }
    TZDSVal own = {0, 1, 2, 3, 4, 5, 6, 7, 8};
};

class NumberFormatTest : public testing::Test {
protected:
    NumberFormatTest() {
        library_.Export<std::optional<TZDSVal>(DataGlobal, int, int, int)>(
            "GetZDSVal", [](DataGlobal, int user, int module, int program) {
                return std::optional(TZDSVal{0, 0, 0, 3, 0, 0, qint16(user), qint16(module), qint16(program)});
            });
        library_.Export<int(DataGlobal, int, int, int)>("GetZDSOndalikTipi", [this](auto...) { return decimalKind_; });
        session_->SetZelvar_User(7);
    }

    const std::unique_ptr<TBasisClass> session_ = CreateSession(npMirvalen);
    OfferedLibrary library_{u"ZorpDB.DLL"_s};
    int decimalKind_ = 0;
};

}  // namespace

TEST_F(NumberFormatTest, NumberMaskHasDecimalsOfRunningProgram) {
    EXPECT_EQ(GetNumberFormatMask(zdstTutar), u"#,##0.000");
    EXPECT_EQ(GetNumberFormatMask(zdstMiktar), u"#,##0");
    decimalKind_ = 1;
    EXPECT_EQ(GetNumberFormatMask(zdstTutar), u"#,##0.###");
    EXPECT_FALSE(GetZDSTypeText(zdstTutar).isEmpty());
    EXPECT_EQ(GetZDSTypeText(9), QString());
}

TEST_F(NumberFormatTest, ControlUsesDecimalsOfItsForm) {
    const auto ask = [](TForm& form) {
        auto* edit = new TEdit(&form);
        edit->SetParent(&form);
        return GetControlZDSValues(edit);
    };
    ProgramForm form;
    EXPECT_EQ(ask(form), (TZDSVal{0, 0, 0, 3, 0, 0, 7, 301, 1428}));
    FormWithNumbers payroll;
    EXPECT_EQ(ask(payroll), payroll.own);
    TForm plain;
    EXPECT_EQ(ask(plain), std::nullopt);
    EXPECT_EQ(GetControlZDSDecimalKind(&plain), 0);
}
