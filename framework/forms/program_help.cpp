#include "framework/forms/program_help.h"

#include "framework/forms/basis_zel_form.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/thread_session.h"
#include "platform/controls/screen.h"

void ShowProgramHelp(const HelpRequest& HelpInfo) {
    if (!ThreadSession) return;
    TForm* const active = Screen().ActiveForm();
    const auto* form = dynamic_cast<TBasisZelForm*>(active);
    if (!form) return CallShowZelvarHelp(HelpInfo, active, -1, -1);
    if (Session().ZelvarPrg() != npZDI) return CallShowZelvarHelp(HelpInfo, active, form->ZelMdlNo(), form->ZelPrgNo());
    CallShowZelvarHelp(HelpInfo, active, int(form->FormData.GetData(u"ZDIMdlNo"_s).ToInt()),
                       int(form->FormData.GetData(u"ZDIPrgNo"_s).ToInt()));
}
