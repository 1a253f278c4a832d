/*
 * Opens two data sets of the form in its create handler, Staff before Cards.
 */
#include "framework/grids/tests/staff_form.h"

#include "framework/data/xquery.h"
#include "framework/grids/zelvar_grid.h"
#include "framework/grids/zelvar_grid2.h"

#include "framework/grids/tests/staff_form.form.inc"

void TStaffForm::FormCreate(TObject*) {
    Staff->Open();
    Cards->Open();
}
