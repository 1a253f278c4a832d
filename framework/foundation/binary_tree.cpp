#include "framework/foundation/binary_tree.h"

#include "platform/runtime/exceptions.h"

const TNode& TBinaryTree::GetNode(int index) const {
    if (index < 0 || index >= Count()) throw EListError(u"List index out of bounds (%1)"_s.arg(index));
    return nodes_[size_t(index)];
}

void TBinaryTree::Add(const QString& key, const QString& data, int lastPosition) {
    if (root_ >= 0) GetNode(lastPosition);
    nodes_.push_back({key, data});
    Link(Count() - 1, lastPosition);
}

void TBinaryTree::Add(const QString& key, const QString& data) {
    int last = 0;
    if (FindIndex(key, last) < 0) Add(key, data, last);
}

void TBinaryTree::Link(int index, int lastPosition) {
    const QString& key = nodes_[size_t(index)].Key;
    if (root_ < 0) {
        root_ = index;
    } else {
        TNode& parent = nodes_[size_t(lastPosition)];
        (key < parent.Key ? parent.Left : parent.Right) = index;
    }
    indexByKey_.emplace(key, index);
}

int TBinaryTree::FindIndex(const QString& key, int& index) const {
    if (index == 0) {
        const auto found = indexByKey_.find(key);
        if (found != indexByKey_.end()) return index = found->second;
    }
    if (root_ < 0) return -1;
    index = Start(index);
    while (true) {
        const TNode& node = GetNode(index);
        if (node.Key == key) return index;
        const int next = key < node.Key ? node.Left : node.Right;
        if (next < 0) return -1;
        index = next;
    }
}

int TBinaryTree::FindLessOrEqualIndex(const QString& key, int& index) const {
    int best = -1;
    if (root_ < 0) return best;
    index = Start(index);
    while (true) {
        const TNode& node = GetNode(index);
        if (node.Key <= key) best = index;  // a match further down is nearer to the key
        if (node.Key == key) return best;
        const int next = key < node.Key ? node.Left : node.Right;
        if (next < 0) return best;
        index = next;
    }
}

void TBinaryTree::Walk(int start, bool ascending) const {
    // Keys that were added in order make one long branch, which is too deep for recursion.
    std::vector<int> open;
    int index = Start(start);
    while (index >= 0 || !open.empty()) {
        while (index >= 0) {
            open.push_back(index);
            index = ascending ? GetNode(index).Left : GetNode(index).Right;
        }
        index = open.back();
        open.pop_back();
        Visit(index);
        index = ascending ? GetNode(index).Right : GetNode(index).Left;
    }
}

void TBinaryTree::Visit(int index) const {
    if (BinaryTreeProc) BinaryTreeProc(GetNode(index).Key, GetNode(index).Data);
}

void TBinaryTree::Clear() {
    indexByKey_.clear();
    nodes_.clear();
    root_ = -1;
}

void TBinaryTree::NilItem(int index) {
    GetNode(index);
    nodes_[size_t(index)] = {.IsRemoved = true};
    ReBuildIndex();
}

void TBinaryTree::ReBuildIndex() {
    indexByKey_.clear();
    root_ = -1;
    for (int i = 0; i < Count(); ++i) {
        TNode& node = nodes_[size_t(i)];
        node.Left = node.Right = -1;
        int last = 0;
        if (!node.IsRemoved && FindIndex(node.Key, last) < 0) Link(i, last);
    }
}
