#include "framework/visuals/form_bazinda_gorsel.h"

#include "framework/reports/core_thread.h"
#include "platform/charts/dashboard_page.h"
#include "platform/controls/page_control.h"
#include "framework/visuals/form_bazinda_gorsel.form.inc"

// Runs the data set of one widget. If that fails, the error is shown and the other widgets are filled all the same.
class TCustomDataThread : public TCoreThread {
public:
    TCustomDataThread(const TDWEngine& engine, int tab, int visual)
        : FSekmeId(tab), FGraphId(visual), FEngine(engine) {}

    const int FSekmeId;
    const int FGraphId;
    QString FstrAddWidget;  // stays empty after an error
    ExportEntries FExportDataList;

protected:
    void InternalIPSExecute() override {
        try {
            FstrAddWidget = FEngine.AddWidgetStr(FSekmeId, FGraphId, false, FExportDataList);
        } catch (const Exception&) {
            if (!Terminated()) throw;
        }
    }

private:
    const TDWEngine& FEngine;
};

namespace {

[[maybe_unused]] const auto offeredToForms =
    ShowFormBazindaGorsel = [](TBasisZelForm& form, const VisualRestrictions& filters) {
        const std::unique_ptr<TForm> window(CreateComponent<TfrmFormBazindaGorsel>(&form, filters));
        window->ShowModal();
    };

std::map<int, std::vector<int>> ParseDashboardList(const QString& text) {
    std::map<int, std::vector<int>> tabs;
    for (const QString& part : text.split(u'#', Qt::SkipEmptyParts)) {
        std::vector<int> visuals;
        for (const QString& id : part.section(u'_', 1).split(u',', Qt::SkipEmptyParts)) visuals.push_back(id.toInt());
        tabs.try_emplace(part.section(u'_', 0, 0).toInt(), std::move(visuals));
    }
    return tabs;
}

}  // namespace

TfrmFormBazindaGorsel::TfrmFormBazindaGorsel(TComponent* owner, const VisualRestrictions& filters)
    : TZelForm(owner), Engine(filters), FSekmeGrafikList(ParseDashboardList(Engine.PrepareDefaultGraphList())) {}

TfrmFormBazindaGorsel::~TfrmFormBazindaGorsel() = default;

void TfrmFormBazindaGorsel::FormCreate(TObject*) {
    for (const TSekme& tab : Engine.SekmeList) {
        auto* const sheet = new TTabSheet(this);
        TDashboardPage* const page = FWBList.emplace_back(new TDashboardPage(this));
        sheet->SetCaption(tab.BASLIK);
        sheet->Hint = page->Hint = QString::number(tab.INCKEYNO);
        page->SetAlign(alClient);
        page->SetParent(sheet);
        page->OnDocumentComplete = {this, &TfrmFormBazindaGorsel::BrowserDocumentComplete};
        page->OnLink = [this, page](TObject*, const QString& link) { FollowPageLink(*page, link, exports_); };
        sheet->SetPageControl(pgMain);
    }
    if (!FWBList.empty()) pgMain->SetActivePageIndex(0);
    pgMainChange(pgMain);
}

// Waits for the threads here, too, because a window that is freed with its owner never calls FormCloseQuery.
void TfrmFormBazindaGorsel::FormDestroy(TObject*) {
    closesWhenLoaded_ = false;
    for (const auto& thread : threads_) thread->Terminate();
    for (const auto& thread : threads_) thread->WaitFor();
}

// The threads use the engine of this window. So the window stays open until the last thread has ended, and then closes
// by itself.
void TfrmFormBazindaGorsel::FormCloseQuery(TObject*, bool& CanClose) {
    CanClose = !IsLoading();
    closesWhenLoaded_ = !CanClose;
    for (const auto& thread : threads_) thread->Terminate();
}

TDashboardPage* TfrmFormBazindaGorsel::CurrentBrowser() const {
    const int index = pgMain->ActivePageIndex();
    return index < 0 ? nullptr : FWBList.at(size_t(index));
}

void TfrmFormBazindaGorsel::pgMainChange(TObject*) {
    TDashboardPage* const page = CurrentBrowser();
    if (page && opened_.insert(page).second) NavigateToPage(*page);
}

// `sender` is the page that is ready. The user may have switched to another tab since.
void TfrmFormBazindaGorsel::BrowserDocumentComplete(TObject* sender) {
    auto& page = static_cast<TDashboardPage&>(*sender);
    LoadWidgets(page, FSekmeGrafikList[page.Hint.toInt()]);
}

void TfrmFormBazindaGorsel::LoadWidgets(TDashboardPage& page, const std::vector<int>& visuals) {
    for (const int visual : visuals) page.ExecScript(Engine.InitWidgetStr(visual));
    for (const int visual : visuals) {
        TCustomDataThread& thread = *threads_.emplace_back(new TCustomDataThread(Engine, page.Hint.toInt(), visual));
        thread.OnTerminate = [this, &page, &thread](TObject*) { EndStep(page, thread); };
        thread.Start();
        ++running_;
        pgMain->SetEnabled(false);
    }
}

void TfrmFormBazindaGorsel::EndStep(TDashboardPage& page, TCustomDataThread& thread) {
    if (--running_ == 0) pgMain->SetEnabled(true);
    if (closesWhenLoaded_ && !IsLoading()) return Close();
    exports_.merge(thread.FExportDataList);
    page.ExecScript(u"ToggleLoading(%1,false)"_s.arg(thread.FGraphId));
    page.ExecScript(std::exchange(thread.FstrAddWidget, {}));
}

#include "moc_form_bazinda_gorsel.cpp"
