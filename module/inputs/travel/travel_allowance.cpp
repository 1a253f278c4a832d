#include "module/inputs/travel/travel_allowance.h"

#include "framework/data/sql.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/sql_dialect.h"
#include "module/common/bordro_global_queries.h"
#include "module/common/employee_list.h"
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

double DaysInMonth(const TDataSet& trip, YearMonth month) {
    const TDateTime start = trip.FieldByName(u"BASTARIH")->AsDateTime(),
                    end = trip.FieldByName(u"BITTARIH")->AsDateTime();
    if (start >= month.FirstDay() && end <= month.LastDay()) return Amount(trip, u"GUNSAYISI");
    return std::round(std::min(end, month.LastDay()) - std::max(start, month.FirstDay())) + 1;
}

QString OfMonth(const CompanyMonth& month) {
    return Sql(u"ISYERI = %1 AND BASTARIH <= %3 AND (BASTARIH >= %2 OR BITTARIH >= %2)", month.company,
               SqlDate(month.FirstDay()), SqlDate(month.LastDay()));
}

Raw WithoutTrip(const CompanyMonth& month, const QString& employees, const TravelOptions& options) {
    return {
        Sql(u"%1 AND TUTAR <> 0 AND (%2 OR %3) AND SICILNO IN (%4) AND SICILNO NOT IN (SELECT SICILNO FROM HARCTRA "
            "WHERE %5)",
            month.Condition(), options.allowance.Condition(), options.exemption.Condition(), Raw(employees),
            Raw(OfMonth(month)))};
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
        for (const TXQuery& row : Rows(Sql(u"SELECT ULKE, DOVTIP FROM HARCIRAH WHERE %1", month.ConditionOfAllParts())))
            currencies_.insert(DatabaseKey(Text(row, u"ULKE")), Count(row, u"DOVTIP"));
        for (const TXQuery& row : Rows(Sql(u"SELECT SICILNO, BASTARIH, BITTARIH, GUNSAYISI, ULKE, GUNLUKTUT, DOVIZLI, "
                                           u"%1HARCMUAFBUL(ISYERI, SICILNO, "
                                           "%2, %3, ULKE) MUAFTUTAR FROM HARCTRA WHERE %4 ORDER BY SICILNO, BASTARIH",
                                           Raw(GetDboPrefix()), month.year, month.month, Raw(OfMonth(month)))))
            trips_[DatabaseKey(Text(row, u"SICILNO"))].push_back({Text(row, u"ULKE"), DaysInMonth(row, month),
                                                                  Amount(row, u"GUNLUKTUT"), IsYes(row, u"DOVIZLI"),
                                                                  Amount(row, u"MUAFTUTAR")});
    }

    void Write(const QString& employee) {
        const QString key = DatabaseKey(employee);
        // An exemption without its allowance would only lower his tax.
        if (!withAllowance_.contains(key)) return run_.Note(MissingLineNote(employee, options_.allowance));
        const EmployeeMonth his = month_.Employee(employee);
        double days = 0, whole = 0, exempt = 0;
        for (const Trip& trip : Owed(trips_.value(key), ReadEarlierParts(his, options_.allowance))) {
            const auto [ofTrip, exemptOfTrip] = PayOf(trip, RateOf(trip, employee));
            days += trip.days;
            whole += ofTrip;
            exempt += exemptOfTrip;
        }
        whole = RoundAmount(whole);
        exempt = RoundAmount(exempt);
        if (exempt != 0 && !withExemption_.contains(key)) run_.Note(MissingLineNote(employee, options_.exemption));

        const bool isNet = options_.wage == Wage::Net;
        ExecuteSql(LineUpdate(his, options_.allowance, {.deger = days, .tutar = isNet ? 0 : whole}));
        ExecuteSql(LineUpdate(his, options_.exemption, {.tutar = isNet ? 0 : exempt}));
        if (!isNet) return;
        PayNet(his, options_.allowance, {.deger = days, .neti = RoundAmount(whole - exempt)});
        if (withExemption_.contains(key)) PayNet(his, options_.exemption, {.neti = exempt});
    }

private:
    struct Pay {
        double whole = 0, exempt = 0;
    };
    static Pay PayOf(const Trip& trip, double rate) {
        const double whole = trip.daily * trip.days * (trip.isInCurrency ? rate : 1);
        return {whole, std::min(trip.exemptDaily * trip.days * rate, whole)};
    }

    // Earlier parts of the month have paid the trips that were entered by then, at the exchange rate of then. Where
    // none add up to their days, one has changed since: then they have paid the month's first days.
    std::vector<Trip> Owed(std::vector<Trip> trips, const LineAmounts& earlier) {
        if (earlier.deger == 0) return trips;
        const std::optional<quint64> paidTrips = PaidTrips(trips, earlier);
        double paid = earlier.deger;
        for (size_t i = 0; i < trips.size(); ++i) {
            if (paidTrips && (*paidTrips >> i & 1) == 0) continue;
            const double ofTrip = std::min(trips[i].days, paid);
            trips[i].days -= ofTrip;
            paid -= ofTrip;
        }
        std::erase_if(trips, [](const Trip& trip) { return trip.days == 0; });
        return trips;
    }

    // A bit for each. A trip that was entered since may have begun before them: their pay tells which they were.
    std::optional<quint64> PaidTrips(const std::vector<Trip>& trips, const LineAmounts& earlier) {
        constexpr size_t mostTrips = 12;
        std::optional<quint64> found;
        double nearest = 0;
        for (quint64 some = 1; trips.size() <= mostTrips && some < quint64(1) << trips.size(); ++some) {
            double days = 0, pay = 0;
            for (size_t i = 0; i < trips.size(); ++i) {
                if ((some >> i & 1) == 0) continue;
                const auto [whole, exempt] =
                    PayOf(trips[i], KnownRate(currencies_.value(DatabaseKey(trips[i].country))));
                days += trips[i].days;
                pay += options_.wage == Wage::Net ? whole - exempt : whole;
            }
            if (days != earlier.deger) continue;
            const double gap = std::abs(pay - (options_.wage == Wage::Net ? earlier.neti : earlier.tutar));
            if (found && gap >= nearest) continue;
            found = some;
            nearest = gap;
        }
        return found;
    }

    double KnownRate(int currency) {
        if (currency <= 0) return 1;
        if (!rates_.contains(currency))
            rates_[currency] = GetExchangeRate(currency, options_.rateKind, options_.rateDate);
        return rates_[currency];
    }

    double RateOf(const Trip& trip, const QString& employee) {
        const auto currency = currencies_.find(DatabaseKey(trip.country));
        if (currency == currencies_.end()) {
            const QString missing = u"Harcırah tablosunda bu ay %1 ülkesi tanımlı değil"_s.arg(trip.country);
            if (trip.isInCurrency) RaiseWarning(missing + u"; dövizli tutar çevrilemiyor."_s);
            run_.Note(u"Personel %1: %2; muafiyet uygulanmadı."_s.arg(employee, missing));
            return 1;
        }
        const double rate = KnownRate(*currency);
        if (rate <= 0)
            RaiseWarning(
                u"%1 ülkesinin dövizi için kur bulunamadı. Harcırah tablosunu ve seferlerini TL olarak giriniz."_s.arg(
                    trip.country));
        return rate;
    }

    void PayNet(const EmployeeMonth& his, ItemKey item, LineAmounts line) const {
        if (line.neti <= 0) return;
        const auto SicilAy = TBordroSicilAy::YeniSicilAyQuery(parameters_, his.employee, his.company);
        line.tutar = GrossOfLine(*SicilAy, parameters_.Parameters(), item, line);
        ExecuteSql(LineUpdate(his, item, line));
    }

    BatchRun& run_;
    const CompanyMonth month_;
    const TravelOptions& options_;
    const TBordroGlobalQueries parameters_;
    const QSet<QString> withAllowance_, withExemption_;
    QHash<QString, int> currencies_;  // of the countries
    QHash<int, double> rates_;
    QHash<QString, std::vector<Trip>> trips_;
};

}  // namespace

double GetExchangeRate(int currency, int kind, TDateTime date) {
    const QStringList columns = {u"DOV_ALIS"_s, u"DOV_SATIS"_s, u"EFF_ALIS"_s, u"EFF_SATIS"_s};
    const QString rates =
        Sql(u"SELECT %1 FROM DOVIZ WHERE SIRA = %2", Raw(columns.value(kind, columns.first())), currency);
    TXQuery rate(nullptr);
    if (!rate.RecSQL(rates + Sql(u" AND TARIH <= %1 ORDER BY TARIH DESC", SqlDate(date))) &&
        !rate.RecSQL(rates + u" ORDER BY TARIH"_s))
        return 0;
    const double unit = ReadNumber(Sql(u"SELECT BIRIM FROM KUR WHERE SIRA = %1", currency));
    return rate.Field(0)->AsFloat() / (unit == 0 ? 1 : unit);
}

QStringList PaidWithoutTrip(const QString& employees, const TravelOptions& options) {
    QStringList numbers;
    for (const TXQuery& row : Rows(Sql(u"SELECT DISTINCT SICILNO FROM PUANTAJ WHERE %1 ORDER BY SICILNO",
                                       WithoutTrip(CompanyMonth::Current(), employees, options))))
        numbers.append(Text(row, u"SICILNO"));
    return numbers;
}

void WriteTravelAllowances(BatchRun& run, const QString& employees, const TravelOptions& options) {
    run.Together([&] {
        const CompanyMonth month = CompanyMonth::Current();
        const UnchangedPayroll unchanged;
        const QString travellers = Sql(u"SELECT DISTINCT ISYERI, SICILNO FROM HARCTRA WHERE %1 AND SICILNO IN (%2)",
                                       Raw(OfMonth(month)), Raw(employees));
        QString select = travellers;
        if (!options.firstCountry.isEmpty()) select += Sql(u" AND ULKE >= %1", options.firstCountry);
        if (!options.lastCountry.isEmpty()) select += Sql(u" AND ULKE <= %1", options.lastCountry);
        TravelRun travel(run, month, options);
        QSet<QString> written;
        const auto write = [&](const TXQuery& row) {
            travel.Write(Text(row, u"SICILNO"));
            written.insert(Text(row, u"SICILNO"));
        };
        run.ForEachEmployee(select + u" ORDER BY SICILNO"_s, write);
        if (options.clearsOthers)
            run.ForEachEmployee(Sql(u"SELECT DISTINCT ISYERI, SICILNO FROM PUANTAJ WHERE %1 ORDER BY SICILNO",
                                    WithoutTrip(month, employees, options)),
                                write);
        // The window proposes the home country alone.
        QStringList elsewhere;
        for (const TXQuery& row : Rows(Sql(
                 u"%1 AND SICILNO NOT IN (SELECT SICILNO FROM PUANTAJ WHERE %2 AND %3 AND DEGER > 0) ORDER BY SICILNO",
                 Raw(travellers), month.ConditionOfAllParts(), options.allowance.Condition())))
            if (!written.contains(Text(row, u"SICILNO"))) elsewhere.append(Text(row, u"SICILNO"));
        if (!elsewhere.isEmpty())
            run.Note(u"Yalnız seçilen ülkelerin dışına gidenlerin harcırahı yazılmadı (sicil no: %1)."_s.arg(
                ListedEmployees(elsewhere)));
    });
}
