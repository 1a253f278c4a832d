#pragma once

#include <map>

#include "framework/data/conn_transactions.h"
#include "framework/vouchers/ar_provider.h"
#include "module/common/mir_zel_op_obj.h"

// An account as the chart has it.
struct ChartAccount {
    QString name;
    int currency = 0;
    double rate = 0;  // on the voucher's day

    double ConvertToCurrency(double amount) const { return currency != 0 && rate != 0 ? amount / rate : 0; }
};

struct CurrentAccount {
    QString code;
    QString account;  // on which it is booked
};

struct CurrentAccountCredit {
    QString code;
    QString description;
    double amount = 0;
    int currency = 0;
    double currencyAmount = 0;
    QString project;
};

// The accounting database of a company during one transfer. Taking away the earlier transfer, the credits of current
// accounts and the new lines are one transaction, which only Post completes.
//
// A company that names no database, or whose session doesn't post, has books that take nothing.
class CompanyBooks {
public:
    // Raises a warning when they cannot be reached. The last key is that of this voucher, the others are of earlier
    // ones whose place it takes too.
    CompanyBooks(const TDataSet& Sirket, const QStringList& keys, TDateTime date);
    ~CompanyBooks();

    static PConnect_Rec LoginOf(const TDataSet& Sirket);  // nothing for a company without books

    bool CanPost() const { return login_ && posts_; }
    bool AreInPayrollDatabase() const { return CanPost() && IsSessionsDatabase(login_); }
    int Branch() const { return branch_; }
    const QString& CashBox() const { return cashBox_; }
    const ChartAccount& Account(const QString& code);
    const CurrentAccount* FindCurrentAccount(const QString& code) const;  // null when the code is none

    bool RemoveOldTransfer();  // whether there was one
    void PostCurrentAccountLine(const CurrentAccountCredit& credit);
    void Post(std::vector<Enteg_rec> lines);

private:
    void Connect(const TDataSet& Sirket);
    void PreparePoster();
    void CallCahar(const QString& key, const CurrentAccountCredit& credit, QChar operation);

    const PConnect_Rec login_;
    const bool posts_;
    const int branch_;
    const QStringList keys_;
    const TDateTime date_;
    QString cashBox_ = u"00"_s;
    std::map<QString, ChartAccount> chart_;
    std::map<QString, CurrentAccount> currentAccounts_;

    TMuhXQuery connection_;
    TZSPCall cahar_{nullptr};
    std::optional<TMirZelOpObj> MirZelOpObj;
    // One of these two writes the voucher.
    std::unique_ptr<IAccountIntegration> AccountIntegration;
    std::unique_ptr<TBaseARProvider> fARProvider;
    std::optional<ConnTransaction> transaction_;
};
