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

    PayslipDesign(const Payslip& slip, const PayslipOptions& options);

    Page ToPage() const;  // always one; many items get lower rows
    QString ToHtml() const;

    QString company, title, period;
    std::array<Block, 2> heads;
    std::array<std::vector<Block>, 2> columns;
    Entry net;
    QString receipt;  // what the employee signs
};

// Draws a page when it is asked for.
class PayslipDocument : public PrintDocument {
public:
    int PageCount() const override { return int(Designs.size()); }
    Page PageAt(int index) const override { return Designs.at(size_t(index)).ToPage(); }

    std::vector<PayslipDesign> Designs;
};

// ENV_1001_202305.Pdf
QString PayslipFileName(const Payslip& slip);
