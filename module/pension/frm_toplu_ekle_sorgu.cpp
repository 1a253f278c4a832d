/*
 * Collects the terms of a bulk enrolment into one Enrolment. FormCreate proposes the rate of the
 * scheme and the default pension company, leaving a field completes the month or the company's
 * name, and TamamBtnClick checks the company once more before it sets mrOk.
 */
#include "module/pension/frm_toplu_ekle_sorgu.h"

#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_mask_edit.h"
#include "module/pension/bulk_criteria.h"
#include "module/pension/pension_companies.h"
#include "module/shell/table_editor_parts.h"

#include "module/pension/frm_toplu_ekle_sorgu.form.inc"

namespace {

QString FindPensionCompanyName(TZelEdit& code) {
    const std::optional<QString> name = PensionCompanyName(code.Text().trimmed());
    if (!name) Refuse(code, u"Tanımlı bir sigorta şirketinin kodunu giriniz."_s);
    return *name;
}

}  // namespace

void TfrmTopluEkleSorgu::FormCreate(TObject*) {
    degeri->SetText(FloatToText(PensionScheme().rate));
    sigortasirketi->SetText(DefaultPensionCompany());
    nesigortasirketiIsmi->SetText(PensionCompanyName(sigortasirketi->Text()).value_or(QString()));
}

void TfrmTopluEkleSorgu::BasTarExit(TObject*) { CollectionFields{*BasTar, *TAHBASYIL, *TAHBASAY}.FillMonthFromDay(); }

void TfrmTopluEkleSorgu::sigortasirketiExit(TObject*) {
    nesigortasirketiIsmi->SetText({});
    // An empty code may be left here, since TamamBtnClick refuses it later. Moving to IptalBtn
    // skips the lookup too; otherwise a wrong code would get in the way of that button.
    if (!sigortasirketi->Text().trimmed().isEmpty() && ActiveControl() != IptalBtn)
        nesigortasirketiIsmi->SetText(FindPensionCompanyName(*sigortasirketi));
}

void TfrmTopluEkleSorgu::TamamBtnClick(TObject*) {
    const CollectionFields start{*BasTar, *TAHBASYIL, *TAHBASAY};
    TypedInput = {start.ReadDay(), start.ReadMonth(), ReadContribution(*katkitipi, *degeri),
                  sigortasirketi->Text().trimmed(), fontipi->ItemIndex()};
    // Called for its refusal, not for the name: sigortasirketiExit lets an empty code pass, so it
    // has to be caught before mrOk.
    FindPensionCompanyName(*sigortasirketi);
    ModalResult = mrOk;
}

#include "moc_frm_toplu_ekle_sorgu.cpp"
