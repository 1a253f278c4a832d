#pragma once

#include <map>

#include "module/sgk_online/premium/premium_pages.h"

// One e-declaration file.
struct CompanyDeclaration {
    // The company whose SGK number is at the head of the file. A file can join several companies.
    QString company;
    TAYLIKBILDIRGELERData data;
    int persons = 0;
    QStringList withUnclaimedRemission;  // employees with a remission in payroll, but no law for it on the card
    QStringList declaredAsWorkers;  // pensioners and apprentices who were declared on the document of ordinary workers
    QStringList withTooManyDays;    // employees whose paid and missing days exceed their employment
    bool hasOtherWorkplaces = false;
};

// Calculates the premium documents of all selected employees in one pass. It doesn't write files or change data. Errors
// name the employee.
class PremiumRun {
public:
    using Progress = std::function<void(const QString&)>;

    // `selection` is the statement from PremiumSelectionSql with the clerk's restrictions.
    PremiumRun(PremiumOptions options, QString selection, Progress progress = {});

    // Both return one document for each company, or a single one if companies are joined. Documents without a row are
    // left out. The pages must not outlive this object.
    std::vector<CompanyDeclaration> Declare();
    std::vector<std::unique_ptr<PremiumPages>> Print();

    bool IsSplitByCompany() const { return !options_.cumulates && companies_.size() > 1; }

private:
    void ForEachEmployee(const std::function<void(const DeclaredCompany&, const TDataSet&)>& work);
    void WriteHead(CompanyDeclaration& file) const;
    void AddRows(CompanyDeclaration& file, const DeclaredCompany& company, const TDataSet& employee) const;
    TSIGORTALIData PersonOf(const DeclaredCompany& company, const TDataSet& employee) const;
    void WriteLine(TSIGORTALIData& row, const InsuredLine& line) const;

    const PremiumOptions options_;
    const QString selection_;
    const Progress progress_;
    const bool separatesBonus_;  // base is split into wage and bonus, since July 2010
    const bool hasOccupations_;
    const bool hasSickLeaveMark_;
    std::map<QString, DeclaredCompany> companies_;
};
