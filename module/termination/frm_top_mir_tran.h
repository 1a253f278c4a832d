#pragma once

#include "module/common/months.h"
#include "module/period/bordro_transfer_obj.h"
#include "module/selection/zuvu_on_sorgu_form_ek.h"
#include "module/termination/frm_top_mir_tran.form.h"

// Program 250: transfers the selected employees to another company, one after the other. The first failure ends the
// run; the employees before it stay transferred.
class TfrmTopMirTran : public TZuvuOnSorguFormEk, public TfrmTopMirTranComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk::TZuvuOnSorguFormEk;

    void FormCreate(TObject* Sender);
    void yeniisyeriRehberClick(TObject* Sender);
    void yeniisyeriExit(TObject* Sender);
    void cikistarExit(TObject* Sender);
    void giristarExit(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);

private:
    struct Numbering;

    Numbering EnteredNumbering() const;
    std::vector<EmployeeMonth> Selected() const;
    // Returns a line for each employee who was transferred.
    QStringList TransferEach(const std::vector<EmployeeMonth>& employees, Numbering numbering);

    std::optional<TBordroTransferObj> FTransferObj;
    QList<int> IsletmelerList;  // codes of the business units, in the order of the combo box
};
