/*
 * Turns the clerk's choice of employees into work on one company at a time. The stored SELECT is
 * narrowed to those who work in a company's current month, and companies where nobody remains are
 * dropped. Together then checks the rights, opens the transaction and hands a CompanyRun to the
 * caller for each remaining company. The counting method applies the same narrowing, so that its
 * result matches the later run.
 */
#include "module/utilities/selected_employees.h"

#include "framework/data/sql.h"
#include "module/common/employments.h"
#include "module/common/payroll_settings.h"
#include "module/common/unchanged_payroll.h"

Raw CompanyRun::Condition() const { return {Sql(u"%1 AND SICILNO IN (%2)", month.Condition(), numbersSql)}; }

void CompanyRun::ForEachEmployee(const std::function<void(const TXQuery&)>& work, const QString& step) const {
    run.ForEachEmployee(Sql(u"SELECT * FROM SICILAYEKR WHERE %1 ORDER BY SICILNO", Condition()), work, step);
}

void CompanyRun::LeaveOut(const QString& number, const QString& why) const {
    run.Note(u"Personel %1 (işyeri %2) için işlem yapılamadı: %3"_s.arg(number, month.company, why));
}

// Since the month is stored too, Together skips the company if its open month is no longer this
// one.
SelectedEmployees SelectedEmployees::AllOf(const CompanyMonth& month) {
    return {Sql(u"SELECT SICILNO FROM SICILAYOTR WHERE ISYERI = %1", month.company), month};
}

// The text is extended with AND, so `select` must end in its WHERE condition, and an OR in that
// condition needs brackets.
Raw SelectedEmployees::WorkingNumbersSql(const CompanyMonth& current) const {
    return {
        Sql(u"%1 AND SICILAYOTR.ISYERI = %2 AND %3", Raw(select), current.company, WorksIn(u"SICILAYOTR"_s, current))};
}

bool SelectedEmployees::HasMatchingLine(const Raw& condition) const {
    // Companies can be in different months, so each one is queried with its own year and month.
    for (const TXQuery& company : Rows(u"SELECT ISYERI, SIMDIKIYIL, SIMDIKIAY FROM SIRKET"_s)) {
        const CompanyMonth current = CompanyMonth::Current(company);
        if (HasRow(Sql(u"SELECT SICILNO FROM PUANTAJHESAPDET WHERE %1 AND %2 AND SICILNO IN (%3)", current.Condition(),
                       condition, WorkingNumbersSql(current))))
            return true;
    }
    return false;
}

int SelectedEmployees::CountWithFilledLine(const Raw& condition) const {
    int count = 0;
    // DISTINCT counts an employee once in a company however many of his lines match. Companies in
    // another month add nothing, just as Together skips them.
    for (const CompanyMonth& current : Companies())
        if (!month || *month == YearMonth(current))
            count += int(ReadNumber(
                Sql(u"SELECT COUNT(DISTINCT SICILNO) FROM PUANTAJ WHERE %1 AND %2 AND (DEGER <> 0 OR TUTAR <> 0 OR "
                    "NETI <> 0) AND SICILNO IN (%3)",
                    current.Condition(), condition, WorkingNumbersSql(current))));
    return count;
}

std::vector<CompanyMonth> SelectedEmployees::Companies() const {
    std::vector<CompanyMonth> companies;
    for (const TXQuery& company : Rows(u"SELECT ISYERI, SIMDIKIYIL, SIMDIKIAY FROM SIRKET ORDER BY ISYERI"_s))
        companies.push_back(CompanyMonth::Current(company));
    std::erase_if(companies, [this](const CompanyMonth& each) {
        return !HasRow(
            Sql(u"SELECT ISYERI FROM SIRKET WHERE ISYERI = %1 AND EXISTS (%2)", each.company, WorkingNumbersSql(each)));
    });
    return companies;
}

void SelectedEmployees::Together(BatchRun& run, const std::function<void(const CompanyRun&)>& work) const {
    // Rights are demanded before the transaction begins, so that a missing one is found before any
    // work is done.
    for (const CompanyMonth& each : Companies())
        if (!month || *month == YearMonth(each)) run.DemandRightInCompany(each.company);
    run.Together([&] {
        // The list is read again inside the transaction, as months or employees may have changed
        // since the first check. This is also why the right is demanded once more below.
        const std::vector<CompanyMonth> companies = Companies();
        // No return is needed here, since the loop does nothing with an empty list.
        if (companies.empty()) run.Note(u"Seçime uyan personel yok."_s);

        for (const CompanyMonth& current : companies) {
            if (month && *month != YearMonth(current)) {
                run.Note(u"İşyeri %1 atlandı: açık ayı %2 değil."_s.arg(current.company, month->Caption()));
                continue;
            }
            run.DemandRightInCompany(current.company);
            // The order of these objects matters: the queries are created after the visit to the
            // company begins and destroyed before it ends. CompanyRun refers to them, so `work`
            // must not keep it beyond the call.
            const InCompany visit(current.company);
            const TBordroGlobalQueries queries(current);
            const UnchangedPayroll unchanged;
            work({run, current, WorkingNumbersSql(current), queries});
        }
    });
}
