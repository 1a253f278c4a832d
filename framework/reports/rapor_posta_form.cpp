/*
 * Mails a finished report as a spreadsheet attachment. RaporPostala shows the form modally with
 * the report's book and a proposed subject. The click handler then checks the recipient, writes
 * the book to a temporary folder and passes that file to the mail library. A successful send
 * closes the form; otherwise it stays open with the user's input.
 */
#include "framework/reports/rapor_posta_form.h"

#include <QScopeGuard>
#include <QTemporaryDir>

#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/foundation/folders.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/text_routines.h"
#include "framework/messaging/eposta.h"
#include "framework/reports/basis_rapor_form.h"
#include "platform/components/guarded.h"
#include "platform/controls/standard.h"

#include "framework/reports/rapor_posta_form.form.inc"

void RaporPostala(const TBasisRaporForm& report) {
    const std::unique_ptr<TRaporPostaForm> form(CreateComponent<TRaporPostaForm>(nullptr, -1, -1));
    form->Book = report.RaporBook;
    form->Konu->SetText((report.DosyaAck.isEmpty() ? report.Caption() : report.DosyaAck).trimmed());
    form->ShowModal();
}

void TRaporPostaForm::GonderClick(TObject*) {
    if (!Kime->Text().contains(u'@')) {
        Kime->SetFocus();
        RaiseWarning(u"Alıcının e-posta adresini giriniz."_s);
    }
    // Declared before the guard below, so the folder with the attachment is deleted after the mail
    // results have been shown.
    const QTemporaryDir folder(GetTempFolder() + u"Rapor"_s);
    if (!folder.isValid())
        throw EStreamError(
            u"E-posta gönderilmedi: raporun geçici dosyası yazılamadı, diskte yer kalmamış olabilir. Sistem "
            "yöneticinize başvurunuz."_s);
    // The subject "Stok;Mayıs" becomes Stok_Mayıs.xlsx, and an empty one becomes Rapor.xlsx.
    const QString title = MakeValidFileName(Konu->Text().trimmed().left(60), u"_"_s).replace(u';', u'_');
    const QString file = folder.filePath((title.isEmpty() ? u"Rapor"_s : title) + u".xlsx"_s);
    {
        const BusyCursor busy;
        Book->Write(file, IRaporBook::SpreadsheetFile);
    }
    // Sends the mail as a batch of one, because the window for batches tells the user whether it was sent.
    LoadMervostDLL();
    // Runs on each exit from here on, also if sending throws.
    const auto showResult = qScopeGuard([] { Guarded(ShowMervostResultsAndUnload); });
    if (SendEPostaMail(Kime->Text(), Bilgi->Text(), Konu->Text(), file, Ileti->Text(), true, false)) ModalResult = mrOk;
}

#include "moc_rapor_posta_form.cpp"
