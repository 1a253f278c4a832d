/*
 * Declares the classes through which scripts reach objects of the program. An outer class such as
 * ZelPTControl creates wrappers, and its nested class, here ZelTControl, is the wrapper with the
 * member table. The outer classes derive straight from ZelPRootObject; only the nested ones
 * inherit from each other. A wrapper hands its interface id up through the constructors to
 * ZelRootObject and answers Members with the table of its own class.
 */
#pragma once

#include "framework/script/zel_root_object.h"

class TComponent;

// Wrappers through which scripts use objects, components and controls. They follow the class tree: each wrapper adds
// its members to those of its base class.

class ZelPTObject : public ZelPRootObject {
    Q_OBJECT

public:
    class ZelTObject : public ZelRootObject {
    public:
        // A derived wrapper passes its own id here. The default holds only for a wrapper created
        // as this class itself; a derived class that left the argument out would be known by the
        // id of a plain object.
        explicit ZelTObject(TObject* root, QStringView interfaceId = GetZelIID()) : ZelRootObject(root, interfaceId) {}
        static QStringView GetZelIID() { return u"{CDD0F135-CDC6-4269-9343-B734AAEC5355}"; }
        static const AutomationMembers& Table();

    protected:
        // Virtual, while Table is static: a call through a base class finds the table of the
        // wrapper's real class. A wrapper class with members of its own therefore has to override
        // it.
        const AutomationMembers& Members() const override { return Table(); }
    };
    std::shared_ptr<AutomationObject> GetZelvarCOMInterface(TObject* object) const override;
};

class ZelPTComponent : public ZelPRootObject {
    Q_OBJECT

public:
    class ZelTComponent : public ZelPTObject::ZelTObject {
    public:
        explicit ZelTComponent(TObject* root, QStringView interfaceId = GetZelIID()) : ZelTObject(root, interfaceId) {}
        // Hides the method of the base class. The default argument above is looked up in this
        // class, so it means this id and not that of ZelTObject.
        static QStringView GetZelIID() { return u"{9EBD4893-2617-4A98-BF54-D381C18B4EF0}"; }
        static const AutomationMembers& Table();

    protected:
        const AutomationMembers& Members() const override { return Table(); }
    };
    std::shared_ptr<AutomationObject> GetZelvarCOMInterface(TObject* object) const override;
};

class ZelPTControl : public ZelPRootObject {
    Q_OBJECT

public:
    class ZelTControl : public ZelPTComponent::ZelTComponent {
    public:
        explicit ZelTControl(TObject* root, QStringView interfaceId = GetZelIID()) : ZelTComponent(root, interfaceId) {}
        static QStringView GetZelIID() { return u"{29076E2F-337D-4A03-833C-E217AF6AE2C1}"; }
        static const AutomationMembers& Table();

    protected:
        const AutomationMembers& Members() const override { return Table(); }
    };
    std::shared_ptr<AutomationObject> GetZelvarCOMInterface(TObject* object) const override;
};

class ZelPTWinControl : public ZelPRootObject {
    Q_OBJECT

public:
    class ZelTWinControl : public ZelPTControl::ZelTControl {
    public:
        explicit ZelTWinControl(TObject* root, QStringView interfaceId = GetZelIID())
            : ZelTControl(root, interfaceId) {}
        static QStringView GetZelIID() { return u"{DAC6C767-0C0B-4D76-8BB4-0019C3CC8E16}"; }
        static const AutomationMembers& Table();

    protected:
        const AutomationMembers& Members() const override { return Table(); }
    };
    std::shared_ptr<AutomationObject> GetZelvarCOMInterface(TObject* object) const override;
};

class ZelPTCustomEdit : public ZelPRootObject {
    Q_OBJECT

public:
    class ZelTCustomEdit : public ZelPTWinControl::ZelTWinControl {
    public:
        explicit ZelTCustomEdit(TObject* root, QStringView interfaceId = GetZelIID())
            : ZelTWinControl(root, interfaceId) {}
        static QStringView GetZelIID() { return u"{94331334-B74B-4863-BD9E-434808B619D2}"; }
        static const AutomationMembers& Table();

    protected:
        const AutomationMembers& Members() const override { return Table(); }
    };
    std::shared_ptr<AutomationObject> GetZelvarCOMInterface(TObject* object) const override;
};

class ZelPTMemo : public ZelPRootObject {
    Q_OBJECT

public:
    class ZelTMemo : public ZelPTCustomEdit::ZelTCustomEdit {
    public:
        // Takes no interface id, unlike the wrappers above, since no class here derives from it
        // and it can pass its own.
        explicit ZelTMemo(TObject* root) : ZelTCustomEdit(root, GetZelIID()) {}
        static QStringView GetZelIID() { return u"{0FF00D1B-548E-45E8-8D88-80FA26AAD78D}"; }

    protected:
        const AutomationMembers& Members() const override;
    };
    std::shared_ptr<AutomationObject> GetZelvarCOMInterface(TObject* object) const override;
};

class ZelPTComboBox : public ZelPRootObject {
    Q_OBJECT

public:
    class ZelTComboBox : public ZelPTWinControl::ZelTWinControl {
    public:
        explicit ZelTComboBox(TObject* root) : ZelTWinControl(root, GetZelIID()) {}
        static QStringView GetZelIID() { return u"{0746BA7E-5363-4DB2-9968-00ECD8CC9A57}"; }

    protected:
        const AutomationMembers& Members() const override;
    };
    std::shared_ptr<AutomationObject> GetZelvarCOMInterface(TObject* object) const override;
};

// A string list as a script sees it; see TZelStrings.
class ZelPTStrings : public ZelPRootObject {
    Q_OBJECT

public:
    std::shared_ptr<AutomationObject> GetZelvarCOMInterface(TObject* object) const override;
};

// A list of found components for scripts, with Count, Items(index) and For Each.
class ZelComponentList : public TBasisAutoIntfObject {
public:
    explicit ZelComponentList(const std::vector<TComponent*>& components);

    std::shared_ptr<AutomationObject> Component(int index) const;
    std::optional<std::vector<Variant>> Items() const override;

protected:
    const AutomationMembers& Members() const override;

private:
    // Guarded pointers, because a script can keep the list after a form and its components are
    // gone. Such an entry turns null but stays in place, so the other indexes don't shift.
    std::vector<QPointer<TObject>> FCompList;
};
