#pragma once

#include "platform/printing/printer.h"
#include "platform/printing/spooler.h"

// Sends texts and control codes to a dot-matrix printer without formatting them.
class TAbstractDraftprint {
public:
    explicit TAbstractDraftprint(int pageCount) : pageCount_(pageCount) {}  // `pageCount`: copies of each page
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
    // Returns a text that has, in code page Windows-1254, the bytes that `text` has in code page 857, which the printer
    // uses.
    static QString WinToDos(const QString& text);
    static void SetCollete(qint16 copyCount) { Printer().Copies = copyCount; }

    bool AutoCharConvert = false;

protected:
    int pageCount_;
};

// Prints on the current printer. The whole job is sent only when it ends, so an aborted job prints nothing.
class TDraftPrint : public TAbstractDraftprint {
public:
    using TAbstractDraftprint::TAbstractDraftprint;
    // Also ends the job, but can only show an error to the user. A caller that must know of it calls EndPrint.
    ~TDraftPrint() override;

    void SetPrinterOrientation(TPrinterOrientation orientation) { orientation_ = orientation; }

    // Tells the user and aborts if there is no printer.
    void Init(const QString& printingTitle) override;
    bool Write(const QString& buffer) override;
    void NewPage(bool withFormFeed) override;
    void AbortPrinting() override { job_.reset(); }
    void EndPrint() override;  // raises EOSError

private:
    std::optional<PrintJob> job_;
    qsizetype pageStart_ = 0;  // where the current page begins in the job's bytes
    std::optional<TPrinterOrientation> orientation_;
};
