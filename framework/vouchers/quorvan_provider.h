#pragma once

#include "framework/vouchers/ar_provider.h"

// A voucher of the books. Its month is the stored one.
struct VoucherId {
    int year = 0;
    int month = 0;
    QString number;

    QString LinesCondition() const;  // as a condition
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
    QChar form;  // D written, T reversed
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

// What the providers share whose vouchers keep an identity: an earlier one is either reversed or replaced.
class TQuorvanARProvider : public TBaseARProvider {
protected:
    TQuorvanARProvider(const ProviderSetup& setup, const QString& table);

    void DoProcessOldRecord(const QString& key) override;
    void DoProcessNewRecord() override { DoWriteAccList(); }
    virtual void DoReverseOldRecords(const QString& key) = 0;
    virtual void DoReplaceOldRecords(const QString& key) = 0;
    virtual void DoWriteAccList() = 0;

    // What an earlier batch of the key left in MUHAGEC would be posted beside the new one. The rows are cancelled with
    // the next batch. False when there are none.
    bool PlanCancellingStagedRows(const QString& key, bool withTime);
    bool WillCancelStagedRows() const { return !OldItemSQLList.isEmpty(); }
    void CancelStagedRows();

    bool IsProcessOldActive() const { return fProcessOld && (!ConnectInfo() || FOldRecFound); }
    void SetProcessOld(bool value);
    // False for a line without amounts, which is left out. Raises a warning for a month that is closed.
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
