/*
 * Asks for the countries, the two payroll items, the rate date and whether the allowance is net or
 * gross, and then starts the run. The choice of net or gross decides the kind of the second item,
 * and with it the caption, the lookup and the name shown beside the number. All inputs are
 * gathered into one TravelOptions and checked inside the batch, before the first line is written.
 */
#include "module/inputs/travel/harcirah_olustur_form.h"

#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/forms/program_forms.h"
#include "framework/foundation/messages.h"
#include "module/inputs/input_windows.h"
#include "module/shell/batch_window.h"
#include "module/shell/range_end.h"
#include "module/shell/refusal.h"
#include "platform/controls/standard.h"
#include "framework/controls/rehber_btn.h"
#include "module/common/payroll_session.h"
#include "framework/controls/zel_mask_edit.h"
#include "framework/data/sql.h"
#include "module/common/payroll_settings.h"
#include "module/inputs/travel/travel_allowance.h"
#include "platform/runtime/clock.h"

#include "module/inputs/travel/harcirah_olustur_form.form.inc"

namespace {

const ProgramForm<THarcOlusFrm> registration;

}  // namespace

// The table is checked before the form is created, so without it no window opens at all.
TForm* THarcOlusFrm::Open(const ProgramStart& start) {
    if (HasRow(u"Select ulke from harcirah where "_s + BuildWorkplaceFilter())) return FormOlustur<THarcOlusFrm>(start);
    ShowMessageBox(u"Harcırah tanımları bulunamadı.Lütfen harcırah tanımlarını yapınız."_s, InformationMessage);
    return nullptr;
}

void THarcOlusFrm::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk2::FormCreate(Sender);
    RaporBtn1->SetCaption(u"&Tamam"_s);
    UlkeReh1->LURestriction = UlkeReh2->LURestriction = CompanyMonth::Current().ConditionOfAllParts().text;
    SiraNoReh->LURestriction = ItemsOfMonthCondition(Allowance);
    BindItemName(*SiraAdi, *SiraNo, Allowance);
    // The kind is passed as a function because it changes with NetBrut. A fixed kind would go on
    // showing names from the wrong list after a switch to net.
    BindItemName(
        *MuafAdi, *MuafSira, [this] { return ExemptionKind(); }, NetBrut);
    PresetDate(*KurTarihi, Today());
    // Sets the caption and the lookup for the initial choice, before the clerk has clicked
    // anything.
    NetBrutClick(Sender);
}

void THarcOlusFrm::FormActivate(TObject* Sender) {
    TZuvuOnSorguFormEk2::FormActivate(Sender);
    PayrollSession().SetZelvar_Program(202);
}

bool THarcOlusFrm::IsNet() const { return NetBrut->ItemIndex() == 1; }
// A net allowance is split into a taxable and an exempt part, both paid as allowances. A gross one
// is paid whole, and the exemption only says how much of it is free of tax.
int THarcOlusFrm::ExemptionKind() const { return IsNet() ? Allowance : Exemption; }

void THarcOlusFrm::NetBrutClick(TObject*) {
    constexpr int exemptAllowanceText = 1461;
    MuafGB->SetCaption(IsNet() ? GetIdText(exemptAllowanceText) : NameOfKind(Exemption));
    MuafReh->LURestriction = ItemsOfMonthCondition(ExemptionKind());
}

void THarcOlusFrm::Ulke__1Exit(TObject*) {
    // An empty first country means no lower limit, so it is not carried over to the end of the
    // range.
    if (!Ulke__1->Text().trimmed().isEmpty()) FillRangeEnd(*Ulke__1, *ulke__2);
}

void THarcOlusFrm::RaporBtn1Click(TObject*) {
    const BatchEnd end = RunBatch(*this, {.logKind = u"PUANTAJ"_s}, [&](BatchRun& run) {
        // The run keeps a reference to these options, so they must live until
        // WriteTravelAllowances returns.
        const TravelOptions options{.firstCountry = Ulke__1->Text().trimmed(),
                                    .lastCountry = ulke__2->Text().trimmed(),
                                    .allowance = {Allowance, SiraNo->AsInteger()},
                                    .exemption = {ExemptionKind(), MuafSira->AsInteger()},
                                    .wage = IsNet() ? Wage::Net : Wage::Gross,
                                    .rateDate = DateIn(KurTarihi->Text()),
                                    .rateKind = DovCevrim->ItemIndex()};
        DemandItemOfMonth(*SiraNo, options.allowance);
        // This can happen only with a net allowance, where both items are of the same kind. Both
        // parts would then go to one line, and the exempt part would overwrite the taxable one.
        if (options.exemption == options.allowance)
            RefuseQuietly(
                *MuafSira,
                u"Harcırah ile muaf kısmı aynı yardıma yazılamaz. Muaf kısım için başka bir yardım seçiniz."_s);
        DemandItemOfMonth(*MuafSira, options.exemption);
        // A date of 0 means that the text gave no date. It would otherwise select the oldest rate
        // instead of the one wanted.
        if (options.rateDate == 0) RefuseQuietly(*KurTarihi, u"Geçerli bir kur tarihi giriniz."_s);
        WriteTravelAllowances(run, SelectedEmployeesSql(*this), options);
    });
    // After any other end the window stays open with its inputs, so that the clerk can correct
    // them and start again.
    if (end == BatchEnd::Done) Close();
}

#include "moc_harcirah_olustur_form.cpp"
