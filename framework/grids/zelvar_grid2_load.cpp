// How the rows of a grid's statement come into its view.

#include <QRegularExpression>

#include "framework/data/connection_helpers.h"
#include "framework/foundation/sql_text.h"
#include "framework/data/row_fetcher.h"
#include "framework/grids/grid_form.h"
#include "platform/controls/form.h"
#include "framework/foundation/command_switches.h"
#include "framework/grids/grid_column_ext.h"
#include "framework/grids/grid_queries.h"
#include "framework/grids/grid_query.h"
#include "framework/grids/zelvar_grid2.h"
#include "platform/components/messages.h"
#include "platform/data/dialect/select_parts.h"
#include "platform/runtime/handles.h"
#include "platform/runtime/string_list.h"

namespace {

constexpr int FirstPacketRowCount = 250;
constexpr int MaxRowsForBestFit = 1000;  // with fewer rows the columns are sized after a load

// Uncommitted changes and temporary tables can be read only on the connection that made them.
bool NeedsFormsConnection(const TXQuery& login, const QString& statement) {
    // A # inside a quoted text counts too; that merely makes the load run while the user waits.
    return login.DataBase()->InTransaction() || statement.contains(u'#');
}

void AppendAllRows(TcxGridTableView& view, RowReader& reader) {
    const ViewUpdate update(view);
    // The limit is out of reach on purpose: the end comes when Read returns false.
    view.AppendRecords(INT_MAX, [&](std::vector<Variant>& record) { return reader.Read(record); });
}

}  // namespace

void TZelvarGrid2::RetrieveData(int FetchRecCount) {
    const auto* const form = dynamic_cast<IGridForm*>(ParentForm());
    // If the form isn't ready yet, nothing is lost for a main grid: the handler from
    // LoadWhenFormIsReady posts WMPopulateGrid later.
    if (!active_ || (AsyncBinding && form && !form->ZelFormIsReady())) return;
    if (!PartialDataLoading || !columnsMade_) InitGridColumns();
    // Tested after InitGridColumns, because its first run may restore this switch from the stored
    // layout.
    if (!DataLoadEnable) return;
    StopFetching();
    loadWatch_.Start();
    hasRowsOfLoad_ = false;
    maxRows_ = FetchRecCount;
    // Has to be read before ClearAllLines removes the record.
    focusedKey_ = UseDataKeyField ? KeyOfRecord(View()->FocusedRecord()) : KeyTexts();
    if (!PartialDataLoading) ClearAllLines();  // or the old rows would stay if the statement fails
    statement_ = Statement();

    const IZelJastrel source = queries_->Source();
    // Held until the method ends, because login may refer to this same query.
    const auto session = (source ? source : queries_->Shown())->Use();
    TXQuery& login = Login();
    // Details are read at once even if the main rows then come in the background.
    if (DetailView()) ReadDetails(login);
    loadsAsync_ = AsyncBinding && !NeedsFormsConnection(login, statement_);
    loadsAsync_ ? StartFetching(login, FetchRecCount) : ReadAtOnce(login, FetchRecCount);
}

// A query whose connection the statement can use.
TXQuery& TZelvarGrid2::Login() {
    const IZelJastrel source = queries_->Source();
    TXQuery& query = (source ? source : queries_->Shown())->Query();
    if (query.DataBase()) return query;
    if (!ownLogin_) ownLogin_ = std::make_unique<TXQuery>(nullptr);
    // The settings are copied at each call, but the connection is opened just once and then reused
    // until ChangeQueries drops it.
    CopyConnectionSettings(*ownLogin_, query);
    if (!ownLogin_->Active()) ownLogin_->OpenForTestConnection();
    return *ownLogin_;
}

QString TZelvarGrid2::Statement() {
    // Kept without the replaced star and the users' columns, because the column wizard starts from
    // this text.
    originalSQL_ = sql_->Text().trimmed();
    const QString statement = RemoveWildCharFromQuery ? ReplaceStarByColumns(originalSQL_) : originalSQL_;
    const bool extends = userColumns_ && userColumns_->GridColumnExtList.Count() > 0 && CustomColumnsEnabled();
    return extends ? userColumns_->UpdateSQLText(statement) : statement;
}

// Leaves the * of COUNT(*) and of a multiplication.
QString TZelvarGrid2::ReplaceStarByColumns(const QString& statement) const {
    // Matches a star before a comma or at the end of the column list. With the fields ID and NAME,
    // "*, QTY*PRICE, COUNT(*) C" becomes "ID,NAME, QTY*PRICE, COUNT(*) C".
    static const QRegularExpression star(uR"(\*(?=\s*(,|$)))"_s);
    QStringList fields;
    for (int i = 0; i < StrColumns()->Count(); ++i) {
        const TStrColumn2& definition = *StrColumns()->Item(i);
        if (definition.Level == 0 && !definition.Extended() && !definition.DataField.isEmpty())
            fields.append(UpperAscii(definition.DataField));
    }
    const auto parts = SplitSelect(statement);
    // A statement that can't be split, or a grid without usable definitions, keeps its star.
    if (!parts || fields.isEmpty()) return statement;
    const QString columns = QString(parts->columns).replace(star, fields.join(u','));
    return QString(statement).replace(statement.indexOf(parts->columns), parts->columns.size(), columns);
}

QString TZelvarGrid2::PrepareStatement(const QString& statement) const {
    const TXQuery& query = queries_->OwnQuery();
    // The main rows, the details and the reading of an inserted record all pass through here, so
    // they are adapted to the database in the same way.
    return PrepareSQLText(query.IsItWorkPlace(), query.DataBaseType(), UpperCaseSQLOutsideQuotes(statement));
}

// --- Loading while the user waits ---

void TZelvarGrid2::OpenReader(RowReader& reader, TXQuery& login, const QString& statement) const {
    reader.Set_xqADOConnection(login.DataBase());
    reader.SQL().SetText(PrepareStatement(statement));
    reader.ZelvarOpen();
}

void TZelvarGrid2::ReadDetails(TXQuery& login) {
    TcxGridTableView& details = *DetailView();
    details.MasterKeyFieldNames = MD_MasterKeyFieldNames;
    details.DetailKeyFieldNames = MD_DetailKeyFieldNames;
    // Details of an earlier load would otherwise stay under the new records.
    if (MD_DetailSQL.isEmpty()) return details.ClearRecords();
    RowReader reader;
    OpenReader(reader, login, MD_DetailSQL);
    details.BindFields(reader.FieldDefs);
    AppendAllRows(details, reader);
}

void TZelvarGrid2::ReadAtOnce(TXQuery& login, int maxRows) {
    RowReader reader;
    reader.MaxRecords = maxRows;
    OpenReader(reader, login, statement_);
    PrepareViewForRows(reader.FieldDefs);
    AppendAllRows(*View(), reader);
    // Once rows have been shown, later loads run at once and WndProc ignores WMPopulateGrid, until
    // something sets AsyncBinding again.
    if (RowCount() > 0) AsyncBinding = false;
    FinishLoading();
}

// --- Loading in the background ---

void TZelvarGrid2::StartFetching(TXQuery& login, int maxRows) {
    // The callback holds the window handle instead of the grid and does nothing but post, so the
    // rows are taken where the grid handles its messages.
    fetcher_ = std::make_unique<RowFetcher>(
        login, RowFetcher::Request{PrepareStatement(statement_), maxRows, FirstPacketRowCount},
        [grid = HandleOf(this)] { PostTo(grid, WMRowsArrived); });
    fetcher_->Start();
}

// Appends the next packet of rows. Returns false when none has arrived.
bool TZelvarGrid2::AppendNextPacket() {
    std::optional<RowFetcher::Packet> packet;
    try {
        if (fetcher_) packet = fetcher_->Take();
    } catch (const Exception& error) {
        // The fetcher is removed before the error is raised, so the grid no longer counts as
        // loading when the message appears.
        StopFetching();
        RaiseOpeningFailed(error);
    }
    // Normal for a message left over from a stopped load, or when WaitForRows has already taken
    // the packet.
    if (!packet) return false;
    const bool isFirst = !hasRowsOfLoad_;
    if (isFirst) PrepareViewForRows(packet->fields);
    View()->SetGridMode(true);
    int next = 0;
    View()->AppendRecords(packet->rows.Count(), [&](std::vector<Variant>& record) {
        record.resize(size_t(packet->rows.Columns()));
        for (size_t i = 0; i < record.size(); ++i) record[i] = packet->rows.Value(next, int(i));
        ++next;
        return true;
    });
    if (isFirst && RowCount() > 0) AsyncBinding = false;
    // The steps above may have led to a stop of the load, so fetcher_ is tested again before it is
    // used below.
    if (packet->isLast || !fetcher_) {
        FinishLoading();
        return true;
    }
    // With 250 rows shown and a fetched count of 1000 this gives 25. The product is 64 bits wide
    // because an int would overflow above some 21 million rows.
    ShowGridMetrics(u"Percent complete: %1%"_s.arg(qint64(RowCount()) * 100 / fetcher_->FetchedCount()));
    // Lets the user work with the first rows; FinishLoading does both steps again, since the
    // wanted record may be in a later packet.
    if (isFirst) {
        FocusAfterLoad();
        HandleScroll();
    }
    return true;
}

void TZelvarGrid2::WaitForRows() {
    WaitUntil([this] {
        // Takes all packets that are ready; the wait ends when the last one, or an error, has
        // removed the fetcher.
        while (AppendNextPacket()) {
        }
        return !fetcher_;
    });
}

void TZelvarGrid2::StopFetching() {
    // fetcher_ is emptied before Stop is called, so code that runs meanwhile already sees no load.
    if (const std::unique_ptr<RowFetcher> fetcher = std::move(fetcher_)) fetcher->Stop();
    if (!IsDestroying()) View()->SetGridMode(false);
}

// --- Steps of both ways of loading ---

void TZelvarGrid2::PrepareViewForRows(const TFieldDefs& fields) {
    hasRowsOfLoad_ = true;
    // The numbers in it belong to the records of the load before.
    written_.clear();
    // Must come before BindColumnsToFields, which looks up its types in the view's fields.
    View()->BindFields(fields);
    if (UseDataKeyField) View()->KeyFieldNames = UpperAscii(KeyFields().join(u';'));
    if (columnsBound_) return;
    BindColumnsToFields();
    if (SaveLayoutEnable) LoadLayoutGrid();
}

// Does nothing when the user has selected a row meanwhile.
void TZelvarGrid2::FocusAfterLoad() {
    if (View()->FirstSelected() >= 0) return;
    // The record that the form edits takes precedence over the one focused before the load.
    const KeyTexts edited = KeyOfSource();
    FocusFoundRecord(FindRecordByKey(edited.isEmpty() ? focusedKey_ : edited));
}

void TZelvarGrid2::FinishLoading() {
    TStopWatch arranging(true);
    // Switches grid mode off, which is the time that the arranging watch measures.
    StopFetching();
    arranging.Stop();
    // Rows reported after the first packet are thereby reported once more by the HandleScroll
    // below, now that the load is complete.
    written_.clear();
    if (!PartialDataLoading && RowCount() < MaxRowsForBestFit) ApplyBestFitColumns(false);
    loadWatch_.Stop();
    ShowGridMetrics(u"Data Fetch %1 ms  Gridmode= %2 ms   AsyncMode: %3  "_s.arg(loadWatch_.ElapsedMiliseconds())
                        .arg(arranging.ElapsedMiliseconds())
                        .arg(loadsAsync_ ? u'E' : u'H'));
    AfterPostFocusLastRecord ? FocusFoundRecord(View()->RecordAt(View()->RowCount() - 1)) : FocusAfterLoad();
    HandleScroll();
}

void TZelvarGrid2::ShowGridMetrics(const QString& text) {
    if (HasCommandSwitch(u"SHOWGRIDMETRICS"_s) && ParentForm()) ParentForm()->SetCaption(text);
}

// --- Reading an inserted record ---

// Reads an inserted record, with the values that the database set and the statement joins. Returns false when only a
// reload tells its place in the list, or when it isn't found by this key.
bool TZelvarGrid2::ReadNewRecord(const KeyTexts& key) {
    const std::vector<const TcxGridColumn*> columns = KeyColumns();
    const auto parts = SplitSelect(statement_);
    // KeyColumns is empty when the statement lacks a key field, so the comparison of sizes catches
    // that too.
    if (!parts || !parts->isListOfRows || maxRows_ > 0 || qsizetype(columns.size()) != key.size()) return false;
    TZelvarADOQuery row;
    try {
        QStringList conditions;
        for (qsizetype i = 0; i < key.size(); ++i) {
            const TFieldDef& field = *FieldOf(*columns[size_t(i)]);
            // An empty key text stands for null, which no = would match. The key 7 and an empty
            // text for ID and LINE give "ID = ? AND LINE IS NULL" with one parameter, so markers
            // and parameters stay in step.
            conditions.append(field.Name + (key[i].isEmpty() ? u" IS NULL"_s : u" = ?"_s));
            if (!key[i].isEmpty())
                row.Parameters.CreateParameter(field.Name, field.DataType, ConvertToType(key[i], field.DataType));
        }
        row.Set_xqADOConnection(Login().DataBase());
        // The line break before the parenthesis keeps a -- comment at the end of the statement
        // from swallowing it.
        row.SQL().SetText(PrepareStatement(
            Sql(u"SELECT * FROM (%1\r\n) ZGR WHERE %2", Raw(statement_), Raw(conditions.join(u" AND "_s)))));
        row.ZelvarOpen();
    } catch (const Exception&) {
        return false;  // not every statement can be a subquery, e.g. with two columns of one name
    }
    // None means that the statement doesn't list the record, and several that the key isn't unique
    // in it; both need a reload.
    if (row.RecordCount() != 1) return false;

    const int record = ShowLastRecord || AfterPostFocusLastRecord ? RowCount() : 0;
    const ViewUpdate update(*View());
    View()->InsertRecord(record);
    for (int column = 0; column < ColCount(); ++column)
        if (const TField* const field = row.FindField(View()->Column(column)->FieldName()))
            View()->SetValue(record, column, field->Value());
    // Records behind the new one have moved by one: after an insertion at 0, the set 0, 1, 2
    // becomes 1, 2, 3. Number 0 is then free, so OnWriteData is raised for the new record when it
    // is visible.
    std::set<int> written;
    for (const int other : written_) written.insert(other < record ? other : other + 1);
    written_ = std::move(written);
    return true;
}
