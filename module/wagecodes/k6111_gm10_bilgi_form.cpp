/*
 * Shows, for each insured employee marked for the remission, the head counts around his entry and
 * whether he can still benefit from it. HeadCounts reads these numbers from the database and
 * remembers them by month, since many employees share a month of entry. FormShow first takes the
 * insured number of the current month, then the list of employees, and works out for each month of
 * entry how far that number exceeds the earlier average. This surplus is then handed out in the
 * order of the list, so the sorting in ReadHired affects the answers.
 */
#include "module/wagecodes/k6111_gm10_bilgi_form.h"

#include <map>

#include "framework/controls/zel_bit_button.h"
#include "framework/data/xquery.h"
#include "framework/foundation/sql_text.h"
#include "framework/grids/str_grid.h"
#include "module/common/employments.h"
#include "module/common/parameter_row.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"
#include "module/shell/mir_main_form.h"
#include "platform/controls/standard.h"

#include "module/wagecodes/k6111_gm10_bilgi_form.form.inc"

namespace {

// Months are numbers counted from year 0, so that they can be added.
int MonthOf(TDateTime date) {
    // January 2023 becomes 2023 * 12 + 0 = 24276, and December 2023 becomes 24287. Dividing by 12
    // gives back the year, and the remainder plus 1 the month.
    const DateParts parts = DecodeDate(date);
    return parts.year * 12 + parts.month - 1;
}
TDateTime FirstDay(int month) { return EncodeDate(month / 12, month % 12 + 1, 1); }
// Going back one day from the next month avoids month lengths and also works in December: the day
// before 1 January 2024 is 31 December 2023.
TDateTime LastDay(int month) { return FirstDay(month + 1) - 1; }

struct Hired {
    QString sicilNo;
    QString name;
    TDateTime entry = 0;
    bool benefits = false;
    int average = 0;  // number of employees in the six months before his entry, on average
    int entries = 0;  // how many were hired in the month of his entry
    bool hasEnded = false;
};

// Answers the head count questions for one showing of the form. Results are kept for the life of
// the object and never read again, so a new object is needed to see changed data.
class HeadCounts {
public:
    explicit HeadCounts(const TDataSet& sirket)
        : month(Count(sirket, u"SIMDIKIYIL") * 12 + Count(sirket, u"SIMDIKIAY") - 1) {}

    // The number of insured employees who were employed in the month `counted`.
    int CountInsuredIn(int counted) {
        // A month with nobody is remembered too, as 0, so it is not queried again.
        const auto known = counts_.find(counted);
        if (known != counts_.end()) return known->second;
        const int count =
            Number(Sql(u"SELECT COUNT(*) FROM SICIL S,SICILAY SAY,HESAP H WHERE %1 AND %2",
                       Raw(InsuredCondition(counted)), WorksIn(u"S"_s, YearMonth::Of(FirstDay(counted)))));
        return counts_[counted] = count;
    }

    // The average covers the six months before the entry, without the month of entry itself.
    // Months without insured employees are left out of the divisor, so a company that had staff in
    // only two of them is divided by 2. With none at all the average is 0.
    int AverageBefore(int entryMonth) {
        int sum = 0;
        int months = 0;
        for (int before = entryMonth - 6; before < entryMonth; ++before) {
            sum += CountInsuredIn(before);
            months += CountInsuredIn(before) != 0;
        }
        // Rounds to the nearest whole number, halves upwards, in integers: a sum of 33 over 6
        // months is 5.5, and (66 + 6) / 12 gives 6.
        return months == 0 ? 0 : (2 * sum + months) / (2 * months);
    }

    int EntriesIn(int entryMonth) {
        const auto known = entries_.find(entryMonth);
        if (known != entries_.end()) return known->second;
        // The insurance condition is that of the current month, not of the month of entry, so a
        // person hired then who has no insured row now is not counted.
        return entries_[entryMonth] = Number(
                   Sql(u"SELECT COUNT(*) FROM SICIL S,SICILAY SAY,HESAP H,GIRCIK G WHERE %1 AND G.ISYERI=S.ISYERI AND "
                       "G.SICILNO=S.SICILNO AND G.GIRISTAR>=%2 AND G.GIRISTAR<=%3",
                       Raw(InsuredCondition(month)), SqlDate(FirstDay(entryMonth)), SqlDate(LastDay(entryMonth))));
    }

    std::vector<Hired> ReadHired() {
        std::vector<Hired> hired;
        TXQuery query(nullptr);
        query.RecSQL(TXQuery::SQLWithNoLock(
            u"SELECT S.SICILNO, S.ADI, S.SOYADI, S.GIRISTAR, SAY.C_YEDEK1 FROM SICIL S,SICILAY SAY,HESAP H WHERE "_s +
            InsuredCondition(month) +
            u" AND (S.K6111_GM10_TERKIN='E' OR SAY.K6111_GM10_TERKIN='E') ORDER BY S.GIRISTAR, S.SICILNO"_s));
        for (; !query.Eof(); query.Next()) {
            const TDateTime entry = query.FieldByName(u"GIRISTAR")->AsDateTime();
            const QString sicilNo = Text(query, u"SICILNO");
            // Anything but E in C_YEDEK1, even an empty field, counts as benefiting. Employees
            // with the same month of entry get the same average and number of entries from the
            // remembered results.
            hired.push_back({.sicilNo = sicilNo,
                             .name = NameOf(query),
                             .entry = entry,
                             .benefits = Text(query, u"C_YEDEK1") != u"E",
                             .average = AverageBefore(MonthOf(entry)),
                             .entries = EntriesIn(MonthOf(entry)),
                             .hasEnded = HasEnded(sicilNo)});
        }
        return hired;
    }

    const int month;  // the company's current month

private:
    static int Number(const QString& select) {
        TXQuery query(nullptr);
        // No row counts as 0.
        return query.RecSQL(TXQuery::SQLWithNoLock(select)) ? int(query.Field(0)->AsInteger()) : 0;
    }

    static QString InsuredCondition(int counted) {
        return Sql(
            u"SAY.ISYERI=S.ISYERI AND SAY.SICILNO=S.SICILNO AND H.ISYERI=SAY.ISYERI AND H.YIL=SAY.YIL AND H.AY=SAY.AY "
            "AND H.AYICI=SAY.AYICI AND H.HESAPKODU=SAY.HESAPKODU AND H.SSK='E' AND SAY.AYICI=0 AND SAY.YIL=%1 AND "
            "SAY.AY=%2 AND S.ISYERI=%3",
            counted / 12, counted % 12 + 1, CurrentCompany());
    }

    // Whether the months are over for which the law grants the remission for this employee.
    bool HasEnded(const QString& sicilNo) const {
        const QString columns = u"SELECT K6111_GM10_TERKIN_TARIH, K6111_GM10_TERKIN_SURE FROM "_s;
        const QString employee = Sql(u" WHERE %1 AND SICILNO=%2", Raw(BuildWorkplaceFilter()), sicilNo);
        TXQuery query(nullptr);
        // The employee's row for the current month decides when there is one, even if its date is
        // empty. His permanent row is asked only if the first query finds nothing.
        if (!query.RecSQL(Sql(u"%1SICILAY%2 AND YIL=%3 AND AY=%4 AND AYICI=0", Raw(columns), Raw(employee), month / 12,
                              month % 12 + 1)) &&
            !query.RecSQL(columns + u"SICIL"_s + employee))
            return false;
        const TDateTime start = query.Field(0)->AsDateTime();
        const int duration = int(query.Field(1)->AsInteger());
        // The start month counts as the first one: a start in January 2023 with a duration of 12
        // covers December 2023 and has ended from January 2024. Without a date or with a duration
        // below 1, nothing is regarded as ended.
        return IsDateSet(start) && duration >= 1 && month >= MonthOf(start) + duration;
    }

    std::map<int, int> counts_;
    std::map<int, int> entries_;
};

}  // namespace

TK6111Gm10BilgiForm* TK6111Gm10BilgiForm::K6111FormOlustur(TComponent* Sender) {
    return CreateComponent<TK6111Gm10BilgiForm>(Sender, -1, -1);
}

void TK6111Gm10BilgiForm::FormShow(TObject*) {
    SetCaption(u"Kanun 6111 Geçici Madde 10 Bilgi"_s);
    // Column 0 is hidden; the cells below therefore start at column 1.
    StrGrid1->SetColWidths(0, 0);

    HeadCounts counts(*MirMainForm->xqPerGenel);
    const int total = counts.CountInsuredIn(counts.month);
    const std::vector<Hired> hired = counts.ReadHired();
    std::map<int, int> room;  // by month of entry: how far today's number is above the average before it
    // Employees of one month overwrite the entry with the same value, because the average depends
    // only on the month.
    for (const Hired& one : hired) room[MonthOf(one.entry)] = total - one.average;

    // The extra row is for the headings. The grid only grows here and is never made smaller.
    StrGrid1->SetRowCount(std::max(StrGrid1->RowCount(), int(hired.size()) + 1));
    const auto answer = [](bool yes) { return yes ? u"Evet"_s : u"Hayır"_s; };
    for (int row = 1; const Hired& one : hired) {
        // A reference, so that a place taken by one employee is gone for the next one with the
        // same month of entry.
        int& left = room[MonthOf(one.entry)];
        // If all entries of the month fit into the surplus, everybody benefits and nothing is
        // deducted. Otherwise the places go out one by one: with 20 employees now, an average of
        // 17 and 5 entries, the first three get a place while the surplus falls from 3 to 0, and
        // the last two get none. An employee whose months are over takes no place.
        const bool canBenefit = !one.hasEnded && (one.entries <= left || left > 0);
        if (canBenefit && one.entries > left) --left;
        const QStringList cells = {one.sicilNo,
                                   one.name,
                                   IsDateSet(one.entry) ? DateToText(one.entry) : QString(),
                                   QString::number(one.average),
                                   QString::number(total),
                                   QString::number(one.entries),
                                   answer(one.benefits),
                                   IsDateSet(one.entry) ? answer(canBenefit) : QString()};
        for (int column = 0; column < cells.size(); ++column) StrGrid1->SetCells(column + 1, row, cells[column]);
        ++row;
    }
    BitBtn1->SetFocus();
}

#include "moc_k6111_gm10_bilgi_form.cpp"
