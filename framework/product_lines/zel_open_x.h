#pragma once

#include "framework/foundation/lookups.h"
#include "framework/product_lines/enteg_rec.h"
#include "platform/runtime/variant.h"

// The automation server of the accounting suite, with the functions that other product lines call. An operation that
// fails raises an exception.

class IZelRS {
public:
    virtual ~IZelRS() = default;
    virtual bool Open(const QString& select) = 0;  // whether there are rows
    virtual bool Eof() const = 0;
    virtual void Next() = 0;
    virtual void Close() = 0;
    virtual Variant FieldByName(QStringView name) const = 0;
};

// The company's current accounts. Our code only keeps this object and calls nothing of it.
class ICari {
public:
    virtual ~ICari() = default;
};

class IAccountIntegration {
public:
    virtual ~IAccountIntegration() = default;
    virtual void ProcessOldRecord(const QString& key) = 0;
    virtual bool OldRecFound() const = 0;
    virtual Enteg_rec& NewAccountRecord() = 0;  // fill it before you request the next one
    virtual void ProcessNewRecord(const QString& branch) = 0;
};

class ISirket {
public:
    virtual ~ISirket() = default;
    // Shows a look-up. Returns column `RetType`, counted from 1, of the row that the user picked, or an empty text.
    virtual QString RehberAc(const TLookup& lookup, int RetType, const QString& MasterFields) = 0;
    virtual void EntegrasyonEskiKayitlar(const QString& key, const QString& EvetHayir) = 0;
    virtual QString DateToDBStr(TDateTime date) const = 0;
};

struct CompanyLogin {
    int kind = 0;  // 0 SQL Server, 1 Oracle
    QString database;
    QString databaseUser;  // database login of the accounting suite on this machine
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

// The server's library, and the type of its exported function "CoKernel".
constexpr QStringView ZelOpenXLibrary = u"ZelOpenX50.DLL";
using CoKernel = std::shared_ptr<IKernel>();

// Whether this site uses the automation server for accounting.
bool UsesZelOpenX();

// A product line's connection to the server. All clients that exist share one kernel, and one open company for each
// database and user.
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
    // Adds a voucher line with those values that the server accepts.
    static void AddRecord(IAccountIntegration& integration, const Enteg_rec& line, int branch);

private:
    std::shared_ptr<IKernel> kernel_;
    std::shared_ptr<ISirket> company_;

public:
    // Declared after company_, so that they are destroyed before it.
    std::unique_ptr<IZelRS> Query;
    std::unique_ptr<ICari> Cari;
    std::unique_ptr<IZelRS> Casabit_q;
    std::unique_ptr<IZelRS> MuPlan_q;
};

// The connection of the fixed-assets line.
class TDemZelOpObj : public ZelOpenXClient {
public:
    TDemZelOpObj(const QString& DBName, const QString& DBUserName, const QString& DBPassword, bool MoreQuery);
    void AddAccountRecordToList(IAccountIntegration& integration, const Enteg_rec& line) const {
        AddRecord(integration, line, 0);
    }
};
