#include "module/shell/mir_gform_dm.h"

#include "framework/forms/host_messages.h"
#include "framework/forms/menu_rights.h"
#include "framework/forms/program_menu.h"
#include "framework/foundation/messages.h"
#include "module/engine/payroll_session.h"
#include "module/engine/payroll_settings.h"
#include "module/shell/pzel_form.h"
#include "platform/components/messages.h"
#include "platform/controls/menu.h"
#include "platform/controls/status_bar.h"

#include "module/shell/mir_gform_dm.form.inc"

void TMirGFormDM::DataModuleCreate() {
    TBasGFrmDM::DataModuleCreate();
    StatusBar1()->SetSimplePanel(true);
    for (TMenuItem* item : ZorpMenu->Items()->Items()) ApplyMenuItemRights(*item);
    CallWhenFormCreated();
    SetApplicationInfo();
}

void TMirGFormDM::CallWhenFormCreated() {
    if (!xqPerGenel->RecSQL(u"SELECT * FROM PERGENEL WHERE "_s + BuildWorkplaceFilter()))
        RaiseWarning(u"%1 kodlu şirketin kaydı bulunamadı."_s.arg(CurrentCompany()));
    BuildCompanyHeaderText(*xqPerGenel);
    PrepareQueryGlobalByYearInformation();
    SetApplicationInfo();
    globalQueries_ = std::make_unique<TBordroGlobalQueries>(*glob, *Gelir, *ozgelir, *VergiIade, *xqPerGenel);
}

void TMirGFormDM::PrepareQueryGlobalByYearInformation() {
    const auto number = [this](QStringView field) { return int(xqPerGenel->FieldByName(field)->AsInteger()); };
    const int year = number(u"SIMDIKIYIL");
    const int month = number(u"SIMDIKIAY");
    ThreadPGVSession->InitZDSVals(year, number(u"AYFLAG"));
    for (TXQuery* query : {Gelir, ozgelir, VergiIade}) {
        query->RightChecking = false;
        OpenYearRow(*query, query->TableName, year);
    }
    glob->RecSQL(u"select * from GLOB where "_s + BuildWorkplaceFilter() +
                 u" AND YIL = %1 AND AY = %2"_s.arg(year).arg(month));
    ThreadPGVSession->SetEnt_Kayit_Tar(EncodeDate(year, month, DaysInMonth(year, month)));
    SetApplicationInfo();
}

void TMirGFormDM::SetApplicationInfo() { SendTo(ThreadPGVSession->MainFormHandle(), HostMessage::PeriodChanged); }

void TMirGFormDM::WndProc(TMessage& message) {
    TBasGFrmDM::WndProc(message);
    if (message.Msg == HostMessage::CompanyChange) ReopenProgram();
}

// The program in which the user chose an employee of another company.
void TMirGFormDM::ReopenProgram() {
    if (TMenuItem* item = FindProgramMenuItem(*ZorpMenu, ZelvarModul(), ReadOtoSirDegProgram())) item->Click();
}

#include "moc_mir_gform_dm.cpp"
