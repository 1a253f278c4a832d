/*
 * Opens the ledger cards of one employee and year and keeps both in step with what the clerk
 * types. SicilNoExit only moves `sicil` to the employee; the data change that follows sets
 * employee_ and loads the cards. YilExit sets year_ and loads them directly. Both paths end in
 * KartxAndSicilay, which calls ShowOpenedLedger for the derived window. EditLedger has to run
 * first, since it sets the month edit and the starting year.
 */
#include "module/utilities/ledger_form.h"

#include <QScopeGuard>

#include "framework/data/unsaved_input.h"
#include "framework/forms/bas_gfrm_dm.h"
#include "framework/foundation/amounts.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/table_editor_parts.h"
#include "platform/controls/screen.h"
#include "platform/runtime/number_text.h"

#include "module/utilities/ledger_form.form.inc"

namespace {
constexpr int WrongMonthText = 570;
}

void ShowPremiumTotals(TComponent& form, const TDataSet& card) {
    for (const QString& branch : {u"ISSIZLIK"_s, u"HASTALIK"_s, u"MALULLUK"_s, u"SGDP"_s}) {
        const TField& worker = *card.FieldByName(branch + u"_ISCI"_s);
        const TField& employer = *card.FieldByName(branch + u"_ISVR"_s);
        dynamic_cast<TZelEdit&>(*form.FindComponent(branch + u"_Toplam"_s))
            .SetText(worker.IsNull() || employer.IsNull()
                         ? QString()
                         : FloatToText(RoundAmount(worker.AsFloat() + employer.AsFloat())));
    }
}

void TLedgerForm::EditLedger(TKeyEdit& month, TZelvarGrid& list) {
    month_ = &month;
    year_ = CompanyMonth::Current().year;
    Yil->SetText(QString::number(year_));
    // Checks the typed text on leaving the edit. kartxBeforePost checks the month again in the row
    // itself.
    month.OnExit = [&month](TObject*) { CheckMonth(month, month.TypedKey()); };
    EditTable(
        {.source = kartx_ds, .select = u"SELECT * FROM KARTX WHERE 1 = 2"_s, .list = &list, .firstField = &month});
    sicil->RecSQL(Sql(u"SELECT * FROM SICIL WHERE ISYERI = %1", CurrentCompany()));
}

void TLedgerForm::FormShow(TObject*) { SicilNo->SetFocus(); }

void TLedgerForm::CheckMonth(TKeyEdit& edit, const QString& month) {
    if (month.trimmed().isEmpty()) Refuse(edit, EmptyFieldText);
    bool isNumber = false;
    // Month 0 is accepted, too; text that isn't a whole number is refused.
    if (const int number = month.toInt(&isNumber); !isNumber || number < 0 || number > 12) Refuse(edit, WrongMonthText);
}

void TLedgerForm::kartxBeforePost(TObject*) {
    if (employee_.isEmpty()) RefuseQuietly(*SicilNo, u"Önce bir sicil numarası giriniz."_s);
    CheckMonth(*month_, Text(Row(), u"AY"));
    if (IsNewRow() && !::HasUnsavedInput(Row())) Abort();  // only a month was searched for
}

Raw TLedgerForm::OfEmployee() const { return {Sql(u"ISYERI = %1 AND SICILNO = %2", CurrentCompany(), employee_)}; }

QString TLedgerForm::CardsOfYearSql() const {
    return Sql(u"SELECT * FROM KARTX WHERE %1 AND YIL = %2", OfEmployee(), year_);
}

// The month is left empty in the key because it is what tells the rows of one employee and year
// apart.
void TLedgerForm::KartxAndSicilay() {
    ShowRows(CardsOfYearSql(),
             {{u"ISYERI"_s, CurrentCompany()}, {u"SICILNO"_s, employee_}, {u"YIL"_s, year_}, {u"AY"_s, Variant()}});
    ShowOpenedLedger();
}

void TLedgerForm::sicil_dsDataChange(TObject*, TField*) {
    AdSoyad->SetText(NameOf(*sicil));
    const QString number = Text(*sicil, u"SICILNO");
    // Data changes that stay on the same employee load nothing again. employee_ is set before
    // loading because the query is built from it.
    if (std::exchange(employee_, number) == number) return;
    // If loading fails, the employee is forgotten. Otherwise the next attempt with the same number
    // would be taken for one already opened.
    auto unread = qScopeGuard([this] { employee_.clear(); });
    KartxAndSicilay();
    unread.dismiss();
}

void TLedgerForm::SicilNo_RehClick(TObject*) { PickInto(*SicilNo, EmployeeLookup()); }

void TLedgerForm::SicilNoExit(TObject*) {
    const QString number = SicilNo->TypedKey();
    if (number == employee_) return;
    // Looks the number up before asking about unsaved input, so that a mistyped number never costs
    // the clerk his entries.
    if (!HasRow(Sql(u"SELECT SICILNO FROM SICIL WHERE ISYERI = %1 AND SICILNO = %2", CurrentCompany(), number)))
        RefuseQuietly(*SicilNo, u"%1 sicil numaralı personel yok."_s.arg(number));
    if (HasUnsavedInput() && !ConfirmDiscardingInput()) Abort();
    sicil->FindKey({CurrentCompany(), number});
}

// Year 0 holds what the employee brought from earlier employers, which has a window of its own.
void TLedgerForm::YilExit(TObject*) {
    if (Yil->AsInteger() == year_) return;
    if (Yil->AsInteger() < 1) Refuse(*Yil, EmptyFieldText);
    // year_ still holds the opened year here, so the edit can go back to it when the clerk keeps
    // his input.
    if (HasUnsavedInput() && !ConfirmDiscardingInput()) {
        Yil->SetText(QString::number(year_));
        Abort();
    }
    year_ = Yil->AsInteger();
    KartxAndSicilay();
}

void TLedgerForm::Activate() {
    TTableEditorForm::Activate();
    // month_ is null until EditLedger has run, and before that there is no ledger to bind.
    if (month_) BindNavigator();
}

void TLedgerForm::Navigate(TDataSource& source, bool addsRows) const {
    TBasGFrmDM* const module = GetMainForm();
    // Only the active window may set the navigator of the main form, or a window in the background
    // would take it over.
    if (!module || Screen().ActiveForm() != this) return;
    addsRows ? module->SetDS(&source) : module->SetDSNotInsert(&source);
    addsRows ? module->ZelButonSet() : module->ZelButonSetNotInsert();
}

#include "moc_ledger_form.cpp"
