#include "framework/foundation/record_tree.h"

#include <gtest/gtest.h>

#include "framework/foundation/module_numbers.h"
#include "platform/runtime/exceptions.h"
#include "tests/support/printers.h"

namespace {

QString KeysOf(TBinaryTree& tree, bool ascending) {
    QString keys;
    tree.BinaryTreeProc = [&](const QString& key, const QString&) { keys += key; };
    ascending ? tree.AscendingLoop(0) : tree.DescendingLoop(0);
    return keys;
}

}  // namespace

TEST(BinaryTree, KeysAreSortedAndNodesKeepTheirIndex) {
    TBinaryTree tree;
    for (const QString& key : {u"B"_s, u"A"_s, u"C"_s, u"A"_s}) tree.Add(key, u"data"_s);

    EXPECT_EQ(tree.Count(), 3);
    EXPECT_EQ(tree.GetNode(0).Left, 1);
    EXPECT_EQ(tree.GetNode(0).Right, 2);
    EXPECT_EQ(KeysOf(tree, true), u"ABC");
    EXPECT_EQ(KeysOf(tree, false), u"CBA");

    const std::pair<QString, int> cases[] = {{u"BB"_s, 0}, {u"0"_s, -1}, {u"Z"_s, 2}, {u"A"_s, 1}};
    for (const auto& [key, expected] : cases) {
        int start = 0;
        EXPECT_EQ(tree.FindLessOrEqualIndex(key, start), expected) << qPrintable(key);
    }
}

TEST(BinaryTree, RemovingEntryKeepsEntriesBelowIt) {
    TBinaryTree tree;
    for (const QString& key : {u"B"_s, u"A"_s, u"D"_s, u"C"_s, u"E"_s}) tree.Add(key, {});
    tree.NilItem(0);
    tree.NilItem(2);

    int start = 0;
    EXPECT_EQ(tree.FindIndex(u"D"_s, start), -1);
    start = 0;
    EXPECT_EQ(tree.FindIndex(u"C"_s, start), 3);
    tree.Add(u"D"_s, {});
    EXPECT_EQ(KeysOf(tree, true), u"ACDE");
    start = 0;
    EXPECT_EQ(tree.FindLessOrEqualIndex(u"B"_s, start), 1);
}

TEST(RecordTree, TreeStoresCopyOfRecord) {
    struct Right {
        QChar view;
    };
    TRecordTree<Right> tree;
    Right right{u'E'};
    EXPECT_FALSE(tree.FindRecord(u"301-1"_s));
    tree.AddRecord(u"301-1"_s, right);
    right.view = u'H';
    EXPECT_FALSE(tree.FindRecord(u"301-2"_s));
    tree.AddRecord(u"301-2"_s, right);

    ASSERT_TRUE(tree.FindRecord(u"301-1"_s));
    EXPECT_EQ(tree.CurrentKey(), u"301-1");
    EXPECT_EQ(tree.CurrentRecord().view, u'E');
    EXPECT_THROW(tree.Records(2), EListError);
    tree.Clear();
    EXPECT_FALSE(tree.FindRecord(u"301-1"_s));
}

TEST(ModuleNumbers, ModuleNumberIsConvertedToIndex) {
    const std::pair<int, int> places[] = {{0, 0}, {255, 23}, {301, 44}, {302, 45}, {50, 94}};
    for (const auto& [number, place] : places) EXPECT_EQ(GetModulIndex(number), place);
    try {
        GetModulIndex(19);
        FAIL();
    } catch (const Exception& e) {
        EXPECT_EQ(e.Message(), u"19 numaralı modul bulunamadı");
    }
}
