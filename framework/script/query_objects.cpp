/*
 * Implements the objects with which a formula uses the database: a query, its fields and its SQL
 * text. The query object holds the text in a list and copies it to the TXQuery on Open and when
 * SQL is assigned; RecSQL also stores its text in the list before passing it on. Queries and
 * fields are held through QPointer, so using one after its target was destroyed raises
 * ObjectNotSet instead of reaching freed memory. Field objects only refer to the fields of the
 * query and don't own them.
 */
#include "framework/script/query_objects.h"

#include "framework/data/xquery.h"
#include "framework/foundation/type_library.h"
#include "platform/data/field.h"

namespace {

constexpr QStringView QueryId = u"{7BDFF10E-D5C3-4484-A19D-160992E29623}";
constexpr QStringView FieldId = u"{D274DF79-6ABC-4DFE-BC55-F902C6D8C570}";
constexpr QStringView StringsId = u"{6108CC09-11E4-4FCD-9305-9E2C7BAF9BFD}";
const TypeLibraryEntry entries[] = {
    {ScriptQueryLibraryId, QueryId},
    {ScriptQueryLibraryId, FieldId},
    {ScriptQueryLibraryId, StringsId},
};

TXQuery* CreateQuery(TComponent* owner) {
    auto* const query = new TXQuery(owner);
    // Only queries created here get this setting; one handed to the other constructor keeps its
    // own.
    query->AfterOpenOpr = aoFirst;
    return query;
}

// Returns null for a field without a value, which the query itself reads as an empty text or an empty date.
Variant ValueOrNull(const TField& field) {
    // The cast gives null if the field belongs to a dataset of another class. Then
    // `field.IsNull()` alone decides; otherwise the query can also declare a value missing that
    // the field itself reports as present.
    const auto* const query = dynamic_cast<const TXQuery*>(field.DataSet());
    return field.IsNull() || (query && query->IsNull(&field)) ? Variant::Null() : field.Value();
}

}  // namespace

TZelIntStrings::TZelIntStrings() : TBasisAutoIntfObject(ScriptQueryTypeLibrary, StringsId, ScriptQueryLibraryId) {}

// These members change only the list. A line added after Open reaches the TXQuery when the text is
// copied the next time.
const AutomationMembers& TZelIntStrings::Members() const {
    using Self = TZelIntStrings;
    static const AutomationMembers members =
        MembersOf<Self>(u"IIntStrings"_s)
            .Property(
                u"Text"_s, [](Self& self) { return self.SQL.Text(); },
                [](Self& self, const QString& text) { self.SQL.SetText(text); })
            .Method(u"Add"_s, [](Self& self, const QString& line) { self.SQL.Add(line); })
            .Method(u"Append"_s, [](Self& self, const QString& line) { self.SQL.Add(line); })
            .Item(u"Items"_s, [](Self& self, int index) { return self.SQL[index]; });
    return members;
}

TZelIntField::TZelIntField(TField* field)
    : TBasisAutoIntfObject(ScriptQueryTypeLibrary, FieldId, ScriptQueryLibraryId), FField(field) {
    // A reused field object would stay alive with other contents, and FField would go on pointing
    // to it. Excluding it lets the pointer become null when the query drops the field.
    if (field) field->ExcludeFromReuse();
}

// Every member of the table below fetches the field through this function on each access, so a
// script may keep the object longer than the field exists. The static_cast holds because the
// constructor accepts nothing but a TField.
TField& TZelIntField::Field() const {
    if (!FField) RaiseFault(ScriptFault::ObjectNotSet);
    return static_cast<TField&>(*FField);
}

const AutomationMembers& TZelIntField::Members() const {
    using Self = TZelIntField;
    // AsVariant is the one getter that tells a missing value from an empty one, through
    // ValueOrNull; the others return what the field converts it to. AsDateTime accepts any variant
    // and leaves the conversion to ToScriptDate.
    static const AutomationMembers members =
        MembersOf<Self>(u"IIntField"_s)
            .Property(u"FieldName"_s, [](Self& self) { return self.Field().FieldName; })
            .Property(u"DataType"_s, [](Self& self) { return int(self.Field().DataType); })
            .Property(
                u"AsString"_s, [](Self& self) { return self.Field().AsString(); },
                [](Self& self, const QString& value) { self.Field().SetAsString(value); })
            .Property(
                u"AsInteger"_s, [](Self& self) { return int(self.Field().AsInteger()); },
                [](Self& self, int value) { self.Field().SetAsInteger(value); })
            .Property(
                u"AsDateTime"_s, [](Self& self) { return Variant::Date(self.Field().AsDateTime()); },
                [](Self& self, const Variant& value) { self.Field().SetAsDateTime(ToScriptDate(value)); })
            .Property(
                u"AsVariant"_s, [](Self& self) { return ValueOrNull(self.Field()); },
                [](Self& self, const Variant& value) { self.Field().SetValue(value); })
            .Property(
                u"AsFloat"_s, [](Self& self) { return self.Field().AsFloat(); },
                [](Self& self, double value) { self.Field().SetAsFloat(value); });
    return members;
}

// FSQL starts empty whatever text the given query has, and Open replaces the query's text with
// FSQL. FreeQuery decides whether the destructor deletes the query.
TZelIntXQuery::TZelIntXQuery(TXQuery* query, bool FreeQuery)
    : TBasisAutoIntfObject(ScriptQueryTypeLibrary, QueryId, ScriptQueryLibraryId),
      FXQuery(query),
      FMustFree(FreeQuery),
      FSQL(std::make_shared<TZelIntStrings>()) {}

// The new query is deleted together with this object, even if its owner lives on.
TZelIntXQuery::TZelIntXQuery(TComponent* owner) : TZelIntXQuery(CreateQuery(owner), true) {}

TZelIntXQuery::~TZelIntXQuery() {
    // If the owner has already destroyed the query, FXQuery is null and the delete does nothing,
    // so the query isn't freed twice.
    if (FMustFree) delete static_cast<TXQuery*>(FXQuery.data());
}

// The test is repeated on each call because the query can disappear between two statements of a
// script, for example with its form.
TXQuery& TZelIntXQuery::Query() const {
    if (!FXQuery) RaiseFault(ScriptFault::ObjectNotSet);
    return static_cast<TXQuery&>(*FXQuery);
}

void TZelIntXQuery::CopyTextToQuery() { Query().SQL()->SetText(FSQL->SQL.Text()); }

const AutomationMembers& TZelIntXQuery::Members() const {
    using Self = TZelIntXQuery;
    // A null field also becomes an object, which raises ObjectNotSet when it is used. The lambda
    // captures nothing, so the copies in the static table remain valid after this call.
    const auto field = [](TField* field) { return std::make_shared<TZelIntField>(field); };
    static const AutomationMembers members =
        MembersOf<Self>(u"IIntXQuery"_s)
            .Method(u"First"_s, [](Self& self) { self.Query().First(); })
            .Method(u"Last"_s, [](Self& self) { self.Query().Last(); })
            .Method(u"Next"_s, [](Self& self) { self.Query().Next(); })
            .Method(u"Prior"_s, [](Self& self) { self.Query().Prior(); })
            .Method(u"Open"_s,
                    [](Self& self) {
                        // Lines changed since the last copy take effect only through this step, so
                        // it must come before activation. Setting Active to true skips it and
                        // works with the text copied last.
                        self.CopyTextToQuery();
                        self.Query().SetActive(true);
                    })
            .Method(u"Close"_s, [](Self& self) { self.Query().Close(); })
            .Property(u"Found"_s, [](Self& self) { return self.Query().Found(); })
            .Property(u"EOF"_s, [](Self& self) { return self.Query().Eof(); })
            .Property(u"BOF"_s, [](Self& self) { return self.Query().Bof(); })
            .Item(u"Fields"_s, [field](Self& self, int index) { return field(self.Query().Field(index)); })
            .Property(u"FieldCount"_s, [](Self& self) { return self.Query().FieldCount(); })
            .Property(u"IsEmpty"_s, [](Self& self) { return self.Query().IsEmpty(); })
            .Method(u"MoveBy"_s, [](Self& self, int distance) { return self.Query().MoveBy(distance); })
            .Method(u"RecSQL"_s,
                    [](Self& self, const QString& text) {
                        // SQL then shows the text passed to RecSQL. A script that already holds
                        // the list sees the change too, because the getter returns the list
                        // itself. Execute leaves the list alone.
                        self.FSQL->SQL.SetText(text);
                        return self.Query().RecSQL(text);
                    })
            .Method(u"Execute"_s, [](Self& self, const QString& text) { self.Query().Execute(text); })
            .Method(u"Cancel"_s, [](Self& self) { self.Query().Cancel(); })
            .Method(u"Insert"_s, [](Self& self) { self.Query().Insert(); })
            .Method(u"Delete"_s, [](Self& self) { self.Query().Delete(); })
            .Property(
                u"SQL"_s, [](Self& self) { return self.FSQL; },
                [](Self& self, const std::shared_ptr<TZelIntStrings>& text) {
                    // A null list must not get into FSQL, because CopyTextToQuery dereferences it
                    // without a test.
                    if (!text) RaiseFault(ScriptFault::ObjectRequired);
                    // The list is shared, not copied. After `b.SQL = a.SQL`, a line added through
                    // `a` also shows in `b`, and each TXQuery receives it when its text is next
                    // copied.
                    self.FSQL = text;
                    self.CopyTextToQuery();
                })
            .Method(u"FieldByName"_s,
                    [field](Self& self, const QString& name) { return field(self.Query().FieldByName(name)); })
            .Property(u"ZelvarProgram"_s, [](Self& self) { return int(self.Query().ZelvarProgram()); })
            .Property(u"DataBaseType"_s, [](Self& self) { return int(self.Query().DataBaseType()); })
            .Property(u"DbHostName"_s, [](Self&) { return QString(); })
            .Property(u"DataBaseName"_s, [](Self& self) { return self.Query().DataBaseName(); })
            .Property(u"UserName"_s, [](Self& self) { return self.Query().UserName(); })
            .Property(u"Password"_s, [](Self&) { return QString(); })
            .Item(
                u"Params"_s, [](Self& self, int index) { return self.Query().GetParams(index); },
                [](Self& self, int index, const QString& value) { self.Query().SetParams(index, value); })
            .Property(
                u"Active"_s, [](Self& self) { return self.Query().Active(); },
                [](Self& self, bool active) { self.Query().SetActive(active); });
    return members;
}
