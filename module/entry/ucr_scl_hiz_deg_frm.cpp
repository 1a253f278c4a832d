/*
 * Prepares a quick-change window for the table Ucretskala with the key field KOD, after the base
 * form has set itself up.
 */
#include "module/entry/ucr_scl_hiz_deg_frm.h"

#include "framework/data/xquery.h"
#include "framework/forms/program_forms.h"
#include "framework/foundation/messages.h"

#include "module/entry/ucr_scl_hiz_deg_frm.form.inc"

namespace {
const ProgramForm<TUcrSclHizDegFrm> registration;
}

void TUcrSclHizDegFrm::FormCreate(TObject* Sender) {
    THizliDegForm::FormCreate(Sender);
    HizliDeg_TName = u"Ucretskala"_s;
    PrimaryField = u"KOD"_s;
    QStringList captions;
    // The order counts: seven numbered texts come first, and the literal "Koruma" follows as the
    // eighth caption.
    for (const int text : {579, 1288, 1489, 591, 287, 465, 1447}) captions.append(GetIdText(text));
    NameColumns(u"Ücret Skalası Sahaları"_s, captions << u"Koruma"_s);
}

#include "moc_ucr_scl_hiz_deg_frm.cpp"
