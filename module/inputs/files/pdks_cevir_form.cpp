/*
 * Window that imports an attendance file by a layout chosen by its code. Button1Click checks both
 * inputs, then reads the file and the layout inside RunBatch and hands them to ImportAttendance
 * with the three options of the form. Two lists come back: the reasons noted for lines, which are
 * written to a log and opened, and the over-limit list, which is offered for saving.
 */
#include "module/inputs/files/pdks_cevir_form.h"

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
#include "module/inputs/files/attendance_file.h"
#include "module/shell/list_columns.h"
#include "module/shell/payroll_lookups.h"

#include "module/inputs/files/pdks_cevir_form.form.inc"

namespace {

const ProgramForm<Tpdkscev> registration;

enum TextNo { YesText = 175, NoText = 176, CodeText = 1303, LookupText = 1308 };

}  // namespace

void Tpdkscev::FormCreate(TObject* Sender) {
    TPFormChild::FormCreate(Sender);
    SetItemCaptions(*k->Items(), {YesText, NoText});
    // Selects the second choice, No. Button1Click passes true only for index 0, so this option is
    // off until the user turns it on.
    k->SetItemIndex(1);
}

void Tpdkscev::FormActivate(TObject*) { PayrollSession().SetZelvar_Program(54); }

void Tpdkscev::pdRehClick(TObject*) {
    PickInto(*pd, {.table = u"PDKSDEVIR"_s,
                   .columns = {{u"PDKSKOD"_s, GetIdText(CodeText)}},
                   .title = GetIdText(LookupText),
                   .restriction = BuildWorkplaceFilter() + u" and tip=4"_s});
}

void Tpdkscev::pdBtnClick(TObject*) { BrowseInto(*fname, *OpenDialog); }
void Tpdkscev::iptalClick(TObject*) { Close(); }

void Tpdkscev::Button1Click(TObject*) {
    for (TZelEdit* edit : {pd, fname})
        if (edit->Text().trimmed().isEmpty()) RefuseQuietly(*edit, GetIdText(EmptyFieldText));
    // Declared outside the batch because the TextImport lives only inside the lambda, while the
    // lists are needed after it.
    QStringList errors, overLimit;
    const BatchEnd end = RunBatch(*this, {}, [&](BatchRun& run) {
        TextImport file(fname->Text().trimmed());
        overLimit = ImportAttendance(run, file, AttendanceLayout::Read(pd->Text().trimmed()),
                                     {k->ItemIndex() == 0, cbCikisTarihi->Checked(), cbCalGunKontrol->Checked()});
        errors = file.Reasons();
    });
    // A batch that did not reach its end shows neither list.
    if (end != BatchEnd::Done) return;
    if (!errors.isEmpty()) OpenList(WriteImportLog(u"Error.log"_s, errors));
    OfferOverLimitList(*SaveTextFileDialog1, overLimit);
}

#include "moc_pdks_cevir_form.cpp"
