#include "framework/script/tree_wrappers.h"

#include "framework/foundation/type_library.h"
#include "moc_tree_wrappers.cpp"
#include "platform/runtime/handles.h"

namespace {

constexpr QStringView TreeNodeId = u"{9EBFACCE-1F06-4263-999F-3EE4C08AC16E}";
constexpr QStringView TreeNodesId = u"{98FB7FE4-1A4A-4FC2-B9D7-811A9ECBDB3E}";
const TypeLibraryEntry entries[] = {
    {ComponentLibraryId, ZelPTTreeView::ZelTTreeView::GetZelIID()},
    {ComponentLibraryId, TreeNodeId},
    {ComponentLibraryId, TreeNodesId},
};

const ClassRegistration<ZelPTTreeView> treeView;
const ClassRegistration<ZelPTTreeNode> treeNode;
const ClassRegistration<ZelPTTreeNodes> treeNodes;

TTreeNode& FindNode(const TTreeNodes& nodes, int number) {
    TTreeNode* const node = ObjectOf<TTreeNode>(number);
    if (!node || !nodes.Contains(*node)) RaiseFault(ScriptFault::InvalidCall);
    return *node;
}

// Adds a node below the node with the number `parent`, or at the top level if `parent` is 0 or empty.
int AddChild(TTreeNodes& nodes, const Variant& parent, const QString& text) {
    const int number = parent.IsNothing() ? 0 : ToLong(parent);
    TTreeNode* const above = number ? &FindNode(nodes, number) : nullptr;
    TTreeNode* const node = nodes.AddChild(above, text);
    if (above) above->Expand(true);
    return HandleOf(node);
}

}  // namespace

std::shared_ptr<AutomationObject> ZelPTTreeView::GetZelvarCOMInterface(TObject* object) const {
    return std::make_shared<ZelTTreeView>(object);
}
std::shared_ptr<AutomationObject> ZelPTTreeNode::GetZelvarCOMInterface(TObject* object) const {
    return std::make_shared<TZelTreeNode>(&dynamic_cast<TTreeNode&>(*object));
}
std::shared_ptr<AutomationObject> ZelPTTreeNodes::GetZelvarCOMInterface(TObject* object) const {
    return std::make_shared<TZelTreeNodes>(&dynamic_cast<TTreeNodes&>(*object));
}

const AutomationMembers& ZelPTTreeView::ZelTTreeView::Members() const {
    static const AutomationMembers members =
        MembersOf<TTreeView>(u"IZelTTreeView"_s)
            .Includes(ZelTWinControl::Table())
            .Property(
                u"Selected"_s, [](TTreeView& tree) { return std::make_shared<TZelTreeNode>(tree.Selected()); },
                [](TTreeView&, const Variant&) {});  // has no effect
    return members;
}

TZelTreeNode::TZelTreeNode(TTreeNode* node) : ZelRootObject(node, TreeNodeId) {}
TZelTreeNode::TZelTreeNode(std::unique_ptr<TTreeNode> node) : TZelTreeNode(node.get()) { own_ = std::move(node); }

const AutomationMembers& TZelTreeNode::Members() const {
    static const AutomationMembers members =
        MembersOf<TTreeNode>(u"IZelTreeNode"_s)
            .Property(u"NodeObject"_s, [](TTreeNode& node) { return HandleOf(&node); })
            .Property(u"Text"_s, &TTreeNode::Text, &TTreeNode::SetText);
    return members;
}

TZelTreeNodes::TZelTreeNodes(TTreeNodes* nodes) : ZelRootObject(nodes, TreeNodesId) {}

const AutomationMembers& TZelTreeNodes::Members() const {
    static const AutomationMembers members =
        MembersOf<TTreeNodes>(u"IZelTreeNodes"_s)
            .Property(u"Count"_s, &TTreeNodes::Count)
            .Method(u"AddChild"_s, AddChild)
            .Method(u"Add"_s, [](TTreeNodes& nodes, const QString& text) { nodes.Add(text); })
            .Method(u"GetNewTreeNode"_s,
                    [](TTreeNodes& nodes) { return std::make_shared<TZelTreeNode>(nodes.CreateDetachedNode()); })
            .Method(u"Clear"_s, &TTreeNodes::Clear)
            .Item(u"Items"_s, [](TTreeNodes& nodes, int index) { return HandleOf(nodes.Item(index)); });
    return members;
}
