/*
 * Imports numbers for one payroll item from a file whose lines name company, employee and number.
 * Each line is checked and its number put into the MonthLines of its company, which are created at
 * the company's first line and stored after the whole file has been read. A set of imported
 * employees, shared by all companies, catches second lines for the same employee. Reading and
 * storing happen within one Together call, and the values over the day limit are returned to the
 * caller.
 */
#include "module/inputs/files/values_file.h"

#include "framework/foundation/messages.h"
#include "module/common/payroll_settings.h"
#include "module/common/unchanged_payroll.h"
#include "module/engine/lines/line_amounts.h"
#include "module/inputs/files/import_companies.h"
#include "module/inputs/files/month_lines.h"

namespace {

// The order is the order of the columns in the file, and FieldCount tells the layout how many
// there are.
enum Field { CompanyField, EmployeeField, NumberField, FieldCount };

// Puts the number into the employee's payroll line. Returns why it couldn't, or an empty text.
QString WriteNumber(MonthLines& lines, const TDataSet& employee, double number, const ValuesOptions& options) {
    const ItemKey item = options.item;
    if (const QString refusal = lines.ReasonForNoPay(employee); !refusal.isEmpty()) return refusal;
    const TDataSet* definition = lines.FindDefinition(employee, item);
    const std::optional<LineAmounts> stored = lines.Line(employee, item);
    // The refusals all come before the call of Set, so a rejected number leaves the employee's
    // line as it was.
    if (!definition || !stored) return MissingLineText(item);
    const bool isNet = options.wage == Wage::Net;
    // Without an agreed net wage, the net amount would be 0, or be calculated from an old net wage that is still
    // stored. So the number is rejected.
    if (isNet && options.isValue && number != 0 && IsTimeMultiplier(Letter(*definition, u"CARPAN")) &&
        !HasNetWage(employee))
        return u"Personelin net ücreti girilmemiş. 206 numaralı programda giriniz."_s;

    // A value is run through the line's calculation. An amount replaces the old amount, while the
    // stored value is passed along with it.
    LineAmounts line = options.isValue ? lines.CalculateLine(employee, item, {.deger = number}, options.wage)
                                       : LineWithNewAmount(*definition, stored->deger, number);
    // For net pay the calculated tutar is the net amount. It has to be copied to neti before it is
    // overwritten, because the gross is then calculated from the line: a tutar of 1000 becomes
    // neti 1000, and tutar receives the gross.
    if (isNet && IsPay(item.kind)) {
        line.neti = line.tutar;
        line.tutar = lines.CalculateLineGross(employee, item, line);
    }
    lines.Set(employee, item, line);
    return {};
}

LineOutcome ImportLine(MonthLines& lines, ImportedEmployees& imported, const QStringList& fields,
                       const ValuesOptions& options, QStringList& overLimit) {
    const QString& company = lines.Month().company;
    const auto rejected = [&](const QString& why) {
        return LineOutcome::Rejected(u"İş yeri: %1 Sicil: %2\t%3"_s.arg(company, fields[EmployeeField], why));
    };
    const TDataSet* employee = lines.FindEmployee(fields[EmployeeField]);
    if (!employee) return rejected(u"Personel bulunamadı."_s);
    // Uses the number from the employee's row, not the text in the file, so the duplicate check
    // compares stored numbers.
    const EmployeeMonth month = lines.Month().Employee(Text(*employee, u"SICILNO"));
    if (imported.Contains(month)) return rejected(SecondLineText + LeaveOneLineText);
    const std::optional<double> number = ParseFileNumber(fields[NumberField]);
    if (!number) return rejected(u"Sayı okunamadı: "_s + fields[NumberField]);
    if (const QString refusal = WriteNumber(lines, *employee, *number, options); !refusal.isEmpty())
        return rejected(refusal);
    // Marked only after the number was written. A rejected line therefore doesn't block a later,
    // valid line of the same employee.
    imported.Add(month);
    // Asked after the write, so that the new value counts. The number stays imported even if it
    // gives too many days; the excess is only listed.
    if (const auto excess = options.isValue && options.checksDays ? lines.ExcessDaysText(*employee) : std::nullopt)
        overLimit.append(
            u"İş yeri: %1 Sicil: %2 Değer: %3 %4"_s.arg(company, fields[EmployeeField], FloatToText(*number), *excess));
    return {};
}

}  // namespace

QStringList ImportValues(BatchRun& run, TextImport& file, const ValuesOptions& options) {
    QStringList overLimit;
    const LineLayout layout = DelimitedLayout(options.separator, FieldCount);
    const auto import = [&] {
        const UnchangedPayroll unchanged;
        const ImportCompanies companies(run);
        const std::set items{options.item};
        ImportedEmployees imported;
        std::map<QString, MonthLines> months;
        file.ForEachLine(run, layout, [&](const TextImport::Line& line) {
            const QString& code = line.fields[CompanyField];
            // A blank company code is rejected even when other companies are included.
            if (code.isEmpty() || (!options.includesOtherCompanies && !companies.IsOwn(code)))
                return LineOutcome::Rejected(OtherCompanyText(code));
            const std::optional<CompanyMonth> month = companies.Find(code.trimmed());
            if (!month)
                return LineOutcome::Rejected(code + u' ' + line.fields[EmployeeField] + u' ' + UnknownCompanyText);
            if (month->Number() != companies.OwnMonth().Number()) RaiseWarning(OtherMonthText(code));
            // Stays in force until this line has been imported, since the object lives to the end
            // of the lambda.
            const InCompany in(month->company);
            // try_emplace creates the MonthLines only for a company not met before; later lines
            // add to the same object.
            return ImportLine(months.try_emplace(month->company, *month, items).first->second, imported, line.fields,
                              options, overLimit);
        });
        // Nothing is stored until the last line has been read. Each company's lines are then
        // stored with that company set again.
        for (auto& [company, lines] : months) {
            const InCompany in(company);
            lines.Store();
        }
    };
    run.Together(import, file.Companies(layout));
    run.Note(file.Summary());
    return overLimit;
}
