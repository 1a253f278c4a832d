#pragma once

#include <array>

#include "framework/forms/zelvar_form_navigator.form.h"
#include "platform/controls/frame.h"

// Whose records the bar moves: of which company and database. Texts have the lengths that the desktop shows.
struct TNavSirketInfo {
    QString DbType;
    QString DataBaseName;
    QString CompanyName;
    QString ZelvarGetValue;  // the branch
};

// The navigator as a bar on the form itself. A click goes to the module's data module, which acts on the records and
// tells the bar what may be pressed. Buttons are known by the kinds of the navigator.
class TZelvarFormNavigator : public TFrame, public TZelvarFormNavigatorComponents {
    Q_OBJECT

public:
    using TFrame::TFrame;
    // On a panel of its own at the top, hidden until the form shows that.
    static TZelvarFormNavigator* CreateInstance(TWinControl* AnOwner);

    void SetButtonEnable(int AButtonType, bool AEnable);
    void SetButtonVisible(int AButtonType, bool AVisible);
    // As the module's own button is. But for those that every form needs, a button is not seen before it could be
    // pressed once: what never works in this form takes no room.
    void ShowButton(int kind, bool enabled, bool visible);
    void ReserveButton(int kind) { hasUse_.at(size_t(kind)) = true; }  // it will work, though not yet
    std::vector<TToolButton*> ToolsWithoutKey() const;
    const TNavSirketInfo& NavInfo() const { return info_; }

    void AfterConstruction() override;

private:
    void PrepareButtons();
    void ReadSession();
    void ButtonClick(TObject* sender);

    std::array<TToolButton*, 16> buttons_{};
    std::array<bool, 16> hasUse_{};
    TNavSirketInfo info_;
};
