/*
 * Tests the window in which a user chooses an employee for the form he is working in. The fixture
 * opens a form with an employee number field, and Choose opens the window over it and lets a
 * function act as the user. The tests follow the choice to its end: into the field, to nothing
 * when it is cancelled, or to the host when the employee belongs to another company.
 */
#include <gmock/gmock.h>

#include "framework/controls/dbn_edit.h"
#include "framework/controls/lookup_window.h"
#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/forms/host_messages.h"
#include "framework/foundation/scramblers.h"
#include "module/shell/sicil_sec_form.h"
#include "tests/support/payroll_desktop.h"
#include "platform/controls/standard.h"

namespace {

class TEmployeeForm : public TPFormChild {
    Q_OBJECT

public:
    using TPFormChild::TPFormChild;
};

class EmployeeChooser : public testing::Test, protected PayrollDesktop {
protected:
    EmployeeChooser() : form_(Open<TEmployeeForm>()) {
        auto* number = new TDBNEdit(&form_);
        number->SetParent(&form_);
        number->SetDataField(u"SicilNo"_s);
        // The number field is put on the form before this call, and SicilComp is used only after
        // it.
        form_.FormCreate(nullptr);
        form_.SicilComp->SetFocus();
    }

    // Opens the employee chooser, in which `work` does what the user would.
    void Choose(std::function<void(TSicilSecForm&)> work) {
        // The work is registered before the key is pressed, because the window opens and closes
        // during the key press.
        User.Form([work](TForm& chooser) { work(dynamic_cast<TSicilSecForm&>(chooser)); });
        Press("Ctrl+F8");
    }

    TEmployeeForm& form_;
};

}  // namespace

TEST_F(EmployeeChooser, PutsAnEmployeeOfTheCompanyIntoTheForm) {
    Choose([this](TSicilSecForm& chooser) {
        KeepPicture(chooser, "employee_chooser");
        // Answers the look-up that the next click opens, so it has to be registered first.
        User.Form([](TForm& lookup) { lookup.ModalResult = mrOk; });
        ClickOn(*chooser.RehberBtn1);
        EXPECT_EQ(chooser.Isyeri->Text(), u"01");
        EXPECT_EQ(chooser.sicilno->Text(), u"1001");
        EXPECT_EQ(chooser.isim->Text(), u"AYŞE YILMAZ");
        ClickOn(*chooser.TamamBtn);
    });
    EXPECT_EQ(form_.SicilComp->Text(), u"1001");
    EXPECT_EQ(ReadOtoSirDegProgram(), -1);

    Choose([](TSicilSecForm& chooser) {
        chooser.sicilno->SetText(u"1002"_s);
        ClickOn(*chooser.IptalBtn);
    });
    EXPECT_EQ(form_.SicilComp->Text(), u"1001") << "cancelled";
}

TEST_F(EmployeeChooser, ListsOnlyTheCompaniesOfTheUser) {
    const auto listed = [this] {
        QStringList companies;
        Choose([&](TSicilSecForm& chooser) {
            User.Form([&](TForm& lookup) {
                const TStringGrid& list = *dynamic_cast<TLookupWindow&>(lookup).Liste;
                for (int row = 1; row < list.RowCount(); ++row) companies.append(list.Cells(0, row).trimmed());
            });
            ClickOn(*chooser.RehberBtn1);
        });
        // A company can fill several rows of the list, and only its presence matters here.
        companies.removeDuplicates();
        return companies.join(u' ');
    };
    EXPECT_EQ(listed(), u"01 02");
    Change(u"UPDATE TBLKULLANP SET KULLANICI_ISIM='BAŞKA' WHERE ISYERI='02'"_s);
    EXPECT_EQ(listed(), u"01") << "his number is somebody else's there";
    // Gives the user his name back first, so that the last check depends on the deleted row alone.
    Change(Sql(u"UPDATE TBLKULLANP SET KULLANICI_ISIM=%1", ScrambledUserName(Company->Zelvar_User_Name())));
    Change(u"DELETE FROM TBLKULLANP WHERE ISYERI='02'"_s);
    EXPECT_EQ(listed(), u"01");
}

TEST_F(EmployeeChooser, PassesAnEmployeeOfAnotherCompanyToTheHost) {
    Company->SetZelvar_Program(24);
    Host().Messages.clear();
    Choose([](TSicilSecForm& chooser) {
        // The blanks belong to the test: the number must reach the host as "2001", without the one
        // in front.
        chooser.Isyeri->SetText(u"02 "_s);
        chooser.sicilno->SetText(u" 2001"_s);
        ClickOn(*chooser.TamamBtn);
    });
    // The field stays empty, since the number belongs to another company. Employee and program are
    // left to be read after the change, which the host is asked for once.
    EXPECT_EQ(form_.SicilComp->Text(), u"");
    EXPECT_EQ(ReadOtoSirDegEmployee(), u"2001");
    EXPECT_EQ(ReadOtoSirDegProgram(), 24);
    EXPECT_EQ(Host().Count(HostMessage::ChangeCompany), 1);
}

#include "employee_chooser_test.moc"
