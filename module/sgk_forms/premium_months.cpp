/*
 * Lists the recent months of one insured person, with premium days and earnings, in the numbered
 * fields of a form page. The constructor does all the reading: closed months from KARTXRAP, the
 * current month from the payroll if wanted, then entries and exits. Last, it may drop older months
 * to meet a limit of days. AddTo only writes what is left and returns its days. months_ stays in
 * order from oldest to newest, which the trimming and the numbering rely on.
 */
#include "module/sgk_forms/premium_months.h"

#include "framework/data/sql.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/number_words.h"
#include "framework/foundation/thread_session.h"
#include "module/common/file_text.h"
#include "module/common/payroll_settings.h"
#include "module/engine/incentives/k5510m80.h"
#include "module/payslips/list_reports.h"
#include "module/payslips/report_texts.h"
#include "module/sgk_forms/company_payroll.h"
#include "module/sgk_forms/form_texts.h"
#include "platform/runtime/rounding.h"

namespace {

constexpr int AmountWidth = 15, MaximumMonthCount = 12;

struct vizite_ay_record {
    EmployeeMonth month;
    int days = 0;
    int leaveDays = 0;
    double base = 0;  // without the amount in `extra`
    double extra = 0;
    QString movements;
};

// The words are lowered first and then only the first letter is raised. Both steps follow Turkish
// rules, so "iki" becomes "İki" with a dot.
QString NumberInWordsWithCurrency(double number) {
    const QString unit = Session().TamSayiParaBr();
    if (number == 0) return u"Sıfır "_s + unit;
    const QString words = LowerTurkish(QString(NumberToTurkishWords(0, number) + u' ' + unit + u' '));
    return UpperTurkish(words.left(1)) + words.mid(1);
}

class PremiumMonths {
public:
    // The order of the steps matters. The closed months are trimmed before the current one is
    // appended, and leave days and movements are collected before KeepRecentMonths, so they also
    // cover months that it drops.
    PremiumMonths(const TDataSet& card, const PremiumMonthOptions& options)
        : card_(card), options_(options), payroll_(Text(card, u"ISYERI")) {
        ReadClosedMonths();
        if (options.withCurrentMonth) months_.push_back(CurrentMonth());
        for (vizite_ay_record& each : months_) leaveDays_ += each.leaveDays;
        CollectEntryExitTexts();
        if (!options.showsAllMonths) KeepRecentMonths(options.paper == HealthPaper ? 90 : 120);
    }

    int AddTo(FormPage page) const {
        int number = 0, days = 0;
        for (const vizite_ay_record& each : months_) {
            AddMonth(page, each, QString::number(++number));
            days += each.days;
        }
        // The date is 0 unless the last movement found was an exit. An exit before the card's own
        // entry date belongs to an earlier employment and isn't printed.
        if (lastPremiumDate_ > 0 && lastPremiumDate_ >= DateOf(card_, u"GIRISTAR")) {
            const DateParts date = DecodeDate(lastPremiumDate_);
            page.Add(u"PrimSonGun"_s, QString::number(date.day));
            page.Add(u"PrimSonAy"_s, QString::number(date.month));
            page.Add(u"PrimSonYil"_s, QString::number(date.year));
        }
        page.Add(u"TOPIZINSAY"_s, QString::number(options_.paper == InsuredPaper ? leaveDays_ : 0));
        return days;
    }

private:
    // A condition that finds this employee's cards. If all companies are included, he is identified by the company and
    // number of his first employment. This also finds his cards in companies that the user can't open.
    Raw PersonCondition() const {
        if (options_.includesAllCompanies && !Text(card_, u"ILKISYERI").isEmpty())
            return Raw(
                Sql(u"ILKISYERI = %1 AND ILKSICILNO = %2", Text(card_, u"ILKISYERI"), Text(card_, u"ILKSICILNO")));
        return payroll_.month.Employee(Text(card_, u"SICILNO")).ConditionOfEmployee();
    }

    void ReadClosedMonths() {
        // In March 2008, with the current month, `now` is 2008 * 12 + 3 = 24099. For InsuredPaper,
        // 11 months back is 24088, April 2007, so 12 months fit together with March. Other papers
        // look one month further back, which can fill a gap. Without the current month, the range
        // starts one month earlier.
        const int back = (options_.paper == InsuredPaper ? 11 : 12) + !options_.withCurrentMonth;
        const int now = payroll_.month.Number();
        for (const TXQuery& row : Rows(Sql(u"SELECT * FROM KARTXRAP WHERE %1 AND YIL * 12 + AY BETWEEN %2 AND %3 "
                                           "ORDER BY YIL, AY",
                                           PersonCondition(), now - back, now - 1)))
            months_.push_back(ReadMonthOfCard(row));
        // The limit counts rows, not calendar months, since a person can have cards in several
        // companies in the same month. The oldest rows go first, and one place is kept for the
        // current month if it is wanted.
        const qsizetype surplus = qsizetype(months_.size()) - (MaximumMonthCount - options_.withCurrentMonth);
        if (surplus > 0) months_.erase(months_.begin(), months_.begin() + surplus);
    }

    vizite_ay_record ReadMonthOfCard(const TDataSet& row) const {
        const CompanyMonth month{{Count(row, u"YIL"), Count(row, u"AY")}, Text(row, u"ISYERI")};
        vizite_ay_record record{.month = month.Employee(Text(row, u"SICILNO")),
                                .days = int(RoundHalfEven(Amount(row, u"NORMAL_GUN") + Amount(row, u"IZIN_GUN"))),
                                .leaveDays = int(RoundHalfEven(Amount(row, u"IZIN_GUN")))};
        if (TK5510M80::DoGetIsVersionOK(month.year, month.month)) {
            record.base = Amount(row, u"SSKISVRUCRET") + Amount(row, u"SSKISVRIKRAMIYE");
            record.extra = Amount(row, u"SSKISVRIKRAMIYE");
        } else {
            record.base = Amount(row, u"NORMAL_MAT") + Amount(row, u"IZIN_MAT");
            // The extra amount is split off only if it is smaller than the base, so the base can't
            // become negative, and not if the base equals SSK_TAV. A base of 900 with 200 in EKKAZ
            // becomes 700 and 200.
            const bool hasExtra =
                record.base > Amount(row, u"EKKAZ") && record.base != Amount(payroll_.queries.Glob(), u"SSK_TAV");
            record.extra = hasExtra ? Amount(row, u"EKKAZ") : 0;
        }
        // This must precede the subtraction, so that the base keeps the whole amount if extras
        // aren't shown.
        if (!options_.showsExtraSeparately) record.extra = 0;
        record.base -= record.extra;
        return record;
    }

    // Takes the month from the payroll's calculation instead of KARTXRAP, but fills the same
    // record as ReadMonthOfCard.
    vizite_ay_record CurrentMonth() {
        const QString employee = Text(card_, u"SICILNO");
        const puantaj_record Pj = payroll_.Of(employee);
        vizite_ay_record record{.month = payroll_.month.Employee(employee),
                                .days = int(RoundHalfEven(Pj.ssk_norm_gun + Pj.ssk_izin_gun)),
                                .leaveDays = int(RoundHalfEven(Pj.ssk_izin_gun))};
        if (TK5510M80::DoGetIsVersionOK(payroll_.month.year, payroll_.month.month)) {
            const double bonus = Pj.ssk_isvr_ikramiye_hes;
            // Shown separately, ssk_isci_taban_fark moves from the bonus to the base: a wage of
            // 600, a bonus of 200 and a difference of 50 give 650 and 150. The sum stays 800. A
            // bonus below the difference leaves no extra.
            record.base = Pj.ssk_isvr_ucret_hes + (options_.showsExtraSeparately ? Pj.ssk_isci_taban_fark : bonus);
            if (options_.showsExtraSeparately) record.extra = std::max(bonus - Pj.ssk_isci_taban_fark, 0.0);
        } else {
            record.base = Pj.ssk_isvr_mat_hes;
            // The part above normal_kazanc is the extra: 1000 with 800 normal gives 800 and 200.
            // If normal_kazanc isn't positive, everything stays in the base.
            if (options_.showsExtraSeparately && Pj.normal_kazanc > 0)
                record.extra = std::max(Pj.ssk_isvr_mat_hes - Pj.normal_kazanc, 0.0);
            record.base -= record.extra;
        }
        return record;
    }

    // Queries the movements once and goes through them again for each month. They are sorted by
    // entry date, so lastPremiumDate_ ends up reflecting the latest movement within the months.
    void CollectEntryExitTexts() {
        TXQuery movements(nullptr);
        movements.RecSQL(
            Sql(u"SELECT G.* FROM TBLGIRCIK G JOIN (SELECT ISYERI, SICILNO FROM TBLSICIL WHERE %1) E "
                "ON E.ISYERI = G.ISYERI AND E.SICILNO = G.SICILNO ORDER BY G.GIRISTAR",
                PersonCondition()));
        for (vizite_ay_record& each : months_) {
            QStringList texts;
            movements.First();
            for (const TXQuery& row : Rows(movements)) {
                // The query can return several cards of the person, but a record belongs to one
                // company and number.
                if (Text(row, u"ISYERI") != each.month.company || Text(row, u"SICILNO") != each.month.employee)
                    continue;
                if (each.month.Contains(DateOf(row, u"GIRISTAR"))) {
                    texts += u'(' + DateText(row, u"GIRISTAR") + u" Grş)"_s;
                    // A new entry cancels an earlier exit. Entry is tested before exit, so an
                    // employment that starts and ends in the same month still leaves its exit
                    // date.
                    lastPremiumDate_ = 0;
                }
                if (each.month.Contains(DateOf(row, u"CIKISTAR"))) {
                    texts += u'(' + DateText(row, u"CIKISTAR") + u" Çkş)"_s;
                    lastPremiumDate_ = DateOf(row, u"CIKISTAR");
                }
            }
            each.movements = texts.join(u',');
        }
    }

    // Walks back from the newest month and stops before the one that would exceed the limit;
    // months are never split. With a limit of 90, the days 30, 25, 30, 20 keep the last three, 75
    // in total. Once the limit is reached exactly, older months with 0 days are dropped too.
    void KeepRecentMonths(int limit) {
        auto first = months_.end();
        for (int days = 0; first != months_.begin() && days < limit && days + (first - 1)->days <= limit;)
            days += (--first)->days;
        months_.erase(months_.begin(), first);
    }

    void AddMonth(FormPage page, const vizite_ay_record& record, const QString& number) const {
        const auto add = [&](const QString& name, const QString& value) { page.Add(name + number, value); };
        const QString days = QString::number(record.days), month = QString::number(record.month.month);
        add(u"yil"_s, QString::number(record.month.year));
        // These papers have no amounts. InsuredPaper continues below with fields of its own.
        if (options_.paper != InsuredPaper) {
            const QString gap = record.month.Number() == payroll_.month.Number() ? QString() : u" "_s;
            add(u"s"_s, number);
            add(u"ay"_s, options_.showsAllMonths ? GetRaporText(record.month.month) : month);
            add(u"pgun"_s, options_.showsAllMonths ? days + gap + record.movements : days);
            return;
        }
        add(u"ay"_s, month);
        add(u"gun"_s, days);
        if (!record.movements.isEmpty()) add(u"EKPRIM"_s, record.movements);
        if (!options_.showsAmounts) return;
        // Ledger cards store amounts from before 2005 in the new currency, but they are printed in the old one.
        constexpr double oldLiras = 1'000'000;
        const bool isOld = record.month.year < 2005;
        const auto field = [&](double amount) {
            // 350.25 is printed as 350250000, without decimals. The amount in words uses the same
            // factor, so both agree.
            return isOld ? FormatAmountField(AmountWidth, 0, false, amount * oldLiras)
                         : PaddedAmount(AmountWidth, amount);
        };
        add(u"ucret"_s, field(record.base));
        add(u"yucret"_s,
            isOld ? NumberInWordsWithCurrency(record.base * oldLiras) : AmountToTurkishWords(RoundAmount(record.base)));
        add(u"EKODE"_s, field(record.extra));
    }

    const TDataSet& card_;
    const PremiumMonthOptions& options_;
    CompanyPayroll payroll_;
    std::vector<vizite_ay_record> months_;
    int leaveDays_ = 0;
    TDateTime lastPremiumDate_ = 0;
};

}  // namespace

// Returns the premium days of the months written on the page, without those that were dropped.
int AddPremiumMonths(FormPage page, const TDataSet& card, const PremiumMonthOptions& options) {
    return PremiumMonths(card, options).AddTo(page);
}
