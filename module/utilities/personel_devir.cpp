/*
 * Shows and edits an employee's carried tax values beside his ledger. ShowOpenedLedger looks for
 * his row in the month, moves the month query there and binds the boxes either to that row or to
 * his card. findsicilay keeps this choice, and the navigator and the saving depend on it.
 * isFollowing_ stops the two queries from moving each other in a circle.
 */
#include "module/utilities/personel_devir.h"

#include <QScopeGuard>
#include <QScopedValueRollback>

#include "module/shell/payroll_lookups.h"
#include "module/shell/save_transaction.h"
#include "module/shell/table_editor_parts.h"
#include "module/utilities/gross_up_runs.h"
#include "platform/controls/page_control.h"

#include "module/utilities/personel_devir.form.inc"

namespace {

const ProgramForm<TPersonelDevir> registration;
constexpr int FirstYearOfLivingAllowance = 2008;

}  // namespace

void TPersonelDevir::FormCreate(TObject*) {
    Sayfalar->SetActivePage(Devir1);
    const bool hasRefund = CompanyMonth::Current().year < FirstYearOfLivingAllowance;
    for (TControl* field : std::initializer_list<TControl*>{ozelindmat_L, ozelindmat, ozelindgv_L, ozelindgv})
        field->SetVisible(hasRefund);
    EditLedger(*Ay, *Liste);
}

// Of an earlier year the values of December are shown.
void TPersonelDevir::ShowOpenedLedger() {
    const CompanyMonth current = CompanyMonth::Current();
    // With May 2024 as the current month, the ledger of 2023 shows December 2023, and that of 2024
    // shows May 2024.
    const CompanyMonth month = Year() < current.year ? CompanyMonth{{Year(), 12}, current.company} : current;
    try {
        findsicilay = HasRow(Sql(u"SELECT SICILNO FROM SICILAY WHERE %1", month.Employee(Employee()).Condition()));
        // When sicilay_dsDataChange started the move, the month query already stands on this
        // employee, so it isn't loaded again.
        if (!isFollowing_) {
            const QScopedValueRollback following(isFollowing_, true);
            sicilay->RecSQL(Sql(u"SELECT * FROM SICILAY WHERE %1", month.Condition()));
            if (findsicilay) sicilay->FindKey({month.company, month.year, month.month, 0, Employee()});
        }
    } catch (...) {
        if (!isFollowing_) sicilay->Close();  // its row is another employee's
        throw;
    }
    BindCarriedValues();
    BindNavigator();
}

// Carried values are stored in the employee's month, or on his card when he has no such month.
void TPersonelDevir::BindCarriedValues() {
    const bool hasRefund = CompanyMonth::Current().year < FirstYearOfLivingAllowance;
    const auto bind = [this](TDBNumber& field, const QString& monthColumn, const QString& cardColumn) {
        // The box gv_mat, for example, uses GV_MAT in the month and SICGV_MAT on the card.
        const QString column = findsicilay ? monthColumn : cardColumn;
        field.SetEnabled(!column.isEmpty());
        // Detached first, so the box doesn't look for the new column in the old table. A box
        // without a column stays detached and disabled.
        field.SetDataSource(nullptr);
        if (column.isEmpty()) return;
        field.SetDataField(column);
        field.SetDataSource(findsicilay ? sicilay_ds : sicil_ds);
    };
    for (TDBNumber* field : {gv_mat, gv_kum, ozelindmat, ozelindgv, asgkumgv_mat, asggv_ind, asgdv_ind})
        bind(*field, UpperAscii(field->Name()), u"SIC"_s + UpperAscii(field->Name()));
    hasRefund ? bind(*fattut, u"KALANIND"_s, u"SICKALANIND"_s) : bind(*fattut, u"FATTUT"_s, u"FATTUT"_s);
    // These two have no column on the card, so they are disabled for an employee without a month
    // row.
    for (TDBNumber* field : {yuvarlamafarki, tersbakiye}) bind(*field, UpperAscii(field->Name()), {});
}

void TPersonelDevir::sicilay_dsDataChange(TObject*, TField*) {
    // A row being edited, or a move that this window made itself, must not switch the card to
    // another employee.
    if (isFollowing_ || !findsicilay || sicilay->State() != TDataSetState::Browse) return;
    const QScopedValueRollback following(isFollowing_, true);
    if (const QString number = Text(*sicilay, u"SICILNO"); number != Employee())
        sicil->FindKey({CurrentCompany(), number});
}

void TPersonelDevir::BindNavigator() {
    // On page Devir2 the navigator serves the table that holds the carried values. On the other
    // page it follows the focus: the card inside Personel, otherwise the ledger.
    if (Sayfalar->ActivePage() == Devir2) return Navigate(findsicilay ? *sicilay_ds : *sicil_ds, false);
    Personel->ContainsControl(ActiveControl()) ? Navigate(*sicil_ds, false) : Navigate(*kartx_ds);
}

// Moving to another ledger card (`kartx`) of the same employee keeps the other data in the window.
bool TPersonelDevir::LoseInputWith(const TXQuery& moved) { return &moved != kartx && HasUnsavedInput(); }

void TPersonelDevir::PlaceChange(TObject*) { BindNavigator(); }

void TPersonelDevir::SayfalarChange(TObject*) {
    BindNavigator();
    if (Sayfalar->ActivePage() == Devir2 && gv_mat->CanFocus()) gv_mat->SetFocus();
}

void TPersonelDevir::CarriedBeforePost(TObject* Sender) {
    // Carried values can be changed on existing rows only, so a new row is refused.
    if (dynamic_cast<TXQuery&>(*Sender).State() == TDataSetState::Insert) Abort();
}

void TPersonelDevir::CarriedBeforeDelete(TObject*) {
    ShowMessageBox(u"Devir bilgileri silinemez!.."_s, InformationMessage);
    Abort();
}

void TPersonelDevir::MonthBeforePost(TObject* Sender) {
    // The check stands first, so a refused row ends before BeginSave is reached.
    CarriedBeforePost(Sender);
    BeginSave(*sicilay);
}

// The year's tax so far decides which gross gives an agreed net wage, so the gross is calculated again.
void TPersonelDevir::MonthAfterPost(TObject*) {
    CompleteSave(*sicilay, [this] {
        const EmployeeMonth month = EmployeeMonth::OfRow(*sicilay);
        // The December row of an earlier year is saved without touching the wage.
        if (YearMonth(month) == CompanyMonth::Current()) GrossUpWageOf(month);
    });
}

void TPersonelDevir::golge2Enter(TObject* Sender) {
    // Runs on every way out, also after a failed post. It takes the focus off this control if it's
    // still there, so that entering it again can start another save.
    const auto leaves = qScopeGuard([&] {
        if (ActiveControl() == Sender) gv_mat->SetFocus();
    });
    // Without a month row the values belong to the card, so that is saved and the page stays open.
    if (!findsicilay) return sicil->Post();
    if (sicilay->State() != TDataSetState::Edit) return;
    sicilay->Post();
    // After a saved month the window is ready for the next employee, with the focus in the number
    // box.
    Sayfalar->SetActivePage(Devir1);
    SicilNo->SetFocus();
    BindNavigator();
}

#include "moc_personel_devir.cpp"
