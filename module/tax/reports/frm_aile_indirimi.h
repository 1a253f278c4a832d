#pragma once

#include "module/selection/zuvu_on_sorgu_form_ek.h"
#include "module/tax/reports/frm_aile_indirimi.form.h"

// Program 236: prints the form in which an employee reports his family. His minimum living allowance depends on it.
class TfrmAileIndirimi : public TZuvuOnSorguFormEk, public TfrmAileIndirimiComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk::TZuvuOnSorguFormEk;

    void FormCreate(TObject* Sender);
    void FormShow(TObject* Sender);
    void RehberBtn1Click(TObject* Sender);
    void SicilnoExit(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);
};
