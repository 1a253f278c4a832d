/*
 * Shows the ledger cards of one employee and year with their totals, and on a second page lets the
 * clerk edit his carried amounts. TLedgerForm opens the employee and year and then calls
 * ShowOpenedLedger, which fills the list, the totals and the carried amounts. On the second page,
 * leaving a key field either finds a stored row or prepares a new one. The new key passes through
 * newCarriedKey_ to the handler that runs after the insert. Entering golge3 saves the row, after
 * the checks before posting.
 */
#include "module/utilities/kartoteks.h"

#include <QScopeGuard>
#include <QScopedValueRollback>

#include "framework/data/unsaved_input.h"
#include "framework/foundation/amounts.h"
#include "module/engine/incentives/k5510m80.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/table_editor_parts.h"
#include "platform/controls/page_control.h"
#include "platform/runtime/number_text.h"

#include "module/utilities/kartoteks.form.inc"

namespace {

const ProgramForm<TKartoteks> registration;
constexpr int WrongMonthText = 570;
}  // namespace

void TKartoteks::FormCreate(TObject*) {
    Sayfalar->SetActivePage(tsKartoteks);
    tsSarkan->SetTabVisible(TK5510M80::DoGetIsVersionOK());
    for (const auto& [list, source] : {std::pair{Liste2, kartx_ds}, {Liste3, sarkan_ds}}) {
        list->SetSourceQuery(&dynamic_cast<TXQuery&>(*source->DataSet()));
        list->IntegratedWithQuery = true;
        CompleteColumns(*list, *source);
    }
    // The condition is never true, so the list has its columns but no rows until an employee is
    // opened.
    Liste2->SQL()->SetText(u"SELECT * FROM KARTX WHERE 1 = 2"_s);
    EditLedger(*Ay, *Liste);
}

void TKartoteks::ShowOpenedLedger() {
    Liste2->SQL()->SetText(CardsOfYearSql());
    kartxAfterChange(nullptr);
    LoadCarriedAmounts();
}

void TKartoteks::BindNavigator() { Navigate(Sayfalar->ActivePage() == tsSarkan ? *sarkan_ds : *kartx_ds); }

// The page of carried amounts shows those of all months, so year and month of the ledger card are disabled there.
void TKartoteks::SayfalarChange(TObject*) {
    for (TControl* field : std::initializer_list<TControl*>{Yil_L, Yil, Ay_L, Ay})
        field->SetEnabled(Sayfalar->ActivePage() != tsSarkan);
    BindNavigator();
}

// --- The months ---

void TKartoteks::kartx_dsDataChange(TObject*, TField*) { ShowPremiumTotals(*this, *kartx); }

// Closes and reopens the list so that it reads the changed cards again, then renews the totals.
void TKartoteks::kartxAfterChange(TObject*) {
    Liste2->SetActive(false);
    Liste2->SetActive(true);
    Toplam_bul();
}

void TKartoteks::Toplam_bul() {
    // Each column listed here needs an edit on the form named after it, such as top_brut for
    // `brut`.
    static const QStringList columns =
        u"tasisci tasisvr sskisci sskisvr gv dv ucret brut normalkaz net kumgvmat aygvmat"_s.split(u' ');
    std::map<QString, double> totals;
    // The months must come in order, because `kumgvmat` is already cumulative: its last month
    // replaces the earlier ones, while the other columns are added up. Two months with 1000 and
    // 2500 give 2500 for `kumgvmat`, but 3500 for `brut`.
    for (const TXQuery& month : Rows(CardsOfYearSql() + u" ORDER BY AY"_s))
        for (const QString& column : columns)
            totals[column] = Amount(month, column) + (column == u"kumgvmat" ? 0 : totals[column]);
    for (const QString& column : columns)
        dynamic_cast<TZelEdit&>(*FindComponent(u"top_"_s + column)).SetText(FloatToText(RoundAmount(totals[column])));
}

// --- Carried amounts ---

void TKartoteks::LoadCarriedAmounts() {
    const QString select = Sql(u"SELECT * FROM K5510M80SARKAN WHERE %1", OfEmployee());
    xqK5510M80Sarkan->Close();
    Liste3->SQL()->SetText(select);
    xqK5510M80Sarkan->RecSQL(select);
}

void TKartoteks::xqK5510M80SarkanAfterInsert(TObject*) {
    xqK5510M80Sarkan->FieldByName(u"ISYERI")->SetAsString(CurrentCompany());
    xqK5510M80Sarkan->FieldByName(u"SICILNO")->SetAsString(Employee());
    // The map is filled only while SarkanKeyExit begins a row. For a row begun in another way it
    // is empty, and the key fields are left as they are.
    for (const auto& [column, value] : newCarriedKey_) xqK5510M80Sarkan->FieldByName(column)->SetAsInteger(value);
}

// Typing another key never changes the key of a stored row: it searches for another row or begins a new one. An amount
// is mostly used in the month that it comes from, so RefAy also fills the month of use.
void TKartoteks::SarkanKeyExit(TObject* Sender) {
    const auto& edit = dynamic_cast<TKeyEdit&>(*Sender);
    TXQuery& row = *xqK5510M80Sarkan;
    const bool isNew = row.State() == TDataSetState::Insert;
    if (edit.TypedKey().isEmpty() || (!isNew && edit.TypedKey() == Text(row, edit.DataField()))) return;
    std::map<QString, int> key;
    // Combines the key part just typed with the other three parts from the current row.
    for (const TKeyEdit* part : {RefYil, RefAy, SarfYil, SarfAy})
        key[part->DataField()] = part == &edit ? TextToIntStrict(edit.TypedKey()) : Count(row, part->DataField());
    const int &year = key[u"YIL"_s], &month = key[u"AY"_s], &fromYear = key[u"REFYIL"_s], &fromMonth = key[u"REFAY"_s];
    // With REFYIL 2023, typing 11 in RefAy sets the month of use to 2023/11, too. The clerk can
    // still change it afterwards.
    if (&edit == RefAy) {
        key[u"YIL"_s] = fromYear;
        key[u"AY"_s] = fromMonth;
    }

    // Only leaving SarfAy searches for a stored row. After the other fields the key may still be
    // incomplete.
    const bool isStored =
        &edit == SarfAy &&
        HasRow(Sql(u"SELECT YIL FROM K5510M80SARKAN WHERE %1 AND YIL = %2 AND AY = %3 AND REFYIL = %4 AND REFAY = %5",
                   OfEmployee(), year, month, fromYear, fromMonth));
    // A new row that already has input keeps it and only gets the other key.
    if (!isStored && isNew && ::HasUnsavedInput(row)) {
        for (const auto& [column, value] : key) row.FieldByName(column)->SetAsInteger(value);
        return;
    }
    if (!MayLeaveRecord(row)) Abort();
    if (isStored) {
        row.FindKey({CurrentCompany(), Employee(), year, month, fromYear, fromMonth});
        return;
    }
    // Must be set before the row begins, since xqK5510M80SarkanAfterInsert reads it. It is
    // restored on leaving, even after an exception, so that a row added later doesn't inherit this
    // key.
    const QScopedValueRollback beginning(newCarriedKey_, key);
    isNew ? row.Cancel() : row.Insert();
}

void TKartoteks::xqK5510M80SarkanBeforePost(TObject*) {
    // The months are checked first, so that the comparison with the current month below works on a
    // real month.
    for (TKeyEdit* month : {RefAy, SarfAy})
        if (const int number = Count(*xqK5510M80Sarkan, month->DataField()); number < 1 || number > 12)
            Refuse(*month, WrongMonthText);
    for (TKeyEdit* year : {SarfYil, RefYil})
        if (Count(*xqK5510M80Sarkan, year->DataField()) < 0) Refuse(*year, u"Yıl değeri negatif olamaz."_s);
    // Closing a month writes its carried amounts and deletes what was entered for it before, so only closed months are
    // accepted.
    if (const YearMonth month{Count(*xqK5510M80Sarkan, u"YIL"), Count(*xqK5510M80Sarkan, u"AY")};
        month >= CompanyMonth::Current())
        Refuse(*SarfAy, u"%1 henüz kapanmadı. Bu ayın tutarını siz girmeyiniz; ay devredilirken program yazar."_s.arg(
                            month.Caption()));
}

void TKartoteks::golge3Enter(TObject* Sender) {
    // Moves the focus on to RefYil even if posting fails, but not if a refused field has already
    // taken the focus.
    const auto leaves = qScopeGuard([&] {
        if (ActiveControl() == Sender) RefYil->SetFocus();
    });
    xqK5510M80Sarkan->Post();
}

#include "moc_kartoteks.cpp"
