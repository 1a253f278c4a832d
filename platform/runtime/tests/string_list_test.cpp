/*
 * Exercises the string list as plain text, as delimited text, as name=value lines, as a sorted set
 * and as a holder of objects. Each view reads and writes the same lines, so the tests fill the
 * list through one and check it through another. Wrong indexes throw, and changes are reported
 * through OnChange, which a BeginUpdate() and EndUpdate() pair holds back.
 */
#include "platform/runtime/string_list.h"

#include <gtest/gtest.h>

#include "platform/runtime/exceptions.h"

TEST(StringList, TextHasALineEndAfterEachLine) {
    TStringList list;
    list.SetText(u"bir\r\niki\n\nüç\rdört"_s);
    EXPECT_EQ(list.ToList(), (QStringList{u"bir"_s, u"iki"_s, u""_s, u"üç"_s, u"dört"_s}));
    // Every line gets an ending when written, the last one included. Reading that text back must
    // not add a sixth, empty line.
    EXPECT_EQ(list.Text(), u"bir\r\niki\r\n\r\nüç\r\ndört\r\n");
    list.SetText(list.Text());
    EXPECT_EQ(list.Count(), 5);
    list.SetText({});
    EXPECT_EQ(list.Count(), 0);
}

TEST(StringList, ReadsAndWritesDelimitedText) {
    const struct {
        const char* text;
        bool strict;
        QStringList lines;
        const char* written;
    } cases[] = {
        {"a,b c,d", false, {u"a"_s, u"b"_s, u"c"_s, u"d"_s}, "a,b,c,d"},
        {"a,b c,d", true, {u"a"_s, u"b c"_s, u"d"_s}, "a,b c,d"},
        {" \"b c\" , d ", false, {u"b c"_s, u"d"_s}, "\"b c\",d"},
        {"\"a \"\"b\"\"\",c", false, {u"a \"b\""_s, u"c"_s}, "\"a \"\"b\"\"\",c"},
        {"a,,b,", false, {u"a"_s, u""_s, u"b"_s, u""_s}, "a,,b,"},
        {",a", true, {u""_s, u"a"_s}, ",a"},
        {"\"\"", false, {u""_s}, "\"\""},
        {"\"a;b\",c", true, {u"a;b"_s, u"c"_s}, "a;b,c"},
        {"\"offen", false, {u"offen"_s}, "offen"},
        {"", false, {}, ""},
    };
    // Without strict mode blanks separate items too, so "b c" needs quotes to stay whole. A
    // doubled quote stands for one, and an unclosed quote runs to the end of the text. A single
    // empty line is written as a pair of quotes, which tells it apart from an empty list.
    for (const auto& [text, strict, lines, written] : cases) {
        TStringList list;
        list.StrictDelimiter = strict;
        list.SetDelimitedText(QString::fromUtf8(text));
        EXPECT_EQ(list.ToList(), lines) << text;
        EXPECT_EQ(list.DelimitedText(), QLatin1StringView(written)) << text;
    }
    TStringList list;
    list.Delimiter = u';';
    list.SetDelimitedText(u"a;b,c"_s);
    EXPECT_EQ(list.DelimitedText(), u"a;b,c");
    // The comma form ignores Delimiter, so here the line b,c needs quotes that the semicolon form
    // can do without.
    EXPECT_EQ(list.CommaText(), u"a,\"b,c\"");
}

TEST(StringList, ReadsAndWritesValuesByName) {
    TStringList list;
    list.Append({u"Server=merkez"_s, u"yalın"_s, u"Sql=a=b"_s});
    EXPECT_EQ(list.Value(u"SERVER"), u"merkez");
    // The first equals sign ends the name, and later ones belong to the value.
    EXPECT_EQ(list.Value(u"Sql"), u"a=b");
    EXPECT_EQ(list.Value(u"yalın"), u"");
    EXPECT_EQ(list.NameAt(1), u"");
    // The name is found in any case, but the whole line is rewritten and takes the new spelling.
    list.SetValue(u"server"_s, u"yedek"_s);
    list.SetValue(u"Port"_s, u"1433"_s);
    // An empty value removes the line, and for an unknown name it adds nothing.
    list.SetValue(u"Sql"_s, {});
    list.SetValue(u"Yok"_s, {});
    EXPECT_EQ(list.ToList(), (QStringList{u"server=yedek"_s, u"yalın"_s, u"Port=1433"_s}));
}

TEST(StringList, SortedListKeepsTurkishOrderWithoutDuplicates) {
    TStringList list;
    list.Append({u"İpek"_s, u"Işık"_s, u"Cem"_s});
    list.SetSorted(true);
    EXPECT_EQ(list.Add(u"Çağla"_s), 1);
    // This equals the line Işık when case is ignored, so Add() returns the index of that line and
    // stores nothing.
    EXPECT_EQ(list.Add(u"IŞIK"_s), 2);
    EXPECT_EQ(list.ToList(), (QStringList{u"Cem"_s, u"Çağla"_s, u"Işık"_s, u"İpek"_s}));
    // A chosen position could break the order, so a sorted list refuses it.
    EXPECT_THROW(list.Insert(0, u"x"_s), EListError);
    list.SetText(u"b\na\nB"_s);
    EXPECT_EQ(list.ToList(), (QStringList{u"a"_s, u"b"_s}));
}

TEST(StringList, KeepsObjectsAndRefusesWrongIndexes) {
    TStringList list;
    TObject object;
    list.Add(u"a"_s);
    // An index equal to the count is allowed here and appends.
    list.Insert(1, u"B"_s, &object);
    EXPECT_EQ(list.ObjectAt(1), &object);
    EXPECT_EQ(list.IndexOf(u"b"), 1);
    EXPECT_EQ(list.IndexOf(u"c"), -1);

    TStringList copy;
    copy.Assign(&list);
    EXPECT_EQ(copy.ObjectAt(1), &object);
    EXPECT_THROW(copy.Assign(nullptr), EConvertError);

    // These are the nearest wrong indexes on either side of a list of two.
    for (const int index : {-1, 2}) {
        EXPECT_THROW(list[index], EListError);
        EXPECT_THROW(list.Delete(index), EListError);
        EXPECT_THROW(list.Set(index, {}), EListError);
        EXPECT_THROW(list.ObjectAt(index), EListError);
    }
}

TEST(StringList, OnChangeFiresOnceForABlockOfChanges) {
    TStringList list;
    int changes = 0;
    // Counts a call only if the list passes itself as the sender.
    list.OnChange = TNotifyEvent([&](TObject* sender) { changes += sender == &list; });
    list.Add(u"a"_s);
    EXPECT_EQ(changes, 1);
    list.BeginUpdate();
    list.Add(u"b"_s);
    list.SetText(u"c\nd"_s);
    EXPECT_EQ(changes, 1);
    list.EndUpdate();
    EXPECT_EQ(changes, 2);
    // A block without changes must stay silent.
    list.BeginUpdate();
    list.EndUpdate();
    EXPECT_EQ(changes, 2);
}
