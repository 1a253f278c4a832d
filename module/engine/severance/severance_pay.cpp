#include "module/engine/severance/severance_pay.h"

#include <algorithm>
#include <memory>

#include "framework/data/sql.h"
#include "framework/foundation/sql_dialect.h"
#include "framework/foundation/sql_text.h"
#include "module/common/bordro_global_queries.h"
#include "module/engine/calculation/brut2net_loader.h"
#include "module/engine/calculation/calculate_brut2net.h"
#include "module/common/payroll_numbers.h"
#include "module/common/payroll_settings.h"
#include "module/common/unchanged_payroll.h"
#include "module/engine/calculation/puantaj_hesap.h"
#include "module/engine/severance/kidem_hesap.h"

namespace {

const TDateTime FirstRealDate = 2;  // 1 January 1900
const TDateTime NotLeft = EncodeDate(2078, 12, 31);

class SeveranceCalculation {
public:
    SeveranceCalculation(const PayrollParameters& P, const SeveranceRequest& request)
        : P(P),
          R(request),
          exit_(DecodeDate(request.CikisTar)),
          isyeri_(Text(*P.Sirket, u"ISYERI")),
          sicilNo_(Text(request.Kidem, u"SICILNO")),
          yearDays_(Count(request.KidHesap, u"YILKACGUN")) {}

    SeverancePay Calculate() {
        ReadWage();
        CountService();
        ReadCeiling();
        ReadLines();
        CalculateGross();
        CalculateTaxes();
        return pay_;
    }

private:
    QString EmployeeCondition() const { return Sql(u"ISYERI = %1 AND SICILNO = %2", isyeri_, sicilNo_); }
    bool HasLeft() const { return R.CikisTarihi >= FirstRealDate && R.CikisTarihi != NotLeft; }
    QString ExitMonthCondition() const { return Sql(u"YIL=%1 AND AY=%2", exit_.year, exit_.month); }

    void ReadWage() {
        const RowsOf ofMonth(
            sicilNo_, TXQuery::SQLWithNoLock(
                          u"SELECT UCRET_NEVI, UCRETI, GV_MAT, ASGKUMGV_MAT, S_YEDEK2, SICILNO FROM SICILAY WHERE "_s +
                          EmployeeCondition() + u" AND "_s + ExitMonthCondition() + u" AND AYICI=0"_s));
        const bool hasMonth = !ofMonth.IsEmpty();
        const RowsOf found =
            hasMonth ? ofMonth
                     : RowsOf(sicilNo_, TXQuery::SQLWithNoLock(u"SELECT SICUCRET_NEVI, SICUCRETI, SICGV_MAT, "
                                                               "SICASGKUMGV_MAT, SICILNO FROM SICIL WHERE "_s +
                                                               EmployeeCondition()));
        if (found.IsEmpty()) return;
        const TXQuery& row = *found.begin();
        exemptionsApply_ = hasMonth && IsYes(row, u"S_YEDEK2");
        pay_.UcretNevi = row.Field(0)->AsString();
        pay_.Ucreti = row.Field(1)->AsFloat();
        taxedBase_ = row.Field(2)->AsFloat();
        exemptBase_ = row.Field(3)->AsFloat();

        // The exit month's own pay is taxed before the notice pay, so it is calculated first.
        const CompanyMonth current = CompanyMonth::Current(*P.Sirket);
        if (const YearMonth left{exit_.year, exit_.month}; left < current) {
            if (hasMonth) CalculateClosedMonth({left, current.company});
            return;
        }
        // For an exit in a later month, the wage and the year's taxed base come from the current month. The card gets
        // them only after the employee has left, and keeps them if he returns.
        if (!hasMonth)
            for (const TXQuery& now :
                 RowsOf(sicilNo_, Sql(u"SELECT UCRET_NEVI, UCRETI, GV_MAT, SICILNO FROM SICILAY WHERE %1",
                                      current.Employee(sicilNo_).Condition()))) {
                pay_.UcretNevi = now.Field(0)->AsString();
                pay_.Ucreti = now.Field(1)->AsFloat();
                taxedBase_ = now.Field(2)->AsFloat();
            }
        if (!hasMonth && exit_.year > current.year) taxedBase_ = 0;
        CalculateMonth({.SicilNo = sicilNo_});
    }

    // Calculates the exit month with its own legal parameters, so that the employee is owed the same whenever the clerk
    // calculates it.
    void CalculateClosedMonth(const CompanyMonth& month) {
        closed_ = UnchangedPayroll::Once(u"parameters of "_s + month.ConditionOfAllParts().text,
                                         [&] { return std::make_shared<const TBordroGlobalQueries>(month); });
        taxes_ = closed_->Parameters();
        parts_ = CountClosedParts(month, *P.Sirket);
        CalculateMonth({.SicilNo = sicilNo_, .Yil = month.year, .Ay = month.month});
    }

    void CalculateMonth(const Brut2NetRequest& request) {
        CalculateBrut2Net(month_, taxes_, request);
        taxedBase_ += month_.gv_mat_hes;
        exemptBase_ += month_.ASGUCRGV_MAT;
    }

    void CountService() {
        TKidemHesap service;
        service.KidemParam = &R.KidHesap;
        service.GirisTar = R.GirisTar;
        service.CikisTar = R.CikisTar;
        service.Parametreler = P;

        pay_.KCalg = service.CalismaGunuHesapla(R.Kidem, *P.Sirket);
        pay_.GirisTar = service.GirisTar;
        // The clerk types days of service and notice for the exit date on the card. They are ignored if the pay is
        // calculated for an earlier exit.
        const bool countsTypedDays = HasLeft() && R.CikisTar >= R.CikisTarihi;
        if (const int typed = Count(R.Kidem, u"CALG"); countsTypedDays && typed != 0) pay_.KCalg = typed;

        TCalismaGunuBilesenleri parts;
        parts.GunSayisiniBilesenlerineAyir(pay_.KCalg, yearDays_);
        pay_.KEsasGun = pay_.KCalg;
        if (yearDays_ != 0 && IsYes(R.KidHesap, u"KIDGUNHES"))
            pay_.KEsasGun = parts.Ay * R.KidG / 12.0 + parts.Yil * R.KidG + double(parts.Gun) * R.KidG / yearDays_;

        if (!R.IhbarVar) return;
        pay_.IGun = countsTypedDays ? Count(R.Kidem, u"IHBG") : 0;
        if (pay_.IGun == 0)
            pay_.IGun =
                service.CalismaGununeGoreAraliktanDegerBul(u"HIZMET_SURE_BAS"_s, u"HIZMET_SURE_BIT"_s, u"IHBAR_SURE"_s,
                                                           service.CalismaGunuAsMonth(parts, true), true);
    }

    // By law the ceiling of the exit date applies, also when the stored severance lines are used.
    void ReadCeiling() {
        const QString select =
            Sql(u"SELECT KIDEM_TAV FROM GLOB WHERE ISYERI=%1 AND %2", isyeri_, Raw(ExitMonthCondition()));
        constexpr double none = -1;
        const double ofMonth =
            UnchangedPayroll::Once(select, [&] { return ReadNumber(TXQuery::SQLWithNoLock(select), none); });
        pay_.Ceiling = ofMonth == none ? R.KidemTavani : ofMonth;
    }

    // Recalculated amounts are not stored, because two clerks may calculate the same employee for different dates at
    // once. Items that were left by an earlier wage code don't count. Items that no wage code contains any more do
    // count, since the employee still had them when he left.
    void ReadLines() {
        const Raw dbo(GetDboPrefix());
        const QString yearly = R.TempMode ? Sql(u"%1KIDTUTARHESAPLA(P.ISYERI,P.SICILNO,%2,%3,0,P.TIP,P.SIRA_NO,%4)",
                                                dbo, exit_.year, exit_.month, AmountDecimals())
                                          : u"P.TUTAR"_s;
        for (const TXQuery& row :
             Rows(Sql(u"SELECT P.TIP, P.SIRA_NO, D.CARPAN, %1 YILLIK, %2KIDEMPUAHES(P.ISYERI,P.SICILNO,P.TIP,P.SIRA_NO,"
                      "'Y','H') YILGUNU FROM KIDEMPUA P LEFT JOIN KIDEMDET D ON (D.ISYERI=P.ISYERI AND D.HESAPKODU=%3 "
                      "AND D.TIP=P.TIP AND D.SIRA_NO=P.SIRA_NO) WHERE P.ISYERI=%4 AND P.SICILNO=%5 AND NOT (D.TIP IS "
                      "NULL AND EXISTS (SELECT O.TIP FROM KIDEMDET O WHERE O.ISYERI=P.ISYERI AND O.HESAPKODU=%3) AND "
                      "EXISTS (SELECT O.TIP FROM KIDEMDET O WHERE O.ISYERI=P.ISYERI AND O.TIP=P.TIP AND "
                      "O.SIRA_NO=P.SIRA_NO)) ORDER BY P.TIP, P.SIRA_NO",
                      Raw(yearly), dbo, Text(R.Kidem, u"KIDHESAPKODU"), isyeri_, sicilNo_))) {
            const double amount = Amount(row, u"YILLIK");
            const double days = Amount(row, u"YILGUNU");
            const SeveranceLine& line = pay_.Lines.emplace_back(SeveranceLine{
                ItemKey::OfRow(row), Letter(row, u"CARPAN") == 'U', amount, amount / 12, days > 0 ? amount / days : 0});
            pay_.gtot += line.Daily;
            pay_.atot += line.Monthly;
        }
    }

    void CalculateGross() {
        const double days = MirvalenFlag("KIDEMTAVAN30GUNLUKDEGIL") ? R.KidG : 30;
        if (pay_.KCalg >= yearDays_ && days != 0) pay_.KEsasKaz = std::min(pay_.gtot, pay_.Ceiling / days);
        if (IsYes(R.KidHesap, u"KIDGUNHES"))
            pay_.Kbrut = pay_.KEsasKaz * pay_.KEsasGun;
        else if (yearDays_ != 0)
            pay_.Kbrut = R.KidG * pay_.KEsasKaz / yearDays_ * pay_.KCalg;
        if (pay_.IGun >= 1) pay_.IBrut = pay_.IGun * DailyNoticeBase();
    }

    // Some companies calculate notice pay from the wage alone, without the extras.
    double DailyNoticeBase() const {
        if (Text(R.KidHesap, u"IHBAREK") != u"H") return pay_.gtot;
        double daily = 0;
        for (const SeveranceLine& line : pay_.Lines)
            if (line.IsWage) daily += line.Daily;
        return daily;
    }

    // The part of the minimum wage's tax exemption that is left after the month's payroll, also after that of a company
    // from which the employee came in this month. `exempt` calculates the exemption of a base; its second argument is
    // what closed parts of the month have already added to the year's bases.
    template <typename Exempt>
    double UnusedExemption(double monthBase, double usedInMonth, double wholeBase, const char* usedColumn,
                           Exempt exempt) const {
        if (parts_ == 0) return ZeroIfNegative(RoundAmount(exempt(monthBase, 0) - usedInMonth));
        // The open part was calculated just now. It may also have stored totals of an earlier closing, which must not
        // be added.
        const auto used = [&](const char* column) {
            return RowsOf(sicilNo_, TXQuery::SQLWithNoLock(Sql(u"SELECT SUM(%1), SICILNO FROM PUAN WHERE %2 AND %3 AND "
                                                               "AYICI>0 GROUP BY SICILNO",
                                                               Raw(QLatin1StringView(column)), Raw(EmployeeCondition()),
                                                               Raw(ExitMonthCondition()))))
                .Number();
        };
        return ZeroIfNegative(RoundAmount(exempt(wholeBase, used("TASGUCRGV_MAT")) - used(usedColumn) - usedInMonth));
    }

    void CalculateTaxes() {
        double incomeTaxExemption = 0;
        double stampTaxExemption = 0;
        if (exemptionsApply_) {
            const YearMonth month = closed_ ? YearMonth{exit_.year, exit_.month} : CompanyMonth::Current(*P.Sirket);
            TNormalPuantajHesap hesap(month.year, month.month);
            if (IsYes(*taxes_.Glob, u"ASGUCRGV_MUAF"))
                incomeTaxExemption = UnusedExemption(
                    month_.ASGUCRGV_MAT, month_.ASGUCRGV_IND + month_.ASGGV_IND,
                    hesap.AsgariUcretGVMatrahi(*taxes_.Glob), "TASGUCRGV_IND", [&](double base, double counted) {
                        const double before = exemptBase_ - month_.ASGUCRGV_MAT - counted;
                        return hesap.AsgariUcretGVergiIndirimi(taxes_, base, before, 0, sicilNo_, false);
                    });
            if (IsYes(*taxes_.Glob, u"ASGUCRDV_MUAF"))
                stampTaxExemption = UnusedExemption(
                    month_.ASGUCRDV_MAT, month_.ASGUCRDV_IND + month_.ASGDV_IND,
                    hesap.AsgariUcretDVMatrahi(*taxes_.Glob), "TASGUCRDV_IND", [&](double base, double) {
                        return hesap.AsgariUcretDVergiIndirimi(taxes_, base, 0, sicilNo_, false);
                    });
        }
        const auto reduce = [](double& tax, double& exemption) {
            const double used = std::min(tax, exemption);
            tax -= used;
            exemption -= used;
            return used;
        };

        if (IsYes(R.KidHesap, u"IHBARGVER"))
            pay_.IGv = TPuantajHesap::GelirVergisiHesapla(taxedBase_, pay_.IBrut, *taxes_.Gelir);
        pay_.IAsgUcrGV_IND = reduce(pay_.IGv, incomeTaxExemption);

        // Both share one stamp-tax exemption: the notice pay gets what the severance pay leaves of it.
        pay_.KDamga = pay_.Kbrut * R.DamgaOrani / 1000;
        pay_.IDamga = pay_.IBrut * R.DamgaOrani / 1000;
        pay_.IAsgUcrDV_IND = reduce(pay_.KDamga, stampTaxExemption);
        pay_.IAsgUcrDV_IND += reduce(pay_.IDamga, stampTaxExemption);

        pay_.KNet = RoundAmount(pay_.Kbrut) - RoundAmount(pay_.KDamga);
        pay_.INet = RoundAmount(pay_.IBrut) - RoundAmount(pay_.IGv) - RoundAmount(pay_.IDamga);
    }

    const PayrollParameters& P;
    PayrollParameters taxes_ = P;  // the exit month's parameters if it is closed, else the current ones
    std::shared_ptr<const TBordroGlobalQueries> closed_;
    const SeveranceRequest& R;
    const DateParts exit_;
    const QString isyeri_;
    const QString sicilNo_;
    const int yearDays_;
    puantaj_record month_;
    int parts_ = P.Sirket->FindField(u"AYICI") ? Count(*P.Sirket, u"AYICI") : 0;
    bool exemptionsApply_ = false;
    double taxedBase_ = 0;   // the year's base for income tax so far
    double exemptBase_ = 0;  // the year's base exempt as minimum wage so far
    SeverancePay pay_;
};

}  // namespace

SeverancePay CalculateSeverancePay(const PayrollParameters& P, const SeveranceRequest& Request) {
    return SeveranceCalculation(P, Request).Calculate();
}
