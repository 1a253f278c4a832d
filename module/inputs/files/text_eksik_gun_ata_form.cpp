/*
 * Window that imports missing days from a delimited file. TransferClick requires a path, then runs
 * ImportMissingDays inside a logged batch with the chosen separator and the reason code for lines
 * that name none. Rejected lines are gathered by the TextImport and offered as a list afterwards.
 */
#include "module/inputs/files/text_eksik_gun_ata_form.h"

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
#include "framework/data/sql.h"
#include "module/common/payroll_session.h"
#include "module/inputs/files/missing_days_file.h"

#include "module/inputs/files/text_eksik_gun_ata_form.form.inc"

namespace {

const ProgramForm<TTextDosyadanEksikGunAtaForm> registration;

}  // namespace

void TTextDosyadanEksikGunAtaForm::FormCreate(TObject* Sender) {
    TPFormChild::FormCreate(Sender);
    EnableOtherCompanies(*cbCokluIsyeri);
}

void TTextDosyadanEksikGunAtaForm::FormActivate(TObject*) { PayrollSession().SetZelvar_Program(252); }

void TTextDosyadanEksikGunAtaForm::NedenKodExit(TObject*) {
    // A code that EKSIKKOD doesn't have clears the description, so the text of an earlier code
    // can't remain beside it.
    NedenAciklama->SetText(
        ReadText(Sql(u"Select Grup_isim from EKSIKKOD where Grup_kod = %1", nedenKodu->Text().trimmed()))
            .value_or(QString()));
}

void TTextDosyadanEksikGunAtaForm::btnBrowseClick(TObject*) { BrowseInto(*textdosya, *OpenDialog); }
void TTextDosyadanEksikGunAtaForm::IptalClick(TObject*) { Close(); }

void TTextDosyadanEksikGunAtaForm::TransferClick(TObject*) {
    const QString path = textdosya->Text().trimmed();
    if (path.isEmpty()) RefuseQuietly(*textdosya, GetIdText(EmptyFieldText));
    QStringList rejected;
    // The batch asks for the right to insert.
    const BatchEnd end = RunBatch(*this, {.right = InsertOperation}, [&](BatchRun& run) {
        ImportLog::Of(Caption(), path).RunLogged([&] {
            TextImport file(path);
            ImportMissingDays(run, file, SeparatorIn(*neAyrac), nedenKodu->Text().trimmed());
            // Copied out here because the file object ends with the lambda. If the import throws,
            // this line is not reached and the list stays empty.
            rejected = file.Reasons();
        });
    });
    if (end == BatchEnd::Done) OfferRejectedList(*SaveTextFileDialog1, rejected);
}

#include "moc_text_eksik_gun_ata_form.cpp"
