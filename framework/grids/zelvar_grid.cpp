/*
 * Shows a query's records in a grid that holds just as many rows as fit, reading further records
 * when the user scrolls past an edge. SetActive opens the shown query, and RetrieveData then turns
 * a TGridOperation into query moves and row writes by way of Scroll, the Fill and MoveLine methods
 * and WriteRow. These share one rule: between operations the query rests just before the first
 * shown row or just behind the last, and atTop_ says which. keys_ holds the record key of each
 * written row, which links rows to the source query that the form edits. Events of that source
 * arrive in SourceRetrieveData, while clicks and title searches go the other way and move the
 * source.
 */
#include "framework/grids/zelvar_grid.h"

#include <QScopeGuard>
#include <QScopedValueRollback>
#include <QWheelEvent>

#include "framework/controls/zel_edit.h"
#include "framework/data/unsaved_input.h"
#include "framework/grids/grid_form.h"
#include "platform/controls/form.h"
#include "framework/grids/grid_column_ext.h"
#include "framework/grids/grid_queries.h"
#include "framework/grids/grid_query.h"
#include "framework/grids/grid_user_columns.h"
#include "platform/controls/application.h"
#include "platform/controls/screen.h"
#include "platform/data/dialect/select_parts.h"
#include "platform/runtime/string_list.h"

namespace {

const ClassRegistration<TZelvarGrid> registration;

constexpr int WheelStep = 120;
constexpr int LinesPerWheelStep = 3;

// Dots, spaces, commas and brackets fail this test, so a join, an alias or an expression such as
// "A + B" is not taken for a plain name. Empty text fails too.
bool IsIdentifier(const QString& text) {
    return !text.isEmpty() && std::ranges::all_of(text, [](QChar c) { return c.isLetterOrNumber() || c == u'_'; });
}

// The table of a SELECT that only lists columns of one table, including its key; empty for any other statement.
QString TableOfPlainSelect(const QString& sql, const QStringList& keys) {
    const auto parts = SplitSelect(sql);
    if (!parts || !parts->isListOfRows || !IsIdentifier(parts->tables) || keys.isEmpty()) return {};
    // With "*" the key columns must be among the selected ones, so they need no check. A written
    // list is compared in upper case, and a single entry that is not a bare name rejects the whole
    // statement.
    if (parts->columns == u"*") return parts->tables;
    QStringList columns;
    for (const QString& column : parts->columns.split(u',')) columns.append(UpperAscii(column.trimmed()));
    const auto isThere = [&](const QString& key) { return columns.contains(UpperAscii(key)); };
    return std::ranges::all_of(columns, IsIdentifier) && std::ranges::all_of(keys, isThere) ? parts->tables : QString();
}

// Moves the query by `distance` records, also from before the first or from behind the last one.
void MoveQuery(TXQuery& query, int distance) {
    // Stepping from before the first record onto it already uses up one step. With distance 5,
    // First() reaches record 1 and MoveBy(4) reaches record 5. The branch for Eof mirrors this
    // with Last().
    if (distance > 0 && query.Bof()) {
        query.First();
        --distance;
    } else if (distance < 0 && query.Eof()) {
        query.Last();
        ++distance;
    }
    query.MoveBy(distance);
}

// Without a table the query can't search for a key itself, so its records are compared one by one.
bool FindRecord(TXQuery& query, const QStringList& fields, const RecordKey& key) {
    // Either way a hit leaves the query on the record found, and callers go on reading from there.
    // After a failed scan the query stands at its end, so the caller has to position it again.
    if (!query.TableName.isEmpty()) return query.FindKey(key);
    for (query.First(); !query.Eof(); query.Next())
        if (IsSameKey(KeyOf(query, fields), key)) return true;
    return false;
}

}  // namespace

TZelvarGrid::TZelvarGrid(TComponent* owner)
    : TStrGrid(owner), sql_(std::make_unique<TStringList>()), queries_(std::make_unique<GridQueries>(*this)) {
    queries_->EventSink().RecordsRetrieved = {this, &TZelvarGrid::SourceRetrieveData};
    // A changed statement closes the grid but does not reopen it; the new text is taken over by
    // OpenQuery the next time the grid is activated.
    sql_->OnChange = [this](TObject*) {
        if (active_) SetActive(false);
    };
    OnZelEditExit() = TNotifyEvent(this, &TZelvarGrid::SearchEditExit);
    // The base grid gets just a horizontal scroll bar. The vertical one is driven by hand with
    // three positions, because the number of records is unknown.
    SetScrollBars(ssHorizontal);
    SetVertScroll(Top, Bottom, Top);
}

TZelvarGrid::~TZelvarGrid() = default;

bool TZelvarGrid::isImportData() const {
    // The result is false when the grid has no parent form or the form does not implement
    // IGridForm.
    const auto* const form = dynamic_cast<IGridForm*>(ParentForm());
    return form && form->ImportDataFlag();
}

QString TZelvarGrid::GridUniqName() const {
    const TForm* const form = ParentForm();
    // A grid named Grid1 on a form of class TfrmA gives "XGRID_TfrmA.Grid1"; without a form the
    // part before the dot is just "XGRID_".
    return u"XGRID_%1.%2"_s.arg(form ? form->ClassName() : QString(), Name());
}

void TZelvarGrid::SetSQL(TStrings* sql) {
    // Assigning an equal list could fire OnChange and close an open grid for nothing, so both
    // count and text are compared first.
    if (sql->Count() != sql_->Count() || sql->Text() != sql_->Text()) sql_->Assign(sql);
}

void TZelvarGrid::Loaded() {
    TStrGrid::Loaded();
    // The users' columns have to exist before the grid opens below, since opening decides from
    // them whether to extend the statement and fills their cells.
    ReadUserColumns();
    if (!queries_->Source()) IntegratedWithQuery = false;
    MenuItem()->SetEnabled(false);
    if (opensWhenLoaded_) SetActive(true);
}

// --- Queries ---

TXQuery* TZelvarGrid::GridQuery() const { return &queries_->OwnQuery(); }
IZelJastrel TZelvarGrid::GridCQuery() const { return queries_->Shown(); }
IZelJastrel TZelvarGrid::SourceGenericQuery() const { return queries_->Source(); }
TXQuery* TZelvarGrid::SourceQuery() const { return queries_->SourceQuery(); }
IZelJastrel TZelvarGrid::SourceCQuery() const { return queries_->SourceCQuery(); }
IZelJastrel TZelvarGrid::LocalCQuery() const { return queries_->LocalCQuery(); }

void TZelvarGrid::SetSourceQuery(TXQuery* query) {
    if (query == SourceQuery()) return;
    // Close() works on the query that is shown at that moment, so it must run before the switch.
    // Afterwards it would clear the rows but leave the old query open. The two setters below
    // depend on the same order.
    Close();
    queries_->SetSourceQuery(query);
}

void TZelvarGrid::SetSourceCQuery(IZelJastrel query) {
    if (query == SourceCQuery()) return;
    Close();
    queries_->SetSourceCQuery(std::move(query));
}

void TZelvarGrid::SetLocalCQuery(IZelJastrel query) {
    if (query == LocalCQuery()) return;
    Close();
    queries_->SetLocalCQuery(std::move(query));
}

void TZelvarGrid::SetQueryInternalAddr() {
    if (queries_->UsageCase() == ucSourceCQ) Close();  // Choose() makes a new clone, which is not open
    queries_->Choose();
}

// --- Opening ---

void TZelvarGrid::SetActive(bool active) {
    // While the form is loading, the wish is just noted, because columns and queries may not be
    // set up yet. Loaded() carries it out.
    if (IsLoading()) {
        opensWhenLoaded_ = active;
        return;
    }
    if (active == active_) return;
    active ? Open() : Close();
}

void TZelvarGrid::Open() {
    MenuItem()->SetEnabled(true);
    // The title takes row 0, so two rows are the least that leaves room for a record.
    if (RowCount() < 2) SetRowCount(2);
    if (FixedRows() == 0) SetFixedRows(1);
    if (ColCount() > 1) SetFixedCols(1);
    SetFixedColWidth(CurrentRowSign() + u"   "_s);
    queries_->UseCurrentSession();
    try {
        // During a resize Close() has left the query open, so going back to its first record is
        // enough and the statement is not sent again.
        resizing_ ? queries_->Shown()->Use()->First() : OpenQuery();
    } catch (const Exception& error) {
        RaiseOpeningFailed(error);
    }
    // This must come before RetrieveData, which returns at once for an inactive grid.
    active_ = true;
    RetrieveData(goTop);
    SelectCurrentRow();
}

void TZelvarGrid::OpenQuery() {
    const auto query = queries_->Shown()->Use();
    // The grid's own SQL wins over the text of the query. Without it, a query that still carries
    // the extended text of an earlier opening gets its original text back; otherwise the users'
    // columns would be added a second time.
    if (sql_->Count() > 0)
        query->SQL()->Assign(sql_.get());
    else if (!extendedSQL_.isEmpty() && query->SQL()->Text() == extendedSQL_)
        query->SQL()->SetText(originalSQL_);
    originalSQL_ = query->SQL()->Text().trimmed();
    // A local query is opened with the settings its owner gave it; neither source settings nor
    // paging are applied.
    if (queries_->UsageCase() != ucLocalCQ) {
        if (const IZelJastrel source = queries_->Source()) CopySourceSettings(*query, source->Query(), Name());
        SetUpPaging(*query);
    }
    query->Open();
}

// A plain list of one table is read page by page in the order of its key, however many rows it has. Other statements
// are sent once, and their rows are fetched in packets as they are needed.
void TZelvarGrid::SetUpPaging(TXQuery& query) {
    // FillUpwards and MoveLineUp call Prior(), so the query must be able to move backwards.
    query.SetUniDirectional(false);
    // The QPointer becomes null when the grid is destroyed, so a query that lives longer finds a
    // handler that does nothing.
    query.OnGridSQLGenereted = [self = QPointer(this)](TXQuery* sender, QString& sql) {
        if (self) self->GridSQLGenerated(sender, sql);
    };
    const bool hasSource = queries_->Source() != nullptr;
    // A table name that is already set is kept. Otherwise it is derived from the statement and the
    // key fields; without a source there are no key fields, so the name stays empty and the
    // statement is sent once.
    if (hasSource && !query.TableName.isEmpty()) return;
    query.TableName = hasSource ? TableOfPlainSelect(originalSQL_, KeyFieldsOf(query)) : QString();
    if (!query.TableName.isEmpty()) {
        query.SetOptions(xqoSelectedFields, true);
    } else if (HasUserColumns()) {
        // This covers statements that are sent once. For paged ones GridSQLGenerated adds the
        // users' columns to each page instead. The extended text is read back from the query, so
        // that OpenQuery later compares it in the form in which the list returns it.
        query.SQL()->SetText(userColumns_->UpdateSQLText(originalSQL_));
        extendedSQL_ = query.SQL()->Text();
    }
}

void TZelvarGrid::Close() {
    if (!active_) return;
    for (int row = FixedRows(); row < RowCount(); ++row) ClearRow(row);
    keys_.clear();
    active_ = false;
    // How many records the next opening brings is unknown. If this stayed false, RetrieveData
    // would just mark a row and leave the grid empty.
    multiPage_ = true;
    // During a resize the query stays open for Open() to rewind.
    if (const IZelJastrel shown = queries_->Shown(); !resizing_ && shown->HasQuery()) shown->Use()->Close();
}

// --- Users' own columns ---

void TZelvarGrid::ReadUserColumns() {
    if (!ProductHasUserColumns() || !CustomColumnsEnabled()) return;
    userColumns_ = std::make_unique<TGridColumnExtManager>(this);
    // Both handlers are in place before FillGridExtColumns runs, so that the columns it finds, or
    // an error, can reach the grid.
    userColumns_->OnCustomColumnsCreate = [this](TGridColumnExtManager& manager) { AddUserColumns(manager); };
    userColumns_->OnCustomColumnsException = [this](TGridColumnExtManager&, const Exception&) { RemoveUserColumns(); };
    userColumns_->FillGridExtColumns();
}

// Columns that the database has refused are not tried again for each page. Holding Ctrl leaves the users' columns out
// only while the form opens, not later, when Ctrl+End is pressed.
bool TZelvarGrid::HasUserColumns() const {
    for (int i = 0; i < StrColumns()->Count(); ++i)
        if (StrColumns()->Item(i)->Extended()) return userColumns_ && (active_ || CustomColumnsEnabled());
    return false;
}

void TZelvarGrid::AddUserColumns(TGridColumnExtManager& manager) {
    const int count = manager.GridColumnExtList.Count();
    SetColCount(ColCount() + count);
    for (int i = 0; i < count; ++i) {
        TStrColumn& definition = *StrColumns()->Add();
        DescribeUserColumn(definition, manager.GridColumnExtList[i]);
        if (definition.ZDSType != zdstNone) definition.SetAlignment(taRightJustify);
    }
    RefreshColumnsZDSValues();
}

void TZelvarGrid::RemoveUserColumns() {
    // Runs backwards because a deletion shifts the later items down; counting upwards would skip
    // the item after each deleted one.
    for (int i = StrColumns()->Count() - 1; i >= 0; --i) {
        if (!StrColumns()->Item(i)->Extended()) continue;
        StrColumns()->Delete(i);
        SetColCount(ColCount() - 1);
    }
}

// Only the window of the look-ups lets users add columns to this kind of grid.
void TZelvarGrid::PreparePopupMenu(TPopupMenu& menu) {
    TStrGrid::PreparePopupMenu(menu);
    const bool isLookup = Owner() && Owner()->ClassName() == u"TfrmRehItem";
    // The lambda reads originalSQL_ when it is called, not when the menu is built, so it returns
    // the statement of the latest page.
    if (isLookup && ProductHasUserColumns() && CustomColumnsEnabled())
        OfferColumnWizard(menu, *this, [this] { return originalSQL_; });
}

// Adds the users' columns to the statement of a page. Its first and last lines limit the rows and must stay, otherwise
// each page would read the whole table.
void TZelvarGrid::GridSQLGenerated(TXQuery*, QString& sql) {
    QStringList lines = sql.split(u"\r\n"_s);
    // For the lines "SET ROWCOUNT 10", "SELECT ..." and "SET ROWCOUNT 0", the first and last are
    // set aside, the SELECT is extended, and the three are joined again in the same order.
    const bool isLimited = lines.first().contains(u"SET ROWCOUNT");
    const QString limit = isLimited ? lines.takeFirst() : QString();
    const QString end = isLimited ? lines.takeLast() : QString();
    // originalSQL_ is updated even when there are no users' columns, because OriginalQuerySQL()
    // and the column wizard read it. The lock hint is cut from this copy; `sql` itself stays as it
    // came unless it is rebuilt below.
    originalSQL_ = lines.join(u"\r\n"_s);
    const QString hint = u"With(NoLock) "_s;
    if (const qsizetype at = originalSQL_.indexOf(hint); at >= 0) originalSQL_.remove(at, hint.size());
    if (!HasUserColumns()) return;
    sql = userColumns_->UpdateSQLText(originalSQL_);
    if (isLimited) sql = limit + u"\r\n"_s + sql + u"\r\n"_s + end;
}

// --- Rows ---

void TZelvarGrid::RetrieveData(TGridOperation GridOperation) {
    if (!active_) return;
    // All records are already in the rows, so there is nothing to scroll. Code that needs the rows
    // read again, such as ForEachRecord, has to set multiPage_ to true first.
    if (!multiPage_) {
        MarkCurrentRow();
        return;
    }
    // With LeftCol 4 and three visible columns, columns 4 to 6 are kept and any other selection
    // moves to 4. The minimum of 1 keeps LeftCol itself valid when no column counts as visible.
    if (Col() < LeftCol() || Col() >= LeftCol() + std::max(VisibleColCount(), 1)) SetCol(LeftCol());
    // Runs after success and after failure alike. Without it an exception from the query would
    // leave cell drawing switched off and the scroll bar at a stale position.
    const auto finish = [this](ScrollBarPosition position) {
        SetVertScroll(Top, Bottom, position);
        const int found = MarkCurrentRow();
        SetDrawCellEnter(true);
        return found;
    };
    SetDrawCellEnter(false);
    ScrollBarPosition position = Middle;
    try {
        position = Scroll(GridOperation);
    } catch (...) {
        finish(Middle);
        throw;
    }
    const int found = finish(position);
    // The record searched for is not necessarily in the first row: near the end of the data
    // FillDownwards shows the last full page instead, so the row is taken from the marking.
    if (GridOperation == goFindKeyFirst && found >= 0) SetRow(found);
    OnAfterScroll(this);
}

TZelvarGrid::ScrollBarPosition TZelvarGrid::Scroll(TGridOperation operation) {
    // The result is where the scroll bar belongs. Fill and line methods call back into Scroll when
    // they hit an end of the data. This ends because filling for goTop does not go on to another
    // operation.
    switch (operation) {
        case goLineUp: return MoveLineUp();
        case goLineDown: return MoveLineDown();
        case goPageUp: MoveQueryBeforeRows(); return FillUpwards();
        case goPageDown: MoveQueryBehindRows(); return FillDownwards(operation);
        case goBottom:
            queries_->Shown()->Use()->Last();
            SetRow(RowCount() - 1);
            FillUpwards();
            // If all records fit, FillUpwards has run into the start and refilled from the top,
            // which clears multiPage_.
            return multiPage_ ? Bottom : Top;
        // goTop rewinds first, while goFindKeyFirst starts at the record on which the search has
        // left the query.
        case goTop: queries_->Shown()->Use()->First(); [[fallthrough]];
        case goFindKeyFirst: SetRow(FixedRows()); return FillDownwards(operation);
    }
    return Middle;
}

TZelvarGrid::ScrollBarPosition TZelvarGrid::MoveLineUp() {
    // Inside the grid just the selection moves; the query is needed only when the first row is
    // already selected.
    if (Row() > FixedRows()) {
        SetRow(Row() - 1);
        return Middle;
    }
    const IZelJastrel query = queries_->Shown();
    MoveQueryBeforeRows();
    if (query->Query().Bof()) return Scroll(goTop);
    // Copies from the bottom up so that no row is overwritten before it has been copied: with rows
    // 1 to 3, row 2 goes to 3, then 1 to 2. Row 1 is then free for the new record.
    for (int row = RowCount() - 1; row > FixedRows(); --row) CopyLine(row - 1, row);
    WriteRow(FixedRows());
    // Steps off the record just written, so that the query is before the first shown row again, as
    // atTop_ states.
    query->Use()->Prior();
    return Middle;
}

TZelvarGrid::ScrollBarPosition TZelvarGrid::MoveLineDown() {
    const int last = RowCount() - 1;
    if (Row() < last) {
        SetRow(Row() + 1);
        return Middle;
    }
    const IZelJastrel query = queries_->Shown();
    MoveQueryBehindRows();
    if (query->Query().Eof()) return Scroll(goBottom);
    // Here the copying runs from the top, because each row takes the text of the one below it. The
    // Next() after writing puts the query behind the last row again.
    for (int row = FixedRows(); row < last; ++row) CopyLine(row + 1, row);
    WriteRow(last);
    query->Use()->Next();
    return Middle;
}

TZelvarGrid::ScrollBarPosition TZelvarGrid::FillUpwards() {
    const IZelJastrel query = queries_->Shown();
    // Meeting the start of the data leaves a mix of new and old rows, so the page is filled again
    // from the top. With ten rows showing records 4 to 13, a page up writes records 3, 2 and 1
    // into the lowest rows, then goTop shows 1 to 10.
    for (int row = RowCount() - 1; row >= FixedRows() && !query->Query().Bof(); --row) {
        WriteRow(row);
        query->Use()->Prior();
    }
    atTop_ = true;
    return query->Query().Bof() ? Scroll(goTop) : Middle;
}

TZelvarGrid::ScrollBarPosition TZelvarGrid::FillDownwards(TGridOperation operation) {
    const IZelJastrel query = queries_->Shown();
    int row = FixedRows();
    for (; row < RowCount() && !query->Query().Eof(); ++row) {
        WriteRow(row);
        query->Use()->Next();
    }
    atTop_ = false;
    if (!query->Query().Eof()) return operation == goTop ? Top : Middle;
    // Running out of records on a page down or a search shows the last full page instead of a
    // partly filled one.
    if (operation != goTop) return Scroll(goBottom);
    // Other users may have deleted records, so the remaining rows may still show old ones.
    for (; row < RowCount(); ++row) {
        ClearRow(row);
        keys_.erase(row);
    }
    // The end was reached in one pass from the first record, so all records are shown and later
    // scrolling needs no query.
    multiPage_ = false;
    return Top;
}

void TZelvarGrid::MoveQueryBeforeRows() {
    // With ten rows showing records 21 to 30 the query rests on 31; moving by -11 puts it on 20,
    // the record before the first row. If 30 is the last record, the query is at Eof, and
    // MoveQuery counts the step back onto 30 as one of the eleven.
    if (!atTop_) MoveQuery(*queries_->Shown()->Use(), -(DataRowCount() + 1));
    atTop_ = true;
}
void TZelvarGrid::MoveQueryBehindRows() {
    // The opposite way: from record 20, eleven steps lead to 31, the record behind the last of the
    // ten rows.
    if (atTop_) MoveQuery(*queries_->Shown()->Use(), DataRowCount() + 1);
    atTop_ = false;
}

void TZelvarGrid::WriteRow(int row) {
    WriteCells(row);
    const IZelJastrel source = queries_->Source();
    // The key fields are those of the source, but their values come from the shown query. Without
    // a source an empty key is still stored, because MarkCurrentRow offers just the rows in keys_
    // to IsCurrentRow.
    keys_[row] = source ? KeyOf(*queries_->Shown()->Use(), KeyFieldsOf(source->Query())) : RecordKey();
    // Called last, so that the handler finds the cells and the key of the new record in place.
    OnWriteData(row);
}

void TZelvarGrid::ForEachRecord(const std::function<bool(int row)>& visit) {
    if (!active_) return;
    const int current = Row();
    // Copied before the loop, which uses the first data row as its buffer and overwrites its texts
    // and its key with each record.
    const RecordKey first = keys_[FixedRows()];
    SetDrawCellEnter(false);
    // A guard, because `visit` or the query may throw and drawing must be switched on again.
    const auto draws = qScopeGuard([this] { SetDrawCellEnter(true); });
    {
        const auto query = queries_->Shown()->Use();
        for (query->First(); !query->Eof(); query->Next()) {
            WriteRow(FixedRows());
            if (!visit(FixedRows())) break;
        }
    }
    // Scrolls back to the rows that the user saw before.
    const IZelJastrel source = queries_->Source();
    // The exchange comes first so that multiPage_ becomes true in any case; otherwise RetrieveData
    // would skip reading and leave the buffer's text in the first row. If the old value was false,
    // the rows were the only page and goTop brings them back without a search.
    const bool isFound = std::exchange(multiPage_, true) && source && !first.empty() &&
                         FindRecord(*queries_->Shown()->Use(), KeyFieldsOf(source->Query()), first);
    RetrieveData(isFound ? goFindKeyFirst : goTop);
    SetRow(current);
}

void TZelvarGrid::WriteCells(int row) {
    const auto query = queries_->Shown()->Use();
    for (int col = FixedCols(); col < ColCount(); ++col) {
        const TStrColumn* const column = ColumnAt(col);
        const int index = col - FixedCols();
        // Once columns are defined, a grid column without a definition ends the row. With none
        // defined, fields are shown in their own order: with one fixed column, grid column 1 shows
        // field 0.
        if (!column && (StrColumns()->Count() > 0 || index >= query->FieldCount())) break;
        const TField* const field = column ? query->FindField(column->DataField) : query->Field(index);
        // The cell keeps its text when the query lacks the field.
        if (!field) continue;
        try {
            SetCells(col, row, GridCellText(*field, column));
        } catch (const Exception&) {
            SetCells(col, row, {});  // the old text belongs to another record
        }
    }
}

void TZelvarGrid::CopyLine(int from, int to) {
    CopyRow(from, to);
    // The key moves along with the texts, otherwise the current record would be marked in the
    // wrong row after scrolling.
    keys_[to] = keys_[from];
}

QSize TZelvarGrid::PreferredSize() const {
    constexpr int rows = 8;
    constexpr int minWidth = 346, maxWidth = 480;
    int width = 0;  // grids side by side share the width in proportion to their columns
    for (int i = 0; i < StrColumns()->Count(); ++i) width += StrColumns()->Item(i)->Width();
    // Columns that add up to 300 give a width of 346, and 600 gives 480. The height is that of
    // eight rows.
    return QSize(std::clamp(width, minWidth, maxWidth), rows * (DefaultRowHeight() + GridLineWidth()));
}

// The horizontal scroll bar may have appeared or gone, which changes how many rows fit.
void TZelvarGrid::ColWidthsChanged() {
    TStrGrid::ColWidthsChanged();
    // FitRowCount reopens the grid, and Open sets the width of the fixed column. The check of
    // resizing_ keeps that from starting another fit inside the running one.
    if (WMSizeEnabled && !IsLoading() && !resizing_) FitRowCount();
}

void TZelvarGrid::FitRowCount() {
    // With a height of 205, rows of 20 and lines of 1, the result is 205 / 21 = 9 rows. The title
    // and one record are kept however low the grid is.
    const int fitting = std::max(ClientHeight() / (DefaultRowHeight() + GridLineWidth()), 2);
    if (fitting == RowCount()) return;
    // Makes Close and Open below keep the query open and just rewind it. The old value returns on
    // every way out, also after an exception.
    const QScopedValueRollback resizing(resizing_, true);
    const bool wasActive = active_;
    SetActive(false);
    SetRowCount(fitting);
    SetFixedRows(1);
    SetActive(wasActive);
    if (!wasActive) return;
    if (IntegratedWithQuery) SourceRetrieveData(ShowLastRecord ? foLast : foFirst, false);
    if (MarkCurrentRow() < 0) SyncToSourceRecord();  // scrolls back to the form's record
}

// --- Keys and mouse ---

bool TZelvarGrid::HandleWidgetEvent(QEvent& event) {
    if (event.type() == QEvent::Wheel) {
        // A step of 120 gives three lines, and 60 gives one, since the division drops the rest; 30
        // gives none. Positive values scroll up.
        const int steps = static_cast<QWheelEvent&>(event).angleDelta().y() * LinesPerWheelStep / WheelStep;
        for (int i = 0; i < std::abs(steps); ++i) {
            // Checked anew for each line, because the selection may reach the edge in the middle
            // of a turn and the rows must scroll from then on.
            const bool atEdge = Row() == (steps > 0 ? FixedRows() : RowCount() - 1);
            atEdge ? RetrieveData(steps > 0 ? goLineUp : goLineDown) : SetRow(Row() + (steps > 0 ? -1 : 1));
        }
        return true;
    }
    const bool handled = TStrGrid::HandleWidgetEvent(event);
    // Done after the base class has handled the event, so that the fit uses the grid's new size.
    if (event.type() == QEvent::Resize && WMSizeEnabled && !IsLoading()) FitRowCount();
    return handled;
}

// When the grid loses the focus, it selects the form's record again, because what is typed next goes there.
void TZelvarGrid::DoExit() {
    TStrGrid::DoExit();
    if (active_) SelectCurrentRow();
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
            // The thumb rests at 0, 500 or 1000, so just the direction of a drag counts: dropped
            // at 400 it pages up, at 600 down. Dropping it at either end jumps to the first or
            // last records.
            RetrieveData(position <= Top      ? goTop
                         : position >= Bottom ? goBottom
                         : position <= Middle ? goPageUp
                                              : goPageDown);
    }
    return true;
}

void TZelvarGrid::KeyDown(quint16& key, TShiftState shift) {
    // Key and row are saved because the base class may change both. Testing the new row instead
    // would make one press of Up move the selection to the first row and scroll as well.
    const quint16 pressed = key;
    const int row = Row();
    TStrGrid::KeyDown(key, shift);
    if (key == pressed) return;  // the grid did not use this key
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
    const IZelJastrel source = queries_->Source();
    // The search needs the table name of the source, so without one a click on a title does
    // nothing more. A title whose column cannot be searched beeps instead.
    if (!onTitle || !active_ || !source || source->Query().TableName.isEmpty() || StrColumns()->Count() == 0) return;
    const TStrColumn* const column = ColumnAt(cell.col);
    if (!column || column->DataField.isEmpty() || column->Extended()) return Application().Beep();
    SetCol(cell.col);
    // Leaving this edit field starts the search, in SearchEditExit.
    ShowZelEdit(x);
}

// The handler of the form decides whether another record may be shown. Without one, the user is asked if there is
// unsaved input.
bool TZelvarGrid::MayShowRecordInForm(TXQuery& source) {
    if (!OnBeforeShowRecord) return MayLeaveRecord(source);
    // A handler that does not touch the argument thereby agrees.
    bool leads = true;
    OnBeforeShowRecord(leads);
    return leads;
}

bool TZelvarGrid::ShowChosenRecordInForm() {
    const IZelJastrel source = queries_->Source();
    const RecordKey key = active_ && source ? keys_[Row()] : RecordKey();
    // An empty row, a grid without a source and the record already in the form count as success,
    // so a double click goes on in these cases.
    if (key.empty() || IsSameKey(key, SourceKey())) return true;
    const auto query = source->Use();
    bool leads = MayShowRecordInForm(*query);
    if (leads) {
        // FromGrid is set just for the duration of the search, and is put back even if FindKey
        // throws.
        const QScopedValueRollback fromGrid(query->FromGrid, true);
        leads = query->FindKey(key);
    }
    // After a refusal this takes the selection back to the record that the form still shows.
    SelectCurrentRow();
    return leads;
}

// Showing the record may move the focus to a field of the form, so the grid takes it back.
void TZelvarGrid::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
    TStrGrid::MouseUp(button, shift, x, y);
    if (button != TMouseButton::Left || !Focused()) return;
    ShowChosenRecordInForm();
    if (!Focused()) SetFocus();
}

void TZelvarGrid::DblClick() {
    if (ShowChosenRecordInForm()) TStrGrid::DblClick();
}

// --- The source query ---

RecordKey TZelvarGrid::SourceKey() const {
    const IZelJastrel source = queries_->Source();
    if (!source) return {};
    const auto query = source->Use();
    // A record that is still being inserted yields an empty key, so no row is marked for it.
    const bool isStored = query->State() == TDataSetState::Browse || query->State() == TDataSetState::Edit;
    return isStored ? KeyOf(*query, KeyFieldsOf(*query)) : RecordKey();
}

int TZelvarGrid::MarkCurrentRow() {
    const RecordKey key = SourceKey();
    const auto found = std::ranges::find_if(keys_, [&](const auto& row) {
        // Rows beyond the present row count are skipped. IsCurrentRow, when set, replaces the
        // comparison of keys altogether. If no row matches, the result is -1, and the sign is then
        // removed from all rows.
        if (row.first >= RowCount()) return false;
        return IsCurrentRow ? IsCurrentRow(row.first) : !key.empty() && IsSameKey(row.second, key);
    });
    const int row = found == keys_.end() ? -1 : found->first;
    ShowCurrentRowSignAt(row);
    return row;
}

void TZelvarGrid::SelectCurrentRow() {
    if (const int row = MarkCurrentRow(); row >= 0) SetRow(row);
}

void TZelvarGrid::ShowCurrentRowSignAt(int row) {
    if (FixedCols() == 0) return;  // without a fixed column there is no place for the sign
    for (int i = FixedRows(); i < RowCount(); ++i) SetCells(0, i, i == row ? CurrentRowSign() : QString());
}

void TZelvarGrid::SourceRetrieveData(TFetchOperation operation, bool findKeyState) {
    const IZelJastrel followed = queries_->Source();
    if (!followed) return;
    const TXQuery& source = followed->Query();
    if (IntegratedWithQuery) {
        // An integrated grid closes along with its source and, below, opens with it. One that is
        // not integrated ignores the event unless it is open and the source has found a record.
        if (!source.Active()) return SetActive(false);
        if (!active_) {
            SetActive(true);
            if (ShowLastRecord)
                operation = foLast;
            else if (!source.Found())
                operation = foFirst;
        }
    } else if (!active_ || !source.Found()) {
        return;
    }
    // After a search by key, first and last are treated like next and prior: the grid scrolls only
    // if the record is not among its rows, instead of jumping to an end.
    if (findKeyState && operation == foFirst) operation = foNext;
    if (findKeyState && operation == foLast) operation = foPrior;
    if (operation == foFirst) RetrieveData(goTop);
    if (operation == foLast) RetrieveData(goBottom);
    if ((operation == foNext || operation == foPrior) && MarkCurrentRow() < 0) SyncToSourceRecord();
    SelectCurrentRow();
}

void TZelvarGrid::SyncToSourceRecord() {
    const RecordKey key = SourceKey();
    // When all records are shown, a search could not bring up a missing one, so it is skipped.
    if (key.empty() || !queries_->Source()->Query().Found() || !multiPage_) return;
    const QStringList fields = KeyFieldsOf(queries_->Source()->Query());
    const bool isFound = FindRecord(*queries_->Shown()->Use(), fields, key);
    // The search has moved the query away from the shown rows, so they are read again.
    RetrieveData(isFound ? goFindKeyFirst : goTop);
}

void TZelvarGrid::SearchEditExit(TObject*) {
    // The Tag of the edit field holds the grid column that is searched.
    const TStrColumn* const column = ColumnAt(int(ZelEdit()->Tag));
    ZelEdit()->SetVisible(false);
    const IZelJastrel source = queries_->Source();
    if (!active_ || !source || !column) return;
    const TXQuery& shown = queries_->Shown()->Query();
    const TField* const field = shown.FindField(column->DataField);
    if (!field) return;
    const auto query = source->Use();
    // The grid's own SQLFilter takes precedence; if it is blank, the filter of the shown query
    // applies.
    const ColumnSearch search{*query, query->TableName, SQLFilter.trimmed().isEmpty() ? shown.GetFilter() : SQLFilter,
                              column->DataField, field->DataType};
    const QString text = ZelEdit()->Text();
    // The two callbacks let the search look through the grid's records and ask whether the form
    // may leave its present record.
    search.Find(
        text, [&] { return FindInGrid(int(ZelEdit()->Tag), text); }, [&] { return MayShowRecordInForm(*query); });
    SelectCurrentRow();
}

RecordKey TZelvarGrid::FindInGrid(int col, const QString& text) {
    const BusyCursor busy;
    const QString wanted = LowerTurkish(text.trimmed());
    RecordKey found;
    ForEachRecord([&](int row) {
        // Compares the text as the cell shows it, in lower case by Turkish rules, and accepts a
        // match anywhere in it. The first match ends the walk, because `found` is then no longer
        // empty; with no match the caller gets an empty key. Blank input is contained in any text,
        // so it matches the first record.
        if (LowerTurkish(Cells(col, row)).contains(wanted)) found = keys_[row];
        return found.empty();
    });
    return found;
}

#include "moc_zelvar_grid.cpp"
