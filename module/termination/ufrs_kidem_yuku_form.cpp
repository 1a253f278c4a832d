/*
 * Values the severance pay of each employee as of an exit date: the gross amount is discounted
 * from retirement back to that date and then weighted by the chance that the employee stays until
 * then. The button handler checks the two factors, lets the base form prepare the selection and
 * passes both factors to the report thread. There, Columns supplies the headings and ValuesOfPay
 * the figures of each liability.
 */
#include "module/termination/ufrs_kidem_yuku_form.h"

#include <cmath>

#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/controls/zel_mask_edit.h"
#include "framework/foundation/messages.h"
#include "module/common/payroll_text.h"
#include "module/shell/entered_dates.h"
#include "module/shell/refusal.h"
#include "module/termination/liability_thread.h"
#include "platform/controls/standard.h"
#include "platform/runtime/clock.h"

#include "module/termination/ufrs_kidem_yuku_form.form.inc"

namespace {

const ProgramForm<TUFRSKidemYukuForm> registration;

enum { TotalText = 528, GrandTotalText = 12242 };

QString Heading(int number) { return UpperTurkish(PayrollText(number)); }

class TUFRSKidemYukuThread : public TLiabilityThread {
public:
    TUFRSKidemYukuThread(TRaporForm& form, const LiabilityOptions& options, double rate, double probability)
        : TLiabilityThread(form, options), RFaizOran(rate), ROlasilik(probability) {
        totalLabel_ = Heading(TotalText);
        grandTotalLabel_ = Heading(GrandTotalText);
        repeatsTotal_ = true;
    }

private:
    // The last eight columns, from heading 14397 on, take the results of ValuesOfPay in the same
    // order. A column added or moved here needs the same change there.
    std::vector<ReportColumn> Columns() const override {
        return {{Heading(154)},
                {Heading(1617)},
                {Heading(1099)},
                {Heading(306)},
                {Heading(464)},
                AmountColumn(Heading(288)),
                {Heading(14394)},
                {Heading(593)},
                {Heading(594)},
                {Heading(14395)},
                {Heading(14396), zdstOran},
                {Heading(14397), zdstTutar},
                AmountColumn(Heading(14398)),
                {Heading(14399)},
                {Heading(14400)},
                {Heading(14401), zdstKur},
                AmountColumn(Heading(14402)),
                {Heading(14403) + u' ' + FloatToText(ROlasilik), zdstKur},
                AmountColumn(Heading(14404))};
    }

    // The retirement date on the card. If there is none, men retire after 25 years of insurance and women after 20.
    static TDateTime RetirementDateOf(const Liability& liability) {
        const TDateTime known = liability.Kidem.FieldByName(u"EMEKLILIK_TARIHI")->AsDateTime();
        if (known > 0) return known;
        const TDateTime insured = liability.Kidem.FieldByName(u"SIGORTA_ILK_GIR_TAR")->AsDateTime();
        // Anything but "E" counts as a woman, an empty field included. Without a first insurance
        // date the months run from GirisTar. A man insured on 1 March 2000 gets 1 March 2025 plus
        // one day, so 2 March 2025.
        const int months = Text(liability.employee, u"CINSIYETI") == u"E" ? 300 : 240;
        return AddMonths(insured > 0 ? insured : liability.pay.GirisTar, months) + 1;
    }

    Values ValuesOfPay(const Liability& liability) const override {
        const Severance& pay = liability.pay;
        const TDateTime EmeklilikTarihi = RetirementDateOf(liability);
        // Days left until retirement. A date that has passed gives 0, which makes both powers
        // below 1 and leaves the gross amount unchanged.
        const int EKGS = std::max(0, int(EmeklilikTarihi - liability.exit));
        const double years = double(EKGS) / (pay.YilKacGun > 0 ? pay.YilKacGun : 365);
        // With 10 percent interest and 730 days in years of 365, years is 2 and IskOran is 0.8264,
        // so a gross of 100000 becomes 82644.63. A ROlasilik of 0.9 gives 0.81 and a final amount
        // of 66942.15.
        const double IskOran = std::pow(1 / (1 + RFaizOran / 100), years);
        const double OlasilikOran = std::pow(ROlasilik, years);
        const double IndKidBrut = IskOran * pay.Kbrut;
        return {pay.KEsasKaz, pay.Kbrut,    Variant::Date(EmeklilikTarihi), EKGS, IskOran,
                IndKidBrut,   OlasilikOran, IndKidBrut * OlasilikOran};
    }

    const double RFaizOran;  // yearly interest in percent
    const double ROlasilik;  // probability that an employee stays for another year
};

}  // namespace

void TUFRSKidemYukuForm::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk::FormCreate(Sender);
    CikisTar->SetText(DateToText(Today()));
    neOlasilik->SetText(u"1"_s);
}

void TUFRSKidemYukuForm::RaporBtn1Click(TObject* Sender) {
    const double rate = neFaizOran->AsFloat();
    const double probability = neOlasilik->Text().trimmed().isEmpty() ? 1 : neOlasilik->AsFloat();
    // At -100 the discount factor would divide by zero, and below that pow would get a negative
    // base, which has no real result for a fractional number of years. The latter also holds for a
    // negative probability.
    if (rate <= -100) Refuse(*neFaizOran, u"Faiz oranı -100'den büyük olmalıdır."_s);
    if (probability < 0) Refuse(*neOlasilik, u"Olasılık katsayısı eksi olamaz."_s);
    TZuvuOnSorguFormEk::RaporBtn1Click(Sender);
    IncludeLeaversSince(*this, DateOrToday(*CikisTar));
    RunReport<TUFRSKidemYukuThread>(
        LiabilityOptions{DateOrToday(*CikisTar), cbDegisenDegBasim->Checked(), sirkum->Checked()}, rate, probability);
}

#include "moc_ufrs_kidem_yuku_form.cpp"
