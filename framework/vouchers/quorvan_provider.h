#pragma once

#include "framework/vouchers/ar_provider.h"

// Identifies a voucher. `month` is the number under which it is stored (see ToDBMonth).
struct VoucherId {
    int year = 0;
    int month = 0;
    QString number;

    QString LinesCondition() const;
    QString MasterCondition() const;
    bool operator==(const VoucherId&) const = default;
};

// One row of MUHFIS, with its document for the electronic ledger.
struct VoucherLine {
    VoucherId voucher;
    int line = 0;
    QString account;
    TDateTime date = 0;
    QChar side;  // 1 debit, 2 credit
    QString description;
    double amount = 0;  // never below 0
    double quantity = 0;
    QString reference;
    int currency = 0;
    double currencyAmount = 0;
    int firmCurrency = 0;
    double firmAmount = 0;
    QChar updateCode;
    TDateTime documentDate = 0;
    QChar method;
    QString key;
    QString project;
    int branch = 0;
    int revision = 0;
    QChar form;  // D for an entry, T for its reversal
    QString identity;
    QString kind;
    QString operationType;
    struct Document {
        QString type;
        QString number;
        TDateTime date = 0;
        QString payment;
        QString rateSource;
    } document;
};

// The base of providers whose vouchers have a GUID. They either reverse or replace an earlier voucher.
class TQuorvanARProvider : public TBaseARProvider {
protected:
    TQuorvanARProvider(const ProviderSetup& setup, const QString& table);

    void DoProcessOldRecord(const QString& key) override;
    void DoProcessNewRecord() override { DoWriteAccList(); }
    virtual void DoReverseOldRecords(const QString& key) = 0;
    virtual void DoReplaceOldRecords(const QString& key) = 0;
    virtual void DoWriteAccList() = 0;

    // Plans to cancel the rows that an earlier batch of the key left in MUHAGEC, because they would be posted in
    // addition to the new ones. They are cancelled with the next batch. Returns false if there are none.
    bool PlanCancellingStagedRows(const QString& key, bool withTime);
    bool WillCancelStagedRows() const { return !OldItemSQLList.isEmpty(); }
    void CancelStagedRows();

    bool IsProcessOldActive() const { return fProcessOld && (!ConnectInfo() || FOldRecFound); }
    void SetProcessOld(bool value);
    // Returns false for a line without amounts, which is not written. Raises a warning for a closed month.
    bool WriteVoucherLine(VoucherLine line);

    bool IsInverse = false;
    const TZDSVal decimals_;  // of vouchers

private:
    void LoadTotalMethod();
    void ApplyTotalMethod(VoucherLine& line);
    void CallMuhfisProc(const VoucherLine& line);
    void WriteDocument(const VoucherLine& line);

    bool fProcessOld = false;
    QStringList OldItemSQLList;
    QString FTopYontem;
    QString FDovizliMuhasebe;
    std::optional<QString> rateSource_;
};
