/*
 * Imports entries for missed days from a delimited file into the table of leaves.
 * MissingDaysLayout splits a line into six fields, and MissingDaysImport checks them against
 * companies, employees and reasons held in memory, then against the stored entries of the
 * employee. A line that passes is inserted at once, so later lines of the same file are checked
 * against it too. Stored entries end with the day of return, to which the file's end date is
 * converted first.
 */
#include "module/inputs/files/missing_days_file.h"

#include <QSet>

#include "framework/data/sql.h"
#include "module/common/employments.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_session.h"
#include "module/common/row_dates.h"
#include "module/engine/days/leave_days.h"
#include "module/inputs/files/import_companies.h"
#include "module/inputs/input_windows.h"

namespace {

// MissingDaysLayout must deliver the fields in this order.
enum Field { CompanyField, EmployeeField, StartField, EndField, DaysField, ReasonField };

LineLayout MissingDaysLayout(QChar separator) {
    // Captures the separator by value, since the layout is called after this function has
    // returned.
    return [=](const QString& line) {
        QStringList fields = DelimitedLayout(separator, DaysField + 1)(line.trimmed());
        const QString rest = fields.takeLast();
        // The fifth field may still hold the days and the reason together: "3;15" becomes 3 and
        // 15. Without a second part the reason is empty and the default is used. Six fields result
        // either way.
        fields << rest.section(separator, 0, 0) << rest.section(separator, 1);
        for (QString& field : fields) field = field.trimmed();
        return fields;
    };
}

// An entry ends with the day of return, but a file may name the last day of absence instead. The number of days tells
// which: if the days before `end` are enough, counted with or without Sundays, `end` is the day of return.
TDateTime ToReturnDay(TDateTime start, TDateTime end, double days) {
    const int before = int(end - start);
    // From Monday to Friday there are 4 days before the end. With 4 missed days Friday is the day
    // of return, with 5 it was still missed and Saturday is returned. From Friday to Monday there
    // are 3 days with one Sunday, so both 3 and 2 missed days make Monday the day of return.
    return days == before || days <= before - CountSundays(before, start) ? end : end + 1;
}

// The line break keeps company and employee apart, so "1" with "23" and "12" with "3" don't share
// a key.
QString KeyOf(const QString& company, const QString& employee) {
    return DatabaseKey(company) + u'\n' + DatabaseKey(employee);
}

// Lives for one import. It reads the codes and employees ahead, so that a line only queries the
// employee's stored entries.
class MissingDaysImport {
public:
    MissingDaysImport(BatchRun& run, const QString& defaultReason)
        : defaultReason_(defaultReason), table_(IsHRLeaveModuleOn() ? u"SICIZIN"_s : u"TBLSICIZIN"_s), companies_(run) {
        for (const TXQuery& code : Rows(u"SELECT GRUP_KOD FROM EKSIKKOD"_s))
            reasons_.insert(DatabaseKey(Text(code, u"GRUP_KOD")));
        // Not limited to the own company, since the head office may import for others. The first
        // day of the own month decides who has already left, whichever company he is in.
        for (const TXQuery& card : Rows(Sql(u"SELECT ISYERI, SICILNO FROM TBLSICIL WHERE %1",
                                            HasNotLeftBefore(companies_.OwnMonth().FirstDay()))))
            employees_.insert(KeyOf(Text(card, u"ISYERI"), Text(card, u"SICILNO")), Text(card, u"SICILNO"));
    }

    // The insert comes after all checks, so a rejected line leaves nothing behind. An empty
    // outcome at the end means that the line was stored.
    LineOutcome ImportLine(const QStringList& fields) {
        const auto rejected = LineOutcome::Rejected;
        const QString &code = fields[CompanyField], &number = fields[EmployeeField];
        const QString reason = fields[ReasonField].isEmpty() ? defaultReason_ : fields[ReasonField];
        const QString whose = u"İsyeri:%1 sicilNo:%2 olan kayıt için "_s.arg(code, number);
        const QString notTaken = u" Aktarım yapılamadı."_s;

        const TDateTime start = DateIn(fields[StartField]), end = DateIn(fields[EndField]);
        if (start == 0) return rejected(whose + fields[StartField] + u" başlangıç tarihi geçersiz!"_s + notTaken);
        // Also catches an end date that reads as 0, since that lies before any valid start.
        if (end < start) return rejected(whose + fields[EndField] + u" bitiş tarihi geçersiz!"_s + notTaken);
        if (reason.isEmpty()) return rejected(whose + u"izin neden kodu geçersiz!"_s + notTaken);
        const std::optional<CompanyMonth> company = companies_.Find(code);
        if (!company) return rejected(code + u" kodlu işyeri tanımlı değil. "_s + whose + u"aktarım yapılamadı."_s);
        // Gives the number as stored on the card, which is used below instead of the file's
        // spelling. An unknown employee gives an empty text.
        const QString employee = employees_.value(KeyOf(code, number));
        if (employee.isEmpty())
            return rejected(u"%1 kodlu işyeri için sicilNo değeri %2 olan çalışan tanımlı değil."_s.arg(code, number) +
                            notTaken);
        if (!reasons_.contains(DatabaseKey(reason)))
            return rejected(reason + u" nolu neden kodu  tanımlı değil! "_s + whose + u"aktarım yapılamadı."_s);
        if (!companies_.IsOwn(code) && !PayrollSession().MerkezMi)
            return rejected(
                u"%1 kodlu işyeri merkez değil. Merkez olmayan işyeri, diğer işyerleri icin eksik gün ataması "
                "yapamaz. Bu nedenle isyeri:%2 sicilNo:%3 olan kayıt için aktarım yapılamadı."_s.arg(
                    companies_.OwnMonth().company, code, number));
        const std::optional<double> days = ParseFileNumber(fields[DaysField]);
        // The end may itself be a missed day, so the limit includes it: Monday to Friday allows up
        // to 5 days.
        if (!days || *days <= 0 || *days > end - start + 1)
            return rejected(whose + fields[DaysField] + u" gün sayısı geçersiz!"_s + notTaken);

        // An entry can have fewer missed days than days from its start to its end, so entries may overlap. But their
        // missed days together must fit between the first start and the last end.
        const TDateTime back = ToReturnDay(start, end, *days);
        TDateTime first = start, last = back;
        double missed = *days;
        // Finds entries that begin within the new one or reach into it. Since BITTAR is the day of
        // return, an entry that ends on the new start isn't a conflict.
        for (const TXQuery& stored :
             Rows(Sql(u"SELECT BASTAR, BITTAR, ISGUNU, HAFTATATILI, IZINNEDKOD FROM %1 WHERE ISYERI = %2 AND SICILNO = "
                      "%3 AND NEDENKODU = 'E' AND BASTAR < %5 AND (BASTAR >= %4 OR BITTAR > %4)",
                      Raw(table_), company->company, employee, SqlDate(start), SqlDate(back)))) {
            const TDateTime from = StoredDay(stored, u"BASTAR");
            // The same start with the same reason is taken for the same entry, so importing a file
            // twice doesn't double the days. With another reason, only the sum below decides.
            if (from == start && DatabaseKey(Text(stored, u"IZINNEDKOD")) == DatabaseKey(reason))
                return rejected(whose + fields[StartField] + u" tarihinde başlayan bir eksik gün kaydı zaten var."_s +
                                notTaken);
            first = std::min(first, from);
            last = std::max(last, StoredDay(stored, u"BITTAR"));
            // Weekly rest days are stored apart from the working days but take up calendar days as
            // well, so both count.
            missed += Amount(stored, u"ISGUNU") + Amount(stored, u"HAFTATATILI");
        }
        // Suppose 3 new days from Monday to a return on Friday, and a stored entry from Wednesday
        // to a return next Monday. Together they span 7 days, so 3 stored days fit with a sum of
        // 6, while 5 make 8 and the line is rejected.
        if (missed > last - first)
            return rejected(whose +
                            u"%1 - %2 tarihleri yetmiyor: kayıtlı olanlarla birlikte %3 eksik gün var. Kayıtlı günleri "
                            "194 numaralı programda kontrol ediniz."_s.arg(DateToText(first), DateToText(last - 1),
                                                                           FloatToText(missed)) +
                            notTaken);
        // Company and employee are written as stored in their own tables, not as the file spells
        // them.
        query_.Execute(
            Sql(u"INSERT INTO %1 (ISYERI, SICILNO, BASTAR, BITTAR, ISGUNU, NEDENKODU, IZINNEDKOD) VALUES (%2, "
                "%3, %4, %5, %6, 'E', %7)",
                Raw(table_), company->company, employee, SqlDate(start), SqlDate(back), *days, reason));
        return {};
    }

private:
    const QString defaultReason_, table_;
    const ImportCompanies companies_;
    QSet<QString> reasons_;
    QHash<QString, QString> employees_;  // stored numbers of employees who had not left before this month
    TXQuery query_{nullptr};
};

}  // namespace

void ImportMissingDays(BatchRun& run, TextImport& file, QChar separator, const QString& defaultReason) {
    const LineLayout layout = MissingDaysLayout(separator);
    const auto store = [&] {
        // Created within the work, so the lists are read when the run carries it out and not
        // before.
        MissingDaysImport import(run, defaultReason);
        file.ForEachLine(run, layout, [&](const TextImport::Line& line) { return import.ImportLine(line.fields); });
    };
    // The companies are found with the same layout as the lines, so both take the code from the
    // same field.
    run.Together(store, file.Companies(layout));
    run.Note(file.Summary());
}
