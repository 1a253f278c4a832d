#include "module/payslips/bordro_zarfi_thread.h"

#include <QScopeGuard>
#include <future>
#include <QDir>

#include "framework/foundation/messages.h"
#include "framework/foundation/folders.h"
#include "framework/foundation/shell.h"
#include "framework/reports/rapor_form.h"
#include "module/common/file_text.h"
#include "module/payslips/bord_zarfi_obj.h"
#include "module/payslips/list_reports.h"
#include "module/payslips/payslip_text.h"
#include "module/payslips/report_texts.h"
#include "platform/printing/frame_characters.h"
#include "platform/printing/print_output.h"
#include "platform/runtime/clock.h"
#include "platform/services/folders.h"

namespace {

// Aborts the output when the clerk closes the report, so that he needn't wait for thousands of pages.
class StoppableDocument : public PrintDocument {
public:
    StoppableDocument(const PrintDocument& pages, const TThread& thread) : pages_(pages), thread_(thread) {
        Title = pages.Title;
    }

    int PageCount() const override { return pages_.PageCount(); }
    Page PageAt(int index) const override {
        if (thread_.Terminated()) Abort();
        return pages_.PageAt(index);
    }

private:
    const PrintDocument& pages_;
    const TThread& thread_;
};

}  // namespace

TBordroZarfiThread::TBordroZarfiThread(TRaporForm& form, PayslipOptions options, std::unique_ptr<TMirBasimObj> mail)
    : TTextReportThread(form), options_(std::move(options)), mail_(std::move(mail)) {
    form.RaporBook->SetPrintScaleFitToPage(false);
    form.RaporBook->SetPrintRightMargin(0.5);
    // Forms on continuous paper have room for the envelope, but not for a title above it.
    if (form.Taslak && options_.Basimtip <= PayslipFormat::Plain) RemovePrintHeader(form);
    // In the other formats, the sheet doesn't contain the payslips, so it isn't printed.
    if (!options_.IsText()) form.YaziciIslemi = yiYazMa;
}

void TBordroZarfiThread::BuildReport() {
    if (options_.IsText()) UseFrames();
    bool isStopped = false;
    TBordZarfiObj slips(options_, *RapFrm);
    slips.InternalExecute([&](const Payslip& slip) {
        isStopped = Terminated();
        if (isStopped) return false;
        RunLater([this, status = WorkingOnText(slip.employee.number + u' ' + slip.employee.Name())] {
            RapFrm->ShowStatus(status);
        });
        if (options_.IsText())
            WriteText(slip);
        else if (mail_)
            MailPayslip(slip);
        else
            AddDesign(slip);
        return true;
    });
    // Shown in a message box, since the sheet closes when designs are shown, and a remark there would be lost.
    if (!slips.SkippedCompanies().isEmpty() && !Terminated())
        Synchronize([&] { ShowMessageBox(CompaniesInOtherMonthsText(slips.SkippedCompanies()), InformationMessage); });
    if (mail_)
        ReportMailResults(isStopped);
    else if (!Terminated() && !options_.IsText())
        OutputDesigns();
}

void TBordroZarfiThread::WriteText(Payslip slip) {
    std::vector<QString*> names = {&slip.company.title,      &slip.company.headquarters, &slip.employee.firstName,
                                   &slip.employee.lastName,  &slip.employee.title,       &slip.employee.group,
                                   &slip.employee.groupName, &slip.employee.code1};
    for (std::vector<PayslipItem>& kind : slip.items)
        for (PayslipItem& item : kind) names.push_back(&item.name);
    for (std::vector<Payslip::GroupField>* fields : {&slip.groupedBy, &slip.restrictions})
        for (Payslip::GroupField& field : *fields) names.insert(names.end(), {&field.value, &field.description});
    for (QString* name : names) *name = ToOem(*name);
    WriteLines(options_.Basimtip == PayslipFormat::A4 ? A4Lines(slip, options_) : EnvelopeLines(slip, options_));
    const bool twoOnAPage = options_.Basimtip == PayslipFormat::Plain && !RapFrm->Taslak;
    if (twoOnAPage) WriteLines({{}, {}});
    if (!twoOnAPage || ++envelopeCount_ % 2 == 0) BreakPage();
}

// --- Mail ---

// Writes each result to the sheet at once. So the sheet shows who has received his payslip, however the run ends. A
// difference payroll includes all employees of the month, but those who are owed nothing get no mail.
void TBordroZarfiThread::MailPayslip(const Payslip& slip) {
    const auto isEmpty = [](const std::vector<PayslipItem>& items) { return items.empty(); };
    const bool owesNothing = options_.Fark() && slip.tpj.net_ucret == 0 && std::ranges::all_of(slip.items, isEmpty);
    if (slip.isSummary || owesNothing) return;
    const QString who = slip.employee.number + u' ' + slip.employee.Name();
    QString result = u"Gönderildi: "_s + slip.employee.address;
    Synchronize([&] {
        try {
            mail_->Send(slip);
            ++mailedCount_;
            lastMailed_ = who;
        } catch (const Exception& error) {
            result = u"GÖNDERİLMEDİ: "_s + error.Message().simplified();
            failures_.append(who);
        }
    });
    WriteLines({who.leftJustified(40) + u' ' + result});
}

// A clerk who has closed the report can't see the results there, so the message names the last recipient.
void TBordroZarfiThread::ReportMailResults(bool isStopped) {
    constexpr int mostNamed = 15;
    QString text = u"%1 bordro gönderildi."_s.arg(mailedCount_);
    if (isStopped) text = u"Gönderim yarıda kesildi. "_s + text;
    if (isStopped && mailedCount_ > 0) text += u" Son gönderilen: "_s + lastMailed_ + u'.';
    if (!failures_.isEmpty()) text += u" %1 bordro gönderilemedi:"_s.arg(failures_.size());
    WriteLines(QStringList{{}, text} + failures_);
    if (failures_.isEmpty() && !isStopped) return;
    text = (QStringList{text} + failures_.mid(0, mostNamed)).join(u'\n');
    if (failures_.size() > mostNamed && !Terminated()) text += u"\nGönderilemeyenlerin tamamı raporda yazılıdır."_s;
    Synchronize([&text] { ShowMessageBox(text, InformationMessage); });
}

// --- Designs ---

void TBordroZarfiThread::AddDesign(const Payslip& slip) {
    if (options_.asOnePdf && !slip.isSummary) {
        // Each file needs its own name. But another company may have an employee with this number, and "A/1" gives the
        // same name as "A_1".
        const QString own = GetSafeFileName(slip.company.code) + u'_' + PayslipFileName(slip);
        const int count = ++fileNameCounts_[own.toUpper()];
        employeeFiles_.emplace_back(document_.PageCount(), count == 1 ? own : u"(%1)"_s.arg(count) + own);
    }
    document_.Add({slip, options_});
}

// Writes this writer's share of the employees' own files, which is every `writerCount`th bundle of them.
void TBordroZarfiThread::WriteEmployeeFiles(const QString& folder, size_t writerIndex, size_t writerCount) const {
    constexpr size_t bundle = 100;
    for (size_t first = writerIndex * bundle; first < employeeFiles_.size() && !Terminated();
         first += writerCount * bundle) {
        std::vector<int> pages;
        QStringList files;
        for (size_t i = first; i < std::min(first + bundle, employeeFiles_.size()); ++i) {
            pages.push_back(employeeFiles_[i].first);
            files.append(folder + employeeFiles_[i].second);
        }
        WritePagesAsPdfs(document_.CopyPages(pages), files);
    }
}

// Writes a PDF for each employee and one for all. Several threads write at the same time, since each file waits for the
// disk.
QString TBordroZarfiThread::WritePdfFiles() {
    const QString stamp = FormatDateTime(u"yyyymmdd_hhnnss"_s, Now());
    QDir folder(NativePath(GetAppTempFolder(u"BordroPdf_%1_%2"_s.arg(stamp, QString::number(ShChdHandle)))));
    const QString path = folder.absolutePath() + u'/', fileOfAll = path + u"Bordrolar.pdf"_s;
    // Deletes an incomplete batch. It could be mistaken for a complete one, and would keep a full disk full.
    auto discard = qScopeGuard([&folder] { folder.removeRecursively(); });
    constexpr size_t writers = 3;
    std::vector<std::future<void>> running;
    for (size_t writer = 0; writer < writers; ++writer)
        running.push_back(std::async(std::launch::async, [=, this] { WriteEmployeeFiles(path, writer, writers); }));
    WritePdf(StoppableDocument(document_, *this), fileOfAll);
    for (std::future<void>& writer : running) writer.get();
    if (Terminated()) Abort();
    discard.dismiss();
    return fileOfAll;
}

void TBordroZarfiThread::OutputDesigns() {
    if (document_.PageCount() == 0) return WriteLines({u"Seçiminize uyan bordro yok."_s});
    if (options_.asOnePdf) {
        const QString file = WritePdfFiles();
        WriteLines({u"%1 sayfa şu dosyaya yazıldı:"_s.arg(document_.PageCount()), file});
        return Synchronize([&file] { OpenDocument(u"OPEN"_s, file); });
    }
    const bool prints = options_.Basimtip == PayslipFormat::Special;
    if (prints) WriteLines({u"Özel Basım Yapılıyor..."_s});
    Synchronize([this, prints] {
        if (prints) return void(Print(document_));
        RapFrm->Close();  // the sheet is empty
        Preview(document_);
    });
}
