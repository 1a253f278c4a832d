#pragma once

#include "framework/controls/form_link.h"
#include "framework/controls/link_action.h"
#include "framework/forms/link_form_selection.form.h"
#include "framework/forms/zel_form.h"
#include "framework/foundation/program_rights_list.h"

// Lets the user pick a program and then one of its records. If he picks no program, the link is empty. If he picks no
// record, it is not valid.
std::unique_ptr<TZelFormLink> ShowLinkWizard();

struct TZelLinkInfo {
    QString LinkDesc;
    TZelLinkAction ActionType = ActNone;
};
void ShowLinkFormSelection(TZelLinkInfo& link);  // `link` is unchanged if nothing is picked

// The window that lists the programs to whose records a link can lead, by module.
class TfrmLinkFormSelection : public TZelForm, public TfrmLinkFormSelectionComponents {
    Q_OBJECT

public:
    using TZelForm::TZelForm;

    TZelLinkInfo flink;

    void FormCreate(TObject* Sender);
    void btnTamamClick(TObject* Sender);
    void miExpand1Click(TObject* Sender);
    void miCollapse1Click(TObject* Sender);

private:
    TModuleEngine catalogue_{false, true};
    std::vector<TWidgetRights*> programs_;
};
