/*
 * Gives scripts access to a string list that this object either owns or only borrows. The members
 * reach the list through List(), which checks a weak pointer, so a borrowed list that its owner
 * has deleted leads to a script error. Objects attached to lines cross the automation border as
 * handle numbers, with one number reserved to mark a line as null.
 */
#include "framework/data/zel_strings.h"

#include "framework/foundation/type_library.h"
#include "platform/runtime/handles.h"

namespace {

constexpr QStringView StringsId = u"{7D1A4C8E-52F3-4B0C-8F57-2E6B91C0D3A1}";
const TypeLibraryEntry entry(QueryLibraryId, StringsId);
// This must stay a number that HandleOf never returns. Otherwise a line with a real object would
// look like a null value.
constexpr int MissingNumber = 1;

}  // namespace

TZelStrings::TZelStrings() : TZelStrings(new TStringList, true) {}

TZelStrings::TZelStrings(TStrings* StrList, bool FreeTStrings)
    : TBasisAutoIntfObject(QueryTypeLibrary, StringsId, QueryLibraryId), FSQL(StrList), FFreeTStrings(FreeTStrings) {}

TZelStrings::~TZelStrings() {
    // If the list was already deleted elsewhere, the weak pointer is null and the delete does
    // nothing.
    if (FFreeTStrings) delete FSQL.data();
}

TStrings& TZelStrings::List() const {
    if (!FSQL) RaiseFault(ScriptFault::ObjectNotSet);
    return *FSQL;
}

TObject& TZelStrings::MissingValue() {
    // Only the address of this object counts. All lists share it, so IsMissing recognizes the mark
    // in whichever list it stands.
    static TObject mark;
    return mark;
}

const AutomationMembers& TZelStrings::Members() const {
    const auto line = [](TZelStrings& strings, int index) { return strings.List()[index]; };
    static const AutomationMembers members =
        MembersOf<TZelStrings>(u"IZelStrings"_s)
            .Property(
                u"Text"_s, [](TZelStrings& strings) { return strings.List().Text(); },
                [](TZelStrings& strings, const QString& text) { strings.List().SetText(text); })
            .Method(u"Add"_s, [](TZelStrings& strings, const QString& text) { strings.List().Add(text); })
            .Method(u"Append"_s, [](TZelStrings& strings, const QString& text) { strings.List().Add(text); })
            .Item(u"Items"_s, line)
            .Property(u"Count"_s, [](TZelStrings& strings) { return strings.List().Count(); })
            .Method(u"Delete"_s, [](TZelStrings& strings, int index) { strings.List().Delete(index); })
            .Method(u"Clear"_s, [](TZelStrings& strings) { strings.List().Clear(); })
            .Item(
                u"Objects"_s,
                [](TZelStrings& strings, int index) {
                    // The mark is tested first, so that a script reads back the 1 it has set and
                    // not a handle of the internal mark object.
                    return strings.IsMissing(index) ? MissingNumber : HandleOf(strings.List().ObjectAt(index));
                },
                [](TZelStrings& strings, int index, int handle) {
                    strings.List().SetObjectAt(index, handle == MissingNumber ? &MissingValue() : ObjectOf(handle));
                })
            .Item(u"Strings"_s, line,
                  [](TZelStrings& strings, int index, const QString& text) { strings.List().Set(index, text); });
    return members;
}
