#pragma once

#include <map>

#include "framework/data/conn_transactions.h"
#include "framework/vouchers/ar_provider.h"
#include "module/common/mir_zel_op_obj.h"

// An account from the chart of accounts.
struct ChartAccount {
    QString name;
    int currency = 0;
    double rate = 0;  // exchange rate on the voucher's day

    double ConvertToCurrency(double amount) const { return currency != 0 && rate != 0 ? amount / rate : 0; }
};

struct CurrentAccount {
    QString code;
    QString account;  // in the chart of accounts
};

struct CurrentAccountCredit {
    QString code;
    QString description;
    double amount = 0;
    int currency = 0;
    double currencyAmount = 0;
    QString project;
};

// The accounting database of a company during one transfer. Deleting the earlier transfer, crediting current accounts
// and posting the new lines are one transaction, which only Post completes. If the company names no database or the
// session doesn't post, nothing is posted.
class CompanyBooks {
public:
    // Raises a warning if the database can't be reached. The last key is that of the new voucher. The others belong to
    // earlier vouchers that it also replaces.
    CompanyBooks(const TDataSet& Sirket, const QStringList& keys, TDateTime date);
    ~CompanyBooks();

    static PConnect_Rec LoginOf(const TDataSet& Sirket);  // nothing for a company without books

    bool CanPost() const { return login_ && posts_; }
    bool AreInPayrollDatabase() const { return CanPost() && IsSessionsDatabase(login_); }
    int Branch() const { return branch_; }
    const QString& CashBox() const { return cashBox_; }
    const ChartAccount& Account(const QString& code);
    const CurrentAccount* FindCurrentAccount(const QString& code) const;  // null if there is none

    bool RemoveOldTransfer();  // returns whether there was one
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
    // Whichever of these two is created writes the voucher.
    std::unique_ptr<IAccountIntegration> AccountIntegration;
    std::unique_ptr<TBaseARProvider> fARProvider;
    std::optional<ConnTransaction> transaction_;
};
