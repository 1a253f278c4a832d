/*
 * Shows an employee's month for entry and keeps fields, grids and cursor in step. Puantaj_kyk
 * holds the lines of types 1 to 3 and puantaj_m those of type 4, while the four grids read the
 * same table with queries of their own. A new employee number sets sicilayChanged_; the next data
 * change in Browse then opens the header, the lines, the grids and the calculation in that order.
 * A return to Browse, for example after a post, reloads the grids, and each reload asks for a new
 * calculation.
 */
#include "module/entry/puantaj_pages_form.h"

#include <QScopedValueRollback>

#include "framework/controls/code_name.h"
#include "framework/controls/db_number.h"
#include "framework/controls/key_edit.h"
#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_edit.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_text.h"
#include "framework/grids/zelvar_grid.h"
#include "module/engine/incentives/k5510m80.h"
#include "module/common/months.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/shell/mir_gform_dm.h"
#include "platform/controls/standard.h"
#include "platform/data_controls/data_controls.h"

#include "module/entry/puantaj_pages_form.form.inc"

TPuantajPagesForm::~TPuantajPagesForm() = default;

// The cast is to a reference, so a main form of another class raises std::bad_cast instead of
// giving a null pointer.
TMirGFormDM& TPuantajPagesForm::Module() const { return dynamic_cast<TMirGFormDM&>(*GetMainForm()); }

const TXQuery& TPuantajPagesForm::Sirket() const { return *Module().xqPerGenel; }

QString TPuantajPagesForm::OfMonth() const { return Month().Condition().text; }

// Empty while the query is closed. Callers test for that before they do anything for an employee.
QString TPuantajPagesForm::SicilNo() const { return Qu_SicilAy->Active() ? Text(*Qu_SicilAy, u"SICILNO") : QString(); }

// The month's condition is finished SQL and goes in as Raw, while the employee number is passed as
// a value.
QString TPuantajPagesForm::OfEmployee() const { return Sql(u"%1 And SICILNO = %2", Raw(OfMonth()), SicilNo()); }

std::vector<Variant> TPuantajPagesForm::EmployeeKey() const {
    const CompanyMonth month = Month();
    // The values follow the order company, year, month, AYICI, employee number. The 0 selects the
    // whole month, not a part of it.
    return {month.company, month.year, month.month, 0, SicilNo()};
}

TDateTime TPuantajPagesForm::FirstDay() const { return Month().FirstDay(); }

TDateTime TPuantajPagesForm::LastDay() const { return Month().LastDay(); }

void TPuantajPagesForm::FormCreate(TObject* Sender) {
    TPFormChild::FormCreate(Sender);
    item_ = std::make_unique<TXQuery>(nullptr);
    Qu_SicilAy->OprTableName = u"SICILAY"_s;
    for (int type = Earning; type <= Exemption; ++type) {
        // With the second language on, the name column reads KYKM_ADI2. Grid_query_ata selects
        // both names, so its SQL is the same for either language.
        if (Session().Zelvar_Dil()) TipGrid(type).StrColumns()->Item(1)->DataField = u"KYKM_ADI2"_s;
        TZelvarGrid& grid = TipGrid(type);
        grid.IsCurrentRow = std::bind_front(&TPuantajPagesForm::IsCurrentLine, this, type);
        // A click also shows the line in the entry fields, before anything is typed.
        grid.OnMouseDown = [this](TObject*, TMouseButton, TShiftState shift, int, int) { clicksAgain_ = shift.twice; };
        // Releasing the left button on a row below the headings runs the double-click handler, so
        // one click is enough. The press sets clicksAgain_ if it was the second of a double click,
        // and it stays set while the handler runs.
        grid.OnMouseUp = [this, &grid](TObject*, TMouseButton button, TShiftState, int x, int y) {
            if (button == TMouseButton::Left && grid.MouseToCell(x, y).row >= grid.FixedRows()) grid.OnDblClick(&grid);
            clicksAgain_ = false;
        };
    }
    g_iade_L->SetCaption(GetIdText(IsYearAtLeast(Sirket(), 2008) ? 1797 : 559));
    CreateSgkTables();
    const bool hasCarriedBases = TK5510M80::DoGetIsVersionOK();
    // Exactly one of the two tabs is visible.
    TSBilgi2Detayli->SetTabVisible(hasCarriedBases);
    TSBilgi2Genel->SetTabVisible(!hasCarriedBases);
}

void TPuantajPagesForm::FormActivate(TObject*) {
    // Rights are checked for the program number in the session, for example in
    // TPuantajGiris::KesintiHesapla, so the form that becomes active must enter its own.
    Session().SetZelvar_Program(ZelPrgNo());
    Module().SetDSNotInsert(SicilAy_ds);
    SetEnableDbNavigationMenu(true);
}

Raw TPuantajPagesForm::LinesTable() const { return {Puantaj_kyk->TableName}; }

// --- Employees ---

void TPuantajPagesForm::SicilAy_dsStateChange(TObject*) {
    if (Qu_SicilAy->State() == TDataSetState::Browse) ReloadGrids();
}

void TPuantajPagesForm::SicilAy_dsDataChange(TObject*, TField*) {
    if (Qu_SicilAy->State() != TDataSetState::Browse || !sicilayChanged_) return;
    // The flag is false while the month is being opened, so data changes that this causes don't
    // open it again. On leaving, even by an exception, it gets its former value, true, back.
    const QScopedValueRollback opening(sicilayChanged_, false);
    OpenEmployeeMonth();
}

// Closed if the employee left before the month began. For March, an exit on 28 February closes the
// fields, and one on 1 March leaves them open.
bool TPuantajPagesForm::IsClosedForInput() const {
    const TDateTime exit = Qu_SicilAy->FieldByName(u"CIKISTAR")->AsDateTime();
    return IsDateSet(exit) && exit < FirstDay();
}

void TPuantajPagesForm::OpenEmployeeMonth() {
    ShowHeader();
    // Must come before OpenLines, which closes the fields again for an employee without lines.
    IsClosedForInput() ? sicil_kapat() : Sicil_ac();
    try {
        OpenLines();
    } catch (const Exception& error) {
        // The grids have their own queries, so after the message the rest of the month is still
        // shown.
        ShowMessageBox(error.Message(), InformationMessage);
    }
    ReloadGrids();
    GoToStartLine();
    BorcBilgileriGoster();
    Brut2Net_Cagirma();
}

void TPuantajPagesForm::ShowHeader() {
    const TDateTime exit = Qu_SicilAy->FieldByName(u"CIKISTAR")->AsDateTime();
    // An exit date of 31 December 2078 counts as none, and the exit field is hidden.
    const bool hasLeft = IsDateSet(exit) && exit != EncodeDate(2078, 12, 31);
    ad->SetText(NameOf(*Qu_SicilAy));
    girtrh->SetText(Qu_SicilAy->FieldByName(u"GIRISTAR")->DisplayText());
    ciktrh->SetText(hasLeft ? DateToText(exit) : QString());
    ciktrh->SetVisible(hasLeft);
    ciktrh_L->SetVisible(hasLeft);
    // NETUCRET shows the agreed net wage, not the month's net pay. An employee with a gross wage has none.
    for (TControl* control : std::initializer_list<TControl*>{NETUCRET_L, NETUCRET})
        control->SetVisible(AmountOfMonth(u"NETI") != 0);
}

void TPuantajPagesForm::OpenLines() {
    // The table name comes from the query itself through LinesTable, so the entry fields and the
    // grids read the same table.
    Puantaj_kyk->SQL()->SetText(Sql(u"Select * from %1 Where %2 and tip < 4", LinesTable(), Raw(OfEmployee())));
    puantaj_m->SQL()->SetText(Sql(u"Select * from %1 Where %2 and tip = 4", LinesTable(), Raw(OfEmployee())));
    Puantaj_kyk->Open();
    puantaj_m->Open();
    // An employee without lines (the query is then in Insert) has nothing to change here, so the fields are disabled.
    if (Puantaj_kyk->State() == TDataSetState::Insert) sicil_kapat();
    // Missing exemption lines disable just these three fields; the other lines can still be
    // edited.
    if (puantaj_m->State() == TDataSetState::Insert)
        for (TControl* control : std::initializer_list<TControl*>{sira_no2, sira_no2_rehber, tutar2})
            control->SetEnabled(false);
}

// The company's parameters may name the line that is shown first for every employee. Otherwise it is his first line.
void TPuantajPagesForm::GoToStartLine() {
    const int type = Count(Sirket(), u"PUANBASKY");
    const int number = Count(Sirket(), u"PUANBASNO");
    // A type outside the four or a number of 0 or less names no line, and the cursor stays where
    // opening left it. Type 4 with number 2 looks for exemption 2 in puantaj_m.
    if (type < Earning || type > Exemption || number <= 0) return;
    TXQuery& lines = type == Exemption ? *puantaj_m : *Puantaj_kyk;
    if (lines.State() == TDataSetState::Browse && !FindLine(lines, {type, number})) lines.First();
}

void TPuantajPagesForm::Grid_query_ata(int Tip, TZelvarGrid& Grd) {
    Grd.SetActive(false);
    // The inner join drops a line whose type and number have no name in KYKM_AD: it is missing in
    // the grid, though Puantaj_kyk or puantaj_m still contains it.
    Grd.SQL()->SetText(
        Sql(u"SELECT %3.SIRA_NO, DEGER, TUTAR, NETI, KYKM_ADI, KYKM_ADI2 FROM %3 INNER JOIN KYKM_AD ON (KYKM_AD.TIP = "
            "%3.TIP AND KYKM_AD.SIRA_NO = %3.SIRA_NO) Where %1 And %3.TIP = %2 Order by %3.SIRA_NO",
            Raw(OfEmployee()), Tip, LinesTable()));
    Grd.SetActive(true);
    CalculateLater();
}

void TPuantajPagesForm::ReloadGrids() {
    for (int type = Earning; type <= Exemption; ++type) Grid_query_ata(type, TipGrid(type));
}

bool TPuantajPagesForm::IsCurrentLine(int Tip, int row) const {
    const TXQuery& line = Tip == Exemption ? *puantaj_m : *Puantaj_kyk;
    // Column 1 of the grid holds the item number. Comparing type and number, not row positions,
    // keeps the mark right although the grid and the entry query are sorted independently.
    return line.Active() && ItemKey::OfRow(line) == ItemKey{Tip, TextToInt(TipGrid(Tip).Cells(1, row))};
}

void TPuantajPagesForm::MarkCurrentLines() {
    // The three grids of Puantaj_kyk share one cursor, so a move to another type must also remove
    // the mark from the grid that had it.
    for (int type = Earning; type <= Exemption; ++type) TipGrid(type).MarkCurrentRow();
}

void TPuantajPagesForm::EnableEntry(bool enabled) {
    isClosed_ = !enabled;
    for (TControl* control : std::initializer_list<TControl*>{KYKM_tur, sira_no, sira_no_rehber, deger, tutar, Borctut,
                                                              BorcTak, borcFaiz, sira_no2, sira_no2_rehber, tutar2})
        control->SetEnabled(enabled);
    if (!enabled) Neti->SetEnabled(false);  // enabled only by a line that takes a net
}

// Just notes the change. The month is opened in SicilAy_dsDataChange, when the query is in Browse
// and has the employee's row.
void TPuantajPagesForm::SicNoChange(TObject*) { sicilayChanged_ = true; }

bool TPuantajPagesForm::HasChanges() {
    if (SicilNo().isEmpty()) return false;
    // Moves what is still in the entry controls into the records; without this, a value typed last
    // would be missed. The answer then depends on the employee-month row alone.
    for (TXQuery* entered : {Qu_SicilAy, Puantaj_kyk, puantaj_m}) entered->UpdateRecord();
    return Qu_SicilAy->State() == TDataSetState::Edit && Qu_SicilAy->AnyFieldEdited();
}

void TPuantajPagesForm::SaveChanges() {
    if (!HasChanges()) return;
    // Remembered before Post, because the return to Browse can reopen the lines and move the
    // cursor to the start line.
    const ItemKey shown = ItemKey::OfRow(*Puantaj_kyk);
    Qu_SicilAy->Post();
    FindLine(*Puantaj_kyk, shown);
}

void TPuantajPagesForm::golge_text2Enter(TObject*) {
    SaveChanges();
    // Passes the focus on to the exemption number, unless that field is disabled because there are
    // no exemption lines or the month is closed.
    if (sira_no2->CanFocus()) sira_no2->SetFocus();
}

#include "moc_puantaj_pages_form.cpp"
