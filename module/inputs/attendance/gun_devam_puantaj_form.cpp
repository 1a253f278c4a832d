/*
 * Asks for employees, an item, codes and dates, and then transfers the daily attendance of the
 * current month in a batch run. OranlaraGoreDagitChk chooses the job: ticked, SpreadDaysByRatios
 * runs for the selected employees and the other fields do not count; otherwise Filter turns them
 * into the restriction for SumAttendanceValues.
 */
#include "module/inputs/attendance/gun_devam_puantaj_form.h"

#include "framework/controls/code_name.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/forms/program_forms.h"
#include "framework/foundation/messages.h"
#include "module/inputs/input_windows.h"
#include "module/shell/batch_window.h"
#include "module/shell/refusal.h"
#include "platform/controls/standard.h"
#include "framework/controls/rehber_btn.h"
#include "module/common/payroll_session.h"
#include "module/common/questions.h"
#include "framework/controls/control_text.h"
#include "framework/controls/zel_mask_edit.h"
#include "module/common/account_codes.h"
#include "module/shell/list_columns.h"

#include "module/inputs/attendance/gun_devam_puantaj_form.form.inc"

namespace {

const ProgramForm<TGunDev2Pntjfrm> registration;

// A blank date is no limit. A mistyped one is refused, since without a limit the whole month would be summed.
TDateTime ReadDateLimit(TZelMaskEdit& edit) {
    // DateIn returns 0 for a blank field and for an unreadable date alike, so a digit in the text
    // tells the second from the first.
    const TDateTime date = DateIn(edit.Text());
    if (date == 0 && std::ranges::any_of(edit.Text(), [](QChar letter) { return letter.isDigit(); }))
        RefuseQuietly(edit, u"Geçerli bir tarih giriniz."_s);
    return date;
}

}  // namespace

void TGunDev2Pntjfrm::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk2::FormCreate(Sender);
    RaporBtn1->SetCaption(u"&Tamam"_s);
    SetItemCaptions(*KyRadio->Items(), {492, 372});
    KyRadio->SetItemIndex(0);
    for (TControl* control : std::initializer_list<TControl*>{ProjeKodu_L, ProjeKodu, ProjeReh})
        control->SetVisible(UsesProjects());
    PresetDate(*Tarih__1, CompanyMonth::Current().FirstDay());
    PresetDate(*Tarih__2, CompanyMonth::Current().LastDay());
    BindItemName(*KyAdi, *SiraNo, *KyRadio);
    // The two handlers are called by hand, so that the lookup's restriction and the enabled fields
    // agree with the initial choices.
    KyRadioClick(Sender);
    HepsiClick(Sender);
}

void TGunDev2Pntjfrm::FormActivate(TObject* Sender) {
    TZuvuOnSorguFormEk2::FormActivate(Sender);
    PayrollSession().SetZelvar_Program(211);
}

void TGunDev2Pntjfrm::HepsiClick(TObject*) { Enable({KyRadio, SiraNo, KyReh}, !Hepsi->Checked()); }
void TGunDev2Pntjfrm::KyRadioClick(TObject*) { KyReh->LURestriction = Sql(u" tip = %1", KyRadio->ItemIndex() + 1); }
void TGunDev2Pntjfrm::ProjeRehClick(TObject*) { SetControlText(ProjeKodu, PickProject(CurrentSirket())); }

void TGunDev2Pntjfrm::OranlaraGoreDagitChkClick(TObject* Sender) {
    DagilimYapilmasinGB->SetEnabled(!OranlaraGoreDagitChk->Checked());
    // Once the group is enabled again, Hepsi decides anew whether the item fields inside it can be
    // used.
    if (DagilimYapilmasinGB->Enabled()) HepsiClick(Sender);
}

AttendanceFilter TGunDev2Pntjfrm::Filter() const {
    return {.item = Hepsi->Checked() ? std::nullopt : std::optional(EnteredItem(*KyRadio, *SiraNo)),
            .detail = DetayKod->Text().trimmed(),
            .shift = Vardiya->Text().trimmed(),
            .project = ProjeKodu->Text().trimmed(),
            .first = ReadDateLimit(*Tarih__1),
            .last = ReadDateLimit(*Tarih__2)};
}

void TGunDev2Pntjfrm::RaporBtn1Click(TObject*) {
    const BatchEnd end = RunBatch(*this, {.logKind = u"PUANTAJ"_s}, [&](BatchRun& run) {
        // Returns before Filter is called, so a mistyped date cannot stop this job.
        if (OranlaraGoreDagitChk->Checked()) return SpreadDaysByRatios(run, SelectedEmployeesSql(*this));
        const AttendanceFilter filter = Filter();
        const QString question =
            u"Ay içi devir yapılmış. Seçtiğiniz tarihlerde daha önce ödenen günler var; bu günler ikinci kez "
            "ödenecek. Devam edilsin mi?"_s;
        // Asks only if the range includes the start of the month: with 1 May as the first day, a
        // start on 1 May asks and one on 2 May does not. A blank start is 0 and therefore asks
        // too.
        if (Count(CurrentSirket(), u"KACAYICI") > 0 && filter.first <= CompanyMonth::Current().FirstDay() &&
            !Agrees(question))
            return RefuseQuietly(*Tarih__1, u"Başlangıç tarihine, henüz ödenmemiş ilk günü giriniz."_s);
        SumAttendanceValues(run, SelectedEmployeesSql(*this), filter);
    });
    // If nothing was run, the window stays open with its entries.
    if (end != BatchEnd::NotRun) Close();
}

#include "moc_gun_devam_puantaj_form.cpp"
