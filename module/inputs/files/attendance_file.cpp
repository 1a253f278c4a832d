/*
 * Imports the figures of a fixed-column attendance file into payroll lines. AttendanceLayout::Read
 * builds the columns from stored rows, and ColumnsOf arranges them in the order by which the Field
 * values index a line. ImportAttendance passes each accepted line to the CompanyAttendanceImport
 * of its company, which finds the employee, checks him and hands the new amounts to its
 * MonthLines. Store is called for each company only after the last line was read. A figure that is
 * refused doesn't keep the other figures of its line from being imported.
 */
#include "module/inputs/files/attendance_file.h"

#include <QMultiHash>
#include <QRegularExpression>

#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_session.h"
#include "module/common/payroll_settings.h"
#include "module/common/unchanged_payroll.h"
#include "module/engine/lines/line_amounts.h"
#include "module/inputs/files/import_companies.h"
#include "module/inputs/files/month_lines.h"

namespace {

// Read takes every kind below EmployeeRow for a payroll item, so these values must stay above the
// kinds of items.
enum RowKind { EmployeeRow = 4, CompanyRow = 5 };
// Figure i of the layout is found at FirstFigure + i.
enum Field { CompanyField, EmployeeField, FirstFigure };
enum TextNo { NoItemsText = 1508, EmployeeText = 1510 };

// '3' gives KOD3 and 'G' gives GRUP. Any other letter, also a missing one, falls back to the
// employee number.
QString CardColumn(char code) {
    if (code >= '1' && code <= '5') return u"KOD"_s + QLatin1Char(code);
    return code == 'G' ? u"GRUP"_s : u"SICILNO"_s;
}

// Reads hours and minutes. As a decimal number, "12:30" would be paid as 12.30 hours instead of 12.5.
std::optional<double> ReadTime(const QString& field) {
    // Minutes need two digits from 00 to 59, so "12:5" and "12:75" are refused. The sign is
    // captured apart from the hours.
    static const QRegularExpression time(uR"(^\s*(-?)(\d+):([0-5]\d)\s*$)"_s);
    const auto match = time.match(field);
    if (!match.hasMatch()) return std::nullopt;
    const double hours = match.captured(2).toDouble() + match.captured(3).toDouble() / 60;
    // Applying the sign last keeps it for times below one hour: "-0:30" gives -0.5, though its
    // hours alone are just zero.
    return match.captured(1).isEmpty() ? hours : -hours;
}

// Any character may stand between the whole part and the decimals. A number that isn't where the layout expects it,
// such as "12,5" for two decimals, is refused, since it would be read as another number.
std::optional<double> ReadFigure(const QString& field, const AttendanceLayout::Figure& figure) {
    // A colon marks a time whatever number of decimals the layout states.
    if (field.contains(u':')) return ReadTime(field);
    if (figure.decimals <= 0 || field.trimmed().isEmpty()) return ParseFileNumber(field);
    // If the line ends within this field, its decimals are missing.
    if (field.size() < figure.column.length) return std::nullopt;
    // Index of the character in front of the decimals. For "0002,50" with two decimals it is 7 - 2
    // - 1 = 4, the comma, which leaves "0002" and "50" and gives 2.5.
    const qsizetype point = field.size() - figure.decimals - 1;
    const bool isZero = std::ranges::none_of(field, [](QChar letter) { return letter.digitValue() > 0; });
    // A digit in the place of the separator means that the number is shifted or has none, so
    // "0000250" is refused. "0000000" passes, as it is zero wherever the separator belongs.
    if (point >= 0 && field[point].isDigit() && !isZero) return std::nullopt;
    QString whole = field.left(std::max<qsizetype>(point, 0)).trimmed();
    // The sign is taken off before the whole part is parsed, or "-0,50" would lose it with the
    // zero and become 0.5. A second minus then shows up as a negative number and is refused below.
    const bool isNegative = whole.startsWith(u'-');
    const std::optional<double> units = ParseFileNumber(whole.remove(0, isNegative));
    if (!units || *units < 0 || whole.contains(ProcessFormat().decimalSeparator)) return std::nullopt;
    // Blanks may only stand in front of the digits: " 5" counts as 05, while "5 " is refused
    // because its digit isn't in the last column.
    static const QRegularExpression decimals(uR"(^ *\d*$)"_s);
    const QString fraction = field.right(figure.decimals);
    if (!decimals.match(fraction).hasMatch()) return std::nullopt;
    const double scale = std::pow(10.0, figure.decimals);
    // Whole part and decimals are joined as integers and divided once, so 12,30 is 1230 / 100 and
    // gets rounded only once.
    return (isNegative ? -1 : 1) * (*units * scale + fraction.toDouble()) / scale;
}

// Returns 0 if the employee hasn't left. An exit date of 31 December 2078 or later counts as none.
TDateTime ExitDateOf(const TDataSet& card) {
    const TDateTime exit = card.FieldByName(u"CIKISTAR")->AsDateTime();
    return IsDateSet(exit) && exit < EncodeDate(2078, 12, 31) ? exit : 0;
}

// The import into one company's month. It must live until the whole file is read, since it
// remembers which employees already had a line and keeps the new amounts until Store.
class CompanyAttendanceImport {
public:
    CompanyAttendanceImport(const CompanyMonth& month, const AttendanceLayout& layout, const AttendanceOptions& options)
        : layout_(layout), options_(options), lines_(month, ItemsOf(layout)) {
        // A file that names employees by number needs no index of codes.
        if (NamesEmployeesByNumber()) return;
        // The column name goes into the statement unquoted, so it must be a fixed name such as
        // those that CardColumn returns.
        for (const TXQuery& card :
             Rows(Sql(u"SELECT SICILNO, %1 FROM SICIL WHERE ISYERI = %2", Raw(layout.employeeCode), month.company)))
            (lines_.WorksInMonth(Text(card, u"SICILNO")) ? numbersByCode_ : absentNumbersByCode_)
                .insert(DatabaseKey(Text(card, layout.employeeCode)), Text(card, u"SICILNO"));
    }

    // Checks the line as a whole first, then writes its figures one by one. Texts for excess days
    // go to overLimit and don't affect the outcome.
    LineOutcome ImportLine(const QStringList& fields, QStringList& overLimit) {
        const QString name = fields[EmployeeField].trimmed();
        const QStringList numbers = sicilal(name);
        // Only codes shared by employees who work in the month get here, since sicilal returns at
        // most one of the others.
        if (numbers.size() > 1)
            return Rejected(
                name,
                u"Dosyada sicil no yerine kullanılan bu kod birden çok personelin kartında var. Kartları 22 "
                "numaralı programda düzeltiniz. Bu satır aktarılmadı."_s);
        const TDataSet* employee = numbers.isEmpty() ? nullptr : lines_.FindEmployee(numbers.first());
        if (!employee) return Rejected(name, u"Personel bulunamadı. Bu satır aktarılmadı."_s);

        // From here on the number stored on the card is used, not the name from the file, which
        // may be a code or another spelling.
        const QString number = Text(*employee, u"SICILNO");
        if (const QString refusal = RefusalOf(*employee); !refusal.isEmpty()) return Rejected(number, refusal);
        const EmployeeMonth month = lines_.Month().Employee(number);
        // When adding, several lines are welcome: 8 and 4 hours make 12. When replacing, only the
        // last would remain.
        if (!options_.addsToStored && imported_.Contains(month))
            return Rejected(
                number,
                SecondLineText + u"Eklenecekse bu satırı tek başına, \"Kümüle\" için \"Evet\"i seçerek aktarınız."_s);
        LineOutcome outcome{.isImported = false};
        for (size_t i = 0; i < layout_.figures.size(); ++i) {
            const QString refusal = WriteFigure(*employee, layout_.figures[i], fields[FirstFigure + qsizetype(i)]);
            // One accepted figure makes the line count as imported, while the reasons for the
            // refused ones are still reported.
            outcome.isImported |= refusal.isEmpty();
            if (!refusal.isEmpty()) outcome.reasons += Rejected(number, refusal).reasons;
        }
        // A line whose figures were all refused isn't remembered, so a later line of the same
        // employee still gets its chance.
        if (outcome.isImported) imported_.Add(month);
        if (const auto excess = options_.checksDays ? lines_.ExcessDaysText(*employee) : std::nullopt)
            overLimit.append(u"İş yeri: %1 Sicil: %2 %3"_s.arg(lines_.Month().company, number, *excess));
        return outcome;
    }

    void Store() { lines_.Store(); }

    static LineOutcome Rejected(const QString& employee, const QString& why) {
        return LineOutcome::Rejected(GetIdText(EmployeeText) + u" : "_s + employee + u"\t\t"_s + why);
    }

private:
    // A set, so an item that fills two columns of the file appears once.
    static std::set<ItemKey> ItemsOf(const AttendanceLayout& layout) {
        std::set<ItemKey> items;
        for (const AttendanceLayout::Figure& figure : layout.figures) items.insert(figure.item);
        return items;
    }

    bool NamesEmployeesByNumber() const { return layout_.employeeCode == u"SICILNO"; }

    // An employee who has left may share his code with somebody who got it later, so those who work in the month come
    // first.
    QStringList sicilal(const QString& name) const {
        // Without this, a blank field would match the cards on which the code is empty.
        if (name.isEmpty()) return {};
        // The number isn't checked here; ImportLine finds out through FindEmployee whether it
        // exists.
        if (NamesEmployeesByNumber()) return {name};
        const QString key = DatabaseKey(name);
        // Every working employee with the code is returned, so that ImportLine can see that it is
        // ambiguous. Of the absent ones a single number is enough to give a reason for the
        // refusal.
        return numbersByCode_.contains(key) ? numbersByCode_.values(key) : absentNumbersByCode_.values(key).mid(0, 1);
    }

    // Returns the first reason that applies to the whole line, or an empty text if its figures may
    // be written.
    QString RefusalOf(const TDataSet& employee) const {
        if (const QString refusal = lines_.ReasonForNoPay(employee); !refusal.isEmpty())
            return refusal + u" Bu satır aktarılmadı."_s;
        if (!options_.includesLeavers && ExitDateOf(employee) > 0)
            return u"Personelin çıkış tarihi var. Bu satır aktarılmadı."_s;
        if (!lines_.HasItems(employee)) return FormatText(GetIdText(NoItemsText), {Text(employee, u"HESAPKODU")});
        return {};
    }

    // Puts the figure into its payroll line. Returns why it couldn't, or an empty text.
    QString WriteFigure(const TDataSet& employee, const AttendanceLayout::Figure& figure, const QString& field) {
        const std::optional<LineAmounts> before = lines_.Line(employee, figure.item);
        if (!before) return MissingLineText(figure.item);
        const std::optional<double> read = ReadFigure(field, figure);
        if (!read)
            return u"%1 aktarılmadı, çünkü dosyadaki sayı okunamadı: %2"_s.arg(figure.item.Caption(), field.trimmed());
        const double number = figure.isNegated ? -*read : *read;
        const TDataSet* const definition = lines_.FindDefinition(employee, figure.item);
        LineAmounts line{before->deger, before->tutar};
        if (figure.isValue) {
            // With 10 stored and 2.5 in the file, the value becomes 12.5 when adding and 2.5 when
            // replacing.
            line.deger = number + (options_.addsToStored ? before->deger : 0);
            // Without a value before and now, the line's amount was typed, so it stays.
            const bool paysByValue = definition && PaysByValue(Text(*definition, u"CARPAN"));
            if (paysByValue && line.deger == 0 && before->deger == 0) return {};
            // The amount has to follow the new value, so the line is calculated again.
            line = lines_.CalculateLine(employee, figure.item, line, Wage::Gross);
        } else {
            const bool isNet = definition && IsAgreedAsNet(*definition);
            // A net item is added to its stored net, not to the gross: with 1,400 in tutar, 1,000
            // in neti and 200 in the file, the result is 1,200. A neti of 0 means that no net is
            // stored, so tutar is the base.
            line.tutar = number + (!options_.addsToStored       ? 0
                                   : isNet && before->neti != 0 ? before->neti
                                                                : before->tutar);
            if (isNet) line.neti = line.tutar;
            // If the amount stays the same, the stored value stays as it is.
            if (definition && line.tutar != before->tutar)
                line.deger = ValueKeptWithNewAmount(*definition, before->deger);
        }
        // The last argument tells which side of the line the file supplied, the value or the
        // amount.
        lines_.KeepNetIfUnchanged(employee, figure.item, line, figure.isValue ? LineChange::Value : LineChange::Amount);
        return {};
    }

    // Only a reference, so the layout must outlive this object.
    const AttendanceLayout& layout_;
    const AttendanceOptions options_;
    MonthLines lines_;
    ImportedEmployees imported_;
    QMultiHash<QString, QString> numbersByCode_, absentNumbersByCode_;  // employee numbers by code
};

// The order must match Field. The company's column is listed even if it starts at 0, or the fields
// behind it would move up by one.
LineLayout ColumnsOf(const AttendanceLayout& layout) {
    std::vector columns{layout.company, layout.employee};
    for (const AttendanceLayout::Figure& figure : layout.figures) columns.push_back(figure.column);
    return FixedColumnLayout(std::move(columns));
}

}  // namespace

AttendanceLayout AttendanceLayout::Read(const QString& code) {
    AttendanceLayout layout;
    // The order of the rows decides the order of the figures, and which row wins if there are
    // several for the employee or the company.
    for (const TXQuery& row : Rows(Sql(u"SELECT * FROM PDKSDEVIR WHERE %1 AND PDKSKOD = %2 ORDER BY TIP, SIRA_NO, DT",
                                       Raw(BuildWorkplaceFilter()), code))) {
        const FileColumn column{Count(row, u"ILK"), Count(row, u"SON")};
        const ItemKey item = ItemKey::OfRow(row);
        // Figures are collected without limit, while only the first employee or company row with a
        // start above 0 is used.
        if (item.kind < EmployeeRow) {
            layout.figures.push_back(
                {column, Count(row, u"ONDALIK"), IsYes(row, u"EKSIDEGER"), item, Letter(row, u"DT") == 'D'});
        } else if (item.kind == EmployeeRow && layout.employee.start == 0) {
            layout.employee = column;
            layout.employeeCode = CardColumn(Letter(row, u"KOD"));
        } else if (item.kind == CompanyRow && layout.company.start == 0) {
            layout.company = column;
        }
    }
    // The employee is required, but a missing company column is allowed and means the user's own
    // company.
    if (layout.employee.start == 0)
        RaiseWarning(u"%1 kodlu PDKS tanımında sicil no satırı yok. 12 numaralı programda ekleyiniz."_s.arg(code));
    if (layout.figures.empty())
        RaiseWarning(
            u"%1 kodlu PDKS tanımında kazanç, yardım ya da kesinti satırı yok. 12 numaralı programda ekleyiniz."_s.arg(
                code));
    return layout;
}

QStringList ImportAttendance(BatchRun& run, TextImport& file, const AttendanceLayout& layout,
                             const AttendanceOptions& options) {
    QStringList overLimit;
    const auto import = [&] {
        const UnchangedPayroll unchanged;
        const ImportCompanies companies(run);
        // The key is the code as stored, so different spellings in the file lead to the same
        // import object.
        std::map<QString, CompanyAttendanceImport> months;
        file.ForEachLine(run, ColumnsOf(layout), [&](const TextImport::Line& line) {
            const auto rejected = [&](const QString& why) {
                return CompanyAttendanceImport::Rejected(line.fields[EmployeeField].trimmed(), why);
            };
            QString code = line.fields[CompanyField].trimmed();
            const bool isHeadOffice = PayrollSession().MerkezMi;
            // Without a code the line belongs to the own company if the file has no such column or
            // the head office imports. Otherwise the blank code is rejected below.
            if (code.isEmpty() && (layout.company.start == 0 || isHeadOffice)) code = companies.OwnMonth().company;
            // Tested before Find, so a branch's line for another company is rejected without
            // reaching the check of rights there.
            if (!isHeadOffice && !companies.IsOwn(code)) return rejected(OtherCompanyText(code));
            const std::optional<CompanyMonth> month = companies.Find(code);
            if (!month) return rejected(code + u' ' + UnknownCompanyText);
            // The other company has already closed this month, or hasn't opened it yet.
            if (month->Number() != companies.OwnMonth().Number()) return rejected(OtherMonthText(code));
            const InCompany in(month->company);
            // Builds the import of a company at its first line and reuses it for later ones, which
            // keeps the memory of imported employees.
            return months.try_emplace(month->company, *month, layout, options)
                .first->second.ImportLine(line.fields, overLimit);
        });
        // Storing needs the same company scope as reading the lines, so it is entered again for
        // each company.
        for (auto& [company, month] : months) {
            const InCompany in(company);
            month.Store();
        }
    };
    run.Together(import, file.Companies(ColumnsOf(layout)));
    run.Note(file.Summary());
    return overLimit;
}
