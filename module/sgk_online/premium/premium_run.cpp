/*
 * Turns the selected employees into printed documents or into the data of e-declarations. Print
 * and Declare both go through ForEachEmployee, which first refuses changed difference payrolls
 * where the options call for it, then hands over each row with its company's data. Both start a
 * new result when the company changes, unless companies are cumulated, and so rely on the order of
 * PremiumEmployeesSql. Results without employees are dropped at the end. Printed pages keep
 * references to options_ and companies_, so the run must outlive them.
 */
#include "module/sgk_online/premium/premium_run.h"

#include <cmath>

#include "framework/foundation/messages.h"

#include "module/common/payroll_settings.h"
#include "module/common/unchanged_payroll.h"
#include "module/engine/incentives/k5510m80.h"
#include "module/engine/results/merged_difference.h"
#include "module/sgk_online/declarations.h"
#include "module/sgk_online/premium/law_codes.h"
#include "module/sgk_online/premium/premium_employees.h"
#include "module/sgk_online/premium/row_taxes.h"

namespace {

// Day 5 of month 3 gives "0503".
QString DayAndMonth(int day, int month) { return QString::asprintf("%02d%02d", day, month); }

int WholeDays(double days) {
    // The tolerance accepts the tiny errors of floating-point sums, while 29.5 days raise the
    // warning. Rounding is needed afterwards, because a cast would turn 29.9999999999 into 29.
    if (std::fabs(days - std::round(days)) > 1e-9)
        RaiseWarning(
            u"Personelin prim ödeme günü tam sayı değil: %1. Günlerini 24 numaralı programda düzeltiniz."_s.arg(
                PlainNumber(days)));
    return int(std::lround(days));
}

// Returns "2" for an employee who didn't work while he was on sick leave.
QString SickLeaveMark(const DeclaredCompany& company, const TDataSet& employee) {
    // A number other than 0 in the employee's month decides by itself: 2 gives the mark, any other
    // gives an empty text.
    const int entered = Count(employee, u"KONUT_AY_SAY");
    if (entered != 0) return entered == 2 ? u"2"_s : QString();
    const QString number = Text(employee, u"SICILNO");
    return QString::number(
        company.HasUnpaidLeave(number) ? CountAutoSickLeaveDays(number, company.Month.month, company.Month.year) : 0);
}

// For a whole month without missing days, 30 days are right even in February.
bool HasTooManyDays(const DeclaredCompany& company, const QString& employee, const std::vector<InsuredLine>& lines) {
    const CompanyMonth& month = company.Month;
    const int employed = company.EmploymentsOf(employee).DaysIn(month);
    const double missing = company.HasUnpaidLeave(employee)
                               ? GetMissingDayReason(month.company, employee, month.year, month.month).days
                               : 0;
    double paid = 0;
    for (const InsuredLine& line : lines) paid += line.Gun;
    // More than 30 paid days are too many in any month. Someone employed for 13 days may not have
    // 14 paid. In a month of 31 days, 30 paid and 2 missing days make 32 and are too many, too.
    return paid > 30 || (paid + missing > employed && (missing > 0 || employed < month.Days()));
}

}  // namespace

// The parameter has been moved from by the time the flags are set, so they must read options_,
// which has to stay declared before them. Occupations are declared from November 2012, the sick
// leave mark from January 2013.
PremiumRun::PremiumRun(PremiumOptions options, QString selection, Progress progress)
    : options_(std::move(options)),
      selection_(std::move(selection)),
      progress_(std::move(progress)),
      separatesBonus_(TK5510M80::DoGetIsK5510M80After062010(options_.month.year, options_.month.month)),
      hasOccupations_(options_.month > YearMonth{2012, 10} && IsVersionAtLeast5012()),
      hasSickLeaveMark_(options_.month.year > 2012 && IsVersionAtLeast5012()) {}

void PremiumRun::ForEachEmployee(const std::function<void(const DeclaredCompany&, const TDataSet&)>& work) {
    const UnchangedPayroll unchanged;
    // These checks come before the loop, because errors within it name an employee.
    if (options_.isDifference) RefuseRunOverChangedDifferences(options_.month, selection_);
    if (options_.addsDifferenceTaxes)
        for (const TXQuery& row : Rows(Sql(u"SELECT DISTINCT E.ISYERI FROM (%1) E", Raw(selection_))))
            RefuseChangedDifferences({options_.month, Text(row, u"ISYERI")});
    ForEachSelectedEmployee(PremiumEmployeesSql(options_, selection_), progress_, [&](const TDataSet& employee) {
        const QString code = Text(employee, u"ISYERI");
        const InCompany inCompany(code);
        // The company's data is built at its first row and reused for later ones. Pages keep a
        // reference to it, so companies_ must not move its elements when another company is added.
        work(companies_.try_emplace(code, code, options_).first->second, employee);
    });
}

std::vector<std::unique_ptr<PremiumPages>> PremiumRun::Print() {
    std::vector<std::unique_ptr<PremiumPages>> documents;
    ForEachEmployee([&](const DeclaredCompany& company, const TDataSet& employee) {
        // Only the last document is compared, which is enough because the rows are sorted by
        // company. A cumulated document has the company of the first row at its head.
        if (documents.empty() || (!options_.cumulates && documents.back()->Company() != company.Month.company))
            documents.push_back(std::make_unique<PremiumPages>(options_, company));
        documents.back()->Add(company, employee);
    });
    // Finish does more than answer the question: it writes the totals, and this is the one place
    // where it is called.
    std::erase_if(documents, [](const auto& document) { return !document->Finish(); });
    return documents;
}

std::vector<CompanyDeclaration> PremiumRun::Declare() {
    const TBORDROData period{options_.month.month, options_.month.year, options_.nature, options_.isDifference};
    std::vector<CompanyDeclaration> files;
    ForEachEmployee([&](const DeclaredCompany& company, const TDataSet& employee) {
        if (files.empty() || (!options_.cumulates && files.back().company != company.Month.company))
            files.push_back({company.Month.company, {.BORDROData = period}});
        AddRows(files.back(), company, employee);
    });
    // An employee without declared rows doesn't raise persons, so a file can be empty. It must go
    // before WriteHead, which takes the smallest element of the companies found in the rows.
    std::erase_if(files, [](const CompanyDeclaration& file) { return file.persons == 0; });
    for (CompanyDeclaration& file : files) WriteHead(file);
    return files;
}

// Chooses the company at the file's head.
void PremiumRun::WriteHead(CompanyDeclaration& file) const {
    QSet<QString> declared;
    file.data.ForEachRow([&](const TBILDIRGELERData&, const TSIGORTALIData& row) { declared += row.ISYERI; });
    // The current company heads the file if it has rows in it, otherwise the smallest code does:
    // with rows of 0002 and 0007, that is 0002.
    file.company = declared.contains(CurrentCompany()) ? CurrentCompany() : *std::ranges::min_element(declared);
    const TISYERIData& head = file.data.ISYERIData = companies_.at(file.company).Workplace();
    file.hasOtherWorkplaces = std::ranges::any_of(declared, [&](const QString& company) {
        const TISYERIData& other = companies_.at(company).Workplace();
        // Companies that share both numbers count as the same workplace, even if their codes
        // differ.
        return other.ISYERISICIL != head.ISYERISICIL || other.ISYERIARACINO != head.ISYERIARACINO;
    });
}

void PremiumRun::AddRows(CompanyDeclaration& file, const DeclaredCompany& company, const TDataSet& employee) const {
    InsuredMonth month(options_, company, employee);
    const std::vector<InsuredLine> lines = month.DeclaredRows();
    if (lines.empty()) return;
    TSIGORTALIData person = PersonOf(company, employee);
    MonthTaxes taxes(company, person.SICILNO, month.CalculatedPayroll());
    // Counts persons, not rows: an employee with two lines has the same number on both. It comes
    // after the test for empty lines, so the numbering has no gaps.
    person.SIRA = ++file.persons;
    person.GELIRVERGIMUAF = taxes.ExemptionFlag();

    // Notes an employee whose payroll has a remission while none of his lines names a law. Like
    // the two lists below, this doesn't keep him out of the file.
    const bool claims = std::ranges::any_of(lines, [](const InsuredLine& line) { return line.Kanun != NoLaw; });
    if (!claims && !options_.isDifference && RoundAmount(month.CalculatedPayroll().ToplamSskTerkinTutari) > 0)
        file.withUnclaimedRemission.append(person.SICILNO.trimmed());
    const char status = Letter(employee, u"SSKDURUM", 'N');
    if ((status == 'E' || status == 'C') &&
        std::ranges::any_of(lines, [](const InsuredLine& line) { return line.belge == u"01"; }))
        file.declaredAsWorkers.append(person.SICILNO.trimmed());
    if (!options_.isDifference && HasTooManyDays(company, person.SICILNO, lines))
        file.withTooManyDays.append(person.SICILNO.trimmed());

    // The shares come in the order of the lines, and the loop below pairs them by index.
    const std::vector<WithheldTaxes> shares = taxes.ShareOut(lines);
    for (size_t i = 0; i < lines.size(); ++i) {
        // The document is chosen by kind and law, so one employee's rows can land in different
        // documents. Each starts as a copy of the person's data.
        TSIGORTALIData& row =
            file.data.AddBildirgeData(lines[i].belge, lines[i].Kanun).SIGORTALILAR.emplace_back(person);
        // Assigns only the part of the row that holds the taxes; the person's data copied above
        // stays as it is.
        static_cast<WithheldTaxes&>(row) = shares[i];
        WriteLine(row, lines[i]);
    }
}

// Fills what is the same on all rows of the employee. WriteLine adds what differs from line to
// line.
TSIGORTALIData PremiumRun::PersonOf(const DeclaredCompany& company, const TDataSet& employee) const {
    TSIGORTALIData row;
    row.ISYERI = company.Month.company;
    row.ISYERISICIL = company.Workplace().ISYERISICIL;
    row.ISYERIARACINO = company.Workplace().ISYERIARACINO;
    row.SICILNO = Text(employee, u"SICILNO");
    row.SIGORTALISICIL = Text(employee, u"SSKNO").remove(u' ');
    row.TCKNO = Text(employee, u"TCKIMLIK").trimmed();
    row.AD = Text(employee, u"ADI");
    row.SOYAD = Text(employee, u"SOYADI");
    row.ILKSOYAD = Text(employee, u"ILKSOYADI").trimmed();
    if (hasOccupations_) row.MESLEKKOD = Text(employee, u"MESLEGI");
    if (hasSickLeaveMark_) row.RAPCALISTI = SickLeaveMark(company, employee);
    row.GELIRVERGIENGELLILIKORANI = DisabilityRate(Count(employee, u"SAKATLIKDERECE"));
    return row;
}

void PremiumRun::WriteLine(TSIGORTALIData& row, const InsuredLine& line) const {
    const double base = RoundAmount(line.Kazanc), wage = RoundAmount(line.Kazanc_Ucret);
    // In XML, PEK is the whole base; the other format has the wage alone. With a base of 1500 and
    // a wage of 1000, PEK is 1500 or 1000, and the bonus is 500 in both.
    row.PEK = FormatDeclarationAmount(options_.isXml ? base : wage);
    if (const double bonus = RoundAmount(base - wage); separatesBonus_ && bonus > 0)
        row.PRIM_IKRAMIYE = FormatDeclarationAmount(bonus);
    if (line.GirGun > 0) row.GIRISGUN = DayAndMonth(line.GirGun, options_.month.month);
    // If the exit day lies before the entry day on the same line, only the entry is declared: with
    // entry 20 and exit 5, CIKISGUN stays empty.
    if (line.CikGun > 0 && line.CikGun >= line.GirGun) row.CIKISGUN = DayAndMonth(line.CikGun, options_.month.month);
    if (options_.isDifference) return;

    row.GUN = WholeDays(line.Gun);
    row.UZAKCALISMAGUN = int(line.UzakCalismaGunu);
    row.EKSIKGUNNEDENI = line.missing.reason.trimmed();
    if (separatesBonus_ && !row.EKSIKGUNNEDENI.isEmpty()) row.EKSIKGUNSAYISI = PlainNumber(line.missing.days);
    // Depends on CIKISGUN from above: a reason for leaving is declared only together with an exit
    // day.
    if (!row.CIKISGUN.isEmpty()) row.ISTENCIKISNEDENI = line.CikNeden.trimmed();
    // Removes a single leading zero: "03" becomes "3".
    if (row.ISTENCIKISNEDENI.startsWith(u'0')) row.ISTENCIKISNEDENI.remove(0, 1);
}
