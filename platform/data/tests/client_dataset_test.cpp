#include "platform/data/client_dataset.h"

#include <gtest/gtest.h>

#include "platform/data/data_source.h"
#include "platform/runtime/exceptions.h"

namespace {

// A table of employees that records all events.
struct Table {
    TClientDataSet set;
    TDataSource source;
    QStringList events;

    Table() {
        set.FieldDefs = {{u"SICILNO"_s, ftWideString, 6}, {u"YAS"_s, ftSmallint},
                         {u"UCRET"_s, ftFloat},           {u"GIRIS"_s, ftDate},
                         {u"EMEKLI"_s, ftBoolean},        {u"NOTLAR"_s, ftWideMemo}};
        const std::pair<TNotifyEvent*, const char*> all[] = {
            {&set.BeforeOpen, "BeforeOpen"},   {&set.AfterOpen, "AfterOpen"},       {&set.BeforeClose, "BeforeClose"},
            {&set.AfterClose, "AfterClose"},   {&set.BeforeInsert, "BeforeInsert"}, {&set.AfterInsert, "AfterInsert"},
            {&set.BeforePost, "BeforePost"},   {&set.AfterPost, "AfterPost"},       {&set.BeforeCancel, "BeforeCancel"},
            {&set.AfterCancel, "AfterCancel"}, {&set.BeforeDelete, "BeforeDelete"}, {&set.AfterDelete, "AfterDelete"}};
        for (const auto& [event, name] : all)
            *event = [this, text = QString::fromLatin1(name)](TObject*) { events.append(text); };
        source.OnStateChange = [this](TObject*) { events.append(u"state %1"_s.arg(int(source.State()))); };
        source.OnDataChange = [this](TObject*, TField* field) {
            events.append(field ? u"data "_s + field->FieldName : u"data"_s);
        };
        source.SetDataSet(&set);
    }
    QStringList NewEvents() { return std::exchange(events, {}); }
    void Add(const QString& number, double wage) {
        set.Append();
        set.FieldByName(u"SICILNO")->SetAsString(number);
        set.FieldByName(u"UCRET")->SetAsFloat(wage);
        set.Post();
    }
    QStringList EmployeeNumbers() {
        QStringList numbers;
        for (set.First(); !set.Eof(); set.Next()) numbers.append(set.FieldByName(u"sicilno")->AsString());
        return numbers;
    }
};

}  // namespace

TEST(ClientDataSet, EventsComeInOrder) {
    Table table;
    table.set.Open();
    EXPECT_EQ(table.NewEvents(), (QStringList{u"BeforeOpen"_s, u"state 1"_s, u"data"_s, u"AfterOpen"_s}));
    table.set.Insert();
    EXPECT_EQ(table.NewEvents(), (QStringList{u"BeforeInsert"_s, u"state 3"_s, u"data"_s, u"AfterInsert"_s}));
    table.set.FieldByName(u"YAS")->SetAsInteger(40);
    EXPECT_EQ(table.NewEvents(), QStringList{u"data YAS"_s});
    table.set.Post();
    EXPECT_EQ(table.NewEvents(), (QStringList{u"BeforePost"_s, u"state 1"_s, u"data"_s, u"AfterPost"_s}));
    table.set.Edit();
    table.set.Cancel();
    EXPECT_EQ(table.NewEvents(),
              (QStringList{u"state 2"_s, u"BeforeCancel"_s, u"state 1"_s, u"data"_s, u"AfterCancel"_s}));
    table.set.Delete();
    EXPECT_EQ(table.NewEvents(), (QStringList{u"BeforeDelete"_s, u"data"_s, u"AfterDelete"_s}));
    table.set.Close();
    EXPECT_EQ(table.NewEvents(), (QStringList{u"BeforeClose"_s, u"state 0"_s, u"AfterClose"_s}));
}

TEST(ClientDataSet, AbortInABeforeEventChangesNothing) {
    Table table;
    table.set.Open();
    table.Add(u"1"_s, 10);
    table.set.BeforePost = [](TObject*) { Abort(); };
    table.set.BeforeDelete = [](TObject*) { Abort(); };
    table.set.Edit();
    table.set.FieldByName(u"UCRET")->SetAsFloat(20);
    EXPECT_THROW(table.set.Post(), EAbort);
    EXPECT_EQ(table.set.State(), TDataSetState::Edit);
    EXPECT_EQ(table.set.FieldByName(u"UCRET")->AsFloat(), 20);
    table.set.Cancel();
    EXPECT_EQ(table.set.FieldByName(u"UCRET")->AsFloat(), 10);
    EXPECT_THROW(table.set.Delete(), EAbort);
    EXPECT_EQ(table.set.RecordCount(), 1);
}

TEST(ClientDataSet, MovesAndChangesRecords) {
    Table table;
    EXPECT_TRUE(table.set.IsEmpty());
    table.set.Open();
    EXPECT_TRUE(table.set.IsEmpty() && table.set.Bof() && table.set.Eof());
    for (int i = 1; i <= 4; ++i) table.Add(QString::number(i), i);
    EXPECT_EQ(table.EmployeeNumbers().join(u""), u"1234"_s);
    EXPECT_TRUE(table.set.Eof());
    EXPECT_EQ(table.set.RecNo(), 4);
    EXPECT_EQ(table.set.MoveBy(-10), -3);
    EXPECT_TRUE(table.set.Bof() && !table.set.Eof());
    EXPECT_EQ(table.set.MoveBy(1), 1);
    table.set.Delete();
    EXPECT_EQ(table.set.FieldByName(u"SICILNO")->AsString(), u"3"_s);
    table.set.Insert();
    table.set.FieldByName(u"SICILNO")->SetAsString(u"X"_s);
    table.set.Next();  // stores the inserted record
    EXPECT_EQ(table.set.FieldByName(u"SICILNO")->AsString(), u"3"_s);
    table.set.Insert();
    table.set.Next();  // discards the inserted record, in which nothing was written
    EXPECT_EQ(table.EmployeeNumbers().join(u""), u"1X34"_s);
    table.set.Close();
    EXPECT_TRUE(table.set.IsEmpty());
    EXPECT_EQ(table.set.FieldCount(), 0);
}

TEST(Field, ConvertsValuesOrRaisesErrorWithItsLabel) {
    Table table;
    table.set.Open();
    table.set.Insert();
    TField* number = table.set.FieldByName(u"SICILNO");
    TField* age = table.set.FieldByName(u"YAS");
    TField* wage = table.set.FieldByName(u"UCRET");
    TField* start = table.set.FieldByName(u"GIRIS");

    EXPECT_TRUE(age->IsNull());
    EXPECT_EQ(age->AsInteger(), 0);
    EXPECT_EQ(age->AsString(), QString());
    EXPECT_EQ(start->AsDateTime(), 0);

    age->SetAsString(u" 42 "_s);
    EXPECT_EQ(age->AsInteger(), 42);
    age->SetAsFloat(10.5);
    EXPECT_EQ(age->AsInteger(), 10);  // halves are rounded to the even number
    age->SetAsString(u""_s);
    EXPECT_TRUE(age->IsNull());

    wage->SetAsString(u"1234,5"_s);
    EXPECT_EQ(wage->AsFloat(), 1234.5);
    EXPECT_EQ(wage->AsString(), u"1234,5"_s);
    start->SetAsString(u"05.01.2023"_s);
    EXPECT_EQ(start->AsDateTime(), EncodeDate(2023, 1, 5));
    start->SetAsDateTime(EncodeDate(2023, 1, 5) + 0.75);
    EXPECT_EQ(start->AsString(), u"05.01.2023"_s);

    number->SetAsString(u"12345678"_s);
    EXPECT_EQ(number->AsString(), u"123456"_s);
    number->SetAsString(u"ŞIK"_s);

    const auto message = [](auto action) -> QString {
        try {
            action();
        } catch (const EDatabaseError& error) {
            return error.Message();
        }
        return {};
    };
    EXPECT_EQ(message([&] { age->SetAsString(u"kırk"_s); }), u"YAS: 'kırk' geçerli bir sayı değil"_s);
    EXPECT_EQ(message([&] { start->SetAsString(u"31.02.2023"_s); }), u"GIRIS: '31.02.2023' geçerli bir tarih değil"_s);
    EXPECT_EQ(message([&] { number->AsInteger(); }), u"SICILNO: 'ŞIK' geçerli bir sayı değil"_s);
    EXPECT_NE(message([&] { age->SetAsInteger(40000); }), QString());
    EXPECT_EQ(message([&] { table.set.FieldByName(u"ADI"); }), u"Field 'ADI' not found"_s);
    table.set.Post();
    EXPECT_NE(message([&] { age->SetAsInteger(1); }), QString());

    EXPECT_TRUE(age->IsValidChar(u'-') && !age->IsValidChar(u','));
    EXPECT_TRUE(wage->IsValidChar(u',') && !wage->IsValidChar(u'.') && !wage->IsValidChar(u'e'));
    EXPECT_TRUE(number->IsValidChar(u'ğ'));
}
