/*
 * Drives a tag editor with keys, clicks, drags and the clipboard, as a user would. The fixture
 * shows it on a form of fixed size with the focus in it, so typing reaches it at once. Tests
 * compare the tags joined by "|" and watch the events to see which tags were accepted, refused or
 * removed.
 */
#include "framework/controls/tag_editor.h"

#include <gmock/gmock.h>

#include "platform/controls/clipboard.h"
#include "platform/controls/form.h"
#include "tests/support/user.h"

namespace {

class TagEditor : public testing::Test {
protected:
    // The form owns the editor, so editor_ is a plain pointer that is valid while form_ lives. The
    // fixed width matters to the tests on room and rows.
    TagEditor() : form_(CreateComponent<TForm>()), editor_(new TTagEditor(form_.get())) {
        form_->SetBounds(0, 0, 420, 200);
        editor_->SetAlign(TControl::alTop);
        editor_->SetParent(form_.get());
        form_->Show();
        Settle();
        editor_->SetFocus();
    }
    QString Tags() const { return editor_->Tags()->ToList().join(u'|'); }
    // Aims just inside the right end of the tag, past the spacing, at half its height. The mark
    // may be hidden, and then the click lands on the tag itself.
    void ClickCloseMark(int index) {
        const QRect tag = editor_->TagRect(index);
        ClickAt(*editor_, tag.right() - editor_->Spacing - 2, tag.center().y());
    }

    std::unique_ptr<TForm> form_;
    TTagEditor* editor_;
};

TEST_F(TagEditor, SeparatorsEndATagAndDuplicatesAreRefused) {
    std::vector<int> added, removed;
    editor_->OnTagAdded = [&](TObject*, int index, const QString&) { added.push_back(index); };
    editor_->OnTagRemoved = [&](TObject*, int index, const QString&) { removed.push_back(index); };
    // Space, comma and semicolon each end a tag, and the leading space adds none. A is refused as
    // a duplicate of a, and Return accepts iş.
    Type(u" a,b c;A,iş"_s);
    Press("Return");
    // İŞ is the same tag as iş under Turkish case rules. The unfinished "yarım" is dropped by Esc.
    Type(u"İŞ,yarım"_s);
    KeepPicture(*form_, "tag_editor");
    Press("Esc");
    EXPECT_EQ(Tags(), u"a|b|c|iş"_s);
    Press("End");
    Press("Backspace");
    editor_->CaseSensitive = true;
    Type(u"A,"_s);
    EXPECT_EQ(Tags(), u"a|b|c|A"_s);
    // OnTagAdded reports the number of tags after the addition, so the first gives 1, whereas
    // OnTagRemoved gives the index from zero: iş was at 3. With three tags left, A is again the
    // fourth.
    EXPECT_THAT(added, testing::ElementsAre(1, 2, 3, 4, 4));
    EXPECT_THAT(removed, testing::ElementsAre(3));
}

TEST_F(TagEditor, DraggedTagKeepsItsObject) {
    editor_->OnBeforeAccept = [](TObject*, QString& text, int& user) { text += u" Bey"_s, user = 7; };
    Type(u"Ali,"_s);
    Press("Esc");
    Clipboard().SetAsText(u"x y,z"_s);
    // Pasted text is split like typed text, but x, y and z do not get the " Bey" of
    // OnBeforeAccept.
    Press("Ctrl+V");
    // The drop point lies 3 pixels left of z, so the tag is inserted before it, and its object 7
    // must move along.
    DragTo(*editor_, editor_->TagRect(0).center(), *editor_, editor_->TagRect(3).topLeft() + QPoint(-3, 5));
    EXPECT_EQ(Tags(), u"x|y|Ali Bey|z"_s);
    EXPECT_EQ(editor_->TagObject(2), 7);
    Press("Ctrl+X");
    // With no tag selected singly, all are cut. The tag with a space is quoted, as a space would
    // otherwise separate tags.
    EXPECT_EQ(Clipboard().AsText(), u"x,y,\"Ali Bey\",z"_s);
    EXPECT_EQ(Tags(), QString());
}

TEST_F(TagEditor, CloseMarkAsksFirstAndIsHiddenWithoutRoom) {
    editor_->Tags()->Append({u"bir"_s, u"iki"_s});
    // Only "bir" is protected, so the first click changes nothing and the second removes "iki".
    editor_->OnRemoveConfirm = [](TObject*, int, const QString& tag, bool& can) { can = tag != u"bir"; };
    ClickCloseMark(0);
    ClickCloseMark(1);
    EXPECT_EQ(Tags(), u"bir"_s);

    int clicked = -1;
    editor_->OnTagClick = [&](TObject*, int index, const QString&) { clicked = index; };
    editor_->Tags()->Add(QString(80, u'w'));
    // The tag is too wide for the editor and has no close mark, so a click at that place counts as
    // a click on the tag and removes nothing.
    ClickCloseMark(1);
    EXPECT_EQ(clicked, 1);
    EXPECT_LT(editor_->TagRect(1).right(), editor_->ClientWidth() - 64);
}

TEST_F(TagEditor, AutoHeightGrowsWithEachRow) {
    editor_->MultiLine = editor_->AutoHeight = true;
    // Two tags of this width do not fit side by side, so the second starts a new row and adds 40
    // pixels: 48 + 40 = 88.
    editor_->Tags()->Add(QString(22, u'w'));
    Settle();
    EXPECT_EQ(editor_->Height(), 48);
    editor_->Tags()->Add(QString(22, u'w'));
    Settle();
    EXPECT_EQ(editor_->Height(), 88);
}

}  // namespace
