/*
 * Opens, closes and reloads a grid whose rows come from one SQL statement, and tells the form
 * which records have become visible. Opening gives the statement to the shown query and then loads
 * at once or posts WMPopulateGrid; packets fetched in the background come back through WndProc as
 * WMRowsArrived. The flag active_ gates both loading and OnWriteData, while written_ remembers the
 * records already reported. Attaching and detaching both act on the source that is current at that
 * moment, so a change of query must detach first, then change, then attach.
 */
#include "framework/grids/zelvar_grid2.h"

#include <QEvent>

#include "framework/data/row_fetcher.h"
#include "framework/grids/grid_form.h"
#include "platform/controls/form.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/grids/grid_column_ext.h"
#include "framework/grids/grid_menu.h"
#include "framework/grids/grid_queries.h"
#include "framework/grids/grid_query.h"
#include "framework/grids/grid_services.h"
#include "framework/grids/grid_user_columns.h"
#include "framework/services/settings_store.h"
#include "platform/runtime/string_list.h"
#include "platform/services/json.h"

namespace {

const ClassRegistration<TZelvarGrid2> registration;

// Applied by SetFetchAll(false); until SetFetchAll is called, pageSize_ keeps its initial 50.
constexpr int SmallPageSize = 100;
constexpr int AllRowsPageSize = 1000000;

}  // namespace

TZelvarGrid2::TZelvarGrid2(TComponent* owner)
    : TStrGrid2(owner), sql_(std::make_unique<TStringList>()), queries_(std::make_unique<GridQueries>(*this)) {
    // Also catches edits made directly on the list that SQL() hands out, which don't pass through
    // SetSQL.
    sql_->OnChange = [this](TObject*) { Close(); };
    queries_->EventSink().RecordsRetrieved = {this, &TZelvarGrid2::QueryRetrieved};
    queries_->EventSink().RecordChanged = {this, &TZelvarGrid2::QueryDataChanged};
    OnZelEditExit() = TNotifyEvent(this, &TZelvarGrid2::SearchEditExit);
    View()->OnTopRecordChanged = [this](TObject*) { HandleScroll(); };
    View()->OnFocusedRecordChanged = [this](TObject*) { OnFocusRowChanged(this); };
    View()->OnSortingChanged = [this](TObject*) { HandleSortingChange(); };
}

// The source query can outlive the grid, so its handlers are taken back while queries_ still
// exists. The view's events capture this and are cleared before the members they use are gone.
TZelvarGrid2::~TZelvarGrid2() {
    if (fetcher_) fetcher_->Stop();
    DetachFromSource();
    View()->OnTopRecordChanged.Clear();
    View()->OnFocusedRecordChanged.Clear();
    View()->OnSortingChanged.Clear();
}

// For a form of class TOrderForm and a grid named Grid1 this gives ZCXGRIDVIEW_TOrderForm.Grid1;
// without a form the part before the dot is just the prefix.
QString TZelvarGrid2::GridUniqName() const {
    const TForm* const form = ParentForm();
    return u"ZCXGRIDVIEW_%1.%2"_s.arg(form ? form->ClassName() : QString(), Name());
}

void TZelvarGrid2::SetSQL(TStrings* sql) {
    // Assigning fires OnChange, which closes the grid, so an equal statement is not assigned.
    if (sql->Count() != sql_->Count() || sql->Text() != sql_->Text()) sql_->Assign(sql);
}

void TZelvarGrid2::Loaded() {
    TStrGrid2::Loaded();
    if (!queries_->Source()) IntegratedWithQuery = false;
    MenuItem()->SetEnabled(false);
    auto* const form = dynamic_cast<IGridForm*>(ParentForm());
    if (form && MainGrid) LoadWhenFormIsReady(*form);
    InitGridColumns();
    // Carries out a SetActive that came while the form was being read, now that the columns exist.
    if (opensWhenLoaded_) SetActive(true);
}

// Keeps the form's own handler and those of its other grids.
void TZelvarGrid2::LoadWhenFormIsReady(IGridForm& form) {
    // The QPointer becomes null when the grid is destroyed, so the form may keep this handler
    // longer than the grid lives. Handlers nest: with two grids, the second one's calls the first
    // one's, which calls the form's own.
    form.OnZelFormIsReady = [self = QPointer(this), own = form.OnZelFormIsReady](TObject* sender) {
        own(sender);
        if (self) self->Post(WMPopulateGrid);
    };
}

// --- Queries ---

TXQuery* TZelvarGrid2::GridQuery() const { return &queries_->OwnQuery(); }
IZelJastrel TZelvarGrid2::GridDataSource() const { return queries_->Shown(); }
IZelJastrel TZelvarGrid2::DetailsDataSource() const { return queries_->Source(); }
TXQuery* TZelvarGrid2::SourceQuery() const { return queries_->SourceQuery(); }
IZelJastrel TZelvarGrid2::SourceCQuery() const { return queries_->SourceCQuery(); }
IZelJastrel TZelvarGrid2::LocalCQuery() const { return queries_->LocalCQuery(); }

void TZelvarGrid2::SetSourceQuery(TXQuery* query) {
    if (query != SourceQuery()) ChangeQueries([&] { queries_->SetSourceQuery(query); });
}

void TZelvarGrid2::SetSourceCQuery(IZelJastrel query) {
    if (query != SourceCQuery()) ChangeQueries([&] { queries_->SetSourceCQuery(query); });
}

void TZelvarGrid2::SetLocalCQuery(IZelJastrel query) {
    if (query != LocalCQuery()) ChangeQueries([&] { queries_->SetLocalCQuery(query); });
}

// Unlike the setters below ChangeQueries, this neither closes the grid nor drops ownLogin_.
void TZelvarGrid2::SetQueryInternalAddr() {
    DetachFromSource();
    queries_->Choose();
    AttachToSource();
}

// Close comes first because it has to reach the query shown so far. The own login is dropped
// because Login() opens it only when it is inactive, and would otherwise go on using a connection
// made with the old query's settings.
void TZelvarGrid2::ChangeQueries(const std::function<void()>& change) {
    Close();
    DetachFromSource();
    change();
    ownLogin_.reset();
    AttachToSource();
}

// The query of a form leaves it to the grid to move to another record. An automation query belongs to a script, which
// relies on its own moves.
void TZelvarGrid2::AttachToSource() {
    const IZelJastrel source = queries_->Source();
    if (!source) return;
    TXQuery& query = source->Query();
    query.FromGridCx = true;
    if (source == SourceCQuery()) return;
    query.FromGrid = true;
    query.OnDataChanged = {this, &TZelvarGrid2::QueryDataChanged};
    query.OnActivated = {this, &TZelvarGrid2::QueryActivated};
    query.OnNavigateData2 = {this, &TZelvarGrid2::QueryNavigateData};
}

void TZelvarGrid2::DetachFromSource() {
    const IZelJastrel source = queries_->Source();
    if (!source) return;
    TXQuery& query = source->Query();
    query.FromGridCx = false;
    if (source == SourceCQuery()) return;
    query.FromGrid = false;
    query.OnDataChanged.Clear();
    query.OnActivated.Clear();
    query.OnNavigateData2.Clear();
}

// --- Opening ---

void TZelvarGrid2::SetActive(bool active) {
    // Properties arrive one by one while the form is read, so the wish is only stored; Loaded()
    // acts on it.
    if (IsLoading()) {
        opensWhenLoaded_ = active;
        return;
    }
    if (active != active_) active ? Open() : Close();
}

void TZelvarGrid2::Open() {
    MenuItem()->SetEnabled(true);
    // Without a statement the grid stays closed, although its menu item is already enabled.
    if (sql_->Count() == 0) return;
    queries_->UseCurrentSession();
    // Reopening with the same text keeps the binding, so PrepareViewForRows neither resets the
    // sorting nor loads the layout again.
    if (sql_->Text() != lastSQL_) columnsBound_ = false;
    lastSQL_ = sql_->Text();
    // Must be set before the load, because RetrieveData returns at once on an inactive grid.
    active_ = true;
    hasRowsOfLoad_ = false;
    try {
        GiveStatementToQuery();
        // A posted load runs after this method has returned, so its errors don't reach the handler
        // below.
        AsyncBinding ? Post(WMPopulateGrid) : RetrieveData(0);
    } catch (const Exception& error) {
        RaiseOpeningFailed(error);
    }
}

void TZelvarGrid2::GiveStatementToQuery() {
    const auto query = queries_->Shown()->Use();
    // The source's settings are copied first, so that the grid's own statement and packet size
    // have the last word.
    if (const IZelJastrel source = queries_->Source()) CopySourceSettings(*query, source->Query(), Name());
    query->SQL()->Assign(sql_.get());
    query->PacketSize = pageSize_;
    queries_->OwnQuery().SetDataBaseType(Session().DataBaseType());
}

// The view keeps showing its rows.
void TZelvarGrid2::Close() {
    // Each edit of the statement list calls this; calls on a grid that is already closed end here.
    if (!std::exchange(active_, false)) return;
    StopFetching();
    if (const IZelJastrel shown = queries_->Shown(); shown->HasQuery()) shown->Use()->Close();
}

// Also opens a grid that was closed. While the form is being read it just leaves opensWhenLoaded_
// set.
void TZelvarGrid2::Refresh() {
    SetActive(false);
    SetActive(true);
}

void TZelvarGrid2::SetFetchAll(bool all) {
    fetchAll_ = all;
    pageSize_ = all ? AllRowsPageSize : SmallPageSize;
    queries_->Shown()->Query().PacketSize = pageSize_;
    // Going back to small pages leaves the group-by box as it is.
    if (all) View()->SetGroupByBox(true);
}

void TZelvarGrid2::WndProc(TMessage& message) {
    switch (message.Msg) {
        case WMPopulateGrid:
            // Posted when the grid opens and when its form is ready; a load that is running is not started again.
            if (AsyncBinding && !fetcher_) RetrieveData(0);
            return;
        case WMRowsArrived: AppendNextPacket(); return;
        case WMApplyBestFit: return SizeColumns(message.WParam != 0);
        default: TStrGrid2::WndProc(message);
    }
}

// --- Visible rows ---

void TZelvarGrid2::HandleScroll() {
    WriteVisibleRows();
    OnAfterScroll(this);
}

// Sorting keeps written_, so records already reported are not reported again in their new place,
// whereas a new filter clears it and reports all visible ones anew.
void TZelvarGrid2::HandleSortingChange() {
    queries_->OwnQuery().SetOrderFields(SortedFieldName(), SortedOrder());
    WriteVisibleRows();
    OnSortingChanged(this);
}

void TZelvarGrid2::FilterChanged() {
    TStrGrid2::FilterChanged();
    written_.clear();
    WriteVisibleRows();
    OnFilterChanged(this);
}

void TZelvarGrid2::WriteVisibleRows() {
    if (!active_ || !OnWriteData) return;
    constexpr int minRowHeight = 16;
    const int first = std::max(View()->RowOf(View()->TopRecord()), 0);
    // Dividing by the smallest row height gives an upper estimate: with first 10 and a height of
    // 480, last is 10 + 480 / 16 = 40, or 24 if the view has 25 rows. An empty view gives -1 and
    // the loop doesn't run.
    const int last = std::min(first + ClientHeight() / minRowHeight, View()->RowCount() - 1);
    // Rows without a record are skipped, and insert() reports success just the first time, so a
    // record is raised once until written_ is cleared.
    for (int row = first; row <= last; ++row)
        if (const int record = View()->RecordAt(row); record >= 0 && written_.insert(record).second)
            OnWriteData(record);
}

bool TZelvarGrid2::HandleWidgetEvent(QEvent& event) {
    const bool handled = TStrGrid2::HandleWidgetEvent(event);
    // HandleScroll also raises OnAfterScroll, so that handler must expect calls caused by a
    // resize.
    if (event.type() == QEvent::Resize && WMSizeEnabled && active_ && !IsLoading()) HandleScroll();
    return handled;
}

// --- Menu item that switches loading on and off, and its stored state ---

void TZelvarGrid2::PreparePopupMenu(TPopupMenu& menu) {
    TStrGrid2::PreparePopupMenu(menu);
    if (ShowDataLoadMenu) OfferDataLoadSwitch(menu);
    // originalSQL_ is filled by the first load, so the wizard isn't offered before that.
    if (ProductHasUserColumns() && !originalSQL_.isEmpty() && CustomColumnsEnabled())
        OfferColumnWizard(menu, *this, [this] { return originalSQL_; });
}

void TZelvarGrid2::OfferDataLoadSwitch(TPopupMenu& menu) {
    const QString name = u"mnInternalCanDataLoadItem"_s;
    // Evaluated at each call, because the text depends on the state of DataLoadEnable at that
    // moment.
    const auto caption = [this] { return GetIdText(DataLoadEnable ? -7251 : -7250); };
    auto* item = qobject_cast<TMenuItem*>(FindComponent(name));
    if (!item) {
        item = new TMenuItem(this);
        item->SetName(name);
        item->OnClick = [this, item, caption](TObject*) {
            DataLoadEnable = !DataLoadEnable;
            // Switching off posts nothing, so the rows already shown stay until the next load.
            if (DataLoadEnable) {
                AsyncBinding = true;  // otherwise the message is ignored and the old rows stay
                Post(WMPopulateGrid);
            }
            item->SetCaption(caption());
            AfterSaveLayout();
        };
    }
    item->SetCaption(caption());
    AppendToMenu(menu, item);
}

void TZelvarGrid2::AfterSaveLayout() {
    if (!SaveLayoutEnable) return;
    const QString name = LayoutInfoRegName();
    ZelvarRegistry settings(GetThreadStackGlobal(), true);
    settings.OpenKey(name);
    // The name serves as key and as value name, and AfterLoadLayout has to read it in the same
    // way.
    settings.WriteString(name, JsonText({{"DataLoadEnable", DataLoadEnable}}));
}

void TZelvarGrid2::AfterLoadLayout() {
    if (!SaveLayoutEnable) return;
    const QString name = LayoutInfoRegName();
    try {
        ZelvarRegistry settings(GetThreadStackGlobal(), true);
        settings.OpenKey(name);
        const QString info = settings.ReadString(name);
        // With nothing stored the current value stays.
        if (!info.isEmpty()) DataLoadEnable = JsonMember<bool>(ParseJson(info), "DataLoadEnable");
    } catch (const std::exception&) {
        // A setting that can't be read changes nothing.
    }
}

void TZelvarGrid2::AfterDeleteLayout() { DeleteGridLayout(LayoutInfoRegName()); }

#include "moc_zelvar_grid2.cpp"
