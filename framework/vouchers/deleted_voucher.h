#pragma once

#include "framework/vouchers/quorvan_provider.h"

// A copy of a voucher from before it was replaced. The accounting module can restore the voucher from it.
class DeletedVoucher {
public:
    // Reads the voucher. Returns nothing if it has no master row.
    static std::optional<DeletedVoucher> Capture(const PConnect_Rec& books, const VoucherId& voucher, TDateTime date,
                                                 bool inSessionsBranch);
    void Save() const;  // in the session's database

private:
    VoucherId voucher_;
    TDateTime date_ = 0;
    QString kind_;
    QString title_;
    double debit_ = 0;
    double credit_ = 0;
    QString json_;
};
