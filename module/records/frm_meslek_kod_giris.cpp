/*
 * Edits occupation codes with the common form for code tables and can import them from a
 * spreadsheet. The start data passes through Open and Grup_kod_giris into the form's options,
 * which FormCreate reads. The import asks for a file, stores its rows and then reads the form's
 * rows again.
 */
#include "module/records/frm_meslek_kod_giris.h"

#include "framework/data/unsaved_input.h"
#include "module/records/code_lists.h"
#include "module/records/frm_excel_dosya_oku.h"
#include "module/shell/table_editor_parts.h"
#include "platform/controls/menu.h"

#include "module/records/frm_meslek_kod_giris.form.inc"

namespace {
const ProgramForm<TfrmMeslekKodGiris> registration;
}

TfrmMeslekKodGiris* TfrmMeslekKodGiris::Open(const ProgramStart& start) {
    // Title 1 belongs to the code and title 0 to the name, so they are passed in reverse order.
    return Grup_kod_giris(start.owner, start.table, start.caption, start.program, start.columnTitles.value(1),
                          start.columnTitles.value(0));
}

TfrmMeslekKodGiris* TfrmMeslekKodGiris::Grup_kod_giris(TComponent* AOwner, const QString& table, const QString& caption,
                                                       int program, const QString& codeCaption,
                                                       const QString& nameCaption) {
    return Create<TfrmMeslekKodGiris>(AOwner, program, {table, caption, codeCaption, nameCaption});
}

void TfrmMeslekKodGiris::FormCreate(TObject*) {
    ShowGrup_Form(options_.caption, options_.codeCaption, options_.nameCaption, u"kod"_s, u"aciklama"_s, Grup_ds);
}

void TfrmMeslekKodGiris::Excel1Click(TObject*) {
    // The right to insert and the fate of unsaved input are settled before a file is asked for,
    // because the import writes to the database directly.
    if (!CheckUserRight(ZelMdlNo(), ZelPrgNo(), InsertOperation, EmptyDate, true, false, {}) ||
        !MayLeaveRecord(*Qu_Grup))
        return;
    const QString path = TfrmExcelDosyaOku::Ask(this);
    if (path.isEmpty()) return;
    // An error leaves the method here, so the message of success appears only after a complete
    // import.
    ImportOccupations(path);
    ShowMessageBox(GetIdText(1735), InformationMessage);
    ReadAgain();
}

#include "moc_frm_meslek_kod_giris.cpp"
