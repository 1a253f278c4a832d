/*
 * Turns arguments into text whose first character tells the type: $ for text and dates, # for
 * numbers and the present moment, % for null. RunProcedure passes them by position, so their order
 * must be the procedure's.
 */
#include "framework/vouchers/procedure_arguments.h"

#include "framework/foundation/amounts.h"
#include "framework/foundation/sql_dialect.h"
#include "platform/runtime/clock.h"

Argument::Argument(double number) : text_(u'#' + FloatToDisplayStr(number).replace(u',', u'.')) {}

Argument Argument::Date(TDateTime date) { return DateToDBStr(date); }

Argument Argument::PresentMoment() {
    Argument moment;
    moment.text_ = u'#' + DateToSQL(true, Now());
    return moment;
}

Argument Argument::Null() {
    Argument none;
    none.text_ = u"%"_s;
    return none;
}

void RunProcedure(TZSPCall& call, const QString& name, std::initializer_list<Argument> arguments) {
    call.StoredProcName = name;
    for (int place = 0; const Argument& argument : arguments) call.SetParams(place++, argument.Text());
    call.Run();
}
