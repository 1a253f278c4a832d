/*
 * Fills one payroll line, or the lines of all fixed items, for the selected employees. The click
 * handlers of the options lead to EnableFields, which keeps the options consistent with each
 * other, so that RaporBtn1Click can read them as one LineAssignment. Depending on the two
 * deduction boxes, the run assigns pension contributions, instalments or ordinary lines.
 * FOncekiKesintiler carries the answer of the pension question from cbBEMAtamaExit to the run.
 */
#include "module/utilities/hizli_puantaj_form.h"

#include "module/common/payroll_session.h"
#include "module/common/questions.h"
#include "module/entry/frm_bem_ata_sorgu.h"
#include "module/utilities/line_assignment.h"
#include "module/utilities/tool_window.h"

#include "module/utilities/hizli_puantaj_form.form.inc"

namespace {

const ProgramForm<THizliPuantajForm> registration;

constexpr int AllFixedItemsKind = 5;

// Also unchecks a box that gets disabled. The run reads the boxes without looking at whether they
// are enabled, so a check mark left behind would still take effect.
void Enable(TCheckBox& box, bool enabled) {
    box.SetEnabled(enabled);
    if (!enabled) box.SetChecked(false);
}

}  // namespace

void THizliPuantajForm::FormCreate(TObject* Sender) {
    TCompaniesToolForm::FormCreate(Sender);
    kyks->SetItemIndex(0);
    // The kind is passed as a function because it changes with the list while the window is open.
    BindItemName(*kykm_isim, *kykno, [this] { return Kind(); });
    EnableFields();
}

// List positions count from 0 and kinds from 1: the fifth entry, position 4, gives
// AllFixedItemsKind.
int THizliPuantajForm::Kind() const { return kyks->ItemIndex() + 1; }

// The order matters, since each Enable may uncheck a box that a later line reads. If cbBEMAtama is
// checked and the kind changes from a deduction to another one, the first call unchecks it,
// `isCalculated` becomes false, and CalismaVar can be used again.
void THizliPuantajForm::EnableFields() {
    const bool isOneLine = Kind() != AllFixedItemsKind;
    Enable(*cbBEMAtama, Kind() == Deduction);
    Enable(*cbBorcTakip, Kind() == Deduction && !cbBEMAtama->Checked());
    const bool isCalculated = cbBorcTakip->Checked() || cbBEMAtama->Checked();
    Enable(*CalismaVar, !isCalculated);
    Enable(*CBNetSarkanTutarBrut, isOneLine && !isCalculated);
    const bool isTyped = isOneLine && !isCalculated && !CBNetSarkanTutarBrut->Checked();
    kykno->SetEnabled(isOneLine);
    kykno_rehber->SetEnabled(isOneLine);
    dts->SetEnabled(isTyped);
    bn->SetEnabled(isTyped);
    Enable(*SskGun, isTyped && dts->ItemIndex() != LineAssignment::Amount);
    GunTip->SetEnabled(SskGun->Checked());
    sabit->SetEnabled(isTyped && dts->ItemIndex() != LineAssignment::Fixed);
    const TZDSType decimals = dts->ItemIndex() == LineAssignment::Amount ? zdstTutar : zdstMiktar;
    // With SskGun checked the number is a count of months, so it has no decimals.
    sabit->Decimal = SskGun->Checked() ? 0 : quint8(PayrollSession().ZDSVal[decimals]);
}

void THizliPuantajForm::kyksDropDown(TObject*) { picksKind_ = true; }

// Moves the focus on only after a choice from the opened list. With the arrow keys the clerk may still be on his way to
// another kind.
void THizliPuantajForm::kyksChange(TObject*) {
    EnableFields();
    // The number stays the same, but its name depends on the kind, so the handler of the edit is
    // called here to renew the name.
    kykno->OnChange(kykno);
    if (!std::exchange(picksKind_, false)) return;
    // Takes the first control that can have the focus. For all fixed items, kykno and cbBorcTakip
    // are disabled, so the focus goes to the run button.
    for (TWinControl* next : std::initializer_list<TWinControl*>{kykno, cbBorcTakip, RaporBtn1})
        if (next->CanFocus()) return next->SetFocus();
}

void THizliPuantajForm::kykno_rehberClick(TObject*) { PickInto(*kykno, ItemLookup(Kind())); }

// The number isn't checked when the clerk goes back to the list of kinds, since he may choose another one.
void THizliPuantajForm::kyknoExit(TObject*) {
    if (ActiveControl() != kyks && kykno->Enabled() && !ItemKey{Kind(), kykno->AsInteger()}.Name())
        RefuseQuietly(*kykno, u"Bu sıra numarasında bir kalem yok."_s);
}

void THizliPuantajForm::dtsClick(TObject*) { EnableFields(); }

void THizliPuantajForm::sabitKeyPress(TObject*, QChar& Key) {
    // Lets only digits and backspace through while the number is a count of months.
    if (SskGun->Checked() && !Key.isDigit() && Key != u'\b') Key = QChar();
}

void THizliPuantajForm::SskGunClick(TObject*) {
    EnableFields();
    // The number changes its meaning between months and a value, so the old entry is replaced: one
    // month, or 0.
    sabit->SetText(SskGun->Checked() ? u"1"_s : u"0"_s);
    sabit_L->SetCaption(SskGun->Checked() ? u"Kaç Aylık"_s : u"Sabit Değer"_s);
}

void THizliPuantajForm::CBNetSarkanTutarBrutClick(TObject*) {
    // A carried net is written as an amount that is net. Both choices are set before EnableFields
    // locks them, because ReadEnteredAssignment reads them even when they are disabled.
    dts->SetItemIndex(LineAssignment::Amount);
    bn->SetItemIndex(1);
    EnableFields();
}

void THizliPuantajForm::cbBorcTakipClick(TObject*) { EnableFields(); }
void THizliPuantajForm::cbBEMAtamaClick(TObject*) { EnableFields(); }

void THizliPuantajForm::cbBEMAtamaExit(TObject*) {
    if (!cbBEMAtama->Checked()) return;
    const std::unique_ptr<TfrmBEMAtaSorgu> question(CreateComponent<TfrmBEMAtaSorgu>(this, -1, ZelPrgNo()));
    question->LBEskiKesinti->Items()->Append(FOncekiKesintiler);
    // If the question is cancelled, the earlier list of deductions is kept.
    if (question->ShowModal() == mrOk) FOncekiKesintiler = question->LBEskiKesinti->Items()->ToList();
}

LineAssignment THizliPuantajForm::ReadEnteredAssignment() const {
    const auto days = LineAssignment::Days(GunTip->ItemIndex());
    if (SskGun->Checked() && days >= LineAssignment::ActualDays) sabit->SetText(u"1"_s);  // known only for this month
    return {.item = Kind() == AllFixedItemsKind ? std::nullopt : std::optional(ItemKey{Kind(), kykno->AsInteger()}),
            .source = LineAssignment::Source(dts->ItemIndex()),
            .enteredNumber = sabit->AsFloat(),
            .isNet = bn->ItemIndex() == 1,
            .days = SskGun->Checked() ? std::optional(days) : std::nullopt,
            .paysCarriedNet = CBNetSarkanTutarBrut->Checked(),
            .needsWorkDays = CalismaVar->Checked()};
}

void THizliPuantajForm::RaporBtn1Click(TObject* Sender) {
    TCompaniesToolForm::RaporBtn1Click(Sender);
    RunBatch(*this, {.logKind = PayrollLog}, [this](BatchRun& run) {
        if (Kind() != AllFixedItemsKind) RequireNumber(*kykno);
        const LineAssignment assignment = ReadEnteredAssignment();
        // With the values that the window opens with, the run would set the first earning of all employees to 0.
        const bool writesZero = sabit->Enabled() && !assignment.days && assignment.enteredNumber == 0;
        // `item` has a value here: a zero counts only while `sabit` is enabled, and EnableFields
        // disables it for all fixed items.
        const int count = writesZero ? Selected().CountWithFilledLine(assignment.item->Condition()) : 0;
        if (count > 0 && !Agrees(u"%1 personelin bu ayki %2 kalemine 0 yazılacak. Devam edilsin mi?"_s.arg(count).arg(
                             kykm_isim->Text())))
            return;
        Selected().Together(run, [&](const CompanyRun& company) {
            // EnableFields unchecks cbBorcTakip when cbBEMAtama is checked, so at most one of the
            // first two branches applies.
            if (cbBEMAtama->Checked())
                AssignPensionContributions(company, kykno->AsInteger(), FOncekiKesintiler);
            else if (cbBorcTakip->Checked())
                AssignInstalments(company, kykno->AsInteger());
            else
                AssignLines(company, assignment);
        });
    });
}

#include "moc_hizli_puantaj_form.cpp"
