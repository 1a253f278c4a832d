#include "framework/grids/zelvar_grid.h"

#include <QScopedValueRollback>
#include <QWheelEvent>

#include "framework/data/user_rights.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/thread_session.h"
#include "framework/grids/grid_column_ext.h"
#include "framework/grids/grid_menu.h"
#include "framework/grids/grid_query.h"
#include "framework/grids/grid_search_edit.h"
#include "platform/controls/application.h"
#include "platform/controls/canvas.h"
#include "platform/controls/font.h"
#include "platform/controls/form.h"
#include "platform/data/dialect/select_parts.h"
#include "platform/runtime/handles.h"
#include "platform/runtime/string_list.h"

namespace {

const ClassRegistration<TZelvarGrid> registration;

constexpr int WheelStep = 120;
constexpr int LinesPerWheelStep = 3;

bool IsName(const QString& text) {
    return !text.isEmpty() && std::ranges::all_of(text, [](QChar c) { return c.isLetterOrNumber() || c == u'_'; });
}

// The table of a select that lists its columns, the key among them, and no more. Empty for all others.
QString PlainTable(const QString& sql, const QStringList& keys) {
    const auto parts = TakeSelectApart(sql);
    if (!parts || !parts->isListOfRows || !IsName(parts->tables) || keys.isEmpty()) return {};
    if (parts->columns == u"*") return parts->tables;
    QStringList columns;
    for (const QString& column : parts->columns.split(u',')) columns.append(UpperAscii(column.trimmed()));
    const auto isThere = [&](const QString& key) { return columns.contains(UpperAscii(key)); };
    return std::ranges::all_of(columns, IsName) && std::ranges::all_of(keys, isThere) ? parts->tables : QString();
}

}  // namespace

TZelvarGrid::TZelvarGrid(TComponent* owner)
    : TStrGrid(owner), sql_(std::make_unique<TStringList>()), query_(std::make_unique<TXQuery>(nullptr)) {
    query_->SetName(u"IntGridQ_%1"_s.arg(HandleOf(this)));
    query_->SetUniDirectional(false);  // rows come as they are shown
    query_->OnGridSQLGenereted = TXQuery::TOnGridSQLGenereted(this, &TZelvarGrid::GridSQLGenerated);
    sql_->OnChange = [this](TObject*) { SetActive(false); };
    OnZelEditExit() = TNotifyEvent(this, &TZelvarGrid::SearchEditExit);
    SetScrollBars(ssHorizontal);
    SetVertScroll(Top, Bottom, Top);
}

TZelvarGrid::~TZelvarGrid() { SetSourceQuery(nullptr); }

QString TZelvarGrid::GridUniqName() const {
    const TForm* const form = ParentForm();
    return u"XGRID_%1.%2"_s.arg(form ? form->ClassName() : QString(), Name());
}

void TZelvarGrid::SetSQL(TStrings* sql) {
    if (sql->Count() != sql_->Count() || sql->Text() != sql_->Text()) sql_->Assign(sql);
}

void TZelvarGrid::SetSourceQuery(TXQuery* query) {
    if (query == source_) return;
    SetActive(false);
    if (source_) {
        source_->OnRetrieveData.Clear();
        RemoveFreeNotification(source_);
    }
    source_ = query;
    if (!query) return;
    FreeNotification(query);
    query->OnRetrieveData = TXQuery::TRetrieveData(this, &TZelvarGrid::SourceRetrieveData);
}

void TZelvarGrid::Notification(TComponent* component, Operation operation) {
    TStrGrid::Notification(component, operation);
    if (operation == Operation::Remove && component == source_) source_ = nullptr;
}

void TZelvarGrid::Loaded() {
    TStrGrid::Loaded();
    if (ThreadSession && ThreadSession->ZelvarPrg() == npProf && CustomColumnsEnabled()) {
        userColumns_ = std::make_unique<TGridColumnExtManager>(*this);
        userColumns_->OnCustomColumnsCreate = [this](TGridColumnExtManager& manager) { AddUserColumns(manager); };
        userColumns_->OnCustomColumnsException = [this](TGridColumnExtManager&, const Exception&) {
            RemoveUserColumns();
        };
        userColumns_->FillGridExtColumns();
    }
    if (!source_) IntegratedWithQuery = false;
    MenuItem()->SetEnabled(false);
    if (opensWhenLoaded_) SetActive(true);
}

// --- Opening ---

void TZelvarGrid::SetActive(bool active) {
    if (IsLoading()) {
        opensWhenLoaded_ = active;
        return;
    }
    if (active == active_) return;
    active ? Open() : Close();
}

void TZelvarGrid::Open() {
    MenuItem()->SetEnabled(true);
    if (RowCount() < 2) SetRowCount(2);
    if (FixedRows() == 0) SetFixedRows(1);
    if (ColCount() > 1) SetFixedCols(1);
    SetFixedColWidth(CurrentRowSign() + u"   "_s);
    keys_.assign(size_t(RowCount()), {});
    try {
        if (resizing_) {
            query_->First();
        } else {
            if (source_) {
                TakeConnection(*query_, *source_);
                query_->SuppFieldCount = source_->SuppFieldCount;
                query_->SuppTableName = source_->SuppTableName;
                query_->TableName = Name().startsWith(u"HRIntGrid_") ? source_->TableName : QString();
                if (source_->MasterFields()->Count() > 0) query_->MasterFields()->Assign(source_->MasterFields());
            }
            if (sql_->Count() > 0) query_->SQL()->Assign(sql_.get());
            ReadInPages();
            query_->Open();
        }
    } catch (const Exception& error) {
        RaiseWarning(u"XGrid - Open \r\n"_s + error.Message());
    }
    active_ = true;
    RetrieveData(goTop);
}

// A plain list of one table is read a page at a time in the order of its key, however many rows the table has. All
// other statements run as they are.
void TZelvarGrid::ReadInPages() {
    originalSQL_ = query_->SQL()->Text().trimmed();
    if (!query_->TableName.isEmpty()) return;
    if (const QString table = PlainTable(originalSQL_, KeyFieldsOf(*query_)); !table.isEmpty()) {
        query_->TableName = table;
        query_->SetOptions(xqoSelectedFields, true);
    } else if (userColumns_ && userColumns_->GridColumnExtList.Count() > 0) {
        query_->SQL()->SetText(userColumns_->UpdateSQLText(originalSQL_));
    }
}

void TZelvarGrid::Close() {
    for (int row = FixedRows(); row < RowCount(); ++row) ClearRow(row);
    active_ = false;
    multiPage_ = true;
    if (!resizing_) query_->Close();
}

// --- Users' own columns ---

void TZelvarGrid::AddUserColumns(TGridColumnExtManager& manager) {
    const int count = manager.GridColumnExtList.Count();
    SetColCount(ColCount() + count);
    for (int i = 0; i < count; ++i) {
        const TGridColumnExt& added = manager.GridColumnExtList[i];
        TStrColumn* const column = StrColumns()->Add();
        column->SetTitle(added.Caption);
        column->DataField = added.DataFieldName();
        column->SetWidth(added.ColWidth);
        column->ZDSType = TZDSType(added.ZdsType);
        column->ExtendedObject = &added;
    }
    RefreshColumnsZDSValues();
}

void TZelvarGrid::RemoveUserColumns() {
    for (int i = StrColumns()->Count() - 1; i >= 0; --i) {
        if (!StrColumns()->Item(i)->Extended()) continue;
        StrColumns()->Delete(i);
        SetColCount(ColCount() - 1);
    }
}

// The statement of a page, with its limit in the first and last line.
void TZelvarGrid::GridSQLGenerated(TXQuery*, QString& sql) {
    QStringList lines = sql.split(u"\r\n"_s);
    const bool isLimited = lines.first().contains(u"SET ROWCOUNT");
    const QString limit = isLimited ? lines.takeFirst() : QString();
    const QString end = isLimited ? lines.takeLast() : QString();
    originalSQL_ = lines.join(u"\r\n"_s);
    const QString hint = u"With(NoLock) "_s;
    if (const qsizetype at = originalSQL_.indexOf(hint); at >= 0) originalSQL_.remove(at, hint.size());
    if (!userColumns_ || userColumns_->GridColumnExtList.Count() == 0 || !CustomColumnsEnabled()) return;
    sql = userColumns_->UpdateSQLText(originalSQL_);
    if (isLimited) sql = limit + u"\r\n"_s + sql + u"\r\n"_s + end;
}

// --- Rows ---

void TZelvarGrid::RetrieveData(TGridOperation GridOperation) {
    if (!active_) return;
    if (!multiPage_) {
        MarkCurrentRow();
        return;
    }
    if (Col() < LeftCol() || Col() >= LeftCol() + std::max(VisibleColCount(), 1)) SetCol(LeftCol());
    const auto finish = [this](Position position) {
        SetVertScroll(Top, Bottom, position);
        const int found = MarkCurrentRow();
        SetDrawCellEnter(true);
        return found;
    };
    SetDrawCellEnter(false);
    Position position = Middle;
    try {
        position = Scroll(GridOperation);
    } catch (...) {
        finish(Middle);
        throw;
    }
    const int found = finish(position);
    if (GridOperation == goFindKeyFirst && found >= 0) SetRow(found);
    OnAfterScroll(this);
}

TZelvarGrid::Position TZelvarGrid::Scroll(TGridOperation operation) {
    const int first = FixedRows();
    const int last = RowCount() - 1;
    switch (operation) {
        case goLineUp:
            if (Row() > first) {
                SetRow(Row() - 1);
                return Middle;
            }
            StandBefore();
            if (query_->Bof()) return Scroll(goTop);
            for (int row = last; row > first; --row) CopyLine(row - 1, row);
            WriteRow(first);
            query_->Prior();
            return Middle;
        case goLineDown:
            if (Row() < last) {
                SetRow(Row() + 1);
                return Middle;
            }
            StandBehind();
            if (query_->Eof()) return Scroll(goBottom);
            for (int row = first; row < last; ++row) CopyLine(row + 1, row);
            WriteRow(last);
            query_->Next();
            return Middle;
        case goPageUp: StandBefore(); return FillUpwards();
        case goPageDown: StandBehind(); return FillDownwards(operation);
        case goBottom:
            query_->Last();
            SetRow(last);
            FillUpwards();
            return multiPage_ ? Bottom : Top;
        case goTop:
            query_->First();
            SetRow(first);
            return FillDownwards(operation);
        case goFindKeyFirst: SetRow(first); return FillDownwards(operation);
    }
    return Middle;
}

TZelvarGrid::Position TZelvarGrid::FillUpwards() {
    for (int row = RowCount() - 1; row >= FixedRows() && !query_->Bof(); --row) {
        WriteRow(row);
        query_->Prior();
    }
    atTop_ = true;
    return query_->Bof() ? Scroll(goTop) : Middle;
}

TZelvarGrid::Position TZelvarGrid::FillDownwards(TGridOperation operation) {
    for (int row = FixedRows(); row < RowCount() && !query_->Eof(); ++row) {
        WriteRow(row);
        query_->Next();
    }
    atTop_ = false;
    if (!query_->Eof()) return operation == goTop ? Top : Middle;
    if (operation != goTop) return Scroll(goBottom);
    multiPage_ = false;
    return Top;
}

// From before the first record and from behind the last one as well.
void TZelvarGrid::Step(int distance) {
    if (distance > 0 && query_->Bof()) {
        query_->First();
        --distance;
    } else if (distance < 0 && query_->Eof()) {
        query_->Last();
        ++distance;
    }
    query_->MoveBy(distance);
}

void TZelvarGrid::StandBefore() {
    if (!atTop_) Step(-(DataRowCount() + 1));
    atTop_ = true;
}
void TZelvarGrid::StandBehind() {
    if (atTop_) Step(DataRowCount() + 1);
    atTop_ = false;
}

void TZelvarGrid::WriteRow(int row) {
    for (int col = FixedCols(); col < ColCount(); ++col) {
        const TStrColumn* const column = ColumnAt(col);
        if (!column && StrColumns()->Count() > 0) break;
        const int index = col - FixedCols();
        const TField* field = nullptr;
        if (column)
            field = query_->FindField(column->DataField);
        else if (index < query_->FieldCount())
            field = query_->Field(index);
        if (field) SetCells(col, row, GridText(*field, column));
    }
    keys_[size_t(row)] = source_ ? KeyOf(*query_, KeyFieldsOf(*source_)) : RecordKey();
    OnWriteData(row);
}

void TZelvarGrid::CopyLine(int from, int to) {
    CopyRow(from, to);
    keys_[size_t(to)] = keys_[size_t(from)];
}

QSize TZelvarGrid::PreferredSize() const {
    constexpr int rows = 8;
    return QSize(346, rows * (DefaultRowHeight() + GridLineWidth()));
}

void TZelvarGrid::FitRows() {
    const int fitting = std::max(ClientHeight() / (DefaultRowHeight() + GridLineWidth()), 2);
    if (fitting == RowCount()) return;
    const QScopedValueRollback resizing(resizing_, true);
    const bool wasActive = active_;
    SetActive(false);
    SetRowCount(fitting);
    SetFixedRows(1);
    SetActive(wasActive);
    if (!wasActive) return;
    if (IntegratedWithQuery) SourceRetrieveData(ShowLastRecord ? foLast : foFirst, false);
    if (source_ && source_->Found() && MarkCurrentRow() < 0) SyncToSourceRecord();  // the user stays where he was
}

// --- Keys and mouse ---

bool TZelvarGrid::WidgetEvent(QEvent& event) {
    if (event.type() == QEvent::Wheel) {
        const int steps = static_cast<QWheelEvent&>(event).angleDelta().y() * LinesPerWheelStep / WheelStep;
        for (int i = 0; i < std::abs(steps); ++i) {
            const bool atEdge = Row() == (steps > 0 ? FixedRows() : RowCount() - 1);
            atEdge ? RetrieveData(steps > 0 ? goLineUp : goLineDown) : SetRow(Row() + (steps > 0 ? -1 : 1));
        }
        return true;
    }
    const bool handled = TStrGrid::WidgetEvent(event);
    if (event.type() == QEvent::Resize && WMSizeEnabled && !IsLoading()) FitRows();
    return handled;
}

bool TZelvarGrid::VertScroll(TScrollCode code, int position) {
    switch (code) {
        case scLineUp: RetrieveData(goLineUp); break;
        case scLineDown: RetrieveData(goLineDown); break;
        case scPageUp: RetrieveData(goPageUp); break;
        case scPageDown: RetrieveData(goPageDown); break;
        case scTop: RetrieveData(goTop); break;
        case scBottom: RetrieveData(goBottom); break;
        case scPosition:
            RetrieveData(position <= Top      ? goTop
                         : position >= Bottom ? goBottom
                         : position <= Middle ? goPageUp
                                              : goPageDown);
    }
    return true;
}

void TZelvarGrid::KeyDown(quint16& key, TShiftState shift) {
    const quint16 pressed = key;
    const int row = Row();
    TStrGrid::KeyDown(key, shift);
    if (key == pressed) return;  // moved nothing, or a handler took it
    if (pressed == Key::Up && row == FixedRows()) RetrieveData(goLineUp);
    if (pressed == Key::Down && row == RowCount() - 1) RetrieveData(goLineDown);
    if (pressed == Key::PageUp) RetrieveData(goPageUp);
    if (pressed == Key::PageDown) RetrieveData(goPageDown);
    if (pressed == Key::Home && shift.ctrl) RetrieveData(goTop);
    if (pressed == Key::End && shift.ctrl) RetrieveData(goBottom);
}

void TZelvarGrid::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    TStrGrid::MouseDown(button, shift, x, y);
    const Cell cell = MouseToCell(x, y);
    const bool onTitle = button == TMouseButton::Left && cell.row == 0 && cell.col >= FixedCols();
    if (!onTitle || !active_ || !source_ || source_->TableName.isEmpty() || StrColumns()->Count() == 0) return;
    const TStrColumn* const column = ColumnAt(cell.col);
    if (!column || column->DataField.isEmpty()) return Application().Beep();
    SetCol(cell.col);
    ShowZelEdit(x);
}

void TZelvarGrid::DblClick() {
    const RecordKey key = active_ ? keys_[size_t(Row())] : RecordKey();
    if (source_ && !key.empty()) {
        bool leads = true;
        OnLeadsToRecord(leads);
        if (!leads) return;
        {
            const QScopedValueRollback fromGrid(source_->FromGrid, true);
            source_->FindKey(key);
        }
        for (int row = FixedRows(); row < RowCount(); ++row)
            SetCells(0, row, row == Row() ? CurrentRowSign() : QString());
    }
    TStrGrid::DblClick();
}

// --- The source query ---

int TZelvarGrid::MarkCurrentRow() {
    int found = -1;
    if (active_ && source_ && (source_->State() == TDataSetState::Browse || source_->State() == TDataSetState::Edit)) {
        const RecordKey key = KeyOf(*source_, KeyFieldsOf(*source_));
        for (int row = FixedRows(); row < RowCount() && found < 0 && !key.empty(); ++row)
            if (IsSameKey(keys_[size_t(row)], key)) found = row;
    }
    for (int row = FixedRows(); row < RowCount(); ++row) SetCells(0, row, row == found ? CurrentRowSign() : QString());
    return found;
}

void TZelvarGrid::SourceRetrieveData(TFetchOperation operation, bool findKeyState) {
    if (!source_) return;
    if (IntegratedWithQuery) {
        if (!source_->Active()) return SetActive(false);
        if (!active_) {
            SetActive(true);
            if (ShowLastRecord)
                operation = foLast;
            else if (!source_->Found())
                operation = foFirst;
        }
    } else if (!active_ || !source_->Found()) {
        return;
    }
    if (findKeyState && operation == foFirst) operation = foNext;
    if (findKeyState && operation == foLast) operation = foPrior;
    if (operation == foFirst) RetrieveData(goTop);
    if (operation == foLast) RetrieveData(goBottom);
    if ((operation == foNext || operation == foPrior) && source_->Found() && MarkCurrentRow() < 0) SyncToSourceRecord();
}

void TZelvarGrid::SyncToSourceRecord() {
    if (FindRecord(KeyOf(*source_, KeyFieldsOf(*source_)))) RetrieveData(goFindKeyFirst);
}

// Only a query of one table can search for a key itself.
bool TZelvarGrid::FindRecord(const RecordKey& key) {
    if (!query_->TableName.isEmpty()) return query_->FindKey(key);
    const QStringList fields = KeyFieldsOf(*source_);
    for (query_->First(); !query_->Eof(); query_->Next())
        if (IsSameKey(KeyOf(*query_, fields), key)) return true;
    query_->First();
    return false;
}

void TZelvarGrid::SearchEditExit(TObject*) {
    const TStrColumn* const column = ColumnAt(int(ZelEdit()->Tag));
    ZelEdit()->SetVisible(false);
    const TField* const field = column ? query_->FindField(column->DataField) : nullptr;
    if (!active_ || !source_ || !field) return;
    const TitleSearch search{*source_, source_->TableName, SQLFilter.isEmpty() ? query_->GetFilter() : SQLFilter,
                             column->DataField, field->DataType};
    search.Find(ZelEdit()->Text());
}

#include "moc_zelvar_grid.cpp"
