#include "framework/grids/zelvar_grid2.h"

#include <QEvent>

#include "framework/data/xquery.h"
#include "framework/forms/basis_zel_form.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/command_switches.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/thread_session.h"
#include "framework/grids/grid_column_ext.h"
#include "framework/grids/grid_menu.h"
#include "framework/grids/grid_query.h"
#include "framework/grids/grid_services.h"
#include "framework/services/settings_store.h"
#include "platform/data/dialect/select_parts.h"
#include "platform/runtime/string_list.h"
#include "platform/services/json.h"

namespace {

const ClassRegistration<TZelvarGrid2> registration;

constexpr int LoadMessage = 1025;
constexpr int ReadOnMessage = 1026;  // of the grid to itself, while rows are still coming
constexpr int FitMessage = 3040;

constexpr int FirstRows = 250;
constexpr int RowsAtOnce = 500;
constexpr int SliceMilliseconds = 15;  // between two looks at what the user does
constexpr int FewRows = 1000;          // up to these the columns fit their texts after a load

// A field may be named with its table.
QString StripTablePrefix(const QString& field) {
    return field.contains(u'.') ? field.section(u'.', 1).trimmed() : field;
}

}  // namespace

// Hands rows on as they come. What it holds itself is only what another statement on the connection made it read.
class RowReader : public TZelvarADOQuery {
public:
    RowReader() : TZelvarADOQuery(nullptr, Fetch::Packets) {}

    bool Read(std::vector<Variant>& record) {
        if (MaxRecords > 0 && read_ >= MaxRecords) return false;
        ++read_;
        if (taken_ >= RecordCount()) return FetchRecord(record);
        MoveBy(taken_++ - (RecNo() - 1));
        record.resize(size_t(FieldCount()));
        for (size_t i = 0; i < record.size(); ++i) record[i] = Field(int(i))->Value();
        return true;
    }

private:
    int taken_ = 0;  // of those that it holds
    int read_ = 0;
};

TZelvarGrid2::TZelvarGrid2(TComponent* owner) : TStrGrid2(owner), sql_(std::make_unique<TStringList>()) {
    sql_->OnChange = [this](TObject*) { SetActive(false); };
    OnZelEditExit() = TNotifyEvent(this, &TZelvarGrid2::SearchEditExit);
    View()->OnTopRecordChanged = [this](TObject*) { Scrolled(); };
    View()->OnFocusedRecordChanged = [this](TObject*) { OnFocusRowChanged(this); };
    View()->OnSortingChanged = [this](TObject*) { OnSortingChanged(this); };
}

TZelvarGrid2::~TZelvarGrid2() { SetSourceQuery(nullptr); }

QString TZelvarGrid2::GridUniqName() const {
    const TForm* const form = ParentForm();
    return u"ZCXGRIDVIEW_%1.%2"_s.arg(form ? form->ClassName() : QString(), Name());
}

void TZelvarGrid2::SetSQL(TStrings* sql) {
    if (sql->Count() != sql_->Count() || sql->Text() != sql_->Text()) sql_->Assign(sql);
}

void TZelvarGrid2::SetSourceQuery(TXQuery* query) {
    if (query == source_) return;
    SetActive(false);
    if (source_) {
        source_->OnDataChanged.Clear();
        source_->OnRetrieveData.Clear();
        source_->OnActivated.Clear();
        source_->OnNavigateData2.Clear();
        source_->FromGrid = source_->FromGridCx = false;
        RemoveFreeNotification(source_);
    }
    source_ = query;
    if (!query) return;
    FreeNotification(query);
    query->OnDataChanged = TXQuery::TDataChangedEvent(this, &TZelvarGrid2::QueryDataChanged);
    query->OnRetrieveData = TXQuery::TRetrieveData(this, &TZelvarGrid2::QueryRetrieved);
    query->OnActivated = TXQuery::TOnActivatedEvent(this, &TZelvarGrid2::QueryActivated);
    query->OnNavigateData2 = TXQuery::TNavigateData2(this, &TZelvarGrid2::QueryNavigateData);
    query->FromGrid = query->FromGridCx = true;
}

void TZelvarGrid2::Notification(TComponent* component, Operation operation) {
    TStrGrid2::Notification(component, operation);
    if (operation != Operation::Remove || component != source_) return;
    source_ = nullptr;
    reader_.reset();  // it used the query's connection
}

void TZelvarGrid2::Loaded() {
    TStrGrid2::Loaded();
    if (!source_) IntegratedWithQuery = false;
    MenuItem()->SetEnabled(false);
    auto* const form = qobject_cast<TBasisZelForm*>(ParentForm());
    if (form && MainGrid)
        form->OnZelFormIsReady = [self = QPointer(this), own = form->OnZelFormIsReady](TObject* sender) {
            own(sender);
            if (self) self->Post(LoadMessage);
        };
    if (opensWhenLoaded_) SetActive(true);
}

// --- Opening ---

void TZelvarGrid2::SetActive(bool active) {
    if (IsLoading()) {
        opensWhenLoaded_ = active;
        return;
    }
    if (active == active_) return;
    if (!active) {
        active_ = false;
        reader_.reset();
        return;
    }
    MenuItem()->SetEnabled(true);
    if (sql_->Count() == 0) return;
    active_ = true;
    if (AsyncBinding) return Post(LoadMessage);
    try {
        RetrieveData(0);
    } catch (const Exception& error) {
        RaiseWarning(u"XGrid - Open \r\n"_s + error.Message());
    }
}

void TZelvarGrid2::Refresh() {
    SetActive(false);
    SetActive(true);
}

void TZelvarGrid2::SetFetchAll(bool all) {
    fetchAll_ = all;
    if (all) View()->SetGroupByBox(true);
}

void TZelvarGrid2::WndProc(TMessage& message) {
    switch (message.Msg) {
        case LoadMessage:
            if (AsyncBinding) RetrieveData(0);
            return;
        case ReadOnMessage: return ReadSlice();
        case FitMessage:
            if (AutoBestAlreadyDone) return;
            if (message.WParam != 0 && AutoBestFitAllColumns) {
                View()->ApplyBestFit();
                AutoBestAlreadyDone = true;
            }
            for (int i = 0; i < StrColumns()->Count() && message.WParam == 0; ++i) {
                const TStrColumn2& definition = *StrColumns()->Item(i);
                if (definition.ColEnabled && definition.ColVisible() && definition.Width() > 0)
                    View()->Column(definition.OrderIndex)->SetWidth(definition.Width());
            }
            return;
        default: TStrGrid2::WndProc(message);
    }
}

void TZelvarGrid2::ApplyBestFitColumns(bool AfullData) { Perform(FitMessage, AfullData); }

// --- Loading ---

void TZelvarGrid2::RetrieveData(int FetchRecCount) {
    const auto* const form = qobject_cast<TBasisZelForm*>(ParentForm());
    if (!DataLoadEnable || !active_ || (AsyncBinding && form && !form->ZelFormIsReady())) return;
    clock_.start();
    loadsAsync_ = AsyncBinding;
    if (!PartialDataLoading) InitGridColumns();
    OpenReader(FetchRecCount);
    written_.clear();
    View()->BindFields(reader_->FieldDefs);
    if (!bound_) {
        BindColumnsToFields();
        if (SaveLayoutEnable) LoadLayoutGrid();
    }
    View()->SetGridMode(true);
    if (loadsAsync_) {
        const bool more = ReadOn(FirstRows);
        if (RowCount() > 0) AsyncBinding = false;
        if (more) Post(ReadOnMessage);
        return Scrolled();
    }
    View()->BeginUpdate();
    try {
        while (ReadOn(RowsAtOnce)) {
        }
    } catch (...) {
        View()->EndUpdate();
        throw;
    }
    View()->EndUpdate();
    Scrolled();
}

void TZelvarGrid2::OpenReader(int atMost) {
    TADOConnection* connection = source_ ? source_->DataBase() : nullptr;
    if (!connection) {
        if (!ownConnection_) ownConnection_ = std::make_unique<TXQuery>(nullptr);
        ownConnection_->OpenForTestConnection();
        connection = ownConnection_->DataBase();
    }
    reader_ = std::make_unique<RowReader>();
    reader_->Set_xqADOConnection(connection);
    reader_->MaxRecords = atMost;
    try {
        reader_->SetZelvarSQL(Statement(), false, Session().DataBaseType());
        reader_->ZelvarOpen();
    } catch (...) {
        reader_.reset();
        throw;
    }
}

QString TZelvarGrid2::Statement() {
    originalSQL_ = sql_->Text().trimmed();
    QString statement = originalSQL_;
    if (const auto parts = RemoveWildCharFromQuery ? TakeSelectApart(statement) : std::nullopt;
        parts && parts->columns == u"*") {
        QStringList fields;
        for (int i = 0; i < StrColumns()->Count(); ++i) {
            const TStrColumn2& definition = *StrColumns()->Item(i);
            if (!definition.Extended() && !definition.DataField.isEmpty())
                fields.append(UpperAscii(definition.DataField));
        }
        statement = u"SELECT "_s + fields.join(u',') + u" FROM "_s + parts->tables + parts->rest;
    }
    if (userColumns_ && userColumns_->GridColumnExtList.Count() > 0 && CustomColumnsEnabled())
        statement = userColumns_->UpdateSQLText(statement);
    return statement;
}

// Whether there may be more.
bool TZelvarGrid2::ReadOn(int atMost) {
    try {
        const int count =
            View()->AppendRecords(atMost, [this](std::vector<Variant>& record) { return reader_->Read(record); });
        if (count == atMost) return true;
    } catch (...) {
        reader_.reset();
        View()->SetGridMode(false);
        throw;
    }
    FinishLoading();
    return false;
}

// A little at a time, so that the user can work with the first rows while the others come.
void TZelvarGrid2::ReadSlice() {
    if (!reader_) return;
    QElapsedTimer slice;
    slice.start();
    while (ReadOn(RowsAtOnce))
        if (slice.elapsed() >= SliceMilliseconds) {
            ShowGridMetrics(u"%1"_s.arg(RowCount()));
            return Post(ReadOnMessage);
        }
}

void TZelvarGrid2::FinishLoading() {
    reader_.reset();
    const qint64 fetched = clock_.restart();
    View()->SetGridMode(false);
    written_.clear();
    if (!PartialDataLoading && RowCount() < FewRows) ApplyBestFitColumns(false);
    ShowGridMetrics(u"Data Fetch %1 ms  Gridmode= %2 ms   AsyncMode: %3  "_s.arg(fetched)
                        .arg(clock_.elapsed())
                        .arg(loadsAsync_ ? u'E' : u'H'));
    if (AfterPostFocusLastRecord) View()->FocusRecord(View()->RecordAt(View()->RowCount() - 1));
    if (source_ && source_->State() == TDataSetState::Browse) FocusFoundRecord(FindRecordByKey(KeyTextOf(*source_)));
}

void TZelvarGrid2::ShowGridMetrics(const QString& text) {
    static const bool isOn = HasCommandSwitch(u"SHOWGRIDMETRICS"_s);
    if (isOn && ParentForm()) ParentForm()->SetCaption(text);
}

// --- Columns ---

void TZelvarGrid2::InitGridColumns() {
    if (IsGridLoaded()) return;
    if (source_)
        for (const QString& key : KeyFieldsOf(*source_)) {
            if (StrColumns()->IndexOf(key) >= 0) continue;
            TStrColumn2& hidden = *StrColumns()->Add();
            hidden.DataField = key;
            hidden.SetColVisible(false);
        }
    if (Session().ZelvarPrg() == npProf && CustomColumnsEnabled()) {
        userColumns_ = std::make_unique<TGridColumnExtManager>(*this);
        userColumns_->OnCustomColumnsCreate = [this](TGridColumnExtManager& manager) { AddUserColumns(manager); };
        userColumns_->OnCustomColumnsException = [this](TGridColumnExtManager&, const Exception&) {
            SaveLayoutEnable = false;
            for (int i = 0; i < StrColumns()->Count(); ++i)
                if (StrColumns()->Item(i)->Extended()) StrColumns()->Item(i)->SetColVisible(false);
        };
        userColumns_->FillGridExtColumns();
    }
    for (int i = 0; i < StrColumns()->Count(); ++i) {
        TStrColumn2& definition = *StrColumns()->Item(i);
        definition.OrderIndex = i + FixedCols();
        EnsureCell(-1, definition.OrderIndex, &definition);
        TcxGridColumn& column = *View()->Column(definition.OrderIndex);
        column.SetCaption(definition.Title());
        column.SetVisible(definition.ColVisible());
        if (definition.ZDSType != zdstNone) ShowAsNumbers(definition, column);
    }
}

void TZelvarGrid2::AddUserColumns(TGridColumnExtManager& manager) {
    for (int i = 0; i < manager.GridColumnExtList.Count(); ++i) {
        const TGridColumnExt& added = manager.GridColumnExtList[i];
        TStrColumn2& column = *StrColumns()->Add();
        column.SetTitle(added.Caption);
        column.DataField = added.DataFieldName();
        column.SetWidth(added.ColWidth);
        column.ZDSType = TZDSType(added.ZdsType);
        column.ExtendedObject = &added;
    }
    RefreshColumnsZDSValues();
}

void TZelvarGrid2::ShowAsNumbers(TStrColumn2& definition, TcxGridColumn& column) {
    const QString zero =
        FormatFloatText(0, definition.ZDSVal[definition.ZDSType]).replace(ProcessFormat().decimalSeparator, u'.');
    const QString mask = u"#,###,"_s + zero;
    column.SetEditor(TcxGridColumn::edCalculator);
    column.DisplayFormat = mask + u";-"_s + mask;
    column.SetAlignment(taRightJustify);
}

void TZelvarGrid2::BindColumnsToFields() {
    bound_ = true;
    for (int i = 0; i < StrColumns()->Count(); ++i) {
        const TStrColumn2& definition = *StrColumns()->Item(i);
        TcxGridColumn& column = *View()->Column(definition.OrderIndex);
        column.SetSortOrder(TcxGridColumn::soNone);
        column.SetFieldName(StripTablePrefix(definition.DataField));
        for (const TFieldDef& field : View()->Fields()) {
            if (!SameName(field.Name, column.FieldName())) continue;
            column.ValueType = ValueTypeOfFieldType(field.DataType);
            if (IsNumberType(field.DataType)) column.SetAlignment(taRightJustify);
        }
    }
}

int TZelvarGrid2::StrColIndexByVisibleColIndex(int visibleColIndex) const {
    const TStrColumn2* const definition = StrColumns()->GetItemByOrderindex(visibleColIndex);
    return definition ? definition->Index() : -1;
}

QString TZelvarGrid2::SortedFieldName() const {
    return View()->SortColumns().empty() ? QString() : UpperAscii(View()->SortColumns().front()->FieldName());
}
QString TZelvarGrid2::SortedOrder() const {
    if (View()->SortColumns().empty()) return {};
    return View()->SortColumns().front()->SortOrder() == TcxGridColumn::soDescending ? u"DESC"_s : u"ASC"_s;
}

void TZelvarGrid2::SetCells(int ACol, int ARow, const QString& Value) {
    const TStrColumn2* const definition = StrColumns()->GetItemByOrderindex(ACol);
    SetTypedCell(ACol, ARow, definition && definition->ZDSType != zdstNone ? ftFloat : ftString, Value);
}

// --- What is seen ---

void TZelvarGrid2::Scrolled() {
    WriteVisibleRows();
    OnAfterScroll(this);
}

void TZelvarGrid2::FilterChanged() {
    TStrGrid2::FilterChanged();
    written_.clear();
    WriteVisibleRows();
    OnFilterChanged(this);
}

void TZelvarGrid2::WriteVisibleRows() {
    if (!active_ || !OnWriteData) return;
    constexpr int leastRowHeight = 16;
    const int first = std::max(View()->RowOf(View()->TopRecord()), 0);
    const int last = std::min(first + ClientHeight() / leastRowHeight, View()->RowCount() - 1);
    for (int row = first; row <= last; ++row)
        if (const int record = View()->RecordAt(row); record >= 0 && written_.insert(record).second)
            OnWriteData(record);
}

bool TZelvarGrid2::WidgetEvent(QEvent& event) {
    const bool handled = TStrGrid2::WidgetEvent(event);
    if (event.type() == QEvent::Resize && active_ && !IsLoading()) Scrolled();
    return handled;
}

// --- The switch for loading, and what is kept beside the layout ---

void TZelvarGrid2::PreparePopupMenu(TPopupMenu& menu) {
    TStrGrid2::PreparePopupMenu(menu);
    if (!ShowDataLoadMenu) return;
    const auto caption = [this] { return GetIdText(DataLoadEnable ? -7251 : -7250); };
    if (menu.Items()->Find(caption())) return;
    auto* const item = new TMenuItem(this);
    item->SetName(u"mnInternalCanDataLoadItem"_s);
    item->SetCaption(caption());
    item->OnClick = [this, item, caption](TObject*) {
        DataLoadEnable = !DataLoadEnable;
        if (DataLoadEnable) {
            AsyncBinding = true;
            Post(LoadMessage);
        }
        item->SetCaption(caption());
        AfterSaveLayout();
    };
    AppendToMenu(menu, item);
}

void TZelvarGrid2::AfterSaveLayout() {
    if (!SaveLayoutEnable) return;
    const QString name = LayoutName(u"ZCXGRIDVIEW_INFO_"_s);
    ZelvarRegistry settings(GetThreadStackGlobal(), true);
    settings.OpenKey(name);
    settings.WriteString(name, JsonText({{"DataLoadEnable", DataLoadEnable}}));
}

void TZelvarGrid2::AfterLoadLayout() {
    if (!SaveLayoutEnable) return;
    const QString name = LayoutName(u"ZCXGRIDVIEW_INFO_"_s);
    ZelvarRegistry settings(GetThreadStackGlobal(), true);
    settings.OpenKey(name);
    const QString info = settings.ReadString(name);
    if (info.isEmpty()) return;
    try {
        DataLoadEnable = JsonMember<bool>(ParseJson(info), "DataLoadEnable");
    } catch (const std::exception&) {
        // What cannot be read changes nothing.
    }
}

void TZelvarGrid2::AfterDeleteLayout() { DeleteGridLayout(LayoutName(u"ZCXGRIDVIEW_INFO_"_s)); }

#include "moc_zelvar_grid2.cpp"
