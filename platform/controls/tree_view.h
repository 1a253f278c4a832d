#pragma once

#include "platform/controls/win_control.h"

class QTreeWidgetItem;
class TTreeNodes;
class TTreeView;

class TTreeNode : public TPersistent {
    Q_OBJECT
    Q_PROPERTY(QString Text READ Text WRITE SetText)

public:
    ~TTreeNode() override;  // also frees all nodes below it

    QString Text() const;
    void SetText(const QString& text);
    TObject* Data = nullptr;           // not owned
    int Count() const;                 // nodes directly below this one
    TTreeNode* Item(int index) const;  // raises EListError
    bool Expanded() const;
    void Expand(bool withAllBelow);

private:
    friend class TTreeNodes;
    friend class TTreeView;
    explicit TTreeNode(QTreeWidgetItem* item);

    QTreeWidgetItem* item_;
};

// All nodes of a tree. A node's index is its position from the top when the whole tree is expanded.
class TTreeNodes : public TPersistent {
    Q_OBJECT

public:
    int Count() const;
    TTreeNode* Item(int index) const;  // raises "Invalid index"
    bool Contains(const TTreeNode& node) const;
    // Adds a node as the last one on the top level, or below `parent`.
    TTreeNode* Add(const QString& text) { return AddChild(nullptr, text); }
    TTreeNode* AddChild(TTreeNode* parent, const QString& text);
    std::unique_ptr<TTreeNode> CreateDetachedNode();  // creates a node that is in no tree
    void Clear();

private:
    friend class TTreeView;
    explicit TTreeNodes(TTreeView& tree) : tree_(tree) {}

    TTreeView& tree_;
};

class TTreeView : public TWinControl {
    Q_OBJECT
    Q_PROPERTY(TTreeNodes* Items READ Items)
    Q_PROPERTY(TNotifyEvent OnChange MEMBER OnChange)

public:
    explicit TTreeView(TComponent* owner = nullptr);
    ~TTreeView() override;

    TTreeNodes* Items() { return &items_; }
    TTreeNode* Selected() const;  // null for none
    void SetSelected(TTreeNode* node);
    void FullExpand();

    TNotifyEvent OnChange;  // when another node is selected

private:
    TTreeNodes items_;
};
