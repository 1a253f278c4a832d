/*
 * Presents dataset fields, column definitions and loose values to scripts as automation objects.
 * Each class builds its member table on the first call of Members and shares it among its objects;
 * the accessors receive their target with every call, so the tables hold no state. TZelField and
 * TZelNonDBField publish the same interface name and id, so a script can use either one where it
 * expects a field. The two wrappers of dataset objects hold weak pointers and own nothing: once
 * the target is deleted, a field raises an error, while column definitions give empty values.
 */
#include "framework/data/zel_field.h"

#include "framework/data/zel_strings.h"
#include "framework/foundation/type_library.h"

namespace {

constexpr QStringView FieldId = u"{2F6D1B0A-94C7-4E53-8B1D-60C3A7E5F912}";
constexpr QStringView FieldDefsId = u"{B83E5D47-1C2A-4F96-A0E8-7D94C6B1305F}";
const TypeLibraryEntry entries[] = {{QueryLibraryId, FieldId}, {QueryLibraryId, FieldDefsId}};

// Returns a member function that reads one property of the field definition with a given index.
template <class Read>
auto ReadFromDefinition(Read read) {
    // The accessor outlives this call, so it captures `read` by value. It looks the definition up
    // again on each use, and an index that Definition rejects gives an empty Variant without
    // calling `read`.
    return [read](TZelFieldDefs& definitions, int index) {
        const TFieldDef* const definition = definitions.Definition(index);
        return definition ? ToAutomation(read(*definition)) : Variant();
    };
}

}  // namespace

TZelField::TZelField(TField* Field) : TBasisAutoIntfObject(QueryTypeLibrary, FieldId, QueryLibraryId), FField(Field) {
    // A null field is accepted here. The error comes later, from Field(), when a member is used.
    if (Field) Field->ExcludeFromReuse();
}

TField& TZelField::Field() const {
    // AutomationSelf<TField> finds its target through this function, so a script that still holds
    // the object after the field was deleted gets a script error and not a dangling reference.
    if (!FField) RaiseFault(ScriptFault::ObjectNotSet);
    return *FField;
}

const AutomationMembers& TZelField::Members() const {
    // The accessors take the TField itself and not the wrapper, so none of them has to check for a
    // deleted field. AsVariant tests for null first and then returns an explicit Null, without
    // asking for the value. Dates leave as date variants, and a date that a script assigns passes
    // through ToScriptDate first.
    static const AutomationMembers members =
        MembersOf<TField>(u"IZelField"_s)
            .Property(u"FieldName"_s, [](TField& field) { return field.FieldName; })
            .Property(u"DataType"_s, [](TField& field) { return int(field.DataType); })
            .Property(u"AsString"_s, &TField::AsString, &TField::SetAsString)
            .Property(
                u"AsInteger"_s, [](TField& field) { return int(field.AsInteger()); },
                [](TField& field, int value) { field.SetAsInteger(value); })
            .Property(
                u"AsDateTime"_s, [](TField& field) { return Variant::Date(field.AsDateTime()); },
                [](TField& field, const Variant& value) { field.SetAsDateTime(ToScriptDate(value)); })
            .Property(
                u"AsVariant"_s, [](TField& field) { return field.IsNull() ? Variant::Null() : field.Value(); },
                [](TField& field, const Variant& value) { field.SetValue(value); })
            .Property(u"AsFloat"_s, &TField::AsFloat, &TField::SetAsFloat)
            .Property(u"DisplayText"_s, &TField::DisplayText);
    return members;
}

TZelFieldDefs::TZelFieldDefs(TDataSet* dataSet)
    : TBasisAutoIntfObject(QueryTypeLibrary, FieldDefsId, QueryLibraryId), dataSet_(dataSet) {}

const TFieldDef* TZelFieldDefs::Definition(int index) const {
    // The pointer must be tested first, because the size is read through it. With three
    // definitions, indexes 0 to 2 are found, while -1 and 3 give null. The result points into the
    // dataset's own list, so callers must not keep it.
    const bool isThere = dataSet_ && index >= 0 && size_t(index) < dataSet_->FieldDefs.size();
    return isThere ? &dataSet_->FieldDefs[size_t(index)] : nullptr;
}

const AutomationMembers& TZelFieldDefs::Members() const {
    using Self = TZelFieldDefs;
    // These accessors get the wrapper and not the dataset, which is why a deleted dataset leads to
    // empty values here and not to an error. FieldNo counts from 1: index 0 gives 1, and index 2
    // gives 3.
    static const AutomationMembers members =
        MembersOf<Self>(u"IZelFieldDefs"_s)
            .Item(u"FieldNo"_s,
                  [](Self& self, int index) { return self.Definition(index) ? Variant(index + 1) : Variant(); })
            .Item(u"InternalCalcField"_s,
                  ReadFromDefinition([](const TFieldDef& field) { return field.InternalCalcField; }))
            .Item(u"Required"_s, ReadFromDefinition([](const TFieldDef& field) { return field.Required; }))
            .Item(u"DataType"_s, ReadFromDefinition([](const TFieldDef& field) { return int(field.DataType); }))
            .Item(u"Precision"_s, ReadFromDefinition([](const TFieldDef& field) { return field.Precision; }))
            .Item(u"Size"_s, ReadFromDefinition([](const TFieldDef& field) { return field.Size; }))
            .Item(u"Name"_s, ReadFromDefinition([](const TFieldDef& field) { return field.Name; }))
            .Property(u"Count"_s, [](Self& self) {
                // Without a dataset the count is empty and not 0, so it differs from the count of
                // a dataset that has no columns.
                return self.dataSet_ ? Variant(int(self.dataSet_->FieldDefs.size())) : Variant();
            });
    return members;
}

// The display text is independent of the value: assigning a new value later leaves it as it was
// given here.
TZelNonDBField::TZelNonDBField(Variant FieldValue, QString DispText)
    : TBasisAutoIntfObject(QueryTypeLibrary, FieldId, QueryLibraryId),
      FValue(std::move(FieldValue)),
      FDisplayText(std::move(DispText)) {}

const AutomationMembers& TZelNonDBField::Members() const {
    using Self = TZelNonDBField;
    // The setters replace the whole variant, including its type, so DataType can change after an
    // assignment: it reports the type of the variant that is held at that moment. The getters
    // convert on reading and leave the stored value alone.
    static const AutomationMembers members =
        MembersOf<Self>(u"IZelField"_s)
            .Property(u"FieldName"_s, [](Self&) { return QString(); })
            .Property(u"DataType"_s, [](Self& self) { return int(self.FValue.VarType()); })
            .Property(
                u"AsString"_s, [](Self& self) { return ToScriptText(self.FValue); }, &Self::Set_AsString)
            .Property(
                u"AsInteger"_s, [](Self& self) { return ToLong(self.FValue); }, &Self::Set_AsInteger)
            .Property(
                u"AsDateTime"_s, [](Self& self) { return ToNumber(self.FValue); },
                [](Self& self, const Variant& value) { self.FValue = Variant::Date(ToScriptDate(value)); })
            .Property(u"AsVariant"_s, &Self::Value, &Self::SetValue)
            .Property(
                u"AsFloat"_s, [](Self& self) { return ToNumber(self.FValue); }, &Self::Set_AsFloat)
            .Property(u"DisplayText"_s, [](Self& self) { return self.FDisplayText; });
    return members;
}
