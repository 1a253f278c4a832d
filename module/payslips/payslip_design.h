#pragma once

#include "module/payslips/payslip.h"
#include "module/payslips/payslip_options.h"
#include "platform/printing/page.h"

// The one design of payslips and summaries, for screen, paper, PDF and mail.

// The texts on the page, as they are printed.
struct PayslipDesign {
    struct Entry {
        QString label, quantity, value;
    };
    struct Block {
        QString title;
        std::vector<Entry> entries;
        Entry total;
    };

    PayslipDesign() = default;
    PayslipDesign(const Payslip& slip, const PayslipOptions& options);

    Page ToPage() const;  // always one page; the rows get lower if there are many items
    QString ToHtml() const;

    QString company, title, period;
    std::array<Block, 2> headBlocks;
    std::array<std::vector<Block>, 2> columns;
    Entry net;
    QString receipt;  // the sentence that the employee signs
};

// Stores its pages compressed, and draws a page only when it is needed. The first page sets the document's title.
class PayslipDocument : public PrintDocument {
public:
    void Add(PayslipDesign design);
    PayslipDocument CopyPages(const std::vector<int>& indexes) const;

    int PageCount() const override { return PackedCount() + int(unpackedPages_.size()); }
    Page PageAt(int index) const override;

private:
    // Payslips differ in little but their figures, so they need far less memory when many are compressed together.
    static constexpr int PagesInPack = 32;

    int PackedCount() const { return int(packs_.size()) * PagesInPack; }
    QByteArray BytesAt(int index) const;

    std::vector<QByteArray> packs_;
    QByteArrayList unpackedPages_;  // the last pages, until they fill a pack
};

// For example "ENV_1001_202305.Pdf".
QString PayslipFileName(const Payslip& slip);
