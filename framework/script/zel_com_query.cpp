#include "framework/script/zel_com_query.h"

#include "framework/data/xquery.h"
#include "framework/data/zel_strings.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/query_info.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/type_library.h"
#include "framework/script/zel_field.h"
#include "moc_zel_com_query.cpp"

namespace {

constexpr QStringView QueryId = u"{5E0B7F23-D61A-4C88-93F4-A2C71E9D0B46}";
const TypeLibraryEntry entry(QueryLibraryId, QueryId);
const ClassRegistration<ZelPTXQuery> factory;

constexpr int FirstCustomModule = 5000;

TXQuery* NewQuery(TComponent* owner) {
    TXQuery* const query = TXQuery::CreateWithDSSupport(owner, true);
    query->AfterOpenOpr = TXQuery::aoFirst;
    return query;
}

void ReplaceText(TStrings& lines, const std::shared_ptr<TZelStrings>& text) {
    if (!text) RaiseFault(ScriptFault::ObjectRequired);
    lines.SetText(text->List().Text());
}

std::shared_ptr<TZelField> FieldObject(TField* field) { return std::make_shared<TZelField>(field); }

// Writes the first field's own value, which begins a change of the row.
void BeginEdit(TXQuery& query) {
    if (query.TableName.isEmpty() || query.MasterFields()->Count() == 0 || !query.Active()) return;
    TField& first = *query.Field(0);
    first.SetAsString(first.AsString());
}

bool FindByKey(TXQuery& query, const std::shared_ptr<TZelStrings>& keyValues) {
    constexpr int mostKeys = 21;
    if (!keyValues) RaiseFault(ScriptFault::ObjectRequired);
    std::vector<Variant> values;
    for (int i = 0; i < std::min(keyValues->List().Count(), mostKeys); ++i)
        values.push_back(keyValues->IsMissing(i) ? Variant::Null() : Variant(keyValues->List()[i]));
    return query.FindKey(values);
}

// Of the current row.
QString KeyValue(TXQuery& query, int index) {
    const TStrings& keys = *query.MasterFields();
    if (index < 0 || index >= keys.Count() || !query.Active()) return {};
    const QString name = keys[index];
    return query.FieldByName(name.startsWith(u'*') ? name.sliced(1) : name)->AsString();
}

bool TestConnection(TXQuery& query) {
    try {
        return query.OpenForTestConnection();
    } catch (const Exception& error) {
        throw Exception(u"Bağlantı kurulamadı.\r\n"_s + error.Message());
    }
}

void SwitchIPS(TXQuery& query, TZelvarProgram program, TDataBaseType type, const QString&, const QString& name,
               const QString& user, const QString& password, int sessionId) {
    query.SwitchMultiLogin(program, type, name, user, password);
    query.SetIPSSessionId(QString::number(sessionId));
}

// A public data member of the query as a property.
template <auto Member>
struct Stored;
template <class Owner, class Value, Value Owner::*Member>
struct Stored<Member> {
    static Value Get(TXQuery& query) { return query.*Member; }
    static void Set(TXQuery& query, Value value) { query.*Member = std::move(value); }
    static void AddTo(MembersOf<TXQuery>& members, const QString& name) { members.Property(name, Get, Set); }
};

}  // namespace

TZelComQuery::TZelComQuery(TXQuery* Query, bool FreeQuery, std::shared_ptr<IStackGlobal> StackGlobal)
    : ZelRootObject(Query, QueryId, QueryTypeLibrary, QueryLibraryId),
      FXQuery(Query),
      FMustFree(FreeQuery),
      FStackGlobal(std::move(StackGlobal)),
      FSQL(std::make_shared<TZelStrings>(Query->SQL())),
      FMasterFields(std::make_shared<TZelStrings>(Query->MasterFields())) {
    RunInStackGlobal(*FStackGlobal, [&] { Query->DirectLog(Session().Log_Tutulacak() == u'E'); });
}

TZelComQuery::TZelComQuery(TComponent* AOwner, std::shared_ptr<IStackGlobal> StackGlobal)
    : TZelComQuery(RunInStackGlobal(*StackGlobal, [&] { return NewQuery(AOwner); }), true, StackGlobal) {}

TZelComQuery::~TZelComQuery() {
    if (!FXQuery) return;
    const StackGlobalBlock block(*FStackGlobal);
    if (FMustFree)
        delete FXQuery.data();
    else if (FCustomMdlNo >= FirstCustomModule)
        static_cast<TXQuery&>(*FXQuery).OnDoCustomLogQueryInfo.Clear();
}

Variant TZelComQuery::Invoke(int member, Access access, std::span<Variant> arguments) {
    return RunInStackGlobal(*FStackGlobal, [&] { return ZelRootObject::Invoke(member, access, arguments); });
}

std::shared_ptr<TZelComQuery> TZelComQuery::Clone() const {
    std::unique_ptr<TXQuery> query = Root<TXQuery>().Clone();
    query->AfterOpenOpr = TXQuery::aoFirst;
    return std::make_shared<TZelComQuery>(query.release(), true, FStackGlobal);
}

// The query asks for its information only while a custom program is named, so that a form's own handler stays.
void TZelComQuery::SetCustomMdlNo(int value) {
    TXQuery& query = Root<TXQuery>();
    if (value >= FirstCustomModule)
        query.OnDoCustomLogQueryInfo = [this](TXQuery*, QString& info) { info = QueryInfo(); };
    else if (FCustomMdlNo >= FirstCustomModule)
        query.OnDoCustomLogQueryInfo.Clear();
    FCustomMdlNo = value;
}

QString TZelComQuery::QueryInfo() const {
    const TBasisClass& session = Session();
    return QueryInfoText(session, {FCustomMdlNo, FCustomPrgNo, u"ZDI"_s, FCustomCaption},
                         session.Log_Tutulacak() == u'E');
}

const AutomationMembers& TZelComQuery::QueryMembers() {
    using Q = TXQuery;
    static const AutomationMembers members = [] {
        MembersOf<Q> table(u"IZelJastrel"_s);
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
            .Property(u"FieldCount"_s, [](Q& query) { return query.FieldCount(); });

        table.Method(u"Insert"_s, &Q::Insert)
            .Method(u"Edit"_s, BeginEdit)
            .Method(u"Post"_s, &Q::Post)
            .Method(u"Cancel"_s, &Q::Cancel)
            .Method(u"Delete"_s, &Q::Delete);

        table
            .Property(
                u"SQLText"_s, [](Q& query) { return query.SQL()->Text(); },
                [](Q& query, const QString& text) { query.SQL()->SetText(text); })
            .Method(u"RecSQL"_s, [](Q& query, const QString& SQL) { return query.RecSQL(SQL); })
            .Method(u"Execute"_s, [](Q& query, const QString& SQL) { query.Execute(SQL); })
            .Item(u"Params"_s, &Q::GetParams, &Q::SetParams)
            .Method(u"GetFilter"_s, &Q::GetFilter)
            .Item(u"FindValues"_s, KeyValue)
            .Item(u"WhereValues"_s, [](Q&, int) { return QString(); })
            .Method(u"FindKey"_s, FindByKey);

        table
            .Method(u"FieldByName"_s,
                    [](Q& query, const QString& name) { return FieldObject(query.FieldByName(name)); })
            .Item(u"Fields"_s, [](Q& query, int index) { return FieldObject(query.Field(index)); })
            .Property(u"FieldDefs"_s, [](Q& query) { return std::make_shared<TZelFieldDefs>(&query); });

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

        table.Property(u"DatabaseName"_s, &Q::DataBaseName, &Q::SetDataBaseName)
            .Property(u"DatabaseType"_s, &Q::DataBaseType, &Q::SetDataBaseType)
            .Property(u"UserName"_s, &Q::UserName, &Q::SetUserName)
            // Written only: a script has no use for the password of the session.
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
                    [](Q& query, TZelvarProgram NP, TDataBaseType DBType, const QString& DBHostName,
                       const QString& DBName, const QString& DBUserName, const QString& DBPassWord) {
                        query.SwitchMultiLogin(NP, DBType, DBHostName, DBName, DBUserName, DBPassWord);
                    })
            .Method(u"SwitchIPS"_s, SwitchIPS)
            .Method(u"ConnectionTest"_s, TestConnection)
            .Method(u"MakeQueryUniDirect"_s, &Q::MakeQueryUniDirect)
            .Method(u"DateTimeToDB"_s, [](Q&, const Variant& date) { return DateToDBStr(ToScriptDate(date)); })
            .Method(u"FloatToDB"_s, [](Q&, double value) { return FloatToDisplayStr(value); });
        return table;
    }();
    return members;
}

const AutomationMembers& TZelComQuery::Members() const {
    using Self = TZelComQuery;
    using Strings = std::shared_ptr<TZelStrings>;
    static const AutomationMembers members =
        MembersOf<Self>(u"IZelJastrel"_s)
            .Includes(QueryMembers())
            .Property(u"SQL"_s, &Self::SQL,
                      [](Self& self, const Strings& value) { ReplaceText(self.FSQL->List(), value); })
            .Property(u"MasterFields"_s, &Self::MasterFields,
                      [](Self& self, const Strings& value) { ReplaceText(self.FMasterFields->List(), value); })
            .Method(u"Clone"_s, &Self::Clone)
            .Property(u"CustomMdlNo"_s, &Self::CustomMdlNo, &Self::SetCustomMdlNo)
            .Property(u"CustomPrgNo"_s, &Self::CustomPrgNo, &Self::SetCustomPrgNo)
            .Property(u"CustomCaption"_s, &Self::CustomCaption, &Self::SetCustomCaption);
    return members;
}

std::shared_ptr<AutomationObject> ZelPTXQuery::GetZelvarCOMInterface(TObject* object) const {
    return std::make_shared<TZelComQuery>(&dynamic_cast<TXQuery&>(*object), false, GetThreadStackGlobal());
}
