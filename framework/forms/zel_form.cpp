#include "framework/forms/zel_form.h"

#include "framework/foundation/host_library.h"
#include "framework/foundation/settings.h"

void TZelForm::KeyDown(quint16& key, TShiftState shift) {
    TBasisZelForm::KeyDown(key, shift);
    if (key == 'T' && shift.ctrl && !shift.alt && !IsProductId3()) CallEntegreTarihi();
}

#include "moc_zel_form.cpp"
