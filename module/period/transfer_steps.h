#pragma once

#include "framework/data/sql.h"
#include "module/common/batch_run.h"
#include "module/common/months.h"
#include "module/engine/calculation/puantaj_record.h"

// Shared by the files of the month transfer. month_transfer.cpp has the order of the steps.

// Date functions in the SQL dialect of the session's database.
Raw SqlMonthOf(const QString& date);
Raw SqlYearOf(const QString& date);
Raw SqlAddYears(const QString& date, int years);

// Returns "M.A,M.B" for the prefix "M." and the columns "A,B".
Raw Prefixed(const QString& prefix, QString columns);
// Returns "N.A = O.A, N.B = O.B" for the columns "A,B", the prefix "N." and ", " as `between`. "O." is fixed.
Raw PairedColumnsSql(const QString& columns, const QString& prefix, QStringView between);
Raw IsAmong(QStringView column, const QStringList& numbers);

// Statements that go to the database together.
class StatementBlock {
public:
    void Add(const QString& statement) { statements_.append(statement); }
    void Execute();

private:
    QStringList statements_;
};

// Numbers of the employees whose rows in the new month are kept when the month before is closed again.
struct KeptEmployees {
    QStringList renewed;         // get the wage and data of the closed month
    QStringList unchanged;       // hires and others whose data of the new month stays
    QStringList withWageOnCard;  // new employees among `unchanged`, who get the wage on their card
    QStringList withLines;       // keep the payroll lines that were entered for them
    // Condition for the empty payroll lines of employees who were transferred to this company, but still worked in the
    // other one in the new month. These lines stay empty, because the other company may have paid the items for the
    // whole month.
    Raw settledLines{u"1 = 0"_s};
};

// The month transfer of one company.
struct CompanyTransfer {
    BatchRun& run;
    const CompanyMonth closed;
    const CompanyMonth opened;
    const int hesaplanacak;
    const bool girisCikisAyri;
    const TDataSet& SrkPrm;  // the company's parameters, as they were in the closed month
    KeptEmployees kept;      // filled by KeepHiresAndLeavers, which runs first

    void Show(const QString& step) const { run.Show(closed.company + step); }
    // Executes the statement without writing to the change log, which would grow by the whole payroll each month.
    static void Execute(const QString& statement);
    // Copies the table's rows that meet the condition to the new month, or to its year if the table has no month.
    void CopyRows(const QString& table, const Raw& condition) const;
    // Copies `columns` from the closed month to rows that the new month already has, matched by the columns in `key`.
    void UpdateRows(const QString& table, const QString& key, const QString& columns,
                    const Raw& condition = {u"1 = 1"_s}) const;
    // Calls `work` with the numbers of `size` employees at a time, so that the memory needed doesn't grow with the
    // company.
    void ForEachEmployeeGroup(const QString& selectNumbers, qsizetype size,
                              const std::function<void(const QStringList&)>& work) const;

    // Conditions on the card, SICIL.
    Raw HasNoExit() const;
    Raw LeftBy(TDateTime day) const;
    Raw InNewMonth(QStringView dateColumn) const;
    Raw EntersInOrAfterNewMonth() const;
    // " AND …" that excludes employees whose card meets the condition. Empty when hires and leavers aren't handled
    // separately.
    Raw ApartFrom(const Raw& card, QStringView number = u"SICILNO") const;
    Raw ApartFromHiresAndLeavers(QStringView number = u"SICILNO") const;  // includes everybody who left earlier
    Raw ApartFromHiresAndLeaversInNewMonth(
        QStringView number = u"SICILNO") const;  // of the leavers, only those of the new month
};

// Defined in kept_employees.cpp. KeepHiresAndLeavers fills `t.kept` and deletes the other employees' rows.
// RenewKeptEmployees needs the new month's wage codes, so call it after HesapTanimlariniDevret.
void KeepHiresAndLeavers(CompanyTransfer& t);
void RenewKeptEmployees(CompanyTransfer& t);

// Defined in new_month_definitions.cpp.
void HesapTanimlariniDevret(const CompanyTransfer& t);
void CarryMonthParameters(const CompanyTransfer& t, bool isRepeated);
void OpenNewYear(const CompanyTransfer& t, bool isRepeated);

// Defined in new_month_employees.cpp.
void CreateEmployeeMonths(const CompanyTransfer& t);
void CocukSayilariniGuncelle(const CompanyTransfer& t);
// These two work on one employee. `Sicilay` is his row of the closed month, joined with his card.
void RaiseByWageScale(const CompanyTransfer& t, const TDataSet& Sicilay);
QString K5763KanunNoGuncelle(const CompanyTransfer& t, const TDataSet& Sicilay, const puantaj_record& pj);

// Defined in new_month_lines.cpp.
// Call this before the closed month's prices are copied, which hires and leavers get too. It empties the amounts that
// an item's price gave by itself, since nobody has entered them.
void ClearCalculatedAmounts(const CompanyTransfer& t);
double WorkingDaysOf(const CompanyMonth& month);
void CreateLines(const CompanyTransfer& t);
void FillDayValues(const CompanyTransfer& t);
void GirisCikisGunSatirlari(const CompanyTransfer& t);
void FillChildrenValues(const CompanyTransfer& t);
void CalculateLineAmounts(const CompanyTransfer& t);
void GrossUpAgreedNets(const CompanyTransfer& t);
void RunItemFormulas(const CompanyTransfer& t);
void RenewSeveranceLines(const CompanyTransfer& t);

// Defined in month_closing.cpp.
void SicilGecmisSil(const CompanyTransfer& t);
void SicilGecmisYaz(const CompanyTransfer& t);
void CloseEmployeeMonths(const CompanyTransfer& t);

// Defined in new_month_leave.cpp.
void GunDevamDevret(const CompanyTransfer& t);
void WriteWorkingDays(const CompanyTransfer& t);
void DeleteEarnedLeave(const CompanyTransfer& t);
void WriteLeaveRows(const CompanyTransfer& t);
// Adds the leave that an employee earns in `month` after `leftOn`. When the month was opened, he was expected to have
// left on that day.
void AddEarnedLeaveOf(const EmployeeMonth& month, TDateTime leftOn);
