// The commands of program 263 that work on many employees at once.

#include "framework/controls/zel_bit_button.h"
#include "framework/data/unsaved_input.h"
#include "framework/forms/grid_box_params.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/common/questions.h"
#include "module/common/running_rights.h"
#include "module/entry/frm_donemsel_katki_atama.h"
#include "module/pension/frm_bem_katilim.h"
#include "module/pension/frm_bem_tahsilat_rapor.h"
#include "module/pension/frm_toplu_cik_sorgu.h"
#include "module/pension/frm_toplu_deg_sorgu.h"
#include "module/pension/frm_toplu_ekle_sorgu.h"
#include "module/pension/pension_companies.h"
#include "module/shell/batch_window.h"
#include "module/shell/moved_period.h"
#include "module/shell/table_editor_parts.h"
#include "platform/controls/menu.h"

namespace {

constexpr int DefaultBoxWidth = 850;
const QString Selectable = u"Seçilebilir"_s;

void DemandRight(UserOperation operation) {
    if (!CheckRightWithMessage(operation)) Abort();
    DemandRightToWorkIn(CurrentCompany(), operation);
}

bool AgreesTo(const QString& statement) { return Agrees(statement + u"\r\n Onaylıyor musunuz?"_s); }

QString DayText(TDateTime day) { return IsDateSet(day) ? DateToText(day) : QString(); }

TZelGridBoxParams CreateEmployeeBox(TComponent* owner, const QString& caption, int width = DefaultBoxWidth) {
    constexpr int number = 154, identity = 1617, name = 14386;
    TZelGridBoxParams box(owner);
    box.Caption = caption;
    box.Width = width;
    box.FilterRow = true;
    box.ReturnField = u"SICILNO"_s;
    box.Columns = {{.Caption = GetIdText(number), .FieldName = u"SICILNO"_s, .Width = 200},
                   {.Caption = GetIdText(identity), .FieldName = u"MERNISNO"_s, .Width = 200},
                   {.Caption = GetIdText(name), .FieldName = u"ADSOYAD"_s, .Width = 400}};
    return box;
}

QStringList LetClerkTick(TZelGridBoxParams& box) {
    box.SelectionField = true;
    return ShowGridBox(box) && box.ReturnValue == 1 ? box.ResultValues() : QStringList();
}

// Shows every 50th employee, since drawing each number would take longer than the work.
ProgressCallback ShowProgressIn(const TBasisZelForm& form) {
    return [&form, turn = 0](const QString& employee) mutable {
        if (turn++ % 50 == 0) ShowStatus(form, u"İşleniyor: "_s + employee);
    };
}

template <class Dialog>
std::unique_ptr<Dialog> CreateDialog(TComponent* owner) {
    return std::unique_ptr<Dialog>(CreateComponent<Dialog>(owner, -1, -1));
}

}  // namespace

void TfrmBEMKatilim::btnTopluIslemlerClick(TObject*) {
    mnTopluIslemler->Popup(btnTopluIslemler->ClientToScreen(QPoint(0, btnTopluIslemler->Height())));
}

void TfrmBEMKatilim::btnOnlineClick(TObject*) {
    DemandRight(EditOperation);  // the external program changes the participations
    LaunchPensionIntegration();
}

void TfrmBEMKatilim::ahsilatDosyasOlutur1Click(TObject*) { TfrmBEMTahsilatRapor::Create(Owner(), Collection)->Show(); }

void TfrmBEMKatilim::DurumSorgulamaDosyasOlutur1Click(TObject*) {
    TfrmBEMTahsilatRapor::Create(Owner(), StatusQuery)->Show();
}

// Leaves the row that is shown. EndBulkChange reads the rows again.
void TfrmBEMKatilim::BeginBulkChange(UserOperation operation) {
    DemandRight(operation);
    if (!MayLeaveRecord(Row())) Abort();
    Row().Cancel();
}

QStringList TfrmBEMKatilim::PickParticipants(const QString& caption, int width) {
    constexpr int start = 14387;
    TZelGridBoxParams box = CreateEmployeeBox(this, caption, width);
    box.SQL = OpenParticipationsSql() + u" ORDER BY BEMKATILIM.SICILNO"_s;
    box.AddGridBoxColumn(
        {.Caption = GetIdText(start), .FieldType = ftDate, .FieldName = u"BASTARIH"_s, .PropertiesType = ptDate});
    return LetClerkTick(box);
}

void TfrmBEMKatilim::EndBulkChange(const std::vector<SkippedEmployee>& skipped, const QString& caption) {
    ShowStatus(*this, {});
    Row().Close();
    Row().Open();
    if (skipped.empty()) {
        ShowMessageBox(u"İşlem başarıyla tamamlandı!"_s, InformationMessage);
        return;
    }
    TZelGridBoxParams box = CreateEmployeeBox(this, caption);
    box.AddGridBoxColumn({.Caption = u"Baş.Tarihi"_s,
                          .FieldType = ftDate,
                          .FieldName = u"BASTARIH"_s,
                          .Visible = IsDateSet(skipped.front().start)});
    box.AddGridBoxColumn({.Caption = u"Durumu"_s, .FieldName = u"DURUM"_s, .Width = 300, .FieldSize = 500});
    for (const SkippedEmployee& one : skipped)
        box.ListSource.push_back({one.employee, one.identity, one.name, DayText(one.start), one.reason.simplified()});
    ShowGridBox(box);
}

void TfrmBEMKatilim::opluKatlmcEkle1Click(TObject*) {
    BeginBulkChange(InsertOperation);
    std::vector<Candidate> candidates =
        CandidatesForEnrolment(Agrees(u"Daha önce caymış katılımcılar getirilsin mi?"_s));
    if (candidates.empty())
        return ShowStatus(*this, u"Eklenecek personel yok: koşullara uyan herkes zaten katılmış ya da caymış."_s);

    TZelGridBoxParams box = CreateEmployeeBox(this, u"Toplu Katılımcı Ekleme"_s);
    box.AddGridBoxColumn({.Caption = u"Doğum Tarihi"_s, .FieldType = ftDate, .FieldName = u"DOGTARIH"_s});
    box.AddGridBoxColumn({.Caption = u"Durumu"_s, .FieldName = u"DURUM"_s, .Width = 300});
    box.AddGridBoxColumn({.Caption = u"Ekle"_s, .FieldName = u"EKLE"_s});
    box.SelectableInfoFieldName = u"EKLE"_s;
    box.SelectableInfoTrueValue = Selectable;
    for (const Candidate& one : candidates) {
        const bool fits = one.obstacle.isEmpty();
        box.ListSource.push_back({one.employee, one.identity, one.name, DayText(one.birth),
                                  fits ? u"Uygun"_s : one.obstacle, fits ? Selectable : u"Seçilemez"_s});
    }
    const QStringList ticked = LetClerkTick(box);
    const QSet<QString> chosen(ticked.begin(), ticked.end());
    std::erase_if(candidates, [&](const Candidate& one) { return !chosen.contains(one.employee); });
    if (candidates.empty()) return;

    const auto dialog = CreateDialog<TfrmTopluEkleSorgu>(this);
    if (dialog->ShowModal() != mrOk || !AgreesTo(u"Seçilen katılımcılara ait kayıtlar yapılacaktır."_s)) return;
    EndBulkChange(Enrol(candidates, dialog->TypedInput, ShowProgressIn(*this)),
                  u"Toplu Katılımcı Ekleme İşlemiyle Eklenemeyen Personeller"_s);
}

void TfrmBEMKatilim::opluKatlmcSil1Click(TObject*) {
    BeginBulkChange(DeleteOperation);
    const QStringList chosen = PickParticipants(u"Toplu Katılımcı Silme"_s, 700);
    if (chosen.isEmpty() || !AgreesTo(u"Seçilen katılımcılara ait kayıtlar silinecektir."_s)) return;
    StoreInUnmovedPeriod([&] { DeleteOpenParticipations(chosen); });
    EndBulkChange();
}

void TfrmBEMKatilim::opluKatlmcSistemdenkar1Click(TObject*) {
    BeginBulkChange(EditOperation);
    const QStringList chosen = PickParticipants(u"Toplu Katılımcı Sistemden Çıkar"_s, DefaultBoxWidth);
    if (chosen.isEmpty()) return;
    const auto dialog = CreateDialog<TfrmTopluCikSorgu>(this);
    if (dialog->ShowModal() != mrOk ||
        !AgreesTo(u"Seçilen katılımcılar bireysel emeklilik sisteminden çıkarılacaktır."_s))
        return;
    EndBulkChange(EndParticipations(chosen, dialog->TypedInput, ShowProgressIn(*this)),
                  u"Toplu Katılımcı Çıkarma İşleminde Hata Olan Personeller"_s);
}

void TfrmBEMKatilim::opluKatkPayDeiiklii1Click(TObject*) {
    constexpr int caption = 14385;
    BeginBulkChange(EditOperation);
    const QStringList chosen = PickParticipants(GetIdText(caption), DefaultBoxWidth);
    if (chosen.isEmpty()) return;
    const auto dialog = CreateDialog<TfrmTopluDegSorgu>(this);
    if (dialog->ShowModal() != mrOk || !AgreesTo(u"Seçilen katılımcılar için katkı payı değişikliği yapılacaktır."_s))
        return;
    if (dialog->EndOfOldPeriod)
        return EndBulkChange(
            ChangeContributionAfter(chosen, *dialog->EndOfOldPeriod, dialog->TypedInput, ShowProgressIn(*this)),
            u"Toplu Katkı Payı Değişikliği Yapılamayan Personeller"_s);
    StoreInUnmovedPeriod([&] { ChangeContribution(chosen, dialog->TypedInput); });
    EndBulkChange();
}

void TfrmBEMKatilim::DnemselKatkPaylarnOlutur1Click(TObject*) {
    constexpr int done = 14405, forThisCompany = 14406, forChosenCompanies = 14408;
    const BatchJob job{.name = u"Dönemsel Katkı Paylarını Oluşturma"_s, .logKind = u"PUANTAJ"_s, .doneText = done};
    const auto show = [this](const QString& step) { ShowStatus(*this, step); };
    RunBatch(job, show, [this](BatchRun& run) {
        const bool isHeadOffice = PayrollSession().MerkezMi;
        const auto dialog = CreateDialog<TfrmDonemselKatkiAtama>(this);
        dialog->MerkezSirket = isHeadOffice;
        if (dialog->ShowModal() != mrOk ||
            !Agrees(FormatText(GetIdText(isHeadOffice ? forChosenCompanies : forThisCompany),
                               {QString::number(dialog->KesintiNo())})))
            return;
        AssignContributions(run, isHeadOffice ? dialog->Companies() : QStringList{CurrentCompany()},
                            dialog->KesintiNo(), dialog->EarlierDeductionNumbers());
    });
}
