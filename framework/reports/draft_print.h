#pragma once

#include "platform/printing/printer.h"
#include "platform/printing/spooler.h"

// Texts and control codes for a dot-matrix printer, which gets them as they are.
class TAbstractDraftprint {
public:
    explicit TAbstractDraftprint(int pageCount) : pageCount_(pageCount) {}  // copies of each page
    virtual ~TAbstractDraftprint() = default;
    TAbstractDraftprint(const TAbstractDraftprint&) = delete;
    TAbstractDraftprint& operator=(const TAbstractDraftprint&) = delete;

    virtual void Init(const QString& printingTitle) = 0;
    virtual bool Write(const QString& buffer) = 0;  // true when a byte was written
    virtual void NewPage(bool withFormFeed) = 0;
    virtual void AbortPrinting() = 0;
    virtual void EndPrint() = 0;

    bool WriteLn(const QString& buffer) { return Write(buffer + u"\r\n"_s); }
    bool MultiplePage() const { return pageCount_ > 1; }
    static QString Spc(quint8 count) { return QString(count, u' '); }
    // Each character stands for the byte that the printer's code page has for it.
    static QString WinToDos(const QString& text);
    static void SetCollete(qint16 copyCount) { Printer().Copies = copyCount; }

    bool AutoCharConvert = false;

protected:
    int pageCount_;
};

// On the current printer. The job is handed over as one when it ends, so an aborted one leaves nothing on paper.
class TDraftPrint : public TAbstractDraftprint {
public:
    using TAbstractDraftprint::TAbstractDraftprint;
    // Ends the job too, but can only show a failure: call EndPrint to learn of it.
    ~TDraftPrint() override;

    void SetPrinterOrientation(TPrinterOrientation orientation) { orientation_ = orientation; }

    // Without the printer it says so and aborts.
    void Init(const QString& printingTitle) override;
    bool Write(const QString& buffer) override;
    void NewPage(bool withFormFeed) override;
    void AbortPrinting() override { job_.reset(); }
    void EndPrint() override;  // raises EOSError

private:
    std::optional<PrintJob> job_;
    qsizetype pageStart_ = 0;  // in the job's bytes
    std::optional<TPrinterOrientation> orientation_;
};
