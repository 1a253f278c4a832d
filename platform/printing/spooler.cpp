/*
 * Lists printers and sends jobs through CUPS, unless a replacing Spooler is in place. Submit
 * creates the job, sends its one document and finishes it, and cancels the job if a step after its
 * creation fails. The replacing objects form a chain through previous_, with `current` as its
 * newest link.
 */
#include "platform/printing/spooler.h"

#include <cups/cups.h>

#include <QScopeGuard>
#include <span>

namespace {

Spooler* current = nullptr;

// The printing service has no error code for an unknown printer, so this looks for the name among its printers.
[[noreturn]] void RaiseLastError(Spooler& spooler, const QString& queue) {
    // The text is built before Queues is called, because further CUPS calls can replace the last
    // error.
    const QString text = u"Yazıcıya gönderilemedi: "_s + queue + u"\r\n"_s + QString::fromUtf8(cupsLastErrorString());
    if (!spooler.Queues().contains(queue)) throw ENoSuchPrinter(text);
    throw EOSError(text);
}

class CupsSpooler : public Spooler {
public:
    QStringList Queues() override {
        cups_dest_t* destinations = nullptr;
        const int count = cupsGetDests2(CUPS_HTTP_DEFAULT, &destinations);
        QStringList queues;
        for (const cups_dest_t& each : std::span(destinations, size_t(std::max(count, 0))))
            if (!each.instance) queues.insert(each.is_default ? 0 : queues.size(), QString::fromUtf8(each.name));
        cupsFreeDests(count, destinations);
        return queues;
    }

    void Submit(const PrintJob& job) override {
        const QByteArray queue = job.queue.toUtf8(), title = job.title.toUtf8();
        cups_option_t* options = nullptr;
        int count = cupsAddOption(CUPS_COPIES, QByteArray::number(job.copies).constData(), 0, &options);
        count = cupsAddOption("collate", job.collates ? "true" : "false", count, &options);
        if (!job.isRaw) count = cupsAddOption(CUPS_MEDIA, CUPS_MEDIA_A4, count, &options);
        // CUPS returns job number 0 when it could not create the job; then there is nothing to
        // cancel.
        const int number = cupsCreateJob(CUPS_HTTP_DEFAULT, queue.constData(), title.constData(), count, options);
        cupsFreeOptions(count, options);
        if (number == 0) RaiseLastError(*this, job.queue);

        // From here on, leaving by an exception cancels the job, so no partly sent job is printed.
        auto cancel = qScopeGuard([&] { cupsCancelJob2(CUPS_HTTP_DEFAULT, queue.constData(), number, 0); });
        const bool isSent =
            cupsStartDocument(CUPS_HTTP_DEFAULT, queue.constData(), number, title.constData(),
                              job.isRaw ? CUPS_FORMAT_RAW : CUPS_FORMAT_PDF, 1) == HTTP_STATUS_CONTINUE &&
            cupsWriteRequestData(CUPS_HTTP_DEFAULT, job.content.constData(), size_t(job.content.size())) ==
                HTTP_STATUS_CONTINUE;
        // The document is finished even when sending failed, so this call stands before the check
        // of isSent.
        if (cupsFinishDocument(CUPS_HTTP_DEFAULT, queue.constData()) >= IPP_STATUS_ERROR_BAD_REQUEST || !isSent)
            RaiseLastError(*this, job.queue);
        cancel.dismiss();
    }
};

}  // namespace

// Each object restores the one before it, so nested objects must be destroyed in reverse order.
Spooler::Spooler() : previous_(std::exchange(current, this)) {}
Spooler::~Spooler() { current = previous_; }

Spooler& Spooler::Current() {
    if (current) return *current;
    static CupsSpooler cups;
    return cups;
}
