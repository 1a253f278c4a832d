#pragma once

#include "module/accounting/company_books.h"
#include "module/accounting/transferred_payroll.h"

class BatchRun;

// A journal line that will be written to the payroll's table MUHAGEC.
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
    QString centre;                 // cost centre, for the message about a missing account
    bool isFromAttendance = false;  // the cost centre is stored with the row
    bool sharesExtraCost = false;   // gets a share of an extra cost
    QString currentAccountDescription;
};

// The journal lines of one transfer. It finds their accounts and writes their rows.
class StagedJournal {
public:
    static void DeleteStagedRows(const QStringList& keys);
    // Deletes the vouchers of earlier transfers. The last key is that of this transfer.
    StagedJournal(BatchRun& run, const TransferredPayroll& payroll, const TransferOptions& options, CompanyBooks& books,
                  const QStringList& keys);

    const AccountMappings& Mappings() const { return mappings_; }

    // Both return a line with its account, reference and description. Lines of the whole company have no employee.
    StagingLine DebitLine(const TransferredEmployee* employee, ItemKey item, const QString& centre,
                          const QString& project) const;
    StagingLine CreditLine(const TransferredEmployee* employee, ItemKey item) const;
    // Books the line on the account that the current account `code` has in the chart, and credits the current account.
    // Returns false if there is no such current account.
    bool CreditCurrentAccount(StagingLine& line, const QString& code);
    // Drops a line without an amount, and keeps one without an account for the omissions. SendLines writes the others
    // to the table. It is called once for each employee, so that an error names him.
    void WriteStagingLine(const TransferredEmployee* employee, const StagingLine& line);
    void SendLines() { muhageckayit.Send(); }

    void LeaveOut(const TransferredEmployee& employee, const QString& why) { leftOut_[why].append(employee.number); }

    // Must be called after the last employee. Distributes the extra cost, rounds to whole cents, and adds the rounding
    // line.
    void Finish();
    // Posts the staged lines. The run's notes list what is missing in the voucher.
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
    // The condition for the rows of this transfer. If the books are in the payroll's database, their rows are in the
    // same table, but have no item.
    const Raw ownRowsCondition_;
    const AccountMappings mappings_;
    const bool tracksProjects_;
    const bool creditsWithEmployeesReference_;
    bool entegbulundu = false;
    std::map<std::pair<QString, QString>, double> costs_;             // by reference and account
    std::map<std::pair<ItemKey, QString>, UnbookedAmount> unbooked_;  // by item and centre
    std::map<QString, QStringList> leftOut_;                          // by reason
    TZSPCall muhageckayit{nullptr};
};

// Splits an amount into shares of whole cents. The last share gets the rest, so that they add up to the amount.
std::vector<double> SplitByWeights(double amount, const std::vector<double>& weights);
