/*
 * Shows real windows, keeps pictures of them and checks the values they show or return. The
 * gallery form brings its own record, while the lookup reads TBLSICIL of the sample company. The
 * lookup leaves its result in ThreadLastValue.
 */
#include <gtest/gtest.h>

#include "framework/controls/db_number.h"
#include "framework/controls/dbn_edit.h"
#include "framework/controls/lookup_window.h"
#include "framework/controls/tests/entry_gallery.h"
#include "framework/controls/zel_edit.h"
#include "framework/database/sample_company.h"
#include "platform/controls/standard.h"
#include "tests/support/company_session.h"
#include "tests/support/printers.h"
#include "tests/support/user.h"

namespace {

class Pictures : public testing::Test {
protected:
    Answers user_;
    CompanySession<> company_{CreateSampleCompany};
};

}  // namespace

TEST_F(Pictures, EntryControlsShowTheirValues) {
    const std::unique_ptr<TEntryGalleryForm> form(CreateComponent<TEntryGalleryForm>());
    form->Show();
    Settle();
    KeepPicture(*form, "entry_controls");
    EXPECT_EQ(form->Tutar->Text(), u"1.234.567,50");
    // FormCreate stored 42000.5. Both controls show it with dots between thousands, a comma and
    // two decimals.
    EXPECT_EQ(form->Ucret->Text(), u"42.000,50");
    EXPECT_EQ(form->Ucret2->Text(), u"42.000,50");
    EXPECT_TRUE(form->Cikis->IsBlank());
}

TEST_F(Pictures, ALookUpIsNarrowedByTyping) {
    // The answer is prepared before ShowLookup, because the window is already open and waiting for
    // the user during that call.
    user_.Form([](TForm& form) {
        KeepPicture(form, "lookup_window");
        Type(u"şahin"_s);
        Press("Return");
    });
    ShowLookup({.table = u"TBLSICIL"_s,
                .columns = {{u"SICILNO"_s, u"Sicil No"_s, ftString},
                            {u"ADI"_s, u"Adı"_s, ftString},
                            {u"SOYADI"_s, u"Soyadı"_s, ftString},
                            {u"GIRISTAR"_s, u"Giriş Tarihi"_s, ftDate}},
                .title = u"Personel Rehberi"_s,
                .restriction = u"ISYERI = '01'"_s});
    // The typed surname leads to its row, and the value of the first column, SICILNO, is returned.
    EXPECT_EQ(ThreadLastValue, u"1002");
    user_.Form([](TForm&) { Press("Escape"); });
    ShowLookup({.table = u"TBLSICIL"_s, .columns = {{u"SICILNO"_s}}});
    // Escape must clear the 1002 of the first lookup, or the caller would take it for a new
    // choice.
    EXPECT_EQ(ThreadLastValue, QString());
}
