/*
 * Sets up the table editor on the rows of MALIMUSAVIR that the workplace filter lets through, with
 * the current company as the default ISYERI.
 */
#include "module/records/mali_mus_form.h"

#include "module/shell/table_editor_parts.h"

#include "module/records/mali_mus_form.form.inc"

namespace {
const ProgramForm<TMaliMus_Form> registration;
}

void TMaliMus_Form::FormCreate(TObject*) {
    EditTable({.source = Malimus_ds,
               .select = Sql(u"Select * From MALIMUSAVIR Where %1", Raw(BuildWorkplaceFilter())),
               .newRow = {{u"ISYERI"_s, CurrentCompany()}},
               .addsRows = false});
}

#include "moc_mali_mus_form.cpp"
