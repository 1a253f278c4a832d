/*
 * Provides the built-in functions that depend on the running script's services, such as evaluating
 * text, creating objects, talking to the user and changing the locale. ServiceIntrinsics returns
 * their table, in which each row has a name, the least and the greatest number of arguments, and
 * the function. The functions unpack their arguments and leave the real work to ScriptServices; a
 * few just return a constant or raise a fault.
 */
#include "platform/script/intrinsics.h"

namespace {

Variant Eval(ScriptServices& services, ScriptArguments arguments) {
    const Variant expression = ValueOrObject(arguments[0]);  // the formula may be the value of a field object
    // A value that isn't text is its own result: Eval(5) is 5.
    return expression.IsText() ? services.Evaluate(expression.Text()) : expression;
}

Variant Execute(ScriptServices& services, ScriptArguments arguments) {
    services.Execute(arguments.Text(0), false);
    return {};
}

Variant ExecuteGlobal(ScriptServices& services, ScriptArguments arguments) {
    // The flag is all that separates this function from Execute, which passes false.
    services.Execute(arguments.Text(0), true);
    return {};
}

Variant GetRef(ScriptServices& services, ScriptArguments arguments) {
    return services.MakeReferenceTo(arguments.Text(0));
}
Variant Err(ScriptServices& services, ScriptArguments) { return services.ErrorObject(); }
Variant CreateObject(ScriptServices& services, ScriptArguments arguments) {
    return services.CreateObject(arguments.Text(0));
}

// Scripts may not use the programs and files of the computer.
Variant GetObject(ScriptServices&, ScriptArguments) { RaiseFault(ScriptFault::CannotCreateObject); }

// Stop would start a debugger, but there is none.
Variant Stop(ScriptServices&, ScriptArguments) { return {}; }

Variant MsgBox(ScriptServices& services, ScriptArguments arguments) {
    // NumberOf makes a small answer an Integer instead of a Long. The table accepts five
    // arguments, but those after the third have no effect.
    return NumberOf(services.ShowMessage(arguments.Text(0), arguments.Long(1), arguments.Text(2)));
}

Variant InputBox(ScriptServices& services, ScriptArguments arguments) {
    return services.AskUserForText(arguments.Text(0), arguments.Text(1), arguments.Text(2));
}

Variant GetLocale(ScriptServices& services, ScriptArguments) { return services.Locale.id; }

Variant SetLocale(ScriptServices& services, ScriptArguments arguments) {
    const auto locale = ScriptLocale::Find(arguments.Text(0));
    if (!locale) RaiseFault(ScriptFault::LocaleNotSupported);
    // The id is read before the locale is replaced, because the script gets the previous one back.
    // An unknown locale has raised its fault by now, so it changes nothing.
    const int before = services.Locale.id;
    services.Locale = *locale;
    services.HasOwnLocale = true;
    return before;
}

Variant ScriptEngine(ScriptServices&, ScriptArguments) { return u"VBScript"_s; }
// The number is a template argument so that each version function has the plain signature that the
// table needs.
template <int version>
Variant Version(ScriptServices&, ScriptArguments) {
    return version;
}

}  // namespace

IntrinsicList ServiceIntrinsics() {
    static const Intrinsic functions[] = {
        {u"CreateObject"_s, 1, 2, CreateObject},
        {u"Err"_s, 0, 0, Err},
        {u"Eval"_s, 1, 1, Eval},
        {u"Execute"_s, 1, 1, Execute},
        {u"ExecuteGlobal"_s, 1, 1, ExecuteGlobal},
        {u"GetLocale"_s, 0, 0, GetLocale},
        {u"GetObject"_s, 0, 2, GetObject},
        {u"GetRef"_s, 1, 1, GetRef},
        {u"InputBox"_s, 1, 7, InputBox},
        {u"MsgBox"_s, 1, 5, MsgBox},
        {u"ScriptEngine"_s, 0, 0, ScriptEngine},
        {u"ScriptEngineBuildVersion"_s, 0, 0, Version<0>},
        {u"ScriptEngineMajorVersion"_s, 0, 0, Version<5>},
        {u"ScriptEngineMinorVersion"_s, 0, 0, Version<8>},
        {u"SetLocale"_s, 0, 1, SetLocale},
        {u"Stop"_s, 0, 0, Stop},
    };
    return functions;
}
