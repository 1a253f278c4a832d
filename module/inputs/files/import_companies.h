#pragma once

#include <QHash>
#include <optional>
#include <set>

#include "module/common/batch_run.h"
#include "module/common/months.h"

// The companies that the lines of a file may name.
class ImportCompanies {
public:
    explicit ImportCompanies(BatchRun& run);

    const CompanyMonth& OwnMonth() const { return own_; }
    bool IsOwn(const QString& code) const;
    // Returns the company with its current month. Raises a warning if the user may not run the import there.
    std::optional<CompanyMonth> Find(const QString& code) const;

private:
    BatchRun& run_;
    CompanyMonth own_;
    QHash<QString, CompanyMonth> months_;
};

// Employees for whom a line of the file was already imported. A second line for the same employee is rejected if it
// would replace the first amount.
class ImportedEmployees {
public:
    bool Contains(const EmployeeMonth& month) const { return employees_.contains({month.company, month.employee}); }
    void Add(const EmployeeMonth& month) { employees_.insert({month.company, month.employee}); }

private:
    std::set<std::pair<QString, QString>> employees_;
};

inline const QString SecondLineText =
    u"Dosyada bu personelin daha önceki bir satırı aktarıldı. Bu satır aktarılmadı. "_s;
inline const QString LeaveOneLineText = u"Dosyada personele tek satır bırakıp yeniden aktarınız."_s;
inline const QString UnknownCompanyText = u"kodlu işyeri tanımlı değil. Aktarım yapılamadı."_s;
QString OtherCompanyText(const QString& code);
QString OtherMonthText(const QString& code);
