#pragma once

#include "module/selection/zuvu_on_sorgu_form_ek.h"
#include "module/sgk_forms/aylik_prim_bil_frm.form.h"

struct OlderPremiumOptions;

// The monthly premium and service document up to September 2008: printed (221), as an e-declaration (222), and the same
// two for a difference payroll (227, 248).
class TAylikPrimBilFrm : public TZuvuOnSorguFormEk, public TAylikPrimBilFrmComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk::TZuvuOnSorguFormEk;

    void FormCreate(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
    void KanunNoRehClick(TObject* Sender);
    void BrowseBtnClick(TObject* Sender);
    static TForm* Open(ProgramStart start);

private:
    bool IsDifferencePayroll() const;
    OlderPremiumOptions ChosenOptions();
};
