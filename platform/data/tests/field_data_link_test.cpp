#include "platform/data/field_data_link.h"

#include <gtest/gtest.h>

#include "platform/data/client_dataset.h"
#include "platform/runtime/exceptions.h"

namespace {

// What an edit does with its link, without an edit.
struct Entry {
    TClientDataSet set;
    TDataSource source;
    TFieldDataLink link;
    QString text;
    bool writable = false;

    Entry() {
        set.FieldDefs = {{u"AD"_s, ftWideString, 20}, {u"YAS"_s, ftInteger}};
        link.OnDataChange = [this] { text = link.Field() ? link.Field()->DisplayText() : QString(); };
        link.OnEditingChange = [this] { writable = link.Editing(); };
        link.OnUpdateData = [this] { link.Field()->SetAsString(text); };
        link.SetDataSource(&source);
        link.SetFieldName(u"YAS"_s);
        source.SetDataSet(&set);
        set.Open();
    }
    void Type(const QString& typed) {
        if (!link.Edit()) return;
        text = typed;
        link.Modify();
    }
};

}  // namespace

TEST(FieldDataLink, TypingStartsARecordAndPostTakesWhatWasTyped) {
    Entry entry;
    EXPECT_FALSE(entry.writable);
    entry.Type(u"41"_s);
    EXPECT_TRUE(entry.writable);
    EXPECT_EQ(entry.set.State(), TDataSetState::Insert);
    EXPECT_TRUE(entry.link.Field()->IsNull());
    entry.set.Post();
    EXPECT_EQ(entry.set.FieldByName(u"YAS")->AsInteger(), 41);
    EXPECT_FALSE(entry.writable);

    entry.Type(u"x"_s);
    EXPECT_THROW(entry.link.UpdateRecord(), EDatabaseError);
    EXPECT_TRUE(entry.link.Modified());
    entry.link.Reset();
    EXPECT_EQ(entry.text, u"41"_s);
    entry.Type(u"42"_s);
    entry.set.Cancel();
    EXPECT_EQ(entry.text, u"41"_s);
}

TEST(FieldDataLink, ShowsItsFieldOnly) {
    Entry entry;
    entry.set.Insert();
    entry.set.FieldByName(u"YAS")->SetAsInteger(5);
    EXPECT_EQ(entry.text, u"5"_s);
    entry.text = u"typed"_s;
    entry.set.FieldByName(u"AD")->SetAsString(u"AYŞE"_s);
    EXPECT_EQ(entry.text, u"typed"_s);
    entry.set.Close();
    EXPECT_EQ(entry.text, QString());
    EXPECT_EQ(entry.link.Field(), nullptr);
}

TEST(FieldDataLink, RefusesToEditWhatIsReadOnly) {
    Entry entry;
    entry.link.SetReadOnly(true);
    EXPECT_FALSE(entry.link.Edit());
    entry.link.SetReadOnly(false);
    entry.set.FieldByName(u"YAS")->ReadOnly = true;
    EXPECT_FALSE(entry.link.Edit());
    entry.set.FieldByName(u"YAS")->ReadOnly = false;
    entry.source.AutoEdit = false;
    EXPECT_FALSE(entry.link.Edit());
    EXPECT_EQ(entry.set.State(), TDataSetState::Browse);
    entry.set.Edit();
    EXPECT_TRUE(entry.link.Edit());
}

TEST(DataSource, MayGoBeforeItsSetOrItsLinks) {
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
    set.Insert();

    source = std::make_unique<TDataSource>();
    link.SetDataSource(source.get());
    {
        TClientDataSet shortLived;
        shortLived.Open();
        source->SetDataSet(&shortLived);
        EXPECT_TRUE(link.Active());
    }
    EXPECT_EQ(source->DataSet(), nullptr);
    EXPECT_FALSE(link.Active());
}
