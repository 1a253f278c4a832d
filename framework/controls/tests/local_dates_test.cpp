// Dates in the calendar of the session.

#include <gtest/gtest.h>

#include "framework/controls/dbn_edit.h"
#include "framework/controls/farsi_input.h"
#include "framework/controls/tests/entry_form.h"
#include "framework/controls/zel_edit.h"
#include "framework/controls/zel_mask_edit.h"
#include "platform/controls/date_time_picker.h"
#include "platform/data/client_dataset.h"
#include "tests/support/printers.h"

namespace {

// The host converts Iranian dates. Here it only subtracts 621 from the year and keeps day and month.
class LocalDates : public testing::Test, public EntryForm {
protected:
    // The culture and direction are set in the constructor, before a test adds its controls, so
    // the controls find an Iranian session from the start.
    LocalDates() {
        Session->SetRightToLeft(true);
        Session->SetZelvarCulture(ncIran);
        // Dates come as dd.mm.yyyy, so the first six characters are "15.03." and the rest is the
        // year: 2024 - 621 = 1403.
        host_.Export<QString(DataGlobal, QString)>("StrDateToStrFarsi", [](DataGlobal, QString text) {
            return text.left(6) + QString::number(text.mid(6).toInt() - 621);
        });
        // Undoes the export above, so a date survives the way to the screen and back: 1403 + 621 =
        // 2024.
        host_.Export<TDateTime(DataGlobal, QString)>("StrFarsiToDate", [](DataGlobal, QString text) {
            return TextToDate(text.left(6) + QString::number(text.mid(6).toInt() + 621));
        });
    }

    OfferedLibrary host_{u"PlumoDLL.DLL"_s};
};

// The local input is a component owned by the control it covers, so it is found among the
// control's components. The result is null when the control has none.
TDateInput* InputOver(TControl& control) {
    for (int i = 0; i < control.ComponentCount(); ++i)
        if (auto* local = dynamic_cast<TFarsiInput*>(control.Component(i))) return &local->Input();
    return nullptr;
}

}  // namespace

TEST_F(LocalDates, AreShownAndConvertedBackWhenTyped) {
    TClientDataSet sicil;
    sicil.FieldDefs = {{u"GIRISTAR"_s, ftDateTime}};
    sicil.Open();
    TDataSource source;
    source.SetDataSet(&sicil);
    sicil.Append();
    sicil.FieldByName(u"GIRISTAR")->SetAsDateTime(EncodeDate(2024, 3, 15));
    sicil.Post();
    auto& edit = Add<TDBNEdit>();
    edit.SetDataSource(&source);
    edit.SetDataField(u"GIRISTAR"_s);
    int exits = 0;
    edit.OnExit = [&](TObject*) { ++exits; };
    // Gives Tab another control to go to, so that the date edit is left.
    Add<TZelEdit>();
    Show();
    TDateInput* const input = InputOver(edit);
    ASSERT_TRUE(input);
    EXPECT_EQ(input->Text(), u"15.03.1403");
    input->SetFocus();
    Type(u"16.03.1403"_s);
    // Moving the focus earlier may already have counted exits. From here on only the Tab counts,
    // and it must raise OnExit of the edit once, although the focus was in the input over it.
    exits = 0;
    Press("Tab");
    // The field holds the converted date, 1403 + 621 = 2024, while the input goes on showing the
    // local one.
    EXPECT_EQ(sicil.FieldByName(u"GIRISTAR")->AsDateTime(), EncodeDate(2024, 3, 16));
    EXPECT_EQ(input->Text(), u"16.03.1403");
    EXPECT_EQ(exits, 1);
}

TEST_F(LocalDates, OnlyDateControlsAreRecognised) {
    auto& edit = Add<TZelMaskEdit>();
    // The same control changes its answer with its settings: a mask edit counts once it has the
    // date mask, and a picker stops counting when it is set to time.
    EXPECT_FALSE(TFarsiInput::IsItDateComponent(&edit));
    edit.SetEditMask(BuildDateEditMask());
    EXPECT_TRUE(TFarsiInput::IsItDateComponent(&edit));
    auto& picker = Add<TDateTimePicker>();
    EXPECT_TRUE(TFarsiInput::IsItDateComponent(&picker));
    picker.SetKind(TDateTimePicker::dtkTime);
    EXPECT_FALSE(TFarsiInput::IsItDateComponent(&picker));
}
