/*
 * Lets scripts drive a TXQuery through members that are found by name. The functions in the
 * unnamed namespace work on the query alone, and QueryMembers gathers them into one table.
 * TZelComQuery::Members adds what needs the wrapper's own state: the string lists, cloning, the
 * event sink and the custom log information. A script's call enters through Invoke, which runs it
 * inside the wrapper's stack global. The wrapper also hangs its own handlers on the query, and
 * takes them off again before it goes away.
 */
#include "framework/data/zel_com_query.h"

#include "framework/data/query_workflow.h"
#include "framework/data/zel_field.h"
#include "framework/data/zel_strings.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/query_info.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/type_library.h"
#include "platform/runtime/handles.h"

namespace {

constexpr QStringView QueryId = u"{5E0B7F23-D61A-4C88-93F4-A2C71E9D0B46}";
const TypeLibraryEntry entry(QueryLibraryId, QueryId);

constexpr int FirstCustomModule = 5000;

// The default, aoInsert, would begin a new row after opening. Scripts expect to stand on the first
// row of the result.
TXQuery* CreateQuery(TComponent* owner) {
    TXQuery* const query = TXQuery::CreateWithDSSupport(owner, true);
    query->AfterOpenOpr = TXQuery::aoFirst;
    return query;
}

// Copies the text into the existing list instead of exchanging the list, because the query and the
// wrapper's TZelStrings both refer to that list.
void ReplaceText(TStrings& lines, const std::shared_ptr<TZelStrings>& text) {
    if (!text) RaiseFault(ScriptFault::ObjectRequired);
    lines.SetText(text->List().Text());
}

std::shared_ptr<TZelField> WrapField(TField* field) { return std::make_shared<TZelField>(field); }

// Begins a change of the row by writing the first field's own value into it.
void BeginEdit(TXQuery& query) {
    // Without a table name, master fields or an open set, the call is silently ignored and no
    // fault reaches the script. The test also protects Field(0), which needs an open set.
    if (query.TableName.isEmpty() || query.MasterFields()->Count() == 0 || !query.Active()) return;
    TField& first = *query.Field(0);
    first.SetAsString(first.AsString());
}

// Turns the script's list into key values for FindKey. An entry marked as missing becomes Null,
// which differs from an entry with an empty text.
bool FindByKey(TXQuery& query, const std::shared_ptr<TZelStrings>& keyValues) {
    constexpr int maxKeyCount = 21;
    if (!keyValues) RaiseFault(ScriptFault::ObjectRequired);
    std::vector<Variant> values;
    // Entries beyond the limit are ignored: of 25 values, the first 21 are used.
    for (int i = 0; i < std::min(keyValues->List().Count(), maxKeyCount); ++i)
        values.push_back(keyValues->IsMissing(i) ? Variant::Null() : Variant(keyValues->List()[i]));
    return query.FindKey(values);
}

// A result of false is passed on as it is. Only an exception gets the Turkish heading, and it then
// arrives as a plain Exception, whatever its type was before.
bool TestConnection(TXQuery& query) {
    try {
        return query.OpenForTestConnection();
    } catch (const Exception& error) {
        throw Exception(u"Bağlantı kurulamadı.\r\n"_s + error.Message());
    }
}

// The unnamed text keeps its place in the script's argument list but is not passed on. The numeric
// session id becomes decimal text, the form in which the query stores it.
void SwitchIPS(TXQuery& query, TZelvarProgram program, TDataBaseType type, const QString&, const QString& name,
               const QString& user, const QString& password, int sessionId) {
    query.SwitchIPS(program, type, name, user, password, QString::number(sessionId));
}

// --- Copying records for the caller ---

enum GetMode { gmCurrent, gmNext, gmPrior };
// The order fixes the numbers: grOK is 0, grBOF 1, grEOF 2 and grError 3. A new result belongs at
// the end, so that these stay as they are.
enum GetResult { grOK, grBOF, grEOF, grError };

// Scripts hold objects as 32-bit handles. A handle that doesn't lead to an object of type T ends
// in a script fault, so callers can use the reference without a test.
template <class T>
T& RequireObject(qint32 handle) {
    T* const object = ObjectOf<T>(handle);
    if (!object) RaiseFault(ScriptFault::ObjectRequired);
    return *object;
}

// A field of another query is refused with the same fault as a bad handle, so a script can't read
// or change a different query through this one.
TField& RequireFieldOfQuery(TXQuery& query, qint32 handle) {
    TField& field = RequireObject<TField>(handle);
    if (field.DataSet() != &query) RaiseFault(ScriptFault::ObjectRequired);
    return field;
}

// Optionally moves, then copies the whole current row into the caller's buffer. Unless the result
// is grOK, the buffer keeps its former values.
GetResult GetRecord(TXQuery& query, qint32 Buffer, GetMode mode, bool /*DoCheck*/) {
    // Resolved before the move, so that a bad handle leaves the query on its row.
    TRecordBuffer& buffer = RequireObject<TRecordBuffer>(Buffer);
    if (!query.Active()) return grError;
    if (mode == gmNext) query.Next();
    if (mode == gmPrior) query.Prior();
    // Tested before Bof, so a set where both flags are true reports grEOF.
    if (query.Eof()) return grEOF;
    if (query.Bof()) return grBOF;
    // Lets a script use one buffer for many rows. The values stand in the order of the query's
    // fields.
    buffer.Values.clear();
    for (const TField* field : query.Fields()) buffer.Values.push_back(field->Value());
    return grOK;
}

// A blob counts as 64 whatever its length. Fields of 4 and 20 bytes and one blob give 4 + 20 + 64
// = 88.
int GetRecordSize(TXQuery& query) {
    constexpr int blobSize = 64;
    int size = 0;
    for (const TField* field : query.Fields()) size += field->IsBlob() ? blobSize : field->DataSize();
    return size;
}

// Replaces the buffer's content with this one value. A null value is stored as well, and the
// result false tells the script about it.
bool GetFieldData(TXQuery& query, qint32 Field, qint32 Buffer) {
    const TField& field = RequireFieldOfQuery(query, Field);
    RequireObject<TRecordBuffer>(Buffer).Values = {field.Value()};
    return !field.IsNull();
}

// The counterpart of GetFieldData: it takes the first value in the buffer, whichever field is
// named. An emptied buffer, such as after FreeRecordBuffer, sets the field to Null.
void SetFieldData(TXQuery& query, qint32 Field, qint32 Buffer) {
    const std::vector<Variant>& values = RequireObject<TRecordBuffer>(Buffer).Values;
    RequireFieldOfQuery(query, Field).SetValue(values.empty() ? Variant::Null() : values.front());
}

// --- Members of the query ---

using Q = TXQuery;

// A public data member of the query as a property.
template <auto Member>
struct Stored;
// Takes the pointer apart into owner and value type. Owner may be a base class: AfterOpenOpr, for
// example, is declared in TXZelSet, while Get and Set still receive a TXQuery.
template <class Owner, class Value, Value Owner::*Member>
struct Stored<Member> {
    static Value Get(TXQuery& query) { return query.*Member; }
    static void Set(TXQuery& query, Value value) { query.*Member = std::move(value); }
    static void AddTo(MembersOf<TXQuery>& members, const QString& name) { members.Property(name, Get, Set); }
};

// The names are what scripts look up, so even the spelling of IsCursonOpen must stay. Lambdas pick
// the wanted overload where a method such as Next has several. Open passes the query's own text to
// RecSQL.
void AddBrowsing(MembersOf<Q>& table) {
    table.Method(u"First"_s, [](Q& query) { query.First(); })
        .Method(u"Next"_s, [](Q& query) { query.Next(); })
        .Method(u"Last"_s, [](Q& query) { query.Last(); })
        .Method(u"Prior"_s, [](Q& query) { query.Prior(); })
        .Method(u"NextEOFCheck"_s, [](Q& query, bool CheckEOF) { query.Next(CheckEOF); })
        .Method(u"PriorBOFCheck"_s, [](Q& query, bool CheckBOF) { query.Prior(CheckBOF); })
        .Method(u"MoveBy"_s, &Q::MoveBy)
        .Method(u"Open"_s, [](Q& query) { query.RecSQL(query.SQL()->Text()); })
        .Method(u"Close"_s, [](Q& query) { query.Close(); })
        .Property(u"Found"_s, &Q::Found)
        .Property(u"EOF"_s, &Q::Eof)
        .Property(u"BOF"_s, &Q::Bof)
        .Property(u"IsEmpty"_s, &Q::IsEmpty)
        .Property(u"Active"_s, &Q::Active, &Q::SetActive)
        .Property(u"State"_s, &Q::State)
        .Property(u"RecStatus"_s, &Q::State)
        .Method(u"IsCursonOpen"_s, &Q::Active)
        .Property(u"FieldCount"_s, [](Q& query) { return query.GetFieldCount(); });
}

// Edit goes to BeginEdit, so on a query without a table name or master fields it has no effect.
void AddEditing(MembersOf<Q>& table) {
    table.Method(u"Insert"_s, &Q::Insert)
        .Method(u"Edit"_s, BeginEdit)
        .Method(u"Post"_s, &Q::Post)
        .Method(u"Cancel"_s, &Q::Cancel)
        .Method(u"Delete"_s, &Q::Delete);
}

// Setting SQLText changes the query's list and thereby closes an open set. WhereValues accepts any
// index and returns an empty text.
void AddStatements(MembersOf<Q>& table) {
    table
        .Property(
            u"SQLText"_s, [](Q& query) { return query.SQL()->Text(); },
            [](Q& query, const QString& text) { query.SQL()->SetText(text); })
        .Method(u"RecSQL"_s, [](Q& query, const QString& SQL) { return query.RecSQL(SQL); })
        .Method(u"Execute"_s, [](Q& query, const QString& SQL) { query.Execute(SQL); })
        .Item(u"Params"_s, &Q::GetParams, &Q::SetParams)
        .Method(u"GetFilter"_s, &Q::GetFilter)
        .Item(u"FindValues"_s, &Q::GetFindValues)
        .Item(u"WhereValues"_s, [](Q&, int) { return QString(); })
        .Method(u"FindKey"_s, FindByKey);
}

// FieldByName and Fields return a new wrapper at each call, around the query's own field.
// FreeRecordBuffer only empties the buffer: the object and its handle remain.
void AddFields(MembersOf<Q>& table) {
    table.Method(u"FieldByName"_s, [](Q& query, const QString& name) { return WrapField(query.FieldByName(name)); })
        .Item(u"Fields"_s, [](Q& query, int index) { return WrapField(query.Field(index)); })
        .Property(u"FieldDefs"_s, [](Q& query) { return std::make_shared<TZelFieldDefs>(&query); })
        .Method(u"AssignFieldDefs"_s, [](Q&, int) {})  // does nothing, because the definitions always exist
        .Method(u"GetRecord"_s, GetRecord)
        .Method(u"GetRecordSize"_s, GetRecordSize)
        .Method(u"GetFieldData"_s, GetFieldData)
        .Method(u"SetFieldData"_s, SetFieldData)
        .Method(u"FreeRecordBuffer"_s, [](Q&, qint32 Buffer) { RequireObject<TRecordBuffer>(Buffer).Values.clear(); })
        .Property(u"IntXqAdr"_s, [](Q& query) { return HandleOf(&query); });
}

// These members are written directly, without a setter, so a change neither closes the query nor
// reads its rows again.
void AddSettings(MembersOf<Q>& table) {
    Stored<&Q::TableName>::AddTo(table, u"TableName"_s);
    Stored<&Q::AfterDeleteOpr>::AddTo(table, u"AfterDeleteOpr"_s);
    Stored<&Q::AfterInsertOpr>::AddTo(table, u"AfterInsertOpr"_s);
    Stored<&Q::AfterOpenOpr>::AddTo(table, u"AfterOpenOpr"_s);
    Stored<&Q::AfterUpdateOpr>::AddTo(table, u"AfterUpdateOpr"_s);
    Stored<&Q::DefaultDataBase>::AddTo(table, u"DefaultDatabase"_s);
    Stored<&Q::DeleteWarning>::AddTo(table, u"DeleteWarning"_s);
    Stored<&Q::ExtraFields>::AddTo(table, u"ExtraFields"_s);
    Stored<&Q::LockDateFields>::AddTo(table, u"LockDateFields"_s);
    Stored<&Q::ReportQuery>::AddTo(table, u"ReportQuery"_s);
    Stored<&Q::RightChecking>::AddTo(table, u"RightChecking"_s);
    Stored<&Q::SuppFieldCount>::AddTo(table, u"SuppFieldCount"_s);
    Stored<&Q::SuppTableName>::AddTo(table, u"SuppTableName"_s);
    Stored<&Q::PacketSize>::AddTo(table, u"PacketSize"_s);
    Stored<&Q::FromGrid>::AddTo(table, u"FromGrid"_s);
    Stored<&Q::ZelTransac>::AddTo(table, u"ZelTransac"_s);
}

// The login setters that come from TXZelSet close an open query when the value differs, so a
// script should set them before it opens the query. Setting an equal value changes nothing.
void AddLogin(MembersOf<Q>& table) {
    table.Property(u"DatabaseName"_s, &Q::DataBaseName, &Q::SetDataBaseName)
        .Property(u"DatabaseType"_s, &Q::DataBaseType, &Q::SetDataBaseType)
        .Property(u"UserName"_s, &Q::UserName, &Q::SetUserName)
        // A script may set the password, but not read that of the session.
        .Property(
            u"Password"_s, [](Q&) { return QString(); }, &Q::SetPassWord)
        .Property(u"DBHostName"_s, &Q::DBHostName, &Q::SetDBHostName)
        .Property(u"ZelvarProgram"_s, &Q::ZelvarProgram, &Q::SetZelvarProgram)
        .Property(u"IPSSessionId"_s, &Q::IPSSessionId, &Q::SetIPSSessionId)
        .Property(u"IsItWorkplace"_s, &Q::IsItWorkPlace, &Q::SetIsItWorkPlace)
        .Property(u"Log"_s, &Q::Log, &Q::SetLog)
        .Property(
            u"MasterFieldText"_s, [](Q& query) { return query.MasterFields()->Text(); },
            [](Q& query, const QString& text) { query.MasterFields()->SetText(text); })
        .Method(u"SwitchMultiLogin"_s,
                [](Q& query, TZelvarProgram NP, TDataBaseType DBType, const QString& DBHostName, const QString& DBName,
                   const QString& DBUserName, const QString& DBPassWord) {
                    query.SwitchMultiLogin(NP, DBType, DBHostName, DBName, DBUserName, DBPassWord);
                })
        .Method(u"SwitchIPS"_s, SwitchIPS)
        .Method(u"ConnectionTest"_s, TestConnection)
        .Method(u"MakeQueryUniDirect"_s, &Q::MakeQueryUniDirect)
        .Method(u"DateTimeToDB"_s, [](Q&, const Variant& date) { return DateToDBStr(ToScriptDate(date)); })
        .Method(u"FloatToDB"_s, [](Q&, double value) { return FloatToDisplayStr(value); });
}

// The two policy members don't use the query. They act on the table whose name the script passes.
void AddWorkflow(MembersOf<Q>& table) {
    table.Method(u"DoWorkPlaceBeforePost"_s, DoWorkPlaceBeforePost)
        .Method(u"DoWorkPlaceAfterPost"_s, DoWorkPlaceAfterPost)
        .Method(u"AddWorkplacePolicy"_s, [](Q&, const QString& TableName) { AddWorkplacePolicy(TableName); })
        .Method(u"DropWorkplacePolicy"_s, [](Q&, const QString& TableName) { DropWorkplacePolicy(TableName); });
}

AutomationMembers QueryMembers() {
    MembersOf<Q> table(u"IZelJastrel"_s);
    // A further group of members reaches scripts only when its function is added to this list.
    for (const auto add : {AddBrowsing, AddEditing, AddStatements, AddFields, AddSettings, AddLogin, AddWorkflow})
        add(table);
    return table;
}

// Calls a member of the script's object, if the object has one of that name.
void CallMemberIfPresent(AutomationObject& sink, QStringView name, std::vector<Variant> arguments) {
    if (const int member = sink.FindMember(name); member != AutomationObject::NoMember)
        sink.Invoke(member, AutomationObject::Access::Call, arguments);
}

template <class Handler>
void RemoveOwnHandler(Handler& event, Handler& own) {
    // If someone has since put another handler on the event, that one stays. The wrapper's own
    // copy is emptied in both cases.
    if (event == own) event.Clear();
    own.Clear();
}

}  // namespace

// Query must not be null, because its lists are read at once. FreeQuery decides whether the
// destructor deletes it.
TZelComQuery::TZelComQuery(TXQuery* Query, bool FreeQuery, std::shared_ptr<IStackGlobal> StackGlobal)
    : TBasisAutoIntfObject(QueryTypeLibrary, QueryId, QueryLibraryId),
      FXQuery(Query),
      FMustFree(FreeQuery),
      FStackGlobal(std::move(StackGlobal)),
      FSQL(std::make_shared<TZelStrings>(Query->SQL())),
      FMasterFields(std::make_shared<TZelStrings>(Query->MasterFields())) {
    // Replaces the query's log setting by that of the session: logging is on only if the session
    // keeps logs.
    Use()->DirectLog(true);
}

// StackGlobal is copied, not moved, into the last argument. The order in which arguments are
// evaluated is not fixed, so a move could empty the pointer before the first argument uses it.
TZelComQuery::TZelComQuery(TComponent* AOwner, std::shared_ptr<IStackGlobal> StackGlobal)
    : TZelComQuery(RunInStackGlobal(*StackGlobal, [&] { return CreateQuery(AOwner); }), true, StackGlobal) {}

TZelComQuery::~TZelComQuery() {
    if (!FXQuery) return;
    // The handlers refer to this object, so they must come off even if the query is not deleted
    // here and lives on.
    RemoveSinkHandlers();
    RemoveOwnHandler(FXQuery->OnDoCustomLogQueryInfo, infoHandler_);
    if (FMustFree) delete &*Use();
}

// Gives members a clear script fault when the query is gone, in place of an access through an
// empty pointer.
TXQuery& TZelComQuery::Query() const {
    if (!FXQuery) RaiseFault(ScriptFault::ObjectNotSet);
    return *FXQuery;
}

Variant TZelComQuery::Invoke(int member, Access access, std::span<Variant> arguments) {
    return RunInStackGlobal(*FStackGlobal, [&] { return TBasisAutoIntfObject::Invoke(member, access, arguments); });
}

// The new wrapper owns the cloned query and shares the stack global. The event sink and the custom
// log values of this wrapper are not handed on.
IZelJastrel TZelComQuery::Clone() const {
    std::unique_ptr<TXQuery> query = Use()->Clone();
    query->AfterOpenOpr = TXQuery::aoFirst;
    // Remembered because the wrapper's constructor overwrites it through DirectLog. If the copy
    // has its log off while the session keeps logs, the constructor switches it on and SetLog
    // switches it off again.
    const bool logs = query->Log();
    const auto clone = std::make_shared<TZelComQuery>(query.release(), true, FStackGlobal);
    clone->Query().SetLog(logs);
    return clone;
}

// --- Events ---

// Keeps an existing OnDataChanged handler, so that a grid that follows the query directly still gets its changes.
void TZelComQuery::SetCQEvents(const std::shared_ptr<AutomationObject>& sink) {
    // The handlers read this member at each event, so it is set before they are attached. An empty
    // sink only detaches, which also works when the query is gone. A new sink then raises
    // ObjectNotSet in Query().
    FXQEvents = sink;
    // Comes before the test of OnDataChanged, which would otherwise take this wrapper's earlier
    // handler for a foreign one.
    if (FXQuery) RemoveSinkHandlers();
    if (!sink) return;
    TXQuery& query = Query();
    // Unlike OnDataChanged, this replaces whatever handler is there.
    query.OnRetrieveData = fetchHandler_ = std::bind_front(&TZelComQuery::ForwardFetch, this);
    if (!query.OnDataChanged)
        query.OnDataChanged = changeHandler_ = std::bind_front(&TZelComQuery::ForwardChange, this);
}

void TZelComQuery::RemoveSinkHandlers() {
    RemoveOwnHandler(FXQuery->OnRetrieveData, fetchHandler_);
    RemoveOwnHandler(FXQuery->OnDataChanged, changeHandler_);
}

// A sink that implements IZelJastrelEvents is called directly, any other one by member name. The
// sink needs no test for null, because SetCQEvents attaches this handler only with a sink and
// removes it when the sink is cleared.
void TZelComQuery::ForwardFetch(TFetchOperation operation, bool findKeyState) const {
    const std::shared_ptr<AutomationObject> sink = FXQEvents;  // a copy, because the handler may replace FXQEvents
    if (auto* events = dynamic_cast<IZelJastrelEvents*>(sink.get()))
        events->OnRetrieveData(operation, findKeyState);
    else
        CallMemberIfPresent(*sink, u"OnRetrieveData", {Variant(int(operation)), Variant(findKeyState)});
}

// Works like ForwardFetch. The kind reaches the interface as a TQueryType, but a member found by
// name as a plain number.
void TZelComQuery::ForwardChange(const QString& values, const QString& newValues, int kind) const {
    const std::shared_ptr<AutomationObject> sink = FXQEvents;
    if (auto* events = dynamic_cast<IZelJastrelEvents*>(sink.get()))
        events->OnDataChanged(values, newValues, TQueryType(kind));
    else
        CallMemberIfPresent(*sink, u"OnDataChanged", {Variant(values), Variant(newValues), Variant(kind)});
}

// --- Information for the database's logs ---

// Sets this object's handler only while a custom module is set, so that a form's own handler is otherwise kept.
void TZelComQuery::SetCustomMdlNo(int value) {
    TXQuery& query = Query();
    // Removed first in every case, so going from 5000 to 4999 takes the handler off and a repeated
    // call doesn't leave an old one behind.
    RemoveOwnHandler(query.OnDoCustomLogQueryInfo, infoHandler_);
    // The text is built when the query asks for it, so a program number or caption set later is
    // still included. A handler that a form had set is replaced here and not restored afterwards.
    if (value >= FirstCustomModule)
        query.OnDoCustomLogQueryInfo = infoHandler_ = [this](TXQuery*, QString& info) { info = QueryInfo(); };
    FCustomMdlNo = value;
}

QString TZelComQuery::QueryInfo() const {
    const TBasisClass& session = Session();
    // The last argument follows the same session setting that DirectLog checks.
    return QueryInfoText(session, {FCustomMdlNo, FCustomPrgNo, u"ZDI"_s, FCustomCaption},
                         session.Log_Tutulacak() == u'E');
}

const AutomationMembers& TZelComQuery::Members() const {
    using Self = TZelComQuery;
    using Strings = std::shared_ptr<TZelStrings>;
    // Built at the first call and then shared by all wrappers. The functions therefore receive the
    // object as their first parameter and must not capture one.
    static const AutomationMembers members =
        MembersOf<Self>(u"IZelJastrel"_s)
            .Includes(QueryMembers())
            .Property(u"SQL"_s, &Self::SQL,
                      [](Self& self, const Strings& value) { ReplaceText(self.FSQL->List(), value); })
            .Property(u"MasterFields"_s, &Self::MasterFields,
                      [](Self& self, const Strings& value) { ReplaceText(self.FMasterFields->List(), value); })
            .Method(u"Clone"_s, &Self::Clone)
            .Property(u"CQEvents"_s, &Self::CQEvents, &Self::SetCQEvents)
            .Property(u"CustomMdlNo"_s, &Self::CustomMdlNo, &Self::SetCustomMdlNo)
            .Property(u"CustomPrgNo"_s, &Self::CustomPrgNo, &Self::SetCustomPrgNo)
            .Property(u"CustomCaption"_s, &Self::CustomCaption, &Self::SetCustomCaption);
    return members;
}
