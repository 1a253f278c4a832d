/*
 * Shows a batch of mails in a modal window, with the details of the selected one. ShowResults
 * sorts the records, moves them into a new window and fills the list before the window opens. From
 * then on the order of mails_ must not change, because ListeChange uses a line's index as the
 * index of its record.
 */
#include "framework/messaging/mail_results_window.h"

#include "platform/controls/standard.h"

#include "framework/messaging/mail_results_window.form.inc"

void TMailResultsWindow::ShowResults(std::vector<MailRecord> mails) {
    // False sorts before true, so unsent mails lead; the stable sort keeps the batch's order
    // within both groups.
    std::ranges::stable_sort(mails, {}, &MailRecord::IsSent);
    const std::unique_ptr<TMailResultsWindow> window(CreateComponent<TMailResultsWindow>());
    window->mails_ = std::move(mails);
    window->ListMails();
    window->ShowModal();
}

void TMailResultsWindow::ListMails() {
    for (const MailRecord& mail : mails_) {
        TListItem* const line = Liste->Add(mail.IsSent() ? u"Gönderildi"_s : u"Gönderilemedi"_s);
        line->SetSubItem(0, mail.To.simplified());
        line->SetSubItem(1, mail.Subject.simplified());
    }
    const qsizetype sent = std::ranges::count_if(mails_, &MailRecord::IsSent);
    const qsizetype failed = std::ssize(mails_) - sent;
    Ozet->SetCaption(failed == 0 ? u"%1 e-posta gönderildi."_s.arg(sent)
                                 : u"%1 e-posta gönderildi, %2 e-posta gönderilemedi."_s.arg(sent).arg(failed));
    if (!mails_.empty()) Liste->Item(0)->SetSelected(true);
    SetActiveControl(Liste);
}

void TMailResultsWindow::ListeChange(TObject*) {
    const TListItem* const line = Liste->Selected();
    if (!line) return;
    const MailRecord& mail = mails_[size_t(line->Index())];
    const std::pair<QString, QString> details[] = {
        {u"Hata"_s, mail.Error}, {u"Kime"_s, mail.To}, {u"Kopya"_s, mail.CC}, {u"Ekler"_s, mail.Attachments}};
    QStringList lines;
    for (const auto& [label, text] : details)
        if (!text.isEmpty()) lines.append(label + u": "_s + text);
    Ayrinti->SetText(lines.join(u"\r\n"_s));
}

#include "moc_mail_results_window.cpp"
