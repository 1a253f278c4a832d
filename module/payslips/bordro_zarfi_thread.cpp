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

// Whoever closes the report doesn't want to wait for thousands of pages.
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
    // A form of continuous paper has room for its envelope, and not for a title above it.
    if (form.Taslak && options_.Basimtip <= PayslipFormat::Plain) RemovePrintHeader(form);
    // The sheet isn't the payslips then, and goes to no printer.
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
    // The sheet doesn't stay open for a remark when designs are shown.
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

// Each result is shown at once: whatever ends the run, the sheet says who has got his. A difference payroll has all of
// the month's employees, also those whom it owes nothing.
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

// Who closed the report can't look it up there, so the box says where to go on.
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
        // Another company may have an employee with this number, and "A/1" makes the same name as "A_1".
        const QString own = GetSafeFileName(slip.company.code) + u'_' + PayslipFileName(slip);
        const int count = ++fileNameCounts_[own.toUpper()];
        employeeFiles_.emplace_back(document_.PageCount(), count == 1 ? own : u"(%1)"_s.arg(count) + own);
    }
    document_.Add({slip, options_});
}

// Each writer takes every few bundles of the employees' own files.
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

// Each file waits for the disk: they are written side by side.
QString TBordroZarfiThread::WritePdfFiles() {
    const QString stamp = FormatDateTime(u"yyyymmdd_hhnnss"_s, Now());
    QDir folder(NativePath(GetAppTempFolder(u"BordroPdf_%1_%2"_s.arg(stamp, QString::number(ShChdHandle)))));
    const QString path = folder.absolutePath() + u'/', fileOfAll = path + u"Bordrolar.pdf"_s;
    // Part of a batch could be taken for the whole, and would keep a full disk full.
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
        RapFrm->Close();  // an empty sheet
        Preview(document_);
    });
}
