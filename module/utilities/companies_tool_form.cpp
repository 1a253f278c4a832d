/*
 * Adapts the selection form to tools that change data: report controls are hidden, and the
 * restrictions become a query for employee numbers.
 */
#include "module/utilities/companies_tool_form.h"

#include "module/utilities/tool_window.h"

#include "module/utilities/companies_tool_form.form.inc"

void TCompaniesToolForm::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk::FormCreate(Sender);
    sirkum->SetVisible(false);
    HideReportPages(*this);
}

void TCompaniesToolForm::RaporBtn1Click(TObject* Sender) {
    const TTabSheet* const page = OnSorguPCont->ActivePage();
    // A restriction list that the clerk has filled on its own page is kept.
    if (page == OnSorgu || (page == genel_kisit && KisitLB->Items()->Count() == 0)) KolayKisitlar();
    TZuvuOnSorguForm::RaporBtn1Click(Sender);
}

SelectedEmployees TCompaniesToolForm::Selected() const {
    return {SelectedNumbersSql(*this, {IsyeriKisit()}), CompanyMonth::Current()};
}

#include "moc_companies_tool_form.cpp"
