/*
 * Takes the total of each employee's receipts, shows the refund that follows from it and stores
 * the total. Moving to another record fills the fields under a flag that keeps the shown total
 * from being written back as input. Leaving the total recalculates the refund before anything is
 * stored. Entering the hidden last control posts the card, and the post runs inside a save that
 * also copies the total to the current employee month, if there is one.
 */
#include "module/records/harcama.h"

#include <QScopeGuard>
#include <QScopedValueRollback>

#include "framework/foundation/amounts.h"
#include "module/records/special_expenses.h"
#include "module/shell/mir_main_form.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/save_transaction.h"
#include "module/shell/table_editor_parts.h"
#include "platform/runtime/number_text.h"

#include "module/records/harcama.form.inc"

namespace {

const ProgramForm<Tharcama> registration;

// An empty card or list row has no employee, so its refund is 0 and the calculation isn't run.
double RefundOf(const SpecialExpenses& expenses) {
    return expenses.employee.isEmpty() ? 0 : RoundAmount(expenses.Refund(MirMainForm->GetGlobalQueries().Parameters()));
}

}  // namespace

// The list, the check of a typed number and the lookup all use MayHandInReceipts, so they accept
// the same employees. Change them together.
void Tharcama::FormCreate(TObject*) {
    const CompanyMonth month = MirMainForm->Month();
    EditTable({.source = harc_ds,
               .select = Sql(u"SELECT * FROM SICIL WHERE %1", MayHandInReceipts(month)),
               .list = Liste,
               .newRow = {{u"ISYERI"_s, month.company}},
               .addsRows = false});
}

// --- The employee ---

void Tharcama::sicil_noExit(TObject*) {
    const QString number = sicil_no->TypedKey();
    if (!number.isEmpty() && !HasRow(Sql(u"SELECT SICILNO FROM SICIL WHERE %1 and SICILNO = %2",
                                         MayHandInReceipts(MirMainForm->Month()), number)))
        RefuseQuietly(*sicil_no, u"%1 sicil numaralı personel yok ya da geçen yıldan önce ayrılmış."_s.arg(number));
}

void Tharcama::SicRehBtnClick(TObject*) {
    TLookup employees = EmployeeLookup();
    employees.restriction = MayHandInReceipts(MirMainForm->Month()).text;
    PickInto(*sicil_no, employees);
}

void Tharcama::harc_dsDataChange(TObject*, TField* Field) {
    // A field is passed when only that field changed. Refreshing then would overwrite the total
    // while it is being typed.
    if (Field) return;
    const QScopedValueRollback showing(isShowing_, true);
    const SpecialExpenses expenses = SpecialExpenses::Of(*harc, MirMainForm->Month());
    SicFatTut = expenses.areOfMonth;
    AdSoyad->SetText(NameOf(*harc).trimmed());
    KumuleMatrah->SetText(FloatToText(expenses.receipts.OzelIndirimMatrahi));
    HarcamaToplami->SetText(FloatToText(expenses.receipts.FaturaTutari));
    // Setting the text drops the selection, and the next key should replace the whole total.
    if (HarcamaToplami->Focused()) HarcamaToplami->SelectAll();
    HarcamaToplamiExit(HarcamaToplami);
}

// Fills the name and then four amounts in the order of the columns. With a refund of 120 and a
// balance of 50, the last column shows 70.
void Tharcama::ListeWriteData(int Row) {
    const TXQuery& employee = *Liste->GridQuery();
    const SpecialExpenses expenses = SpecialExpenses::Of(employee, MirMainForm->Month());
    if (expenses.employee.isEmpty()) return;
    int column = Liste->FixedCols() + 1;
    Liste->SetCells(column, Row, NameOf(employee).trimmed());
    const double refund = RefundOf(expenses);
    for (const double amount :
         {expenses.receipts.OzelIndirimMatrahi, expenses.receipts.FaturaTutari, refund, refund - expenses.balance})
        Liste->SetCells(++column, Row, FormatFloatText(RoundAmount(amount), AmountDecimals()));
}

// --- The total ---

void Tharcama::WriteTotalToCard() { harc->FieldByName(u"SICFATTUT")->SetAsFloat(HarcamaToplami->AsFloat()); }

// The field's text also changes when the field is entered and left, which is no input of the user.
void Tharcama::HarcamaToplamiChange(TObject*) {
    if (!isShowing_ && HarcamaToplami->Modified()) WriteTotalToCard();
}

void Tharcama::HarcamaToplamiExit(TObject*) {
    // Starts from the card but puts in the total on the screen, so the refund is right before the
    // card is stored.
    SpecialExpenses expenses = SpecialExpenses::Of(*harc, MirMainForm->Month());
    expenses.receipts.FaturaTutari = HarcamaToplami->AsFloat();
    const double refund = RefundOf(expenses);
    IadeTutari->SetText(FloatToText(refund));
    KalanIade->SetText(FloatToText(RoundAmount(refund - expenses.balance)));
}

void Tharcama::golgeEnter(TObject* Sender) {
    // Also runs when the post is refused. The focus moves only if it is still here, so a check
    // that sent it to a field keeps it there.
    const auto leaves = qScopeGuard([&] {
        if (ActiveControl() == Sender) GoToFirstField();
    });
    if (Amount(*harc, u"SICFATTUT") != HarcamaToplami->AsFloat()) WriteTotalToCard();
    harc->Post();
}

void Tharcama::harcBeforePost(TObject*) {
    BeginSave(*harc, [this] {
        if (!SicFatTut) return;
        sicilay->Cancel();  // drops the total that a failed save has left there
        const EmployeeMonth month = MirMainForm->Month().Employee(Text(*harc, u"SICILNO"));
        // Without a row for the current month, the total is stored in the card only.
        if (!sicilay->RecSQL(Sql(u"select * from sicilay where %1", month.Condition()))) return;
        sicilay->FieldByName(u"FATTUT")->SetAsFloat(Amount(*harc, u"SICFATTUT"));
        sicilay->Post();
    });
}

void Tharcama::harcAfterPost(TObject*) { CompleteSave(*harc); }

#include "moc_harcama.cpp"
