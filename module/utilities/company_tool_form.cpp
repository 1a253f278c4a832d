/*
 * Adapts the selection form to tools for a single company, whose number always restricts the query
 * for employees.
 */
#include "module/utilities/company_tool_form.h"

#include "module/utilities/tool_window.h"

#include "module/utilities/company_tool_form.form.inc"

void TCompanyToolForm::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk2::FormCreate(Sender);
    HideReportPages(*this);
}

void TCompanyToolForm::RaporBtn1Click(TObject* Sender) {
    const TTabSheet* const page = OnSorguPCont->ActivePage();
    if (page == OnSorgu || (page == genel_kisit && KisitLB->Items()->Count() == 0)) Kolaykisitlar();
    TZuvuOnSorguForm::RaporBtn1Click(Sender);
}

SelectedEmployees TCompanyToolForm::Selected() const {
    // Read once, so that the restriction and the returned month belong to the same company.
    const CompanyMonth month = CompanyMonth::Current();
    return {SelectedNumbersSql(*this, {Sql(u"ISYERI = %1", month.company)}), month};
}

#include "moc_company_tool_form.cpp"
