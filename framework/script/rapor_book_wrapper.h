#pragma once

#include "framework/script/component_wrappers.h"

// Gives a script the report book behind a report's spreadsheet on a form. Rows and columns are numbered as in the book:
// from 1, but from 0 in FormulaRC and ColWidth, and when FormulaLocalRC is written.
class ZelPRaporBook : public ZelPRootObject {
    Q_OBJECT

public:
    class ZelRaporBook : public ZelPTWinControl::ZelTWinControl {
    public:
        explicit ZelRaporBook(TObject* root) : ZelTWinControl(root, GetZelIID()) {}
        static QStringView GetZelIID() { return u"{8D6320D0-1F4B-420A-990B-146AB5D9DF68}"; }

    protected:
        const AutomationMembers& Members() const override;
    };
    // Returns null for a spreadsheet without a book. Scripts then use it as an ordinary control.
    std::shared_ptr<AutomationObject> GetZelvarCOMInterface(TObject* object) const override;
};

// Gives a script the spreadsheet of a classic book. It has the book's members under the control's own names, also for
// printing and files. Rows and columns are always numbered from 1. Scripts can't use it as a component.
class ZelPTF1Book_5 : public ZelPRootObject {
    Q_OBJECT

public:
    std::shared_ptr<AutomationObject> GetZelvarCOMInterface(TObject* object) const override;
};
