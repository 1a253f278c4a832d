#include "framework/script/component_wrappers.h"

#include <gtest/gtest.h>

#include "platform/controls/button.h"
#include "platform/controls/combo_box.h"
#include "platform/controls/label.h"
#include "platform/controls/memo.h"
#include "platform/controls/panel.h"
#include "platform/controls/tree_view.h"
#include "platform/script/script_control.h"

namespace {

// A script that has a panel with some controls, and the panel's owner.
struct ComponentWrappers : testing::Test {
    ComponentWrappers() {
        for (TControl* control : std::initializer_list<TControl*>{edit, memo, button, combo, tree, label})
            control->SetParent(panel);
        edit->SetName(u"Adi"_s);
        control.AddObject(u"Form"_s, CreateScriptWrapper(&owner));
        control.AddObject(u"Edit"_s, CreateScriptWrapper(edit));
        control.AddObject(u"Panel"_s, CreateScriptWrapper(panel));
    }
    Variant Eval(const QString& expression) { return control.Eval(expression); }
    QString Failure(const QString& statement) {
        try {
            control.ExecuteStatement(statement);
        } catch (const Exception& error) {
            return error.Message();
        }
        return {};
    }

    TComponent owner;
    TPanel* panel = new TPanel(&owner);
    TEdit* edit = new TEdit(&owner);
    TMemo* memo = new TMemo(&owner);
    TButton* button = new TButton(&owner);
    TComboBox* combo = new TComboBox(&owner);
    TTreeView* tree = new TTreeView(&owner);
    TLabel* label = new TLabel(&owner);
    TScriptControl control;
};

}  // namespace

TEST_F(ComponentWrappers, AScriptReadsAndWritesControls) {
    control.ExecuteStatement(
        uR"(
Edit.Text = "Ayşe" : Edit.SelStart = 1 : Edit.SelLength = 2 : Edit.SelText = "l"
Edit.TabStop = False : Edit.Tag = 7 : Edit.Hint = "ad"
Set list = Form.ComponentList("TCustomEdit")
For Each item In list : names = names & item.ObjClassName & " " : Next
Form.Components(2).Lines.Text = "bir" & vbCrLf & "iki"
Form.Components(4).Items.Add "Ocak" : Form.Components(4).ItemIndex = 0)"_s);
    EXPECT_EQ(edit->Text(), u"Ale"_s);
    EXPECT_FALSE(edit->TabStop);
    EXPECT_EQ(edit->Tag, 7);
    EXPECT_EQ(memo->Lines()->Count(), 2);
    EXPECT_EQ(combo->Text(), u"Ocak"_s);
    EXPECT_EQ(Eval(u"names"_s).ToText(), u"TEdit TMemo "_s);
    EXPECT_EQ(Eval(u"list.Count"_s).ToInt(), 2);
    EXPECT_EQ(Eval(u"Form.ComponentList(\"TNothing\").Count"_s).ToInt(), 0);
    EXPECT_EQ(Eval(u"Edit.Name & Edit.HasParent & Edit.Owner.ComponentCount"_s).ToText(), u"AdiTrue7"_s);
    EXPECT_EQ(Eval(u"Panel.Controls(0).Name"_s).ToText(), u"Adi"_s);
    EXPECT_EQ(Eval(u"TypeName(Form.Components(0))"_s).ToText(), u"IZelTWinControl"_s);
}

TEST_F(ComponentWrappers, PublishedPropertiesAreReachedByName) {
    control.ExecuteStatement(u"Edit.PropertyValue(\"Align\") = \"alClient\""_s);
    EXPECT_EQ(Eval(u"Edit.PropertyValue(\"Align\")"_s).ToInt(), int(TControl::alClient));
    control.ExecuteStatement(u"Edit.PropertyValue(\"Align\") = 0 : Edit.PropertyValue(\"Font\").Size = 15"_s);
    EXPECT_EQ(edit->Align(), TControl::alNone);
    EXPECT_EQ(edit->Font()->Size(), 15);
    EXPECT_EQ(Eval(u"Edit.PropertyValue(\"OnClick\")"_s).ToText(), u"TNotifyEvent"_s);
    EXPECT_EQ(Eval(u"Edit.PropertyValue(\"Visible\")"_s), Variant(true));
    EXPECT_TRUE(Eval(u"Edit.PropertyValue(\"PopupMenu\")"_s).IsNull());
    EXPECT_EQ(Failure(u"Edit.PropertyValue(\"Boyu\") = 3"_s), u"Property Boyu does not exist"_s);
    EXPECT_EQ(Failure(u"x = Edit.PropertyValue(\"Boyu\")"_s), u"Property Boyu does not exist"_s);
    EXPECT_NE(Failure(u"Edit.PropertyValue(\"Font\") = 3"_s), u""_s);
}

TEST_F(ComponentWrappers, EventsAreFiredByName) {
    const QString fire = u"Form.Components(3).InvokeEvent \"OnClick\""_s;
    control.ExecuteStatement(fire);
    int clicks = 0;
    button->OnClick = [&](TObject* sender) { clicks += sender == button; };
    control.ExecuteStatement(fire);
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(Failure(u"Edit.InvokeEvent \"OnTouch\""_s), u"Property OnTouch does not exist"_s);
}

TEST_F(ComponentWrappers, WhatIsGoneOrAnotherFailsCleanly) {
    EXPECT_NE(Failure(u"Set x = Form.Owner"_s), u""_s);
    EXPECT_NE(Failure(u"Set x = Form.Components(99)"_s), u""_s);
    EXPECT_NE(Failure(u"Edit.Top"_s + u" 1, 2"_s), u""_s);
    delete edit;
    EXPECT_EQ(Failure(u"Edit.Text = \"x\""_s), u"Object variable not set"_s);
    EXPECT_THROW(CreateScriptWrapper(nullptr), Exception);
}

TEST_F(ComponentWrappers, AScriptFillsATree) {
    control.AddObject(u"Tree"_s, CreateScriptWrapper(tree));
    control.ExecuteStatement(
        uR"(
Set nodes = Tree.PropertyValue("Items")
company = nodes.AddChild(0, "Şirket")
branch = nodes.AddChild(company, "Şube") : nodes.AddChild branch, "Ayşe"
nodes.Add "Diğer"
Set loose = nodes.GetNewTreeNode : loose.Text = "serbest")"_s);
    EXPECT_EQ(Eval(u"nodes.Count"_s).ToInt(), 4);
    EXPECT_EQ(Eval(u"nodes.Items(1) = branch"_s), Variant(true));
    EXPECT_TRUE(tree->Items()->Item(0)->Expanded());
    EXPECT_EQ(tree->Items()->Item(2)->Text(), u"Ayşe"_s);
    EXPECT_EQ(Failure(u"x = nodes.Items(9)"_s), u"Invalid index"_s);
    EXPECT_NE(Failure(u"x = Tree.Selected.Text"_s), u""_s);
    EXPECT_NE(Failure(u"nodes.AddChild 123456, \"x\""_s), u""_s);
    tree->SetSelected(tree->Items()->Item(1));
    control.ExecuteStatement(u"Tree.Selected.Text = \"Merkez\" : Set Tree.Selected = loose"_s);
    EXPECT_EQ(tree->Selected()->Text(), u"Merkez"_s);
}
