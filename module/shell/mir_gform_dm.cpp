/*
 * Loads the payroll parameters of the current company and keeps them open in shared queries. The
 * company's row in xqPerGenel comes first, because its year and month decide which rows the other
 * queries read. Once all are open they are bundled in globalQueries_ for the calculations. Later
 * calls refresh the same queries, and messages to the host and the status line announce the
 * period.
 */
#include "module/shell/mir_gform_dm.h"

#include "framework/forms/form_status_line.h"
#include "framework/forms/host_messages.h"
#include "framework/forms/menu_rights.h"
#include "framework/forms/program_menu.h"
#include "framework/foundation/lookups.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_text.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/shell/pzel_form.h"
#include "module/shell/sicil_sec_form.h"
#include "platform/components/messages.h"
#include "platform/controls/menu.h"
#include "platform/controls/status_bar.h"
#include "platform/controls/tool_bar.h"

#include "module/shell/mir_gform_dm.form.inc"

void TMirGFormDM::DataModuleCreate() {
    TBasGFrmDM::DataModuleCreate();
    StatusBar1()->SetSimplePanel(true);
    for (TMenuItem* item : ZorpMenu->Items()->Items()) ApplyMenuItemRights(*item);
    CallWhenFormCreated();
    F2RehberBtn->OnClick = {this, &TMirGFormDM::F2RehberBtnClick};
    SetApplicationInfo();
}

void TMirGFormDM::CallWhenFormCreated() {
    // Everything after this reads its year, month and company data from this row, so a missing
    // company ends the start here.
    if (!xqPerGenel->RecSQL(u"SELECT * FROM PERGENEL WHERE "_s + BuildWorkplaceFilter()))
        RaiseWarning(u"%1 kodlu işyeri bulunamadı. Sistem yöneticinize başvurunuz."_s.arg(CurrentCompany()));
    BuildCompanyHeaderText(*xqPerGenel);
    PrepareQueryGlobalByYearInformation();
    SetApplicationInfo();
    // Built last, from queries that are open by now. GetGlobalQueries dereferences this pointer
    // and must not be called earlier.
    globalQueries_ = std::make_unique<TBordroGlobalQueries>(*glob, *Gelir, *ozgelir, *VergiIade, *xqPerGenel);
}

// Has to run again when the company's year or month changes, as the queries below are opened for
// one fixed period.
void TMirGFormDM::PrepareQueryGlobalByYearInformation() {
    const auto number = [this](QStringView field) { return int(xqPerGenel->FieldByName(field)->AsInteger()); };
    const int year = number(u"SIMDIKIYIL");
    const int month = number(u"SIMDIKIAY");
    ThreadPGVSession->InitZDSVals(year, number(u"AYFLAG"));
    // These three tables are opened by year, whereas GLOB below is read by workplace, year and
    // month.
    for (TXQuery* query : {Gelir, ozgelir, VergiIade}) {
        query->RightChecking = false;
        OpenYearRow(*query, query->TableName, year);
    }
    glob->RecSQL(
        Sql(u"select * from GLOB where %1 AND YIL = %2 AND AY = %3", Raw(BuildWorkplaceFilter()), year, month));
    // Uses the last day of the month: for year 2024 and month 2 that is 29 February 2024.
    ThreadPGVSession->SetEnt_Kayit_Tar(EncodeDate(year, month, DaysInMonth(year, month)));
    SetApplicationInfo();
}

// Reads the same rows again and does not choose another period;
// PrepareQueryGlobalByYearInformation does that.
void TMirGFormDM::ReadParametersAgain() {
    // A query that could not be read before is closed, so it is opened again.
    for (TXQuery* query : {xqPerGenel, glob, Gelir, ozgelir, VergiIade})
        query->Active() ? query->ReFresh() : query->Open();
    BuildCompanyHeaderText(*xqPerGenel);
}

void TMirGFormDM::SetApplicationInfo() {
    // A form created just for its menu leaves the status line alone. The host is told in either
    // case.
    if (xqPerGenel->Active() && !CreateForOnlyGetMenu()) TFormStatusLine::SetPeriod(CurrentPeriodCaption(*xqPerGenel));
    SendTo(ThreadPGVSession->MainFormHandle(), HostMessage::PeriodChanged);
}

// Opens the look-up of employees. Administrators find all employees of the company there, also those whom a view would
// hide.
void TMirGFormDM::F2RehberBtnClick(TObject*) {
    constexpr int employeeTexts = 300;
    const auto text = [](int number) { return GetTextById(number, employeeTexts); };
    QString table = u"SICIL"_s;
    // Administrators read OZLUK_SICIL where personnel files are in use and TBLSICIL otherwise;
    // other users stay with SICIL.
    if (Session().AdminMi()) table = HasPersonnelFiles() ? u"OZLUK_SICIL"_s : u"TBLSICIL"_s;
    ShowLookup({.table = table,
                .columns = {{u"SICILNO"_s, text(46), ftString},
                            {u"ADI"_s, text(47), ftString},
                            {u"SOYADI"_s, text(48), ftString},
                            {u"CIKISTAR"_s, text(49), ftDate}},
                .title = text(44),
                .restriction = Sql(u"ISYERI=%1", CurrentCompany())});
}

void TMirGFormDM::WndProc(TMessage& message) {
    // The base class handles the message first, so the program is reopened after its work for the
    // new company is done.
    TBasGFrmDM::WndProc(message);
    if (message.Msg == HostMessage::CompanyChanged) ReopenProgram();
}

// Opens again the program in which the user chose an employee of another company.
void TMirGFormDM::ReopenProgram() {
    // Clicking the item takes the same path as a click by the user, with its checks. If no item is
    // found, nothing is opened.
    if (TMenuItem* item = FindProgramMenuItem(*ZorpMenu, ZelvarModul(), ReadOtoSirDegProgram())) item->Click();
}

#include "moc_mir_gform_dm.cpp"
