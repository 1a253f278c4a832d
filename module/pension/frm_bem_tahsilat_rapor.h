/*
 * Declares one form class for both kinds of pension report: Create takes the kind as an argument,
 * and the form has a field of that type.
 */
#pragma once

#include "module/pension/frm_bem_tahsilat_rapor.form.h"
#include "module/pension/pension_request.h"
#include "module/selection/zuvu_on_sorgu_form_ek.h"

// The two reports of program 263. They can also create the documents for the pension companies.
class TfrmBEMTahsilatRapor : public TZuvuOnSorguFormEk, public TfrmBEMTahsilatRaporComponents {
    Q_OBJECT

public:
    using TZuvuOnSorguFormEk::TZuvuOnSorguFormEk;
    static TfrmBEMTahsilatRapor* Create(TComponent* owner, PensionReportKind kind);

    void FormShow(TObject* Sender);
    void FormActivate(TObject* Sender);
    void cbOnlineOlusClick(TObject* Sender);
    void IncBtnClick(TObject* Sender);
    void ExcBtnClick(TObject* Sender);
    void RehberBtn1Click(TObject* Sender);
    void RaporBtn1Click(TObject* Sender);

private:
    // Collection holds until another kind is set, so a form built by the inherited constructor
    // alone counts as a collection report.
    PensionReportKind FRapTipi = Collection;
};
