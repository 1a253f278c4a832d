/*
 * Collects the bytes of one print job in memory and hands them to the spooler as a whole. Init
 * must come first, because Write and NewPage do nothing while no job is open. EndPrint, or else
 * the destructor, sends the job.
 */
#include "framework/reports/draft_print.h"

#include "framework/foundation/messages.h"
#include "platform/components/guarded.h"
#include "platform/runtime/code_page.h"

namespace {

[[noreturn]] void AbortWithoutPrinter() {
    constexpr int warning = 32;
    ShowMessageBox(
        u"Daha önceden tanımlanan yazıcıya erişim yapılamıyor. Çıktı almak isteğiniz yazıcı bilgilerini "
        "tekrar kontrol ediniz."_s,
        warning);
    Abort();
}

}  // namespace

QString TAbstractDraftprint::WinToDos(const QString& text) { return Decode(Encode(text, CodePage::Dos857)); }

TDraftPrint::~TDraftPrint() {
    // A report that an error has interrupted isn't printed.
    if (std::uncaught_exceptions() == 0) Guarded([this] { TDraftPrint::EndPrint(); });
}

void TDraftPrint::Init(const QString& printingTitle) {
    if (Printer().PrinterIndex() < 0) AbortWithoutPrinter();
    if (orientation_) Printer().Orientation = *orientation_;
    job_ = PrintJob{.queue = Printer().Name(), .title = printingTitle, .isRaw = true};
    pageStart_ = 0;
}

bool TDraftPrint::Write(const QString& buffer) {
    if (!job_ || buffer.isEmpty()) return false;
    job_->content += Encode(buffer, AutoCharConvert ? CodePage::Dos857 : CodePage::Windows1254);
    return true;
}

void TDraftPrint::NewPage(bool withFormFeed) {
    if (!job_) return;
    if (withFormFeed) Write(u"\f"_s);
    // The bytes since `pageStart_`, form feed included, are the current page. With `pageCount_` 3
    // they are appended twice more.
    if (MultiplePage()) job_->content += job_->content.sliced(pageStart_).repeated(pageCount_ - 1);
    pageStart_ = job_->content.size();
}

void TDraftPrint::EndPrint() {
    // Taking the job out first leaves nothing to send for a second call, such as the destructor's,
    // even if Submit raises an error.
    const std::optional<PrintJob> job = std::exchange(job_, std::nullopt);
    try {
        if (job && !job->content.isEmpty()) Spooler::Current().Submit(*job);
    } catch (const ENoSuchPrinter&) {
        AbortWithoutPrinter();
    }
}
