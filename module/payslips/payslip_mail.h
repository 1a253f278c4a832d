#pragma once

#include "framework/messaging/dizayn_basim_obj.h"
#include "module/payslips/payslip.h"
#include "module/payslips/payslip_options.h"

// Mails payslips, each to its employee: as a page in the mail, or as a PDF under his password.
class TMirBasimObj : public TDizaynBasimObj {
public:
    explicit TMirBasimObj(const PayslipOptions& options);

    // Before the first one, in the window thread. False when the clerk chooses no design; a warning without e-mail.
    bool Prepare();
    // Raises an exception that says why it has not gone.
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
