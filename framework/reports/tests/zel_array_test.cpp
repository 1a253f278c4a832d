/*
 * These tests check arrays whose values are kept under an id and one or two keys, the byte format
 * in which they are stored, and an index searched by the beginning of a path. An array must be
 * created with its id and initial value before it is used. That value fixes the type and is
 * returned for keys that have not been set.
 */
#include "framework/reports/zel_array.h"

#include <gtest/gtest.h>

#include "framework/reports/report_exection_list.h"
#include "tests/support/printers.h"

namespace {

TZelArray CreateArrays() {
    TZelArray arrays;
    arrays.AddArray(1, 255);
    // A text array needs a length. Of the 5 places given here a text can use 4.
    arrays.AddArray(2, QString(), 5);
    arrays.AddArray(3, false);
    return arrays;
}

TEST(KeyedArrays, WrongTypeIsRefusedAndLongTextIsCut) {
    TZelArray arrays = CreateArrays();
    arrays.SetVal1(1, 3, 7);
    // The keys (3) and (3, 0) are different places, so the 7 set under one key is not found under
    // two.
    EXPECT_EQ(arrays.GetVal2(1, 3, 0).ToInt(), 255);
    EXPECT_THROW(arrays.SetVal1(1, 3, true), Exception);
    // A refused value leaves the old one untouched.
    EXPECT_EQ(arrays.GetVal1(1, 3).ToInt(), 7);
    arrays.SetVal1(2, 0, u"ŞAHİNLER"_s);
    EXPECT_EQ(arrays.GetVal1(2, 0).ToText(), u"ŞAHİ"_s);
    // Id 1 is already taken, and the text array with id 9 has no length.
    EXPECT_THROW(arrays.AddArray(1, 0), Exception);
    EXPECT_THROW(arrays.AddArray(9, QString()), Exception);
    // ClearData removes the values but keeps the arrays with their initial values. ClearAll
    // removes the arrays too, so reading then fails.
    arrays.ClearData();
    EXPECT_EQ(arrays.GetVal1(1, 3).ToInt(), 255);
    arrays.ClearAll();
    EXPECT_THROW(arrays.GetVal1(1, 3), Exception);
}

TEST(KeyedArrays, StoredDataHasExactFormat) {
    TZelArray arrays = CreateArrays();
    arrays.SetVal1(1, 0, 255);
    arrays.SetVal1(1, 12, 258);
    arrays.SetVal1(2, 0, u"İş"_s);
    arrays.SetVal1(3, 1, true);
    EXPECT_EQ(arrays.GetArrayData(1).toHex(), "020000000300000031321b100003000000000000000201000000000000");
    EXPECT_EQ(arrays.GetArrayData(2).toHex(), "0100000002000000301b0500ddfe000000");
    EXPECT_EQ(arrays.GetArrayData(3).toHex(), "0100000002000000311b10000b00000000000000ffff000000000000");

    // The arrays must exist before data is read into them. They are new here, so 258 can only come
    // from the data, as the initial value is 255.
    TZelArray read = CreateArrays();
    for (const int id : {1, 2, 3}) read.SetArrayData(id, arrays.GetArrayData(id));
    EXPECT_EQ(read.GetVal1(1, 12).ToInt(), 258);
    EXPECT_EQ(read.GetVal1(2, 0).ToText(), u"İş"_s);
    EXPECT_TRUE(read.GetVal1(3, 1).ToBool());
}

TEST(KeyedArrays, DamagedDataIsReadAsFarAsPossible) {
    const QByteArray first = "ffffff7f02000000301b02004100";
    // Each text is put after one intact record. Reading must stop at the damage without an
    // exception, keep the A already read and leave key 1 at its initial value.
    for (const char* rest :
         {"", "ffffffff", "ffffff7f31", "02000000311bffff42", "02000000311b0000", "02000000301b02004200"}) {
        TZelArray arrays = CreateArrays();
        arrays.SetArrayData(2, QByteArray::fromHex(first + rest));
        EXPECT_EQ(arrays.GetVal1(2, 0).ToText(), u"A"_s) << rest;
        EXPECT_EQ(arrays.GetVal1(2, 1).ToText(), u""_s) << rest;
    }
    // The record is marked as a text, whose value would be a memory address. So the initial value must be returned.
    TZelArray arrays = CreateArrays();
    arrays.SetArrayData(1, QByteArray::fromHex("0100000002000000301b100008000000000000004141414141414141"));
    EXPECT_EQ(arrays.GetVal1(1, 0).ToInt(), 255);
}

TEST(MemoryIndex, ItemsAreFoundAndRemovedByBeginningOfPath) {
    // Paths have two parts. Adding needs the full path, while searching and removing also accept
    // its beginning.
    TMemoryIndex<char> index(2);
    EXPECT_THROW(index.Add({12}, 'a'), EZelvarWarning);
    for (const char item : {'a', 'a', 'b'}) index.Add({12, 100}, item);
    index.Add({12, 238}, 'a');
    index.Add({13, 1}, 'a');
    EXPECT_TRUE(index.RemoveItem({12}, 'a'));
    std::vector<char> found;
    EXPECT_TRUE(index.TryGetValue({12}, found));
    // Below 12 there were a, a, b and a. One a and the b must be left, so RemoveItem does not take
    // away every equal item.
    EXPECT_EQ(found, (std::vector{'a', 'b'}));
    EXPECT_TRUE(index.Remove({12}));
    // Only the item below {13, 1} remains, as Remove takes everything that begins with 12.
    EXPECT_EQ(index.Count(), 1);
    EXPECT_TRUE(TReportExectionList::Instance().IsInExectionList(30, 90));
    EXPECT_FALSE(TReportExectionList::Instance().IsInExectionList(30, 99));
}

}  // namespace
