/*
 * Runs the window that imports one number per employee into a single payroll item. Creation shows
 * one of two file inputs, a path field or a list of fixed files, and the transfer reads whichever
 * is visible. The item isn't stored: it is derived from the kind and number controls at each call,
 * so name display, checks and import agree. The transfer checks the item and the path inside the
 * batch run, hands the options to ImportValues, and offers the lists of rejected and over-limit
 * lines only if the run ended as Done.
 */
#include "module/inputs/files/text_puantaj_ata_form.h"

#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/forms/program_forms.h"
#include "framework/foundation/messages.h"
#include "module/inputs/input_windows.h"
#include "module/shell/batch_window.h"
#include "module/shell/refusal.h"
#include "platform/controls/standard.h"
#include "module/inputs/files/import_windows.h"
#include "platform/controls/dialogs.h"
#include "framework/controls/rehber_btn.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/inputs/files/values_file.h"
#include "module/shell/payroll_lookups.h"

#include "module/inputs/files/text_puantaj_ata_form.form.inc"

namespace {

const ProgramForm<TTextDosyadanPuantajAtaForm> registration;

}  // namespace

void TTextDosyadanPuantajAtaForm::FormCreate(TObject* Sender) {
    TPFormChild::FormCreate(Sender);
    const bool hasFixedFiles = GetSetting_PUANTAJTEXTDOSYA();
    for (TControl* control : std::initializer_list<TControl*>{textdosya_L, textdosya, btnBrowse})
        control->SetVisible(!hasFixedFiles);
    for (TControl* control : std::initializer_list<TControl*>{cbTextDosya_L, cbTextDosya})
        control->SetVisible(hasFixedFiles);
    // The parameter holds the file names separated by semicolons. Empty parts are dropped, so
    // a.txt;;b.txt gives two entries.
    if (hasFixedFiles) cbTextDosya->Items()->Append(GetPrgParam_PUANTAJTEXTDOSYA().split(u';', Qt::SkipEmptyParts));
    if (cbTextDosya->Items()->Count() > 0) cbTextDosya->SetItemIndex(0);
    EnableOtherCompanies(*cbCokluIsyeri);
    ShowItemName();
}

// The session's program number is shared, and another window may have set its own in the meantime,
// so it is set again on activation.
void TTextDosyadanPuantajAtaForm::FormActivate(TObject*) { PayrollSession().SetZelvar_Program(135); }

// The group counts its choices from 0, but kinds start at 1: the second choice with number 12
// gives kind 2, item 12.
ItemKey TTextDosyadanPuantajAtaForm::Item() const { return {kyks->ItemIndex() + 1, kykno->AsInteger()}; }

bool TTextDosyadanPuantajAtaForm::ShowItemName() {
    const std::optional<QString> name = Item().Name();
    kykm_isim->SetText(name.value_or(QString()));
    return name.has_value();
}

void TTextDosyadanPuantajAtaForm::CheckItem() {
    if (!ShowItemName()) RefuseQuietly(*kykno, Item().Caption() + u" tanımlı değil."_s);
    ShowStatus(*this, {});
}

void TTextDosyadanPuantajAtaForm::kyksChange(TObject*) {
    for (TRadioGroup* choice : {dts, bn}) choice->SetEnabled(IsPay(Item().kind));
    ShowItemName();
}

// A clerk who goes back to the kind, or cancels, need not enter a valid item first.
void TTextDosyadanPuantajAtaForm::kyknoExit(TObject*) {
    if (ActiveControl() != kyks && ActiveControl() != Iptal) CheckItem();
}

void TTextDosyadanPuantajAtaForm::kykno_rehberClick(TObject*) {
    TLookup items = ItemLookup(Item().kind);
    items.title = u"Kazanç/Yardım/Kesinti Rehberi"_s;
    items.columns = {{u"SIRA_NO"_s, u"Sıra No."_s}, {u"KYKM_ADI"_s, u"İsim"_s}};
    if (PickInto(*kykno, items)) ShowItemName();
}

void TTextDosyadanPuantajAtaForm::btnBrowseClick(TObject*) { BrowseInto(*textdosya, *OpenDialog); }
void TTextDosyadanPuantajAtaForm::IptalClick(TObject*) { Close(); }

void TTextDosyadanPuantajAtaForm::TransferClick(TObject*) {
    // Both inputs are reduced to their common base, so the refusal and the later focus work on the
    // one the clerk sees.
    TWinControl& fileField = textdosya->Visible() ? static_cast<TWinControl&>(*textdosya) : *cbTextDosya;
    const QString path = (textdosya->Visible() ? textdosya->Text() : cbTextDosya->Text()).trimmed();
    // Filled inside the run but declared outside, because they are offered for saving after it has
    // ended.
    QStringList rejected, overLimit;
    const BatchEnd end = RunBatch(*this, {}, [&](BatchRun& run) {
        // Checked again here, since changing the kind doesn't check the number and leaving the
        // number field for the kind skips the check.
        CheckItem();
        if (path.isEmpty()) RefuseQuietly(fileField, GetIdText(EmptyFieldText));
        ImportLog::Of(Caption(), path).RunLogged([&] {
            TextImport file(path);
            overLimit = ImportValues(run, file,
                                     {.item = Item(),
                                      .separator = SeparatorIn(*neAyrac),
                                      .isValue = dts->ItemIndex() == 0,
                                      .wage = bn->ItemIndex() == 1 ? Wage::Net : Wage::Gross,
                                      .checksDays = cbCalGunKontrol->Checked(),
                                      .includesOtherCompanies = cbCokluIsyeri->Checked()});
            rejected = file.Reasons();
        });
    });
    if (end == BatchEnd::Failed) fileField.SetFocus();
    if (end != BatchEnd::Done) return;
    OfferRejectedList(*SaveTextFileDialog1, rejected);
    OfferOverLimitList(*SaveTextFileDialog1, overLimit);
}

#include "moc_text_puantaj_ata_form.cpp"
