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

// A file has one workplace at its head.
template <class Record>
void WriteXmlFiles(std::span<const Record> records, const QString& path) {
    const bool areSeveral = records.front().workplace != records.back().workplace;
    while (!records.empty()) {
        const auto workplace = records.front().workplace;
        const size_t count = size_t(std::ranges::count(records, workplace, &Record::workplace));
        EmploymentXml(records.first(count)).Save(areSeveral ? FileOfCompany(path, workplace->month.company) : path);
        records = records.subspan(count);
    }
}

QString FindingsPrefix(const QFileInfo& file, const QString& usual) {
    const QString name = file.fileName().section(QRegularExpression(u"[. ]"_s), 0, 0);
    return file.dir().filePath(name.isEmpty() ? usual : name);
}

QStringList ClosingLines(const BatchOutcome& outcome) {
    if (!outcome.findingsFile.isEmpty())
        return {GetTextById(FindingsText, CommonTextsModule), QFileInfo(outcome.findingsFile).fileName()};
    if (outcome.refused == 0 && outcome.interruption.isEmpty()) return {DeclarationDoneText()};
    QStringList lines = {
        u"SGK %1 bildirimi kabul etti, %2 bildirimi reddetti. Ayrıntılar dosyadadır."_s.arg(outcome.accepted)
            .arg(outcome.refused)};
    if (!outcome.interruption.isEmpty()) lines.append(outcome.interruption);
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

// A name that says what it is holds against the dialog's filter.
bool TTopluBildirgeForm::WritesSpreadsheet() const {
    const QString ending = LowerAscii(QFileInfo(ChosenFile(*XMLDosya)).suffix());
    return ending == u"xls" || ending == u"xlsx" || (choseSpreadsheet_ && ending != u"xml");
}

void TTopluBildirgeForm::RaporBtn1Click(TObject* Sender) {
    if (IsFromRaporCalistir()) RaiseWarning(u"Bildirge, zamanlanmış görevle verilemez."_s);
    TZuvuOnSorguFormEk::RaporBtn1Click(Sender);
    const QString path = ChosenFile(*XMLDosya);
    if (path.isEmpty()) RefuseQuietly(*XMLDosya, u"Dosya adını giriniz."_s);
    if (CBSgkGonder->Checked() && !WritesSpreadsheet())
        Refuse(*XMLDosya, GetTextById(XmlIsNotSentText, CommonTextsModule));
    if (CBSgkGonder->Checked() && !UserMayOrIsTold(InsertOperation)) return;
    // Found out now: what has been sent can't be taken back.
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
QStringList TTopluBildirgeForm::Deliver(const std::vector<Record>& records, Send<Record> send,
                                        const QString& usualPrefix) {
    if (records.empty()) return {NobodyToDeclareText()};
    const QString path = ChosenFile(*XMLDosya);
    if (!WritesSpreadsheet()) {
        WriteXmlFiles<Record>(records, path);
        return {DeclarationDoneText()};
    }

    const bool sends = CBSgkGonder->Checked();
    // It speaks in the name of each company, by that company's login.
    QString demanded;
    for (const Record& record : records)
        if (const QString& company = record.workplace->month.company; sends && company != demanded)
            DemandWorkIn(demanded = company, InsertOperation);
    TExcelWriter sheet(false);
    WriteEmploymentSheet(sheet, records, sends);
    BatchOutcome outcome;
    if (sends)
        outcome = send(records, {FindingsPrefix(QFileInfo(path), usualPrefix), records.front().workplace->month, sheet,
                                 [this](const QString& text) { ShowStatus(*this, text); }});
    if (sheet.SaveAs(path)) return ClosingLines(outcome);

    const QString failure = u"Dosyaya yazılamadı: "_s + path;
    if (!sends || !outcome.findingsFile.isEmpty()) throw EStreamError(failure);
    return {failure,
            u"SGK %1 bildirimi kabul etti, %2 bildirimi reddetti. Yanıtlar veritabanında kayıtlıdır."_s
                .arg(outcome.accepted)
                .arg(outcome.refused),
            outcome.interruption};
}
template QStringList TTopluBildirgeForm::Deliver(const std::vector<zelSrvEmpInRec>&, Send<zelSrvEmpInRec>,
                                                 const QString&);
template QStringList TTopluBildirgeForm::Deliver(const std::vector<zelSrvEmpOutRec>&, Send<zelSrvEmpOutRec>,
                                                 const QString&);

#include "moc_toplu_bildirge_form.cpp"
