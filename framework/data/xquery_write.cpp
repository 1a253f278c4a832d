// How a query stores what was edited: statements made from the edited fields, the table and its key.

#include <nlohmann/json.hpp>

#include "framework/data/conn_transactions.h"
#include "framework/data/connection_helpers.h"
#include "framework/data/data_change.h"
#include "framework/data/keyed_table_provider.h"
#include "framework/data/record_locks.h"
#include "framework/data/user_rights.h"
#include "framework/data/xquery.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/catalogue.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/right_requests.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/thread_session.h"
#include "platform/runtime/clock.h"
#include "platform/runtime/string_list.h"
#include "framework/foundation/sql_text.h"

namespace {

const QString LineBreak = u"\r\n"_s;
// Keeps the old key value apart from the new one when a key column itself is edited. If KOD
// changes from 5 to 7, the statement assigns :KOD with 7 and searches with :WhrX_KOD, which is
// still 5.
const QString OldKeyPrefix = u"WhrX_"_s;

// The spaces on both sides keep the parameter name from running into the text that is joined to
// it.
QString Placeholder(const QString& name) { return u" :"_s + name + u' '; }

template <class Values>
void FillParameters(TParameters& parameters, const Values& values) {
    // Values are matched by name, and a value without a parameter in the statement is skipped. So
    // a list with more values than the statement uses can be passed, as RequireStoredRow does with
    // the whole list of an UPDATE.
    for (const auto& value : values) {
        TParameter* parameter = parameters.FindParam(value.name);
        if (!parameter) continue;
        parameter->DataType = value.type;
        parameter->Value = value.value;
    }
}

// In a window's query, raises an error if the row is no longer stored under its key. A colleague may have deleted it or
// changed its key while the window showed it, and then an UPDATE would change nothing without an error.
template <class Values>
void RequireStoredRow(TXQuery& query, const QString& table, const QString& where, const Values& key) {
    if (query.StandAlone) return;
    TZelvarADOQuery row;
    row.Set_xqADOConnection(query.DataBase());
    row.ParamCheck = true;
    // The condition is the same text that the UPDATE uses afterwards, so both look for the same
    // row.
    row.SetZelvarSQL(Sql(u"Select Count(*) From %1%2", Raw(UpperAscii(table)), Raw(GetNoLockHint())) + where,
                     query.IsItWorkPlace(), query.DataBaseType());
    FillParameters(row.Parameters, key);
    row.ZelvarOpen();
    // A count returns one row even if nothing matches, so the field can be read without testing
    // for an empty result.
    if (row.Field(0)->AsInteger() == 0)
        query.RaiseDBError(
            u"Bu kaydı başka bir kullanıcı silmiş ya da kodunu değiştirmiş. Değişiklikleriniz kaydedilmedi."_s);
}

void Undo(TADOConnection* connection, bool& callersTransaction, bool& ownTransaction) {
    // The flags are cleared before the rollback, so a second call for the same error does nothing.
    // That happens when RollBackAndRaise has already undone the work and its exception then passes
    // through WriteTables. Both flags are references, so the query's own members change.
    const bool isOpen = callersTransaction || ownTransaction;
    callersTransaction = ownTransaction = false;
    if (isOpen) RollbackConnTransaction(connection);
}

}  // namespace

// --- Editing ---

void TXQuery::Edit() {
    // With no rows there is nothing to edit, so a new record is started instead. In the Edit or
    // Insert state of a query with rows the call changes nothing.
    if (IsEmpty())
        Insert();
    else if (State() == TDataSetState::Browse)
        SetState(TDataSetState::Edit);
}

void TXQuery::ClearRecord() {
    // The whole cell is replaced, so nothing of the previous row is left in it.
    for (TField* field : Fields()) record_[size_t(field->Index())] = {.value = Variant(), .hasOwnValue = true};
    // The earlier setting is put back instead of a plain false, so a caller that has already
    // switched it on keeps it.
    const bool before = std::exchange(internalSetting_, true);
    for (TField* field : Fields()) SetFieldData(*field, Variant::Null());
    internalSetting_ = before;
}

void TXQuery::Insert() {
    if (State() == TDataSetState::Insert || !readable_) return;
    // Handlers of BeforeInsert still see the old record. AfterInsert comes after the clearing and
    // the change of state, because initial values set any earlier would be erased.
    BeforeInsert(this);
    ClearRecord();
    SetState(TDataSetState::Insert);
    Notify(DataEvent::DataSetChange);
    AfterInsert(this);
    SetModified(false);  // initial values are not the user's input
}

void TXQuery::Cancel() {
    BeforeCancel(this);
    // Cancelling a new record doesn't leave the Insert state here: the user gets an empty record
    // with its initial values again.
    if (State() == TDataSetState::Insert) {
        ClearRecord();
        Notify(DataEvent::DataSetChange);
        AfterInsert(this);  // sets the initial values of a new record again
    } else {
        // The loaded rows may be older than the last save, or empty after a failed search. Then the record is read
        // again by its key.
        const bool readsByKey = tableMode_ && onRow_ && (table_->IsOlderThanSave || table_->xqRows().IsEmpty());
        if (readsByKey) FindRememberedKey();
        // If the row isn't found by its key, the record is read from the current position instead.
        if (!readsByKey || !found_) ReadCurrent();
    }
    AfterCancel(this);
    // Comes after the event, so values that a handler sets there don't count as the user's input.
    SetModified(false);
}

bool TXQuery::HasEditedField(int from, int to) const {
    // The range excludes `to`. Post uses this to split the record: 0 to MainFieldCount() is the
    // main table, and from there to columnCount_ the supplement.
    return std::any_of(record_.begin() + from, record_.begin() + to, [](const Cell& cell) { return cell.edited; });
}

bool TXQuery::AnyFieldEdited() const { return HasEditedField(0, int(record_.size())); }

QString TXQuery::WhereXValue() const {
    // A value among the query's own defaults takes precedence over the session's condition. With
    // the value 3 for the column, the result is "(column = 3)".
    const QString branch = defaultDBValues_->Value(Session().TblWhrFN());
    return branch.isEmpty() ? Session().WhereXValue() : u"(%1 = %2)"_s.arg(Session().TblWhrFN(), branch);
}

// --- Checks before a write ---

void TXQuery::CheckRight(UserOperation operation, int refusalText) {
    // Rights are looked up by the session's module and program, so without a session the operation
    // is refused.
    if (!ThreadSession) RaiseDBError(GetTextById(refusalText));
    const int module = ThreadSession->Zelvar_Modul();
    const int program = ThreadSession->Zelvar_Program();
    const UserRight right = operation == InsertOperation ? InsertRight
                            : operation == EditOperation ? EditRight
                                                         : DeleteRight;
    // The rights are bits of one number, so a single matching bit is enough. An operation that is
    // neither insert nor edit needs the delete right.
    if (GetProgramRightFlags(module, program) & right) return;
    // A delegated right lets a form open for writing, so it must also allow storing.
    if (IsRightDelegationOn() && HasDelegatedRight(module, program, operation, Today())) return;
    QString refusal =
        GetTextById(refusalText) + LineBreak + TModulProgManager::Instance().GetModulPrgramNameStr(module, program);
    if (CanRequestRight()) refusal += RightRequestMark;
    RaiseDBError(refusal);
}

TDateTime TXQuery::RecordDate(bool stored) const {
    const auto value = [&](const QString& name) {
        const TField* field = FieldByName(name.trimmed());
        return stored ? StoredValue(*field) : field->Value();
    };
    // The names are read from the end: the last is the year, the one before it the month, the one
    // before that the day. Fields with 15, 3 and 2025 give 15 March 2025. A missing part counts as
    // 1, so 3 and 2025 give 1 March, and 2025 alone gives 1 January.
    const QStringList names = LockDateFields.split(u';');
    // A single integer field contains a year. Read as a date, 2025 would be a day in 1905.
    const TFieldType type = FieldByName(names[0].trimmed())->DataType;
    const bool isWholeNumber = type == ftSmallint || type == ftInteger || type == ftWord;
    if (names.size() == 1 && !isWholeNumber) return value(names[0]).ToDate();
    const int year = int(value(names.last()).ToInt());
    const int month = names.size() >= 2 ? int(value(names[names.size() - 2]).ToInt()) : 1;
    const int day = names.size() >= 3 ? int(value(names[names.size() - 3]).ToInt()) : 1;
    // Parts that don't form a date, such as month 13, give 0, which CheckDates then compares with
    // the allowed range like any other date.
    return IsValidDate(year, month, day) ? EncodeDate(year, month, day) : 0;
}

void TXQuery::CheckDates(bool checksStoredDate) {
    if (LockDateFields.isEmpty() || Session().AdminMi()) return;
    const int module = Session().Zelvar_Modul();
    const int program = Session().Zelvar_Program();
    UserDateRange range = AllowedDates(module, program);
    const auto check = [&](TDateTime date) {
        if (range.Contains(date)) return;
        // The delegated range is fetched only for a date outside the user's own range. If there is
        // one and it doesn't contain the date either, the message shows its limits instead of the
        // user's.
        const std::optional<UserDateRange> delegated =
            IsRightDelegationOn() ? GetDelegatedDateLock(module, program) : std::nullopt;
        if (delegated && delegated->Contains(date)) return;
        if (delegated) range = *delegated;
        throw EDatabaseError(GetTextById(-303) + LineBreak + GetTextById(-819) + u' ' + DateToText(range.from) + u' ' +
                             DateToText(range.to));
    };
    // A changed row must pass with both dates. With March allowed, a row stored under 28 February
    // can't be moved to 5 March, because its stored date fails first, and a March row can't be
    // moved to April.
    if (checksStoredDate) check(RecordDate(true));
    check(RecordDate(false));
}

void TXQuery::RunLockedCheck(TCheckLockedOpr operation, bool& endsQuietly) {
    TLockedCheckResult result{.CheckLockedOpr = operation};
    // The handler decides by filling in the result. For lcrtExit the caller has to act: Post and
    // Delete return when endsQuietly is set, without writing and without an error.
    OnLockedCheck(this, result);
    switch (result.ResultType) {
        case lcrtOk: break;
        case lcrtExit: endsQuietly = true; break;
        case lcrtAbort: Abort();
        case lcrtRaiseExecption: RaiseWarning(result.ResultMessage);
    }
}

// --- Values that the query adds ---

void TXQuery::FillAuditColumns() {
    const bool inserting = State() == TDataSetState::Insert;
    // A new record gets the creation columns, a changed one the correction columns. A table
    // without such a column is left as it is, because FindField then returns null.
    if (TField* user = FindField(inserting ? u"KAYITYAPANKUL" : u"DUZELTMEYAPANKUL"))
        user->SetAsString(Session().Zelvar_User_Name());
    if (TField* date = FindField(inserting ? u"KAYITTARIHI" : u"DUZELTMETARIHI")) date->SetAsDateTime(Now());
}

// Another program can leave its own numbers for the next record in the session's parameters. They are used once.
void TXQuery::FillExternalData() {
    TField* program = FindField(u"EXTERNALAPPID");
    TField* record = FindField(u"EXTERNALREFID");
    // Leaves before the parameters are read, so a query without these columns doesn't use up
    // numbers meant for another one.
    if (!program && !record) return;
    const std::shared_ptr<ICustomPrm> parameters = Session().PrgParam();
    if (!parameters) return;
    const QString text = parameters->Get_GrpStrValue(u"KORNE"_s, u"ExternalData"_s);
    if (text.isEmpty()) return;
    // With exceptions switched off, unreadable text gives a discarded value. It isn't an object,
    // so setField then sets nothing.
    const auto data = nlohmann::json::parse(text.toStdString(), nullptr, false);
    const auto setField = [&data](TField* field, const char* name) {
        // Numbers must arrive as JSON strings: "12" is taken over, while a bare 12 is skipped.
        if (field && data.is_object() && data.contains(name) && data[name].is_string())
            field->SetAsString(QString::fromStdString(data[name].get<std::string>()));
    };
    setField(program, "EXTERNALAPPID");
    setField(record, "EXTERNALREFID");
    // Emptied even if the text could not be parsed, so it isn't tried again for the next record.
    // The group and the name are joined with character 27 here, whereas reading passes them
    // separately.
    parameters->Set_Value(u"KORNE"_s + QChar(27) + u"ExternalData"_s, QString());
}

void TXQuery::FillDefaults() {
    // The session's defaults come first and the query's own second, so the query's value wins
    // where both name the same column. A default also replaces what the field already contains,
    // unless the column is listed in DefDBValExceptions.
    for (const TStrings* defaults : {static_cast<TStrings*>(&Session().DefaultDBValues()), defaultDBValues_.get()}) {
        for (int i = 0; i < defaults->Count(); ++i) {
            const QString line = (*defaults)[i].left(255);
            const qsizetype equals = line.indexOf(u'=');
            const QString name = line.left(equals).trimmed();
            // A line without an equals sign gives -1 and one without a name gives 0, and both are
            // skipped. "SUBE=3" gives 4, so the name is SUBE and the value 3.
            TField* field = equals > 0 ? FindField(name) : nullptr;
            if (field && !DefDBValExceptions.contains(UpperAscii(name))) field->SetAsString(line.sliced(equals + 1));
        }
    }
}

TXQuery::WrittenValue TXQuery::ValueToWrite(TField& field, const QString& name) {
    // An empty text in a blob field counts as null. The handler gets this finding by reference and
    // can reverse it in either direction.
    bool isNull = IsNull(&field) || (field.IsBlob() && field.AsString().isEmpty());
    OnCheckingNullField(&field, true, isNull);
    // The null keeps the field's type for the parameter. OnFieldExpression isn't called for it, so
    // an expression can replace only a value that exists.
    if (isNull) return {name, field.DataType, Variant::Null()};
    Variant value = field.Value();
    OnFieldExpression(&field, value, false);
    return {name, field.DataType, value};
}

// --- Statements ---

TXQuery::WrittenValues TXQuery::WriteTable(const QString& table, int from, int to, bool supplement) {
    QStringList names;
    QStringList assignments;
    QStringList placeholders;
    WrittenValues values;
    for (int i = from; i < to; ++i) {
        // Unedited columns stay out of the statement, so an UPDATE doesn't overwrite what someone
        // else has stored in them meanwhile.
        if (!record_[size_t(i)].edited) continue;
        TField& field = *Field(i);
        // A field name can carry a table or alias in front. Only the part after the last dot is
        // used, so "S.KOD" becomes KOD.
        const QString column = field.FieldName.section(u'.', -1);
        names.append(column);
        placeholders.append(Placeholder(column));
        assignments.append(column + u" = "_s + Placeholder(column));
        values.push_back(ValueToWrite(field, column));
    }

    QString statement;
    if (State() == TDataSetState::Insert) {
        statement = Sql(u"Insert Into %1 (", Raw(UpperAscii(table))) + names.join(u", "_s) + u')' + LineBreak +
                    u" Values ("_s + placeholders.join(u", "_s) + u')' + LineBreak;
    } else {
        QStringList conditions;
        // The supplement's row is found through its own link column, which contains the first key
        // value of the main row. Without a link column, the key columns of the main table are used
        // for the supplement too.
        if (supplement && !supplementKey_.isEmpty() && !key_.empty()) {
            conditions.append(u'(' + supplementKey_ + u" = "_s + Placeholder(u"SUPPIDX"_s) + u')');
            values.push_back({u"SUPPIDX"_s, ftUnknown, key_.front().value});
        } else {
            for (const KeyValue& key : key_) {
                if (key.isNull) {
                    // In SQL a comparison with "= NULL" is not true for any row, so a null key
                    // part needs its own form and no parameter.
                    conditions.append(u" ("_s + key.name + u" IS NULL )"_s);
                    continue;
                }
                const QString parameter = OldKeyPrefix + key.name;
                conditions.append(u" ("_s + key.name + u" = "_s + Placeholder(parameter) + u')');
                // The value comes from key_, not from the field, which may already contain the new
                // key. Post renews key_ only after the statements have run.
                values.push_back({parameter, FieldByName(key.name)->DataType, key.value});
            }
        }
        // Without a key every row of the table would change.
        if (conditions.isEmpty())
            RaiseDBError(u"Bu kayıt buradan değiştirilemez. Sistem yöneticinize başvurunuz (anahtar alanı yok)."_s);
        const QString where = u"Where"_s + conditions.join(u" And"_s + LineBreak);
        // Must run before the UPDATE. The list also contains the assigned values, which have no
        // parameter in the count and are skipped there.
        if (!supplement) RequireStoredRow(*this, table, where, values);
        statement =
            Sql(u"Update %1 Set ", Raw(UpperAscii(table))) + assignments.join(u", "_s) + u' ' + LineBreak + where;
    }
    // The new number is asked for only after an insert into the main table, so an insert into the
    // supplement can't replace LastRecordId.
    RunStatement(statement, values, State() == TDataSetState::Insert && !supplement);
    return values;
}

// After a search without a result, the key is still that of the previous row, which must not be written.
void TXQuery::RequireCurrentRow() {
    if (onRow_) return;
    // No loaded rows means that nothing is selected. If there are rows, the record could not be
    // read completely, and the user is asked to cancel, which reads it again.
    RaiseDBError(Provider()->xqRows().IsEmpty()
                     ? u"Seçili kayıt yok; işlem yapılmadı. Önce bir kayıt seçiniz."_s
                     : u"Bu kayıt tam okunamadığı için değişiklik kaydedilmedi. Vazgeç (F6) ile kaydı yeniden okutup "
                       "değişikliği tekrar giriniz."_s);
}

TXQuery::WrittenValues TXQuery::WriteTables(bool writesMain, bool writesSupplement) {
    const int mainFields = MainFieldCount();
    // A single statement succeeds or fails as a whole, so a transaction is needed only for two
    // tables. If the caller already has one open, both statements join it and the caller commits.
    if (writesMain && writesSupplement && !ZelTransac) myTransaction_ = BeginConnTransaction(connection_);
    WrittenValues written;
    try {
        if (writesMain) written = WriteTable(IUDTableName(), 0, mainFields, false);
        if (writesSupplement)
            std::ranges::move(WriteTable(SuppTableName, mainFields, columnCount_, true), std::back_inserter(written));
        if (myTransaction_) CommitConnTransaction(connection_);
        // Cleared only after the commit, so a commit that fails is still rolled back below.
        myTransaction_ = false;
    } catch (...) {
        // An error also ends the caller's transaction. ZelTransac is then false, which tells the
        // caller that there is nothing left to commit.
        Undo(connection_, ZelTransac, myTransaction_);
        throw;
    }
    return written;
}

QString TXQuery::AddQueryInfo(const QString& statement) const {
    // On SQL Server the database name decides, otherwise the user name, since in Oracle a schema
    // belongs to a user.
    const bool sharedDatabase = SameName(DataBaseType() == dtMsSQL ? DataBaseName() : UserName(), u"ZELVAR");
    if (DDLStatement || sharedDatabase || !ThreadSession) return statement;
    QString info = ThreadSession->GetExecutedSQLInfo(log_);
    OnDoCustomLogQueryInfo(const_cast<TXQuery*>(this), info);
    const bool oracle = ThreadSession->DataBaseType() == dtOracle;
    const QString call =
        oracle ? Sql(u"ZSP_SETQUERYINFO(%1,NULL ) ", info) : Sql(u"EXEC ZSP_SETQUERYINFO %1,NULL ", info);
    QString block = u"BEGIN "_s + LineBreak;
    // The call comes first in the block, so the information is set before the statement runs. Each
    // part gets a semicolon only if it doesn't already end with one.
    for (const QString& part : {call.trimmed(), statement.trimmed()}) {
        if (part.isEmpty()) continue;
        block += part;
        if (!part.endsWith(u';')) block += u';';
        block += LineBreak;
    }
    // Oracle requires a semicolon after the END of a block.
    return block + u" END"_s + (DataBaseType() == dtOracle ? u";"_s : QString());
}

void TXQuery::RunStatement(const QString& statement, const WrittenValues& values, bool mayInsert) {
    // Remembered before sending, so the error message can show the text that failed.
    lastExecuted_ = AddQueryInfo(statement);
    try {
        SendCommand(lastExecuted_, values, mayInsert);
    } catch (const Exception& error) {
        RollBackAndRaise(error);
    }
}

void TXQuery::RollBackAndRaise(const Exception& error) {
    // The rollback comes before the error is raised, so no transaction stays open while the
    // message is handled.
    Undo(connection_, ZelTransac, myTransaction_);
    RaiseDBError(error.Message(), connection_, lastExecuted_);
}

void TXQuery::SendCommand(const QString& statement, const WrittenValues& values, bool mayInsert) {
    const auto prepared = [this](const QString& text) {
        // Upper case is applied outside quotes only, so text values in the statement keep their
        // spelling.
        return PrepareSQLText(isItWorkPlace_, DataBaseType(), UpperCaseSQLOutsideQuotes(text));
    };
    const bool wantsNumber = mayInsert && GetLastRecordId && !SequenceName.trimmed().isEmpty();
    // SQL Server returns the new row's number in the same batch. A later query would return the number of a row that a
    // trigger has added elsewhere.
    const bool inOneBatch = wantsNumber && DataBaseType() != dtOracle;
    if (!inOneBatch) {
        TADOCommand command;
        command.SetConnection(connection_);
        command.CommandTimeout = connection_->CommandTimeout;
        // Without values the text isn't searched for parameters, so a colon in it isn't taken for
        // one. LockRows depends on this, because it passes a ready condition and no values.
        command.ParamCheck = !values.empty();
        command.SetCommandText(prepared(statement));
        FillParameters(command.Parameters, values);
        ExecADOCommandLogged(command);
    }
    if (!wantsNumber) return;

    TZelvarADOQuery number;
    number.Set_xqADOConnection(connection_);
    number.ParamCheck = !values.empty();
    // SCOPE_IDENTITY ignores rows that triggers add, and @@IDENTITY is used only if it is null. In
    // Oracle, CURRVAL is the number last drawn in the same database session, so it must be read
    // over the connection that did the insert.
    number.SQL().SetText(inOneBatch ? prepared(statement + LineBreak + u"SELECT ISNULL(SCOPE_IDENTITY(), @@IDENTITY)"_s)
                                    : u"SELECT "_s + SequenceName.trimmed() + u".CURRVAL FROM DUAL"_s);
    FillParameters(number.Parameters, values);
    number.ZelvarOpen();
    // If no row comes back, LastRecordId keeps its earlier value.
    if (!number.IsEmpty()) LastRecordId = int(number.Field(0)->AsInteger());
}

void TXQuery::LockRows() {
    // The condition may be stored with or without the word itself: "KOD = 5" becomes " WHERE KOD =
    // 5", and "Where KOD = 5" only gets a space.
    const QString where = lock_.where.isEmpty()                        ? QString()
                          : UpperAscii(lock_.where).contains(u"WHERE") ? u' ' + lock_.where
                                                                       : u" WHERE "_s + lock_.where;
    // Both forms keep the rows locked until the transaction ends, so the lock is useful only
    // inside an open one. The count on SQL Server touches the matching rows without sending them.
    SendCommand(DataBaseType() == dtOracle ? u"Select * From "_s + lock_.table + where + u" For Update "_s
                                           : u"Select Count(*) From "_s + lock_.table + u" (UPDLOCK)"_s + where,
                {});
}

// `key` is the key under which listeners know the row. For a changed row it is the key before the change.
void TXQuery::NotifyDataChanged(TQueryType kind, const std::vector<KeyValue>& key, const WrittenValues& written) {
    if (isDataImporting || !OnDataChanged) return;
    QStringList keys;
    QStringList newValues;
    for (const KeyValue& part : key) {
        keys.append(part.isNull ? QString() : part.value.ToText());
        // Key parts that were not written are added, so listeners get the complete new key. With
        // the key KOD 5 and only AD written as X, the key is 5 and the new values are KOD:5 and
        // AD:X.
        if (std::ranges::none_of(written, [&](const WrittenValue& value) { return SameName(value.name, part.name); }))
            newValues.append(part.name + u':' + keys.last());
    }
    // The parameters with the old key belong to the condition and are not new values, so they are
    // left out.
    for (const WrittenValue& value : written)
        if (!value.name.startsWith(OldKeyPrefix)) newValues.append(value.name + u':' + value.value.ToText());
    OnDataChanged(JoinChangeLines(keys), JoinChangeLines(newValues), kind);
}

// A key field that was not written contains the number that the database assigned.
std::vector<TXQuery::KeyValue> TXQuery::KeyOfNewRow(const WrittenValues& written) const {
    // Takes the names and their order from key_; every value is replaced below.
    std::vector<KeyValue> key = key_;
    for (KeyValue& part : key) {
        const auto found =
            std::ranges::find_if(written, [&](const WrittenValue& value) { return SameName(value.name, part.name); });
        part.value = found == written.end() ? Variant(LastRecordId) : found->value;
        part.isNull = part.value.IsNothing();
    }
    return key;
}

void TXQuery::ReopenAfter(OpenReason reason) {
    openReason_ = reason;
    // The destructor resets the reason even if ReFresh throws, so a later ordinary opening isn't
    // mistaken for one after a write.
    struct Finally {
        OpenReason& openReason;
        ~Finally() { openReason = OpenReason::Open; }
    } finally{openReason_};
    ReFresh();
}

namespace {

StoredTextReader StoredTextsOfRow(const TXQuery& query, std::function<Variant(const TField&)> storedValue) {
    // The query is captured by reference, so the reader must not outlive it. A column that the
    // query lacks gives no value, which differs from an empty text.
    return [&query, storedValue = std::move(storedValue)](const QString& column) {
        const TField* const field = query.FindField(column);
        return field ? std::optional(storedValue(*field).ToText()) : std::nullopt;
    };
}

}  // namespace

void TXQuery::Post() {
    // Must come before the test for edited fields, which looks at the record's marks.
    UpdateRecord();
    if (!AnyFieldEdited()) return;
    const bool inserting = State() == TDataSetState::Insert;
    if (!inserting) RequireCurrentRow();
    if (RightChecking) {
        inserting ? CheckRight(InsertOperation, -1343) : CheckRight(EditOperation, -1344);
        CheckDates(!inserting);
    }
    // Checked even if RightChecking is off, because a lock on a record applies in every program.
    if (!inserting)
        CheckRowLock(IUDTableName(),
                     StoredTextsOfRow(*this, [this](const TField& field) { return StoredValue(field); }),
                     EditOperation);

    const int mainFields = MainFieldCount();
    // Determined before the audit columns are filled in, so an edit in the supplement alone
    // doesn't lead to a write of the main row.
    const bool writesMain = HasEditedField(0, mainFields);
    if (writesMain) {
        bool endsQuietly = false;
        RunLockedCheck(cloPost, endsQuietly);
        // The record stays as it is, with its edited marks and its state, so the input isn't lost.
        if (endsQuietly) return;
        const bool hasInput = Modified();
        FillAuditColumns();
        FillExternalData();
        if (inserting) FillDefaults();
        SetModified(hasInput);  // the values filled in here are not the user's input
    }
    BeforePost(this);

    const WrittenValues written =
        WriteTables(writesMain, supplement_ && SuppFieldCount > 0 && HasEditedField(mainFields, columnCount_));

    constexpr int posted = 1004;
    const bool stays = inserting ? AfterInsertOpr == aiNone : AfterUpdateOpr == auNone;
    const bool isCallersTransaction = ZelTransac;
    // Copies for the case that AfterPost fails. They must be taken before the marks are cleared
    // and the key is renewed below. The old key is also the one under which listeners know a
    // changed row.
    const std::vector<Cell> unsaved = record_;
    const std::vector<KeyValue> keyBefore = key_;
    // The record counts as saved before AfterPost runs, so its handlers find the Browse state and
    // the new key.
    for (Cell& cell : record_) cell.edited = false;
    RememberKeyValues();
    SetModified(false);
    SetState(TDataSetState::Browse);
    if (tableMode_) table_->IsOlderThanSave = true;
    try {
        AfterPost(this);
    } catch (...) {
        // The caller has rolled back the transaction, so the user's input counts as unsaved again.
        if (isCallersTransaction) {
            record_ = unsaved;
            key_ = keyBefore;
            SetModified(true);
            SetState(inserting ? TDataSetState::Insert : TDataSetState::Edit);
        }
        throw;
    }
    OnPluginNotify(this, posted);
    const std::vector<KeyValue> key = inserting ? KeyOfNewRow(written) : keyBefore;
    if (stays) {
        if (inserting && tableMode_ && !StandAlone) FindRememberedKey();  // reads the new row, which isn't loaded yet
        if (FromGridCx) NotifyDataChanged(inserting ? qtInsert : qtUpdate, key, written);  // the grid has its own rows
        OnRetrieveData(foFirst, false);
    } else if (!isDataImporting) {
        // A change is reported before the reopening, under the old key. A new row is reported
        // after it, when the rows have been read again.
        if (!inserting) NotifyDataChanged(qtUpdate, key, written);
        ReopenAfter(inserting ? OpenReason::Insert : OpenReason::Update);
        if (!inserting) return;
        NotifyDataChanged(qtInsert, key, written);
        // A grid that controls the query's moves can find the new row only now.
        if (FromGrid && AfterInsertOpr != aiInsert) Move(AfterInsertOpr == aiLast ? foLast : foFirst);
    }
}

void TXQuery::Delete() {
    // A record being edited or inserted can't be deleted unless the option allows it; the call
    // then ends without an error.
    if (State() != TDataSetState::Browse && !GetOptions(xqoExternalDeleteSupport)) return;
    if (RightChecking) {
        CheckRight(DeleteOperation, -1345);
        CheckDates(false);
        bool endsQuietly = false;
        RunLockedCheck(cloDelete, endsQuietly);
        if (endsQuietly) return;
    }
    // Without a key, all rows of the table would be deleted.
    if (key_.empty())
        RaiseDBError(u"Bu kayıt buradan silinemez. Sistem yöneticinize başvurunuz (anahtar alanı yok)."_s);
    RequireCurrentRow();
    // Used twice: to check the record's lock and, after the row is gone, to remove that lock.
    const StoredTextReader stored = StoredTextsOfRow(*this, [this](const TField& field) { return StoredValue(field); });
    CheckRowLock(IUDTableName(), stored, DeleteOperation);
    // Asked only after the checks, so the user doesn't confirm a deletion that would then be
    // refused.
    ConfirmDelete();
    BeforeDelete(this);

    QStringList conditions;
    WrittenValues values;
    for (const KeyValue& key : key_) {
        TField* field = FieldByName(key.name);
        bool isNull = IsNull(field);
        OnCheckingNullField(field, false, isNull);
        if (isNull) {
            conditions.append(u" ("_s + key.name + u" Is Null )"_s);
            continue;
        }
        // No prefix is needed here, because a DELETE assigns no columns whose parameters could
        // have the same name.
        conditions.append(u" ("_s + key.name + u" = "_s + Placeholder(key.name) + u')');
        values.push_back({key.name, field->DataType, field->Value()});
    }
    RunStatement(u"Delete From "_s + UpperAscii(IUDTableName()) + u" Where"_s + conditions.join(u" And"_s), values);

    // Reached only if the deletion succeeded, since RunStatement raises an error otherwise. A row
    // that is still there keeps its lock.
    RemoveRowLock(IUDTableName(), stored);

    constexpr int deleted = 1005;
    // Copied because the event, the moves and the reopening below can change key_, while listeners
    // must get the key of the deleted row.
    const std::vector<KeyValue> deletedKey = key_;
    AfterDelete(this);
    OnPluginNotify(this, deleted);
    if (AfterDeleteOpr == adNone) {
        if (FromGridCx) NotifyDataChanged(qtDelete, deletedKey, {});
        OnRetrieveData(foFirst, false);
        return;
    }
    // The move to a neighbour uses the rows loaded before the deletion, so it has to come before
    // the reopening.
    if (AfterDeleteOpr == adNext) Move(foNext);
    if (AfterDeleteOpr == adPrior) Move(foPrior);
    NotifyDataChanged(qtDelete, deletedKey, {});
    ReopenAfter(OpenReason::Delete);
}
