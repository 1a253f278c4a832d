#pragma once

#include "framework/script/component_wrappers.h"
#include "platform/controls/tree_view.h"

// Trees for scripts. Nodes are passed on as numbers.

class ZelPTTreeView : public ZelPRootObject {
    Q_OBJECT

public:
    class ZelTTreeView : public ZelPTWinControl::ZelTWinControl {
    public:
        explicit ZelTTreeView(TObject* root) : ZelTWinControl(root, GetZelIID()) {}
        static QStringView GetZelIID() { return u"{98608429-DB33-46BC-8252-7E198BEB1E0D}"; }

    protected:
        const AutomationMembers& Members() const override;
    };
    std::shared_ptr<AutomationObject> GetZelvarCOMInterface(TObject* object) const override;
};

class TZelTreeNode : public ZelRootObject {
public:
    explicit TZelTreeNode(TTreeNode* node);             // in a tree; null for none
    explicit TZelTreeNode(std::unique_ptr<TTreeNode>);  // in no tree

protected:
    const AutomationMembers& Members() const override;

private:
    std::unique_ptr<TTreeNode> own_;
};

class ZelPTTreeNode : public ZelPRootObject {
    Q_OBJECT

public:
    std::shared_ptr<AutomationObject> GetZelvarCOMInterface(TObject* object) const override;
};

class TZelTreeNodes : public ZelRootObject {
public:
    explicit TZelTreeNodes(TTreeNodes* nodes);

protected:
    const AutomationMembers& Members() const override;
};

class ZelPTTreeNodes : public ZelPRootObject {
    Q_OBJECT

public:
    std::shared_ptr<AutomationObject> GetZelvarCOMInterface(TObject* object) const override;
};
