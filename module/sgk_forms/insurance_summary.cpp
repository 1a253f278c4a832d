/*
 * Accumulates employee-months in premium document buffers and applies premium rates only when the
 * totals are asked for. RowsSql selects the rows, Add passes each one through FillPremiumDocRecord
 * into the shared buffers and notes the company, status and document kind, and Totals uses these
 * to read the rates. Totals needs at least one Add before it, because last_ is null until then.
 */
#include "module/sgk_forms/insurance_summary.h"

#include "module/common/payroll_settings.h"
#include "module/sgk_forms/form_texts.h"
#include "module/sgk_forms/selected_employees.h"

QString InsuranceSummary::RowsSql() {
    return Sql(
        u"SELECT M.*, SICILAYOTR.SSKDURUM, SICILAYOTR.CINSIYETI, SICILAYOTR.GIRISTARIHI, SICILAYOTR.CIKISTARIHI, "
        "H.SSK SIGORTALI FROM SICILAYOTR JOIN HESAP H ON %1 JOIN SICILAY M ON M.ISYERI = SICILAYOTR.ISYERI AND "
        "M.SICILNO = SICILAYOTR.SICILNO AND M.YIL = SICILAYOTR.YIL AND M.AY = SICILAYOTR.AY WHERE M.AYICI = 0",
        WageCodeOfMonthCondition());
}

void InsuranceSummary::Add(CompanyPayroll& payroll, const TDataSet& row) {
    constexpr size_t subtotal = 3, apprenticeBranch = 3;
    const QString employee = Text(row, u"SICILNO");
    const Employments& works = payroll.EmploymentsOf(employee);
    // Dates from the employments take precedence; the row's own columns are used only if no
    // employment fits.
    const auto entered = works.LatestBegunBy(payroll.month.LastDay());
    const auto left = works.LastExitIn(payroll.month);
    const PremiumDocEmployee insured{.SicilAy = row,
                                     .HesapSsk = IsYes(row, u"SIGORTALI"),
                                     .SskDurum = Letter(row, u"SSKDURUM", 'N'),
                                     .Cinsiyet = Letter(row, u"CINSIYETI", 'E'),
                                     .GirisTar = entered ? entered->entry : DateOf(row, u"GIRISTARIHI"),
                                     .CikisTar = left ? left->exit : DateOf(row, u"CIKISTARIHI")};
    puantaj_record Pj = payroll.OpenPart(employee);

    const InCompany company(payroll.month.company);
    const double baseBefore = buffers_.mats[subtotal].topmat;
    sskmat_rec basesBefore = buffers_.sskmat;
    FillPremiumDocRecord(buffers_, payroll.queries.Parameters(), insured, Pj, document_);
    const bool isApprentice = insured.SskDurum == 'C';
    // For an apprentice only the base at index 3 keeps what the call added. The other bases and
    // the subtotal return to the values saved before it.
    if (isApprentice) {
        buffers_.mats[subtotal].topmat = baseBefore;
        basesBefore[apprenticeBranch] = buffers_.sskmat[apprenticeBranch];
        buffers_.sskmat = basesBefore;
    }
    last_ = &payroll;
    // Premium rates of apprentices must not be applied to the bases of other employees.
    if (isApprentice && !status_.isEmpty() && status_ != u"C") return;
    // The last employee who isn't an apprentice decides the rates; an apprentice does so only
    // while no other status was stored.
    status_ = QChar::fromLatin1(insured.SskDurum);
    kind_ = Text(row, u"SSKBELGE");
}

PremiumDocBuffers InsuranceSummary::Totals() const {
    // The rates go into a copy, so rows can still be added afterwards.
    PremiumDocBuffers totals = buffers_;
    ReadSGKPremiumRates(totals, last_->queries.Parameters(), document_, status_, kind_, false);
    return totals;
}
