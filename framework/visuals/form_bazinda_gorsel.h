#pragma once

#include <set>

#include "framework/forms/zel_form.h"
#include "framework/visuals/dw_engine.h"
#include "framework/visuals/form_bazinda_gorsel.form.h"

class TCustomDataThread;

// The window with the visuals of a form, four on a tab. A tab is filled when it is first shown, and each widget has its
// own thread.
class TfrmFormBazindaGorsel : public TZelForm, public TfrmFormBazindaGorselComponents {
    Q_OBJECT

public:
    TfrmFormBazindaGorsel(TComponent* owner, const VisualRestrictions& filters);
    ~TfrmFormBazindaGorsel() override;

    TDashboardPage* CurrentBrowser() const;  // null without tabs
    bool IsLoading() const { return running_ > 0; }

    void FormCreate(TObject* Sender);
    void FormDestroy(TObject* Sender);
    void FormCloseQuery(TObject* Sender, bool& CanClose);
    void pgMainChange(TObject* Sender);

private:
    void BrowserDocumentComplete(TObject* sender);
    void LoadWidgets(TDashboardPage& page, const std::vector<int>& visuals);
    void EndStep(TDashboardPage& page, TCustomDataThread& thread);

    const TDWEngine Engine;
    std::vector<TDashboardPage*> FWBList;  // one for each tab
    std::map<int, std::vector<int>> FSekmeGrafikList;
    std::set<const TDashboardPage*> opened_;
    ExportEntries exports_;  // used only in the window thread
    std::vector<std::unique_ptr<TCustomDataThread>> threads_;
    int running_ = 0;
    bool closesWhenLoaded_ = false;
};
