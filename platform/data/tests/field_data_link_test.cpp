/*
 * Checks how an edit control and a field are kept in step by TFieldDataLink, with FakeEdit in the
 * part of the control. Changes in the data set pass through the data source to the link, whose
 * callbacks update the text and the writable flag. Typed text goes the other way, but it stays in
 * the control until a post or UpdateRecord asks for it. The last test covers sources and data sets
 * that are destroyed while still connected.
 */
#include "platform/data/field_data_link.h"

#include <gtest/gtest.h>

#include "platform/data/client_dataset.h"
#include "platform/runtime/exceptions.h"

namespace {

// Uses a data link as an edit control would.
struct FakeEdit {
    TClientDataSet set;
    TDataSource source;
    TFieldDataLink link;
    QString text;
    bool writable = false;

    FakeEdit() {
        set.FieldDefs = {{u"AD"_s, ftWideString, 20}, {u"YAS"_s, ftInteger}};
        // The callbacks hold this, so a FakeEdit must not be copied or moved. They are set before
        // the set opens, so that its first notifications reach them.
        link.OnDataChange = [this] { text = link.Field() ? link.Field()->DisplayText() : QString(); };
        link.OnEditingChange = [this] { writable = link.Editing(); };
        link.OnUpdateData = [this] { link.Field()->SetAsString(text); };
        link.SetDataSource(&source);
        link.SetFieldName(u"YAS"_s);
        source.SetDataSet(&set);
        set.Open();
    }
    // Edit comes first because it can refuse, and then neither the text nor the modified mark may
    // change.
    void Type(const QString& typed) {
        if (!link.Edit()) return;
        text = typed;
        link.Modify();
    }
};

}  // namespace

TEST(FieldDataLink, TypingInsertsARecordAndPostStoresIt) {
    FakeEdit fakeEdit;
    EXPECT_FALSE(fakeEdit.writable);
    fakeEdit.Type(u"41"_s);
    EXPECT_TRUE(fakeEdit.writable);
    // The set has no records, so editing starts by inserting one.
    EXPECT_EQ(fakeEdit.set.State(), TDataSetState::Insert);
    // The field is still empty here, because Post is what fetches the text through OnUpdateData.
    EXPECT_TRUE(fakeEdit.link.Field()->IsNull());
    fakeEdit.set.Post();
    EXPECT_EQ(fakeEdit.set.FieldByName(u"YAS")->AsInteger(), 41);
    EXPECT_FALSE(fakeEdit.writable);

    fakeEdit.Type(u"x"_s);
    // SetAsString can't turn x into an integer. The link stays modified after the error, so the
    // text isn't taken for stored.
    EXPECT_THROW(fakeEdit.link.UpdateRecord(), EDatabaseError);
    EXPECT_TRUE(fakeEdit.link.Modified());
    fakeEdit.link.Reset();
    EXPECT_EQ(fakeEdit.text, u"41"_s);
    fakeEdit.Type(u"42"_s);
    fakeEdit.set.Cancel();
    EXPECT_EQ(fakeEdit.text, u"41"_s);
}

TEST(FieldDataLink, IgnoresChangesOfOtherFields) {
    FakeEdit fakeEdit;
    fakeEdit.set.Insert();
    fakeEdit.set.FieldByName(u"YAS")->SetAsInteger(5);
    EXPECT_EQ(fakeEdit.text, u"5"_s);
    // This text is set behind the link's back. If the change of AD were passed on, OnDataChange
    // would replace it with 5.
    fakeEdit.text = u"typed"_s;
    fakeEdit.set.FieldByName(u"AD")->SetAsString(u"AYŞE"_s);
    EXPECT_EQ(fakeEdit.text, u"typed"_s);
    fakeEdit.set.Close();
    EXPECT_EQ(fakeEdit.text, QString());
    EXPECT_EQ(fakeEdit.link.Field(), nullptr);
}

TEST(FieldDataLink, RefusesToEditReadOnlyFields) {
    FakeEdit fakeEdit;
    fakeEdit.link.SetReadOnly(true);
    EXPECT_FALSE(fakeEdit.link.Edit());
    fakeEdit.link.SetReadOnly(false);
    fakeEdit.set.FieldByName(u"YAS")->ReadOnly = true;
    EXPECT_FALSE(fakeEdit.link.Edit());
    fakeEdit.set.FieldByName(u"YAS")->ReadOnly = false;
    // Without AutoEdit the link can't start editing by itself, but it joins in once the set is
    // being edited.
    fakeEdit.source.AutoEdit = false;
    EXPECT_FALSE(fakeEdit.link.Edit());
    EXPECT_EQ(fakeEdit.set.State(), TDataSetState::Browse);
    fakeEdit.set.Edit();
    EXPECT_TRUE(fakeEdit.link.Edit());
}

TEST(DataSource, SourceAndDataSetMayBeDestroyedInAnyOrder) {
    TClientDataSet set;
    set.FieldDefs = {{u"AD"_s, ftWideString, 20}};
    set.Open();
    TFieldDataLink link;
    auto source = std::make_unique<TDataSource>();
    source->SetDataSet(&set);
    link.SetDataSource(source.get());
    EXPECT_TRUE(link.Active());
    source.reset();
    EXPECT_FALSE(link.Active());
    EXPECT_EQ(link.DataSource(), nullptr);
    // The set must have forgotten the destroyed source, or this would notify an object that no
    // longer exists.
    set.Insert();

    source = std::make_unique<TDataSource>();
    link.SetDataSource(source.get());
    {
        TClientDataSet shortLived;
        shortLived.Open();
        source->SetDataSet(&shortLived);
        EXPECT_TRUE(link.Active());
    }
    // Destroying the set clears the pointer in the source, which in turn makes the link inactive.
    EXPECT_EQ(source->DataSet(), nullptr);
    EXPECT_FALSE(link.Active());
}
