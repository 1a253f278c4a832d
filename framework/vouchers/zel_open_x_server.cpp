// Provides the automation server of the accounting suite: queries with the accounting login, the voucher providers and
// the look-up window.

#include "framework/data/conn_transactions.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/product_lines/zel_open_x.h"
#include "framework/vouchers/account_helpers.h"
#include "framework/vouchers/ar_provider.h"
#include "platform/libraries/outside_libraries.h"

namespace {

// Passes a client's batch to the provider that the settings choose. The client gives the old keys
// and fills the new lines; nothing is committed before ProcessNewRecord has succeeded.
class AccountIntegration : public IAccountIntegration {
public:
    // The provider is told that it runs inside a transaction, because ProcessNewRecord below opens
    // and commits one around it.
    explicit AccountIntegration(const Connect_Rec& login)
        : provider_(
              TARProviderFactory::createARProvider({.InTransaction = true, .WithLog = true, .ConnectInfo = login})),
          connection_(login) {}

    void ProcessOldRecord(const QString& key) override { provider_->ProcessOldRecord(key); }
    bool OldRecFound() const override { return provider_->OldRecFound(); }
    // Adds an empty line first and then hands out the provider's own record, so what the client
    // writes into it goes straight into the batch.
    Enteg_rec& NewAccountRecord() override {
        provider_->AddToAccList({});
        return *provider_->GetLastAccountRecord();
    }
    void ProcessNewRecord(const QString& branch) override {
        // Must be set before the batch is processed, which may need the account for a rounding
        // difference. A branch that isn't a number counts as 0.
        provider_->AccountData.yuvheskod = FindRoundingAccount(provider_->ConnectInfo(), branch.toInt());
        connection_.OpenForTestConnection();
        // Needs the connection opened just above. If the provider throws, Commit is never reached.
        ConnTransaction transaction(connection_.DataBase());
        provider_->ProcessNewRecord(branch);
        transaction.Commit();
    }

private:
    std::unique_ptr<TBaseARProvider> provider_;
    TMuhXQuery connection_;
};

class Company : public ISirket {
public:
    explicit Company(Connect_Rec login) : Login(std::move(login)) { TMuhXQuery(Login).OpenForTestConnection(); }

    QString RehberAc(const TLookup& lookup, int RetType, const QString&) override {
        TLookup asked = lookup;
        // RetType counts columns from 1. With 3, the third column changes places with the first; 1
        // and numbers out of range leave the order alone.
        if (RetType > 1 && RetType <= int(asked.columns.size()))
            std::swap(asked.columns.front(), asked.columns[size_t(RetType - 1)]);
        // Cleared first, so that closing the window without a choice doesn't return the value of
        // an earlier look-up.
        ThreadLastValue.clear();
        ShowLookupFull(asked, {Login.Db_Name, Login.Db_Type, Login.Db_UserName, Login.Db_Password});
        return ThreadLastValue;
    }
    // If `EvetHayir` is "E", withdraws what an earlier batch of the key has left in the accounting.
    void EntegrasyonEskiKayitlar(const QString& key, const QString& EvetHayir) override {
        if (EvetHayir != u"E") return;
        AccountIntegration integration(Login);
        // The batch that follows has no new lines, so processing it only withdraws the old ones.
        integration.ProcessOldRecord(key);
        integration.ProcessNewRecord(u"0"_s);
    }
    QString DateToDBStr(TDateTime date) const override { return ::DateToDBStr(date); }

    const Connect_Rec Login;
};

class Kernel : public IKernel {
public:
    std::shared_ptr<ISirket> OpenCompany(const CompanyLogin& login) override {
        // Kind 0 means SQL Server, and every other number is treated as Oracle.
        return std::make_shared<Company>(
            Connect_Rec{login.kind == 0 ? dtMsSQL : dtOracle, login.database, login.user, login.password});
    }
    std::unique_ptr<IZelRS> NewRecordSet(ISirket& company) override { return CreateRecordSet(LoginOf(company)); }
    std::unique_ptr<ICari> NewCari(ISirket&) override { return std::make_unique<ICari>(); }
    std::unique_ptr<IAccountIntegration> NewAccountIntegration(ISirket& company) override {
        return std::make_unique<AccountIntegration>(LoginOf(company));
    }

private:
    // Accepts only companies that this kernel has opened. The cast is to a reference, so another
    // implementation of ISirket causes std::bad_cast.
    static const Connect_Rec& LoginOf(ISirket& company) { return dynamic_cast<Company&>(company).Login; }
};

const struct Server : OfferedLibrary {
    Server() : OfferedLibrary(ZelOpenXLibrary.toString()) {
        Export<CoKernel>("CoKernel", [] { return std::make_shared<Kernel>(); });
    }
} server;

}  // namespace
