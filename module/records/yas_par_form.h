#pragma once

#include "module/records/yas_par_form.form.h"
#include "module/shell/table_editor_form.h"

// The legal parameters of the company's current month: premium rates, minimum wage, ceilings and deductions.
class TYasParForm : public TTableEditorForm, public TYasParFormComponents {
    Q_OBJECT

public:
    using TTableEditorForm::TTableEditorForm;

    void FormCreate(TObject* Sender);
    void YasPar_dsDataChange(TObject* Sender, TField* Field);
    void AltPanelClick(TObject* Sender);
    void HazinePuaniChange(TObject* Sender);

    void Qu_YasParAfterOpen(TObject* Sender);
    void Qu_YasParBeforePost(TObject* Sender);
    void Qu_YasParAfterPost(TObject* Sender);
    void xqIlkAyAsgUcretBeforePost(TObject* Sender);

private:
    void BindJanuaryWage();
    void ShowBranch(const QString& branch, bool visible);
    double TotalRate(const QString& side, const QString& kind) const;

    bool hasUnemploymentInsurance_ = true;
    double storedPoints_ = 0;  // points that are stored for law 5763
};
