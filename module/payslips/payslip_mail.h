#pragma once

#include "framework/messaging/dizayn_basim_obj.h"
#include "module/payslips/payslip.h"
#include "module/payslips/payslip_options.h"

// Mails each employee his payslip, as a page in the mail or as a PDF, which is protected by his password if he has one.
class TMirBasimObj : public TDizaynBasimObj {
public:
    explicit TMirBasimObj(const PayslipOptions& options);

    // Must be called in the window thread, before the first mail. Returns false if the clerk chooses no design, and
    // raises a warning if no mail can be sent.
    bool Prepare();
    // If the mail can't be sent, raises an exception with the reason.
    void Send(const Payslip& slip);

private:
    int GetModulID() const override { return 1; }
    void EPostaHazirlik() override;
    void DizaynEPosta() override;
    bool SendAsPdf();

    const PayslipOptions options_;
    const bool alwaysAsPdf_;
    const Payslip* slip_ = nullptr;
};
