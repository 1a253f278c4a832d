/*
 * Builds the payroll menu from the program table and opens the window behind each item. A click
 * goes to RunProgram, which checks the right, brings the parameters up to date and then calls
 * OpenWindow, or sends a message that comes back through WndProc to OpenByMessage. Both paths
 * describe the start with StartOf and end in OpenForm, which finds the window class by name. The
 * map items_ links program numbers to menu items, and the visibility rules use it to show or hide
 * programs by year, version and settings.
 */
#include "module/shell/mir_main_form.h"

#include "framework/data/user_rights.h"
#include "framework/forms/host_messages.h"
#include "framework/forms/program_forms.h"
#include "framework/forms/program_menu.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/versions.h"
#include "module/common/payroll_text.h"
#include "module/engine/incentives/k5510m80.h"
#include "module/engine/days/leave_days.h"
#include "framework/reports/basis_rapor_form.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/shell/moved_period.h"
#include "module/shell/pzel_form.h"
#include "platform/components/messages.h"
#include "platform/controls/menu.h"
#include "platform/runtime/handles.h"

#include "module/shell/mir_main_form.form.inc"

TMirMainForm* MirMainForm = nullptr;

namespace {

constexpr int PlaceOfPayrollTexts = 44;

// Setting with the codes, separated by commas, of companies for which program 110 opens another window.
constexpr const char* OwnDifferenceWindowSetting = "FARKTRANSFERSIRKETLERI";

}  // namespace

TMirMainForm::~TMirMainForm() {
    // Deleting a form that was created just for its menu must not clear the pointer to the running
    // one.
    if (MirMainForm == this) MirMainForm = nullptr;
}

void TMirMainForm::Loaded() {
    TMirGFormDM::Loaded();
    // Runs after the form's own components are loaded, since FindOrAddMenu looks for existing
    // menus among them. DataModuleCreate needs the items already in items_.
    AddPrograms();
}

// --- Menu ---

void TMirMainForm::AddPrograms() {
    TMenuItem* menu = nullptr;
    for (const ProgramRow& row : ProgramTable()) {
        // A row with number 0 names a menu, and the programs after it go into that menu. The table
        // therefore has to begin with such a row.
        if (row.number == 0) {
            menu = FindOrAddMenu(row);
            continue;
        }
        auto* item = new TMenuItem(this);
        item->SetName(row.ItemName());
        item->SetCaption(row.caption.toString());
        item->Tag = row.text;
        item->SetVisible(!row.Has(ProgramRow::Hidden));
        // The handler keeps a reference to the row, so the table must outlive the form. Rows of
        // kind Nothing get no handler.
        if (row.kind != ProgramRow::Nothing)
            item->OnClick = {[this, &row](TObject*) { RunProgram(row); }, row.ItemName() + u"Click"_s};
        menu->Add(item);
        items_[row.number] = item;
    }
}

TMenuItem* TMirMainForm::FindOrAddMenu(const ProgramRow& menu) {
    const QString name = menu.baseName.toString();
    if (auto* known = dynamic_cast<TMenuItem*>(FindComponent(name))) return known;
    auto* item = new TMenuItem(this);
    item->SetName(name);
    item->SetCaption(menu.caption.toString());
    // The argument of a menu row names the parent menu, which must already exist, so its row has
    // to come earlier in the table.
    if (!menu.argument.isEmpty()) dynamic_cast<TMenuItem&>(*FindComponent(menu.argument.toString())).Add(item);
    return item;
}

// A number that is not in the table throws here, so every number used in the visibility rules
// needs a row.
TMenuItem& TMirMainForm::ItemOf(int program) const { return *items_.at(program); }
bool TMirMainForm::IsOpenToUser(int program) const { return IsMenuItemUsable(ItemOf(program)); }

void TMirMainForm::Show(std::initializer_list<int> programs, bool visible) const {
    for (const int program : programs) ItemOf(program).SetVisible(visible);
}

// The module number is set before the base class runs, and the visibility rules come after it
// because they read the company's row that it loads.
void TMirMainForm::DataModuleCreate() {
    SetZelvarModul(PayrollModule);
    MaxColumnWidth = 65500;  // a text payslip is one column
    ThreadPGVSession->SetZelvar_Modul(PayrollModule);
    TMirGFormDM::DataModuleCreate();
    ApplyVisibilityRules();

    for (TMenuItem* move : {Menuilk, MenuOnceki, MenuSonraki, MenuSon})
        move->OnClick = {this, &TMirMainForm::RecalcPayrollFormOnMove};

    const auto menu = [this](QStringView name) { return dynamic_cast<TMenuItem*>(FindComponent(name)); };
    // The rules behind these menus are applied again on each click, so the items follow a year or
    // scale that changed since the start.
    Kayit_Mi->OnClick = [this](TObject*) { ApplyTaxYearRules(); };
    Islemler_Mi->OnClick = [this](TObject*) { Show({219, 220, 222}, IsVersionAtLeast301()); };
    menu(u"SSKFormlar1")->OnClick = [this](TObject*) { Show({221}, IsVersionAtLeast301()); };
    menu(u"HzlSabitlemler1")->OnClick = [this](TObject*) { ShowWageScales({214}); };
    menu(u"HzlDeiikliklemleri1")->OnClick = [this](TObject*) { ShowWageScales({215}); };
}

// Each rule sets its programs either way, showing or hiding them, so this can be repeated after
// any change of parameters. Programs 212 and 213 are visible exactly when 241 to 246 are not.
void TMirMainForm::ApplyVisibilityRules() {
    ApplyTaxYearRules();
    Show({232}, GetSetting_AYCALGUN());
    Show({248}, IsApprovedVersionAtLeast(4, 0, 4));
    Show({131, 250}, ThreadPGVSession->MerkezMi);
    Show({251}, IsApprovedVersionAtLeast(7, 0, 4));
    Show({240, 247}, IsVersionAtLeast502());
    Show({241, 242, 243, 244, 245, 246}, IsVersionAtLeast5010());
    Show({212, 213}, !IsVersionAtLeast5010());
    Show({80}, IsVersionAtLeast5012());
    Show({193, 257}, !IsHRLeaveModuleOn());
    ShowWageScales({207, 214, 215});
    ItemOf(253).Parent()->SetVisible(ThreadPGVSession->DataBaseType() == dtMsSQL);
}

void TMirMainForm::ReadParametersAgain() {
    // The state has to be taken before the rules run again. Program 207 stands for the wage scale
    // here: if it appears or disappears, the host is told that the set of programs differs.
    const bool hadScale = ItemOf(207).Visible();
    TMirGFormDM::ReadParametersAgain();
    ApplyVisibilityRules();
    constexpr int withOtherPrograms = 1;
    if (ItemOf(207).Visible() != hadScale)
        SendTo(ThreadPGVSession->MainFormHandle(), HostMessage::PeriodChanged, withOtherPrograms);
}

CompanyMonth TMirMainForm::Month() const { return CompanyMonth::Current(*xqPerGenel); }

// Shows only the programs for refunds of private expenses that the company's year needs: until 2004 with a tax table of
// their own, until 2007 with the refund table, and since then the living allowance.
void TMirMainForm::ApplyTaxYearRules() {
    // For 2004 this shows 16, 166 to 169, 26, 27, 164, 165 and 205. For 2006, 225 takes the place
    // of 16 and 166 to 169. From 2008 on, 236 and 237 remain of all these.
    const bool hasOwnTable = Month().year < 2005;
    const bool hasLivingAllowance = IsYearAtLeast(*xqPerGenel, 2008);
    const auto setText = [](TMenuItem& item, int text) {
        // The tag holds the number of the caption's text, as AddPrograms set it, so both have to
        // change together.
        item.Tag = text;
        item.SetCaption(PayrollText(text).remove(u'&'));
    };
    Show({16, 166, 167, 168, 169}, hasOwnTable);
    Show({225}, !hasOwnTable && !hasLivingAllowance);
    Show({26, 27}, !hasLivingAllowance);
    setText(ItemOf(26), hasOwnTable ? 18 : 1541);
    Show({236, 237}, hasLivingAllowance);
    Show({164, 165, 205}, !hasLivingAllowance);
    setText(*ItemOf(164).Parent(), hasLivingAllowance ? 1798 : 1562);
}

void TMirMainForm::ShowWageScales(std::initializer_list<int> programs) const {
    const QString scale = xqPerGenel->FieldByName(u"UCRETSCALEKOD")->AsString();
    // A code such as A1 shows the programs; an empty code or one that starts with a capital H
    // hides them.
    Show(programs, !scale.isEmpty() && !scale.startsWith(u'H'));
}

// Calls BeforeNavigatorMove of the open windows before the navigator leaves an employee's month.
void TMirMainForm::RecalcPayrollFormOnMove(TObject*) {
    // Windows that are not payroll forms are skipped.
    for (TBasisZelForm* form : OpenFormList())
        if (auto* payroll = dynamic_cast<TPZelForm*>(form)) payroll->BeforeNavigatorMove(GlobInQ());
}

// --- Programs ---

bool TMirMainForm::CheckProgramRight(int module, int program) const {
    constexpr quint8 run = 4;
    // The right is checked for the first day of the company's month, not for today.
    const TDateTime month = Month().FirstDay();
    return CheckUserRight(module, program, run, month, true, false, {});
}

void TMirMainForm::parbtnClick(TObject*) {
    ProgramStart start = StartOf(*FindProgram(1));
    // Overrides the module that the table row would give; the caption and the other values still
    // come from program 1.
    start.module = -1;
    OpenForm(u"Tisyeri"_s, start, false);
}

void TMirMainForm::RunProgram(const ProgramRow& program) {
    // The right check below needs the month from this row, so a query that is still closed is
    // opened first.
    if (!xqPerGenel->Active()) ReadParametersAgain();
    if (program.Has(ProgramRow::R) && !CheckProgramRight(PayrollModule, program.number)) return;
    // Asked before the parameters are read again, and the answer is still needed after that.
    const bool hasMoved = HasPeriodMoved();
    // If the entry windows are not closed, the start is given up while the old parameters are
    // still loaded, so those windows keep the month they were opened for.
    if (hasMoved && !CloseEntryWindows()) return;
    ReadParametersAgain();  // a colleague may have changed them
    // After a start that failed, the legal parameters may still be those of the former month.
    if (hasMoved || Count(*glob, u"AY") != Count(*xqPerGenel, u"SIMDIKIAY")) {
        // Example: GLOB still holds month 3 while the company's row says 4. The year is set and
        // the queries are opened for month 4 before any window can calculate with them.
        ThreadPGVSession->SetSirketYili(Month().year);
        PrepareQueryGlobalByYearInformation();
        SetApplicationInfo();
        ApplyTaxYearRules();
    }
    if (program.Has(ProgramRow::P)) ThreadPGVSession->SetZelvar_Program(program.number);
    // The message arrives in WndProc of this same form, and OpenByMessage then opens the window.
    if (program.kind == ProgramRow::Message)
        Perform(HostMessage::RunProgram, program.number);
    else
        OpenWindow(program);
}

ProgramStart TMirMainForm::StartOf(const ProgramRow& program) const {
    const auto number = [this](QStringView field) { return int(xqPerGenel->FieldByName(field)->AsInteger()); };
    ProgramStart start;
    // The owner has to be a non-const pointer, although describing the start changes nothing in
    // this form.
    start.owner = const_cast<TMirMainForm*>(this);
    start.module = program.Has(ProgramRow::M) ? PayrollModule : -1;
    start.program = program.number;
    start.caption = ItemOf(program.number).Caption();
    start.year = Month().year;
    start.month = number(u"SIMDIKIAY");
    start.partOfMonth = number(u"AYICI");
    // The argument of the row has two meanings: a report id for reports and message programs, a
    // table name for the other kinds.
    const bool isReport = program.kind == ProgramRow::Report || program.kind == ProgramRow::Message;
    (isReport ? start.reportId : start.table) = program.argument.toString();
    if (program.kind == ProgramRow::CodeTable) {
        const CodeTableTitles heads = TitlesOfCodeTable(program.number);
        start.caption = heads.caption;
        start.columnTitles = heads.columns;
    }
    return start;
}

void TMirMainForm::OpenWindow(const ProgramRow& program) {
    ProgramStart start = StartOf(program);
    QString form = program.form.toString();
    bool modal = program.Has(ProgramRow::Modal);
    switch (program.number) {
        case 22:
        case 225:
            // Both programs run under the payroll module even if their row lacks the M flag, but
            // just 22 has control rules.
            start.module = PayrollModule;
            start.textModulePosition = PlaceOfPayrollTexts;
            start.hasControlRules = program.number == 22;
            break;
        case 110:
            // The codes are compared whole: with the setting 12,15 company 15 gets the other
            // window, and company 1 keeps the usual one.
            if (!MirvalenText(OwnDifferenceWindowSetting).split(u',').contains(ThreadPGVSession->IsYeri())) break;
            form = u"TFHR"_s;
            start.program = -1;
            modal = false;
            break;
        case 164:
        // The call also changes the caption and, from 2005 on, the report id in start, so it must
        // come before OpenForm.
        case 165: form = ChooseRefundReport(start); break;
        case 234:
            if (!IsApprovedVersionAtLeast(3, 0, 10))
                RaiseWarning(
                    u"Bu program açılamadı: veritabanınız eski, en az 3.0.10 sürümü gerekir. Sistem "
                    "yöneticinize başvurunuz."_s);
            break;
        default: break;
    }
    OpenForm(form, start, modal);
    // These two programs can change the company's period, so the menu is adapted afterwards. With
    // a modal window this line is reached after it has closed.
    const bool changesPeriod = program.number == 49 || program.number == 51;
    if (changesPeriod) ApplyTaxYearRules();
}

// Until 2004 refunds of private expenses had another report window.
QString TMirMainForm::ChooseRefundReport(ProgramStart& start) const {
    const bool isForCurrentEmployees = start.program == 164;  // program 165 is for those who died, retired or left
    if (start.year < 2005) {
        start.caption = PayrollText(isForCurrentEmployees ? 1116 : 1117);
        return u"TF_GenIndBord"_s;
    }
    start.caption = PayrollText(isForCurrentEmployees ? 1525 : 1526);
    // From 2005 on both programs use the report of program 164, whatever the row of 165 says; the
    // caption tells them apart.
    start.reportId = FindProgram(164)->argument.toString();
    return u"TfrmRVIade"_s;
}

void TMirMainForm::OpenForm(const QString& className, const ProgramStart& start, bool modal) {
    const ProgramForms::Maker* make = ProgramForms::Find(className);
    if (!make)
        throw Exception(u"Bu program açılamadı. Sistem yöneticinize başvurunuz. Bulunamayan pencere: "_s + className);
    TForm* form = (*make)(start);
    // A maker may return null, and then there is no window to show.
    if (!form) return;
    if (!modal) return form->Show();
    // The window may be destroyed while it is shown, which would leave the pointer dangling. It is
    // therefore looked up again by its handle, and deleting null does nothing.
    const qint32 handle = HandleOf(form);
    form->ShowModal();
    delete ObjectOf<TForm>(handle);
}

void TMirMainForm::WndProc(TMessage& message) {
    // The base class comes first, so a change of company is dealt with before a program is opened.
    TMirGFormDM::WndProc(message);
    if (message.Msg == HostMessage::RunProgram) OpenByMessage(int(message.WParam));
}

void TMirMainForm::OpenByMessage(int program) {
    ThreadPGVSession->SetZelvar_Program(program);
    const ProgramRow* row = FindProgram(program);
    // The number comes from the message, so unknown programs and those of another kind are ignored
    // here. The session has already been given the number by then.
    if (!row || row->kind != ProgramRow::Message) return;
    QString form = row->form.toString();
    // A row without a window name leaves the choice to the version check: the window for article
    // 80 of law 5510 if it passes, the general one if not.
    if (form.isEmpty())
        form = TK5510M80::DoGetIsVersionOK() ? u"TKanun5510Madde80AylikPrimBilFrm"_s : u"TAylikPrimBilFrm"_s;
    OpenForm(form, StartOf(*row), false);
}

#include "moc_mir_main_form.cpp"
