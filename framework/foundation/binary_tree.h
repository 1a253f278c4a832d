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

// A search tree with text keys, compared by their code units. Nodes keep their index, which follows the order of
// insertion, so callers may store it. Where a start node is given, 0 stands for the root.
class TBinaryTree {
public:
    TBinaryTree() = default;
    virtual ~TBinaryTree() = default;
    TBinaryTree(const TBinaryTree&) = delete;
    TBinaryTree& operator=(const TBinaryTree&) = delete;

    int Count() const { return int(nodes_.size()); }
    const TNode& GetNode(int index) const;  // raises EListError for a wrong index

    // Adds a node below the node at `lastPosition`, where the search for the key has ended.
    void Add(const QString& key, const QString& data, int lastPosition);
    // Finds the right place itself. An existing key keeps its data.
    void Add(const QString& key, const QString& data);

    // Returns the index of the key, or -1. `index` says where the search starts, and returns the last node that it
    // visited.
    int FindIndex(const QString& key, int& index) const;
    // Returns the index of the greatest key that is not above `key`, or -1.
    int FindLessOrEqualIndex(const QString& key, int& index) const;

    // Call BinaryTreeProc for each node of the subtree, in ascending or descending order of the keys.
    void AscendingLoop(int node) const { Walk(node, true); }
    void DescendingLoop(int node) const { Walk(node, false); }
    std::function<void(const QString& key, const QString& data)> BinaryTreeProc;

    virtual void Clear();
    // Removes an entry. All others keep their index.
    virtual void NilItem(int index);
    // Rebuilds the links between the nodes, in the order of insertion.
    void ReBuildIndex();

    // The whole content as bytes, for subclasses that can be stored. This class has none.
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
