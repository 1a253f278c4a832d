/*
 * Shows the offset fields only while the box is ticked, and ignores the numbers left in them once
 * the tick is taken away.
 */
#include "module/selection/print_offsets.h"

#include "framework/controls/zel_edit.h"
#include "platform/controls/standard.h"

#include "module/selection/print_offsets.form.inc"

namespace {
const ClassRegistration<TPrintOffsets> registration;
}

void TPrintOffsets::cbKoordinatClick(TObject*) { pnlBosluk->SetVisible(cbKoordinat->Checked()); }

double TPrintOffsets::DeltaX() const { return cbKoordinat->Checked() ? edtSol->AsFloat() : 0; }
double TPrintOffsets::DeltaY() const { return cbKoordinat->Checked() ? edtUst->AsFloat() : 0; }

#include "moc_print_offsets.cpp"
