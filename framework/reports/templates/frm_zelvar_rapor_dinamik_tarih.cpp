/*
 * Runs the window in which a user sets, for each date of a template, how it is calculated when the
 * template is opened. AlterCreate lets the active selection form fill in the template's list and
 * then shows one line per entry. From then on the index of a line is also the index of its entry
 * in dates_. The change handlers write straight into the template's own list, then refresh the
 * line and the preview for today.
 */
#include "framework/reports/templates/frm_zelvar_rapor_dinamik_tarih.h"

#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/foundation/messages.h"
#include "framework/reports/on_sorgu_form.h"
#include "framework/reports/templates/rapor_taslak_bilgi.h"
#include "platform/controls/standard.h"
#include "platform/runtime/clock.h"
#include "platform/runtime/handles.h"

#include "framework/reports/templates/frm_zelvar_rapor_dinamik_tarih.form.inc"

TOnSorguForm* OnSorguFormAktifMi = nullptr;

namespace {

// Shows 0 as an empty text. SabitDegerChange does the reverse, since toInt gives 0 for an empty
// text.
QString ConstantOf(const TRaporTaslakDinamikTarih& entry) {
    return entry.ConstValue() == 0 ? QString() : QString::number(entry.ConstValue());
}

// The conversion error is an expected result here: a fixed day such as 31 doesn't exist in a month
// of 30 days, and the user sees that as text.
QString DescribeToday(const TRaporTaslakDinamikTarih& entry) try {
    if (entry.DatePolicy() == dtpNone) return u"Taslakta saklanan tarih kullanılır."_s;
    return u"Taslak bugün açılırsa: "_s + DateToText(std::floor(entry.Calculate(Today())));
} catch (const EConvertError&) {
    return u"Bu ayda böyle bir gün yok."_s;
}

}  // namespace

std::unique_ptr<TfrmZelvarRaporDinamikTarih> TfrmZelvarRaporDinamikTarih::AlterCreate(TRaporTaslakBilgi& taslak) {
    std::unique_ptr<TfrmZelvarRaporDinamikTarih> form(CreateComponent<TfrmZelvarRaporDinamikTarih>(nullptr, -1, -1));
    // Must come before dates_ is set, because the receiver gets the template and can fill its
    // list. The form then keeps a plain pointer into the template, so the template must outlive
    // it.
    if (OnSorguFormAktifMi) OnSorguFormAktifMi->Perform(TOnSorguForm::WMGETONSORGUKISITINFO, HandleOf(&taslak));
    form->dates_ = taslak.DinamikTarih ? &*taslak.DinamikTarih : &taslak.DinamikTarih.emplace();
    for (int column = 0; const int text : {-6800, -6801, -6802, -2126})
        form->Tarihler->Columns()->Item(column++)->SetCaption(GetIdText(text));
    for (int policy = dtpNone; policy <= dtpToday; ++policy)
        form->TarihPolitikasi->Items()->Add(DatePolicyToString(TDatePolicy(policy)));
    for (const TRaporTaslakDinamikTarih& entry : *form->dates_) {
        // Adds the number of the line, because several lines may restrict the same field.
        const QString place = u" (%1. kısıt%2)"_s.arg(entry.KisitLbIndx + 1).arg(entry.Tag == 1 ? u", bitiş" : u"");
        // KisitLbIndx counts from 0: index 2 with Tag 1 gives " (3. kısıt, bitiş)". A negative
        // index means that no place is shown.
        form->ShowLine(form->Tarihler->Add(entry.Description + (entry.KisitLbIndx < 0 ? QString() : place))->Index());
    }
    if (form->Tarihler->Count() > 0) form->Tarihler->Item(0)->SetSelected(true);
    // Needed even if nothing is selected: it sets which controls are enabled and replaces the
    // preview that the last ShowLine left.
    form->TarihlerChange(nullptr);
    return form;
}

TRaporTaslakDinamikTarih* TfrmZelvarRaporDinamikTarih::ChosenDate() const {
    return Tarihler->Selected() ? &dates_->at(size_t(Tarihler->Selected()->Index())) : nullptr;
}

void TfrmZelvarRaporDinamikTarih::ShowLine(int line) {
    const TRaporTaslakDinamikTarih& entry = dates_->at(size_t(line));
    TListItem& item = *Tarihler->Item(line);
    item.SetSubItem(0, DatePolicyToString(entry.DatePolicy()));
    item.SetSubItem(1, DayPolicyToString(entry.DayPolicy()));
    item.SetSubItem(2, ConstantOf(entry));
    Bugun->SetCaption(DescribeToday(entry));
}

void TfrmZelvarRaporDinamikTarih::TarihlerChange(TObject*) {
    const TRaporTaslakDinamikTarih* const entry = ChosenDate();
    TarihPolitikasi->SetEnabled(entry);
    GunPolitikasi->SetEnabled(entry && entry->DatePolicy() != dtpNone);
    // GunPolitikasi is enabled only if there is an entry, so entry isn't null when its day policy
    // is read.
    SabitDeger->SetEnabled(GunPolitikasi->Enabled() && entry->DayPolicy() != dpNone);
    if (!entry) return Bugun->SetCaption(dates_->empty() ? u"Bu taslakta tarih yok."_s : QString());
    TarihPolitikasi->SetItemIndex(entry->DatePolicy());
    // Must match the items of GunPolitikasi, because GunPolitikasiChange looks up the policy by
    // index: 1 means dpPozitif in the list of three.
    dayPolicies_ = entry->UsesDayNumber() ? std::vector{dpConst} : std::vector{dpNone, dpPozitif, dpNegative};
    GunPolitikasi->Clear();
    for (const TDayPolicy policy : dayPolicies_) GunPolitikasi->Items()->Add(DayPolicyToString(policy));
    GunPolitikasi->SetText(DayPolicyToString(entry->DayPolicy()));
    SabitDeger->SetText(ConstantOf(*entry));
    ShowLine(Tarihler->Selected()->Index());
}

void TfrmZelvarRaporDinamikTarih::TarihPolitikasiChange(TObject* Sender) {
    // Relies on TarihlerChange, which disables this box while no line is selected.
    TRaporTaslakDinamikTarih& entry = *ChosenDate();
    entry.SetDatePolicy(TDatePolicy(TarihPolitikasi->ItemIndex()));
    if (entry.UsesDayNumber()) entry.SetDayPolicy(dpConst);
    TarihlerChange(Sender);
}

void TfrmZelvarRaporDinamikTarih::GunPolitikasiChange(TObject*) {
    TRaporTaslakDinamikTarih& entry = *ChosenDate();
    entry.SetDayPolicy(dayPolicies_.at(size_t(GunPolitikasi->ItemIndex())));
    SabitDeger->SetEnabled(entry.DayPolicy() != dpNone);
    SabitDeger->SetText(ConstantOf(entry));
    ShowLine(Tarihler->Selected()->Index());
}

void TfrmZelvarRaporDinamikTarih::SabitDegerChange(TObject*) {
    if (!ChosenDate()) return;
    // Text that isn't a number is stored as 0. The edit itself isn't rewritten, so the user can go
    // on typing.
    ChosenDate()->SetConstValue(SabitDeger->Text().toInt());
    ShowLine(Tarihler->Selected()->Index());
}

#include "moc_frm_zelvar_rapor_dinamik_tarih.cpp"
