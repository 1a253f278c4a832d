#pragma once

#include "framework/data/zsp_call.h"
#include "framework/product_lines/enteg_rec.h"
#include "framework/product_lines/muh_xquery.h"

// The accounts for balancing lines, and settings of the accounting.
struct PackAccountData {
    QString cariheskod;
    QString saticiheskod;
    QString yuvheskod;
    bool SubeliMuh = false;  // vouchers are numbered and searched by branch
    int FirmaDovTipi = 0;
    QChar User_Sor;  // E: a voucher contains its user's number
    int MerkezKodu = 0;
    QString yuvalacakheskod;  // rounding account for the credit side
};

struct ProviderSetup {
    PackAccountData AccData;
    // If set, the caller has begun a transaction, and errors are raised. Otherwise each batch has its own transaction,
    // and LastError returns its error.
    bool InTransaction = false;
    bool ExactSearchForEnRefKey = true;  // otherwise a key finds all keys that begin with it
    bool WithLog = false;
    bool FromTable = false;  // uses TBLMUHAGEC instead of the view MUHAGEC
    PConnect_Rec ConnectInfo;
};

// Writes batches of journal lines to the accounting. All lines of a batch have the same reference key:
//   provider->ProcessOldRecord(key);  // reverses or replaces an earlier batch of that key; also for several keys
//   provider->AddToAccList(line); …
//   provider->ProcessNewRecord(branch);
class TBaseARProvider {
public:
    using TOnPrintAfterSuccessSave =
        std::function<void(const QString& MuhFisGuid, int YilKodu, int AyKodu, const QString& Fisno)>;

    virtual ~TBaseARProvider() = default;

    void ProcessOldRecord(const QString& EntegrefKey);
    void ProcessNewRecord(const QString& SubeKodu);
    void ProcessLogRecord(const QString& SubeKodu, const QString& LogMessage);

    void AddToAccList(const Enteg_rec& AccItem) { AccList.push_back(AccItem); }
    void ClearAccList() { AccList.clear(); }
    Enteg_rec* GetLastAccountRecord() { return AccList.empty() ? nullptr : &AccList.back(); }
    int AccCount() const { return int(AccList.size()); }

    bool OldRecFound() const { return FOldRecFound; }
    const QString& LastError() const { return FLastError; }
    const QString& TableName() const { return FTableName; }
    const PConnect_Rec& ConnectInfo() const { return setup_.ConnectInfo; }
    const QString& XFisNo() const { return FFisNo; }  // number of the last written voucher
    bool Gunbaz() const { return FGunBaz; }
    bool CanDoPrintInForm() const { return FCanDoPrintInForm; }
    QString ToJson() const;  // without the login

    PackAccountData AccountData;
    QString KasaGenelAcik;        // description of the balancing line of a cash voucher
    QString KasaFatGenelProje;    // project of a balancing line
    bool GetGuidByDesc = false;   // an old voucher must also match the first line's description
    bool GetWithoutGuid = false;  // old lines are found only by their key, and vouchers are daily
    bool ForSecondRec = false;    // keeps old staging rows
    bool MahsupKapatma = false;   // adds no balancing line
    bool ErefKodGetir = false;    // a balancing line gets the last line's reference
    bool CanDoPrint = true;
    TOnPrintAfterSuccessSave OnPrintAfterSuccessSave;
    int XPrintYilKodu = 0;
    int XPrintAyKodu = 0;

protected:
    TBaseARProvider(const ProviderSetup& setup, const QString& table);

    virtual void DoProcessOldRecord(const QString& key) = 0;
    virtual void DoProcessNewRecord() = 0;
    virtual void DoProcessLogRecord(const QString& message) = 0;

    // Runs `work` in a transaction, unless the caller has one. Returns false after an error that is not raised.
    bool Write(const std::function<void()>& work);
    void CallMuhagecProc(Enteg_rec line);
    // Whether there are rows that the accounting module has not posted yet. Locks the found rows.
    bool HasStagedRows(const QString& table, const QString& where);
    static QString CancelStagedRowsSql(const QString& table, const QString& where, bool withTime = true);
    QString FindVoucherGuid(const QString& key, const QString& table);

    // Both return the condition for a reference key. KeyConditionInBranch also selects the session's branch if the key
    // is bound to a branch.
    QString KeyCondition(const QString& key) const;
    QString KeyConditionInBranch(const QString& key) const;
    static bool IsBranchBound(const QString& key);
    static bool HasAmount(const Enteg_rec& line) { return line.Tutar != 0 || line.DovTut != 0; }
    // In the general product line, rounds the amounts to the decimals of the accounting.
    static void RoundInGeneralProductLine(Enteg_rec& line, const TZDSVal& decimals);
    // Returns the type of operation that the user has chosen for the session or for the active window, if one applies.
    static std::optional<QString> FindOperationType(bool inAnyModule = false);
    // Replaces the line's account by the one for its type of operation. Raises a warning if the chart of accounts lacks
    // that account.
    void MapAccount(Enteg_rec& line);

    const ProviderSetup setup_;
    std::vector<Enteg_rec> AccList;
    TMuhXQuery query_;
    TZSPCall FZSPCall{nullptr};
    QString FSubeKodu;
    bool FOldRecFound = false;
    bool FGuidExist = false;
    QString FLastError;
    QString FFisNo;
    bool FGunBaz = false;
    bool FCanDoPrintInForm = false;

private:
    bool isOldBatchOver_ = true;
    QString FTableName;
    TMuhXQuery connection_;  // keeps the connection open between other queries
};

constexpr QStringView PayrollDocumentType = u"Ücret Bordrosu İcmali";

bool IsVoucherPrintAllowed();
class TBasisZelForm;
TBasisZelForm* FindActiveModuleForm();  // null when there is none

class TARProviderFactory {
public:
    // Creates the provider that the session's settings and the user's rights require.
    static std::unique_ptr<TBaseARProvider> createARProvider(const ProviderSetup& setup);
    static bool WritesVouchers();  // false if the provider writes staging rows
};
