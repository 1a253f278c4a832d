/*
 * Edits an employee's wage, either in his row of the current month or, if he has none, on his
 * card. SicilSourceDataChange decides which when an employee is shown and sets SicilayVar, on
 * which WageField and most handlers rely. Saving starts from the card: SicilQBeforePost checks the
 * scale and records the old wage, SicilQAfterPost completes the save with the month's row if that
 * was edited, and SicilayQAfterPost recalculates the payroll lines. The notice of the change goes
 * out last.
 */
#include "module/entry/zuvu_ucret_frm.h"

#include "framework/grids/grid_query.h"
#include "module/common/payroll_numbers.h"
#include "module/common/wage_conversion.h"
#include "module/engine/lines/item_lines.h"
#include "module/engine/lines/difference_payroll.h"
#include "module/entry/employee_wage.h"
#include "module/entry/net_ucr_frm.h"
#include "module/shell/mir_main_form.h"
#include "module/shell/payroll_lookups.h"
#include "module/shell/save_transaction.h"
#include "module/shell/table_editor_parts.h"
#include "platform/controls/menu.h"

#include "module/entry/zuvu_ucret_frm.form.inc"

namespace {

const ProgramForm<TZuvuUcretFrm> registration;

const TXQuery& Company() { return *MirMainForm->xqPerGenel; }

// Agreeing on a net wage takes the right to insert in the current month.
bool HasRightToAgreeOnNet() {
    const CompanyMonth month = CompanyMonth::Current(Company());
    return RunningProgramMay(ChangeKind::Insert, month.year, month.month);
}

}  // namespace

void TZuvuUcretFrm::FormCreate(TObject*) {
    for (TDBRadioGroup* kind : {sicUCRET_NEVI, UCRET_NEVI}) SetItemCaptions(*kind->Items(), {160, 161, 162});
    const CompanyMonth month = CompanyMonth::Current(Company());
    // Loads the rows of all employees for the month once; showing an employee then only has to
    // find his key among them.
    SicilayQ->RecSQL(Sql(u"Select * from sicilay where %1", month.Condition()));
    HRIntGrid_1->SQL()->SetText(Sql(u"select * from sicilucret where isyeri=%1", month.company));
    EditTable({.source = SicilSource,
               .select = Sql(u"Select * from sicil where isyeri=%1", month.company),
               .list = HRIntGrid_1,
               .newRow = {{u"ISYERI"_s, month.company}},
               .addsRows = false,
               .companion = SicilaySource});
}

EmployeeMonth TZuvuUcretFrm::Month() const {
    return CompanyMonth::Current(Company()).Employee(Text(*SicilQ, u"SICILNO"));
}

// Lets the other methods ignore where the wage is kept: "UCRETI" means UCRETI in the month's row,
// or SICUCRETI on the card. SicilayVar must already be set for the employee shown.
TField& TZuvuUcretFrm::WageField(const QString& column) const {
    return SicilayVar ? *SicilayQ->FieldByName(column) : *SicilQ->FieldByName(u"SIC"_s + column);
}

// --- Showing an employee ---

void TZuvuUcretFrm::SicilSourceDataChange(TObject*, TField* Field) {
    // A field is passed when just that field changed. Running the rest then would reset
    // shownGross_ and the proposal in the middle of an edit.
    if (Field) return;
    const EmployeeMonth month = Month();
    const TDateTime exit = SicilQ->FieldByName(u"CIKISTAR")->AsDateTime();
    AdSoyad->SetText(NameOf(*SicilQ).trimmed());
    CikisTarihi->SetText(IsDateSet(exit) ? DateToText(exit) : QString());
    // Must precede everything below that uses WageField or chooses a group, or these would still
    // follow the previous employee.
    SicilayVar = !IsNewRow() && SicilayQ->FindKey(month.Key());
    ShowWageGroup();
    shownGross_ = Amount(*SicilayQ, u"UCRETI");
    // For an employee marked as paid the minimum wage, the proposal is restored, so that a later
    // change of wage kind can still convert it. 0 means that nothing was proposed.
    proposedWage_ = WageField(u"ASGARI_UCRETLI"_s).AsString() == u"E" ? MinimumWage() : 0;
    UcretSkala = IsNewRow() ? TUcret()
                            : GetWageScaleWage(month.year, month.month, month.company, month.employee,
                                               Letter(Company(), u"HANGIYILSAY", 'B'),
                                               Letter(Company(), u"UCRETSCALEKOD"), false);
}

// Both groups have the same fields in the same order, so the focus moves to the same field of the other group.
void TZuvuUcretFrm::ShowWageGroup() {
    TGroupBox& shown = SicilayVar ? *GrpAy : *GrpSicil;
    TGroupBox& hidden = SicilayVar ? *GrpSicil : *GrpAy;
    // The group is enabled and made visible before the focus moves, because a hidden or disabled
    // control can't take it. The old group disappears only afterwards.
    shown.SetEnabled(true);
    shown.SetVisible(true);
    for (int i = 0; i < hidden.ControlCount(); ++i) {
        const auto* field = dynamic_cast<TWinControl*>(hidden.Control(i));
        if (Showing() && field && field->ContainsControl(ActiveControl()))
            dynamic_cast<TWinControl&>(*shown.Control(i)).SetFocus();
    }
    hidden.SetVisible(false);
    hidden.SetEnabled(false);
}

// The list reads the cards. An employee with a row in the current month is paid by that row, and his card may hold an
// older wage, so the row's values are shown.
void TZuvuUcretFrm::HRIntGrid_1WriteData(int Row) {
    const EmployeeMonth month = CompanyMonth::Current(Company()).Employee(Text(*HRIntGrid_1->GridQuery(), u"SICILNO"));
    TXQuery terms(nullptr);
    // The aliases give the month's columns the names of the card's columns, so FindField can match
    // them to the list's columns. Without a row in the month, the card's values stay in the cells.
    if (!terms.RecSQL(Sql(u"Select UCRET_NEVI SICUCRET_NEVI, UCRETI SICUCRETI, NETTENGIT SICNETTENGIT, NETI SICNETI, "
                          "DOVIZ_CINSI SICDOVIZ_CINSI, DOVIZ_MAAS SICDOVIZ_MAAS, ASGARI_UCRETLI SICASGARI_UCRETLI "
                          "From SicilAy Where %1",
                          month.Condition())))
        return;
    const TStrColumns& columns = *HRIntGrid_1->StrColumns();
    for (int i = 0; i < columns.Count(); ++i) {
        const TField* term = terms.FindField(columns.Item(i)->DataField);
        if (!term) continue;
        // Only the first field, the wage kind, is looked up among the radio group's values and
        // shown as its caption. An unknown letter gives -1 and appears as it is stored.
        const int kind = term == terms.Field(0) ? UCRET_NEVI->Values()->IndexOf(term->AsString()) : -1;
        HRIntGrid_1->SetCells(HRIntGrid_1->FixedCols() + i, Row,
                              kind >= 0 ? (*UCRET_NEVI->Items())[kind] : GridCellText(*term, columns.Item(i)));
    }
}

void TZuvuUcretFrm::SicRehBtnClick(TObject*) {
    TLookup employees = EmployeeLookup();
    employees.title = GetIdText(154);
    PickInto(*sicil_no, employees);
}

void TZuvuUcretFrm::DOVIZ_CINSI__1Change(TObject* Sender) {
    const auto& code = dynamic_cast<TDBNEdit&>(*Sender);
    (&code == DOVIZ_CINSI ? DovizAdi : SICDovizAdi)->SetText(CurrencyName(code.Text()));
}

// Proposes the minimum wage only when no wage was entered.
void TZuvuUcretFrm::AsgariUcretliClick(TObject* Sender) {
    const bool hasWage =
        std::ranges::any_of(std::initializer_list<QString>{u"UCRETI"_s, u"NETI"_s, u"DOVIZ_MAAS"_s},
                            [this](const QString& column) { return WageField(column).AsFloat() != 0; });
    if (!hasWage && dynamic_cast<TDBCheckBox&>(*Sender).Checked()) ProposeMinimumWage();
}

void TZuvuUcretFrm::UcretNeviClick(TObject*) {
    (SicilayVar ? SicilayQ : SicilQ)->UpdateRecord();
    if (proposedWage_ != 0 && WageField(u"UCRETI"_s).AsFloat() == proposedWage_) ProposeMinimumWage();
}

// Starts from the monthly minimum wage and converts it for an hourly (S) or daily (G) kind; any
// other kind, even an empty one, gets the monthly amount. The result is rounded, which lets
// UcretNeviClick recognise it later.
double TZuvuUcretFrm::MinimumWage() const {
    constexpr double days = 30;
    const double monthly = Amount(*MirMainForm->glob, u"ASG_UCRET"), hours = Amount(Company(), u"GUNLUK_SAAT");
    const QString kind = WageField(u"UCRET_NEVI"_s).AsString();
    return RoundAmount(kind == u"S"   ? WageToHourly('A', monthly, days, hours)
                       : kind == u"G" ? WageToDaily('A', monthly, days, hours)
                                      : monthly);
}

void TZuvuUcretFrm::ProposeMinimumWage() {
    proposedWage_ = MinimumWage();
    WageField(u"UCRETI"_s).SetAsFloat(proposedWage_);
}

// --- A wage that is agreed as net ---

bool TZuvuUcretFrm::MayAgreeOnNet() const {
    return (SicilQ->State() == TDataSetState::Browse || (SicilayVar && NETTENGIT->Checked())) && HasRightToAgreeOnNet();
}

// Another gross wage ends the net agreement: otherwise the next gross-up would find the old gross again from the agreed
// net.
void TZuvuUcretFrm::SicilaySourceDataChange(TObject*, TField* Field) {
    if (!SicilayVar || !Field || !SameName(Field->FieldName, u"UCRETI"_s)) return;
    // Stores the new gross and compares it with the previous one in a single step. Going from
    // 20000 to 25000 turns the agreement from E to H; a second notification with 25000 changes
    // nothing.
    const bool isOther = std::exchange(shownGross_, Field->AsFloat()) != Field->AsFloat();
    if (isOther && IsYes(*SicilayQ, u"NETTENGIT")) SicilayQ->FieldByName(u"NETTENGIT")->SetAsString(u"H"_s);
}

void TZuvuUcretFrm::UcretPopupPopup(TObject*) { Netucret->SetEnabled(MayAgreeOnNet()); }

void TZuvuUcretFrm::NetucretClick(TObject*) {
    constexpr int hasLeft = 1300;
    if (!MayAgreeOnNet()) return;
    const TDateTime exit = SicilQ->FieldByName(u"CIKISTAR")->AsDateTime();
    // Somebody who left on the last day of the previous month is turned away, while an exit on the
    // first day of this month is still accepted.
    if (IsDateSet(exit) && exit < Month().FirstDay()) {
        ShowMessageBox(GetIdText(hasLeft), InformationMessage);
        return;
    }
    // Brings amounts still being typed into the record, so that the dialog starts from them.
    if (SicilayVar) SicilayQ->UpdateRecord();

    TField &gross = WageField(u"UCRETI"_s), &net = WageField(u"NETI"_s), &agreement = WageField(u"NETTENGIT"_s);
    const bool wasAgreed = agreement.AsString() == u"E";
    const auto dialog = TNetUcrFrm::NettenAnlasma(this, wasAgreed, gross.AsFloat(), net.AsFloat(), Month().employee,
                                                  WageField(u"UCRET_NEVI"_s).AsString());
    dialog->ShowModal();
    // Writes only what was changed in the dialog, so that nothing is saved otherwise.
    if (dialog->net->AsFloat() != RoundAmount(net.AsFloat())) net.SetAsFloat(dialog->net->AsFloat());
    if (dialog->brut->AsFloat() != RoundAmount(gross.AsFloat())) gross.SetAsFloat(dialog->brut->AsFloat());
    const bool isAgreed = dialog->nettenanlas->Checked();
    // Must come last and read the field again: in the month's row, setting another gross above
    // makes SicilaySourceDataChange write H. Comparing with wasAgreed would miss that, and an
    // agreement still ticked in the dialog would be lost.
    if (isAgreed != (agreement.AsString() == u"E")) agreement.SetAsString(isAgreed ? u"E"_s : u"H"_s);
}

// --- Storing ---

void TZuvuUcretFrm::SicilQBeforePost(TObject*) {
    const auto amount = [this](const QString& column) { return WageField(column).AsFloat(); };
    const QString refusal =
        WageScaleRefusal(UcretSkala, amount(u"UCRETI"_s), amount(u"NETI"_s), amount(u"DOVIZ_MAAS"_s));
    if (!refusal.isEmpty()) {
        const bool isCurrency = UcretSkala.DovTipi != 0;
        // Points to the field that the scale governs: the currency wage if the scale is in a
        // foreign currency, otherwise the gross wage, in whichever group is shown.
        Refuse(SicilayVar ? *(isCurrency ? DOVIZ_MAAS : UCRETI) : *(isCurrency ? SICDOVIZ_MAAS : SICUCRETI), refusal);
    }

    // Has to happen before anything is stored, while the database still holds the old wage. The
    // old amount and kind are kept for the notice, which is sent when they have already been
    // overwritten.
    changed_.emplace(Month(), MirMainForm->GetGlobalQueries());
    EskiUcret = Amount(changed_->Row(), u"UCRETI");
    EskiUcretNevi = Text(changed_->Row(), u"UCRET_NEVI");
    // A card without a wage kind takes over the employee's last one; a month's row is left as it
    // is.
    if (!SicilayVar && WageField(u"UCRET_NEVI"_s).AsString().isEmpty())
        WageField(u"UCRET_NEVI"_s).SetAsString(LastWageKind(Month().company, Month().employee));
    BeginSave(*SicilQ);
}

void TZuvuUcretFrm::SicilQAfterPost(TObject*) {
    // Determined before the save is completed, since the row no longer counts as edited once it is
    // stored.
    const bool changesMonth = SicilayVar && SicilayQ->AnyFieldEdited();
    const std::array months{SicilayQ};
    // Passes the month's row along only if it was edited; otherwise the span is empty and the card
    // is saved alone.
    CompleteSave(*SicilQ, std::span(months).first(changesMonth ? 1 : 0));
    if (!changesMonth) return;
    SicilSourceDataChange(SicilSource, nullptr);  // shows the liras of a wage in a foreign currency
    NotifyOfWageChange();
}

// Relies on SicilQBeforePost having filled changed_, so the month's row must be stored only as
// part of saving the card.
void TZuvuUcretFrm::SicilayQAfterPost(TObject*) { changed_->UpdateLines(); }

// Called only after the wage is stored. It stays stored, even if the mail fails.
void TZuvuUcretFrm::NotifyOfWageChange() {
    try {
        SendWageNotice(*SicilayQ, AdSoyad->Text(), EskiUcret, EskiUcretNevi);
    } catch (const Exception& error) {
        ShowMessageBox(u"Ücret kaydedildi, ancak bildirim e-postası gönderilemedi.\r\n"_s + error.Message(),
                       InformationMessage);
    }
}

#include "moc_zuvu_ucret_frm.cpp"
