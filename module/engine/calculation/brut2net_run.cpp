/*
 * Takes one employee's month through the whole calculation from gross to net pay. Run sets the
 * months, checks the legal parameters and loads the inputs unless the caller has passed them. Then
 * it goes through the steps in a fixed order: lines, premiums, income tax, stamp tax, net pay and
 * rounding. The steps share the result `Pj` and the month record `Mas`, and later ones build on
 * what earlier ones have left there. Data that would give a wrong payroll stops the run with an
 * EPayrollError that names the employee and the month.
 */
#include "module/engine/calculation/brut2net_run.h"

#include "framework/data/xquery.h"
#include "framework/foundation/sql_text.h"
#include "module/engine/calculation/brut2net_loader.h"
#include "module/engine/incentives/k5510m80.h"
#include "module/common/payroll_numbers.h"
#include "module/common/daily_hours.h"
#include "module/common/denominations.h"
#include "module/common/employments.h"
#include "module/engine/calculation/premium_steps.h"
#include "module/common/unchanged_payroll.h"

MonthFlags::MonthFlags(const TDataSet& Sicilay)
    : hasEmployerUnemploymentIncentive(IsYes(Sicilay, u"SSK_ISZ_ISVR_TESVIK")),
      hasAgreedNet(IsYes(Sicilay, u"NETTENGIT")),
      isMinimumWageEarner(IsYes(Sicilay, u"ASGARI_UCRETLI")),
      hasMinimumWageExemption(IsYes(Sicilay, u"S_YEDEK2")),
      remissionDays(Amount(Sicilay, u"K4447_GM26_HESAPLANAN_GUN")) {}

void CalculateBrut2Net(puantaj_record& Pj, const PayrollParameters& P, const Brut2NetRequest& Request) {
    Brut2NetRun(Pj, P, Request).Run();
}

// `inputs_` refers to the caller's inputs or to `ownInputs_`, and `Mas` is bound through it, so
// `inputs_` must be declared before `Mas`. Passed inputs are used in place, not copied: changes to
// `Mas` reach the caller, and his object must outlive the run.
Brut2NetRun::Brut2NetRun(puantaj_record& pj, const PayrollParameters& parameters, const Brut2NetRequest& request)
    : Pj(pj), P(parameters), R(request), inputs_(request.Inputs ? *request.Inputs : ownInputs_), Mas(inputs_.mas) {}

Brut2NetRun::~Brut2NetRun() = default;

void Brut2NetRun::Run() {
    Pj = {};
    ReadPeriod();
    // Has to follow ReadPeriod, because the message of a refusal names the calculated month.
    CheckParameters();
    ReadEmployeeMonths();
    // Writes into the GLOB row, so it has to wait until CheckParameters has made sure that there
    // is one.
    if (R.Fark) UseCurrentStampTaxRate();
    if (R.Fark)
        hesap_ = std::make_unique<TFarkPuantajHesap>(calculated_.year, calculated_.month);
    else
        hesap_ = std::make_unique<TNormalPuantajHesap>(current_.year, current_.month);
    // `closedPartCount_` is that of the current month, not of the past month that a difference payroll corrects.
    const int part = R.Fark ? 0 : closedPartCount_;
    sicilKanun_ = hesap_->SicilKanun(isyeri_, R.SicilNo, part);
    // If there is nothing to pay, the run ends with the cleared `Pj` and no error.
    if (!R.Inputs && !LoadInputs()) {
        RefuseUnreadableLines();
        return;
    }
    // Must come before CheckInputs, which refuses daily hours of 0 or less.
    Mas.GS = GetDailyHours(Mas.GS, Amount(*P.Sirket, u"GUNLUK_SAAT"));
    CheckInputs();

    AddUpLines();
    // `Pj` was cleared at the start, so the sums carried from earlier have to be copied in before
    // the tax steps.
    Pj.gv_mat = Mas.gv_mat;
    Pj.gv_kum = Mas.gv_kum;
    Pj.ASGKUMGV_MAT = Mas.ASGKUMGV_MAT;
    Pj.ASGGV_IND = Mas.ASGGV_IND;
    Pj.ASGDV_IND = Mas.ASGDV_IND;
    AddCarriedExcess();
    ApplyFlightCrewStampTaxExemption();
    RoundAndLimitDays();
    CalculatePremiums();
    ApplyPrivateInsuranceExemption(Pj, inputs_, P, R.SicilNo, R.SigortaMuafList);
    CalculateIncomeTax();
    CalculateStampTax();
    CalculateNetPay();
    CalculateAllowance();
    CalculateRemissions();
    AdjustNetPay();
    RoundNetPay();
    SettleCarriedRounding();
    Pj.NeteEklenecekSarkanTutar = CalculateNetLostToCarriedEarnings();
    // Comes after the rounding, so that the notes and coins add up to the final net pay. It is
    // skipped for passed inputs, even if the caller asks for it.
    if (!R.Inputs && R.CountDenominations) CountDenominations(Pj.paralar, Pj.net_ucret);
    ClearUncountedDays();
}

void Brut2NetRun::ReadPeriod() {
    const YearMonth ofCompany{Count(*P.Sirket, u"SIMDIKIYIL"), Count(*P.Sirket, u"SIMDIKIAY")};
    current_ = R.Yil >= 1 && R.Ay >= 1 ? YearMonth{R.Yil, R.Ay} : ofCompany;
    // With 2024/5 as the current month and 2023/11 as the month to correct, `calculated_` is
    // 2023/11, while `current_` and the count of closed parts stay with 2024/5.
    calculated_ = R.FarkYil == 0 && R.FarkAy == 0 ? current_ : YearMonth{R.FarkYil, R.FarkAy};
    isyeri_ = Text(*P.Sirket, u"ISYERI");
    closedPartCount_ = R.IgnoreClosedParts ? 0 : CountClosedParts({current_, isyeri_}, *P.Sirket);
    yuvBoAl_ = Letter(*P.KodPrm, u"YUVBOAL", 'A');
    k5510M80_ = TK5510M80::DoGetIsVersionOK(calculated_.year, calculated_.month);
}

void Brut2NetRun::ReadEmployeeMonths() {
    // For a month other than the company's current one, read that month's own row: the flags may have changed since
    // then, and an employee who has left has no row in the current month.
    const bool isCompanyMonth = current_ == YearMonth{Count(*P.Sirket, u"SIMDIKIYIL"), Count(*P.Sirket, u"SIMDIKIAY")};
    const int currentPart = isCompanyMonth ? Count(*P.Sirket, u"KACAYICI") : 0;
    const auto read = [&](YearMonth month, int part) {
        const RowsOf months(
            R.SicilNo,
            Sql(u"SELECT SSK_ISZ_ISVR_TESVIK, NETTENGIT, ASGARI_UCRETLI, K4447_GM26_HESAPLANAN_GUN, "
                "S_YEDEK2, SICILNO, AYICI FROM SICILAY WHERE ISYERI = %1 AND SICILNO = %2 AND YIL = %3 AND "
                "AY = %4 AND AYICI IN (0, %5)",
                isyeri_, R.SicilNo, month.year, month.month, part),
            RowsOf::WithoutLines);
        for (const TXQuery& row : months) {
            const MonthFlags flags(row);
            // With 2 closed parts, the row of part 2 fills `lastClosedPart_` and the row of part 0
            // fills `openPart_`. Without closed parts the one row of part 0 fills both.
            if (Count(row, u"AYICI") == part) lastClosedPart_ = flags;
            if (Count(row, u"AYICI") == 0) openPart_ = flags;
        }
        return !months.IsEmpty();
    };
    // An employee who has left since then has no current row, so his difference payroll uses the flags of the past
    // month.
    if (!read(current_, currentPart) && R.Fark) read(calculated_, 0);
}

void Brut2NetRun::UseCurrentStampTaxRate() {
    // The current period is taken from the company parameters if they have it, or else from the
    // company row.
    const TDataSet& period = P.KodPrm->FindField(u"SIMDIKIYIL") ? *P.KodPrm : *P.Sirket;
    const QString sql = Sql(u"SELECT DAMGA FROM GLOB WHERE ISYERI =  %1 AND YIL = %2 AND AY = %3",
                            Text(*P.KodPrm, u"ISYERI"), Count(period, u"SIMDIKIYIL"), Count(period, u"SIMDIKIAY"));
    // The optional lets a missing row be remembered too. The rate of the past month then stays in
    // use.
    const auto rate = UnchangedPayroll::Once(sql, [&]() -> std::optional<double> {
        TXQuery glob(nullptr);
        if (!glob.RecSQL(sql)) return {};
        return glob.Field(0)->AsFloat();
    });
    // Changes the row in `P.Glob` itself, so everything that reads DAMGA from it afterwards gets
    // the current rate.
    if (rate) P.Glob->FieldByName(u"DAMGA")->SetAsFloat(*rate);
}

// Always throws, so the checks need no return after it.
void Brut2NetRun::Refuse(const QString& why) const {
    throw EPayrollError(u"%1 sicil numaralı personelin %2/%3 bordrosu hesaplanamadı: %4"_s.arg(
        R.SicilNo, QString::number(calculated_.month), QString::number(calculated_.year), why));
}

void Brut2NetRun::CheckParameters() const {
    if (P.Glob->IsEmpty()) Refuse(u"o ayın yasal tanımlamaları girilmemiş. 14 numaralı programda giriniz."_s);
    if (P.Gelir->IsEmpty()) Refuse(u"o yılın gelir vergisi tablosu girilmemiş. 15 numaralı programda giriniz."_s);
    if (P.KodPrm->IsEmpty()) Refuse(u"işyerinin özel parametreleri girilmemiş. 13 numaralı programda giriniz."_s);
}

void Brut2NetRun::CheckInputs() const {
    if (Mas.GS <= 0) Refuse(u"günlük çalışma saati girilmemiş. 1 numaralı programda giriniz."_s);
    // In a difference payroll `Ucreti` is the change of the wage, which may be negative.
    if (!R.Fark && Mas.Ucreti < 0) Refuse(u"ücreti eksi olamaz. 206 numaralı programda düzeltiniz."_s);
}

// An employee without payroll lines has nothing to calculate. Throws when he has lines with amounts that couldn't be
// loaded, since he would get no pay.
void Brut2NetRun::RefuseUnreadableLines() const {
    TXQuery lines(nullptr);
    if (lines.RecSQL(TXQuery::SQLWithNoLock(Sql(u"SELECT TIP FROM %1 WHERE ISYERI = %2 AND SICILNO = %3 AND YIL = %4 "
                                                "AND AY = %5 AND AYICI = 0 AND TUTAR <> 0",
                                                Raw(R.Fark ? u"FPUANTAJ"_s : u"PUANTAJ"_s), isyeri_, R.SicilNo,
                                                calculated_.year, calculated_.month))))
        Refuse(
            u"sicil kartındaki bilgiler ya da ücret hesap kodu eksik. 22 ve 21 numaralı programlarda kontrol "
            "ediniz."_s);
}

bool Brut2NetRun::LoadInputs() {
    // Passes `calculated_` and not the request's own fields, which may both be 0. MonthOf would
    // take those zeros as the month of a difference payroll.
    return LoadBrut2NetInputs(ownInputs_, *P.Sirket,
                              {.SicilNo = R.SicilNo,
                               .Yil = R.Yil,
                               .Ay = R.Ay,
                               .Fark = R.Fark,
                               .FarkYil = calculated_.year,
                               .FarkAy = calculated_.month});
}

// The card holds only the latest employment, so for a month before its entry the earlier employments are read.
bool Brut2NetRun::LeavesInMonth() const {
    // For May 2023, a card with entry on 10 January 2024 leads to the earlier employments, while
    // one with entry in 2022 is decided by its own leaving date.
    const CompanyMonth month{calculated_, isyeri_};
    return Mas.giristar > month.LastDay() ? Employments::Of(month.Employee(R.SicilNo)).EndIn(month)
                                          : month.Contains(Mas.Cikistar);
}
// Goes by the calculated month, so a difference payroll for a past December counts as well.
bool Brut2NetRun::ClosesRoundingAtYearEnd() const { return calculated_.month == 12 && IsYes(*P.KodPrm, u"YUVKAPAT"); }
