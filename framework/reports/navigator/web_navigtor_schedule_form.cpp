/*
 * Lets the user choose the folder, name and schedule with which a report is published.
 * CreateNavigatorScheduleForm fills the controls, the pick handlers collect the folder, weekdays
 * and months in members of the form, and BuildScheduleFromForm checks the input and writes it to
 * the caller's report. Until then the report stays as it was, so cancelling needs no undoing. The
 * positions in the choice lists are converted directly to enumeration values, so lists, panels and
 * enumerations must keep the same order.
 */
#include "framework/reports/navigator/web_navigtor_schedule_form.h"

#include "framework/controls/rehber_btn.h"
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/forms/grid_box_params.h"
#include "framework/foundation/messages.h"
#include "framework/reports/navigator/frm_navigator_folder.h"
#include "framework/reports/navigator/web_navigator_client.h"
#include "framework/reports/templates/rapor_taslak_bilgi.h"
#include "platform/controls/standard.h"
#include "platform/data/client_dataset.h"
#include "platform/runtime/clock.h"

#include "framework/reports/navigator/web_navigtor_schedule_form.form.inc"

namespace {

// Callers read the choice back by its position, so the order of `texts` matters. The first text is
// preselected.
void FillChoices(TComboBox& list, std::initializer_list<int> texts) {
    for (const int text : texts) list.Items()->Add(GetIdText(text));
    list.SetItemIndex(0);
}

// Weekdays or months. Their names are consecutive texts, beginning with `firstText`.
struct NumberNames {
    QString caption, field;
    int heading, module, firstText, count;
};

// Lets the user tick numbers from 1 to `count` by their names. Number n has the text firstText + n
// - 1, so weekday 3 is text 3098 + 2 = 3100 and month 12 is text 471 + 11 = 482.
void PickNumbers(const NumberNames& names, std::vector<int>& numbers, TZelEdit& shown) {
    const auto nameOf = [&names](int number) { return GetTextById(names.firstText + number - 1, names.module); };
    TZelGridBoxParams box(shown.Owner());
    box.Caption = names.caption;
    box.Width = 550;
    box.Height = 300;
    box.FormBorderStyle = TForm::bsSizeable;
    box.SelectionField = true;
    box.SelectionFieldWidth = 30;
    // The hidden first column carries the number and is what the box returns; the names are only
    // for display.
    box.ReturnField = names.field + u"Id"_s;
    box.AddGridBoxColumn({.Caption = GetIdText(names.heading), .FieldName = box.ReturnField, .Visible = false});
    box.AddGridBoxColumn({.Caption = GetIdText(names.heading), .FieldName = names.field});
    for (int number = 1; number <= names.count; ++number)
        box.ListSource.push_back({QString::number(number), nameOf(number)});
    for (const int number : numbers) box.PreSelectedList += QString::number(number);
    // Without a confirmed choice, both the old numbers and the text shown for them stay.
    if (!ShowGridBox(box) || box.ReturnValue != 1) return;
    numbers.clear();
    QStringList picked;
    // One pass fills both results: the number is stored in `numbers`, and its name joins the text
    // for the edit.
    for (const QString& value : box.ResultValues()) picked += nameOf(numbers.emplace_back(value.toInt()));
    shown.SetText(picked.join(u';'));
}

// Returns `numbers` itself if something is chosen. Otherwise it puts the focus on the edit to be
// filled and raises the warning, so the caller doesn't continue.
const std::vector<int>& RequireSelection(const std::vector<int>& numbers, TZelEdit& shown, const QString& refusal) {
    if (!numbers.empty()) return numbers;
    shown.SetFocus();
    RaiseWarning(refusal);
}

}  // namespace

// The form keeps only pointers to `client` and `report`, so both must outlive it.
std::unique_ptr<TWebNavigtorScheduleForm> TWebNavigtorScheduleForm::CreateNavigatorScheduleForm(
    TWebNavigatorClient& client, TWebNavigatorReportObject& report, const TRaporTaslakBilgi& taslak) {
    std::unique_ptr<TWebNavigtorScheduleForm> form(CreateComponent<TWebNavigtorScheduleForm>(nullptr, -1, -1));
    form->client_ = &client;
    form->report_ = &report;
    form->Taslak->SetText(taslak.RapForDataAciklama);
    form->RaporAdi->SetText(report.Name);
    // Both pickers get the same moment, one minute ahead. Just before midnight, at 23:59:30, this
    // gives 00:00:30 and also the next day's date.
    for (TDateTimePicker* start : {form->BaslangicGunu, form->BaslangicSaati})
        start->SetDateTime(Now() + EncodeTime(0, 1, 0));
    // The order is that of TUpdateFrequency, and that of `Birim` below is the order of
    // TRecurringIntervalType.
    FillChoices(*form->Siklik, {-6996, -6997, -6998, -6999});
    FillChoices(*form->Gunler, {-6177, -7005});
    FillChoices(*form->Birim, {-2098, -152});
    form->SiklikChange(nullptr);
    return form;
}

void TWebNavigtorScheduleForm::KlasorRehberClick(TObject*) {
    const std::unique_ptr<TfrmNavigatorFolder> picker(CreateComponent<TfrmNavigatorFolder>(nullptr, -1, -1));
    // Reads the folders from the server each time, so a folder just added appears in the picker.
    const auto list = [&] {
        TClientDataSet folders;
        client_->GetWebFolders(folders);
        picker->ShowFolders(folders);
    };
    picker->SelectedFolderId = folderId_;
    // The picker calls this while it is open, so the captured locals are still alive. If adding
    // fails, the list isn't read again and the user sees the client's reason.
    picker->OnAddFolder = [&](int parent, const QString& name) {
        if (client_->AddWebFolder(parent, name)) return list();
        ShowMessageBox(client_->LastError(), InformationMessage);
    };
    list();
    if (picker->ShowModal() != mrOk) return;
    folderId_ = picker->SelectedFolderId;
    Klasor->SetText(picker->SelectedForlder);
}

// Shows the panel at the position of the chosen frequency and hides the others: index 2 leaves
// only `Aylik` visible.
void TWebNavigtorScheduleForm::SiklikChange(TObject*) {
    for (int index = 0; TPanel * panel : {Gunluk, Haftalik, Aylik, Tekrarli})
        panel->SetVisible(index++ == Siklik->ItemIndex());
}

void TWebNavigtorScheduleForm::AyinGunuExit(TObject*) {
    // Text that isn't a number gives 0 and is refused like 0 or 32. `Iptal` is exempt, so that the
    // user can still cancel with a wrong day.
    const int day = AyinGunu->Text().toInt();
    if ((day < 1 || day > 31) && Screen().ActiveControl() != Iptal) AyinGunu->SetFocus();
}

void TWebNavigtorScheduleForm::PickWeekDays(TObject*) {
    PickNumbers({.caption = u"Haftanın Günleri"_s,
                 .field = u"Day"_s,
                 .heading = -6980,
                 .module = 4,
                 .firstText = 3098,
                 .count = 7},
                weekDays_, *HaftaninGunleri);
}

void TWebNavigtorScheduleForm::PickMonths(TObject*) {
    PickNumbers(
        {.caption = GetIdText(-4260), .field = u"Ay"_s, .heading = -4260, .module = 5, .firstText = 471, .count = 12},
        months_, *Aylar);
}

void TWebNavigtorScheduleForm::BuildScheduleFromForm(TObject*) {
    // The day comes from one picker and the time of day from the other; their sum is the start.
    // Members that the chosen frequency doesn't use keep their defaults.
    TWebNavigatorScheduledTask task{TUpdateFrequency(Siklik->ItemIndex()),
                                    BaslangicGunu->Date() + BaslangicSaati->Time()};
    switch (task.UpdateFrequency) {
        case TUpdateFrequency::Daily:
            task.SelectedDays = Gunler->ItemIndex() == 0 ? std::vector{1, 2, 3, 4, 5, 6, 7} : std::vector{5, 6, 7};
            break;
        case TUpdateFrequency::Weekly:
            task.SelectedDays = RequireSelection(weekDays_, *HaftaninGunleri, u"Haftanın günlerini seçiniz."_s);
            break;
        case TUpdateFrequency::Monthly:
            // A text without a readable number counts as day 1, while a readable number out of
            // range is refused below.
            task.DayOfMonth = int(ParseInt(AyinGunu->Text()).value_or(1));
            if (task.DayOfMonth < 1 || task.DayOfMonth > 31) {  // Enter saves without leaving the field
                AyinGunu->SetFocus();
                RaiseWarning(u"Ayın günü 1 ile 31 arasında olmalıdır."_s);
            }
            task.SelectedMonths = RequireSelection(months_, *Aylar, u"Ayları seçiniz."_s);
            break;
        case TUpdateFrequency::Repetitive:
            task.RecurringIntervalType = TRecurringIntervalType(Birim->ItemIndex());
            task.RecurringInterval = int(ParseInt(Aralik->Text()).value_or(1));
            break;
    }
    // The report is changed only here, after the checks above: a warning leaves it untouched and
    // the window open. Any earlier tasks of the report are replaced.
    report_->Name = RaporAdi->Text();
    report_->FolderId = folderId_;
    report_->ScheduledTasks = {task};
    ModalResult = mrOk;
}

#include "moc_web_navigtor_schedule_form.cpp"
