#pragma once

#include "module/accounting/company_books.h"
#include "module/accounting/transferred_payroll.h"

class BatchRun;

// A journal line on its way into the payroll's MUHAGEC.
struct StagingLine {
    ItemKey item;
    double amount = 0;  // debit above 0, credit below
    QString account;
    QString description;
    QString reference;
    QString project;
    QString summedFlag;
    bool isProvision = false;
    bool isEmployerPremium = false;
    QString centre;                 // for the message about a missing account
    bool isFromAttendance = false;  // the centre is kept with the row
    bool sharesExtraCost = false;   // takes its share of an extra cost
    QString currentAccountDescription;
};

// The lines of one transfer: what they are booked on, and their rows.
class StagedJournal {
public:
    static void DeleteStagedRows(const QStringList& keys);
    // Takes away the vouchers of earlier transfers. The last key is its own.
    StagedJournal(BatchRun& run, const TransferredPayroll& payroll, const TransferOptions& options, CompanyBooks& books,
                  const QStringList& keys);

    const AccountMappings& Mappings() const { return mappings_; }

    // With account, reference and description. Lines of the whole company have no employee.
    StagingLine DebitLine(const TransferredEmployee* employee, ItemKey item, const QString& centre,
                          const QString& project) const;
    StagingLine CreditLine(const TransferredEmployee* employee, ItemKey item) const;
    // A line on a current account goes to that one's account in the chart, and credits it. False when the code is none.
    bool CreditCurrentAccount(StagingLine& line, const QString& code);
    // One without an amount is dropped, one without an account is kept for the omissions. The others stand in the table
    // after SendLines: once for each employee, so that an error is his.
    void WriteStagingLine(const TransferredEmployee* employee, const StagingLine& line);
    void SendLines() { muhageckayit.Send(); }

    void LeaveOut(const TransferredEmployee& employee, const QString& why) { leftOut_[why].append(employee.number); }

    // After the last employee: the extra cost, whole cents, and the rounding line.
    void Finish();
    // The run's notes tell what the voucher lacks.
    void PostStagedLines();

private:
    struct UnbookedAmount {
        QStringList employees;
        double amount = 0;
    };

    StagingLine NewStagingLine(ItemKey item) const;
    void ApplyProvisionRule(StagingLine& line) const;
    static Raw StagedRowsCondition(const QString& key);
    void DistributeExtraAmount();
    double Imbalance() const;
    QStringList Omissions() const;
    void Post();

    BatchRun& run_;
    const TransferredPayroll& payroll_;
    const TransferOptions& options_;
    CompanyBooks& books_;
    const QString key_;
    // Where the books lie in the payroll's database their rows stand in the same table, without an item.
    const Raw ownRowsCondition_;
    const AccountMappings mappings_;
    const bool tracksProjects_;
    const bool creditsWithEmployeesReference_;
    bool entegbulundu = false;
    std::map<std::pair<QString, QString>, double> costs_;             // by reference and account
    std::map<std::pair<ItemKey, QString>, UnbookedAmount> unbooked_;  // by item and centre
    std::map<QString, QStringList> leftOut_;                          // by the reason
    TZSPCall muhageckayit{nullptr};
};

// In whole cents that add up to the amount: the last one takes what is left.
std::vector<double> SplitByWeights(double amount, const std::vector<double>& weights);
