#pragma once

#include "framework/foundation/lookups.h"
#include "framework/product_lines/enteg_rec.h"
#include "platform/runtime/variant.h"

// The automation server of the accounting suite, as far as the other product lines call it. An operation that fails
// raises an exception.

class IZelRS {
public:
    virtual ~IZelRS() = default;
    virtual bool Open(const QString& select) = 0;  // whether there are rows
    virtual bool Eof() const = 0;
    virtual void Next() = 0;
    virtual void Close() = 0;
    virtual Variant FieldByName(QStringView name) const = 0;
};

// The company's current accounts. It is only held.
class ICari {
public:
    virtual ~ICari() = default;
};

class IAccountIntegration {
public:
    virtual ~IAccountIntegration() = default;
    virtual void ProcessOldRecord(const QString& key) = 0;
    virtual bool OldRecFound() const = 0;
    virtual Enteg_rec& NewAccountRecord() = 0;  // to be filled before the next is asked for
    virtual void ProcessNewRecord(const QString& branch) = 0;
};

class ISirket {
public:
    virtual ~ISirket() = default;
    // The value of that column, from 1, in the row that was picked; empty when none was.
    virtual QString RehberAc(const TLookup& lookup, int RetType, const QString& MasterFields) = 0;
    virtual void EntegrasyonEskiKayitlar(const QString& key, const QString& EvetHayir) = 0;
    virtual QString DateToDBStr(TDateTime date) const = 0;
};

struct CompanyLogin {
    int kind = 0;  // 0 SQL Server, 1 Oracle
    QString database;
    QString databaseUser;  // of the accounting suite on this machine
    QString databasePassword;
    QString user;
    QString password;
};

class IKernel {
public:
    virtual ~IKernel() = default;
    virtual std::shared_ptr<ISirket> OpenCompany(const CompanyLogin& login) = 0;
    virtual std::unique_ptr<IZelRS> NewRecordSet(ISirket& company) = 0;
    virtual std::unique_ptr<ICari> NewCari(ISirket& company) = 0;
    virtual std::unique_ptr<IAccountIntegration> NewAccountIntegration(ISirket& company) = 0;
};

// The library and its export "CoKernel".
constexpr QStringView ZelOpenXLibrary = u"ZelOpenX50.DLL";
using CoKernel = std::shared_ptr<IKernel>();

// Whether the site wants the books to be reached through the server.
bool UsesZelOpenX();

// A product line's handle on the server. Those that are alive share one kernel, and one open company for each database.
class ZelOpenXClient {
public:
    IKernel& Kernel() const { return *kernel_; }
    ISirket& Sirket() const { return *company_; }
    bool AccountRegistrationSupported() const { return true; }

    QString rehberAc(const TLookup& lookup, int RetType = 1, const QString& MasterFields = {}) const;
    bool EntegrasyonEskiKayitlar(const QString& EntRefkey, const QString& EvetHayir) const;
    QString ZelDateToDBStr(TDateTime whichdate) const { return company_->DateToDBStr(whichdate); }

protected:
    ZelOpenXClient(const QString& database, const QString& user, const QString& password);
    void OpenAccountQueries();
    // The server takes only some values of a line.
    static void AddRecord(IAccountIntegration& integration, const Enteg_rec& line, int branch);

private:
    std::shared_ptr<IKernel> kernel_;
    std::shared_ptr<ISirket> company_;

public:
    // After the company, so that they are released before it.
    std::unique_ptr<IZelRS> Query;
    std::unique_ptr<ICari> Cari;
    std::unique_ptr<IZelRS> Casabit_q;
    std::unique_ptr<IZelRS> MuPlan_q;
};

// Of the fixed-assets line.
class TDemZelOpObj : public ZelOpenXClient {
public:
    TDemZelOpObj(const QString& DBName, const QString& DBUserName, const QString& DBPassword, bool MoreQuery);
    void AddAccountRecordToList(IAccountIntegration& integration, const Enteg_rec& line) const {
        AddRecord(integration, line, 0);
    }
};
