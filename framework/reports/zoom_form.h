#pragma once

#include "framework/controls/zel_bit_button.h"
#include "framework/forms/basis_zel_form.h"
#include "framework/reports/zoom_form.form.h"

class IRaporBook;

// The window that sets how large a report is shown.
class TZelFormZoom : public TBasisZelForm, public TZelFormZoomComponents {
    Q_OBJECT

public:
    using TBasisZelForm::TBasisZelForm;

    static void Ask(IRaporBook& book);

    void FormCreate(TObject* Sender);
    void FormActivate(TObject* Sender);
    void ScalesClick(TObject* Sender);
    void OkClick(TObject* Sender);
};
