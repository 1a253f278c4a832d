#include "module/payslips/bordro_zarfi_thread.h"

#include <future>

#include "framework/foundation/folders.h"
#include "framework/foundation/shell.h"
#include "framework/reports/rapor_form.h"
#include "module/common/file_text.h"
#include "module/payslips/bord_zarfi_obj.h"
#include "module/payslips/payslip_text.h"
#include "module/payslips/report_texts.h"
#include "platform/printing/print_output.h"
#include "platform/runtime/clock.h"
#include "platform/services/folders.h"

TBordroZarfiThread::TBordroZarfiThread(TRaporForm& form, PayslipOptions options, std::unique_ptr<TMirBasimObj> mail)
    : TTextReportThread(form), options_(std::move(options)), mail_(std::move(mail)) {
    form.RaporBook->SetPrintScaleFitToPage(false);
    form.RaporBook->SetPrintRightMargin(0.5);
    // The sheet isn't the payslips then, and goes to no printer.
    if (!options_.IsText()) form.YaziciIslemi = yiYazMa;
}

void TBordroZarfiThread::BuildReport() {
    if (options_.IsText()) UseFrames();
    TBordZarfiObj job(options_, *RapFrm, [this](TXQuery& query, const QString& select) {
        query.SQL()->SetText(select);
        RapFrm->SetWhereClause(query);
        RapFrm->SetOrderByClause(query);
        query.Open();
    });
    job.InternalExecute([this](const Payslip& slip) {
        if (Terminated()) return false;
        Later([this, status = WorkingOn(slip.employee.number + u' ' + slip.employee.Name())] {
            RapFrm->ShowStatus(status);
        });
        if (options_.IsText())
            WriteText(slip);
        else if (mail_)
            Mail(slip);
        else
            Design(slip);
        return true;
    });
    if (Terminated() || options_.IsText()) return;
    if (mail_)
        EndMails();
    else
        EndDesigns();
}

void TBordroZarfiThread::WriteText(const Payslip& slip) {
    WriteLines(options_.Basimtip == PayslipFormat::A4 ? A4Lines(slip, options_) : EnvelopeLines(slip, options_));
    const bool twoOnAPage = options_.Basimtip == PayslipFormat::Plain && !RapFrm->Taslak;
    if (twoOnAPage) WriteLines({{}, {}});
    if (!twoOnAPage || ++envelopes_ % 2 == 0) BreakPage();
}

// --- Mail ---

// Each result is shown at once: whatever ends the run, the sheet says who has got his.
void TBordroZarfiThread::Mail(const Payslip& slip) {
    if (slip.isSummary) return;
    const QString who = slip.employee.number + u' ' + slip.employee.Name();
    QString result = u"Gönderildi: "_s + slip.employee.address;
    Synchronize([&] {
        try {
            mail_->Send(slip);
            ++mailed_;
        } catch (const Exception& error) {
            result = u"GÖNDERİLMEDİ: "_s + error.Message().simplified();
            failures_.append(who);
        }
    });
    WriteLines({who.leftJustified(40) + u' ' + result});
}

void TBordroZarfiThread::EndMails() {
    constexpr int mostNamed = 15;
    QString text = u"%1 bordro gönderildi."_s.arg(mailed_);
    if (!failures_.isEmpty()) text += u" %1 bordro gönderilemedi:"_s.arg(failures_.size());
    WriteLines(QStringList{{}, text} + failures_);
    if (failures_.isEmpty()) return;
    text += u'\n' + failures_.mid(0, mostNamed).join(u'\n');
    if (failures_.size() > mostNamed) text += u"\nTamamı raporda yazılıdır."_s;
    Synchronize([&text] { ShowMessageBox(text, InformationMessage); });
}

// --- Designs ---

QString TBordroZarfiThread::BatchFile(const QString& name) {
    if (batchFolder_.isEmpty()) {
        const QString stamp = FormatDateTime(u"yyyymmdd_hhnnss"_s, Now());
        batchFolder_ = NativePath(GetAppTempFolder(u"BordroPdf_%1_%2"_s.arg(stamp, QString::number(ShChdHandle))));
    }
    return QDir(batchFolder_).filePath(name);
}

void TBordroZarfiThread::Design(const Payslip& slip) {
    // Another company may have an employee with this number.
    if (options_.asOnePdf && !slip.isSummary)
        singles_.emplace_back(document_.PageCount(),
                              BatchFile(GetSafeFileName(slip.company.code) + u'_' + PayslipFileName(slip)));
    document_.Add({slip, options_});
}

// Each file has to carry its fonts, which takes longer than all else: they are written side by side.
void TBordroZarfiThread::WriteBatch(const QString& fileOfAll) {
    constexpr size_t writers = 3;
    std::vector<std::future<void>> running;
    for (size_t first = 0; first < writers; ++first)
        running.push_back(std::async(std::launch::async, [this, first] {
            for (size_t i = first; i < singles_.size() && !Terminated(); i += writers)
                WritePdf(document_.Only(singles_[i].first), singles_[i].second);
        }));
    WritePdf(document_, fileOfAll);
    for (std::future<void>& writer : running) writer.get();
}

void TBordroZarfiThread::EndDesigns() {
    if (document_.PageCount() == 0) return WriteLines({u"Seçime uyan bordro yok."_s});
    if (options_.asOnePdf) {
        const QString file = BatchFile(u"Bordrolar.pdf"_s);
        WriteBatch(file);
        if (Terminated()) return;
        WriteLines({u"%1 sayfa şu dosyaya yazıldı:"_s.arg(document_.PageCount()), file});
        return Synchronize([&file] { OpenDocument(u"OPEN"_s, file); });
    }
    const bool prints = options_.Basimtip == PayslipFormat::Special;
    WriteLines({prints ? u"Özel Basım Yapılıyor..."_s : u"%1 sayfa hazırlandı."_s.arg(document_.PageCount())});
    Synchronize([this, prints] {
        if (prints)
            Print(document_);
        else
            Preview(document_);
    });
}
