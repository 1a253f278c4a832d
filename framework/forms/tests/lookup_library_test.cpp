/*
 * Tests the lookup windows that supply a value, opened by a button tied to an edit or directly by
 * functions. The keys of the user are queued before the call that opens the window. The direct
 * lookups leave their choice in ThreadLastValue.
 */
#include "framework/controls/rehber_btn.h"
#include "framework/forms/tests/base_form_fixture.h"
#include "framework/foundation/lookups.h"

namespace {

using Lookups = BaseForm;

TEST_F(Lookups, AButtonAddsTickedValuesToThoseOfItsEdit) {
    TTestForm* const form = Open();
    auto* const edit = Add<TEdit>(*form);
    auto* const button = Add<TRehberBtn>(*form);
    button->LUTableName = u"SICIL"_s;
    button->LU1_FieldName = u"SICILNO"_s;
    button->LU2_FieldName = u"ADI"_s;
    button->MultipleChoice = true;
    button->SetLUCustomEdit(edit);
    edit->SetText(u"1003"_s);
    // The second window is cancelled after a tick, so the edit must keep what the first one gave.
    user_.Form([](TForm&) { Press("Space"), Press("Return"); }).Form([](TForm&) { Press("Space"), Press("Esc"); });
    button->Click();
    button->Click();
    EXPECT_EQ(edit->Text(), u"1001;1003"_s);
}

TEST_F(Lookups, UsersModulesAndOtherDatabasesAreLookedUp) {
    const auto pick = [&](const QString& typed, const std::function<void()>& show) {
        user_.Form([&](TForm&) { Type(typed), Press("Return"); });
        // Emptied first, so that a lookup without a choice cannot pass with the previous value.
        ThreadLastValue.clear();
        show();
        return ThreadLastValue;
    };
    EXPECT_EQ(pick(u"ışık"_s, [] { ShowUserLookup({.restriction = u"ISYERI='01'"_s}); }), u"3"_s);
    EXPECT_EQ(pick({}, [] { ShowModulLookup({}); }), u"301"_s);

    // The test puts 77 into this database alone, so picking it shows which database was read.
    const CompanyDatabase other(
        [](SqlDriver& driver) { driver.Execute(u"INSERT INTO PMODUL (MODUL_NO) VALUES (77)"_s); });
    const TLookup lookup{.table = u"PMODUL"_s, .columns = {{u"MODUL_NO"_s}}};
    EXPECT_EQ(pick({}, [&] { ShowLookupFull(lookup, {.database = other.FileName(), .user = u"DENEME"_s}); }), u"77"_s);
}

}  // namespace
