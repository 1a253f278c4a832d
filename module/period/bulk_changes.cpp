/*
 * Applies one change to many employees at once, converts wages agreed in a foreign currency and
 * deletes the cards of former employees. A quick change selects its employees by month and
 * conditions, demands the rights before the first update, and then works through the employees,
 * leaving out locked ones. If a changed column affects payroll lines, a ChangedMonth is created
 * before the UPDATE and renews the lines after it. For wages agreed as net, the gross is then
 * calculated again. Notes tell the user whom a run has skipped or treated differently.
 */
#include "module/period/bulk_changes.h"

#include <QMap>

#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "module/common/bordro_global_queries.h"
#include "module/common/employee_list.h"
#include "module/common/employee_locks.h"
#include "module/common/other_months.h"
#include "module/common/outdated_wages.h"
#include "module/common/parameter_row.h"
#include "module/engine/lines/carried_columns.h"
#include "module/engine/lines/changed_month.h"
#include "module/engine/lines/line_amounts.h"
#include "module/period/period_rights.h"

namespace {

// Other programs of the suite store this day for "has not left".
SqlDate NoDate() { return {EncodeDate(1900, 1, 1)}; }

// Excludes employees who continued in another company of the group, since their severance pay there needs their service
// here.
Raw LeftByCondition(const YearMonth& last) {
    // The whole last month counts: if it is a March, an exit on the 31st is included and one on 1
    // April isn't. Employees without an exit date fail the comparison with NULL and are never
    // selected.
    const SqlDate day(last.LastDay());
    // Cards that share ILKISYERI and ILKSICILNO form one service, which is kept or deleted as a
    // whole. If one card ended in March and the next in May, a deletion up to April takes neither
    // of them.
    return {
        Sql(u"%1 AND CIKISTAR <= %2 AND CIKISTAR > %3 AND NOT EXISTS (SELECT G.SICILNO FROM TBLSICIL G WHERE "
            "G.ILKISYERI = SICIL.ILKISYERI AND G.ILKSICILNO = SICIL.ILKSICILNO AND (G.CIKISTAR IS NULL OR G.CIKISTAR "
            "> %2 OR G.CIKISTAR <= %3))",
            Raw(BuildWorkplaceFilter()), day, NoDate())};
}

// Only appends with AND, so `select` must already have a WHERE clause, and a condition that
// contains OR must bring its own parentheses.
QString WithConditions(QString select, const QuickChange& change) {
    for (const QString& condition : change.conditions) select += u" AND "_s + condition;
    return select;
}

// The text begins with FROM and ends inside the WHERE clause, so callers put their columns before
// it and can add further conditions or an ORDER BY.
Raw FromChosenEmployeesSql(const QuickChange& change) {
    // Employees who left before the month are excluded: for a June, an exit on 31 May is out and
    // one on 1 June is in. The last comparison lets NoDate through, which would otherwise look
    // like a very early exit.
    return {WithConditions(
        Sql(u"FROM SICILAYOTR WHERE YIL = %1 AND AY = %2 AND AYICI = 0 AND (CIKISTARIHI IS NULL OR CIKISTARIHI >= %3 "
            "OR CIKISTARIHI <= %4)",
            change.month.year, change.month.month, SqlDate(change.month.FirstDay()), NoDate()),
        change)};
}

// Demands these rights in each company of the chosen employees, in addition to the right that the run itself needs.
void DemandRights(const QuickChange& change, const std::vector<ChangeKind>& rights) {
    // DISTINCT keeps the checks few: ten employees in two companies lead to two checks for each
    // right.
    for (const TXQuery& row : Rows(Sql(u"SELECT DISTINCT ISYERI %1", FromChosenEmployeesSql(change))))
        for (const ChangeKind right : rights) DemandRight(right, {change.month, Text(row, u"ISYERI")});
}

void ForEachChosenEmployee(BatchRun& run, const QuickChange& change, const std::function<void(TXQuery&)>& work) {
    // The employees are selected once, before any of them is changed, since the change may affect the column that
    // selects them.
    const QString employees =
        Sql(u"SELECT ISYERI, SICILNO, YIL, AY, AYICI, HESAPKODU, UCRETTURU %1 ORDER BY ISYERI, SICILNO",
            FromChosenEmployeesSql(change));
    // Selects without year and month, because companies that stand in another month are wanted
    // here. `YIL <> 0` provides the WHERE clause that WithConditions extends. Read before the run,
    // since the change may affect the columns in the conditions.
    const QStringList leftOut = NotesOnCompaniesInOtherMonths(
        change.month, WithConditions(u"SELECT ISYERI FROM SICILAYOTR WHERE YIL <> 0"_s, change));
    run.DemandRightInCompaniesOf(Sql(u"SELECT ISYERI %1", FromChosenEmployeesSql(change)));
    int count = 0;
    run.Together([&] {
        run.ForEachEmployee(employees, [&](TXQuery& row) {
            // A locked employee is counted too, because the count tells whether the conditions
            // matched anyone. With three matches that are all locked, it is 3 and the note about
            // no matches doesn't appear.
            if (!IsLeftOutAsLocked(run, Text(row, u"ISYERI"), Text(row, u"SICILNO"))) work(row);
            ++count;
        });
    });
    for (const QString& note : leftOut) run.Note(note);
    if (count == 0) run.Note(u"Kısıtlara uyan personel bulunamadı; hiçbir kayıt değişmedi."_s);
}

Raw AssignmentsSql(const QList<Assignment>& assignments) {
    // The expressions go into the statement as SQL, not as quoted values. An empty list would
    // leave SET without a column, so a list that filtering may have emptied is tested before it
    // gets here.
    QStringList items;
    for (const auto& [column, expression] : assignments) items.append(column + u" = "_s + expression);
    return {items.join(u", ")};
}

// Keeps the payroll parameters of the company that was requested last.
class LatestCompanyParameters {
public:
    // Compares only the company, so use one object for one month only. A call for another company
    // replaces the parameters and invalidates the reference returned before. Since employees come
    // sorted by company, each company is loaded once.
    const TBordroGlobalQueries& Of(const CompanyMonth& month) {
        if (parameters_ && Text(parameters_->xqPerGenel(), u"ISYERI") == month.company) return *parameters_;
        return parameters_.emplace(month);
    }

private:
    std::optional<TBordroGlobalQueries> parameters_;
};

bool ChangesLines(const Assignment& change) { return LinesDependOn(change.column); }

using EmployeesByCompany = QMap<QString, QStringList>;

// Writes one note for each company and names the field by its text number, so that the note shows
// the label that the user sees.
void NoteThoseNotRaised(BatchRun& run, const EmployeesByCompany& employees, const QString& paidBy, int fieldText) {
    for (const auto& [company, numbers] : employees.asKeyValueRange())
        run.Note(
            u"İşyeri %1: %2 çalışanların ücreti değişmedi (sicil no: %3). Onlar için \"Değiştirilecek "
            "Sahalar\" listesini boşaltıp yalnız \"%4\" alanını değiştiriniz."_s.arg(
                company, paidBy, EmployeeListText(numbers), GetIdText(fieldText)));
}

// Both a currency and an amount are needed. An employee with a currency but an amount of 0 counts
// as paid in the local currency.
bool HasCurrencyWage(const EmployeeMonth& month) {
    return HasRow(
        Sql(u"SELECT SICILNO FROM SICILAY WHERE %1 AND DOVIZ_CINSI > 0 AND DOVIZ_MAAS > 0", month.Condition()));
}

// Applies one list of assignments to employee months. Create it before the loop, since its
// constructor demands the additional rights, then call Apply for each employee and read
// AgreedAsNet at the end.
class WageChange {
public:
    WageChange(BatchRun& run, const QuickChange& change) : run_(run), assignments_(change.assignments) {
        // Another HESAPKODU replaces lines instead of only changing their values, so it needs the
        // rights to delete and to insert.
        if (Changes(u"HESAPKODU")) DemandRights(change, {ChangeKind::Delete, ChangeKind::Insert});
        if (AffectsLines()) DemandRights(change, {ChangeKind::Change});
    }

    // `before` holds the values selected before the update. It is the only source of the old wage
    // kind, since changed.Row() already gives the new one when the two are compared.
    void Apply(const TDataSet& before) {
        const EmployeeMonth month = EmployeeMonth::OfRow(before);
        const QString update = Sql(u"UPDATE SICILAY SET %1 WHERE %2", AssignmentsSql(assignments_), month.Condition());
        if (!AffectsLines()) return ExecuteSql(update);
        const InCompany visit(month.company);
        ChangedMonth changed(month, parameters_.Of(month));
        ExecuteSql(update);
        changed.UpdateLines();
        // The UPDATE has been carried out by now and stays. Only the lines and the gross are left
        // as they are.
        if (!changed.HasWageCode())
            return Note(
                month,
                u"puantajı yenilenmedi, çünkü hesap kodu bu ay tanımlı değil. 21 numaralı programda tanımlayınız."_s);

        // The gross of an agreed net wage also depends on the wage kind, so a new kind requires a new gross.
        const bool hasOtherKind = Letter(before, u"UCRETTURU", 'A') != Letter(changed.Row(), u"UCRET_NEVI", 'A');
        // The gross of an agreed net wage is calculated again each month, so raising only the gross would last one
        // month.
        const bool keepsAgreedNet =
            Changes(u"UCRETI") && !ChangesNet() && changed.IsAgreedAsNet() && Amount(changed.Row(), u"NETI") > 0;
        // If only UCRETI is raised for an agreed net wage, the gross is calculated from the
        // unchanged net and replaces the raised value. If the wage kind changes together with
        // UCRETI and no net is stored, the entered gross stays.
        const bool hasOtherGross = ChangesNet() || keepsAgreedNet || (hasOtherKind && !Changes(u"UCRETI"));
        if (!hasOtherGross || !changed.IsAgreedAsNet()) return;
        if (!changed.StoreGrossOfNet())
            return Note(month, u"brüt ücreti hesaplanmadı, çünkü net ücreti ya da bu ay puantajı yok."_s);
        // Recorded only after the gross has been stored, so an employee whose calculation failed
        // gets the note above and isn't listed a second time.
        if (keepsAgreedNet) agreedAsNet_[month.company].append(month.employee);
        changed.RecalculateLines(u"E");  // multiplier E: union dues, which can depend on the gross
        changed.GrossUpLines();
    }

    const EmployeesByCompany& AgreedAsNet() const { return agreedAsNet_; }

private:
    // The comparison is case-sensitive and covers the whole name, so assignments must spell their
    // columns as they are written here.
    bool Changes(QStringView column) const {
        return std::ranges::any_of(assignments_, [&](const Assignment& one) { return one.column == column; });
    }
    bool ChangesNet() const { return Changes(u"NETI") || Changes(u"NETTENGIT"); }
    bool AffectsLines() const { return std::ranges::any_of(assignments_, ChangesLines); }

    void Note(const EmployeeMonth& month, const QString& text) {
        run_.Note(u"Personel %1 (işyeri %2): %3"_s.arg(month.employee, month.company, text));
    }

    BatchRun& run_;
    const QList<Assignment> assignments_;
    LatestCompanyParameters parameters_;
    EmployeesByCompany agreedAsNet_;
};

// After a raise in percent, a wage can still be a few liras below the new minimum wage.
void NoteThoseBelowMinimumWage(BatchRun& run, const YearMonth& month, const QStringList& companies) {
    // Runs after all changes, so it checks the new wages. It only informs and corrects nothing.
    for (const QString& company : companies) {
        const CompanyMonth ofCompany{month, company};
        const TBordroGlobalQueries parameters(ofCompany);
        const QStringList below = EmployeesBelowMinimumWage(ofCompany, Amount(parameters.Glob(), u"ASG_UCRET"),
                                                            Amount(parameters.xqPerGenel(), u"GUNLUK_SAAT"));
        if (!below.isEmpty())
            run.Note(
                u"İşyeri %1: şu personelin ücreti asgari ücretin altında (sicil no: %2). 206 numaralı "
                "programda kontrol ediniz."_s.arg(company, EmployeeListText(below)));
    }
}

}  // namespace

// Some columns of the card are also kept in the employee month. Those are written to both tables,
// while other columns change only the card.
void ChangeEmployeeCards(BatchRun& run, const QuickChange& change) {
    QList<Assignment> monthAssignments;
    for (const auto& [column, expression] : change.assignments) {
        const bool hasPrefix = column.startsWith(u"SIC");
        const QString name = hasPrefix ? column.mid(3) : column;
        // A card column SICX is looked up as X in the list for prefixed names and written to
        // SICILAY as X. Splitting the list compares whole names, so a column whose name is merely
        // part of another isn't matched.
        if ((hasPrefix ? CarriedColumns::PersonColumnsWithSic : CarriedColumns::PersonColumns)
                .split(u',')
                .contains(name))
            monthAssignments.append({name, expression});
    }
    // Tests the names used in the employee month, without the prefix, since the lines are
    // calculated from that row.
    const bool affectsLines = std::ranges::any_of(monthAssignments, ChangesLines);
    if (affectsLines) DemandRights(change, {ChangeKind::Change});
    LatestCompanyParameters parameters;
    ForEachChosenEmployee(run, change, [&](const TXQuery& row) {
        const EmployeeMonth month = EmployeeMonth::OfRow(row);
        const auto update = [&] {
            // The card is found by employee, but the month row by its month too, so the rows of
            // earlier months keep their values.
            ExecuteSql(
                Sql(u"UPDATE SICIL SET %1 WHERE %2", AssignmentsSql(change.assignments), month.ConditionOfEmployee()));
            if (!monthAssignments.isEmpty())
                ExecuteSql(Sql(u"UPDATE SICILAY SET %1 WHERE %2", AssignmentsSql(monthAssignments), month.Condition()));
        };
        if (!affectsLines) return update();
        const InCompany visit(month.company);
        ChangedMonth changed(month, parameters.Of(month));
        update();
        changed.UpdateLines();
    });
}

// Counts the employees who have filled lines and would get another HESAPKODU. It changes nothing,
// and is useful only before the change, because afterwards no code differs.
int CountEmployeesLosingLines(const QuickChange& change) {
    const auto code = std::ranges::find(change.assignments, u"HESAPKODU"_s, &Assignment::column);
    if (code == change.assignments.end()) return 0;
    // Of ten chosen employees, four may already have the new code, and two of the others only
    // lines with zeros. The result is then 4.
    return int(ReadNumber(
        Sql(u"SELECT COUNT(*) %1 AND HESAPKODU <> %2 AND EXISTS (SELECT P.TIP FROM PUANTAJ P WHERE P.ISYERI = "
            "SICILAYOTR.ISYERI AND P.SICILNO = SICILAYOTR.SICILNO AND P.YIL = SICILAYOTR.YIL AND P.AY = SICILAYOTR.AY "
            "AND P.AYICI = 0 AND (P.DEGER <> 0 OR P.TUTAR <> 0 OR P.NETI <> 0))",
            FromChosenEmployeesSql(change), Raw(code->expression))));
}

void ChangeEmployeeMonths(BatchRun& run, const QuickChange& change) {
    constexpr int netText = 466, currencyWageText = 291;
    const auto changes = [&change](QStringView column) {
        return std::ranges::any_of(change.assignments, [&](const Assignment& one) { return one.column == column; });
    };
    // A wage agreed in a foreign currency is calculated from that amount and its rate. So UCRETI and NETI of such
    // employees don't change, unless the change also sets that amount or its currency.
    QuickChange changeOfCurrencyWages = change;
    if (!changes(u"DOVIZ_MAAS") && !changes(u"DOVIZ_CINSI"))
        changeOfCurrencyWages.assignments.removeIf(
            [](const Assignment& one) { return one.column == u"UCRETI" || one.column == u"NETI"; });
    // The list is shorter only if a wage column has been removed. Otherwise all employees take the
    // same path and HasCurrencyWage isn't queried.
    const bool skipsCurrencyWages = changeOfCurrencyWages.assignments.size() < change.assignments.size();

    // Both are created before the loop, so a missing right stops the run before any employee has
    // been changed.
    WageChange changeForAll(run, change), changeForCurrencyWages(run, changeOfCurrencyWages);
    EmployeesByCompany paidInCurrency;
    QStringList companies;
    ForEachChosenEmployee(run, change, [&](const TXQuery& row) {
        const EmployeeMonth month = EmployeeMonth::OfRow(row);
        if (!companies.contains(month.company)) companies.append(month.company);
        // Asked before the update, so the stored currency wage decides.
        if (!skipsCurrencyWages || !HasCurrencyWage(month)) return changeForAll.Apply(row);
        paidInCurrency[month.company].append(month.employee);
        // With UCRETI as the only assignment nothing is left for these employees, and they are
        // just noted. With UCRETI and HESAPKODU, they still get the new code.
        if (!changeOfCurrencyWages.assignments.isEmpty()) changeForCurrencyWages.Apply(row);
    });
    // The list of changeForAll is enough: the other object is used only when its UCRETI has been
    // removed, and without that column it records nobody.
    NoteThoseNotRaised(run, changeForAll.AgreedAsNet(), u"net ücretle"_s, netText);
    NoteThoseNotRaised(run, paidInCurrency, u"döviz ücretiyle"_s, currencyWageText);
    if (changes(u"UCRETI")) NoteThoseBelowMinimumWage(run, change.month, companies);
}

void ConvertCurrencyWages(BatchRun& run, const QString& employees, int currency, double rate) {
    const CompanyMonth month = CompanyMonth::Current(CurrentCompany());
    DemandRight(ChangeKind::Change, month);
    LatestCompanyParameters ofMonth;
    // Loaded once for the current company and month, and used for every employee in the loop.
    const TBordroGlobalQueries& parameters = ofMonth.Of(month);
    int found = 0;
    run.ForEachEmployeeSeparately(employees, [&](const TXQuery& chosen) {
        const EmployeeMonth employee = EmployeeMonth::OfRow(chosen);
        ChangedMonth changed(employee, parameters);
        const QString who = u"SİCİL NO : "_s + employee.employee;
        if (Count(changed.Row(), u"DOVIZ_CINSI") != currency) return run.Show(who + u" AKTARILAMADI."_s);
        // Counted before the lock is tested, so the final note appears only when nobody has a wage
        // in this currency, not when those found are locked.
        ++found;
        if (IsLeftOutAsLocked(run, employee.company, employee.employee)) return run.Show(who + u" AKTARILAMADI."_s);
        const double wage = rate * Amount(changed.Row(), u"DOVIZ_MAAS");
        if (wage == 0) RaiseWarning(u"Personelin döviz ücreti girilmemiş. 206 numaralı programda giriniz."_s);
        // At a rate of 30, an agreed amount of 1,000 is stored as 30,000, in NETI or UCRETI
        // depending on how the wage was agreed. For a net wage, the gross must follow before the
        // lines are recalculated from it.
        changed.StoreWage(changed.IsAgreedAsNet() ? u"NETI" : u"UCRETI", wage);
        if (changed.IsAgreedAsNet() && !changed.StoreGrossOfNet())
            RaiseWarning(
                u"Personelin bu ay puantajı yok. Hesap kodunu 22, puantajını 24 numaralı programda kontrol ediniz."_s);
        changed.RecalculateLines(WageMultipliers);
        if (changed.IsAgreedAsNet()) changed.GrossUpLines();
        run.Show(who + u" AKTARILDI."_s);
    });
    if (found == 0) run.Note(u"Ücreti bu döviz cinsinden olan personel bulunamadı."_s);
}

void DeleteFormerEmployees(BatchRun& run, const YearMonth& last) {
    // The rights check, the loop and the DELETE share this text, so all three refer to the same
    // employees.
    const QString former = Sql(u"FROM SICIL WHERE %1", LeftByCondition(last));
    run.DemandRightInCompaniesOf(u"SELECT ISYERI "_s + former);
    run.Together([&] {
        run.Show(u"ÇALIŞIYOR !..."_s);
        QMap<QString, QStringList> lockedByCompany;
        run.ForEachEmployee(u"SELECT ISYERI, SICILNO "_s + former + u" ORDER BY ISYERI, SICILNO"_s,
                            [&](const TXQuery& row) {
                                const QString company = Text(row, u"ISYERI");
                                const QString number = Text(row, u"SICILNO");
                                // Employees left out here must also be excluded from the DELETE
                                // below, which selects by condition and knows nothing of the loop.
                                // For the others, the card lock is removed along with the card.
                                if (IsLeftOutAsLocked(run, company, number, DeleteOperation))
                                    lockedByCompany[company].append(Sql(u"%1", number));
                                else
                                    RemoveCardLock(company, number);
                            });
        // One DELETE for all employees, since a statement for each of them takes ten times as long.
        QString deletion = u"DELETE "_s + former;
        // If 5 and 7 are locked in company 01, only these two cards stay. Employees with the same
        // numbers in other companies are still deleted, because the first comparison is true for
        // them.
        for (const auto& [company, numbers] : lockedByCompany.asKeyValueRange())
            deletion += Sql(u" AND (ISYERI <> %1 OR SICILNO NOT IN (%2))", company, Raw(numbers.join(u',')));
        ExecuteSql(deletion);
    });
}

// Uses the condition of the deletion, but locked employees are included, so fewer cards may be
// deleted than counted. The second number is part of the first.
FormerEmployees CountFormerEmployees(const YearMonth& last) {
    const QString count = Sql(u"SELECT COUNT(*) FROM SICIL WHERE %1", LeftByCondition(last));
    const SqlDate newYear(EncodeDate(CompanyMonth::Current().year, 1, 1));
    // The second number covers exits since 1 January of the current company's year. It is 0 if
    // `last` lies in an earlier year.
    return {int(ReadNumber(count)), int(ReadNumber(count + Sql(u" AND CIKISTAR >= %1", newYear)))};
}
