#pragma once

#include "framework/vouchers/quorvan_provider.h"

// A voucher as it stood before it was replaced, from which the accounting module can bring it back.
class DeletedVoucher {
public:
    // Nothing when it has no master.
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
