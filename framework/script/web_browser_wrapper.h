#pragma once

#include "framework/script/component_wrappers.h"

// Gives scripts access to the framework's browser. For a plain TWebBrowser the members raise errors.
class ZelPTWebBrowser : public ZelPRootObject {
    Q_OBJECT

public:
    class ZelTWebBrowser : public ZelPTWinControl::ZelTWinControl {
    public:
        explicit ZelTWebBrowser(TObject* root) : ZelTWinControl(root, GetZelIID()) {}
        static QStringView GetZelIID() { return u"{AEF21A80-E38D-4D59-9636-1671D81422D6}"; }

    protected:
        const AutomationMembers& Members() const override;
    };
    std::shared_ptr<AutomationObject> GetZelvarCOMInterface(TObject* object) const override;
};
