#pragma once

#include "module/payslips/payslip.h"
#include "module/payslips/payslip_options.h"
#include "platform/printing/page.h"

// The one design of payslips and summaries, for screen, paper, PDF and mail.

// What stands on the page, as the reader gets it.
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

    Page ToPage() const;  // always one; many items get lower rows
    QString ToHtml() const;

    QString company, title, period;
    std::array<Block, 2> headBlocks;
    std::array<std::vector<Block>, 2> columns;
    Entry net;
    QString receipt;  // what the employee signs
};

// Keeps its pages packed, and draws one when it is asked for. The first one gives it its title.
class PayslipDocument : public PrintDocument {
public:
    void Add(PayslipDesign design);
    PayslipDocument CopyPages(const std::vector<int>& indexes) const;

    int PageCount() const override { return PackedCount() + int(unpackedPages_.size()); }
    Page PageAt(int index) const override;

private:
    // Payslips differ in little but their figures: packed together, each takes a fraction of what it takes alone.
    static constexpr int PagesInPack = 32;

    int PackedCount() const { return int(packs_.size()) * PagesInPack; }
    QByteArray BytesAt(int index) const;

    std::vector<QByteArray> packs_;
    QByteArrayList unpackedPages_;  // the last pages, until they fill a pack
};

// ENV_1001_202305.Pdf
QString PayslipFileName(const Payslip& slip);
