#pragma once

#include "framework/data/zsp_call.h"
#include "framework/product_lines/enteg_rec.h"
#include "framework/product_lines/muh_xquery.h"

// The accounts that take what a voucher lacks, and how the books are kept.
struct PackAccountData {
    QString cariheskod;
    QString saticiheskod;
    QString yuvheskod;
    bool SubeliMuh = false;  // vouchers are numbered and looked for branch by branch
    int FirmaDovTipi = 0;
    QChar User_Sor;  // E: a voucher names its user
    int MerkezKodu = 0;
    QString yuvalacakheskod;  // for the credit side
};

struct ProviderSetup {
    PackAccountData AccData;
    // The caller holds the transaction, and errors are raised. Otherwise a batch is one, and LastError tells.
    bool InTransaction = false;
    bool ExactSearchForEnRefKey = true;  // otherwise a key finds all that begin with it
    bool WithLog = false;
    bool FromTable = false;  // TBLMUHAGEC in place of its plain name
    PConnect_Rec ConnectInfo;
};

// Brings batches of journal lines into the books. A batch has one reference key:
//
//   provider->ProcessOldRecord(key);      // deals with what an earlier batch of that key left; also for several keys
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
    const QString& XFisNo() const { return FFisNo; }  // the voucher that was written last
    bool Gunbaz() const { return FGunBaz; }
    bool CanDoPrintInForm() const { return FCanDoPrintInForm; }
    QString ToJson() const;  // without the login

    PackAccountData AccountData;
    QString KasaGenelAcik;        // describes the balancing line of a cash voucher
    QString KasaFatGenelProje;    // the project of a balancing line
    bool GetGuidByDesc = false;   // an old voucher must also have the first line's description
    bool GetWithoutGuid = false;  // old lines are known by their key alone, and vouchers are daily ones
    bool ForSecondRec = false;    // old staging rows stay
    bool MahsupKapatma = false;   // no balancing line
    bool ErefKodGetir = false;    // a balancing line has the last line's reference
    bool CanDoPrint = true;
    TOnPrintAfterSuccessSave OnPrintAfterSuccessSave;
    int XPrintYilKodu = 0;
    int XPrintAyKodu = 0;

protected:
    TBaseARProvider(const ProviderSetup& setup, const QString& table);

    virtual void DoProcessOldRecord(const QString& key) = 0;
    virtual void DoProcessNewRecord() = 0;
    virtual void DoProcessLogRecord(const QString& message) = 0;

    // All or nothing. False after an error that isn't raised.
    bool Write(const std::function<void()>& work);
    void CallMuhagecProc(Enteg_rec line);
    // Rows that the accounting module has still to post. It locks those that it finds.
    bool HasStagedRows(const QString& table, const QString& where);
    static QString CancelStagedRowsSql(const QString& table, const QString& where, bool withTime = true);
    QString FindVoucherGuid(const QString& key, const QString& table);

    // "ENTEGREFKEY = …", and the same in the session's branch for a key that is bound to it.
    QString KeyCondition(const QString& key) const;
    QString KeyConditionInBranch(const QString& key) const;
    static bool IsBranchBound(const QString& key);
    static bool HasAmount(const Enteg_rec& line) { return line.Tutar != 0 || line.DovTut != 0; }
    // The general line hands over more decimals than its books keep.
    static void RoundInGeneralProductLine(Enteg_rec& line, const TZDSVal& decimals);
    // The type of operation that the user chose for the session or for the active window; nothing when none applies.
    static std::optional<QString> FindOperationType(bool inAnyModule = false);
    // By the line's type of operation. Raises a warning when the chart lacks the account that stands in.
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
    TMuhXQuery connection_;  // holds it while the others come and go
};

constexpr QStringView PayrollDocumentType = u"Ücret Bordrosu İcmali";

bool IsVoucherPrintAllowed();
class TBasisZelForm;
TBasisZelForm* FindActiveModuleForm();  // null when there is none

class TARProviderFactory {
public:
    // The one that the session's switches and the user's rights ask for.
    static std::unique_ptr<TBaseARProvider> createARProvider(const ProviderSetup& setup);
    static bool WritesVouchers();  // otherwise that one leaves staging rows
};
