/*
 * Turns the month's trips into two payroll lines for each employee, one for the allowance and one
 * for its tax-free part. WriteTravelAllowances loads the currencies and trips once into a
 * TravelRun, which then handles one employee after another. For each, it adds up the trips in
 * liras, takes off what closed parts of the month have paid, and stores the rest. Net amounts need
 * a second step, since their gross can be calculated only after both lines are stored.
 */
#include "module/inputs/travel/travel_allowance.h"

#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"
#include "module/common/bordro_global_queries.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"
#include "module/common/unchanged_payroll.h"

namespace {

struct Trip {
    QString country;
    double days = 0;  // in the month
    double daily = 0;
    bool isInCurrency = false;
    double exemptDaily = 0;  // in the country's currency
};

// A trip inside the month counts with its entered days. One that crosses the month's border is cut
// to it: 28 December to 3 January has 3 days in January, and 30 January to 4 February has 2.
double DaysInMonth(const TDataSet& trip, YearMonth month) {
    const TDateTime start = trip.FieldByName(u"BASTARIH")->AsDateTime(),
                    end = trip.FieldByName(u"BITTARIH")->AsDateTime();
    if (start >= month.FirstDay() && end <= month.LastDay()) return Amount(trip, u"GUNSAYISI");
    return std::round(std::min(end, month.LastDay()) - std::max(start, month.FirstDay())) + 1;
}

// The condition for the month's trips to the chosen countries.
QString TripsOfMonthCondition(const CompanyMonth& month, const TravelOptions& options) {
    // Takes each trip that touches the month, including one that began earlier. Testing the start
    // as well keeps a trip of this month whose end date is null.
    QString trips = Sql(u"ISYERI = %1 AND BASTARIH <= %3 AND (BASTARIH >= %2 OR BITTARIH >= %2)", month.company,
                        SqlDate(month.FirstDay()), SqlDate(month.LastDay()));
    if (!options.firstCountry.isEmpty()) trips += Sql(u" AND ULKE >= %1", options.firstCountry);
    if (!options.lastCountry.isEmpty()) trips += Sql(u" AND ULKE <= %1", options.lastCountry);
    return trips;
}

class TravelRun {
public:
    TravelRun(BatchRun& run, const CompanyMonth& month, const TravelOptions& options)
        : run_(run),
          month_(month),
          options_(options),
          parameters_(month),
          withAllowance_(EmployeesWithLine(month, options.allowance)),
          withExemption_(EmployeesWithLine(month, options.exemption)) {
        // Keys go through DatabaseKey both here and in the lookups, or the same country could be
        // missed.
        for (const TXQuery& row : Rows(Sql(u"SELECT ULKE, DOVTIP FROM HARCIRAH WHERE %1", month.ConditionOfAllParts())))
            currencies_.insert(DatabaseKey(Text(row, u"ULKE")), Count(row, u"DOVTIP"));
        // The exempt amount for one day comes from a database function, which is given the
        // employee, the month and the country. Reading all trips at once saves a query for each
        // employee.
        for (const TXQuery& row :
             Rows(Sql(u"SELECT SICILNO, BASTARIH, BITTARIH, GUNSAYISI, ULKE, GUNLUKTUT, DOVIZLI, "
                      u"%1HARCMUAFBUL(ISYERI, SICILNO, "
                      "%2, %3, ULKE) MUAFTUTAR FROM HARCTRA WHERE %4 ORDER BY SICILNO, BASTARIH",
                      Raw(GetDboPrefix()), month.year, month.month, Raw(TripsOfMonthCondition(month, options)))))
            trips_[DatabaseKey(Text(row, u"SICILNO"))].push_back({Text(row, u"ULKE"), DaysInMonth(row, month),
                                                                  Amount(row, u"GUNLUKTUT"), IsYes(row, u"DOVIZLI"),
                                                                  Amount(row, u"MUAFTUTAR")});
    }

    void Write(const QString& employee) {
        const QString key = DatabaseKey(employee);
        // Without a line for the allowance, the exemption would only lower the employee's tax, so neither is written.
        if (!withAllowance_.contains(key)) return run_.Note(MissingLineNote(employee, options_.allowance));
        const EmployeeMonth his = month_.Employee(employee);
        double days = 0, whole = 0, exempt = 0;
        for (const Trip& trip : trips_.value(key)) {
            const double rate = RateOf(trip, employee);
            // The daily amount is converted only if the trip was entered in currency, whereas the
            // exempt amount is always in the country's currency. At a rate of 32.5, five days with
            // 60 exempt give 9750. If the trip pays 1000 liras a day, the allowance is 5000, and
            // the exemption is cut to that.
            const double ofTrip = trip.daily * trip.days * (trip.isInCurrency ? rate : 1);
            days += trip.days;
            whole += ofTrip;
            exempt += std::min(trip.exemptDaily * trip.days * rate, ofTrip);
        }
        // Only the exempt part is reported as missing here. The allowance is still written.
        if (exempt != 0 && !withExemption_.contains(key)) run_.Note(MissingLineNote(employee, options_.exemption));

        const bool isNet = options_.wage == Wage::Net;
        // Of 500 with 300 exempt, a gross run stores 500 and 300, and a net run stores 200 and
        // 300, which together are the allowance. The days go to the first line only, or they would
        // count twice.
        const LineAmounts allowance = SubtractEarlierParts(
            his, options_.allowance, isNet ? LineAmounts{days, 0, whole - exempt} : LineAmounts{days, whole});
        const LineAmounts exemption =
            SubtractEarlierParts(his, options_.exemption, isNet ? LineAmounts{0, 0, exempt} : LineAmounts{0, exempt});
        // The gross of a net amount depends on all stored lines, so both lines are first stored without their net.
        ExecuteSql(LineUpdate(his, options_.allowance, LineAmounts{allowance.deger, allowance.tutar}));
        ExecuteSql(LineUpdate(his, options_.exemption, LineAmounts{0, exemption.tutar}));
        // The allowance goes first, so its gross is already stored when that of the exempt part is
        // calculated.
        WriteNetWithGross(his, options_.allowance, allowance);
        if (withExemption_.contains(key)) WriteNetWithGross(his, options_.exemption, exemption);
    }

private:
    // What is still owed for the month after the parts of it that are closed.
    static LineAmounts SubtractEarlierParts(const EmployeeMonth& month, ItemKey item, const LineAmounts& ofMonth) {
        // With 7 days and 700 for the month and 5 days and 500 already paid, 2 days and 200
        // remain. If trips were shortened after a part was closed, the result is 0 and not a
        // negative amount.
        const LineAmounts paid = ReadEarlierParts(month, item);
        return {ZeroIfNegative(ofMonth.deger - paid.deger), ZeroIfNegative(RoundAmount(ofMonth.tutar - paid.tutar)),
                ZeroIfNegative(RoundAmount(ofMonth.neti - paid.neti))};
    }

    // Gives the liras for one unit of the country's currency, and 1 for a country whose amounts
    // are in liras. An unknown country stops the run if the trip is in currency, since no amount
    // can be worked out. A trip in liras is still paid, with a note about the missing exemption.
    double RateOf(const Trip& trip, const QString& employee) {
        const auto currency = currencies_.find(DatabaseKey(trip.country));
        if (currency == currencies_.end()) {
            const QString missing = u"Harcırah tablosunda bu ay %1 ülkesi tanımlı değil"_s.arg(trip.country);
            if (trip.isInCurrency)
                RaiseWarning(missing +
                             u"; dövizli harcırah TL'ye çevrilemedi. Ülkeyi 190 numaralı programda tanımlayınız."_s);
            run_.Note(
                u"Personel %1: harcırahına muafiyet uygulanmadı. Nedeni: %2. Ülkeyi 190 numaralı programda "
                "tanımlayınız."_s.arg(employee, missing));
            return 1;
        }
        if (*currency <= 0) return 1;
        // Each currency is looked up once in a run. A rate of 0 is kept as well, but the check
        // below then stops the run.
        if (!rates_.contains(*currency))
            rates_[*currency] = GetExchangeRate(*currency, options_.rateKind, options_.rateDate);
        const double rate = rates_[*currency];
        if (rate <= 0)
            RaiseWarning(
                u"%1 ülkesinin dövizi için kur bulunamadı. 190 numaralı programda \"Döviz Cinsi\"ni 0 yapıp "
                "muafiyeti, 201 numaralı programda harcırahı TL olarak giriniz."_s.arg(trip.country));
        return rate;
    }

    void WriteNetWithGross(const EmployeeMonth& his, ItemKey item, LineAmounts line) const {
        // Gross runs end here, and so do net lines with nothing left to pay. The amounts stored
        // before stay as they are.
        if (line.neti <= 0) return;
        // The employee's month is queried for each line, because the gross depends on the lines
        // stored just before.
        const auto SicilAy = TBordroSicilAy::YeniSicilAyQuery(parameters_, his.employee, his.company);
        line.tutar = GrossOfLine(*SicilAy, parameters_.Parameters(), item, line);
        ExecuteSql(LineUpdate(his, item, line));
    }

    BatchRun& run_;
    const CompanyMonth month_;
    // Held by reference, so the caller's options must outlive the run.
    const TravelOptions& options_;
    const TBordroGlobalQueries parameters_;
    const QSet<QString> withAllowance_, withExemption_;
    QHash<QString, int> currencies_;  // by country
    // By currency number alone, since the date and the kind of rate are the same for the whole
    // run.
    QHash<int, double> rates_;
    QHash<QString, std::vector<Trip>> trips_;
};

}  // namespace

double GetExchangeRate(int currency, int kind, TDateTime date) {
    const QStringList columns = {u"DOV_ALIS"_s, u"DOV_SATIS"_s, u"EFF_ALIS"_s, u"EFF_SATIS"_s};
    // A kind outside the list, such as -1 for no selection, falls back to the first column.
    const QString rates =
        Sql(u"SELECT %1 FROM DOVIZ WHERE SIRA = %2", Raw(columns.value(kind, columns.first())), currency);
    TXQuery rate(nullptr);
    // With rates of the 2nd, 14th and 16th and a date of the 15th, the first query finds the 14th.
    // If only the 16th is stored, it finds nothing and the second query takes that one.
    if (!rate.RecSQL(rates + Sql(u" AND TARIH <= %1 ORDER BY TARIH DESC", SqlDate(date))) &&
        !rate.RecSQL(rates + u" ORDER BY TARIH"_s))
        return 0;
    const double unit = ReadNumber(Sql(u"SELECT BIRIM FROM KUR WHERE SIRA = %1", currency));
    // A rate of 3250 for a unit of 100 gives 32.5. A unit of 0 counts as 1, which avoids a
    // division by zero.
    return rate.Field(0)->AsFloat() / (unit == 0 ? 1 : unit);
}

void WriteTravelAllowances(BatchRun& run, const QString& employeesSql, const TravelOptions& options) {
    // The whole run is grouped, so a rate missing for a later employee also leaves the lines of
    // the earlier ones unchanged.
    run.Together([&] {
        const CompanyMonth month = CompanyMonth::Current();
        const UnchangedPayroll unchanged;
        TravelRun travel(run, month, options);
        // Uses the same condition as the loaded trips, so each employee visited has at least one.
        // DISTINCT is needed because there is a row for each trip, and an employee must be written
        // once with the sum.
        run.ForEachEmployee(
            Sql(u"SELECT DISTINCT ISYERI, SICILNO FROM HARCTRA WHERE %1 AND SICILNO IN (%2) ORDER BY SICILNO",
                Raw(TripsOfMonthCondition(month, options)), Raw(employeesSql)),
            [&](const TXQuery& row) { travel.Write(Text(row, u"SICILNO")); });
    });
}
