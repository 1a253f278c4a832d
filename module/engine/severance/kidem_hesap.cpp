#include "module/engine/severance/kidem_hesap.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "framework/data/sql.h"
#include "framework/data/xquery.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/sql_text.h"
#include "module/common/months.h"
#include "module/engine/calculation/calculate_brut2net.h"
#include "module/common/payroll_numbers.h"
#include "module/common/unchanged_payroll.h"
#include "platform/runtime/rounding.h"

namespace {

const TDateTime FirstRealDate = 2;  // 1 January 1900

QString EmployeeCondition(const TDataSet& Kidem) {
    return Sql(u"ISYERI = %1 AND SICILNO = %2", Text(Kidem, u"ISYERI"), Text(Kidem, u"SICILNO"));
}

// Whole calendar months from entry to exit, with special rules for February.
int CalendarMonths(TDateTime first, TDateTime last) {
    const DateParts from = DecodeDate(first);
    const DateParts to = DecodeDate(last);
    const int months = PeriodNumber(to.year, to.month) - PeriodNumber(from.year, from.month);
    const bool sameYear = from.year == to.year;
    const int february = to.month == 2 ? DaysInMonth(to.year, 2) : 0;
    const int days = to.day - from.day + 1;
    // Exactly half a year already counts as 6 months, because it is enough for the longer notice. The later limits must
    // be exceeded.
    if (AddMonths(last + 1, -6) == first) return 6;
    if (sameYear && february != 0 && february == days) return months + 1;
    if (sameYear && february == 0 && from.month == to.month && days >= 30) return months + 1;
    if (to.day >= from.day || to.day == february) return months;
    return last - first > from.day ? months - 1 : months;
}

}  // namespace

void TCalismaGunuBilesenleri::GunSayisiniBilesenlerineAyir(int CalismaGunu, int BirYilKacGun) {
    if (BirYilKacGun == 0) return;
    Yil = CalismaGunu / BirYilKacGun;
    Ay = CalismaGunu % BirYilKacGun / 30;
    Gun = CalismaGunu - Yil * BirYilKacGun - Ay * 30;
}

int TKidemHesap::CalismaGunuHesapla(const TDataSet& Kidem, const TDataSet& Sirket) {
    const int extra = int(
        RowsOf(Text(Kidem, u"SICILNO"),
               TXQuery::SQLWithNoLock(u"SELECT EKKIDEMGUNSAY, SICILNO FROM SICIL WHERE "_s + EmployeeCondition(Kidem)))
            .Number());
    switch (Letter(*KidemParam, u"YEDEK1", 'B')) {
        case 'B':
            CountFromStartDate(Kidem);
            DropIneligibleService(Kidem);
            break;
        case 'G': CountEmploymentHistory(Kidem); break;
        case 'K':
            CountFromStartDate(Kidem);  // only finds the start for notice pay; the days are counted below
            CountLedgerDays(Kidem, Sirket);
            DropIneligibleService(Kidem);
            break;
    }
    return CalismaGunu + extra;
}

// The number of days from `first` to `last`, both included.
int TKidemHesap::DaysBetween(TDateTime first, TDateTime last) const {
    const bool months30 = Count(*KidemParam, u"YILKACGUN") == 360;
    return (months30 ? Days360Between(first, last) : int(RoundHalfEven(last - first))) + 1;
}

// Counts the days from the start date to the exit, without the time between two employments and without an earlier
// employment that is excluded from severance. The employee's first entry may be later than the start date, when he came
// from another company of the group. An employment that ended before the start date is ignored.
void TKidemHesap::CountFromStartDate(const TDataSet& Kidem) {
    CalismaGunu = DaysBetween(GirisTar, CikisTar);
    TDateTime away = 0;  // start of the time that doesn't count, up to the next entry
    for (const TXQuery& row : Rows(TXQuery::SQLWithNoLock(
             Sql(u"SELECT GIRISTAR, CIKISTAR, KIDEME_TABI FROM TBLGIRCIK WHERE ILKISYERI = %1 AND ILKSICILNO = %2 AND "
                 "GIRISTAR <= %3 ORDER BY GIRISTAR",
                 Text(Kidem, u"ILKISYERI"), Text(Kidem, u"ILKSICILNO"), SqlDate(CikisTar))))) {
        const TDateTime entry = row.Field(0)->AsFloat(), exit = row.Field(1)->AsFloat();
        if (exit >= FirstRealDate && exit < GirisTar) continue;
        const TDateTime first = std::max(away, GirisTar);
        if (away != 0 && first < entry) {
            CalismaGunu -= DaysBetween(first, entry - 1);
            if (first == GirisTar) GirisTar = entry;  // notice pay ignores the time before this entry, too
        }
        // On a server, older rows have neither E nor H in KIDEME_TABI. Only H excludes an employment.
        away = row.Field(2)->AsString() == u"H" ? entry : exit < FirstRealDate ? 0 : exit + 1;
    }
}

// Counts the employments in the entry and exit history up to the exit date, also when the employee left later or has
// returned since.
void TKidemHesap::CountEmploymentHistory(const TDataSet& Kidem) {
    // Reads the table TBLGIRCIK, because in a branch the view GIRCIK hides the service in the company that the employee
    // was taken over from. An employee who has never left may have no history yet, so his card is read then.
    TXQuery rows(nullptr);
    if (!rows.RecSQL(TXQuery::SQLWithNoLock(Sql(
            u"SELECT GIRISTAR, CIKISTAR FROM TBLGIRCIK WHERE ILKISYERI = %1 AND ILKSICILNO = %2 AND KIDEME_TABI = "
            "'E' AND GIRISTAR <= %3 UNION ALL SELECT GIRISTAR, CIKISTAR FROM SICIL WHERE %4 AND GIRISTAR <= %3 AND "
            "NOT EXISTS (SELECT GIRISTAR FROM GIRCIK WHERE %4) ORDER BY GIRISTAR",
            Text(Kidem, u"ILKISYERI"), Text(Kidem, u"ILKSICILNO"), SqlDate(CikisTar), Raw(EmployeeCondition(Kidem))))))
        return;

    GirisTar = rows.Field(0)->AsFloat();
    int days = 0;
    for (; !rows.Eof(); rows.Next()) {
        const TDateTime left = rows.Field(1)->AsFloat();
        days += DaysBetween(rows.Field(0)->AsFloat(), left < FirstRealDate ? CikisTar : std::min(left, CikisTar));
    }
    if (CalismaGunu == 0 || (days > 0 && days < CalismaGunu)) CalismaGunu = days;
}

// Counts premium days: for closed months from the ledger cards, for the current month from its payroll. After the
// current month every day counts.
void TKidemHesap::CountLedgerDays(const TDataSet& Kidem, const TDataSet& Sirket) {
    const int year = Count(Sirket, u"SIMDIKIYIL");
    const int month = Count(Sirket, u"SIMDIKIAY");
    CalismaGunu = SumLedgerDays(Text(Sirket, u"ISYERI"), Text(Kidem, u"SICILNO"), CikisTar, PeriodNumber(year, month));
    if (CikisTar >= FirstDayOfMonth(year, month)) {
        puantaj_record Pj;
        CalculateBrut2Net(Pj, Parametreler, {.SicilNo = Text(Kidem, u"SICILNO")});
        // Closed parts of the month are not on the ledger card until the whole month is closed, so their days are added
        // here.
        const double paid =
            Count(Sirket, u"KACAYICI") == 0
                ? 0
                : RowsOf(Text(Kidem, u"SICILNO"),
                         Sql(u"SELECT COALESCE(DEV_NORMAL_GUN, 0) + COALESCE(DEV_IZIN_GUN, 0), SICILNO FROM SICILAY "
                             "WHERE %1",
                             CompanyMonth::Current(Sirket).Employee(Text(Kidem, u"SICILNO")).Condition()))
                      .Number();
        CalismaGunu += int(RoundHalfEven(paid + Pj.ssk_norm_gun + Pj.ssk_izin_gun));
    }
    const TDateTime nextMonth = LastDayOfMonth(year, month) + 1;
    if (CikisTar >= nextMonth) CalismaGunu += DaysBetween(nextMonth, CikisTar);
}

// Adds up the employee's premium days of closed months (TBLKARTX) in this company and in those from which he was
// transferred. An employment that is excluded from severance doesn't count.
int TKidemHesap::SumLedgerDays(QString company, QString employee, TDateTime date, int currentPeriod) const {
    const auto column = [](const QString& name) {
        return IsSqlServer() ? Sql(u"ISNULL(CAST(DBO.SIFRECOZ( %1 ) AS DECIMAL(28,8)),0)", Raw(name))
                             : Sql(u"NVL(TO_NUMBER(SIFRECOZ( %1 )),0)", Raw(name));
    };
    const auto period = [](TDateTime day) {
        const DateParts parts = DecodeDate(day);
        return PeriodNumber(parts.year, parts.month);
    };
    int days = 0;
    std::map<QString, int> countedFrom;  // two employments may share a month's card, which counts once
    // Each step goes back to an earlier employment, so the loop ends.
    for (bool goesOn = true; std::exchange(goesOn, false);) {
        const Raw his = CompanyMonth{{}, company}.Employee(employee).ConditionOfEmployee();
        for (const TXQuery& employment :
             RowsOf(employee, TXQuery::SQLWithNoLock(
                                  Sql(u"SELECT ESKI_ISYERI, ESKI_SICILNO, GIRISTAR, CIKISTAR, KIDEME_TABI, SICILNO "
                                      "FROM TBLGIRCIK WHERE %1 AND GIRISTAR IS NOT NULL ORDER BY "
                                      "GIRISTAR DESC",
                                      his)))) {
            const TDateTime entry = employment.Field(2)->AsFloat(), exit = employment.Field(3)->AsFloat();
            if (entry >= date) continue;
            int& before = countedFrom.try_emplace(company + u'/' + employee, currentPeriod).first->second;
            double employmentDays = 0;
            for (const TXQuery& card :
                 RowsOf(employee,
                        TXQuery::SQLWithNoLock(Sql(u"SELECT YIL*12+AY, %1 + %2, SICILNO FROM TBLKARTX WHERE %3",
                                                   Raw(column(u"NORMAL_GUN"_s)), Raw(column(u"IZIN_GUN"_s)), his)))) {
                const int month = int(card.Field(0)->AsInteger());
                if (month < before && month >= period(entry) && (exit < FirstRealDate || month <= period(exit)))
                    employmentDays += card.Field(1)->AsFloat();
            }
            if (employment.Field(4)->AsString() != u"H") days += int(employmentDays);
            before = std::min(before, period(entry));

            const QString oldCompany = employment.Field(0)->AsString(), oldEmployee = employment.Field(1)->AsString();
            goesOn = !oldCompany.isEmpty() && !oldEmployee.isEmpty();
            company = oldCompany;
            employee = oldEmployee;
            date = entry;
            break;
        }
    }
    return days;
}

void TKidemHesap::DropIneligibleService(const TDataSet& Kidem) {
    const RowsOf latest(Text(Kidem, u"SICILNO"),
                        TXQuery::SQLWithNoLock(u"SELECT KIDEME_TABI, GIRISTAR, SICILNO FROM GIRCIK WHERE "_s +
                                               EmployeeCondition(Kidem) + u" ORDER BY GIRISTAR DESC"_s));
    if (!latest.IsEmpty() && latest.Text() != u"E") CalismaGunu = 0;
}

int TKidemHesap::CalismaGunuAsMonth(const TCalismaGunuBilesenleri& Bilesenler, bool ihbarmi) const {
    if (ihbarmi && HasBothDates()) return CalendarMonths(GirisTar, CikisTar);
    if (Text(*KidemParam, u"KIDGUNHES") == u"H") return CalismaGunu / 30 + (CalismaGunu % 30 > 0 ? 1 : 0);
    return Bilesenler.Yil * 12 + Bilesenler.Ay + (Bilesenler.Gun >= 1 ? 1 : 0);
}

int TKidemHesap::CalismaGununeGoreAraliktanDegerBul(const QString& BaslangicSureOnStr, const QString& BitisSureOnStr,
                                                    const QString& SureOnStr, int CalisilanAySuresi,
                                                    bool ihbarmi) const {
    for (int band = 1; band <= 6; ++band) {
        const auto value = [&](const QString& prefix) { return Count(*KidemParam, prefix + QString::number(band)); };
        const int end = value(BitisSureOnStr);
        const bool holds = ihbarmi && HasBothDates()
                               ? CalisilanAySuresi < end
                               : value(BaslangicSureOnStr) <= CalisilanAySuresi && CalisilanAySuresi <= end;
        if (holds) return value(SureOnStr);
    }
    return 0;
}

bool KidemParamSatiriDolu(const TDataSet& Row) {
    for (int band = 1; band <= 6; ++band)
        for (const QString& end : {u"HIZMET_SURE_BAS"_s, u"HIZMET_SURE_BIT"_s})
            if (Count(Row, end + QString::number(band)) != 0) return true;
    return Count(Row, u"YILKACGUN") != 0;
}

const TDataSet& KidemParamSatiriSec(const QString& Isyeri, const QString& HesapKodu, const TDataSet& KidemPar,
                                    TXQuery& KidHesap) {
    if (KidHesap.FindKey({Isyeri, HesapKodu}) && KidemParamSatiriDolu(KidHesap)) return KidHesap;
    return KidemPar;
}

bool KidemGunuDetayliMi(const TDataSet& KidHesap) { return IsYes(KidHesap, u"KIDEMGUNUDETAYLI"); }

int DetayliKidemGunuBul(const TDataSet& KidHesap, const TDataSet& Kidem, const PayrollParameters& P, TDateTime GirisTar,
                        TDateTime CikisTar) {
    TKidemHesap service;
    service.KidemParam = &KidHesap;
    service.GirisTar = GirisTar;
    service.CikisTar = CikisTar;
    service.Parametreler = P;
    TCalismaGunuBilesenleri parts;
    parts.GunSayisiniBilesenlerineAyir(service.CalismaGunuHesapla(Kidem, *P.Sirket), Count(KidHesap, u"YILKACGUN"));
    return service.CalismaGununeGoreAraliktanDegerBul(u"HIZMET_SURE_BAS_K_"_s, u"HIZMET_SURE_BIT_K_"_s, u"KIDEM_SURE"_s,
                                                      service.CalismaGunuAsMonth(parts, false), false);
}

int KidemGunuBul(const TDataSet& KidHesap, const TDataSet& Kidem, const PayrollParameters& P, TDateTime GirisTar,
                 TDateTime CikisTar) {
    return KidemGunuDetayliMi(KidHesap) ? DetayliKidemGunuBul(KidHesap, Kidem, P, GirisTar, CikisTar)
                                        : Count(KidHesap, u"KIDG");
}
