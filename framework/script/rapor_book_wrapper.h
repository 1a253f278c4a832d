#pragma once

#include "framework/script/component_wrappers.h"

// A script finds a report's spreadsheet on the form, and gets the report book behind it. Rows and columns count as
// the book counts them: from 1, but from 0 in FormulaRC, ColWidth and where FormulaLocalRC is written.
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
    // None for a spreadsheet without a book, which is then a control like any other.
    std::shared_ptr<AutomationObject> GetZelvarCOMInterface(TObject* object) const override;
};

// The spreadsheet of a classic book answers for itself: with the book's members under the control's own names, counting
// from 1 throughout, and with printing and files. It is no component to a script.
class ZelPTF1Book_5 : public ZelPRootObject {
    Q_OBJECT

public:
    std::shared_ptr<AutomationObject> GetZelvarCOMInterface(TObject* object) const override;
};
