#pragma once

#include "framework/data/sql.h"
#include "module/common/batch_run.h"
#include "module/common/months.h"
#include "module/engine/calculation/puantaj_record.h"

// What the files of the month's transfer share; month_transfer.cpp has the order of the steps.

// A date of SQL in the words of the session's database.
Raw SqlMonthOf(const QString& date);
Raw SqlYearOf(const QString& date);
Raw SqlAddYears(const QString& date, int years);

// "M.A,M.B" of "A,B".
Raw Prefixed(const QString& prefix, QString columns);

// Statements that go to the database together.
class StatementBlock {
public:
    void Add(const QString& statement) { statements_.append(statement); }
    void Execute();

private:
    QStringList statements_;
};

// One company on its way.
struct CompanyTransfer {
    BatchRun& run;
    const CompanyMonth closed;
    const CompanyMonth opened;
    const int hesaplanacak;
    const bool girisCikisAyri;
    const TDataSet& SrkPrm;              // as it was in the closed month
    QStringList employeesWithKeptLines;  // hires and leavers for whom the new month's lines had been filled in

    void Show(const QString& step) const { run.Show(closed.company + step); }
    // Without the change log, which would grow by the whole payroll each month.
    static void Execute(const QString& statement);
    // The rows of the table that meet the condition, once more for the new month, or its year where they have no month.
    void CopyRows(const QString& table, const Raw& condition) const;
    // So many employees at a time, as a list for IN: what is read and kept for them doesn't grow with the company.
    void ForEachEmployeeGroup(const QString& selectNumbers, qsizetype size,
                              const std::function<void(const QStringList&)>& work) const;

    // Conditions on the card, SICIL.
    Raw HasNoExit() const;
    Raw LeftBy(TDateTime day) const;
    Raw InNewMonth(QStringView dateColumn) const;
    Raw EntersInOrAfterNewMonth() const;
    // " AND …" that leaves out those whose card meets the condition, where hires and leavers are treated apart.
    Raw ApartFrom(const Raw& card, QStringView number = u"SICILNO") const;
    Raw ApartFromHiresAndLeavers(QStringView number = u"SICILNO") const;  // all who have left by the new month's end
    Raw ApartFromHiresAndLeaversInNewMonth(QStringView number = u"SICILNO") const;  // only those who leave in it
};

// new_month_definitions.cpp
void HesapTanimlariniDevret(const CompanyTransfer& t);
void CarryMonthParameters(const CompanyTransfer& t, bool isRepeated);
void OpenNewYear(const CompanyTransfer& t, bool isRepeated);

// new_month_employees.cpp
void CreateEmployeeMonths(const CompanyTransfer& t);
void CocukSayilariniGuncelle(const CompanyTransfer& t);
// Of one employee, by his row of the closed month with his card.
void RaiseByWageScale(const CompanyTransfer& t, const TDataSet& Sicilay);
QString K5763KanunNoGuncelle(const CompanyTransfer& t, const TDataSet& Sicilay, const puantaj_record& pj);

// new_month_lines.cpp
// Before the closed month's prices are carried, which hires and leavers get too: what an item gave by itself is nothing
// that was entered.
void ClearCalculatedAmounts(const CompanyTransfer& t);
void CreateLines(const CompanyTransfer& t);
void FillDayValues(const CompanyTransfer& t);
void GirisCikisGunSatirlari(CompanyTransfer& t);
void FillChildrenValues(const CompanyTransfer& t);
void CalculateLineAmounts(const CompanyTransfer& t);
void GrossUpAgreedNets(const CompanyTransfer& t);
void RunItemFormulas(const CompanyTransfer& t);
void RenewSeveranceLines(const CompanyTransfer& t);

// month_closing.cpp
void SicilGecmisSil(const CompanyTransfer& t);
void SicilGecmisYaz(const CompanyTransfer& t);
void CloseEmployeeMonths(const CompanyTransfer& t);

// new_month_leave.cpp
void GunDevamDevret(const CompanyTransfer& t);
void WriteWorkingDays(const CompanyTransfer& t);
void DeleteEarnedLeave(const CompanyTransfer& t);
void WriteLeaveRows(const CompanyTransfer& t);
// To one who was to have left on that day when the month was opened, and is employed after it.
void AddEarnedLeaveOf(const EmployeeMonth& month, TDateTime leftOn);
