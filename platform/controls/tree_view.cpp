/*
 * Wraps a QTreeWidget so that each item has a node object. The item stores a pointer to its node
 * and the node one to its item, so no separate map is needed. The node owns the item, and nodes
 * are therefore what gets deleted, never bare items. Texts and counts are read from the items each
 * time.
 */
#include "platform/controls/tree_view.h"

#include <QTreeWidget>

#include "platform/components/guarded.h"
#include "platform/runtime/exceptions.h"

namespace {

const ClassRegistration<TTreeView> registration;

constexpr int NodeRole = Qt::UserRole;

QTreeWidget& Tree(const TControl& view) { return static_cast<QTreeWidget&>(*view.Widget()); }

// The cast back from QObject is valid because only the constructor of TTreeNode writes this role.
TTreeNode* NodeOf(const QTreeWidgetItem* item) {
    return item ? static_cast<TTreeNode*>(item->data(0, NodeRole).value<QObject*>()) : nullptr;
}

}  // namespace

TTreeNode::TTreeNode(QTreeWidgetItem* item) : item_(item) {
    item->setData(0, NodeRole, QVariant::fromValue<QObject*>(this));
}

// Each child's destructor deletes its item, which takes it out of this one's children and so ends
// the loop. If item_ went first, Qt would delete the items below it and leave their nodes with
// dangling pointers.
TTreeNode::~TTreeNode() {
    while (item_->childCount() > 0) delete NodeOf(item_->child(item_->childCount() - 1));
    delete item_;
}

QString TTreeNode::Text() const { return item_->text(0); }
void TTreeNode::SetText(const QString& text) { item_->setText(0, text); }
int TTreeNode::Count() const { return item_->childCount(); }
TTreeNode* TTreeNode::Item(int index) const {
    if (index < 0 || index >= Count()) throw EListError(u"Invalid index"_s);
    return NodeOf(item_->child(index));
}

bool TTreeNode::Expanded() const { return item_->isExpanded(); }
void TTreeNode::Expand(bool withAllBelow) {
    item_->setExpanded(true);
    for (int i = 0; withAllBelow && i < Count(); ++i) Item(i)->Expand(true);
}

int TTreeNodes::Count() const {
    int count = 0;
    for (QTreeWidgetItemIterator item(&Tree(tree_)); *item; ++item) ++count;
    return count;
}

// Counts down while walking the tree: with index 2, the third item visited finds 0 and is
// returned. A negative index or one past the end falls through to the exception.
TTreeNode* TTreeNodes::Item(int index) const {
    for (QTreeWidgetItemIterator item(&Tree(tree_)); index >= 0 && *item; ++item)
        if (index-- == 0) return NodeOf(*item);
    throw EListError(u"Invalid index"_s);
}

bool TTreeNodes::Contains(const TTreeNode& node) const { return node.item_->treeWidget() == &Tree(tree_); }

TTreeNode* TTreeNodes::AddChild(TTreeNode* parent, const QString& text) {
    auto* item = parent ? new QTreeWidgetItem(parent->item_) : new QTreeWidgetItem(&Tree(tree_));
    auto* node = new TTreeNode(item);
    node->SetText(text);
    return node;
}

std::unique_ptr<TTreeNode> TTreeNodes::CreateDetachedNode() {
    return std::unique_ptr<TTreeNode>(new TTreeNode(new QTreeWidgetItem));
}

// QTreeWidget::clear() would delete only the items and leak their nodes.
void TTreeNodes::Clear() {
    while (Tree(tree_).topLevelItemCount() > 0)
        delete NodeOf(Tree(tree_).topLevelItem(Tree(tree_).topLevelItemCount() - 1));
}

TTreeView::TTreeView(TComponent* owner) : TWinControl(owner, new QTreeWidget, true), items_(*this) {
    Tree(*this).setHeaderHidden(true);
    SetSurface(Tree(*this).viewport());
    // Removing nodes can change the current item as well, so the handler is skipped once the view
    // is being destroyed.
    QObject::connect(&Tree(*this), &QTreeWidget::currentItemChanged, this, [this] {
        if (!IsDestroying()) Guarded([this] { OnChange(this); });
    });
}

// The nodes must go while the widget still exists, since their destructors use its items.
TTreeView::~TTreeView() { items_.Clear(); }

TTreeNode* TTreeView::Selected() const { return NodeOf(Tree(*this).currentItem()); }
void TTreeView::SetSelected(TTreeNode* node) { Tree(*this).setCurrentItem(node ? node->item_ : nullptr); }
void TTreeView::FullExpand() { Tree(*this).expandAll(); }

#include "moc_tree_view.cpp"
