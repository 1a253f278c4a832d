#pragma once

#include "framework/script/component_wrappers.h"
#include "platform/controls/tree_view.h"

// Tree controls for scripts, which pass nodes on by their numbers.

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
    explicit TZelTreeNode(TTreeNode* node);             // a node of a tree; may be null
    explicit TZelTreeNode(std::unique_ptr<TTreeNode>);  // a node that is in no tree yet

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
