#pragma once

#include <array>

#include "framework/forms/zelvar_form_navigator.form.h"
#include "platform/controls/frame.h"

// The company and database whose records the bar moves through. Texts have the lengths that the desktop shows.
struct TNavSirketInfo {
    QString DbType;
    QString DataBaseName;
    QString CompanyName;
    QString ZelvarGetValue;  // the branch
};

// The navigator as a bar on the form itself. A click is sent to the module's data module, which acts on the records and
// tells the bar which buttons are enabled. Buttons are identified by their numbers in NavigatorButton.
class TZelvarFormNavigator : public TFrame, public TZelvarFormNavigatorComponents {
    Q_OBJECT

public:
    using TFrame::TFrame;
    // Creates the bar on its own panel at the top of the form. The panel is hidden until the form shows it.
    static TZelvarFormNavigator* CreateInstance(TWinControl* AnOwner);

    void SetButtonEnable(int AButtonType, bool AEnable);
    void SetButtonVisible(int AButtonType, bool AVisible);
    // Gives a button the state of the module's own button. Buttons that not every form needs stay hidden until they are
    // enabled for the first time, so that unused ones take no room.
    void ShowButton(int kind, bool enabled, bool visible);
    void ReserveButton(int kind) { hasUse_.at(size_t(kind)) = true; }  // the form will need it later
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
