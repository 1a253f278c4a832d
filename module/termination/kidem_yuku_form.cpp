/*
 * Prints what the employees would cost in severance and notice pay if they left on a chosen date,
 * today unless the user changes it. The form gathers the date and two options and starts the
 * thread. The base class of the thread selects the employees, calculates and totals; the class
 * here supplies only the columns and the values of the pay.
 */
#include "module/termination/kidem_yuku_form.h"

#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_mask_edit.h"
#include "module/shell/entered_dates.h"
#include "module/termination/liability_thread.h"
#include "platform/controls/standard.h"
#include "platform/runtime/clock.h"

#include "module/termination/kidem_yuku_form.form.inc"

namespace {

const ProgramForm<TKidemYukuForm> registration;

class TKidemYukuThread : public TLiabilityThread {
    using TLiabilityThread::TLiabilityThread;

    // The eleven columns up to the days of severance belong to the person, and the other thirteen
    // must match ValuesOfPay in number and order, because BuildReport pairs them by index.
    std::vector<ReportColumn> Columns() const override {
        return {{u"SİCİL NO"_s},
                {u"T.C. KİMLİK NO"_s},
                {u"ADI SOYADI"_s},
                {u"CİNSİYETİ"_s},
                {u"DOĞUM TARİHİ"_s},
                AmountColumn(u"ÜCRETİ"_s),
                {u"SİG.GİR.TAR."_s},
                {u"GİRİŞ TARİHİ"_s},
                {u"ÇIKIŞ TARİHİ"_s},
                {u"Ç.GÜNÜ"_s, zdstNone, true},
                {u"K.GÜNÜ"_s, zdstOran, true},
                AmountColumn(u"KID.GÜNLÜK"_s),
                AmountColumn(u"KIDEM BRÜT"_s),
                AmountColumn(u"KIDEM DAMGA"_s),
                AmountColumn(u"KIDEM NET"_s),
                {u"İ.GÜNÜ"_s, zdstNone, true},
                AmountColumn(u"İHB.GÜNLÜK"_s),
                AmountColumn(u"İHBAR BRÜT"_s),
                AmountColumn(u"İHBAR VERGİ"_s),
                AmountColumn(u"İHBAR DAMGA"_s),
                AmountColumn(u"ASG.ÜCR. GV TERKİNİ"_s),
                AmountColumn(u"ASG.ÜCR. DV TERKİNİ"_s),
                AmountColumn(u"İHBAR NET"_s),
                AmountColumn(u"TOPLAM NET"_s)};
    }

    Values ValuesOfPay(const Liability& liability) const override {
        const Severance& pay = liability.pay;
        // A notice pay of 8,400 for 56 days gives 150 a day. Without days or pay the result is 0,
        // so nothing is divided by 0.
        const double dailyNotice = pay.IBrut > 0 && pay.IGun >= 1 ? pay.IBrut / pay.IGun : 0;
        return {pay.KEsasKaz, pay.Kbrut,  pay.KDamga,        pay.KNet,          pay.IGun, dailyNotice, pay.IBrut,
                pay.IGv,      pay.IDamga, pay.IAsgUcrGV_IND, pay.IAsgUcrDV_IND, pay.INet, pay.Total()};
    }
};

}  // namespace

void TKidemYukuForm::FormCreate(TObject* Sender) {
    TZuvuOnSorguFormEk::FormCreate(Sender);
    CikisTar->SetText(DateToText(Today()));
}

void TKidemYukuForm::RaporBtn1Click(TObject* Sender) {
    TZuvuOnSorguFormEk::RaporBtn1Click(Sender);
    // This must come before RunReport, because it widens the selection that the report works with.
    IncludeLeaversSince(*this, DateOrToday(*CikisTar));
    // The options are matched by position: the first box sets usesStoredAmounts, the second
    // joinsCompanies.
    RunReport<TKidemYukuThread>(
        LiabilityOptions{DateOrToday(*CikisTar), cbDegisenDegBasim->Checked(), sirkum->Checked()});
}

#include "moc_kidem_yuku_form.cpp"
