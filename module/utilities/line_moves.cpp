#include "module/utilities/line_moves.h"

#include "framework/data/sql.h"
#include "module/common/employee_locks.h"
#include "module/common/employments.h"
#include "module/engine/lines/line_amounts.h"
#include "module/engine/lines/wage_rounding.h"

namespace {

constexpr qsizetype StatementsInBlock = 100;

struct CopiedLine {
    ItemKey item;
    LineAmounts values;
    bool isAmountOnly = false;  // its kind has no value
    bool isTyped = false;       // its kind pays a value, and has none
    bool isDays = false;
};

// Who came or left in that month, by the DatabaseKey of each number.
QSet<QString> EmployedInPart(const CompanyMonth& month) {
    QSet<QString> numbers;
    for (const auto& [number, his] : Employments::OfCompany(month.company).asKeyValueRange())
        if (his.DaysIn(month) < month.Days()) numbers.insert(number);
    return numbers;
}

// By employee.
std::map<QString, std::vector<CopiedLine>> ReadCopiedLines(const CompanyMonth& source, std::optional<int> kind,
                                                           const Raw& numbers) {
    std::map<QString, std::vector<CopiedLine>> lines;
    for (const TXQuery& line : Rows(Sql(
             u"SELECT SICILNO, TIP, SIRA_NO, DEGER, TUTAR, NETI, CARPAN, SSK_GUN FROM PUANTAJHESAPDET WHERE %1%2 AND "
             "SICILNO IN (%3)",
             source.Condition(), Raw(kind ? Sql(u" AND TIP = %1", *kind) : QString()), numbers))) {
        const bool isAmountOnly = u"BETV"_s.contains(QLatin1Char(Letter(line, u"CARPAN", ' ')));
        if (isAmountOnly && source.part != 0) continue;
        const ItemKey item = ItemKey::OfRow(line);
        const LineAmounts values = LineAmounts::OfRow(line);
        lines[Text(line, u"SICILNO").trimmed()].push_back(
            {item, values, isAmountOnly, values.deger == 0 && PaysByValue(Text(line, u"CARPAN")),
             item.kind == Earning && Letter(line, u"SSK_GUN") != 'H'});
    }
    return lines;
}

QString WageCopy(const EmployeeMonth& from, const EmployeeMonth& to) {
    static const QStringList columns =
        u"UCRET_NEVI UCRETI NETI FATTUT DEV_IZIN_GUN DEV_NORMAL_GUN DEV_IZIN_MAT DEV_NORMAL_MAT DEV_NORMAL_IMA "
        "DEV_IZIN_IMA DEV_SSK_ISCI_NORM DEV_SSK_ISVR_NORM DEV_SSK_ISCI_IZIN DEV_SSK_ISVR_IZIN DEVUZAKCALISMAGUN "
        "DEVARGEUZAKCALGUN"_s.split(u' ');
    QStringList assignments;
    for (const QString& column : columns)
        assignments.append(Sql(u"%1 = (SELECT S.%1 FROM SICILAY S WHERE %2)", Raw(column), from.Condition(u"S")));
    return Sql(u"UPDATE SICILAY SET %1 WHERE %2", Raw(assignments.join(u", ")), to.Condition());
}

// False when that part of the month had no lines.
bool CopyPart(const CompanyRun& company, const LineCopy& copy, const QSet<QString>& withOwnDays,
              EmployeeStatements& statements) {
    const CompanyMonth source = copy.source.Part(company.month.part);
    const auto lines = ReadCopiedLines(source, copy.kind, company.numbers);
    const auto copyEmployee = [&](const TXQuery& SicilAy) {
        const EmployeeMonth month = EmployeeMonth::OfRow(SicilAy);
        const auto own = lines.find(month.employee.trimmed());
        if (own == lines.end()) return;
        // His days stay, and so does the wage that pays them.
        const bool copiesDays = !withOwnDays.contains(DatabaseKey(month.employee));
        const bool copiesWage =
            copy.asStored && copiesDays && !std::ranges::all_of(own->second, &CopiedLine::isAmountOnly);
        if (copiesWage && IsLeftOutAsLocked(company.run, month.company, month.employee)) return;

        for (const auto& [item, values, isAmountOnly, isTyped, isDays] : own->second) {
            // What was deducted then, say an advance, isn't owed again.
            if ((isDays && !copiesDays) || (isTyped && item.kind == Deduction && !copy.asStored)) continue;
            const auto definition = DefinitionOf(SicilAy, item);
            if (!definition) continue;
            const QString assignments =
                isAmountOnly ? Sql(u"TUTAR = %1", values.tutar)
                : copy.asStored || isTyped
                    ? values.Assignments()
                    : WithAmount(SicilAy, *definition, values, Wage::Gross, company.queries.xqPerGenel()).Assignments();
            statements.Add(month.employee, LineUpdate(month, item, assignments));
        }
        if (copiesWage) statements.Add(month.employee, WageCopy(source.Employee(month.employee), month));
    };
    if (!lines.empty()) company.ForEachEmployee(copyEmployee, u"Puantajlar kopyalanıyor... "_s);
    return !lines.empty();
}

}  // namespace

void ResetLines(const CompanyRun& company, std::optional<int> kind) {
    ExecuteSql(Sql(u"UPDATE PUANTAJ SET DEGER = 0, TUTAR = 0, NETI = 0 WHERE %1 AND %2", company.Condition(),
                   Raw(kind ? Sql(u"TIP = %1", *kind) : Sql(u"TIP < %1", int(Exemption)))));
}

bool MoveReplacesLines(const SelectedEmployees& employees, ItemKey from, ItemKey to) {
    return employees.HaveLine(
        {Sql(u"%1 AND (DEGER <> 0 OR TUTAR <> 0) AND EXISTS (SELECT S.TIP FROM PUANTAJ S WHERE S.ISYERI = "
             "PUANTAJHESAPDET.ISYERI AND S.SICILNO = PUANTAJHESAPDET.SICILNO AND S.YIL = PUANTAJHESAPDET.YIL AND S.AY "
             "= PUANTAJHESAPDET.AY AND S.AYICI = PUANTAJHESAPDET.AYICI AND %2 AND (S.DEGER <> 0 OR S.TUTAR <> 0))",
             to.Condition(), from.Condition(u"S"))});
}

void MoveLines(const CompanyRun& company, ItemKey from, ItemKey to) {
    const ItemLines sources(company.month, from), targets(company.month, to);
    EmployeeStatements statements(StatementsInBlock);
    company.ForEachEmployee([&](const TXQuery& SicilAy) {
        const EmployeeMonth month = EmployeeMonth::OfRow(SicilAy);
        const LineAmounts* const source = sources.Of(month.employee);
        if (!source || *source == LineAmounts()) return;
        if (!targets.Of(month.employee)) return company.LeaveOut(month.employee, NotInPayroll(to));
        LineAmounts moved = *source;
        const auto paidBefore = DefinitionOf(SicilAy, from), paidNow = DefinitionOf(SicilAy, to);
        if (moved.deger != 0 && paidBefore && paidNow && FollowsFromWage(*paidBefore) && FollowsFromWage(*paidNow)) {
            const auto paidBy = [&](const TXQuery& definition) {
                return WithAmount(SicilAy, definition, {.deger = source->deger}, Wage::Gross,
                                  company.queries.xqPerGenel());
            };
            // At the same rate the amount may be the gross of a net, or have the wage's last cent.
            if (const LineAmounts now = paidBy(*paidNow); now != paidBy(*paidBefore)) moved = now;
        }
        statements.Add(month.employee, LineUpdate(month, to, moved.Assignments()));
        statements.Add(month.employee, LineUpdate(month, from, LineAmounts().Assignments()));
    });
    statements.Send();
}

void CopyLines(const CompanyRun& company, const LineCopy& copy) {
    EmployeeStatements statements(StatementsInBlock);
    bool hasLines = false;
    const int parts = Count(company.queries.xqPerGenel(), u"KACAYICI");
    const QSet<QString> withOwnDays = EmployedInPart(copy.source) | EmployedInPart(company.month);
    for (int part = 0; part <= parts; ++part)
        hasLines |=
            CopyPart({company.run, company.month.Part(part), company.numbers, company.queries}, copy, withOwnDays,
                     statements);
    statements.Send();
    if (!copy.asStored)
        SettleWageRounding(company.month,
                           Sql(u"M.SICILNO IN (%1) AND (M.NETTENGIT IS NULL OR M.NETTENGIT <> 'E')", company.numbers));
    // He may pay this month in the same way, so that the last part is all he wants.
    if (hasLines && HasRow(Sql(u"SELECT TIP FROM PUANTAJ WHERE %1 AND AYICI > %2 AND SICILNO IN (%3)",
                               copy.source.ConditionOfAllParts(), parts, company.numbers)))
        company.run.Note(
            u"%1 ay içi dönemler hâlinde ödenmiş. Bu aya yalnızca son dönemi kopyalandı; günleri denetleyiniz."_s.arg(
                copy.source.Caption()));
    if (!hasLines)
        company.run.Note(
            u"İşyeri %1: %2 döneminde kopyalanacak puantaj yok."_s.arg(copy.source.company, copy.source.Caption()));
}
