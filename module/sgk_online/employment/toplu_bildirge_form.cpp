#include "module/sgk_online/employment/toplu_bildirge_form.h"

#include <QDir>
#include <QRegularExpression>

#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/data/xquery.h"
#include "framework/foundation/messages.h"
#include "framework/reports/excel_writer.h"
#include "module/common/payroll_settings.h"
#include "module/selection/graphic_form.h"
#include "module/common/running_rights.h"
#include "module/sgk_online/declarations.h"
#include "module/sgk_online/employment/employment_files.h"
#include "module/shell/batch_window.h"
#include "module/shell/refusal.h"
#include "platform/controls/dialogs.h"
#include "platform/controls/standard.h"

#include "module/sgk_online/employment/toplu_bildirge_form.form.inc"

namespace {

constexpr int FindingsText = 6465, XmlIsNotSentText = 6469;

// An XML file can only hold one workplace, so each company gets a file of its own. Returns the files' names.
template <class Record>
QStringList WriteXmlFiles(std::span<const Record> records, const QString& path) {
    const bool areSeveral = records.front().workplace != records.back().workplace;
    QStringList files;
    while (!records.empty()) {
        const auto workplace = records.front().workplace;
        const size_t count = size_t(std::ranges::count(records, workplace, &Record::workplace));
        files.append(areSeveral ? FileOfCompany(path, workplace->month.company) : path);
        EmploymentXml(records.first(count)).Save(files.last());
        records = records.subspan(count);
    }
    return files;
}

QString FindingsFilePrefix(const QFileInfo& file, const QString& usual) {
    const QString name = file.fileName().section(QRegularExpression(u"[. ]"_s), 0, 0);
    return file.dir().filePath(name.isEmpty() ? usual : name);
}

QStringList ClosingLines(const BatchOutcome& outcome, const QString& file) {
    if (!outcome.findingsFile.isEmpty())
        return {GetTextById(FindingsText, CommonTextsModule), QDir::toNativeSeparators(outcome.findingsFile)};
    if (outcome.refusedCount == 0 && outcome.reasonOfInterruption.isEmpty()) return {DeclarationDoneText({file})};
    QStringList lines = {
        u"SGK %1 bildirimi kabul etti, %2 bildirimi reddetti. Her birinin sonucu şu dosyada yazılıdır:"_s
            .arg(outcome.acceptedCount)
            .arg(outcome.refusedCount),
        QDir::toNativeSeparators(file)};
    if (!outcome.reasonOfInterruption.isEmpty()) lines.append(outcome.reasonOfInterruption);
    return lines;
}

}  // namespace

void TTopluBildirgeForm::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk::FormCreate(Sender);
    sirkum->Hide();
    CBSgkGonder->SetVisible(!PortalCredentialsText(CurrentCompany()).isEmpty());
}

void TTopluBildirgeForm::BrowseBtnClick(TObject*) {
    if (!SaveD->Execute()) return;
    XMLDosya->SetText(SaveD->FileName);
    choseSpreadsheet_ = SaveD->FilterIndex == 1;
}

// The file name's extension decides. If it is unknown, the format that was chosen in the save dialog is used.
bool TTopluBildirgeForm::WritesSpreadsheet() const {
    const QString ending = LowerAscii(QFileInfo(ChosenFile(*XMLDosya)).suffix());
    return ending == u"xls" || ending == u"xlsx" || (choseSpreadsheet_ && ending != u"xml");
}

void TTopluBildirgeForm::RaporBtn1Click(TObject* Sender) {
    if (IsFromRaporCalistir())
        RaiseWarning(u"SGK bildirgesi zamanlanmış görevle verilemez. Bildirgeyi menüden açıp kendiniz veriniz."_s);
    TZuvuOnSorguFormEk::RaporBtn1Click(Sender);
    const QString path = ChosenFile(*XMLDosya);
    if (path.isEmpty()) RefuseQuietly(*XMLDosya, u"Dosya adını giriniz."_s);
    if (CBSgkGonder->Checked() && !WritesSpreadsheet())
        Refuse(*XMLDosya, GetTextById(XmlIsNotSentText, CommonTextsModule));
    if (CBSgkGonder->Checked() && !CheckRightWithMessage(InsertOperation)) return;
    // This is checked before sending, because a declaration that was sent can't be taken back.
    if (!QFileInfo(QFileInfo(path).absolutePath()).isWritable())
        Refuse(*XMLDosya, u"Bu klasör yok ya da içine dosya yazılamıyor. Başka bir klasör seçiniz."_s);

    TXQuery cards(nullptr);
    cards.SQL()->SetText(EmploymentSelection::CardsSql());
    SetWhereClause_NoSheet(cards);
    const auto show = [this](const QString& text) { ShowStatus(*this, text); };
    const auto clear = qScopeGuard([&] { show({}); });
    const QStringList lines = Declare({cards.SQL()->Text(), CompanyMonth::Current(), Siralama->ItemIndex(), show});
    ShowMessageBox(lines.join(u"\r\n"), InformationMessage);
}

template <class Record>
QStringList TTopluBildirgeForm::WriteOrSend(const std::vector<Record>& records, SendFunction<Record> send,
                                            const QString& defaultPrefix) {
    if (records.empty()) return {NobodyToDeclareText()};
    const QString path = ChosenFile(*XMLDosya);
    if (!WritesSpreadsheet()) return {DeclarationDoneText(WriteXmlFiles<Record>(records, path))};

    const bool sends = CBSgkGonder->Checked();
    // Sending uses the SGK login of each company, so the user needs the right to insert in each of them.
    QString demanded;
    for (const Record& record : records)
        if (const QString& company = record.workplace->month.company; sends && company != demanded)
            DemandRightToWorkIn(demanded = company, InsertOperation);
    TExcelWriter sheet(false);
    WriteEmploymentSheet(sheet, records, sends);
    BatchOutcome outcome;
    if (sends)
        outcome = send(records, {FindingsFilePrefix(QFileInfo(path), defaultPrefix), records.front().workplace->month,
                                 sheet, [this](const QString& text) { ShowStatus(*this, text); }});
    if (sheet.SaveAs(path)) return ClosingLines(outcome, sheet.SavedPath());

    const QString failure = u"Dosyaya yazılamadı: "_s + path;
    if (!sends || !outcome.findingsFile.isEmpty()) throw EStreamError(failure);
    return {failure,
            u"SGK %1 bildirimi kabul etti, %2 bildirimi reddetti. Hangilerini reddettiğini sistem "
            "yöneticinizden öğrenebilirsiniz."_s.arg(outcome.acceptedCount)
                .arg(outcome.refusedCount),
            outcome.reasonOfInterruption};
}
template QStringList TTopluBildirgeForm::WriteOrSend(const std::vector<zelSrvEmpInRec>&, SendFunction<zelSrvEmpInRec>,
                                                     const QString&);
template QStringList TTopluBildirgeForm::WriteOrSend(const std::vector<zelSrvEmpOutRec>&, SendFunction<zelSrvEmpOutRec>,
                                                     const QString&);

#include "moc_toplu_bildirge_form.cpp"
