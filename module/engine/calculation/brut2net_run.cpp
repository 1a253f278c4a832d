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
    : employerUnemploymentIncentive(IsYes(Sicilay, u"SSK_ISZ_ISVR_TESVIK")),
      netAgreed(IsYes(Sicilay, u"NETTENGIT")),
      minimumWageEarner(IsYes(Sicilay, u"ASGARI_UCRETLI")),
      exemptFromMinimumWageTax(IsYes(Sicilay, u"S_YEDEK2")),
      remissionDays(Amount(Sicilay, u"K4447_GM26_HESAPLANAN_GUN")) {}

void CalculateBrut2Net(puantaj_record& Pj, const PayrollParameters& P, const Brut2NetRequest& Request) {
    Brut2NetRun(Pj, P, Request).Run();
}

Brut2NetRun::Brut2NetRun(puantaj_record& pj, const PayrollParameters& parameters, const Brut2NetRequest& request)
    : Pj(pj), P(parameters), R(request), inputs_(request.Inputs ? *request.Inputs : ownInputs_), Mas(inputs_.mas) {}

Brut2NetRun::~Brut2NetRun() = default;

void Brut2NetRun::Run() {
    Pj = {};
    ReadPeriod();
    CheckParameters();
    ReadEmployeeMonths();
    if (R.Fark) TakeCurrentStampTax();
    if (R.Fark)
        hesap_ = std::make_unique<TFarkPuantajHesap>(farkYil_, farkAy_);
    else
        hesap_ = std::make_unique<TNormalPuantajHesap>(yil_, ay_);
    // The parts are those of the current month, not of the one that a difference is for.
    const int part = R.Fark ? 0 : closedParts_;
    sicilKanun_ = hesap_->SicilKanun(isyeri_, R.SicilNo, part);
    if (!R.Inputs && !LoadInputs()) {
        CheckNothingToPay();
        return;
    }
    Mas.GS = GetDailyHours(Mas.GS, Amount(*P.Sirket, u"GUNLUK_SAAT"));
    CheckInputs();

    PassLines();
    Pj.gv_mat = Mas.gv_mat;
    Pj.gv_kum = Mas.gv_kum;
    Pj.ASGKUMGV_MAT = Mas.ASGKUMGV_MAT;
    Pj.ASGGV_IND = Mas.ASGGV_IND;
    Pj.ASGDV_IND = Mas.ASGDV_IND;
    AddCarriedExcess();
    FlightCrewStampTax();
    CountDays();
    CalculatePremiums();
    ApplyPrivateInsuranceExemption(Pj, inputs_, P, R.SicilNo, R.SigortaMuafList);
    CalculateIncomeTax();
    CalculateStampTax();
    CalculateNetPay();
    CalculateAllowance();
    CalculateRemissions();
    AdjustNetPay();
    RoundNetPay();
    SettleRounding();
    Pj.NeteEklenecekSarkanTutar = CarriedAmountToNet();
    if (!R.Inputs && R.CountDenominations) CountDenominations(Pj.paralar, Pj.net_ucret);
    CloseDays();
}

void Brut2NetRun::ReadPeriod() {
    const bool replaced = R.Yil >= 1 && R.Ay >= 1;
    yil_ = replaced ? R.Yil : Count(*P.Sirket, u"SIMDIKIYIL");
    ay_ = replaced ? R.Ay : Count(*P.Sirket, u"SIMDIKIAY");
    const bool ofCurrentMonth = R.FarkYil == 0 && R.FarkAy == 0;
    farkYil_ = ofCurrentMonth ? yil_ : R.FarkYil;
    farkAy_ = ofCurrentMonth ? ay_ : R.FarkAy;
    isyeri_ = Text(*P.Sirket, u"ISYERI");
    closedParts_ = R.OfWholeMonth ? 0 : ClosedParts({{yil_, ay_}, isyeri_}, *P.Sirket);
    yuvBoAl_ = Letter(*P.KodPrm, u"YUVBOAL", 'A');
    k5510M80_ = TK5510M80::DoGetIsVersionOK(farkYil_, farkAy_);
}

void Brut2NetRun::ReadEmployeeMonths() {
    // Another month goes by its own main row: the flags may have changed since, and a leaver has no row today.
    const bool isCompanyMonth = yil_ == Count(*P.Sirket, u"SIMDIKIYIL") && ay_ == Count(*P.Sirket, u"SIMDIKIAY");
    const int currentPart = isCompanyMonth ? Count(*P.Sirket, u"KACAYICI") : 0;
    const auto read = [&](int year, int month, int part) {
        const RowsOf months(
            R.SicilNo,
            Sql(u"SELECT SSK_ISZ_ISVR_TESVIK, NETTENGIT, ASGARI_UCRETLI, K4447_GM26_HESAPLANAN_GUN, "
                "S_YEDEK2, SICILNO, AYICI FROM SICILAY WHERE ISYERI = %1 AND SICILNO = %2 AND YIL = %3 AND "
                "AY = %4 AND AYICI IN (0, %5)",
                isyeri_, R.SicilNo, year, month, part),
            RowsOf::WithoutLines);
        for (const TXQuery& row : months) {
            const MonthFlags flags(row);
            if (Count(row, u"AYICI") == part) current_ = flags;
            if (Count(row, u"AYICI") == 0) main_ = flags;
        }
        return !months.IsEmpty();
    };
    // Who has left since is paid a difference by what held for him then.
    if (!read(yil_, ay_, currentPart) && R.Fark) read(farkYil_, farkAy_, 0);
}

void Brut2NetRun::TakeCurrentStampTax() {
    const TDataSet& period = P.KodPrm->FindField(u"SIMDIKIYIL") ? *P.KodPrm : *P.Sirket;
    const QString sql = Sql(u"SELECT DAMGA FROM GLOB WHERE ISYERI =  %1 AND YIL = %2 AND AY = %3",
                            Text(*P.KodPrm, u"ISYERI"), Count(period, u"SIMDIKIYIL"), Count(period, u"SIMDIKIAY"));
    const auto rate = UnchangedPayroll::Once(sql, [&]() -> std::optional<double> {
        TXQuery glob(nullptr);
        if (!glob.RecSQL(sql)) return {};
        return glob.Field(0)->AsFloat();
    });
    if (rate) P.Glob->FieldByName(u"DAMGA")->SetAsFloat(*rate);
}

void Brut2NetRun::Refuse(const QString& why) const {
    throw EPayrollError(u"%1 sicil numaralı personelin %2/%3 ayı hesaplanamadı: %4"_s.arg(
        R.SicilNo, QString::number(farkAy_), QString::number(farkYil_), why));
}

void Brut2NetRun::CheckParameters() const {
    if (P.Glob->IsEmpty()) Refuse(u"o ayın yasal tanımlamaları yok (14 numaralı program)."_s);
    if (P.Gelir->IsEmpty()) Refuse(u"o yılın gelir vergisi tablosu yok (15 numaralı program)."_s);
    if (P.KodPrm->IsEmpty()) Refuse(u"işyerinin özel parametreleri yok (13 numaralı program)."_s);
}

void Brut2NetRun::CheckInputs() const {
    if (Mas.GS <= 0) Refuse(u"günlük çalışma saati girilmemiş. 1 numaralı programda giriniz."_s);
    // A difference payroll has the change of the wage there, and a wage may fall.
    if (!R.Fark && Mas.Ucreti < 0) Refuse(u"ücreti sıfırdan küçük."_s);
}

// Without lines there is nothing to calculate; lines that can't be read would be a month without pay.
void Brut2NetRun::CheckNothingToPay() const {
    TXQuery lines(nullptr);
    if (lines.RecSQL(TXQuery::SQLWithNoLock(Sql(u"SELECT TIP FROM %1 WHERE ISYERI = %2 AND SICILNO = %3 AND YIL = %4 "
                                                "AND AY = %5 AND AYICI = 0 AND TUTAR <> 0",
                                                Raw(R.Fark ? u"FPUANTAJ"_s : u"PUANTAJ"_s), isyeri_, R.SicilNo,
                                                farkYil_, farkAy_))))
        Refuse(u"sicil kartı, ek bilgileri ya da hesap kodu eksik."_s);
}

bool Brut2NetRun::LoadInputs() {
    return LoadBrut2NetInputs(
        ownInputs_, *P.Sirket,
        {.SicilNo = R.SicilNo, .Yil = R.Yil, .Ay = R.Ay, .Fark = R.Fark, .FarkYil = farkYil_, .FarkAy = farkAy_});
}

// The card has the latest employment alone.
bool Brut2NetRun::LeavesInMonth() const {
    const CompanyMonth month{{farkYil_, farkAy_}, isyeri_};
    return Mas.giristar > month.LastDay() ? Employments::Of(month.Employee(R.SicilNo)).EndIn(month)
                                          : month.Contains(Mas.Cikistar);
}
bool Brut2NetRun::ClosesRoundingAtYearEnd() const { return farkAy_ == 12 && IsYes(*P.KodPrm, u"YUVKAPAT"); }
