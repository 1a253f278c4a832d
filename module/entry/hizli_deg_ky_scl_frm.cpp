/*
 * Fits the quick change to the table HESAPCALSURE with HESAPKODU as its key; building and running
 * the statement is left to THizliDegForm.
 */
#include "module/entry/hizli_deg_ky_scl_frm.h"

#include "framework/data/xquery.h"
#include "framework/forms/program_forms.h"
#include "framework/foundation/messages.h"

#include "module/entry/hizli_deg_ky_scl_frm.form.inc"

namespace {
const ProgramForm<THizliDegKYSclFrm> registration;
}

void THizliDegKYSclFrm::FormCreate(TObject* Sender) {
    THizliDegForm::FormCreate(Sender);
    HizliDeg_TName = u"HESAPCALSURE"_s;
    PrimaryField = u"HESAPKODU"_s;
    QStringList captions;
    // Seven captions give seven columns to restrict by and six to change.
    for (const int text : {579, 260, 1309, 172, 1489, 365, 366}) captions.append(GetIdText(text));
    NameColumns(u"Sahalar"_s, captions);
}

#include "moc_hizli_deg_ky_scl_frm.cpp"
