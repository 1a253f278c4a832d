/*
 * Lets the user edit the GLOB rows of the company's current month, without adding any.
 */
#include "module/tax/refund/ozel_gider_par.h"

#include "module/shell/mir_main_form.h"
#include "module/shell/table_editor_parts.h"

#include "module/tax/refund/ozel_gider_par.form.inc"

namespace {
const ProgramForm<TOzel_gider_par> registration;
}

void TOzel_gider_par::FormCreate(TObject*) {
    const CompanyMonth month = CompanyMonth::Current();
    EditTable({.source = glob_ds,
               .select = Sql(u"SELECT * FROM GLOB WHERE %1", month.ConditionOfAllParts()),
               .newRow = {{u"ISYERI"_s, month.company}, {u"YIL"_s, month.year}, {u"AY"_s, month.month}},
               .addsRows = false});
}

// The main form reads the parameters again after each saved row, so that it doesn't go on with the
// old values.
void TOzel_gider_par::globAfterPost(TObject*) { MirMainForm->ReadParametersAgain(); }

#include "moc_ozel_gider_par.cpp"
