/*
 * Runs small scripts against real controls through the objects that CreateScriptWrapper makes, and
 * checks the effect on both sides. The fixture builds one owner with seven components and gives
 * the script three of them as Form, Edit and Panel; the other controls are reached through
 * Form.Components or added by a test. The engine is used directly here, so errors arrive in its
 * own English words.
 */
#include "framework/script/component_wrappers.h"

#include <gtest/gtest.h>

#include "platform/controls/button.h"
#include "platform/controls/combo_box.h"
#include "platform/controls/form.h"
#include "platform/controls/label.h"
#include "platform/controls/memo.h"
#include "platform/controls/panel.h"
#include "platform/controls/tree_view.h"
#include "platform/script/script_control.h"
#include "tests/support/user.h"

namespace {

// A script with three objects: an edit, the panel that contains it and other controls, and the owner of them all.
struct ComponentWrappers : testing::Test {
    // The edit gets its parent first, which makes it Panel.Controls(0).
    ComponentWrappers() {
        for (TControl* control : std::initializer_list<TControl*>{edit, memo, button, combo, tree, label})
            control->SetParent(panel);
        edit->SetName(u"Adi"_s);
        control.AddObject(u"Form"_s, CreateScriptWrapper(&owner));
        control.AddObject(u"Edit"_s, CreateScriptWrapper(edit));
        control.AddObject(u"Panel"_s, CreateScriptWrapper(panel));
    }
    Variant Eval(const QString& expression) { return control.Eval(expression); }
    // Returns an empty text when the statement succeeds, so a comparison with an empty text means
    // that no error was raised.
    QString ErrorOf(const QString& statement) {
        try {
            control.ExecuteStatement(statement);
        } catch (const Exception& error) {
            return error.Message();
        }
        return {};
    }

    // Declared before the controls because their initialisers take its address. The script engine
    // is declared last and so is destroyed first, while the objects behind its wrappers still
    // exist.
    TComponent owner;
    // The order of creation gives the indexes in Form.Components: panel 0, edit 1, memo 2, button
    // 3, combo 4, tree 5 and label 6. Scripts below rely on these numbers.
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
    // In "Ayşe", start 1 and length 2 select "yş", and replacing that with "l" leaves "Ale".
    EXPECT_EQ(edit->Text(), u"Ale"_s);
    EXPECT_FALSE(edit->TabStop);
    EXPECT_EQ(edit->Tag, 7);
    EXPECT_EQ(memo->Lines()->Count(), 2);
    EXPECT_EQ(combo->Text(), u"Ocak"_s);
    // ComponentList also finds descendants of the class it is given, in the order of the
    // components. The combo box is no TCustomEdit and stays out.
    EXPECT_EQ(Eval(u"names"_s).ToText(), u"TEdit TMemo "_s);
    EXPECT_EQ(Eval(u"list.Count"_s).ToInt(), 2);
    EXPECT_EQ(Eval(u"Form.ComponentList(\"TNothing\").Count"_s).ToInt(), 0);
    EXPECT_EQ(Eval(u"Edit.Name & Edit.HasParent & Edit.Owner.ComponentCount"_s).ToText(), u"AdiTrue7"_s);
    EXPECT_EQ(Eval(u"Panel.Controls(0).Name"_s).ToText(), u"Adi"_s);
    // The panel gets the general interface of window controls.
    EXPECT_EQ(Eval(u"TypeName(Form.Components(0))"_s).ToText(), u"IZelTWinControl"_s);
}

// Focus, Showing and the clipboard steps need a window that is really shown, so the panel is moved
// to a form here.
TEST_F(ComponentWrappers, ScriptChangesControlsOfVisibleWindow) {
    TForm form(nullptr);
    panel->SetParent(&form);
    panel->SetAlign(TControl::alClient);
    form.Show();
    Settle();
    control.AddObject(u"Memo"_s, CreateScriptWrapper(memo));
    control.AddObject(u"Combo"_s, CreateScriptWrapper(combo));
    // Each step is a statement, and an expression that must be true after it.
    const std::pair<const char*, const char*> steps[] = {
        {"Edit.Left = 20 : Edit.Top = 30 : Edit.Width = 150", "Edit.Left = 20 And Edit.Top = 30 And Edit.Width = 150"},
        {"Set r = Edit.ClientRect", "r.Left = 0 And r.Right = Edit.ClientWidth And r.Bottom = Edit.ClientHeight"},
        {"Panel.ScrollBy 5, -10", "Edit.Left = 25 And Edit.Top = 20"},
        {"Panel.ScaleBy 2, 1", "Edit.Left = 50 And Edit.Width = 300"},
        {"Memo.SetFocus", "Memo.Focused And Not Edit.Focused And Edit.CanFocus"},
        {"Panel.Hide", "Edit.Visible And Not Edit.Showing And Not Edit.CanFocus"},
        {"Panel.Show : Memo.TabOrder = 0", "Edit.Showing And Edit.TabOrder = 1"},
        {R"(Edit.Text = "Ayşe Can" : Edit.SelStart = 5 : Edit.SelLength = 3)", R"(Edit.SelText = "Can")"},
        {"Edit.CutToClipBoard : Memo.PasteFromClipBoard", R"(Edit.Text & Memo.Text = "Ayşe Can")"},
        {"Edit.Undo", R"(Edit.Text = "Ayşe Can")"},
        {"Edit.SelectAll : Edit.CopyToClipBoard : Edit.ClearSelection : Edit.ClearUndo : Edit.Undo",
         R"(Edit.Text = "")"},
        {"Memo.Clear : Memo.PasteFromClipBoard", R"(Memo.Text = "Ayşe Can")"},
        {R"(Memo.Text = "a" & vbCrLf & "bc" : Memo.SelStart = 3 : Memo.SelLength = 1)", R"(Memo.SelText = "b")"},
        {R"(Memo.SelText = "x" : Memo.WordWrap = False)",
         R"(Memo.PropertyValue("Lines").Count = 2 And Right(Memo.Text, 2) = "xc" And Not Memo.WordWrap)"},
        {"Edit.SelStart = 999", "Edit.SelStart = 0"},
        {R"(Edit.Text = "abc" : Edit.SelStart = 1 : Edit.SelStart = 999)", "Edit.SelStart = 3"},
        {R"(Combo.Items.Add "Şubat" : Combo.Items.Add "Ocak" : Combo.Sorted = True : Combo.ItemIndex = 0)",
         R"(Combo.PropertyValue("Text") = "Ocak")"},
        {"Combo.DropDownCount = 3 : Combo.DropDowned = True", "Combo.DropDownCount = 3 And Combo.DropDowned"},
        {"Combo.DropDowned = False : Combo.AutoComplete = False", "Not Combo.DropDowned And Not Combo.AutoComplete"},
        {R"(Combo.PropertyValue("Style") = "csDropDownList" : Combo.AutoComplete = True)", "Combo.AutoComplete"},
        {R"(Set f = Edit.PropertyValue("Font") : f.Weight = 700 : f.Strikethrough = True)",
         R"(Edit.PropertyValue("Font").Bold And f.Strikethrough And Not f.Italic)"},
    };
    // The steps build on each other and can't be reordered. ScrollBy moves the edit from 20, 30 to
    // 25, 20, and ScaleBy 2, 1 then doubles Left to 50 and Width from 150 to 300. Cutting "Can"
    // leaves "Ayşe " in the edit, and Undo brings it back for the copy that the memo pastes later.
    // In "a", line break, "bc" the break counts as two characters, so start 3 is "b". A start of
    // 999 is limited to the length of the text: 0 when empty, 3 for "abc".
    for (const auto& [statement, expectation] : steps) {
        EXPECT_EQ(ErrorOf(QString::fromUtf8(statement)), u""_s) << statement;
        Settle();
        EXPECT_EQ(Eval(QString::fromUtf8(expectation)), Variant(true)) << statement;
    }
    // A divisor of zero must end in a script error instead of a division.
    EXPECT_EQ(ErrorOf(u"Panel.ScaleBy 1, 0"_s), u"Range check error"_s);
    // If the surplus EnableAlign were counted as -1, the DisableAlign after it would only return
    // to 0 and the panel wouldn't be locked.
    control.ExecuteStatement(u"Panel.EnableAlign : Panel.DisableAlign"_s);
    EXPECT_TRUE(panel->IsAlignLocked()) << "one EnableAlign too many is not kept";
    // The form is destroyed at the end of this function, but the panel belongs to the fixture's
    // owner and must outlive it.
    panel->SetParent(nullptr);
}

// PropertyValue accepts an enumeration as a name or as a number, but reads it as a number. An
// object property gives the object itself, so setting a member of Font changes the control.
TEST_F(ComponentWrappers, PublishedPropertiesAreReadAndSetByName) {
    control.ExecuteStatement(u"Edit.PropertyValue(\"Align\") = \"alClient\""_s);
    EXPECT_EQ(Eval(u"Edit.PropertyValue(\"Align\")"_s).ToInt(), int(TControl::alClient));
    control.ExecuteStatement(u"Edit.PropertyValue(\"Align\") = 0 : Edit.PropertyValue(\"Font\").Size = 15"_s);
    EXPECT_EQ(edit->Align(), TControl::alNone);
    EXPECT_EQ(edit->Font()->Size(), 15);
    // Reading an event gives the name of its type, not its handler.
    EXPECT_EQ(Eval(u"Edit.PropertyValue(\"OnClick\")"_s).ToText(), u"TNotifyEvent"_s);
    EXPECT_EQ(Eval(u"Edit.PropertyValue(\"Visible\")"_s), Variant(true));
    // An object property that holds nothing reads as Null.
    EXPECT_TRUE(Eval(u"Edit.PropertyValue(\"PopupMenu\")"_s).IsNull());
    EXPECT_EQ(ErrorOf(u"Edit.PropertyValue(\"Boyu\") = 3"_s), u"Property Boyu does not exist"_s);
    EXPECT_EQ(ErrorOf(u"x = Edit.PropertyValue(\"Boyu\")"_s), u"Property Boyu does not exist"_s);
    EXPECT_EQ(ErrorOf(u"Edit.PropertyValue(\"Font\") = 3"_s), u"Invalid property type: TFont"_s);
    EXPECT_EQ(ErrorOf(u"Edit.PropertyValue(\"Align\") = 9"_s), u"Range check error"_s);
    control.ExecuteStatement(u"Edit.PropertyValue(\"Anchors\") = \"[akTop, akRight]\""_s);
    // A set is read as a bit mask: akTop is bit 1 and akRight bit 2, so 2 + 4 = 6.
    EXPECT_EQ(Eval(u"Edit.PropertyValue(\"Anchors\")"_s).ToInt(), 6);
}

TEST_F(ComponentWrappers, EventsAreFiredByName) {
    const QString fire = u"Form.Components(3).InvokeEvent \"OnClick\""_s;
    // An event without a handler is fired without effect and without an error. Only an unknown
    // event name is refused.
    control.ExecuteStatement(fire);
    int clicks = 0;
    button->OnClick = [&](TObject* sender) { clicks += sender == button; };
    control.ExecuteStatement(fire);
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(ErrorOf(u"Edit.InvokeEvent \"OnTouch\""_s), u"Property OnTouch does not exist"_s);
}

TEST_F(ComponentWrappers, DeletedOrMissingObjectsRaiseErrors) {
    // The owner has no owner itself, so the assignment has no object to give.
    EXPECT_NE(ErrorOf(u"Set x = Form.Owner"_s), u""_s);
    EXPECT_NE(ErrorOf(u"Set x = Form.Components(99)"_s), u""_s);
    EXPECT_NE(ErrorOf(u"Edit.Top"_s + u" 1, 2"_s), u""_s);
    // The wrapper stays in the script after its control is gone, and must raise an error instead
    // of touching freed memory. The fixture's pointer dangles from here on, so this comes after
    // the checks that need the edit.
    delete edit;
    EXPECT_EQ(ErrorOf(u"Edit.Text = \"x\""_s), u"Object variable not set"_s);
    EXPECT_THROW(CreateScriptWrapper(nullptr), Exception);
}

TEST_F(ComponentWrappers, AScriptFillsATree) {
    control.AddObject(u"Tree"_s, CreateScriptWrapper(tree));
    // AddChild returns a number that stands for the node, which is why these results are assigned
    // without Set. Parent 0 makes a node at the top level.
    control.ExecuteStatement(
        uR"(
Set nodes = Tree.PropertyValue("Items")
company = nodes.AddChild(0, "Şirket")
branch = nodes.AddChild(company, "Şube") : nodes.AddChild branch, "Ayşe"
nodes.Add "Diğer"
Set loose = nodes.GetNewTreeNode : loose.Text = "serbest")"_s);
    // The loose node isn't counted, because GetNewTreeNode doesn't put it into the tree.
    EXPECT_EQ(Eval(u"nodes.Count"_s).ToInt(), 4);
    EXPECT_EQ(Eval(u"nodes.Items(1) = branch"_s), Variant(true));
    EXPECT_TRUE(tree->Items()->Item(0)->Expanded());
    // Nodes are numbered from top to bottom with children behind their parent: Şirket, Şube, Ayşe,
    // Diğer.
    EXPECT_EQ(tree->Items()->Item(2)->Text(), u"Ayşe"_s);
    EXPECT_EQ(ErrorOf(u"x = nodes.Items(9)"_s), u"Invalid index"_s);
    EXPECT_NE(ErrorOf(u"x = Tree.Selected.Text"_s), u""_s);
    // A number that belongs to no node must be refused, not followed as if it were one.
    EXPECT_NE(ErrorOf(u"nodes.AddChild 123456, \"x\""_s), u""_s);
    EXPECT_NE(ErrorOf(u"nodes.AddChild loose.NodeObject, \"x\""_s), u""_s) << "a node of no tree, or of another";
    tree->SetSelected(tree->Items()->Item(1));
    // Selecting a node that isn't in the tree raises no error and leaves the selection where it
    // was.
    control.ExecuteStatement(u"Tree.Selected.Text = \"Merkez\" : Set Tree.Selected = loose"_s);
    EXPECT_EQ(tree->Selected()->Text(), u"Merkez"_s);
}
