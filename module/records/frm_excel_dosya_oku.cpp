/*
 * Shows a modal dialog in which the user types or browses for a file. Ask owns the dialog and
 * returns the trimmed path only after TamamClick has found a file there.
 */
#include "module/records/frm_excel_dosya_oku.h"

#include <QFileInfo>

#include "framework/controls/zel_bit_button.h"
#include "module/shell/table_editor_parts.h"
#include "platform/controls/dialogs.h"
#include "platform/services/folders.h"

#include "module/records/frm_excel_dosya_oku.form.inc"

QString TfrmExcelDosyaOku::Ask(TComponent* AOwner) {
    const std::unique_ptr<TfrmExcelDosyaOku> dialog(CreateComponent<TfrmExcelDosyaOku>(AOwner, -1, -1));
    return dialog->ShowModal() == mrOk ? dialog->ExcelDosya->Text().trimmed() : QString();
}

void TfrmExcelDosyaOku::GozatClick(TObject*) {
    // Giving up the file dialog keeps the path typed so far.
    if (DosyaSec->Execute()) ExcelDosya->SetText(DosyaSec->FileName);
}

void TfrmExcelDosyaOku::TamamClick(TObject*) {
    const QString path = ExcelDosya->Text().trimmed();
    // A folder is refused as well, since isFile is true only for files.
    if (!QFileInfo(NativePath(path)).isFile()) Refuse(*ExcelDosya, path + u' ' + GetIdText(1312));
    ModalResult = mrOk;
}

#include "moc_frm_excel_dosya_oku.cpp"
