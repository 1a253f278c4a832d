#pragma once

#include <map>

#include "module/sgk_online/premium/premium_pages.h"

// One e-declaration file.
struct CompanyDeclaration {
    QString company;  // whose number stands at its head
    TAYLIKBILDIRGELERData data;
    int persons = 0;
    QStringList withUnclaimedRemission;  // whose remission the payroll takes off by a law that their cards don't name
    QStringList declaredAsWorkers;       // pensioners and apprentices on the document of ordinary workers
    QStringList withTooManyDays;         // whose paid and missing days are more than those of his employment
    bool hasOtherWorkplaces = false;
};

// Goes through the selected employees once. It calculates and collects; nothing is written, shown or stored. An
// error names the employee.
class PremiumRun {
public:
    using Progress = std::function<void(const QString&)>;

    // The selection is PremiumSelectionSql with the clerk's restrictions.
    PremiumRun(PremiumOptions options, QString selection, Progress progress = {});

    // One for each company, or one for all when they are cumulated; none without a row. The pages live no longer than
    // the run.
    std::vector<CompanyDeclaration> Declare();
    std::vector<std::unique_ptr<PremiumPages>> Print();

    bool IsSplitByCompany() const { return !options_.cumulates && companies_.size() > 1; }

private:
    void ForEachEmployee(const std::function<void(const DeclaredCompany&, const TDataSet&)>& work);
    void AddRows(CompanyDeclaration& file, const DeclaredCompany& company, const TDataSet& employee) const;
    TSIGORTALIData PersonOf(const DeclaredCompany& company, const TDataSet& employee) const;
    void WriteLine(TSIGORTALIData& row, const InsuredLine& line) const;

    const PremiumOptions options_;
    const QString selection_;
    const Progress progress_;
    const bool separatesBonus_;  // into wage and bonus, since July 2010
    const bool hasOccupations_;
    const bool hasSickLeaveMark_;
    std::map<QString, DeclaredCompany> companies_;
};
