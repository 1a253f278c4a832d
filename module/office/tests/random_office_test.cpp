// An office whose months are made up at random: hires, exits, raises, overtime, leave, allowances, debts. All outputs
// must agree with program 24, and program 24 with the law. RANDOM_OFFICE_SEED makes up other months, and
// RANDOM_OFFICE_MONTHS sets their number. RANDOM_OFFICE_TELLS prints what is done. To reduce a failure to the few steps
// that it needs, RANDOM_OFFICE_WITHOUT=3,5/11,parts leaves out employee 3, what happens to employee 5 in November, and
// months in parts.

#include <gtest/gtest.h>

#include <QRandomGenerator>

#include "framework/data/sql.h"
#include "module/office/tests/law.h"
#include "module/office/tests/office.h"

namespace {

// A variable that is set but isn't a number gives 0 and not the default.
int ReadVariableOr(const char* variable, int defaultValue) {
    return qEnvironmentVariableIsSet(variable) ? qEnvironmentVariableIntValue(variable) : defaultValue;
}

// Writes a decimal comma without thousands separators: 1234.5 becomes "1234,50".
QString AsTyped(double amount) { return QString::number(amount, 'f', 2).replace(u'.', u','); }
// Day and month are padded to two digits, so 5 March 2024 becomes "05032024".
QString AsTyped(YearMonth month, int day) {
    return u"%1%2%3"_s.arg(day, 2, 10, QChar(u'0')).arg(month.month, 2, 10, QChar(u'0')).arg(month.year);
}

// The order matters: Enter picks the text for the employee's card by this number. Usual must stay
// first, since CreatePerson turns its surplus draws into 0.
enum Kind {
    Usual,
    Retired,
    Apprentice,
    Foreigner,
    Disabled,
    FivePoints,
    Young,
    NewlyHired,
    Researcher,
    InTechnologyZone,
    Miner,
    KindCount
};
// The wages in Enter and the texts in WageOf are indexed by this order, and Monthly must stay
// first as the most likely choice.
enum Pay { Monthly, Daily, Hourly, Net, Minimum, Dollars, PayCount };

// What the test expects of one employee's month. The defaults describe a full month, which counts
// 30 days whatever its length. Repayments of a debt aren't part of the deductions here, because
// ExpectLegalAmounts works them out.
struct Work {
    double wage = 0, days = 30, overtime = 0, bonus = 0, deductions = 0;
    double missingPay = 0;     // what the month's first part paid too little, after a raise
    bool hasUsualDays = true;  // no days were entered by hand
};

// The same constants are typed into the program by SetUp and expected by Gross, so both sides
// change together.
constexpr double ChildAllowance = 450, DailyFare = 55;

// The test's own account of an employee, kept beside the program's. Each deed changes both, and
// ExpectLegalAmounts compares them.
struct Person {
    QString number;
    Kind kind = Usual;
    Pay pay = Monthly;
    int disabilityDegree = 0;
    int children = 0;
    double wage = 0, debt = 0, instalment = 0,
           repaymentPercent = 0;  // last two: monthly repayment, as an amount or in percent
    double dollars = 0;
    bool isInUnion = false, hasFares = false, savesForPension = false;
    // A year of 0 means that the employee hasn't been hired yet or hasn't left.
    YearMonth entry{}, exit{};
    int entryDay = 1, taxedIn = 0;
    // An entry is made when the employee lives through a month, and its presence decides whether
    // he must be paid.
    QMap<int, Work> worked;  // by the month's number
    // Starts again with each year, apart from the mark "excess", and also takes in the amounts of
    // difference payrolls.
    Figures year;            // the year's sums

    // The months of entry and exit both belong to the employment.
    bool IsIn(YearMonth month) const { return entry.year != 0 && entry <= month && (exit.year == 0 || month <= exit); }
    // An hourly wage counts 7.5 hours a day, so 30 days make the 225 hours that Gross divides a
    // monthly wage by. A monthly wage of 30000 gives 20000 for 20 days.
    double WageForDays(const Work& work) const {
        return work.days * (pay == Hourly  ? work.wage * 7.5
                            : pay == Daily ? work.wage
                                           : work.wage / 30) -
               work.missingPay;
    }
    // Overtime is paid at one and a half times the hourly wage. A monthly wage of 22500 is 100 an
    // hour, so 10 hours add 1500. Children count per month, fares per paid day.
    double Gross(const Work& work) const {
        const double hourly = pay == Hourly ? work.wage : pay == Daily ? work.wage / 7.5 : work.wage / 225;
        return WageForDays(work) + hourly * 1.5 * work.overtime + work.bonus + children * ChildAllowance +
               hasFares * work.days * DailyFare;
    }
    // The union dues of a month are one day's wage.
    double Dues(const Work& work) const { return isInUnion ? WageForDays(work) / work.days : 0; }
};

// Plays the office month by month. A deed is typed into the program and recorded in the Person at
// the same time; when the month is closed, what the program paid is compared with what the record
// and the law demand.
class RandomOffice : public Office {
public:
    explicit RandomOffice(int seed, YearMonth first)
        : Office(first, first), seed_(seed), first_(first), month_(first) {}

    void PassMonths(int months) {
        Log(u"Seed %1"_s.arg(seed_));
        SetUp();
        // The employees are only made up here. LiveThroughMonth hires them, some of them in later
        // months.
        for (int i = 1; i <= 7; ++i) people_.push_back(CreatePerson(i));
        // Stops after the first month with a failure, since its wrong sums would carry over into
        // the months that follow.
        for (int i = 0; i < months && month_.year < 2027 && !testing::Test::HasFailure();
             ++i, month_ = month_.Shifted(1)) {
            SCOPED_TRACE(month_.Caption().toStdString());
            Log(month_.Caption());
            PassMonth();
        }
    }

    // Prints a step in the form in which it can be copied into a test of fixed steps.
    void Do(const Step& step) override {
        Log(u"    {%1, %2}"_s.arg(step.program).arg(step.actions));
        Office::Do(step);
    }

private:
    void SetUp() {
        SetUpCompany();
        Do({13, u"YEDEK11=01012021; F5"_s});  // the employer's incentives count leave, too
        // Must come before the codes are copied from AYLIK, so that the copies pay the allowance
        // too. Gross expects it for everybody with children.
        Do({21, u"HesapKodu=AYLIK; YarSiraNo=3; YarIsci=%1; YarSgkMuafOran=0; F5"_s.arg(ChildAllowance)});
        Do({136, u"HesKod=AYLIK; HedefHesKod=YOL; Tamam"_s, u"tamamlandı"_s});
        // The fare is added to YOL after the copy, so AYLIK and the codes copied from it later
        // don't pay it.
        Do({21, u"HesapKodu=YOL; YarSiraNo=1; YarIsci=%1; YarGunHes=S; F5"_s.arg(DailyFare)});
        // Days of researchers and days underground are marked as such in wage codes of their own.
        for (const auto& [code, kind, isTaxed] :
             {std::tuple{u"ARGE"_s, u"A"_s, u"E"_s}, {u"MADEN"_s, u"E"_s, u"H"_s}}) {
            Do({136, u"HesKod=AYLIK; HedefHesKod=%1; Tamam"_s.arg(code), u"tamamlandı"_s});
            ExecuteSql(Sql(u"UPDATE HESAPDET SET MADEN = %1, GV = %2 WHERE HESAPKODU = %3 AND TIP = 1 AND SIRA_NO < 5",
                           kind, isTaxed, code));
        }
        // Dues expects one day's wage a month for members of this union.
        Do({18, u"SendikaKod=1; Adi=SENDİKA; Carpan=1; MatTur=1; F5"_s});
        // Enter refers to this pension company by its code A.
        Do({262, u"kodu=A; ismi=EMEKLİLİK A.Ş.; UCRETODEMEGUNU=30; F5"_s});
    }

    // Depends on nothing but the month, so the rate is the same whenever it is asked for. It lies
    // between 20 and 32.25: a remainder of 7 gives 21.75.
    double DollarRate() const { return 20 + month_.Number() % 50 / 4.; }
    // Enters the month's rate and updates the wage in lira, rounded to cents: 2000 dollars at
    // 21.75 are 43500.
    void PayDollars() {
        Do({130, u"Doviz_Cinsi=1; Kur=%1; RaporBtn1"_s.arg(AsTyped(DollarRate()))});
        for (Person& person : people_)
            if (IsHere(person) && person.pay == Dollars)
                person.wage = std::round(person.dollars * DollarRate() * 100) / 100;
    }
    bool IsHere(const Person& person) const { return person.IsIn(month_); }

    // The order is that of a real month: rates and minimum wages first, then perhaps a first part,
    // then the events, the difference payroll that raises call for, and the closing. Every later
    // step relies on wages and days that the earlier ones have set.
    void PassMonth() {
        owesRaise_ = false;
        if (std::ranges::any_of(people_, [this](const Person& p) { return IsHere(p) && p.pay == Dollars; }))
            PayDollars();
        // IsBelowMinimumWage also lifts the recorded wage, so the step types the new one.
        for (Person& person : people_)
            if (IsHere(person) && IsBelowMinimumWage(person))
                Do({206, u"sicil_no=%1; UCRETI=%2; F5"_s.arg(person.number, AsTyped(person.wage))});
        // Comes before the events, because LiveThroughMonth limits them to what the first part has
        // left open.
        PayFirstPartAtRandom();
        for (Person& person : people_) LiveThroughMonth(person);
        // Runs once for all leave that was entered, and clears the flag for the next month.
        if (std::exchange(hasNewLeave_, false)) Do({195, u"RaporBtn1"_s});
        // With nobody employed there is nothing to pay, so the office just moves on to the next
        // month.
        if (std::ranges::any_of(people_, [this](const Person& person) { return IsHere(person); })) {
            PayRaisesForMonthBefore();
            const Payroll paid = Finish();
            for (Person& person : people_) ExpectLegalAmounts(person, paid);
        } else
            Do(MonthTransfer);
    }

    static void Log(const QString& deed) {
        if (qEnvironmentVariableIsSet("RANDOM_OFFICE_TELLS")) std::fprintf(stderr, "%s\n", qPrintable(deed));
    }

    // Each employee and month has random numbers of its own, so that the same things happen when other employees are
    // left out.
    QRandomGenerator Dice(int person, int month) const {
        // The three numbers fix the whole sequence, and a second call begins it anew. Other uses
        // shift them to get dice of their own: month 0 makes up a person, a negative month sets
        // the first part's days, a person number above 100 gives late events, and Happens passes a
        // letter's code.
        const quint32 numbers[] = {quint32(seed_), quint32(person), quint32(month)};
        return QRandomGenerator(numbers, 3);
    }
    bool IsLeftOut(const QString& deed) const {
        // Read once, and entries must match exactly, so spaces behind the commas would keep them
        // from matching.
        static const QStringList without = qEnvironmentVariable("RANDOM_OFFICE_WITHOUT").split(u',');
        return without.contains(deed);
    }

    Person CreatePerson(int number) {
        QRandomGenerator dice = Dice(number, 0);
        Person person{.number = QString::number(number)};
        // Draws below 3 all become Usual: of 14 equally likely values, 4 give Usual and one gives
        // each other kind. In the next line, Monthly gets 3 of 8 in the same way.
        person.kind = Kind(std::max(0, dice.bounded(int(KindCount) + 3) - 3));
        person.pay = Pay(std::max(0, dice.bounded(int(PayCount) + 2) - 2));
        person.disabilityDegree = person.kind == Disabled ? dice.bounded(1, 4) : 0;
        // An agreed net and an apprentice's pay are kept without children, dues or fares.
        if (person.pay == Net || person.kind == Apprentice) return person;
        person.children = IsLeftOut(u"children"_s) ? 0 : std::max(0, dice.bounded(5) - 2);
        // The die is thrown before the question whether the union is left out, so that the draw
        // for the fares stays the same.
        person.isInUnion = dice.bounded(4) == 0 && !IsLeftOut(u"union"_s);
        // Fares need the wage code YOL, while researchers and miners already have another code on
        // their cards.
        person.hasFares = person.kind == Usual && dice.bounded(2) == 0 && !IsLeftOut(u"fares"_s);
        return person;
    }

    // Can be left out for good, as "parts", or for one month, as "parts/11". The dice are chosen
    // by the first letter, so names that begin alike would share their draws.
    bool Happens(const char* what, int oneIn) const {
        return !IsLeftOut(QString::fromLatin1(what)) &&
               !IsLeftOut(QLatin1StringView(what) + u'/' + QString::number(month_.month)) &&
               Dice(what[0], month_.Number()).bounded(oneIn) == 0;
    }

    // Between 8 and 15 days. Raise asks again later in the month and must get the same number,
    // which fresh dice from the same numbers ensure.
    int DaysOfFirstPart(const Person& person) const {
        return Dice(person.number.toInt(), -month_.Number()).bounded(8, 16);
    }
    // In some months, pays the first days before the others, as a part of the month.
    void PayFirstPartAtRandom() {
        // Both are reset before the early return, so that a month without parts doesn't use the
        // last one's payments.
        hasFirstPart_ = false;
        firstPart_.clear();
        if (!IsHere(people_[0]) || !Happens("parts", 5)) return;
        // The days are split over two items and the third is cleared: for 12 days, 9 go into item
        // 1 and 3 into item 2.
        for (const Person& person : people_)
            if (IsHere(person) && person.pay == Monthly && person.entry != month_ && person.exit != month_)
                Office::Do(
                    {24,
                     u"SicNo=%1; sira_no=1; deger=%2; sira_no=2; deger=3; sira_no=3; deger=0; F5"_s.arg(person.number)
                         .arg(DaysOfFirstPart(person) - 3),
                     u"^$|"_s + MissingDays});
        RunMonthlyCommands();
        // Kept because ExpectLegalAmounts must not let a debt take money that was already paid out
        // here.
        firstPart_ = PayPartOfMonth();
        hasFirstPart_ = true;
    }

    // Pays this month's raises for the month before as well, by a difference payroll.
    void PayRaisesForMonthBefore() {
        const YearMonth before = month_.Shifted(-1);
        // Raises are paid back at most once for a month and not across the turn of the year, so
        // the amounts belong to the year whose sums they are added to.
        if (!owesRaise_ || before.year != month_.year || monthOfPaidRaises_ == before) return;
        owesRaise_ = false;
        const Payroll paid = PayDifference(before);
        monthOfPaidRaises_ = before;
        for (Person& person : people_) {
            if (!person.worked.contains(before.Number()) || !paid.contains(person.number)) continue;
            Work& work = person.worked[before.Number()];
            // The gross before the record is changed; the difference payroll must pay what the
            // change adds. A raise from 30000 to 33000 for a full month gives 3000.
            const double was = person.Gross(work);
            // Keeps the higher of the two wages, since one in dollars may have fallen with the
            // rate.
            if (person.pay != Net) work.wage = std::max(work.wage, person.wage);
            // The difference payroll also makes up for days that a first part paid at the old
            // wage.
            work.missingPay = 0;
            // The year's sums must include the difference, because the tax of the months that
            // follow builds on them.
            person.year += paid[person.number];
            EXPECT_NEAR(double(paid[person.number][u"gross"_s]) / 100, person.Gross(work) - was, 0.08)
                << "difference of " << person.number.toStdString();
        }
    }

    // Each command is run only if somebody needs it. Settle calls this again after a month was
    // reopened, so that contributions and repayments follow the changed pay.
    void RunMonthlyCommands() {
        if (std::ranges::any_of(people_, [this](const Person& p) { return IsHere(p) && p.hasFares; }))
            Do({124, u"heskod=YOL; kyks=1; kykno=1; SskGun; RaporBtn1"_s});
        if (std::ranges::any_of(people_, [this](const Person& p) { return IsHere(p) && p.savesForPension; }))
            Do({263, u"DnemselKatkPaylarnOlutur1; kesno=6; TamamBtn"_s});
        // For an employee who leaves, the debts take all that the pension contributions leave, so they come last.
        if (std::ranges::any_of(people_, [this](const Person& p) { return IsHere(p) && p.debt > 0; }))
            Do({124, u"kyks=2; kykno=2; cbBorcTakip; RaporBtn1"_s});
    }
    Payroll Settle() {
        RunMonthlyCommands();
        return FinishMonth();
    }

    // Returns the payroll that counts in the end. In about one month in four it is opened again
    // after closing, which must leave program 24 with the same figures; after late events, the
    // month is settled anew.
    Payroll Finish() {
        Payroll paid = Settle();
        if (!Happens("reopened", 4)) return paid;
        OpenAgain(paid);
        if (!hasFirstPart_) ExpectAgreement("program 24 once more", Shown(24, month_), paid);
        for (Person& person : people_)
            if (!IsLeftOut(u"again"_s)) EnterLateEvent(person);
        return Settle();
    }
    // Enters something that happened in the month, but is known only after the month was closed.
    void EnterLateEvent(Person& person) {
        QRandomGenerator dice = Dice(person.number.toInt() + 100, month_.Number());
        const int day = dice.bounded(1, month_.Days() + 1);
        if (!IsHere(person) || person.exit.year != 0) return;
        Work& work = WorkOf(person);
        // Employees 3 and 6 get a bonus, which replaces the one they may have had. Others may
        // leave, but only with a month that has no absence and isn't their first, so that the days
        // can be counted from the exit alone.
        if (person.number.toInt() % 3 == 0)
            Bonus(person, work, 1234);
        else if (!hasFirstPart_ && work.hasUsualDays && person.entry != month_ && dice.bounded(4) == 0 &&
                 !IsLeftOut(u"late"_s))
            LeaveCompany(person, work, day);
    }
    // A complete month counts 30 days, even a February of 28. A part counts its calendar days, at
    // most 30, so 27 days of February remain 27.
    double DaysOf(int days) const { return days == month_.Days() ? 30 : std::min(30, days); }
    // Counts the first day too: entry on the 17th of a month with 31 days gives 15.
    double DaysFrom(int day) const { return DaysOf(month_.Days() - day + 1); }

    void LiveThroughMonth(Person& person) {
        if (IsLeftOut(person.number)) return;
        QRandomGenerator dice = Dice(person.number.toInt(), month_.Number());
        const bool isNew = person.entry.year == 0;
        // Employees 1 to 4 are hired at once; each of the others has a chance of one in three
        // every month until he is.
        if (isNew && (person.number.toInt() > 4 && dice.bounded(3) > 0)) return;
        if (isNew) Enter(person, dice);
        if (!IsHere(person)) return;
        Work& work = person.worked[month_.Number()];
        // The month keeps its own wage, because PayRaisesForMonthBefore needs it after the
        // employee's wage has changed.
        work.wage = person.wage;
        if (person.entry == month_) work.days = DaysFrom(person.entryDay);
        const int deed = dice.bounded(13);
        // Whoever is left out for this month is still employed and paid, just without an event.
        // The same holds for a first month that begins after the 1st, whose days are already
        // reduced.
        if (IsLeftOut(person.number + u'/' + QString::number(month_.month)) || (isNew && person.entryDay > 1)) return;
        // The month's first part has paid employees with a monthly wage for fifteen days at most, and the others for
        // the whole month. So only the former can still be ill, get a raise or leave.
        if (hasFirstPart_ && deed > 1) {
            if (person.pay != Monthly || isNew) return;
            // Illness starts on the 16th, behind the fifteen days that the first part can cover at
            // most.
            if (deed == 2) return BeIll(person, work, 16, dice.bounded(2, 10));
            if (deed == 3 && !person.isInUnion) return Raise(person, work, 1 + dice.bounded(1, 40) / 100.0);
            if (deed == 4) return LeaveCompany(person, work, dice.bounded(16, month_.Days() + 1));
            return;
        }
        // Four of the thirteen values do nothing, so that some months stay ordinary.
        switch (deed) {
            case 0: return Overtime(person, work, dice.bounded(1, 30));
            case 1: return Bonus(person, work, dice.bounded(1000, 60000));
            case 2: return Deduct(person, work, 1, dice.bounded(500, 4000));
            case 3: return Deduct(person, work, 2, dice.bounded(500, 3000));
            // The latest start is the 14th and the longest illness 9 days, so it ends within the
            // month. Leave below stays within it too.
            case 4: return BeIll(person, work, dice.bounded(1, 15), dice.bounded(2, 10));
            case 5: return Raise(person, work, 1 + dice.bounded(1, 40) / 100.0);
            case 6: return LeaveCompany(person, work, dice.bounded(1, month_.Days() + 1));
            case 7: return Rest(person, work, dice.bounded(1, 15), dice.bounded(2, 12));
            // A percentage of 0 or less means that the debt is repaid by a fixed instalment.
            case 8: return Borrow(person, dice.bounded(1000, 5000), dice.bounded(300, 1000), dice.bounded(-25, 25));
            default: return;
        }
    }

    // Makes up the contract in the month of entry and types it in. Wages depend on that month's
    // minimum wage, so they can't be drawn earlier.
    void Enter(Person& person, QRandomGenerator& dice) {
        const Law law = Law::Of(month_);
        person.entry = month_;
        // One in three starts between the 2nd and the 27th, the others on the 1st.
        person.entryDay = dice.bounded(3) == 0 ? dice.bounded(2, 28) : 1;
        const double monthly =
            person.pay == Minimum ? law.minimumWage : std::round(law.minimumWage * (1.05 + 5 * dice.generateDouble()));
        // In the order of Pay: the monthly wage is divided by 30 days or 225 hours and rounded to
        // cents, as it is typed.
        const double wages[PayCount] = {
            monthly, std::round(monthly / 30 * 100) / 100, std::round(monthly / 225 * 100) / 100, monthly, monthly,
            monthly};
        person.wage = wages[person.pay];
        // Whole dollars worth about two and a half minimum wages at this month's rate.
        person.dollars = std::round(2.5 * law.minimumWage / DollarRate());
        // In the order of Kind. The two periods of support, 6 and 12 months, are the ones that
        // ExpectLegalAmounts expects.
        static const QString cards[KindCount] = {
            u""_s,
            u"ssk_durum_cb=E; SSKBelge=02; "_s,
            u"ssk_durum_cb=C; SSKBelge=07; "_s,
            u"ssk_durum_cb=Y; "_s,
            u"Sakatlik=%1; Inddil_cb; "_s,
            u"sskkanun=05510; DBCBK5763M24; "_s,
            u"sskkanun=06111; DBCBK6111GM10; DBCBK6111GM10_TARIH=%2; DBCBK6111GM10_SURE=6; "_s,
            u"sskkanun=27103; DBCBK4447GM19; DBCBK4447GM19_TARIH=%2; DBCBK4447GM19_SURE=12; "_s,
            u"hesap_kodu=ARGE; rbtnArgeTipi=1; DBNArgeMuafOran=95; "
            "ARGE_DAMGAMUAF_ORAN=100; "_s,
            u"hesap_kodu=ARGE; DBNArgeMuafOran=100; ARGE_DAMGAMUAF_ORAN=100; "_s,
            u"hesap_kodu=MADEN; "_s};
        QString card = cards[person.kind];
        // Uses replace and not arg, since most of these texts have no placeholder.
        card.replace(u"%1"_s, QString::number(person.disabilityDegree)).replace(u"%2"_s, AsTyped(month_, 1));
        if (person.children > 0) card += u"cocuk_adedi=%1; "_s.arg(person.children);
        if (person.isInUnion) card += u"sendika=1; "_s;
        if (person.hasFares) card += u"hesap_kodu=YOL; "_s;
        Hire(person.number, card + u"giris_tar="_s + AsTyped(month_, person.entryDay), WageOf(person));
        // PassMonth has asked for dollar wages before this employee was hired, so his rate and
        // wage in lira are set here.
        if (person.pay == Dollars) PayDollars();
        if (dice.bounded(5) == 0 && !IsLeftOut(u"pension"_s)) {
            person.savesForPension = true;
            // The contribution is 3 percent, which ExpectLegalAmounts takes from the declared
            // base.
            Do({263, u"SicilNo=%1; bastarih=%2; katkitipi=0; degeri=3; sigortasirketi=A; F5"_s.arg(
                         person.number, AsTyped(month_, 1))});
        }
    }
    static QString WageOf(const Person& person) {
        static const QString pay[PayCount] = {u"UCRETI=%1"_s,
                                              u"UCRET_NEVI=1; UCRETI=%1"_s,
                                              u"UCRET_NEVI=2; UCRETI=%1"_s,
                                              u"Netucret; nettenanlas; net=%1; tamambtn"_s,
                                              u"UCRETI=%1; ASGARI_UCRETLI"_s,
                                              u"DOVIZ_CINSI=1; DOVIZ_MAAS=%1"_s};
        return pay[person.pay].arg(AsTyped(person.pay == Dollars ? person.dollars : person.wage));
    }
    // Also raises the wage to the minimum when it returns true. The minimum is rounded up to
    // cents, so that 225 hours or 30 days don't fall below it: 20000 / 225 becomes 88.89. An
    // agreed net is left as it is.
    bool IsBelowMinimumWage(Person& person) const {
        const double units = person.pay == Daily ? 30 : person.pay == Hourly ? 225 : 1;
        const double least = std::ceil(Law::Of(month_).minimumWage / units * 100) / 100;
        if (person.pay == Net || person.wage >= least) return false;
        person.wage = least;
        return true;
    }
    void Borrow(Person& person, int amount, int instalment, int repaymentPercent) {
        // An instalment stays recorded after the debt is repaid, so each employee borrows once at
        // most. Other deductions of the month rule out a debt as well.
        if (person.instalment > 0 || WorkOf(person).deductions > 0) return;
        // A repayment in percent is tried only without pension contributions, since those are deducted after it.
        if (repaymentPercent > 0 && !person.savesForPension) {
            person.repaymentPercent = repaymentPercent;
            // A larger debt keeps a repayment in percent going for several months.
            amount *= 10;
        }
        Do({224,
            u"EDT_Sicil=%1; EDT_Kesinti=2; EDT_BorcTarih=%2; EDT_OdemeYil=%3; EDT_OdemeAy=%4; EDT_Oncelik=1; "
            "CBX_OdemeTipi=%7; EDT_TopBorc=%5; EDT_OranTutar=%6; F5"_s.arg(person.number)
                .arg(u"01.%1.%2"_s.arg(month_.month, 2, 10, QChar(u'0')).arg(month_.year))
                .arg(month_.year)
                .arg(month_.month)
                .arg(amount)
                .arg(person.repaymentPercent > 0 ? person.repaymentPercent : instalment)
                .arg(person.repaymentPercent > 0 ? u"O"_s : u"T"_s)});
        person.debt = amount;
        person.instalment = instalment;
    }
    Work& WorkOf(Person& person) { return person.worked[month_.Number()]; }

    // The value replaces what was typed before, so it is assigned and not added. An agreed net is
    // left without events that change the gross, here and in the methods below.
    void Overtime(Person& person, Work& work, int hours) {
        if (person.pay == Net) return;
        Do({24, u"SicNo=%1; sira_no=5; deger=%2; F5"_s.arg(person.number).arg(hours)});
        work.overtime = hours;
    }
    void Bonus(Person& person, Work& work, int amount) {
        if (person.pay == Net) return;
        Do({24, u"SicNo=%1; KYKM_tur=1; sira_no=5; deger=%2; F5"_s.arg(person.number).arg(amount)});
        work.bonus = amount;
    }
    void Deduct(Person& person, Work& work, int item, int amount) {
        // Debts are deducted through item 2, so nothing else may be entered there while one is
        // open.
        if (item == 2 && person.debt > 0) return;
        Do({24, u"SicNo=%1; KYKM_tur=2; sira_no=%2; deger=%3; F5"_s.arg(person.number).arg(item).arg(amount)});
        work.deductions += amount;
    }
    void Raise(Person& person, Work& work, double factor) {
        // These wages follow from an agreement, the law or the rate, and not from a raise.
        if (person.pay == Net || person.pay == Minimum || person.pay == Dollars) return;
        const double was = work.wage;
        work.wage = person.wage = std::round(person.wage * factor * 100) / 100;
        // The first part was paid at the old wage. With 12 days and a raise from 30000 to 33000,
        // 12 * 3000 / 30 = 1200 are missing.
        if (hasFirstPart_) work.missingPay = DaysOfFirstPart(person) * (work.wage - was) / 30;
        Do({206, u"sicil_no=%1; UCRETI=%2; F5"_s.arg(person.number, AsTyped(person.wage))});
        // Above the premium ceiling a difference payroll would have nothing to declare, so the raise is then not paid
        // for the month before.
        const Work before = person.worked.value(month_.Number() - 1);
        // One flag serves the whole office: a single raise that qualifies causes the difference
        // payroll. A month without a record has a wage of 0 and so doesn't qualify.
        owesRaise_ |= before.days == 30 && before.wage > 0 && Happens("back", 2) &&
                      person.Gross(before) * factor < Law::Of(month_).ceiling * 0.7;
    }
    void BeIll(Person& person, Work& work, int from, int days) {
        if (person.pay == Net) return;
        Do({194, u"SicilNo=%1; neden=E; BasTar=%2; Bittar=%3; NedenKod=01; F5"_s.arg(
                     person.number, AsTyped(month_, from), AsTyped(month_, from + days))});
        // The end date isn't part of the illness. Five days off leave 26 in a month of 31 days and
        // 23 in a February of 28.
        work.days = month_.Days() - days;
        work.hasUsualDays = false;
        const double worked = ReadNumber(Sql(u"SELECT DEGER FROM PUANTAJ WHERE %1 AND TIP = 1 AND SIRA_NO = 1",
                                             CompanyMonth::Current().Employee(person.number).Condition()));
        // The entered days are lowered by what is missing from 30, not by the days of illness: 4
        // for the 26 days above, 7 for the 23. Hourly wages are entered in hours. Item 6 takes the
        // days of illness themselves.
        Do({24, u"SicNo=%1; sira_no=1; deger=%2; sira_no=6; deger=%3; F5"_s.arg(
                    person.number, AsTyped(worked - (30 - work.days) * (person.pay == Hourly ? 7.5 : 1)),
                    QString::number(days))});
    }
    void Rest(Person& person, Work& work, int from, int days) {
        if (person.kind == Miner || person.kind == InTechnologyZone) return;  // their leave is another kind of pay
        Do({194, u"SicilNo=%1; BasTar=%2; Bittar=%3; F5"_s.arg(person.number, AsTyped(month_, from),
                                                               AsTyped(month_, from + days))});
        // Leave is paid like work, so the days remain. The mark just keeps a late exit from being
        // entered on top.
        work.hasUsualDays = false;
        hasNewLeave_ = true;
    }
    void LeaveCompany(Person& person, Work& work, int day) {
        // For a debt repaid in percent, the program may show a message about it, so the pattern
        // accepts that or none.
        Do({192,
            u"sicilno=%1; giris_tar=%2; cikis_tar=%3; Ayrilis_kodu=04; F5"_s.arg(
                person.number, AsTyped(person.entry, person.entryDay), AsTyped(month_, day)),
            person.repaymentPercent > 0 ? u"^$|oranla kesilen borcunun"_s : QString()});
        person.exit = month_;
        // The last day counts: an exit on the 20th gives 20 days, or 16 if the employee came on
        // the 5th of the same month.
        work.days = DaysOf(day - (person.entry == month_ ? person.entryDay : 1) + 1);
    }

    // Compares one employee's month with the law. It must run once a month and in order, because
    // it also lowers the debt and adds to the year's sums. Most formulas start from amounts the
    // program has paid, so that one wrong figure doesn't make all the later ones fail.
    void ExpectLegalAmounts(Person& person, Payroll paid) {
        const bool isPaid = person.worked.contains(month_.Number());
        EXPECT_EQ(paid.contains(person.number), isPaid) << person.number.toStdString();
        if (!isPaid || !paid.contains(person.number)) return;
        SCOPED_TRACE("employee " + person.number.toStdString());
        QString told = u"  employee "_s + person.number;
        for (const auto& [figure, cents] : paid[person.number].asKeyValueRange())
            if (cents != 0) told += u", %1 %2"_s.arg(figure, AsTyped(double(cents) / 100));
        Log(told);
        const Work& work = person.worked[month_.Number()];
        const Law law = Law::Of(month_);
        const auto of = [&](const char* figure) {
            return double(paid[person.number][QLatin1StringView(figure)]) / 100;
        };
        // Two cents may differ, as the program rounds its steps and these formulas don't.
        const auto expect = [&](const char* figure, double amount, double tolerance = 0.021) {
            EXPECT_NEAR(of(figure), amount, tolerance) << figure;
        };
        expect("days", work.days);
        // The pension contribution is cut to whole liras: 3 percent of 20002.50 is 600.075 and
        // becomes 600.
        const double others =
            work.deductions + person.Dues(work) + (person.savesForPension ? std::floor(0.03 * of("declared base")) : 0);
        const double left = of("gross") - of("premium") - of("tax") - of("stamp") - others;
        const double instalment =
            person.repaymentPercent == 0 ? person.instalment : person.repaymentPercent / 100 * left;
        // An employee who leaves owes the whole remaining debt at once.
        const double due = person.exit == month_ ? person.debt : std::min(person.debt, instalment);
        // What the first part of the month has paid out can't be deducted any more.
        const double paidOut = double(firstPart_.value(person.number).value(u"net"_s)) / 100;
        // With 1000 due, 5000 left and 4600 already paid out, only 400 can be repaid.
        const double repaid = std::clamp(due, 0., std::max(0., left - paidOut));
        const double deductions = others + repaid;
        expect("deductions", deductions);
        // A repayment in percent is rounded to cents, so the debt is lowered by the amount that was really deducted.
        person.debt -= person.repaymentPercent == 0 ? repaid : of("deductions") - std::round(others * 100) / 100;
        // For an agreed net the program works out the gross itself, so the net is compared
        // instead, and only in a full month.
        if (person.pay != Net)
            expect("gross", person.Gross(work), 0.05);
        else if (work.days == 30)
            expect("net", work.wage - deductions);
        const double gross = of("gross");
        expect("net", gross - of("premium") - of("tax") - of("stamp") - deductions);
        // The stamp tax is due just on what exceeds the minimum wage.
        expect("stamp", std::max(0., Law::StampRate * (gross - law.minimumWage)));
        // Ends the checks for apprentices, so the premiums and the year's sums below don't concern
        // them.
        if (person.kind == Apprentice) return expect("tax", 0);

        // Both limits shrink with the days: 20 days have two thirds of the monthly amounts.
        const double ceiling = law.ceiling / 30 * work.days, floor = law.minimumWage / 30 * work.days;
        // Pay above the ceiling can raise the premium base of later months. The value is just a
        // mark, set below after this line has read it, so the month that exceeds the ceiling is
        // itself still compared.
        const double carried = std::max(0., double(person.year.value(u"excess"_s)) / 100);
        EXPECT_LE(of("premium base"), ceiling + 0.02);
        EXPECT_GE(of("declared base"), floor - 0.02);
        if (carried == 0) expect("premium base", std::min(gross, ceiling));
        if (gross > ceiling) person.year[u"excess"_s] = 1;
        const double base = of("premium base");
        expect("premium", base * (person.kind == Retired ? 0.075 : 0.15));
        // Depends on the month in which the office began, so the rate stays the same for the whole
        // run.
        const double accidents = first_.Number() < YearMonth{2024, 9}.Number() ? 0.02 : 0.0225;
        // Where an agreed net is below the minimum wage, the employer pays both premiums on the difference.
        const double employers = (person.kind == Retired ? 0.225 : law.employerRate) + accidents;
        // On a base of 15000 with 20000 declared, the employer pays his own rate on 20000 and the
        // employee's 15 percent on the 5000 between them.
        expect("employer",
               base * employers + (of("declared base") - base) * (employers + (person.kind == Retired ? 0.075 : 0.15)));
        // Is 0 in the month of entry, so six months of support are the values 0 to 5.
        const int supportedFor = month_.Number() - person.entry.Number();
        expect("remitted",
               person.kind == FivePoints                  ? of("declared base") * 0.05
               : person.kind == Young && supportedFor < 6 ? of("declared base") * (law.employerRate - 0.02 + accidents)
               : person.kind == NewlyHired && supportedFor < 12 ? floor * (law.employerRate + 0.15 + accidents)
                                                                : 0);
        // The share of the gross that is plain wage. With 30000 of 40000 it is 0.75, and for a
        // miner or in a technology zone the other quarter is taxed.
        const double forDays = person.pay == Net ? 1 : person.WageForDays(work) / gross;
        const double taxed = person.kind == InTechnologyZone || person.kind == Miner ? 1 - forDays : 1;
        // The tax base is compared only where the premium is shared in proportion to the pay. Above the ceiling the
        // whole premium counts for research. In a month in parts, each part shares out its own premium, and union dues
        // above its taxed pay lower no other tax.
        const bool isShared = carried == 0 && (hasFirstPart_ ? gross < ceiling && !person.isInUnion
                                                             : gross < ceiling || person.kind == Miner);
        // The premium is deducted before the taxed share is taken, while dues and the reduction
        // for a disability, which shrinks with the days, come off that share in full.
        if (taxed == 1 || isShared)
            expect("tax base", std::max(0., (gross - of("premium")) * taxed - person.Dues(work) -
                                                (person.disabilityDegree
                                                     ? law.disabilityReductions[size_t(person.disabilityDegree - 1)] *
                                                           work.days / 30
                                                     : 0)));

        Figures& year = person.year;
        // Must come before the month is added. The first payroll of a new year clears the sums but
        // keeps the mark for pay above the ceiling.
        if (std::exchange(person.taxedIn, month_.year) != month_.year) year = {{u"excess"_s, year.value(u"excess"_s)}};
        year += paid[person.number];
        // Some cents may differ, since the premium of a pensioner, a share of the pay and the gross of a net wage are
        // not rounded.
        EXPECT_NEAR(double(paid[person.number][u"year's tax base"_s]), double(year[u"tax base"_s]),
                    person.kind == Retired || taxed < 1 || person.pay == Net ? 5 : 0);
        // The minimum wage less the employee's premium of 15 percent: 17000 of 20000.
        const double exempt = law.minimumWage * 0.85;
        // In a month without taxed pay, the exempt minimum wage takes no place in the tax brackets.
        if (of("tax base") > 0) year[u"exempt"_s] += std::llround(exempt * 100);
        // The exemption climbs through the brackets by a sum of its own. Its tax for the month is
        // the tax on that sum less the tax on the sum without this month.
        const double exemptSoFar = double(year[u"exempt"_s]) / 100;
        const double exemptTax = law.Tax(exemptSoFar) - law.Tax(exemptSoFar - exempt);
        // The tax of a month is the difference between the tax on the year's base with and without
        // it: for a month of 20000 that brings the base to 100000, Tax(100000) - Tax(80000).
        const double tax = law.Tax(of("year's tax base")) - law.Tax(of("year's tax base") - of("tax base"));
        // A difference that is paid between two parts of the month is taxed between them, which this formula doesn't
        // cover.
        if (!hasFirstPart_ || monthOfPaidRaises_ != month_.Shifted(-1)) expect("tax", std::max(0., tax - exemptTax));
        const bool isResearcher = person.kind == Researcher || person.kind == InTechnologyZone;
        // The premium on a bonus of an earlier month is subtracted from pay other than research, so such months aren't
        // compared.
        if (gross < ceiling && carried == 0 && !person.isInUnion && !hasFirstPart_)
            expect("remitted tax", person.kind == Researcher ? of("tax") * forDays * 0.95 : 0);
        // The stamp tax is remitted for the wage of the days, not for overtime or a bonus.
        if (!hasFirstPart_) expect("remitted stamp", isResearcher ? of("stamp") * forDays : 0);
    }

    const int seed_;
    const YearMonth first_;
    YearMonth month_;
    // In the order of their numbers, so employee 1 is at index 0, and PayFirstPartAtRandom looks
    // at him to see whether the office has begun.
    std::vector<Person> people_;
    // Empty in a month without parts, so that nothing counts as paid out.
    Payroll firstPart_;
    bool hasFirstPart_ = false, hasNewLeave_ = false, owesRaise_ = false;
    // Keeps a month's raises from being paid back twice.
    YearMonth monthOfPaidRaises_{};
};

}  // namespace

TEST(RandomOffice, OutputsAgreeWithLaw) {
    // A seed of 0 counts as not set and runs the two default seeds. The seed also chooses the
    // start: 1 begins in February 2023 and 6 in July 2023.
    const int asked = ReadVariableOr("RANDOM_OFFICE_SEED", 0);
    for (const int seed : asked ? std::vector{asked} : std::vector{1, 6})
        RandomOffice(seed, {2022 + seed % 5, 1 + seed % 12}).PassMonths(ReadVariableOr("RANDOM_OFFICE_MONTHS", 2));
}
