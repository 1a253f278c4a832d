/*
 * Converts an agreed net wage into a gross one in a small dialog. NettenAnlasma loads the
 * employee's month and fills the controls; netExit converts when the net edit is left, and
 * FormCloseQuery does so when the dialog closes with a net that was not converted yet.
 * convertedNet_ links the two, as it holds the net that was handled last.
 */
#include "module/entry/net_ucr_frm.h"

#include "framework/controls/zel_edit.h"
#include "framework/data/xquery.h"
#include "framework/foundation/messages.h"
#include "module/engine/gross_up/net_to_gross.h"
#include "module/shell/mir_main_form.h"
#include "platform/controls/standard.h"
#include "platform/runtime/number_text.h"

#include "module/entry/net_ucr_frm.form.inc"

std::unique_ptr<TNetUcrFrm> TNetUcrFrm::NettenAnlasma(TComponent* AOwner, bool NetAnlas, double BrutUcr, double Neti,
                                                      const QString& Sicilno, const QString& UcretNevi) {
    std::unique_ptr<TNetUcrFrm> form(CreateComponent<TNetUcrFrm>(AOwner));
    const EmployeeMonth month = MirMainForm->Month().Employee(Sicilno);
    TXQuery& row = *form->SicilayQ;
    form->hasMonth_ = row.RecSQL(TXQuery::SQLWithNoLock(Sql(u"Select * from sicilay where %1", month.Condition())));
    // Set on the loaded row only, because the conversion takes the wage kind from there.
    row.FieldByName(u"UCRET_NEVI")->SetAsString(UcretNevi);
    form->nettenanlas->SetChecked(NetAnlas);
    form->net->SetText(FloatToText(Neti));
    form->brut->SetText(FloatToText(BrutUcr));
    // Read back from the edit, so that the later comparison is between values of the same control.
    // An untouched net thus leaves the gross alone.
    form->convertedNet_ = form->net->AsFloat();
    return form;
}

// Without a net there is nothing to convert, and the gross stays as it is.
void TNetUcrFrm::netExit(TObject*) {
    const double agreed = net->AsFloat();
    double gross = 0;
    if (agreed > 0 && hasMonth_) {
        SicilayQ->FieldByName(u"NETTENGIT")->SetAsString(nettenanlas->Checked() ? u"E"_s : u"H"_s);
        gross = CalculateNet2Brut(*SicilayQ, MirMainForm->GetGlobalQueries().Parameters(),
                                  {.Net = agreed, .PerWageUnit = true, .NetToGrossDays = true, .KeepPetition = true})
                    .Brut;
    }
    // Remembers the net even when no gross was found, so the message below appears once for each
    // new net and not again on closing.
    const bool isOther = std::exchange(convertedNet_, agreed) != agreed;
    if (gross > 0)
        brut->SetText(FloatToText(gross));
    else if (isOther && agreed > 0)
        ShowMessageBox(u"Personelin bu ay puantajı olmadığından brüt ücret hesaplanamadı."_s, InformationMessage);
}

void TNetUcrFrm::tamambtnClick(TObject*) { Close(); }

// A key or the window's frame closes the dialog without an exit event of the net edit, so the net is converted here.
void TNetUcrFrm::FormCloseQuery(TObject*, bool&) {
    if (net->AsFloat() != convertedNet_) netExit(net);
}

#include "moc_net_ucr_frm.cpp"
