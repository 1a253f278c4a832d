/*
 * Tests how controls are read and filled in from outside, first through TUIAccessibleControl
 * itself and then through the QAccessible interfaces that Qt hands out for the widgets.
 */
#include "framework/controls/ui_accessible_control.h"

#include <gtest/gtest.h>

#include <QAccessible>
#include <QWidget>

#include "framework/controls/tests/entry_form.h"
#include "framework/controls/zel_check_box.h"
#include "framework/controls/zel_combo_box.h"
#include "framework/controls/zel_edit.h"
#include "platform/services/command_line.h"
#include "tests/support/printers.h"

namespace {
class Accessible : public testing::Test, public EntryForm {};
}  // namespace

TEST_F(Accessible, ReadsAndSetsTheValuesOfControls) {
    auto& edit = Add<TZelEdit>(u"SICILNO"_s);
    edit.Tag = 12;
    TUIAccessibleControl accessible(edit);
    EXPECT_EQ(accessible.ControlType(), TUIAccessibleControl::Edit);
    // A Tag is appended to the name but not to the automation id. The second test shows that a
    // control without a Tag has the plain name.
    EXPECT_EQ(accessible.Name(), u"SICILNO_12");
    EXPECT_EQ(accessible.AutomationId(), u"SICILNO");
    EXPECT_EQ(accessible.ClassName(), u"TZelEdit");
    accessible.SetValue(u"0001"_s);
    EXPECT_EQ(accessible.Value(), u"0001");
    edit.SetPasswordChar(u"*"_s);
    EXPECT_EQ(accessible.Value(), QString());
    edit.SetEnabled(false);
    // Checked through the edit, because the password character set above makes Value() empty.
    accessible.SetValue(u"0002"_s);
    EXPECT_EQ(edit.Text(), u"0001");

    auto& box = Add<TZelComboBox>();
    box.Items()->Append({u"Aylık"_s, u"Günlük"_s});
    box.SetStyle(TCustomComboBox::csDropDownList);
    TUIAccessibleControl list(box);
    list.SetValue(u"Günlük"_s);
    // Not among the items, so the earlier choice stays.
    list.SetValue(u"Saatlik"_s);
    EXPECT_EQ(list.Value(), u"Günlük");

    auto& tick = Add<TZelCheckBox>();
    tick.SetCaption(u"Emekli"_s);
    TUIAccessibleControl check(tick);
    EXPECT_EQ(check.Name(), u"Emekli");
    check.SetValue(u"true"_s);
    EXPECT_TRUE(tick.Checked());
    EXPECT_EQ(TUIAccessibleControl::CreateAccesibleObject(&edit), nullptr);  // without the switch UIAUTOMATION
}

TEST_F(Accessible, RobotsFindControlsByNameAndFillThemIn) {
    // The switch has to be on the command line before OfferToDesktop() is called.
    const GivenCommandLine started({u"/UIAutomation"_s});
    TUIAccessibleControl::OfferToDesktop();
    auto& edit = Add<TZelEdit>(u"SICILNO"_s);
    auto& box = Add<TZelComboBox>(u"UNVAN"_s);
    box.Tag = 12;
    Show();
    const auto nameOf = [](const TWinControl& control) {
        return QAccessible::queryAccessibleInterface(control.Widget())->text(QAccessible::Name);
    };
    EXPECT_EQ(nameOf(edit), u"SICILNO");
    EXPECT_EQ(nameOf(box), u"UNVAN_12");
    edit.SetText(u"0001"_s);
    QAccessibleInterface* const robot = QAccessible::queryAccessibleInterface(edit.Widget());
    // Replaces from 0 to the character count, thus the whole text, and the new text must arrive in
    // the control itself.
    robot->editableTextInterface()->replaceText(0, robot->textInterface()->characterCount(), u"0002"_s);
    EXPECT_EQ(edit.Text(), u"0002");
    EXPECT_EQ(robot->textInterface()->text(0, 4), u"0002");
}
