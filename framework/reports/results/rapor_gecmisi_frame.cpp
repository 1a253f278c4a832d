/*
 * Lists the saved results of a selection form, deletes them and opens one again as a report. The
 * object `results` puts itself into SavedResults, through which a report is saved and the history
 * page is filled. ShowResults reads the records into results_ and fills Sonuclar in the same
 * order; the button handlers find the chosen results by that position. So the two must be refilled
 * together, and ShowResults must run before a handler uses results_.
 */
#include "framework/reports/results/rapor_gecmisi_frame.h"

#include <QFile>
#include <QScopedValueRollback>

#include "framework/controls/zel_bit_button.h"
#include "framework/foundation/messages.h"
#include "framework/reports/book_choice.h"
#include "framework/reports/on_sorgu_form.h"
#include "framework/reports/rapor_form.h"
#include "framework/reports/rapor_thread.h"
#include "framework/reports/report_extensions.h"
#include "framework/reports/templates/report_templates.h"
#include "platform/controls/standard.h"

#include "framework/reports/results/rapor_gecmisi_frame.form.inc"

namespace {

// Builds no report, because the book is loaded from a file. The base class finishes and shows it like any other report.
class TLoadReportThread : public TRaporThread {
    using TRaporThread::TRaporThread;
};

struct Results final : ISavedResults {
    // Runs when the global object below is constructed, so linking this unit is enough to register
    // it.
    Results() { SavedResults = this; }

    bool SaveRapor(TBasisRaporForm& report, const QString& description) override {
        // The engine lives only for this call. Its constructor reads the earlier results, which
        // SaveRapor needs to apply the limit.
        return TRaporSonucEng(report.RaporBook, report.RapForDataSiraNo(), report.ZelMdlNo(), report.ZelPrgNo())
            .SaveRapor(description);
    }

    void ShowHistory(TOnSorguForm& form, TWinControl& page) override {
        // Only the first control of the page is checked, so the frame must stay the first one
        // there, or each call would add another.
        auto* frame = page.ControlCount() > 0 ? dynamic_cast<TRaporGecmisiFrame*>(page.Controls().front()) : nullptr;
        if (!frame) {
            frame = CreateComponent<TRaporGecmisiFrame>(&form);
            frame->SetParent(&page);
        }
        frame->ShowResults();
    }
} results;

}  // namespace

// Relies on ShowHistory, which creates the frame with the form as its owner; with another owner
// the cast throws.
TOnSorguForm& TRaporGecmisiFrame::Form() const { return dynamic_cast<TOnSorguForm&>(*Owner()); }

void TRaporGecmisiFrame::ShowResults() {
    Sonuclar->Clear();
    // Without a book the engine only lists and deletes. Creating it anew reads the records again.
    results_.emplace(nullptr, Form().ReportIncKeyNo, Form().ZelMdlNo(), Form().ZelPrgNo());
    for (const TRaporSonuc& result : results_->RaporList())
        Sonuclar->Add(result.RAPOR_ACIKLAMA)
            ->SetSubItem(0, DateToText(result.RAPOR_TARIHI) + FormatDateTime(u" hh:nn"_s, result.RAPOR_TARIHI));
    SonuclarChange(nullptr);
}

// Returns copies, because RemoveRapor erases entries from the list they come from.
std::vector<TRaporSonuc> TRaporGecmisiFrame::ChosenResults() const {
    std::vector<TRaporSonuc> chosen;
    for (int i = 0; i < Sonuclar->Count(); ++i)
        if (Sonuclar->Item(i)->Selected()) chosen.push_back(results_->RaporList().at(size_t(i)));
    return chosen;
}

void TRaporGecmisiFrame::SonuclarChange(TObject*) {
    const size_t count = ChosenResults().size();
    btnRGSecAc->SetEnabled(count == 1);
    btnRGSecSil->SetEnabled(count > 0);
}

void TRaporGecmisiFrame::btnRGSecClick(TObject* Sender) {
    // One handler serves two buttons: btnRGSec selects all, another sender clears the selection.
    for (int i = 0; i < Sonuclar->Count(); ++i) Sonuclar->Item(i)->SetSelected(Sender == btnRGSec);
    Sonuclar->SetFocus();
    SonuclarChange(Sender);
}

void TRaporGecmisiFrame::btnRGSecSilClick(TObject*) {
    const std::vector<TRaporSonuc> chosen = ChosenResults();
    if (ShowMessageBox(u"%1 rapor sonucu silinsin mi?"_s.arg(chosen.size()), ConfirmationMessage) != mrYes) return;
    // Each removal shifts the entries of results_, so the rows would no longer match them by
    // position.
    Sonuclar->Clear();
    // The counting also does the deleting: the predicate removes each chosen result and counts
    // those that failed.
    const auto kept = std::ranges::count_if(
        chosen, [this](const TRaporSonuc& result) { return !results_->RemoveRapor(result.RAPOR_GUID); });
    ShowResults();
    if (kept > 0) ShowMessageBox(u"%1 rapor sonucu silinemedi."_s.arg(kept), ErrorMessage);
}

void TRaporGecmisiFrame::btnRGSecAcClick(TObject*) {
    constexpr int noFileText = -6366;
    const std::vector<TRaporSonuc> chosen = ChosenResults();
    if (chosen.size() != 1) return;
    const TRaporSonuc& result = chosen.front();
    const QString file = results_->FileOf(result);
    if (!QFile::exists(file)) return void(ShowMessageBox(GetIdText(noFileText), ErrorMessage));

    TOnSorguForm& form = Form();
    if (result.TASLAKID > 0) FillFromSavedQuery(form, result.TASLAKID);
    if (form.KisitTabSheet->TabVisible()) form.OnSorguPCont->SetActivePage(form.KisitTabSheet);
    // Set from the stored type before the report form is created and its book is loaded. The
    // previous value returns on leaving this method, also after an exception.
    const QScopedValueRollback book(ThreadUsesClassicBook, result.RAPOR_TIPI == 0);
    std::unique_ptr<TRaporForm> report(CreateComponent<TRaporForm>(nullptr));
    report->ReportFileLoading = true;
    form.MoveRaporYapi(*report);
    report->RaporBook->LoadFromFile(file);
    // Until here an exception while loading deletes the form; from here on the pointer no longer
    // owns it.
    TRaporThread::Run<TLoadReportThread>(*report.release());
}

#include "moc_rapor_gecmisi_frame.cpp"
