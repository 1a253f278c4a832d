/*
 * Opens a statement or a keyed table, gives access to its rows, and keeps the values that the user
 * changes apart from those the database holds. DoBeforeOpen settles login and key names,
 * InternalOpen starts a provider and makes the fields, and DoAfterOpen moves to a row. Provider()
 * yields table_ when tableMode_ is set and rows_ otherwise; supplement_ adds one row of a second
 * table. Move is the centre of navigation: it places the provider, empties the cells of record_
 * and remembers the key in key_. Reads take a cell's own value first and otherwise the provider's
 * current row.
 */
#include "framework/data/xquery.h"

#include <algorithm>

#include "framework/data/connection_helpers.h"
#include "framework/data/keyed_table_provider.h"
#include "framework/data/statement_kind.h"
#include "framework/data/text_marker.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/thread_session.h"
#include "framework/foundation/zel_profiler.h"
#include "platform/runtime/string_list.h"
#include "framework/foundation/sql_text.h"

namespace {

const ClassRegistration<TXQuery> registration;

// Key lines beyond this number are skipped by ReadKeyNames without an error.
constexpr int MaxKeyFields = 21;
// Limits what RecParam fills and ParamListText lists. SetParams and GetParams go by the full size
// of TZelParams instead.
constexpr int MaxPassedParams = 65;

// Returns the query's type for a column. Long texts become blobs, and decimals become floats or integers.
TFieldType QueryFieldType(const TField& column) {
    switch (column.DataType) {
        case ftString:
        case ftFixedChar:
        // A text column of 255 characters is still a string, one of 256 becomes a blob. The length
        // matters later, since IsNull treats an empty string as null but not an empty blob.
        case ftWideString: return column.Size > 255 ? ftBlob : ftString;
        case ftMemo:
        case ftWideMemo:
        case ftGraphic:
        case ftBlob: return ftBlob;
        case ftBCD:
            // Size is the number of decimal places here. A column with 2 places becomes a float;
            // without places, precision 5 gives a small integer and precision 10 an ordinary one.
            if (column.Size >= 1) return ftFloat;
            return column.Precision == 3 || column.Precision == 5 ? ftSmallint : ftInteger;
        case ftFMTBcd: return ftFloat;
        case ftTimeStamp: return ftDateTime;
        default: return column.DataType;
    }
}

// Returns the value that a field shows for a null of the database.
Variant ValueForNull(TFieldType type) {
    // Because a null is replaced by a plain value, a field can't tell a null number from a stored
    // 0. IsNull therefore recognizes only empty strings and empty dates.
    switch (type) {
        case ftSmallint:
        case ftInteger:
        case ftWord:
        case ftAutoInc:
        case ftLargeint: return Variant(0);
        case ftFloat:
        case ftCurrency: return Variant(0.0);
        case ftBoolean: return Variant(false);
        case ftDate:
        case ftDateTime: return Variant::Date(EmptyDate);
        case ftTime: return Variant::Date(0);
        default: return Variant(QString());
    }
}

QString TranslatedText(const QString& stored) {
    try {
        return ResolveTextMarker(stored);
    } catch (const Exception& error) {
        RaiseWarning(u"Zelvar veri tabanı - dil çevrim hatası \r\nResource id "_s + stored + u"\r\nConvert error "_s +
                     error.Message());
    }
}

// Whether reading from the database failed. Other errors come from the window and concern the row's content, so the
// user must still be able to correct the row.
bool IsFailedRead(const Exception& error) {
    return dynamic_cast<const EZelDataBaseError*>(&error) || dynamic_cast<const EZelvarDataBaseException*>(&error);
}

// Some servers store an empty date as 30 December 1899, the day with the number 0.
bool IsEmptyDate(TFieldType type, const Variant& value) {
    // The test takes in the numbers below 0 as well, so a date before 30 December 1899 counts as
    // empty. Day 1, 31 December 1899, is the first full day that doesn't.
    return (type == ftDate || type == ftDateTime) && value.ToDate() <= 0;
}

size_t CheckedParamIndex(int index) {
    // The sign is tested before the cast, because -1 would turn into a huge unsigned number.
    if (index < 0 || size_t(index) >= std::tuple_size_v<TZelParams>)
        throw EListError(u"List index out of bounds (%1)"_s.arg(index));
    return size_t(index);
}

}  // namespace

// A query made without an owner is StandAlone, which decides in MoveAfterOpening whether the
// After… properties apply to a plain opening.
TXQuery::TXQuery(TComponent* owner)
    : TXZelSet(owner),
      StandAlone(!owner),
      masterFields_(std::make_unique<TStringList>()),
      defaultDBValues_(std::make_unique<TStringList>()) {
    ProfilerMark(u"TXQuery.Create");
    // The key names are read from this list only while opening, so a change closes the query
    // rather than leaving it open with an outdated key.
    masterFields_->OnChange = [this](TObject*) { Close(); };
}

// A query made in code has read-only fields unless canEdit_ is set. MakeColumns copies the flag
// into the fields, so it must be set before the first opening.
TXQuery* TXQuery::CreateWithDSSupport(TComponent* owner, bool canEdit) {
    auto* query = new TXQuery(owner);
    query->canEdit_ = canEdit;
    return query;
}

// Queries loaded as part of a form may be edited. The flag is set before the inherited call, so
// that it already holds for whatever that call starts.
void TXQuery::Loaded() {
    canEdit_ = true;
    TXZelSet::Loaded();
}

TXQuery::~TXQuery() {
    // Closing raises OnRetrieveData. The handlers are removed first so that none is called with a
    // query that is being destroyed.
    OnRetrieveData.Clear();
    Close();
    // The providers were given connection_, so they go before LogOff gives up the connection.
    rows_.reset();
    table_.reset();
    supplement_.reset();
    LogOff();
}

// The copy has no owner and is therefore StandAlone, even if this query belongs to a form. Event
// handlers, parameters, PacketSize and ExtraFields are not taken over and start with their
// defaults.
std::unique_ptr<TXQuery> TXQuery::Clone() const {
    auto copy = std::make_unique<TXQuery>(nullptr);
    copy->login_ = login_;
    copy->canEdit_ = canEdit_;
    copy->DefaultDataBase = DefaultDataBase;
    copy->OprTableName = OprTableName;
    copy->SequenceName = SequenceName;
    copy->defaultDBValues_->Assign(defaultDBValues_.get());
    copy->DefDBValExceptions = DefDBValExceptions;
    copy->ZelTransac = ZelTransac;
    // Copied directly, as the setter would ask the current session again and might refuse the
    // value.
    copy->isItWorkPlace_ = isItWorkPlace_;
    copy->TableName = TableName;
    copy->RightChecking = RightChecking;
    copy->masterFields_->Assign(masterFields_.get());
    copy->ReportQuery = ReportQuery;
    copy->DeleteWarning = DeleteWarning;
    copy->DDLStatement = DDLStatement;
    copy->log_ = log_;
    copy->SuppFieldCount = SuppFieldCount;
    copy->SuppTableName = SuppTableName;
    return copy;
}

void TXQuery::SetUniDirectional(bool value) {
    if (value == uniDirectional_) return;
    Close();
    uniDirectional_ = value;
    // The way of fetching is fixed when rows_ is constructed, so the object is dropped and
    // OpenProvider makes a new one.
    rows_.reset();
}

void TXQuery::SetIsItWorkPlace(bool value) {
    isItWorkPlace_ = value && ThreadSession && ThreadSession->WorkPlaceVarMi();
}

// --- Opening with a given statement or parameters ---

bool TXQuery::RecSQL(const QString& SQLText, const QString& LockTableName, const QString& LockWhereStatment) {
    SQL()->SetText(SQLText);
    Open(LockTableName, LockWhereStatment);
    return found_;
}

// Parameters that aren't passed keep their earlier values: two values after an earlier call with
// three leave parameter 2 as it was. Values beyond MaxPassedParams are dropped.
bool TXQuery::RecParam(const QStringList& Params, const QString& LockTableName, const QString& LockWhereStatment) {
    Close();
    for (qsizetype i = 0; i < std::min<qsizetype>(Params.size(), MaxPassedParams); ++i) params_[size_t(i)] = Params[i];
    Open(LockTableName, LockWhereStatment);
    return found_;
}

QString TXQuery::GetParams(int index) const { return params_[CheckedParamIndex(index)]; }
void TXQuery::SetParams(int index, const QString& value) { params_[CheckedParamIndex(index)] = value; }

// Empty parameters are left out, so a line's place in the list doesn't tell the parameter's index.
QString TXQuery::ParamListText() const {
    QString text;
    for (const QString& value : std::span(params_).first(MaxPassedParams))
        if (!value.isEmpty()) text += QuotedSQLStr(value) + u"\r\n"_s;
    return text;
}

// The flag makes OpenProvider send the text as a command even if it would return rows. It also
// keeps SharedDatabaseOfStatement from parsing the text as a select.
void TXQuery::Execute(const QString& SQLText) {
    if (!SQLText.isEmpty()) SQL()->SetText(SQLText);
    executing_ = true;
    // The destructor resets the flag even if Open throws; otherwise the next ordinary opening
    // would read no rows.
    struct Finally {
        bool& flag;
        ~Finally() { flag = false; }
    } finally{executing_};
    Open();
}

bool TXQuery::OpenForTestConnection() {
    // With the session's login, the query takes over the session's database type only in
    // DoBeforeOpen. The text has to be chosen earlier, so the session is asked directly.
    const TDataBaseType type = DefaultDataBase && ThreadSession ? ThreadSession->DataBaseType() : DataBaseType();
    return RecSQL(type == dtMsSQL ? u"SELECT 'OPENFORTESTCONNECTION' "_s
                                  : u"SELECT 'OPENFORTESTCONNECTION' FROM DUAL"_s);
}

// --- Opening ---

// Returns "ZELVAR", the shared database, if the statement uses a table that all companies share. Without a server the
// shared database is attached to the company's, so the result is empty.
QString TXQuery::SharedDatabaseOfStatement() const {
    if (!ThreadSession || ThreadSession->DataBaseType() == dtOracle || ThreadSession->DB_HostName().isEmpty())
        return {};
    const QString text = SQL()->Text().trimmed();
    const QString upper = UpperAscii(text);
    const TStrings& shared = ThreadSession->ZelvarTableNames();
    bool mentioned = false;
    // A quick search for the names anywhere in the text, which spares most of the parsing. A hit
    // proves little, since the name may be part of a longer word or of a value; the parsed table
    // name decides below.
    for (int i = 0; i < shared.Count() && !mentioned; ++i) mentioned = upper.contains(shared[i]);
    if (!mentioned) return {};

    // The first kind of statement that yields a table wins. Insert is tried before select, so an
    // insert that is filled by a select is judged by the table it writes to.
    TQueryResult table = QueryParse(text, qtInsert, 2);
    if (table.Index < 0 && !executing_) table = QueryParse(text, qtSelect, 2);
    if (table.Index < 0) table = QueryParse(text, qtUpdate, 1);
    if (table.Index < 0) table = QueryParse(text, qtDelete, 2);
    return shared.IndexOf(table.Query) >= 0 ? u"ZELVAR"_s : QString();
}

void TXQuery::DoBeforeOpen() {
    // A refresh keeps the login, the key names and the remembered key values of the earlier
    // opening. Only the inherited step and LogIn run again.
    if (!refreshing_) {
        QString database = SharedDatabaseOfStatement();
        if (DefaultDataBase && ThreadSession) {
            const TBasisClass& session = *ThreadSession;
            // A shared table takes precedence over the session's own database.
            if (database.isEmpty()) database = session.DataBaseName();
            SetDataBaseType(session.DataBaseType());
            SetUserName(session.DB_UserName());
            SetPassWord(session.DB_PassWord());
            SetZelvarProgram(session.ZelvarPrg());
            SetDBHostName(session.DB_HostName());
        } else if (database.isEmpty()) {
            // The query has its own login and the statement needs no shared table. If an earlier
            // statement had switched to the shared database, this returns to the saved one and
            // clears the note; otherwise the name stays empty and nothing changes.
            database = std::exchange(ownDatabase_, {});
        } else if (ownDatabase_.isEmpty()) {
            // Saved only on the first switch. On a second shared statement in a row,
            // DataBaseName() is already the shared one and would overwrite the name to return to.
            ownDatabase_ = DataBaseName();
        }
        if (!database.isEmpty()) SetDataBaseName(database);
    }
    TXZelSet::DoBeforeOpen();
    if (!refreshing_) {
        if (SQL()->Text().trimmed().isEmpty()) RaiseDBError(GetTextById(-1410));
        if (!TableName.isEmpty() && !SuppTableName.isEmpty() && SuppFieldCount == 0) RaiseDBError(GetTextById(-1412));
        // Must follow the login settings, because the spelling of the key names depends on the
        // database type.
        ReadKeyNames();
        // Once the session has turned logging off here, it stays off for later openings of this
        // query.
        if (log_ && ThreadSession && ThreadSession->Log_Tutulacak() != u'E') log_ = false;
    }
    LogIn();
}

// Splits MasterFields into key names and the link to the supplementary table. With SQL Server, the
// lines "kod DESC" and "*REF" give the key KOD, descending, and the supplementary key REF.
// Clearing key_ also loses the remembered values, so this must not run during a refresh, after
// which FindRememberedKey still needs them.
void TXQuery::ReadKeyNames() {
    key_.clear();
    supplementKey_.clear();
    for (int i = 0; i < masterFields_->Count(); ++i) {
        const QString line = (*masterFields_)[i].trimmed();
        if (line.startsWith(u'*')) {
            supplementKey_ = line.sliced(1);
        } else if (!line.isEmpty() && key_.size() < MaxKeyFields) {
            const QString name = line.section(u' ', 0, 0);
            key_.push_back({.name = DataBaseType() == dtMsSQL ? UpperAscii(name) : name,
                            .descending = line.endsWith(u" DESC", Qt::CaseInsensitive)});
        }
    }
    // Without the line that starts with an asterisk, ReadSupplementaryRow couldn't tell which
    // column links the two tables.
    if (!key_.empty() && !SuppTableName.isEmpty() && supplementKey_.isEmpty()) RaiseDBError(GetTextById(-1414));
}

void TXQuery::InternalOpen() {
    // The rows are locked before they are read, so that the values shown are those under the lock.
    if (OpenWithLock()) LockRows();
    lastExecuted_.clear();
    record_.clear();
    onRow_ = false;
    OpenProvider();
    // A statement that was only sent leaves no open provider. readable_ then stays false, and
    // moves, searches and field access do nothing.
    if (!Provider()) return;
    if (!refreshing_) {
        OpenSupplementaryTable();
        MakeColumns();
    }
    // There is one cell for each field, ExtraFields included. The cells must exist before
    // readable_ is set, as GetFieldData and SetFieldData index them without a further check.
    record_.assign(size_t(TDataSet::FieldCount()), {});
    readable_ = true;
}

void TXQuery::OpenProvider() {
    // Both a table name and at least one key field are needed. FindKey, SetFilter and
    // SetOrderFields depend on this mode.
    tableMode_ = !TableName.isEmpty() && !key_.empty();
    const QString text = SubstituteParams(SQL()->Text(), params_).trimmed();
    try {
        if (tableMode_) {
            if (!table_) table_ = std::make_unique<TIntSQLQuery>(nullptr, DataBaseType());
            table_->Set_xqADOConnection(connection_);
            table_->OnGridSQLGenereted = [this](TIntSQLQuery*, QString& select) { OnGridSQLGenereted(this, select); };
            table_->SetMaxRecord(PacketSize == -1 ? 250 : PacketSize);
            // In this mode the query's own text isn't run. It supplies the filter and, with
            // xqoSelectedFields, the list of columns.
            const QString filter = GetFilter();
            table_->SetFilter(filter);
            table_->SetFiltered(!filter.isEmpty());
            if (GetOptions(xqoSelectedFields)) table_->SetSelectedFields(QueryParse(SQL()->Text(), qtSelect, 1).Query);
            QStringList keys;
            for (const KeyValue& key : key_) keys.append(key.descending ? key.name + u" DESC"_s : key.name);
            table_->SetIndexFieldNames(keys.join(u';'));
            const QString table = GetOptions(xqoNoDovizConvert) ? TableName : RedirectCurrencyTableName(TableName);
            table_->SetTableName(DataBaseType() == dtMsSQL ? UpperAscii(table) : table);
            table_->IsItWorkPlace = isItWorkPlace_;
            table_->ZelvarOpen();
            return;
        }
        // A statement without rows ends here, with neither provider open.
        if (executing_ || !ReturnsRows(text)) return SendStatement(text);
        if (!rows_)
            rows_ = std::make_unique<TZelvarADOQuery>(
                nullptr, uniDirectional_ ? TZelvarADOQuery::Fetch::AllRows : TZelvarADOQuery::Fetch::Packets);
        rows_->Set_xqADOConnection(connection_);
        const QString select = GetOptions(xqoNoDovizConvert) ? text : RedirectCurrencyTable(text, DataBaseType());
        rows_->SetZelvarSQL(select, isItWorkPlace_, DataBaseType());
        rows_->ZelvarOpen();
    } catch (const EZelDataBaseError&) {
        // These errors already have their final form. Passing them through the last handler would
        // wrap them a second time, and an abort would turn into a visible error.
        throw;
    } catch (const EAbort&) {
        throw;
    } catch (const Exception& error) {
        RaiseDBError(error.Message(), connection_, lastExecuted_);
    }
}

void TXQuery::SendStatement(const QString& text) {
    // No row can be current after a command, so RecSQL and RecParam return false for one.
    found_ = false;
    lastExecuted_ = AddQueryInfo(text);
    SendCommand(lastExecuted_, {}, true);
}

void TXQuery::OpenSupplementaryTable() {
    // Other methods take the mere existence of supplement_ as a sign that the second table is in
    // use, so it is removed once the name is empty.
    if (SuppTableName.isEmpty()) return supplement_.reset();
    const QString table = UpperAscii(SuppTableName);
    if (!supplement_) supplement_ = std::make_unique<TZelvarADOQuery>();
    supplement_->Set_xqADOConnection(connection_);
    // The condition is never true. The select brings only the columns, which MakeColumns needs
    // before any row is read.
    const QString columns = u"Select * From "_s + table + u"  WHERE 1=2 "_s;
    try {
        supplement_->SQL().SetText(columns);
        supplement_->ZelvarOpen();
    } catch (const Exception& error) {
        RaiseDBError(error.Message(), connection_, columns);
    }
}

// The order of the fields is fixed: main columns, supplementary columns, then ExtraFields.
// StoredValue finds the source of a field by its index alone, so this order must not change.
void TXQuery::MakeColumns() {
    FieldDefs.clear();
    const auto add = [this](const TField& column, const QString& table) {
        const int number = int(FieldDefs.size()) + 1;
        // A column without a usable name is called by its position, starting at 1: an expression
        // in third place becomes COLUMN3.
        QString name = column.FieldName.isEmpty() || column.FieldName.startsWith(u'(') ? u"COLUMN%1"_s.arg(number)
                                                                                       : UpperAscii(column.FieldName);
        // With a supplementary table, the names of both tables' columns carry a prefix, which
        // keeps equal column names apart.
        if (!table.isEmpty()) name = UpperAscii(table) + u'.' + name;
        const TFieldType type = QueryFieldType(column);
        FieldDefs.push_back({.Name = name, .DataType = type, .Size = type == ftString ? column.Size : 0});
    };
    const TDataSet& rows = Provider()->xqRows();
    FieldDefs.reserve(size_t(rows.FieldCount()));
    for (const TField* column : rows.Fields()) add(*column, supplement_ ? TableName : QString());
    for (int i = 0; supplement_ && i < std::min(SuppFieldCount, supplement_->FieldCount()); ++i)
        add(*supplement_->Field(i), SuppTableName);
    // Taken before ExtraFields are added, so an index from here on marks a field without a
    // database column.
    columnCount_ = int(FieldDefs.size());

    for (const QString& part : ExtraFields.split(u';', Qt::SkipEmptyParts)) {
        const QString name = UpperAscii(part.trimmed());
        // A name that is already there, with or without a table prefix, isn't added again.
        const bool known = std::ranges::any_of(
            FieldDefs, [&](const TFieldDef& field) { return field.Name == name || field.Name.endsWith(u'.' + name); });
        if (!name.isEmpty() && !known)
            FieldDefs.push_back({.Name = name, .DataType = ftString, .Size = 1, .InternalCalcField = true});
    }
    CreateFields();

    QString dateMask = u"!"_s;
    // Letters of the date format become required digits and other characters become date
    // separators: dd.MM.yyyy gives !00/00/0000;1;_ as the complete mask.
    for (const QChar c : ProcessFormat().shortDateFormat) dateMask += u"dmyDMY"_s.contains(c) ? u'0' : u'/';
    dateMask += u";1;_"_s;
    for (TField* field : Fields()) {
        const bool extra = field->Index() >= columnCount_;
        field->ReadOnly = extra || !canEdit_;
        if (field->DataType == ftDate || field->DataType == ftDateTime) field->EditMask = dateMask;
        if (extra) {
            field->Tag = -1;
            field->SetDisplayLabel(u"EXTRA"_s);
        }
    }
}

void TXQuery::DoAfterOpen() {
    TXZelSet::DoAfterOpen();
    TFetchOperation reportedMove = foFirst;
    MoveAfterOpening(reportedMove);
    // Reports the whole opening once more, after the moves made on the way. StandAlone queries
    // report foFirst, the initial value.
    OnRetrieveData(reportedMove, false);
    OnActivated();
}

void TXQuery::MoveAfterOpening(TFetchOperation& reportedMove) {
    const auto go = [&](TFetchOperation kind) {
        Move(kind);
        reportedMove = kind;
        // A form's query that finds no row offers a new one for entry at once.
        if (!found_ && !StandAlone) Insert();
    };
    const auto stayAt = [&](TFetchOperation kind) {
        // Browse has to come first: Move refuses foNext and foPrior during an insert, and FindKey
        // would copy the old values of a row in the edit state.
        SetState(TDataSetState::Browse);
        FindRememberedKey();
        reportedMove = kind;
    };
    switch (openReason_) {
        case OpenReason::Open:
            if (StandAlone) {
                Move(foFirst);
                return;
            }
            switch (AfterOpenOpr) {
                case aoInsert: Insert(); break;
                case aoFirst: go(foFirst); break;
                case aoLast: go(foLast); break;
            }
            break;
        case OpenReason::Insert:
            switch (AfterInsertOpr) {
                case aiInsert: Insert(); break;
                case aiFirst: go(foFirst); break;
                case aiLast: go(foLast); break;
                case aiNone: break;
            }
            break;
        case OpenReason::Update:
            switch (AfterUpdateOpr) {
                case auNext:
                    stayAt(foNext);
                    // The key search has put the query back on the saved row, so this step counts
                    // from there and not from the first row.
                    Move(foNext);
                    break;
                case auPrior:
                    stayAt(foPrior);
                    Move(foPrior);
                    break;
                case auFirst: go(foFirst); break;
                case auLast: go(foLast); break;
                case auInsert: Insert(); break;
                case auNone: break;
            }
            break;
        case OpenReason::Delete:
            switch (AfterDeleteOpr) {
                case adInsert: Insert(); break;
                case adFirst: Move(foFirst); break;
                case adLast:
                    Move(foLast);
                    reportedMove = foLast;
                    break;
                case adNext: stayAt(foNext); break;
                case adPrior: stayAt(foPrior); break;
                case adNone: break;
            }
            // When the chosen move found no row, a new one is started, unless that has already
            // happened.
            if (!found_ && State() != TDataSetState::Insert) Insert();
            break;
    }
}

void TXQuery::InternalClose() {
    // Cleared before anything is closed, so that handlers of the event below can't read rows. The
    // old value keeps the event from being raised for a query that had none.
    const bool wasOpen = std::exchange(readable_, false);
    if (rows_) rows_->Close();
    if (table_) table_->xqClose();
    if (supplement_) supplement_->Close();
    if (wasOpen) OnRetrieveData(foFirst, false);  // grids then see that the query is closed, and release its rows
    // A refresh keeps the fields, so that whatever refers to them stays valid through the
    // reopening.
    if (refreshing_) return;
    DestroyFields();
    record_.clear();
    columnCount_ = 0;
}

// --- Rows ---

IXQuerySubCompInt* TXQuery::Provider() const {
    // The result is null while nothing is open. The provider of the other mode may still exist
    // from an earlier opening, hence the choice by tableMode_.
    if (tableMode_) return table_ && table_->IsOpen() ? table_.get() : nullptr;
    return rows_ && rows_->Active() ? rows_.get() : nullptr;
}

bool TXQuery::IsEmpty() const {
    // A row being entered counts as content. So does a loaded row that is still shown after a
    // search has left the provider without rows.
    return State() != TDataSetState::Insert && (!Provider() || (!onRow_ && Provider()->xqRows().IsEmpty()));
}

int TXQuery::RecordCount() const { return Provider() ? Provider()->xqRows().RecordCount() : 0; }
int TXQuery::RecNo() const { return Provider() ? Provider()->xqRows().RecNo() : 0; }

bool TXQuery::Move(TFetchOperation kind, bool load) {
    // When a grid leads, the move is only passed on to it, and the result is false. Reading the
    // current row still happens here.
    if (FromGrid && kind != foCurrent) {
        OnNavigateData2(kind);
        return false;
    }
    const bool relative = kind == foNext || kind == foPrior;
    if (!readable_ || (relative && State() == TDataSetState::Insert)) return false;
    // After running off the start, foNext returns to the first row and doesn't skip it: from row
    // 1, foPrior sets bof_, and the next foNext shows row 1 again. The following line does the
    // same at the end.
    if (kind == foNext && bof_) kind = foFirst;
    if (kind == foPrior && eof_) kind = foLast;

    // During a key search, FindKey has already placed the provider and set found_.
    if (!findingKey_) found_ = kind == foCurrent ? !Provider()->xqRows().IsEmpty() : Provider()->xqNavigate(kind);
    if (found_) {
        bof_ = eof_ = false;
        if (load) {
            // The cells are emptied first, because the two calls below read fields and must get
            // the provider's new row, not values of the previous one.
            std::ranges::fill(record_, Cell());
            ReadSupplementaryRow();
            RememberKeyValues();
        }
    } else if (kind == foFirst || kind == foNext) {
        eof_ = true;
    } else if (kind == foPrior || kind == foLast) {
        bof_ = true;
    }
    if (load) {
        if (!found_ && Provider()->xqRows().IsEmpty()) {
            LeaveRow();
        } else if (!onRow_) {  // after a failed search and a move without a result, the earlier row shows again
            ReadSupplementaryRow();
            RememberKeyValues();
        }
        try {
            AfterMove();
        } catch (const Exception& error) {
            // The window still shows details of the previous row, so this row must not be written.
            if (IsFailedRead(error)) onRow_ = false;
            throw;
        }
        // A reread of the current row is reported as foFirst; the second argument tells receivers
        // that the row comes from a key search.
        if (!FromGrid) OnRetrieveData(kind == foCurrent ? foFirst : kind, findingKey_);
    }
    return found_;
}

int TXQuery::MoveBy(int distance) {
    if (distance == 0 || !readable_ || (distance > 0 && eof_) || (distance < 0 && bof_)) return 0;
    const int moved = Provider()->xqMoveBy(distance);
    // Also reads the row when the move ended early, on the first or the last row.
    if (moved != 0 || (!onRow_ && State() == TDataSetState::Browse)) ReadCurrent();
    // These come after ReadCurrent, which sets the same flags through Move. With 4 rows left, a
    // distance of 10 moves 4, reads that row, and leaves found_ false and eof_ true.
    found_ = moved == distance;
    eof_ = !found_ && distance > 0;
    bof_ = !found_ && distance < 0;
    return moved;
}

void TXQuery::ReadSupplementaryRow() {
    if (!supplement_ || key_.empty() || supplementKey_.isEmpty()) return;
    // Has to be on before the text is set, since the parameter is created from the text.
    supplement_->ParamCheck = true;
    supplement_->SQL().SetText(
        Sql(u"Select * From %1 Where %2 = :Param0", Raw(UpperAscii(SuppTableName)), Raw(supplementKey_)));
    // Only the first key field links the tables, whatever the length of the key.
    supplement_->Parameters.ParamByName(u"Param0").Value = FieldByName(key_.front().name)->Value();
    supplement_->ZelvarOpen();
}

// Returns the value as last read from the database. The provider's current row follows the query's moves.
Variant TXQuery::StoredValue(const TField& field) const {
    const int index = field.Index();
    // With 12 columns, 2 of them supplementary, this is 10: index 9 is read from the main row,
    // index 10 is supplementary column 0, and index 12 is an extra field with no stored value.
    const int mainColumns = columnCount_ - (supplement_ ? SuppFieldCount : 0);
    const TDataSet* rows = index < mainColumns ? &Provider()->xqRows() : supplement_.get();
    if (index >= columnCount_ || !rows || rows->IsEmpty()) return ValueForNull(field.DataType);
    const TField& column = *rows->Field(index < mainColumns ? index : index - mainColumns);
    Variant value = column.Value();
    // A translated marker is returned at once and doesn't pass through OnFieldExpression.
    if (value.IsText() && IsTextMarker(value.Text())) return TranslatedText(value.Text());
    // The handler may change the value before it is tested for null, so it can also supply one for
    // a null column.
    if (OnFieldExpression) OnFieldExpression(const_cast<TField*>(&field), value, true);
    return value.IsNothing() || IsEmptyDate(field.DataType, value) ? ValueForNull(field.DataType) : value;
}

Variant TXQuery::GetFieldData(const TField& field) const {
    if (!readable_) return Variant::Null();
    const Cell& cell = record_[size_t(field.Index())];
    return cell.hasOwnValue ? cell.value : StoredValue(field);
}

void TXQuery::SetFieldData(TField& field, const Variant& value) {
    // The prefix is looked for after the last dot, so it is found in TABLE.CLC_SUM too. Without a
    // dot, lastIndexOf gives -1 and the whole name is used.
    const bool calculated = QStringView(field.FieldName)
                                .sliced(field.FieldName.lastIndexOf(u'.') + 1)
                                .startsWith(u"CLC_", Qt::CaseInsensitive);
    const bool extra = field.Index() >= columnCount_;
    // Calculated and extra fields take values only between EnabledInternalEdit and
    // DisableInternalEdit; otherwise the assignment is ignored without an error.
    if (!readable_ || ((calculated || extra) && !internalSetting_)) return;
    Cell& cell = record_[size_t(field.Index())];
    cell.value = value.IsNothing() ? ValueForNull(field.DataType) : value;
    cell.hasOwnValue = true;
    // An internal change is visible in the field but neither marks it as edited, nor starts an
    // edit, nor notifies anyone.
    if (internalSetting_) return;
    cell.edited = true;
    if (State() == TDataSetState::Browse) SetState(TDataSetState::Edit);
    Notify(DataEvent::FieldChange, &field);
}

bool TXQuery::IsNull(const TField* field) const {
    if (!field) return false;
    if (field->DataType == ftString) return field->AsString().isEmpty();
    return IsEmptyDate(field->DataType, field->Value());
}

bool TXQuery::IsAutoInc(const TField* field) {
    if (!ColumnSchemaSupport) RaiseDBError(u"IsAutoInc method can be invoked when columnschemasupport is enable"_s);
    if (!Provider()) return false;
    // Asks the provider's column, and only for the main table. Supplementary and extra fields give
    // false.
    return field && field->Index() < MainFieldCount() &&
           Provider()->xqRows().Field(field->Index())->DataType == ftAutoInc;
}

// The values in key_ stay, so the key that was last read is still known afterwards.
void TXQuery::LeaveRow() {
    onRow_ = false;
    std::ranges::fill(record_, Cell());
}

// Keeps the key as it was read. Later edits of a key field change only its cell, so the row can
// still be found under its old key. A handler of OnCheckingNullField may overrule whether a value
// counts as null.
void TXQuery::RememberKeyValues() {
    onRow_ = true;
    for (KeyValue& key : key_) {
        TField* field = FieldByName(key.name);
        key.value = field->Value();
        key.isNull = IsNull(field);
        OnCheckingNullField(field, false, key.isNull);
    }
}

QString TXQuery::GetFindValues(int index) const {
    const bool hasValue = index >= 0 && size_t(index) < key_.size() && !key_[size_t(index)].isNull;
    return hasValue ? key_[size_t(index)].value.ToText() : QString();
}

bool TXQuery::FindKey(const std::vector<Variant>& Values) {
    if (!readable_ || !tableMode_ || key_.empty()) return false;
    // The search replaces the provider's rows, so the values of an edited row are copied first.
    if (State() == TDataSetState::Edit)
        for (const TField* field : Fields()) {
            Cell& cell = record_[size_t(field->Index())];
            // Cells with a value of their own are skipped, so the user's changes survive. The
            // edited mark stays off for the copied ones.
            if (!cell.hasOwnValue) cell = {.value = StoredValue(*field), .hasOwnValue = true};
        }
    try {
        found_ = table_->FindKey(Values);
    } catch (...) {
        // The record that this query follows has already changed. The row that is still loaded would look as if it
        // belonged to the new record, so it is cleared.
        const auto isHeld = [&, i = size_t(0)](const Variant& value) mutable {
            // Compares position by position and covers only the values passed: a search by 2
            // values checks the first 2 key fields. More values than key fields never match.
            return i < key_.size() && CompareAsDatabase(key_[i++].value.ToText(), value.ToText()) == 0;
        };
        if (DataSource() && !(onRow_ && std::ranges::all_of(Values, isHeld))) {
            ClearRecord();
            onRow_ = false;
            AfterMove();
        }
        throw;
    }
    // A row being entered or edited stays on screen after a failed search; only a browsed one is
    // left.
    if (!found_ && State() == TDataSetState::Browse) LeaveRow();
    if (found_) {
        // Makes Move keep found_ as it is and report the move as a key search. The guard below
        // clears the flag even if a handler throws.
        findingKey_ = true;
        struct Finally {
            bool& flag;
            ~Finally() { flag = false; }
        } finally{findingKey_};
        ReadCurrent();
        if (FromGridCx) NotifyDataChanged(qtSelect, key_, {});
        OnMasterFieldValuesChanged(this);
    }
    return found_;
}

void TXQuery::FindRememberedKey() {
    // A query that doesn't browse a table by its key can't search by it, so its rows are compared one by one.
    if (!tableMode_) {
        const auto holds = [this](const KeyValue& key) {
            return CompareAsDatabase(FieldByName(key.name)->Value().ToText(), key.value.ToText()) == 0;
        };
        // Moves only the provider, without loading rows. The comparison still sees each new row,
        // because InternalOpen has emptied record_ and the fields read straight from the provider.
        found_ = readable_ && Provider()->xqNavigate(foFirst);
        while (found_ && !std::ranges::all_of(key_, holds)) found_ = Provider()->xqNavigate(foNext);
        if (found_) ReadCurrent();
        return;
    }
    std::vector<Variant> values;
    for (const KeyValue& key : key_) {
        Variant value = key.isNull ? Variant::Null() : key.value;
        // The remembered value is in the form the field shows. The handler, called with false,
        // turns it back into the database's form for the search.
        if (!key.isNull) OnFieldExpression(FieldByName(key.name), value, false);
        values.push_back(value);
    }
    FindKey(values);
}

void TXQuery::SetFilter(const QString& filterText) {
    // table_ may be left from an earlier opening in the other mode, so its existence alone isn't
    // enough.
    if (!table_ || !tableMode_) return;
    table_->SetFilterText(filterText);
    Move(foFirst);
}

void TXQuery::SetOrderFields(const QString& fieldNames, const QString& directions) {
    if (!table_ || !tableMode_) return;
    table_->SetOrderFields(fieldNames, directions);
    // The new order makes the old position meaningless, so the query starts again at the first
    // row.
    Move(foFirst);
}

QString TXQuery::GetFilter() const {
    const bool accountTable = SameName(TableName, u"CASABIT") || SameName(TableName, u"MUPLAN");
    // For these two tables no filter is taken from the text when supplementary columns are read
    // beside them.
    if (!SuppTableName.isEmpty() && SuppFieldCount > 0 && accountTable) return {};
    return QueryParse(SubstituteParams(SQL()->Text(), params_), qtSelect, 3).Query;
}

#include "moc_xquery.cpp"
