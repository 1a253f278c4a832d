/*
 * Loads the payroll inputs, flags and law code of a company month's employees in bulk and hands
 * them to calculations on the same thread through a thread-local pointer. The constructor
 * publishes the object and the destructor brings the outer one back, so nested objects must end in
 * reverse order, on the thread that made them.
 */
#include "module/engine/calculation/employees_ahead.h"

#include "framework/data/sql.h"
#include "module/common/parameter_row.h"

const QString MonthFlags::Columns =
    u"SSK_ISZ_ISVR_TESVIK, NETTENGIT, ASGARI_UCRETLI,K4447_GM26_HESAPLANAN_GUN,S_YEDEK2"_s;

MonthFlags::MonthFlags(const TDataSet& Sicilay)
    : employerUnemploymentIncentive(IsYes(Sicilay, u"SSK_ISZ_ISVR_TESVIK")),
      netAgreed(IsYes(Sicilay, u"NETTENGIT")),
      minimumWageEarner(IsYes(Sicilay, u"ASGARI_UCRETLI")),
      exemptFromMinimumWageTax(IsYes(Sicilay, u"S_YEDEK2")),
      remissionDays(Amount(Sicilay, u"K4447_GM26_HESAPLANAN_GUN")) {}

thread_local const EmployeesAhead* EmployeesAhead::current_ = nullptr;

EmployeesAhead::EmployeesAhead(const TDataSet& Sirket, const CompanyMonth& month, const QStringList& numbers)
    : outer_(current_), month_(month) {
    for (auto& [number, inputs] : ReadEmployees(Sirket, month, numbers, false))
        employees_[number].inputs = std::move(inputs);
    for (const TXQuery& row : Rows(Sql(u"SELECT SICILNO, SSKKANUN, %1 FROM SICILAY WHERE %2 AND SICILNO IN (%3)",
                                       Raw(MonthFlags::Columns), month.Condition(), numbers))) {
        const auto found = employees_.find(Text(row, u"SICILNO"));
        // ReadEmployees decides who is in the map; a SICILAY row without an entry is passed over.
        if (found == employees_.end()) continue;
        found->second.flags = MonthFlags(row);
        found->second.lawCode = Text(row, u"SSKKANUN");
    }
    // This comes last, so an exception from either read leaves the outer object in force.
    current_ = this;
}

EmployeesAhead::~EmployeesAhead() { current_ = outer_; }

const EmployeesAhead::Employee* EmployeesAhead::Find(const EmployeeMonth& month) {
    if (!current_ || current_->month_ != CompanyMonth(month)) return nullptr;
    const auto found = current_->employees_.find(month.employee);
    return found == current_->employees_.end() ? nullptr : &found->second;
}
