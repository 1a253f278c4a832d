/*
 * Builds an employee's payslip for one company and month from the stored payroll rows and the
 * calculated results. The constructor loads what the payslips share: the results, the company's
 * data and, on request, the minimum wage support. Of then takes one employee row, drops employees
 * who get no payslip, and fills a Payslip in steps. The order of these steps matters: wage code
 * and wage kind are read first because the item lines are converted with them, and the totals in
 * slip.tpj must be complete before the premiums and the support share are taken from them. Handing
 * out the support as a whole changes support_, so the results then depend on the order of the
 * calls.
 */
#include "module/payslips/payslip_figures.h"

#include "framework/data/sql.h"
#include "framework/foundation/scramblers.h"
#include "module/common/daily_hours.h"
#include "module/common/employee_identity.h"
#include "module/common/payroll_settings.h"
#include "module/common/unchanged_payroll.h"
#include "module/common/wage_conversion.h"
#include "module/engine/calculation/puantaj_hesap.h"
#include "module/engine/days/line_days.h"
#include "module/engine/incentives/k5510m80.h"
#include "module/engine/lines/line_amounts.h"
#include "module/payslips/register_figures.h"

namespace {

// Reads the company's data as it was in this month.
PayslipCompany LoadPeriodCompany(const CompanyMonth& month, const TDataSet& glob) {
    TXQuery row(nullptr);
    // The month's own row comes first, the one with the highest SAYICI if there are several. If
    // that query fails to deliver, the same object is filled from SIRKET, so the texts below come
    // from a single row in either case.
    if (!row.RecSQL(Sql(u"select * from TUMSIRKETAYOTR WHERE ISYERI = %1 AND SYIL=%2 AND SAY=%3 ORDER BY SAYICI DESC",
                        month.company, month.year, month.month)))
        row.RecSQL(Sql(u"select * from SIRKET WHERE ISYERI = %1", month.company));
    const auto text = [&row](QStringView column) { return Text(row, column); };
    // The sskNumber is joined from six pieces of at most 1, 4, 4, 7, 3 and 2 characters, 21 in
    // all. The pieces are cut but not padded, so a short column makes the number shorter. The two
    // tax exemptions come from glob, not from the company's row.
    return {.code = month.company,
            .title = text(u"UNVAN"),
            .headquarters = text(u"ISYERIMERKEZI"),
            .web = text(u"WEB"),
            .taxOffice = text(u"V_DAIRE"),
            .taxNumber = text(u"V_HESAPNO"),
            .tradeNumber = text(u"TICARETSICNO"),
            .mersisNumber = text(u"MERSISNO"),
            .sskNumber = text(u"SSK_SEKTOR").left(1) + text(u"SSK_MESLEK").left(4) + text(u"SSK_SUBE").left(4) +
                         text(u"SSK_DOSYANO").left(7) + text(u"SSK_IL").left(3) + text(u"SSK_ILCE").left(2),
            .sskCheckDigits = text(u"SSK_NO"),
            .exemptsIncomeTax = IsYes(glob, u"ASGUCRGV_MUAF"),
            .exemptsStampTax = IsYes(glob, u"ASGUCRDV_MUAF")};
}

// Lowers the totals by the amounts of hidden items, while the items themselves stay in the slip.
// With a hidden earning of 200 and a hidden allowance of 50, top_ek_kazanc falls by 200,
// top_yardim by 50 and top_kazanc by 250. It must run after ReadItems and just once, because a
// second run would subtract the same amounts again.
void LeaveOutHiddenItems(Payslip& slip) {
    const auto hidden = [&slip](ItemKind kind) {
        double sum = 0;
        for (const PayslipItem& item : slip.items[kind]) sum += item.IsHidden() ? item.amount : 0;
        return sum;
    };
    slip.tpj.top_ek_kazanc -= hidden(Earning);
    slip.tpj.top_yardim -= hidden(Allowance);
    slip.tpj.top_kazanc -= hidden(Earning) + hidden(Allowance);
    slip.tpj.top_ozel_kes -= hidden(Deduction);
}

}  // namespace

// The members are initialized in the order of their declaration, and companyMonth_ and company_
// read from results_, so results_ must stay declared before them. options_ is a reference, so the
// caller's options must outlive this object.
PayslipFigures::PayslipFigures(const CompanyMonth& month, const PayslipOptions& options, Support support)
    : options_(options),
      month_(month),
      paidIn_(options.Fark() ? options.current : YearMonth(month)),
      results_(month, options.Fark()),
      companyMonth_(CompanyMonth::Current(results_.Row())),
      company_(LoadPeriodCompany(month, results_.queries.Glob())),
      sharing_(support) {
    // Without both a year and a month of the minimum wage base there is nothing to calculate the
    // support from, so a requested kind of sharing falls back to None.
    const TDataSet& kodprm = results_.Row();
    if (Count(kodprm, u"ASGARIUCRETBAZYIL") <= 0 || Count(kodprm, u"ASGARIUCRETBAZAY") <= 0) sharing_ = Support::None;
    if (sharing_ == Support::None) return;
    const InCompany inCompany(month.company);
    // The result is kept for AddMinimumWageSupport, which hands it out employee by employee.
    support_ = CalculateMinimumWageSupport(results_.Parameters(), month.year, month.month,
                                           sharing_ == Support::SharedByPremium);
}

// If the company is in May, a payslip for March is possible with closed months and refused without
// them, and one for June is refused both ways. Differences are exempt, since their paidIn_ comes
// from the options.
bool PayslipFigures::IsInAnotherMonth() const {
    if (options_.Fark()) return false;
    return options_.IncludesClosedMonths() ? paidIn_ > companyMonth_ : paidIn_ != companyMonth_;
}

std::optional<Payslip> PayslipFigures::Of(const TDataSet& Sicilayotr) {
    if (IsInAnotherMonth()) return std::nullopt;
    const InCompany inCompany(month_.company);
    const EmployeeMonth key = month_.Employee(Text(Sicilayotr, u"SICILNO"));
    // After the check above, this means a closed month that lies before the company's current one.
    const bool isPast = paidIn_ != companyMonth_ && !options_.Fark();
    // The columns are renamed to those of SICILAYOTR, so that the methods below can read a closed
    // month and the current one by the same names. A new column that they read from the month's
    // row is needed in both.
    const RowsOf past(key.employee, Sql(u"SELECT SICILNO, HESAPKODU, UCRETI, UCRET_NEVI UCRETTURU, NETTENGIT, NETI, "
                                        "SSK_DURUM SSKDURUM, SSKKANUN, TERSBAKIYE, GV_MAT, GV_KUM, ASGKUMGV_MAT, "
                                        "ARGE_GV_MAT, KES_KUM_AY YERINDE_ARGE FROM SICILAY WHERE %1",
                                        key.Condition()));
    const bool hasMonth = options_.Fark() || isPast ? !past.IsEmpty() : Count(Sicilayotr, u"YIL") > 0;
    if (!hasMonth) return std::nullopt;  // the employee was hired later or left earlier
    if (!WorksIn(key)) return std::nullopt;
    // The row is taken from the past only for a closed month, where hasMonth has already made sure
    // that there is one. A difference keeps the current row here, although its own month was
    // required above.
    const TDataSet& month = isPast ? *past.begin() : Sicilayotr;
    // With this option, an employee whose lines of types 1 to 4 add up to zero or less gets no
    // payslip. Differences are summed in their own table, other payslips over all parts of the
    // month.
    if (options_.FFarkHesapBas &&
        RowsOf(key.employee, Sql(u"Select Sum(tutar), sicilno from %1 Where %2 And (tip in (1,2,3,4)) Group by sicilno",
                                 Raw(options_.Fark() ? u"FPuantaj"_s : u"Puantaj"_s),
                                 options_.Fark() ? key.Condition() : key.ConditionOfAllParts()))
                .Number() <= 0)
        return std::nullopt;

    Payslip slip{.company = company_, .period = month_, .paidIn = paidIn_, .personel = 1};
    ReadEmployee(slip, Sicilayotr, month, *Employments::Of(key).LatestBegunBy(month_.LastDay()));
    // This assignment replaces the whole record, so it must come before AddMainPeriod, which adds
    // the open part to it. If only closed parts are wanted, an empty record is added instead.
    if (options_.Ayicitop) slip.tpj = results_.ClosedParts(key.employee);
    AddMainPeriod(slip, options_.HasOnlyClosedParts() ? puantaj_record() : Calculate(key), month);
    ReadItems(slip, key);
    // An employee who got no advance has nothing to sign for, so he gets no payslip.
    if (options_.isAdvance && slip.PaidAdvance(options_.FAvansBordroKesintiNo) == 0) return std::nullopt;
    LeaveOutHiddenItems(slip);
    FillPremiums(slip, past.IsEmpty() ? month : *past.begin());
    AddMinimumWageSupport(slip, Sicilayotr);
    return slip;
}

// Combines the hours stored for the wage code in this month with the GUNLUK_SAAT of the results'
// row. The query text also serves as the key for Once, so it must contain everything that the
// number depends on.
double PayslipFigures::DailyHours(const QString& wageCode) const {
    const QString select =
        Sql(u"Select gunluk_saat from hesap where %1 And HesapKodu=%2", month_.Condition(), wageCode);
    return GetDailyHours(UnchangedPayroll::Once(select, [&] { return ReadNumber(select); }),
                         Amount(results_.Row(), u"GUNLUK_SAAT"));
}

// Personal data comes from `row`, while wage code, law, wage kind and the net wage flag come from
// `month`, which may be a closed month with other values.
void PayslipFigures::ReadEmployee(Payslip& slip, const TDataSet& row, const TDataSet& month,
                                  const Employment& work) const {
    PayslipEmployee& e = slip.employee;
    // The exit is judged by the month of payment. For a difference of March that is paid in May,
    // an employee who left in April therefore has an exit date; 0 stands for none.
    e = {.number = Text(row, u"SICILNO"),
         .firstName = Text(row, u"ADI"),
         .lastName = Text(row, u"SOYADI"),
         .title = Text(row, u"UNVAN"),
         .identityNumber = Text(row, u"TCKIMLIK"),
         .sskNumber = Text(row, u"SSKNO"),
         .wageCode = Text(month, u"HESAPKODU"),
         .group = Text(row, u"GRUPKODU"),
         .code1 = Text(row, u"KOD_1"),
         .law = Text(month, u"SSKKANUN"),
         .entry = options_.FBunyeGirTarBas ? row.FieldByName(u"BUNYE_GIRTAR")->AsDateTime() : work.entry,
         .exit = work.HasEndedBy(paidIn_.LastDay()) ? work.exit : 0,
         .wageKind = Letter(month, u"UCRETTURU", 'A'),
         .isNetPaid = options_.NetUcretYaz && IsYes(month, u"NETTENGIT")};
    const EmployeeMonth key = month_.Employee(e.number);
    // A difference needs the wage code of its own month. Employees who have left since have no current one, and others
    // may have another one now.
    if (options_.Fark())
        for (const TXQuery& then :
             RowsOf(e.number, Sql(u"SELECT HESAPKODU, SICILNO FROM SICILAY WHERE %1", key.Condition())))
            e.wageCode = then.Field(0)->AsString();
    if (!options_.IsText()) {
        const QString select = Sql(u"SELECT GRUP_ISIM FROM PERGRUP WHERE GRUP_KOD=%1", e.group);
        e.groupName = UnchangedPayroll::Once(select, [&] { return ReadText(select).value_or(QString()); });
    }
    if (options_.Basimtip == PayslipFormat::Mail) {
        e.address = (options_.FKisiselEPosta ? GetEmployeePersonalEMail(row) : GetEmployeeEMail(row)).trimmed();
        if (const QString stored = Text(row, u"BORDRO_SIFRE"); !stored.isEmpty()) e.password = UnscrambleText(stored);
    }
    // The list is flat: bank, branch and account of the first bank are at 0 to 2, of the second at
    // 3 to 5, of the third at 6 to 8. Empty fields are appended too, because leaving them out
    // would shift the positions.
    if (options_.Basimtip == PayslipFormat::A4)
        for (const TXQuery& card :
             RowsOf(e.number, Sql(u"select banka_1,sube_1,Hesap_1,banka_2,sube_2,Hesap_2,banka_3,sube_3,Hesap_3,"
                                  "sicilno from sicil where %1",
                                  key.ConditionOfEmployee())))
            for (int i = 0; i < 9; ++i) e.accounts.append(card.Field(i)->AsString());
    if (options_.Basimtip == PayslipFormat::A4 && options_.DovKur != 0) {
        const double currency =
            RowsOf(e.number, Sql(u"SELECT DOVIZ_CINSI, SICILNO FROM SICILAY WHERE %1", key.Condition())).Number();
        // A chosen currency of 0 accepts every foreign one. An employee with currency 2 matches
        // the choices 0 and 2 but not 1, and one with currency 0 never matches.
        slip.hasCurrencyWage = currency > 0 && (options_.currency == 0 || currency == options_.currency);
    }

    // The wage code must be final by now, because the daily hours of a difference depend on it.
    slip.Ucreti = e.isNetPaid       ? Amount(month, u"NETI")
                  : options_.Fark() ? GetEmployeeWage(key, paidIn_, DailyHours(e.wageCode))
                                    : Amount(month, u"UCRETI");
    slip.monthlyWage =
        options_.Saatgun ? WageToMonthly(e.wageKind, slip.Ucreti, 30, DailyHours(e.wageCode)) : slip.Ucreti;
    // A difference payroll doesn't include the current month's debt.
    if (options_.Fark()) return;
    // If KACAYICI is set and closed parts are not included, neither branch applies and the slip
    // shows no debt from here.
    if (paidIn_ != companyMonth_ || Count(results_.Row(), u"KACAYICI") == 0)
        slip.tersBakiye = Amount(month, u"TERSBAKIYE");
    else if (options_.Ayicitop)  // the debt was deducted in the month's first part
        slip.tersBakiye =
            RowsOf(e.number, Sql(u"SELECT TERSBAKIYE, SICILNO FROM SICILAY WHERE %1", key.Part(1).Condition()))
                .Number();
}

puantaj_record PayslipFigures::Calculate(const EmployeeMonth& key) const {
    Brut2NetInputs inputs;
    puantaj_record pj = results_.OpenPart(key.employee, &inputs);
    if (results_.IsMerged()) {
        pj.yuv_borcu = 0;  // the current month's payroll settles this rounding
        return pj;
    }
    // The days come from the inputs instead of the calculated difference. The worker's days are
    // capped: 26 normal and 6 leave days give 30, while the two separate counts stay as they are.
    if (options_.Fark() && options_.FGunNormBordrodan) {
        pj.ssk_norm_gun = inputs.mas.dev_normal_gun;
        pj.ssk_izin_gun = inputs.mas.Dev_izin_gun;
        pj.isci_gun = std::min(pj.ssk_norm_gun + pj.ssk_izin_gun, 30.0);
    }
    results_.AddRefundAtExit(key.employee, pj);
    return pj;
}

// Takes `pj` by value because it may be cleared here. Merged results are added to the totals first
// and then emptied, so the cumulative figures are worked out without them and the research part is
// skipped.
void PayslipFigures::AddMainPeriod(Payslip& slip, puantaj_record pj, const TDataSet& month) const {
    puantaj_record& tpj = slip.tpj;
    AddInWholeCents(tpj, pj);
    if (results_.IsMerged()) pj = {};
    // Moves one discount into the other without changing their sum: 300 and 120 become 420 and 0.
    if (tpj.sak_indirim > 0) tpj.sak_indirim += std::exchange(tpj.ozel_indirim, 0);

    const TNormalPuantajHesap normal(paidIn_.year, paidIn_.month);
    const TFarkPuantajHesap difference(paidIn_.year, paidIn_.month);
    // Both calculators live until the end of the method, so the reference stays valid. The cast
    // gives the two different classes a common type.
    const TPuantajHesap& calculator = options_.Fark() ? static_cast<const TPuantajHesap&>(difference) : normal;
    slip.kumGvMat = calculator.KumuleGelirVergisiMatrahi(pj, month);
    slip.kumGv = calculator.KumuleGelirVergisi(pj, month);
    slip.kumAsgUcrMat = calculator.KumASGUCRGelirVergisiMatrahi(pj, month);
    if (pj.Arge) AddResearch(slip, pj, month);
}

// Calculates the research figures for all parts of the month that the payslip includes. `pj` is only the open part.
void PayslipFigures::AddResearch(Payslip& slip, const puantaj_record& pj, const TDataSet& month) const {
    const puantaj_record& all = slip.tpj;
    Payslip::Research& r = slip.research;
    // Remote days can't exceed the days worked and on leave: with 20 + 2 days and 25 remote ones,
    // the result is 22.
    r.remoteDays = std::min<double>(std::max<double>(pj.ssk_norm_gun + pj.ssk_izin_gun, 0), pj.UzakCalismaGun);
    r.days = AddIfFullTimeArge(pj, pj.maden_gun, pj.ssk_izin_gun);
    r.remoteResearchDays = std::min<double>(pj.maden_gun, pj.UzakArgeGun);
    double before = Amount(month, u"GV_MAT") + Amount(month, u"ARGE_GV_MAT");
    // The totals now cover the closed parts too, so their days are added, and the earlier tax base
    // must be the one from before the first part. The base of the open part would count the closed
    // ones twice.
    if (options_.Ayicitop) {
        const EmployeeMonth key = month_.Employee(slip.employee.number);
        for (const TXQuery& row :
             RowsOf(key.employee,
                    Sql(u"SELECT SICILNO, DEV_MADEN_GUN, DEV_IZIN_GUN FROM SICILAY WHERE %1", key.Condition())))
            r.days += AddIfFullTimeArge(pj, Amount(row, u"DEV_MADEN_GUN"), Amount(row, u"DEV_IZIN_GUN"));
        for (const TXQuery& row : RowsOf(key.employee, Sql(u"SELECT SICILNO, GV_MAT, ARGE_GV_MAT FROM SICILAY WHERE %1",
                                                           key.Part(1).Condition())))
            before = Amount(row, u"GV_MAT") + Amount(row, u"ARGE_GV_MAT");
    }
    // In this case gv_mat_hes includes the research base: 30,000 with 20,000 for research leaves
    // 10,000 as the other base. Tax and exemption are already in the totals.
    if (Count(month, u"YERINDE_ARGE") == 1) {
        r.otherTaxBase = all.gv_mat_hes - all.arge_gv_mat_hes;
        r.tax = all.gv_tut;
        r.exemptTax = all.arge_gv_terkin_tutar;
        return;
    }
    r.otherTaxBase = all.gv_mat_hes;
    // Here the two bases are separate, so the full tax is worked out on their sum, on top of the
    // earlier base. If that gives 6,000 and 2,000 was charged, the exemption is 4,000.
    r.tax = results_.TaxOn(before, RoundAmount(all.gv_mat_hes) + RoundAmount(all.arge_gv_mat_hes));
    r.exemptTax = r.tax - all.gv_tut;
}

// Merges the payroll lines of the month's parts into one item per kind and number, and counts the
// worked days along the way.
void PayslipFigures::ReadItems(Payslip& slip, const EmployeeMonth& key) const {
    const QString quantity =
        options_.Fark() && options_.FGunNormBordrodan
            ? Sql(u"(SELECT SUM(P.DEGER) FROM PUANTAJ P WHERE %1 AND P.SICILNO = T.SICILNO AND P.TIP = T.TIP AND "
                  "P.SIRA_NO = T.SIRA_NO)",
                  key.ConditionOfAllParts(u"P"))
            : u"T.DEGER"_s;
    const double GS = DailyHours(slip.employee.wageCode);
    const QString lines =
        Sql(u"SELECT T.SICILNO, T.TIP, T.SIRA_NO, %1 DEGER, T.TUTAR, T.NETI, D.CARPAN, D.SSK_GUN, K.KYKM_ADI FROM %2 T "
            u"%6 JOIN "
            "SICILAY M ON (M.ISYERI = T.ISYERI AND M.SICILNO = T.SICILNO AND M.YIL = T.YIL AND M.AY = T.AY AND M.AYICI "
            "= %3) %6 JOIN HESAPDET D ON (D.ISYERI = T.ISYERI AND D.YIL = T.YIL AND D.AY = T.AY AND D.AYICI = T.AYICI "
            "AND D.HESAPKODU = M.HESAPKODU AND D.TIP = T.TIP AND D.SIRA_NO = T.SIRA_NO) LEFT OUTER JOIN KYKM_AD K ON "
            "(K.TIP = T.TIP AND K.SIRA_NO = T.SIRA_NO) WHERE %4 AND T.TIP IN (1,2,3,4) AND (T.DEGER <> 0 OR T.TUTAR <> "
            "0)%5 ORDER BY T.TIP, T.SIRA_NO, T.AYICI",
            Raw(quantity), Raw(options_.Fark() ? u"FPuantaj"_s : u"Puantaj"_s),
            // Settled differences have an AYICI of their own, but belong to the employee's row for the whole month.
            Raw(options_.Fark() ? u"0"_s : u"T.AYICI"_s),
            options_.Ayicitop ? key.ConditionOfAllParts(u"T") : key.Condition(u"T"),
            Raw(options_.HasOnlyClosedParts() ? u" AND T.AYICI <> 0"_s : QString()),
            // Lines that remain from an earlier wage code are not paid, so the inner join leaves them out. Settled
            // differences have no item definitions, so they need the outer join.
            Raw(options_.Fark() ? u"LEFT OUTER"_s : u"INNER"_s));
    for (const TXQuery& line : RowsOf(key.employee, lines)) {
        const auto [kind, number] = ItemKey::OfRow(line);
        std::vector<PayslipItem>& items = slip.items[kind];
        // Comparing with the last item is enough because the query sorts by type, number and part.
        // Two parts with 100 and 50 for the same number become one item of 150. An item without a
        // name shows its number.
        if (items.empty() || items.back().number != number) {
            const QString name = Text(line, u"KYKM_ADI").trimmed();
            items.push_back({number, name.isEmpty() ? QString::number(number) : name});
        }
        const char unit = Letter(line, u"CARPAN", ' ');
        // Converts the quantity to days: 15 at 7.5 a day gives 2. A day value of 0 leaves the
        // quantity as it is and avoids the division.
        const double value = Amount(line, u"DEGER"), ofDay = ValueOfDay(unit, slip.employee.wageKind, GS);
        const double days = ofDay == 0 ? value : value / ofDay;
        const bool showsDays = (options_.Saatgun || options_.IsDesignedSummary()) && IsPay(kind) &&
                               unit == (slip.employee.wageKind == 'S' ? 'U' : 'S');
        PayslipItem& item = items.back();
        item.quantity += showsDays ? days : value;
        item.amount += Amount(line, u"TUTAR");
        item.net += Amount(line, u"NETI");
        // This is set anew from the running amount rather than added up, so an employee counts
        // once however many parts the item has.
        item.employeeCount = item.amount > 0;
        if (IsPay(kind) && Letter(line, u"SSK_GUN") != 'H' && IsTimeMultiplier(unit)) slip.workedDays += days;
    }
}

// Fills one of the two premium groups, depending on SSKDURUM. The unemployment shares are taken
// out of both premiums, and their base is given separately, as 0 if there is no such premium.
void PayslipFigures::FillPremiums(Payslip& slip, const TDataSet& month) const {
    const puantaj_record& p = slip.tpj;
    (Letter(month, u"SSKDURUM") == 'E' ? slip.retireePremiums : slip.ordinaryPremiums) = {
        double(p.ssk_norm_gun), double(p.ssk_izin_gun), p.ssk_isvr_mat_hes, RoundAmount(p.ssk_isci - p.isz_isci),
        RoundAmount(p.ssk_isvr - p.isz_isvr)};
    slip.issizlikmat = p.isz_isci + p.isz_isvr != 0 ? p.ssk_isvr_mat_hes : 0;
    slip.odenecekSSK = EmployerPremiumOnWorkersBase(p, month_);
    // Keeps just the negative side: a net of -50 gives -50, a net of 120 gives 0.
    slip.negativeNets = std::min(p.net_ucret, 0.0);
    if (slip.hasCurrencyWage) slip.currencyNet = p.net_ucret;
}

// Adds this employee's share of the support, so that the sum is right for any group of a summary.
void PayslipFigures::AddMinimumWageSupport(Payslip& slip, const TDataSet& row) {
    const puantaj_record& p = slip.tpj;
    slip.showsKhk687 = options_.prgno == 142 && p.KHK687_TERKIN_TUTAR > 0;
    slip.showsSupport = sharing_ != Support::None;
    if (sharing_ == Support::Whole) {
        // The first payslip takes the whole support and leaves zeros for the following ones, so a
        // sum over all of them contains it once.
        slip.supportDays = std::exchange(support_.Gun, 0);
        slip.supportAmount = std::exchange(support_.Tutar, 0);
    } else if (support_.IsverenPrimi != 0 && IsSupportedDocument(Text(row, u"SSKBELGE"))) {
        // The condition above keeps the divisor from being zero. An employee with 2,000 of a total
        // premium of 50,000 has a share of 0.04, which is 12 of 300 days and 400 of an amount of
        // 10,000.
        const double share = PremiumForSupport(p, p.ToplamSskTerkinTutari) / support_.IsverenPrimi;
        slip.supportDays = support_.Gun * share;
        slip.supportAmount = support_.Tutar * share;
    }
}
