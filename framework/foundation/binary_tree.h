#pragma once

#include <QHashFunctions>
#include <functional>
#include <unordered_map>
#include <vector>

#include "platform/runtime/text.h"

struct TNode {
    QString Key;
    QString Data;
    int Left = -1;
    int Right = -1;
    bool IsRemoved = false;
};

// A search tree under text keys, compared by their code units. Nodes keep their place in the order of insertion,
// which callers may hold on to. Node 0 stands for the root.
class TBinaryTree {
public:
    TBinaryTree() = default;
    virtual ~TBinaryTree() = default;
    TBinaryTree(const TBinaryTree&) = delete;
    TBinaryTree& operator=(const TBinaryTree&) = delete;

    int Count() const { return int(nodes_.size()); }
    const TNode& GetNode(int index) const;  // raises EListError

    // Adds a node below the one at `lastPosition`, which a search for the key ended at.
    void Add(const QString& key, const QString& data, int lastPosition);
    // Finds the place itself; a key that is there stays as it is.
    void Add(const QString& key, const QString& data);

    // The index of the key, or -1. `index` is where the search starts and the last node it came to.
    int FindIndex(const QString& key, int& index) const;
    // The node with the greatest key that is not above `key`, or -1.
    int FindLessOrEqualIndex(const QString& key, int& index) const;

    // Tell BinaryTreeProc each node of the subtree, in the order of the keys or against it.
    void AscendingLoop(int node) const { Walk(node, true); }
    void DescendingLoop(int node) const { Walk(node, false); }
    std::function<void(const QString& key, const QString& data)> BinaryTreeProc;

    virtual void Clear();
    // Takes an entry out; all others keep their index.
    virtual void NilItem(int index);
    // Lays the branches out anew, in the order of insertion.
    void ReBuildIndex();

    // The content as one block, for trees that can be stored.
    virtual QByteArray GetAllData() const { return {}; }
    virtual void SetAllData(const QByteArray&) {}

protected:
    virtual void Visit(int index) const;

private:
    int Start(int node) const { return node == 0 ? root_ : node; }
    void Link(int index, int lastPosition);
    void Walk(int node, bool ascending) const;

    std::vector<TNode> nodes_;
    int root_ = -1;
    std::unordered_map<QString, int> indexByKey_;
};
