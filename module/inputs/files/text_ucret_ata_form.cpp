/*
 * Runs the window that imports wages from a text file. The transfer demands a path, runs
 * ImportWages inside a logged batch, writes the returned log to a file, and shows where that file
 * is together with the notes. The window closes itself only after a run that ended as Done, and
 * otherwise stays open.
 */
#include "module/inputs/files/text_ucret_ata_form.h"

#include <QRegularExpression>
#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/forms/program_forms.h"
#include "framework/foundation/messages.h"
#include "module/common/questions.h"
#include "module/inputs/input_windows.h"
#include "module/shell/batch_window.h"
#include "module/shell/refusal.h"
#include "platform/controls/standard.h"
#include "module/inputs/files/import_windows.h"
#include "platform/controls/dialogs.h"
#include "module/inputs/files/wage_file.h"
#include "module/shell/list_columns.h"

#include "module/inputs/files/text_ucret_ata_form.form.inc"

namespace {

const ProgramForm<TFrmTxtUctAta> registration;

enum TextNo {
    StartedText = 1471,
    GrossText = 1767,
    NetText = 1768,
    DoneText = 1774,
    LogPathText = 1775,
    FailedText = 1777,
    KindChangesText = 1780
};

// Takes the part after the last backslash, slash or space, so C:\in\new wages.txt gives
// wages.txt_UcretAktarimLog.txt.
QString LogNameOf(const QString& path) {
    static const QRegularExpression separators(uR"([\\/ ])"_s);
    return path.section(separators, -1) + u"_UcretAktarimLog.txt"_s;
}

// Handed to ImportWages as a callback. It is called while the lines are checked, before the first
// wage is stored.
bool MayChangeKind(const QString& employee) { return Agrees(employee + u' ' + GetIdText(KindChangesText)); }

}  // namespace

void TFrmTxtUctAta::FormCreate(TObject* Sender) {
    TPFormChild::FormCreate(Sender);
    // The order fixes the meaning of the index: 0 is gross and 1 is net, which is what the
    // transfer compares with.
    SetItemCaptions(*RGBrtNet->Items(), {GrossText, NetText});
    RGBrtNet->SetItemIndex(0);
    EnableOtherCompanies(*cbCokluIsyeri);
}

void TFrmTxtUctAta::sbDosyaClick(TObject*) { BrowseInto(*neDosya, *OpenDialog); }
void TFrmTxtUctAta::BtnIptalClick(TObject*) { Close(); }

void TFrmTxtUctAta::BtnTransferClick(TObject*) {
    const QString path = neDosya->Text().trimmed();
    if (path.isEmpty()) RefuseQuietly(*neDosya, GetIdText(EmptyFieldText));
    const auto entry = [this](int text) { return Caption() + u' ' + GetIdText(text); };
    QStringList log, notes;
    // The closing message is left out because this window shows its own, with the path of the log.
    const BatchEnd end = RunBatch(*this, {.doneText = BatchJob::NoClosingMessage}, [&](BatchRun& run) {
        ImportLog{entry(StartedText), entry(DoneText), entry(FailedText)}.RunLogged([&] {
            TextImport file(path);
            log = ImportWages(run, file, {RGBrtNet->ItemIndex() == 1, cbCokluIsyeri->Checked(), MayChangeKind});
            notes = QStringList{file.Summary()} + run.Notes();
        });
    });
    if (end == BatchEnd::Failed) neDosya->SetFocus();
    if (end != BatchEnd::Done) return;
    ShowMessageBox(GetIdText(LogPathText) + u' ' + WriteImportLog(LogNameOf(path), log) + ListedNotes(notes),
                   InformationMessage);
    Close();
}

#include "moc_text_ucret_ata_form.cpp"
