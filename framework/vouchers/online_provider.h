#pragma once

#include "framework/vouchers/account_helpers.h"
#include "framework/vouchers/deleted_voucher.h"
#include "framework/vouchers/quorvan_provider.h"

// Writes complete vouchers: a master row in MUHMAS, its lines in MUHFIS, and a last line that balances them.
class TOnlineARProvider : public TQuorvanARProvider {
public:
    explicit TOnlineARProvider(const ProviderSetup& setup);

    std::vector<TMuhFisYuvRec> FisyuvL;  // vouchers with a rounding difference

protected:
    void DoProcessLogRecord(const QString&) override {}
    void DoReverseOldRecords(const QString& key) override;
    void DoReplaceOldRecords(const QString& key) override;
    void DoWriteAccList() override;

private:
    struct OldVoucher {
        VoucherId id;
        TDateTime date = 0;
    };
    struct Totals {
        double debit = 0, credit = 0, currencyDebit = 0, currencyCredit = 0;
    };
    // Data that is kept from ProcessOldRecord to the end of ProcessNewRecord.
    struct Batch {
        QString identity;
        int revision = 0;
        QString operationType;

        std::vector<VoucherLine> reversal;
        QStringList oldLines;  // conditions for the old lines
        std::vector<OldVoucher> oldVouchers;
        std::optional<int> oldUser;
        QString oldOperationType;
        std::optional<DeletedVoucher> deleted;
        bool masterDeleted = false;

        VoucherId voucher;  // the voucher that gets the lines; without a number there is none
        TDateTime date = 0;
        int lastLine = 0;
        Totals totals;
    };

    // online_provider.cpp: the lines
    QString FindOldLinesCondition(const QString& key);
    void WriteBatch();
    void WriteReversal();
    void DeleteReplacedLines();
    void WriteNewLines();
    VoucherLine ToVoucherLine(const Enteg_rec& line) const;
    int FindBranch(const Enteg_rec& line) const;
    VoucherLine::Document FindDocument(const Enteg_rec& line) const;
    void Append(VoucherLine line);
    void WriteBalancingLine(const Enteg_rec& last);
    void OfferPrint(const QString& identity, const VoucherId& voucher);

    // online_provider_vouchers.cpp: the choice of the voucher for the lines
    static VoucherId MonthOf(TDateTime date);
    void ChooseVoucher(const Enteg_rec& first);
    bool MayContinueVoucher(const Enteg_rec& first);
    void ContinueVoucher(const VoucherId& voucher, TDateTime date);
    QString FindDayVoucherNo(const QString& kind, const QString& key, const QString& description, TDateTime date);
    QString FindInvoiceVoucherNo(TDateTime date);
    QString BranchCondition() const;
    QString NumberUserAndTypeCondition() const;
    bool IsVoucherClosed(const VoucherId& voucher);
    void CreateVoucherMaster(const QString& kind, TDateTime date);
    QString NextMasterNo(TDateTime date);
    void DeleteMasterIfEmpty(const VoucherId& voucher);

    TMuhXQuery QMPar;
    bool gunBazinda = false;  // new lines are added to the day's voucher
    bool gunFisNo = false;    // voucher numbers contain month and day
    bool subeBazinda = false;
    bool kulbazinda = false;
    bool islemtipbazinda = false;
    int EDefterFatGun = 0;  // number of days whose invoices share a voucher; 0 for none
    int EDefterFatAdet = 0;
    bool FSilinenBelgeSistemi = false;
    Batch batch_;
};
