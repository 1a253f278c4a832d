/*
 * Holds the properties of the script's error object and raises errors from them. Set fills them
 * from an EScriptError, and Raise goes the other way: it stores its arguments and throws an
 * EScriptError made from the properties. The default member is Number, so a script can test the
 * object itself against a number.
 */
#include "platform/script/member_names.h"
#include "platform/script/script_objects.h"

namespace {

enum Member { Number, Description, Source, HelpFile, HelpContext, Raise, Clear };
const char16_t* const names[] = {u"number", u"description", u"source", u"helpfile", u"helpcontext", u"raise", u"clear"};

}  // namespace

int ScriptErrorObject::FindMember(QStringView name) const { return FindMemberNumber(names, name); }

Variant ScriptErrorObject::Invoke(int member, Access access, std::span<Variant> arguments) {
    const bool isPut = access == Access::Put;
    // Both helpers store the last argument on a write and return the value held afterwards.
    const auto text = [&](QString& held) {
        return isPut ? Variant(held = ToScriptText(arguments.back())) : Variant(held);
    };
    const auto number = [&](int& held) { return isPut ? held = ToLong(arguments.back()) : held; };
    switch (member == DefaultMember ? Number : member - 1) {
        case Number: return number(number_);
        case Description: return text(description_);
        case Source: return text(source_);
        case HelpFile: return text(helpFile_);
        case HelpContext: return number(helpContext_);
        // Doesn't fall through to Clear, because RaiseFromArguments leaves by an exception on
        // every path.
        case Raise: RaiseFromArguments(arguments);
        default: Clear(); return {};
    }
}

void ScriptErrorObject::Set(const EScriptError& error) {
    number_ = error.Number();
    // Description lacks the subject, so a script reads "Type mismatch" without the name that
    // Message adds.
    description_ = error.Description();
    source_ = error.Source();
}

void ScriptErrorObject::Clear() { *this = ScriptErrorObject(); }

// Err.Raise number [, source [, description [, help file [, help context]]]]
// Properties whose argument is left out keep their values, so that Err.Raise Err.Number raises the same error again
// with its description.
void ScriptErrorObject::RaiseFromArguments(std::span<const Variant> arguments) {
    // In `Err.Raise 5, , "text"` the source counts as not given and keeps its value.
    const auto given = [&](size_t index) { return arguments.size() > index && !IsMissing(arguments[index]); };
    if (!given(0) || arguments.size() > 5) RaiseFault(ScriptFault::WrongArguments);
    const int number = ToLong(arguments[0]);
    if (number == 0) RaiseFault(ScriptFault::InvalidCall);
    if (given(1)) source_ = ToScriptText(arguments[1]);
    if (given(2)) description_ = ToScriptText(arguments[2]);
    if (given(3)) helpFile_ = ToScriptText(arguments[3]);
    if (given(4)) helpContext_ = ToLong(arguments[4]);
    // The standard texts fill in for empty properties in the exception, but aren't stored in the
    // properties here.
    throw EScriptError(number, description_.isEmpty() ? ScriptErrorText(number) : description_,
                       source_.isEmpty() ? u"VBScript runtime error"_s : source_);
}
