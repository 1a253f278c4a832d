/*
 * Shows the gircik rows of one employee in the current company. GCFormOlustur creates the form and
 * sets the number; the rows are read only when the form is shown.
 */
#include "module/records/gircik_izle_frm.h"

#include "framework/controls/zel_bit_button.h"
#include "module/shell/table_editor_parts.h"

#include "module/records/gircik_izle_frm.form.inc"

TGircikIzleFrm* TGircikIzleFrm::GCFormOlustur(TComponent* AOwner, const QString& ASicilNo) {
    auto* form = CreateComponent<TGircikIzleFrm>(AOwner, -1, -1);
    // Set after creation, so the number is not yet known in the constructor and the queries have
    // to wait for FormShow.
    form->SicilNo = ASicilNo;
    return form;
}

void TGircikIzleFrm::FormShow(TObject*) {
    // The form's fields and the grid have separate queries, which get the same condition.
    const QString select = Sql(u"Select * from gircik Where isyeri=%1 And SicilNo=%2", CurrentCompany(), SicilNo);
    Qu_Gircik->RecSQL(TXQuery::SQLWithNoLock(select));
    Liste->SQL()->SetText(select);
    Liste->SetActive(true);
}

#include "moc_gircik_izle_frm.cpp"
